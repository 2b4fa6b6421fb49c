using SkiaSharp;
using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>The pictures of the screens that follow a ride.</summary>
sealed class PayoffAtlas : StageModule
{
    public const string Path = "Atlases/Payoff";
    public const int FlowerSize = 230;

    public override void Register(Catalogue c) => AtlasMaker.Register(c, Path, atlas =>
    {
        Panel(atlas, "FailedPanel", 680, 330, 0x62B04A);
        Panel(atlas, "ContinuePanel", 600, 440, 0xE0598A);
        Panel(atlas, "DoublePanel", 660, 400, 0xF2A03A);
        Panel(atlas, "BonusPanel", 400, 160, 0x7A5AD0);
        atlas.Add("PlainPanel", 420, 206, canvas => Frames.Panel(canvas, -180, -65, 360, 130));
        atlas.Add("PortraitRing", 252, 252, PortraitRing);
        foreach (var (activity, icon, ink, low) in ((string, string, int, int)[])
            [("BRUSH", "brush", 0x6ED8CC, 0x2E9A90), ("FOOD", "apple", 0xFF8A70, 0xD42F3A),
                ("DECOR", "flower", 0xFFA8D0, 0xE0598A), ("ARMOR", "shield", 0xFFC070, 0xE88A2A)])
            atlas.Add("Notification_" + activity, 120, 152, canvas => Thought(canvas, icon, ink, low));
        Button(atlas, "Go", "again", 0x58BE6A);
        Button(atlas, "Care", "horse", 0xFFA52E);
        Button(atlas, "Give", "heart", 0x58BE6A);
        Film(atlas, "Film", 0x8A68C8, true);
        Film(atlas, "FilmDown", 0x7858B4, false);
        Film(atlas, "FilmGrey", 0xA8A0AC, true);
        atlas.Add("Heart", 96, 96, canvas =>
        {
            Icons.Draw(canvas, "heart", 0, 0, 42, 0xFFF0C0, 0xD0923A);
            Icons.Draw(canvas, "heart", 0, -1, 34, 0xFF8AA0, 0xE8274F, 0);
            using var glint = Plain(0xFFFFFF, 0.75f);
            canvas.DrawOval(-13, -15, 9, 6, glint);
        });
        atlas.Add("Price", 140, 68, canvas =>
        {
            Tag(canvas);
            Enamel.Orb(canvas, -38, 0, 12);
        });
        atlas.Add("FilmPrice", 140, 68, canvas =>
        {
            Tag(canvas);
            Icons.Draw(canvas, "film", 0, 0, 13, 0xFFFFFF, 0xFFEFD6, 0);
            Icons.Draw(canvas, "play", 0.5f, 0, 6, 0x52305A, 0x52305A, 0);
        });
        atlas.Add("Orb", 190, 190, canvas => Enamel.Orb(canvas, 0, 0, 45));
        atlas.Add("Ray", 130, 400, Ray);
        atlas.Add("Petal", 64, 64, canvas => Frames.Leaf(canvas, -26, 0, 0, 52, 0xFFFFFF));
        for (int ring = 0; ring < 3; ring++)
        {
            int at = ring;
            atlas.Add("Bloom" + ring, 2 * FlowerSize, 2 * FlowerSize, canvas => Bloom(canvas, at));
        }
        atlas.Add("BloomLeaves", 2 * FlowerSize, 2 * FlowerSize, canvas =>
        {
            for (int i = 0; i < 9; i++) Frames.Leaf(canvas, 0, 0, i * 40 + 12, FlowerSize - 14, Tone(Brush.Leaf, i % 2 * -0.14f));
        });
        atlas.Add("BloomHeart", 80, 80, canvas =>
        {
            using var gold = Round(-8, -10, 38, (0, Ink(0xFFF9C8)), (0.6f, Ink(0xFFC83C)), (1, Ink(0xE08A20)));
            canvas.DrawCircle(0, 0, 32, gold);
        });
        atlas.Add("Bud", 50, 60, canvas =>
        {
            Frames.Leaf(canvas, 0, 22, -90, 34, 0xB8E08A);
            Frames.Leaf(canvas, 0, 24, -140, 20, Brush.Leaf);
            Frames.Leaf(canvas, 0, 24, -40, 20, Brush.Leaf);
        });
        atlas.Add("BudPetals", 220, 230, BudPetals);
        atlas.Add("BudSepals", 220, 230, canvas =>
        {
            using var stem = Line(Tone(Brush.Leaf, -0.3f), 13);
            canvas.DrawLine(0, 84, 0, 106, stem);
            foreach (var (way, length, tone) in ((float, float, float)[])[(-158, 78, -0.2f), (-22, 78, -0.2f), (-128, 92, -0.08f), (-52, 92, -0.08f), (-90, 74, 0.1f)])
                Frames.Leaf(canvas, 0, 92, way, length, Tone(Brush.Leaf, tone));
        });
        atlas.Add("Small", 60, 60, canvas => Icons.Draw(canvas, "petal", 0, 0, 24, 0xFFFFFF, 0xF0F0F0, 0.25f));
        atlas.Add("Vine", 520, 60, Vine);
    });

    static void Button(AtlasMaker atlas, string name, string icon, int ink)
    {
        const int size = 132, r = InterfaceAtlas.Radius;
        atlas.Add(name, size, size, canvas => Enamel.Button(canvas, 0, 0, r, ink, icon));
        atlas.Add(name + "Down", size, size, canvas => Enamel.Button(canvas, 0, 0, r, Tone(ink, -0.08f), icon, hasShadow: false));
        atlas.Add(name + "Grey", size, size, canvas => Enamel.Button(canvas, 0, 0, r, ink, icon, isGrey: true));
    }

    // With its ribbon; the words are laid on it.
    static void Panel(AtlasMaker atlas, string name, int width, int height, int ribbon) => atlas.Add(name, width + 60, height + 100, canvas =>
    {
        Frames.Panel(canvas, -width / 2, -height / 2, width, height);
        Frames.Ribbon(canvas, 0, -height / 2 + 2, MathF.Min(330, width * 0.72f), ribbon);
    });

    static void PortraitRing(SKCanvas canvas)
    {
        using var shade = Line(0x2A1238, 16, 0.22f);
        shade.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5);
        canvas.DrawCircle(0, 5, 101, shade);
        using var gold = Golden(-108, 108);
        (gold.Style, gold.StrokeWidth) = (SKPaintStyle.Stroke, 13);
        canvas.DrawCircle(0, 0, 101, gold);
    }

    static void Thought(SKCanvas canvas, string icon, int ink, int low)
    {
        using var white = Plain(0xFFFDF8);
        foreach (var (x, y, r) in ((float, float, float)[])[(0, -12, 44), (-10, 42, 9), (-18, 58, 5)])
        {
            using var ball = Circle(x, y, r);
            Shadow(canvas, ball, 4, 3, 0.25f);
            canvas.DrawPath(ball, white);
        }
        Icons.Draw(canvas, icon, 0, -12, 25, ink, low, 0.2f);
    }

    static void Film(AtlasMaker atlas, string name, int ink, bool hasShadow) => atlas.Add(name, 170, 134, canvas =>
    {
        using var whole = Box(-70, -46, 140, 92, 46);
        if (hasShadow) Shadow(canvas, whole, 6, 6);
        using var face = Down(-46, 46, (0, Ink(Tone(ink, 0.5f))), (1, Ink(ink)));
        canvas.DrawPath(whole, face);
        Icons.Draw(canvas, "film", 0, 0, 29, 0xFFFFFF, 0xFFEFD6);
        Icons.Draw(canvas, "play", 1, 0, 12, ink, ink, 0);
    });

    static void Tag(SKCanvas canvas)
    {
        using var tag = Box(-60, -20, 120, 40, 20);
        Shadow(canvas, tag, 4, 3);
        using var night = Down(-20, 20, (0, Ink(0x6A3F5E)), (1, Ink(0x3E2148)));
        canvas.DrawPath(tag, night);
    }

    // Soft at its sides.
    static void Ray(SKCanvas canvas)
    {
        for (int i = 0; i < 5; i++)
        {
            float wide = 44 - i * 8;
            using var beam = Shape(it =>
            {
                it.MoveTo(0, 195);
                it.LineTo(-wide, -195);
                it.LineTo(wide, -195);
                it.Close();
            });
            using var light = Down(-195, 195, (0, Ink(0xFFF6D8, 0)), (0.5f, Ink(0xFFF8DC, 0.16f)), (1, Ink(0xFFFCEC, 0.40f)));
            canvas.DrawPath(beam, light);
        }
    }

    // White with grey shades: the horse's own colours are laid over it.
    static void Bloom(SKCanvas canvas, int ring)
    {
        float length = FlowerSize - 34 - ring * 56;
        for (int i = 0; i < 8; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(i * 45 + ring * 22.5f);
            using var petal = Shape(it =>
            {
                it.MoveTo(0, 0);
                it.CubicTo(length * 0.30f, -length * 0.42f, length * 0.95f, -length * 0.34f, length, 0);
                it.CubicTo(length * 0.95f, length * 0.34f, length * 0.30f, length * 0.42f, 0, 0);
            });
            Shadow(canvas, petal, 7, 3, 0.28f);
            using var face = Round(0, 0, length, (0, Ink(0xB0A8B8)), (0.55f, Ink(0xE4DEEA)), (1, Ink(0xFFFFFF)));
            canvas.DrawPath(petal, face);
            canvas.Restore();
        }
    }

    // Still folded round each other, the middle one in front; white like the open flower.
    static void BudPetals(SKCanvas canvas)
    {
        foreach (var (way, length, light) in ((float, float, float)[])[(-30, 138, 0.82f), (30, 138, 0.82f), (-14, 166, 0.91f), (14, 166, 0.91f), (0, 178, 1)])
        {
            canvas.Save();
            canvas.Translate(0, 84);
            canvas.RotateDegrees(way);
            using var petal = Shape(it =>
            {
                it.MoveTo(0, 0);
                it.CubicTo(-length * 0.46f, -length * 0.24f, -length * 0.32f, -length * 0.74f, 0, -length);
                it.CubicTo(length * 0.32f, -length * 0.74f, length * 0.46f, -length * 0.24f, 0, 0);
            });
            Shadow(canvas, petal, 5, 2, 0.3f);
            using var face = Down(-length, 0, (0, Grey(light)), (0.5f, Grey(0.93f * light)), (1, Grey(0.7f * light)));
            canvas.DrawPath(petal, face);
            canvas.Restore();
        }
        using var gleam = Plain(0xFFFFFF, 0.4f);
        canvas.RotateDegrees(9);
        canvas.DrawOval(-20, -14, 7, 34, gleam);

        static SKColor Grey(float light) => Ink(Tone(0xFFFAFF, light - 1));
    }

    static void Vine(SKCanvas canvas)
    {
        using var line = Line(0x4F7A3A, 8);
        using var way = Shape(it =>
        {
            it.MoveTo(-240, 8);
            for (int i = 0; i <= 48; i++) it.LineTo(-240 + i * 10, 8 + VineHeight(-240 + i * 10));
        });
        (line.StrokeJoin, line.Style) = (SKStrokeJoin.Round, SKPaintStyle.Stroke);
        canvas.DrawPath(way, line);
        for (int i = 0; i < 12; i++) Frames.Leaf(canvas, -228 + i * 40, 10 + VineHeight(-228 + i * 40), i % 2 == 0 ? 150 : 30, 22, Brush.Leaf);
    }

    public static float VineHeight(float x) => 7 * MathF.Sin(x * 0.024f);
}
