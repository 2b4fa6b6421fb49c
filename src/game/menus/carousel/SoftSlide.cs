using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Velmora;

/// <summary>Each swipe, tap and key means the horse beside the one that is in the middle, or on its way there.
/// The carousel takes over the finger's speed and comes gently to rest.</summary>
public sealed class SoftSlide(ScrollItemController tray) : OneSlideScrollBehaviour(tray)
{
    const float Braking = 10, Slowest = 200, SettingOff = 0.25f, Gain = 9;                  // a second; units a second; shares of the full speed

    float full, thrown, furthest;
    int? coming;                                                                            // the horse that was on its way when a finger stopped it

    /// <summary>The horse from which they count.</summary>
    public int Goal => IsScrolling ? ScrollToIndex : coming ?? ScrollItemController.GetSelectedComponentIndex();

    /// <summary>The one beside it. Who drums never gets half a round ahead: the shorter way would lead back.</summary>
    public int Beside(int way)
    {
        int count = ScrollItemController.ScrollData!.ComponentList.Count, half = count / 2;
        int ahead = (Goal - ScrollItemController.GetSelectedComponentIndex() + count + half) % count - half;
        return Math.Abs(ahead + way) < half ? Goal + way : Goal;
    }

    public override bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        coming = IsScrolling ? ScrollToIndex : null;
        furthest = 0;
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    // A finger that slips a little is still tapping. From there on they follow it, without a leap.
    public override void OnScrollTouchMoved(ScrollTouchController scrollTouchCtrl)
    {
        if (!_isScrollControllerMoved)
        {
            if (MathF.Abs(OnScreen(scrollTouchCtrl.DragPositionOffSet)) <= scrollTouchCtrl.DragDeltaTolerance.X) return;
            PreviousPosition = scrollTouchCtrl.DragPositionOffSet;
            Rebase();
            _isScrollControllerMoved = true;
        }
        furthest = MathF.Max(furthest, MathF.Abs(OnScreen(scrollTouchCtrl.DragPositionOffSet)));
        base.OnScrollTouchMoved(scrollTouchCtrl);
    }

    public override void OnScrollTouchEnd(ScrollTouchController scrollTouchCtrl)
    {
        if (!_isScrollControllerMoved)
        {
            ScrollItemController.NotifyObservers(scrollTouchCtrl);
            Settle();
            return;
        }
        float led = OnScreen(scrollTouchCtrl.DragPositionOffSet), way = led - OnScreen(ScrollStartPosition), time = Time.Now - ScrollStartTime;
        thrown = time > 0 ? MathF.Abs(way) / time : 0;
        bool isThrown = thrown >= VelocityThreshold;
        float least = isThrown ? 0 : ScrollItemController.GetSelectedItemSpace() * ScrollThreshold;
        bool isMeant = MathF.Abs(led) >= MathF.Max(least, furthest / 2) && !(isThrown && way * led < 0);       // or they were led back again
        bool isThere = coming is null && Goal != StartItemIndex;                            // led more than half the way
        ScrollTo(_scrollVelocity, isMeant && !isThere ? Beside(-MathF.Sign(led)) : Goal, true, false);
        ScrollItemController.NotifyObservers(scrollTouchCtrl);
        thrown = 0;
    }

    // A tap, too, lets the horse go on that it stopped.
    public override void Settle()
    {
        if (coming is { } horse) ScrollTo(CarouselItemManager.SCROLL_TO_SPEED, horse, true, false);
        else base.Settle();
    }

    public override void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        float speed = IsScrolling ? _currentVelocity : thrown;
        bool wereHeld = !IsScrolling && (coming != null || _isScrollControllerMoved);
        coming = null;
        base.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
        full = velocity;
        _currentVelocity = Math.Clamp(speed, full * SettingOff, full);
        if (wereHeld && !IsScrolling) OnScrollFinished();                                   // back at the very place: the horse steps forward again
    }

    protected override void Scroll()
    {
        if (!IsScrollLooping)
            _currentVelocity = MathF.Min(MathF.Min(full, _currentVelocity + full * Gain * Time.Delta), MathF.Max(Slowest, Left * Braking));
        base.Scroll();
    }

    // As long as the horse has to come round from the other side there is no need to brake.
    float Left
    {
        get
        {
            var tray = ScrollItemController;
            int i = IgnoreScrollOnIndex ? -1 : Array.IndexOf(tray.ScrollItemReferenceIndex!, ScrollToIndex);
            float left = i < 0 ? 0 : (OnScreen(tray.CenterPoint.Position) - OnScreen(tray.ItemContainers[i].Position)) * ScrollDirection;
            return left > 0 ? left : float.PositiveInfinity;
        }
    }
}
