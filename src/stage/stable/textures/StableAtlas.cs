using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Sprites of the stable's screens that all horses share.</summary>
sealed class StableAtlas : StageModule
{
    public const string Path = "Atlases/Stable";
    public const int FruitSize = 150, BrushSize = 176, WheelSize = 292, MeterWidth = 330, TrayWidth = 500, TrayHeight = 136;
    public const float SlotSpacing = 114;

    static readonly Matrix4x4 tiltedView = Matrix4x4.CreateRotationX(0.30f);

    /// <summary>What armor improves, each with its color and icon.</summary>
    public static readonly (eArmourId.eEnhancement kind, string spriteName, int color, string icon)[] Enhancements =
    [
        (eArmourId.eEnhancement.PETAL, "Enhancement_Petal", 0xC35EA9, "petal"), (eArmourId.eEnhancement.POWERUP, "Enhancement_Powerup", 0x42C4C0, "TRANSFORM"),
        (eArmourId.eEnhancement.HEART, "Enhancement_Heart", 0xD94D58, "heart"), (eArmourId.eEnhancement.EMBER, "Enhancement_Ember", 0xE8793B, "ember"),
    ];

    public override void Register(AssetRegistry registry)
    {
        AtlasMaker.Register(registry, Path, atlas =>
        {
            foreach (var (_, picture, make) in Fruits.All)
                atlas.Add(picture, FruitSize + 30, FruitSize + 30, canvas => Portrait.Draw(canvas, make(), 0, 4, FruitSize * 0.92f));
            foreach (var (id, color) in BrushMeshes.All)
                atlas.Add("Brush_" + id, BrushSize + 20, 196, canvas =>
                {
                    Portrait.Draw(canvas, BrushMeshes.Make(id, color), 0, 6, BrushSize, -12, view: tiltedView);
                    BrushTrails.DrawIcon(canvas, id, 22, -52, 27);
                });
            StableSprites.Add(atlas);
            foreach (var (_, picture, color, icon) in Enhancements) atlas.Add(picture, 96, 108, canvas => RoundSprites.Button(canvas, 0, 0, 38, color, icon));
        });
        registry.AddTexture("Textures/Stable/Glow", 128, 128, canvas =>
        {
            using var soft = RadialGradient(64, 64, 64, (0, FromRgb(0xFFFFFF, 0.9f)), (0.25f, FromRgb(0xFFFFFF, 0.5f)), (0.6f, FromRgb(0xFFFFFF, 0.14f)),
                (1, FromRgb(0xFFFFFF, 0)));
            canvas.DrawRect(0, 0, 128, 128, soft);
        });
    }
}
