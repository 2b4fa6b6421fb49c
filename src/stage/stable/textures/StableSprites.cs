using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Wheel, shelf, meter, thoughts: painted wood, gold and cream.</summary>
static class StableSprites
{
    const int BoltOutlineColor = 0x5A3060;

    public static void Add(AtlasMaker atlas)
    {
        const int bar = StableAtlas.MeterWidth;
        atlas.Add("Wheel", 360, 360, Wheel);
        atlas.Add("Hub", 40, 40, canvas =>
        {
            using var gold = RadialGradient(-4, -4, 18, (0, FromRgb(0xFFF3B8)), (0.6f, FromRgb(Gold)), (1, FromRgb(0xB86E1E)));
            canvas.DrawCircle(0, 0, 15, gold);
        });
        atlas.Add("Shelf", StableAtlas.TrayWidth + 52, StableAtlas.TrayHeight + 74, Shelf);
        atlas.Add("Hollow", 112, 112, canvas =>
        {
            using var dish = VerticalGradient(-52, 52, (0, FromRgb(0xE8C89A)), (0.25f, FromRgb(0xFFF0D2)), (1, FromRgb(0xFFFAEC)));
            canvas.DrawCircle(0, 0, StableAtlas.SlotSpacing * 0.455f, dish);
        });
        atlas.Add("Price", 100, 60, Price);
        atlas.Add("Taken", 44, 44, canvas =>
        {
            Icons.Draw(canvas, "check", 0, 0, 18, 0xFFFFFF, 0xFFFFFF, 0.5f);
            Icons.Draw(canvas, "check", 0, 0, 13, 0x8CE070, 0x3FA040, 0);
        });
        atlas.Add("MoodEmpty", bar + 36, 86, canvas => Panels.Meter(canvas, StableAtlas.MeterWidth, isFull: false));
        atlas.Add("MoodFull", bar + 36, 86, canvas => Panels.Meter(canvas, StableAtlas.MeterWidth, isFull: true));
        atlas.Add("MoodGlow", bar + 60, 100, canvas => Glow(canvas, 0xFFFFFF));
        atlas.Add("MoodRed", bar + 60, 100, canvas => Glow(canvas, 0xFF4A3A));
        atlas.Add("MoodGlint", bar, 20, canvas =>
        {
            using var light = FillPaint(0xFFFFFF, 0.42f);
            canvas.DrawRoundRect(-bar / 2 + 15, -4, bar - 30, 8, 4, 4, light);
        });
        atlas.Add(StableHappinessMeterController.ACTIVE_APPLE_SPRITE_ID, 76, 76, canvas => Icons.Draw(canvas, "apple", 0, 0, 32, 0xFFB090, 0xF0353A));
        atlas.Add(StableHappinessMeterController.INACTIVE_APPLE_SPRITE_ID, 76, 76, canvas => Icons.Draw(canvas, "apple", 0, 0, 30, 0xFF8A70, 0xD42F3A));
        AddBolt("Bolt", 0xD8CCD8, 0xA898AC);
        AddBolt("BoltLit", 0xFFF0A0, 0xFFB02E);
        atlas.Add("Thought", 172, 176, canvas => ThoughtBubble(canvas, 70));
        atlas.Add("ThoughtSmall", 36, 36, canvas => ThoughtBubble(canvas, 13));
        atlas.Add("Worn", 164, 376, canvas => EnhancementPanel(canvas));
        atlas.Add("LegendPanel", 600, 530, canvas => Legend(canvas));
        atlas.Add("BuyPanel", 620, 620, canvas =>
        {
            Panels.Panel(canvas, -280, -260, 560, 520);
            Panels.Ribbon(canvas, 0, -242, 400, 0x62B04A);
        });
        foreach (var (name, color, icon) in ((string, int, string)[])[("Bin", 0x9A8FA8, "bin"), ("Info", 0xA8744A, "info")])
        {
            atlas.Add(name, 132, 132, canvas => RoundSprites.Button(canvas, 0, 0, InterfaceAtlas.Radius, color, icon));
            atlas.Add(name + "Down", 132, 132,
                canvas => RoundSprites.Button(canvas, 0, 0, InterfaceAtlas.Radius, Lighten(color, name == "Bin" ? 0.35f : -0.08f), icon, hasShadow: false));
            atlas.Add(name + "Grey", 132, 132, canvas => RoundSprites.Button(canvas, 0, 0, InterfaceAtlas.Radius, color, icon, isGray: true));
        }
        atlas.Add("Finger", 90, 90, canvas =>
        {
            RoundSprites.Halo(canvas, 0, 0, 24, 0x9CE8FF);
            Icons.Draw(canvas, "arrow", 0, 0, 13, 0x3A8AB8, 0x3A8AB8, 0);
        });

        // the keys and shoulder buttons that replace a pinch
        foreach (var (name, letter) in ((string, string)[])[("KeySmaller", "M12 12 L20 20 M0 -16 A16 16 0 1 0 0.1 -16Z"), ("KeyLarger", "M12 -16 L-10 -16 L-10 16 L12 16 M-10 0 L8 0"),
            ("FrenchKeySmaller", "M-13 16 L0 -16 L13 16 M-8 5 L8 5"), ("PadSmaller", "M-9 -16 L-9 16 L12 16"), ("PadLarger", "M-10 17 L-10 -16 L2 -16 A9 9 0 0 1 2 2 L-10 2 M1 2 L12 17")])
            atlas.Add(name, 90, 90, canvas =>
            {
                bool isPad = name.StartsWith("Pad", StringComparison.Ordinal);
                using var side = FillPaint(isPad ? 0x4A2A5A : 0xC9A98A);
                using var top = FillPaint(isPad ? 0x7A5488 : 0xFFFAF0);
                using var paint = StrokePaint(isPad ? 0xFFF4DC : TextColor, 7);
                using var path = SKPath.ParseSvgPathData(letter);
                canvas.DrawRoundRect(-38, -32, 76, 72, isPad ? 30 : 16, isPad ? 30 : 16, side);
                canvas.DrawRoundRect(-38, -38, 76, 70, isPad ? 30 : 16, isPad ? 30 : 16, top);
                canvas.Translate(0, -3);
                canvas.DrawPath(path, paint);
            });

        // a mouse from above, whose wheel turns in the direction of the arrow
        foreach (var (name, angle) in ((string, float)[])[("MouseLarger", -90), ("MouseSmaller", 90)])
            atlas.Add(name, 90, 90, canvas =>
            {
                using var side = FillPaint(0xC9A98A);
                using var top = FillPaint(0xFFFAF0);
                using var paint = StrokePaint(TextColor, 4);
                using var wheel = FillPaint(0x3A8AB8);
                canvas.DrawRoundRect(-34, -38, 44, 78, 22, 22, side);
                canvas.DrawRoundRect(-34, -41, 44, 76, 22, 22, top);
                canvas.DrawLine(-34, -4, 10, -4, paint);
                canvas.DrawRoundRect(-17, -33, 10, 23, 5, 5, wheel);
                canvas.RotateDegrees(angle, 27, -20);
                Icons.Draw(canvas, "arrow", 27, -20, 12, 0x3A8AB8, 0x3A8AB8, 0);
            });

        void AddBolt(string name, int color, int bottomColor) => atlas.Add(name, 80, 80, canvas =>
        {
            Icons.Draw(canvas, "CHARGE", 0, 0, 33, BoltOutlineColor, BoltOutlineColor, 0.3f);
            Icons.Draw(canvas, "CHARGE", 0, 0, 27, color, bottomColor, 0);
        });
    }

    // A slice of a trunk, framed by leaves; the petals lie on it as buttons.
    static void Wheel(SKCanvas canvas)
    {
        const float r = StableAtlas.WheelSize / 2f;
        for (int i = 0; i < 10; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 10);
            Panels.Leaf(canvas, cos * (r - 10), sin * (r - 10), i * 36 + 28, 40, Lighten(Leaf, i % 2 * -0.1f));
        }
        using var outline = Circle(0, 0, r);
        Shadow(canvas, outline, 10, 8, 0.45f);
        using var wood = RadialGradient(0, 0, r, (0, FromRgb(0xE8B478)), (0.90f, FromRgb(0xC98B54)), (0.91f, FromRgb(0x8A5634)), (1, FromRgb(0x6E4028)));
        canvas.DrawPath(outline, wood);
        using var ring = StrokePaint(0x8A5634, 2.5f, 0.28f);
        for (int i = 1; i < 7; i++) canvas.DrawOval(i * 0.6f, i * -0.5f, i * 19.5f, i * 19 + 3, ring);
    }

    // A wooden box with soft hollows, like a tin of sweets.
    static void Shelf(SKCanvas canvas)
    {
        const float w = StableAtlas.TrayWidth, h = StableAtlas.TrayHeight;
        using var outline = RoundRect(-w / 2, -h / 2, w, h, 34);
        Shadow(canvas, outline, 12, 8, 0.42f);
        using var wood = VerticalGradient(-h / 2, h / 2, (0, FromRgb(0xD89A60)), (1, FromRgb(Wood)));
        canvas.DrawPath(outline, wood);
        using var inside = VerticalGradient(-h / 2, h / 2, (0, FromRgb(0x7A4A34)), (0.12f, FromRgb(0xA87048)), (1, FromRgb(0xC48A58)));
        canvas.DrawRoundRect(-w / 2 + 9, -h / 2 + 9, w - 18, h - 18, 26, 26, inside);
        for (int side = -1; side <= 1; side += 2)
            for (int i = -1; i <= 1; i++)
                Panels.Leaf(canvas, side * (w / 2 - 12), -h / 2 + 12, (side < 0 ? 45 : 135) + i * 50, 30 - 5 * Math.Abs(i), i == 0 ? Leaf : Lighten(Leaf, -0.18f));
    }

    static void Price(SKCanvas canvas)
    {
        Plate(canvas, new(-42, -16, 42, 16), 0xFFFAEC, 0xFBE0B0, WoodLight, 2.2f);
        RoundSprites.Ember(canvas, -25, 0, 10);
    }

    static void Glow(SKCanvas canvas, int color)
    {
        using var soft = FillPaint(color, 0.95f);
        soft.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7);
        canvas.DrawRoundRect(-StableAtlas.MeterWidth / 2 - 7, -29, StableAtlas.MeterWidth + 14, 58, 29, 29, soft);
    }

    static void ThoughtBubble(SKCanvas canvas, float r)
    {
        using var outline = Circle(0, 0, r);
        Shadow(canvas, outline, r * 0.08f, r * 0.06f, 0.25f);
        using var face = VerticalGradient(-r, r, (0, FromRgb(0xFFFFFF)), (1, FromRgb(0xFFEFF6)));
        canvas.DrawPath(outline, face);
    }

    static void EnhancementPanel(SKCanvas canvas)
    {
        Panels.Paper(canvas, -48, -145, 96, 290, 40);
        using var hollow = FillPaint(0xEADFC8);
        for (int i = -1; i <= 1; i++) canvas.DrawCircle(0, i * 90, 37, hollow);
    }

    // One row for each bonus: it grows with one, two or three pieces.
    static void Legend(SKCanvas canvas)
    {
        Panels.Panel(canvas, -270, -235, 540, 470);
        for (int row = 0; row < 4; row++)
        {
            var (_, _, color, icon) = StableAtlas.Enhancements[row];
            float y = -166 + row * 94;
            for (int count = 1; count <= 3; count++)
            {
                float x = -118 + (count == 1 ? 0 : count == 2 ? 104 : 248);
                if (count > 1) Icons.Draw(canvas, "arrow", x - (count == 2 ? 56 : 72), y + 18, 10, 0xD9B27A, 0xD9B27A, 0);
                for (int i = 0; i < count; i++) Icons.Draw(canvas, icon, x + (i - (count - 1) / 2f) * 33, y + 18, 15, Lighten(color, 0.3f), color, 0.2f);
            }
        }
    }
}
