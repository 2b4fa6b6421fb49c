using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>The colors of a road: earth, worn tracks, ruts, stones, fallen bits. HasGrass: grass hangs over its edge, instead of snow or sand.</summary>
sealed record RoadColors(int Earth, int Light, int Dark, int Stone, int Bits, bool HasGrass = true);

/// <summary>The road, 15 units wide and long: three lanes worn by hooves, pebbles, and an edge that frays into the ground.
/// The last quarter of the texture is the bank between lanes of different heights, its rim outward: one texture is cheaper than two.</summary>
static class RoadTexture
{
    public const int Width = 1024, Size = 512;
    const int BankStart = Width * 3 / 4, Overlap = 47;
    const float PixelsPerUnit = Size / 15f, LaneWidth = 2.6f, Margin = 1.45f * PixelsPerUnit;  // the mesh ends 6.5 units from the middle

    public static void Paint(SKCanvas canvas, BiomeLook look)
    {
        canvas.Save();
        canvas.Scale(BankStart / (float)Size, 1);
        Road(canvas, look.Road);
        canvas.Restore();
        foreach (var (from, rim) in (ReadOnlySpan<(int, int)>)[(BankStart - 12, Width), (0, 0)])  // beyond the rim, it wraps around to the other side
        {
            canvas.Save();
            canvas.ClipRect(new(from, 0, rim + Overlap, Size));
            Tile(canvas, Size, c =>
            {
                c.Translate(rim, 0);
                c.RotateDegrees(90);
                c.Scale(Size / BankTexture.Length, (Width - BankStart) / BankTexture.Height);
                look.Bank(c, look);
            }, alsoHorizontally: false);
            canvas.Restore();
        }
    }

    static void Road(SKCanvas canvas, RoadColors colors) => Tile(canvas, Size, c =>
    {
        float R(int i) => Hash(i + colors.Earth % 97);
        float left = Margin, right = Size - Margin;
        using var p = FillPaint(colors.Earth);
        c.DrawRect(left + 14, 0, right - left - 28, Size, p);
        for (int i = 0; i < 90; i++)
        {
            float y = i * Size / 90f;
            c.DrawCircle(left + 15 + 7 * R(i), y, 5 + 10 * R(i + 90), p);
            c.DrawCircle(right - 15 - 7 * R(i + 180), y, 5 + 10 * R(i + 270), p);
        }
        Wear(c, colors, R);
        Speckle(c, colors, R, left, right);
        Fray(c, colors, R, left, right);
        Scatter(c, colors, R, left, right);
    }, alsoHorizontally: false);

    static void Wear(SKCanvas c, RoadColors colors, Func<int, float> R)
    {
        const float half = 36;
        for (int lane = -1; lane <= 1; lane++)
        {
            float x = Size / 2f + lane * LaneWidth * PixelsPerUnit;
            using var worn = HorizontalGradient(x - half, x + half, (0, FromRgb(colors.Light, 0)), (0.35f, FromRgb(colors.Light, 0.5f)),
                (0.65f, FromRgb(colors.Light, 0.5f)), (1, FromRgb(colors.Light, 0)));
            c.DrawRect(x - half, 0, half * 2, Size, worn);
        }
        using var rut = FillPaint(colors.Dark, 0.38f);
        rut.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5);
        for (int k = 0; k < 4; k++)
            for (int i = 0; i < 14; i++)
                c.DrawOval(Size / 2f + (k - 1.5f) * LaneWidth * PixelsPerUnit + 9 * (R(i) - 0.5f), i * Size / 14f, 6 + 4 * R(i + 4), 21, rut);
    }

    static void Speckle(SKCanvas c, RoadColors colors, Func<int, float> R, float left, float right)
    {
        using var p = FillPaint(SKColors.White);
        for (int i = 0; i < 260; i++)
        {
            p.Color = FromRgb(i % 3 == 0 ? colors.Dark : colors.Light, 0.26f);
            c.DrawOval(left + 20 + R(i) * (right - left - 40), R(i + 300) * Size, 3 + 9 * R(i + 600), 1.5f + 2 * R(i + 900), p);
        }
    }

    // Lays the ground over the road like icing, in long, soft waves with a shadow at their foot: short ones would look like the teeth of a saw.
    // This cuts a gap through which the ground itself shows, in its own light. The rim is blurred, because only a soft one stays smooth up close.
    static void Fray(SKCanvas c, RoadColors colors, Func<int, float> R, float left, float right)
    {
        using var shade = FillPaint(ToSkColor(Hex(colors.Dark) * 0.85f, 0.42f));
        (shade.BlendMode, shade.MaskFilter) = (SKBlendMode.SrcATop, SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 3.5f));
        using var gap = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.DstOut };
        gap.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, colors.HasGrass ? 1.4f : 3);
        foreach (var (paint, extra) in (ReadOnlySpan<(SKPaint, float)>)[(shade, 6), (gap, 0)])
            foreach (var (rim, inward) in (ReadOnlySpan<(float, int)>)[(left, 1), (right, -1)])
            {
                float Wave(float y, int times) => MathF.Sin((y / Size * times + R(times + inward)) * MathF.Tau);
                using var groundPath = MakePath(to =>
                {
                    to.MoveTo(rim - inward * 40, -8);
                    for (int y = -8; y <= Size + 8; y += 4)
                        to.LineTo(rim + inward * (17 + extra + 4.5f * Wave(y, 2) + 3.5f * Wave(y, 5) + 2 * Wave(y, 9)), y);
                    to.LineTo(rim - inward * 40, Size + 8);
                    to.Close();
                });
                c.DrawPath(groundPath, paint);
            }
    }

    // Drawn last, so that the edge cuts nothing in half: the side view looks right at it.
    static void Scatter(SKCanvas c, RoadColors colors, Func<int, float> R, float left, float right)
    {
        using SKPaint p = FillPaint(SKColors.White), shade = FillPaint(colors.Dark, 0.5f);
        shade.BlendMode = SKBlendMode.SrcATop;
        for (int i = 0; i < 95; i++)      // most stones lie at the edge, where no one steps on them
        {
            float u = R(i + 50), y = R(i + 1500) * Size, size = i % 3 == 0 ? 2.5f + 2 * R(i + 3) : 4.5f + 6 * R(i + 3);
            float x = i % 3 == 0 ? left + 24 + u * (right - left - 48) : i % 2 == 0 ? left + 16 + u * 24 : right - 16 - u * 24;
            c.DrawOval(x + 1, y + 2, size * 1.1f, size * 0.85f, shade);
            p.Color = FromRgb(colors.Stone);
            c.DrawOval(x, y, size, size * 0.75f, p);
            p.Color = FromRgb(0xFFFFFF, 0.35f);
            c.DrawOval(x - size * 0.2f, y - size * 0.25f, size * 0.5f, size * 0.3f, p);
        }
        for (int i = 0; i < 64; i++)
        {
            float u = R(i + 77);
            p.Color = FromRgb(colors.Bits, 0.85f);
            c.Save();
            c.Translate(i % 2 == 0 ? left + 10 + u * u * 130 : right - 10 - u * u * 130, R(i + 2500) * Size);
            c.RotateDegrees(R(i) * 360);
            c.DrawOval(0, 0, 4.6f, 2.5f, p);
            c.Restore();
        }
    }
}
