using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Colors, strokes and shapes for everything that is painted. Colors are written 0xRRGGBB; y points down.</summary>
static class Paints
{
    public const int Wood = 0x8A5634, WoodLight = 0xC98B54, Cream = 0xFFF4DC, TextColor = 0x5A3424, Leaf = 0x6DBB4A, Gold = 0xFFC83C;

    public static SKColor FromRgb(int rgb, float alpha = 1) => new((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb, (byte)(Math.Clamp(alpha, 0, 1) * 255));

    public static SKColor ToSkColor(Vector3 color, float alpha = 1) => new(ToByte(color.X), ToByte(color.Y), ToByte(color.Z), ToByte(alpha));
    static byte ToByte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);

    /// <summary>Lightens toward white (above 0) or darkens (below 0).</summary>
    public static int Lighten(int rgb, float amount)
    {
        var color = amount > 0 ? Mix(Hex(rgb), Vector3.One, amount) : Hex(rgb) * (1 + amount);
        return (int)(color.X * 255) << 16 | (int)(color.Y * 255) << 8 | (int)(color.Z * 255);
    }

    public static SKPaint FillPaint(int rgb, float alpha = 1) => FillPaint(FromRgb(rgb, alpha));
    public static SKPaint FillPaint(SKColor color) => new() { Color = color, IsAntialias = true };

    public static SKPaint StrokePaint(int rgb, float width, float alpha = 1) =>
        new() { Color = FromRgb(rgb, alpha), IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width, StrokeCap = SKStrokeCap.Round };

    public static SKPaint VerticalGradient(float top, float bottom, params (float at, SKColor color)[] stops) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateLinearGradient(new(0, top), new(0, bottom), Colors(stops), Positions(stops), SKShaderTileMode.Clamp)
    };

    /// <summary>The gold of rings, rims and frames.</summary>
    public static SKPaint GoldGradient(float top, float bottom) =>
        VerticalGradient(top, bottom, (0, FromRgb(0xFFF0B0)), (0.5f, FromRgb(Gold)), (1, FromRgb(0xC9822A)));

    public static SKPaint HorizontalGradient(float left, float right, params (float at, SKColor color)[] stops) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateLinearGradient(new(left, 0), new(right, 0), Colors(stops), Positions(stops), SKShaderTileMode.Clamp)
    };

    public static SKPaint RadialGradient(float x, float y, float r, params (float at, SKColor color)[] stops) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateRadialGradient(new(x, y), r, Colors(stops), Positions(stops), SKShaderTileMode.Clamp)
    };

    /// <summary>White with these opacities.</summary>
    public static (float at, SKColor color)[] WhiteStops(params (float at, float alpha)[] stops) =>
        [.. stops.Select(stop => (stop.at, FromRgb(0xFFFFFF, stop.alpha)))];

    static SKColor[] Colors((float at, SKColor color)[] stops) => [.. stops.Select(stop => stop.color)];
    static float[] Positions((float at, SKColor color)[] stops) => [.. stops.Select(stop => stop.at)];

    public static SKPath MakePath(Action<SKPathBuilder> draw)
    {
        using var builder = new SKPathBuilder();
        draw(builder);
        return builder.Detach();
    }

    public static SKPath Circle(float x, float y, float r) => MakePath(it => it.AddCircle(x, y, r));
    public static SKPath RoundRect(float x, float y, float w, float h, float r) => MakePath(it => it.AddRoundRect(new SKRect(x, y, x + w, y + h), r, r));

    /// <summary>A soft plum-colored shadow, never black.</summary>
    public static void Shadow(SKCanvas canvas, SKPath path, float blur, float offset, float alpha = 0.35f)
    {
        using var paint = new SKPaint { Color = FromRgb(0x2A1238, alpha), IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur) };
        canvas.Save();
        canvas.Translate(0, offset);
        canvas.DrawPath(path, paint);
        canvas.Restore();
    }

    /// <summary>Paints a texture that tiles without seams: what crosses one edge comes in again at the opposite one.</summary>
    public static void Tile(SKCanvas canvas, int size, Action<SKCanvas> paint, bool alsoHorizontally = true)
    {
        for (int x = alsoHorizontally ? -1 : 0; x <= (alsoHorizontally ? 1 : 0); x++)
            for (int y = -1; y <= 1; y++)
            {
                canvas.Save();
                canvas.Translate(x * size, y * size);
                paint(canvas);
                canvas.Restore();
            }
    }

    /// <summary>A small label with round ends: darker at the bottom, with a border and a shadow.</summary>
    public static void Plate(SKCanvas canvas, SKRect bounds, int light, int dark, int rim, float width)
    {
        using var whole = RoundRect(bounds.Left, bounds.Top, bounds.Width, bounds.Height, bounds.Height / 2);
        Shadow(canvas, whole, 4, 3);
        using var face = VerticalGradient(bounds.Top, bounds.Bottom, (0, FromRgb(light)), (1, FromRgb(dark)));
        canvas.DrawPath(whole, face);
        using var line = StrokePaint(rim, width);
        canvas.DrawPath(whole, line);
    }
}
