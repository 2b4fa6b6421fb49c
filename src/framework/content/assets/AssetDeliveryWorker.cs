using Vorel.Addressables;

namespace Vorel.AssetDelivery;

/// <summary>Fetches packs and opens files in them. The base class does nothing.</summary>
public class AssetDeliveryWorker
{
    protected AssetDeliveryConfiguration? Config;

    public void Initialize(AssetDeliveryConfiguration configuration) => Config = configuration;
    public virtual AssetBundle? GetAssetBundle(string packName, string bundleName) => null;
    public virtual AssetBundle? GetAddressableBundle(string bundleName) => GetAssetBundle(AssetDeliverySettings.AddressablePackName, bundleName);

    public virtual IEnumerator GetAssetBundleAsync(string packName, string bundleRelativePath, Action<AssetBundle?>? onLoaded) { yield return null; }
    public virtual IEnumerator DownloadAssetPacks() { yield return null; }
}

/// <summary>Reads packs from plain folders.</summary>
public class DefaultWorker : AssetDeliveryWorker
{
    public override AssetBundle? GetAssetBundle(string packName, string bundleName) =>
        AssetPacks.Retrieve(packName).GetAssetLocation(bundleName) is { } path ? AssetBundle.LoadFromFile(path) : null;

    public override IEnumerator GetAssetBundleAsync(string packName, string bundleRelativePath, Action<AssetBundle?>? onLoaded)
    {
        yield return null;
        onLoaded?.Invoke(GetAssetBundle(packName, bundleRelativePath));
    }
}

/// <summary>Retrieves the packs needed at startup one by one and caches their locations.</summary>
public class GooglePlayWorker : AssetDeliveryWorker
{
    readonly Dictionary<string, AssetPackRequest> m_AssetLocations = [];

    public override IEnumerator DownloadAssetPacks()
    {
        yield return base.DownloadAssetPacks();
        if (Config == null) yield break;
        List<string> packs = [.. Config.GetPacksOfDeliveryMode(BundleMode.InstallTime), .. Config.GetPacksOfDeliveryMode(BundleMode.FastFollow),
            .. Config.GetPacksOfDeliveryMode(BundleMode.OnDemand).Where(AssetPacks.IsDownloaded)];
        yield return DownloadRequiredPacks(packs);
    }

    public IEnumerator DownloadRequiredPacks(List<string> packs)
    {
        Log.Info("Checking and Downloading Required AssetPacks.");
        foreach (string pack in packs)
        {
            Log.Info("Retrieving Pack - " + pack);
            var request = AssetPacks.Retrieve(pack);
            while (!request.IsOver) yield return null;
            if (request.Error != AssetDeliveryErrorCode.NoError) Log.Error($"Error Downloading Pack \"{pack}\".\nError: {request.Error}");
            Log.Info("Caching AssetPack location for " + pack);
            m_AssetLocations[pack] = request;
        }
    }

    public override AssetBundle? GetAssetBundle(string packName, string bundleName)
    {
        if (m_AssetLocations.TryGetValue(packName, out var request) && request.GetAssetLocation(bundleName) is { } path) return AssetBundle.LoadFromFile(path);
        Log.Error("Error Getting Asset Location for Pack: " + packName);
        return null;
    }

    public override IEnumerator GetAssetBundleAsync(string packName, string bundleRelativePath, Action<AssetBundle?>? onLoaded)
    {
        yield return base.GetAssetBundleAsync(packName, bundleRelativePath, onLoaded);
        var request = AssetPacks.Retrieve(packName);
        while (!request.IsOver) yield return null;
        if (request.Error != AssetDeliveryErrorCode.NoError) Log.Error($"Error Retrieving Pack \"{packName}\".\nError: {request.Error}");
        onLoaded?.Invoke(request.GetAssetLocation(bundleRelativePath) is { } path ? AssetBundle.LoadFromFile(path) : null);
    }
}
