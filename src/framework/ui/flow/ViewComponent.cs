using Vorel.Patterns.Observer;

namespace Vorel.Flow;

/// <summary>A component anywhere below a view that follows the view's phases.</summary>
public class ViewComponent : SubjectObserver
{
    public View? CurrentView { get; set; }

    public virtual bool OnTriggerAction(string? action, FlowParameters? parameters) => true;
    public virtual void CloseView(FlowParameters? parameters) { }
    public virtual void GainFocus(FlowParameters? parameters) { }
    public virtual void HandleAction(string? action, FlowParameters? parameters) { }
    public virtual void LoseFocus(FlowParameters? parameters) { }
    public virtual void OnFocusGain() { }
    public virtual void OnFocusLost() { }
    public virtual void OnViewClosed() { }
    public virtual void OnViewLoaded(FlowParameters? parameters) { }
    public virtual void OnViewOpened() { }
    public virtual void OpenView(FlowParameters? parameters) { }
    public virtual void OnViewLoading(FlowParameters? parameters) { }
    public virtual void StartClosingSequence() { }
    public virtual void StartFocusGainingSequence() { }
    public virtual void StartFocusLosingSequence() { }
    public virtual void StartOpeningSequence() { }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        CurrentView = null;
    }
}
