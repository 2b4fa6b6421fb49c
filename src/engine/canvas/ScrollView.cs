namespace Engine.Canvases;

/// <summary>Moves its content behind a window: by finger, wheel or in code. It coasts on and stops at the ends.</summary>
public class ScrollView : Component, ITaps
{
    const float Slowing = 5, WheelStep = 60;
    const float Rest = 0.15f;                        // seconds: whoever held still so long flings nothing
    Vector2 speed, last;
    double movedAt;
    Tap? hand;                                       // the list cannot follow two

    public ScrollView() => Node?.NeedRect();

    public Node? Content;
    public bool IsHorizontal, IsVertical = true;
    public Signal<Vector2> Changed = new();

    /// <summary>0 to 1; 1 is the top and the right end.</summary>
    public Vector2 Position
    {
        get
        {
            if (Ends() is not var (low, high)) return Vector2.One;
            var at = Place;
            return new(Part(at.X, high.X, low.X), Part(at.Y, high.Y, low.Y));
        }
        set
        {
            if (Ends() is not var (low, high)) return;
            var part = Vector2.Clamp(value, Vector2.Zero, Vector2.One);
            speed = default;
            Put(high + (low - high) * part, low, high);
        }
    }

    static float Part(float at, float from, float to) => MathF.Abs(to - from) < 1e-3f ? 1 : Math.Clamp((at - from) / (to - from), 0, 1);

    // The lower left corner of the content in the window.
    Vector2 Place
    {
        get
        {
            var it = Content!;
            return new Vector2(it.LocalPosition.X, it.LocalPosition.Y) - it.Rect!.Pivot * it.Rect.Size;
        }
    }

    (Vector2 low, Vector2 high)? Ends()
    {
        if (Content.IfExists() is not { Rect: { } inner, Parent.Rect: { } view }) return null;
        var area = view.Area;
        Vector2 from = new(area.X, area.Y), free = new Vector2(area.Width, area.Height) - inner.Size;
        // what is smaller than the window stays at its upper left
        return (from + new Vector2(MathF.Min(free.X, 0), free.Y), from + new Vector2(0, MathF.Max(free.Y, 0)));
    }

    void Put(Vector2 corner, Vector2 low, Vector2 high)
    {
        var it = Content!;
        var now = Place;
        var to = Vector2.Clamp(corner, low, high);
        if (!IsHorizontal) to.X = now.X;
        if (!IsVertical) to.Y = now.Y;
        if (to.Equals(now)) return;
        it.LocalPosition += new Vector3(to - now, 0);
        TapSystem.Scrolled();
        Changed.Fire(Position);
    }

    void Move(Vector2 by)
    {
        if (Ends() is not var (low, high)) return;
        Put(Place + by, low, high);
    }

    public bool TakesDrags => true;
    public void OnDragBegun(Tap tap)
    {
        hand = tap;
        speed = default;
        last = Point(tap);
    }

    public void OnDrag(Tap tap)
    {
        if (hand is null) OnDragBegun(tap);
        if (tap != hand) return;
        movedAt = Time.WallClock;
        var now = Point(tap);
        var step = now - last;
        last = now;
        Move(step);
        if (Time.RealDelta > 0) speed = Vector2.Lerp(speed, step / Time.RealDelta, 0.4f);
    }

    public void OnDragEnded(Tap tap)
    {
        if (tap != hand) return;
        hand = null;
        if (Time.WallClock - movedAt > Rest) speed = default;
    }

    public void OnDown(Tap tap) => speed = default;
    public void OnWheel(float notches) => Move(new(0, -notches * WheelStep));

    Vector2 Point(Tap tap) => tap.On(Node) is { } point ? new(point.X, point.Y) : last;

    protected override void OnLateFrame()
    {
        if (hand is not null || Ends() is not var (low, high)) return;
        // contents grow and shrink
        var at = Place;
        if (speed.LengthSquared() > 100)
        {
            at += speed * Time.RealDelta;
            speed *= MathF.Exp(-Slowing * Time.RealDelta);
        }
        else speed = default;
        Put(at, low, high);
    }
}

/// <summary>What is below is seen only inside of this rectangle.</summary>
public class Window : Component
{
    const int Steps = 8;                             // of a round corner
    readonly Sheet sheet = new();

    public Window() => Node?.NeedRect();

    public bool IsRounded;
    public float Radius = 24;

    internal Sheet Outline(Sheet? outer)
    {
        var a = Node.Rect!.Area;
        sheet.Outer = outer;
        sheet.Normal = -new Vector3(Node.ToWorldMatrix.M31, Node.ToWorldMatrix.M32, Node.ToWorldMatrix.M33).Unit();
        float r = IsRounded ? MathF.Min(Radius, MathF.Min(a.Width, a.Height) / 2) : 0;
        int count = r > 0 ? 4 * (Steps + 1) : 4;
        if (sheet.Edge.Length != count) sheet.Edge = new Vector3[count];
        for (int i = 0; i < count; i++)
        {
            int corner = i * 4 / count;              // bottom left, top left, top right, bottom right
            float x = corner < 2 ? a.X + r : a.X + a.Width - r, y = corner is 0 or 3 ? a.Y + r : a.Y + a.Height - r;
            if (r > 0)
            {
                var (sin, cos) = MathF.SinCos((corner + i % (Steps + 1) / (float)Steps) * MathF.PI / 2);
                x -= r * sin;
                y -= r * cos;
            }
            sheet.Edge[i] = Node.ToWorld(new(x, y, 0));
        }
        return sheet;
    }
}
