using Vorel.Addressables;

namespace Vorel.AssetDelivery;

public interface IAssetDeliveryService
{
    IEnumerator DownloadAssetPacks();
    void GetAssetBundleAsync(string packName, string bundleName, Action<AssetBundle?>? onLoaded);
    void GetAssetBundleAsync(string bundleName, Action<AssetBundle?>? onLoaded);
    bool IsAssetPack(AssetDeliveryLocation location);
}

/// <summary>Knows all packs and opens their files, synchronously or asynchronously.</summary>
public class AssetDeliveryService : Component, IAssetDeliveryService
{
    static readonly string[] s_knownSuffixes = ["_assets", "_scenes"];

    AssetDeliveryConfiguration? _config;
    AssetDeliveryWorker _worker = new();

    protected override void OnCreated()
    {
        _config = new();
        _worker = AssetDeliveryConfiguration.CreateWorker();
        _worker.Initialize(_config);
    }

    public IEnumerator DownloadAssetPacks() { yield return _worker.DownloadAssetPacks(); }

    public void GetAssetBundleAsync(string packName, string bundleRelativePath, Action<AssetBundle?>? onLoaded) =>
        Run(_worker.GetAssetBundleAsync(packName, bundleRelativePath, onLoaded));
    public void GetAssetBundleAsync(string bundleName, Action<AssetBundle?>? onLoaded) => GetAssetBundleAsync(bundleName, bundleName, onLoaded);
    public void GetAddressableBundleAsync(string bundleRelativePath, Action<AssetBundle?>? onLoaded) =>
        GetAssetBundleAsync(AssetDeliverySettings.AddressablePackName, bundleRelativePath, onLoaded);
    public AssetBundle? GetAssetBundle(string packName, string bundleName) => _worker.GetAssetBundle(packName, bundleName);
    public AssetBundle? GetAddressableBundle(string bundleName) => _worker.GetAddressableBundle(bundleName);

    public bool IsAssetPack(AssetDeliveryLocation location) => IsAddressableAssetPack(location.AddressableGroupName);
    public bool IsAddressableAssetPack(string packName) => _config?.IsAddressableGroup(packName) ?? false;
    public bool IsNamedAssetPack(string path) => _config?.AssetPacks.ContainsKey(Path.GetFileNameWithoutExtension(path)) ?? false;

    public static string GetGroupName(string path) => GetIndex(path) is >= 1 and var at ? path[..at] : "";

    public static int GetIndex(string path)
    {
        int at = -1;
        foreach (string suffix in s_knownSuffixes)
            if ((at = path.IndexOf(suffix, StringComparison.InvariantCultureIgnoreCase)) > 0) break;
        return at;
    }
}
