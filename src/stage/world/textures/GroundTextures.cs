using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Textures of the ground, of leaves and mist, and the height map. Those of the ground are in grays near white, because its shader adds the colors.</summary>
static class GroundTextures
{
    public const int Size = 512;

    public static void Grass(SKCanvas canvas)
    {
        canvas.Clear(FromRgb(0xE2E2DC));
        Tile(canvas, Size, c =>
        {
            using var p = Stroke();
            for (int i = 0; i < 2600; i++)
            {
                float l = 9 + 15 * Hash(i + 9000), light = Hash(i + 12000), lean = -1.57f + (Hash(i + 7000) - 0.5f) * 0.9f;
                int v = (int)(196 + 59 * light);
                p.StrokeWidth = 2.2f + 2.6f * Hash(i + 3);
                p.Color = new((byte)v, (byte)v, (byte)(v - 22 * light), 110);
                float x = Hash(i) * Size, y = Hash(i + 5000) * Size;
                c.DrawLine(x, y, x + MathF.Cos(lean) * l, y + MathF.Sin(lean) * l, p);
            }
            Bloom(c, 34, 13, 5);
        });
    }

    // Flower-shaped holes that show a color chosen by the biome. They are elongated, because they are seen at a slant.
    static void Bloom(SKCanvas c, int count, float size, int petals)
    {
        using var shade = FillPaint(new SKColor(150, 160, 150, 60));
        using var hole = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.DstOut };
        using var center = FillPaint(new SKColor(255, 236, 170, 150));
        for (int i = 0; i < count; i++)
        {
            float r = size * (0.55f + 0.75f * Hash(i + 611)), angle = Hash(i + 97) * 3;
            c.Save();
            c.Translate(Hash(i + 1313) * Size, Hash(i + 2626) * Size);
            c.Scale(1, 1.75f);
            c.DrawOval(0, r * 0.35f, r * 1.15f, r, shade);
            for (int k = 0; k < petals; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / petals + angle);
                c.DrawCircle(sin * r * 0.58f, cos * r * 0.58f, r * 0.46f, hole);
            }
            c.DrawCircle(0, 0, r * 0.3f, center);
            c.Restore();
        }
    }

    /// <summary>Ripples left by the wind.</summary>
    public static void Sand(SKCanvas canvas)
    {
        const int ripples = 46;
        canvas.Clear(FromRgb(0xE2E2DC));
        Tile(canvas, Size, c =>
        {
            using var p = Stroke();
            for (int i = 0; i < ripples; i++)
            {
                float y = i * (float)Size / ripples;
                using var line = MakePath(o =>
                {
                    o.MoveTo(-10, y);
                    for (int x = 0; x <= Size + 10; x += 8)
                        o.LineTo(x, y + 5 * MathF.Sin(x * MathF.Tau / 256 + i) + 3 * MathF.Sin(x * MathF.Tau / 128 + i * 2));
                });
                p.StrokeWidth = 3 + 3 * Hash(i);
                p.Color = i % 2 == 0 ? new(255, 252, 244, 120) : new(200, 186, 190, 80);
                c.DrawPath(line, p);
            }
            Pebbles(c, 34, 8);
        });
    }

    // Holes in the shape of small stones or fallen leaves.
    static void Pebbles(SKCanvas c, int count, float size)
    {
        using var shade = FillPaint(new SKColor(130, 116, 130, 80));
        using var hole = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.DstOut };
        for (int i = 0; i < count; i++)
        {
            float r = size * (0.4f + 0.9f * Hash(i + 611)), x = Hash(i + 1313) * Size, y = Hash(i + 2626) * Size;
            c.DrawOval(x + 1.5f, y + r * 0.5f, r * 1.2f, r * 1.2f, shade);
            c.DrawOval(x, y, r, r * 1.15f, hole);
        }
    }

    public static void Snow(SKCanvas canvas)
    {
        canvas.Clear(FromRgb(0xF4F6FA));
        Tile(canvas, Size, c =>
        {
            using var p = Stroke();
            p.StrokeWidth = 26;
            for (int i = 0; i < 60; i++)
            {
                p.Color = i % 2 == 0 ? new(255, 255, 255, 60) : new(205, 214, 240, 40);
                float x = Hash(i) * Size, y = Hash(i + 70) * Size;
                c.DrawLine(x, y, x + 70, y + 12 * (Hash(i + 8) - 0.5f), p);
            }
            p.StrokeWidth = 1.6f;
            p.Color = new(255, 255, 255, 230);
            for (int i = 0; i < 260; i++) c.DrawPoint(Hash(i + 400) * Size, Hash(i + 900) * Size, p);
            Pebbles(c, 22, 4);
        });
    }

    /// <summary>Fallen leaves.</summary>
    public static void Litter(SKCanvas canvas)
    {
        canvas.Clear(FromRgb(0xE2E2DC));
        Tile(canvas, Size, c =>
        {
            using var p = FillPaint(SKColors.White);
            for (int i = 0; i < 900; i++)
            {
                float l = 7 + 11 * Hash(i + 9000);
                int v = (int)(178 + 77 * Hash(i + 12000));
                p.Color = new((byte)v, (byte)v, (byte)(v - 18), 130);
                c.Save();
                c.Translate(Hash(i) * Size, Hash(i + 5000) * Size);
                c.RotateDegrees(Hash(i + 7) * 360);
                c.DrawOval(0, 0, l, l * 0.42f, p);
                c.Restore();
            }
            Bloom(c, 16, 13, 5);
        });
    }

    static SKPaint Stroke() => new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round };

    /// <summary>For tree crowns: dark gaps, then dabs from dark to light, each with a bright upper edge.</summary>
    public static void Leaves(SKCanvas canvas)
    {
        const int size = 256, count = 520;
        canvas.Clear(FromRgb(0x6E6A80));
        Tile(canvas, size, c =>
        {
            using var p = FillPaint(SKColors.White);
            for (int i = 0; i < count; i++)
            {
                float R(int k) => Hash(i + 4400 + k);
                float l = 11 + 9 * R(1800), t = i / (float)count;
                int v = (int)(112 + 92 * t + 34 * (R(2700) - 0.5f));
                c.Save();
                c.Translate(R(0) * size, R(900) * size);
                c.RotateDegrees(60 + 75 * R(3600));
                using var leaf = MakePath(o =>
                {
                    o.MoveTo(-l, 0);
                    o.QuadTo(0, -l * 0.62f, l, 0);
                    o.QuadTo(0, l * 0.62f, -l, 0);
                });
                c.Translate(1.5f, 2);
                p.Color = new((byte)(v * 0.62f), (byte)(v * 0.58f), (byte)(v * 0.70f), 150);
                c.DrawPath(leaf, p);
                c.Translate(-1.5f, -2);
                p.Color = new((byte)v, (byte)v, (byte)(v * 0.97f));
                c.DrawPath(leaf, p);
                p.Color = new(255, 255, 240, (byte)(40 + 60 * t));
                c.DrawOval(-l * 0.1f, -l * 0.12f, l * 0.5f, l * 0.10f, p);
                c.Restore();
            }
        });
    }

    /// <summary>Wisps of mist, with their density in the red channel.</summary>
    public static void Mist(SKCanvas canvas)
    {
        const int size = 128;
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++)
            {
                float a = x / (float)size, b = y / (float)size;
                float Sheet(float u, float v) => Fbm(u * 5, v * 5, 3, 3);
                float soft = Mix(Mix(Sheet(a, b), Sheet(a - 1, b), a), Mix(Sheet(a, b - 1), Sheet(a - 1, b - 1), a), b);
                byte d = (byte)(SmoothStep(0.25f, 0.75f, soft) * 255);
                using var p = new SKPaint { Color = new(d, d, d) };
                canvas.DrawPoint(x, y, p);
            }
    }

    /// <summary>The height map of the hills in a ride, in the red channel. It tiles seamlessly.</summary>
    public static void Hills(SKCanvas canvas)
    {
        const int width = 512, height = 256;
        using var bitmap = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
            {
                float a = x / (float)width, b = y / (float)height;
                float Sheet(float u, float v) => Fbm(u * 46 + 3, v * 16 + 5, 0, 3);      // 2 texture rows per ground row: hills about 11 cells wide
                float h = Mix(Mix(Sheet(a, b), Sheet(a - 1, b), a), Mix(Sheet(a, b - 1), Sheet(a - 1, b - 1), a), b);
                byte r = (byte)(Math.Clamp((h - 0.5f) * 1.7f + 0.5f, 0, 1) * 255);
                bitmap.SetPixel(x, y, new(r, r, r));
            }
        using var image = SKImage.FromBitmap(bitmap);
        canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default);
    }
}
