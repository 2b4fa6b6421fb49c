using System.Buffers.Binary;

namespace Engine;

/// <summary>Reads a packet bit by bit, the lowest first. Behind its end there are only zeros, and at least eight bytes of them must lie there.</summary>
internal struct Bits(byte[] packet, int length)
{
    readonly int end = length * 8;
    int at;

    /// <summary>How many bits a number up to this one takes.</summary>
    public static int For(int most) => 32 - BitOperations.LeadingZeroCount((uint)most);

    public readonly bool IsOver => at > end;
    public readonly uint Next => (uint)(BinaryPrimitives.ReadUInt64LittleEndian(packet.AsSpan(at >> 3)) >> (at & 7));
    public void Skip(int count) => at = Math.Min(at + count, end + 1);

    public int Read(int count)
    {
        int bits = (int)(Next & (uint)((1L << count) - 1));
        Skip(count);
        return bits;
    }

    public bool ReadFlag() => Read(1) != 0;
}
