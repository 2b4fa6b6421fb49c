// Calls plain objects once a frame; lives from the first moment to the last.

namespace Vorel.Utilities;

/// <summary>After all other components: what is delayed by one frame comes in the next one.</summary>
[Order(1000)]
public class UpdateRunner : Component
{
    public delegate void UpdateDelegate();

    const string NodeName = "Update Runner";
    static UpdateRunner? instance;

    static UpdateRunner() => Statics.OnReset(() => (instance, UpdateCallback, LateUpdateCallback) = (null, null, null));

    /// <summary>A pass calls the list as it was when the pass began.</summary>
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

    [At(Moment.BeforeFirstScene, -1000)]
    public static void Create()
    {
        if (instance is { Exists: true }) return;
        instance = Node.Everywhere<UpdateRunner>().FirstOrDefault();
        if (instance is { Exists: true }) return;
        var home = new Node(NodeName);
        instance = home.Add<UpdateRunner>();
        home.Persist();
    }

    protected override void OnFrame() => UpdateCallback?.Invoke();
    protected override void OnLateFrame() => LateUpdateCallback?.Invoke();
}
