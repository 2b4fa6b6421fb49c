using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Velmora.App;

/// <summary>A macOS program or library for one processor. Its signature is at the end: a directory with the hash of each page.</summary>
sealed class MachOFile(byte[] bytes)
{
    public const uint SignatureMagic = 0xFADE0CC0, CodeDirectoryMagic = 0xFADE0C02, RequirementsMagic = 0xFADE0C01, CertificateMagic = 0xFADE0B01;
    public const int PageSize = 4096, HashSize = SHA256.HashSizeInBytes;
    const int SegmentCommand = 0x19, CodeSignatureCommand = 0x1D;

    public byte[] Bytes => bytes;

    /// <summary>Returns one entry per processor: a file may hold the same code for several.</summary>
    public static MachOFile[] Parse(byte[] file) => file is not [0xCA, 0xFE, 0xBA, 0xBE, ..] ? [new(file)]
        : [.. Enumerable.Range(0, (int)ReadBigEndian(file, 4))
            .Select(i => new MachOFile(file.AsSpan((int)ReadBigEndian(file, 16 + 20 * i), (int)ReadBigEndian(file, 20 + 20 * i)).ToArray()))];

    public static uint ReadBigEndian(ReadOnlySpan<byte> data, int offset) => BinaryPrimitives.ReadUInt32BigEndian(data[offset..]);
    public int ReadInt32(int offset) => BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(offset));
    public void WriteInt32(int offset, int number) => BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(offset), number);

    /// <summary>Offset of the load command for this segment; SignatureCommandOffset is that for the signature.</summary>
    public int FindSegment(string name) => FindLoadCommand(SegmentCommand, name);
    public int SignatureCommandOffset => FindLoadCommand(CodeSignatureCommand, "");

    int FindLoadCommand(int command, string name)
    {
        for (int offset = 32, remaining = bytes is [0xCF, 0xFA, 0xED, 0xFE, ..] ? ReadInt32(16) : 0; remaining > 0; offset += ReadInt32(offset + 4), remaining--)
            if (ReadInt32(offset) == command && bytes.AsSpan(offset + 8).StartsWith(Encoding.ASCII.GetBytes(name))) return offset;
        throw new InvalidDataException("Not a signed Mach-O file");
    }

    /// <summary>Offset at which the code ends and the signature begins.</summary>
    public int CodeLimit => ReadInt32(SignatureCommandOffset + 8);

    /// <summary>Returns a part of the signature; 0 is the code directory.</summary>
    public ReadOnlySpan<byte> GetBlob(uint kind)
    {
        var signature = bytes.AsSpan(CodeLimit, ReadInt32(SignatureCommandOffset + 12));
        for (int i = 0; i < ReadBigEndian(signature, 8); i++)
            if (ReadBigEndian(signature, 12 + 8 * i) == kind && signature[(int)ReadBigEndian(signature, 16 + 8 * i)..] is var blob)
                return blob[..(int)ReadBigEndian(blob, 4)];
        return default;
    }

    /// <summary>The hash by which macOS identifies this code.</summary>
    public byte[] CodeHash => SHA256.HashData(GetBlob(0))[..20];

    /// <summary>Returns the hash of something outside the code: 1 is Info.plist, 2 the requirements, 3 the list of all files.</summary>
    public ReadOnlySpan<byte> GetSpecialHash(int slot) =>
        ReadBigEndian(GetBlob(0), 24) < slot ? default : GetBlob(0).Slice((int)ReadBigEndian(GetBlob(0), 16) - slot * HashSize, HashSize);

    public string Identifier => Encoding.ASCII.GetString(GetBlob(0)[(int)ReadBigEndian(GetBlob(0), 20)..]).Split('\0')[0];
    public uint Flags => ReadBigEndian(GetBlob(0), 12);

    /// <summary>True if every page matches its hash and the file ends with the signature.</summary>
    public bool IsValid
    {
        get
        {
            var directory = GetBlob(0);
            int linkEdit = FindSegment("__LINKEDIT");
            // __LINKEDIT must end with the file and fit its size in memory; 0x2002000C: hashes of 32 bytes, SHA-256, pages of 4 KB
            if (ReadInt32(linkEdit + 40) + ReadInt32(linkEdit + 48) != bytes.Length || ReadInt32(linkEdit + 32) < ReadInt32(linkEdit + 48)
                || CodeLimit + ReadInt32(SignatureCommandOffset + 12) > bytes.Length) return false;
            if (ReadBigEndian(directory, 32) != CodeLimit || ReadBigEndian(directory, 36) != 0x2002000C
                || ReadBigEndian(directory, 28) != (CodeLimit + PageSize - 1) / PageSize) return false;
            for (int i = 0; i * PageSize < CodeLimit; i++)
                if (!directory.Slice((int)ReadBigEndian(directory, 16) + i * HashSize, HashSize)
                    .SequenceEqual(SHA256.HashData(bytes.AsSpan(i * PageSize, Math.Min(PageSize, CodeLimit - i * PageSize))))) return false;
            return true;
        }
    }
}
