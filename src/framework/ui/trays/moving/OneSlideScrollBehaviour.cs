namespace Vorel.UI.Scrollers.Behaviours;

/// <summary>Scrolls by one item per swipe.</summary>
public class OneSlideScrollBehaviour : ScrollBehaviour
{
    public const float MinScrollThreshold = 0.01f, MaxScrollThreshold = 0.5f;

    protected int StartContainerIndex, StartItemIndex;
    float _scrollThreshold;

    public OneSlideScrollBehaviour(ScrollItemController scrollItemController) : base(scrollItemController) =>
        (AreLimitItemsCentered, ScrollThreshold, VelocityThreshold) =
        (scrollItemController.AreLimitItemsCentered, scrollItemController.ScrollThreshold, scrollItemController.VelocityThreshold);

    public bool AreLimitItemsCentered { get; set; } = true;
    public float VelocityThreshold { get; set; }
    public float ScrollThreshold { get => _scrollThreshold; set => _scrollThreshold = value <= 0 ? MinScrollThreshold : MathF.Min(value, MaxScrollThreshold); }

    public override bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        ScrollItemController.FindSelectedComponent();
        (StartContainerIndex, StartItemIndex) = (ScrollItemController.SelectedIndex, ScrollItemController.SelectedDataIndex);
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    public override void OnScrollTouchEnd(ScrollTouchController scrollTouchCtrl)
    {
        var tray = ScrollItemController;
        tray.FindSelectedComponent();
        int selected = tray.SelectedIndex, shown = tray.SelectedDataIndex;
        if (selected != StartContainerIndex || shown != StartItemIndex) SnapTo(shown);
        else
        {
            // measured along the list, where a forward swipe has a negative speed
            float drag = tray.MainAxis(scrollTouchCtrl.DragPositionOffSet), time = Time.Now - ScrollStartTime;
            float speed = time > 0 ? (drag - tray.MainAxis(ScrollStartPosition)) / time : 0;
            if (MathF.Abs(speed) >= VelocityThreshold)
            {
                if (FindNeighbor(speed) is { } next) SnapTo(next);
            }
            else
            {
                float share = tray.GetSelectedItemSpace() * ScrollThreshold;
                float tolerance = tray.IsVertical ? scrollTouchCtrl.DragDeltaTolerance.Y : scrollTouchCtrl.DragDeltaTolerance.X;
                float min = tray.IsVertical && drag < 0 ? share + tray.CenterPoint.Position.Y : share;
                bool isFar = MathF.Abs(drag) > tolerance && MathF.Abs(drag) >= min;
                SnapTo(isFar && FindNeighbor(drag) is { } next ? next : shown);
            }
        }
        tray.NotifyObservers(scrollTouchCtrl);
    }

    int? FindNeighbor(float way)
    {
        var tray = ScrollItemController;
        if (way == 0) return null;
        bool isNext = way < 0;
        if (!tray.IsLoopable && (isNext ? StartItemIndex >= tray.ScrollData!.ComponentList.Count - 1 : StartItemIndex <= 0)) return null;
        return tray.ScrollItemReferenceIndex![isNext ? tray.GetNextIndex(tray.SelectedIndex) : tray.GetPreviousIndex(tray.SelectedIndex)];
    }

    void SnapTo(int item) => ScrollTo(_scrollVelocity, item, true, false);

    public override void StopScroll()
    {
        if (_snapSpeed > 0 && ScrollItemController.SnapItems) ScrollTo(_snapSpeed, ScrollItemController.SelectedDataIndex, true, false);
        else base.StopScroll();
    }

    protected override bool CanMove(Vector3 positionOffset, bool isUpwards)
    {
        var tray = ScrollItemController;
        if (tray.IsLoopable || tray.ScrollItemReferenceIndex is not { Length: > 0 } || !AreBoundsValid || !IsEndVisible(isUpwards)) return true;
        if (!AreLimitItemsCentered) return base.CanMove(positionOffset, isUpwards);
        float excess = tray.MainAxis(tray.ItemContainers[isUpwards ? _bottomIndex : _topIndex].Position) - tray.MainAxis(tray.CenterPoint.Position);
        if (isUpwards ? excess > 0 : excess < 0) return true;
        OffsetContainers(excess, positionOffset);
        return false;
    }
}
