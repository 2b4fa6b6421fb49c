using Vorel.Audio;
using Vorel.TouchInput;

namespace Vorel.UI.Scrollers.Draggable;

/// <summary>A place of a tray whose item comes along with the finger. A copy stays behind.</summary>
public class DraggableItemContainer : ItemContainer
{
    [Stored] public Vector2 DragDeltaTolerance = new(30, 30);
    [Stored] public bool AutoDestroy = true, HandleTouchesOutOfBounds = true;
    DraggableItemContainerManager? _itemContainersManager;
    protected Node? OriginalContainer;
    Vector3? _lastValidTransform;
    Action<DraggableItemContainer>? _onItemDraggedOut;

    public event Action<DraggableItemContainer>? OnItemDraggedOut
    {
        add
        {
            _onItemDraggedOut -= value;
            _onItemDraggedOut += value;
        }
        remove => _onItemDraggedOut -= value;
    }

    public event Action<Node>? ContainerCloned;

    public DraggableItemContainerManager? ItemContainersManager { get => _itemContainersManager; set => _itemContainersManager = value; }
    public bool IsReadyForDestruction { get; set; }
    public bool HasBeenCloned { get; set; }

    /// <summary>The copy in the tray.</summary>
    public Node? TrayPair
    {
        get => OriginalContainer;
        set
        {
            OriginalContainer = value;
            HasBeenCloned = value != null;
        }
    }

    /// <summary>The last finger tried to take along what has to stay here.</summary>
    public bool WasPulledInVain { get; private set; }

    bool CanBePulled => ScrollDataItem is DraggableScrollDataItem { IsDraggable: true };
    public bool IsDragging() => _touchState == ItemContainerTouchStates.TouchMove && _touchSubState == ItemContainerTouchSubStates.TouchDrag;

    public override bool OnTouchBegan(TouchEvent touch)
    {
        if (!HandleTouchesOutOfBounds && ScrollController is { BeginClippingPoint: { } begin, EndClippingPoint: { } end })
        {
            var finger = WorldPoint(touch.Position);
            if (IsVertical ? finger.Y > begin.Position.Y || finger.Y < end.Position.Y : finger.X < begin.Position.X || finger.X > end.Position.X) return false;
        }
        return base.OnTouchBegan(touch);
    }

    public override void OnTouchMoved(TouchEvent touch)
    {
        if (!CanBePulled && !HasBeenCloned)
        {
            base.OnTouchMoved(touch);
            return;
        }
        if (IsAnimating || !ScrollItemAssetManager.Instance.IsUnlocked(ItemID)
            || ScrollController is { IsItemControllerMoved: true } or { IsScrollingMomentum: true }) return;
        if (_touchSubState is not (ItemContainerTouchSubStates.TouchFail or ItemContainerTouchSubStates.TouchDrag)) return;
        RemoveTappedFeedback();
        _currentTouchedPosition = WorldPoint(touch.Position);
        if (HasBeenCloned) Follow(touch);
        else PullOut();
    }

    void PullOut()
    {
        var way = _currentTouchedPosition - LastTouchedPosition;
        if (IsVertical ? MathF.Abs(way.X) <= DragDeltaTolerance.X : MathF.Abs(way.Y) <= DragDeltaTolerance.Y) return;
        _onItemDraggedOut?.Invoke(this);
        (_touchState, _touchSubState) = (ItemContainerTouchStates.TouchMove, ItemContainerTouchSubStates.TouchDrag);
        Clone(Node);
    }

    void Follow(TouchEvent touch)
    {
        var place = WorldPoint(touch.Position, ScreenPoint.Z) + OffSet;
        Node.Position = place with { Z = Node.Position.Z };
        NotifyObservers(null);
    }

    protected virtual void Clone(Node source)
    {
        if (ItemContainersManager?.Clone(source) is not { } copy) return;
        TrayPair = copy;
        OnContainerCloned(copy);
    }

    protected virtual void OnContainerCloned(Node clone)
    {
        HasBeenCloned = true;
        if (SfxTouchBegin != null) AudioManager.Instance.PlaySFX(SfxTouchBegin);
        NotifyObservers(null);
        ContainerCloned?.Invoke(clone);
    }

    public override void OnTouchEnded(TouchEvent touch)
    {
        if (!CanBePulled && !HasBeenCloned)
        {
            var way = Vector3.Abs(WorldPoint(touch.Position) - LastTouchedPosition);
            var (along, across, least) = IsVertical ? (way.Y, way.X, DragDeltaTolerance.X) : (way.X, way.Y, DragDeltaTolerance.Y);
            // its place may lie far to the side; but whoever leafs pulls nothing, and the place may show another item by now
            WasPulledInVain = touch.Phase == Phase.Ended && !HasMovedAlong && across > MathF.Max(least, (along + least) / 2);
            base.OnTouchEnded(touch);
            return;
        }
        RemoveTappedFeedback();
        if (IsAnimating) return;
        _currentTouchedPosition = WorldPoint(touch.Position);
        if (ScrollController is { IsItemControllerMoved: false })
        {
            CheckEndTapAction(touch);
            if (IsDragging() && SfxTouchEnded != null) AudioManager.Instance.PlaySFX(SfxTouchEnded);
        }
        if (HasBeenCloned) Discard();
        End(touch);
    }

    bool Discard()
    {
        IsReadyForDestruction = true;
        if (!AutoDestroy || ItemContainersManager == null) return false;
        DestroyDraggableContainer();
        return true;
    }

    protected override void OnFrame()
    {
        if (float.IsNaN(Node.Position.X))
        {
            if (_lastValidTransform is { } valid) Node.Position = valid;
        }
        else _lastValidTransform = Node.Position;
    }

    public void CancelDragging()
    {
        TouchableComponent?.TouchHandler.CancelAllTouches();
        if (HasBeenCloned && ItemContainersManager != null) DestroyDraggableContainer();
    }

    public virtual void DestroyDraggableContainer()
    {
        if (ItemContainersManager is { } manager && manager.IsManaged(Node)) manager.DestroyDraggableItemContainer(Node);
        else Destroy(Node);
    }

    /// <summary>Whoever comes back finds the tray whole.</summary>
    protected override void OnSuspended(bool on)
    {
        if (on || !HasBeenCloned || IsAnimating || !CanBePulled) return;
        var tray = ItemContainersManager?.ScrollController;
        TouchableComponent?.TouchHandler.CancelAllTouches();                                // whoever carries it hears of its end
        if (Discard() && tray != null) tray.ResetScrollController();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _itemContainersManager = null;
    }
}
