namespace Engine;

/// <summary>A jagged spark between two nodes, gone after a moment.</summary>
public sealed class LightningBolt : Renderer
{
    const int PointCount = 14;
    const float Jitter = 0.09f;                      // of the distance between the ends
    static uint strikes;
    float endTime = -1;
    uint seed;

    public Node? From, To;
    public float Duration = 0.1f;
    public float Width = 0.12f;
    public Color Color = new(0.86f, 0.8f, 1);

    public void Strike()
    {
        endTime = Time.Now + Duration;
        seed = ++strikes * 2654435761;
    }

    bool IsStriking => Time.Now < endTime && From.IfExists() is not null && To.IfExists() is not null;

    private protected override Bounds ComputeBounds()
    {
        if (!IsStriking) return new(Node.Position, default);
        Vector3 a = From!.Position, b = To!.Position;
        return new((a + b) / 2, Vector3.Abs(a - b) + new Vector3(Vector3.Distance(a, b) * Jitter * 2 + Width));
    }

    private protected override Material FallbackMaterial => Ribbon.FallbackMaterial;

    internal override void Collect(DrawList list)
    {
        if (!IsStriking) return;
        var box = ComputeBounds();
        if (list.IsVisible(box)) list.Add(this, null, 0, 0, SharedMaterial ?? FallbackMaterial, Matrix4x4.Identity, box.Center);
    }

    internal override void WriteVertices(DynamicBatch batch, View view, int part)
    {
        Vector3 a = From!.Position, b = To!.Position;
        float jitter = Vector3.Distance(a, b) * Jitter;
        Span<Ribbon.Point> knots = stackalloc Ribbon.Point[PointCount];
        uint r = seed;
        for (int i = 0; i < PointCount; i++)
        {
            float t = i / (PointCount - 1f), free = 4 * t * (1 - t);  // the ends stay where they are
            var offset = new Vector3(Next(ref r), Next(ref r), Next(ref r)) * (jitter * MathF.Min(1, free * 1.5f));
            knots[i] = new(Vector3.Lerp(a, b, t) + offset, Width * (1.2f - t * 0.6f), Color);
        }
        Ribbon.Write(batch, view, knots);
    }

    static float Next(ref uint state)
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return (state >> 8) / 8388608f - 1;
    }
}
