using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Velmora;

/// <summary>Each swipe, tap or key press moves to the horse beside the one that is centered, or on its way there.
/// The carousel keeps the finger's speed and eases to a stop.</summary>
public sealed class CarouselScrollBehaviour(ScrollItemController carousel) : OneSlideScrollBehaviour(carousel)
{
    const float Deceleration = 10, MinSpeed = 200, StartSpeed = 0.25f, Acceleration = 9;    // per second; units per second; shares of the full speed

    float maxSpeed, flingSpeed, maxDragDistance;
    int? interruptedTarget;                                                                 // target of a scroll that a touch interrupted
    int sweepFrame;                                                                         // in which a finger last finished a swipe
    bool isSameSweep;                                                                       // the finger took over from another one of the same hand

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
        isSameSweep = sweepFrame == Time.Frame;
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
        float dragOffset = ScreenAxis(scrollTouchCtrl.DragPositionOffSet), distance = dragOffset - ScreenAxis(ScrollStartPosition),
            duration = Time.Now - ScrollStartTime;
        flingSpeed = duration > 0 ? MathF.Abs(distance) / duration : 0;
        bool isFling = flingSpeed >= VelocityThreshold;
        float minDistance = isFling ? 0 : ScrollItemController.GetSelectedItemSpace() * ScrollThreshold;
        // false if dragged back again
        bool isSwipe = MathF.Abs(dragOffset) >= MathF.Max(minDistance, maxDragDistance / 2) && !(isFling && distance * dragOffset < 0);
        bool hasPassedHalfway = interruptedTarget is null && TargetIndex != StartItemIndex;
        if (isSwipe || isSameSweep) sweepFrame = Time.Frame;
        ScrollTo(_scrollVelocity, isSwipe && !hasPassedHalfway && !isSameSweep ? GetNeighbor(-MathF.Sign(dragOffset)) : TargetIndex, true, false);
        ScrollItemController.NotifyObservers(scrollTouchCtrl);
        flingSpeed = 0;
    }

    // A tap also resumes the scroll that it interrupted.
    public override void SnapToNearest()
    {
        if (isSameSweep) sweepFrame = Time.Frame;
        if (interruptedTarget is { } target) ScrollTo(CarouselItemManager.SCROLL_TO_SPEED, target, true, false);
        else base.SnapToNearest();
    }

    public override void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        float speed = IsScrolling ? _currentVelocity : flingSpeed;
        bool wasTouched = !IsScrolling && (interruptedTarget != null || _isScrollControllerMoved);
        interruptedTarget = null;
        base.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
        maxSpeed = velocity;
        _currentVelocity = Math.Clamp(speed, maxSpeed * StartSpeed, maxSpeed);
        if (wasTouched && !IsScrolling) OnScrollFinished();                                 // already in place: the horse steps forward again
    }

    protected override void Scroll()
    {
        if (!IsScrollLooping)
            _currentVelocity = MathF.Min(MathF.Min(maxSpeed, _currentVelocity + maxSpeed * Acceleration * Time.Delta),
                MathF.Max(MinSpeed, RemainingDistance * Deceleration));
        base.Scroll();
    }

    // Infinite while the horse still has to come around from the other side, so that nothing brakes.
    float RemainingDistance
    {
        get
        {
            var carousel = ScrollItemController;
            int i = IgnoreScrollOnIndex ? -1 : Array.IndexOf(carousel.ScrollItemReferenceIndex!, ScrollToIndex);
            float remaining = i < 0 ? 0 : (ScreenAxis(carousel.CenterPoint.Position) - ScreenAxis(carousel.ItemContainers[i].Position)) * ScrollDirection;
            return remaining > 0 ? remaining : float.PositiveInfinity;
        }
    }
}
