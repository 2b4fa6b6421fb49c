using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Sprites of the menus: boards, tags, medals, strips and bars.</summary>
sealed class MenuAtlas : StageModule
{
    public const string Path = "Atlases/Menus";
    public const string NoticePath = "Atlases/Notices";                                   // small: a ride must not stop to load the menus' atlas
    public const float BarPieceWidth = 60, StripWidth = 800, StripHeight = 132;
    const float BarHeight = 26;

    const int PinkRibbon = 0xE0598A;

    /// <summary>Colors of metal and ribbon. On a full shelf a medal is so small that its ribbon tells more.</summary>
    public static readonly (string tier, int light, int dark, int ribbonColor)[] Tiers =
    [
        ("Bronze", 0xF0B080, 0xA85F34, PinkRibbon), ("Silver", 0xF4F6FC, 0x98A0BC, 0x4A92E0),
        ("Gold", 0xFFEFA0, 0xE09A20, 0xE8453C), ("Platinum", 0xD8FFF8, 0x58B8C8, 0x5E2AA8),
    ];

    public override void Register(AssetRegistry registry)
    {
        AtlasMaker.Register(registry, NoticePath, Notices);
        AtlasMaker.Register(registry, Path, atlas =>
        {
            Signs(atlas);
            Trophies(atlas);
            Ornaments(atlas);
        });
    }

    static void Notices(AtlasMaker atlas)
    {
        // in the same dark purple and gold as the meters beside it
        atlas.Add("Notice", 290, 100, c => Plate(c, new(-128, -37, 128, 37), 0x6A3F7A, 0x3E2148, Gold, 3));
        foreach (var (tier, light, dark, ribbonColor) in Tiers) atlas.Add("InGameAchievement_" + tier, 84, 100, c => Medal(c, 32, light, dark, "", ribbonColor));
        foreach (string name in TrophyIcons.Names) atlas.Add(TrophyBannerIcon.SpritePrefix + name, 46, 46, c => TrophyIcons.Draw(c, name, 21));
    }

    // Boards, price tags, medals, arrows, and the rings that show collected embers.
    static void Signs(AtlasMaker atlas)
    {
        atlas.Add("Board", 270, 108, c => Board(c, 236, 66));
        atlas.Add("Record", 130, 72, Record);
        atlas.Add("Tag", 150, 64, Tag);
        foreach (var horse in Herd.All)
        {
            int color = ToRgb(horse.HairColor), edge = ToRgb(horse.HairTipColor);
            atlas.Add(string.Format(StableAssetController.SYMBOL_FORMAT, horse.Asset), 56, 56, c => Icons.Draw(c, "petal", 0, 0, 22, edge, color));
            atlas.Add(string.Format(StableAssetController.CHARACTER_FLOWER_FORMAT, horse.Asset), 46, 46,
                c => Icons.Draw(c, "petal", 0, 0, 17, Lighten(edge, 0.3f), color));
        }
        foreach (var (tier, light, dark, ribbonColor) in Tiers)
            atlas.Add("Medallion" + tier, 110, 134, c => Medal(c, 44, light, dark, "", ribbonColor));
        atlas.Add("MedallionPlain", 110, 134, c => Medal(c, 44, 0xE8D2B0, 0xB08A5E, "petal"));
        atlas.Add("MedalHollow", 110, 134, c =>
        {
            using var lip = VerticalGradient(-58, 34, (0.5f, FromRgb(0xFFE2A8, 0)), (1, FromRgb(0xFFE2A8, 0.85f)));
            c.DrawCircle(0, -12, 45, lip);
            using var hollow = VerticalGradient(-54, 30, (0, FromRgb(0x5A2E1E)), (1, FromRgb(0x96603C)));
            c.DrawCircle(0, -12, 41, hollow);
            Icons.Draw(c, "petal", 0, -12, 19, 0xB07A4E, 0x9A6640, 0);
        });
        foreach (string name in TrophyIcons.Names) atlas.Add(TrophyBannerIcon.SpritePrefix + name, 76, 76, c => TrophyIcons.Draw(c, name));
        atlas.Add("MedalBoard", (int)StripWidth + 16, (int)StripHeight + 30, c => Board(c, StripWidth - 20, StripHeight - 18));
        atlas.Add("Way", 84, 84, c =>
        {
            Icons.Draw(c, "arrow", 0, 0, 33, 0x8A5634, 0x6E4028, 0.4f);
            Icons.Draw(c, "arrow", 0, 0, 26, 0xFFFBF0, 0xFFE9B8, 0);
        });
        atlas.Add("Glow", 84, 84, c =>
        {
            using var light = RadialGradient(0, 0, 42, (0, FromRgb(0xFFF2B8, 0.75f)), (0.35f, FromRgb(0xFFDC80, 0.4f)), (1, FromRgb(0xFFC850, 0)));
            c.DrawCircle(0, 0, 42, light);
        });
        atlas.Add("Badge", 48, 48, c =>
        {
            using var rim = FillPaint(0xFFFAF0);
            using var face = FillPaint(0xEC5A5A);
            c.DrawCircle(0, 0, 20, rim);
            c.DrawCircle(0, 0, 17, face);
        });
        for (int i = 0; i <= 10; i++)
        {
            float fillRatio = i / 10f;
            atlas.Add("Ring" + i, 172, 172, c => Gauge(c, 68, fillRatio));
        }
        atlas.Add("Lock", 146, 146, Lock);
    }

    // The list of trophies and its bars.
    static void Trophies(AtlasMaker atlas)
    {
        atlas.Add("StripFace", (int)StripWidth, (int)StripHeight, c =>
        {
            using var paper = VerticalGradient(-60, 60, (0, FromRgb(0xFDFCF6)), (1, FromRgb(0xE8EEEA)));
            c.DrawRoundRect(-StripWidth / 2 + 10, -StripHeight / 2 + 8, StripWidth - 20, StripHeight - 20, 25, 25, paper);
        });
        atlas.Add("StripEdge", (int)StripWidth, (int)StripHeight, c =>
        {
            using var line = StrokePaint(0xD2C4D8, 6);                 // softens the color that tints it
            c.DrawRoundRect(-StripWidth / 2 + 8, -StripHeight / 2 + 6, StripWidth - 16, StripHeight - 16, 28, 28, line);
        });
        atlas.Add("StripShade", (int)StripWidth + 24, (int)StripHeight + 32, c =>
        {
            using var outline = RoundRect(-StripWidth / 2 + 8, -StripHeight / 2 + 6, StripWidth - 16, StripHeight - 18, 28);
            Shadow(c, outline, 7, 5, 0.35f);
        });
        atlas.Add("BarBack", 344, 34, c =>
        {
            using var face = VerticalGradient(-13, 13, (0, FromRgb(0x4A2A5A)), (1, FromRgb(0x7A5088)));
            c.DrawRoundRect(-169, -BarHeight / 2, 338, BarHeight, BarHeight / 2, BarHeight / 2, face);
        });
        // about as wide as shown, since stretching blurs its edges
        atlas.Add("BarMiddle", (int)BarPieceWidth, 22, c => Fill(c, -BarPieceWidth / 2 - 20, BarPieceWidth + 40));
        atlas.Add("BarLeft", 12, 22, c => Fill(c, -6, 30));
        atlas.Add("BarRight", 12, 22, c => Fill(c, -24, 30));
        atlas.Add("Divider", 700, 44, Divider);
        atlas.Add("Rail", 24, 572, c =>
        {
            using var face = FillPaint(0x3E2148, 0.45f);
            c.DrawRoundRect(-9, -280, 18, 560, 9, 9, face);
        });
        atlas.Add("Grip", 60, 140, c =>
        {
            using var gold = VerticalGradient(-65, 65, (0, FromRgb(0xFFF0B0)), (1, FromRgb(0xC9822A)));
            c.DrawRoundRect(-13, -65, 26, 130, 13, 13, gold);
            AnimalDrawings.DrawSnail(c, -2, 10, 14);
        });
    }

    static void Ornaments(AtlasMaker atlas)
    {
        atlas.Add("Ribbon", 330, 90, c => Panels.Ribbon(c, 0, -6, 226, 0xF2A03A));
        atlas.Add("Cup", 46, 46, c => Icons.Draw(c, "trophy", 0, 0, 20, 0xFFFFFF, 0xFFF0D0));
        atlas.Add("GreatCup", 420, 470, GreatCup);
        atlas.Add("Rays", 600, 600, c => Rays(c, 290));
        atlas.Add("Leaf1", 60, 40, c => Panels.Leaf(c, -24, 0, -12, 46, 0x7FBF5A));
        atlas.Add("Leaf2", 60, 40, c => Panels.Leaf(c, -24, 0, 12, 46, 0x9CCB6A));
        atlas.Add("Window", 410, 450, c =>
        {
            using var gold = GoldGradient(-217, 217);
            (gold.Style, gold.StrokeWidth) = (SKPaintStyle.Stroke, 9);
            c.DrawRoundRect(-193, -213, 386, 426, 43, 43, gold);
        });
    }

    static int ToRgb(Vector3 color) =>
        (int)(Math.Clamp(color.X, 0, 1) * 255) << 16 | (int)(Math.Clamp(color.Y, 0, 1) * 255) << 8 | (int)(Math.Clamp(color.Z, 0, 1) * 255);

    // A plank for names and numbers.
    static void Board(SKCanvas c, float w, float h)
    {
        using var outline = RoundRect(-w / 2, -h / 2 - 2, w, h, 24);
        Shadow(c, outline, 6, 5, 0.42f);
        using var face = VerticalGradient(-h / 2, h / 2, (0, FromRgb(0xD89A60)), (1, FromRgb(0x84502F)));
        c.DrawPath(outline, face);
        c.Save();
        c.ClipPath(outline, SKClipOperation.Intersect, true);
        using var grain = StrokePaint(0x6A3E26, 2, 0.35f);
        for (int i = 0; i < 4; i++) c.DrawOval(-w * 0.18f, -6, w * (0.2f + i * 0.16f), 9 + i * 9, grain);
        c.Restore();
        using var rim = StrokePaint(0xFFE2A8, 2.5f, 0.8f);
        c.DrawRoundRect(-w / 2 + 4, -h / 2 + 2, w - 8, h - 8, 20, 20, rim);
    }

    // Hangs below a plank and shows the petals of the best ride.
    static void Record(SKCanvas c)
    {
        using var cord = StrokePaint(0x5A3620, 3);
        foreach (int side in (int[])[-1, 1]) c.DrawLine(side * 34, -34, side * 34, -8, cord);
        Plate(c, new(-54, -11, 54, 23), 0xC98B54, 0x84502F, 0xFFE2A8, 2);
        Icons.Draw(c, "petal", -34, 6, 12, 0xFFB8D4, 0xFF6FA8);
    }

    static void Tag(SKCanvas c) => Plate(c, new(-62, -20, 62, 18), 0xFFFAEC, 0xFBE0B0, WoodLight, 2.5f);

    static void Medal(SKCanvas c, float r, int light, int dark, string icon, int ribbonColor = PinkRibbon)
    {
        float y = -r * 0.28f;
        foreach (int side in (int[])[-1, 1])
        {
            using var end = MakePath(it =>
            {
                it.MoveTo(0, y);
                it.LineTo(side * r * 0.25f, y + r * 1.62f);
                it.LineTo(side * r * 0.62f, y + r * 1.30f);
                it.LineTo(side * r * 0.98f, y + r * 1.45f);
                it.LineTo(side * r * 0.8f, y);
                it.Close();
            });
            using var cloth = VerticalGradient(y, y + r * 1.6f, (0, FromRgb(Lighten(ribbonColor, -0.25f))), (1, FromRgb(ribbonColor)));
            c.DrawPath(end, cloth);
        }
        using var edge = MakePath(it =>
        {
            for (int i = 0; i < 32; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 32);
                float q = r * (i % 2 == 0 ? 1 : 0.93f);
                if (i == 0) it.MoveTo(q, y);
                else it.LineTo(cos * q, y + sin * q);
            }
            it.Close();
        });
        Shadow(c, edge, r * 0.10f, r * 0.08f);
        using var metal = VerticalGradient(y - r, y + r, (0, FromRgb(light)), (1, FromRgb(dark)));
        c.DrawPath(edge, metal);
        using var groove = VerticalGradient(y - r * 0.76f, y + r * 0.76f, (0, FromRgb(dark)), (1, FromRgb(light)));
        c.DrawCircle(0, y, r * 0.76f, groove);
        using var face = RadialGradient(-r * 0.2f, y - r * 0.3f, r, (0, FromRgb(Lighten(light, 0.3f))), (1, FromRgb(Lighten(dark, 0.35f))));
        c.DrawCircle(0, y, r * 0.70f, face);
        if (icon.Length > 0) Icons.Draw(c, icon, 0, y, r * 0.44f, 0xFFFFFF, Lighten(light, 0.4f), 0.45f);
    }

    // Shows how many of the embers are already there.
    static void Gauge(SKCanvas c, float r, float fillRatio)
    {
        foreach (var (color, width) in ((int, float)[])[(0xFFE9A8, 18), (0x4A2A5A, 13.6f)])
        {
            using var ring = StrokePaint(color, width);
            c.DrawCircle(0, 0, r, ring);
        }
        if (fillRatio <= 0) return;
        using var fill = StrokePaint(0xFFA52E, 10);
        c.DrawArc(new SKRect(-r, -r, r, r), -90, 359.9f * fillRatio, false, fill);
        using var shine = StrokePaint(0xFFFFFF, 3, 0.45f);
        c.DrawArc(new SKRect(-r * 1.02f, -r * 1.02f, r * 1.02f, r * 1.02f), -86, MathF.Max(1, 359.9f * fillRatio - 10), false, shine);
    }

    static void Lock(SKCanvas c)
    {
        RoundSprites.Button(c, 0, 0, 54, 0xE8A0C0, "lock");
        Icons.Draw(c, "heart", 0, 9, 10, 0xE0598A, 0xD04078, 0);
    }

    // White, since the game tints the bar.
    static void Fill(SKCanvas c, float x, float w)
    {
        using var face = VerticalGradient(-10, 10, (0, FromRgb(0xFFFFFF)), (1, FromRgb(0xD0D4DA)));
        c.DrawRoundRect(x, -9, w, 18, 9, 9, face);
        using var light = FillPaint(0xFFFFFF, 0.6f);
        c.DrawRoundRect(x + 5, -7, w - 10, 4, 2, 2, light);
    }

    static void Divider(SKCanvas c)
    {
        using var stem = StrokePaint(0x7FB45A, 6);
        c.DrawLine(-330, 0, 330, 0, stem);
        for (int i = 0; i < 22; i++) Panels.Leaf(c, -315 + i * 30, 0, i % 2 == 0 ? -40 : 40, 22, Paints.Leaf);
        for (int i = -1; i < 2; i++) Icons.Draw(c, "petal", i * 150, 0, 15, 0xFFE8F2, 0xFF9FCA);
    }

    // Polished gold: bright left of the middle, dark at the sides, a last gleam at the far edge.
    static void GreatCup(SKCanvas c)
    {
        using var gold = HorizontalGradient(-124, 124, (0, FromRgb(0xC9761A)), (0.14f, FromRgb(0xF2B030)), (0.34f, FromRgb(0xFFF7C8)),
            (0.55f, FromRgb(0xFFD050)), (0.84f, FromRgb(0xD07E1C)),
            (0.94f, FromRgb(0xF0B850)), (1, FromRgb(0xC9761A)));
        using var wood = HorizontalGradient(-104, 104, (0, FromRgb(0x6A3E26)), (0.35f, FromRgb(0xC98B54)), (1, FromRgb(0x5E3420)));
        using var foot = RoundRect(-104, 150, 208, 44, 16);
        Shadow(c, foot, 12, 9, 0.4f);
        c.DrawPath(foot, wood);

        foreach (int side in (int[])[-1, 1])
        {
            using var bow = MakePath(it =>
            {
                it.MoveTo(side * 104, -116);
                it.CubicTo(side * 196, -140, side * 190, 10, side * 76, 24);
            });
            foreach (var (color, width) in ((int, float)[])[(0xB86A18, 28), (0xF0B030, 22), (0xFFF0B0, 7)])
            {
                using var line = StrokePaint(color, width);
                c.DrawPath(bow, line);
            }
        }
        using var cup = MakePath(it =>
        {
            it.MoveTo(-122, -160);
            it.CubicTo(-122, -142, 122, -142, 122, -160);
            it.CubicTo(122, -10, 84, 66, 20, 76);
            it.LineTo(22, 112);
            it.CubicTo(56, 120, 78, 134, 84, 158);
            it.CubicTo(60, 170, -60, 170, -84, 158);
            it.CubicTo(-78, 134, -56, 120, -22, 112);
            it.LineTo(-20, 76);
            it.CubicTo(-84, 66, -122, -10, -122, -160);
            it.Close();
        });
        Shadow(c, cup, 10, 8, 0.35f);
        c.DrawPath(cup, gold);
        using var knot = RoundRect(-34, 82, 68, 24, 12);
        Shadow(c, knot, 4, 3, 0.3f);
        c.DrawPath(knot, gold);

        using var inside = VerticalGradient(-186, -136, (0, FromRgb(0x9A5414)), (1, FromRgb(0xE8A030)));
        using var lip = StrokePaint(0xFFE9A0, 11);
        c.DrawOval(0, -160, 126, 24, inside);
        c.DrawOval(0, -160, 126, 24, lip);
        Icons.Draw(c, "heart", 8, -50, 50, 0xFF9FCA, 0xE0407A, 0.3f);
        using var gleam = FillPaint(0xFFFFFF, 0.55f);
        c.DrawOval(-76, -62, 10, 52, gleam);

        for (int i = -3; i <= 3; i++)
        {
            Panels.Leaf(c, i * 30, 172, i < 0 ? 205 : -25, 36, Paints.Leaf);
            Icons.Draw(c, "flower", i * 30, 170 - 5 * (i & 1), 18, 0xFFFFFF, new[] { 0xFF9EC4, 0xFFD66B, 0xB9A2F2, 0x9EDCF2 }[(i + 4) % 4], 0.25f);
        }
    }

    static void Rays(SKCanvas c, float r)
    {
        for (int i = 0; i < 16; i++)
        {
            c.Save();
            c.RotateDegrees(i * 22.5f);
            using var ray = MakePath(it =>
            {
                it.MoveTo(0, 0);
                it.LineTo(-r * 0.10f, -r);
                it.LineTo(r * 0.10f, -r);
                it.Close();
            });
            using var light = RadialGradient(0, 0, r, (0, FromRgb(0xFFF6C8, 0.9f)), (1, FromRgb(0xFFF2B0, 0)));
            c.DrawPath(ray, light);
            c.Restore();
        }
    }
}
