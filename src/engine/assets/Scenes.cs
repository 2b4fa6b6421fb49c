using System.Collections.Immutable;

namespace Engine;

/// <summary>Root nodes that are loaded and unloaded together. Two scenes of the same name may briefly coexist.</summary>
public sealed class Scene
{
    internal readonly List<Node> RootList = [];
    ImmutableArray<Node> roots = [];

    internal Scene(string name, int index) => (Name, Index) = (name, index);

    public string Name { get; }
    public int Index { get; }                                                             // in order of registration; -1: created in code
    public ImmutableArray<Node> Roots => roots.IsDefault ? roots = [.. RootList] : roots;

    internal bool IsLive = true;                                                          // false while it is being built
    internal bool IsUnloading;

    internal void AddRoot(Node node)
    {
        node.SetScene(this);
        RootList.Add(node);
        InvalidateRoots();
    }

    internal void InvalidateRoots() => roots = default;
}

public static class Scenes
{
    static readonly List<(Scene scene, Operation operation)> unloading = [];
    static Scene? active;

    static Scenes()
    {
        Reset();
        Statics.OnReset(Reset);
    }

    static void Reset()
    {
        Persistent = new("Lasting", -1);
        AllLoaded = [Persistent];
        Loaded = [];
        unloading.Clear();
        (active, SceneLoaded) = (null, null);
    }

    internal static Scene Persistent { get; private set; } = null!;
    internal static ImmutableArray<Scene> AllLoaded { get; private set; }                 // the loaded ones, then the persistent one

    public static ImmutableArray<Scene> Loaded { get; private set; }
    public static event Action<Scene>? SceneLoaded;                                       // after OnCreated and OnEnabled, before OnFirstFrame

    public static bool Has(string name)
    {
        foreach (var scene in AssetRegistry.Current.SceneList)
            if (scene.name == name) return true;
        return false;
    }

    /// <summary>New nodes and copies without a parent go here; at first the persistent scene.</summary>
    public static Scene Active
    {
        get => active ?? Persistent;
        set => active = Loaded.Contains(value) ? value : null;
    }

    /// <summary>For a scene that will load soon, behind a loading screen: workers start to read what it used last time.</summary>
    public static void Preload(string name) => AssetCache.Preload(name);

    /// <summary>Loads a scene in a later frame; over when its hooks have run. With isInView, no loading screen hides this, so its textures must be
    /// ready first: to learn which they are, the scene is built once beforehand.</summary>
    public static Operation Load(string name, bool additive = true, bool isInView = false)
    {
        var operation = new Operation();
        MainThread.Post(() =>
        {
            if (isInView && !TextureStreaming.IsRecorded(name)) BuildPreview(name);
            TextureStreaming.WhenReady(name, () =>
            {
                LoadNow(name, additive);
                operation.Finish();
            });
        });
        return operation;
    }

    /// <summary>Builds a scene without running any hooks, to find out what it will need.</summary>
    internal static IReadOnlyList<Node> BuildPreview(string name)
    {
        var scene = new Scene(name, -1) { IsLive = false };
        ulong randomState = Rng.State;
        foreach (var (known, build) in AssetRegistry.Current.SceneList)
            if (known == name) TextureStreaming.RecordScene(name, () => BuildScope.Run(scene, () =>
            {
                build();
                foreach (var root in scene.Roots) Component.Preload(root);
                return scene;
            }));
        Rng.State = randomState;
        return scene.RootList;
    }

    /// <summary>OnCreated and OnEnabled run inside the call.</summary>
    public static void LoadNow(string name, bool additive = true) => LoadNow(name, additive, null);

    internal static void LoadNow(string name, bool additive, Action? onBuilt)
    {
        var known = AssetRegistry.Current.SceneList;
        int index = 0;
        while (index < known.Count && known[index].name != name) index++;
        if (index == known.Count)
        {
            Log.Error($"There is no scene \"{name}\"");
            return;
        }
        TextureStreaming.Preload(name);
        var before = Loaded;
        var scene = new Scene(name, index) { IsLive = false };
        Add(scene);
        BuildScope.Run(scene, () =>
        {
            known[index].build();
            return scene;
        });
        foreach (var root in scene.Roots) TemplateValidator.Validate(root, name);
        if (active is null || !additive) active = scene;
        onBuilt?.Invoke();
        scene.IsLive = true;
        Lifecycle.Activate(scene.Roots.AsSpan());
        if (!additive)
            foreach (var other in before)
                if (other.Index != 0) Unload(other);
        try { SceneLoaded?.Invoke(scene); }
        catch (Exception error) { Log.Error(error); }
    }

    /// <summary>Active falls back to the first scene at once; the nodes are destroyed at the end of this frame.</summary>
    public static Operation Unload(Scene scene)
    {
        var operation = new Operation();
        if (scene.IsUnloading || !Loaded.Contains(scene))
        {
            Log.Error($"The scene \"{scene.Name}\" is not loaded");
            operation.Finish();
            return operation;
        }
        scene.IsUnloading = true;
        if (Active == scene) active = Loaded.FirstOrDefault(other => !other.IsUnloading);
        foreach (var root in scene.Roots) EngineObject.Destroy(root);
        unloading.Add((scene, operation));
        return operation;
    }

    /// <summary>Runs in the Destruction step, after the destructions.</summary>
    internal static void FinishUnloading()
    {
        if (unloading.Count == 0) return;
        foreach (var (scene, _) in unloading)
        {
            foreach (var late in scene.Roots) EngineObject.DestroyNow(late);
            Loaded = Loaded.Remove(scene);
            AllLoaded = AllLoaded.Remove(scene);
        }
        var ended = unloading.ToArray();
        unloading.Clear();
        foreach (var (_, operation) in ended) operation.Finish();
    }

    public static Scene Create(string name)
    {
        var scene = new Scene(name, -1);
        Add(scene);
        return scene;
    }

    static void Add(Scene scene)
    {
        Loaded = Loaded.Add(scene);
        AllLoaded = Loaded.Add(Persistent);
    }
}
