// Providers that load a file from its pack if its group is delivered that way, else from its own path.
using Vorel.AssetDelivery;
using Vorel.Core;

namespace Vorel.Addressables;

public abstract class BundleProvider
{
    Action<AssetBundle?>? _loaded;

    public void InitiateLoad(AssetDeliveryLocation location, Action<AssetBundle?>? onLoaded)
    {
        _loaded = onLoaded;
        Load(location);
    }

    protected abstract void Load(AssetDeliveryLocation location);
    protected void OnLoaded(AssetBundle? bundle) => _loaded?.Invoke(bundle);
}

public class FileProvider(bool isAsync) : BundleProvider
{
    readonly bool _isAsync = isAsync;

    protected override void Load(AssetDeliveryLocation location)
    {
        if (_isAsync) FileLoadAsync(location.InternalId);
        else FileLoad(location.InternalId);
    }

    public void FileLoadAsync(string path) => MainThread.Post(() => OnCompleted(AssetBundle.LoadFromFile(path)));
    public void FileLoad(string path) => OnLoaded(AssetBundle.LoadFromFile(path));
    public void OnCompleted(AssetBundle? bundle) => OnLoaded(bundle);
}

public class PlayAssetDeliveryProvider(bool isAsync) : BundleProvider
{
    readonly bool _isAsync = isAsync;
    AssetDeliveryService? _assetDeliveryService;

    public AssetDeliveryService? AssetDeliveryService => _assetDeliveryService ??= CoreServices.Get<IAssetDeliveryService>() as AssetDeliveryService;

    protected override void Load(AssetDeliveryLocation location)
    {
        if (_isAsync) PadLoadAsync(location);
        else PadLoad(location);
    }

    public void PadLoadAsync(AssetDeliveryLocation location)
    {
        if (AssetDeliveryService is { } service) service.GetAddressableBundleAsync(location.BundleLocationInAssetPack, OnBundleRetrieved);
        else OnBundleRetrieved(null);
    }

    public void PadLoad(AssetDeliveryLocation location) => OnBundleRetrieved(AssetDeliveryService?.GetAddressableBundle(location.BundleLocationInAssetPack));
    public void OnBundleRetrieved(AssetBundle? bundle) => OnLoaded(bundle);
}

/// <summary>Holds the bundle loaded for a request.</summary>
public class VorelAssetBundleResource(bool isAsync) : IAssetBundleResource
{
    public static readonly bool SupportAsyncUnloading = true;

    readonly bool _isAsync = isAsync;
    AssetBundle? _assetBundle;
    ProvideRequest? _handle;

    public AssetBundle? GetAssetBundle() => _assetBundle;

    public void Start(ProvideRequest request, Operation? operation)
    {
        _handle = request;
        if (operation == null || operation.IsOver) Load();
        else operation.Done += Load;
    }

    public void Load()
    {
        AssetDeliveryLocation location = new(_handle!.Location);
        BundleProvider provider = UseAssetDelivery(location) ? new PlayAssetDeliveryProvider(_isAsync) : new FileProvider(_isAsync);
        provider.InitiateLoad(location, OnLoaded);
    }

    public static bool UseAssetDelivery(AssetDeliveryLocation location) => CoreServices.Get<IAssetDeliveryService>()?.IsAssetPack(location) ?? false;

    public void OnLoaded(AssetBundle? bundle)
    {
        _assetBundle = bundle;
        _handle!.Complete(this, bundle != null);
    }

    public void Unload(out Operation? operation)
    {
        operation = _isAsync && SupportAsyncUnloading ? _assetBundle?.UnloadAsync() : null;
        if (operation == null) _assetBundle?.Unload(true);
        _assetBundle = null;
    }
}

public class VorelAsyncAssetBundleProvider : ResourceProvider
{
    static readonly Dictionary<string, Operation> m_UnloadingBundles = [];
    static VorelAsyncAssetBundleProvider() => Statics.OnReset(m_UnloadingBundles.Clear);

    public override void Provide(ProvideRequest request) =>
        new VorelAssetBundleResource(true).Start(request,
            VorelAssetBundleResource.SupportAsyncUnloading ? m_UnloadingBundles.GetValueOrDefault(request.Location.InternalId) : null);

    public override void Release(ResourceLocation location, object? asset)
    {
        if (!CanRelease(location, asset, out var resource)) return;
        resource!.Unload(out var operation);
        if (operation == null || !VorelAssetBundleResource.SupportAsyncUnloading) return;
        m_UnloadingBundles[location.InternalId] = operation;
        operation.Done += () => m_UnloadingBundles.Remove(location.InternalId);
    }

    internal static bool CanRelease(ResourceLocation location, object? asset, out VorelAssetBundleResource? resource)
    {
        ArgumentNullException.ThrowIfNull(location);
        if (asset is null) Log.Warning($"Releasing null asset bundle from location {location}.  This is an indication that the bundle failed to load.");
        resource = asset as VorelAssetBundleResource;
        return resource != null;
    }
}

public class VorelSyncAssetBundleProvider : ResourceProvider
{
    public override void Provide(ProvideRequest request) => new VorelAssetBundleResource(false).Start(request, null);

    public override void Release(ResourceLocation location, object? asset)
    {
        if (VorelAsyncAssetBundleProvider.CanRelease(location, asset, out var resource)) resource!.Unload(out _);
    }
}
