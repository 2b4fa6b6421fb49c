using Vorel.TouchInput.Components;
using Vorel.UI.Scrollers.Draggable;

namespace Vorel.UI.Components;

/// <summary>No button, yet keys can reach it: they touch it as a finger would.</summary>
public class KeyThing : BaseTouchable
{
    [Stored] public bool IsCarried;                                 // one press takes it, the next lets it go

    static KeyThing() => Statics.OnReset(() => Newest = null);

    /// <summary>What has just come and waits for a hand.</summary>
    internal static KeyThing? Newest;

    public virtual bool IsThere => Node.Get<Collider>() is { Enabled: true } && Node.Get<TransformableController>() is not { IsEnabled: false };
    public virtual bool CanComeFrom(BaseTouchable? other) => true;
    public virtual void OnReached() { }

    /// <summary>It came at the player's wish: whoever uses keys is there at once, and holds what can be carried.</summary>
    public void Offer() => Newest = this;
}
