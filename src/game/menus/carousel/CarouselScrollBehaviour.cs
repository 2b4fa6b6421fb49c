using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Velmora;

/// <summary>Each swipe, tap or key press moves to the horse beside the one that is centered, or on its way there.
/// The carousel keeps the finger's speed and eases to a stop.</summary>
public sealed class CarouselScrollBehaviour(ScrollItemController tray) : OneSlideScrollBehaviour(tray)
{
    const float Deceleration = 10, MinSpeed = 200, StartSpeed = 0.25f, Acceleration = 9;    // per second; units per second; shares of the full speed

    float maxSpeed, flingSpeed, maxDragDistance;
    int? interruptedTarget;                                                                 // target of a scroll that a touch interrupted

    /// <summary>Index from which the next swipe, tap or key press counts.</summary>
    public int TargetIndex => IsScrolling ? ScrollToIndex : interruptedTarget ?? ScrollItemController.GetSelectedComponentIndex();

    /// <summary>Returns the neighbor of the target. Fast tapping never gets half a round ahead, as the shorter way would lead back.</summary>
    public int GetNeighbor(int direction)
    {
        int count = ScrollItemController.ScrollData!.ComponentList.Count, half = count / 2;
        int ahead = (TargetIndex - ScrollItemController.GetSelectedComponentIndex() + count + half) % count - half;
        return Math.Abs(ahead + direction) < half ? TargetIndex + direction : TargetIndex;
    }

    public override bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        interruptedTarget = IsScrolling ? ScrollToIndex : null;
        maxDragDistance = 0;
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    // A slight slip still counts as a tap. Beyond it, the horses follow the finger without a jump.
    public override void OnScrollTouchMoved(ScrollTouchController scrollTouchCtrl)
    {
        if (!_isScrollControllerMoved)
        {
            if (MathF.Abs(ScreenAxis(scrollTouchCtrl.DragPositionOffSet)) <= scrollTouchCtrl.DragDeltaTolerance.X) return;
            PreviousPosition = scrollTouchCtrl.DragPositionOffSet;
            Rebase();
            _isScrollControllerMoved = true;
        }
        maxDragDistance = MathF.Max(maxDragDistance, MathF.Abs(ScreenAxis(scrollTouchCtrl.DragPositionOffSet)));
        base.OnScrollTouchMoved(scrollTouchCtrl);
    }

    public override void OnScrollTouchEnd(ScrollTouchController scrollTouchCtrl)
    {
        if (!_isScrollControllerMoved)
        {
            ScrollItemController.NotifyObservers(scrollTouchCtrl);
            SnapToNearest();
            return;
        }
        float led = ScreenAxis(scrollTouchCtrl.DragPositionOffSet), distance = led - ScreenAxis(ScrollStartPosition), time = Time.Now - ScrollStartTime;
        flingSpeed = time > 0 ? MathF.Abs(distance) / time : 0;
        bool isThrown = flingSpeed >= VelocityThreshold;
        float min = isThrown ? 0 : ScrollItemController.GetSelectedItemSpace() * ScrollThreshold;
        bool isMeant = MathF.Abs(led) >= MathF.Max(min, maxDragDistance / 2) && !(isThrown && distance * led < 0);  // false if dragged back again
        bool isThere = interruptedTarget is null && TargetIndex != StartItemIndex;
        ScrollTo(_scrollVelocity, isMeant && !isThere ? GetNeighbor(-MathF.Sign(led)) : TargetIndex, true, false);
        ScrollItemController.NotifyObservers(scrollTouchCtrl);
        flingSpeed = 0;
    }

    // A tap also resumes the scroll that it interrupted.
    public override void SnapToNearest()
    {
        if (interruptedTarget is { } horse) ScrollTo(CarouselItemManager.SCROLL_TO_SPEED, horse, true, false);
        else base.SnapToNearest();
    }

    public override void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        float speed = IsScrolling ? _currentVelocity : flingSpeed;
        bool wereHeld = !IsScrolling && (interruptedTarget != null || _isScrollControllerMoved);
        interruptedTarget = null;
        base.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
        maxSpeed = velocity;
        _currentVelocity = Math.Clamp(speed, maxSpeed * StartSpeed, maxSpeed);
        if (wereHeld && !IsScrolling) OnScrollFinished();                                   // already in place: the horse steps forward again
    }

    protected override void Scroll()
    {
        if (!IsScrollLooping)
            _currentVelocity = MathF.Min(MathF.Min(maxSpeed, _currentVelocity + maxSpeed * Acceleration * Time.Delta), MathF.Max(MinSpeed, RemainingDistance * Deceleration));
        base.Scroll();
    }

    // Infinite while the horse still has to come around from the other side, so that nothing brakes.
    float RemainingDistance
    {
        get
        {
            var tray = ScrollItemController;
            int i = IgnoreScrollOnIndex ? -1 : Array.IndexOf(tray.ScrollItemReferenceIndex!, ScrollToIndex);
            float left = i < 0 ? 0 : (ScreenAxis(tray.CenterPoint.Position) - ScreenAxis(tray.ItemContainers[i].Position)) * ScrollDirection;
            return left > 0 ? left : float.PositiveInfinity;
        }
    }
}
