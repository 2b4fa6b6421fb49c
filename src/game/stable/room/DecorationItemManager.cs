using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Gameplay.Stickers;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The shelf of decorations. Items in use stand in the room.</summary>
public class DecorationItemManager : StableItemManager
{
    public const float ITEM_DRAG_DEPTH = -70;
    public const string NEW_STICKER_IN_SCENE_THIS_SESSION = "NewStickerInSceneThisSession";
    const string SheetName = StickerOnStageManager.DefaultSheetName;

    [Stored] public Vector3 m_DragFromTrayScale = new(0.75f, 0.75f, 1);
    Node? m_CurrentDraggedStickerFromTray;
    readonly List<string> _unlockedDecor = [], m_NewStickersInTheSceneThisSession = [], m_PlayedDecorativeItemVOs = [];

    static DecorationStickerOnStageManager Room => (DecorationStickerOnStageManager)StickerOnStageManager.Instance;
    static StickerGameManager? Game => StickerGameManager.Instance;
    public override bool IsDragging => base.IsDragging || TransformableController.IsHoldingScalable;

    protected override void OnCreated() => Room.OnStickerRemoved += DeselectSelf;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StickerOnStageManager.Current?.OnStickerRemoved -= DeselectSelf;
    }

    public override void Init(eCharacterId character)
    {
        base.Init(character);
        Room.Init(character);
        Room.DisableAllStickersTouch();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (subject is not ActivityRotationScroller || args is not eActivity activity) return;
        if (activity == eActivity.DECOR == Room.IsActive) return;                           // the wheel only turned back; another finger may hold an item
        if (activity == eActivity.DECOR)
        {
            Room.EnableAllStickersTouch();
            Room.IsActive = true;
        }
        else
        {
            Room.DisableAllStickersTouch();
            Room.SaveStickers();
            Room.IsActive = false;
        }
    }

    protected override void OnItemTouchTap(ItemContainer itemContainer)
    {
        if (ItemOf(itemContainer) is not { } item) return;
        if (!StableDataManager.Instance.IsSelected(item.ItemID!, eActivity.DECOR, m_Character!))
        {
            base.OnItemTouchTap(itemContainer);
            return;
        }
        item.OnPressed(false);
        Input.Debounce(float.PositiveInfinity);
        Room.RemoveSticker(item.ItemID!);
        DeselectSelf(item);
        AudioManager.Instance.PlayUISFX(m_TrayItemUsedSFX);
        NotifyObservers(eStableFtuxStateId.ITEM_IN_TRAY);
    }

    protected override void OnUnlockedItemTouchTap(ItemContainer itemContainer)
    {
        base.OnUnlockedItemTouchTap(itemContainer);
        string id = itemContainer.ItemID!;
        PlayDecorativeItemDescriptionVO(id, false);
        NotifyObservers(eStableFtuxStateId.TEACH_ACTIVITY);
        Room.AddStickerFromTap(id, SheetName);
        Game?.EndStickerTap(itemContainer.Node, itemContainer.CurrentTouchedPosition);
        PlayCharacterReaction(id);
        VelmoraAnalyticsEvents.DecoUsed.Add(id);
    }

    protected override void OnFirstDrag(ItemContainer itemContainer)
    {
        base.OnFirstDrag(itemContainer);
        var sticker = new Node("TempStickerContainer", Room.Node);
        if (sticker.Add<DroppedItem>().LoadDropItem(itemContainer.ItemID))
        {
            m_CurrentDraggedStickerFromTray = sticker;
            sticker.Find<TransformableController>()!.IsEnabled = false;                     // it follows this finger only
            sticker.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
            sticker.LocalScale = m_DragFromTrayScale;
        }
        itemContainer.Item?.Active = false;
        Game?.BeginStickerDrag();
    }

    protected override void OnItemTouchDrag(ItemContainer itemContainer)
    {
        base.OnItemTouchDrag(itemContainer);
        Game?.StickerDrag(itemContainer.Node, itemContainer.CurrentTouchedPosition);
        m_CurrentDraggedStickerFromTray?.Position = itemContainer.CurrentTouchedPosition with { Z = ITEM_DRAG_DEPTH };
    }

    protected override void OnDragCanceled(ItemContainer itemContainer)
    {
        base.OnDragCanceled(itemContainer);
        EndStickerDrag(itemContainer);
    }

    protected override void OnPurchasedItemDrop(ItemContainer itemContainer)
    {
        Room.RemoveSticker(itemContainer.ItemID!);                                          // another finger may have placed it: there is only one
        base.OnPurchasedItemDrop(itemContainer);
        VelmoraAnalyticsEvents.DecoUsed.Add(itemContainer.ItemID!);
        if (Game?.IsInDeletionArea(itemContainer.CurrentTouchedPosition) == true)
        {
            NotifyObservers(eStableFtuxStateId.ITEM_IN_TRAY);
            if (ItemOf(itemContainer) is { } item) DeselectSelf(item);
        }
        else
        {
            NotifyObservers(eStableFtuxStateId.TEACH_ACTIVITY);
            Room.AddStickerDragged(itemContainer, SheetName);
            PlayCharacterReaction(itemContainer.ItemID!);
        }
        EndStickerDrag(itemContainer);
    }

    void EndStickerDrag(ItemContainer itemContainer)
    {
        Destroy(m_CurrentDraggedStickerFromTray);
        m_CurrentDraggedStickerFromTray = null;
        Game?.EndStickerDrag(itemContainer.Node, itemContainer.CurrentTouchedPosition);
    }

    protected override void OnGoingToItemPurchase(StableBaseTrayItem? item)
    {
        base.OnGoingToItemPurchase(item);
        if (item != null) PlayDecorativeItemDescriptionVO(item.ItemID!, true);
    }

    protected override void OnItemPurchaseNotify(string id)
    {
        m_LastItemUsedId = id;
        if (TrayItems.FirstOrDefault(it => it.ItemID == id) is { } item)
        {
            if (!item.Selected) TryForSelection(item);
            m_LastItemUsedId = id;
            if (!_unlockedDecor.Contains(id))
            {
                _unlockedDecor.Add(id);
                VelmoraAnalyticsEvents.DecoPurchased.Add(id);
                VelmoraAnalyticsEvents.DecoUsed.Add(id);
                VelmoraAnalyticsUserProperties.UpdateDecorList(id);
                VelmoraAnalyticsUserProperties.UpdateDecorCount();
            }
        }
        Room.AddStickerFromTap(id, SheetName);
        PlayCharacterReaction(id);
    }

    public virtual void DeselectSelf(string itemId)
    {
        foreach (var item in TrayItems)
            if (item.ItemID == itemId) DeselectSelf(item);
    }

    public void PlayDecorativeItemDescriptionVO(string itemID, bool forceVO)
    {
        if (m_Activity != eActivity.DECOR || !CustomSaveManager.Instance.HasViewedRoom || (!forceVO && m_PlayedDecorativeItemVOs.Contains(itemID))) return;
        m_PlayedDecorativeItemVOs.Add(itemID);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(StableVoiceoverEventHandler.DECORATIVE_ITEM_DESCRIPTION_VO, itemID));
    }

    /// <summary>The horse reacts to each new decoration.</summary>
    public void PlayCharacterReaction(string stickerId)
    {
        if (m_NewStickersInTheSceneThisSession.Contains(stickerId)) return;
        NotifyObservers(NEW_STICKER_IN_SCENE_THIS_SESSION);
        m_NewStickersInTheSceneThisSession.Add(stickerId);
    }
}

/// <summary>Sets the id and sprite of a decoration on the shelf.</summary>
public class DecorationTrayItemBuilder : Component
{
    public const string SPRITE_ATLAS_PATH = "Assets/OtherResources/SpriteAtlases/Stable/UI/{0}/{0}/Decor_{0}.asset";

    [Stored] public VorelSprite? m_Decoration;
    ScrollDataItem? m_ScrollDataItem;

    public ScrollDataItem? ScrollDataItem => m_ScrollDataItem ??= Node.Get<ScrollDataItem>();

    public void SetupItem(string characterId, string itemId, int spriteIndex)
    {
        ScrollDataItem?.ItemID = itemId;
        if (m_Decoration == null) return;
        if (m_Decoration.AtlasData != null && spriteIndex < m_Decoration.SpriteDataList.Count)
            m_Decoration._currentSprite = m_Decoration.SpriteDataList[spriteIndex].Name;
        else Log.Error("Could not load atlas at path: " + string.Format(SPRITE_ATLAS_PATH, characterId));
    }
}
