using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Velmora;

/// <summary>One horse further with each swipe. The carousel takes over the finger's speed and comes gently to rest.</summary>
public sealed class SoftSlide(ScrollItemController tray) : OneSlideScrollBehaviour(tray)
{
    const float Braking = 10, Slowest = 200, SettingOff = 0.25f, Gain = 9;                  // a second; units a second; shares of the full speed

    float full, thrown;
    int? coming;                                                                            // the horse that was on its way when the finger came
    int side;                                                                               // on which that finger lies: -1, 0, 1

    public override bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        coming = IsScrolling ? ScrollToIndex : null;
        float aside = scrollTouchCtrl.LastTouchedPosition.X - ScrollItemController.CenterPoint.Position.X;
        side = MathF.Abs(aside) < CarouselItemManager.Beside ? 0 : MathF.Sign(aside);
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    public override void OnScrollTouchEnd(ScrollTouchController scrollTouchCtrl)
    {
        float time = Time.Now - ScrollStartTime, way = OnScreen(scrollTouchCtrl.DragPositionOffSet) - OnScreen(ScrollStartPosition);
        thrown = time > 0 ? MathF.Abs(way) / time : 0;
        if (coming is { } horse && thrown >= VelocityThreshold && way * ScrollDirection > 0)   // three quick swipes are three horses
        {
            GoBeyond(horse, -MathF.Sign(way), _scrollVelocity);
            ScrollItemController.NotifyObservers(scrollTouchCtrl);
        }
        else base.OnScrollTouchEnd(scrollTouchCtrl);
        thrown = 0;
    }

    /// <summary>A tap sends nobody back who was on the way; beside the middle it means the one after.</summary>
    public override void Settle()
    {
        if (coming is { } horse && IsScrollable) GoBeyond(horse, side, CarouselItemManager.SCROLL_TO_SPEED);
        else base.Settle();
        coming = null;
    }

    /// <summary>To the one beside this horse, who may still be far. Who drums never gets half a round ahead: the shorter way would lead back.</summary>
    public void GoBeyond(int horse, int way, float speed)
    {
        int count = ScrollItemController.ScrollData!.ComponentList.Count, half = count / 2;
        int ahead = (horse - ScrollItemController.GetSelectedComponentIndex() + count + half) % count - half;
        ScrollTo(speed, Math.Abs(ahead + way) < half ? horse + way : horse, true, false);
    }

    public override void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        float speed = IsScrolling ? _currentVelocity : thrown;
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
