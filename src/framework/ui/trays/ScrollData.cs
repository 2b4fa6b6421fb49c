namespace Vorel.UI.Scrollers;

/// <summary>The list of items that a tray shows. Collects them from the nodes below its own.</summary>
public class ScrollData : Component
{
    [Stored] public List<ScrollDataItem> ComponentList = [];
    [Stored] public bool AutoFeedComponentList = true, ShouldSortComponentList = true;
    [Stored] public string? _highlightedItemId;
    bool _isInitialized;

    public string? HighlightedItemId { get => _highlightedItemId; set => _highlightedItemId = value; }
    public bool IsInitialized { get => _isInitialized; set => _isInitialized = value; }

    protected override void OnCreated() => Initialization(false);
    protected override void OnDestroyed() => ComponentList = [];

    public virtual int GetIndex(string? itemId) => ComponentList.FindIndex(item => item.ItemID == itemId);
    public ScrollDataItem? GetScrollDataItemItemByItemID(string? itemId) => ComponentList.Find(item => item.ItemID == itemId);

    /// <summary>Inserts an item before another one, or at the end. An item that is already listed is moved.</summary>
    public virtual void InsertBefore(ScrollDataItem? toInsert, ScrollDataItem? nextItem)
    {
        if (toInsert == null || ReferenceEquals(toInsert, nextItem)) return;
        int index = nextItem == null ? ComponentList.Count : GetIndex(nextItem.ItemID);
        if (index < 0) throw new ArgumentException($"The list does not contain the item {nextItem!.ItemID}", nameof(nextItem));
        int oldIndex = ComponentList.IndexOf(toInsert);
        if (oldIndex >= 0) ComponentList.RemoveAt(oldIndex);
        ComponentList.Insert(oldIndex >= 0 && oldIndex < index ? index - 1 : index, toInsert);
    }

    public virtual void InsertAfter(ScrollDataItem? toInsert, ScrollDataItem? prevItem)
    {
        if (toInsert == null) return;
        ComponentList.Remove(toInsert);
        ComponentList.Insert(prevItem == null ? 0 : GetIndex(prevItem.ItemID) + 1, toInsert);
    }

    public virtual void Initialization(bool forceInitialized)
    {
        if (_isInitialized && !forceInitialized) return;
        if (AutoFeedComponentList)
        {
            ComponentList.Clear();
            FeedComponentList();
        }
        foreach (var item in ComponentList) SetComponentVisible(item, false);
        _isInitialized = true;
    }

    public virtual void FeedComponentList()
    {
        RefreshComponentList();
        if (ShouldSortComponentList) ComponentList.Sort((a, b) => a.CompareTo(b));
    }

    public virtual void RefreshComponentList()
    {
        ComponentList.Clear();
        Node.FindAll(ComponentList, includeInactive: true);
    }

    public virtual void HighlightItem(string? itemId)
    {
        if (string.IsNullOrEmpty(itemId) || itemId == _highlightedItemId) return;
        _highlightedItemId = itemId;
        foreach (var item in ComponentList)
            if (item.ToBeDisplayed is { } shown && shown.ActiveInTree) MarkHighlight(item);
    }

    public virtual void UnHighlightItem()
    {
        if (string.IsNullOrEmpty(_highlightedItemId)) return;
        foreach (var item in ComponentList)
            if (item.ItemID == _highlightedItemId && item.ToBeDisplayed is { } shown && shown.ActiveInTree) UnhighlightData(item);
        _highlightedItemId = null;
    }

    public virtual void SetComponentVisible(ScrollDataItem? dataItem, bool visible)
    {
        if (dataItem == null || dataItem.ToBeDisplayed == null) return;
        dataItem.ToBeDisplayed.Active = visible;
        MarkHighlight(dataItem);
    }

    void MarkHighlight(ScrollDataItem item)
    {
        if (item.ItemID == _highlightedItemId && item.ItemID != null) HighlightData(item);
        else UnhighlightData(item);
    }

    public virtual void HighlightData(ScrollDataItem dataItem) => dataItem.HighlightItem(true);
    public virtual void UnhighlightData(ScrollDataItem dataItem) => dataItem.HighlightItem(false);
}
