using System.Collections;
using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Gameplay.Stickers;
using Vorel.Saving;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>The horse's room, with items behind, beside and in front of it. Saved separately for each horse.</summary>
public partial class DecorationStickerOnStageManager : StickerOnStageManager
{
    public enum eStickerType { BACK, MIDDLE, FRONT }

    public const string STICKER_SAVE_KEY = "{0}_StableStickers", BACKUP_SAVE_KEY = "{0}_StableStickers_Unread";
    const float RearTime = 0.9f;                                                            // seconds in which the leaving horse rears and takes its first step
    const float ZoomIncrease = 0.05f, DragDepth = DecorationItemManager.ITEM_DRAG_DEPTH;

    [Stored] public List<Node> m_StickerDefaultDepth = [];
    [Stored] public Node? m_BackMiddleStickerParent, m_LeftLimit, m_RightLimit;
    [Stored] public FlatCollider? m_DecorationSceneBounds;
    [Stored] public Collider? m_BehindWheel;
    [Stored] public Particles? m_RevealParticles;
    [Stored] public Sound? m_ItemInSFX;
    eCharacterId? m_Character;
    bool m_IsActive;
    bool wasResizing;
    readonly OrderedDictionary<eStickerType, List<DecorationTransformableController>> m_StickersOnStagePerCategory = [];

    public bool IsActive { get => m_IsActive; set => m_IsActive = value; }

    static DecorationTransformableController? ControllerOf(Node node) => node.Find<DecorationTransformableController>(true);

    public void Init(eCharacterId character)
    {
        FitWindow();
        m_Character = character;
        LoadStickers();
    }

    protected override void OnLateFrame()
    {
        FitWindow();
        bool isResizing = Input.Wheel != 0 || TransformableController.IsHoldingScalable;
        if (wasResizing && !isResizing) SaveStickers();                                     // also changes made without a finger
        wasResizing = isResizing;
    }

    // The room is as wide as the window. Items are moved inside when it gets narrower.
    void FitWindow()
    {
        if (m_LeftLimit == null || m_RightLimit == null || m_DecorationSceneBounds == null) return;
        var size = m_RightLimit.Position - m_LeftLimit.Position;
        if (m_DecorationSceneBounds.Size.AlmostEquals(new(size.X, size.Y))) return;
        m_DecorationSceneBounds.Size = new(size.X, size.Y);
        foreach (var controller in m_StickersOnStagePerCategory.Values.SelectMany(it => it)) FitItem(controller);
    }

    protected override void OnSuspended(bool on)
    {
        if (on) SaveStickers();
    }

    protected override void OnQuitting() => SaveStickers();

    public void SaveStickers()
    {
        if (!m_IsActive || m_Character is null || SaveManager.Current is not { } saveManager) return;
        saveManager.Save(string.Format(STICKER_SAVE_KEY, m_Character), CreationToXML(), true);
        saveManager.RequestSave();
    }

    public void LoadStickers()
    {
        string xml = SaveManager.Instance.Load(string.Format(STICKER_SAVE_KEY, m_Character), "");
        if (xml.Length > 0) XMLToCreation(xml);
        if (SkippedCount > 0) SaveManager.Instance.Save(string.Format(BACKUP_SAVE_KEY, m_Character), xml);  // the next save would lose it
        ResizeStickersForZoom();
    }

    protected override bool IsValidId(string id) => Vorel.Types.TypeSafeEnum.TryGetCastedValue<eDecorationId>(id, out _);

    /// <summary>The room is loaded before the opening zoom, so what the zoom will add is subtracted in advance.</summary>
    public void ResizeStickersForZoom()
    {
        foreach (var sticker in StickersOnStage)
        {
            sticker.Node.LocalScale -= StableView.TRANSITION_ZOOM_ADDITION;
            sticker.Node.Position *= new Vector3(1 - ZoomIncrease, 1 - ZoomIncrease, 1);
        }
    }

    /// <summary>Saved without zoom and window correction, so that an untouched room stays unchanged.</summary>
    protected override IEnumerable<float> GetTransformValues(Node node)
    {
        var zoom = m_BackMiddleStickerParent?.WorldScale ?? Vector3.One;
        var center = m_BackMiddleStickerParent?.Position ?? Vector3.Zero;
        var worldPosition = node.Parent!.ToWorld(node.LocalPosition - (node.Get<DecorationTransformableController>()?.WindowOffset ?? default));
        var (position, rotation) = ((worldPosition - center) / zoom / new Vector3(1 - ZoomIncrease, 1 - ZoomIncrease, 1), node.Angles);
        var scale = node.WorldScale / zoom + StableView.TRANSITION_ZOOM_ADDITION;
        return [position.X, position.Y, position.Z, rotation.X, rotation.Y, rotation.Z, scale.X, scale.Y, scale.Z];
    }

    public override DroppedItem? AddSticker(string stickerId, Vector3 position, Vector3 rotation, Vector3 scale, Dictionary<string, string>? parameters,
        bool isLoading, string sheetName)
    {
        if (base.AddSticker(stickerId, position, rotation, scale, parameters, isLoading, DefaultSheetName) is not { } item) return null;
        var controller = ControllerOf(item.Node);
        if (controller != null)
        {
            CategoryOf(controller).Insert(0, controller);
            if (m_BackMiddleStickerParent != null) item.Node.SetParent(m_BackMiddleStickerParent);
            if (controller.m_StickerType == eStickerType.FRONT) controller.Node.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
            if (isLoading)
            {
                controller.PlayLoopingSFX();
                (controller.Node.LocalScale, controller.Node.LocalAngles) = (Vector3.One, Vector3.Zero);
            }
            else controller.PlayOneShotSFX();
        }
        ReorderStickerDepth(DefaultSheetName);
        if (controller != null)
        {
            if (isLoading) FitItem(controller);
            else ClampToRoom(controller.Node);
            NotifyObservers(new object[] { eStableFtuxStateId.TEACH_ACTIVITY, controller.Node });
        }
        return item;
    }

    /// <summary>Moves the front items back so that nothing covers the leaving horse, but not while it rears: its shadow would fall on them.</summary>
    public void MoveFrontItemsBack() => Run(DelayedMoveBack());

    IEnumerator DelayedMoveBack()
    {
        yield return Wait.Seconds(RearTime);
        if (!m_StickersOnStagePerCategory.TryGetValue(eStickerType.FRONT, out var controllers)) yield break;
        foreach (var controller in controllers) controller.Node.SetLayer(0, includeChildren: true);
    }

    List<DecorationTransformableController> CategoryOf(DecorationTransformableController controller)
    {
        if (!m_StickersOnStagePerCategory.TryGetValue(controller.m_StickerType, out var list))
            m_StickersOnStagePerCategory[controller.m_StickerType] = list = [];
        return list;
    }

    // Moves an item into the room, but keeps its own position for a wider window.
    void FitItem(DecorationTransformableController controller)
    {
        var position = controller.Node.LocalPosition - controller.WindowOffset;
        controller.Node.LocalPosition = position;
        ClampToRoom(controller.Node);
        controller.WindowOffset = controller.Node.LocalPosition - position;
    }

    void ClampToRoom(Node node) => node.Position += GenericFunctions.ClampObjectPosition(node, m_DecorationSceneBounds);

    /// <summary>A tap puts the item at its default position.</summary>
    public override DroppedItem? AddStickerFromTap(string itemId, string sheetName)
    {
        Telemetry.RoomDecoration_Placed(itemId);
        if (base.AddStickerFromTap(itemId, DefaultSheetName) is not { } item) return null;
        if (ControllerOf(item.Node) is not { } controller) return item;
        item.Node.Position = new(controller.TapPosition.X, controller.TapPosition.Y, controller.Node.Position.Z);
        controller.Node.LocalPosition = Vector3.Zero;
        SetDefaultSize(item, controller);
        item.Node.Angles = new(0, 0, controller.TapRotation);
        controller.Node.LocalAngles = Vector3.Zero;
        ReorderStickerDepth(DefaultSheetName);
        PlayArrival(controller);
        controller.Node.Get<FocusableItem>()?.RequestFocus();
        SaveStickers();                                                                     // saves the shelf's check marks at once, too
        return item;
    }

    public override DroppedItem? AddStickerDragged(ItemContainer itemContainer, string sheetName)
    {
        Telemetry.RoomDecoration_Placed(itemContainer.ItemID!);
        if (AddSticker(itemContainer.ItemID!, itemContainer.CurrentTouchedPosition, itemContainer.Node.Angles, Vector3.One, null, false,
            DefaultSheetName) is not { } item) return null;
        if (ControllerOf(item.Node) is { } controller)
        {
            SetDefaultSize(item, controller);                                               // a rug as small as on the shelf would vanish behind the horse
            PlayArrival(controller);
        }
        SaveStickers();
        return item;
    }

    static void SetDefaultSize(DroppedItem item, DecorationTransformableController controller)
    {
        Vorel.Extensions.TransformExtensions.SetLossyScale(item.Node, controller.TapScale);
        controller.CurrentScaleRatio = controller.TapScale.X;
        controller.Node.LocalScale = Vector3.One;
    }

    void PlayArrival(DecorationTransformableController controller)
    {
        controller.PlayLoopingSFX();
        controller.PlayOneShotSFX();
        if (m_RevealParticles != null) PlayReveal(controller.Node.Position);
    }

    public void PlayReveal(Vector3 position)
    {
        if (m_RevealParticles == null) return;
        m_RevealParticles.Stop();
        m_RevealParticles.Node.Active = false;
        m_RevealParticles.Node.Position = position - Vector3.UnitZ;
        m_RevealParticles.Node.Active = true;
        m_RevealParticles.Play();
        AudioManager.Instance.PlaySFX(m_ItemInSFX);
    }

    public override void ReorderStickerDepth(string sheetName)
    {
        foreach (var (category, controllers) in m_StickersOnStagePerCategory)
            for (int i = 0; i < controllers.Count; i++)
                if (controllers[i] is { } controller && controller.Node.Parent is { } parent && (int)category < m_StickerDefaultDepth.Count)
                    parent.Position = parent.Position with { Z = m_StickerDefaultDepth[(int)category].Position.Z + DropItemDepthOffset * i };
    }

    public override void OnStickerTouchBegin(Node stickerObj, string sheetName)
    {
        if (stickerObj.Get<DecorationTransformableController>() is { } controller && CategoryOf(controller).Remove(controller))
        {
            CategoryOf(controller).Insert(0, controller);
            controller.PlayOneShotSFX();
        }
        base.OnStickerTouchBegin(stickerObj, DefaultSheetName);
    }

    /// <summary>Shows an item in front of everything while it is held.</summary>
    public override void OnStickerTouchMove(Node stickerObj, Vector3 touchPosition)
    {
        var parent = stickerObj.Parent!;
        base.OnStickerTouchMove(parent, touchPosition);
        parent.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
        parent.Position = parent.Position with { Z = DragDepth };
        if (m_RevealParticles is { IsPlaying: true })
        {
            m_RevealParticles.Stop();
            m_RevealParticles.Node.Active = false;
        }
        stickerObj.Get<DecorationTransformableController>()?.WindowOffset = default;
        ClampToRoom(stickerObj);
        NotifyObservers(eStableFtuxStateId.DRAGGING_ITEM);
    }

    public override void OnStickerTouchEnded(Node stickerObj, Vector3 touchPosition)
    {
        var parent = stickerObj.Parent!;
        // fingers that resize an item may drag it to where it would be deleted: it returns to where the pinch began
        if (stickerObj.Get<DecorationTransformableController>() is { IsPinched: true, PinchStartPosition: var position }
            && StickerGameManager.Instance?.IsInDeletionArea(touchPosition) == true)
            stickerObj.Position = touchPosition = position with { Z = stickerObj.Position.Z };
        if (HiddenPoint(stickerObj) is { } hidden) touchPosition = hidden;
        base.OnStickerTouchEnded(parent, touchPosition);
        if (stickerObj.Get<DecorationTransformableController>() is { m_StickerType: not eStickerType.FRONT }) parent.SetLayer(0, includeChildren: true);
        ReorderStickerDepth(DefaultSheetName);
        NotifyObservers(new object[] { eStableFtuxStateId.TEACH_ACTIVITY, stickerObj });
        NotifyObservers(StableHintManager.USER_INACTIVE);
        SaveStickers();
    }

    // An item held by its edge may disappear behind the wheel while the finger is still beside it.
    Vector3? HiddenPoint(Node node)
    {
        if (m_BehindWheel == null || node.Get<Collider>()?.Bounds is not { } bounds) return null;
        var point = (bounds.Center + bounds.Size / 4) with { Z = m_BehindWheel.Bounds.Center.Z };
        return m_BehindWheel.Bounds.Contains(point) ? point : null;
    }

    public override void RemoveSticker(Node stickerObj)
    {
        if (ControllerOf(stickerObj) is { } controller)
        {
            CategoryOf(controller).Remove(controller);
            controller.StopLoopingSFX();
        }
        base.RemoveSticker(stickerObj);
        SaveStickers();
    }

    public virtual void RemoveSticker(string itemId)
    {
        if (StickersOnStage.Find(it => it.Node.Find<DroppedItem>(true)?.ItemId == itemId) is not { } sticker) return;
        ControllerOf(sticker.Node)?.TouchComponent?.TouchHandler.CancelAllTouches();       // another finger may hold it, even over the bin
        if (StickersOnStage.Contains(sticker)) RemoveSticker(sticker.Node);
    }
}
