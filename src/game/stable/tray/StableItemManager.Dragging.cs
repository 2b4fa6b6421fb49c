using Vorel.Audio;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>Tracks what is being held. An item is in one place at a time: on its shelf, held (from OnFirstDrag to EndDragging, however that ends),
/// floating in front of the horse (StableTouchableGameController), or in use in the room or on the horse (Selected). When picked up again there,
/// it is carried by StableTouchableGameController or TransformableController; IsDragging covers all of these.</summary>
public partial class StableItemManager
{
    DraggableItemContainer? draggedContainer;

    protected bool m_CheckFirstDrag => draggedContainer != null;
    /// <summary>True while an item from this shelf is held, wherever it was picked up.</summary>
    public virtual bool IsDragging => m_CheckFirstDrag;

    protected override void OnItemTouchDrag(ItemContainer itemContainer)
    {
        if (itemContainer == draggedContainer) return;
        if (m_CheckFirstDrag) DropDragged();
        draggedContainer = (DraggableItemContainer)itemContainer;
        OnFirstDrag(itemContainer);
    }

    // Called when another finger takes an item.
    void DropDragged()
    {
        var former = draggedContainer!;
        EndDragging(former, isCanceled: false);
        former.CancelDragging();
    }

    protected virtual void OnFirstDrag(ItemContainer itemContainer)
    {
        AudioManager.Instance.PlaySFX(m_TrayItemSnapSFX);
        ItemOf(itemContainer)?.OnPressed(false);
        NotifyObservers(StableHintManager.USER_ACTIVE_DRAG);
    }

    protected override void OnItemTouchDrop(ItemContainer itemContainer) => EndDragging(itemContainer, isCanceled: false);

    protected override void OnItemTouchCancel(ItemContainer itemContainer)
    {
        ResetPressedItems();                                                                // the shelf may have moved another item under the finger
        if (itemContainer is DraggableItemContainer { WasDragRejected: true } && ItemOf(itemContainer) is { Purchased: false }) OnItemTouchTap(itemContainer);
        EndDragging(itemContainer, isCanceled: true);
    }

    void EndDragging(ItemContainer itemContainer, bool isCanceled)
    {
        if (itemContainer != draggedContainer) return;
        draggedContainer = null;
        if (isCanceled) OnDragCanceled(itemContainer);
        else if (ItemOf(itemContainer) is { Purchased: true }) OnPurchasedItemDrop(itemContainer);
        else GoToItemPurchasePopup(itemContainer);
    }

    protected virtual void OnPurchasedItemDrop(ItemContainer itemContainer)
    {
        if (ItemOf(itemContainer) is { } item) TryForSelection(item);
        NotifyObservers(StableHintManager.USER_INACTIVE);
        m_LastItemUsedId = itemContainer.ItemID;
    }

    /// <summary>The touch was canceled, not lifted: the item is back on its shelf.</summary>
    protected virtual void OnDragCanceled(ItemContainer itemContainer)
    {
        CheckItemSelectionStates(TrayItems);
        NotifyObservers(StableHintManager.USER_INACTIVE);
    }

    /// <summary>Puts back any held or floating item, when the wheel turns, a page opens or the player leaves.</summary>
    public virtual void PutAway()
    {
        draggedContainer?.CancelDragging();
        ResetPressedItems();                                                                // a finger may still press an item
    }
}
