using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Shiny round things: buttons in golden rings, coins, embers, and the halo around what comes next.</summary>
static class RoundSprites
{
    /// <summary>isGray: not available yet.</summary>
    public static void Button(SKCanvas canvas, float x, float y, float r, int color, string icon, bool isGray = false, bool hasShadow = true)
    {
        if (isGray) color = 0xA8A0AC;
        using var outline = Circle(x, y, r);
        if (hasShadow) Shadow(canvas, outline, r * 0.12f, r * 0.12f);
        using var rim = isGray ? VerticalGradient(y - r, y + r, (0, FromRgb(0xFFF0B0)), (0.5f, FromRgb(0xD8D0D8)), (1, FromRgb(0x988E9C)))
            : GoldGradient(y - r, y + r);
        canvas.DrawPath(outline, rim);

        float inner = r * 0.86f;
        using var face = VerticalGradient(y - inner, y + inner, (0, FromRgb(Lighten(color, 0.28f))), (0.55f, FromRgb(color)), (1, FromRgb(Lighten(color, -0.28f))));
        canvas.DrawCircle(x, y, inner, face);
        using var edge = RadialGradient(x, y + inner * 0.2f, inner, (0, FromRgb(color, 0)), (0.82f, FromRgb(color, 0)), (1, FromRgb(Lighten(color, -0.5f), 0.55f)));
        canvas.DrawCircle(x, y, inner, edge);

        canvas.Save();
        using var clip = Circle(x, y, inner * 0.95f);
        canvas.ClipPath(clip, SKClipOperation.Intersect, true);
        using var shine = VerticalGradient(y - inner, y - inner * 0.15f, (0, FromRgb(0xFFFFFF, 0.60f)), (1, FromRgb(0xFFFFFF, 0.06f)));
        canvas.DrawOval(x, y - inner * 0.62f, inner * 0.82f, inner * 0.46f, shine);
        canvas.Restore();
        Icons.Draw(canvas, icon, x, y + r * 0.02f, r * 0.50f, 0xFFFFFF, 0xFFEFD6);
    }

    public static void Coin(SKCanvas canvas, float x, float y, float r, string icon, int color)
    {
        using var outline = Circle(x, y, r);
        Shadow(canvas, outline, 5, 5);
        using var gold = VerticalGradient(y - r, y + r, (0, FromRgb(0xFFF3B8)), (0.45f, FromRgb(Gold)), (1, FromRgb(0xB86E1E)));
        canvas.DrawPath(outline, gold);
        using var notch = StrokePaint(0xA8651E, r * 0.06f, 0.8f);
        for (int i = 0; i < 28; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 28);
            canvas.DrawLine(x + cos * r * 0.86f, y + sin * r * 0.86f, x + cos * r * 0.95f, y + sin * r * 0.95f, notch);
        }
        using var face = RadialGradient(x, y - r * 0.3f, r * 1.1f, (0, FromRgb(Lighten(color, 0.45f))), (1, FromRgb(Lighten(color, -0.12f))));
        canvas.DrawCircle(x, y, r * 0.78f, face);
        Icons.Draw(canvas, icon, x, y, r * 0.50f, 0xFFFFFF, 0xFFF0D0);
    }

    /// <summary>An ember: an orange drop of light with a white heart.</summary>
    public static void Ember(SKCanvas canvas, float x, float y, float r)
    {
        using var glow = RadialGradient(x, y, r * 1.9f, (0, FromRgb(0xFFB040, 0.75f)), (1, FromRgb(0xFF8A20, 0)));
        canvas.DrawCircle(x, y, r * 1.9f, glow);
        using var body = RadialGradient(x - r * 0.25f, y - r * 0.3f, r * 1.35f, (0, FromRgb(0xFFFFF0)), (0.35f, FromRgb(0xFFE07A)), (0.75f, FromRgb(0xFF9A2E)),
            (1, FromRgb(0xE0581A)));
        using var drop = MakePath(it =>                                  // the same flame as on the road
        {
            it.MoveTo(x, y - r * 1.6f);
            it.CubicTo(x + r * 0.25f, y - r * 1.3f, x + r, y - r * 0.7f, x + r, y);
            it.ArcTo(new(x - r, y - r, x + r, y + r), 0, 180, false);
            it.CubicTo(x - r, y - r * 0.7f, x - r * 0.25f, y - r * 1.3f, x, y - r * 1.6f);
        });
        canvas.DrawPath(drop, body);
        using var light = FillPaint(0xFFFFFF, 0.9f);
        canvas.DrawOval(x - r * 0.3f, y - r * 0.45f, r * 0.28f, r * 0.18f, light);
    }

    /// <summary>Glow around what the child should do next.</summary>
    public static void Halo(SKCanvas canvas, float x, float y, float r, int color = 0xFFE27A)
    {
        using var glow = RadialGradient(x, y, r * 1.75f, (0, FromRgb(0xFFFBE0, 0.95f)), (0.56f, FromRgb(0xFFF3B0, 0.95f)), (0.70f, FromRgb(color, 0.62f)),
            (1, FromRgb(color, 0)));
        canvas.DrawCircle(x, y, r * 1.75f, glow);
        using var line = StrokePaint(0xFFFBE4, MathF.Max(5, r * 0.09f), 0.95f);
        canvas.DrawCircle(x, y, r * 1.19f, line);
    }

    /// <summary>Sits on the control that keys or gamepad have focused.</summary>
    public static void Ladybird(SKCanvas canvas, float r)
    {
        using var legs = StrokePaint(0x3A1A38, r * 0.12f);
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawLine(r * 0.2f * side, -r * 0.95f, r * 0.48f * side, -r * 1.4f, legs);
            for (int i = -1; i < 2; i++) canvas.DrawLine(r * 0.7f * side, i * r * 0.5f, r * 1.18f * side, i * r * 0.62f, legs);
        }
        using var outline = Circle(0, 0, r);
        Shadow(canvas, outline, r * 0.2f, r * 0.22f);
        using var dark = FillPaint(0x3A1A38);
        using var white = FillPaint(0xFFFFFF);
        canvas.DrawCircle(0, -r * 0.72f, r * 0.56f, dark);
        foreach (int side in (int[])[-1, 1]) canvas.DrawCircle(r * 0.24f * side, -r * 0.92f, r * 0.13f, white);
        using var shell = RadialGradient(-r * 0.3f, -r * 0.3f, r * 1.4f, (0, FromRgb(0xFF8A70)), (0.45f, FromRgb(0xF0403A)), (1, FromRgb(0xB8203A)));
        canvas.DrawCircle(0, r * 0.08f, r * 0.92f, shell);
        canvas.DrawLine(0, -r * 0.82f, 0, r, legs);
        foreach (var (x, y, size) in ((float, float, float)[])[(0.42f, -0.25f, 0.17f), (0.50f, 0.34f, 0.15f), (0.26f, 0.68f, 0.11f)])
            foreach (int side in (int[])[-1, 1]) canvas.DrawCircle(x * r * side, y * r, size * r, dark);
    }
}
