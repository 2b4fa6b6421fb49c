using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Hears a finger that comes down on it.</summary>
abstract class Tapped : Component, ITappable
{
    protected TappableComponent? Touches { get; private set; }

    /// <summary>What keeps no finger leaves it to all that lies below, too.</summary>
    protected void Listen(TouchPriority priority, bool keepsFinger)
    {
        Touches = new(this);
        Touches.TouchHandler.HandleMultipleTouch = true;             // a thumb may rest at the edge
        Touches.TouchHandler.SwallowsTouches = keepsFinger;
        Touches.RegisterTouchComponent(priority);
    }

    protected override void OnDestroyed() => Touches?.UnregisterTouchComponent();
    public abstract bool OnTapped(TouchEvent touch);
}
