using SkiaSharp;
using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>What a trophy asks for, as a small round picture: a horse over a log, a heart, a land. For those who cannot read.</summary>
static class TrophyPictures
{
    const float Radius = 35;

    readonly record struct Thing(string Icon, float X, float Y, float Size, int Ink = 0, int Low = 0, float Angle = 0);
    sealed record Picture(int Sky, int Ground, params Thing[] Things);

    const int Air = 0xA6E0F8, Grass = 0x9CD46A;

    // By the first word that a trophy's name holds.
    static readonly (string word, Picture picture)[] all =
    [
        ("EMBERS", new(0x5A3A70, 0x8A4A7A, new Thing("ember", 0, 0, 23, 0xFFD86A, 0xF0701E))),
        ("PETALS", new(0xFFF2F8, 0xFFD0E4, new Thing("petal", 0, 0, 24, 0xFF9CC8, 0xE8508E))),
        ("SUPER", new(0xFFF8D8, 0xFFD98A, new Thing("star", 0, 0, 30, 0xFFFFFF, 0xFFF0B0), new Thing("petal", 0, 0, 19, 0xFF9CC8, 0xD83A7E))),
        ("HEARTS", new(0xFFF4F4, 0xFFD4DC, new Thing("heart", 0, 1, 23, 0xFF7A90, 0xE0304E))),
        ("MAGIC", new(0x7A6AD8, 0x4A3A9A, new Thing("star", 0, 0, 25, 0xFFF6B8, 0xFFC03A))),
        ("BURST", new(0xFFF0B8, 0xFFB84A, new Thing("CHARGE", 0, 0, 25, 0xFFFFFF, 0xFFE25A))),
        ("HOPS", new(Air, Grass, new Thing("pony", 0, -5, 38, Angle: -16), new Thing("log", 2, 24, 11, 0xB87A4A, 0x7A4826))),
        ("LEAP", new(Air, 0x6AB8E8, new Thing("pony", 0, -6, 38, Angle: -10), new Thing("cloud", 0, 21, 13, 0xFFFFFF, 0xDCECFA))),
        ("SLIDE", new(Air, Grass, new Thing("triangle", 6, 17, 22, 0xC89A5A, 0x8A6238), new Thing("pony", -2, -7, 36, Angle: 24))),
        ("SIDE", new(Air, Grass, new Thing("pony", -8, 0, 38), new Thing("arrow", 18, 4, 12, 0xFFFFFF, 0xFFF0B0))),
        ("CAREFUL", new(0xE8F4FF, 0xA8D0F4, new Thing("shield", 0, 0, 27, 0x7AB4F4, 0x3A6ACA), new Thing("heart", 0, -1, 13, 0xFFFFFF, 0xFFE4EA))),
        ("FRIENDS", new(0xFFF8E4, 0xFFE0A8, new Thing("MINT", -15, 4, 34), new Thing("ROSE", 14, 3, 34), new Thing("LILY", 0, 9, 40))),
        ("WOODS", new(Air, Grass, new Thing("tree", -11, 2, 18, 0xF8A8D0, 0xB85A94), new Thing("tree", 12, 4, 16, 0x7AC858, 0x3E8A3C))),
        ("FIELDS", new(Air, Grass, new Thing("flower", -12, 8, 12, 0xFFE26A, 0xF0A020), new Thing("flower", 12, 8, 12, 0xFF9CC8, 0xE0508E),
            new Thing("sun", 0, -13, 12, 0xFFF0A0, 0xFFC03A))),
        ("TUNDRA", new(0xA8C8F0, 0xF4FAFF, new Thing("FREEZE", 0, -2, 26, 0xFFFFFF, 0xE0F0FF))),
        ("DESERT", new(0xFFD89A, 0xE8A85A, new Thing("sun", 0, -7, 19, 0xFFF6C0, 0xFFB02E), new Thing("cloud", 0, 27, 17, 0xF4C88A, 0xC88848))),
        ("JUNGLE", new(0x6AB86A, 0x2E6A48, new Thing("leaf", -6, 2, 21, 0xB8F07A, 0x5AB048), new Thing("leaf", 12, 8, 14, 0xFFD05A, 0xE88A2E))),
        ("BESTS", new(0xFFF8D8, 0xFFD98A, new Thing("trophy", 0, 1, 23, 0xFFE88A, 0xE0902A))),
        ("LONG", new(Air, Grass, new Thing("pony", -7, 3, 38), new Thing("flag", 16, -8, 13, 0xFF7A90, 0xD8304E))),
        ("RIDES", new(0xE8F8D8, 0xA8DC88, new Thing("leaf", -15, 15, 13, 0x9CD46A, 0x4E9A48), new Thing("leaf", 15, 15, 13, 0x9CD46A, 0x4E9A48, 90),
            new Thing("flower", 0, -2, 26, 0xFFFFFF, 0xFFD8EC))),
        ("RIDE", new(Air, Grass, new Thing("LILY", -2, 7, 60))),
    ];

    public static IEnumerable<string> Names => all.Select(it => it.word);
    public static string Of(string trophy) => Array.Find(all, it => trophy.Contains(it.word)).word ?? all[^1].word;

    public static void Draw(SKCanvas c, string name, float radius = Radius)
    {
        c.Scale(radius / Radius);
        var picture = Array.Find(all, it => it.word == name).picture;
        using var whole = Circle(0, 0, Radius);
        c.Save();
        c.ClipPath(whole, SKClipOperation.Intersect, true);
        using var sky = Down(-Radius, Radius, (0, Ink(picture.Sky)), (0.62f, Ink(picture.Sky)), (0.72f, Ink(picture.Ground)), (1, Ink(picture.Ground)));
        c.DrawPath(whole, sky);
        foreach (var it in picture.Things)
        {
            c.Save();
            c.Translate(it.X, it.Y);
            c.RotateDegrees(it.Angle);
            if (it.Icon == "pony") HorseThings.Pony(c, Herd.Get("LILY"), it.Size);
            else if (Array.Find(Herd.All, horse => horse.Id == it.Icon) is { } horse) HorseThings.Face(c, horse, it.Size, 1);
            else Icons.Draw(c, it.Icon, 0, 0, it.Size, it.Ink, it.Low, 0.4f);
            c.Restore();
        }
        c.Restore();
        using var rim = Line(0xFFFFFF, 2.5f, 0.9f);
        c.DrawPath(whole, rim);
    }
}
