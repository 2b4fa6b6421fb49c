namespace Velmora.Stage;

/// <summary>Flowers, leaves and armour that sit on the skin.</summary>
public sealed partial class HorseModel
{
    /// <summary>A blossom: petals round a heart. Lies on the shape's present bone. Nobody sees a flat one from behind: it has round petals instead.</summary>
    public void Blossom(Shape on, Vector3 at, Vector3 ahead, float radius,
        int petals, Vector3 ink, Vector3 edge, Vector3 heart, float cup = 0.5f, float broad = 0.42f, float turn = 0, bool isFlat = false)
    {
        ahead = Vector3.Normalize(ahead);
        var u = Vector3.Normalize(Vector3.Cross(ahead, MathF.Abs(ahead.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY));
        var v = Vector3.Cross(ahead, u);
        int first = on.Corners.Count;
        for (int i = 0; i < petals; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / petals + turn);
            var to = u * cos + v * sin;
            on.Leaf([at, at + (to * 0.5f + ahead * cup * 0.35f) * radius, at + (to + ahead * cup * 0.35f) * radius], Vector3.Cross(ahead, to),
                t => radius * broad * (isFlat ? Round(t) : MathF.Sin(MathF.PI * (0.08f + t * 0.88f))), t => Mix(ink, edge, t),
                (Detail.IsNear ? 3 : 2) * (isFlat ? 2 : 1), isFlat ? 0.04f : 0.2f, both: !isFlat);
        }
        on.Each((ref Corner c) => c.Normal = Vector3.Dot(c.Normal, ahead) < 0 ? Vector3.Normalize(c.Normal + 2 * Vector3.UnitY) : c.Normal, first);  // light falls through them
        on.Dome(at + ahead * radius * 0.10f, u * radius * 0.20f, -v * radius * 0.20f, radius * 0.14f, [(1, heart, heart * 0.85f)], 7);
    }

    static float Round(float t)
    {
        float away = (t - 0.62f) / (t < 0.62f ? 0.72f : 0.385f);
        return MathF.Sqrt(1 - away * away);
    }

    /// <summary>A blossom on the skin, found from `from` toward `to`.</summary>
    public void Flower(int bone, Vector3 from, Vector3 to, float radius,
        int petals, Vector3 ink, Vector3 edge, Vector3 heart, float cup = 0.5f, float broad = 0.42f, float off = 0.02f)
    {
        var (at, n) = Body.Meet(from, to);
        (Face.Hold, Face.Gloss) = (bone, 0.15f);
        Blossom(Face, at + n * off, n + V(0, 0.15f, 0), radius, petals, ink, edge, heart, cup, broad);
    }

    public void Sprig(int bone, Vector3 at, Vector3 to, float length, float width, Vector3 ink, Vector3 tip)
    {
        (Face.Hold, Face.Gloss) = (bone, 0.15f);
        to = Vector3.Normalize(to);
        Face.Leaf([at, at + to * length * 0.5f + V(0, length * 0.12f, 0), at + to * length], Vector3.Cross(to, V(0.1f, 1, 0.3f)),
            t => width * MathF.Sin(MathF.PI * (0.06f + t * 0.92f)), t => Mix(ink, tip, t), Detail.IsNear ? 4 : 3, 0.3f);
    }
}
