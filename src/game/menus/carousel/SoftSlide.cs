using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Velmora;

/// <summary>Each swipe, tap and key means the horse beside the one that is in the middle, or on its way there.
/// The carousel takes over the finger's speed and comes gently to rest.</summary>
public sealed class SoftSlide(ScrollItemController tray) : OneSlideScrollBehaviour(tray)
{
    const float Braking = 10, Slowest = 200, SettingOff = 0.25f, Gain = 9;                  // a second; units a second; shares of the full speed

    float full, thrown;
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
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    public override void OnScrollTouchEnd(ScrollTouchController scrollTouchCtrl)
    {
        float led = OnScreen(scrollTouchCtrl.DragPositionOffSet), way = led - OnScreen(ScrollStartPosition), time = Time.Now - ScrollStartTime;
        thrown = time > 0 ? MathF.Abs(way) / time : 0;
        if (IsScrolling) ScrollItemController.NotifyObservers(scrollTouchCtrl);             // it slipped, but was a tap: the horse beside comes already
        else if (coming is { } horse)
        {
            bool isFar = MathF.Abs(led) >= ScrollItemController.GetSelectedItemSpace() * ScrollThreshold;
            float meant = thrown >= VelocityThreshold ? way : isFar ? led : 0;
            ScrollTo(_scrollVelocity, meant == 0 ? horse : Beside(-MathF.Sign(meant)), true, false);
            ScrollItemController.NotifyObservers(scrollTouchCtrl);
        }
        else base.OnScrollTouchEnd(scrollTouchCtrl);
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
        coming = null;
        base.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
        full = velocity;
        _currentVelocity = Math.Clamp(speed, full * SettingOff, full);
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
