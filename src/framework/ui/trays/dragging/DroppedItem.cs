using Vorel.TouchInput;

namespace Vorel.UI.Scrollers.Draggable;

/// <summary>Represents an item in the scene. Loads its appearance by ID and can then be moved.</summary>
public class DroppedItem : Component
{
    [Stored] public TouchPriority TouchPriority = TouchPriority.High;
    [Stored] public Sound? SfxTouchBegin, SfxTouchEnd;
    [Stored] public string? _itemId;

    public string? ItemId { get => _itemId; set => _itemId = value; }

    public virtual Dictionary<string, string>? GetParameters() => null;
    public virtual void LoadParameters(Dictionary<string, string>? parameters) { }

    public bool LoadDropItem(string? itemId, Dictionary<string, string>? parameters)
    {
        if (!LoadDropItem(itemId)) return false;
        LoadParameters(parameters);
        return true;
    }

    public bool LoadDropItem(string? itemId)
    {
        _itemId = itemId;
        if (ScrollItemAssetManager.Instance.LoadDropItem(itemId) is not { } shown)
        {
            Destroy(Node);
            return false;
        }
        CopyCollider(shown);
        shown.SetParent(Node);
        shown.LocalPosition = Vector3.Zero;
        var controller = Node.Find<TransformableController>() ?? Node.Add<TransformableController>();
        (controller.SfxTouchBegin, controller.SfxTouchEnd, controller.TouchPriority) = (SfxTouchBegin, SfxTouchEnd, TouchPriority);
        controller.UpdateTouchHandlerProperties();
        return true;
    }

    void CopyCollider(Node shown)
    {
        var colliders = shown.FindAll<Collider>();
        if (Array.Find(colliders, it => it is FlatCollider) is FlatCollider flat)
        {
            var mine = Node.Add<FlatCollider>();
            mine.Offset = flat.Offset;
            if (flat.Polygon is { } outline) mine.Polygon = [.. outline];
            else mine.Size = flat.Size * new Vector2(shown.LocalScale.X, shown.LocalScale.Y);
        }
        else if (colliders is [var solid, ..])
        {
            var mine = Node.Add<BoxCollider>();
            if (solid is BoxCollider box) (mine.Size, mine.Center) = (box.Size * shown.LocalScale, box.Center);
            else (mine.Size, mine.Center) = (solid.Bounds.Size, solid.Bounds.Center - shown.Position);
        }
        else Log.Error("DroppedItem has no Collider !");
    }
}
