using Velmora.Analytics;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The shelf of fruit.</summary>
public class FoodItemManager : CareItemManager
{
    public const string TELEMETRY_SELECTED_FOOD = "selected_food";

    [Stored] public FoodGameController? m_FoodController;
    [Stored] public Node? m_FoodDefaultLocation;

    protected override StableTouchableGameController? Game => m_FoodController;

    protected override void OnItemPurchaseNotify(string id)
    {
        base.OnItemPurchaseNotify(id);
        VelmoraAnalyticsEvents.FruitsPurchased.Add(id);
    }
}

/// <summary>A kind of fruit. Owned while there is at least one of it, or always if it is free.</summary>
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
        m_ReplenishAmount = DataParser.GetSetting(string.Format(REPLENSIH_KEY, m_FoodId), REPLENSIH_DEFAULT_VALUE);
    }

    void CheckQuantityOwned() => m_Quantity = StableDataManager.Instance.FoodItemQuantityOwned(m_FoodId);

    /// <summary>Dims the item on the shelf while the last one of its kind is out.</summary>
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

/// <summary>Fruit has no check mark.</summary>
public class FoodStableItem : StableItem
{
    public override void UnlockSequence() => SetEmberAmount(true, 0);
    public override void ItemSelectedPurchased() { }
    public void OnLastItem() => ChangeContainerAlpha(m_SelectedAlpha);
}
