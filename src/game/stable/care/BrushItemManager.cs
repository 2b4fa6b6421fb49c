using Velmora.Analytics;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>The shelf of brushes.</summary>
public class BrushItemManager : CareItemManager
{
    [Stored] public Node? m_BrushLocation;
    [Stored] public BrushGameController m_BrushGameController = null!;
    readonly List<string> _unlockedBrushes = [];

    protected override StableTouchableGameController? Game => m_BrushGameController;

    protected override void OnUnlockedItemTouchTap(ItemContainer itemContainer)
    {
        base.OnUnlockedItemTouchTap(itemContainer);
        if (m_BrushGameController.HasItem) VelmoraAnalyticsEvents.BrushesUsed.Add(itemContainer.ItemID!);
    }

    protected override void OnPurchasedItemDrop(ItemContainer itemContainer)
    {
        VelmoraAnalyticsEvents.BrushesUsed.Add(itemContainer.ItemID!);
        base.OnPurchasedItemDrop(itemContainer);
        m_LastItemUsedId = itemContainer.ItemID;
    }

    protected override void OnItemPurchaseNotify(string id)
    {
        base.OnItemPurchaseNotify(id);
        StableDataManager.Instance.SelectItem(id, m_Activity, m_Character!);                // otherwise brushing selects it, for which a clean horse gives no reason
        if (_unlockedBrushes.Contains(id)) return;
        _unlockedBrushes.Add(id);
        VelmoraAnalyticsEvents.BrushesPurchased.Add(id);
        VelmoraAnalyticsUserProperties.UpdateBrushList(id);
        VelmoraAnalyticsUserProperties.UpdateBrushCount();
    }
}
