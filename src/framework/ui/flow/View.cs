using Vorel.Analytics;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;

namespace Vorel.Flow;

public enum ViewStateId { Loaded, Opening, Opened, Closing, Closed, FocusLosing, FocusLost }

/// <summary>A screen. The flow leads it through loading, opening, losing and gaining focus, and closing.
/// A screen that animates one of these overrides the matching Start...Sequence and calls the matching
/// completion (OnViewOpened, OnFocusGain, OnViewClosed, OnFocusLost) at its end, always: the flow waits for it.</summary>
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

    /// <summary>Nothing lies over it: no other screen, and no page that is none, as the house's shelf.
    /// A screen on a canvas keeps fingers from the world as the shelf does: it is never asked.</summary>
    public bool IsInFront => FlowManager.Current?.CurrentView == this && TouchManager.Current is not { IsFeltByNobody: true };

    /// <summary>In front, and nobody is on a way from here or back: now something may begin.</summary>
    public bool IsAtRest => IsInFront && FlowManager.Current is { IsBusy: false };

    /// <summary>The screen and the action that led here.</summary>
    public string FromViewKey { get; private set; } = "";
    public string? FromActionKey { get; private set; } = "";

    /// <summary>Phases completed so far: tells a phase that failed half way from one that was through.</summary>
    internal int Completions { get; private set; }

    /// <summary>Whether postponed actions may run while this screen is on top.</summary>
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
        Node.All(ViewComponents, inactive: true);
        foreach (var component in ViewComponents) component.CurrentView = this;
    }

    /// <summary>Whether arrows and space play here, instead of walking from button to button.</summary>
    public virtual bool UsesKeys => false;

    /// <summary>Whether the screen answers this step itself, instead of letting it walk to the next button.</summary>
    public virtual bool TakesStep(System.Numerics.Vector2 way, Vorel.TouchInput.Components.BaseTouchable? chosen) => false;

    /// <summary>A button that lies on the screen but belongs to somebody else: keys reach it, too.</summary>
    public Vorel.TouchInput.Components.BaseTouchable? Guest { get; set; }

    /// <summary>Between these two the screen stays behind the old one (or the loading screen).</summary>
    public void StartLoading() => IsLoading = true;
    public void StopLoading() => IsLoading = false;

    /// <summary>What it was told on opening.</summary>
    public FlowParameters? Given => Parameters;
    public object? GetParameter(string parameterKey) => Parameters?.GetValueOrDefault(parameterKey);

    public virtual void OnViewLoading(FlowParameters? parameters) => Each(it => it.OnViewLoading(parameters));

    public virtual void OnViewLoaded(FlowParameters? parameters)
    {
        Enter(ViewStateId.Loaded, parameters);
        Each(it => it.OnViewLoaded(parameters));
        _viewLoaded?.Invoke();
        if (FlowManager.Current is not { } flow) return;
        FromViewKey = flow.LastActiveViewKey;
        FromActionKey = flow.LastUsedActionKey;
    }

    public virtual void OpenView(FlowParameters? parameters)
    {
        Enter(ViewStateId.Opening, parameters);
        Each(it => it.OpenView(parameters));
        StartOpeningSequence();
    }

    public virtual void GainFocus(FlowParameters? parameters)
    {
        Enter(ViewStateId.Opening, parameters);
        Each(it => it.GainFocus(parameters));
        StartFocusGainingSequence();
    }

    public virtual void CloseView(FlowParameters? parameters)
    {
        Enter(ViewStateId.Closing, parameters);
        Each(it => it.CloseView(parameters));
        StartClosingSequence();
    }

    public virtual void LoseFocus(FlowParameters? parameters)
    {
        Enter(ViewStateId.FocusLosing, parameters);
        Each(it => it.LoseFocus(parameters));
        StartFocusLosingSequence();
    }

    /// <summary>An action led to this screen while it was already on top.</summary>
    public virtual void HandleAction(string? action, FlowParameters? parameters) => Each(it => it.HandleAction(action, parameters));

    /// <summary>False cancels an action triggered while this screen is on top. Every component is asked.</summary>
    public virtual bool OnTriggerAction(string? action, FlowParameters? parameters)
    {
        bool isAllowed = true;
        Each(it => isAllowed &= it.OnTriggerAction(action, parameters));
        return isAllowed;
    }

    protected virtual void StartOpeningSequence()
    {
        Each(it => it.StartOpeningSequence());
        OnViewOpened();
    }

    protected virtual void StartFocusGainingSequence()
    {
        Each(it => it.StartFocusGainingSequence());
        OnFocusGain();
    }

    protected virtual void StartClosingSequence()
    {
        Each(it => it.StartClosingSequence());
        OnViewClosed();
    }

    protected virtual void StartFocusLosingSequence()
    {
        Each(it => it.StartFocusLosingSequence());
        OnFocusLost();
    }

    protected virtual void OnViewOpened()
    {
        Complete(ViewStateId.Opened);
        Report(flow => flow.OnViewOpenedOrFocusGained());
        Each(it => it.OnViewOpened());
        OpenTelemetry();
    }

    protected virtual void OnFocusGain()
    {
        Complete(ViewStateId.Opened);
        Report(flow => flow.OnViewOpenedOrFocusGained());
        Each(it => it.OnFocusGain());
    }

    protected virtual void OnViewClosed()
    {
        Complete(ViewStateId.Closed);
        // the next screen's change may begin inside this call
        Report(flow => flow.OnViewClosedOrFocusLost(Parameters));
        Each(it => it.OnViewClosed());
        CloseTelemetry();
    }

    protected virtual void OnFocusLost()
    {
        Complete(ViewStateId.FocusLost);
        Report(flow => flow.OnViewClosedOrFocusLost(Parameters));
        Each(it => it.OnFocusLost());
    }

    void OpenTelemetry()
    {
        if (FlowManager.Current?.CurrentViewNode is not { } node) return;
        TelemetryContext = new(node.ContextName ?? "", node.TrackTelemetry);
        if (!node.TrackTelemetry) return;
        VorelTelemetry.StartContext(TelemetryContext);
        VorelTelemetry.StartTimedEvent(TelemetryContext.ContextName);
    }

    void CloseTelemetry()
    {
        if (TelemetryContext is not { TrackTelemetry: true }) return;
        VorelTelemetry.EndTimedEvent(TelemetryContext.ContextName);
        VorelTelemetry.EndContext();
        TelemetryContext = null;
    }

    void Enter(ViewStateId state, FlowParameters? parameters)
    {
        CurrentStateId = state;
        Parameters = parameters;
        NotifyObservers(parameters);
    }

    void Complete(ViewStateId state)
    {
        CurrentStateId = state;
        NotifyObservers(Parameters);
    }

    void Report(Action<FlowManager> tell)
    {
        Completions++;
        if (FlowManager.Current is { } flow) tell(flow);
    }

    void Each(Action<ViewComponent> call)
    {
        // by position: a component may be destroyed, and others join, on the way
        for (int i = 0; i < ViewComponents.Count; i++)
            if (ViewComponents[i].IfExists() is { } it) call(it);
    }
}
