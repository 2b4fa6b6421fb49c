using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Velmora.App;

/// <summary>A program or library for macOS, for one processor. At its end lies its signature: a directory with the checksum of each page.</summary>
sealed class MacCode(byte[] bytes)
{
    public const uint Signature = 0xFADE0CC0, Directory = 0xFADE0C02, Requirements = 0xFADE0C01, Certificate = 0xFADE0B01;
    public const int Page = 4096, Sum = SHA256.HashSizeInBytes;
    const int SegmentKind = 0x19, SignatureKind = 0x1D;

    public byte[] Bytes => bytes;

    /// <summary>A file may hold the same code for several processors.</summary>
    public static MacCode[] In(byte[] file) => file is not [0xCA, 0xFE, 0xBA, 0xBE, ..] ? [new(file)]
        : [.. Enumerable.Range(0, (int)Big(file, 4)).Select(i => new MacCode(file.AsSpan((int)Big(file, 16 + 20 * i), (int)Big(file, 20 + 20 * i)).ToArray()))];

    public static uint Big(ReadOnlySpan<byte> from, int at) => BinaryPrimitives.ReadUInt32BigEndian(from[at..]);
    public int Number(int at) => BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(at));
    public void Put(int at, int number) => BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(at), number);

    /// <summary>Where the head tells of this segment, and where of the signature.</summary>
    public int Segment(string name) => Told(SegmentKind, name);
    public int Signed => Told(SignatureKind, "");

    int Told(int kind, string name)
    {
        for (int at = 32, left = bytes is [0xCF, 0xFA, 0xED, 0xFE, ..] ? Number(16) : 0; left > 0; at += Number(at + 4), left--)
            if (Number(at) == kind && bytes.AsSpan(at + 8).StartsWith(Encoding.ASCII.GetBytes(name))) return at;
        throw new InvalidDataException("This is no signed code for macOS");
    }

    /// <summary>Where the code ends and the signature begins.</summary>
    public int End => Number(Signed + 8);

    /// <summary>A part of the signature; 0 is the directory.</summary>
    public ReadOnlySpan<byte> Part(uint kind)
    {
        var signature = bytes.AsSpan(End, Number(Signed + 12));
        for (int i = 0; i < Big(signature, 8); i++)
            if (Big(signature, 12 + 8 * i) == kind && signature[(int)Big(signature, 16 + 8 * i)..] is var part) return part[..(int)Big(part, 4)];
        return default;
    }

    /// <summary>By which macOS knows this code.</summary>
    public byte[] Id => SHA256.HashData(Part(0))[..20];

    /// <summary>Checksums of what lies beside the code: 1 Info.plist, 2 the requirements, 3 the list of all files.</summary>
    public ReadOnlySpan<byte> SumOf(int thing) => Big(Part(0), 24) < thing ? default : Part(0).Slice((int)Big(Part(0), 16) - thing * Sum, Sum);

    public string Name => Encoding.ASCII.GetString(Part(0)[(int)Big(Part(0), 20)..]).Split('\0')[0];
    public uint Flags => Big(Part(0), 12);

    /// <summary>Every page is as its checksum says, and the file ends with the signature.</summary>
    public bool IsWhole
    {
        get
        {
            var directory = Part(0);
            int last = Segment("__LINKEDIT");
            // the file's part, which is also as large as memory needs; checksums of 32 bytes by SHA-256, pages of 4 KB
            if (Number(last + 40) + Number(last + 48) != bytes.Length || Number(last + 32) < Number(last + 48) || End + Number(Signed + 12) > bytes.Length) return false;
            if (Big(directory, 32) != End || Big(directory, 36) != 0x2002000C || Big(directory, 28) != (End + Page - 1) / Page) return false;
            for (int i = 0; i * Page < End; i++)
                if (!directory.Slice((int)Big(directory, 16) + i * Sum, Sum).SequenceEqual(SHA256.HashData(bytes.AsSpan(i * Page, Math.Min(Page, End - i * Page))))) return false;
            return true;
        }
    }
}
