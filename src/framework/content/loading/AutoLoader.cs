// Loads one or more copies of an asset below its own node on the first frame and notifies listeners of each.
using Vorel.Patterns.Observer;

namespace Vorel.ResourceLoader;

[Requires(typeof(Loader))]
public class AutoLoader : Subject
{
    public const string AutoLoadCompleteKey = "AUTO_LOAD_COMPLETE";

    [Stored] public string ResourceToLoad = "";
    [Stored] public int NbToLoad = 1;
    [Stored] public bool ForcePrefabToParentScaleAndPosition, LoadAsync;
    [Stored] public bool ForceLayerToParentLayer = true, ForcePosition = true, ForceRotation = true, ForceScale = true;
    [Stored] public bool _deactivateGeneratedObjectOnLoad;

    public static bool CanAutoLoadAsync { get; set; } = true;
    public event Action<Node?>? ItemLoaded;

    Loader? loader;
    bool applicationIsPaused;

    static AutoLoader() => Statics.OnReset(() => CanAutoLoadAsync = true);

    public Node? GeneratedGameObject { get; private set; }
    public bool IsLoadingInitiated { get; private set; }
    public bool DeactivateGeneratedObjectOnLoad { get => _deactivateGeneratedObjectOnLoad; set => _deactivateGeneratedObjectOnLoad = value; }

    protected override void OnFirstFrame()
    {
        if (IsLoadingInitiated || !FindLoader()) return;
        for (int i = 0; i < NbToLoad; i++)
        {
            if (CanAutoLoadAsync && LoadAsync)
                Run(loader!.LoadAndAssignAssetAsChildrenAsync(ResourceToLoad,
                    Node, (_, instance) => OnItemLoaded(instance), ForcePrefabToParentScaleAndPosition, false, ForceLayerToParentLayer));
            else if (ForcePrefabToParentScaleAndPosition && !LoadAsync) OnItemLoaded(LoadOne());
            else OnItemLoaded(loader!.LoadAndAssignAssetAsChildren(ResourceToLoad, Node, ForcePrefabToParentScaleAndPosition, false, ForceLayerToParentLayer));
        }
        IsLoadingInitiated = true;
    }

    public virtual void TriggerAutoLoad()
    {
        if (!FindLoader()) return;
        IsLoadingInitiated = true;
        for (int i = 0; i < NbToLoad; i++) GeneratedGameObject = LoadOne();
        ItemLoaded?.Invoke(GeneratedGameObject);
    }

    bool FindLoader()
    {
        loader = Node.Get<Loader>();
        if (loader == null) return false;
        loader.DeactivateGeneratedObjectOnLoad = DeactivateGeneratedObjectOnLoad;
        return true;
    }

    Node? LoadOne() => loader!.LoadAndAssignAssetAsChildren2(ResourceToLoad, Node, ForcePosition, ForceRotation, ForceScale, false, ForceLayerToParentLayer);

    void OnItemLoaded(Node? instance)
    {
        GeneratedGameObject = instance;
        Run(Notify());
    }

    IEnumerator Notify()
    {
        do yield return Wait.EndOfFrame;
        while (applicationIsPaused);
        NotifyObservers(new Notification(AutoLoadCompleteKey, GeneratedGameObject));
        ItemLoaded?.Invoke(GeneratedGameObject);
    }

    protected override void OnFocused(bool on) => applicationIsPaused = !on;
    protected override void OnSuspended(bool on) => applicationIsPaused = on;
}
