namespace Vorel.Flow;

/// <summary>Covers the picture while the flow changes screens. A subclass that animates overrides
/// OnShowSequenceStarted and OnHidingSequenceStarted and calls OnShown and OnHidden at the end.</summary>
public class LoadingScreen : Component
{
    [Stored] public bool _destroyOnHidden;
    [Stored] public bool DeactivateAfterLoading = true;
    protected Action? ShowDelegate, HideDelegate;

    /// <summary>What travels with the action being carried out.</summary>
    protected FlowParameters? FlowParameters;

    public virtual bool IsBusy { get; set; }

    /// <summary>While it covers, nothing on it moves: no time need go into drawing it again.</summary>
    public virtual bool IsStill => false;
    public bool DestroyOnHidden { get => _destroyOnHidden; set => _destroyOnHidden = value; }

    public virtual void Show(Action? show, FlowParameters? flowParameters)
    {
        FlowParameters = flowParameters;
        ShowDelegate += show;
        Node.Active = true;
        IsBusy = true;
        StartShowSequence();
    }

    public virtual void Hide(Action? hide)
    {
        HideDelegate += hide;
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
