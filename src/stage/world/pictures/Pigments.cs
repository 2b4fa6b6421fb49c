using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Small words for painting pictures once.</summary>
static class Pigments
{
    public static SKColor Dye(int rgb, float alpha = 1) => new((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb, (byte)(Math.Clamp(alpha, 0, 1) * 255));
    public static SKColor Dye(Vector3 ink, float alpha = 1) => new(Part(ink.X), Part(ink.Y), Part(ink.Z), Part(alpha));
    static byte Part(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);

    public static SKPaint Fill(SKColor color) => new() { Color = color, IsAntialias = true };
    public static SKPaint Fill(SKShader shader) => new() { Shader = shader, IsAntialias = true };

    /// <summary>Colours from one height to another.</summary>
    public static SKShader Down(float from, float to, params (float at, SKColor color)[] stops) => SKShader.CreateLinearGradient(new(0, from), new(0, to),
        [.. stops.Select(stop => stop.color)], [.. stops.Select(stop => stop.at)], SKShaderTileMode.Clamp);

    public static SKShader Round(float x, float y, float radius, params (float at, SKColor color)[] stops) => SKShader.CreateRadialGradient(new(x, y), radius,
        [.. stops.Select(stop => stop.color)], [.. stops.Select(stop => stop.at)], SKShaderTileMode.Clamp);

    public static SKPath Outline(Action<SKPathBuilder> draw)
    {
        using var builder = new SKPathBuilder();
        draw(builder);
        return builder.Detach();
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
}
