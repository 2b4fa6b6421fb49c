using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Vorel.UI.Components;

/// <summary>Scrolls the list under the pointer with the mouse wheel.</summary>
public partial class FocusNavigator
{
    readonly List<ScrollableView> scrollViews = [];
    readonly List<ScrollTouchController> scrollAreas = [];
    const float SwipeInterval = 0.25f;                              // seconds between two swipes
    const float DecayRatio = 0.2f, RestartRatio = 0.5f;             // of a swipe's peak speed: below the first it has faded, above the second a new one begins
    float wheelRemainder;                                           // high-resolution wheels report fractions of a notch
    float peakDelta;                                                // of this swipe, signed
    double lastWheelTime, lastStepTime;
    bool isTrackpadSwipe, hasStepped, hasDecayed;

    void HandleWheel(View view)
    {
        if (Input.Wheel == 0) return;
        view.Node.FindAll(scrollViews);
        if (scrollViews.Find(it => IsUnderPointer(it.Node)) is { } list)
        {
            list.OnWheel(Input.Wheel);
            return;
        }
        view.Node.FindAll(scrollAreas);
        if (scrollAreas.Find(it => it.IsActive && IsUnderPointer(it.Node))?.ScrollItemController
            is not ScrollItemController { IsItemContainerDragged: false } tray) return;
        // A trackpad swipe covers many notches and continues after the fingers have lifted. All of it counts as one swipe.
        double now = Time.WallClock;
        hasDecayed |= Input.Wheel / peakDelta < DecayRatio;
        bool isNewSwipe = hasDecayed && now - lastStepTime > SwipeInterval && Math.Abs(Input.Wheel / peakDelta) > RestartRatio;
        if (isNewSwipe || now - lastWheelTime > SwipeInterval) (isTrackpadSwipe, hasStepped, hasDecayed, peakDelta) = (false, false, false, 0);
        lastWheelTime = now;
        isTrackpadSwipe |= Input.Wheel % 1 != 0;
        if (Math.Abs(Input.Wheel) > Math.Abs(peakDelta)) peakDelta = Input.Wheel;
        if (isTrackpadSwipe && hasStepped && tray.CurrentScrollBehaviour is OneSlideScrollBehaviour) return;
        if (wheelRemainder * Input.Wheel < 0) wheelRemainder = 0;   // direction changed
        wheelRemainder += Input.Wheel;
        if (Math.Abs(wheelRemainder) < 1) return;
        (hasStepped, lastStepTime) = (true, now);
        if (wheelRemainder < 0) tray.ScrollToNext();
        else tray.ScrollToPrevious();
        wheelRemainder = 0;
    }

    static bool IsUnderPointer(Node surface)
    {
        if (surface.Get<Collider>() is not { IsLive: true } collider || CameraManager.Instance.GUICamera is not { } camera) return false;
        var (position, bounds) = (camera.ScreenToWorld(new(Input.MousePosition, 0)), collider.Bounds);
        return position.X > bounds.Min.X && position.X < bounds.Max.X && position.Y > bounds.Min.Y && position.Y < bounds.Max.Y
            && !TouchManager.Instance.IsBlocked(surface, Input.MousePosition);
    }
}
