using System.IO.Compression;
using Vorel.Downloads;

namespace Vorel.Addressables;

/// <summary>File format of packs: a header with the length, then an archive of texts, images and sounds.</summary>
static class PackFile
{
    const long MaxAssetSize = 64 << 20, MaxPackSize = 512 << 20;                          // bytes, uncompressed

    public static Dictionary<string, EngineObject?>? Read(string path)
    {
        if (new AssetBundleInfo(path) is not { IsValid: true, Format: AssetBundleFormat.Current }) return null;
        try
        {
            byte[] file = File.ReadAllBytes(path);
            using ZipArchive archive = new(new MemoryStream(file, AssetBundleInfo.HeaderSize, file.Length - AssetBundleInfo.HeaderSize));
            Dictionary<string, EngineObject?> assets = [];
            long bytesLeft = MaxPackSize;
            foreach (var entry in archive.Entries)
                if (entry.Length is > 0 and <= MaxAssetSize && (bytesLeft -= entry.Length) >= 0)
                    assets[Path.ChangeExtension(entry.FullName, null)] = ReadAsset(entry);
            return assets;
        }
        catch (Exception error) when (error is InvalidDataException || FileErrors.Is(error))
        {
            Log.Error($"The pack {path} cannot be read: {error.Message}");
            return null;
        }
    }

    static EngineObject? ReadAsset(ZipArchiveEntry entry)
    {
        using var stream = entry.Open();
        byte[] data = new byte[entry.Length];
        stream.ReadExactly(data);
        string name = Path.GetFileNameWithoutExtension(entry.Name);
        switch (Path.GetExtension(entry.Name))
        {
            case ".png" or ".jpg":
                Texture texture = new(1, 1) { Name = name };
                return texture.Decode(data) ? texture : null;
            case ".ogg" or ".wav":
                Sound sound = new() { Name = name };
                return sound.Decode(data) ? sound : null;
            default: return new TextAsset(System.Text.Encoding.UTF8.GetString(data)) { Name = name };
        }
    }

    public static void Write(string path, params (string name, byte[] data)[] assets)
    {
        using MemoryStream content = new();
        using (ZipArchive archive = new(content, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var (name, data) in assets)
                using (var stream = archive.CreateEntry(name).Open()) stream.Write(data);
        File.WriteAllBytes(path, [.. AssetBundleInfo.CreateHeader(content.Length), .. content.ToArray()]);
    }
}
