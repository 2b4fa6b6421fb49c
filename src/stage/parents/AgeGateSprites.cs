using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Sprites for the picture keys of the age gate: plain white shapes, and T-shirts with a motif.</summary>
sealed class AgeGateSprites : StageModule
{
    const int Size = 256;

    static readonly string[] shapes = ["Triangle", "Square", "Circle", "Heart"];
    static readonly (string name, string icon, int color)[] shirts =
    [
        ("Apple", "apple", 0xD8C08A), ("Cloud", "cloud", 0x9CC4D8), ("Flower", "flower", 0xE0B4C8), ("Heart", "heart", 0xC4B4DC), ("House", "house", 0xB8C89A),
        ("Leaf", "leaf", 0xD8B08A), ("Airplane", "airplane", 0xA8BCE0), ("Star", "star", 0xA4CCBC), ("Sun", "sun", 0xC8B8A4)
    ];

    public override void Register(AssetRegistry registry)
    {
        foreach (string shape in shapes)
            registry.AddTexture("Sprites/" + shape, Size, Size,
                canvas => Icons.Draw(canvas, shape.ToLowerInvariant(), Size / 2, Size / 2, Size * 0.42f, 0xFFFFFF, shadowOpacity: 0));
        foreach (var (name, icon, color) in shirts)
            registry.AddTexture("Sprites/ExitGate/" + name, Size, Size, canvas =>
            {
                Icons.Draw(canvas, "shirt", Size / 2, Size / 2, Size * 0.44f, color, Lighten(color, -0.08f), 0.15f);
                Icons.Draw(canvas, icon, Size / 2, Size * 0.55f, Size * 0.17f, 0xFFFFFF, shadowOpacity: 0);
            });
    }
}
