using Vorel.Cameras;

namespace Vorel.Flow;

/// <summary>The change itself, once the screens that had to close have done so.</summary>
public sealed partial class FlowManager
{
    readonly ViewStack _viewToPopStack = [];
    readonly List<bool> OverlayStack = [];
    LoadingScreen? _loadingScreen;
    bool isCovered;
    int changes;
    Node? _overlayInstance;

    public LoadingScreen? LoadingScreenTemplate { get; set; }
    public Node? OverlayTemplate { get; set; }
    public Action? OnLoadingScreenHidden { get; set; }
    public Action? OnLoadingScreenShown { get; set; }

    public LoadingScreen? LoadingScreen
    {
        get => _loadingScreen;
        set
        {
            if (_loadingScreen != null && _loadingScreen != value)
            {
                Log.Warning("Tried to set a new loading screen while the previous was not destroyed");
                EngineObject.Destroy(_loadingScreen.Node);
            }
            _loadingScreen = value;
        }
    }

    // One change: what was asked for, and how far it has come.
    sealed record Step(ActionNode Action, FlowParameters? Parameters, OnViewDisplayed? Callback, LoadingMode Mode)
    {
        public string? Key;                         // of the view it leads to; a popup that closes leads to none
        public ViewNode? Target;
        public bool IsLoaded, GainsFocus;

        public bool HasTarget => !string.IsNullOrEmpty(Key);
    }

    void StartDisplaying(ActionNode action, FlowParameters? parameters, OnViewDisplayed? callback, LoadingMode mode) =>
        Run(Display(new(action, parameters, callback, mode)));

    // Whatever fails on the way (a screen, a cover, someone who listens), the flow must not stay busy.
    IEnumerator Display(Step step)
    {
        if (_isLoading) yield break;
        _isLoading = true;
        bool isThrough = false;
        try
        {
            yield return Change(step);
            isThrough = true;
        }
        finally
        {
            if (!isThrough && IsLive) Recover(step);
        }
    }

    void Recover(Step step)
    {
        _isTriggeringAction = _isLoading = isUncovering = false;
        DropCover();
        DestroyViewToPop();
        GoOn(step.Parameters, step.Action.View);
    }

    IEnumerator Change(Step step)
    {
        int change = ++changes;
        Aim(step);
        if (step.Action.Loading) yield return Cover(step);
        if (step.HasTarget && step.Target == null)
        {
            // a redirection into nowhere: everything stays as it was, and the player can go on
            Log.Plain($"There is no view {step.Key} to display for the action {step.Action.Key}");
            yield return GiveUp(step);
            yield break;
        }

        yield return Leave(step);
        if (step.Target != null && (_viewStack.Count == 0 || CurrentView!.Key != step.Key || step.Action.Reload)) yield return Fetch(step, step.Target);
        TidyUp(step);
        if (CurrentView is not { } top || step.HasTarget && top.Key != step.Key)
        {
            yield return GiveUp(step);
            yield break;
        }

        CameraManager.Current?.CameraSetup?.RefreshCamerasForScene(top.Key!);
        var news = NewsFor(step);
        if (step.IsLoaded) Lead(top, news, top.OnViewLoaded, () => { });
        // a screen may move on as soon as it is loaded: the rest, with the cover, belongs to the newer change
        if (change != changes || _nbClosingViews > 0) yield break;
        if (isCovered) yield return HideLoadingScreen();
        Wake(step, top, news);
        NotifyObservers(news);
        CheckForQueuedActions();
    }

    void Aim(Step step)
    {
        step.Key = RedirectAction == null ? step.Action.View : RedirectAction(step.Action);
        if (step.HasTarget) step.Target = Views.GetValueOrDefault(step.Key!);
        if (CurrentViewNode is { } current) LastActiveViewKey = current.Key!;
    }

    IEnumerator Cover(Step step)
    {
        ShowLoading(OnLoadingScreenShown, step.Parameters);
        yield return WaitForCover();
    }

    IEnumerator GiveUp(Step step)
    {
        _isTriggeringAction = _isLoading = false;
        if (isCovered) yield return HideLoadingScreen();
        GoOn(step.Parameters, step.Key);
    }

    // Behind a cover the old screens go at once. Else they stay visible until the next one is there.
    IEnumerator Leave(Step step)
    {
        int before = _viewStack.Count;
        RemoveViews(step.Action, step.Target, step.Action.Loading);
        if (step.Target != null && before > 0 && step.Action.Loading)
        {
            RefreshOverlay(step.Action, step.Target);
            yield return Resources.UnloadUnused(isCovered: true);
            GC.WaitForPendingFinalizers();
            Resources.LeaveUnseen();
        }
        step.GainsFocus = _viewStack.Count < before;
    }

    IEnumerator Fetch(Step step, ViewNode target)
    {
        var action = step.Action;
        yield return LoadScene(target.Name!, step.Mode, isSoon: _viewStack.Count > 0 || action.Loading, isInView: action.Popup && !isCovered);
        step.IsLoaded = true;

        var view = FindLoadedView(target.Name!);
        if (view == null)
        {
            Log.Plain($"There is no object \"{target.Name}\" with a view in the scene \"{target.Name}\": its root object must bear the view's name");
            yield break;
        }
        view.Key = target.Key;
        Lead(view, step.Parameters, view.OnViewLoading, view.StopLoading);
        while (view.Exists && view.IsLoading) yield return null;
        if (!view.Exists)
        {
            Log.Warning($"The view {target.Key} was destroyed while it loaded");
            yield break;
        }
        if (action.Reposition)
            view.Node.LocalPosition = new(0, 0, action.Popup ? FlowDepths.Popup + FlowDepths.PopupOffset * _viewStack.Count : 0);
        _viewStack.Push(view);
        OverlayStack.Add(action.Popup && action.Overlay);
    }

    void TidyUp(Step step)
    {
        DestroyViewToPop();
        if (!step.Action.Loading)
        {
            RefreshOverlay(step.Action, step.Target);
            Resources.UnloadUnused();
        }
        else if (step.IsLoaded) Resources.Settle();
        _isTriggeringAction = _isLoading = false;
    }

    // What the screen on top is told: where the player comes from, what the action brings, what the screen always gets.
    FlowParameters NewsFor(Step step)
    {
        FlowParameters news = new() { [ActionNode.FromParam] = LastActiveViewKey };
        foreach (var (key, value) in step.Parameters ?? []) AddParameter(news, key, value);
        foreach (var (key, value) in CurrentViewNode?.Parameters ?? []) AddParameter(news, key, value);
        return news;
    }

    void Wake(Step step, View top, FlowParameters news)
    {
        if (step.IsLoaded || step.GainsFocus) Wake(top, news, step.IsLoaded);
        else
        {
            Lead(top, news, it => top.HandleAction(step.Action.Key, it), () => { });
            OnLoadingSequenceCompleted(step.Callback);
        }
    }

    // The screen asked for never came. Whichever lies on top now is woken again, so that the player can go on.
    void GoOn(FlowParameters? parameters, string? missingKey)
    {
        SetTouches(true);
        if (CurrentView is not { } top)
        {
            if (LastActiveViewKey != missingKey) LaunchView(LastActiveViewKey, null, LoadingMode.Additive);
        }
        else if (top.State is ViewStateId.Closed or ViewStateId.FocusLost)
            Wake(top, parameters, top.State == ViewStateId.Closed);
        CheckForQueuedActions();
    }

    // A screen that is awake at once leaves the rest to the change that led to it.
    void Wake(View view, FlowParameters? parameters, bool opens)
    {
        _nbOpeningViews++;
        isWaking = true;
        Lead(view, parameters, opens ? view.OpenView : view.GainFocus, OnViewOpenedOrFocusGained);
        isWaking = false;
    }

    static object? LoadScene(string name, LoadingMode mode, bool isSoon, bool isInView)
    {
        try
        {
            if (isSoon) return Scenes.Load(name, mode == LoadingMode.Additive, isInView);
            Scenes.LoadNow(name, mode == LoadingMode.Additive);
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
        return null;
    }

    // The screen just loaded: neither on the stack nor on its way out.
    View? FindLoadedView(string name) =>
        Node.Everywhere<View>().LastOrDefault(view => view.Node.Name == name && !_viewStack.Contains(view) && !_viewToPopStack.Contains(view));
}
