using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Receives touches that begin on it.</summary>
abstract class TapListener : Component, ITappable
{
    protected TappableComponent? Tappable { get; private set; }

    /// <summary>swallowsTouches: if false, everything below gets the touch too.</summary>
    protected void RegisterTouch(TouchPriority priority, bool swallowsTouches)
    {
        Tappable = new(this);
        Tappable.TouchHandler.HandleMultipleTouch = true;            // a thumb may rest on the edge of the screen
        Tappable.TouchHandler.SwallowsTouches = swallowsTouches;
        Tappable.RegisterTouchComponent(priority);
    }

    protected override void OnDestroyed() => Tappable?.UnregisterTouchComponent();
    public abstract bool OnTapped(TouchEvent touch);
}
