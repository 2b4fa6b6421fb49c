namespace Velmora.Stage;

/// <summary>Flowers: petals around a center. They face `forward`; cup lifts the petals toward the viewer.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>Folded petals, for close flowers and those also seen from behind. widthRatio: half a petal's width relative to its length.
    /// isLowPoly: fewer vertices.</summary>
    public MeshBuilder Blossom(Vector3 at, Vector3 forward, float radius, int petals,
        Vector3 color, Vector3 edgeColor, Vector3? centerColor, float cup = 0.5f, float widthRatio = 0.42f, float turn = 0, bool isLowPoly = false)
    {
        forward = Vector3.Normalize(forward);
        foreach (var (direction, side) in Around(forward, petals, turn))
            Leaf([at, at + direction * radius * 0.55f + forward * radius * cup * 0.25f, at + direction * radius + forward * radius * cup * 0.55f], side,
                t => radius * widthRatio * PetalWidth(t), t => Mix(color, edgeColor, t), isLowPoly ? 2 : 3, 0.12f);
        if (centerColor is not { } center) return this;
        var (up, right) = Around(forward, 1).First();
        return Dome(at + forward * radius * 0.10f, -right * radius * 0.24f, up * radius * 0.24f, radius * 0.12f, [(1, center, center * 0.85f)], isLowPoly ? 5 : 7);
    }

    /// <summary>Width of a folded petal, from the center (0) to the tip (1).</summary>
    public static float PetalWidth(float t) => MathF.Pow(MathF.Sin(MathF.PI * (0.06f + t * 0.84f)), 0.8f);

    /// <summary>Flat petals, for many flowers. corners: vertices per petal besides its root; five look round, two are enough from afar.</summary>
    public MeshBuilder FlatBlossom(Vector3 at, Vector3 forward, float radius, int petals, int corners,
        Vector3 rootColor, Vector3 sideColor, Vector3 tipColor, Vector3? centerColor = null, int sides = 5, float cup = 0.1f, float widthRatio = 1, float turn = 0)
    {
        forward = Vector3.Normalize(forward);
        widthRatio *= 0.56f * MathF.Tan(MathF.PI / petals);            // just far enough apart to tell them apart
        int center = AddVertex(at, forward, rootColor);
        foreach (var (direction, across) in Around(forward, petals, turn))
            for (int k = 1; k <= corners; k++)
            {
                float angle = k * MathF.PI / (corners + 1), along = MathF.Sin(angle), aside = MathF.Sin(2 * angle) * widthRatio;
                int next = AddVertex(at + (direction * along + across * aside + forward * along * cup) * radius, forward, Mix(sideColor, tipColor, along * along));
                if (k > 1) AddTriangle(center, next - 1, next);
            }
        if (centerColor is not { } color) return this;
        int first = Vertices.Count;
        foreach (var (direction, _) in Around(forward, sides)) AddVertex(at + (direction * 0.25f + forward * 0.12f) * radius, forward,
            color * (0.92f + 0.08f * direction.Y));
        for (int k = 2; k < sides; k++) AddTriangle(first, first + k, first + k - 1);
        return this;
    }

    static IEnumerable<(Vector3 direction, Vector3 side)> Around(Vector3 forward, int count, float turn = 0)
    {
        var right = Vector3.Normalize(Vector3.Cross(MathF.Abs(forward.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, forward));
        var up = Vector3.Cross(forward, right);
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / count + turn);
            yield return (right * sin + up * cos, right * cos - up * sin);
        }
    }
}
