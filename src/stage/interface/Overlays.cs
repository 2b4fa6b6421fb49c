using SkiaSharp;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>What is laid over a screen while something before it matters: dusk, white paper, or rays of light.</summary>
sealed class Overlays : StageModule
{
    const int Dusk = 0x2A1238, Paper = 0xFFFBF2;
    const float Wide = 2000, High = 1000;
    const string Rays = "Textures/Overlays/Rays", Veil = "Textures/Overlays/Veil";

    public override void Register(Catalogue catalogue)
    {
        Add(OverlayController.eType.DIM_BACKGROUND, Dusk, false);
        Add(OverlayController.eType.FADE_TO_WHITE, Paper, false);
        Add(OverlayController.eType.DIM_BACKGROUND_TOUCH_BLOCKER, Dusk, true);
        Add(OverlayController.eType.FADE_TO_WHITE_TOUCH_BLOCKER, Paper, true);
        Add(OverlayController.eType.DIM_BACKGROUND_LAYER_OVERLAY, Dusk, false);
        Add(OverlayController.eType.TRUMPETS_BACKGROUND, 0xFFFFFF, false, Rays);
        catalogue.Picture(Rays, 1024, 512, Paint);
        catalogue.Picture(Veil, 4, 4, canvas => canvas.Clear(Brush.Ink(0xFFFFFF, 0.6f)));

        void Add(OverlayController.eType type, int color, bool blocks, string? picture = null) =>
            catalogue.Template(OverlayController.OVERLAY_PREFAB_PATH[type], () => Make(type.ToString(), color, blocks, picture));
    }

    // Dusk lets the screen through even when it is full.
    static Node Make(string name, int color, bool blocks, string? picture)
    {
        var node = new Node(name) { LocalScale = new(Wide, High, 1) };
        var sheet = Ui.Quad(node);
        sheet.SharedMaterial!.Tint = Ink(Hex(color));
        if ((picture ?? (color == Dusk ? Veil : null)) is { } path) sheet.SharedMaterial.Picture = Resources.Need<Texture>(path);
        if (blocks)
        {
            node.Add<BoxCollider>().Size = Vector3.One;
            node.Add<TouchBlocker>();
        }
        node.SetLayer(Layers.Named("GUI"), below: true);
        return node;
    }

    // Warm light from the middle, in broad rays.
    static void Paint(SKCanvas canvas)
    {
        using var glow = Brush.Round(512, 256, 560, (0, Brush.Ink(0xFFF6CF)), (0.5f, Brush.Ink(0xFFD98A)), (1, Brush.Ink(0xF6A860)));
        canvas.DrawRect(0, 0, 1024, 512, glow);
        using var light = Brush.Round(512, 256, 600, (0, Brush.Ink(0xFFFFFF, 0.75f)), (1, Brush.Ink(0xFFFFFF, 0)));
        for (int i = 0; i < 16; i++)
        {
            float from = i * MathF.Tau / 16, to = from + MathF.Tau / 32;
            using var ray = Brush.Shape(it =>
            {
                it.MoveTo(512, 256);
                it.LineTo(512 + 700 * MathF.Cos(from), 256 + 700 * MathF.Sin(from));
                it.LineTo(512 + 700 * MathF.Cos(to), 256 + 700 * MathF.Sin(to));
            });
            canvas.DrawPath(ray, light);
        }
    }
}
