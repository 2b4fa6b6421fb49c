using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Small animals, there only for fun.</summary>
static class AnimalDrawings
{
    public static void DrawSnail(SKCanvas c, float x, float y, float r)
    {
        c.Save();
        c.Translate(x, y);
        using var body = MakePath(it =>
        {
            it.MoveTo(-r * 1.25f, r * 0.8f);
            it.CubicTo(-r * 0.5f, r * 0.3f, r * 0.7f, r * 0.5f, r * 0.95f, -r * 0.35f);
            it.CubicTo(r * 1.05f, -r * 0.75f, r * 1.65f, -r * 0.65f, r * 1.55f, -r * 0.1f);
            it.CubicTo(r * 1.5f, r * 0.5f, r * 1.2f, r * 0.85f, r * 0.6f, r * 0.85f);
            it.Close();
        });
        using var horns = StrokePaint(0xE8C89A, r * 0.10f);
        c.DrawLine(r * 1.2f, -r * 0.4f, r * 1.1f, -r, horns);
        c.DrawLine(r * 1.4f, -r * 0.4f, r * 1.6f, -r * 0.95f, horns);
        using var skin = VerticalGradient(-r, r, (0, FromRgb(0xFFF0D0)), (1, FromRgb(0xE0B888)));
        c.DrawPath(body, skin);
        using var shell = RadialGradient(-r * 0.3f, -r * 0.45f, r * 1.2f, (0, FromRgb(0xF8D0A4)), (1, FromRgb(0xCC883F)));
        c.DrawCircle(-r * 0.1f, -r * 0.12f, r * 0.82f, shell);
        using var turns = StrokePaint(0x906030, r * 0.09f, 0.7f);
        using var spiral = MakePath(it =>
        {
            for (int i = 0; i < 40; i++)
            {
                var (sin, cos) = MathF.SinCos(i * 0.36f);
                float k = r * (0.74f - i * 0.018f);
                if (i == 0) it.MoveTo(-r * 0.1f + cos * k, -r * 0.12f + sin * k);
                else it.LineTo(-r * 0.1f + cos * k, -r * 0.12f + sin * k);
            }
        });
        c.DrawPath(spiral, turns);
        using var eyes = FillPaint(0x3A1A38);
        foreach (var (u, v) in ((float, float)[])[(1.1f, -1.02f), (1.6f, -0.97f)]) c.DrawCircle(r * u, r * v, r * 0.10f, eyes);
        c.Restore();
    }
}
