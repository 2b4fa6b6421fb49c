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
        if (ScrollItemAssetManager.Instance.LoadDropItem(itemId) is not { } appearance)
        {
            Destroy(Node);
            return false;
        }
        CopyCollider(appearance);
        appearance.SetParent(Node);
        appearance.LocalPosition = Vector3.Zero;
        var controller = Node.Find<TransformableController>() ?? Node.Add<TransformableController>();
        (controller.SfxTouchBegin, controller.SfxTouchEnd, controller.TouchPriority) = (SfxTouchBegin, SfxTouchEnd, TouchPriority);
        controller.UpdateTouchHandlerProperties();
        return true;
    }

    void CopyCollider(Node appearance)
    {
        var colliders = appearance.FindAll<Collider>();
        if (Array.Find(colliders, it => it is FlatCollider) is FlatCollider flat)
        {
            var copy = Node.Add<FlatCollider>();
            copy.Offset = flat.Offset;
            if (flat.Polygon is { } outline) copy.Polygon = [.. outline];
            else copy.Size = flat.Size * new Vector2(appearance.LocalScale.X, appearance.LocalScale.Y);
        }
        else if (colliders is [var solid, ..])
        {
            var copy = Node.Add<BoxCollider>();
            if (solid is BoxCollider box) (copy.Size, copy.Center) = (box.Size * appearance.LocalScale, box.Center);
            else (copy.Size, copy.Center) = (solid.Bounds.Size, solid.Bounds.Center - appearance.Position);
        }
        else Log.Error("DroppedItem has no Collider !");
    }
}
