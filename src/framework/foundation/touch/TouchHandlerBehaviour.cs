namespace Vorel.TouchInput;

/// <summary>Makes any scene object touchable: listeners are wired in its template or added in code.</summary>
public class TouchHandlerBehaviour : Component, ITouchHandler
{
    [Stored] public TouchHandler _handler = new();

    public Signal<TouchHandlerBehaviour, TouchEvent> _touchStarted = new();
    public Signal<TouchHandlerBehaviour, TouchEvent> _touchMoved = new();
    public Signal<TouchHandlerBehaviour, TouchEvent> _touchEnded = new();
    public Signal<TouchHandlerBehaviour, TouchEvent> _touchCancelled = new();

    public event Action<TouchHandlerBehaviour, TouchEvent>? TouchStarted;
    public event Action<TouchHandlerBehaviour, TouchEvent>? TouchMoved;
    public event Action<TouchHandlerBehaviour, TouchEvent>? TouchEnded;
    public event Action<TouchHandlerBehaviour, TouchEvent>? TouchCancelled;

    public Predicate<TouchEvent>? Filter { get; set; }

    public virtual Node? Owner => this?.Node;

    protected override void OnCreated() => _handler.Delegate = this;
    protected override void OnEnabled() => TouchManager.Instance.AddTouchHandler(_handler);
    protected override void OnDisabled() => TouchManager.Current?.RemoveTouchHandler(_handler);

    public virtual bool FingerBegin(TouchEvent touch)
    {
        if (Filter is not null && !Filter(touch)) return false;
        _touchStarted.Fire(this, touch);
        TouchStarted?.Invoke(this, touch);
        return true;
    }

    public virtual void FingerCancel(TouchEvent touch)
    {
        _touchCancelled.Fire(this, touch);
        TouchCancelled?.Invoke(this, touch);
    }

    public virtual void FingerEnd(TouchEvent touch)
    {
        _touchEnded.Fire(this, touch);
        TouchEnded?.Invoke(this, touch);
    }

    public virtual void FingerMove(TouchEvent touch)
    {
        _touchMoved.Fire(this, touch);
        TouchMoved?.Invoke(this, touch);
    }
}
