using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Scrollers;

public enum ScrollTouchStates { TouchStart, TouchMove, TouchEnd, TouchFail }

/// <summary>Not a scroll, a scroll along the axis, or a finger that has left the tray's area.</summary>
public enum ScrollTouchSubStates { TouchFail, TouchScroll, TouchOutside }

/// <summary>The area on which a tray is dragged. Touches are passed on to the items below it.</summary>
public class ScrollTouchController : BaseTouchable, ITouchable
{
    [Stored] public BaseItemController? ScrollItemController;
    [Stored] public bool DraggingOutsideCancels = true;
    [Stored] public Camera? AssignedCamera;
    [Stored] public bool HandleMutipleTouch = true, CancelPreviousTouches = true;
    [Stored] public Vector2 DragDeltaTolerance = new(10, 10);                               // distance at which a touch becomes a scroll
    [Stored] public float TouchFactor = 1;

    public Vector3 OffSet, ScreenPoint, LastTouchedPosition;
    public TouchableComponent? TouchComponent;
    protected Vector3 DragPositionOffset;
    protected ScrollTouchStates _touchState;
    protected ScrollTouchSubStates _touchSubState;

    public Vector3 DragPositionOffSet { get => DragPositionOffset; set => DragPositionOffset = value; }
    public ScrollTouchStates TouchState { get => _touchState; set => _touchState = value; }
    public ScrollTouchSubStates TouchSubState { get => _touchSubState; set => _touchSubState = value; }

    protected override void OnCreated()
    {
        if (ScrollItemController != null) RegisterObserver(ScrollItemController);
    }

    protected override void OnFirstFrame()
    {
        if (AssignedCamera == null) AssignedCamera = CameraManager.Instance.GUICamera;
        RegisterTouchComponent();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        UnregisterTouchComponent();
        (ScrollItemController, AssignedCamera) = (null, null);
    }

    public virtual void RegisterTouchComponent()
    {
        TouchComponent = new(this);
        TouchComponent.RegisterTouchComponent(ScrollItemController != null ? ScrollItemController.TouchPriority : TouchPriority.Interface6);
        var handler = TouchComponent.TouchHandler;
        handler.SwallowsTouches = false;
        handler.HandleMultipleTouch = HandleMutipleTouch;
        handler.ShouldCancelPreviousTouches = CancelPreviousTouches;
    }

    public virtual void UnregisterTouchComponent()
    {
        TouchComponent?.UnregisterTouchComponent();
        TouchComponent = null;
    }

    public void CancelTouches() => TouchComponent?.TouchHandler.CancelAllTouches();

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (ScrollItemController is not { } tray || tray.IsItemContainerDragged || tray.ItemContainers.Count == 0 || AssignedCamera == null)
            return false;
        (_touchState, _touchSubState) = (ScrollTouchStates.TouchStart, ScrollTouchSubStates.TouchFail);
        LastTouchedPosition = AssignedCamera.ScreenToWorld(new(touch.Position, 0));
        DragPositionOffset = Node.Position;
        ScreenPoint = AssignedCamera.WorldToScreen(Node.Position);
        OffSet = Node.Position - AssignedCamera.ScreenToWorld(new(touch.Position, ScreenPoint.Z));
        return tray.OnTouchStart(this);
    }

    public virtual void OnTouchMoved(TouchEvent touch)
    {
        if (ScrollItemController is { IsItemContainerDragged: true } busy)
        {
            _touchSubState = ScrollTouchSubStates.TouchFail;
            busy.OnTouchMoved(this);
            return;
        }
        if (AssignedCamera == null) return;
        var finger = AssignedCamera.ScreenToWorld(new(touch.Position, 0));
        var position = OffSet + LastTouchedPosition + (AssignedCamera.ScreenToWorld(new(touch.Position, ScreenPoint.Z)) - LastTouchedPosition) * TouchFactor;
        DragPositionOffset = position with { Z = Node.Position.Z };

        if (ScrollItemController is not { } tray || _touchSubState == ScrollTouchSubStates.TouchOutside) return;
        if (DraggingOutsideCancels && !IsTouchInsideCollider(touch)) _touchSubState = ScrollTouchSubStates.TouchOutside;
        else
        {
            var offset = finger - LastTouchedPosition;
            if ((tray.IsVertical ? offset.Normalized().Y : offset.Normalized().X) == 0) return;
            if (new Vector2(offset.X, offset.Y).Length() <= (tray.IsVertical ? DragDeltaTolerance.Y : DragDeltaTolerance.X)) return;
            (_touchState, _touchSubState) = (ScrollTouchStates.TouchMove, ScrollTouchSubStates.TouchScroll);
        }
        tray.OnTouchMoved(this);
    }

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        _touchState = ScrollTouchStates.TouchEnd;
        ScrollItemController?.OnTouchEnd(this);
        (_touchState, _touchSubState) = (ScrollTouchStates.TouchFail, ScrollTouchSubStates.TouchFail);
    }

    /// <summary>Checks only across the scroll axis, because a drag may leave the tray at its ends.</summary>
    public virtual bool IsTouchInsideCollider(TouchEvent touch)
    {
        if (Node.Get<Collider>() is not { } collider || AssignedCamera == null) return true;
        Vector3 min = AssignedCamera.WorldToScreen(collider.Bounds.Min), max = AssignedCamera.WorldToScreen(collider.Bounds.Max);
        return ScrollItemController is { IsVertical: true }
            ? touch.Position.X >= min.X && touch.Position.X <= max.X
            : touch.Position.Y >= min.Y && touch.Position.Y <= max.Y;
    }
}
