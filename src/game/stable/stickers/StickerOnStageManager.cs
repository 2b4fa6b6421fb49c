using Vorel.Extensions;
using Vorel.Patterns.Observer;
using Vorel.UI.Scrollers.Draggable;

namespace Vorel.Gameplay.Stickers;

public delegate void OnStickerAddedDelegate(string itemID);

public delegate void OnStickerRemovedDelegate(string itemID);

/// <summary>A stage for items that are moved, resized and rotated with the fingers, the last one touched in front. The other part saves it.</summary>
public partial class StickerOnStageManager : SubjectObserver
{
    public const string DefaultSheetName = "DefaultSheet", IconSufffix = "_Icon", ContainerName = "StickerOnStageContainer";

    [Stored] public Node? StickerOnStageContainerPrefab, StickerOnStageFromTapPosition;
    [Stored] public int MaxNbSticker;
    [Stored] public Vector2 DropItemMaxOffset = new(25, 25);
    [Stored] public float DropItemDepthOffset = 1;
    [Stored] public bool UseGlobalCoordinates = true, ReplaceOldestWhenFull;

    public OnStickerAddedDelegate? OnStickerAdded;
    public OnStickerRemovedDelegate? OnStickerRemoved;
    public Action<Node, string>? OnStickerObjectRemoved;
    public event Action<Sticker>? OnStickerRemovedComponent;
    public readonly OrderedDictionary<string, StickerSheet> StickerSheets = [];
    public Vector3 StickerCanvasScale { get; set; } = Vector3.One;

    static StickerOnStageManager? s_instance;
    static StickerOnStageManager() => Statics.OnReset(() => s_instance = null);
    public static StickerOnStageManager Instance => Current ?? (s_instance = Node.FindEverywhere<StickerOnStageManager>().FirstOrDefault())!;
    public static StickerOnStageManager? Current => s_instance.IfExists();
    public static bool IsInstanceNull => Current is null;

    public List<Sticker> StickersOnStage => [.. StickerSheets.Values.SelectMany(sheet => sheet.Stickers)];

    protected override void OnCreated()
    {
        if (s_instance is not { Exists: true }) s_instance = this;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        (OnStickerAdded, OnStickerRemoved) = (null, null);
    }

    protected StickerSheet GetSheet(string name)
    {
        if (!StickerSheets.TryGetValue(name, out var sheet)) StickerSheets[name] = sheet = new(name);
        return sheet;
    }

    public bool CanAddStickers(string sheetName)
    {
        if (GetSheet(sheetName).Stickers.Count < MaxNbSticker || ReplaceOldestWhenFull) return true;
        NotifyObservers(StickerOnStageEvents.StickerLimitHit);
        return false;
    }

    public virtual DroppedItem? AddStickerDragged(UI.Scrollers.ItemContainer itemContainer, string sheetName) =>
        AddSticker(itemContainer.ItemID!, itemContainer.Node.Position, itemContainer.Node.Angles, itemContainer.Node.WorldScale, null, false, sheetName);

    public virtual DroppedItem? AddStickerFromTap(string itemId, string sheetName)
    {
        var position = StickerOnStageFromTapPosition?.Position ?? Vector3.Zero;
        position += new Vector3(Rng.Range(-DropItemMaxOffset.X, DropItemMaxOffset.X), Rng.Range(-DropItemMaxOffset.Y, DropItemMaxOffset.Y), 0);
        return AddSticker(itemId, position, Vector3.Zero, Vector3.One, null, false, sheetName);
    }

    public virtual void AddExistingSticker(string stickerId, Node existingSticker, string sheetName)
    {
        if (existingSticker.Find<TransformableController>(true) is not { } controller || GetStickerComponent(existingSticker) is not { } sticker) return;
        controller.RegisterObserver(this);
        BringToFront(sticker, sheetName);
    }

    void BringToFront(Sticker sticker, string sheetName)
    {
        var sheet = GetSheet(sheetName);
        sheet.Stickers.Insert(0, sticker);
        sticker.SheetName = sheet.SheetName;
    }

    /// <summary>Returns null, and places nothing, if there is nothing to show for the id.</summary>
    public virtual DroppedItem? AddSticker(string stickerId, Vector3 position, Vector3 rotation, Vector3 scale, Dictionary<string, string>? parameters,
        bool isLoading, string sheetName)
    {
        stickerId = stickerId.Replace(IconSufffix, "", StringComparison.Ordinal);
        if (ReplaceOldestWhenFull && GetSheet(sheetName).Stickers.Count >= MaxNbSticker) RemoveOldestSticker(sheetName);
        var container = StickerOnStageContainerPrefab != null ? InstantiateStickerPrefab(stickerId) : new Node(ContainerName);
        var sticker = container.Find<Sticker>(true) ?? container.Add<Sticker>();
        container = sticker.Node;
        var item = container.GetOrAdd<DroppedItem>();
        if (!item.LoadDropItem(stickerId)) return null;
        item.LoadParameters(parameters);
        container.SetParent(Node);
        var controller = container.Find<TransformableController>(true);
        if (UseGlobalCoordinates)
        {
            container.Position = position with { Z = 0 };
            container.SetLossyScale(scale);
            container.Angles = rotation;
            controller?.UseLossyScale = true;
        }
        else (container.LocalPosition, container.LocalScale, container.LocalAngles) = (position with { Z = 0 }, scale, rotation);
        ScaleContainerToAnchor(container);
        if (controller != null)
        {
            controller.RegisterObserver(this);
            SetStickerRatios(controller, container);
        }
        BringToFront(sticker, sheetName);
        OnStickerAdded?.Invoke(stickerId);
        ReorderStickerDepth(sheetName);
        NotifyObservers(stickerId);
        return item;
    }

    public virtual Node InstantiateStickerPrefab(string stickerId) => Copy(StickerOnStageContainerPrefab!);
    public virtual void SetStickerRatios(TransformableController controller, Node container) => controller.CurrentScaleRatio = container.LocalScale.X;

    public virtual void ScaleContainerToAnchor(Node container)
    {
        if (!StickerCanvasScale.AlmostEquals(Vector3.One)) container.LocalScale *= StickerCanvasScale with { Z = 1 };
    }

    public virtual void ReorderStickerDepth(string sheetName)
    {
        var stickers = GetSheet(sheetName).Stickers;
        for (int i = 0; i < stickers.Count; i++)
            if (stickers[i] is { } sticker) sticker.Node.LocalPosition = sticker.Node.LocalPosition with { Z = DropItemDepthOffset * i };
    }

    public static Sticker? GetStickerComponent(Node stickerObj) => stickerObj.Find<Sticker>(true) ?? stickerObj.FindUp<Sticker>();

    public virtual void RemoveOldestSticker(string sheetName)
    {
        if (GetSheet(sheetName).Stickers is [.., var oldest]) RemoveSticker(oldest.Node);
    }

    public virtual void RemoveSticker(Node stickerObj)
    {
        var sticker = GetStickerComponent(stickerObj);
        string id = stickerObj.Find<DroppedItem>(true)?.ItemId ?? stickerObj.Name;
        OnStickerRemoved?.Invoke(id);
        OnStickerObjectRemoved?.Invoke(stickerObj, id);
        if (sticker == null) return;
        OnStickerRemovedComponent?.Invoke(sticker);
        string sheet = sticker.SheetName;
        GetSheet(sheet).Stickers.Remove(sticker);
        sticker.SheetName = "";
        ReorderStickerDepth(sheet);
        Destroy(stickerObj);
        Resources.UnloadUnused();
        NotifyObservers(StickerOnStageEvents.StickerRemoved);
    }

    public virtual void RemoveAllStickers()
    {
        foreach (var sticker in StickersOnStage)
        {
            OnStickerRemoved?.Invoke(sticker.Node.Name);
            Destroy(sticker.Node);
        }
        StickerSheets.Clear();
        NotifyObservers(StickerOnStageEvents.StickerRemoved);
    }

    public void EnableAllStickersTouch() => EnableTouch(true);
    public void DisableAllStickersTouch() => EnableTouch(false);

    void EnableTouch(bool isEnabled)
    {
        foreach (var sticker in StickersOnStage)
        {
            if (sticker == null || sticker.Node.Find<TransformableController>(true) is not { } controller) continue;
            controller.ClearTouches();
            controller.IsEnabled = isEnabled;
        }
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is not TransformableController controller || args is not TransformableTouchStates state) return;
        switch (state)
        {
            case TransformableTouchStates.TouchStart:
                OnStickerTouchBegin(controller.Node, controller.CurrentTouchedPosition, GetStickerComponent(controller.Node)?.SheetName ?? DefaultSheetName);
                break;
            case TransformableTouchStates.TouchMove: OnStickerTouchMove(controller.Node, controller.CurrentTouchedPosition); break;
            case TransformableTouchStates.TouchEnd: OnStickerTouchEnded(controller.Node, controller.CurrentTouchedPosition); break;
        }
    }

    public virtual void OnStickerTouchBegin(Node stickerObj, string sheetName)
    {
        if (GetStickerComponent(stickerObj) is { } sticker && GetSheet(sheetName).Stickers.Remove(sticker))
        {
            GetSheet(sheetName).Stickers.Insert(0, sticker);
            ReorderStickerDepth(sheetName);
        }
        StickerGameManager.Instance?.BeginStickerDrag();
    }

    public virtual void OnStickerTouchBegin(Node stickerObj, Vector3 touchPosition, string sheetName) => OnStickerTouchBegin(stickerObj, sheetName);
    public virtual void OnStickerTouchMove(Node stickerObj, Vector3 touchPosition) => StickerGameManager.Instance?.StickerDrag(stickerObj, touchPosition);
    public virtual void OnStickerTouchEnded(Node stickerObj, Vector3 touchPosition) =>
        StickerGameManager.Instance?.EndStickerDrag(stickerObj.Parent!, touchPosition);
}
