using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;

namespace Vorel.UI.Components;

/// <summary>A virtual finger for keyboard and gamepad. Touches items, and carries draggable ones until the next press.</summary>
public partial class FocusNavigator
{
    const int VirtualFingerId = 9;                                  // never used by a real finger
    const float Speed = 0.85f, EdgeMargin = 0.03f;                  // screen heights per second; margin in screen heights

    FocusableItem? held;
    Vector2 pointerPosition;

    /// <summary>True while arrow keys or stick move the held item.</summary>
    public bool IsDragging => held is { IsDraggable: true };

    // Picks up an item requested by key at once. Players who have used touch so far start there when they change to keys.
    void HandleFocusRequest(View view)
    {
        if (FocusableItem.FocusRequest is not { } thing) return;
        FocusableItem.FocusRequest = null;
        if (!thing.Exists || !CanPress(thing, view)) return;
        if (!isUsingKeys)
        {
            AddToHistory(thing);
            return;
        }
        DropHeldItem();
        MoveFocus(view, thing);
        if (thing.IsDraggable) BeginTouch(thing);
        else reactionTimeLeft = NavigationKeys.ReactionTime;
    }

    void BeginTouch(FocusableItem thing)
    {
        DropHeldItem();
        if (CameraManager.Instance.GUICamera is not { } camera) return;
        var position = camera.WorldToScreen(thing.Node.Position);
        pointerPosition = new(position.X, position.Y);
        held = thing;
        if (!thing.IsDraggable) (reactionTimeLeft, doublePressGuardLeft) = (NavigationKeys.ReactionTime, DoublePressGuard);
        SendTouch(TouchPhase.Began, default);
    }

    void DragHeldItem()
    {
        if (!TouchManager.Instance.IsTouchClaimed(VirtualFingerId))  // released: the item was used up, or its job is done
        {
            held = null;
            return;
        }
        foreach (var key in NavigationKeys.Submit)
            if (Input.JustPressed(key))
            {
                DropHeldItem();
                return;
            }
        var direction = Vector2.Zero;
        foreach (var (step, key) in NavigationKeys.Directions)
            if (Input.IsDown(key)) direction += step;
        if (direction.AlmostEquals(Vector2.Zero)) return;
        if (CameraManager.Instance.GUICamera is not { PixelViewport: var seen }) return;
        float edge = EdgeMargin * seen.Height;
        var to = Vector2.Clamp(pointerPosition + direction.Normalized() * Speed * seen.Height * Time.RealDelta,
            new(seen.X + edge, seen.Y + edge), new(seen.X + seen.Width - edge, seen.Y + seen.Height - edge));
        (var moved, pointerPosition) = (to - pointerPosition, to);
        SendTouch(TouchPhase.Moved, moved);
    }

    void DropHeldItem()
    {
        if (held is null) return;
        held = null;
        SendTouch(TouchPhase.Ended, default);
    }

    void SendTouch(TouchPhase phase, Vector2 moved) =>
        TouchManager.Current?.InjectTouch(new() { FingerId = VirtualFingerId, Position = pointerPosition, DeltaPosition = moved, DeltaTime = Time.RealDelta,
            TapCount = 1, Phase = phase }, held?.Node);
}
