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
        int containerIndex = tray.SelectedIndex, itemIndex = tray.SelectedDataIndex;
        if (containerIndex != StartContainerIndex || itemIndex != StartItemIndex) SnapTo(itemIndex);
        else
        {
            // measured along the list, where a forward swipe has a negative speed
            float dragPosition = tray.MainAxis(scrollTouchCtrl.DragPositionOffSet), time = Time.Now - ScrollStartTime;
            float speed = time > 0 ? (dragPosition - tray.MainAxis(ScrollStartPosition)) / time : 0;
            if (MathF.Abs(speed) >= VelocityThreshold)
            {
                if (FindNeighbor(speed) is { } next) SnapTo(next);
            }
            else
            {
                float threshold = tray.GetSelectedItemSpace() * ScrollThreshold;
                float tolerance = tray.IsVertical ? scrollTouchCtrl.DragDeltaTolerance.Y : scrollTouchCtrl.DragDeltaTolerance.X;
                float min = tray.IsVertical && dragPosition < 0 ? threshold + tray.CenterPoint.Position.Y : threshold;
                bool isFar = MathF.Abs(dragPosition) > tolerance && MathF.Abs(dragPosition) >= min;
                SnapTo(isFar && FindNeighbor(dragPosition) is { } next ? next : itemIndex);
            }
        }
        tray.NotifyObservers(scrollTouchCtrl);
    }

    int? FindNeighbor(float direction)
    {
        var tray = ScrollItemController;
        if (direction == 0) return null;
        bool isNext = direction < 0;
        if (!tray.IsLoopable && (isNext ? StartItemIndex >= tray.ScrollData!.ComponentList.Count - 1 : StartItemIndex <= 0)) return null;
        return tray.ScrollItemReferenceIndex![isNext ? tray.GetNextIndex(tray.SelectedIndex) : tray.GetPreviousIndex(tray.SelectedIndex)];
    }

    void SnapTo(int itemIndex) => ScrollTo(_scrollVelocity, itemIndex, true, false);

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
