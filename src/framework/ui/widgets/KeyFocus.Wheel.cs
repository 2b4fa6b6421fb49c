using Vorel.Cameras;
using Vorel.Flow;
using Vorel.UI.Scrollers;

namespace Vorel.UI.Components;

/// <summary>The mouse wheel moves the list under the pointer.</summary>
public partial class KeyFocus
{
    readonly List<ScrollableView> lists = [];
    readonly List<ScrollTouchController> trays = [];
    float turned;                                                   // finer wheels report parts of a notch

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
        turned += Input.Wheel;
        if (Math.Abs(turned) < 1) return;
        if (turned < 0) tray.ScrollToNext();
        else tray.ScrollToPrevious();
        turned = 0;
    }

    static bool IsUnderPointer(Node surface)
    {
        if (surface.Get<Collider>() is not { IsLive: true } band || CameraManager.Instance.GUICamera is not { } eye) return false;
        var (place, box) = (eye.FromScreen(new(Input.Mouse, 0)), band.Bounds);
        return place.X > box.Min.X && place.X < box.Max.X && place.Y > box.Min.Y && place.Y < box.Max.Y;
    }
}
