using Vorel.Cameras;

namespace Vorel.Flow;

/// <summary>Runs a transition once the views that have to close have done so.</summary>
public sealed partial class FlowManager
{
    readonly ViewStack _viewToPopStack = [];
    readonly List<bool> OverlayStack = [];
    LoadingScreen? _loadingScreen;
    bool isLoadingScreenShown;
    int transitionCount;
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

    // One transition: the request and its progress.
    sealed record Transition(ActionNode Action, FlowParameters? Parameters, OnViewDisplayed? Callback, LoadingMode Mode)
    {
        public string? Key;                         // of the target view; empty if a popup closes
        public ViewNode? Target;
        public bool IsLoaded, GainsFocus;

        public bool HasTarget => !string.IsNullOrEmpty(Key);
    }

    void StartTransition(ActionNode action, FlowParameters? parameters, OnViewDisplayed? callback, LoadingMode mode) =>
        Run(RunTransition(new(action, parameters, callback, mode)));

    // Whatever fails on the way (a view, the loading screen, a listener), the flow must not stay busy.
    IEnumerator RunTransition(Transition step)
    {
        if (_isLoading) yield break;
        _isLoading = true;
        bool isThrough = false;
        try
        {
            yield return RunTransitionSteps(step);
            isThrough = true;
        }
        finally
        {
            if (!isThrough && IsLive) Recover(step);
        }
    }

    void Recover(Transition step)
    {
        _isTriggeringAction = _isLoading = isHidingLoadingScreen = false;
        DestroyLoadingScreen();
        DestroyViewToPop();
        ReactivateTopView(step.Parameters, step.Action.View);
    }

    IEnumerator RunTransitionSteps(Transition step)
    {
        int change = ++transitionCount;
        ResolveTarget(step);
        if (step.Action.Loading) yield return ShowLoadingScreen(step);
        if (step.HasTarget && step.Target == null)
        {
            // unknown target view: leave everything as it is, so that the player can go on
            Log.Info($"View {step.Key} of action {step.Action.Key} not found");
            yield return CancelTransition(step);
            yield break;
        }

        yield return RemoveOldViews(step);
        if (step.Target != null && (_viewStack.Count == 0 || CurrentView!.Key != step.Key || step.Action.Reload)) yield return LoadTargetView(step, step.Target);
        CleanUp(step);
        if (CurrentView is not { } top || step.HasTarget && top.Key != step.Key)
        {
            yield return CancelTransition(step);
            yield break;
        }

        CameraManager.Current?.CameraSetup?.RefreshCamerasForScene(top.Key!);
        var news = BuildParameters(step);
        if (step.IsLoaded) RunPhase(top, news, top.OnViewLoaded, () => { });
        // a view may trigger another action as soon as it is loaded; that transition then handles the rest, including the loading screen
        if (change != transitionCount || _nbClosingViews > 0) yield break;
        if (isLoadingScreenShown) yield return HideLoadingScreen();
        ActivateView(step, top, news);
        NotifyObservers(news);
        CheckForQueuedActions();
    }

    void ResolveTarget(Transition step)
    {
        step.Key = RedirectAction == null ? step.Action.View : RedirectAction(step.Action);
        if (step.HasTarget) step.Target = Views.GetValueOrDefault(step.Key!);
        if (CurrentViewNode is { } current) LastActiveViewKey = current.Key!;
    }

    IEnumerator ShowLoadingScreen(Transition step)
    {
        ShowLoading(OnLoadingScreenShown, step.Parameters);
        yield return WaitForLoadingScreen();
    }

    IEnumerator CancelTransition(Transition step)
    {
        _isTriggeringAction = _isLoading = false;
        if (isLoadingScreenShown) yield return HideLoadingScreen();
        ReactivateTopView(step.Parameters, step.Key);
    }

    // Removes old views at once if the loading screen hides them. Otherwise they stay visible until the next view is ready.
    IEnumerator RemoveOldViews(Transition step)
    {
        int before = _viewStack.Count;
        RemoveViews(step.Action, step.Target, step.Action.Loading);
        if (step.Target != null && before > 0 && step.Action.Loading)
        {
            RefreshOverlay(step.Action, step.Target);
            yield return Resources.UnloadUnused(isCovered: true);
            GC.WaitForPendingFinalizers();
            Resources.EvictUnseen();
        }
        step.GainsFocus = _viewStack.Count < before;
    }

    IEnumerator LoadTargetView(Transition step, ViewNode target)
    {
        var action = step.Action;
        yield return LoadScene(target.Name!, step.Mode, isSoon: _viewStack.Count > 0 || action.Loading, isInView: action.Popup && !isLoadingScreenShown);
        step.IsLoaded = true;

        var view = FindLoadedView(target.Name!);
        if (view == null)
        {
            Log.Info($"There is no object \"{target.Name}\" with a view in the scene \"{target.Name}\": its root object must have the view's name");
            yield break;
        }
        view.Key = target.Key;
        RunPhase(view, step.Parameters, view.OnViewLoading, view.StopLoading);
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

    void CleanUp(Transition step)
    {
        DestroyViewToPop();
        if (!step.Action.Loading)
        {
            RefreshOverlay(step.Action, step.Target);
            Resources.UnloadUnused();
        }
        else if (step.IsLoaded) Resources.ScheduleTrim();
        _isTriggeringAction = _isLoading = false;
    }

    // Parameters of the top view: the previous view, the action's parameters, and those from the view's own definition.
    FlowParameters BuildParameters(Transition step)
    {
        FlowParameters news = new() { [ActionNode.FromParam] = LastActiveViewKey };
        foreach (var (key, value) in step.Parameters ?? []) AddParameter(news, key, value);
        foreach (var (key, value) in CurrentViewNode?.Parameters ?? []) AddParameter(news, key, value);
        return news;
    }

    void ActivateView(Transition step, View top, FlowParameters news)
    {
        if (step.IsLoaded || step.GainsFocus) ActivateView(top, news, step.IsLoaded);
        else
        {
            RunPhase(top, news, it => top.HandleAction(step.Action.Key, it), () => { });
            OnLoadingSequenceCompleted(step.Callback);
        }
    }

    // The requested view was not opened. Reactivates the view now on top, so that the player can go on.
    void ReactivateTopView(FlowParameters? parameters, string? missingKey)
    {
        SetTouchInput(true);
        if (CurrentView is not { } top)
        {
            if (LastActiveViewKey != missingKey) LaunchView(LastActiveViewKey, null, LoadingMode.Additive);
        }
        else if (top.State is ViewStateId.Closed or ViewStateId.FocusLost)
            ActivateView(top, parameters, top.State == ViewStateId.Closed);
        CheckForQueuedActions();
    }

    // If the view opens immediately, the transition that activated it handles the rest.
    void ActivateView(View view, FlowParameters? parameters, bool opens)
    {
        _nbOpeningViews++;
        isActivating = true;
        RunPhase(view, parameters, opens ? view.OpenView : view.GainFocus, OnViewOpenedOrFocusGained);
        isActivating = false;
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

    // The view that has just been loaded: neither on the stack nor about to be removed.
    View? FindLoadedView(string name) =>
        Node.FindEverywhere<View>().LastOrDefault(view => view.Node.Name == name && !_viewStack.Contains(view) && !_viewToPopStack.Contains(view));
}
