namespace Vorel.UI.Scrollers;

/// <summary>Where the containers lie. Places are measured along the list: to the right, or downwards in a vertical tray.</summary>
public partial class ScrollItemController
{
    internal float Along(Vector3 place) => _isVertical ? -place.Y : place.X;
    internal Vector3 Placed(Vector3 place, float along) => _isVertical ? place with { Y = -along } : place with { X = along };
    internal float Half(Bounds bounds) => (_isVertical ? bounds.Size.Y : bounds.Size.X) / 2;
    internal Bounds BoundsOf(int container) => _itemContainers[container].Get<BoxCollider>()!.Bounds;
    float VisibleLength => Vector3.Distance(_beginClippingPoint!.Position, _endClippingPoint!.Position);

    public override void InitContainers(int startItemIndex, bool isSnapping)
    {
        EnableItemContainers(true);
        if (ScrollData is not { ComponentList.Count: > 0 }) return;
        _selectedIndex = -1;
        UpdateAllContainerImages(startItemIndex);
        AssignPadding();
        DetectIsScrollable();
        if (!IsScrollable && _evenlySpaceNonScrollable) _paddingPerItem = (VisibleLength - GetTotalColliderSpace()) / (_itemContainers.Count + 1);
        AdjustItemContainerPosition();
        _scrollBehaviour?.Initialize(this);
        _scrollBehaviour?.ResetBounds();
        _scrollBehaviour?.ResetScrollPreviousPosition(default);             // the way of an earlier scroll is not this list's
        CenterItemContainers(startItemIndex);
        ResetScrollItemContainerOffset();
        FindSelectedComponent();
    }

    public override void UpdateAllContainerImages(int startIndex)
    {
        if (ScrollData is not { ComponentList.Count: > 0 and var count } || _scrollItemReferenceIndex == null) return;
        if (!_isLoopable)
        {
            if (count - startIndex < _itemContainers.Count) startIndex = count - _itemContainers.Count;
            else if (startIndex >= count) startIndex = 0;
        }
        for (int i = 0; i < _itemContainers.Count; i++)
        {
            _scrollItemReferenceIndex[i] = (startIndex + i) % count;
            UpdateContainerImage(i);
        }
    }

    public override void UpdateContainerImage(int index)
    {
        if (_scrollItemReferenceIndex != null && index < _scrollItemReferenceIndex.Length) Bind(index, _scrollItemReferenceIndex[index], _useFixedSpacing);
    }

    public int GetVisibleCount() => ScrollData?.ComponentList.FindAll(item => item.ShowInTray).Count ?? 0;

    public virtual float GetTotalColliderSpace()
    {
        float sum = 0;
        for (int i = 0; i < _itemContainers.Count; i++)
            if (ScrollData?.GetScrollDataItemItemByItemID(ContainerOf(_itemContainers[i])?.ItemID) is { ShowInTray: true }) sum += Half(BoundsOf(i)) * 2;
        return sum;
    }

    protected virtual void AssignPadding()
    {
        int visible = GetVisibleCount();
        _paddingPerItem = _useFixedSpacing ? FixedPadding : visible == 0 ? 0 : (VisibleLength - GetTotalColliderSpace()) / visible;
    }

    /// <summary>The length that the whole list needs.</summary>
    public virtual float CalculateScrollerDistance()
    {
        if (!_useFixedSpacing) return GetTotalColliderSpace() + _paddingPerItem * (GetVisibleCount() - 1);
        float sum = 0;
        Vector3 size = default, center = default;
        foreach (var item in ScrollData!.ComponentList)
        {
            GetScrollDataItemColliderInfo(item, item.ToBeDisplayed, ref size, ref center);
            var scale = item.ItemCollider is { } own ? own.Node.WorldScale : Vector3.One;
            sum += (_isVertical ? size.Y * scale.Y : size.X * scale.X) + _paddingPerItem;
        }
        return sum;
    }

    public virtual void DetectIsScrollable() => _scrollBehaviour?.IsScrollable = CalculateScrollerDistance() > VisibleLength;

    public override void AdjustItemContainerPosition()
    {
        float edge = Along(_beginClippingPoint!.Position);
        for (int i = 0; i < _itemContainers.Count; i++)
        {
            var node = _itemContainers[i];
            var bounds = BoundsOf(i);
            node.Position = Placed(node.Position, Along(node.Position) + edge + _paddingPerItem + Half(bounds) - Along(bounds.Center));
            Align(node);
            bounds = BoundsOf(i);
            edge = Along(bounds.Center) + Half(bounds);
            if (_scrollItemContainersOffset != null) _scrollItemContainersOffset[i] = node.Position;
        }
    }

    /// <summary>Across the axis, the item's edge or middle rests on the tray's line.</summary>
    internal void Align(Node container)
    {
        float offset = GetScrollItemContainerAdjustment(container);
        var center = container.Get<BoxCollider>()!.Bounds.Center;
        var place = container.Position;
        container.LocalPosition = _isVertical ? container.LocalPosition with { X = offset + place.X - center.X }
            : container.LocalPosition with { Y = offset + place.Y - center.Y };
    }

    public float GetScrollItemContainerAdjustment(Node container)
    {
        if (ContainerOf(container)?.ScrollDataItem is not { } item || item.Alignment == ScrollDataItemAlignment.Center) return 0;
        var size = container.Get<BoxCollider>()!.Bounds.Size;
        float edge = item.AlignmentPadding + (_isVertical ? size.X : size.Y) / 2;
        return item.Alignment == ScrollDataItemAlignment.LeftOrBottom ? edge : -edge;
    }

    protected virtual void CenterItemContainers(int startItemIndex)
    {
        if (_scrollBehaviour == null) return;
        int start = GetItemContainerIndex(startItemIndex);
        if (_firstItemAtBegin)
        {
            if (ScrollData!.ComponentList.Count - startItemIndex < _itemContainers.Count)
            {
                float way = _paddingPerItem + Half(BoundsOf(start)) + Along(_beginClippingPoint!.Position) - Along(_itemContainers[start].Position);
                _scrollBehaviour.MoveUpwards(Placed(Vector3.Zero, way));
            }
        }
        else
        {
            float way = Along(CenterPoint.Position) - Along(_scrollItemContainersOffset![start]);
            if (way > 0) _scrollBehaviour.MoveDownwards(Placed(Vector3.Zero, way));
            else _scrollBehaviour.MoveUpwards(Placed(Vector3.Zero, way));
        }
        _scrollBehaviour.ResetScrollState();
    }

    public virtual void ResetScrollItemContainerOffset()
    {
        if (_scrollItemContainersOffset == null) return;
        for (int i = 0; i < _itemContainers.Count; i++)
            _scrollItemContainersOffset[i] = Placed(_scrollItemContainersOffset[i], Along(_itemContainers[i].Position));
    }
}
