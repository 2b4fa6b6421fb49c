using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The desktop icon: LILY with a flower on a rounded plate. Small sizes show less of her, but larger.</summary>
sealed class AppIcon : StageModule
{
    static readonly int[] sizes = [16, 24, 32, 48, 64, 128, 256, 512];

    public override void Register(AssetRegistry registry)
    {
        foreach (int size in sizes) registry.AddTexture("Textures/Icon/" + size, size, size, canvas => Paint(canvas, size), isBackdrop: true);
    }

    static void Paint(SKCanvas canvas, int size)
    {
        bool isSmall = size < 48;
        float percent = size / 100f, margin = isSmall ? 0 : 3 * percent;
        using var plate = Paints.RoundRect(margin, margin, size - 2 * margin, size - 2 * margin, 22 * percent);
        using var sky = Paints.RadialGradient(56 * percent, 40 * percent, 72 * percent, (0, Paints.FromRgb(0xA4ECF4)), (0.55f, Paints.FromRgb(0x3DB2DE)),
            (1, Paints.FromRgb(0x2C6CC4)));
        canvas.DrawPath(plate, sky);
        canvas.Save();
        canvas.ClipPath(plate, SKClipOperation.Intersect, true);
        var horse = Herd.Get("LILY");
        var model = HorseMeshes.ModelOf(horse, Detail.Stable).Make();
        var view = Matrix4x4.CreateTranslation(-horse.Stature.Deform(model.HeadPoint(0, 0.10f, 0.16f))) * Matrix4x4.CreateRotationY(MathF.PI - 0.6f);
        var bloom = new MeshBuilder { Gloss = 0.15f };              // larger than in the game, so that it still reads as a flower when small
        model.Blossom(bloom, model.HeadPoint(isSmall ? 0.32f : 0.27f, 0.18f, 0), V(0.62f, 0.2f, 1), isSmall ? 0.25f : 0.22f, 5,
            Hex(isSmall ? 0xFFFFFF : 0xFF8FB8), Hex(0xFFFFFF), Hex(0xFFB810), 0.4f, 0.38f, 0.5f);
        var lily = new MeshBuilder().Merge(model.BodyMesh).Merge(model.Mane).Merge(model.Tail).Merge(model.Forelock).Merge(model.Deform(bloom));
        Portrait.Draw(canvas, 51 * percent, (isSmall ? 53 : 52) * percent, (isSmall ? 106 : 94) * percent, 0, !isSmall, new(-0.7f), new(0.7f), view, (lily, null));
        canvas.Restore();
        if (isSmall) return;
        using var rim = Paints.StrokePaint(0xB8742A, 4.4f * percent);
        using var gold = Paints.VerticalGradient(0, size, (0, Paints.FromRgb(0xFFF0B0)), (0.4f, Paints.FromRgb(Paints.Gold)), (1, Paints.FromRgb(0xE09A2C)));
        (gold.Style, gold.StrokeWidth) = (SKPaintStyle.Stroke, 3 * percent);
        canvas.DrawPath(plate, rim);
        canvas.DrawPath(plate, gold);
    }
}
