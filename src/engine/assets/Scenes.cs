using System.Collections.Immutable;

namespace Engine;

/// <summary>Topmost nodes that come and go together. Two of one name may be loaded for a moment.</summary>
public sealed class Scene
{
    internal readonly List<Node> RootList = [];
    ImmutableArray<Node> roots = [];

    internal Scene(string name, int index) => (Name, Index) = (name, index);

    public string Name { get; }
    public int Index { get; }                                                             // in the order of registration; -1: made by code
    public ImmutableArray<Node> Roots => roots.IsDefault ? roots = [.. RootList] : roots;

    internal bool IsAwake = true;                                                         // false while it is being built
    internal bool IsLeaving;

    internal void Take(Node node)
    {
        node.SetHome(this);
        RootList.Add(node);
        Forget();
    }

    internal void Forget() => roots = default;
}

public static class Scenes
{
    static readonly List<(Scene scene, Operation operation)> leaving = [];
    static Scene? active;

    static Scenes()
    {
        Begin();
        Statics.OnReset(Begin);
    }

    static void Begin()
    {
        Lasting = new("Lasting", -1);
        Everything = [Lasting];
        Loaded = [];
        leaving.Clear();
        (active, Arrived) = (null, null);
    }

    internal static Scene Lasting { get; private set; } = null!;
    internal static ImmutableArray<Scene> Everything { get; private set; }                // the loaded ones, then the lasting one

    public static ImmutableArray<Scene> Loaded { get; private set; }
    public static event Action<Scene>? Arrived;                                           // after creation and enable hooks, before OnFirstFrame

    public static bool Has(string name)
    {
        foreach (var scene in Catalogue.Current.SceneList)
            if (scene.name == name) return true;
        return false;
    }

    /// <summary>New nodes and copies without parent go here; at first the lasting scene.</summary>
    public static Scene Active
    {
        get => active ?? Lasting;
        set => active = Loaded.Contains(value) ? value : null;
    }

    public static bool IsKnown(string name) => Catalogue.Current.SceneList.Any(scene => scene.name == name);

    /// <summary>It will be loaded soon, behind a cover: workers begin with what it took the last time.</summary>
    public static void Expect(string name) => Baked.Expect(name);

    /// <summary>In a later frame; over when its hooks have run. Before what comes in view, with no cover to hide its loading, its pictures must be there: so
    /// the first time it is made once to learn them.</summary>
    public static Operation Load(string name, bool additive = true, bool isInView = false)
    {
        var operation = new Operation();
        Messages.Post(() =>
        {
            if (isInView && !Arrivals.Knows(name)) Sketch(name);
            Arrivals.Await(name, () =>
            {
                LoadNow(name, additive);
                operation.Finish();
            });
        });
        return operation;
    }

    /// <summary>What a scene consists of, without any life: for whoever wants to know what it will need.</summary>
    internal static IReadOnlyList<Node> Sketch(string name)
    {
        var scene = new Scene(name, -1) { IsAwake = false };
        ulong dice = Dice.State;
        foreach (var (known, build) in Catalogue.Current.SceneList)
            if (known == name) Arrivals.Learn(name, () => Workshop.Run(scene, () =>
            {
                build();
                foreach (var root in scene.Roots) Component.Foresee(root);
                return scene;
            }));
        Dice.State = dice;
        return scene.RootList;
    }

    /// <summary>Creation and enable hooks run inside the call.</summary>
    public static void LoadNow(string name, bool additive = true) => LoadNow(name, additive, null);

    internal static void LoadNow(string name, bool additive, Action? built)
    {
        var known = Catalogue.Current.SceneList;
        int index = 0;
        while (index < known.Count && known[index].name != name) index++;
        if (index == known.Count)
        {
            Log.Error($"There is no scene \"{name}\"");
            return;
        }
        Arrivals.Begin(name);
        var before = Loaded;
        var scene = new Scene(name, index) { IsAwake = false };
        Enter(scene);
        Workshop.Run(scene, () =>
        {
            known[index].build();
            return scene;
        });
        foreach (var root in scene.Roots) Sealing.Seal(root, name);
        if (active is null || !additive) active = scene;
        built?.Invoke();
        scene.IsAwake = true;
        Life.Awaken(scene.Roots.AsSpan());
        if (!additive)
            foreach (var other in before)
                if (other.Index != 0) Unload(other);
        try { Arrived?.Invoke(scene); }
        catch (Exception error) { Log.Error(error); }
    }

    /// <summary>Active falls back to the first scene at once; the nodes go at the end of this frame.</summary>
    public static Operation Unload(Scene scene)
    {
        var operation = new Operation();
        if (scene.IsLeaving || !Loaded.Contains(scene))
        {
            Log.Error($"The scene \"{scene.Name}\" is not loaded");
            operation.Finish();
            return operation;
        }
        scene.IsLeaving = true;
        if (Active == scene) active = Loaded.FirstOrDefault(other => !other.IsLeaving);
        foreach (var root in scene.Roots) EngineObject.Destroy(root);
        leaving.Add((scene, operation));
        return operation;
    }

    /// <summary>The step Destruction, after the destructions.</summary>
    internal static void Leave()
    {
        if (leaving.Count == 0) return;
        foreach (var (scene, _) in leaving)
        {
            foreach (var late in scene.Roots) EngineObject.DestroyNow(late);
            Loaded = Loaded.Remove(scene);
            Everything = Everything.Remove(scene);
        }
        var ended = leaving.ToArray();
        leaving.Clear();
        foreach (var (_, operation) in ended) operation.Finish();
    }

    public static Scene Make(string name)
    {
        var scene = new Scene(name, -1);
        Enter(scene);
        return scene;
    }

    static void Enter(Scene scene)
    {
        Loaded = Loaded.Add(scene);
        Everything = Loaded.Add(Lasting);
    }
}
