// Calls plain objects once per frame. Exists from startup to the end.

namespace Vorel.Utilities;

/// <summary>Runs after all other components, so that a call delayed by one frame runs in the next one.</summary>
[Order(1000)]
public class UpdateRunner : Component
{
    public delegate void UpdateDelegate();

    const string NodeName = "Update Runner";
    static UpdateRunner? instance;

    static UpdateRunner() => Statics.OnReset(() => (instance, UpdateCallback, LateUpdateCallback) = (null, null, null));

    /// <summary>Each pass calls the handlers that were registered when it began.</summary>
    public static event UpdateDelegate? UpdateCallback;
    public static event UpdateDelegate? LateUpdateCallback;

    public static UpdateRunner Instance
    {
        get
        {
            Create();
            return instance!;
        }
    }

    [Startup(StartupPhase.BeforeFirstScene, -1000)]
    public static void Create()
    {
        if (instance is { Exists: true }) return;
        instance = Node.FindEverywhere<UpdateRunner>().FirstOrDefault();
        if (instance is { Exists: true }) return;
        var node = new Node(NodeName);
        instance = node.Add<UpdateRunner>();
        node.Persist();
    }

    protected override void OnFrame() => UpdateCallback?.Invoke();
    protected override void OnLateFrame() => LateUpdateCallback?.Invoke();
}
