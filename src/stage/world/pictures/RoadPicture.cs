using SkiaSharp;
using static Velmora.Stage.Pigments;

namespace Velmora.Stage;

/// <summary>The inks of a road: earth, worn tracks, ruts, stones, fallen bits, the growth at its edge.</summary>
sealed record RoadInks(int Earth, int Light, int Dark, int Stone, int Bits, int Edge);

/// <summary>The road, 15 units wide and long: three lanes worn by hooves, pebbles, and an edge that frays into the ground.</summary>
static class RoadPicture
{
    public const int Size = 512;
    const float Unit = Size / 15f, Lane = 2.6f, Rim = 1.45f * Unit;      // the mesh ends 6.5 from the middle

    public static void Paint(SKCanvas canvas, RoadInks inks) => Tile(canvas, Size, c =>
    {
        float R(int i) => Hash(i + inks.Earth % 97);
        float left = Rim, right = Size - Rim;
        using var p = Fill(Dye(inks.Earth));
        c.DrawRect(left + 14, 0, right - left - 28, Size, p);
        for (int i = 0; i < 90; i++)
        {
            float y = i * Size / 90f;
            c.DrawCircle(left + 15 + 7 * R(i), y, 5 + 10 * R(i + 90), p);
            c.DrawCircle(right - 15 - 7 * R(i + 180), y, 5 + 10 * R(i + 270), p);
        }
        Wear(c, inks, R);
        Strew(c, inks, R, left, right);
        Fray(c, inks, R, left, right);
    }, acrossToo: false);

    static void Wear(SKCanvas c, RoadInks inks, Func<int, float> R)
    {
        const float half = 36;
        for (int lane = -1; lane <= 1; lane++)
        {
            float x = Size / 2f + lane * Lane * Unit;
            using var worn = Fill(SKShader.CreateLinearGradient(new(x - half, 0), new(x + half, 0),
                [Dye(inks.Light, 0), Dye(inks.Light, 0.5f), Dye(inks.Light, 0.5f), Dye(inks.Light, 0)], [0, 0.35f, 0.65f, 1], SKShaderTileMode.Clamp));
            c.DrawRect(x - half, 0, half * 2, Size, worn);
        }
        using var rut = Fill(Dye(inks.Dark, 0.38f));
        rut.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5);
        for (int k = 0; k < 4; k++)
            for (int i = 0; i < 14; i++)
                c.DrawOval(Size / 2f + (k - 1.5f) * Lane * Unit + 9 * (R(i) - 0.5f), i * Size / 14f, 6 + 4 * R(i + 4), 21, rut);
    }

    static void Strew(SKCanvas c, RoadInks inks, Func<int, float> R, float left, float right)
    {
        using var p = Fill(SKColors.White);
        for (int i = 0; i < 260; i++)
        {
            p.Color = Dye(i % 3 == 0 ? inks.Dark : inks.Light, 0.26f);
            c.DrawOval(left + 20 + R(i) * (right - left - 40), R(i + 300) * Size, 3 + 9 * R(i + 600), 1.5f + 2 * R(i + 900), p);
        }
        for (int i = 0; i < 95; i++)      // most stones lie at the edge, where no one steps on them
        {
            float u = R(i + 50), y = R(i + 1500) * Size, size = i % 3 == 0 ? 2.5f + 2 * R(i + 3) : 4.5f + 6 * R(i + 3);
            float x = i % 3 == 0 ? left + 24 + u * (right - left - 48) : i % 2 == 0 ? left + 8 + u * 26 : right - 8 - u * 26;
            p.Color = Dye(inks.Dark, 0.5f);
            c.DrawOval(x + 1, y + 2, size * 1.1f, size * 0.85f, p);
            p.Color = Dye(inks.Stone);
            c.DrawOval(x, y, size, size * 0.75f, p);
            p.Color = Dye(0xFFFFFF, 0.35f);
            c.DrawOval(x - size * 0.2f, y - size * 0.25f, size * 0.5f, size * 0.3f, p);
        }
        for (int i = 0; i < 64; i++)
        {
            float u = R(i + 77);
            p.Color = Dye(inks.Bits, 0.85f);
            c.Save();
            c.Translate(i % 2 == 0 ? left + 10 + u * u * 130 : right - 10 - u * u * 130, R(i + 2500) * Size);
            c.RotateDegrees(R(i) * 360);
            c.DrawOval(0, 0, 4.6f, 2.5f, p);
            c.Restore();
        }
    }

    // The growth reaches into the road: every blade has its root in the ground beside it, so that none lies there like a torn scrap.
    static void Fray(SKCanvas c, RoadInks inks, Func<int, float> R, float left, float right)
    {
        using var p = new SKPaint { IsAntialias = true };
        var grass = Hex(inks.Edge);
        if (grass.Y < MathF.Max(grass.X, grass.Z))      // sand and snow do not grow, they drift
        {
            p.BlendMode = SKBlendMode.Clear;
            for (int i = 0; i < 150; i++)
                c.DrawOval(i % 2 == 0 ? left - 2 : right + 2, R(i + 3000) * Size, 10 + 19 * R(i + 44) * R(i + 45), 8 + 13 * R(i + 21), p);
            return;
        }
        for (int i = 0; i < 460; i++)      // most are gaps where the ground itself shows, in its own light
        {
            bool isLeft = i % 2 == 0, isGap = i % 6 > 1;
            int into = isLeft ? 1 : -1;
            float far = R(i + 44), y = R(i + 3000) * Size, reach = 13 + 21 * far * far + (isGap ? 4 : 0), wide = 4.5f + 3.5f * R(i), lean = 4 + 12 * R(i + 31);
            float x = isLeft ? left - 2 : right + 2;
            using var blade = Outline(to =>
            {
                to.MoveTo(x, y - wide);
                to.QuadTo(x + into * reach * 0.6f, y - wide * 0.5f, x + into * reach, y + lean);
                to.QuadTo(x + into * reach * 0.5f, y + wide * 1.1f, x, y + wide);
                to.Close();
            });
            p.BlendMode = isGap ? SKBlendMode.Clear : SKBlendMode.SrcOver;
            p.Color = Dye(grass * (0.80f + 0.20f * R(i + 9)));
            c.DrawPath(blade, p);
        }
    }
}
