using Vorel.Audio;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.Pausing;
using Vorel.UI.Scrollers;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Handles taps on the items of one activity: uses them, puts them back, or shows their price. The other part handles dragging.</summary>
public partial class StableItemManager : ItemManager
{
    public const string ITEM_PURCHASE_POPUP = "GO_TO_ITEM_PURCHASE", FLOW_PARAMETER_SCREENSHOT = "SCREENSHOT";
    public const string CAN_BUY_AN_ITEM = "Can_Buy", CANNOT_BUY_AN_ITEM = "Cannot_Buy";     // notifications without a listener here

    [Stored] public CameraScreenshot? m_Screenshot;
    [Stored] public eActivity m_Activity = eActivity.NONE;
    [Stored] public Sound? m_TrayItemUsedSFX, m_TrayItemSnapSFX;
    protected eCharacterId? m_Character;
    protected string? m_LastItemUsedId;
    protected Node? m_Item;
    protected string m_ItemId = "";
    protected int m_Price;

    public string? LastUseItemId { get => m_LastItemUsedId; set => m_LastItemUsedId = value; }
    protected static StableBaseTrayItem? ItemOf(ItemContainer container) => container.ScrollDataItem as StableBaseTrayItem;
    protected IEnumerable<StableBaseTrayItem> TrayItems => ScrollData is StableScrollData data ? data.TrayItems : [];

    public virtual void Init(eCharacterId character) => m_Character = character;

    public override void OnNotify(ISubject subject, object args)
    {
        if (args is StableScrollItemController.EVENT_REMOVE_GAME_ITEMS) PutAway();
        base.OnNotify(subject, args);
        if (args is not Dictionary<string, object?> table || !table.TryGetValue(StableScrollItemController.UNLOCKED_TRAY_ITEM, out object? id)) return;
        try
        {
            OnItemPurchaseNotify(id?.ToString() ?? "");
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }

    public void CanBuy()
    {
        if (ScrollData is StableScrollData data) NotifyObservers(data.CanPurchaseAnItem() ? CAN_BUY_AN_ITEM : CANNOT_BUY_AN_ITEM);
    }

    protected override void OnItemTouchBegin(ItemContainer itemContainer) => ItemOf(itemContainer)?.OnPressed(true);

    protected override void OnItemTouchTap(ItemContainer itemContainer)
    {
        if (ItemOf(itemContainer) is not { } item) return;
        item.OnPressed(false);
        Input.Debounce(float.PositiveInfinity);
        AudioManager.Instance.PlayUISFX(m_TrayItemUsedSFX);
        if (!item.Purchased)
        {
            GoToItemPurchasePopup(itemContainer);
            return;
        }
        TryForSelection(item);
        OnUnlockedItemTouchTap(itemContainer);
    }

    protected virtual void OnUnlockedItemTouchTap(ItemContainer itemContainer)
    {
        m_LastItemUsedId = itemContainer.ItemID;
        NotifyObservers(StableHintManager.USER_ACTIVE_TAP);
    }

    /// <summary>Toggles the item; the stable's own rules then update all selections.</summary>
    protected virtual void TryForSelection(StableBaseTrayItem item)
    {
        item.OnPressed(false);
        item.Selected = !item.Selected;
        if (item.Selected) StableDataManager.Instance.SelectItem(item.ItemID!, m_Activity, item.Character);
        else
        {
            StableDataManager.Instance.DesselectItem(item.ItemID!, m_Activity, item.Character);
            m_LastItemUsedId = null;
        }
        CheckItemSelectionStates(TrayItems);
    }

    protected virtual void CheckItemSelectionStates(IEnumerable<StableBaseTrayItem> items)
    {
        foreach (var item in items) item.CheckSelectionState();
    }

    protected virtual void DeselectSelf(StableBaseTrayItem item)
    {
        StableDataManager.Instance.DesselectItem(item.ItemID!, m_Activity, m_Character!);
        item.DataStableItem?.UnSelectItem();
        item.Selected = false;
    }

    protected virtual void OnItemPurchaseNotify(string id) => m_LastItemUsedId = id;
    protected virtual void OnGoingToItemPurchase(StableBaseTrayItem? item) => PutAway();

    protected override void OnScrollTouchMove(ScrollTouchController touchController)
    {
        base.OnScrollTouchMove(touchController);
        ResetPressedItems();
        NotifyObservers(StableHintManager.USER_ACTIVE_DRAG_SCROLLER);
    }

    void ResetPressedItems()
    {
        foreach (var item in TrayItems) item.OnPressed(false);
    }

    protected override void OnScrollFinished()
    {
        base.OnScrollFinished();
        NotifyObservers(StableHintManager.USER_INACTIVE_SCROLLER);
    }

    protected void GoToItemPurchasePopup(ItemContainer itemContainer)
    {
        if (Time.IsPaused) return;                                                          // another finger has just opened the page
        (m_Item, m_ItemId, m_Price) = (null, "", 0);
        var item = ItemOf(itemContainer);
        OnGoingToItemPurchase(item);
        item?.DataStableItem?.UnSelectItem();
        NotifyObservers(eStableFtuxStateId.PURCHASE_ITEM);
        if (item != null) (m_Item, m_ItemId, m_Price) = (item.ItemAsset, item.ItemID ?? "", item.Price);
        PauseManager.Instance.Pause();
        if (m_Screenshot == null)
        {
            OnScreenshotTakenInfo(null);
            return;
        }
        Node.Active = false;                                                                // keeps the shelf out of the screenshot
        m_Screenshot.TakeScreenshot(OnScreenshotTakenInfo);
    }

    void OnScreenshotTakenInfo(Texture? screenshot)
    {
        bool isOpening = FlowManager.Instance.TriggerAction(ITEM_PURCHASE_POPUP, new()
        {
            [FLOW_PARAMETER_SCREENSHOT] = screenshot, ["ACTIVITY"] = m_Activity, ["ITEM_GAMEOBJECT"] = m_Item,
            ["ITEM_ID"] = m_ItemId, ["PRICE"] = m_Price, ["CHARACTER_ID"] = m_Character,
        });
        if (isOpening) return;
        PauseManager.Instance.Resume();                                                     // nothing has opened, so the game continues
        Node.Active = true;
        NotifyObservers(eStableFtuxStateId.RETURN_FROM_PURCHASE_NO_ITEM);
    }
}
