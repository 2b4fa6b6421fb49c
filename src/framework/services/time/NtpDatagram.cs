// The 48-byte packet of an NTP request or response, big-endian.
using System.Buffers.Binary;

namespace Vorel.Ntp;

public enum NtpMode { Reserved, SymmetricActive, SymmetricPassive, Client, Server, Broadcast, NtpControlMessage, ReservedForPrivateUse }
public enum NtpVersion { Unspecified, V1, V2, V3, V4 }
public enum LeapSecondIndicator { NoWarning, PlusOneSecond, MinusOneSecond, Reserved }

public readonly struct NtpDatagram
{
    public const int Size = 48;

    readonly byte[] _bytes;

    public NtpDatagram(byte[] bytes)
    {
        ArgumentNullException.ThrowIfNull(bytes);
        if (bytes.Length != Size) throw new ArgumentException("An NTP datagram must have 48 bytes.", nameof(bytes));
        _bytes = bytes;
    }

    public NtpDatagram(NtpMode mode, NtpVersion version, LeapSecondIndicator leapIndicator)
    {
        _bytes = new byte[Size];
        LeapIndicator = (int)leapIndicator;
        CurrentMode = (int)mode;
        CurrentVersion = (int)version;
    }

    public byte[] Bytes => _bytes;

    public int LeapIndicator { get => _bytes[0] >> 6; init => _bytes[0] = (byte)((_bytes[0] & 0x3F) | value << 6); }
    public int CurrentVersion { get => _bytes[0] >> 3 & 7; init => _bytes[0] = (byte)((_bytes[0] & 0xC7) | (value & 7) << 3); }
    public int CurrentMode { get => _bytes[0] & 7; init => _bytes[0] = (byte)((_bytes[0] & 0xF8) | (value & 7)); }
    public int Stratum { get => _bytes[1]; init => _bytes[1] = (byte)value; }
    public int Poll { get => _bytes[2]; init => _bytes[2] = (byte)value; }
    public int Precision { get => _bytes[3]; init => _bytes[3] = (byte)value; }
    public uint RootDelay => ReadUInt32(4);
    public uint RootDispersion => ReadUInt32(8);
    public uint ReferenceID => ReadUInt32(12);
    public ulong ReferenceTimestamp => ToTimestamp(_bytes, 16);
    public ulong OriginTimestamp => ToTimestamp(_bytes, 24);
    public ulong ReceiveTimestamp => ToTimestamp(_bytes, 32);
    public ulong TransmitTimestamp => ToTimestamp(_bytes, 40);

    /// <summary>Whole milliseconds since 1900, rounded down.</summary>
    public static ulong ToTimestamp(byte[] bytes, int offset)
    {
        ArgumentNullException.ThrowIfNull(bytes);
        if (offset < 0 || offset >= bytes.Length) throw new ArgumentOutOfRangeException(nameof(offset));
        ulong seconds = BinaryPrimitives.ReadUInt32BigEndian(bytes.AsSpan(offset));
        ulong fraction = BinaryPrimitives.ReadUInt32BigEndian(bytes.AsSpan(offset + 4));
        return seconds * 1000 + (fraction * 1000 >> 32);
    }

    uint ReadUInt32(int offset) => BinaryPrimitives.ReadUInt32BigEndian(_bytes.AsSpan(offset));
}
