using Velmora.Analytics;
using Vorel.Configurations;
using Vorel.Patterns.Observer;
using Vorel.UI.Scrollers;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The shelf of fruit.</summary>
public class FoodItemManager : StableItemManager
{
    public const string TELEMETRY_SELECTED_FOOD = "selected_food";

    [Stored] public FoodGameController? m_FoodController;
    [Stored] public Node? m_FoodDefaultLocation;
    FoodGameController? Game => m_FoodController;

    public override void OnNotify(ISubject subject, object args)
    {
        if (args is StableScrollItemController.EVENT_REMOVE_GAME_ITEMS) Game?.RemoveCurrentItem();
        base.OnNotify(subject, args);
    }

    protected override void OnUnlockedItemTouchTap(ItemContainer itemContainer)
    {
        base.OnUnlockedItemTouchTap(itemContainer);
        if (ItemOf(itemContainer) is not { } item || Game is not { } game) return;
        if (game.CurrentItemId != item.ItemID) game.NewItem(item.ItemAsset, item, false);
        else
        {
            game.RemoveCurrentItem();
            NotifyObservers(eStableFtuxStateId.ITEM_IN_TRAY);
        }
    }

    protected override void OnItemTouchDrag(ItemContainer itemContainer)
    {
        if (m_CheckFirstDrag && Game is { HasItem: true } game) game.OnItemTouchMoved(BrushItemManager.ScreenPoint(itemContainer));
        base.OnItemTouchDrag(itemContainer);
    }

    protected override void OnFirstDrag(ItemContainer itemContainer)
    {
        base.OnFirstDrag(itemContainer);
        if (ItemOf(itemContainer) is not { } item || Game is not { } game) return;
        if (!item.Purchased)
        {
            game.RemoveCurrentItem();
            return;
        }
        itemContainer.Item?.Active = false;
        game.NewItem(item.ItemAsset, item, true);
        game.OnItemTouchBegin(BrushItemManager.ScreenPoint(itemContainer));
    }

    protected override void OnPurchasedItemDrop(ItemContainer itemContainer)
    {
        Game?.OnItemTouchEnded(BrushItemManager.ScreenPoint(itemContainer), true);
        Destroy(itemContainer.Node);
    }

    protected override void OnDragLost(ItemContainer itemContainer) => Game?.OnItemTouchEnded(BrushItemManager.ScreenPoint(itemContainer), true);

    protected override void OnGoingToItemPurchase(StableBaseTrayItem? item) => Game?.RemoveCurrentItem();

    /// <summary>Fruit is eaten, not chosen.</summary>
    protected override void TryForSelection(StableBaseTrayItem trayData)
    {
        trayData.OnPressed(false);
        CheckItemSelectionStates(TrayItems);
    }

    protected override void OnItemPurchaseNotify(string id)
    {
        m_LastItemUsedId = id;
        if (TrayItems.FirstOrDefault(it => it.ItemID == id) is { } item) Game?.NewItem(item.ItemAsset, item, false);
        VelmoraAnalyticsEvents.FruitsPurchased.Add(id);
    }
}

/// <summary>One kind of fruit. It is owned while there is at least one of it.</summary>
public class FoodTrayDataItem : StableBaseTrayItem
{
    public const string REPLENSIH_KEY = "{0}_ReplensihValue";
    public const float REPLENSIH_DEFAULT_VALUE = 0.5f;

    [Stored] public string m_FoodId = eFoodId.APPLE;
    int m_Quantity;
    float m_ReplenishAmount;

    public override string? ItemID { get => m_FoodId; set => m_FoodId = value ?? ""; }
    public float ReplenishValue => m_ReplenishAmount;

    public override void Initialize(eActivity activity, eCharacterId character)
    {
        base.Initialize(activity, character);
        CheckQuantityOwned();
        m_ReplenishAmount = ConfigurationManager.Instance.GetFloatValue(string.Format(REPLENSIH_KEY, m_FoodId), REPLENSIH_DEFAULT_VALUE);
    }

    void CheckQuantityOwned() => m_Quantity = StableDataManager.Instance.FoodItemQuantityOwned(m_FoodId);

    /// <summary>The last one of its kind is seen to be out.</summary>
    public void OnItemInScene()
    {
        if (DataStableItem is { } visual) visual.ChangeContainerAlpha(m_Quantity == 1 && m_Price >= 1 ? visual.m_SelectedAlpha : 1);
    }

    public override void RefreshItem()
    {
        CheckQuantityOwned();
        base.RefreshItem();
        SetEmberCost();
        IsDraggable = m_IsPurchased;
    }

    public override void OnSelection()
    {
        SetEmberCost();
        CheckQuantityOwned();
        DataStableItem?.ChangeContainerAlpha(1);
    }
}

/// <summary>Fruit bears no check mark.</summary>
public class FoodStableItem : StableItem
{
    public override void UnlockSequence() => SetEmberAmount(true, 0);
    public override void ItemSelectedPurchased() { }
    public void OnLastItem() => ChangeContainerAlpha(m_SelectedAlpha);
}
