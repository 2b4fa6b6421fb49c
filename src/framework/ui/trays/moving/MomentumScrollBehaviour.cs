namespace Vorel.UI.Scrollers.Behaviours;

/// <summary>Continues to scroll with inertia after the finger has lifted.</summary>
public class MomentumScrollBehaviour : ScrollBehaviour
{
    protected bool IsDragReleaseMomentum;
    protected bool _isScrollingMomentum;
    protected float StartVelocity, RemainingDistanceToAutoScroll;
    protected bool IsScrolling360;
    bool isCaught;                                                  // the current touch stopped it while it was too fast to aim at an item

    public MomentumScrollBehaviour(ScrollItemController scrollItemController) : base(scrollItemController) =>
        (Decceleration, IgnoreTapOnScrollingMomentum) = (scrollItemController.Decceleration, scrollItemController.IgnoreTapOnScrollingMomentum);

    public bool IsScrollingMomentum => _isScrollingMomentum;
    public float Decceleration { get; set; }
    public bool IgnoreTapOnScrollingMomentum { get; set; }
    bool Snaps => _snapSpeed > 0 && ScrollItemController.SnapItems;

    public override bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        isCaught = IgnoreTapOnScrollingMomentum && _isScrollingMomentum && _currentVelocity > _snapSpeed;
        return base.OnScrollTouchStart(scrollTouchCtrl);
    }

    public override void OnScrollTouchEnd(ScrollTouchController scrollTouchCtrl)
    {
        bool isScroll = scrollTouchCtrl.TouchSubState == ScrollTouchSubStates.TouchScroll;
        if (isScroll && IsWithinDragAngle) StartScrollMomentum(scrollTouchCtrl);
        else if (Snaps) ScrollTo(_snapSpeed, ScrollItemController.SelectedDataIndex, false, false);
        else if (isScroll) OnScrollFinished();
        IsWithinDragAngle = false;
        ScrollItemController.NotifyObservers(scrollTouchCtrl);
    }

    protected virtual void StartScrollMomentum(ScrollTouchController scrollTouchCtrl)
    {
        float distance = ScreenAxis(scrollTouchCtrl.DragPositionOffSet) - ScreenAxis(ScrollStartPosition), time = Time.Now - ScrollStartTime;
        if (distance != 0 && time != 0) ScrollAtMomemtumVelocity(distance / time);
    }

    public void ScrollAtMomemtumVelocity(float momentumVelocity)
    {
        StartVelocity = _currentVelocity = MathF.Abs(momentumVelocity);
        ScrollDirectionModifier = momentumVelocity > 0 ? 1 : -1;
        _isScrollingMomentum = _isScrolling = true;
    }

    protected override void CheckScrollEnd()
    {
        if (_isScrollingMomentum) Deccelerate();
        else base.CheckScrollEnd();
    }

    protected virtual void Deccelerate()
    {
        ScrollItemController.FindSelectedComponent();
        RemainingDistanceToAutoScroll = MathF.Max(0, RemainingDistanceToAutoScroll - _currentVelocity * Time.Delta);
        if (IsScrolling360) _currentVelocity = MathF.Sqrt(2 * RemainingDistanceToAutoScroll * Decceleration);
        _currentVelocity -= Decceleration * Time.Delta;
        if (_currentVelocity > 0) return;
        _currentVelocity = 0;
        _isScrollingMomentum = _isScrolling = IsScrolling360 = false;
        if (Snaps) ScrollTo(_snapSpeed, ScrollItemController.SelectedDataIndex, false, false);
        else OnScrollFinished();
    }

    /// <summary>Scrolls once through the whole list.</summary>
    public virtual void Scroll360()
    {
        if (!IsScrollable) return;
        RemainingDistanceToAutoScroll = ScrollItemController.CalculateScrollerDistance();
        ScrollAtMomemtumVelocity(MathF.Sqrt(2 * RemainingDistanceToAutoScroll * Decceleration));
        IsScrolling360 = true;
    }

    public override void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        if (IsScrollable) _isScrollingMomentum = false;
        base.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
    }

    public override void ResetScrollState()
    {
        base.ResetScrollState();
        _isScrollingMomentum = IsScrolling360 = false;
        StartVelocity = RemainingDistanceToAutoScroll = 0;
    }

    /// <summary>With IgnoreTapOnScrollingMomentum, a tap that stops the tray does not count as a tap on an item.</summary>
    public override void OnItemContainerTouchEnd(ItemContainer itemContainer)
    {
        ItemContainerTouched = _isItemContainerDragged = false;
        if (_isScrollingMomentum)
        {
            if (_isScrollControllerMoved) return;
            _isScrollingMomentum = false;
            if (IgnoreTapOnScrollingMomentum) return;
        }
        if (isCaught && itemContainer.TouchSubState == ItemContainerTouchSubStates.TouchTap)
            itemContainer.TouchSubState = ItemContainerTouchSubStates.TouchFail;
        ScrollItemController.NotifyObservers(itemContainer);
    }
}
