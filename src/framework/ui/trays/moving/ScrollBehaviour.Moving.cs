namespace Vorel.UI.Scrollers.Behaviours;

/// <summary>Moves the containers, stops them at the ends of the list, and reuses them.</summary>
public partial class ScrollBehaviour
{
    public virtual bool MoveUpwards(Vector3 positionOffset) => Move(positionOffset, true);
    public virtual bool MoveDownwards(Vector3 positionOffset) => Move(positionOffset, false);

    bool Move(Vector3 positionOffset, bool isUpwards)
    {
        if (CanMove(positionOffset, isUpwards))
        {
            MoveItemContainersByPositionOffset(positionOffset);
            SwitchItemContainers(positionOffset, isUpwards);
            if (CanMove(positionOffset, isUpwards)) return true;
        }
        ResetScrollState();
        return false;
    }

    protected virtual void MoveItemContainersByPositionOffset(Vector3 positionOffset)
    {
        var tray = ScrollItemController;
        _isScrollControllerMoved = true;
        for (int i = 0; i < tray.ItemContainers.Count; i++)
            if (tray.ItemContainers[i] is { } node)
                node.Position = tray.WithMainAxis(node.Position, tray.MainAxis(positionOffset) + tray.MainAxis(tray.ScrollItemContainersOffset![i]));
    }

    protected bool AreBoundsValid => _topIndex >= 0 && _bottomIndex >= 0
        && _topIndex < ScrollItemController.ItemContainers.Count && _bottomIndex < ScrollItemController.ItemContainers.Count;

    /// <summary>Returns whether the list continues in this direction. At its end, aligns it one gap inside the clipping point.</summary>
    protected virtual bool CanMove(Vector3 positionOffset, bool isUpwards)
    {
        var tray = ScrollItemController;
        if (!AreBoundsValid || tray.IsLoopable) return tray.IsLoopable;
        if (!IsEndVisible(isUpwards)) return true;
        var edge = tray.BoundsOf(isUpwards ? _bottomIndex : _topIndex);
        float excess = isUpwards
            ? tray.MainAxis(edge.Center) + tray.HalfLength(edge) + tray.PaddingPerItem - tray.MainAxis(tray.EndClippingPoint!.Position)
            : tray.MainAxis(edge.Center) - tray.HalfLength(edge) - tray.PaddingPerItem - tray.MainAxis(tray.BeginClippingPoint!.Position);
        if (isUpwards ? excess > 0 : excess < 0) return true;
        OffsetContainers(excess, positionOffset);
        return false;
    }

    /// <summary>True if the last item (upwards) or the first one (downwards) is among those shown.</summary>
    protected bool IsEndVisible(bool isUpwards) => isUpwards
        ? ScrollItemController.ScrollItemReferenceIndex![_bottomIndex] + 1 == ScrollItemController.ScrollData!.ComponentList.Count
        : ScrollItemController.ScrollItemReferenceIndex![_topIndex] == 0;

    /// <summary>`offset` is measured along the list.</summary>
    protected virtual void OffsetContainers(float offset, Vector3 positionOffset)
    {
        var tray = ScrollItemController;
        for (int i = 0; i < tray.ItemContainers.Count; i++)
        {
            var node = tray.ItemContainers[i];
            if (node is not { Exists: true }) continue;
            node.Position = tray.WithMainAxis(node.Position, tray.MainAxis(node.Position) - offset);
            StoreOffset(i, positionOffset);
        }
    }

    void StoreOffset(int containerIndex, Vector3 positionOffset)
    {
        var tray = ScrollItemController;
        ref var entry = ref tray.ScrollItemContainersOffset![containerIndex];
        entry = tray.WithMainAxis(entry, tray.MainAxis(tray.ItemContainers[containerIndex].Position) - tray.MainAxis(positionOffset));
    }

    /// <summary>Moves containers that left the visible area to the other end, where they show the next item. A jump may pass the whole
    /// list.</summary>
    protected virtual void SwitchItemContainers(Vector3 positionOffset, bool isUpwards)
    {
        var tray = ScrollItemController;
        float sign = isUpwards ? 1 : -1;
        for (int tries = Math.Max(tray.ItemContainers.Count, tray.ScrollData!.ComponentList.Count); tries > 0; tries--)
        {
            int i = isUpwards ? _topIndex : _bottomIndex, other = isUpwards ? _bottomIndex : _topIndex;
            var node = tray.ItemContainers[i];
            if (node is not { Exists: true }) return;
            float clippingPosition = tray.MainAxis((isUpwards ? tray.BeginClippingPoint! : tray.EndClippingPoint!).Position);
            if (sign * (clippingPosition - tray.MainAxis(node.Position)) <= tray.HalfLength(tray.BoundsOf(i))) return;

            int otherDataIndex = tray.ScrollItemReferenceIndex![other],
                nextDataIndex = isUpwards ? tray.GetNextDataIndex(otherDataIndex) : tray.GetPreviousDataIndex(otherDataIndex);
            if (!tray.IsLoopable && sign * (nextDataIndex - otherDataIndex) <= 0) return;
            tray.ScrollItemReferenceIndex[i] = nextDataIndex;
            tray.UpdateContainerImage(i);
            if (tray.ItemContainers[other] is { Exists: true })
            {
                Bounds bounds = tray.BoundsOf(i), otherBounds = tray.BoundsOf(other);
                float center = tray.MainAxis(otherBounds.Center) + sign * (tray.HalfLength(bounds) + tray.HalfLength(otherBounds) + tray.PaddingPerItem);
                node.Position = tray.WithMainAxis(node.Position, tray.MainAxis(node.Position) - tray.MainAxis(bounds.Center) + center);
                StoreOffset(i, positionOffset);
            }
            tray.Align(node);
            if (isUpwards) (_bottomIndex, _topIndex) = (i, tray.GetNextIndex(i));
            else (_topIndex, _bottomIndex) = (i, tray.GetPreviousIndex(i));
        }
    }
}
