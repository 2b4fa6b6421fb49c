namespace Vorel.UI.Scrollers.Draggable;

/// <summary>An item that may leave its tray.</summary>
public class DraggableScrollDataItem : ScrollDataItem
{
    [Stored] public bool IsDraggable = true;
}

/// <summary>A tray whose items can be dragged out across its scroll axis.</summary>
public class DraggableScrollItemController : ScrollItemController
{
    [Stored] public Vector2 ItemDragDeltaTolerance = new(30, 30);
    [Stored] public DraggableItemContainerManager? ItemContainersManager;
    [Stored] public bool ItemContainerIsDraggable = true, AutoDestroyDraggableItemContainer = true, HandleTouchesOutOfBounds = true;

    public bool HandleMultipleTouches => HandleMultipleTouch;

    public override void Initialize(bool force)
    {
        if ((force || !IsInitialized) && ItemContainersManager != null) ItemContainersManager.ScrollController = this;
        base.Initialize(force);
    }

    public override void CreateItemContainer(string itemContainerName)
    {
        if (!ItemContainerIsDraggable)
        {
            base.CreateItemContainer(itemContainerName);
            return;
        }
        var container = CreateContainer<DraggableItemContainer>(itemContainerName, ItemContainersManager != null ? ItemContainersManager.Node : Node);
        container.DragDeltaTolerance = ItemDragDeltaTolerance;
        container.ItemContainersManager = ItemContainersManager;
        container.AutoDestroy = AutoDestroyDraggableItemContainer;
        container.HandleTouchesOutOfBounds = HandleTouchesOutOfBounds;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ItemContainersManager = null;
    }
}
