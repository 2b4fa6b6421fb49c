using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Painted treetops and hedges: soft clumps, each covered with leaves that are light above and dark below.</summary>
static class Foliage
{
    public const int CrownWidth = 480, CrownHeight = 360, FringeWidth = 420, FringeHeight = 190;

    // Center and size of the clumps, back to front.
    static readonly (float x, float y, float r)[] clumps =
        [(4, -86, 76), (-74, -42, 80), (82, -36, 80), (-134, 44, 72), (136, 42, 72), (-52, 34, 92), (56, 40, 92)];

    public static void Crown(SKCanvas canvas, int seed, int light, int dark)
    {
        canvas.Translate(0, 12);
        for (int i = 0; i < clumps.Length; i++)
        {
            var (x, y, r) = clumps[i];
            int clumpSeed = seed * 97 + i * 7;
            x += 22 * (Hash(clumpSeed) - 0.5f);
            y += 22 * (Hash(clumpSeed + 1) - 0.5f);
            r *= 0.92f + 0.16f * Hash(clumpSeed + 2);
            Clump(canvas, x, y, r, clumpSeed, Hex(light), Hex(dark));
        }
        for (int i = 0; i < clumps.Length; i++)
        {
            var (x, y, r) = clumps[i];
            int clumpSeed = seed * 53 + i * 11;
            float size = 11 + 5 * Hash(clumpSeed);
            Icons.Draw(canvas, "petal", x + r * (Hash(clumpSeed + 1) - 0.5f), y + r * (Hash(clumpSeed + 2) - 0.6f), size, 0xFFFFFF, Lighten(light, 0.45f), 0.12f);
        }
    }

    static void Clump(SKCanvas canvas, float x, float y, float r, int seed, Vector3 light, Vector3 dark)
    {
        using var outline = Circle(x, y, r * 0.94f);
        Shadow(canvas, outline, 13, 9, 0.30f);
        using var ground = RadialGradient(x - r * 0.2f, y - r * 0.5f, r * 1.6f, (0, Tint(Mix(dark, light, 0.7f))), (0.8f, Tint(dark * 0.92f)));
        canvas.DrawPath(outline, ground);
        const int rings = 6;
        for (int ring = rings; ring >= 0; ring--)                       // inner leaves overlap the outer ones
        {
            float ringRadius = r * ring / rings * 0.93f;
            int count = Math.Max(4, (int)(ringRadius / 4.6f));
            for (int i = 0; i < count; i++)
            {
                int leafSeed = seed * 331 + ring * 41 + i;
                float angle = (i + 0.5f * (ring & 1) + 0.6f * (Hash(leafSeed) - 0.5f)) * MathF.Tau / count;
                var (sin, cos) = MathF.SinCos(angle);
                Vector2 at = new(cos * ringRadius, sin * ringRadius * 0.96f - r * 0.10f);
                float lit = 0.55f - 0.30f * at.X / r - 0.62f * at.Y / r;
                float sun = 1.12f - 0.78f * SmoothStep(-90, 120, y + at.Y);         // shades the whole crown as one hill
                float leafAngle = MathF.Atan2(at.Y + r * 0.42f, at.X * 0.9f) + 0.5f * (Hash(leafSeed + 5) - 0.5f);      // leaves hang
                float length = r * (0.34f + 0.10f * Hash(leafSeed + 9)), back = 0.42f * length;
                var color = Mix(dark, light, lit * sun) * (0.94f + 0.12f * Hash(leafSeed + 3));
                Leaf(canvas, x + at.X - back * MathF.Cos(leafAngle), y + at.Y - back * MathF.Sin(leafAngle), leafAngle, length, color);
            }
        }
    }

    static void Leaf(SKCanvas canvas, float x, float y, float leafAngle, float length, Vector3 color, float width = 1)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateRadians(leafAngle);
        canvas.Scale(1, width);
        using var outline = MakePath(it =>
        {
            it.MoveTo(-length * 0.18f, 0);
            it.CubicTo(length * 0.05f, -length * 0.40f, length * 0.62f, -length * 0.34f, length * 0.86f, 0);
            it.CubicTo(length * 0.62f, length * 0.34f, length * 0.05f, length * 0.40f, -length * 0.18f, 0);
        });
        using var face = HorizontalGradient(-length * 0.1f, length * 0.9f, (0, Tint(color * 0.86f)), (0.55f, Tint(color)),
            (1, Tint(Mix(color, Vector3.One, 0.24f))));
        canvas.DrawPath(outline, face);
        using var vein = StrokePaint(0xFFFFFF, length * 0.025f, 0.22f);
        canvas.DrawLine(0, 0, length * 0.7f, 0, vein);
        canvas.Restore();
    }

    /// <summary>Large leaves in front of the crowns, along the lower edge of the window.</summary>
    public static void Fringe(SKCanvas canvas)
    {
        const int count = 15;
        for (int i = 0; i < count; i++)
        {
            int index = i * 4 % count;                                  // neighbors overlap in either order
            float x = (index + 0.5f) / count * (FringeWidth - 60) - FringeWidth / 2f + 30;
            var color = Mix(Hex(0x3F8F58), Hex(0x86C866), Hash(index + 3));
            Leaf(canvas, x, FringeHeight / 2f - 12, -MathF.PI / 2 + 0.9f * (Hash(index + 40) - 0.5f), 130 + 50 * Hash(index + 70), color, 0.62f);
        }
    }

    static SKColor Tint(Vector3 color) => new(ToByte(color.X), ToByte(color.Y), ToByte(color.Z));
    static byte ToByte(float x) => (byte)(Math.Clamp(x, 0, 1) * 255);
}
