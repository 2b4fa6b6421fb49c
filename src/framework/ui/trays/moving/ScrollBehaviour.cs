namespace Vorel.UI.Scrollers.Behaviours;

/// <summary>Moves a tray: with the finger, or automatically to an item. "Upwards" brings later items into view.</summary>
public partial class ScrollBehaviour
{
    const float CenterTolerance = 0.01f;                                                    // distance from the center

    protected ScrollItemController ScrollItemController;
    protected float PreviousTime, ScrollStartTime;                                          // of the last two samples of a drag
    protected Vector3 PreviousPosition, ScrollStartPosition;
    protected bool _isScrolling, _isScrollControllerMoved, _isInitialized, _isItemContainerDragged, _isScrollLooping;
    protected float _scrollVelocity, _snapSpeed, _currentVelocity;
    protected int _topIndex, _bottomIndex;                                                  // containers at the two ends
    protected bool ItemContainerTouched, IsWithinDragAngle, IgnoreScrollOnIndex;
    protected int ScrollingToIndex;
    protected float ScrollDirectionModifier = -1;                                           // sign of the movement on the screen axis
    protected bool _isScrollable = true;

    public ScrollBehaviour(ScrollItemController scrollItemController)
    {
        ScrollItemController = scrollItemController;
        _scrollVelocity = _currentVelocity = scrollItemController.ScrollVelocity;
        SnapSpeed = scrollItemController.SnapSpeed;
    }

    public virtual bool IsScrollable { get => _isScrollable; set => _isScrollable = value; }
    public virtual float Displacement => Time.Delta * ScrollDirectionModifier * MathF.Abs(_currentVelocity);
    public bool IsScrolling => _isScrolling;
    public bool IsScrollControllerMoved => _isScrollControllerMoved;
    public bool IsInitialized => _isInitialized;
    public float ScrollVelocity { get => _scrollVelocity; set => _scrollVelocity = value; }
    public int TopIndex => _topIndex;
    public int BottomIndex => _bottomIndex;
    public bool IsItemContainerTouched => ItemContainerTouched;
    public bool IsItemContainerDragged => _isItemContainerDragged;
    public bool IsScrollLooping => _isScrollLooping;
    public bool IsWinthinDragAngle => IsWithinDragAngle;
    public float SnapSpeed { get => _snapSpeed; set => _snapSpeed = MathF.Max(0, value); }
    public float CurrentVelocity { get => _currentVelocity; set => _currentVelocity = value; }
    public int ScrollToIndex => ScrollingToIndex;
    public int ScrollDirection => (int)ScrollDirectionModifier;
    public bool IsHandlingPauseManager { get; set; }

    // The sign that brings later items into view.
    float ForwardSign => ScrollItemController.IsVertical ? 1 : -1;
    protected float ScreenAxis(Vector3 position) => ScrollItemController.IsVertical ? position.Y : position.X;

    // Distance of the selected item from the center.
    float CenterOffset => ScreenAxis(ScrollItemController.ItemContainers[ScrollItemController.SelectedIndex].Position)
        - ScreenAxis(ScrollItemController.CenterPoint.Position);

    public virtual void Initialize(ScrollItemController scrollItemController)
    {
        if (_isInitialized) return;
        _isInitialized = true;
        ScrollItemController = scrollItemController;
        ResetScrollState();
        (_topIndex, _bottomIndex) = (scrollItemController.GetTopIndex(), scrollItemController.GetBottomIndex());
    }

    public virtual void ResetBounds() => (_topIndex, _bottomIndex) = (0, ScrollItemController.ItemContainers.Count - 1);

    public virtual void ResetScrollState() =>
        ItemContainerTouched = _isItemContainerDragged = _isScrolling = _isScrollControllerMoved = _isScrollLooping = IgnoreScrollOnIndex = false;

    public virtual void ResetScrollPreviousPosition(Vector2 position) => PreviousPosition = new(position, 0);

    public virtual bool OnScrollTouchStart(ScrollTouchController scrollTouchCtrl)
    {
        ResetScrollState();
        PreviousPosition = ScrollStartPosition = scrollTouchCtrl.DragPositionOffSet;
        Rebase();
        PreviousTime = ScrollStartTime = Time.Now;
        ScrollItemController.NotifyObservers(scrollTouchCtrl);
        return IsScrollable;
    }

    /// <summary>Recalculates the containers' offsets from the current drag position.</summary>
    protected void Rebase()
    {
        var (tray, offsets) = (ScrollItemController, ScrollItemController.ScrollItemContainersOffset!);
        for (int i = 0; i < tray.ItemContainers.Count; i++)
            if (tray.ItemContainers[i] is { } node)
                offsets[i] = tray.WithMainAxis(offsets[i], tray.MainAxis(node.Position) - tray.MainAxis(PreviousPosition));
    }

    public virtual void OnScrollTouchMoved(ScrollTouchController scrollTouchCtrl)
    {
        var position = scrollTouchCtrl.DragPositionOffSet;
        var offset = position - PreviousPosition;
        IsWithinDragAngle = false;
        if (IsScrollable && scrollTouchCtrl.TouchSubState != ScrollTouchSubStates.TouchFail)
        {
            float along = ScrollItemController.MainAxis(offset), across = ScrollItemController.IsVertical ? offset.X : offset.Y;
            if (along != 0 && ScrollItemController.MaxScrollableAngleRatio > MathF.Abs(across / along))
            {
                IsWithinDragAngle = true;
                if (along < 0) MoveUpwards(position);
                else MoveDownwards(position);
            }
        }
        ScrollStartPosition = PreviousPosition;
        ScrollStartTime = PreviousTime;
        PreviousPosition = position;
        PreviousTime = Time.Now;
        ScrollItemController.FindSelectedComponent();
        if (_isScrollControllerMoved) ScrollItemController.NotifyObservers(scrollTouchCtrl);
    }

    public virtual void OnScrollTouchEnd(ScrollTouchController scrollTouchCtrl)
    {
        ScrollItemController.NotifyObservers(scrollTouchCtrl);
        if (_snapSpeed > 0 && ScrollItemController.SnapItems) ScrollTo(_snapSpeed, ScrollItemController.SelectedDataIndex, true, false);
        else OnScrollFinished();
    }

    public virtual void OnItemContainerTouchStart(ItemContainer itemContainer)
    {
        ItemContainerTouched = true;
        ScrollItemController.NotifyObservers(itemContainer);
    }

    public virtual void OnItemContainerTouchMoved(ItemContainer itemContainer)
    {
        if (itemContainer.TouchSubState == ItemContainerTouchSubStates.TouchDrag) _isItemContainerDragged = true;
        ScrollItemController.NotifyObservers(itemContainer);
    }

    public virtual void OnItemContainerTouchEnd(ItemContainer itemContainer)
    {
        ItemContainerTouched = _isItemContainerDragged = false;
        ScrollItemController.NotifyObservers(itemContainer);
    }

    public virtual void Update()
    {
        if (_isScrolling && !(IsHandlingPauseManager && Time.IsPaused)) Scroll();
    }

    // Splits long frames into several steps, because a single one could skip the item it is looking for.
    protected virtual void Scroll()
    {
        float distance = Displacement;
        int steps = Math.Max(1, (int)MathF.Ceiling(MathF.Abs(distance) / MaxStep));
        for (int i = 0; i < steps && _isScrolling; i++) ScrollStep(distance / steps);
    }

    float MaxStep => !ScrollItemController.IsScrollingMomentum && AreBoundsValid && ScrollItemController.ItemContainers[_topIndex] is { Exists: true }
        ? MathF.Max(1, ScrollItemController.HalfLength(ScrollItemController.BoundsOf(_topIndex))) : float.PositiveInfinity;

    void ScrollStep(float distance)
    {
        PreviousPosition += ScrollItemController.IsVertical ? new Vector3(0, distance, 0) : new Vector3(distance, 0, 0);
        if (ScrollDirectionModifier == ForwardSign) MoveUpwards(PreviousPosition);
        else if (ScrollDirectionModifier == -ForwardSign) MoveDownwards(PreviousPosition);
        CheckScrollEnd();
    }

    public virtual void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        if (!IsScrollable) return;
        int lastIndex = ScrollItemController.ScrollData!.ComponentList.Count - 1;
        bool loops = ScrollItemController.IsLoopable, wasScrolling = _isScrolling;
        if (index < 0) index = loops ? lastIndex : 0;
        else if (index > lastIndex) index = loops ? 0 : lastIndex;
        _isScrollLooping = false;
        ScrollingToIndex = index;
        _currentVelocity = velocity;
        _isScrolling = true;
        IgnoreScrollOnIndex = ignoreCurrentIndex;
        CheckScrollDirection(scrollToClosest);
        if (_isScrolling) ScrollItemController.NotifyObservers(ScrollItemNotifyState.ScrollStarted);
        else if (wasScrolling) OnScrollFinished();                                          // reports the end of the previous scroll, which observers saw start
    }

    public virtual void ScrollLoop(float velocity, bool upward)
    {
        _isScrollLooping = _isScrolling = true;
        _currentVelocity = MathF.Abs(velocity);
        ScrollDirectionModifier = upward ? ForwardSign : -ForwardSign;
    }

    public virtual void StopScroll() => OnScrollFinished();

    /// <summary>A touch may have stopped a coasting tray between two items.</summary>
    public virtual void SnapToNearest()
    {
        var tray = ScrollItemController;
        if (!tray.SnapItems || !IsScrollable || _isScrolling || tray.ItemContainers.Count == 0) return;
        tray.FindSelectedComponent();
        if (MathF.Abs(CenterOffset) > CenterTolerance) ScrollTo(_snapSpeed > 0 ? _snapSpeed : _scrollVelocity, tray.SelectedDataIndex, true, false);
    }

    protected virtual void CheckScrollDirection(bool scrollToClosest)
    {
        var tray = ScrollItemController;
        tray.FindSelectedComponent();
        int from = tray.SelectedDataIndex, to = ScrollingToIndex, count = tray.ScrollData!.ComponentList.Count;
        if (from == to)
        {
            float offset = CenterOffset;
            if (offset == 0) _isScrolling = IgnoreScrollOnIndex;
            else ScrollDirectionModifier = offset < 0 ? 1 : -1;
        }
        else if (!tray.IsLoopable) ScrollDirectionModifier = to > from ? ForwardSign : -ForwardSign;
        else if (!scrollToClosest) ScrollDirectionModifier = ForwardSign;
        else if (from < to) ScrollDirectionModifier = to - from <= count / 2 ? ForwardSign : -ForwardSign;
        else if (from - to < (count + 1) / 2) ScrollDirectionModifier = -ForwardSign;
        else if (from - to > count / 2) ScrollDirectionModifier = ForwardSign;              // exactly half a round: keeps its direction
    }

    protected virtual void CheckScrollEnd()
    {
        var tray = ScrollItemController;
        if (!_isScrollLooping && tray.SelectedDataIndex == ScrollingToIndex && tray.SelectedIndex < tray.ItemContainers.Count)
        {
            float offset = CenterOffset;
            if (offset * ScrollDirectionModifier >= 0) _isScrolling = _isScrolling && IgnoreScrollOnIndex;
        }
        else IgnoreScrollOnIndex = false;
        tray.FindSelectedComponent();
        if (!_isScrolling) OnScrollFinished();
    }

    protected virtual void OnScrollFinished()
    {
        if (ScrollItemController.SnapItems) SnapToSelectedComponent();
        ResetScrollState();
        ScrollItemController.NotifyObservers(ScrollItemNotifyState.ScrollFinished);
    }

    protected virtual void SnapToSelectedComponent()
    {
        var tray = ScrollItemController;
        tray.FindSelectedComponent();
        if (tray.SelectedDataIndex < 0) return;
        var offset = tray.ItemContainers[tray.SelectedIndex].Position - tray.CenterPoint.Position;
        PreviousPosition -= offset;
        if (tray.MainAxis(offset) > 0) MoveUpwards(PreviousPosition);
        else MoveDownwards(PreviousPosition);
        OnSnapped();
    }

    protected virtual void OnSnapped() => ScrollItemController.NotifyObservers(ScrollItemNotifyState.ItemSnapped);
}
