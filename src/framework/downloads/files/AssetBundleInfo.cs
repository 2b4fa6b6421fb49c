using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vorel.Downloads.Extensions;

namespace Vorel.Downloads;

/// <summary>Versions of the pack format.</summary>
public enum AssetBundleFormat { Unknown = 0, First = 1, Second = 2, Third = 3, Fourth = 4, Fifth = 5, Current = 6 }

/// <summary>Reads the header of a pack: whether it is valid and complete.</summary>
public class AssetBundleInfo
{
    public static class FileSignatures
    {
        public static ReadOnlySpan<byte> Current => "VlmPack\0"u8;
        public static ReadOnlySpan<byte> Legacy => "VlmOld\0\0"u8;
    }

    [InlineArray(7)] struct Bytes7 { byte first; }
    [InlineArray(8)] struct Bytes8 { byte first; }
    [InlineArray(4)] struct Bytes4 { byte first; }
    [InlineArray(14)] struct Bytes14 { byte first; }

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    struct CurrentHeader { public Bytes8 Signature; public Bytes4 Format; public Bytes7 PlayerVersion, EngineVersion; public Bytes8 FileSize; }

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    struct LegacyHeader { public Bytes8 Signature; public Bytes4 FileType, Format; public Bytes14 PlayerVersion, EngineVersion; public Bytes4 FileSize; }

    readonly string _filePath;
    AssetBundleFormat _format;
    bool _isValid;

    public AssetBundleInfo(string filePath)
    {
        _filePath = filePath;
        if (string.IsNullOrEmpty(filePath) || !File.Exists(filePath)) return;
        try { Read(); }
        catch (Exception error) when (FileErrors.Is(error)) { _isValid = false; }
    }

    public AssetBundleFormat Format => _format;
    public bool IsValid => _isValid;
    internal const int HeaderSize = 34;

    void Read()
    {
        using var reader = new BinaryReader(File.OpenRead(_filePath));
        byte[] signature = reader.ReadBytes(8);
        reader.BaseStream.Position = 0;
        if (signature.AsSpan().SequenceEqual(FileSignatures.Current))
        {
            var header = reader.ReadStructure<CurrentHeader>();
            _format = (AssetBundleFormat)BinaryPrimitives.ReadInt32BigEndian(header.Format);
            _isValid = BinaryPrimitives.ReadInt64BigEndian(header.FileSize) == reader.BaseStream.Length;
        }
        else if (signature.AsSpan().SequenceEqual(FileSignatures.Legacy))
        {
            Log.Error($"The pack {_filePath} has an outdated format. Rebuild it.");
            var header = reader.ReadStructure<LegacyHeader>();
            _format = (AssetBundleFormat)BinaryPrimitives.ReadInt32BigEndian(header.Format);
            _isValid = BinaryPrimitives.ReadInt32BigEndian(header.FileSize) == reader.BaseStream.Length;
        }
    }

    /// <summary>Creates the header for a pack whose content has this length.</summary>
    internal static byte[] CreateHeader(long contentLength)
    {
        byte[] header = new byte[HeaderSize];
        FileSignatures.Current.CopyTo(header);
        BinaryPrimitives.WriteInt32BigEndian(header.AsSpan(8), (int)AssetBundleFormat.Current);
        BinaryPrimitives.WriteInt64BigEndian(header.AsSpan(26), HeaderSize + contentLength);
        return header;
    }
}
