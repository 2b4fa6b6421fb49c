// Events as data assets: invoked in one place, handled by components elsewhere.

namespace Vorel.Events;

public interface IEvent
{
    void Invoke();
}

public interface IEvent<T> : IEvent
{
    event Action<T>? Invoked;
    void Invoke(T arguments);
}

public abstract class ScriptableEvent : DataAsset, IEvent
{
    public abstract void Invoke();
}

public class ScriptableEvent<T> : ScriptableEvent, IEvent<T>
{
    public override void Invoke() => Invoke(default!);
    public event Action<T>? Invoked;
    public virtual void Invoke(T arguments) => Invoked?.Invoke(arguments);
}

public class ScriptableEventHandler<T> : Component
{
    [Stored] public ScriptableEvent<T>? _event;
    public Signal<T> Response { get; set; } = new();

    public ScriptableEvent<T>? Event
    {
        get => _event;
        set
        {
            _event?.Invoked -= OnInvoked;
            _event = value;
            _event?.Invoked += OnInvoked;
        }
    }

    protected override void OnEnabled()
    {
        if (_event == null) return;
        _event.Invoked -= OnInvoked;                                                      // the setter may have subscribed already
        _event.Invoked += OnInvoked;
    }

    protected override void OnDisabled() => _event?.Invoked -= OnInvoked;

    void OnInvoked(T arguments) => Response?.Fire(arguments);
}

public class ScriptableEventInvoker<T> : Component
{
    [Stored] public ScriptableEvent<T>? Event;

    public void Invoke(T arguments) => Event?.Invoke(arguments);
}
