using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Vorel.UI.Components;

/// <summary>The mouse wheel moves the list under the pointer.</summary>
public partial class KeyFocus
{
    readonly List<ScrollableView> lists = [];
    readonly List<ScrollTouchController> trays = [];
    const float Pause = 0.25f;                                      // seconds between two sweeps
    const float Spent = 0.2f, Fresh = 0.5f;                         // of a sweep's greatest speed: so slow it runs out, so quick fingers push again
    float turned;                                                   // finer wheels report parts of a notch
    float fastest;                                                  // of this sweep, with its way
    double turnedAt, steppedAt;
    bool isSweep, hasStepped, isSpent;

    void TurnWheel(View view)
    {
        if (Input.Wheel == 0) return;
        view.Node.All(lists);
        if (lists.Find(it => IsUnderPointer(it.Node)) is { } list)
        {
            list.OnWheel(Input.Wheel);
            return;
        }
        view.Node.All(trays);
        if (trays.Find(it => it.IsActive && IsUnderPointer(it.Node))?.ScrollItemController is not ScrollItemController { IsItemContainerDragged: false } tray) return;
        // Two fingers on a trackpad sweep over many notches, and it goes on when they are gone: that is one swipe.
        double now = Time.WallClock;
        isSpent |= Input.Wheel / fastest < Spent;
        bool isAnother = isSpent && now - steppedAt > Pause && Math.Abs(Input.Wheel / fastest) > Fresh;
        if (isAnother || now - turnedAt > Pause) (isSweep, hasStepped, isSpent, fastest) = (false, false, false, 0);
        turnedAt = now;
        isSweep |= Input.Wheel % 1 != 0;
        if (Math.Abs(Input.Wheel) > Math.Abs(fastest)) fastest = Input.Wheel;
        if (isSweep && hasStepped && tray.CurrentScrollBehaviour is OneSlideScrollBehaviour) return;
        if (turned * Input.Wheel < 0) turned = 0;                   // back again
        turned += Input.Wheel;
        if (Math.Abs(turned) < 1) return;
        (hasStepped, steppedAt) = (true, now);
        if (turned < 0) tray.ScrollToNext();
        else tray.ScrollToPrevious();
        turned = 0;
    }

    static bool IsUnderPointer(Node surface)
    {
        if (surface.Get<Collider>() is not { IsLive: true } band || CameraManager.Instance.GUICamera is not { } eye) return false;
        var (place, box) = (eye.FromScreen(new(Input.Mouse, 0)), band.Bounds);
        return place.X > box.Min.X && place.X < box.Max.X && place.Y > box.Min.Y && place.Y < box.Max.Y
            && !TouchManager.Instance.IsBlocked(surface, Input.Mouse);
    }
}
