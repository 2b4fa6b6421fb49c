using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>The colors of the sky at one time of day: top, middle, horizon; clouds and their undersides.</summary>
sealed record SkyColors(int Top, int Middle, int Horizon, int Cloud, int CloudBase, bool HasStars);

/// <summary>A sky that wraps around: 120 degrees wide, and the right edge matches the left.</summary>
static class SkyTexture
{
    public const int Width = 1536, Height = 512;
    const float Horizon = Height * 0.88f;

    public static void Paint(SKCanvas canvas, SkyColors colors, int cloudCount, bool isHeavy)
    {
        using (var air = VerticalGradient(0, Horizon, (0, Air(colors.Top)), (0.58f, Air(colors.Middle)), (1, Air(colors.Horizon))))
            canvas.DrawRect(0, 0, Width, Height, air);
        if (colors.HasStars) Stars(canvas);
        for (int i = 0; i < cloudCount; i++)
        {
            float distance = (i + 0.5f) / cloudCount, x = Frac(distance * (isHeavy ? 5.7f : 2.6f) + 0.12f * Hash(i)) * Width;
            float y = Horizon - Mix(isHeavy ? 270 : 230, isHeavy ? 78 : 46, distance), size = Mix(0.95f, 0.40f, distance) * (isHeavy ? 1.9f : 1);
            for (int k = -1; k <= 1; k++) Cloud(canvas, x + k * Width, y, size, colors, isHeavy, i);
        }

        // under heavy clouds the air turns slate gray, but no darker
        SKColor Air(int color)
        {
            var c = Hex(color);
            return ToSkColor(isHeavy ? Mix(c, V(0.94f, 0.99f, 1.19f) * Vector3.Dot(c, V(0.3f, 0.55f, 0.15f)), 0.62f) : c);
        }
    }

    static void Stars(SKCanvas canvas)
    {
        for (int i = 0; i < 420; i++)
        {
            using var star = FillPaint(0xFFF8E0, 0.35f + 0.6f * Hash(i + 77));
            canvas.DrawCircle(Hash(i + 333) * Width, Hash(i) * Hash(i + 999) * Horizon, 0.5f + 1.4f * MathF.Pow(Hash(i + 555), 5), star);
        }
    }

    /// <summary>A cloud of soft balls, light above and lilac below, whose base dissolves into the air.</summary>
    public static void Cloud(SKCanvas canvas, float x, float y, float size, SkyColors colors, bool isHeavy, int seed)
    {
        const int count = 22;
        float width = (isHeavy ? 165 : 150) * size * (0.8f + 0.5f * Hash(seed));
        if (canvas.QuickReject(new SKRect(x - width * 1.6f, y - width, x + width * 1.6f, y + width))) return;
        var balls = new List<(float x, float y, float r)>();
        for (int i = 0; i < count; i++)
        {
            float u = (i + 0.5f) / count * 2 - 1, a = Hash(seed * 31 + i), b = Hash(seed * 17 + i * 3);
            float hump = (1 - u * u) * (isHeavy ? 0.70f + 0.30f * MathF.Sin(u * 8 + seed * 2) : 0.50f + 0.50f * MathF.Sin(u * 4 + seed * 2));
            float r = size * ((isHeavy ? 15 : 17 - 8 * u * u) + (isHeavy ? 32 : 44) * hump * (0.45f + 0.75f * a));
            balls.Add((x + u * width + (b - 0.5f) * 34 * size, y - r * 0.45f - 44 * size * hump * b, r));
        }
        for (int i = 0; i < 15; i++)      // a broad base, or the cloud would hang down in fringes
        {
            float u = i / 7f - 1, high = 1 - u * u, r = 6 + 15 * high;      // tapers at both ends, or the cloud would look like a hat
            if (isHeavy) r = MathF.Max(3, r - 3 * u * u + (18 * Hash(seed * 5 + i * 11) - 5) * (1.4f * high - 0.2f));      // equal ones would look like a comb
            balls.Add((x + u * width * 0.98f, y - 14 * size, size * r));
        }
        balls.Sort((a, b) => a.y.CompareTo(b.y));
        float top = balls.Min(ball => ball.y - ball.r), depth = isHeavy || colors.HasStars ? 0.45f : 0.85f;
        bool isShadedAsOne = isHeavy || colors.HasStars;  // a dark cloud is shaded as a whole; by day, every ball shows its own light
        Vector3 cloud = Hex(colors.Cloud), foot = Hex(colors.CloudBase), lit = Mix(cloud, Vector3.One, colors.HasStars ? 0.12f : 0.35f);

        using var soft = new SKPaint { ImageFilter = SKImageFilter.CreateBlur(2.2f * size + 0.6f, 2.2f * size + 0.6f) };
        canvas.SaveLayer(soft);
        if (!isHeavy) canvas.Scale(1, 0.80f, x, y);      // the sky texture is stretched vertically
        foreach (var (bx, by, r) in balls)
        {
            var edge = Mix(cloud, foot, depth * (0.70f + 0.30f * SmoothStep(top, y, by)) + (isHeavy ? 0.35f * SmoothStep(top, y, by) : 0));
            using var ball = RadialGradient(bx, by - r * 0.45f, r * 1.75f, (0, ToSkColor(lit)),
                (0.40f, ToSkColor(isShadedAsOne ? Mix(lit, edge, 0.5f) : cloud)), (0.88f, ToSkColor(edge)), (1, ToSkColor(edge)));
            canvas.DrawCircle(bx, by, r, ball);
        }
        var shadow = Mix(cloud, foot, isHeavy || colors.HasStars ? 0.75f : 0.45f);    // one shade for the base, or each ball would hang as a fringe
        using var baseShade = VerticalGradient(y - (colors.HasStars ? 75 : 46) * size, y - 12 * size, (0, ToSkColor(shadow, 0)), (1, ToSkColor(shadow, 0.92f)));
        (baseShade.BlendMode, baseShade.IsAntialias) = (SKBlendMode.SrcATop, false);
        canvas.DrawRect(x - width * 2, y - 75 * size, width * 4, 200, baseShade);
        using var fade = VerticalGradient(y - 18 * size, y + 1 * size, (0, FromRgb(0, 0)), (1, FromRgb(0)));
        (fade.BlendMode, fade.IsAntialias) = (SKBlendMode.DstOut, false);
        canvas.DrawRect(x - width * 2, y - 18 * size, width * 4, 200, fade);
        canvas.Restore();
        using var wisp = FillPaint(colors.Cloud, 0.30f);
        wisp.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5 * size);
        for (int i = 0; i < 4; i++)
            canvas.DrawOval(x + (Hash(seed + i) - 0.5f) * width * 2, y + (7 * i - 20) * size, width * (0.5f - 0.09f * i), 3.5f * size, wisp);
    }
}
