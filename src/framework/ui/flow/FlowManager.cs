using Vorel.Patterns.Singleton;
using Vorel.TouchInput;
using Vorel.UI.Views;

namespace Vorel.Flow;

/// <summary>Navigates between views: an action's key leads to the next view, which opens as a popup or replaces all others.
/// This file holds the current state and decides which action may run. The other files: displaying and removing views, loading screen, launch, document.</summary>
public sealed partial class FlowManager : SingletonComponent<FlowManager>
{
    readonly ViewStack _viewStack = [];
    readonly List<QueuedAction> _queuedActions = [];
    bool _isTriggeringAction, _isLoading, isHidingLoadingScreen, isActivating, isUserInitiated;
    int _nbClosingViews, _nbOpeningViews;
    const float Timeout = 10;
    float busySeconds, phaseSeconds;

    string? userAction;                                  // the action that the user requested, until it runs

    // the current action
    ActionNode? _currentActionNode;
    OnViewDisplayed? _currentOnViewDisplayedDelegate;
    LoadingMode _currentLoadSceneMode;
    ViewNode? _viewNodeOnActionTriggered;

    public OrderedDictionary<string, ViewNode> Views { get; private set; } = [];
    public OrderedDictionary<string, ActionNode> FlowActions { get; private set; } = [];

    public View? CurrentView => _viewStack.Peek();
    public ViewNode? CurrentViewNode => CurrentView?.Key is { } key ? Views.GetValueOrDefault(key) : null;
    public bool IsBusy => _isTriggeringAction || _isLoading || isHidingLoadingScreen || _nbClosingViews > 0 || _nbOpeningViews > 0;
    public bool IsViewOnTheStack(string view) => _viewStack.IndexOf(view) >= 0;

    public string LastActiveViewKey { get; set; } = "";
    public string? LastUsedActionKey { get; set; }

    /// <summary>Whether touches are ignored during transitions.</summary>
    public bool IsIgnoringTouches { get; set; } = true;

    public static bool IsTouchInputEnabled => TouchManager.Current is { IsHandlingTouches: true };

    /// <summary>Selects another view for an action. Has to return an empty key or that of a known view.</summary>
    public event Func<ActionNode, string?>? RedirectAction;

    protected override void OnCreated()
    {
        base.OnCreated();
        LastActiveViewKey = "";
        TouchManager.PrewarmInstance();                             // buttons register only with an existing instance
        _cloudSyncListener = Node.Add<CloudSyncListener>();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopCoroutines();
    }

    /// <summary>Recovers from a view that never completes a phase, which would block the player forever: logs it and continues.</summary>
    protected override void OnFrame()
    {
        float previousBusySeconds = busySeconds;
        busySeconds = IsBusy ? busySeconds + Time.RealDelta : 0;
        if (previousBusySeconds < Timeout && busySeconds >= Timeout)
            Log.Warning($"The flow has been busy with {_currentActionNode?.Key} for {Timeout} seconds. On top: {CurrentView?.Key}, {CurrentView?.State}");
        phaseSeconds = !_isLoading && !isHidingLoadingScreen && _nbClosingViews + _nbOpeningViews > 0 ? phaseSeconds + Time.RealDelta : 0;
        if (phaseSeconds >= 2 * Timeout) EndPhase();
    }

    void EndPhase()
    {
        phaseSeconds = 0;
        if (_nbClosingViews > 0)
        {
            _nbClosingViews = 1;
            OnViewClosedOrFocusLost(CurrentView?.OpeningParameters);
            return;
        }
        _nbOpeningViews = 1;
        OnViewOpenedOrFocusGained();
    }

    /// <summary>Keeps any other view from activating, even if the window is closed during a transition.</summary>
    protected override void OnQuitting() => Enabled = false;

    /// <summary>Returns false if the action is unknown or rejected, or if the flow is busy.</summary>
    public bool TriggerAction(string actionKey, FlowParameters? parameters = null, OnViewDisplayed? onViewDisplayed = null,
        LoadingMode loadingMode = LoadingMode.Additive)
    {
        if (IsBusy)
        {
            QueueAction(actionKey, parameters, onViewDisplayed, loadingMode);
            return false;
        }

        _isTriggeringAction = true;
        try
        {
            if (GetRejectionReason(actionKey, parameters, out var action, out var merged) is { } reason)
            {
                Log.Info($"Can't trigger the action {actionKey} as {reason}");
                return false;
            }
            Begin(action!, merged, onViewDisplayed, loadingMode);
            return true;
        }
        finally
        {
            _isTriggeringAction = false;
        }
    }

    // Returns why an action cannot run, or null if it can.
    string? GetRejectionReason(string key, FlowParameters? parameters, out ActionNode? action, out FlowParameters merged)
    {
        merged = new(parameters);
        action = null;
        var node = CurrentViewNode;
        if (node == null) return "the current view is null";

        action = node.GetAction(key) ?? FlowActions.GetValueOrDefault(key);
        if (action == null) return $"it isn't defined in the view {node.Key}";

        LastUsedActionKey = action.Key;
        if (!string.IsNullOrEmpty(action.View) && !Views.ContainsKey(action.View)) return $"the view {action.View} isn't defined";

        // closing the only view would leave the player with an empty screen
        if (string.IsNullOrEmpty(action.View) && _viewStack.Count == 1) return $"the view {node.Key} is the only one";

        foreach (var (name, value) in action.Parameters) AddParameter(merged, name, value);
        var view = CurrentView!;
        return view.OnTriggerAction(action.Key, merged) ? null
            : $"the current view {view.Key} canceled it in the virtual function OnTriggerAction";
    }

    void Begin(ActionNode action, FlowParameters parameters, OnViewDisplayed? onViewDisplayed, LoadingMode loadingMode)
    {
        isUserInitiated = Input.HasJustPressedControl || userAction == action.Key;
        if (userAction == action.Key) userAction = null;
        Input.Debounce();
        SetTouchInput(false);
        PreloadAction(action);
        _viewNodeOnActionTriggered = CurrentViewNode;
        _currentActionNode = action;
        _currentOnViewDisplayedDelegate = onViewDisplayed;
        _currentLoadSceneMode = loadingMode;

        bool hasTarget = !string.IsNullOrEmpty(action.View);
        bool closesFirst = !hasTarget || action.Popup || action.UnstackAllPopup || action.UnstackPreviousPopup
            || _viewStack.Count < 2 || IsViewOnTheStack(action.View!);
        if (closesFirst)
        {
            var closing = _viewStack.FindAll(view => (action.Reload || view.Key != action.View) && IsViewWillUnload(view, action));
            if (closing.Count > 0)
            {
                _nbClosingViews = closing.Count;
                foreach (var view in closing) RunPhase(view, parameters, view.CloseView, () => OnViewClosedOrFocusLost(parameters));
                return;
            }
            if (hasTarget && CurrentView!.Key != action.View)
            {
                _nbClosingViews = 1;
                var top = CurrentView;
                RunPhase(top, parameters, top.LoseFocus, () => OnViewClosedOrFocusLost(parameters));
                return;
            }
        }
        StartTransition(action, parameters, onViewDisplayed, loadingMode);
    }

    /// <summary>Preloads an action's view in the background. Call it if the action will follow later, after a closing animation or the age
    /// gate.</summary>
    public void PreloadAction(string actionKey)
    {
        if (Input.HasJustPressedControl) userAction = actionKey;
        PreloadAction(CurrentViewNode?.GetAction(actionKey) ?? FlowActions.GetValueOrDefault(actionKey));
    }

    void PreloadAction(ActionNode? action)
    {
        if (action is { Loading: true, View: { } key } && Views.GetValueOrDefault(key)?.Name is { } scene) Scenes.Preload(scene);
    }

    bool IsViewWillUnload(View view, ActionNode action)
    {
        bool isTop = view == CurrentView, hasTarget = !string.IsNullOrEmpty(action.View);
        if (!action.Popup && hasTarget) return true;
        if (!action.Popup && isTop) return true;
        int targetIndex = hasTarget ? _viewStack.IndexOf(action.View) : -1;
        return isTop && (!hasTarget || action.UnstackPreviousPopup)
            || action.UnstackAllPopup && view != _viewStack[0]
            || action.Reload && hasTarget && view.Key == action.View
            || targetIndex >= 0 && targetIndex < _viewStack.IndexOf(view);
    }

    // If a view's hook throws, that phase counts as completed: one broken view must not block the player forever.
    static void RunPhase(View view, FlowParameters? parameters, Action<FlowParameters?> phase, Action onCompleted)
    {
        int previousCount = view.CompletedPhases;
        try
        {
            phase(parameters);
        }
        catch (Exception error)
        {
            Log.Error(error);
            if (view.CompletedPhases == previousCount) onCompleted();
        }
    }

    void QueueAction(string key, FlowParameters? parameters, OnViewDisplayed? onViewDisplayed, LoadingMode loadingMode)
    {
        ViewNode? boundNode = null;
        var action = _viewNodeOnActionTriggered?.GetAction(key);
        if (action != null) boundNode = _viewNodeOnActionTriggered;
        action ??= CurrentViewNode?.GetAction(key) ?? FlowActions.GetValueOrDefault(key);
        if (action is { Queue: true })
            _queuedActions.Add(new(() => TriggerAction(key, parameters, onViewDisplayed, loadingMode), boundNode));
    }

    // Retries the queued actions that fit the view now on top, after it has opened. The last view to open calls this again.
    void CheckForQueuedActions()
    {
        _viewNodeOnActionTriggered = null;
        if (_nbOpeningViews > 0 || _queuedActions.Count == 0) return;
        var node = CurrentViewNode;
        QueuedAction[] fitting = CurrentView is { HandlesQueuedActions: true }
            ? [.. _queuedActions.Where(it => it.ViewNode == null || it.ViewNode == node)] : [];
        if (node is { ClearActionQueue: true } || FlowDocumentSettings.ClearActionQueue) _queuedActions.Clear();
        else _queuedActions.RemoveAll(fitting.Contains);
        foreach (var queued in fitting) queued.Action();            // the first may make the flow busy, which requeues the rest
    }

    // Deferred until the view has finished opening: an action would close it halfway.
    void CheckWhenOpened()
    {
        if (Exists && !IsBusy) CheckForQueuedActions();
    }

    /// <summary>Called when a view has closed or lost focus. The last one starts the transition.</summary>
    public void OnViewClosedOrFocusLost(FlowParameters? parameters)
    {
        if (_nbClosingViews == 0 || --_nbClosingViews > 0) return;                  // too late: the flow has moved on
        StartTransition(_currentActionNode!, parameters, _currentOnViewDisplayedDelegate, _currentLoadSceneMode);
    }

    /// <summary>Called when a view has opened or gained focus.</summary>
    public void OnViewOpenedOrFocusGained()
    {
        _nbOpeningViews = Math.Max(0, _nbOpeningViews - 1);
        if (_nbOpeningViews > 0) return;
        OnLoadingSequenceCompleted(_currentOnViewDisplayedDelegate);
        if (!isActivating) MainThread.Post(CheckWhenOpened);
    }

    public void OnLoadingSequenceCompleted(OnViewDisplayed? viewDisplayedDelegate)
    {
        if (CurrentView is { CapturesKeys: true }) Input.EndPageGuard();
        else Input.GuardNewPage(isUserInitiated, isSafe: _viewStack.Count == 1 && CurrentView is not VUIView);  // popups may have prices, canvas views may quit
        viewDisplayedDelegate?.Invoke();
        SetTouchInput(true);
    }

    void SetTouchInput(bool on)
    {
        if (IsIgnoringTouches) TouchManager.Current?.IsHandlingTouches = on;
    }

    public static void AddParameter(FlowParameters parameters, string key, object? newValue)
    {
        if (!parameters.TryAdd(key, newValue))
            Log.Info($"Tried to add the parameter {key} twice with the values \"{parameters[key]}\" and \"{newValue}\"");
    }
}
