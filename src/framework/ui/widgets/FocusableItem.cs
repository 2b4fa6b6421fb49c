using Vorel.TouchInput.Components;
using Vorel.UI.Scrollers.Draggable;

namespace Vorel.UI.Components;

/// <summary>An item that is not a button, but can be reached by keys. They touch it like a finger.</summary>
public class FocusableItem : BaseTouchable
{
    [Stored] public bool IsDraggable;                               // one press picks it up, the next drops it

    static FocusableItem() => Statics.OnReset(() => FocusRequest = null);

    /// <summary>An item that has just appeared and waits to be focused.</summary>
    internal static FocusableItem? FocusRequest;

    public virtual bool CanFocus => Node.Get<Collider>() is { Enabled: true } && Node.Get<TransformableController>() is not { IsEnabled: false };
    public virtual bool CanFocusFrom(BaseTouchable? other) => true;
    public virtual void OnFocusReceived() { }

    /// <summary>For an item that appears at the player's request. With keys, it is focused at once, and picked up if it is draggable.</summary>
    public void RequestFocus() => FocusRequest = this;
}
