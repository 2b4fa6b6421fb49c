namespace Engine.Canvases;

/// <summary>Receives the pointer events of its node's graphics and of those below without a listener of their own:
/// enter, down, drags, up, click (if released where it was pressed), leave.</summary>
public interface IPointerListener
{
    bool TakesDrags => false;

    /// <summary>True if it takes a sideways movement, even inside a list that takes drags.</summary>
    bool TakesHorizontalDrag(Pointer pointer) => false;

    void OnEnter(Pointer pointer) { }
    void OnLeave(Pointer pointer) { }
    void OnDown(Pointer pointer) { }
    void OnUp(Pointer pointer) { }
    void OnClick(Pointer pointer) { }
    void OnDragBegun(Pointer pointer) { }
    void OnDrag(Pointer pointer) { }
    void OnDragEnded(Pointer pointer) { }
    void OnFocusChanged(bool on) { }
    void OnSubmit() { }
}

/// <summary>A finger or the mouse, in window pixels.</summary>
public sealed class Pointer
{
    internal Pointer(int finger) => Finger = finger;

    internal Vector2 StartPosition, LastPosition;
    internal bool IsDown, IsIntended, IsTapCanceled;
    internal Graphic? Target;
    internal IPointerListener? Hovered, Pressed, Dragged;

    public Vector2 Position { get; internal set; }
    public bool IsDragging { get; internal set; }
    public int Finger { get; }

    internal void Release()
    {
        IsDown = IsDragging = false;
        Pressed = Dragged = null;
    }

    /// <summary>Its position on a node's plane, in the node's own space.</summary>
    public Vector3? GetPosition(Node node)
    {
        for (var it = node; it is not null; it = it.Parent)
            if (it.Get<Canvas>() is { } canvas && !canvas.IsNested) return VisualTree.IntersectPlane(node, canvas.ScreenToRay(Position));
        return null;
    }
}
