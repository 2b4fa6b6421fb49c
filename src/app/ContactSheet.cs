using SkiaSharp;

namespace Velmora.App;

/// <summary>Collects many small pictures with their names on one page. Saves a page to the folder when it is full.</summary>
sealed class ContactSheet(string folder, string name, int columns, int rows)
{
    const int Width = 1920, CaptionHeight = 22, Gap = 4;

    readonly List<(SKBitmap picture, string caption)> cells = [];
    int page;

    public void Add(Texture texture, string caption)
    {
        var info = new SKImageInfo(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var image = SKBitmap.Decode(texture.EncodePng());
        int width = Width / columns - Gap;
        cells.Add((image.Resize(info.WithSize(width, Math.Max(1, width * texture.Height / texture.Width)),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)), caption));
        if (cells.Count == columns * rows) Save();
    }

    public void Save()
    {
        if (cells.Count == 0) return;
        int cellWidth = Width / columns, cellHeight = cells.Max(cell => cell.picture.Height) + CaptionHeight + Gap;
        using var sheet = new SKBitmap(Width, (cells.Count + columns - 1) / columns * cellHeight);
        using var canvas = new SKCanvas(sheet);
        using var typeface = SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "content/Fonts/VelmoraRound-Bold.ttf"));
        using var font = new SKFont(typeface, 15);
        using var paint = new SKPaint { Color = new(0x3E, 0x21, 0x48), IsAntialias = true };
        canvas.Clear(new SKColor(0xFF, 0xF8, 0xEC));
        for (int i = 0; i < cells.Count; i++)
        {
            var (picture, caption) = cells[i];
            int x = i % columns * cellWidth + Gap / 2, y = i / columns * cellHeight;
            canvas.DrawBitmap(picture, x, y, SKSamplingOptions.Default);
            while (caption.Length > 8 && font.MeasureText(caption) > cellWidth - 8) caption = caption[1..];
            canvas.DrawText(caption, x + cellWidth / 2f, y + cellHeight - CaptionHeight + 14, SKTextAlign.Center, font, paint);
            picture.Dispose();
        }
        using var data = sheet.Encode(SKEncodedImageFormat.Png, 100);
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(Path.Combine(folder, $"{name}{(page++ == 0 && cells.Count < columns * rows ? "" : " " + page)}.png"), data.ToArray());
        cells.Clear();
    }
}
