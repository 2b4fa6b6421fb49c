using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The sign that the program bears on a desktop: LILY with a flower on a rounded plate. The small ones show less of her, and that larger.</summary>
sealed class AppIcon : StageModule
{
    static readonly int[] sizes = [16, 24, 32, 48, 64, 128, 256, 512];

    public override void Register(Catalogue catalogue)
    {
        foreach (int size in sizes) catalogue.Picture("Textures/Icon/" + size, size, size, canvas => Paint(canvas, size), isBackdrop: true);
    }

    static void Paint(SKCanvas canvas, int size)
    {
        bool isSmall = size < 48;
        float one = size / 100f, edge = isSmall ? 0 : 3 * one;
        using var plate = Brush.Box(edge, edge, size - 2 * edge, size - 2 * edge, 22 * one);
        using var sky = Brush.Round(56 * one, 40 * one, 72 * one, (0, Brush.Ink(0xA4ECF4)), (0.55f, Brush.Ink(0x3DB2DE)), (1, Brush.Ink(0x2C6CC4)));
        canvas.DrawPath(plate, sky);
        canvas.Save();
        canvas.ClipPath(plate, SKClipOperation.Intersect, true);
        var horse = Herd.Get("LILY");
        var model = HorseShapes.Sculpt(horse, Detail.Stable).Make();
        var view = Matrix4x4.CreateTranslation(-horse.Stature.Fit(model.OnHead(0, 0.10f, 0.16f))) * Matrix4x4.CreateRotationY(MathF.PI - 0.6f);
        var bloom = new Shape { Gloss = 0.15f };                    // larger than hers: from afar it must be a flower
        model.Blossom(bloom, model.OnHead(isSmall ? 0.32f : 0.27f, 0.18f, 0), V(0.62f, 0.2f, 1), isSmall ? 0.25f : 0.22f, 5,
            Hex(isSmall ? 0xFFFFFF : 0xFF8FB8), Hex(0xFFFFFF), Hex(0xFFB810), 0.4f, 0.38f, 0.5f);
        var lily = new Shape().Join(model.Skin).Join(model.Mane).Join(model.Tail).Join(model.Tuft).Join(model.Fit(bloom));
        Portrait.Draw(canvas, 51 * one, (isSmall ? 53 : 52) * one, (isSmall ? 106 : 94) * one, 0, !isSmall, new(-0.7f), new(0.7f), view, (lily, null));
        canvas.Restore();
        if (isSmall) return;
        using var rim = Brush.Line(0xB8742A, 4.4f * one);
        using var gold = Brush.Down(0, size, (0, Brush.Ink(0xFFF0B0)), (0.4f, Brush.Ink(Brush.Gold)), (1, Brush.Ink(0xE09A2C)));
        (gold.Style, gold.StrokeWidth) = (SKPaintStyle.Stroke, 3 * one);
        canvas.DrawPath(plate, rim);
        canvas.DrawPath(plate, gold);
    }
}
