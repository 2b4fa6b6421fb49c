using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Inks and strokes that all painted pictures share. Colours are written 0xRRGGBB; y runs down.</summary>
static class Brush
{
    public const int Wood = 0x8A5634, WoodLight = 0xC98B54, Cream = 0xFFF4DC, Letters = 0x5A3424, Leaf = 0x6DBB4A, Gold = 0xFFC83C;

    public static SKColor Ink(int rgb, float alpha = 1) => new((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb, (byte)(Math.Clamp(alpha, 0, 1) * 255));

    public static SKColor Dye(Vector3 ink, float alpha = 1) => new(Part(ink.X), Part(ink.Y), Part(ink.Z), Part(alpha));
    static byte Part(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);

    /// <summary>Lighter towards white (above 0) or darker (below 0).</summary>
    public static int Tone(int rgb, float way)
    {
        var ink = way > 0 ? Mix(Hex(rgb), Vector3.One, way) : Hex(rgb) * (1 + way);
        return (int)(ink.X * 255) << 16 | (int)(ink.Y * 255) << 8 | (int)(ink.Z * 255);
    }

    public static SKPaint Plain(int rgb, float alpha = 1) => Plain(Ink(rgb, alpha));
    public static SKPaint Plain(SKColor color) => new() { Color = color, IsAntialias = true };

    public static SKPaint Line(int rgb, float width, float alpha = 1) =>
        new() { Color = Ink(rgb, alpha), IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width, StrokeCap = SKStrokeCap.Round };

    /// <summary>Colours from top to bottom.</summary>
    public static SKPaint Down(float top, float bottom, params (float at, SKColor color)[] stops) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateLinearGradient(new(0, top), new(0, bottom), Colors(stops), Places(stops), SKShaderTileMode.Clamp)
    };

    /// <summary>The gold of rings, rims and frames.</summary>
    public static SKPaint Golden(float top, float bottom) => Down(top, bottom, (0, Ink(0xFFF0B0)), (0.5f, Ink(Gold)), (1, Ink(0xC9822A)));

    /// <summary>Colours from left to right.</summary>
    public static SKPaint Across(float left, float right, params (float at, SKColor color)[] stops) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateLinearGradient(new(left, 0), new(right, 0), Colors(stops), Places(stops), SKShaderTileMode.Clamp)
    };

    /// <summary>Colours from the middle outwards.</summary>
    public static SKPaint Round(float x, float y, float r, params (float at, SKColor color)[] stops) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateRadialGradient(new(x, y), r, Colors(stops), Places(stops), SKShaderTileMode.Clamp)
    };

    /// <summary>White that is more or less there.</summary>
    public static (float at, SKColor color)[] Light(params (float at, float power)[] stops) => [.. stops.Select(stop => (stop.at, Ink(0xFFFFFF, stop.power)))];

    static SKColor[] Colors((float at, SKColor color)[] stops) => [.. stops.Select(stop => stop.color)];
    static float[] Places((float at, SKColor color)[] stops) => [.. stops.Select(stop => stop.at)];

    public static SKPath Shape(Action<SKPathBuilder> draw)
    {
        using var builder = new SKPathBuilder();
        draw(builder);
        return builder.Detach();
    }

    public static SKPath Circle(float x, float y, float r) => Shape(it => it.AddCircle(x, y, r));
    public static SKPath Box(float x, float y, float w, float h, float r) => Shape(it => it.AddRoundRect(new SKRect(x, y, x + w, y + h), r, r));

    /// <summary>A soft shadow of plum, never black.</summary>
    public static void Shadow(SKCanvas canvas, SKPath path, float blur, float below, float alpha = 0.35f)
    {
        using var paint = new SKPaint { Color = Ink(0x2A1238, alpha), IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur) };
        canvas.Save();
        canvas.Translate(0, below);
        canvas.DrawPath(path, paint);
        canvas.Restore();
    }

    /// <summary>Paints so that the picture repeats without a seam: what hangs over an edge comes in again on the other side.</summary>
    public static void Tile(SKCanvas canvas, int size, Action<SKCanvas> paint, bool acrossToo = true)
    {
        for (int x = acrossToo ? -1 : 0; x <= (acrossToo ? 1 : 0); x++)
            for (int y = -1; y <= 1; y++)
            {
                canvas.Save();
                canvas.Translate(x * size, y * size);
                paint(canvas);
                canvas.Restore();
            }
    }

    /// <summary>A small board with round ends that something is written on: darker below, with a rim and its shadow.</summary>
    public static void Plate(SKCanvas canvas, SKRect place, int light, int deep, int rim, float width)
    {
        using var whole = Box(place.Left, place.Top, place.Width, place.Height, place.Height / 2);
        Shadow(canvas, whole, 4, 3);
        using var face = Down(place.Top, place.Bottom, (0, Ink(light)), (1, Ink(deep)));
        canvas.DrawPath(whole, face);
        using var line = Line(rim, width);
        canvas.DrawPath(whole, line);
    }
}
