using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Small round pictures of what a trophy asks for: a horse over a log, a heart, a biome. For children who cannot read.</summary>
static class TrophyIcons
{
    const float Radius = 35;

    readonly record struct IconElement(string Icon, float X, float Y, float Size, int TopColor = 0, int BottomColor = 0, float Angle = 0);
    sealed record IconDesign(int Sky, int Ground, params IconElement[] Elements);

    const int Air = 0xA6E0F8, Grass = 0x9CD46A;

    // Uses the first entry whose word is part of the trophy's ID.
    static readonly (string word, IconDesign design)[] designs =
    [
        ("EMBERS", new(0x5A3A70, 0x8A4A7A, new IconElement("ember", 0, 0, 23, 0xFFD86A, 0xF0701E))),
        ("PETALS", new(0xFFF2F8, 0xFFD0E4, new IconElement("petal", 0, 0, 24, 0xFF9CC8, 0xE8508E))),
        ("SUPER", new(0xFFF8D8, 0xFFD98A, new IconElement("star", 0, 0, 30, 0xFFFFFF, 0xFFF0B0), new IconElement("petal", 0, 0, 19, 0xFF9CC8, 0xD83A7E))),
        ("HEARTS", new(0xFFF4F4, 0xFFD4DC, new IconElement("heart", 0, 1, 23, 0xFF7A90, 0xE0304E))),
        ("MAGIC", new(0x7A6AD8, 0x4A3A9A, new IconElement("star", 0, 0, 25, 0xFFF6B8, 0xFFC03A))),
        ("BURST", new(0xFFF0B8, 0xFFB84A, new IconElement("CHARGE", 0, 0, 25, 0xFFFFFF, 0xFFE25A))),
        ("HOPS", new(Air, Grass, new IconElement("pony", 0, -5, 38, Angle: -16), new IconElement("log", 2, 24, 11, 0xB87A4A, 0x7A4826))),
        ("LEAP", new(Air, 0x6AB8E8, new IconElement("pony", 0, -6, 38, Angle: -10), new IconElement("cloud", 0, 21, 13, 0xFFFFFF, 0xDCECFA))),
        ("SLIDE", new(Air, Grass, new IconElement("triangle", 6, 17, 22, 0xC89A5A, 0x8A6238), new IconElement("pony", -2, -7, 36, Angle: 24))),
        ("SIDE", new(Air, Grass, new IconElement("pony", -8, 0, 38), new IconElement("arrow", 18, 4, 12, 0xFFFFFF, 0xFFF0B0))),
        ("CAREFUL", new(0xE8F4FF, 0xA8D0F4, new IconElement("shield", 0, 0, 27, 0x7AB4F4, 0x3A6ACA), new IconElement("heart", 0, -1, 13, 0xFFFFFF, 0xFFE4EA))),
        ("FRIENDS", new(0xFFF8E4, 0xFFE0A8, new IconElement("MINT", -15, 4, 34), new IconElement("ROSE", 14, 3, 34), new IconElement("LILY", 0, 9, 40))),
        ("WOODS", new(Air, Grass, new IconElement("tree", -11, 2, 18, 0xF8A8D0, 0xB85A94), new IconElement("tree", 12, 4, 16, 0x7AC858, 0x3E8A3C))),
        ("FIELDS", new(Air, Grass, new IconElement("flower", -12, 8, 12, 0xFFE26A, 0xF0A020), new IconElement("flower", 12, 8, 12, 0xFF9CC8, 0xE0508E),
            new IconElement("sun", 0, -13, 12, 0xFFF0A0, 0xFFC03A))),
        ("TUNDRA", new(0xA8C8F0, 0xF4FAFF, new IconElement("FREEZE", 0, -2, 26, 0xFFFFFF, 0xE0F0FF))),
        ("DESERT", new(0xFFD89A, 0xE8A85A, new IconElement("sun", 0, -7, 19, 0xFFF6C0, 0xFFB02E), new IconElement("cloud", 0, 27, 17, 0xF4C88A, 0xC88848))),
        ("JUNGLE", new(0x6AB86A, 0x2E6A48, new IconElement("leaf", -6, 2, 21, 0xB8F07A, 0x5AB048), new IconElement("leaf", 12, 8, 14, 0xFFD05A, 0xE88A2E))),
        ("BESTS", new(0xFFF8D8, 0xFFD98A, new IconElement("trophy", 0, 1, 23, 0xFFE88A, 0xE0902A))),
        ("LONG", new(Air, Grass, new IconElement("pony", -7, 3, 38), new IconElement("flag", 16, -8, 13, 0xFF7A90, 0xD8304E))),
        ("RIDES", new(0xE8F8D8, 0xA8DC88, new IconElement("leaf", -15, 15, 13, 0x9CD46A, 0x4E9A48), new IconElement("leaf", 15, 15, 13, 0x9CD46A, 0x4E9A48, 90),
            new IconElement("flower", 0, -2, 26, 0xFFFFFF, 0xFFD8EC))),
        ("RIDE", new(Air, Grass, new IconElement("LILY", -2, 7, 60))),
    ];

    public static IEnumerable<string> Names => designs.Select(it => it.word);
    public static string NameFor(string trophyId) => Array.Find(designs, it => trophyId.Contains(it.word)).word ?? designs[^1].word;

    public static void Draw(SKCanvas c, string name, float radius = Radius)
    {
        c.Scale(radius / Radius);
        var design = Array.Find(designs, it => it.word == name).design;
        using var outline = Circle(0, 0, Radius);
        c.Save();
        c.ClipPath(outline, SKClipOperation.Intersect, true);
        using var sky = VerticalGradient(-Radius, Radius, (0, FromRgb(design.Sky)), (0.62f, FromRgb(design.Sky)), (0.72f, FromRgb(design.Ground)),
            (1, FromRgb(design.Ground)));
        c.DrawPath(outline, sky);
        foreach (var it in design.Elements)
        {
            c.Save();
            c.Translate(it.X, it.Y);
            c.RotateDegrees(it.Angle);
            if (it.Icon == "pony") HorseAtlases.SideView(c, Herd.Get("LILY"), it.Size);
            else if (Array.Find(Herd.All, horse => horse.Id == it.Icon) is { } horse) HorseAtlases.Face(c, horse, it.Size, 1);
            else Icons.Draw(c, it.Icon, 0, 0, it.Size, it.TopColor, it.BottomColor, 0.4f);
            c.Restore();
        }
        c.Restore();
        using var rim = StrokePaint(0xFFFFFF, 2.5f, 0.9f);
        c.DrawPath(outline, rim);
    }
}
