namespace Velmora.Stage;

/// <summary>All flowers: petals round a heart. They look ahead; cup lifts their petals toward the viewer.</summary>
public sealed partial class Shape
{
    /// <summary>Folded petals, for near ones and those that are also seen from behind. broad is half a petal's width against its length.
    /// A small one has fewer corners.</summary>
    public Shape Blossom(Vector3 at, Vector3 ahead, float radius, int petals,
        Vector3 ink, Vector3 edge, Vector3? heart, float cup = 0.5f, float broad = 0.42f, float turn = 0, bool isSmall = false)
    {
        ahead = Vector3.Normalize(ahead);
        foreach (var (way, side) in Around(ahead, petals, turn))
            Leaf([at, at + way * radius * 0.55f + ahead * radius * cup * 0.25f, at + way * radius + ahead * radius * cup * 0.55f], side,
                t => radius * broad * Petal(t), t => Mix(ink, edge, t), isSmall ? 2 : 3, 0.12f);
        if (heart is not { } middle) return this;
        var (up, right) = Around(ahead, 1).First();
        return Dome(at + ahead * radius * 0.10f, -right * radius * 0.24f, up * radius * 0.24f, radius * 0.12f, [(1, middle, middle * 0.85f)], isSmall ? 5 : 7);
    }

    /// <summary>How broad a folded petal is on its way from the heart to its tip.</summary>
    public static float Petal(float t) => MathF.Pow(MathF.Sin(MathF.PI * (0.06f + t * 0.84f)), 0.8f);

    /// <summary>Flat petals, for many at once. Each has so many corners beside its root: five look round, from afar two will do.</summary>
    public Shape Posy(Vector3 at, Vector3 ahead, float radius, int petals, int corners,
        Vector3 root, Vector3 side, Vector3 tip, Vector3? heart = null, int sides = 5, float cup = 0.1f, float broad = 1, float turn = 0)
    {
        ahead = Vector3.Normalize(ahead);
        broad *= 0.56f * MathF.Tan(MathF.PI / petals);                 // so that one just sees them apart
        int middle = Add(at, ahead, root);
        foreach (var (way, across) in Around(ahead, petals, turn))
            for (int k = 1; k <= corners; k++)
            {
                float angle = k * MathF.PI / (corners + 1), along = MathF.Sin(angle), aside = MathF.Sin(2 * angle) * broad;
                int next = Add(at + (way * along + across * aside + ahead * along * cup) * radius, ahead, Mix(side, tip, along * along));
                if (k > 1) Triangle(middle, next - 1, next);
            }
        if (heart is not { } ink) return this;
        int first = Corners.Count;
        foreach (var (way, _) in Around(ahead, sides)) Add(at + (way * 0.25f + ahead * 0.12f) * radius, ahead, ink * (0.92f + 0.08f * way.Y));
        for (int k = 2; k < sides; k++) Triangle(first, first + k, first + k - 1);
        return this;
    }

    static IEnumerable<(Vector3 way, Vector3 side)> Around(Vector3 ahead, int count, float turn = 0)
    {
        var right = Vector3.Normalize(Vector3.Cross(MathF.Abs(ahead.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, ahead));
        var up = Vector3.Cross(ahead, right);
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / count + turn);
            yield return (right * sin + up * cos, right * cos - up * sin);
        }
    }
}
