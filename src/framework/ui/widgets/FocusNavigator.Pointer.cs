using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;

namespace Vorel.UI.Components;

/// <summary>A virtual finger for keyboard and gamepad. Touches items, and carries draggable ones until the next press.</summary>
public partial class FocusNavigator
{
    const int VirtualFingerId = 9;                                  // never used by a real finger
    const float PointerSpeed = 0.85f, EdgeMargin = 0.03f;           // screen heights per second; margin in screen heights

    FocusableItem? heldItem;
    Vector2 pointerPosition;

    /// <summary>True while arrow keys or stick move the held item.</summary>
    public bool IsDragging => heldItem is { IsDraggable: true };

    // Picks up an item requested by key at once. Players who have used touch so far start there when they change to keys.
    void HandleFocusRequest(View view)
    {
        if (FocusableItem.FocusRequest is not { } item) return;
        FocusableItem.FocusRequest = null;
        if (!item.Exists || !CanPress(item, view)) return;
        if (!isUsingKeys)
        {
            AddToHistory(item);
            return;
        }
        DropHeldItem();
        MoveFocus(view, item);
        if (item.IsDraggable) BeginTouch(item);
        else reactionTimeLeft = NavigationKeys.ReactionTime;
    }

    void BeginTouch(FocusableItem item)
    {
        DropHeldItem();
        if (CameraManager.Instance.GUICamera is not { } camera) return;
        var position = camera.WorldToScreen(item.Node.Position);
        pointerPosition = new(position.X, position.Y);
        heldItem = item;
        if (!item.IsDraggable) (reactionTimeLeft, doublePressGuardLeft) = (NavigationKeys.ReactionTime, DoublePressGuard);
        SendTouch(TouchPhase.Began, default);
    }

    void DragHeldItem()
    {
        if (!TouchManager.Instance.IsTouchClaimed(VirtualFingerId))  // released: the item was used up, or its job is done
        {
            heldItem = null;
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
        if (CameraManager.Instance.GUICamera is not { PixelViewport: var viewport }) return;
        float edge = EdgeMargin * viewport.Height;
        var target = Vector2.Clamp(pointerPosition + direction.Normalized() * PointerSpeed * viewport.Height * Time.RealDelta,
            new(viewport.X + edge, viewport.Y + edge), new(viewport.X + viewport.Width - edge, viewport.Y + viewport.Height - edge));
        (var delta, pointerPosition) = (target - pointerPosition, target);
        SendTouch(TouchPhase.Moved, delta);
    }

    void DropHeldItem()
    {
        if (heldItem is null) return;
        heldItem = null;
        SendTouch(TouchPhase.Ended, default);
    }

    void SendTouch(TouchPhase phase, Vector2 delta) =>
        TouchManager.Current?.InjectTouch(new() { FingerId = VirtualFingerId, Position = pointerPosition, DeltaPosition = delta, DeltaTime = Time.RealDelta,
            TapCount = 1, Phase = phase }, heldItem?.Node);
}
