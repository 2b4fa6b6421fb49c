using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vorel.Downloads.Extensions;

namespace Vorel.Downloads;

/// <summary>The generations of packs.</summary>
public enum AssetBundleFormat { Unknown = 0, First = 1, Second = 2, Third = 3, Fourth = 4, Fifth = 5, Current = 6 }

/// <summary>Reads the head of a pack: whether it is one, and whether it is whole.</summary>
public class AssetBundleInfo
{
    public static class FileSignatures
    {
        public static ReadOnlySpan<byte> Current => "VlmPack\0"u8;
        public static ReadOnlySpan<byte> Legacy => "VlmOld\0\0"u8;
    }

    [InlineArray(7)] struct Seven { byte first; }
    [InlineArray(8)] struct Eight { byte first; }
    [InlineArray(4)] struct Four { byte first; }
    [InlineArray(14)] struct Fourteen { byte first; }

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    struct CurrentHeader { public Eight Signature; public Four Format; public Seven PlayerVersion, EngineVersion; public Eight FileSize; }

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    struct LegacyHeader { public Eight Signature; public Four FileType, Format; public Fourteen PlayerVersion, EngineVersion; public Four FileSize; }

    readonly string _filePath;
    AssetBundleFormat _format;
    bool _isValid;

    public AssetBundleInfo(string filePath)
    {
        _filePath = filePath;
        if (string.IsNullOrEmpty(filePath) || !File.Exists(filePath)) return;
        try { Read(); }
        catch (Exception error) when (Refusals.Is(error)) { _isValid = false; }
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
            var head = reader.ReadStructure<CurrentHeader>();
            _format = (AssetBundleFormat)BinaryPrimitives.ReadInt32BigEndian(head.Format);
            _isValid = BinaryPrimitives.ReadInt64BigEndian(head.FileSize) == reader.BaseStream.Length;
        }
        else if (signature.AsSpan().SequenceEqual(FileSignatures.Legacy))
        {
            Log.Error($"The pack {_filePath} has the old format, which is deprecated: build it anew.");
            var head = reader.ReadStructure<LegacyHeader>();
            _format = (AssetBundleFormat)BinaryPrimitives.ReadInt32BigEndian(head.Format);
            _isValid = BinaryPrimitives.ReadInt32BigEndian(head.FileSize) == reader.BaseStream.Length;
        }
    }

    /// <summary>The head of a pack whose content has this length.</summary>
    internal static byte[] HeaderFor(long contentLength)
    {
        byte[] head = new byte[HeaderSize];
        FileSignatures.Current.CopyTo(head);
        BinaryPrimitives.WriteInt32BigEndian(head.AsSpan(8), (int)AssetBundleFormat.Current);
        BinaryPrimitives.WriteInt64BigEndian(head.AsSpan(26), HeaderSize + contentLength);
        return head;
    }
}
