using SkiaSharp;

namespace Engine;

// Turns painted pictures into textures.
internal static class Pictures
{
    public static Texture Painted(int width, int height, Action<SKCanvas> paint)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear(SKColors.Transparent);
            paint(canvas);
        }
        using var image = SKImage.FromBitmap(bitmap);
        using var file = image.Encode(SKEncodedImageFormat.Png, 100);
        var texture = new Texture(width, height, mipmaps: true);
        texture.Decode(file.ToArray());
        return texture;
    }
}
