using SkiaSharp;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Cover a screen while something in front of it matters: dusk, white paper, or rays of light.</summary>
sealed class Overlays : StageModule
{
    const int Dusk = 0x2A1238, Paper = 0xFFFBF2;
    const float Width = 2000, Height = 1000;
    const string Rays = "Textures/Overlays/Rays", Veil = "Textures/Overlays/Veil";

    public override void Register(AssetRegistry registry)
    {
        Add(OverlayController.eType.DIM_BACKGROUND, Dusk, false);
        Add(OverlayController.eType.FADE_TO_WHITE, Paper, false);
        Add(OverlayController.eType.DIM_BACKGROUND_TOUCH_BLOCKER, Dusk, true);
        Add(OverlayController.eType.FADE_TO_WHITE_TOUCH_BLOCKER, Paper, true);
        Add(OverlayController.eType.DIM_BACKGROUND_LAYER_OVERLAY, Dusk, false);
        Add(OverlayController.eType.TRUMPETS_BACKGROUND, 0xFFFFFF, false, Rays);
        registry.AddTexture(Rays, 1024, 512, Paint);
        registry.AddTexture(Veil, 4, 4, canvas => canvas.Clear(Paints.FromRgb(0xFFFFFF, 0.6f)));

        void Add(OverlayController.eType type, int color, bool blocks, string? texturePath = null) =>
            registry.AddTemplate(OverlayController.OVERLAY_PREFAB_PATH[type], () => Make(type.ToString(), color, blocks, texturePath));
    }

    // The screen shows through the dusk even at full opacity.
    static Node Make(string name, int color, bool blocks, string? texturePath)
    {
        var node = new Node(name) { LocalScale = new(Width, Height, 1) };
        var quad = Ui.Quad(node);
        quad.SharedMaterial!.Tint = ToColor(Hex(color));
        if ((texturePath ?? (color == Dusk ? Veil : null)) is { } path) quad.SharedMaterial.Texture = Resources.LoadRequired<Texture>(path);
        if (blocks)
        {
            node.Add<BoxCollider>().Size = Vector3.One;
            node.Add<TouchBlocker>();
        }
        node.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
        return node;
    }

    // Warm light from the middle, in broad rays.
    static void Paint(SKCanvas canvas)
    {
        using var glow = Paints.RadialGradient(512, 256, 560, (0, Paints.FromRgb(0xFFF6CF)), (0.5f, Paints.FromRgb(0xFFD98A)), (1, Paints.FromRgb(0xF6A860)));
        canvas.DrawRect(0, 0, 1024, 512, glow);
        using var light = Paints.RadialGradient(512, 256, 600, (0, Paints.FromRgb(0xFFFFFF, 0.75f)), (1, Paints.FromRgb(0xFFFFFF, 0)));
        for (int i = 0; i < 16; i++)
        {
            float from = i * MathF.Tau / 16, to = from + MathF.Tau / 32;
            using var ray = Paints.MakePath(it =>
            {
                it.MoveTo(512, 256);
                it.LineTo(512 + 700 * MathF.Cos(from), 256 + 700 * MathF.Sin(from));
                it.LineTo(512 + 700 * MathF.Cos(to), 256 + 700 * MathF.Sin(to));
            });
            canvas.DrawPath(ray, light);
        }
    }
}
