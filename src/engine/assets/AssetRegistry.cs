using SkiaSharp;

namespace Engine;

/// <summary>Maps asset paths to their factories. Filled by the stage; files below the content folder are entries, too.</summary>
public sealed class AssetRegistry
{
    internal sealed record Factory(Type Type, Func<EngineObject?> Create);

    readonly Dictionary<string, List<Factory>> factories = [];
    readonly List<(string name, Action build)> scenes = [];

    internal static AssetRegistry Current { get; private set; } = new();

    /// <summary>Assets loaded before are forgotten along with their factories.</summary>
    internal static AssetRegistry Fill(IEnumerable<StageModule> stage)
    {
        Current = new();
        foreach (var module in stage) Current.AddModule(module);
        Current.AddFiles(Host.ContentFolder);
        return Current;
    }

    /// <summary>How files become assets, by extension; any other file is a text asset.</summary>
    internal static readonly Dictionary<string, (Type kind, Func<string, EngineObject> make)> FileTypes = new()
    {
        [".ttf"] = (typeof(Font), file => new Font(file)),
        [".otf"] = (typeof(Font), file => new Font(file)),
        [".png"] = (typeof(Texture), file => Texture.From(File.ReadAllBytes(file))),
        [".jpg"] = (typeof(Texture), file => Texture.From(File.ReadAllBytes(file))),
        [".ogg"] = (typeof(Engine.Sound), Engine.Sound.FromFile),
        [".wav"] = (typeof(Engine.Sound), file => Engine.Sound.From(File.ReadAllBytes(file))),
    };

    public void AddTemplate(string path, Func<Node> make) => Add(path, typeof(Node), () =>
    {
        var node = make();
        TemplateValidator.Validate(node, path);
        return node;
    });

    /// <summary>The first scene registered has index 0: "Initialization".</summary>
    public void AddScene(string name, Action build)
    {
        if (scenes.Exists(scene => scene.name == name)) Log.Error($"The scene \"{name}\" is registered twice");
        else scenes.Add((name, build));
    }

    public void AddAsset<T>(string path, Func<T> make) where T : EngineObject => Add(path, typeof(T), () =>
    {
        var it = make();
        if (it is not DataAsset asset) return it;
        Copier.CallAfterLoad(asset);
        asset.QueueInitialize();
        return it;
    });

    /// <summary>Backdrops get no mipmaps: they are never drawn small. In windows lower than "fullSizeFrom", textures are loaded at half size.</summary>
    public void AddTexture(string path, int width, int height, Action<SKCanvas> paint, bool isBackdrop = false, int fullSizeFrom = 0) =>
        AddCached(path, () => Texture.Paint(width, height, paint, !isBackdrop),
            (name, make) => AssetCache.GetTexture(name, width, height, !isBackdrop, fullSizeFrom, make));

    public void AddMesh(string path, Func<Mesh> make) => AddCached(path, make, AssetCache.GetMesh);

    /// <summary>An asset that is slow to generate, and therefore kept in a file.</summary>
    internal sealed record CachedAsset(string Path, Type Type, Delegate Create, System.Reflection.Assembly Stage)
    {
        internal string Id => Type.Name + " " + Path;
    }

    readonly List<CachedAsset> cachedAssets = [];
    internal IReadOnlyList<CachedAsset> CachedAssets => cachedAssets;

    void AddCached<T>(string path, Func<T> make, Func<string, Func<T>, T> getOrCreate) where T : EngineObject
    {
        CachedAsset it = new(path, typeof(T), make, currentModule!.Assembly);
        AddAsset(path, () => getOrCreate(CacheKeys.KeyOf(it), make));
        cachedAssets.Add(it);
    }

    Type? currentModule;

    internal void AddModule(StageModule module)
    {
        currentModule = module.GetType();
        module.Register(this);
    }

    void Add(string path, Type kind, Func<EngineObject?> make)
    {
        path = Resources.NormalizePath(path) ?? throw new ArgumentException($"\"{path}\" is not a valid asset path");
        if (!factories.TryGetValue(path, out var all)) factories[path] = all = [];
        if (all.Exists(factory => factory.Type == kind)) Log.Error($"\"{path}\" is registered twice as {kind.Name}");
        else all.Add(new(kind, make));
    }

    internal IReadOnlyList<Factory> FactoriesOf(string path) => factories.TryGetValue(path, out var all) ? all : [];
    internal IEnumerable<string> Paths => factories.Keys;
    internal IReadOnlyList<(string name, Action build)> SceneList => scenes;

    /// <summary>Adds files as assets. Code that registers the same path takes precedence.</summary>
    internal void AddFiles(string folder)
    {
        if (!Directory.Exists(folder)) return;
        string baked = Path.Combine(folder, "baked") + Path.DirectorySeparatorChar;       // found by their own names, see AssetCache
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            if (file.StartsWith(baked, StringComparison.Ordinal)) continue;
            string path = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
            var (kind, make) = FileTypes.GetValueOrDefault(Path.GetExtension(file).ToLowerInvariant(),
                (typeof(TextAsset), file => new TextAsset(File.ReadAllBytes(file))));
            if (!factories.TryGetValue(path, out var all)) factories[path] = all = [];
            if (!all.Exists(factory => factory.Type == kind)) all.Add(new(kind, () => Read(file, make)));
        }
    }

    readonly HashSet<string> damaged = [];

    // A damaged file counts as missing and is logged only once, because some are requested in every frame.
    EngineObject? Read(string file, Func<string, EngineObject> make)
    {
        if (damaged.Contains(file)) return null;
        try { return make(file); }
        catch (Exception error) when (FileErrors.Is(error) || error is InvalidDataException)
        {
            if (error is InvalidDataException) damaged.Add(file);                         // other errors may be temporary
            Log.Error($"{file} cannot be loaded: {error.Message}");
            return null;
        }
    }
}

public abstract class StageModule
{
    public abstract void Register(AssetRegistry registry);

    /// <summary>True for the module with the program's first scene.</summary>
    public virtual bool IsFirst => false;

    /// <summary>Creates all modules of an assembly. The one with the first scene comes first, and only if the whole program starts.</summary>
    public static List<StageModule> Of(System.Reflection.Assembly stage, bool includeFirst = false)
    {
        var all = new List<StageModule>();
        foreach (var type in stage.GetTypes().Where(type => !type.IsAbstract && type.IsSubclassOf(typeof(StageModule)))
            .OrderBy(type => type.FullName, StringComparer.Ordinal))
        {
            var module = (StageModule)Activator.CreateInstance(type, nonPublic: true)!;
            if (!module.IsFirst) all.Add(module);
            else if (includeFirst) all.Insert(0, module);
        }
        return all;
    }
}
