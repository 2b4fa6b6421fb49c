using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Velmora;

/// <summary>A finger moves a short distance before the shelf follows. The items then catch up smoothly instead of jumping.</summary>
public sealed class ShelfScrollBehaviour(ScrollItemController tray) : MomentumScrollBehaviour(tray)
{
    const float CatchUpRate = 16, SnapDistance = 1;                                         // rate per second; units

    float lag;
    bool isFollowing;

    public override bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        (lag, isFollowing) = (0, false);
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    public override void OnScrollTouchMoved(ScrollTouchController scrollTouchCtrl)
    {
        var middle = ScrollItemController.ItemContainers.ElementAtOrDefault(ScrollItemController.SelectedIndex);
        if (isFollowing || middle == null)
        {
            scrollTouchCtrl.DragPositionOffSet -= new Vector3(lag, 0, 0);
            base.OnScrollTouchMoved(scrollTouchCtrl);
            return;
        }
        float before = middle.Position.X;
        base.OnScrollTouchMoved(scrollTouchCtrl);
        lag = middle.Position.X - before;
        if (lag == 0) return;
        ScrollBy(-lag);
        isFollowing = _isScrollControllerMoved = true;                                      // ScrollBy resets the second at the end of the list
    }

    public override void Update()
    {
        bool wasScrolling = _isScrolling;
        base.Update();
        if (wasScrolling && !_isScrolling) lag = 0;                                          // stopped at the end of the list
        if (lag == 0) return;
        float distance = MathF.Abs(lag) < SnapDistance ? lag : lag * (1 - MathF.Exp(-CatchUpRate * Time.Delta));
        lag -= distance;
        ScrollBy(distance);
    }

    void ScrollBy(float distance)
    {
        PreviousPosition.X += distance;
        if (distance < 0) MoveUpwards(PreviousPosition);
        else MoveDownwards(PreviousPosition);
    }

    public override void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        lag = 0;
        base.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
    }
}
