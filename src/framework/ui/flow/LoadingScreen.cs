namespace Vorel.Flow;

/// <summary>Hides the views while the flow switches between them. A subclass that animates overrides
/// OnShowSequenceStarted and OnHidingSequenceStarted, and calls OnShown and OnHidden at the end.</summary>
public class LoadingScreen : Component
{
    [Stored] public bool _destroyOnHidden;
    [Stored] public bool DeactivateAfterLoading = true;
    protected Action? ShowDelegate, HideDelegate;

    /// <summary>Parameters of the current action.</summary>
    protected FlowParameters? FlowParameters;

    public virtual bool IsBusy { get; set; }

    /// <summary>True if nothing on it moves while it is fully shown, so that it need not be redrawn.</summary>
    public virtual bool IsStatic => false;
    public bool DestroyOnHidden { get => _destroyOnHidden; set => _destroyOnHidden = value; }

    public virtual void Show(Action? onShown, FlowParameters? flowParameters)
    {
        FlowParameters = flowParameters;
        ShowDelegate += onShown;
        Node.Active = true;
        IsBusy = true;
        StartShowSequence();
    }

    public virtual void Hide(Action? onHidden)
    {
        HideDelegate += onHidden;
        IsBusy = true;
        StartHideSequence();
    }

    protected virtual void StartShowSequence() => OnShowSequenceStarted();
    protected virtual void OnShowSequenceStarted() => OnShown();
    protected virtual void StartHideSequence() => OnHidingSequenceStarted();
    protected virtual void OnHidingSequenceStarted() => OnHidden();

    protected virtual void OnShown()
    {
        IsBusy = false;
        var shown = ShowDelegate;
        ShowDelegate = null;
        shown?.Invoke();
    }

    protected virtual void OnHidden()
    {
        var hidden = HideDelegate;
        HideDelegate = null;
        hidden?.Invoke();
        IsBusy = false;
        if (DeactivateAfterLoading) Node.Active = false;
        if (DestroyOnHidden) DestroyLoadingScreen();
    }

    protected virtual void DestroyLoadingScreen() => EngineObject.Destroy(Node);

    protected override void OnDestroyed() => ShowDelegate = HideDelegate = null;
}
