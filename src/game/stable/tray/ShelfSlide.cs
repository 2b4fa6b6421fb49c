using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Behaviours;

namespace Velmora;

/// <summary>A finger slips a little before the shelf follows it. Then the things catch up with it, without a leap.</summary>
public sealed class ShelfSlide(ScrollItemController tray) : MomentumScrollBehaviour(tray)
{
    const float CatchingUp = 16, NearBy = 1;                                                // shares a second; units

    float behind;
    bool follows;

    public override bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        (behind, follows) = (0, false);
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    public override void OnScrollTouchMoved(ScrollTouchController scrollTouchCtrl)
    {
        var middle = ScrollItemController.ItemContainers.ElementAtOrDefault(ScrollItemController.SelectedIndex);
        if (follows || middle == null)
        {
            scrollTouchCtrl.DragPositionOffSet -= new Vector3(behind, 0, 0);
            base.OnScrollTouchMoved(scrollTouchCtrl);
            return;
        }
        float before = middle.Position.X;
        base.OnScrollTouchMoved(scrollTouchCtrl);
        behind = middle.Position.X - before;
        if (behind == 0) return;
        Glide(-behind);
        follows = _isScrollControllerMoved = true;                                          // also where the list begins
    }

    public override void Update()
    {
        bool coasted = _isScrolling;
        base.Update();
        if (coasted && !_isScrolling) behind = 0;                                            // stopped where the list ends
        if (behind == 0) return;
        float way = MathF.Abs(behind) < NearBy ? behind : behind * (1 - MathF.Exp(-CatchingUp * Time.Delta));
        behind -= way;
        Glide(way);
    }

    void Glide(float way)
    {
        PreviousPosition.X += way;
        if (way < 0) MoveUpwards(PreviousPosition);
        else MoveDownwards(PreviousPosition);
    }

    public override void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        behind = 0;
        base.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
    }
}
