using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Hears a finger that comes down on it.</summary>
abstract class Tapped : Component, ITappable
{
    TappableComponent? touches;

    /// <summary>What keeps no finger leaves it to all that lies below, too.</summary>
    protected void Listen(TouchPriority priority, bool keepsFinger)
    {
        touches = new(this);
        touches.TouchHandler.HandleMultipleTouch = true;             // a thumb may rest at the edge
        touches.TouchHandler.SwallowsTouches = keepsFinger;
        touches.RegisterTouchComponent(priority);
    }

    protected override void OnDestroyed() => touches?.UnregisterTouchComponent();
    public abstract bool OnTapped(TouchEvent touch);
}
