namespace Vorel.UI.Scrollers.Draggable;

/// <summary>Leaves a copy in the tray when an item is dragged out, and destroys items that have been released.</summary>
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

    /// <summary>The original container follows the finger. Its copy takes over the node displayed in the tray.</summary>
    public virtual Node? Clone(Node? objToClone)
    {
        if (objToClone == null || objToClone.Get<ItemContainer>() is not { } source) return null;
        var data = source.ScrollDataItem;
        int displayedIndex = data?.ToBeDisplayed is { } item && item.Parent == objToClone ? item.SiblingIndex : -1;
        var node = Copy(objToClone, Node);
        node.Name = objToClone.Name;
        var copy = node.Get<ItemContainer>()!;
        if (data != null)
        {
            // otherwise the displayed node would be destroyed together with the dragged container
            if (displayedIndex >= 0) data.ToBeDisplayed = node.Children[displayedIndex];
            copy.Item = data.ToBeDisplayed;
            copy.DetectButtons = source.DetectButtons;
            copy.ScrollController = source.ScrollController;
            (copy.FeedbackPositionOffset, copy.FeedbackScaleOffset) = (source.FeedbackPositionOffset, source.FeedbackScaleOffset);
            if (ScrollController is DraggableScrollItemController tray) copy.HandleMultipleTouch = tray.HandleMultipleTouches;
            if (source is DraggableItemContainer draggedContainer && copy is DraggableItemContainer trayContainer)
                trayContainer.ItemContainersManager = draggedContainer.ItemContainersManager;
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

    /// <summary>Null destroys all of them.</summary>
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
