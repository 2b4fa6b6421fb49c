using System.Collections;
using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Gameplay.Stickers;
using Vorel.Saving;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>The horse's room: things behind it, beside it and before it. It is kept for each horse.</summary>
public partial class DecorationStickerOnStageManager : StickerOnStageManager
{
    public enum eStickerType { BACK, MIDDLE, FRONT }

    public const string STICKER_SAVE_KEY = "{0}_StableStickers", BACKUP_SAVE_KEY = "{0}_StableStickers_Unread";
    const float HorseRears = 0.9f;                                                          // seconds, with its first step
    const float ZoomShare = 0.05f, DragDepth = DecorationItemManager.ITEM_DRAG_DEPTH;

    [Stored] public List<Node> m_StickerDefaultDepth = [];
    [Stored] public Node? m_BackMiddleStickerParent, m_LeftLimit, m_RightLimit;
    [Stored] public FlatCollider? m_DecorationSceneBounds;
    [Stored] public Collider? m_BehindWheel;
    [Stored] public Particles? m_RevealParticles;
    [Stored] public Sound? m_ItemInSFX;
    eCharacterId? m_Character;
    bool m_IsActive;
    bool wasSizing;
    readonly OrderedDictionary<eStickerType, List<DecorationTransformableController>> m_StickersOnStagePerCategory = [];

    public bool IsActive { get => m_IsActive; set => m_IsActive = value; }

    static DecorationTransformableController? ControllerOf(Node thing) => thing.Find<DecorationTransformableController>(true);

    public void Init(eCharacterId character)
    {
        FitWindow();
        m_Character = character;
        LoadStickers();
    }

    protected override void OnLateFrame()
    {
        FitWindow();
        bool isSizing = Input.Wheel != 0 || TransformableController.IsHolding;
        if (wasSizing && !isSizing) SaveStickers();                                         // also what no finger has held
        wasSizing = isSizing;
    }

    // The room is as wide as the window. Nothing stays outside when that gets narrow.
    void FitWindow()
    {
        if (m_LeftLimit == null || m_RightLimit == null || m_DecorationSceneBounds == null) return;
        var size = m_RightLimit.Position - m_LeftLimit.Position;
        if (m_DecorationSceneBounds.Size.Same(new(size.X, size.Y))) return;
        m_DecorationSceneBounds.Size = new(size.X, size.Y);
        foreach (var thing in m_StickersOnStagePerCategory.Values.SelectMany(it => it)) Fit(thing);
    }

    protected override void OnSuspended(bool on)
    {
        if (on) SaveStickers();
    }

    protected override void OnQuitting() => SaveStickers();

    public void SaveStickers()
    {
        if (!m_IsActive || m_Character is null || SaveManager.Current is not { } store) return;
        store.Save(string.Format(STICKER_SAVE_KEY, m_Character), CreationToXML(), true);
        store.SaveSoon();
    }

    public void LoadStickers()
    {
        string room = SaveManager.Instance.Load(string.Format(STICKER_SAVE_KEY, m_Character), "");
        if (room.Length > 0) XMLToCreation(room);
        if (Skipped > 0) SaveManager.Instance.Save(string.Format(BACKUP_SAVE_KEY, m_Character), room);      // the next saving would lose it
        ResizeStickersForZoom();
    }

    protected override bool IsKnown(string id) => Vorel.Types.TypeSafeEnum.TryGetCastedValue<eDecorationId>(id, out _);

    /// <summary>The room is built before the entry's push-in: what that will add is taken off beforehand.</summary>
    public void ResizeStickersForZoom()
    {
        foreach (var sticker in StickersOnStage)
        {
            sticker.Node.LocalScale -= StableView.TRANSITION_ZOOM_ADDITION;
            sticker.Node.Position *= new Vector3(1 - ZoomShare, 1 - ZoomShare, 1);
        }
    }

    /// <summary>Written as if neither zoom nor correction had ever been: a room that nobody touched stays as it is.</summary>
    protected override IEnumerable<float> NumbersOf(Node thing)
    {
        var zoom = m_BackMiddleStickerParent?.WorldScale ?? Vector3.One;
        var middle = m_BackMiddleStickerParent?.Position ?? Vector3.Zero;
        var own = thing.Parent!.ToWorld(thing.LocalPosition - (thing.Get<DecorationTransformableController>()?.PushedByWindow ?? default));
        var (place, turn) = ((own - middle) / zoom / new Vector3(1 - ZoomShare, 1 - ZoomShare, 1), thing.Angles);
        var size = thing.WorldScale / zoom + StableView.TRANSITION_ZOOM_ADDITION;
        return [place.X, place.Y, place.Z, turn.X, turn.Y, turn.Z, size.X, size.Y, size.Z];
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
            if (controller.m_StickerType == eStickerType.FRONT) controller.Node.SetLayer(Layers.Named("GUI"), below: true);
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
            if (isLoading) Fit(controller);
            else KeepInRoom(controller.Node);
            NotifyObservers(new object[] { eStableFtuxStateId.TEACH_ACTIVITY, controller.Node });
        }
        return item;
    }

    /// <summary>The horse trots out: nothing hangs before its face. While it still rears all stays, or its shadow would fall on them.</summary>
    public void MakeWay() => Run(StepBack());

    IEnumerator StepBack()
    {
        yield return Wait.Seconds(HorseRears);
        if (!m_StickersOnStagePerCategory.TryGetValue(eStickerType.FRONT, out var things)) yield break;
        foreach (var thing in things) thing.Node.SetLayer(0, below: true);
    }

    List<DecorationTransformableController> CategoryOf(DecorationTransformableController controller)
    {
        if (!m_StickersOnStagePerCategory.TryGetValue(controller.m_StickerType, out var list))
            m_StickersOnStagePerCategory[controller.m_StickerType] = list = [];
        return list;
    }

    // Nobody moved it there: its own place is kept for a wider window.
    void Fit(DecorationTransformableController thing)
    {
        var place = thing.Node.LocalPosition - thing.PushedByWindow;
        thing.Node.LocalPosition = place;
        KeepInRoom(thing.Node);
        thing.PushedByWindow = thing.Node.LocalPosition - place;
    }

    void KeepInRoom(Node thing) => thing.Position += GenericFunctions.ClampObjectPosition(thing, m_DecorationSceneBounds);

    /// <summary>A tap puts it where it belongs.</summary>
    public override DroppedItem? AddStickerFromTap(string itemId, string sheetName)
    {
        Telemetry.RoomDecoration_Placed(itemId);
        if (base.AddStickerFromTap(itemId, DefaultSheetName) is not { } item) return null;
        if (ControllerOf(item.Node) is not { } controller) return item;
        item.Node.Position = new(controller.TapPosition.X, controller.TapPosition.Y, controller.Node.Position.Z);
        controller.Node.LocalPosition = Vector3.Zero;
        Vorel.Extensions.TransformExtensions.SetLossyScale(item.Node, controller.TapScale);
        controller.CurrentScaleRatio = controller.TapScale.X;
        controller.Node.LocalScale = Vector3.One;
        item.Node.Angles = new(0, 0, controller.TapRotation);
        controller.Node.LocalAngles = Vector3.Zero;
        ReorderStickerDepth(DefaultSheetName);
        Greet(controller);
        controller.Node.Get<KeyThing>()?.Offer();
        SaveStickers();                                                                     // the shelf's marks are kept at once, too
        return item;
    }

    public override DroppedItem? AddStickerDragged(ItemContainer itemContainer, string sheetName)
    {
        Telemetry.RoomDecoration_Placed(itemContainer.ItemID!);
        var scale = itemContainer.Node.WorldScale;
        if (AddSticker(itemContainer.ItemID!, itemContainer.CurrentTouchedPosition, itemContainer.Node.Angles, scale, null, false,
            DefaultSheetName) is not { } item) return null;
        if (ControllerOf(item.Node) is { } controller) Greet(controller);
        SaveStickers();
        return item;
    }

    void Greet(DecorationTransformableController controller)
    {
        controller.PlayLoopingSFX();
        controller.PlayOneShotSFX();
        if (m_RevealParticles != null) PlayReveal(controller.Node.Position);
    }

    public void PlayReveal(Vector3 pos)
    {
        if (m_RevealParticles == null) return;
        m_RevealParticles.Stop();
        m_RevealParticles.Node.Active = false;
        m_RevealParticles.Node.Position = pos - Vector3.UnitZ;
        m_RevealParticles.Node.Active = true;
        m_RevealParticles.Play();
        AudioManager.Instance.PlaySFX(m_ItemInSFX);
    }

    public override void ReorderStickerDepth(string sheetName)
    {
        foreach (var (category, things) in m_StickersOnStagePerCategory)
            for (int i = 0; i < things.Count; i++)
                if (things[i] is { } thing && thing.Node.Parent is { } parent && (int)category < m_StickerDefaultDepth.Count)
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

    /// <summary>While it is held it lies above everything.</summary>
    public override void OnStickerTouchMove(Node stickerObj, Vector3 touchPosition)
    {
        var parent = stickerObj.Parent!;
        base.OnStickerTouchMove(parent, touchPosition);
        parent.SetLayer(Layers.Named("GUI"), below: true);
        parent.Position = parent.Position with { Z = DragDepth };
        if (m_RevealParticles is { IsPlaying: true })
        {
            m_RevealParticles.Stop();
            m_RevealParticles.Node.Active = false;
        }
        stickerObj.Get<DecorationTransformableController>()?.PushedByWindow = default;
        KeepInRoom(stickerObj);
        NotifyObservers(eStableFtuxStateId.DRAGGING_ITEM);
    }

    public override void OnStickerTouchEnded(Node stickerObj, Vector3 touchPosition)
    {
        var parent = stickerObj.Parent!;
        // fingers that size it may go over shelf and buttons, and take it along
        if (stickerObj.Get<DecorationTransformableController>() is { IsPinched: true, PinchedAt: var place }
            && StickerGameManager.Instance?.IsInDeletionArea(touchPosition) == true)
            stickerObj.Position = touchPosition = place with { Z = stickerObj.Position.Z };
        if (HiddenPoint(stickerObj) is { } hidden) touchPosition = hidden;
        base.OnStickerTouchEnded(parent, touchPosition);
        if (stickerObj.Get<DecorationTransformableController>() is { m_StickerType: not eStickerType.FRONT }) parent.SetLayer(0, below: true);
        ReorderStickerDepth(DefaultSheetName);
        NotifyObservers(new object[] { eStableFtuxStateId.TEACH_ACTIVITY, stickerObj });
        NotifyObservers(StableHintManager.USER_INACTIVE);
        SaveStickers();
    }

    // Held by its edge, a thing may vanish behind the wheel while the finger is still beside it.
    Vector3? HiddenPoint(Node thing)
    {
        if (m_BehindWheel == null || thing.Get<Collider>()?.Bounds is not { } body) return null;
        var point = (body.Center + body.Size / 4) with { Z = m_BehindWheel.Bounds.Center.Z };
        return m_BehindWheel.Bounds.Has(point) ? point : null;
    }

    public override void RemoveSticker(Node stickerObj)
    {
        if (ControllerOf(stickerObj) is { } controller) CategoryOf(controller).Remove(controller);
        base.RemoveSticker(stickerObj);
        SaveStickers();
    }

    public virtual void RemoveSticker(string itemId)
    {
        if (StickersOnStage.Find(it => it.Node.Find<DroppedItem>(true)?.ItemId == itemId) is not { } sticker) return;
        ControllerOf(sticker.Node)?.TouchComponent?.TouchHandler.CancelAllTouches();       // the other hand may hold it, even over the bin
        if (StickersOnStage.Contains(sticker)) RemoveSticker(sticker.Node);
    }
}
