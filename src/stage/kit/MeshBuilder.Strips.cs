namespace Velmora.Stage;

/// <summary>Long shapes along a curve: lofts and leaves.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>A tapering tube: hair locks, trunks, vines, horns. A thickness below 1 makes it a band that stays broad along wideAxis
    /// (rootThickness: at the root; wideAxisAt: changes along the path). rootOcclusion: as in Vertex, rising to 1; edgeDarkening: of both edges.</summary>
    public MeshBuilder Loft(Vector3[] path, Func<float, float> radius, Func<float, Vector3> colorAt,
        int segments = 7, int sides = 6, float thickness = 1, Vector3? wideAxis = null,
        Func<float, SkinWeights>? weightsAt = null, float rootOcclusion = 0.55f, Func<float, float>? sway = null,
        float rootThickness = -1, Func<float, Vector3>? wideAxisAt = null, float edgeDarkening = 0)
    {
        int first = Vertices.Count;
        var span = path[^1] - path[0];
        var currentAxis = wideAxis ?? (MathF.Abs(span.X) > 0.7f * span.Length() ? Vector3.UnitZ : Vector3.UnitX);
        var previousSkinAt = SkinAt;
        for (int i = 0; i <= segments; i++)
        {
            float t = i / (float)segments;
            Vector3 at = CatmullRom(path, t), tangent = Tangent(path, t);
            if (wideAxisAt != null) currentAxis = wideAxisAt(t);
            var side = Vector3.Normalize(currentAxis - tangent * Vector3.Dot(currentAxis, tangent));
            var up = Vector3.Cross(side, tangent);
            float r = MathF.Max(radius(t), 0.0005f), thin = rootThickness < 0 ? thickness : Mix(rootThickness, thickness, SmoothStep(0.10f, 0.45f, t));
            if (weightsAt != null)
            {
                var weights = weightsAt(t);
                SkinAt = _ => weights;
            }
            for (int k = 0; k < sides; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
                var edgeTint = Vector3.One - new Vector3(0.5f, 1, 1.1f) * edgeDarkening * cos * cos;
                AddVertex(at + (side * cos + up * sin * thin) * r, Vector3.Normalize(side * cos * thin + up * sin + tangent * 0.0001f), colorAt(t) * edgeTint,
                    Mix(rootOcclusion, 1, MathF.Min(1, t * 2.2f)), sway?.Invoke(t) ?? -1);
            }
        }
        SkinAt = previousSkinAt;
        for (int i = 0; i < segments; i++)
            for (int k = 0; k < sides; k++)
            {
                int a = first + i * sides, b = a + sides, next = (k + 1) % sides;
                AddQuad(a + k, b + k, b + next, a + next);
            }
        return this;
    }

    /// <summary>A leaf, petal, feather or blade: a strip along a curve, slightly folded, seen from both sides.</summary>
    public MeshBuilder Leaf(Vector3[] path, Vector3 side, Func<float, float> width, Func<float, Vector3> colorAt, int segments = 4, float fold = 0.25f,
        float rootSway = 0, float tipSway = 0, bool isDoubleSided = true)
    {
        side = Vector3.Normalize(side);
        for (int sign = 1; sign >= (isDoubleSided ? -1 : 1); sign -= 2)
        {
            int first = Vertices.Count;
            for (int i = 0; i <= segments; i++)
            {
                float t = i / (float)segments, w = width(t), sway = Mix(rootSway, tipSway, t);
                var at = CatmullRom(path, t);
                var normal = Vector3.Normalize(Vector3.Cross(Tangent(path, t, 0.03f), side)) * sign;
                var lift = normal * sign * w * fold;
                var c = colorAt(t);
                AddVertex(at - side * w + lift, Vector3.Normalize(normal + side * fold * sign), c, 1, sway);
                AddVertex(at, normal, c * 0.9f, 1, sway);
                AddVertex(at + side * w + lift, Vector3.Normalize(normal - side * fold * sign), c, 1, sway);
            }
            for (int i = 0; i < segments; i++)
                for (int k = 0; k < 2; k++)
                {
                    int a = first + i * 3 + k;
                    if (sign > 0) AddQuad(a, a + 3, a + 4, a + 1);
                    else AddQuad(a, a + 1, a + 4, a + 3);
                }
        }
        return this;
    }

    /// <summary>Pointed leaves that grow out of the surface like brush strokes: in its color at the root, lighter at the tip. One triangle each.
    /// down: more of them hang (0 = half); widthRatio: half width relative to length (below 0.15 = straw);
    /// minNormalY: none grow where the surface points further down, as they would look like thorns against the sky.</summary>
    public MeshBuilder Fluff(int count, float size, float tipBrightness = 1.12f, int seed = 1, float down = 0, float widthRatio = 0.36f,
        float minNormalY = -1)
    {
        int surfaceCount = Vertices.Count;
        for (int i = 0; i < count; i++)
        {
            var root = Vertices[(int)(Hash(i * 31 + seed) * surfaceCount)];
            float Jitter(int k) => Hash(i * 17 + k + seed) - 0.5f;
            var n = root.Normal;
            if (n.Y < minNormalY) continue;
            var side = Vector3.Normalize(Vector3.Cross(n, V(Jitter(1) * 0.6f, 1, Jitter(3) * 0.6f)));
            var direction = Vector3.Normalize(n * (0.42f + 0.3f * Jitter(5))
                + Vector3.Cross(side, n) * (Jitter(2) > down ? 0.8f : -0.8f) + side * Jitter(6) * 1.2f);
            float length = size * (1 + Jitter(5) * 0.9f);
            var color = widthRatio < 0.15f ? root.Color * (0.86f + 0.4f * Hash(i * 3 + seed)) : root.Color;  // every stalk of straw has its own brightness
            var tip = color * (tipBrightness + Jitter(4) * 0.12f);
            var at = root.Position - n * length * 0.06f + side * Jitter(7) * length;
            side = Vector3.Normalize(Vector3.Cross(direction, n));
            int first = Vertices.Count;
            Vertices.Add(root with { Position = at - side * length * widthRatio, Color = color });
            Vertices.Add(root with
                { Position = at + direction * length, Color = tip, Normal = Vector3.Normalize(n + direction * 0.25f),
                    Occlusion = MathF.Min(1, root.Occlusion + 0.15f) });
            Vertices.Add(root with { Position = at + side * length * widthRatio, Color = color });
            AddTriangle(first, first + 1, first + 2);
        }
        return this;
    }
}
