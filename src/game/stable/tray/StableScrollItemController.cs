using Vorel.Extensions;
using Vorel.Patterns.Observer;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The stable's shelf, which type names call a tray. The wheel selects its contents.</summary>
public class StableScrollItemController : DraggableScrollItemController
{
    public const string EVENT_ON_ACTIVITY_CHANGED = "OnActivityChanged", EVENT_ON_ACTIVITY_LEFT = "OnActivityLeft",
        EVENT_REMOVE_GAME_ITEMS = "RemoveGameItems", UNLOCKED_TRAY_ITEM = "UnlockedTrayItem",
        DATA_PANEL_SHOW = "Data_Panel_Show",                                                // notifications without a listener here
        DATA_CHANGED = "Data_Changed", ITEM_PATH = "Prefabs/Scenes/Stable/ScrollData_{0}_{1}";

    [Stored] public UIPanel? m_BasePanel;
    [Stored] public StableTrayPanel? m_DataPanel;
    [Stored] public StableScrollData? m_BrushData, m_FoodData;
    [Stored] public Node? m_OffScreenAnchor;
    [Stored] public TouchBlocker? m_TouchBlocker;
    [Stored] public StableZoomController? m_ZoomController;
    [Stored] public List<StableItemManager> m_ScrollItemManagers = [];
    [Stored] public float m_SpeedMultiplier = 150, m_MinSpeed = 2000, m_SnapScrollSpeed = 100000;
    StableScrollData? m_ArmorData, m_DecorData;
    eActivity m_CurrentActivity = eActivity.NONE;
    eCharacterId? m_CharacterID;
    EmberMiniGameController? m_MiniGame;
    bool m_BasePanelShowing, isFocusPending;
    string? requestedItem;

    public eActivity CurrentActivity => m_CurrentActivity;
    public StableZoomController? ZoomController => m_ZoomController;
    StableItemManager? CurrentManager => ManagerOf(m_CurrentActivity);
    StableItemManager? ManagerOf(eActivity activity) => (int)activity < m_ScrollItemManagers.Count ? m_ScrollItemManagers[(int)activity] : null;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_DataPanel?.PanelAnimationComplete += OnDataPanelAnimationComplete;
        m_BasePanel?.PanelAnimationComplete += OnBasePanelAnimationComplete;
    }

    // A page that hides the shelf while its items slide in stops them for good: they would never count as arrived.
    protected override void OnEnabled()
    {
        if (m_DataPanel is { IsSliding: true }) ShowDataPanel();
    }

    protected override void OnDestroyed()
    {
        m_DataPanel?.PanelAnimationComplete -= OnDataPanelAnimationComplete;
        if (m_BasePanel is { Exists: true }) m_BasePanel.PanelAnimationComplete -= OnBasePanelAnimationComplete;
        base.OnDestroyed();
    }

    protected override void InitBehaviour() => _scrollBehaviour = new ShelfScrollBehaviour(this);

    public bool IsItemVisible(ScrollDataItem item) =>
        item.ToBeDisplayed is { ActiveInTree: true } node && node.Position.X > BeginClippingPoint!.Position.X
            && node.Position.X < EndClippingPoint!.Position.X;

    public bool IsShown => m_DataPanel is { IsHidden: false };

    /// <summary>True while its items are shown and at rest.</summary>
    public bool IsIdle => m_DataPanel is { IsHidden: false, IsSliding: false } && !IsScrolling && !IsItemControllerMoved && !IsItemContainerDragged;

    // Once a new shelf is at rest, requests the focus for the first owned item in view: keys start there.
    protected override void OnFrame()
    {
        base.OnFrame();
        if (!isFocusPending || IsScrolling) return;
        isFocusPending = false;
        ShelfSlot? first = null;
        foreach (var node in _itemContainers)
            if (node.Get<ItemContainer>() is { ScrollDataItem: StableBaseTrayItem { Purchased: true } } && node.Get<ShelfSlot>() is { IsInView: true } slot
                && (first == null || node.Position.X < first.Node.Position.X)) first = slot;
        first?.RequestFocus();
    }

    public override void CreateItemContainer(string itemContainerName)
    {
        base.CreateItemContainer(itemContainerName);
        _itemContainers[^1].Add<ShelfSlot>();
    }

    public void Initialize(eCharacterId character, EmberMiniGameController? miniGame)
    {
        (m_CharacterID, m_MiniGame, Enabled) = (character, miniGame, true);
        LoadItemData(character);
        foreach (var manager in m_ScrollItemManagers) manager?.Init(character);
        m_BasePanelShowing = false;
        BlockTouches(true);
    }

    void LoadItemData(eCharacterId character)
    {
        m_ArmorData = Load(eActivity.ARMOR, "No Armor data Found.");
        m_DecorData = Load(eActivity.DECOR, "No Decor data Found.");
        foreach (var data in (StableScrollData?[])[m_BrushData, m_FoodData, m_ArmorData, m_DecorData])
        {
            data?.Character = character;
            data?.Initialization(true);                                                     // prices are needed before they are shown
        }

        StableScrollData? Load(eActivity activity, string errorMessage)
        {
            string path = string.Format(ITEM_PATH, activity, EnumExtensions.EnumToAssetName(character));
            if (Resources.Load<Node>(path) is not { } template || Copy(template, m_OffScreenAnchor).Get<StableScrollData>() is not { } data)
            {
                Log.Error(errorMessage);
                return null;
            }
            data.Node.LocalPosition = default;
            data.Character = character;
            return data;
        }
    }

    void BlockTouches(bool isBlocked) => m_TouchBlocker?.Node.Active = isBlocked;

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (subject is ActivityRotationScroller && args is eActivity activity) OnActivityChanged(activity);
    }

    public void OnActivityChanged(eActivity activity)
    {
        if (activity == m_CurrentActivity) return;
        NotifyObservers(EVENT_REMOVE_GAME_ITEMS);
        if (CurrentManager is { } old) UnregisterObserver(old);
        m_CurrentActivity = activity;
        BlockTouches(true);
        if (m_ZoomController != null) m_ZoomController.Zoom(OnZoomDone, activity is eActivity.BRUSH or eActivity.FOOD);
        else OnZoomDone();
        MovePanels();
        if (m_MiniGame != null && m_MiniGame.isPlayingGame()) m_MiniGame.CleanGame(null);
        NotifyObservers(EVENT_ON_ACTIVITY_CHANGED);
        NotifyObservers(activity);
    }

    void MovePanels()
    {
        if (m_BasePanel == null || m_DataPanel == null) return;
        if (m_BasePanel.IsHidden)
        {
            m_BasePanel.Show();
            ShowDataPanel();
        }
        else if (!m_DataPanel.IsHidden && (ScrollData as StableScrollData)?.Activity != m_CurrentActivity) m_DataPanel.Hide();
    }

    /// <summary>Keeps items from scrolling in while the screen closes.</summary>
    public void Disable() => Enabled = false;

    void ShowDataPanel()
    {
        if (!Enabled) return;
        ChangeData();
        m_DataPanel?.Show();
    }

    void OnZoomDone()
    {
        BlockTouches(false);
        if (m_DataPanel is { IsHidden: true } && m_BasePanel is { IsHidden: false }) ShowDataPanel();
    }

    StableScrollData? DataOf(eActivity activity) => activity switch
    {
        eActivity.BRUSH => m_BrushData, eActivity.FOOD => m_FoodData, eActivity.DECOR => m_DecorData, eActivity.ARMOR => m_ArmorData, _ => null
    };

    /// <summary>Whether an item for the activity is owned or affordable.</summary>
    public bool HasAvailableItem(eActivity activity) => DataOf(activity)?.ComponentList.Exists(it => it is StableBaseTrayItem { IsAvailable: true }) == true;

    /// <summary>Called when the wheel starts turning to an activity. Loads what its shelf will show.</summary>
    public void OnActivityChanging(eActivity activity)
    {
        if (activity != m_CurrentActivity) NotifyObservers(EVENT_ON_ACTIVITY_LEFT);
        if (DataOf(activity) is { } data) Resources.Preload(data.Node);
    }

    void ChangeData()
    {
        if (DataOf(m_CurrentActivity) is not { } next) return;
        if (next == ScrollData)                                                             // selected again before it was hidden
        {
            if (CurrentManager is { } same) RegisterObserver(same);
            return;
        }
        foreach (var containerNode in ItemContainersManager!.CurrentDraggableItemContainers.ToArray())
            containerNode.Get<DraggableItemContainer>()?.CancelDragging();                  // dragged off while the shelf was leaving
        if (ScrollData is StableScrollData old)
        {
            old.Cleanup();
            old.m_OnItemUnlocked -= OnTrayItemUnlocked;
        }
        ScrollData = next;
        next.m_OnItemUnlocked += OnTrayItemUnlocked;
        if (CurrentManager is not { } manager) return;
        RegisterObserver(manager);
        manager.ScrollData = next;
        manager.CanBuy();
        ScrollTo(m_SnapScrollSpeed, Math.Max(0, next.ComponentList.Count - 3), true, false);
    }

    void OnBasePanelAnimationComplete(bool isHidden)
    {
        if (isHidden) return;
        m_BasePanelShowing = true;
        NotifyObservers(DATA_PANEL_SHOW);
    }

    // The items scroll in from the end of their list.
    void OnDataPanelAnimationComplete(bool isHidden)
    {
        if (m_DataPanel!.ForcedStop)
        {
            m_DataPanel.ForcedStop = false;
            return;
        }
        if (!Enabled) return;
        if (isHidden)
        {
            ShowDataPanel();
            return;
        }
        ScrollToItem(requestedItem != null && ScrollData?.GetIndex(requestedItem) >= 0 ? requestedItem : CurrentManager?.LastUseItemId);
        requestedItem = null;
        isFocusPending = true;
        if (m_BasePanelShowing) NotifyObservers(DATA_PANEL_SHOW);
    }

    void ScrollToItem(string? id)
    {
        float speed = Math.Clamp(m_SpeedMultiplier * (ScrollData?.ComponentList.Count ?? 0), m_MinSpeed, m_SnapScrollSpeed);
        ScrollTo(speed, Math.Max(0, ScrollData?.GetIndex(id) ?? 0), true, false);
    }

    /// <summary>Scrolls an item into view, now or when its shelf next opens. Ignores items that the player cannot afford.</summary>
    public void ShowItem(eActivity activity, StableBaseTrayItem item)
    {
        if (!item.IsAvailable) return;
        if (activity != m_CurrentActivity || !IsShown) requestedItem = item.ItemID;
        else if (!IsItemVisible(item)) ScrollToItem(item.ItemID);
    }

    void OnTrayItemUnlocked(string itemId) => NotifyObservers(new Dictionary<string, object?> { [UNLOCKED_TRAY_ITEM] = itemId });

    public void PutAway() => CurrentManager?.PutAway();
    /// <summary>True while one of its items is held.</summary>
    public bool IsDragging => CurrentManager is { IsDragging: true };
    public void CheckCanBuyItem() => CurrentManager?.CanBuy();

    public void SavelastUsedItemForItemManager(string id)
    {
        if (CurrentManager is { } manager) manager.LastUseItemId = id;
    }

    public List<StableBaseTrayItem>? GetSelectedItems() =>
        (ScrollData as StableScrollData)?.TrayItems.Where(item => item.Selected).ToList() is { Count: > 0 } selected ? selected : null;
}

/// <summary>The panel of the shelf that holds the items.</summary>
public class StableTrayPanel : UIPanel
{
    public bool ForcedStop { get; set; }                                                    // a running slide was interrupted
    public bool IsSliding => CurrentAnimation != null;

    public override void Show(bool playSFX = true, bool canPause = true, bool useUnscaledTime = false)
    {
        if (CurrentAnimation != null) ForcedStop = true;
        base.Show(playSFX, canPause, useUnscaledTime);
    }

    public override void Hide(bool playSFX = true, bool canPause = true, bool useUnscaledTime = false)
    {
        if (CurrentAnimation != null) ForcedStop = true;
        base.Hide(playSFX, canPause, useUnscaledTime);
    }
}
