using Vorel.Analytics;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;

namespace Vorel.Flow;

public enum ViewStateId { Loaded, Opening, Opened, Closing, Closed, FocusLosing, FocusLost }

/// <summary>A screen. The flow takes it through loading, opening, losing and gaining focus, and closing.
/// To animate one of these phases, override the matching Start...Sequence and always call the matching
/// completion at its end (OnViewOpened, OnFocusGain, OnViewClosed, OnFocusLost): the flow waits for it.</summary>
public class View : SubjectObserver
{
    protected ViewStateId CurrentStateId = ViewStateId.Closed;
    protected FlowParameters? Parameters;
    protected readonly List<ViewComponent> ViewComponents = [];
    protected TelemetryContext? TelemetryContext;
    protected Action? _viewLoaded;

    public string? Key { get; set; }
    public bool IsLoading { get; set; }
    public ViewStateId State => CurrentStateId;

    /// <summary>True if nothing covers this view: neither another view nor a page outside the flow, such as the hub.
    /// Not for views on a canvas, because they block world touches themselves, just as the hub does.</summary>
    public bool IsOnTop => FlowManager.Current?.CurrentView == this && TouchManager.Current is not { IsFullyBlocked: true };

    /// <summary>True if this view is on top and no transition is running.</summary>
    public bool IsIdle => IsOnTop && FlowManager.Current is { IsBusy: false };

    /// <summary>The view and the action that led here.</summary>
    public string FromViewKey { get; private set; } = "";
    public string? FromActionKey { get; private set; } = "";

    /// <summary>Number of completed phases. Tells a phase that failed halfway from one that had already completed.</summary>
    internal int CompletedPhases { get; private set; }

    /// <summary>Whether queued actions may run while this view is on top.</summary>
    public virtual bool HandlesQueuedActions => true;
    protected virtual bool InitialLoadingState => false;

    protected override void OnCreated()
    {
        base.OnCreated();
        CurrentStateId = ViewStateId.Closed;
        IsLoading = InitialLoadingState;
        InitViewComponents();
    }

    protected void InitViewComponents()
    {
        Node.FindAll(ViewComponents, includeInactive: true);
        foreach (var component in ViewComponents) component.CurrentView = this;
    }

    /// <summary>True if arrow keys and space control the game here instead of moving the focus.</summary>
    public virtual bool CapturesKeys => false;

    /// <summary>Returns true if the view handles this navigation step itself instead of moving the focus.</summary>
    public virtual bool HandlesNavigation(System.Numerics.Vector2 direction, Vorel.TouchInput.Components.BaseTouchable? focused) => false;

    /// <summary>A button shown on this view that belongs to another component. Included in keyboard navigation.</summary>
    public Vorel.TouchInput.Components.BaseTouchable? ExternalButton { get; set; }

    /// <summary>Between these two calls the view stays hidden behind the previous one or the loading screen.</summary>
    public void StartLoading() => IsLoading = true;
    public void StopLoading() => IsLoading = false;

    /// <summary>The parameters that the view was opened with.</summary>
    public FlowParameters? OpeningParameters => Parameters;
    public object? GetParameter(string parameterKey) => Parameters?.GetValueOrDefault(parameterKey);

    public virtual void OnViewLoading(FlowParameters? parameters) => ForEachComponent(it => it.OnViewLoading(parameters));

    public virtual void OnViewLoaded(FlowParameters? parameters)
    {
        BeginState(ViewStateId.Loaded, parameters);
        ForEachComponent(it => it.OnViewLoaded(parameters));
        _viewLoaded?.Invoke();
        if (FlowManager.Current is not { } flow) return;
        FromViewKey = flow.LastActiveViewKey;
        FromActionKey = flow.LastUsedActionKey;
    }

    public virtual void OpenView(FlowParameters? parameters)
    {
        BeginState(ViewStateId.Opening, parameters);
        ForEachComponent(it => it.OpenView(parameters));
        StartOpeningSequence();
    }

    public virtual void GainFocus(FlowParameters? parameters)
    {
        BeginState(ViewStateId.Opening, parameters);
        ForEachComponent(it => it.GainFocus(parameters));
        StartFocusGainingSequence();
    }

    public virtual void CloseView(FlowParameters? parameters)
    {
        BeginState(ViewStateId.Closing, parameters);
        ForEachComponent(it => it.CloseView(parameters));
        StartClosingSequence();
    }

    public virtual void LoseFocus(FlowParameters? parameters)
    {
        BeginState(ViewStateId.FocusLosing, parameters);
        ForEachComponent(it => it.LoseFocus(parameters));
        StartFocusLosingSequence();
    }

    /// <summary>Called if an action leads to this view while it is already on top.</summary>
    public virtual void HandleAction(string? action, FlowParameters? parameters) => ForEachComponent(it => it.HandleAction(action, parameters));

    /// <summary>Returns false to cancel an action triggered while this view is on top. Asks every component.</summary>
    public virtual bool OnTriggerAction(string? action, FlowParameters? parameters)
    {
        bool isAllowed = true;
        ForEachComponent(it => isAllowed &= it.OnTriggerAction(action, parameters));
        return isAllowed;
    }

    protected virtual void StartOpeningSequence()
    {
        ForEachComponent(it => it.StartOpeningSequence());
        OnViewOpened();
    }

    protected virtual void StartFocusGainingSequence()
    {
        ForEachComponent(it => it.StartFocusGainingSequence());
        OnFocusGain();
    }

    protected virtual void StartClosingSequence()
    {
        ForEachComponent(it => it.StartClosingSequence());
        OnViewClosed();
    }

    protected virtual void StartFocusLosingSequence()
    {
        ForEachComponent(it => it.StartFocusLosingSequence());
        OnFocusLost();
    }

    protected virtual void OnViewOpened()
    {
        CompleteState(ViewStateId.Opened);
        NotifyFlow(flow => flow.OnViewOpenedOrFocusGained());
        ForEachComponent(it => it.OnViewOpened());
        BeginTelemetry();
    }

    protected virtual void OnFocusGain()
    {
        CompleteState(ViewStateId.Opened);
        NotifyFlow(flow => flow.OnViewOpenedOrFocusGained());
        ForEachComponent(it => it.OnFocusGain());
    }

    protected virtual void OnViewClosed()
    {
        CompleteState(ViewStateId.Closed);
        // the next transition may start within this call
        NotifyFlow(flow => flow.OnViewClosedOrFocusLost(Parameters));
        ForEachComponent(it => it.OnViewClosed());
        EndTelemetry();
    }

    protected virtual void OnFocusLost()
    {
        CompleteState(ViewStateId.FocusLost);
        NotifyFlow(flow => flow.OnViewClosedOrFocusLost(Parameters));
        ForEachComponent(it => it.OnFocusLost());
    }

    void BeginTelemetry()
    {
        if (FlowManager.Current?.CurrentViewNode is not { } node) return;
        TelemetryContext = new(node.ContextName ?? "", node.TrackTelemetry);
        if (!node.TrackTelemetry) return;
        VorelTelemetry.StartContext(TelemetryContext);
        VorelTelemetry.StartTimedEvent(TelemetryContext.ContextName);
    }

    void EndTelemetry()
    {
        if (TelemetryContext is not { TrackTelemetry: true }) return;
        VorelTelemetry.EndTimedEvent(TelemetryContext.ContextName);
        VorelTelemetry.EndContext();
        TelemetryContext = null;
    }

    void BeginState(ViewStateId state, FlowParameters? parameters)
    {
        CurrentStateId = state;
        Parameters = parameters;
        NotifyObservers(parameters);
    }

    void CompleteState(ViewStateId state)
    {
        CurrentStateId = state;
        NotifyObservers(Parameters);
    }

    void NotifyFlow(Action<FlowManager> notify)
    {
        CompletedPhases++;
        if (FlowManager.Current is { } flow) notify(flow);
    }

    void ForEachComponent(Action<ViewComponent> action)
    {
        // by index, because components may be destroyed or added during the loop
        for (int i = 0; i < ViewComponents.Count; i++)
            if (ViewComponents[i].IfExists() is { } it) action(it);
    }
}
