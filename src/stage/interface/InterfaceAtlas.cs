using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Sprites that all screens share. Every button has three: its name, and its name with "Down" and "Grey".</summary>
sealed class InterfaceAtlas : StageModule
{
    public const string Buttons = "Atlases/Interface", Backgrounds = "Atlases/Sheets";
    public const int Radius = 46;                                   // of a normal button, 92 wide
    public const int CardWidth = 620, CardHeight = 430, FlatWidth = 250, FlatHeight = 88, RestWidth = 560, RestHeight = 250;

    const int Blue = 0x4FA6F0, Green = 0x58BE6A, Orange = 0xFFA52E, Violet = 0x8A7AE8, Red = 0xF0505A, Teal = 0x4CC0B4, Pink = 0xF070A8, Brown = 0xA8744A;

    static readonly (string name, string icon, int color)[] buttons =
    [
        ("Home", "home", Blue), ("Pause", "pause", Blue), ("Again", "again", Orange), ("Rest", "moon", Violet),
        ("Play", "play", Green), ("Check", "check", Green), ("Tree", "tree", Green), ("Trophy", "trophy", Orange), ("Armour", "shield", Orange),
        ("Close", "close", Red), ("Food", "apple", Red), ("Brush", "brush", Teal), ("Decorate", "flower", Pink), ("Heart", "heart", Pink),
        ("GrownUps", "grown", Brown), ("Games", "games", Brown), ("Gift", "gift", Pink), ("Next", "next", Teal)
    ];

    public override void Register(AssetRegistry registry)
    {
        AtlasMaker.Register(registry, Buttons, atlas =>
        {
            const int size = 132;                                   // with room for the shadow
            foreach (var (name, icon, color) in buttons)
            {
                atlas.Add(name, size, size, canvas => RoundSprites.Button(canvas, 0, 0, Radius, color, icon));
                atlas.Add(name + "Down", size, size, canvas => RoundSprites.Button(canvas, 0, 0, Radius, Lighten(color, -0.08f), icon, hasShadow: false));
                atlas.Add(name + "Grey", size, size, canvas => RoundSprites.Button(canvas, 0, 0, Radius, color, icon, isGray: true));
            }
            atlas.Add("Halo", 172, 172, canvas => RoundSprites.Halo(canvas, 0, 0, Radius));
            atlas.Add("Ember", 60, 60, canvas => RoundSprites.Ember(canvas, 0, 0, 15));
            atlas.Add("Ladybird", 56, 56, canvas => RoundSprites.Ladybird(canvas, 17));
            atlas.Add("ChosenRound", 136, 136, canvas => Ring(canvas, 114, 114, 57));
            atlas.Add("ChosenFlat", FlatWidth + 44, FlatHeight + 44, canvas => Ring(canvas, FlatWidth + 22, FlatHeight + 22, 40));
        });
        AtlasMaker.Register(registry, Backgrounds, atlas =>
        {
            atlas.Add("Card", CardWidth + 60, CardHeight + 60, canvas => Panels.Paper(canvas, -CardWidth / 2, -CardHeight / 2, CardWidth, CardHeight));
            atlas.Add("Panel", CardWidth + 80, CardHeight + 80, canvas => Panels.Panel(canvas, -CardWidth / 2, -CardHeight / 2, CardWidth, CardHeight));
            atlas.Add("RestPanel", RestWidth + 70, RestHeight + 150, canvas =>
            {
                Panels.Panel(canvas, -RestWidth / 2, -RestHeight / 2, RestWidth, RestHeight);
                Panels.Ribbon(canvas, 0, -RestHeight / 2 + 2, 390, 0x7A68D8);
                AnimalDrawings.DrawSnail(canvas, RestWidth / 2 - 58, -RestHeight / 2 - 17, 20);
            });
            foreach (var (suffix, tone) in ((string, float)[])[("", 0), ("Down", -0.12f), ("Grey", 0.5f)])
                atlas.Add("Flat" + suffix, FlatWidth, FlatHeight,
                    canvas => Panels.FlatButton(canvas, -FlatWidth / 2, -FlatHeight / 2, FlatWidth, FlatHeight, Lighten(0xEFE5D0, tone)));
        });
    }

    // Focus ring: cream with a dark edge, visible on any background.
    static void Ring(SKCanvas canvas, float w, float h, float r)
    {
        using var dark = StrokePaint(0x4A2450, 13);
        using var light = StrokePaint(0xFFFBEA, 7);
        canvas.DrawRoundRect(-w / 2, -h / 2, w, h, r, r, dark);
        canvas.DrawRoundRect(-w / 2, -h / 2, w, h, r, r, light);
    }
}
