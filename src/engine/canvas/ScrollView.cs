namespace Engine.Canvases;

/// <summary>Scrolls its content by finger, wheel or code. Has inertia and stops at the ends.</summary>
public class ScrollView : Component, IPointerListener
{
    const float Damping = 5, WheelStep = 60;
    const float HoldTime = 0.15f;                    // seconds: no inertia if the finger has rested this long
    Vector2 velocity, lastPoint;
    double movedAt;
    Pointer? dragging;                               // one pointer at a time

    public ScrollView() => Node?.GetOrAddRect();

    public Node? Content;
    public bool IsHorizontal, IsVertical = true;
    public Signal<Vector2> Changed = new();

    /// <summary>0 to 1; 1 is the top and the right end.</summary>
    public Vector2 Position
    {
        get
        {
            if (GetScrollRange() is not var (low, high)) return Vector2.One;
            var at = ContentPosition;
            return new(InverseLerp(at.X, high.X, low.X), InverseLerp(at.Y, high.Y, low.Y));
        }
        set
        {
            if (GetScrollRange() is not var (low, high)) return;
            var ratio = Vector2.Clamp(value, Vector2.Zero, Vector2.One);
            velocity = default;
            ScrollTo(high + (low - high) * ratio, low, high);
        }
    }

    static float InverseLerp(float at, float from, float to) => MathF.Abs(to - from) < 1e-3f ? 1 : Math.Clamp((at - from) / (to - from), 0, 1);

    // Lower left corner of the content, in the viewport's space.
    Vector2 ContentPosition
    {
        get
        {
            var it = Content!;
            return new Vector2(it.LocalPosition.X, it.LocalPosition.Y) - it.Rect!.Pivot * it.Rect.Size;
        }
    }

    (Vector2 low, Vector2 high)? GetScrollRange()
    {
        if (Content.IfExists() is not { Rect: { } inner, Parent.Rect: { } view }) return null;
        var area = view.LocalBounds;
        Vector2 from = new(area.X, area.Y), free = new Vector2(area.Width, area.Height) - inner.Size;
        // content smaller than the viewport stays at its upper left
        return (from + new Vector2(MathF.Min(free.X, 0), free.Y), from + new Vector2(0, MathF.Max(free.Y, 0)));
    }

    void ScrollTo(Vector2 corner, Vector2 low, Vector2 high)
    {
        var it = Content!;
        var now = ContentPosition;
        var to = Vector2.Clamp(corner, low, high);
        if (!IsHorizontal) to.X = now.X;
        if (!IsVertical) to.Y = now.Y;
        if (to.Equals(now)) return;
        it.LocalPosition += new Vector3(to - now, 0);
        InputDispatcher.NoteScroll();
        Changed.Fire(Position);
    }

    void ScrollBy(Vector2 by)
    {
        if (GetScrollRange() is not var (low, high)) return;
        ScrollTo(ContentPosition + by, low, high);
    }

    public bool TakesDrags => true;
    public void OnDragBegun(Pointer pointer)
    {
        dragging = pointer;
        velocity = default;
        lastPoint = GetPoint(pointer);
    }

    public void OnDrag(Pointer pointer)
    {
        if (dragging is null) OnDragBegun(pointer);
        if (pointer != dragging) return;
        movedAt = Time.WallClock;
        var now = GetPoint(pointer);
        var step = now - lastPoint;
        lastPoint = now;
        ScrollBy(step);
        if (Time.RealDelta > 0) velocity = Vector2.Lerp(velocity, step / Time.RealDelta, 0.4f);
    }

    public void OnDragEnded(Pointer pointer)
    {
        if (pointer != dragging) return;
        dragging = null;
        if (Time.WallClock - movedAt > HoldTime) velocity = default;
    }

    public void OnDown(Pointer pointer) => velocity = default;
    public void OnWheel(float notches) => ScrollBy(new(0, -notches * WheelStep));

    Vector2 GetPoint(Pointer pointer) => pointer.GetPosition(Node) is { } point ? new(point.X, point.Y) : lastPoint;

    protected override void OnLateFrame()
    {
        if (dragging is not null || GetScrollRange() is not var (low, high)) return;
        // the content may have changed its size
        var at = ContentPosition;
        if (velocity.LengthSquared() > 100)
        {
            at += velocity * Time.RealDelta;
            velocity *= MathF.Exp(-Damping * Time.RealDelta);
        }
        else velocity = default;
        ScrollTo(at, low, high);
    }
}

/// <summary>Clips everything below it to this rectangle.</summary>
public class ClipRect : Component
{
    const int CornerSegments = 8;                    // per rounded corner
    readonly ClipPolygon polygon = new();

    public ClipRect() => Node?.GetOrAddRect();

    public bool IsRounded;
    public float CornerRadius = 24;

    internal ClipPolygon GetClipPolygon(ClipPolygon? outer)
    {
        var a = Node.Rect!.LocalBounds;
        polygon.Outer = outer;
        polygon.Normal = -new Vector3(Node.ToWorldMatrix.M31, Node.ToWorldMatrix.M32, Node.ToWorldMatrix.M33).Normalized();
        float r = IsRounded ? MathF.Min(CornerRadius, MathF.Min(a.Width, a.Height) / 2) : 0;
        int count = r > 0 ? 4 * (CornerSegments + 1) : 4;
        if (polygon.Points.Length != count) polygon.Points = new Vector3[count];
        for (int i = 0; i < count; i++)
        {
            int corner = i * 4 / count;              // bottom left, top left, top right, bottom right
            float x = corner < 2 ? a.X + r : a.X + a.Width - r, y = corner is 0 or 3 ? a.Y + r : a.Y + a.Height - r;
            if (r > 0)
            {
                var (sin, cos) = MathF.SinCos((corner + i % (CornerSegments + 1) / (float)CornerSegments) * MathF.PI / 2);
                x -= r * sin;
                y -= r * cos;
            }
            polygon.Points[i] = Node.ToWorld(new(x, y, 0));
        }
        return polygon;
    }
}
