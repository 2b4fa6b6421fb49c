namespace Engine;

/// <summary>Rendering of particles and their trails.</summary>
public sealed partial class Particles
{
    const int TrailPointCount = 10;
    static Material? fallbackMaterial;
    Vector3[] trailPoints = [];                      // the latest positions of each particle, newest first
    float[] trailPointAges = [];

    private protected override Bounds ComputeBounds() =>
        count == 0 ? new(Node.Position, default) : InWorldSpace ? bounds : TransformBounds(bounds, Node.ToWorldMatrix);

    private protected override Material FallbackMaterial =>
        fallbackMaterial is { Exists: true } ? fallbackMaterial : fallbackMaterial = new(Shader.Find("particles")!);

    internal override void Collect(DrawList list)
    {
        if (count == 0) return;
        var box = ComputeBounds();
        if (TrailMaterial is not null) box.Size += new Vector3(TrailLifetime * 20);
        if (!list.IsVisible(box)) return;
        if (TrailMaterial.IfExists() is { } trailMaterial) list.Add(this, null, 1, 0, trailMaterial, Matrix4x4.Identity, box.Center);
        list.Add(this, null, 0, 0, SharedMaterial ?? FallbackMaterial, Matrix4x4.Identity, box.Center);
    }

    internal override void WriteVertices(DynamicBatch batch, View view, int part)
    {
        var matrix = InWorldSpace ? Matrix4x4.Identity : Node.ToWorldMatrix;
        float scale = InWorldSpace ? 1 : new Vector3(matrix.M11, matrix.M12, matrix.M13).Length();
        if (part == 1) { WriteTrails(batch, view, matrix, scale); return; }
        for (int i = 0; i < count; i++)
        {
            ref var p = ref particles[i];
            float age = 1 - p.TimeLeft / p.Lifetime, half = p.Size * scale / 2;
            if (SizeOverLifetime != null) half *= SizeOverLifetime.Evaluate(age);
            var color = ColorOf(p, age);
            if (half <= 0 || color.A == 0) continue;
            var at = Vector3.Transform(p.Position, matrix);
            Vector3 x, y;
            if (IsStretched)
            {
                // aligned along its own view ray: what rushes past the viewer runs toward the vanishing point
                Vector3 velocity = Vector3.TransformNormal(p.Velocity + Velocity, matrix), ray = view.IsOrthographic ? view.Forward : (at - view.Eye).Normalized();
                y = (velocity - ray * Vector3.Dot(velocity, ray)).Normalized();
                if (y.LengthSquared() == 0) y = view.Up;
                x = Vector3.Cross(y, ray) * half;
                y *= half * StretchLength;
            }
            else
            {
                var (sin, cos) = MathF.SinCos(p.Angle * MathF.PI / 180);
                x = (view.Right * cos + view.Up * sin) * half;
                y = (view.Up * cos - view.Right * sin) * half;
            }
            batch.AddQuad(new(at - x - y, -view.Forward, color, new(0, 0)), new(at - x + y, -view.Forward, color, new(0, 1)),
                new(at + x + y, -view.Forward, color, new(1, 1)), new(at + x - y, -view.Forward, color, new(1, 0)));
        }
    }

    Color32 ColorOf(in Particle p, float age)
    {
        if (ColorOverLifetime == null) return p.Color;
        var c = ColorOverLifetime.Evaluate(age);
        return new((byte)(p.Color.R * c.R), (byte)(p.Color.G * c.G), (byte)(p.Color.B * c.B), (byte)(p.Color.A * c.A));
    }

    void BeginTrail(int i, Vector3 position)
    {
        if (trailPointAges.Length < particles.Length)
        {
            Array.Resize(ref trailPoints, particles.Length * TrailPointCount);
            Array.Resize(ref trailPointAges, particles.Length);
        }
        trailPoints.AsSpan(i * TrailPointCount, TrailPointCount).Fill(position);
        trailPointAges[i] = 0;
    }

    void MoveTrail(int from, int to)
    {
        if (from >= trailPointAges.Length) return;
        trailPoints.AsSpan(from * TrailPointCount, TrailPointCount).CopyTo(trailPoints.AsSpan(to * TrailPointCount));
        trailPointAges[to] = trailPointAges[from];
    }

    void UpdateTrail(int i, Vector3 position, float delta)
    {
        if (i >= trailPointAges.Length) BeginTrail(i, position);
        var trail = trailPoints.AsSpan(i * TrailPointCount, TrailPointCount);
        trailPointAges[i] += delta;
        if (trailPointAges[i] >= TrailLifetime / TrailPointCount)
        {
            trailPointAges[i] = 0;
            trail[..^1].CopyTo(trail[1..]);
        }
        trail[0] = position;
    }

    void WriteTrails(DynamicBatch batch, View view, in Matrix4x4 matrix, float scale)
    {
        Span<Ribbon.Point> knots = stackalloc Ribbon.Point[TrailPointCount];
        for (int i = 0; i < count && i < trailPointAges.Length; i++)
        {
            ref var p = ref particles[i];
            var color = ColorOf(p, 1 - p.TimeLeft / p.Lifetime);
            for (int k = 0; k < TrailPointCount; k++)
            {
                float taper = 1 - k / (TrailPointCount - 1f);
                knots[k] = new(Vector3.Transform(trailPoints[i * TrailPointCount + k], matrix), p.Size * scale * taper, color with { A = (byte)(color.A * taper) });
            }
            Ribbon.Write(batch, view, knots);
        }
    }
}
