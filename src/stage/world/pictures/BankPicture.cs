using SkiaSharp;
using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>The bank between two lanes of different height, 5 units long: the canvas measures in units, from the rim down to the foot.
/// A little more lies on the lane above.</summary>
static class BankPicture
{
    public const float Long = 5, High = 1.4f;
    const float Over = 0.35f;

    /// <summary>Earth held by roots, under hanging grass.</summary>
    public static void Grown(SKCanvas c, BiomeLook look)
    {
        Vector3 earth = Hex(look.Road.Earth), dark = Hex(look.Road.Dark), low = Hex(look.Low), high = Hex(look.High);
        Earth(c, dark * 0.98f, dark * 0.62f);
        Clods(c, Mix(dark, earth, 0.32f), dark * 0.66f);
        Stones(c, look.Road, 17);
        for (int i = 0; i < 13; i++) Root(c, i, Mix(earth, dark, 0.25f + 0.35f * Hash(i + 5)), dark * 0.5f);
        Moss(c, Mix(low, dark, 0.4f), Mix(low, high, 0.3f) * 0.94f);
        Shade(c, dark * 0.35f, 0.42f);
        using var turf = Plain(Dye(low * 0.72f));
        c.DrawRect(-0.1f, -Over, Long + 0.2f, Over + 0.07f, turf);
        for (int i = 0; i < 260; i++)
            Blade(c, V(Long * Hash(i + 150), -0.02f - 0.12f * Hash(i + 160), 0),
                V((Hash(i + 170) - 0.5f) * 0.1f, -0.16f, 0), 0.024f, Mix(low * 0.85f, high, i / 260f));
        for (int i = 0; i < 330; i++)
        {
            float t = i / 330f, x = Long * Hash(i + 40), tall = 0.5f + 0.5f * MathF.Sin(x * 4 * MathF.Tau / Long) * MathF.Sin(x * 7 * MathF.Tau / Long);
            float reach = (0.15f + 0.30f * tall * Hash(i + 900)) * (1.1f - 0.55f * t);
            Blade(c, V(x, -0.06f, 0), V((Hash(i + 77) - 0.5f) * 0.22f, reach, 0), 0.030f, Mix(low * 0.62f, high, t * (0.75f + 0.25f * Hash(i))));
        }
        for (int i = 0; i < 90; i++)      // what took root at the foot
        {
            float x = Long * (MathF.Floor(9 * Hash(i + 300)) + 0.22f * Hash(i + 310)) / 9;
            Blade(c, V(x, High + 0.04f, 0), V((Hash(i + 320) - 0.5f) * 0.25f, -0.10f - 0.20f * Hash(i + 330), 0), 0.028f, Mix(low * 0.7f, high, i / 90f));
        }
        for (int i = 0; i < 9; i++)
        {
            float y = i % 3 == 2 ? High - 0.13f : 0.12f + 0.20f * Hash(i + 31);
            Flower(c, Long * (i + 0.8f * Hash(i + 21)) / 9, y, 0.050f + 0.02f * Hash(i), look);
        }
    }

    /// <summary>Frozen earth under a cap of snow, from which icicles hang.</summary>
    public static void Snowy(SKCanvas c, BiomeLook look)
    {
        Vector3 dark = Hex(look.Road.Dark), snow = Hex(0xF4F8FF), ice = Hex(0xBFE6FF);
        Earth(c, dark * 0.98f, dark * 0.74f);
        Clods(c, Mix(dark, Hex(look.Road.Earth), 0.45f), dark * 0.76f);
        Stones(c, look.Road, 9);
        using var p = Plain(Dye(snow, 0.75f));
        for (int i = 0; i < 13; i++)      // it lies on ledges
        {
            float x = Long * (i + 0.6f * Hash(i + 500)) / 13, y = 0.60f + 0.55f * Hash(i + 510), wide = 0.10f + 0.14f * Hash(i + 520);
            p.Color = Dye(Mix(dark, snow, 0.62f), 0.85f);
            c.DrawOval(x, y + 0.012f, wide, 0.035f, p);
            p.Color = Dye(snow);
            c.DrawOval(x, y, wide * 0.92f, 0.022f, p);
        }
        Shade(c, dark * 0.45f, 0.5f);
        for (int i = 0; i < 46; i++)
        {
            float x = Long * Hash(i + 600), reach = 0.30f + 0.34f * Hash(i + 610) * Hash(i + 620), wide = 0.030f + 0.014f * Hash(i + 630);
            Blade(c, V(x, 0.05f, 0), V(0, reach, 0), wide, Mix(dark, ice, 0.75f));
            Blade(c, V(x - wide * 0.25f, 0.05f, 0), V(0, reach * 0.85f, 0), wide * 0.4f, Vector3.One);
        }
        Lobes(c, 0, 17, 0.20f, Mix(dark, snow, 0.55f), snow);
        Rim(c, look.Road, snow);
        Lobes(c, High, 11, 0.13f, Mix(dark, snow, 0.6f), Mix(dark, snow, 0.86f));
    }

    /// <summary>Sandstone in layers, over whose rim the sand runs.</summary>
    public static void Sandy(SKCanvas c, BiomeLook look)
    {
        Vector3 earth = Hex(look.Road.Earth), dark = Hex(look.Road.Dark), light = Hex(look.Road.Light), cliff = Hex(look.Cliff);
        Earth(c, dark, dark * 0.75f);
        using var p = Plain(SKColors.White);
        for (int i = 0; i < 8; i++)
        {
            float y = High * (i + 0.3f * Hash(i + 3)) / 8;
            p.Color = Dye((i % 4) switch { 0 => dark, 1 => Mix(cliff, earth, 0.55f), 2 => cliff * 0.86f, _ => Mix(dark, earth, 0.6f) } * (1.04f - 0.24f * y));
            using var layer = Shape(to =>
            {
                to.MoveTo(-0.1f, High + 0.2f);
                for (float x = -0.1f; x <= Long + 0.1f; x += 0.1f)
                    to.LineTo(x, y + 0.030f * MathF.Sin(x * 2 * MathF.Tau / Long + i) + 0.018f * MathF.Sin(x * 5 * MathF.Tau / Long + 2 * i));
                to.LineTo(Long + 0.1f, High + 0.2f);
                to.Close();
            });
            c.DrawPath(layer, p);
        }
        Stones(c, look.Road, 10);
        Shade(c, dark * 0.5f, 0.4f);
        for (int i = 0; i < 7; i++)      // heaps of what has trickled down
        {
            p.Color = Dye(Mix(earth, light, 0.12f));
            c.DrawOval(Long * (i + 0.7f * Hash(i + 50)) / 7, High + 0.02f, 0.16f + 0.26f * Hash(i + 70), 0.07f + 0.08f * Hash(i + 60), p);
        }
        Lobes(c, 0, 15, 0.13f, Mix(dark, earth, 0.45f), Mix(earth, light, 0.55f));
        Rim(c, look.Road, Mix(earth, light, 0.55f));
        for (int i = 0; i < 90; i++)
        {
            float x = Long * (MathF.Floor(7 * Hash(i + 300)) + 0.20f * Hash(i + 310)) / 7;
            Blade(c, V(x, -0.02f, 0), V((Hash(i + 320) - 0.5f) * 0.30f, 0.14f + 0.22f * Hash(i + 330), 0), 0.020f, Mix(Hex(0xB87A42), Hex(0xFFE6A8), i / 90f));
        }
    }

    static void Earth(SKCanvas c, Vector3 top, Vector3 foot)
    {
        using var p = Down(0, High, (0, Dye(top)), (0.65f, Dye(Mix(top, foot, 0.45f))), (1, Dye(foot)));
        c.DrawRect(-0.1f, -0.3f, Long + 0.2f, High + 0.6f, p);
    }

    static void Clods(SKCanvas c, Vector3 light, Vector3 dark)
    {
        using var p = Plain(SKColors.White);
        for (int i = 0; i < 130; i++)
        {
            float x = Long * Hash(i + 100), y = High * Hash(i + 230), wide = 0.07f + 0.13f * Hash(i + 360), high = wide * (0.45f + 0.25f * Hash(i + 490));
            p.Color = Dye(dark, 0.5f);
            c.DrawOval(x, y + 0.03f, wide, high, p);
            p.Color = Dye(light * (1.05f - 0.30f * y), 0.42f);
            c.DrawOval(x, y, wide * 0.95f, high * 0.85f, p);
        }
    }

    static void Stones(SKCanvas c, RoadInks inks, int count)
    {
        Vector3 stone = Hex(inks.Stone), dark = Hex(inks.Dark);
        using var p = Plain(SKColors.White);
        for (int i = 0; i < count; i++)
        {
            float x = Long * (i + 0.8f * Hash(i + 11)) / count, size = 0.045f + 0.10f * Hash(i + 13) * Hash(i + 15),
                y = i % 3 == 0 ? High - 0.4f * size : 0.35f + 0.85f * Hash(i + 17);
            c.Save();
            c.Translate(x, y);
            c.RotateDegrees(40 * (Hash(i + 19) - 0.5f));
            p.Color = Dye(dark * 0.45f, 0.6f);
            c.DrawOval(0, 0.022f, size * 1.14f, size * 0.86f, p);
            p.Color = Dye(stone * 0.74f);
            c.DrawOval(0, 0, size, size * 0.76f, p);
            p.Color = Dye(stone * 0.96f);
            c.DrawOval(-size * 0.08f, -size * 0.12f, size * 0.82f, size * 0.54f, p);
            p.Color = Ink(0xFFFFFF, 0.4f);
            c.DrawOval(-size * 0.22f, -size * 0.28f, size * 0.36f, size * 0.17f, p);
            c.Restore();
        }
    }

    // It leaves the turf, winds down and runs out in a point.
    static void Root(SKCanvas c, int i, Vector3 ink, Vector3 shade)
    {
        float x = Long * (i + 0.7f * Hash(i + 701)) / 13, reach = 0.55f + 0.65f * Hash(i + 709),
            thick = 0.030f + 0.030f * Hash(i + 719), lean = 0.7f * (Hash(i + 727) - 0.5f);
        for (int part = 0; part < 3; part++)
        {
            float from = part == 0 ? 0 : 0.28f + 0.2f * part, aside = part == 0 ? 0 : (part == 1 ? 0.30f : -0.26f), width = part == 0 ? thick : thick * 0.5f;
            Vector3 At(float t)
            {
                float u = from + (part == 0 ? 1 : 0.45f) * t;
                return V(x + lean * u + aside * t * t + 0.05f * MathF.Sin(u * 8 + i), reach * u, 0);
            }
            Tapering(c, t => At(t) + V(0.016f, 0.022f, 0), width * 1.15f, Dye(shade, 0.55f));
            Tapering(c, At, width, Dye(ink * 0.82f));
            Tapering(c, t => At(t) - V(width * 0.22f, 0, 0), width * 0.45f, Dye(ink * 1.12f));
        }
    }

    static void Tapering(SKCanvas c, Func<float, Vector3> at, float thick, SKColor ink)
    {
        const int steps = 12;
        using var p = Plain(ink);
        using var shape = Shape(to =>
        {
            for (int k = 0; k <= 2 * steps; k++)
            {
                float t = (k <= steps ? k : 2 * steps - k) / (float)steps;
                var place = at(t) + V((k <= steps ? -0.5f : 0.5f) * thick * (1 - t), 0, 0);
                if (k == 0) to.MoveTo(place.X, place.Y);
                else to.LineTo(place.X, place.Y);
            }
            to.Close();
        });
        c.DrawPath(shape, p);
    }

    // Soft pads, lit from above.
    static void Moss(SKCanvas c, Vector3 deep, Vector3 light)
    {
        const int pads = 9, tufts = 34;
        using var p = Plain(SKColors.White);
        for (int i = 0; i < pads * tufts; i++)
        {
            int pad = i / tufts;
            float t = i % tufts / (float)tufts, turn = MathF.Tau * Hash(i + 801),
                far = (1 - 0.5f * t) * MathF.Sqrt(Hash(i + 811)), wide = 0.12f + 0.14f * Hash(pad + 841);
            p.Color = Dye(Mix(deep, light, t));
            c.DrawOval(Long * (pad + 0.7f * Hash(pad + 821)) / pads + wide * far * MathF.Cos(turn),
                0.50f + 0.60f * Hash(pad + 831) + 0.4f * wide * far * MathF.Sin(turn) - 0.03f * t, 0.042f, 0.030f, p);
        }
    }

    static void Shade(SKCanvas c, Vector3 ink, float reach)
    {
        using var p = Down(0, reach, (0, Dye(ink, 0.75f)), (0.4f, Dye(ink, 0.45f)), (1, Dye(ink, 0)));
        c.DrawRect(-0.1f, 0, Long + 0.2f, reach, p);
    }

    static void Blade(SKCanvas c, Vector3 root, Vector3 way, float wide, Vector3 ink)
    {
        using var p = Plain(Dye(ink));
        using var blade = Shape(to =>
        {
            to.MoveTo(root.X - wide, root.Y);
            to.QuadTo(root.X - wide * 0.9f + way.X * 0.15f, root.Y + way.Y * 0.6f, root.X + way.X, root.Y + way.Y);
            to.QuadTo(root.X + wide * 0.9f + way.X * 0.15f, root.Y + way.Y * 0.6f, root.X + wide, root.Y);
            to.Close();
        });
        c.DrawPath(blade, p);
    }

    // Something soft that hangs over the rim, or lies at the foot.
    static void Lobes(SKCanvas c, float y, int count, float reach, Vector3 shade, Vector3 light)
    {
        using var p = Plain(SKColors.White);
        foreach (var (ink, more) in (ReadOnlySpan<(Vector3, float)>)[(shade, 0.035f), (light, 0)])
            for (int i = 0; i < count; i++)
            {
                p.Color = Dye(ink);
                c.DrawOval(Long * (i + 0.5f * Hash(i + count)) / count, y,
                    Long / count * (0.62f + 0.2f * Hash(i + 7)), reach * (0.55f + 0.65f * Hash(i + 2 * count)) + more, p);
            }
    }

    // On the lane above lie soft drifts: from the saddle one sees nothing else of a low bank, where an even edge would be lace or a painted line.
    static void Rim(SKCanvas c, RoadInks road, Vector3 ink)
    {
        using SKPaint lane = Plain(Dye(Mix(Hex(road.Earth), Hex(road.Dark), 0.15f))), drift = Plain(Dye(ink, 0.9f));
        drift.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 0.035f);
        c.DrawRect(-0.1f, -Over, Long + 0.2f, Over, lane);
        using var shape = Shape(to =>
        {
            to.MoveTo(-0.1f, 0.1f);
            for (float x = -0.1f; x <= Long + 0.1f; x += 0.05f)
                to.LineTo(x, -0.055f - 0.035f * MathF.Sin(x * 2 * MathF.Tau / Long) - 0.03f * MathF.Sin(x * 5 * MathF.Tau / Long + 1));
            to.LineTo(Long + 0.1f, 0.1f);
            to.Close();
        });
        c.DrawPath(shape, drift);
    }

    static void Flower(SKCanvas c, float x, float y, float size, BiomeLook look)
    {
        using var p = Plain(SKColors.White);
        Vector3 petal = Hex(x % 1 < 0.5f ? look.Blooms.other : look.Road.Bits);
        for (int i = 0; i < 10; i++)
        {
            var (sin, cos) = MathF.SinCos(i % 5 * MathF.Tau / 5 + x);
            p.Color = Dye(petal * (i < 5 ? 0.8f : 1));
            c.DrawCircle(x + cos * size * 0.62f, y + sin * size * 0.62f + (i < 5 ? 0.010f : 0), size * 0.48f, p);
        }
        p.Color = Ink(0xFFE27A);
        c.DrawCircle(x, y, size * 0.36f, p);
    }
}
