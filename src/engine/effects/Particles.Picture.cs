namespace Engine;

/// <summary>How particles and their tails look.</summary>
public sealed partial class Particles
{
    const int TailKnots = 10;
    static Material? plain;
    Vector3[] tails = [];                            // the latest places of each particle, newest first
    float[] tailAges = [];

    private protected override Bounds Spread() => count == 0 ? new(Node.Position, default) : InWorld ? box : Moved(box, Node.ToWorldMatrix);

    private protected override Material Usual => plain is { Exists: true } ? plain : plain = new(Shader.Find("particles")!);

    internal override void Collect(DrawList list)
    {
        if (count == 0) return;
        var seen = Spread();
        if (TrailMaterial is not null) seen.Size += new Vector3(TrailLife * 20);
        if (!list.Sees(seen)) return;
        if (TrailMaterial.IfExists() is { } tail) list.Add(this, null, 1, 0, tail, Matrix4x4.Identity, seen.Center);
        list.Add(this, null, 0, 0, SharedMaterial ?? Usual, Matrix4x4.Identity, seen.Center);
    }

    internal override void Write(Soup soup, View view, int part)
    {
        var place = InWorld ? Matrix4x4.Identity : Node.ToWorldMatrix;
        float scale = InWorld ? 1 : new Vector3(place.M11, place.M12, place.M13).Length();
        if (part == 1) { WriteTails(soup, view, place, scale); return; }
        for (int i = 0; i < count; i++)
        {
            ref var p = ref all[i];
            float age = 1 - p.Left / p.Lifetime, half = p.Size * scale / 2;
            if (SizeOverLife != null) half *= SizeOverLife.At(age);
            var color = ColorOf(p, age);
            if (half <= 0 || color.A == 0) continue;
            var at = Vector3.Transform(p.Position, place);
            Vector3 x, y;
            if (IsStretched)
            {
                // seen along its own ray: what rushes past the viewer runs toward the vanishing point
                Vector3 way = Vector3.TransformNormal(p.Velocity + Velocity, place), ray = view.IsFlat ? view.Ahead : (at - view.Eye).Unit();
                y = (way - ray * Vector3.Dot(way, ray)).Unit();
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
            soup.Quad(new(at - x - y, -view.Ahead, color, new(0, 0)), new(at - x + y, -view.Ahead, color, new(0, 1)),
                new(at + x + y, -view.Ahead, color, new(1, 1)), new(at + x - y, -view.Ahead, color, new(1, 0)));
        }
    }

    Color32 ColorOf(in Particle p, float age)
    {
        if (ColorOverLife == null) return p.Color;
        var c = ColorOverLife.At(age);
        return new((byte)(p.Color.R * c.R), (byte)(p.Color.G * c.G), (byte)(p.Color.B * c.B), (byte)(p.Color.A * c.A));
    }

    void BeginTail(int i, Vector3 place)
    {
        if (tailAges.Length < all.Length)
        {
            Array.Resize(ref tails, all.Length * TailKnots);
            Array.Resize(ref tailAges, all.Length);
        }
        tails.AsSpan(i * TailKnots, TailKnots).Fill(place);
        tailAges[i] = 0;
    }

    void MoveTail(int from, int to)
    {
        if (from >= tailAges.Length) return;
        tails.AsSpan(from * TailKnots, TailKnots).CopyTo(tails.AsSpan(to * TailKnots));
        tailAges[to] = tailAges[from];
    }

    void Draw(int i, Vector3 place, float delta)
    {
        if (i >= tailAges.Length) BeginTail(i, place);
        var tail = tails.AsSpan(i * TailKnots, TailKnots);
        tailAges[i] += delta;
        if (tailAges[i] >= TrailLife / TailKnots)
        {
            tailAges[i] = 0;
            tail[..^1].CopyTo(tail[1..]);
        }
        tail[0] = place;
    }

    void WriteTails(Soup soup, View view, in Matrix4x4 place, float scale)
    {
        Span<Strip.Knot> knots = stackalloc Strip.Knot[TailKnots];
        for (int i = 0; i < count && i < tailAges.Length; i++)
        {
            ref var p = ref all[i];
            var color = ColorOf(p, 1 - p.Left / p.Lifetime);
            for (int k = 0; k < TailKnots; k++)
            {
                float left = 1 - k / (TailKnots - 1f);
                knots[k] = new(Vector3.Transform(tails[i * TailKnots + k], place), p.Size * scale * left, color with { A = (byte)(color.A * left) });
            }
            Strip.Write(soup, view, knots);
        }
    }
}
