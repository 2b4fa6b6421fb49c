using Vorel.TouchInput.Components;
using Vorel.UI.Scrollers.Draggable;

namespace Vorel.UI.Components;

/// No button, yet keys can reach it: they touch it as a finger would.
public class KeyThing : BaseTouchable
{
    [Stored] public bool IsCarried;                                 // one press takes it, the next lets it go

    static KeyThing() => Statics.OnReset(() => Newest = null);

    /// What has just come and waits for a hand.
    internal static KeyThing? Newest;

    public virtual bool IsThere => Node.Get<Collider>() is { Enabled: true } && Node.Get<TransformableController>() is not { IsEnabled: false };
    public virtual bool CanComeFrom(BaseTouchable? other) => true;
    public virtual void OnReached() { }

    /// It came at the player's wish: whoever uses keys holds it at once.
    public void Offer() => Newest = this;
}
