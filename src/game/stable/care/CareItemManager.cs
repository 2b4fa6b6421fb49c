using Vorel.Cameras;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>The shelf of what is used before the horse. One thing at a time is out: a tap brings it into the air, a pull into the hand.</summary>
public abstract class CareItemManager : StableItemManager
{
    protected abstract StableTouchableGameController? Game { get; }
    public override bool IsCarrying => base.IsCarrying || Game is { IsHeld: true };

    static Vector3 ScreenPoint(ItemContainer container) =>
        CameraManager.Instance.GUICamera is { } camera ? camera.ToScreen(container.CurrentTouchedPosition) : container.CurrentTouchedPosition;

    public override void PutAway()
    {
        Game?.ReturnToTray();
        base.PutAway();
    }

    /// <summary>Tapped again, it goes back.</summary>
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

    protected override void Lose(ItemContainer itemContainer) => Game?.Float();

    /// <summary>It is used, not chosen.</summary>
    protected override void TryForSelection(StableBaseTrayItem item) => CheckItemSelectionStates(TrayItems);

    protected override void OnItemPurchaseNotify(string id)
    {
        base.OnItemPurchaseNotify(id);
        if (TrayItems.FirstOrDefault(it => it.ItemID == id) is { } item) Game?.NewItem(item.ItemAsset, item, false);
    }
}
