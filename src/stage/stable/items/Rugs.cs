using SkiaSharp;

namespace Velmora.Stage;

/// <summary>RadiusAt: how far the rug reaches at an angle, up to 1.</summary>
sealed record Rug(int Color, Func<float, float> RadiusAt, Action<SKCanvas> Pattern, string Sound = "Fairy_Swoosh");

/// <summary>Rugs, painted from above and then flattened.</summary>
static class Rugs
{
    const float Radius = 90, Flattening = 0.40f, Thickness = 11;

    public static void Draw(SKCanvas canvas, Breed horse, float size)
    {
        var look = Home.Of(horse).Rug;
        canvas.Save();
        canvas.Scale(size / 184, size / 184 * Flattening);
        using var outline = SkCanvasExtensions.PolarPath(angle => look.RadiusAt(angle) * Radius);
        Paints.Shadow(canvas, outline, 5, Thickness + 6, 0.3f);
        canvas.Translate(0, Thickness / 2);
        canvas.Fill(outline, Paints.Lighten(look.Color, -0.35f), 0);
        canvas.Translate(0, -Thickness);
        canvas.Fill(outline, look.Color);
        look.Pattern(canvas);
        canvas.Restore();
    }

    static (float x, float y) FromPolar(float turns, float radius)
    {
        var (sin, cos) = MathF.SinCos(turns * MathF.Tau);
        return (sin * radius, -cos * radius);
    }

    // A lily pad with its flower.
    public static void Pond(SKCanvas canvas)
    {
        for (int i = 0; i < 13; i++)
        {
            if (i == 2) continue;                                   // the notch of the lily pad
            var (x, y) = FromPolar((i + 0.3f) / 13, Radius * 0.84f);
            canvas.StrokePath(FormattableString.Invariant($"M0 0L{x:F1} {y:F1}"), 0xB4E49A, 3, 0.7f);
        }
        canvas.Petals(-30, 16, 34, 9, 0xFFB8D0, Paints.Gold, 0.2f);
        canvas.Petals(-30, 16, 24, 8, 0xFFFFFF, Paints.Gold, 0.2f);
    }

    public static void Warmth(SKCanvas canvas)
    {
        canvas.FillEllipse(0, 0, 66, 66, 0xFF8A3A);
        canvas.FillEllipse(0, 0, 54, 54, 0xC82A2E);
        canvas.Petals(0, 0, 50, 12, 0xFFB84A, 0xFFE27A, 0.16f);
    }

    public static void AutumnLeaves(SKCanvas canvas)
    {
        int[] colors = [0xE8582A, 0xFFB03A, 0xD83A2E, 0xF0882A, 0xFFD05A];
        for (int i = 0; i < 34; i++)
        {
            var (x, y) = FromPolar(i * 0.382f, 74 * MathF.Sqrt(1 - i / 34f));
            canvas.FillOutline(SkCanvasExtensions.MapleLeaf, x, y, 24 + 6 * Hash(i), colors[i % colors.Length], 360 * Hash(i + 60), 0.2f);
        }
    }

    public static void Moss(SKCanvas canvas)
    {
        for (int i = 0; i < 70; i++)
        {
            var (x, y) = FromPolar(i * 0.382f, 80 * MathF.Sqrt(1 - i / 70f));
            canvas.FillEllipse(x, y, 15, 15, Paints.Lighten(0x8FBE54, 0.3f * (Hash(i) - 0.5f)), 0.24f);
        }
        for (int i = 0; i < 7; i++)
        {
            var (x, y) = FromPolar(i * 0.31f, 26 + 44 * Hash(i + 5));
            canvas.Petals(x, y, 11, 6, 0xFFFFFF, Paints.Gold);
        }
    }

    public static void Rose(SKCanvas canvas)
    {
        for (int ring = 0; ring < 4; ring++)
            for (int i = 0; i < 8 - ring; i++)
            {
                var (x, y) = FromPolar((i + ring * 0.5f) / (8 - ring), 58 - ring * 17);
                canvas.FillEllipse(x, y + 3, 31 - ring * 5, 31 - ring * 5, Paints.Lighten(0xFF8AAA, -0.16f - ring * 0.05f), 0);
                canvas.FillEllipse(x, y, 30 - ring * 5, 30 - ring * 5, Paints.Lighten(0xFF9AB8, 0.30f - ring * 0.12f), 0.1f);
            }
        canvas.FillEllipse(0, 0, 10, 10, 0xE85A86);
    }

    public static void Sky(SKCanvas canvas)
    {
        using var hem = Paints.StrokePaint(0xFFD86A, 5);
        canvas.DrawCircle(0, 0, 80, hem);
        for (int i = 0; i < 30; i++)
        {
            var (x, y) = FromPolar(i * 0.382f, 70 * MathF.Sqrt((i + 0.4f) / 30));
            canvas.FillOutline(SkCanvasExtensions.Star, x, y, 5 + 9 * Hash(i + 3), i % 4 == 0 ? 0xFFFFFF : 0xFFE27A, 40 * Hash(i));
        }
    }

    public static void GreenLeaves(SKCanvas canvas)
    {
        for (int ring = 0; ring < 4; ring++)
            for (int i = 0; i < 16 - ring * 3; i++)
            {
                float turns = (i + ring * 0.5f) / (16 - ring * 3);
                var (x, y) = FromPolar(turns, 52 - ring * 17);
                canvas.FillOutline(SkCanvasExtensions.Leaf, x, y, 30, Paints.Lighten(ring % 2 == 0 ? 0x5FA84A : 0x86C85A, 0.12f * Hash(i)), turns * 360, 0.22f);
            }
    }

    public static void Cloud(SKCanvas canvas)
    {
        for (int i = 0; i < 22; i++)
        {
            var (x, y) = FromPolar(i * 0.382f, 62 * MathF.Sqrt(1 - i / 22f));
            canvas.FillEllipse(x, y, 25, 25, Paints.Lighten(0xB79AF2, 0.25f * Hash(i)), 0.2f);
        }
    }

    public static void Snow(SKCanvas canvas)
    {
        for (int i = 0; i < 6; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(i * 60);
            canvas.StrokePath("M0 0V-66M0 -28L-14 -42M0 -28L14 -42M0 -46L-11 -58M0 -46L11 -58", 0xA8D8F4, 6);
            canvas.Restore();
        }
    }

    // One, two, three: where the hooves go.
    public static void Dance(SKCanvas canvas)
    {
        for (int i = 0; i < 12; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(i * 30);
            canvas.StrokePath("M0 0Q30 -40 8 -80", i % 2 == 0 ? 0xFFD0F0 : 0xFFE27A, 8, 0.75f);
            canvas.Restore();
        }
        for (int i = 0; i < 3; i++)
        {
            var (x, y) = FromPolar(i / 3f + 0.08f, 48);
            canvas.FillEllipse(x, y, 28, 28, 0xFFF6E4);
            canvas.Save();
            canvas.Translate(x, y);
            canvas.StrokePath("M-10 9C-17 -16 17 -16 10 9", 0x8A3BB0, 6);
            for (int dot = 0; dot <= i; dot++) canvas.FillEllipse((dot - i / 2f) * 9, 17, 3.4f, 3.4f, 0x8A3BB0, 0);
            canvas.Restore();
        }
    }
}
