namespace Velmora.Stage;

/// <summary>Long forms along a curve: lofts and leaves.</summary>
public sealed partial class Shape
{
    /// <summary>A tapering tube: hair locks, trunks, vines, horns. With flat below 1 it becomes a band that stays broad along `wide`
    /// (flat0 = at the root, wideAt = turning on its way). open0 is the openness at the root; edge darkens the two rims.</summary>
    public Shape Loft(Vector3[] path, Func<float, float> radius, Func<float, Vector3> ink,
        int segments = 7, int sides = 6, float flat = 1, Vector3? wide = null,
        Func<float, Hold>? hold = null, float open0 = 0.55f, Func<float, float>? sway = null,
        float flat0 = -1, Func<float, Vector3>? wideAt = null, float edge = 0)
    {
        int first = Corners.Count;
        var span = path[^1] - path[0];
        var broad = wide ?? (MathF.Abs(span.X) > 0.7f * span.Length() ? Vector3.UnitZ : Vector3.UnitX);
        var before = HoldAt;
        for (int i = 0; i <= segments; i++)
        {
            float t = i / (float)segments;
            Vector3 at = Bend(path, t), ahead = Heading(path, t);
            if (wideAt != null) broad = wideAt(t);
            var side = Vector3.Normalize(broad - ahead * Vector3.Dot(broad, ahead));
            var up = Vector3.Cross(side, ahead);
            float r = MathF.Max(radius(t), 0.0005f), thin = flat0 < 0 ? flat : Mix(flat0, flat, Smooth(0.10f, 0.45f, t));
            if (hold != null)
            {
                var held = hold(t);
                HoldAt = _ => held;
            }
            for (int k = 0; k < sides; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
                var rim = Vector3.One - new Vector3(0.5f, 1, 1.1f) * edge * cos * cos;
                Add(at + (side * cos + up * sin * thin) * r, Vector3.Normalize(side * cos * thin + up * sin + ahead * 0.0001f), ink(t) * rim,
                    Mix(open0, 1, MathF.Min(1, t * 2.2f)), sway?.Invoke(t) ?? -1);
            }
        }
        HoldAt = before;
        for (int i = 0; i < segments; i++)
            for (int k = 0; k < sides; k++)
            {
                int a = first + i * sides, b = a + sides, next = (k + 1) % sides;
                Quad(a + k, b + k, b + next, a + next);
            }
        return this;
    }

    /// <summary>A leaf, petal, feather or blade: a strip along a curve, slightly folded, seen from both sides.</summary>
    public Shape Leaf(Vector3[] path, Vector3 side, Func<float, float> width, Func<float, Vector3> ink, int segments = 4, float fold = 0.25f,
        float sway0 = 0, float sway1 = 0, bool both = true)
    {
        side = Vector3.Normalize(side);
        for (int face = 1; face >= (both ? -1 : 1); face -= 2)
        {
            int first = Corners.Count;
            for (int i = 0; i <= segments; i++)
            {
                float t = i / (float)segments, w = width(t), sway = Mix(sway0, sway1, t);
                var at = Bend(path, t);
                var normal = Vector3.Normalize(Vector3.Cross(Heading(path, t, 0.03f), side)) * face;
                var lift = normal * face * w * fold;
                var c = ink(t);
                Add(at - side * w + lift, Vector3.Normalize(normal + side * fold * face), c, 1, sway);
                Add(at, normal, c * 0.9f, 1, sway);
                Add(at + side * w + lift, Vector3.Normalize(normal - side * fold * face), c, 1, sway);
            }
            for (int i = 0; i < segments; i++)
                for (int k = 0; k < 2; k++)
                {
                    int a = first + i * 3 + k;
                    if (face > 0) Quad(a, a + 3, a + 4, a + 1);
                    else Quad(a, a + 1, a + 4, a + 3);
                }
        }
        return this;
    }

    /// <summary>Leaf points that grow out of the surface like strokes of a brush: at the root in its very colour, lighter at the tip. One triangle each.
    /// down: how many hang; slim: half width against length (below 0.15 = straw); bloom: share of white tips;
    /// lowest: how far the surface may look down, where points would be thorns before the sky.</summary>
    public Shape Fluff(int count, float size, float bright = 1.12f, int seed = 1, float down = 0, float slim = 0.36f, float bloom = 0, float lowest = -1)
    {
        int ground = Corners.Count;
        for (int i = 0; i < count; i++)
        {
            var root = Corners[(int)(Hash(i * 31 + seed) * ground)];
            float Chance(int k) => Hash(i * 17 + k + seed) - 0.5f;
            var n = root.Normal;
            if (n.Y < lowest) continue;
            var side = Vector3.Normalize(Vector3.Cross(n, V(Chance(1) * 0.6f, 1, Chance(3) * 0.6f)));
            var ahead = Vector3.Normalize(n * (0.42f + 0.3f * Chance(5))
                + Vector3.Cross(side, n) * (Chance(2) > down ? 0.8f : -0.8f) + side * Chance(6) * 1.2f);
            float length = size * (1 + Chance(5) * 0.9f);
            var ink = slim < 0.15f ? root.Ink * (0.86f + 0.4f * Hash(i * 3 + seed)) : root.Ink;      // every stalk of straw has its own brightness
            var tip = Mix(ink * (bright + Chance(4) * 0.12f), Vector3.One, Hash(i * 5 + seed) < bloom ? 0.55f : 0);
            var at = root.Place - n * length * 0.06f + side * Chance(7) * length;
            side = Vector3.Normalize(Vector3.Cross(ahead, n));
            int first = Corners.Count;
            Corners.Add(root with { Place = at - side * length * slim, Ink = ink });
            Corners.Add(root with
                { Place = at + ahead * length, Ink = tip, Normal = Vector3.Normalize(n + ahead * 0.25f), Open = MathF.Min(1, root.Open + 0.15f) });
            Corners.Add(root with { Place = at + side * length * slim, Ink = ink });
            Triangle(first, first + 1, first + 2);
        }
        return this;
    }
}
