namespace Vorel.TouchInput.Components;

public enum DragAxis { XAxis, YAxis, ZAxis, XyAxis, XzAxis, YzAxis, AllAxis }

/// <summary>Moves its owner with the finger, along the chosen axes.</summary>
public class DraggableComponent : BaseTouchComponent
{
    Vector3 _offSet, _screenPoint;

    public ITouchable DraggableObj { get; }
    public Camera? AssignedCamera { get; set; }
    public DragAxis Axis { get; set; } = DragAxis.AllAxis;

    public DraggableComponent(ITouchable owner) : this(owner, Camera.Main) { }

    public DraggableComponent(ITouchable owner, Camera? camera) : base(owner)
    {
        DraggableObj = owner;
        AssignedCamera = camera;
        TouchHandler.SwallowsTouches = true;
    }

    public override bool FingerBegin(TouchEvent touch)
    {
        var node = Owner;
        if (TouchHandler.ClaimedTouches.Count > 0 || DraggableObj is null || node == null || AssignedCamera == null) return false;
        if (!DraggableObj.OnTouchBegan(touch)) return false;
        _screenPoint = AssignedCamera.WorldToScreen(node.Position);
        _offSet = node.Position - ScreenToWorld(touch.Position) * Mask;
        return true;
    }

    public override void FingerMove(TouchEvent touch)
    {
        SetPosition(new Vector3(touch.Position, 0));
        DraggableObj.OnTouchMoved(touch);
    }

    public override void FingerEnd(TouchEvent touch) => DraggableObj.OnTouchEnded(touch);
    public override void FingerCancel(TouchEvent touch) => DraggableObj.OnTouchEnded(touch);

    public void SetPosition(Vector3 screenPoint)
    {
        var node = Owner;
        if (node != null && AssignedCamera != null) node.Position = _offSet + ScreenToWorld(new(screenPoint.X, screenPoint.Y)) * Mask;
    }

    Vector3 ScreenToWorld(Vector2 position) => AssignedCamera!.ScreenToWorld(new Vector3(position, _screenPoint.Z));

    // 1 on each axis that moves.
    Vector3 Mask => Axis switch
    {
        DragAxis.XAxis => new(1, 0, 0),
        DragAxis.YAxis => new(0, 1, 0),
        DragAxis.ZAxis => new(0, 0, 1),
        DragAxis.XyAxis => new(1, 1, 0),
        DragAxis.XzAxis => new(1, 0, 1),
        DragAxis.YzAxis => new(0, 1, 1),
        _ => Vector3.One,
    };
}
