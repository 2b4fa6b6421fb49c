using Vorel.Cameras;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Vorel.UI.Scrollers;

public enum ItemContainerTouchStates { TouchStart, TouchMove, TouchEnd, TouchFail }
public enum ItemContainerTouchSubStates { TouchFail, TouchTap, TouchDrag }

/// <summary>One slot of a tray. Shows one item at a time and reports touches to the tray.</summary>
public partial class ItemContainer : SubjectObserver, ITouchable
{
    [Stored] public Sound? SfxDown, SfxTouchBegin, SfxTouchEnded, SfxTap;
    [Stored] public bool IsVertical;
    [Stored] public string? ItemID;
    [Stored] public Camera? AssignedCamera;
    [Stored] public bool _detectButtons;
    [Stored] public ScrollDataItem? _scrollDataItem;
    [Stored] public TouchPriority _touchPriority = TouchPriority.Interface6;
    [Stored] public bool _handleMultipleTouch = true;
    [Stored] public Node? _item;
    [Stored] public float _moveThreshold;

    public TouchableComponent? TouchableComponent;
    public Vector3 OffSet, ScreenPoint, LastTouchedPosition;
    protected Vector3 _currentTouchedPosition;
    protected ItemContainerTouchStates _touchState = ItemContainerTouchStates.TouchEnd;
    protected ItemContainerTouchSubStates _touchSubState = ItemContainerTouchSubStates.TouchFail;
    protected Vector2 _touchBeginPosition, _moveThresholdOffset;
    BaseItemController? _scrollController;
    bool _isUsingTouchFeedback;

    public Vector3 CurrentTouchedPosition { get => _currentTouchedPosition; set => _currentTouchedPosition = value; }
    public ItemContainerTouchStates TouchState { get => _touchState; set => _touchState = value; }
    public ItemContainerTouchSubStates TouchSubState { get => _touchSubState; set => _touchSubState = value; }
    public bool IsAnimating { get; set; }                                                   // ignores all touches
    public Node? Item { get => _item; set => _item = value; }
    public float MoveThreshold { get => _moveThreshold; set => _moveThreshold = value; }
    public bool HandleMultipleTouch { set => _handleMultipleTouch = value; }
    public Vector3 FeedbackPositionOffset { get; set; }
    public Vector3 FeedbackScaleOffset { get; set; }

    public BaseItemController? ScrollController
    {
        get => _scrollController;
        set
        {
            if (_scrollController is { Exists: true }) UnregisterObserver(_scrollController);
            _scrollController = value;
            if (value != null) RegisterObserver(value);
        }
    }

    public TouchPriority TouchPriority
    {
        get => _touchPriority;
        set
        {
            _touchPriority = value;
            if (TouchableComponent == null) return;
            UnregisterTouchComponent();
            RegisterTouchComponent();
        }
    }

    /// <summary>Passes touches on to buttons inside the item.</summary>
    public bool DetectButtons
    {
        get => _detectButtons;
        set
        {
            _detectButtons = value;
            TouchableComponent?.TouchHandler.SwallowsTouches = !value;
        }
    }

    public ScrollDataItem? ScrollDataItem
    {
        get => _scrollDataItem;
        set
        {
            var old = _scrollDataItem;
            if (old != value)
            {
                if (value != null) OnScrollDataItemChanged(value);
                OnItemChanged(old, value);
                _scrollDataItem = value;
            }
            ObserveButtons();
        }
    }

    void ObserveButtons()
    {
        SubjectsList ??= [];
        foreach (var subject in SubjectsList)
            subject?.UnregisterObserver(this);
        SubjectsList.Clear();
        if (_scrollDataItem != null && _scrollDataItem.ToBeDisplayed != null)
            SubjectsList.AddRange(_scrollDataItem.ToBeDisplayed.FindAll<UIButton>(includeInactive: true));
        RegisterSubjectsList();
    }

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        if (AssignedCamera == null) AssignedCamera = CameraManager.Instance.GUICamera;
        RegisterTouchComponent();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopCoroutines();
        ScrollController = null;
        UnregisterTouchComponent();
        (TouchableComponent, _scrollDataItem, _item) = (null, null, null);
    }

    public void RegisterTouchComponent()
    {
        TouchableComponent = new(this);
        TouchableComponent.RegisterTouchComponent(_touchPriority);
        TouchableComponent.TouchHandler.SwallowsTouches = !_detectButtons;
        TouchableComponent.TouchHandler.HandleMultipleTouch = _handleMultipleTouch;
    }

    public void UnregisterTouchComponent() => TouchableComponent?.UnregisterTouchComponent();

    protected virtual void OnItemChanged(ScrollDataItem? oldItem, ScrollDataItem? newItem) { }
    protected virtual void OnScrollDataItemChanged(ScrollDataItem dataItem) { }

    /// <summary>Moves the displayed node back below its data item.</summary>
    public void AssignItemAsScrollDataItemChild()
    {
        if (ScrollDataItem is { } data && Item is { } item) item.SetParent(data.Node);
    }

    /// <summary>Handles buttons inside the item. Those pressed while the tray moves are canceled at once.</summary>
    public override void OnNotify(ISubject subject, object args)
    {
        if (!_detectButtons || subject is not UIButton button || args is not ButtonComponentState state) return;
        bool passes = state switch
        {
            ButtonComponentState.ButtonDown => CanTouchStart(),
            ButtonComponentState.ButtonUp => CanTouchMove(),
            ButtonComponentState.ButtonFire => CanTouchEnd(),
            _ => true
        };
        if (state == ButtonComponentState.ButtonIdle) return;
        if (passes) NotifyObservers(button);
        else button.CancelButton();
    }

    public void AddTappedFeedback() => SetTouchFeedback(true);
    public void RemoveTappedFeedback() => SetTouchFeedback(false);

    void SetTouchFeedback(bool isTouched)
    {
        if (_detectButtons || _isUsingTouchFeedback == isTouched) return;
        _isUsingTouchFeedback = isTouched;
        float sign = isTouched ? 1 : -1;
        Node.Position += sign * FeedbackPositionOffset;
        Node.LocalScale += sign * FeedbackScaleOffset;
    }
}
