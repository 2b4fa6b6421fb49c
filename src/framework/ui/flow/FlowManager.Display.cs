using System.Collections;
using Vorel.Cameras;

namespace Vorel.Flow;

/// <summary>The change itself, once the screens that had to close have done so.</summary>
public sealed partial class FlowManager
{
    readonly ViewStack _viewToPopStack = [];
    readonly List<bool> OverlayStack = [];
    LoadingScreen? _loadingScreen;
    bool _isCovered;
    int _changes;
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

    void StartDisplaying(ActionNode action, FlowParameters? parameters, OnViewDisplayed? callback, LoadingMode mode) =>
        Run(DisplayView(action, parameters, callback, mode));

    // Whatever fails on the way (a screen, a cover, someone who listens), the flow must not stay busy.
    IEnumerator DisplayView(ActionNode action, FlowParameters? parameters, OnViewDisplayed? callback, LoadingMode mode)
    {
        if (_isLoading) yield break;
        _isLoading = true;
        bool isThrough = false;
        try
        {
            yield return Change(action, parameters, callback, mode);
            isThrough = true;
        }
        finally
        {
            if (!isThrough && IsLive) Recover(action, parameters);
        }
    }

    void Recover(ActionNode action, FlowParameters? parameters)
    {
        _isTriggeringAction = _isLoading = _isUncovering = false;
        if (_loadingScreen != null) EngineObject.Destroy(_loadingScreen.Node);
        _loadingScreen = null;
        _isCovered = false;
        DestroyViewToPop();
        GoOn(parameters, action.View);
    }

    IEnumerator Change(ActionNode action, FlowParameters? parameters, OnViewDisplayed? callback, LoadingMode mode)
    {
        int change = ++_changes;
        bool destroyNow = action.Loading;

        string? targetKey = RedirectAction == null ? action.View : RedirectAction(action);
        bool hasTarget = !string.IsNullOrEmpty(targetKey);
        var target = hasTarget ? Views.GetValueOrDefault(targetKey!) : null;
        if (CurrentViewNode is { } current) LastActiveViewKey = current.Key!;

        if (action.Loading)
        {
            ShowLoading(OnLoadingScreenShown, parameters);
            while (_loadingScreen != null && _loadingScreen.IsBusy) yield return null;
        }

        if (hasTarget && target == null)
        {
            // a redirection into nowhere: everything stays as it was, and the player can go on
            Log.Plain($"There is no view {targetKey} to display for the action {action.Key}");
            _isTriggeringAction = _isLoading = false;
            if (_isCovered) yield return HideLoadingScreen();
            GoOn(parameters, targetKey);
            yield break;
        }

        int viewsBefore = _viewStack.Count;
        RemoveViews(action, target, destroyNow);
        if (target != null && viewsBefore > 0 && destroyNow)
        {
            RefreshOverlay(action, target);
            yield return Resources.UnloadUnused();
            GC.WaitForPendingFinalizers();
        }
        bool gainsFocus = _viewStack.Count < viewsBefore, isLoaded = false;

        if (target != null && (_viewStack.Count == 0 || CurrentView!.Key != targetKey || action.Reload))
        {
            yield return LoadScene(target.Name!, mode, isSoon: _viewStack.Count > 0 || action.Loading);
            isLoaded = true;

            var view = FindLoadedView(target.Name!);
            if (view != null)
            {
                view.Key = target.Key;
                Lead(view, parameters, view.OnViewLoading, view.StopLoading);
                while (view != null && view.IsLoading) yield return null;
            }
            if (view != null)
            {
                if (action.Reposition)
                    view.Node.LocalPosition = new(0, 0, action.Popup ? FlowDepths.Popup + FlowDepths.PopupOffset * _viewStack.Count : 0);
                _viewStack.Push(view);
                OverlayStack.Add(action.Popup && action.Overlay);
            }
            else Log.Plain($"There is no object \"{target.Name}\" with a view in the scene \"{target.Name}\": its root object must bear the view's name");
        }

        DestroyViewToPop();
        if (!destroyNow)
        {
            RefreshOverlay(action, target);
            Resources.UnloadUnused();
        }
        _isTriggeringAction = _isLoading = false;

        var top = CurrentView;
        if (top == null || hasTarget && top.Key != targetKey)
        {
            if (_isCovered) yield return HideLoadingScreen();
            GoOn(parameters, targetKey);
            yield break;
        }

        if (!CameraManager.IsInstanceNull) CameraManager.Instance.CameraSetup?.RefreshCamerasForScene(top.Key!);

        FlowParameters newParameters = new() { [ActionNode.FromParam] = LastActiveViewKey };
        foreach (var (key, value) in parameters ?? []) AddParameter(newParameters, key, value);
        foreach (var (key, value) in CurrentViewNode?.Parameters ?? []) AddParameter(newParameters, key, value);

        if (isLoaded) Lead(top, newParameters, top.OnViewLoaded, () => { });
        // a screen may move on as soon as it is loaded: the rest, with the cover, belongs to the newer change
        if (change != _changes || _nbClosingViews > 0) yield break;
        if (_isCovered) yield return HideLoadingScreen();

        if (isLoaded || gainsFocus)
        {
            _nbOpeningViews++;
            Lead(top, newParameters, isLoaded ? top.OpenView : top.GainFocus, OnViewOpenedOrFocusGained);
        }
        else
        {
            Lead(top, newParameters, it => top.HandleAction(action.Key, it), () => { });
            OnLoadingSequenceCompleted(callback);
        }

        NotifyObservers(newParameters);
        CheckForQueuedActions();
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
        {
            _nbOpeningViews++;
            Lead(top, parameters, top.State == ViewStateId.Closed ? top.OpenView : top.GainFocus, OnViewOpenedOrFocusGained);
        }
        CheckForQueuedActions();
    }

    static object? LoadScene(string name, LoadingMode mode, bool isSoon)
    {
        try
        {
            if (isSoon) return Scenes.Load(name, mode == LoadingMode.Additive);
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
