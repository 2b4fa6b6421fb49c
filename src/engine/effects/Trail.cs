namespace Engine;

/// <summary>What a moving thing leaves behind for a while.</summary>
public sealed class Trail : Renderer
{
    const int Most = 256;
    readonly (Vector3 place, float born)[] points = new (Vector3, float)[Most];
    int first, count;
    Bounds box;

    public float Life = 1, Width = 0.5f;
    public float EndWidth;                           // of its oldest end
    public bool Emits = true;
    public Gradient? Colors;                         // from the thing to the end

    public void Clear() => count = 0;

    internal static readonly LiveList<Trail> Moving = new();
    internal override void WentLive()
    {
        base.WentLive();
        Moving.Add(this);
        Clear();
    }
    internal override void WentStill()
    {
        base.WentStill();
        Moving.Remove(this);
    }

    internal static void StepAll()
    {
        foreach (var trail in Moving.Items) trail?.Step();
    }

    void Step()
    {
        while (count > 0 && Time.Now - points[first].born > Life) { first = (first + 1) % Most; count--; }
        var now = Node.Position;
        if (Emits && (count == 0 || Vector3.DistanceSquared(points[(first + count - 1) % Most].place, now) > Width * Width * 0.01f + 1e-8f))
        {
            if (count == Most) { first = (first + 1) % Most; count--; }
            points[(first + count++) % Most] = (now, Time.Now);
        }
        Vector3 low = now, high = now;
        for (int i = 0; i < count; i++)
        {
            var p = points[(first + i) % Most].place;
            low = Vector3.Min(low, p);
            high = Vector3.Max(high, p);
        }
        box = new((low + high) / 2, high - low + new Vector3(Width));
    }

    private protected override Bounds Spread() => count > 0 ? box : new(Node.Position, default);

    private protected override Material Usual => Strip.Plain;

    internal override void Collect(DrawList list)
    {
        if (count > 0 && list.Sees(box)) list.Add(this, null, 0, 0, SharedMaterial ?? Usual, Matrix4x4.Identity, box.Center);
    }

    internal override void Write(Soup soup, View view, int part)
    {
        Span<Strip.Knot> knots = stackalloc Strip.Knot[count + 1];
        int n = 0;
        if (Emits) knots[n++] = Knot(Node.Position, 0);
        for (int i = count - 1; i >= 0; i--)
        {
            var (place, born) = points[(first + i) % Most];
            if (n == 1 && Emits && Vector3.DistanceSquared(place, knots[0].Place) < 1e-8f) continue;
            knots[n++] = Knot(place, Math.Clamp((Time.Now - born) / MathF.Max(Life, 1e-4f), 0, 1));
        }
        Strip.Write(soup, view, knots[..n]);
    }

    Strip.Knot Knot(Vector3 place, float age) => new(place, Width + (EndWidth - Width) * age, Colors?.At(age) ?? new Color(1, 1, 1, 1 - age));
}
