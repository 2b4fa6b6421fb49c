using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Sprites of the screens after a ride.</summary>
sealed class PayoffAtlas : StageModule
{
    public const string Path = "Atlases/Payoff";
    public const int FlowerRadius = 230;

    public override void Register(AssetRegistry registry) => AtlasMaker.Register(registry, Path, atlas =>
    {
        Panel(atlas, "FailedPanel", 680, 330, 0x62B04A);
        Panel(atlas, "ContinuePanel", 600, 440, 0xE0598A);
        Panel(atlas, "DoublePanel", 660, 400, 0xF2A03A);
        Panel(atlas, "BonusPanel", 400, 160, 0x7A5AD0);
        atlas.Add("PlainPanel", 420, 206, canvas => Panels.Panel(canvas, -180, -65, 360, 130));
        atlas.Add("PortraitRing", 252, 252, PortraitRing);
        foreach (var (activity, icon, color, bottomColor) in ((string, string, int, int)[])
            [("BRUSH", "brush", 0x6ED8CC, 0x2E9A90), ("FOOD", "apple", 0xFF8A70, 0xD42F3A),
                ("DECOR", "flower", 0xFFA8D0, 0xE0598A), ("ARMOR", "shield", 0xFFC070, 0xE88A2A)])
            atlas.Add("Notification_" + activity, 120, 152, canvas => ThoughtBubble(canvas, icon, color, bottomColor));
        Button(atlas, "Go", "again", 0x58BE6A);
        Button(atlas, "Care", "horse", 0xFFA52E);
        Button(atlas, "Give", "heart", 0x58BE6A);
        VideoIcon(atlas, "Film", 0x8A68C8, true);
        VideoIcon(atlas, "FilmDown", 0x7858B4, false);
        VideoIcon(atlas, "FilmGrey", 0xA8A0AC, true);
        atlas.Add("Heart", 96, 96, canvas =>
        {
            Icons.Draw(canvas, "heart", 0, 0, 42, 0xFFF0C0, 0xD0923A);
            Icons.Draw(canvas, "heart", 0, -1, 34, 0xFF8AA0, 0xE8274F, 0);
            using var glint = FillPaint(0xFFFFFF, 0.75f);
            canvas.DrawOval(-13, -15, 9, 6, glint);
        });
        atlas.Add("Price", 140, 68, canvas =>
        {
            Tag(canvas);
            RoundSprites.Ember(canvas, -38, 0, 12);
        });
        atlas.Add("FilmPrice", 140, 68, canvas =>
        {
            Tag(canvas);
            Icons.Draw(canvas, "film", 0, 0, 13, 0xFFFFFF, 0xFFEFD6, 0);
            Icons.Draw(canvas, "play", 0.5f, 0, 6, 0x52305A, 0x52305A, 0);
        });
        atlas.Add("Orb", 190, 190, canvas => RoundSprites.Ember(canvas, 0, 0, 45));
        atlas.Add("Ray", 130, 400, Ray);
        for (int ring = 0; ring < 3; ring++)
        {
            int index = ring;
            atlas.Add("Bloom" + ring, 2 * FlowerRadius, 2 * FlowerRadius, canvas => Bloom(canvas, index));
        }
        atlas.Add("BloomLeaves", 2 * FlowerRadius, 2 * FlowerRadius, canvas =>
        {
            for (int i = 0; i < 9; i++) Panels.Leaf(canvas, 0, 0, i * 40 + 12, FlowerRadius - 14, Lighten(Paints.Leaf, i % 2 * -0.14f));
        });
        atlas.Add("BloomHeart", 80, 80, canvas =>
        {
            using var gold = RadialGradient(-8, -10, 38, (0, FromRgb(0xFFF9C8)), (0.6f, FromRgb(0xFFC83C)), (1, FromRgb(0xE08A20)));
            canvas.DrawCircle(0, 0, 32, gold);
        });
        atlas.Add("Bud", 50, 60, canvas =>
        {
            Panels.Leaf(canvas, 0, 22, -90, 34, 0xB8E08A);
            Panels.Leaf(canvas, 0, 24, -140, 20, Paints.Leaf);
            Panels.Leaf(canvas, 0, 24, -40, 20, Paints.Leaf);
        });
        atlas.Add("BudPetals", 220, 230, BudPetals);
        atlas.Add("BudSepals", 220, 230, canvas =>
        {
            using var stem = StrokePaint(Lighten(Paints.Leaf, -0.3f), 13);
            canvas.DrawLine(0, 84, 0, 106, stem);
            foreach (var (angle, length, tone) in ((float, float, float)[])[(-158, 78, -0.2f), (-22, 78, -0.2f), (-128, 92, -0.08f),
                (-52, 92, -0.08f), (-90, 74, 0.1f)])
                Panels.Leaf(canvas, 0, 92, angle, length, Lighten(Paints.Leaf, tone));
        });
        atlas.Add("Small", 60, 60, canvas => Icons.Draw(canvas, "petal", 0, 0, 24, 0xFFFFFF, 0xF0F0F0, 0.25f));
        atlas.Add("Vine", 520, 60, Vine);
    });

    static void Button(AtlasMaker atlas, string name, string icon, int color)
    {
        const int size = 132, r = InterfaceAtlas.Radius;
        atlas.Add(name, size, size, canvas => RoundSprites.Button(canvas, 0, 0, r, color, icon));
        atlas.Add(name + "Down", size, size, canvas => RoundSprites.Button(canvas, 0, 0, r, Lighten(color, -0.08f), icon, hasShadow: false));
        atlas.Add(name + "Grey", size, size, canvas => RoundSprites.Button(canvas, 0, 0, r, color, icon, isGray: true));
    }

    // Includes the ribbon, on which the text is placed.
    static void Panel(AtlasMaker atlas, string name, int width, int height, int ribbon) => atlas.Add(name, width + 60, height + 100, canvas =>
    {
        Panels.Panel(canvas, -width / 2, -height / 2, width, height);
        Panels.Ribbon(canvas, 0, -height / 2 + 2, MathF.Min(330, width * 0.72f), ribbon);
    });

    static void PortraitRing(SKCanvas canvas)
    {
        using var shade = StrokePaint(0x2A1238, 16, 0.22f);
        shade.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5);
        canvas.DrawCircle(0, 5, 101, shade);
        using var gold = GoldGradient(-108, 108);
        (gold.Style, gold.StrokeWidth) = (SKPaintStyle.Stroke, 13);
        canvas.DrawCircle(0, 0, 101, gold);
    }

    static void ThoughtBubble(SKCanvas canvas, string icon, int color, int bottomColor)
    {
        using var white = FillPaint(0xFFFDF8);
        foreach (var (x, y, r) in ((float, float, float)[])[(0, -12, 44), (-10, 42, 9), (-18, 58, 5)])
        {
            using var ball = Circle(x, y, r);
            Shadow(canvas, ball, 4, 3, 0.25f);
            canvas.DrawPath(ball, white);
        }
        Icons.Draw(canvas, icon, 0, -12, 25, color, bottomColor, 0.2f);
    }

    static void VideoIcon(AtlasMaker atlas, string name, int color, bool hasShadow) => atlas.Add(name, 170, 134, canvas =>
    {
        using var outline = RoundRect(-70, -46, 140, 92, 46);
        if (hasShadow) Shadow(canvas, outline, 6, 6);
        using var face = VerticalGradient(-46, 46, (0, FromRgb(Lighten(color, 0.5f))), (1, FromRgb(color)));
        canvas.DrawPath(outline, face);
        Icons.Draw(canvas, "film", 0, 0, 29, 0xFFFFFF, 0xFFEFD6);
        Icons.Draw(canvas, "play", 1, 0, 12, color, color, 0);
    });

    static void Tag(SKCanvas canvas)
    {
        using var tag = RoundRect(-60, -20, 120, 40, 20);
        Shadow(canvas, tag, 4, 3);
        using var fill = VerticalGradient(-20, 20, (0, FromRgb(0x6A3F5E)), (1, FromRgb(0x3E2148)));
        canvas.DrawPath(tag, fill);
    }

    // With soft sides.
    static void Ray(SKCanvas canvas)
    {
        for (int i = 0; i < 5; i++)
        {
            float width = 44 - i * 8;
            using var beam = MakePath(it =>
            {
                it.MoveTo(0, 195);
                it.LineTo(-width, -195);
                it.LineTo(width, -195);
                it.Close();
            });
            using var light = VerticalGradient(-195, 195, (0, FromRgb(0xFFF6D8, 0)), (0.5f, FromRgb(0xFFF8DC, 0.16f)), (1, FromRgb(0xFFFCEC, 0.40f)));
            canvas.DrawPath(beam, light);
        }
    }

    // White with gray shading, because it is tinted with the horse's colors.
    static void Bloom(SKCanvas canvas, int ring)
    {
        float length = FlowerRadius - 34 - ring * 56;
        for (int i = 0; i < 8; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(i * 45 + ring * 22.5f);
            using var petal = MakePath(it =>
            {
                it.MoveTo(0, 0);
                it.CubicTo(length * 0.30f, -length * 0.42f, length * 0.95f, -length * 0.34f, length, 0);
                it.CubicTo(length * 0.95f, length * 0.34f, length * 0.30f, length * 0.42f, 0, 0);
            });
            Shadow(canvas, petal, 7, 3, 0.28f);
            using var face = RadialGradient(0, 0, length, (0, FromRgb(0xB0A8B8)), (0.55f, FromRgb(0xE4DEEA)), (1, FromRgb(0xFFFFFF)));
            canvas.DrawPath(petal, face);
            canvas.Restore();
        }
    }

    // Still folded over each other, the middle one in front; white like the open flower.
    static void BudPetals(SKCanvas canvas)
    {
        foreach (var (angle, length, light) in ((float, float, float)[])[(-30, 138, 0.82f), (30, 138, 0.82f), (-14, 166, 0.91f), (14, 166, 0.91f), (0, 178, 1)])
        {
            canvas.Save();
            canvas.Translate(0, 84);
            canvas.RotateDegrees(angle);
            using var petal = MakePath(it =>
            {
                it.MoveTo(0, 0);
                it.CubicTo(-length * 0.46f, -length * 0.24f, -length * 0.32f, -length * 0.74f, 0, -length);
                it.CubicTo(length * 0.32f, -length * 0.74f, length * 0.46f, -length * 0.24f, 0, 0);
            });
            Shadow(canvas, petal, 5, 2, 0.3f);
            using var face = VerticalGradient(-length, 0, (0, Gray(light)), (0.5f, Gray(0.93f * light)), (1, Gray(0.7f * light)));
            canvas.DrawPath(petal, face);
            canvas.Restore();
        }
        using var gleam = FillPaint(0xFFFFFF, 0.4f);
        canvas.RotateDegrees(9);
        canvas.DrawOval(-20, -14, 7, 34, gleam);

        static SKColor Gray(float light) => FromRgb(Lighten(0xFFFAFF, light - 1));
    }

    static void Vine(SKCanvas canvas)
    {
        using var line = StrokePaint(0x4F7A3A, 8);
        using var path = MakePath(it =>
        {
            it.MoveTo(-240, 8);
            for (int i = 0; i <= 48; i++) it.LineTo(-240 + i * 10, 8 + VineHeight(-240 + i * 10));
        });
        (line.StrokeJoin, line.Style) = (SKStrokeJoin.Round, SKPaintStyle.Stroke);
        canvas.DrawPath(path, line);
        for (int i = 0; i < 12; i++) Panels.Leaf(canvas, -228 + i * 40, 10 + VineHeight(-228 + i * 40), i % 2 == 0 ? 150 : 30, 22, Paints.Leaf);
    }

    public static float VineHeight(float x) => 7 * MathF.Sin(x * 0.024f);
}
