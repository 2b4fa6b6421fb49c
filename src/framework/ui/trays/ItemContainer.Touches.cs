using Vorel.Audio;
using Vorel.TouchInput;

namespace Vorel.UI.Scrollers;

public partial class ItemContainer
{
    const float AtRest = 0.01f;

    bool MayTrayBeTouched => ScrollController is not { } tray || !tray.IsItemControllerMoved || tray.AllowInputOnControllerMove;

    public bool CanTouchStart() => !IsAnimating && _touchState != ItemContainerTouchStates.TouchMove && MayTrayBeTouched;
    public bool CanTouchMove() => !IsAnimating && ScrollItemAssetManager.Instance.IsUnlocked(ItemID) && MayTrayBeTouched;
    public bool CanTouchEnd() => !IsAnimating && ScrollController is not { IsItemControllerMoved: true };
    public bool IsTapping() => _touchState == ItemContainerTouchStates.TouchStart && _touchSubState == ItemContainerTouchSubStates.TouchFail;

    protected Vector3 WorldPoint(Vector2 screen, float depth = 0) =>
        AssignedCamera is { } camera ? camera.FromScreen(new(screen, depth)) : _currentTouchedPosition;

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (!CanTouchStart() || _touchState == ItemContainerTouchStates.TouchStart && !HasMovedAlong) return false;
        TouchableComponent?.TouchHandler.ClaimedTouches.Clear();                            // a thumb that rests where the item was holds it no more
        _touchState = ItemContainerTouchStates.TouchStart;
        _currentTouchedPosition = LastTouchedPosition = WorldPoint(touch.Position);
        if (AssignedCamera != null) ScreenPoint = AssignedCamera.ToScreen(Node.Position);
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
        if (touch.Phase == Phase.Canceled) _touchSubState = ItemContainerTouchSubStates.TouchFail;
        NotifyObservers(null);
        ResetTouchStates();
    }

    // A tray that was pulled to its end has come to rest under the finger.
    protected bool HasMovedAlong => AssignedCamera != null && Vector3.Distance(AssignedCamera.ToScreen(Node.Position), ScreenPoint) > Host.PictureHeight * AtRest;

    // Farther along than a finger slips when it taps.
    bool IsStroke(TouchEvent touch)
    {
        var way = Vector2.Abs(touch.Position - _touchBeginPosition);
        return (IsVertical ? way.Y : way.X) >= Input.TapSlipHere;
    }

    // Where the list has ended, it stays under the finger.
    bool HasScrolled(TouchEvent touch) => HasMovedAlong || ScrollController is ScrollItemController { IsScrollable: true } && IsStroke(touch);

    // Nobody sees where the next item begins: a finger that slips over to it is still tapping.
    bool HasSlippedOn(TouchEvent touch, Node to) => !IsStroke(touch) && ScrollController?.ItemContainers.Contains(to) == true;

    /// <summary>A tap: the finger never left, and no other one lies on the same item.</summary>
    protected virtual void CheckEndTapAction(TouchEvent touch)
    {
        if (TouchManager.Current is not { } touches || TouchableComponent == null || !IsTapping() || HasScrolled(touch)) return;
        bool isTap = false;
        foreach (int finger in TouchableComponent.TouchHandler.ClaimedTouches.Keys)
        {
            bool isOther = finger != touch.FingerId;
            if (!touches.TryGetHits(finger, out var hits)
                || !hits!.Exists(hit => hit.ColliderTransform == Node || !isOther && HasSlippedOn(touch, hit.ColliderTransform))) continue;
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
