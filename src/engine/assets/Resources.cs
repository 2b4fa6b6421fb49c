namespace Engine;

/// <summary>Loads assets by path. The same path always returns the same object; a missing asset is normal and returns null.</summary>
public static class Resources
{
    /// <summary>Holds an asset strongly until it is unloaded, then weakly, as long as something uses it.</summary>
    sealed class Entry
    {
        EngineObject? strong;
        WeakReference<EngineObject>? weak;

        public bool IsLoading;
        public EngineObject? Asset
        {
            get => (strong ?? (weak?.TryGetTarget(out var it) == true ? it : null)) is { IsDestroyed: false } found ? found : null;
            set => strong = value;
        }

        public void MakeWeak()
        {
            if (strong is null) return;
            if (weak is null) weak = new(strong);
            else weak.SetTarget(strong);
            strong = null;
        }

        public void MakeStrong() => strong ??= Asset;
    }

    static readonly Dictionary<AssetRegistry.Factory, Entry> entries = [];

    static Resources() => Statics.OnReset(entries.Clear);

    static readonly string[] extensions = [".json", ".xml", ".txt", ".csv", ".bytes", ".png", ".jpg", ".ogg", ".wav", ".mp3", ".ttf", ".otf",
        ".prefab", ".asset", ".mat"];

    /// <summary>Returns null if the path is missing or has another type. For a component type, returns the template's component.</summary>
    public static T? Load<T>(string path) where T : EngineObject
    {
        if (NormalizePath(path) is not { } normalized) return null;
        if (Find<T>(normalized) is { } found) return found;
        string extension = Path.GetExtension(normalized);
        return extension.Length > 0 && extensions.Contains(extension) ? Find<T>(normalized[..^extension.Length]) : null;
    }

    /// <summary>Like Load, but logs an error if the asset is missing, and tests fail on it.</summary>
    public static T? LoadRequired<T>(string path) where T : EngineObject
    {
        var it = Load<T>(path);
        if (it is null) Log.Error($"There is no {typeof(T).Name} \"{path}\"");
        return it;
    }

    static T? Find<T>(string path) where T : EngineObject
    {
        foreach (var factory in AssetRegistry.Current.FactoriesOf(path))
        {
            if (typeof(T).IsAssignableFrom(factory.Type) || factory.Type.IsAssignableFrom(typeof(T)))
            {
                if (Get(factory, path) is T it) return it;
            }
            else if (factory.Type == typeof(Node) && typeof(Component).IsAssignableFrom(typeof(T)) && Get(factory, path) is Node template)
            {
                if (template.Get<T>() is { } component) return component;
            }
        }
        return null;
    }

    static EngineObject? Get(AssetRegistry.Factory factory, string path)
    {
        if (!entries.TryGetValue(factory, out var entry)) entries[factory] = entry = new();
        if (entry.Asset is { } known)
        {
            TextureStreaming.Record(known);
            return known;
        }
        if (entry.IsLoading)
        {
            Log.Error($"\"{path}\" depends on itself");
            return null;
        }
        EngineObject? it;
        entry.IsLoading = true;
        try { it = TextureStreaming.Create(factory); }
        finally { entry.IsLoading = false; }
        if (it is null) return null;
        if (it.Name.Length == 0) it.Name = path[(path.LastIndexOf('/') + 1)..];
        return entry.Asset = it;
    }

    /// <summary>Loads all assets in a folder and its subfolders, or a single file; sorted by name.</summary>
    public static T[] LoadAll<T>(string folder) where T : EngineObject
    {
        if (NormalizePath(folder) is not { } normalized) return [];
        var found = new List<T>();
        string start = normalized.Length == 0 ? "" : normalized + "/";
        foreach (string path in AssetRegistry.Current.Paths.Where(path => path.StartsWith(start, StringComparison.Ordinal)).ToArray())
            if (Find<T>(path) is { } it) found.Add(it);
        if (found.Count == 0 && Load<T>(normalized) is { } single) found.Add(single);
        return [.. found.OrderBy(it => it.Name, StringComparer.Ordinal)];
    }

    /// <summary>Completes at least one frame later, when the asset's textures are ready to be drawn.</summary>
    public static Operation<T> LoadAsync<T>(string path) where T : EngineObject
    {
        var operation = new Operation<T>();
        MainThread.Post(() =>
        {
            var found = Load<T>(path);
            TextureStreaming.WhenReady(found, () => operation.Finish(found));
        });
        return operation;
    }

    /// <summary>Lets workers decode the textures of things that will be visible soon.</summary>
    public static void Preload(Node root)
    {
        if (!Time.IsFixed) foreach (var texture in TextureStreaming.TexturesOf(root)) texture.Preload();
    }

    /// <summary>Frees the asset when its last user lets go; until then, every load returns the same object.</summary>
    public static void Unload(EngineObject asset)
    {
        foreach (var entry in entries.Values)
            if (ReferenceEquals(entry.Asset, asset)) entry.MakeWeak();
    }

    /// <summary>Runs in the next frame, after this frame's destructions. In view it would stutter: it is left to the next loading screen.</summary>
    public static Operation UnloadUnused(bool isCovered = false)
    {
        var operation = new Operation();
        MainThread.Post(() =>
        {
            if (!isCovered)
            {
                operation.Finish();
                return;
            }
            Gpu.ScreenLeftFrame = Time.Frame;
            ReleaseUnused();
            MainThread.Post(() =>                                    // each of the two takes as long as a frame
            {
                Gpu.TrimMemory();
                operation.Finish();
            });
        });
        return operation;
    }

    /// <summary>Raised between two screens, for pools to release what they keep.</summary>
    internal static event Action? Trimming;

    static void ReleaseUnused()
    {
        foreach (var entry in entries.Values)
            entry.MakeWeak();
        Lifecycle.ClearDestroyedTrees();
        CollectGarbage();
        foreach (var entry in entries.Values) entry.MakeStrong();
    }

    /// <summary>Also compacts the managed heap. Takes as long as some frames: only for use behind a loading screen.</summary>
    internal static void CollectGarbage()
    {
        AudioDevice.Prebuffer();
        GC.Collect(2, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        GC.WaitForPendingFinalizers();
    }

    /// <summary>For use behind a loading screen, before the next screen loads: evicts all textures from GPU memory except
    /// those just drawn, the loading screen's own.</summary>
    public static void EvictUnseen() => Texture.Evict(2);

    /// <summary>Called when the next screen is about to appear: once it is drawn, what only the previous one needed leaves GPU memory.</summary>
    public static void ScheduleTrim() => Gpu.FramesUntilTrim = 3;

    /// <summary>Draws everything that is loaded once, invisibly, over the next frames, so that nothing stutters when it appears. The first time takes
    /// a second. "later" adds scenes that may follow without a loading screen.</summary>
    public static void WarmUp(bool isCovered = false, IEnumerable<string>? later = null)
    {
        if (isCovered)
        {
            Trimming?.Invoke();
            AssetCache.EndPreload();
        }
        ShaderWarmup.Start(isCovered, later ?? []);
    }
    public static bool IsWarmingUp => ShaderWarmup.IsRunning;

    internal static IEnumerable<T> GetLoaded<T>() where T : EngineObject => entries.Values.Select(it => it.Asset).OfType<T>();

    /// <summary>Called when the program ends, so that data assets run their hooks.</summary>
    internal static void DestroyAll()
    {
        foreach (var entry in entries.Values.ToArray())
            if (entry.Asset is { } asset and not Node) EngineObject.DestroyNow(asset);
    }

    /// <summary>Paths may come from texts and saved files: none may point outside the content.</summary>
    internal static string? NormalizePath(string? path)
    {
        if (path is null || path.StartsWith('/') || path.Contains('\\') || path.Contains(':')) return null;
        path = path.TrimEnd('/');
        return path is ".." || path.StartsWith("../", StringComparison.Ordinal) || path.EndsWith("/..", StringComparison.Ordinal)
            || path.Contains("/../", StringComparison.Ordinal) ? null : path;
    }
}
