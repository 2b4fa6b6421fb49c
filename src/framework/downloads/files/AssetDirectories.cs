// Folders for content: one that the game downloads to, and one that shipped with it.
using Vorel.Debugging;
using Vorel.Downloads.Settings;

namespace Vorel.Downloads.FileIO;

public enum DownloadAssetLocation { None = 0, PersistentData = 1, StreamingAssets = 2 }

public abstract class AssetDirectory
{
    public abstract string PathDirectory { get; }
    public abstract bool FileExists(string path);
    public abstract byte[]? FileReadAllBytes(string path);
    public abstract string? FileReadAllText(string path);

    public string Path => Combine(PathDirectory, AssetDownloaderConfiguration.Instance.ContentDirectory);
    public static string Combine(string path1, string path2) => System.IO.Path.Combine(path1, path2);

    /// <summary>Paths come from server manifests: they must not lead out of the content folder.</summary>
    public static bool IsSafe(string? relativePath)
    {
        if (string.IsNullOrEmpty(relativePath) || System.IO.Path.IsPathRooted(relativePath) || relativePath.AsSpan().IndexOfAny(':', '\0') >= 0) return false;
        string root = System.IO.Path.GetFullPath(System.IO.Path.Join(Host.DataFolder, "Content")) + System.IO.Path.DirectorySeparatorChar;
        return !relativePath.Contains('\\') && System.IO.Path.GetFullPath(root + relativePath) is var fullPath
            && fullPath.StartsWith(root, StringComparison.Ordinal) && fullPath.Length > root.Length;
    }

    public bool Exists(string relativePath) => IsSafe(relativePath) && FileExists(RelativeToAbsolutePath(relativePath));
    public string? ReadAllText(string relativePath) => FileReadAllText(GetSafePath(relativePath));
    public byte[]? ReadAllBytes(string relativePath) => FileReadAllBytes(GetSafePath(relativePath));

    string GetSafePath(string relativePath) => IsSafe(relativePath) ? RelativeToAbsolutePath(relativePath)
        : throw new ArgumentException($"{relativePath} is outside the content folder.", nameof(relativePath));

    public string RelativeToAbsolutePath(string path) => Combine(Path, path);
    public string AbsoluteToRelativePath(string? absolutePath) =>
        string.IsNullOrEmpty(absolutePath) ? "" : absolutePath.Replace(Path, "", StringComparison.Ordinal);

    public string[] GetFileListing(string relativePath, string extension, bool recursive) =>
        Directory.GetFiles(RelativeToAbsolutePath(relativePath), extension, recursive ? SearchOption.AllDirectories : SearchOption.TopDirectoryOnly);
}

public class PersistentAssets : AssetDirectory
{
    public const string DevorelTag = "FileIO_PersistentAssets", FileDoesntExistFormat = "Trying to delete File which doesn't exist! ({0})";

    public override string PathDirectory => Host.DataFolder;
    public override bool FileExists(string path) => File.Exists(path);
    public override byte[]? FileReadAllBytes(string path) => File.ReadAllBytes(path);
    public override string? FileReadAllText(string path) => File.ReadAllText(path);

    public void Delete(string relativePath)
    {
        if (!IsSafe(relativePath))
        {
            Devorel.LogError(DevorelTag, $"{relativePath} is outside the content folder.");
            return;
        }
        string path = RelativeToAbsolutePath(relativePath);
        if (!File.Exists(path))
        {
            Devorel.LogWarning(DevorelTag, string.Format(FileDoesntExistFormat, path));
            return;
        }
        try { File.Delete(path); }
        catch (Exception error) when (FileErrors.Is(error)) { Devorel.LogError(DevorelTag, error.ToString()); }
    }
}

public class StreamingAssets : AssetDirectory
{
    public override string PathDirectory => Host.ContentFolder;
    public override bool FileExists(string path) => AndroidFileHelper.Exists(path);
    public override byte[]? FileReadAllBytes(string path) => AndroidFileHelper.ReadAllBytes(path);
    public override string? FileReadAllText(string path) => AndroidFileHelper.ReadAllText(path);
}

/// <summary>Reads files packed into the program. On a desktop they are next to it.</summary>
public static class AndroidFileHelper
{
    public const string androidClassName = "com.vorel.downloads.AssetDownloader";

    public static class Functions
    {
        public const string REGISTER_CALLBACK_HANDLER = "registerCallbackHandler",
            FILE_EXISTS = "fileExists", LOAD_FILE_BYTES = "loadFileBytes", LOAD_FILE_TEXT = "loadFileText";
    }

    static string? callbackHandlerName;
    static AndroidFileHelper() => Statics.OnReset(() => callbackHandlerName = null);

    /// <summary>Name of the node that receives callbacks from the platform.</summary>
    public static string? CallbackHandlerName => callbackHandlerName;
    public static void RegisterCallbackHandler(Node caller) => callbackHandlerName = caller.Name;
    public static bool Exists(string path) => File.Exists(path);
    public static byte[]? ReadAllBytes(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;
    public static string? ReadAllText(string path) => File.Exists(path) ? File.ReadAllText(path) : null;
}

/// <summary>Looks in both folders, downloaded content first.</summary>
public static class Files
{
    public static readonly StreamingAssets StreamingAssets = new();
    public static readonly PersistentAssets PersistentAssets = new();

    public static bool Exists(string relativePath) => GetAssetLocationOnDisk(relativePath) != DownloadAssetLocation.None;

    public static string GetLocalPath(string relativePath) => GetAssetLocationOnDisk(relativePath) switch
    {
        DownloadAssetLocation.PersistentData => PersistentAssets.RelativeToAbsolutePath(relativePath),
        DownloadAssetLocation.StreamingAssets => StreamingAssets.RelativeToAbsolutePath(relativePath),
        _ => "",
    };

    public static DownloadAssetLocation GetAssetLocationOnDisk(string relativePath) =>
        PersistentAssets.Exists(relativePath) ? DownloadAssetLocation.PersistentData
            : StreamingAssets.Exists(relativePath) ? DownloadAssetLocation.StreamingAssets : DownloadAssetLocation.None;
}
