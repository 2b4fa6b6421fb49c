namespace Vorel.UI.Scrollers.Draggable;

/// <summary>Leaves a copy in the tray when an item is pulled out, and clears away what was let go.</summary>
public class DraggableItemContainerManager : Component
{
    public const float DraggableItemContainerZoffset = 0.01f;

    public List<Node> CurrentDraggableItemContainers = [];
    ScrollItemController? _scrollController;

    public event Action<Node>? ItemCloned;
    public ScrollItemController? ScrollController { get => _scrollController; set => _scrollController = value; }

    protected override void OnDestroyed()
    {
        DestroyDraggableItemContainer(null);
        _scrollController = null;
    }

    /// <summary>The source goes on with the finger; what it showed in the tray is now shown by the copy.</summary>
    public virtual Node? Clone(Node? objToClone)
    {
        if (objToClone == null || objToClone.Get<ItemContainer>() is not { } source) return null;
        var data = source.ScrollDataItem;
        int shown = data?.ToBeDisplayed is { } item && item.Parent == objToClone ? item.SiblingIndex : -1;
        var node = Copy(objToClone, Node);
        node.Name = objToClone.Name;
        var copy = node.Get<ItemContainer>()!;
        if (data != null)
        {
            // the pulled-out picture perishes with its container
            if (shown >= 0) data.ToBeDisplayed = node.Children[shown];
            copy.Item = data.ToBeDisplayed;
            copy.DetectButtons = source.DetectButtons;
            copy.ScrollController = source.ScrollController;
            (copy.FeedbackPositionOffset, copy.FeedbackScaleOffset) = (source.FeedbackPositionOffset, source.FeedbackScaleOffset);
            if (ScrollController is DraggableScrollItemController tray) copy.HandleMultipleTouch = tray.HandleMultipleTouches;
            if (source is DraggableItemContainer pulled && copy is DraggableItemContainer left) left.ItemContainersManager = pulled.ItemContainersManager;
        }
        (node.LocalPosition, node.LocalScale) = (objToClone.LocalPosition, objToClone.LocalScale);
        objToClone.LocalPosition -= new Vector3(0, 0, DraggableItemContainerZoffset);
        OnClone(source, copy);
        ScrollController?.UpdateItemContainersList(node, objToClone);
        if (!CurrentDraggableItemContainers.Contains(objToClone)) CurrentDraggableItemContainers.Add(objToClone);
        OnItemCloned(node);
        return node;
    }

    protected virtual void OnClone(ItemContainer oldItemContainer, ItemContainer newItemContainer) { }
    protected virtual void OnItemCloned(Node item) => ItemCloned?.Invoke(item);

    public bool IsManaged(Node? draggableItemContainer) => draggableItemContainer != null && CurrentDraggableItemContainers.Contains(draggableItemContainer);

    /// <summary>Without an object: all of them.</summary>
    public void DestroyDraggableItemContainer(Node? draggableItemContainer)
    {
        if (draggableItemContainer == null)
        {
            foreach (var node in CurrentDraggableItemContainers) Destroy(node);
            CurrentDraggableItemContainers.Clear();
        }
        else if (CurrentDraggableItemContainers.Remove(draggableItemContainer)) Destroy(draggableItemContainer);
    }
}
