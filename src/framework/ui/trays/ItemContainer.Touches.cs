using Vorel.Audio;
using Vorel.TouchInput;

namespace Vorel.UI.Scrollers;

public partial class ItemContainer
{
    const float MoveTolerance = 0.01f;

    bool IsTrayTouchable => ScrollController is not { } tray || !tray.IsItemControllerMoved || tray.AllowInputOnControllerMove;

    public bool CanTouchStart() => !IsAnimating && _touchState != ItemContainerTouchStates.TouchMove && IsTrayTouchable;
    public bool CanTouchMove() => !IsAnimating && ScrollItemAssetManager.Instance.IsUnlocked(ItemID) && IsTrayTouchable;
    public bool CanTouchEnd() => !IsAnimating && ScrollController is not { IsItemControllerMoved: true };
    public bool IsTapping() => _touchState == ItemContainerTouchStates.TouchStart && _touchSubState == ItemContainerTouchSubStates.TouchFail;

    protected Vector3 WorldPoint(Vector2 screen, float depth = 0) =>
        AssignedCamera is { } camera ? camera.ScreenToWorld(new(screen, depth)) : _currentTouchedPosition;

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (!CanTouchStart() || _touchState == ItemContainerTouchStates.TouchStart && !HasTrayMoved) return false;
        TouchableComponent?.TouchHandler.ClaimedTouches.Clear();                            // releases fingers that still rest at its old position
        _touchState = ItemContainerTouchStates.TouchStart;
        _currentTouchedPosition = LastTouchedPosition = WorldPoint(touch.Position);
        if (AssignedCamera != null) ScreenPoint = AssignedCamera.WorldToScreen(Node.Position);
        OffSet = Node.Position - WorldPoint(touch.Position, ScreenPoint.Z);
        _touchBeginPosition = touch.Position;
        AddTappedFeedback();
        if (SfxDown != null) AudioManager.Instance.PlayUISFX(SfxDown);
        NotifyObservers(null);
        return true;
    }

    public virtual void OnTouchMoved(TouchEvent touch)
    {
        RemoveTappedFeedback();
        float moved = 0;
        if (_moveThreshold > 0)
        {
            _moveThresholdOffset = (_touchBeginPosition - touch.Position) / new Vector2(Host.Width, Host.Height);
            moved = (MathF.Abs(_moveThresholdOffset.X) + MathF.Abs(_moveThresholdOffset.Y)) * 0.5f;
        }
        if (moved <= _moveThreshold || !CanTouchMove()) return;
        _touchState = ItemContainerTouchStates.TouchMove;
        _currentTouchedPosition = WorldPoint(touch.Position);
    }

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        RemoveTappedFeedback();
        _currentTouchedPosition = WorldPoint(touch.Position);
        if (CanTouchEnd()) CheckEndTapAction(touch);
        End(touch);
    }

    protected void End(TouchEvent touch)
    {
        _touchState = ItemContainerTouchStates.TouchEnd;
        if (touch.Phase == TouchPhase.Canceled) _touchSubState = ItemContainerTouchSubStates.TouchFail;
        NotifyObservers(null);
        ResetTouchStates();
    }

    // Compares positions instead of asking the tray, because one that was dragged to its end has already come to rest under the finger.
    protected bool HasTrayMoved => AssignedCamera != null
        && Vector3.Distance(AssignedCamera.WorldToScreen(Node.Position), ScreenPoint) > Host.ViewportHeight * MoveTolerance;

    // True if the finger has moved farther along the list than it may slip during a tap.
    bool ExceedsTouchSlop(TouchEvent touch)
    {
        var movement = Vector2.Abs(touch.Position - _touchBeginPosition);
        return (IsVertical ? movement.Y : movement.X) >= Input.TouchSlopPixels;
    }

    // At the end of the list the item stays under the finger, so the movement of the finger counts as well.
    bool HasScrolled(TouchEvent touch) => HasTrayMoved || ScrollController is ScrollItemController { IsScrollable: true } && ExceedsTouchSlop(touch);

    // The borders between items are invisible, so a finger that slips over to the next one is still tapping.
    bool HasSlippedTo(TouchEvent touch, Node to) => !ExceedsTouchSlop(touch) && ScrollController?.ItemContainers.Contains(to) == true;

    /// <summary>Detects a tap: the finger lifts from the item without having scrolled, and no other finger is on it.</summary>
    protected virtual void CheckEndTapAction(TouchEvent touch)
    {
        if (TouchManager.Current is not { } touches || TouchableComponent == null || !IsTapping() || HasScrolled(touch)) return;
        bool isTap = false;
        foreach (int finger in TouchableComponent.TouchHandler.ClaimedTouches.Keys)
        {
            bool isOther = finger != touch.FingerId;
            if (!touches.TryGetHits(finger, out var hits)
                || !hits!.Exists(hit => hit.ColliderTransform == Node || !isOther && HasSlippedTo(touch, hit.ColliderTransform))) continue;
            if (isOther) return;
            isTap = true;
        }
        if (!isTap) return;
        PlayTapSFX();
        _touchSubState = ItemContainerTouchSubStates.TouchTap;
    }

    public virtual void PlayTapSFX()
    {
        if (SfxTap != null) AudioManager.Instance.PlaySFX(SfxTap);
    }

    public virtual void ResetTouchStates() => (_touchState, _touchSubState) = (ItemContainerTouchStates.TouchFail, ItemContainerTouchSubStates.TouchFail);
}
