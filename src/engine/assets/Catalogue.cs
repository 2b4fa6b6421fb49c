using SkiaSharp;

namespace Engine;

/// <summary>Which path is made by whom. Filled by the stage; files below the content folder are entries too.</summary>
public sealed class Catalogue
{
    internal sealed record Maker(Type Kind, Func<EngineObject?> Make);

    readonly Dictionary<string, List<Maker>> makers = [];
    readonly List<(string name, Action build)> scenes = [];

    internal static Catalogue Current { get; private set; } = new();

    /// <summary>Whatever was made before is forgotten, since its makers are.</summary>
    internal static Catalogue Fill(IEnumerable<StageModule> stage)
    {
        Current = new();
        foreach (var module in stage) Current.Take(module);
        Current.EnterFiles(Host.ContentFolder);
        return Current;
    }

    /// <summary>How files become assets, by extension; every other file is a text asset.</summary>
    internal static readonly Dictionary<string, (Type kind, Func<string, EngineObject> make)> FileKinds = new()
    {
        [".ttf"] = (typeof(Font), file => new Font(file)),
        [".otf"] = (typeof(Font), file => new Font(file)),
        [".png"] = (typeof(Texture), file => Texture.From(File.ReadAllBytes(file))),
        [".jpg"] = (typeof(Texture), file => Texture.From(File.ReadAllBytes(file))),
        [".ogg"] = (typeof(Engine.Sound), Engine.Sound.In),
        [".wav"] = (typeof(Engine.Sound), file => Engine.Sound.From(File.ReadAllBytes(file))),
    };

    public void Template(string path, Func<Node> make) => Enter(path, typeof(Node), () =>
    {
        var node = make();
        Sealing.Seal(node, path);
        return node;
    });

    /// <summary>The first one registered has index 0: "Initialization".</summary>
    public void Scene(string name, Action build)
    {
        if (scenes.Exists(scene => scene.name == name)) Log.Error($"Two scenes are called \"{name}\"");
        else scenes.Add((name, build));
    }

    public void Asset<T>(string path, Func<T> make) where T : EngineObject => Enter(path, typeof(T), () =>
    {
        var it = make();
        if (it is not DataAsset asset) return it;
        Copier.AfterLoad(asset);
        asset.BeginSoon();
        return it;
    });

    /// <summary>Backdrops need no smaller copies: they are never drawn small. In windows lower than `fineFrom` half the pixels each way are enough.</summary>
    public void Picture(string path, int width, int height, Action<SKCanvas> paint, bool isBackdrop = false, int fineFrom = 0) =>
        Keep(path, () => Texture.Painted(width, height, paint, !isBackdrop), (name, make) => Baked.Picture(name, width, height, !isBackdrop, fineFrom, make));

    public void Shape(string path, Func<Mesh> make) => Keep(path, make, Baked.Shape);

    public void Sound(string path, float seconds, Func<double, (float left, float right)> sample) =>
        Keep(path, () => Engine.Sound.Made(seconds, sample), Baked.Sound);

    /// <summary>It took long to make, and lies in a file from then on.</summary>
    internal sealed record Kept(string Path, Type Kind, Delegate Make, System.Reflection.Assembly Stage)
    {
        internal string Key => Kind.Name + " " + Path;
    }

    readonly List<Kept> kept = [];
    internal IReadOnlyList<Kept> KeptThings => kept;

    void Keep<T>(string path, Func<T> make, Func<string, Func<T>, T> take) where T : EngineObject
    {
        Kept it = new(path, typeof(T), make, taken!.Assembly);
        Asset(path, () => take(Makers.NameOf(it), make));
        kept.Add(it);
    }

    Type? taken;

    internal void Take(StageModule module)
    {
        taken = module.GetType();
        module.Register(this);
    }

    void Enter(string path, Type kind, Func<EngineObject?> make)
    {
        path = Resources.Tidy(path) ?? throw new ArgumentException($"\"{path}\" is no path for an asset");
        if (!makers.TryGetValue(path, out var all)) makers[path] = all = [];
        if (all.Exists(maker => maker.Kind == kind)) Log.Error($"\"{path}\" is registered twice as {kind.Name}");
        else all.Add(new(kind, make));
    }

    internal IReadOnlyList<Maker> MakersOf(string path) => makers.TryGetValue(path, out var all) ? all : [];
    internal IEnumerable<string> Paths => makers.Keys;
    internal IReadOnlyList<(string name, Action build)> SceneList => scenes;

    /// <summary>Files win over nothing and lose against code: whoever registers a path means it.</summary>
    internal void EnterFiles(string folder)
    {
        if (!Directory.Exists(folder)) return;
        string baked = Path.Combine(folder, "baked") + Path.DirectorySeparatorChar;       // found by their own names
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            if (file.StartsWith(baked, StringComparison.Ordinal)) continue;
            string path = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
            var (kind, make) = FileKinds.GetValueOrDefault(Path.GetExtension(file).ToLowerInvariant(),
                (typeof(TextAsset), file => new TextAsset(File.ReadAllBytes(file))));
            if (!makers.TryGetValue(path, out var all)) makers[path] = all = [];
            if (!all.Exists(maker => maker.Kind == kind)) all.Add(new(kind, () => Read(file, make)));
        }
    }

    readonly HashSet<string> damaged = [];

    // A damaged file counts as missing, and is named once. Some are asked for in every frame.
    EngineObject? Read(string file, Func<string, EngineObject> make)
    {
        if (damaged.Contains(file)) return null;
        try { return make(file); }
        catch (Exception error) when (Refusals.Is(error) || error is InvalidDataException)
        {
            if (error is InvalidDataException) damaged.Add(file);                         // any other may be over soon
            Log.Error($"{file} cannot be used: {error.Message}");
            return null;
        }
    }
}

public abstract class StageModule
{
    public abstract void Register(Catalogue catalogue);

    /// <summary>It holds the scene that the whole program begins with.</summary>
    public virtual bool IsFirst => false;

    /// <summary>All modules of an assembly. The one with the first scene comes first, and only when the whole program is to start.</summary>
    public static List<StageModule> Of(System.Reflection.Assembly stage, bool starts = false)
    {
        var all = new List<StageModule>();
        foreach (var type in stage.GetTypes().Where(type => !type.IsAbstract && type.IsSubclassOf(typeof(StageModule)))
            .OrderBy(type => type.FullName, StringComparer.Ordinal))
        {
            var module = (StageModule)Activator.CreateInstance(type, nonPublic: true)!;
            if (!module.IsFirst) all.Add(module);
            else if (starts) all.Insert(0, module);
        }
        return all;
    }
}
