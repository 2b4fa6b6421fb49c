using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>The pictures of the stable's screens that all horses share.</summary>
sealed class StableAtlas : StageModule
{
    public const string Path = "Atlases/Stable";
    public const int FruitSize = 150, BrushSize = 176, WheelSize = 292, MoodWidth = 330, TrayWidth = 500, TrayHeight = 136;
    public const float TrayStep = 114;

    static readonly Matrix4x4 fromAbove = Matrix4x4.CreateRotationX(0.30f);

    /// <summary>What armour gives: its colour, its sign.</summary>
    public static readonly (eArmourId.eEnhancement kind, string picture, int ink, string icon)[] Gains =
    [
        (eArmourId.eEnhancement.PETAL, "Enhancement_Petal", 0xC35EA9, "petal"), (eArmourId.eEnhancement.POWERUP, "Enhancement_Powerup", 0x42C4C0, "TRANSFORM"),
        (eArmourId.eEnhancement.HEART, "Enhancement_Heart", 0xD94D58, "heart"), (eArmourId.eEnhancement.EMBER, "Enhancement_Ember", 0xE8793B, "ember"),
    ];

    public override void Register(Catalogue catalogue)
    {
        AtlasMaker.Register(catalogue, Path, atlas =>
        {
            foreach (var (_, picture, make) in Fruits.All)
                atlas.Add(picture, FruitSize + 30, FruitSize + 30, canvas => Portrait.Draw(canvas, make(), 0, 4, FruitSize * 0.92f));
            foreach (var (id, ink) in BrushThing.All)
                atlas.Add("Brush_" + id, BrushSize + 20, 196, canvas =>
                {
                    Portrait.Draw(canvas, BrushThing.Make(id, ink), 0, 6, BrushSize, -12, view: fromAbove);
                    BrushTrails.Sign(canvas, id, 22, -52, 27);
                });
            StablePieces.Add(atlas);
            foreach (var (_, picture, ink, icon) in Gains) atlas.Add(picture, 96, 108, canvas => Enamel.Button(canvas, 0, 0, 38, ink, icon));
        });
        catalogue.Picture("Textures/Stable/Glow", 128, 128, canvas =>
        {
            using var soft = Round(64, 64, 64, (0, Ink(0xFFFFFF, 0.9f)), (0.25f, Ink(0xFFFFFF, 0.5f)), (0.6f, Ink(0xFFFFFF, 0.14f)), (1, Ink(0xFFFFFF, 0)));
            canvas.DrawRect(0, 0, 128, 128, soft);
        });
    }
}
