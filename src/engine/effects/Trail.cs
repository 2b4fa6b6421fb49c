namespace Engine;

/// <summary>The trail that a moving node leaves behind for a while.</summary>
public sealed class Trail : Renderer
{
    const int MaxPoints = 256;
    readonly (Vector3 position, float born)[] points = new (Vector3, float)[MaxPoints];
    int first, count;
    Bounds bounds;

    public float Lifetime = 1, Width = 0.5f;
    public float EndWidth;                           // at the oldest end
    public bool IsEmitting = true;
    public Gradient? Colors;                         // from the node to the oldest end

    public void Clear() => count = 0;

    internal static readonly LiveList<Trail> LiveTrails = new();
    internal override void Activate()
    {
        base.Activate();
        LiveTrails.Add(this);
        Clear();
    }
    internal override void Deactivate()
    {
        base.Deactivate();
        LiveTrails.Remove(this);
    }

    internal static void StepAll()
    {
        foreach (var trail in LiveTrails.Items) trail?.Step();
    }

    void Step()
    {
        while (count > 0 && Time.Now - points[first].born > Lifetime) { first = (first + 1) % MaxPoints; count--; }
        var current = Node.Position;
        if (IsEmitting && (count == 0 || Vector3.DistanceSquared(points[(first + count - 1) % MaxPoints].position, current) > Width * Width * 0.01f + 1e-8f))
        {
            if (count == MaxPoints) { first = (first + 1) % MaxPoints; count--; }
            points[(first + count++) % MaxPoints] = (current, Time.Now);
        }
        Vector3 low = current, high = current;
        for (int i = 0; i < count; i++)
        {
            var p = points[(first + i) % MaxPoints].position;
            low = Vector3.Min(low, p);
            high = Vector3.Max(high, p);
        }
        bounds = new((low + high) / 2, high - low + new Vector3(Width));
    }

    private protected override Bounds ComputeBounds() => count > 0 ? bounds : new(Node.Position, default);

    private protected override Material FallbackMaterial => Ribbon.FallbackMaterial;

    internal override void Collect(DrawList list)
    {
        if (count > 0 && list.IsVisible(bounds)) list.Add(this, null, 0, 0, SharedMaterial ?? FallbackMaterial, Matrix4x4.Identity, bounds.Center);
    }

    internal override void WriteVertices(DynamicBatch batch, View view, int part)
    {
        Span<Ribbon.Point> knots = stackalloc Ribbon.Point[count + 1];
        int n = 0;
        if (IsEmitting) knots[n++] = PointAt(Node.Position, 0);
        for (int i = count - 1; i >= 0; i--)
        {
            var (position, born) = points[(first + i) % MaxPoints];
            if (n == 1 && IsEmitting && Vector3.DistanceSquared(position, knots[0].Position) < 1e-8f) continue;
            knots[n++] = PointAt(position, Math.Clamp((Time.Now - born) / MathF.Max(Lifetime, 1e-4f), 0, 1));
        }
        Ribbon.Write(batch, view, knots[..n]);
    }

    Ribbon.Point PointAt(Vector3 position, float age) => new(position, Width + (EndWidth - Width) * age, Colors?.Evaluate(age) ?? new Color(1, 1, 1, 1 - age));
}
