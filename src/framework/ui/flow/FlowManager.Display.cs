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
    IEnumerator RunTransition(Transition transition)
    {
        if (_isLoading) yield break;
        _isLoading = true;
        bool isCompleted = false;
        try
        {
            yield return RunTransitionSteps(transition);
            isCompleted = true;
        }
        finally
        {
            if (!isCompleted && IsLive) Recover(transition);
        }
    }

    void Recover(Transition transition)
    {
        _isTriggeringAction = _isLoading = isHidingLoadingScreen = false;
        DestroyLoadingScreen();
        DestroyViewToPop();
        ReactivateTopView(transition.Parameters, transition.Action.View);
    }

    IEnumerator RunTransitionSteps(Transition transition)
    {
        int transitionNumber = ++transitionCount;
        ResolveTarget(transition);
        if (transition.Action.Loading) yield return ShowLoadingScreen(transition);
        if (transition.HasTarget && transition.Target == null)
        {
            // unknown target view: leave everything as it is, so that the player can go on
            Log.Info($"View {transition.Key} of action {transition.Action.Key} not found");
            yield return CancelTransition(transition);
            yield break;
        }

        yield return RemoveOldViews(transition);
        if (transition.Target != null && (_viewStack.Count == 0 || CurrentView!.Key != transition.Key || transition.Action.Reload))
            yield return LoadTargetView(transition, transition.Target);
        CleanUp(transition);
        if (CurrentView is not { } top || transition.HasTarget && top.Key != transition.Key)
        {
            yield return CancelTransition(transition);
            yield break;
        }

        CameraManager.Current?.CameraSetup?.RefreshCamerasForScene(top.Key!);
        var viewParameters = BuildParameters(transition);
        if (transition.IsLoaded) RunPhase(top, viewParameters, top.OnViewLoaded, () => { });
        // a view may trigger another action as soon as it is loaded; that transition then handles the rest, including the loading screen
        if (transitionNumber != transitionCount || _nbClosingViews > 0) yield break;
        if (isLoadingScreenShown) yield return HideLoadingScreen();
        ActivateView(transition, top, viewParameters);
        NotifyObservers(viewParameters);
        CheckForQueuedActions();
    }

    void ResolveTarget(Transition transition)
    {
        transition.Key = RedirectAction == null ? transition.Action.View : RedirectAction(transition.Action);
        if (transition.HasTarget) transition.Target = Views.GetValueOrDefault(transition.Key!);
        if (CurrentViewNode is { } current) LastActiveViewKey = current.Key!;
    }

    IEnumerator ShowLoadingScreen(Transition transition)
    {
        ShowLoading(OnLoadingScreenShown, transition.Parameters);
        yield return WaitForLoadingScreen();
    }

    IEnumerator CancelTransition(Transition transition)
    {
        _isTriggeringAction = _isLoading = false;
        if (isLoadingScreenShown) yield return HideLoadingScreen();
        ReactivateTopView(transition.Parameters, transition.Key);
    }

    // Removes old views at once if the loading screen hides them. Otherwise they stay visible until the next view is ready.
    IEnumerator RemoveOldViews(Transition transition)
    {
        int previousCount = _viewStack.Count;
        RemoveViews(transition.Action, transition.Target, transition.Action.Loading);
        if (transition.Target != null && previousCount > 0 && transition.Action.Loading)
        {
            RefreshOverlay(transition.Action, transition.Target);
            yield return Resources.UnloadUnused(isCovered: true);
            GC.WaitForPendingFinalizers();
            Resources.EvictUnseen();
        }
        transition.GainsFocus = _viewStack.Count < previousCount;
    }

    IEnumerator LoadTargetView(Transition transition, ViewNode target)
    {
        var action = transition.Action;
        yield return LoadScene(target.Name!, transition.Mode, isAsync: _viewStack.Count > 0 || action.Loading, isInView: action.Popup && !isLoadingScreenShown);
        transition.IsLoaded = true;

        var view = FindLoadedView(target.Name!);
        if (view == null)
        {
            Log.Info($"There is no object \"{target.Name}\" with a view in the scene \"{target.Name}\": its root object must have the view's name");
            yield break;
        }
        view.Key = target.Key;
        RunPhase(view, transition.Parameters, view.OnViewLoading, view.StopLoading);
        while (view.Exists && view.IsLoading) yield return null;
        if (!view.Exists)
        {
            Log.Warning($"The view {target.Key} was destroyed while it loaded");
            yield break;
        }
        if (action.Reposition)
            view.Node.LocalPosition = new(0, 0, action.Popup ? FlowDocumentSettings.Popup + FlowDocumentSettings.PopupOffset * _viewStack.Count : 0);
        _viewStack.Push(view);
        OverlayStack.Add(action.Popup && action.Overlay);
    }

    void CleanUp(Transition transition)
    {
        DestroyViewToPop();
        if (!transition.Action.Loading)
        {
            RefreshOverlay(transition.Action, transition.Target);
            Resources.UnloadUnused();
        }
        else if (transition.IsLoaded) Resources.ScheduleTrim();
        _isTriggeringAction = _isLoading = false;
    }

    // Parameters of the top view: the previous view, the action's parameters, and those from the view's own definition.
    FlowParameters BuildParameters(Transition transition)
    {
        FlowParameters viewParameters = new() { [ActionNode.FromParam] = LastActiveViewKey };
        foreach (var (key, value) in transition.Parameters ?? []) AddParameter(viewParameters, key, value);
        foreach (var (key, value) in CurrentViewNode?.Parameters ?? []) AddParameter(viewParameters, key, value);
        return viewParameters;
    }

    void ActivateView(Transition transition, View top, FlowParameters viewParameters)
    {
        if (transition.IsLoaded || transition.GainsFocus) ActivateView(top, viewParameters, transition.IsLoaded);
        else
        {
            RunPhase(top, viewParameters, it => top.HandleAction(transition.Action.Key, it), () => { });
            OnLoadingSequenceCompleted(transition.Callback);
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
    void ActivateView(View view, FlowParameters? parameters, bool isOpening)
    {
        _nbOpeningViews++;
        isActivating = true;
        RunPhase(view, parameters, isOpening ? view.OpenView : view.GainFocus, OnViewOpenedOrFocusGained);
        isActivating = false;
    }

    static object? LoadScene(string name, LoadingMode mode, bool isAsync, bool isInView)
    {
        try
        {
            if (isAsync) return Scenes.Load(name, mode == LoadingMode.Additive, isInView);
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
