using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Backgrounds: parchment in a wooden frame, ribbons, plain paper for grown-ups, flat buttons. x and y are the upper left corner.</summary>
static class Panels
{
    public const int PaperColor = 0xFBF5E8, PaperLineColor = 0xE2D6BE;

    /// <summary>Parchment in a wooden frame, with leaves and a blossom in each corner.</summary>
    public static void Panel(SKCanvas canvas, float x, float y, float w, float h)
    {
        using var outline = RoundRect(x, y, w, h, 34);
        Shadow(canvas, outline, 12, 10);
        using var wood = VerticalGradient(y, y + h, (0, FromRgb(WoodLight)), (1, FromRgb(Wood)));
        canvas.DrawPath(outline, wood);
        using var grain = StrokePaint(Lighten(Wood, -0.3f), 1.6f, 0.28f);
        for (int i = 0; i < 3; i++)
        {
            float inset = 3 + i * 3.6f;
            canvas.DrawRoundRect(x + inset, y + inset, w - 2 * inset, h - 2 * inset, 31, 31, grain);
        }
        using var parchment = VerticalGradient(y, y + h, (0, FromRgb(0xFFFAEC)), (1, FromRgb(0xFBE6C2)));
        canvas.DrawRoundRect(x + 14, y + 14, w - 28, h - 28, 24, 24, parchment);
        using var line = StrokePaint(0xD9B27A, 2, 0.8f);
        canvas.DrawRoundRect(x + 20, y + 20, w - 40, h - 40, 19, 19, line);
        Corner(canvas, x + 12, y + 12, 45);
        Corner(canvas, x + w - 12, y + 12, 135);
        Corner(canvas, x + w - 12, y + h - 12, 225);
        Corner(canvas, x + 12, y + h - 12, 315);
    }

    static void Corner(SKCanvas canvas, float x, float y, float angle)
    {
        for (int i = -1; i <= 1; i++) Leaf(canvas, x, y, angle + i * 52, 30 - 5 * Math.Abs(i), i == 0 ? Paints.Leaf : Lighten(Paints.Leaf, -0.18f));
        Icons.Draw(canvas, "petal", x, y, 11, 0xFFB8D4, 0xFF7FB0, 0.25f);
    }

    public static void Leaf(SKCanvas canvas, float x, float y, float angle, float length, int color, bool hasVein = true)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(angle);
        using var outline = MakePath(it =>
        {
            it.MoveTo(0, 0);
            it.CubicTo(length * 0.3f, -length * 0.42f, length * 0.8f, -length * 0.3f, length, 0);
            it.CubicTo(length * 0.8f, length * 0.3f, length * 0.3f, length * 0.42f, 0, 0);
        });
        using var face = VerticalGradient(-length * 0.3f, length * 0.3f, (0, FromRgb(Lighten(color, 0.35f))), (1, FromRgb(Lighten(color, -0.12f))));
        canvas.DrawPath(outline, face);
        using var vein = MakePath(it =>                              // ends in a fine point, also on large leaves
        {
            it.MoveTo(length * 0.05f, -length * 0.03f);
            it.QuadTo(length * 0.5f, -length * 0.02f, length * 0.9f, 0);
            it.QuadTo(length * 0.5f, length * 0.02f, length * 0.05f, length * 0.03f);
        });
        using var dark = FillPaint(Lighten(color, -0.35f), 0.6f);
        if (hasVein) canvas.DrawPath(vein, dark);
        canvas.Restore();
    }

    /// <summary>For a title, whose text the scene puts on top. x and y are its center.</summary>
    public static void Ribbon(SKCanvas canvas, float x, float y, float w, int color)
    {
        const float h = 54;
        foreach (int side in (int[])[-1, 1])
        {
            using var end = MakePath(it =>
            {
                it.MoveTo(x + side * (w / 2 - 14), y - h / 2 + 12);
                it.LineTo(x + side * (w / 2 + 34), y - h / 2 + 12);
                it.LineTo(x + side * (w / 2 + 18), y + 12);
                it.LineTo(x + side * (w / 2 + 34), y + h / 2 + 12);
                it.LineTo(x + side * (w / 2 - 14), y + h / 2 + 12);
                it.Close();
            });
            using var back = VerticalGradient(y - h / 2, y + h, (0, FromRgb(Lighten(color, -0.2f))), (1, FromRgb(Lighten(color, -0.42f))));
            canvas.DrawPath(end, back);
        }
        using var band = RoundRect(x - w / 2, y - h / 2, w, h, 12);
        Shadow(canvas, band, 4, 4, 0.3f);
        using var face = VerticalGradient(y - h / 2, y + h / 2, (0, FromRgb(Lighten(color, 0.30f))), (0.5f, FromRgb(color)), (1, FromRgb(Lighten(color, -0.16f))));
        canvas.DrawPath(band, face);
    }

    /// <summary>A bar for energy or mood, empty or full.</summary>
    public static void Meter(SKCanvas canvas, float w, bool isFull)
    {
        using var outline = RoundRect(-w / 2, -22, w, 44, 22);
        Shadow(canvas, outline, 6, 5);
        using var gold = GoldGradient(-22, 22);
        canvas.DrawPath(outline, gold);
        using var background = VerticalGradient(-17, 17, (0, FromRgb(0x3E2148)), (1, FromRgb(0x6A3F6A)));
        canvas.DrawRoundRect(-w / 2 + 5, -17, w - 10, 34, 17, 17, background);
        if (!isFull) return;
        using var fill = VerticalGradient(-17, 17, (0, FromRgb(Lighten(0x7FD84A, 0.5f))), (0.5f, FromRgb(0x7FD84A)), (1, FromRgb(Lighten(0x7FD84A, -0.2f))));
        canvas.DrawRoundRect(-w / 2 + 5, -17, w - 10, 34, 17, 17, fill);
    }

    /// <summary>Plain paper without any shine.</summary>
    public static void Paper(SKCanvas canvas, float x, float y, float w, float h, float r = 26)
    {
        using var outline = RoundRect(x, y, w, h, r);
        Shadow(canvas, outline, 14, 8);
        using var fill = FillPaint(PaperColor);
        canvas.DrawPath(outline, fill);
        using var line = StrokePaint(PaperLineColor, 2);
        canvas.DrawRoundRect(x + 1, y + 1, w - 2, h - 2, r, r, line);
    }

    /// <summary>A button in a single color, for grown-ups' pages.</summary>
    public static void FlatButton(SKCanvas canvas, float x, float y, float w, float h, int color)
    {
        using var face = FillPaint(color);
        canvas.DrawRoundRect(x, y, w, h, MathF.Min(22, h / 2), MathF.Min(22, h / 2), face);
    }
}
