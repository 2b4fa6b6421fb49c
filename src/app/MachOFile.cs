using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Velmora.App;

/// <summary>A macOS program or library for one processor. Its signature is at the end: a directory with the hash of each page.</summary>
sealed class MachOFile(byte[] bytes)
{
    public const uint Signature = 0xFADE0CC0, CodeDirectory = 0xFADE0C02, Requirements = 0xFADE0C01, Certificate = 0xFADE0B01;
    public const int PageSize = 4096, HashSize = SHA256.HashSizeInBytes;
    const int SegmentCommand = 0x19, CodeSignatureCommand = 0x1D;

    public byte[] Bytes => bytes;

    /// <summary>Returns one entry per processor: a file may hold the same code for several.</summary>
    public static MachOFile[] Parse(byte[] file) => file is not [0xCA, 0xFE, 0xBA, 0xBE, ..] ? [new(file)]
        : [.. Enumerable.Range(0, (int)ReadBigEndian(file, 4)).Select(i => new MachOFile(file.AsSpan((int)ReadBigEndian(file, 16 + 20 * i), (int)ReadBigEndian(file, 20 + 20 * i)).ToArray()))];

    public static uint ReadBigEndian(ReadOnlySpan<byte> from, int at) => BinaryPrimitives.ReadUInt32BigEndian(from[at..]);
    public int ReadInt32(int at) => BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(at));
    public void WriteInt32(int at, int number) => BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(at), number);

    /// <summary>Offset of the load command for this segment; SignatureCommandOffset is that for the signature.</summary>
    public int FindSegment(string name) => FindLoadCommand(SegmentCommand, name);
    public int SignatureOffset => FindLoadCommand(CodeSignatureCommand, "");

    int FindLoadCommand(int kind, string name)
    {
        for (int at = 32, left = bytes is [0xCF, 0xFA, 0xED, 0xFE, ..] ? ReadInt32(16) : 0; left > 0; at += ReadInt32(at + 4), left--)
            if (ReadInt32(at) == kind && bytes.AsSpan(at + 8).StartsWith(Encoding.ASCII.GetBytes(name))) return at;
        throw new InvalidDataException("Not a signed Mach-O file");
    }

    /// <summary>Offset at which the code ends and the signature begins.</summary>
    public int CodeLimit => ReadInt32(SignatureOffset + 8);

    /// <summary>Returns a part of the signature; 0 is the code directory.</summary>
    public ReadOnlySpan<byte> Blob(uint kind)
    {
        var signature = bytes.AsSpan(CodeLimit, ReadInt32(SignatureOffset + 12));
        for (int i = 0; i < ReadBigEndian(signature, 8); i++)
            if (ReadBigEndian(signature, 12 + 8 * i) == kind && signature[(int)ReadBigEndian(signature, 16 + 8 * i)..] is var part) return part[..(int)ReadBigEndian(part, 4)];
        return default;
    }

    /// <summary>The hash by which macOS identifies this code.</summary>
    public byte[] CodeHash => SHA256.HashData(Blob(0))[..20];

    /// <summary>Returns the hash of something outside the code: 1 is Info.plist, 2 the requirements, 3 the list of all files.</summary>
    public ReadOnlySpan<byte> SpecialHash(int thing) => ReadBigEndian(Blob(0), 24) < thing ? default : Blob(0).Slice((int)ReadBigEndian(Blob(0), 16) - thing * HashSize, HashSize);

    public string Name => Encoding.ASCII.GetString(Blob(0)[(int)ReadBigEndian(Blob(0), 20)..]).Split('\0')[0];
    public uint Flags => ReadBigEndian(Blob(0), 12);

    /// <summary>True if every page matches its hash and the file ends with the signature.</summary>
    public bool IsValid
    {
        get
        {
            var directory = Blob(0);
            int last = FindSegment("__LINKEDIT");
            // __LINKEDIT must end with the file and fit its size in memory; 0x2002000C: hashes of 32 bytes, SHA-256, pages of 4 KB
            if (ReadInt32(last + 40) + ReadInt32(last + 48) != bytes.Length || ReadInt32(last + 32) < ReadInt32(last + 48) || CodeLimit + ReadInt32(SignatureOffset + 12) > bytes.Length) return false;
            if (ReadBigEndian(directory, 32) != CodeLimit || ReadBigEndian(directory, 36) != 0x2002000C || ReadBigEndian(directory, 28) != (CodeLimit + PageSize - 1) / PageSize) return false;
            for (int i = 0; i * PageSize < CodeLimit; i++)
                if (!directory.Slice((int)ReadBigEndian(directory, 16) + i * HashSize, HashSize).SequenceEqual(SHA256.HashData(bytes.AsSpan(i * PageSize, Math.Min(PageSize, CodeLimit - i * PageSize))))) return false;
            return true;
        }
    }
}
