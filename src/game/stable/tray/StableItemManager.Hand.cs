using Vorel.Audio;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>What does a hand do now? A thing is in one place at a time: on its shelf, in a hand (from OnFirstDrag to LetGo, however that ends),
/// in the air before the horse (StableTouchableGameController), or in use in the room or on the horse (Selected). What was taken there again,
/// not from the shelf, is carried by StableTouchableGameController or TransformableController; IsCarrying knows of every hand.</summary>
public partial class StableItemManager
{
    DraggableItemContainer? carried;

    protected bool m_CheckFirstDrag => carried != null;
    /// <summary>A hand holds something from this shelf, wherever it took that.</summary>
    public virtual bool IsCarrying => m_CheckFirstDrag;

    protected override void OnItemTouchDrag(ItemContainer itemContainer)
    {
        if (itemContainer == carried) return;
        if (m_CheckFirstDrag) PutDown();
        carried = (DraggableItemContainer)itemContainer;
        OnFirstDrag(itemContainer);
    }

    // Another hand takes something.
    void PutDown()
    {
        var former = carried!;
        LetGo(former, isLost: false);
        former.CancelDragging();
    }

    protected virtual void OnFirstDrag(ItemContainer itemContainer)
    {
        AudioManager.Instance.PlaySFX(m_TrayItemSnapSFX);
        ItemOf(itemContainer)?.OnPressed(false);
        NotifyObservers(StableHintManager.USER_ACTIVE_DRAG);
    }

    protected override void OnItemTouchDrop(ItemContainer itemContainer) => LetGo(itemContainer, isLost: false);

    protected override void OnItemTouchCancel(ItemContainer itemContainer)
    {
        Release();                                                                          // the shelf may have brought another thing under the finger
        if (itemContainer is DraggableItemContainer { WasPulledInVain: true } && ItemOf(itemContainer) is { Purchased: false }) OnItemTouchTap(itemContainer);
        LetGo(itemContainer, isLost: true);
    }

    void LetGo(ItemContainer itemContainer, bool isLost)
    {
        if (itemContainer != carried) return;
        carried = null;
        if (isLost) Lose(itemContainer);
        else if (ItemOf(itemContainer) is { Purchased: true }) OnPurchasedItemDrop(itemContainer);
        else GoToItemPurchasePopup(itemContainer);
    }

    protected virtual void OnPurchasedItemDrop(ItemContainer itemContainer)
    {
        if (ItemOf(itemContainer) is { } item) TryForSelection(item);
        NotifyObservers(StableHintManager.USER_INACTIVE);
        m_LastItemUsedId = itemContainer.ItemID;
    }

    /// <summary>The finger is gone, but did not lift: the thing is back on its shelf.</summary>
    protected virtual void Lose(ItemContainer itemContainer)
    {
        CheckItemSelectionStates(TrayItems);
        NotifyObservers(StableHintManager.USER_INACTIVE);
    }

    /// <summary>The wheel turns, a page opens, one leaves: whatever is in a hand or in the air goes back.</summary>
    public virtual void PutAway()
    {
        carried?.CancelDragging();
        Release();                                                                          // a finger that still lies there is heard no more
    }
}
