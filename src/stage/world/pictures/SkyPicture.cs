using SkiaSharp;
using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>The inks of one hour's sky: top, middle, horizon; clouds and their feet.</summary>
sealed record SkyInks(int Top, int Middle, int Low, int Cloud, int Foot, bool HasStars);

/// <summary>A sky that goes round: 120 degrees wide, and the right edge fits the left.</summary>
static class SkyPicture
{
    public const int Width = 1536, Height = 512;
    const float Horizon = Height * 0.88f;

    public static void Paint(SKCanvas canvas, SkyInks inks, int clouds, bool isHeavy)
    {
        using (var air = Down(0, Horizon, (0, Air(inks.Top)), (0.58f, Air(inks.Middle)), (1, Air(inks.Low)))) canvas.DrawRect(0, 0, Width, Height, air);
        if (inks.HasStars) Stars(canvas);
        for (int i = 0; i < clouds; i++)
        {
            float near = (i + 0.5f) / clouds, x = Frac(near * (isHeavy ? 5.7f : 2.6f) + 0.12f * Hash(i)) * Width;
            float y = Horizon - Mix(isHeavy ? 270 : 230, isHeavy ? 78 : 46, near), size = Mix(0.95f, 0.40f, near) * (isHeavy ? 1.9f : 1);
            for (int k = -1; k <= 1; k++) Cloud(canvas, x + k * Width, y, size, inks, isHeavy, i);
        }

        // under heavy clouds the air is slate, as light as before
        SKColor Air(int ink)
        {
            var c = Hex(ink);
            return Dye(isHeavy ? Mix(c, V(0.94f, 0.99f, 1.19f) * Vector3.Dot(c, V(0.3f, 0.55f, 0.15f)), 0.62f) : c);
        }
    }

    static void Stars(SKCanvas canvas)
    {
        for (int i = 0; i < 420; i++)
        {
            using var star = Plain(0xFFF8E0, 0.35f + 0.6f * Hash(i + 77));
            canvas.DrawCircle(Hash(i + 333) * Width, Hash(i) * Hash(i + 999) * Horizon, 0.5f + 1.4f * MathF.Pow(Hash(i + 555), 5), star);
        }
    }

    /// <summary>A heap of soft balls, light above and lilac below; its foot dissolves into the air.</summary>
    public static void Cloud(SKCanvas canvas, float x, float y, float size, SkyInks inks, bool isHeavy, int seed)
    {
        const int count = 22;
        float wide = (isHeavy ? 165 : 150) * size * (0.8f + 0.5f * Hash(seed));
        if (canvas.QuickReject(new SKRect(x - wide * 1.6f, y - wide, x + wide * 1.6f, y + wide))) return;
        var balls = new List<(float x, float y, float r)>();
        for (int i = 0; i < count; i++)
        {
            float u = (i + 0.5f) / count * 2 - 1, a = Hash(seed * 31 + i), b = Hash(seed * 17 + i * 3);
            float hump = (1 - u * u) * (isHeavy ? 0.70f + 0.30f * MathF.Sin(u * 8 + seed * 2) : 0.50f + 0.50f * MathF.Sin(u * 4 + seed * 2));
            float r = size * ((isHeavy ? 15 : 17 - 8 * u * u) + (isHeavy ? 32 : 44) * hump * (0.45f + 0.75f * a));
            balls.Add((x + u * wide + (b - 0.5f) * 34 * size, y - r * 0.45f - 44 * size * hump * b, r));
        }
        for (int i = 0; i < 15; i++)      // a broad foot, or the heap would hang down in fringes
        {
            float u = i / 7f - 1, high = 1 - u * u, r = 6 + 15 * high;      // it runs out in a point, or the cloud would be a hat
            if (isHeavy) r = MathF.Max(3, r - 3 * u * u + (18 * Hash(seed * 5 + i * 11) - 5) * (1.4f * high - 0.2f));      // equal ones would be a comb
            balls.Add((x + u * wide * 0.98f, y - 14 * size, size * r));
        }
        balls.Sort((a, b) => a.y.CompareTo(b.y));
        float top = balls.Min(ball => ball.y - ball.r), deep = isHeavy || inks.HasStars ? 0.45f : 0.85f;
        bool isOne = isHeavy || inks.HasStars;      // a dark heap is shaded as one, by day every ball shows its own light
        Vector3 cloud = Hex(inks.Cloud), foot = Hex(inks.Foot), lit = Mix(cloud, Vector3.One, inks.HasStars ? 0.12f : 0.35f);

        using var soft = new SKPaint { ImageFilter = SKImageFilter.CreateBlur(2.2f * size + 0.6f, 2.2f * size + 0.6f) };
        canvas.SaveLayer(soft);
        if (!isHeavy) canvas.Scale(1, 0.80f, x, y);      // the sky's picture is drawn out in height
        foreach (var (bx, by, r) in balls)
        {
            var edge = Mix(cloud, foot, deep * (0.70f + 0.30f * Smooth(top, y, by)) + (isHeavy ? 0.35f * Smooth(top, y, by) : 0));
            using var ball = Round(bx, by - r * 0.45f, r * 1.75f, (0, Dye(lit)),
                (0.40f, Dye(isOne ? Mix(lit, edge, 0.5f) : cloud)), (0.88f, Dye(edge)), (1, Dye(edge)));
            canvas.DrawCircle(bx, by, r, ball);
        }
        var shadow = Mix(cloud, foot, isHeavy || inks.HasStars ? 0.75f : 0.45f);      // the foot is one, or each ball would hang down in a fringe
        using var calm = Down(y - (inks.HasStars ? 75 : 46) * size, y - 12 * size, (0, Dye(shadow, 0)), (1, Dye(shadow, 0.92f)));
        (calm.BlendMode, calm.IsAntialias) = (SKBlendMode.SrcATop, false);
        canvas.DrawRect(x - wide * 2, y - 75 * size, wide * 4, 200, calm);
        using var fade = Down(y - 18 * size, y + 1 * size, (0, Ink(0, 0)), (1, Ink(0)));
        (fade.BlendMode, fade.IsAntialias) = (SKBlendMode.DstOut, false);
        canvas.DrawRect(x - wide * 2, y - 18 * size, wide * 4, 200, fade);
        canvas.Restore();
        using var wisp = Plain(inks.Cloud, 0.30f);
        wisp.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5 * size);
        for (int i = 0; i < 4; i++)
            canvas.DrawOval(x + (Hash(seed + i) - 0.5f) * wide * 2, y + (7 * i - 20) * size, wide * (0.5f - 0.09f * i), 3.5f * size, wisp);
    }
}
