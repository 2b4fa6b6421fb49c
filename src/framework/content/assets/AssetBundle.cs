namespace Vorel.Addressables;

/// <summary>A bundle of assets: a resource folder shipped with the game, or a downloaded file.</summary>
public sealed class AssetBundle
{
    static readonly List<AssetBundle> loadedBundles = [];
    readonly string path;

    static AssetBundle() => Statics.OnReset(loadedBundles.Clear);
    AssetBundle(string path)
    {
        this.path = path;
        loadedBundles.Add(this);
    }

    public string Name => Path.GetFileName(path);
    public static IReadOnlyList<AssetBundle> GetAllLoadedAssetBundles() => loadedBundles;

    readonly Dictionary<string, EngineObject?>? contents;                                 // contents of a file; null for a folder

    AssetBundle(string path, Dictionary<string, EngineObject?> contents) : this(path) => this.contents = contents;

    /// <summary>Returns null for an empty or missing folder, and for a file that is not a complete pack.</summary>
    public static AssetBundle? LoadFromFile(string path)
    {
        if (File.Exists(path)) return PackFile.Read(path) is { } assets ? new(path, assets) : null;
        return Resources.LoadAll<EngineObject>(path.TrimEnd('/') + "/").Length == 0 ? null : new AssetBundle(path.TrimEnd('/'));
    }

    public EngineObject? LoadAsset(string name, Type type)
    {
        if (contents != null) return contents.GetValueOrDefault(name) is { } it && type.IsInstanceOfType(it) ? it : null;
        var asset = Resources.Load<EngineObject>(path + "/" + name);
        return type.IsInstanceOfType(asset) ? asset : null;
    }

    /// <summary>Returns the named asset and everything below it.</summary>
    public EngineObject[] LoadAssetWithSubAssets(string name, Type type)
    {
        if (contents != null)
            return [.. contents.Where(it => it.Key == name || it.Key.StartsWith(name + "/", StringComparison.Ordinal))
                .Select(it => it.Value).OfType<EngineObject>().Where(type.IsInstanceOfType)];
        var assets = Resources.LoadAll<EngineObject>(path + "/" + name + "/").AsEnumerable();
        if (Resources.Load<EngineObject>(path + "/" + name) is { } first) assets = assets.Prepend(first);
        return [.. assets.Distinct().Where(type.IsInstanceOfType)];
    }

    public void Unload(bool unloadAllLoadedObjects)
    {
        loadedBundles.Remove(this);
        if (!unloadAllLoadedObjects) return;
        if (contents != null)
        {
            foreach (var asset in contents.Values) EngineObject.Destroy(asset);
            return;
        }
        foreach (var asset in Resources.LoadAll<EngineObject>(path + "/")) Resources.Unload(asset);
    }

    /// <summary>Unloads the bundle and all assets loaded from it in a later frame.</summary>
    public Operation UnloadAsync()
    {
        var operation = new ManualOperation();
        MainThread.Post(() =>
        {
            Unload(true);
            operation.End();
        });
        return operation;
    }
}

sealed class ManualOperation : Operation
{
    public void End() => Finish();
}

public interface IAssetBundleResource
{
    AssetBundle? GetAssetBundle();
}

public sealed record ResourceLocation(string InternalId, string PrimaryKey = "")
{
    public override string ToString() => InternalId;
}

/// <summary>A request to a provider, which completes it exactly once.</summary>
public sealed class ProvideRequest(ResourceLocation location, Type type, List<object?>? dependencies = null)
{
    public ResourceLocation Location { get; } = location;
    public Type Type { get; } = type;
    public bool IsDone { get; private set; }
    public bool Success { get; private set; }
    public object? Result { get; private set; }
    public Exception? Error { get; private set; }

    public void GetDependencies(List<object?> into) => into.AddRange(dependencies ?? []);
    public void Complete(object? result, bool success, Exception? error = null)
    {
        Result = result;
        Success = success;
        Error = error;
        IsDone = true;
    }
}

public abstract class ResourceProvider
{
    public abstract void Provide(ProvideRequest request);
    public virtual void Release(ResourceLocation location, object? asset) { }
}
