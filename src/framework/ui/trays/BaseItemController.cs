using Vorel.Analytics;
using Vorel.Audio;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Vorel.UI.Scrollers;

/// <summary>A tray that displays a list of items in a few containers. This file binds items; the other one creates and measures containers.</summary>
public partial class BaseItemController : SubjectObserver
{
    protected int _selectedIndex = -1;                                                      // container index; -1 until determined
    protected ScrollData? _scrollData;
    protected readonly List<Node> _itemContainers = [];
    protected bool IsInitialized;
    Node? _itemContainersParent, _centerPoint;

    [Stored] public List<Sound> SFXSelectionItems = [];
    [Stored] public ScrollData? InitialScrollData;
    [Stored] public int NbItemContainer = 10;
    [Stored] public bool _firstItemAtBegin = true;
    [Stored] public Vector2 _fixedColliderSize;                                             // 0 or less: use the item's own size
    [Stored] public TouchPriority _touchPriority = TouchPriority.Interface6;
    [Stored] public bool HandleMultipleTouch = true, _allowInputOnControllerMove;
    [Stored] public float MoveThreshold;
    [Stored] public Node? _beginClippingPoint, _endClippingPoint;
    [Stored] public bool _isVertical;
    [Stored] public string _layerMask = "GUI";
    [Stored] public bool _detectButtonsInItemContainer, LogButtonEvents;
    [Stored] public float _fixedPadding = 50;

    public Node? BeginClippingPoint { get => _beginClippingPoint; set => _beginClippingPoint = value; }
    public Node? EndClippingPoint { get => _endClippingPoint; set => _endClippingPoint = value; }
    public List<Node> ItemContainers => _itemContainers;
    public bool IsVertical { get => _isVertical; set => _isVertical = value; }
    public int SelectedIndex { get => _selectedIndex; set => _selectedIndex = value; }
    public bool DetectButtonsInItemContainer { get => _detectButtonsInItemContainer; set => _detectButtonsInItemContainer = value; }
    public bool FirstItemAtBegin { get => _firstItemAtBegin; set => _firstItemAtBegin = value; }
    public Vector2 FixedColliderSize { get => _fixedColliderSize; set => _fixedColliderSize = value; }
    public TouchPriority TouchPriority { get => _touchPriority; set => _touchPriority = value; }
    public virtual float FixedPadding { get => _fixedPadding; set => _fixedPadding = value; }
    public virtual bool IsScrollingMomentum => false;
    public virtual bool IsItemControllerMoved => false;
    public virtual bool AllowInputOnControllerMove => _allowInputOnControllerMove;
    public virtual bool IsItemContainerDragged => false;

    /// <summary>Replaces the current list. Setting null changes nothing.</summary>
    public virtual ScrollData? ScrollData
    {
        get => _scrollData;
        set
        {
            Initialize(false);
            if (value == null) return;
            ClearScrollController();
            _scrollData = value;
            value.Initialization(true);
            AdjustNbItemContainer(-1);
            InitContainers(0, false);
        }
    }

    public string LayerMask
    {
        get => _layerMask;
        set
        {
            if (value == _layerMask) return;
            _layerMask = value;
            SetLayerMask();
        }
    }

    protected override void OnCreated() => ScrollData = InitialScrollData;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _itemContainers.Clear();
        SFXSelectionItems = [];
        _beginClippingPoint = _endClippingPoint = _centerPoint = null;
        _scrollData = null;
        _itemContainersParent = null;
    }

    public virtual void Initialize(bool force)
    {
        if (IsInitialized && !force) return;
        IsInitialized = true;
        ClearScrollController();
        CreateItemContainers();
        ScrollData?.Initialization(true);
    }

    /// <summary>Hides all items and returns them to their own nodes.</summary>
    public virtual void ClearScrollController()
    {
        if (ScrollData is { } data)
            foreach (var item in data.ComponentList)
            {
                if (item == null || item.ToBeDisplayed == null) continue;
                item.ToBeDisplayed.SetParent(item.Node);
                item.ToBeDisplayed.Active = false;
            }
        foreach (var node in _itemContainers)
            if (ContainerOf(node) is { } container) (container.ScrollDataItem, container.Item) = (null, null);
    }

    protected static ItemContainer? ContainerOf(Node? node) => node?.Get<ItemContainer>();

    public virtual ScrollDataItem? GetSelectedComponent()
    {
        Initialize(false);
        if (_selectedIndex == -1) FindSelectedComponent();
        return ScrollData is { ComponentList: { Count: > 0 } items } && _selectedIndex < items.Count ? items[_selectedIndex] : null;
    }

    public int GetItemIndexByItemId(string? itemId) => Math.Max(0, ScrollData!.GetIndex(itemId));
    public int GetItemIndexByScrollDataItem(ScrollDataItem item) => Math.Max(0, ScrollData!.ComponentList.IndexOf(item));

    public virtual void InitContainers(int startItemIndex, bool isSnapping)
    {
        EnableItemContainers(true);
        if (ScrollData is not { ComponentList.Count: > 0 }) return;
        _selectedIndex = -1;
        UpdateAllContainerImages(startItemIndex);
        AdjustItemContainerPosition();
        FindSelectedComponent();
    }

    public virtual void UpdateAllContainerImages(int startIndex)
    {
        for (int i = 0; i < _itemContainers.Count; i++) UpdateContainerImage(i);
    }

    public virtual void UpdateContainerImage(int index) => Bind(index, index, !_fixedColliderSize.AlmostEquals(Vector2.Zero));

    protected void Bind(int containerIndex, int dataIndex, bool shouldFitCollider)
    {
        if (ScrollData is not { ComponentList: { Count: > 0 } items } || containerIndex >= _itemContainers.Count || dataIndex >= items.Count) return;
        var node = _itemContainers[containerIndex];
        if (ContainerOf(node) is not { } container) return;
        container.AssignItemAsScrollDataItemChild();
        var item = items[dataIndex];
        SwapItemContainerData(node, container, item);
        UpdateItemContainerData(container, item);
        if (shouldFitCollider && item != null) AdjustItemObjectsColliderSize(node, item);
    }

    public virtual void SwapItemContainerData(Node containerObject, ItemContainer container, ScrollDataItem? dataItem)
    {
        if (dataItem == null) return;
        if (container.ScrollDataItem is { } old) ScrollData!.SetComponentVisible(old, false);
        if (dataItem.ToBeDisplayed == null) return;
        dataItem.ToBeDisplayed.SetParent(containerObject);
        dataItem.ToBeDisplayed.LocalPosition = Vector3.Zero;
        ScrollData!.SetComponentVisible(dataItem, dataItem.ShowInTray);
    }

    public virtual void UpdateItemContainerData(ItemContainer? container, ScrollDataItem? dataItem)
    {
        if (container == null) return;
        container.ScrollDataItem = dataItem;
        container.Item = dataItem?.ToBeDisplayed;
        if (dataItem == null) return;
        container.ItemID = dataItem.ItemID;
        container.DetectButtons = _detectButtonsInItemContainer;
        (container.SfxDown, container.SfxTap) = (dataItem.SfxDown, dataItem.SfxTap);
        (container.SfxTouchBegin, container.SfxTouchEnded) = (dataItem.SfxTouchBegin, dataItem.SfxTouchEnded);
        // containers are reused: the previous item's feedback must not remain
        bool hasFeedback = dataItem.ItemTappedFeedbackEnabled;
        (container.FeedbackPositionOffset, container.FeedbackScaleOffset) = hasFeedback
            ? (dataItem.FeedbackPositionOffset, dataItem.FeedbackScaleOffset) : default;
    }

    public virtual void FindSelectedComponent() => _selectedIndex = 0;
    public virtual void PlayRandomSelectionSFX() => AudioManager.Instance.PlayRandomSFX(SFXSelectionItems);

    public virtual void Scroll360Momentum() { }
    public virtual void SnapToItem(int index) { }
    public virtual void SnapToItem(string name) { }
    public virtual void AdjustItemContainerPosition() { }

    /// <summary>Forwards the events of a container.</summary>
    public virtual void HandleItemContainerTouchEvents(ItemContainer container, object? args)
    {
        if (args is UIButton button)
        {
            if (LogButtonEvents && button.ButtonComponentState == ButtonComponentState.ButtonFire && container.ItemID is { } id) VorelTelemetry.LogEvent(id);
            OnItemContainerButtonClick(button);
            return;
        }
        switch (container.TouchState)
        {
            case ItemContainerTouchStates.TouchStart: OnItemContainerTouchStart(container); break;
            case ItemContainerTouchStates.TouchMove: OnItemContainerTouchMoved(container); break;
            case ItemContainerTouchStates.TouchEnd: OnItemContainerTouchEnd(container); break;
        }
    }

    protected virtual void OnItemContainerTouchStart(ItemContainer container) { }
    protected virtual void OnItemContainerTouchMoved(ItemContainer container) { }
    protected virtual void OnItemContainerTouchEnd(ItemContainer container) { }
    public virtual bool OnTouchStart(ScrollTouchController touchCtrl) => false;
    public virtual void OnTouchMoved(ScrollTouchController touchCtrl) { }
    public virtual void OnTouchEnd(ScrollTouchController touchCtrl) { }
    protected virtual void OnItemContainerButtonClick(UIButton button) => NotifyObservers(button);
}
