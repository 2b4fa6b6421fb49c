using Vorel.Audio;
using Vorel.TouchInput;

namespace Vorel.UI.Scrollers.Draggable;

/// <summary>A tray slot whose item can be dragged out. A copy stays behind.</summary>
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

    /// <summary>The copy that stays in the tray.</summary>
    public Node? TrayPair
    {
        get => OriginalContainer;
        set
        {
            OriginalContainer = value;
            HasBeenCloned = value != null;
        }
    }

    /// <summary>True if the last touch tried to drag out an item that has to stay.</summary>
    public bool WasDragRejected { get; private set; }

    bool IsDraggable => ScrollDataItem is DraggableScrollDataItem { IsDraggable: true };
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
        if (!IsDraggable && !HasBeenCloned)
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
        else DragOut();
    }

    void DragOut()
    {
        var offset = _currentTouchedPosition - LastTouchedPosition;
        if (IsVertical ? MathF.Abs(offset.X) <= DragDeltaTolerance.X : MathF.Abs(offset.Y) <= DragDeltaTolerance.Y) return;
        _onItemDraggedOut?.Invoke(this);
        (_touchState, _touchSubState) = (ItemContainerTouchStates.TouchMove, ItemContainerTouchSubStates.TouchDrag);
        Clone(Node);
    }

    void Follow(TouchEvent touch)
    {
        var position = WorldPoint(touch.Position, ScreenPoint.Z) + OffSet;
        Node.Position = position with { Z = Node.Position.Z };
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
        if (!IsDraggable && !HasBeenCloned)
        {
            var offset = Vector3.Abs(WorldPoint(touch.Position) - LastTouchedPosition);
            var (along, across, min) = IsVertical ? (offset.Y, offset.X, DragDeltaTolerance.X) : (offset.X, offset.Y, DragDeltaTolerance.Y);
            // the drop target may lie far to the side, so diagonal drags count; scrolling does not, as the slot may show another item by now
            WasDragRejected = touch.Phase == TouchPhase.Ended && !HasTrayMoved && across > MathF.Max(min, (along + min) / 2);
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

    /// <summary>Returns a dragged item when the player comes back to the game, so that the tray is complete.</summary>
    protected override void OnSuspended(bool on)
    {
        if (on || !HasBeenCloned || IsAnimating || !IsDraggable) return;
        var tray = ItemContainersManager?.ScrollController;
        TouchableComponent?.TouchHandler.CancelAllTouches();                                // notifies whoever carries it
        if (Discard() && tray != null) tray.ResetScrollController();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _itemContainersManager = null;
    }
}
