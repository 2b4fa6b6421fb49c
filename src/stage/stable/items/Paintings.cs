using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Framed pictures. Something changes in each of them when it is touched.</summary>
static class Paintings
{
    const float Width = 62, Height = 48;

    public static MeshBuilder Frame(Breed horse)
    {
        var model = new SdfModel { Gloss = 0.3f, Color = Mix(Emblem.ColorOf(horse), Hex(0xB9794A), 0.55f), Blend = 0.01f };
        model.Box(V(0, 0, 0.03f), V(0.46f, 0.38f, 0.05f), 0.05f);
        model.Subtracts = true;
        model.Box(V(0, 0, -0.06f), V(0.35f, 0.27f, 0.07f), 0.01f);
        model.Subtracts = false;
        var it = model.Build(0.028f, 0.9f, 0.04f);
        it.Box(V(0, 0, 0.01f), V(0.35f, 0.27f, 0.004f), Hex(0x8AD0E0));         // seen from a distance: sky and a hill
        it.Dome(V(0, -0.16f, 0), V(0.34f, 0, 0), V(0, 0.10f, 0), 0.002f, [(1, Hex(0x7CC05A), Hex(0x4F9A4A))], 20);
        for (int side = -1; side <= 1; side += 2) it.AddEmblem(horse, V(0.40f * side, 0.32f, -0.04f), 0.075f);
        return it;
    }

    public static void Draw(SKCanvas canvas, Breed horse, bool isAwake, float size)
    {
        canvas.Save();
        canvas.Scale(size / 176);
        canvas.ClipRect(new SKRect(-Width, -Height, Width, Height), SKClipOperation.Intersect, true);
        Home.Of(horse).Painting.paint(canvas, isAwake);
        using var shade = Paints.VerticalGradient(-Height, -Height + 9, (0, Paints.FromRgb(0x3A1A38, 0.30f)), (1, Paints.FromRgb(0x3A1A38, 0)));
        canvas.DrawRect(-Width, -Height, Width * 2, 9, shade);
        canvas.Restore();
    }

    static void Sky(SKCanvas canvas, params int[] colors)
    {
        using var paint = Paints.VerticalGradient(-Height, Height, [.. colors.Select((color, i) => (i / (colors.Length - 1f), Paints.FromRgb(color)))]);
        canvas.DrawRect(-Width, -Height, Width * 2, Height * 2, paint);
    }

    static void Eye(SKCanvas canvas, float x, float y, float size)
    {
        canvas.FillEllipse(x, y, size, size * 1.2f, 0x2A1530, 0);
        canvas.FillEllipse(x - size * 0.3f, y - size * 0.4f, size * 0.35f, size * 0.35f, 0xFFFFFF, 0);
    }

    // The fish is under water; awake, it leaps.
    public static void Pond(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0xA8E0F0, 0x6AC4D8, 0x3F9AB8);
        canvas.FillEllipse(0, -46, 80, 16, 0x7CC05A);
        for (int i = 0; i < 7; i++) canvas.StrokePath(FormattableString.Invariant($"M{-54 + i * 5} -30Q{-54 + i * 5} -40 {-57 + i * 7} -47"), 0x4F8A3A, 2.4f);
        foreach (var (x, y, size) in ((float, float, float)[])[(-36, 4, 17), (38, -14, 14), (44, 30, 16)])
        {
            canvas.FillEllipse(x, y + 2, size, size * 0.46f, 0x2F7A6A);
            canvas.FillEllipse(x, y, size, size * 0.46f, 0x6AC05A);
        }
        canvas.Petals(-36, -4, 13, 8, 0xFFFFFF, Paints.Gold, 0.26f);
        canvas.Petals(38, -19, 9, 8, 0xFFB8D0, Paints.Gold, 0.26f);
        if (isAwake)
        {
            canvas.StrokePath("M-16 30A18 6 0 1 0 20 30A18 6 0 1 0 -16 30", 0xE8FBFF, 2.4f, 0.9f);
            foreach (var (x, y) in ((float, float)[])[(-18, 14), (22, 10), (-8, 20), (14, 22), (26, -2)])
                canvas.FillOutline(SkCanvasExtensions.Drop, x, y, 3.6f, 0xE8FBFF);
        }
        canvas.Save();
        canvas.Translate(isAwake ? 4 : 2, isAwake ? -4 : 27);
        canvas.RotateDegrees(isAwake ? -58 : 0);
        canvas.FillOutline("M-12 0L-24 -9Q-20 0 -24 9Z", 0, 0, 10, 0xFF7A2A);
        canvas.FillEllipse(0, 0, 16, 9, 0xFF9A3A, 0.22f);
        canvas.FillOutline("M-4 -8Q2 -15 8 -7Z", 0, 0, 10, 0xFF7A2A);
        canvas.FillEllipse(-2, 1, 3.5f, 8, 0xFFFFFF, 0);
        Eye(canvas, 9, -2, 2.2f);
        canvas.Restore();
        if (!isAwake) canvas.StrokePath("M-20 14Q2 8 24 15M-14 40Q4 44 22 39", 0xD8F6FF, 1.8f, 0.7f);
    }

    public static void Sunset(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0xC82A3A, 0xF0583A, 0xFF9A3A, 0xFFD860, 0xFFE89A);
        float y = isAwake ? 16 : 2;
        for (int i = 0; i < 11; i++)
        {
            canvas.Save();
            canvas.Translate(0, y);
            canvas.RotateDegrees(-90 + i * 18);
            canvas.StrokePath(isAwake ? "M0 -32V-64" : "M0 -29V-40", 0xFFF0A0, isAwake ? 5 : 3.4f, 0.8f);
            canvas.Restore();
        }
        canvas.FillEllipse(0, y, 24, 24, 0xFFE45A, 0.05f);
        canvas.FillEllipse(-34, 50, 58, 26, 0xB8283A, 0.25f);
        canvas.FillEllipse(40, 54, 56, 24, 0x8A1E3A, 0.25f);
        canvas.StrokePath("M-52 -26Q-36 -32 -20 -26M22 -34Q38 -40 52 -33", 0xFFC070, 5, 0.8f);
    }

    // Awake, a piece is missing.
    public static void Pie(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0xFFF0D0, 0xFFDFA8);
        for (int i = 0; i < 5; i++)
            for (int k = i % 2; k < 9; k += 2) canvas.FillEllipse(-60 + k * 15, 14 + i * 8, 7, 3.6f, 0xE8604A, 0);
        canvas.FillEllipse(0, 22, 54, 20, 0xFFFFFF);
        canvas.FillOutline("M-46 8L-38 27Q0 38 38 27L46 8Z", 0, 0, 10, 0xD88A3A);
        canvas.FillEllipse(0, 6, 47, 19, 0xC87430);
        canvas.FillEllipse(0, 4, 41, 15, 0xFFB84A);
        for (int i = -2; i <= 2; i++)
        {
            canvas.StrokePath(FormattableString.Invariant($"M{i * 15 - 9} {4 - 14 + Math.Abs(i) * 3}L{i * 15 + 9} {4 + 14 - Math.Abs(i) * 3}"), 0xE8A050, 5);
            canvas.StrokePath(FormattableString.Invariant($"M{i * 15 + 9} {4 - 14 + Math.Abs(i) * 3}L{i * 15 - 9} {4 + 14 - Math.Abs(i) * 3}"), 0xF0B868, 5);
        }
        for (int i = 0; i < 22; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 22);
            canvas.FillEllipse(sin * 44, 5 - cos * 17, 5.4f, 4, 0xF0B060, 0.2f);
        }
        if (isAwake) canvas.FillOutline("M-2 2L20 36L50 22L46 2Z", 0, 0, 10, 0xFFF6E4, contrast: 0.02f);
        if (isAwake) canvas.FillOutline("M-2 2L20 24L20 34Q4 20 -2 2ZM-2 2L46 4L44 12Z", 0, 0, 10, 0xFFC04A);
        canvas.FillOutline(SkCanvasExtensions.MapleLeaf, -12, 1, 11, 0xE8582A);
        canvas.StrokePath("M-20 -18Q-27 -27 -20 -34Q-14 -41 -20 -46M4 -20Q-3 -28 4 -35Q10 -41 4 -46M27 -18Q20 -27 27 -34Q33 -41 27 -46", 0xFFFFFF, 4, isAwake
            ? 0.95f : 0.6f);
    }

    public static void YoungForest(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0x9ADCF4, 0xE8F8D8, 0xFFF4C0);
        canvas.FillEllipse(34, -26, 12, 12, 0xFFE27A, 0.04f);
        canvas.FillEllipse(-20, 56, 90, 42, 0x8AC85A, 0.25f);
        canvas.FillEllipse(46, 62, 70, 40, 0x6AB04A, 0.2f);
        foreach (var (x, y, size) in ((float, float, float)[])[(-46, 16, 0.8f), (-26, 22, 1), (-5, 17, 0.8f), (16, 26, 1.15f), (40, 24, 0.9f)])
        {
            float scale = size * (isAwake ? 2.3f : 1);
            canvas.Save();
            canvas.Translate(x, y);
            canvas.Scale(scale);
            canvas.StrokePath("M0 0V-15", 0x8A5E3E, 2.4f);
            if (isAwake)
            {
                canvas.FillEllipse(0, -17, 9, 8, 0x5FA84A, 0.25f);
                canvas.FillEllipse(-4, -14, 6, 5, 0x7CC05A, 0.25f);
                canvas.FillEllipse(5, -15, 5, 5, 0x8AD06A, 0.25f);
            }
            else
            {
                canvas.FillOutline(SkCanvasExtensions.Leaf, 0, -12, 8, 0x7CC05A);
                canvas.FillOutline(SkCanvasExtensions.Leaf, 0, -9, 7.5f, 0x5FA84A, -72);
                canvas.FillOutline(SkCanvasExtensions.Leaf, 0, -9, 7.5f, 0x5FA84A, 72);
            }
            canvas.Restore();
        }
    }

    // All the horses around a child.
    public static void Friends(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0xFFE4EE, 0xFFF6DC);
        float hop = isAwake ? -5 : 0;
        int backRowCount = Herd.All.Length - 4;                      // and two on each side of the child
        for (int i = 0; i < Herd.All.Length; i++)
        {
            float x = i < backRowCount ? -52 + i * 105f / (backRowCount - 1)
                : (i < backRowCount + 2 ? -48 + (i - backRowCount) * 21 : 27 + (i - backRowCount - 2) * 21);
            Face(canvas, Herd.All[i], x, (i < backRowCount ? -22 : 14) + (i % 2 == 0 ? hop : 0));
        }
        canvas.Save();
        canvas.Translate(0, 22 + hop);
        canvas.FillOutline("M-15 30Q-14 12 0 12Q14 12 15 30Z", 0, 0, 10, 0x5AB8E0);
        canvas.StrokePath(isAwake ? "M-12 20L-22 4M12 20L22 4" : "M-12 20L-18 28M12 20L22 8", 0xD9A070, 5);
        canvas.FillEllipse(0, -3, 16, 15, 0x6A4030);
        canvas.FillEllipse(0, 1, 13, 12.5f, 0xE0A878);
        canvas.FillOutline("M-14 -1Q-12 -14 2 -13Q14 -12 14 -1Q4 -8 -14 -1Z", 0, 0, 10, 0x6A4030);
        Eye(canvas, -5, 1, 1.8f);
        Eye(canvas, 5, 1, 1.8f);
        canvas.StrokePath("M-5 7Q0 12 5 7", 0x8A3A3A, 1.8f);
        canvas.Restore();
        foreach (var (x, y) in isAwake ? ((float, float)[])[(-22, -4), (22, -4), (0, -6), (-34, 34), (36, 36)] : [(0, -5)])
            canvas.FillOutline(SkCanvasExtensions.Heart, x, y, 4.5f, 0xFF5A7A);
    }

    static int ToRgb(Vector3 color) => (int)(color.X * 255) << 16 | (int)(color.Y * 255) << 8 | (int)(color.Z * 255);

    static void Face(SKCanvas canvas, Breed horse, float x, float y)
    {
        canvas.Save();
        canvas.Translate(x, y);
        for (int side = -1; side <= 1; side += 2) canvas.FillOutline(SkCanvasExtensions.Leaf, 5 * side, -7, 6, ToRgb(horse.CoatColor), 18 * side);
        canvas.FillEllipse(0, 0, 9, 10, ToRgb(horse.CoatColor));
        canvas.FillEllipse(0, 8, 7, 6, ToRgb(horse.PaleColor));
        canvas.FillOutline("M-7 -6Q0 -18 7 -6Q3 0 1 -2Q-1 3 -3 -2Q-5 0 -7 -6Z", 0, 0, 10, ToRgb(Mix(horse.HairColor, horse.HairTipColor, 0.4f)));
        Eye(canvas, -4.6f, 1, 1.5f);
        Eye(canvas, 4.6f, 1, 1.5f);
        canvas.StrokePath("M-3 10Q0 12.5 3 10", 0x6A3A48, 1.1f);
        canvas.Restore();
    }

    public static void NightSky(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0x121A54, 0x2E3A8A, 0x6A6AC0);
        for (int i = 0; i < 24; i++) canvas.FillOutline(SkCanvasExtensions.Star, -58 + 116 * Hash(i), -44 + 66 * Hash(i + 40),
            1.6f + 3.6f * Hash(i + 80) * Hash(i + 81),
            i % 3 == 0 ? 0xFFE27A : 0xFFFFFF, 30 * Hash(i));
        using var milkyWay = Paints.StrokePaint(0xC8D0FF, 16, 0.16f);
        canvas.DrawLine(-70, 20, 60, -50, milkyWay);
        if (isAwake)
        {
            using var trail = Paints.HorizontalGradient(-40, 24, (0, Paints.FromRgb(0xFFF6C0, 0)), (1, Paints.FromRgb(0xFFF6C0)));
            using var path = SKPath.ParseSvgPathData("M-44 -34L22 -2L18 8Z");
            canvas.DrawPath(path, trail);
        }
        canvas.FillOutline(SkCanvasExtensions.Star, isAwake ? 22 : -22, isAwake ? 4 : -14, 13, 0xFFE27A, isAwake ? 20 : 0, 0.25f);
        canvas.FillEllipse(-34, 56, 60, 24, 0x2A2A6A);
        canvas.FillEllipse(42, 58, 56, 22, 0x1E1E54);
    }

    // Two eyes in the dark between the leaves; awake, the whole animal.
    public static void Hedge(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0xBFE8F4, 0xE8F6D0);
        void DrawLeaves(int from, int count, float top)
        {
            for (int i = from; i < from + count; i++)
            {
                float x = -64 + 128 * Hash(i), y = -24 + top + (70 - top) * Hash(i + 300);
                if (!isAwake || MathF.Abs(x) > 24 || y > 30) canvas.FillOutline(SkCanvasExtensions.Leaf, x, y, 10 + 4 * Hash(i + 9),
                    Paints.Lighten(0x5FA84A, 0.5f * Hash(i + 7) - 0.25f), 360 * Hash(i + 5), 0.2f);
            }
        }
        canvas.FillEllipse(0, 34, 84, 62, 0x3A7A3A, 0.1f);
        DrawLeaves(0, 170, 0);
        canvas.FillEllipse(0, 6, isAwake ? 28 : 23, isAwake ? 26 : 14, 0x1E4A2A, 0);
        if (isAwake)
        {
            for (int i = 0; i < 17; i++) canvas.FillOutline("M-3 0L0 -12L3 0Z", 20 * MathF.Sin((i - 8) * 0.2f), 8 - 18 * MathF.Cos((i - 8) * 0.2f), 9, 0x8A6446,
                (i - 8) * 12);
            canvas.FillEllipse(0, 10, 18, 16, 0xE8C49A);
            canvas.FillEllipse(0, 12, 4, 3.4f, 0x3A1A30);
            canvas.StrokePath("M-6 17Q0 23 6 17", 0x6A3A40, 1.8f);
        }
        for (int side = -1; side <= 1; side += 2)
        {
            if (!isAwake) canvas.FillEllipse(9 * side, 6, 6.5f, 7.5f, 0xFFFFFF);
            Eye(canvas, (isAwake ? 7.5f : 8.5f) * side, isAwake ? 6 : 6.5f, isAwake ? 3 : 3.8f);
        }
        DrawLeaves(600, isAwake ? 24 : 14, 46);
        canvas.Petals(-44, -8, 7, 5, 0xFFFFFF, Paints.Gold);
        canvas.Petals(42, 2, 7, 5, 0xFFFFFF, Paints.Gold);
        canvas.Petals(-34, 32, 6, 5, 0xFFC8DC, Paints.Gold);
    }

    // A cloud with four small tufts below. Awake, it is a sheep that looks back.
    public static void CloudOrSheep(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0x8A78E0, 0xB8A8F4, 0xF4D0E8);
        canvas.FillEllipse(-46, -34, 14, 5, 0xE8DCFF, 0);
        canvas.FillEllipse(44, 34, 18, 6, 0xFBE8F8, 0);
        int legColor = isAwake ? 0x5A4A7A : 0xF0E8FF;
        foreach (float x in (float[])[-20, -9, 9, 20]) canvas.FillEllipse(x, 25, 3.6f, isAwake ? 10 : 7, legColor);
        foreach (var (x, y, size) in ((float, float, float)[])[(-24, 4, 15), (24, 4, 15), (-10, -8, 18), (12, -9, 17), (0, 8, 20), (-14, 14, 13),
            (15, 14, 13)]) canvas.FillEllipse(x, y, size, size, 0xFFFFFF, 0.08f);
        if (isAwake)
        {
            for (int side = -1; side <= 1; side += 2) canvas.FillEllipse(-37 + 12 * side, -4, 7, 3.4f, 0x5A4A7A);
            canvas.FillEllipse(-37, 1, 10, 13, 0x6A5A8A);
            for (int side = -1; side <= 1; side += 2)
            {
                canvas.FillEllipse(-37 + 4 * side, -2, 3.2f, 3.6f, 0xFFFFFF, 0);
                Eye(canvas, -37 + 4 * side, -1.5f, 1.8f);
            }
            canvas.StrokePath("M-41 7Q-37 11 -33 7", 0xFFC8DC, 1.6f);
            canvas.FillEllipse(-37, -11, 8, 6, 0xFFFFFF, 0.08f);
        }
        else canvas.FillEllipse(-39, -1, 10, 11, 0xFBF6FF, 0.08f);
    }

    public static void SnowHorse(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0x7AC0EC, 0xC8E8FA, 0xE8F6FF);
        canvas.FillEllipse(0, 60, 90, 32, 0xFFFFFF, 0.05f);
        foreach (float x in (float[])[-50, 50]) canvas.FillOutline("M0 -20L9 0L4 0L11 12L-11 12L-4 0L-9 0Z", x, 20, 12, 0x5AA88A);
        float up = isAwake ? -5 : 0;
        foreach (float x in (float[])[-16, 18]) canvas.FillEllipse(x, 32, 7, 9, 0xE4F0FC);
        canvas.FillEllipse(2, 16, 28, 19, 0xFFFFFF, 0.1f);
        canvas.FillEllipse(-15, -3 + up / 2, 12, 17, 0xF4FAFF, 0.1f);
        canvas.FillEllipse(-21, -18 + up, 16, 14, 0xFFFFFF, 0.1f);
        canvas.FillOutline(SkCanvasExtensions.Leaf, -23, -29 + up, 8, 0xE4F0FC, -8);
        canvas.FillOutline(SkCanvasExtensions.Leaf, -14, -28 + up, 8, 0xF4FAFF, 14);
        canvas.FillOutline("M0 -4.5L-25 1L0 4.5Z", -33, -14 + up, 10, 0xFF8A2A, isAwake ? 8 : 0);
        canvas.FillEllipse(-24, -21 + up, 2.4f, 2.8f, 0x2A1E3A, 0);
        canvas.StrokePath(isAwake ? "M-34 -12Q-27 -2 -20 -7" : "M-31 -9Q-26 -5 -21 -8", 0x4A3A5A, 1.8f);
        canvas.StrokePath("M-8 -26Q2 -22 0 -12M-6 -20Q4 -14 2 -4", 0x8A5E3E, 2.6f);
        canvas.StrokePath("M-25 0Q-14 7 -3 1M-8 4L-2 18", 0xF0506A, 6);
        canvas.StrokePath(isAwake ? "M28 8Q42 -6 46 -14M30 12Q44 2 52 -4" : "M28 10Q40 16 42 28M29 14Q36 20 36 30", 0x8A5E3E, 2.6f);
        for (int i = 0; i < (isAwake ? 26 : 9); i++) canvas.FillEllipse(-58 + 116 * Hash(i + 4), -44 + 74 * Hash(i + 70), 1.7f, 1.7f, 0xFFFFFF, 0);
    }

    public static void Waterfall(SKCanvas canvas, bool isAwake)
    {
        Sky(canvas, 0x9AE8E0, 0x4FB890, 0x2F8A6A);
        canvas.FillEllipse(-48, 0, 38, 60, 0x7A6A8A, 0.25f);
        canvas.FillEllipse(50, 4, 38, 62, 0x6A5A7A, 0.25f);
        using var water = Paints.VerticalGradient(-40, 36, (0, Paints.FromRgb(0xE8FCFF)), (1, Paints.FromRgb(0x6AC8F0)));
        canvas.DrawRect(-20, -40, 40, 76, water);
        for (int i = 0; i < 6; i++) canvas.StrokePath(FormattableString.Invariant($"M{-16 + i * 6.5f} {-38 + 8 * Hash(i)}V{24 - 14 * Hash(i + 5)}"), i % 2 == 0
            ? 0xFFFFFF : 0x8AD8F8, 2.6f, 0.85f);
        canvas.FillEllipse(0, 46, 70, 17, 0x4AB0E0, 0.2f);
        for (int i = 0; i < 9; i++) canvas.FillEllipse(-26 + i * 6.5f, 33 + 3 * (i % 2), 7, 5.5f, 0xFFFFFF, 0.03f);
        for (int i = 0; i < 8; i++) canvas.FillOutline(SkCanvasExtensions.Leaf, i < 4 ? -58 + i * 9 : 30 + (i - 4) * 9, -34 + 7 * (i % 3), 17,
            i % 2 == 0 ? 0x3F9A5A : 0x6AC86A,
            i < 4 ? 130 - i * 22 : 215 - (i - 4) * 22);
        canvas.Petals(-42, 14, 11, 5, 0xFF7AD0, Paints.Gold, 0.4f);
        canvas.Petals(44, 20, 10, 5, 0xD05AE0, Paints.Gold, 0.4f);
        if (!isAwake) return;
        int[] rainbow = [0xFF5A6A, 0xFFB03A, 0xFFE860, 0x6AD86A, 0x5AA8F0, 0xA87AF0];
        for (int i = 0; i < rainbow.Length; i++)
            canvas.StrokePath(FormattableString.Invariant($"M{-50 + i * 4} 34A{50 - i * 4} {56 - i * 4} 0 0 1 {50 - i * 4} 34"), rainbow[i], 4, 0.75f);
        for (int i = 0; i < 13; i++) canvas.FillOutline(SkCanvasExtensions.Drop, -42 + i * 7, 22 - 26 * Hash(i + 2), 3 + 2 * Hash(i), 0xF4FEFF);
    }
}
