using SkiaSharp;
using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>Wheel, shelf, meter, thoughts: painted wood, gold and cream.</summary>
static class StablePieces
{
    const int Night = 0x5A3060;

    public static void Add(AtlasMaker atlas)
    {
        const int bar = StableAtlas.MoodWidth;
        atlas.Add("Wheel", 360, 360, Wheel);
        atlas.Add("Hub", 40, 40, canvas =>
        {
            using var gold = Round(-4, -4, 18, (0, Ink(0xFFF3B8)), (0.6f, Ink(Gold)), (1, Ink(0xB86E1E)));
            canvas.DrawCircle(0, 0, 15, gold);
        });
        atlas.Add("Shelf", StableAtlas.TrayWidth + 52, StableAtlas.TrayHeight + 74, Shelf);
        atlas.Add("Hollow", 112, 112, canvas =>
        {
            using var dish = Down(-52, 52, (0, Ink(0xE8C89A)), (0.25f, Ink(0xFFF0D2)), (1, Ink(0xFFFAEC)));
            canvas.DrawCircle(0, 0, StableAtlas.TrayStep * 0.455f, dish);
        });
        atlas.Add("Price", 100, 60, Price);
        atlas.Add("Taken", 44, 44, canvas =>
        {
            Icons.Draw(canvas, "check", 0, 0, 18, 0xFFFFFF, 0xFFFFFF, 0.5f);
            Icons.Draw(canvas, "check", 0, 0, 13, 0x8CE070, 0x3FA040, 0);
        });
        atlas.Add("MoodEmpty", bar + 36, 86, canvas => Frames.Meter(canvas, StableAtlas.MoodWidth, isFull: false));
        atlas.Add("MoodFull", bar + 36, 86, canvas => Frames.Meter(canvas, StableAtlas.MoodWidth, isFull: true));
        atlas.Add("MoodGlow", bar + 60, 100, canvas => Glow(canvas, 0xFFFFFF));
        atlas.Add("MoodRed", bar + 60, 100, canvas => Glow(canvas, 0xFF4A3A));
        atlas.Add("MoodGlint", bar, 20, canvas =>
        {
            using var light = Plain(0xFFFFFF, 0.42f);
            canvas.DrawRoundRect(-bar / 2 + 15, -4, bar - 30, 8, 4, 4, light);
        });
        atlas.Add(StableHappinessMeterController.ACTIVE_APPLE_SPRITE_ID, 76, 76, canvas => Icons.Draw(canvas, "apple", 0, 0, 32, 0xFFB090, 0xF0353A));
        atlas.Add(StableHappinessMeterController.INACTIVE_APPLE_SPRITE_ID, 76, 76, canvas => Icons.Draw(canvas, "apple", 0, 0, 30, 0xFF8A70, 0xD42F3A));
        Bolt("Bolt", 0xD8CCD8, 0xA898AC);
        Bolt("BoltLit", 0xFFF0A0, 0xFFB02E);
        atlas.Add("Thought", 172, 176, canvas => Cloud(canvas, 70));
        atlas.Add("ThoughtSmall", 36, 36, canvas => Cloud(canvas, 13));
        atlas.Add("Worn", 164, 376, canvas => Worn(canvas));
        atlas.Add("LegendPanel", 600, 530, canvas => Legend(canvas));
        atlas.Add("BuyPanel", 620, 620, canvas =>
        {
            Frames.Panel(canvas, -280, -260, 560, 520);
            Frames.Ribbon(canvas, 0, -242, 400, 0x62B04A);
        });
        foreach (var (name, ink, icon) in ((string, int, string)[])[("Bin", 0x9A8FA8, "bin"), ("Info", 0xA8744A, "info")])
        {
            atlas.Add(name, 132, 132, canvas => Enamel.Button(canvas, 0, 0, InterfaceAtlas.Radius, ink, icon));
            atlas.Add(name + "Down", 132, 132,
                canvas => Enamel.Button(canvas, 0, 0, InterfaceAtlas.Radius, Tone(ink, name == "Bin" ? 0.35f : -0.08f), icon, hasShadow: false));
            atlas.Add(name + "Grey", 132, 132, canvas => Enamel.Button(canvas, 0, 0, InterfaceAtlas.Radius, ink, icon, isGrey: true));
        }
        atlas.Add("Finger", 90, 90, canvas =>
        {
            Enamel.Halo(canvas, 0, 0, 24, 0x9CE8FF);
            Icons.Draw(canvas, "arrow", 0, 0, 13, 0x3A8AB8, 0x3A8AB8, 0);
        });

        // the keys and the shoulders of a gamepad that do what two fingers do
        foreach (var (name, letter) in ((string, string)[])[("KeySmaller", "M12 12 L20 20 M0 -16 A16 16 0 1 0 0.1 -16Z"), ("KeyLarger", "M12 -16 L-10 -16 L-10 16 L12 16 M-10 0 L8 0"),
            ("FrenchKeySmaller", "M-13 16 L0 -16 L13 16 M-8 5 L8 5"), ("PadSmaller", "M-9 -16 L-9 16 L12 16"), ("PadLarger", "M-10 17 L-10 -16 L2 -16 A9 9 0 0 1 2 2 L-10 2 M1 2 L12 17")])
            atlas.Add(name, 90, 90, canvas =>
            {
                bool isPad = name.StartsWith("Pad", StringComparison.Ordinal);
                using var side = Plain(isPad ? 0x4A2A5A : 0xC9A98A);
                using var top = Plain(isPad ? 0x7A5488 : 0xFFFAF0);
                using var ink = Line(isPad ? 0xFFF4DC : Letters, 7);
                using var path = SKPath.ParseSvgPathData(letter);
                canvas.DrawRoundRect(-38, -32, 76, 72, isPad ? 30 : 16, isPad ? 30 : 16, side);
                canvas.DrawRoundRect(-38, -38, 76, 70, isPad ? 30 : 16, isPad ? 30 : 16, top);
                canvas.Translate(0, -3);
                canvas.DrawPath(path, ink);
            });

        // a mouse seen from above; its wheel goes the arrow's way
        foreach (var (name, turn) in ((string, float)[])[("MouseLarger", -90), ("MouseSmaller", 90)])
            atlas.Add(name, 90, 90, canvas =>
            {
                using var side = Plain(0xC9A98A);
                using var top = Plain(0xFFFAF0);
                using var ink = Line(Letters, 4);
                using var wheel = Plain(0x3A8AB8);
                canvas.DrawRoundRect(-34, -38, 44, 78, 22, 22, side);
                canvas.DrawRoundRect(-34, -41, 44, 76, 22, 22, top);
                canvas.DrawLine(-34, -4, 10, -4, ink);
                canvas.DrawRoundRect(-17, -33, 10, 23, 5, 5, wheel);
                canvas.RotateDegrees(turn, 27, -20);
                Icons.Draw(canvas, "arrow", 27, -20, 12, 0x3A8AB8, 0x3A8AB8, 0);
            });

        void Bolt(string name, int ink, int low) => atlas.Add(name, 80, 80, canvas =>
        {
            Icons.Draw(canvas, "CHARGE", 0, 0, 33, Night, Night, 0.3f);
            Icons.Draw(canvas, "CHARGE", 0, 0, 27, ink, low, 0);
        });
    }

    // A slice of a trunk with leaves round it; the petals lie on it as buttons.
    static void Wheel(SKCanvas canvas)
    {
        const float r = StableAtlas.WheelSize / 2f;
        for (int i = 0; i < 10; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 10);
            Frames.Leaf(canvas, cos * (r - 10), sin * (r - 10), i * 36 + 28, 40, Tone(Leaf, i % 2 * -0.1f));
        }
        using var whole = Circle(0, 0, r);
        Shadow(canvas, whole, 10, 8, 0.45f);
        using var wood = Round(0, 0, r, (0, Ink(0xE8B478)), (0.90f, Ink(0xC98B54)), (0.91f, Ink(0x8A5634)), (1, Ink(0x6E4028)));
        canvas.DrawPath(whole, wood);
        using var ring = Line(0x8A5634, 2.5f, 0.28f);
        for (int i = 1; i < 7; i++) canvas.DrawOval(i * 0.6f, i * -0.5f, i * 19.5f, i * 19 + 3, ring);
    }

    // A wooden box with soft hollows, like sweets in a tin.
    static void Shelf(SKCanvas canvas)
    {
        const float w = StableAtlas.TrayWidth, h = StableAtlas.TrayHeight;
        using var whole = Box(-w / 2, -h / 2, w, h, 34);
        Shadow(canvas, whole, 12, 8, 0.42f);
        using var wood = Down(-h / 2, h / 2, (0, Ink(0xD89A60)), (1, Ink(Wood)));
        canvas.DrawPath(whole, wood);
        using var inside = Down(-h / 2, h / 2, (0, Ink(0x7A4A34)), (0.12f, Ink(0xA87048)), (1, Ink(0xC48A58)));
        canvas.DrawRoundRect(-w / 2 + 9, -h / 2 + 9, w - 18, h - 18, 26, 26, inside);
        for (int side = -1; side <= 1; side += 2)
            for (int i = -1; i <= 1; i++)
                Frames.Leaf(canvas, side * (w / 2 - 12), -h / 2 + 12, (side < 0 ? 45 : 135) + i * 50, 30 - 5 * Math.Abs(i), i == 0 ? Leaf : Tone(Leaf, -0.18f));
    }

    static void Price(SKCanvas canvas)
    {
        Plate(canvas, new(-42, -16, 42, 16), 0xFFFAEC, 0xFBE0B0, WoodLight, 2.2f);
        Enamel.Orb(canvas, -25, 0, 10);
    }

    static void Glow(SKCanvas canvas, int ink)
    {
        using var soft = Plain(ink, 0.95f);
        soft.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7);
        canvas.DrawRoundRect(-StableAtlas.MoodWidth / 2 - 7, -29, StableAtlas.MoodWidth + 14, 58, 29, 29, soft);
    }

    static void Cloud(SKCanvas canvas, float r)
    {
        using var whole = Circle(0, 0, r);
        Shadow(canvas, whole, r * 0.08f, r * 0.06f, 0.25f);
        using var face = Down(-r, r, (0, Ink(0xFFFFFF)), (1, Ink(0xFFEFF6)));
        canvas.DrawPath(whole, face);
    }

    static void Worn(SKCanvas canvas)
    {
        Frames.Paper(canvas, -48, -145, 96, 290, 40);
        using var hollow = Plain(0xEADFC8);
        for (int i = -1; i <= 1; i++) canvas.DrawCircle(0, i * 90, 37, hollow);
    }

    // One row for each gift: one, two or three pieces give more and more.
    static void Legend(SKCanvas canvas)
    {
        Frames.Panel(canvas, -270, -235, 540, 470);
        for (int row = 0; row < 4; row++)
        {
            var (_, _, ink, icon) = StableAtlas.Gains[row];
            float y = -166 + row * 94;
            for (int count = 1; count <= 3; count++)
            {
                float x = -118 + (count == 1 ? 0 : count == 2 ? 104 : 248);
                if (count > 1) Icons.Draw(canvas, "arrow", x - (count == 2 ? 56 : 72), y + 18, 10, 0xD9B27A, 0xD9B27A, 0);
                for (int i = 0; i < count; i++) Icons.Draw(canvas, icon, x + (i - (count - 1) / 2f) * 33, y + 18, 15, Tone(ink, 0.3f), ink, 0.2f);
            }
        }
    }
}
