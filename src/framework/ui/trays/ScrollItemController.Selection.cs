namespace Vorel.UI.Scrollers;

/// <summary>Tracks the item in the center, and scrolls to another one.</summary>
public partial class ScrollItemController
{
    const float Unreachable = float.PositiveInfinity;

    public override void FindSelectedComponent()
    {
        if (_itemContainers.Count == 0) return;
        int previousIndex = _selectedIndex, previousOrFirst = Math.Max(0, previousIndex), best = Math.Min(previousOrFirst, _itemContainers.Count - 1);
        float center = MainAxis(CenterPoint.Position), minDistance = DistanceFromCenter(best);
        for (int i = 0; i < _itemContainers.Count; i++)
            if (DistanceFromCenter(i) is var distance && distance < minDistance) (best, minDistance) = (i, distance);
        _selectedIndex = best;
        if (best == previousIndex) return;
        _currentDataItemIndex = DataIndexOf(best);
        _previousDataItemIndex = previousOrFirst < _itemContainers.Count ? DataIndexOf(previousOrFirst) : -1;
        if (best == previousOrFirst) return;                            // a new list that starts with its first item
        NotifyObservers(ScrollItemNotifyState.ItemSelected);
        if (previousIndex >= 0 && SFXSelectionItems.Count > 0) PlayRandomSelectionSFX();

        float DistanceFromCenter(int i) => _itemContainers[i] is { Exists: true } it ? MathF.Abs(MainAxis(it.Position) - center) : Unreachable;
        int DataIndexOf(int i) => ScrollData?.GetIndex(ContainerOf(_itemContainers[i])?.ItemID) ?? -1;
    }

    public override ScrollDataItem? GetSelectedComponent()
    {
        Initialize(false);
        if (_selectedIndex == -1) FindSelectedComponent();
        return ScrollData is { ComponentList: { Count: > 0 } items } && SelectedDataIndex is >= 0 and var index && index < items.Count ? items[index] : null;
    }

    internal int SelectedDataIndex =>
        _scrollItemReferenceIndex != null && _selectedIndex >= 0 && _selectedIndex < _scrollItemReferenceIndex.Length
            ? _scrollItemReferenceIndex[_selectedIndex] : -1;

    public virtual int GetSelectedComponentIndex()
    {
        Initialize(false);
        if (_selectedIndex == -1) FindSelectedComponent();
        return SelectedDataIndex;
    }

    public virtual float GetSelectedItemSpace()
    {
        var bounds = BoundsOf(_selectedIndex);
        float offset = _isVertical ? _itemContainers[_selectedIndex].Position.Y - bounds.Center.Y
            : _itemContainers[_selectedIndex].Position.X - bounds.Center.X;
        return (HalfLength(bounds) * 2 + offset + _paddingPerItem / 2) * 2;
    }

    public virtual bool CanScrollToIndex(int index) =>
        ScrollData is { ComponentList.Count: var count } && _itemContainers.Count >= 2 && (_isLoopable || (index >= 0 && index < count));

    public virtual void ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        if (CanScrollToIndex(index)) _scrollBehaviour?.ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
    }

    public virtual void ScrollTo(float velocity, string name, bool scrollToClosest, bool ignoreCurrentIndex)
    {
        int index = ScrollData?.GetIndex(name) ?? -1;
        if (index < 0) Log.Warning("Invalid index to scroll to");
        else ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
    }

    public virtual void ScrollToNext() => ScrollBy(1);
    public virtual void ScrollToPrevious() => ScrollBy(-1);
    public virtual void ScrollToNearest() => ScrollBy(0);

    void ScrollBy(int steps)
    {
        if (_selectedIndex == -1) FindSelectedComponent();
        if (_selectedIndex != -1) ScrollTo(_scrollVelocity, SelectedDataIndex + steps, true, false);
    }

    public virtual void ScrollLoop(float velocity, bool upward)
    {
        if (_isLoopable) _scrollBehaviour?.ScrollLoop(velocity == 0 ? _scrollVelocity : MathF.Abs(velocity), upward);
    }

    public virtual void StopScroll() => _scrollBehaviour?.StopScroll();
    public override void Scroll360Momentum() => (_scrollBehaviour as Behaviours.MomentumScrollBehaviour)?.Scroll360();

    public override void SnapToItem(int index)
    {
        Initialize(false);
        if (ScrollData is not { ComponentList.Count: var count } || index < 0 || index >= count) return;
        ClearScrollController();
        InitContainers(index, true);
    }

    public override void SnapToItem(string name)
    {
        int index = ScrollData?.GetIndex(name) ?? -1;
        if (index < 0) Log.Warning("SnapToItem: Invalid index to snap to, requested name was: " + name);
        else SnapToItem(index);
    }

    public virtual void ResetScrollController()
    {
        Initialize(false);
        if (ScrollData == null) return;
        ClearScrollController();
        AdjustNbItemContainer(-1);
        InitContainers(0, false);
    }

    public override void AdjustContainerSize(int size)
    {
        bool shrinks = size < _itemContainers.Count;
        base.AdjustContainerSize(size);
        if (!shrinks) return;
        _scrollItemReferenceIndex = new int[size];
        _scrollItemContainersOffset = new Vector3[size];
    }

    /// <summary>Replaces a container that was dragged out with its copy.</summary>
    public virtual void UpdateItemContainersList(Node newContainerObj, Node oldContainerObj)
    {
        Initialize(false);
        for (int i = 0; i < _itemContainers.Count; i++)
            if (_itemContainers[i] == oldContainerObj) _itemContainers[i] = newContainerObj;
    }

    public virtual int GetPreviousIndex(int index) => index - 1 < 0 ? _itemContainers.Count - 1 : index - 1;
    public virtual int GetNextIndex(int index) => index + 1 >= _itemContainers.Count ? 0 : index + 1;
    public virtual int GetPreviousDataIndex(int index) => index - 1 < 0 && ScrollData is { } data ? data.ComponentList.Count - 1 : index - 1;
    public virtual int GetNextDataIndex(int index) => ScrollData is { } data && index + 1 >= data.ComponentList.Count ? 0 : index + 1;
    public virtual int GetTopIndex() => IndexOfOutermost(-1);
    public virtual int GetBottomIndex() => IndexOfOutermost(1);

    int IndexOfOutermost(float sign)
    {
        int best = 0;
        for (int i = 1; i < _itemContainers.Count; i++)
            if (sign * MainAxis(_itemContainers[i].Position) > sign * MainAxis(_itemContainers[best].Position)) best = i;
        return best;
    }

    public virtual int GetItemContainerIndex(int dataIndex) =>
        Math.Max(0, Array.IndexOf(_scrollItemReferenceIndex!, dataIndex, 0, Math.Min(_itemContainers.Count, _scrollItemReferenceIndex!.Length)));

    public List<ItemContainer> GetItemContainersBefore(Vector3 position) => ContainersBeyond(position, -1);
    public List<ItemContainer> GetItemContainersAfter(Vector3 position) => ContainersBeyond(position, 1);
    public ItemContainer? GetItemContainerBefore(Vector3 position, string? excludedId) => Nearest(GetItemContainersBefore(position), position, excludedId);
    public ItemContainer? GetItemContainerAfter(Vector3 position, string? excludedId) => Nearest(GetItemContainersAfter(position), position, excludedId);

    List<ItemContainer> ContainersBeyond(Vector3 position, float sign)
    {
        List<ItemContainer> found = [];
        foreach (var node in _itemContainers)
            if (ContainerOf(node) is { } container && sign * (MainAxis(node.Position) - MainAxis(position)) > 0) found.Add(container);
        return found;
    }

    ItemContainer? Nearest(List<ItemContainer> containers, Vector3 position, string? excludedId) =>
        containers.FindAll(it => it.ItemID != excludedId).MinBy(it => MathF.Abs(MainAxis(it.Node.Position) - MainAxis(position)));
}
