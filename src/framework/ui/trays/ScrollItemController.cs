using Vorel.Patterns.Observer;
using Vorel.UI.Scrollers.Behaviours;

namespace Vorel.UI.Scrollers;

public enum ScrollItemBehaviour { Standard, Momentum, Oneslide, Custom }

/// <summary>A tray that scrolls. Its containers lie end to end and are reused as the list moves on. A ScrollBehaviour moves them.</summary>
public partial class ScrollItemController : BaseItemController
{
    [Stored] public float MaxScrollableAngleInDegrees = 30;
    [Stored] public bool _isLoopable, _snapItems;
    [Stored] public ScrollItemBehaviour _scrollBehaviourType;
    [Stored] public float _scrollVelocity = 1136, _snapSpeed, _decceleration = 5000;        // units per second (deceleration: squared)
    [Stored] public bool _ignoreTapOnScrollingMomentum, _areLimitItemsCentered;
    [Stored] public float _velocityThreshold = 1136, _scrollThreshold = 0.25f;
    [Stored] public bool _useFixedSpacing = true, _evenlySpaceNonScrollable = true;

    protected ScrollBehaviour? _scrollBehaviour;
    protected int _previousDataItemIndex, _currentDataItemIndex;
    protected float _maxScrollableAngleRatio, _paddingPerItem;
    protected int[]? _scrollItemReferenceIndex;                                             // index of the data item that each container shows
    protected Vector3[]? _scrollItemContainersOffset;

    public ScrollBehaviour? CurrentScrollBehaviour
    {
        get => _scrollBehaviour;
        set
        {
            _scrollBehaviour = value;
            _scrollBehaviourType = ScrollItemBehaviour.Custom;
            if (IsInitialized) InitBehaviour();
        }
    }

    public float ScrollVelocity
    {
        get => _scrollVelocity;
        set
        {
            _scrollVelocity = MathF.Abs(value);
            _scrollBehaviour?.ScrollVelocity = _scrollVelocity;
        }
    }

    public float SnapSpeed
    {
        get => _snapSpeed;
        set
        {
            _snapSpeed = MathF.Max(0, value);
            _scrollBehaviour?.SnapSpeed = _snapSpeed;
        }
    }

    public float VelocityThreshold
    {
        get => _velocityThreshold;
        set
        {
            _velocityThreshold = MathF.Abs(value);
            if (_scrollBehaviour is OneSlideScrollBehaviour slide) slide.VelocityThreshold = _velocityThreshold;
        }
    }

    public float ScrollThreshold
    {
        get => _scrollThreshold;
        set
        {
            _scrollThreshold = Math.Clamp(value, OneSlideScrollBehaviour.MinScrollThreshold, OneSlideScrollBehaviour.MaxScrollThreshold);
            if (_scrollBehaviour is OneSlideScrollBehaviour slide) slide.ScrollThreshold = _scrollThreshold;
        }
    }

    public float Decceleration
    {
        get => _decceleration;
        set
        {
            _decceleration = MathF.Abs(value);
            if (_scrollBehaviour is MomentumScrollBehaviour momentum) momentum.Decceleration = _decceleration;
        }
    }

    public bool IgnoreTapOnScrollingMomentum
    {
        get => _ignoreTapOnScrollingMomentum;
        set
        {
            _ignoreTapOnScrollingMomentum = value;
            if (_scrollBehaviour is MomentumScrollBehaviour momentum) momentum.IgnoreTapOnScrollingMomentum = value;
        }
    }

    public bool AreLimitItemsCentered { get => _areLimitItemsCentered; set => _areLimitItemsCentered = value; }
    public bool IsLoopable { get => _isLoopable; set => _isLoopable = value; }
    public bool SnapItems { get => _snapItems; set => _snapItems = value; }
    public float MaxScrollableAngleRatio { get => _maxScrollableAngleRatio; set => _maxScrollableAngleRatio = value; }
    public int[]? ScrollItemReferenceIndex { get => _scrollItemReferenceIndex; set => _scrollItemReferenceIndex = value; }
    public Vector3[]? ScrollItemContainersOffset { get => _scrollItemContainersOffset; set => _scrollItemContainersOffset = value; }
    public float PaddingPerItem { get => _paddingPerItem; set => _paddingPerItem = value; }
    public ScrollItemBehaviour ScrollBehaviourType { get => _scrollBehaviourType; set => _scrollBehaviourType = value; }
    public bool UseFixedSpacing { get => _useFixedSpacing; set => _useFixedSpacing = value; }
    public bool EvenlySpaceNonScrollable { get => _evenlySpaceNonScrollable; set => _evenlySpaceNonScrollable = value; }
    public int PreviousDataItemIndex { get => _previousDataItemIndex; set => _previousDataItemIndex = value; }
    public int CurrentDataItemIndex { get => _currentDataItemIndex; set => _currentDataItemIndex = value; }

    public bool IsScrolling => _scrollBehaviour is { IsScrolling: true };
    public bool IsScrollable => _scrollBehaviour is { IsScrollable: true };
    public override bool IsItemControllerMoved => _scrollBehaviour is { IsScrollControllerMoved: true };
    public override bool IsItemContainerDragged => _scrollBehaviour is { IsItemContainerDragged: true };
    public override bool IsScrollingMomentum => _scrollBehaviour is MomentumScrollBehaviour { IsScrollingMomentum: true };

    public override void Initialize(bool force)
    {
        if (IsInitialized && !force) return;
        base.Initialize(force);
        InitBehaviour();
        _scrollItemReferenceIndex = new int[_itemContainers.Count];
        _scrollItemContainersOffset = new Vector3[_itemContainers.Count];
        _maxScrollableAngleRatio = MathF.Tan(MaxScrollableAngleInDegrees * MathF.PI / 180);
    }

    protected virtual void InitBehaviour()
    {
        switch (_scrollBehaviourType)
        {
            case ScrollItemBehaviour.Standard: _scrollBehaviour = new(this); break;
            case ScrollItemBehaviour.Momentum: _scrollBehaviour = new MomentumScrollBehaviour(this); break;
            case ScrollItemBehaviour.Oneslide: _scrollBehaviour = new OneSlideScrollBehaviour(this); break;
            case ScrollItemBehaviour.Custom: _scrollBehaviour?.Initialize(this); break;
        }
    }

    protected override void OnFrame() => _scrollBehaviour?.Update();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        InitialScrollData = null;
        _scrollItemReferenceIndex = null;
        _scrollItemContainersOffset = null;
        _scrollBehaviour = null;
    }

    public override void ClearScrollController()
    {
        _scrollBehaviour?.ResetScrollState();
        base.ClearScrollController();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is ItemContainer container) HandleItemContainerTouchEvents(container, args);
    }

    protected override void OnItemContainerTouchStart(ItemContainer container) => _scrollBehaviour?.OnItemContainerTouchStart(container);
    protected override void OnItemContainerTouchMoved(ItemContainer container) => _scrollBehaviour?.OnItemContainerTouchMoved(container);
    protected override void OnItemContainerTouchEnd(ItemContainer container) => _scrollBehaviour?.OnItemContainerTouchEnd(container);
    public override bool OnTouchStart(ScrollTouchController touchCtrl) => _scrollBehaviour?.OnScrollTouchStart(touchCtrl) ?? false;
    public override void OnTouchMoved(ScrollTouchController touchCtrl) => _scrollBehaviour?.OnScrollTouchMoved(touchCtrl);

    public override void OnTouchEnd(ScrollTouchController touchCtrl)
    {
        if (_scrollBehaviour != null && touchCtrl.TouchSubState == ScrollTouchSubStates.TouchScroll)
        {
            _scrollBehaviour.OnScrollTouchEnd(touchCtrl);
            return;
        }
        NotifyObservers(touchCtrl);
        _scrollBehaviour?.SnapToNearest();
    }
}
