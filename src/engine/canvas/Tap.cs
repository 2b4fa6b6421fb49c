namespace Engine.Canvases;

/// <summary>Hears of taps on the graphics of its node and of those below that have no listener of their own:
/// enter, down, drags, up, click (when it is released where it was pressed), leave.</summary>
public interface ITaps
{
    bool TakesDrags => false;

    /// <summary>Whether a movement to the side is for it, though the list below it takes drags.</summary>
    bool TakesPush(Tap tap) => false;

    void OnEnter(Tap tap) { }
    void OnLeave(Tap tap) { }
    void OnDown(Tap tap) { }
    void OnUp(Tap tap) { }
    void OnClick(Tap tap) { }
    void OnDragBegun(Tap tap) { }
    void OnDrag(Tap tap) { }
    void OnDragEnded(Tap tap) { }
    void OnSelected(bool on) { }
    void OnSubmit() { }
}

/// <summary>A finger or the mouse, in pixels of the window.</summary>
public sealed class Tap
{
    internal Tap(int finger) => Finger = finger;

    internal Vector2 From, Last;
    internal bool IsOn, IsMeant, HasPulled;
    internal Graphic? Target;
    internal ITaps? Over, Pressed, Dragged;

    public Vector2 Position { get; internal set; }
    public bool IsDragging { get; internal set; }
    public int Finger { get; }

    internal void LetGo()
    {
        IsOn = IsDragging = false;
        Pressed = Dragged = null;
    }

    /// <summary>Where it is on a node's own plane.</summary>
    public Vector3? On(Node node)
    {
        for (var it = node; it is not null; it = it.Parent)
            if (it.Get<Canvas>() is { } canvas && !canvas.IsInner) return Painting.Point(node, canvas.RayAt(Position));
        return null;
    }
}
