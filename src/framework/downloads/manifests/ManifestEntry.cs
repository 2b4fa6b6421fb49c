using Vorel.Downloads.FileIO;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Downloads.Manifest;

/// <summary>The small manifest next to a content file: names the file and its version.</summary>
public class ManifestEntry
{
    public const string RequestExtension = ".manifest", AssetExtension = ".asset_manifest";

    public string RelativePath;
    public string AssetFileHash;
    public string EngineVersion;
    public readonly string FilePath;

    public ManifestEntry(string? relativePath, string? assetFileHash, string? engineVersion) : this(relativePath, assetFileHash, engineVersion, "") { }

    ManifestEntry(string? relativePath, string? assetFileHash, string? engineVersion, string filePath)
    {
        RelativePath = relativePath ?? "";
        AssetFileHash = assetFileHash ?? "";
        EngineVersion = engineVersion ?? "";
        FilePath = filePath;
    }

    static string PathOf(string relativePath) => Files.PersistentAssets.RelativeToAbsolutePath(relativePath);

    // Must be inside the content folder, of a known type, and not another manifest: two could refer to each other forever.
    static bool IsContent(string path) =>
        AssetDirectory.IsSafe(path) && Path.GetExtension(path) != RequestExtension && Requests.RequestFactory.IsSupported(path);

    /// <summary>Returns null if it cannot be read or does not name a valid content file.</summary>
    public static ManifestEntry? LoadFromDisk(string relativePath)
    {
        string path = PathOf(relativePath);
        if (!AssetDirectory.IsSafe(relativePath) || !File.Exists(path)) return null;
        try
        {
            if (File.ReadAllText(path).TableFromJson() is not { } table) return null;
            ManifestEntry entry = new(table.GetValue(nameof(RelativePath), path), table.GetValue<string>(nameof(AssetFileHash)),
                table.GetValue<string>(nameof(EngineVersion)), path);
            return IsContent(entry.RelativePath) ? entry : null;
        }
        catch (Exception error) when (FileErrors.Is(error))
        {
            return null;
        }
    }

    string AssetManifestPath => Path.ChangeExtension(RelativePath, AssetExtension);
    public ManifestEntry? GetAssetManifest() => RelativePath.Length == 0 ? null : LoadFromDisk(AssetManifestPath);
    public bool RequiresContentDownload() => GetAssetManifest() is not { } assetManifest || assetManifest != this;

    public void OverwriteAssetManifest()
    {
        string assetManifestPath = PathOf(AssetManifestPath);
        AssetDownloadHandler.CreateContainingPath(assetManifestPath);
        File.Copy(FilePath, assetManifestPath, overwrite: true);
    }

    /// <summary>Compares the engine versions only if both have one.</summary>
    public static bool operator ==(ManifestEntry? a, ManifestEntry? b)
    {
        if (a is null || b is null) return a is null && b is null;
        return a.RelativePath == b.RelativePath && a.AssetFileHash == b.AssetFileHash
            && (string.IsNullOrEmpty(a.EngineVersion) || string.IsNullOrEmpty(b.EngineVersion) || a.EngineVersion == b.EngineVersion);
    }

    public static bool operator !=(ManifestEntry? a, ManifestEntry? b) => !(a == b);
    public override bool Equals(object? obj) => obj is ManifestEntry other && this == other;

    public override int GetHashCode()
    {
        static int HashOf(string text) => text.GetHashCode(StringComparison.Ordinal);
        return unchecked((((0x050C5D1F ^ HashOf(RelativePath)) * 16777619 ^ HashOf(AssetFileHash)) * 16777619) ^ HashOf(EngineVersion));
    }
}
