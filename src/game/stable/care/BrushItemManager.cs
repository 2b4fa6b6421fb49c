using Velmora.Analytics;
using Vorel.Cameras;
using Vorel.Patterns.Observer;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>The shelf of brushes.</summary>
public class BrushItemManager : StableItemManager
{
    [Stored] public Node? m_BrushLocation;
    [Stored] public BrushGameController m_BrushGameController = null!;
    readonly List<string> _unlockedBrushes = [];

    public override void OnNotify(ISubject subject, object args)
    {
        if (args is StableScrollItemController.EVENT_REMOVE_GAME_ITEMS) m_BrushGameController.ReturnToTray();
        base.OnNotify(subject, args);
    }

    internal static Vector3 ScreenPoint(ItemContainer container) =>
        CameraManager.Instance.GUICamera is { } camera ? camera.ToScreen(container.CurrentTouchedPosition) : container.CurrentTouchedPosition;

    /// <summary>Tapped again, the brush goes back.</summary>
    protected override void OnUnlockedItemTouchTap(ItemContainer itemContainer)
    {
        base.OnUnlockedItemTouchTap(itemContainer);
        if (ItemOf(itemContainer) is not { } item) return;
        bool wasOut = m_BrushGameController.CurrentItemId == item.ItemID;
        m_BrushGameController.ReturnToTray();
        if (wasOut)
        {
            m_BrushGameController.NotifyNoCurrentItem();
            return;
        }
        m_BrushGameController.NewItem(item.ItemAsset, item, draggedFormTray: false, playParticles: true, resetTotalDrag: true);
        VelmoraAnalyticsEvents.BrushesUsed.Add(item.ItemID!);
    }

    protected override void OnFirstDrag(ItemContainer itemContainer)
    {
        base.OnFirstDrag(itemContainer);
        if (ItemOf(itemContainer) is not { } item) return;
        m_BrushGameController.ReturnToTray();
        if (!item.Purchased) return;
        itemContainer.Item?.Active = false;
        m_BrushGameController.NewItem(item.ItemAsset, item, draggedFormTray: true, playParticles: false, resetTotalDrag: true);
        m_BrushGameController.OnItemTouchBegin(ScreenPoint(itemContainer));
    }

    protected override void OnItemTouchDrag(ItemContainer itemContainer)
    {
        if (m_CheckFirstDrag && m_BrushGameController.HasItem) m_BrushGameController.OnItemTouchMoved(ScreenPoint(itemContainer));
        base.OnItemTouchDrag(itemContainer);
    }

    protected override void OnPurchasedItemDrop(ItemContainer itemContainer)
    {
        VelmoraAnalyticsEvents.BrushesUsed.Add(itemContainer.ItemID!);
        m_BrushGameController.OnItemTouchEnded(ScreenPoint(itemContainer), true);
        m_LastItemUsedId = itemContainer.ItemID;
        Destroy(itemContainer.Node);
    }

    protected override void OnDragLost(ItemContainer itemContainer) => m_BrushGameController.OnItemTouchEnded(ScreenPoint(itemContainer), true);

    protected override void OnGoingToItemPurchase(StableBaseTrayItem? item) => m_BrushGameController.ReturnToTray();

    /// <summary>A brush is chosen by using it.</summary>
    protected override void TryForSelection(StableBaseTrayItem item) => CheckItemSelectionStates(TrayItems);

    protected override void OnItemPurchaseNotify(string id)
    {
        m_LastItemUsedId = id;
        if (TrayItems.FirstOrDefault(it => it.ItemID == id) is not { } item) return;
        m_BrushGameController.ReturnToTray();
        m_BrushGameController.NewItem(item.ItemAsset, item, draggedFormTray: false, playParticles: true, resetTotalDrag: true);
        if (_unlockedBrushes.Contains(id)) return;
        _unlockedBrushes.Add(id);
        VelmoraAnalyticsEvents.BrushesPurchased.Add(id);
        VelmoraAnalyticsUserProperties.UpdateBrushList(id);
        VelmoraAnalyticsUserProperties.UpdateBrushCount();
    }
}
