namespace Vorel.Addressables;

/// <summary>A bundle of assets: a resource folder shipped with the game, or a downloaded file.</summary>
public sealed class AssetBundle
{
    static readonly List<AssetBundle> loaded = [];
    readonly string folder;

    static AssetBundle() => Statics.OnReset(loaded.Clear);
    AssetBundle(string folder)
    {
        this.folder = folder;
        loaded.Add(this);
    }

    public string Name => Path.GetFileName(folder);
    public static IReadOnlyList<AssetBundle> GetAllLoadedAssetBundles() => loaded;

    readonly Dictionary<string, EngineObject?>? held;                                     // contents of a file; null for a folder

    AssetBundle(string path, Dictionary<string, EngineObject?> held) : this(path) => this.held = held;

    /// <summary>Returns null for an empty or missing folder, and for a file that is not a complete pack.</summary>
    public static AssetBundle? LoadFromFile(string path)
    {
        if (File.Exists(path)) return PackFile.Read(path) is { } assets ? new(path, assets) : null;
        return Resources.LoadAll<EngineObject>(path.TrimEnd('/') + "/").Length == 0 ? null : new AssetBundle(path.TrimEnd('/'));
    }

    public EngineObject? LoadAsset(string name, Type type)
    {
        if (held != null) return held.GetValueOrDefault(name) is { } it && type.IsInstanceOfType(it) ? it : null;
        var asset = Resources.Load<EngineObject>(folder + "/" + name);
        return type.IsInstanceOfType(asset) ? asset : null;
    }

    /// <summary>Returns the named asset and everything below it.</summary>
    public EngineObject[] LoadAssetWithSubAssets(string name, Type type)
    {
        if (held != null)
            return [.. held.Where(it => it.Key == name || it.Key.StartsWith(name + "/", StringComparison.Ordinal))
                .Select(it => it.Value).OfType<EngineObject>().Where(type.IsInstanceOfType)];
        var assets = Resources.LoadAll<EngineObject>(folder + "/" + name + "/").AsEnumerable();
        if (Resources.Load<EngineObject>(folder + "/" + name) is { } first) assets = assets.Prepend(first);
        return [.. assets.Distinct().Where(type.IsInstanceOfType)];
    }

    public void Unload(bool unloadAllLoadedObjects)
    {
        loaded.Remove(this);
        if (!unloadAllLoadedObjects) return;
        if (held != null)
        {
            foreach (var asset in held.Values) EngineObject.Destroy(asset);
            return;
        }
        foreach (var asset in Resources.LoadAll<EngineObject>(folder + "/")) Resources.Unload(asset);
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
