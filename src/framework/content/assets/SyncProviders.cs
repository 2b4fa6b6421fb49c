// Providers that complete synchronously: bundles, and assets from loaded bundles.
namespace Vorel.Addressables;

public class SyncBundleProvider : ResourceProvider
{
    public sealed class SyncAssetBundleResource : IAssetBundleResource
    {
        AssetBundle? _assetBundle;

        public AssetBundle? GetAssetBundle() => _assetBundle;

        internal void Start(ProvideRequest request)
        {
            string path = request.Location.InternalId;
            _assetBundle = AssetBundle.LoadFromFile(path);
            if (_assetBundle is null) Log.Error("the bundle failed " + path);
            request.Complete(this, _assetBundle is not null);
        }

        internal void Unload()
        {
            _assetBundle?.Unload(true);
            _assetBundle = null;
        }
    }

    public override void Provide(ProvideRequest request) => new SyncAssetBundleResource().Start(request);

    public override void Release(ResourceLocation location, object? asset)
    {
        ArgumentNullException.ThrowIfNull(location);
        if (asset is null) Log.Warning($"Releasing null asset bundle from location {location}.  This is an indication that the bundle failed to load.");
        else (asset as SyncAssetBundleResource)?.Unload();
    }
}

public class SyncBundledAssetProvider : ResourceProvider
{
    sealed class InternalOp
    {
        internal static AssetBundle? LoadBundleFromDependecies(List<object?>? results) =>
            results?.OfType<IAssetBundleResource>().FirstOrDefault()?.GetAssetBundle();

        internal static void Start(ProvideRequest request)
        {
            var dependencies = new List<object?>();
            request.GetDependencies(dependencies);
            if (LoadBundleFromDependecies(dependencies) is not { } bundle)
            {
                request.Complete(null, false, new Exception("Unable to load dependent bundle from location " + request.Location));
                return;
            }
            object? result = Load(bundle, request.Location.InternalId, request.Type);
            request.Complete(result, result is not null);
        }

        static object? Load(AssetBundle bundle, string name, Type type)
        {
            bool isList = type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);
            if (!type.IsArray && !isList) return bundle.LoadAsset(name, type);
            var element = isList ? type.GetGenericArguments()[0] : type.GetElementType()!;
            var assets = bundle.LoadAssetWithSubAssets(name, element);
            var array = Array.CreateInstance(element, assets.Length);
            assets.CopyTo(array, 0);
            return isList ? Activator.CreateInstance(type, array) : array;
        }
    }

    public override void Provide(ProvideRequest request) => InternalOp.Start(request);
}
