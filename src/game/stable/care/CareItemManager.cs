using Vorel.Cameras;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>A shelf of items that are used on the horse. One item at a time is out: a tap makes it float, a drag picks it up.</summary>
public abstract class CareItemManager : StableItemManager
{
    protected abstract StableTouchableGameController? Game { get; }
    public override bool IsDragging => base.IsDragging || Game is { IsHeld: true };

    static Vector3 ScreenPoint(ItemContainer container) =>
        CameraManager.Instance.GUICamera is { } camera ? camera.WorldToScreen(container.CurrentTouchedPosition) : container.CurrentTouchedPosition;

    public override void PutAway()
    {
        Game?.ReturnToTray();
        base.PutAway();
    }

    /// <summary>A second tap puts the item back.</summary>
    protected override void OnUnlockedItemTouchTap(ItemContainer itemContainer)
    {
        base.OnUnlockedItemTouchTap(itemContainer);
        bool wasOut = Game?.CurrentItemId == itemContainer.ItemID;
        PutAway();
        if (wasOut) Game?.NotifyNoCurrentItem();
        else if (ItemOf(itemContainer) is { } item) Game?.NewItem(item.ItemAsset, item, false);
    }

    protected override void OnFirstDrag(ItemContainer itemContainer)
    {
        base.OnFirstDrag(itemContainer);
        if (ItemOf(itemContainer) is not { } item) return;
        itemContainer.Item?.Active = false;
        Game?.NewItem(item.ItemAsset, item, true);
        Game?.OnItemTouchBegin(ScreenPoint(itemContainer));
    }

    protected override void OnItemTouchDrag(ItemContainer itemContainer)
    {
        base.OnItemTouchDrag(itemContainer);
        if (Game is { HasItem: true } game) game.OnItemTouchMoved(ScreenPoint(itemContainer));
    }

    protected override void OnPurchasedItemDrop(ItemContainer itemContainer)
    {
        if (Game is { HasItem: true } game) game.OnItemTouchEnded(ScreenPoint(itemContainer), true);
    }

    protected override void OnDragCanceled(ItemContainer itemContainer) => Game?.Float();

    /// <summary>Items are used, not selected.</summary>
    protected override void TryForSelection(StableBaseTrayItem item) => CheckItemSelectionStates(TrayItems);

    protected override void OnItemPurchaseNotify(string id)
    {
        base.OnItemPurchaseNotify(id);
        if (TrayItems.FirstOrDefault(it => it.ItemID == id) is { } item) Game?.NewItem(item.ItemAsset, item, false);
    }
}
