using System.Collections.Immutable;

namespace Engine;

public sealed class Scene
{
    public string Name { get; } = "";
    public int Index { get; }
    public ImmutableArray<Node> Roots { get; } = [];
}

public static class Scenes
{
    public static Scene Active { get; set; } = null!;                                     // new nodes and copies without parent go here; at first the lasting scene
    public static ImmutableArray<Scene> Loaded { get; } = [];
    public static Operation Load(string name, bool additive = true) => default!;          // in a later frame; over when its hooks have run
    public static void LoadNow(string name, bool additive = true) { }                     // creation and enable hooks inside the call
    public static Operation Unload(Scene scene) => default!;                              // Active falls back to the first scene at once; nodes go at the end of this frame
    public static Scene Make(string name) => default!;
    public static event Action<Scene>? Arrived { add { } remove { } }                     // after creation and enable hooks, before OnFirstFrame
}
