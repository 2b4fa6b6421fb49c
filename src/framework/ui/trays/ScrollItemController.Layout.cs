namespace Vorel.UI.Scrollers;

/// <summary>Layout of the containers. Positions are measured along the list: to the right, or downwards in a vertical tray.</summary>
public partial class ScrollItemController
{
    internal float MainAxis(Vector3 position) => _isVertical ? -position.Y : position.X;
    internal Vector3 WithMainAxis(Vector3 position, float coordinate) => _isVertical ? position with { Y = -coordinate } : position with { X = coordinate };
    internal float HalfLength(Bounds bounds) => (_isVertical ? bounds.Size.Y : bounds.Size.X) / 2;
    internal Bounds BoundsOf(int containerIndex) => _itemContainers[containerIndex].Get<BoxCollider>()!.Bounds;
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
        _scrollBehaviour?.ResetScrollPreviousPosition(default);             // an earlier scroll does not apply to this list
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
            if (ScrollData?.GetScrollDataItemItemByItemID(ContainerOf(_itemContainers[i])?.ItemID) is { ShowInTray: true }) sum += HalfLength(BoundsOf(i)) * 2;
        return sum;
    }

    protected virtual void AssignPadding()
    {
        int visibleCount = GetVisibleCount();
        _paddingPerItem = _useFixedSpacing ? FixedPadding : visibleCount == 0 ? 0 : (VisibleLength - GetTotalColliderSpace()) / visibleCount;
    }

    /// <summary>The length that the whole list requires.</summary>
    public virtual float CalculateScrollerDistance()
    {
        if (!_useFixedSpacing) return GetTotalColliderSpace() + _paddingPerItem * (GetVisibleCount() - 1);
        float sum = 0;
        Vector3 size = default, center = default;
        foreach (var item in ScrollData!.ComponentList)
        {
            GetScrollDataItemColliderInfo(item, item.ToBeDisplayed, ref size, ref center);
            var scale = item.ItemCollider is { } itemCollider ? itemCollider.Node.WorldScale : Vector3.One;
            sum += (_isVertical ? size.Y * scale.Y : size.X * scale.X) + _paddingPerItem;
        }
        return sum;
    }

    public virtual void DetectIsScrollable() => _scrollBehaviour?.IsScrollable = CalculateScrollerDistance() > VisibleLength;

    public override void AdjustItemContainerPosition()
    {
        float edge = MainAxis(_beginClippingPoint!.Position);
        for (int i = 0; i < _itemContainers.Count; i++)
        {
            var node = _itemContainers[i];
            var bounds = BoundsOf(i);
            node.Position = WithMainAxis(node.Position, MainAxis(node.Position) + edge + _paddingPerItem + HalfLength(bounds) - MainAxis(bounds.Center));
            Align(node);
            bounds = BoundsOf(i);
            edge = MainAxis(bounds.Center) + HalfLength(bounds);
            if (_scrollItemContainersOffset != null) _scrollItemContainersOffset[i] = node.Position;
        }
    }

    /// <summary>Aligns the item's edge or center with the tray's line, across the scroll axis.</summary>
    internal void Align(Node container)
    {
        float offset = GetScrollItemContainerAdjustment(container);
        var center = container.Get<BoxCollider>()!.Bounds.Center;
        var position = container.Position;
        container.LocalPosition = _isVertical ? container.LocalPosition with { X = offset + position.X - center.X }
            : container.LocalPosition with { Y = offset + position.Y - center.Y };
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
        int containerIndex = GetItemContainerIndex(startItemIndex);
        if (_firstItemAtBegin)
        {
            if (ScrollData!.ComponentList.Count - startItemIndex < _itemContainers.Count)
            {
                float distance = _paddingPerItem + HalfLength(BoundsOf(containerIndex)) + MainAxis(_beginClippingPoint!.Position)
                    - MainAxis(_itemContainers[containerIndex].Position);
                _scrollBehaviour.MoveUpwards(WithMainAxis(Vector3.Zero, distance));
            }
        }
        else
        {
            float distance = MainAxis(CenterPoint.Position) - MainAxis(_scrollItemContainersOffset![containerIndex]);
            if (distance > 0) _scrollBehaviour.MoveDownwards(WithMainAxis(Vector3.Zero, distance));
            else _scrollBehaviour.MoveUpwards(WithMainAxis(Vector3.Zero, distance));
        }
        _scrollBehaviour.ResetScrollState();
    }

    public virtual void ResetScrollItemContainerOffset()
    {
        if (_scrollItemContainersOffset == null) return;
        for (int i = 0; i < _itemContainers.Count; i++)
            _scrollItemContainersOffset[i] = WithMainAxis(_scrollItemContainersOffset[i], MainAxis(_itemContainers[i].Position));
    }
}
