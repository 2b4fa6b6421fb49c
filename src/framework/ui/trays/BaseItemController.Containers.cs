namespace Vorel.UI.Scrollers;

public partial class BaseItemController
{
    public Node ItemContainersParent
    {
        get => _itemContainersParent ??= new("ItemContainer", Node);
        set => _itemContainersParent = value;
    }

    /// <summary>The center of the visible area, unless the scene defines another one.</summary>
    public Node CenterPoint
    {
        get
        {
            if (_centerPoint != null) return _centerPoint;
            _centerPoint = new("CenterPoint", _beginClippingPoint!.Parent);
            _centerPoint.Position = (_beginClippingPoint.Position + _endClippingPoint!.Position) / 2;
            _centerPoint.Rotation = Quaternion.Identity;
            return _centerPoint;
        }
        set => _centerPoint = value;
    }

    public virtual void CreateItemContainers()
    {
        foreach (var node in _itemContainers) Destroy(node);
        _itemContainers.Clear();
        NbItemContainer = Math.Max(0, NbItemContainer);
        for (int i = 0; i < NbItemContainer; i++) CreateItemContainer("ItemContainer" + i);
        SetLayerMask();
    }

    public virtual void CreateItemContainer(string itemContainerName) =>
        CreateContainer<ItemContainer>(itemContainerName, ItemContainersParent).MoveThreshold = MoveThreshold;

    protected T CreateContainer<T>(string name, Node parent) where T : ItemContainer, new()
    {
        var node = new Node(name, parent);
        var container = node.Add<T>();
        container.IsVertical = _isVertical;
        container.ScrollController = this;
        container.TouchPriority = _touchPriority;
        container.HandleMultipleTouch = HandleMultipleTouch;
        node.Add<BoxCollider>();
        _itemContainers.Add(node);
        return container;
    }

    public virtual void EnableItemContainers(bool isEnabled)
    {
        foreach (var node in _itemContainers)
            node?.Active = isEnabled;
    }

    public virtual void SetLayerMask()
    {
        if (string.IsNullOrEmpty(_layerMask)) return;
        int layer = Layers.IndexOf(_layerMask);
        foreach (var node in _itemContainers)
            node?.Layer = layer;
    }

    /// <summary>Keeps as many containers as the list needs, up to the limit.</summary>
    public virtual void AdjustNbItemContainer(int newNbItemContainerAmount)
    {
        if (ScrollData is not { } data) return;
        int wanted = Math.Min(data.ComponentList.Count, NbItemContainer);
        if (data.ComponentList.Count < _itemContainers.Count) ReduceContainerSize(data.ComponentList.Count);
        else if (_itemContainers.Count < wanted) IncreaseContainerSize(wanted);
        else if (newNbItemContainerAmount >= 0)
        {
            AdjustContainerSize(newNbItemContainerAmount);
            NbItemContainer = newNbItemContainerAmount;
        }
    }

    public virtual void AdjustContainerSize(int size)
    {
        if (size < _itemContainers.Count) ReduceContainerSize(size);
        else if (size > _itemContainers.Count) IncreaseContainerSize(size);
    }

    public virtual void ReduceContainerSize(int size)
    {
        for (int i = _itemContainers.Count - 1; i >= size; i--)
        {
            RemoveScrollDataItem(ContainerOf(_itemContainers[i]));
            Destroy(_itemContainers[i]);
            _itemContainers.RemoveAt(i);
        }
    }

    public virtual void IncreaseContainerSize(int size)
    {
        for (int i = _itemContainers.Count; i < size; i++) CreateItemContainer("ItemContainer" + i);
        SetLayerMask();
    }

    public virtual void RemoveScrollDataItem(ItemContainer? container)
    {
        if (container is not { ScrollDataItem: { } data, Item: { } displayObject }) return;
        displayObject.SetParent(data.Node);
        displayObject.LocalPosition = Vector3.Zero;
        displayObject.Active = false;
        (container.Item, container.ScrollDataItem) = (null, null);
    }

    /// <summary>Size of an item: that of its own collider, of its display object's collider, or of its visible bounds.</summary>
    public virtual void GetScrollDataItemColliderInfo(ScrollDataItem? dataItem, Node? displayObject, ref Vector3 size, ref Vector3 center)
    {
        float width = 0, height = 0;
        if (dataItem != null && dataItem.ItemCollider is { } itemCollider)
        {
            (width, height) = (itemCollider.Bounds.Size.X, itemCollider.Bounds.Size.Y);
            center = itemCollider is BoxCollider box ? box.Center : itemCollider.Bounds.Center;
        }
        else if (displayObject != null && displayObject.Get<BoxCollider>() is { } displayCollider)
        {
            (width, height) = (displayCollider.Size.X * displayObject.LocalScale.X, displayCollider.Size.Y * displayObject.LocalScale.Y);
            center = displayCollider.Center;
        }
        else if (displayObject != null)
            foreach (var renderer in displayObject.FindAll<Renderer>())
                (width, height) = (MathF.Max(width, renderer.Bounds.Size.X), MathF.Max(height, renderer.Bounds.Size.Y));

        if (_fixedColliderSize.X > 0) width = _fixedColliderSize.X;
        if (_fixedColliderSize.Y > 0) height = _fixedColliderSize.Y;
        size = dataItem is { ShowInTray: false } ? size with { X = 0, Y = 0 } : size with { X = width, Y = height };
    }

    public virtual void AdjustItemObjectsColliderSize(Node containerObject, ScrollDataItem dataItem)
    {
        if (containerObject.Get<BoxCollider>() is not { } box) return;
        var (size, center) = (box.Size, box.Center);
        GetScrollDataItemColliderInfo(dataItem, dataItem.ToBeDisplayed, ref size, ref center);
        (box.Size, box.Center) = (size, center);
    }
}
