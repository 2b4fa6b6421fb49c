using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>The bank between two lanes of different heights, 5 units long. The canvas is measured in units, from the rim down to the foot.
/// A little more extends onto the upper lane.</summary>
static class BankTexture
{
    public const float Length = 5, Height = 1.4f;
    const float Overlap = 0.35f;

    /// <summary>Earth held by roots, under hanging grass.</summary>
    public static void Grassy(SKCanvas c, BiomeLook look)
    {
        Vector3 earth = Hex(look.Road.Earth), dark = Hex(look.Road.Dark), low = Hex(look.LowColor), high = Hex(look.HighColor);
        Earth(c, dark * 0.98f, dark * 0.62f);
        Clods(c, Mix(dark, earth, 0.32f), dark * 0.66f);
        Stones(c, look.Road, 17);
        for (int i = 0; i < 13; i++) Root(c, i, Mix(earth, dark, 0.25f + 0.35f * Hash(i + 5)), dark * 0.5f);
        Moss(c, Mix(low, dark, 0.4f), Mix(low, high, 0.3f) * 0.94f);
        Shade(c, dark * 0.35f, 0.42f);
        using var turf = FillPaint(ToSkColor(low * 0.72f));
        c.DrawRect(-0.1f, -Overlap, Length + 0.2f, Overlap + 0.07f, turf);
        for (int i = 0; i < 260; i++)
            Blade(c, V(Length * Hash(i + 150), -0.02f - 0.12f * Hash(i + 160), 0),
                V((Hash(i + 170) - 0.5f) * 0.1f, -0.16f, 0), 0.024f, Mix(low * 0.85f, high, i / 260f));
        for (int i = 0; i < 330; i++)
        {
            float t = i / 330f, x = Length * Hash(i + 40), tall = 0.5f + 0.5f * MathF.Sin(x * 4 * MathF.Tau / Length) * MathF.Sin(x * 7 * MathF.Tau / Length);
            float reach = (0.15f + 0.30f * tall * Hash(i + 900)) * (1.1f - 0.55f * t);
            Blade(c, V(x, -0.06f, 0), V((Hash(i + 77) - 0.5f) * 0.22f, reach, 0), 0.030f, Mix(low * 0.62f, high, t * (0.75f + 0.25f * Hash(i))));
        }
        for (int i = 0; i < 90; i++)      // plants at the foot
        {
            float x = Length * (MathF.Floor(9 * Hash(i + 300)) + 0.22f * Hash(i + 310)) / 9;
            Blade(c, V(x, Height + 0.04f, 0), V((Hash(i + 320) - 0.5f) * 0.25f, -0.10f - 0.20f * Hash(i + 330), 0), 0.028f, Mix(low * 0.7f, high, i / 90f));
        }
        for (int i = 0; i < 9; i++)
        {
            float y = i % 3 == 2 ? Height - 0.13f : 0.12f + 0.20f * Hash(i + 31);
            Flower(c, Length * (i + 0.8f * Hash(i + 21)) / 9, y, 0.050f + 0.02f * Hash(i), look);
        }
    }

    /// <summary>Frozen earth under a cap of snow, from which icicles hang.</summary>
    public static void Snowy(SKCanvas c, BiomeLook look)
    {
        Vector3 dark = Hex(look.Road.Dark), snow = Hex(0xF4F8FF), ice = Hex(0xBFE6FF);
        Earth(c, dark * 0.98f, dark * 0.74f);
        Clods(c, Mix(dark, Hex(look.Road.Earth), 0.45f), dark * 0.76f);
        Stones(c, look.Road, 9);
        using var p = FillPaint(ToSkColor(snow, 0.75f));
        for (int i = 0; i < 13; i++)      // snow on ledges
        {
            float x = Length * (i + 0.6f * Hash(i + 500)) / 13, y = 0.60f + 0.55f * Hash(i + 510), width = 0.10f + 0.14f * Hash(i + 520);
            p.Color = ToSkColor(Mix(dark, snow, 0.62f), 0.85f);
            c.DrawOval(x, y + 0.012f, width, 0.035f, p);
            p.Color = ToSkColor(snow);
            c.DrawOval(x, y, width * 0.92f, 0.022f, p);
        }
        Shade(c, dark * 0.45f, 0.5f);
        for (int i = 0; i < 46; i++)
        {
            float x = Length * Hash(i + 600), reach = 0.30f + 0.34f * Hash(i + 610) * Hash(i + 620), width = 0.030f + 0.014f * Hash(i + 630);
            Blade(c, V(x, 0.05f, 0), V(0, reach, 0), width, Mix(dark, ice, 0.75f));
            Blade(c, V(x - width * 0.25f, 0.05f, 0), V(0, reach * 0.85f, 0), width * 0.4f, Vector3.One);
        }
        Lobes(c, 0, 17, 0.20f, Mix(dark, snow, 0.55f), snow);
        Rim(c, look.Road, snow);
        Lobes(c, Height, 11, 0.13f, Mix(dark, snow, 0.6f), Mix(dark, snow, 0.86f));
    }

    /// <summary>Layered sandstone, with sand running over its rim.</summary>
    public static void Sandy(SKCanvas c, BiomeLook look)
    {
        Vector3 earth = Hex(look.Road.Earth), dark = Hex(look.Road.Dark), light = Hex(look.Road.Light), cliff = Hex(look.CliffColor);
        Earth(c, dark, dark * 0.75f);
        using var p = FillPaint(SKColors.White);
        for (int i = 0; i < 8; i++)
        {
            float y = Height * (i + 0.3f * Hash(i + 3)) / 8;
            p.Color = ToSkColor((i % 4) switch { 0 => dark, 1 => Mix(cliff, earth, 0.55f), 2 => cliff * 0.86f, _ => Mix(dark, earth, 0.6f) } * (1.04f - 0.24f * y));
            using var layer = MakePath(to =>
            {
                to.MoveTo(-0.1f, Height + 0.2f);
                for (float x = -0.1f; x <= Length + 0.1f; x += 0.1f)
                    to.LineTo(x, y + 0.030f * MathF.Sin(x * 2 * MathF.Tau / Length + i) + 0.018f * MathF.Sin(x * 5 * MathF.Tau / Length + 2 * i));
                to.LineTo(Length + 0.1f, Height + 0.2f);
                to.Close();
            });
            c.DrawPath(layer, p);
        }
        Stones(c, look.Road, 10);
        Shade(c, dark * 0.5f, 0.4f);
        for (int i = 0; i < 7; i++)      // heaps of sand that has trickled down
        {
            p.Color = ToSkColor(Mix(earth, light, 0.12f));
            c.DrawOval(Length * (i + 0.7f * Hash(i + 50)) / 7, Height + 0.02f, 0.16f + 0.26f * Hash(i + 70), 0.07f + 0.08f * Hash(i + 60), p);
        }
        Lobes(c, 0, 15, 0.13f, Mix(dark, earth, 0.45f), Mix(earth, light, 0.55f));
        Rim(c, look.Road, Mix(earth, light, 0.55f));
        for (int i = 0; i < 90; i++)
        {
            float x = Length * (MathF.Floor(7 * Hash(i + 300)) + 0.20f * Hash(i + 310)) / 7;
            Blade(c, V(x, -0.02f, 0), V((Hash(i + 320) - 0.5f) * 0.30f, 0.14f + 0.22f * Hash(i + 330), 0), 0.020f, Mix(Hex(0xB87A42), Hex(0xFFE6A8), i / 90f));
        }
    }

    static void Earth(SKCanvas c, Vector3 top, Vector3 foot)
    {
        using var p = VerticalGradient(0, Height, (0, ToSkColor(top)), (0.65f, ToSkColor(Mix(top, foot, 0.45f))), (1, ToSkColor(foot)));
        c.DrawRect(-0.1f, -0.3f, Length + 0.2f, Height + 0.6f, p);
    }

    static void Clods(SKCanvas c, Vector3 light, Vector3 dark)
    {
        using var p = FillPaint(SKColors.White);
        for (int i = 0; i < 130; i++)
        {
            float x = Length * Hash(i + 100), y = Height * Hash(i + 230), width = 0.07f + 0.13f * Hash(i + 360), height = width * (0.45f + 0.25f * Hash(i + 490));
            p.Color = ToSkColor(dark, 0.5f);
            c.DrawOval(x, y + 0.03f, width, height, p);
            p.Color = ToSkColor(light * (1.05f - 0.30f * y), 0.42f);
            c.DrawOval(x, y, width * 0.95f, height * 0.85f, p);
        }
    }

    static void Stones(SKCanvas c, RoadColors colors, int count)
    {
        Vector3 stone = Hex(colors.Stone), dark = Hex(colors.Dark);
        using var p = FillPaint(SKColors.White);
        for (int i = 0; i < count; i++)
        {
            float x = Length * (i + 0.8f * Hash(i + 11)) / count, size = 0.045f + 0.10f * Hash(i + 13) * Hash(i + 15),
                y = i % 3 == 0 ? Height - 0.4f * size : 0.35f + 0.85f * Hash(i + 17);
            c.Save();
            c.Translate(x, y);
            c.RotateDegrees(40 * (Hash(i + 19) - 0.5f));
            p.Color = ToSkColor(dark * 0.45f, 0.6f);
            c.DrawOval(0, 0.022f, size * 1.14f, size * 0.86f, p);
            p.Color = ToSkColor(stone * 0.74f);
            c.DrawOval(0, 0, size, size * 0.76f, p);
            p.Color = ToSkColor(stone * 0.96f);
            c.DrawOval(-size * 0.08f, -size * 0.12f, size * 0.82f, size * 0.54f, p);
            p.Color = FromRgb(0xFFFFFF, 0.4f);
            c.DrawOval(-size * 0.22f, -size * 0.28f, size * 0.36f, size * 0.17f, p);
            c.Restore();
        }
    }

    // Leaves the turf, winds down, and tapers to a point.
    static void Root(SKCanvas c, int i, Vector3 color, Vector3 shade)
    {
        float x = Length * (i + 0.7f * Hash(i + 701)) / 13, reach = 0.55f + 0.65f * Hash(i + 709),
            thickness = 0.030f + 0.030f * Hash(i + 719), lean = 0.7f * (Hash(i + 727) - 0.5f);
        for (int part = 0; part < 3; part++)
        {
            float start = part == 0 ? 0 : 0.28f + 0.2f * part, aside = part == 0 ? 0 : (part == 1 ? 0.30f : -0.26f),
                width = part == 0 ? thickness : thickness * 0.5f;
            Vector3 At(float t)
            {
                float u = start + (part == 0 ? 1 : 0.45f) * t;
                return V(x + lean * u + aside * t * t + 0.05f * MathF.Sin(u * 8 + i), reach * u, 0);
            }
            Tapering(c, t => At(t) + V(0.016f, 0.022f, 0), width * 1.15f, ToSkColor(shade, 0.55f));
            Tapering(c, At, width, ToSkColor(color * 0.82f));
            Tapering(c, t => At(t) - V(width * 0.22f, 0, 0), width * 0.45f, ToSkColor(color * 1.12f));
        }
    }

    static void Tapering(SKCanvas c, Func<float, Vector3> at, float width, SKColor color)
    {
        const int steps = 12;
        using var p = FillPaint(color);
        using var path = MakePath(builder =>
        {
            for (int k = 0; k <= 2 * steps; k++)
            {
                float t = (k <= steps ? k : 2 * steps - k) / (float)steps;
                var position = at(t) + V((k <= steps ? -0.5f : 0.5f) * width * (1 - t), 0, 0);
                if (k == 0) builder.MoveTo(position.X, position.Y);
                else builder.LineTo(position.X, position.Y);
            }
            builder.Close();
        });
        c.DrawPath(path, p);
    }

    // Soft pads, lit from above.
    static void Moss(SKCanvas c, Vector3 deep, Vector3 light)
    {
        const int pads = 9, tufts = 34;
        using var p = FillPaint(SKColors.White);
        for (int i = 0; i < pads * tufts; i++)
        {
            int pad = i / tufts;
            float t = i % tufts / (float)tufts, angle = MathF.Tau * Hash(i + 801),
                distance = (1 - 0.5f * t) * MathF.Sqrt(Hash(i + 811)), width = 0.12f + 0.14f * Hash(pad + 841);
            p.Color = ToSkColor(Mix(deep, light, t));
            c.DrawOval(Length * (pad + 0.7f * Hash(pad + 821)) / pads + width * distance * MathF.Cos(angle),
                0.50f + 0.60f * Hash(pad + 831) + 0.4f * width * distance * MathF.Sin(angle) - 0.03f * t, 0.042f, 0.030f, p);
        }
    }

    static void Shade(SKCanvas c, Vector3 color, float reach)
    {
        using var p = VerticalGradient(0, reach, (0, ToSkColor(color, 0.75f)), (0.4f, ToSkColor(color, 0.45f)), (1, ToSkColor(color, 0)));
        c.DrawRect(-0.1f, 0, Length + 0.2f, reach, p);
    }

    static void Blade(SKCanvas c, Vector3 root, Vector3 direction, float width, Vector3 color)
    {
        using var p = FillPaint(ToSkColor(color));
        using var blade = MakePath(to =>
        {
            to.MoveTo(root.X - width, root.Y);
            to.QuadTo(root.X - width * 0.9f + direction.X * 0.15f, root.Y + direction.Y * 0.6f, root.X + direction.X, root.Y + direction.Y);
            to.QuadTo(root.X + width * 0.9f + direction.X * 0.15f, root.Y + direction.Y * 0.6f, root.X + width, root.Y);
            to.Close();
        });
        c.DrawPath(blade, p);
    }

    // Something soft that hangs over the rim, or lies at the foot.
    static void Lobes(SKCanvas c, float y, int count, float reach, Vector3 shade, Vector3 light)
    {
        using var p = FillPaint(SKColors.White);
        foreach (var (color, extra) in (ReadOnlySpan<(Vector3, float)>)[(shade, 0.035f), (light, 0)])
            for (int i = 0; i < count; i++)
            {
                p.Color = ToSkColor(color);
                c.DrawOval(Length * (i + 0.5f * Hash(i + count)) / count, y,
                    Length / count * (0.62f + 0.2f * Hash(i + 7)), reach * (0.55f + 0.65f * Hash(i + 2 * count)) + extra, p);
            }
    }

    // Soft drifts on the upper lane. They are all that the rider sees of a low bank, where an even edge would look like lace or a painted line.
    static void Rim(SKCanvas c, RoadColors road, Vector3 color)
    {
        using SKPaint lane = FillPaint(ToSkColor(Mix(Hex(road.Earth), Hex(road.Dark), 0.15f))), drift = FillPaint(ToSkColor(color, 0.9f));
        drift.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 0.035f);
        c.DrawRect(-0.1f, -Overlap, Length + 0.2f, Overlap, lane);
        using var path = MakePath(to =>
        {
            to.MoveTo(-0.1f, 0.1f);
            for (float x = -0.1f; x <= Length + 0.1f; x += 0.05f)
                to.LineTo(x, -0.055f - 0.035f * MathF.Sin(x * 2 * MathF.Tau / Length) - 0.03f * MathF.Sin(x * 5 * MathF.Tau / Length + 1));
            to.LineTo(Length + 0.1f, 0.1f);
            to.Close();
        });
        c.DrawPath(path, drift);
    }

    static void Flower(SKCanvas c, float x, float y, float size, BiomeLook look)
    {
        using var p = FillPaint(SKColors.White);
        Vector3 petal = Hex(x % 1 < 0.5f ? look.Blooms.otherColor : look.Road.Bits);
        for (int i = 0; i < 10; i++)
        {
            var (sin, cos) = MathF.SinCos(i % 5 * MathF.Tau / 5 + x);
            p.Color = ToSkColor(petal * (i < 5 ? 0.8f : 1));
            c.DrawCircle(x + cos * size * 0.62f, y + sin * size * 0.62f + (i < 5 ? 0.010f : 0), size * 0.48f, p);
        }
        p.Color = FromRgb(0xFFE27A);
        c.DrawCircle(x, y, size * 0.36f, p);
    }
}
