namespace Velmora.Stage;

/// <summary>Flowers, from single petals.</summary>
public sealed partial class Shape
{
    /// <summary>It looks ahead. cup lifts the petals toward the viewer, broad is half a petal's width against its length.
    /// A small one has fewer corners.</summary>
    public Shape Blossom(Vector3 at, Vector3 ahead, float radius, int petals,
        Vector3 ink, Vector3 edge, Vector3 heart, float cup = 0.5f, float broad = 0.42f, float turn = 0, bool isSmall = false)
    {
        ahead = Vector3.Normalize(ahead);
        var right = Vector3.Normalize(Vector3.Cross(MathF.Abs(ahead.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, ahead));
        var up = Vector3.Cross(ahead, right);
        for (int i = 0; i < petals; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / petals + turn);
            Vector3 way = right * sin + up * cos, side = right * cos - up * sin;
            Leaf([at, at + way * radius * 0.55f + ahead * radius * cup * 0.25f, at + way * radius + ahead * radius * cup * 0.55f], side,
                t => radius * broad * MathF.Pow(MathF.Sin(MathF.PI * (0.06f + t * 0.84f)), 0.8f), t => Mix(ink, edge, t), isSmall ? 2 : 3, 0.12f);
        }
        return Dome(at + ahead * radius * 0.06f, -right * radius * 0.24f, up * radius * 0.24f, radius * 0.12f, [(1, heart, heart * 0.85f)], isSmall ? 5 : 8);
    }
}
