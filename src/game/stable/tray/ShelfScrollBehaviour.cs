using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Velmora;

/// <summary>A finger moves a short distance before the shelf follows. The items then catch up smoothly instead of jumping.</summary>
public sealed class ShelfScrollBehaviour(ScrollItemController tray) : MomentumScrollBehaviour(tray)
{
    const float CatchUpRate = 16, SnapDistance = 1;                                         // rate per second; units

    float behind;
    bool isFollowing;

    public override bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        (behind, isFollowing) = (0, false);
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    public override void OnScrollTouchMoved(ScrollTouchController scrollTouchCtrl)
    {
        var middle = ScrollItemController.ItemContainers.ElementAtOrDefault(ScrollItemController.SelectedIndex);
        if (isFollowing || middle == null)
        {
            scrollTouchCtrl.DragPositionOffSet -= new Vector3(behind, 0, 0);
            base.OnScrollTouchMoved(scrollTouchCtrl);
            return;
        }
        float before = middle.Position.X;
        base.OnScrollTouchMoved(scrollTouchCtrl);
        behind = middle.Position.X - before;
        if (behind == 0) return;
        ScrollBy(-behind);
        isFollowing = _isScrollControllerMoved = true;                                      // ScrollBy resets the second at the end of the list
    }

    public override void Update()
    {
        bool coasted = _isScrolling;
        base.Update();
        if (coasted && !_isScrolling) behind = 0;                                            // stopped at the end of the list
        if (behind == 0) return;
        float distance = MathF.Abs(behind) < SnapDistance ? behind : behind * (1 - MathF.Exp(-CatchUpRate * Time.Delta));
        behind -= distance;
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
        behind = 0;
        base.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
    }
}
