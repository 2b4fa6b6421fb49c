using Vorel.Addressables;
using Vorel.Core;
using Vorel.Platforms.Applications;
using Vorel.Saving.Android;

namespace Vorel.Videos;

/// <summary>A video from a pack on the device. A downloaded pack takes precedence over a shipped one.</summary>
public class AssetBundleVideoResource : VideoResource, IDisposable
{
    const string PlatformVariable = "${Application.platform}", PlatformFolder = "Android";

    [Stored] public string _assetBundlePath = "", _assetKey = "";
    AssetBundle? _assetBundle;
    Video? _videoClip;

    public override Video? GetVideoClip()
    {
        if (_assetBundle == null && _assetBundlePath.Length > 0)
            _assetBundle = GetLoadedAssetBundle(Path.GetFileName(_assetBundlePath))
                ?? (GetAssetBundlePath(_assetBundlePath) is { } path ? AssetBundle.LoadFromFile(path) : null);
        if (_assetBundle != null && _videoClip == null) _videoClip = _assetBundle.LoadAsset(_assetKey, typeof(Video)) as Video;
        return _videoClip;
    }

    /// <summary>Finds a pack that is already loaded, by file name.</summary>
    public static AssetBundle? GetLoadedAssetBundle(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        return AssetBundle.GetAllLoadedAssetBundles().FirstOrDefault(bundle => string.Equals(bundle.Name, name, StringComparison.OrdinalIgnoreCase));
    }

    public static string? GetAssetBundlePath(string relativePath)
    {
        ArgumentNullException.ThrowIfNull(relativePath);
        string path = relativePath.Replace(PlatformVariable, PlatformFolder, StringComparison.Ordinal);
        if (Path.IsPathRooted(path) || path.Split('/', '\\').Contains("..")) return null;
        string downloaded = Path.Join(AndroidFileStorage.InternalFilesPath, path);
        if (File.Exists(downloaded)) return downloaded;
        return FileExistsInStreamingAssets(path) ? path : null;
    }

    public static bool FileExistsInStreamingAssets(string uri)
    {
        ArgumentNullException.ThrowIfNull(uri);
        return CoreServices.Get<IApplicationService>()?.StreamingAssets?.FileExists(uri) ?? false;
    }

    public void Unload()
    {
        if (_videoClip is { } clip) Resources.Unload(clip);
        _videoClip = null;
    }

    public void Dispose()
    {
        Unload();
        _assetBundle?.Unload(true);
        _assetBundle = null;
        GC.SuppressFinalize(this);
    }
}
