namespace Vorel.TouchInput.Components;

/// <summary>Connects a touch handler to its owner. Owners unregister it when they are destroyed.</summary>
public abstract class BaseTouchComponent : ITouchHandler
{
    readonly Component owner;

    public TouchHandler TouchHandler { get; } = new();
    public virtual Node? Owner => owner?.Node;

    protected BaseTouchComponent(object owner)
    {
        this.owner = owner as Component ?? throw new ArgumentException("The owner of a touch component must be a component.", nameof(owner));
        TouchHandler.Delegate = this;
    }

    public TouchHandler GetTouchHandler() => TouchHandler;

    /// <summary>Registers only with an existing touch manager. Never creates one.</summary>
    public void RegisterTouchComponent(TouchPriority priority = TouchPriority.Lowest)
    {
        TouchHandler.Priority = priority;
        TouchManager.Current?.AddTouchHandler(TouchHandler);
    }

    public void UnregisterTouchComponent() => TouchManager.Current?.RemoveTouchHandler(TouchHandler);

    public abstract bool FingerBegin(TouchEvent touch);
    public abstract void FingerCancel(TouchEvent touch);
    public abstract void FingerEnd(TouchEvent touch);
    public abstract void FingerMove(TouchEvent touch);

    protected static T Require<T>(object owner, string message) where T : class => owner as T ?? throw new ArgumentException(message);
}
