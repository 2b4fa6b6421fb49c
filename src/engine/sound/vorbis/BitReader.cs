using System.Buffers.Binary;

namespace Engine;

/// <summary>Reads a packet bit by bit, lowest bit first. Past its end it reads zeros: at least eight zero bytes must follow the packet.</summary>
internal struct BitReader(byte[] packet, int length)
{
    readonly int end = length * 8;
    int position;

    /// <summary>The number of bits for values up to this one.</summary>
    public static int BitsFor(int max) => 32 - BitOperations.LeadingZeroCount((uint)max);

    public readonly bool IsPastEnd => position > end;
    public readonly uint Peek => (uint)(BinaryPrimitives.ReadUInt64LittleEndian(packet.AsSpan(position >> 3)) >> (position & 7));
    public void Skip(int count) => position = Math.Min(position + count, end + 1);

    public int Read(int count)
    {
        int bits = (int)(Peek & (uint)((1L << count) - 1));
        Skip(count);
        return bits;
    }

    public bool ReadFlag() => Read(1) != 0;
}
