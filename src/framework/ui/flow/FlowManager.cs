using Vorel.Patterns.Singleton;
using Vorel.TouchInput;
using Vorel.UI.Views;

namespace Vorel.Flow;

/// <summary>The one way from screen to screen: an action's name leads to the next view, stacked as a popup or in place of all others.
/// This file: what is on screen, and which action may run now. The others: the change itself, the launch, the document.</summary>
public sealed partial class FlowManager : SingletonComponent<FlowManager>
{
    readonly ViewStack _viewStack = [];
    readonly List<QueuedAction> _queuedActions = [];
    bool _isTriggeringAction, _isLoading, isUncovering, isWaking, isAsked;
    int _nbClosingViews, _nbOpeningViews;
    const float Patience = 10;
    float busySeconds, phaseSeconds;

    string? asked;                                       // the action that somebody pressed for, until it comes

    // the action being carried out
    ActionNode? _currentActionNode;
    OnViewDisplayed? _currentOnViewDisplayedDelegate;
    LoadingMode _currentLoadSceneMode;
    ViewNode? _viewNodeOnActionTriggered;

    public OrderedDictionary<string, ViewNode> Views { get; private set; } = [];
    public OrderedDictionary<string, ActionNode> FlowActions { get; private set; } = [];

    public View? CurrentView => _viewStack.Peek();
    public ViewNode? CurrentViewNode => CurrentView?.Key is { } key ? Views.GetValueOrDefault(key) : null;
    public bool IsBusy => _isTriggeringAction || _isLoading || isUncovering || _nbClosingViews > 0 || _nbOpeningViews > 0;
    public bool IsViewOnTheStack(string view) => _viewStack.IndexOf(view) >= 0;

    public string LastActiveViewKey { get; set; } = "";
    public string? LastUsedActionKey { get; set; }

    /// <summary>Whether touches rest while screens change.</summary>
    public bool IsIgnoringTouches { get; set; } = true;

    public static bool IsTouchInputEnabled => TouchManager.Current is { IsHandlingTouches: true };

    /// <summary>Chooses another screen for an action: an empty key or that of a known view.</summary>
    public event Func<ActionNode, string?>? RedirectAction;

    protected override void OnCreated()
    {
        base.OnCreated();
        LastActiveViewKey = "";
        TouchManager.PrewarmInstance();                             // buttons only register with one that is there
        _cloudSyncListener = Node.Add<CloudSyncListener>();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopRoutines();
    }

    /// <summary>A screen that animates a phase and never calls its completion would stop the player for good: say which one, and go on without it.</summary>
    protected override void OnFrame()
    {
        float before = busySeconds;
        busySeconds = IsBusy ? busySeconds + Time.RealDelta : 0;
        if (before < Patience && busySeconds >= Patience)
            Log.Warning($"The flow has been busy with {_currentActionNode?.Key} for {Patience} seconds. On top: {CurrentView?.Key}, {CurrentView?.State}");
        phaseSeconds = !_isLoading && !isUncovering && _nbClosingViews + _nbOpeningViews > 0 ? phaseSeconds + Time.RealDelta : 0;
        if (phaseSeconds >= 2 * Patience) EndPhase();
    }

    void EndPhase()
    {
        phaseSeconds = 0;
        if (_nbClosingViews > 0)
        {
            _nbClosingViews = 1;
            OnViewClosedOrFocusLost(CurrentView?.Given);
            return;
        }
        _nbOpeningViews = 1;
        OnViewOpenedOrFocusGained();
    }

    /// <summary>No screen wakes any more, also if the window is closed between two of them.</summary>
    protected override void OnQuitting() => Enabled = false;

    /// <summary>False when the action is unknown, refused, or came while the flow was busy.</summary>
    public bool TriggerAction(string actionKey, FlowParameters? parameters = null, OnViewDisplayed? onViewDisplayed = null,
        LoadingMode loadingMode = LoadingMode.Additive)
    {
        if (IsBusy)
        {
            Postpone(actionKey, parameters, onViewDisplayed, loadingMode);
            return false;
        }

        _isTriggeringAction = true;
        try
        {
            if (Refusal(actionKey, parameters, out var action, out var merged) is { } refusal)
            {
                Log.Plain($"Can't trigger the action {actionKey} as {refusal}");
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

    // Says why an action can't run; none when it can.
    string? Refusal(string key, FlowParameters? parameters, out ActionNode? action, out FlowParameters merged)
    {
        merged = new(parameters);
        action = null;
        var node = CurrentViewNode;
        if (node == null) return "the current view is null";

        action = node.GetAction(key) ?? FlowActions.GetValueOrDefault(key);
        if (action == null) return $"it isn't defined in the view {node.Key}";

        LastUsedActionKey = action.Key;
        if (!string.IsNullOrEmpty(action.View) && !Views.ContainsKey(action.View)) return $"the view {action.View} isn't defined";

        // closing the only screen would leave the player before an empty one
        if (string.IsNullOrEmpty(action.View) && _viewStack.Count == 1) return $"the view {node.Key} is the only one";

        foreach (var (name, value) in action.Parameters) AddParameter(merged, name, value);
        var view = CurrentView!;
        return view.OnTriggerAction(action.Key, merged) ? null
            : $"the current view {view.Key} canceled it in the virtual function OnTriggerAction";
    }

    void Begin(ActionNode action, FlowParameters parameters, OnViewDisplayed? onViewDisplayed, LoadingMode loadingMode)
    {
        isAsked = Input.HasJustAsked || asked == action.Key;
        if (asked == action.Key) asked = null;
        Input.Answered();
        SetTouches(false);
        Expect(action);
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
                foreach (var view in closing) Lead(view, parameters, view.CloseView, () => OnViewClosedOrFocusLost(parameters));
                return;
            }
            if (hasTarget && CurrentView!.Key != action.View)
            {
                _nbClosingViews = 1;
                var top = CurrentView;
                Lead(top, parameters, top.LoseFocus, () => OnViewClosedOrFocusLost(parameters));
                return;
            }
        }
        StartDisplaying(action, parameters, onViewDisplayed, loadingMode);
    }

    /// <summary>This action follows once the screen has said farewell, or the gate is open: workers begin with what the next one needs.</summary>
    public void Expect(string actionKey)
    {
        if (Input.HasJustAsked) asked = actionKey;
        Expect(CurrentViewNode?.GetAction(actionKey) ?? FlowActions.GetValueOrDefault(actionKey));
    }

    void Expect(ActionNode? action)
    {
        if (action is { Loading: true, View: { } key } && Views.GetValueOrDefault(key)?.Name is { } scene) Scenes.Expect(scene);
    }

    bool IsViewWillUnload(View view, ActionNode action)
    {
        bool isTop = view == CurrentView, hasTarget = !string.IsNullOrEmpty(action.View);
        if (!action.Popup && hasTarget) return true;
        if (!action.Popup && isTop) return true;
        int target = hasTarget ? _viewStack.IndexOf(action.View) : -1;
        return isTop && (!hasTarget || action.UnstackPreviousPopup)
            || action.UnstackAllPopup && view != _viewStack[0]
            || action.Reload && hasTarget && view.Key == action.View
            || target >= 0 && target < _viewStack.IndexOf(view);
    }

    // A screen whose hook fails counts as done with its phase: one broken screen must not stop the player for good.
    static void Lead(View view, FlowParameters? parameters, Action<FlowParameters?> phase, Action done)
    {
        int before = view.Completions;
        try
        {
            phase(parameters);
        }
        catch (Exception error)
        {
            Log.Error(error);
            if (view.Completions == before) done();
        }
    }

    void Postpone(string key, FlowParameters? parameters, OnViewDisplayed? onViewDisplayed, LoadingMode loadingMode)
    {
        ViewNode? binding = null;
        var action = _viewNodeOnActionTriggered?.GetAction(key);
        if (action != null) binding = _viewNodeOnActionTriggered;
        action ??= CurrentViewNode?.GetAction(key) ?? FlowActions.GetValueOrDefault(key);
        if (action is { Queue: true })
            _queuedActions.Add(new(() => TriggerAction(key, parameters, onViewDisplayed, loadingMode), binding));
    }

    // What was postponed and fits the screen on top now gets another try, once that has opened. Whoever opens last comes back here.
    void CheckForQueuedActions()
    {
        _viewNodeOnActionTriggered = null;
        if (_nbOpeningViews > 0 || _queuedActions.Count == 0) return;
        var node = CurrentViewNode;
        QueuedAction[] fitting = CurrentView is { HandlesQueuedActions: true }
            ? [.. _queuedActions.Where(it => it.ViewNode == null || it.ViewNode == node)] : [];
        if (node is { ClearActionQueue: true } || FlowDepths.ClearActionQueue) _queuedActions.Clear();
        else _queuedActions.RemoveAll(fitting.Contains);
        foreach (var queued in fitting) queued.Action();            // the first may keep the flow busy: the others queue anew
    }

    // The screen has yet to finish its own opening: an action would close it in the middle of that.
    void CheckWhenOpened()
    {
        if (Exists && !IsBusy) CheckForQueuedActions();
    }

    /// <summary>A view reports that it closed or lost the focus. The last one starts the change.</summary>
    public void OnViewClosedOrFocusLost(FlowParameters? parameters)
    {
        if (_nbClosingViews == 0 || --_nbClosingViews > 0) return;                  // who comes too late was not waited for
        StartDisplaying(_currentActionNode!, parameters, _currentOnViewDisplayedDelegate, _currentLoadSceneMode);
    }

    /// <summary>A view reports that it opened or has the focus.</summary>
    public void OnViewOpenedOrFocusGained()
    {
        _nbOpeningViews = Math.Max(0, _nbOpeningViews - 1);
        if (_nbOpeningViews > 0) return;
        OnLoadingSequenceCompleted(_currentOnViewDisplayedDelegate);
        if (!isWaking) Messages.Post(CheckWhenOpened);
    }

    public void OnLoadingSequenceCompleted(OnViewDisplayed? viewDisplayedDelegate)
    {
        if (CurrentView is { UsesKeys: true }) Input.Unsurprised();
        else Input.Surprised(isAsked, isSafe: _viewStack.Count == 1 && CurrentView is not VUIView);      // popups have prices, and parents can end the game
        viewDisplayedDelegate?.Invoke();
        SetTouches(true);
    }

    void SetTouches(bool on)
    {
        if (IsIgnoringTouches) TouchManager.Current?.IsHandlingTouches = on;
    }

    public static void AddParameter(FlowParameters parameters, string key, object? newValue)
    {
        if (!parameters.TryAdd(key, newValue))
            Log.Plain($"Tried to add the parameter {key} twice with the values \"{parameters[key]}\" and \"{newValue}\"");
    }
}
