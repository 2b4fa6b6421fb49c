using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Particle textures for trails, crumbs and smoke, each drawn in a box from -1 to 1.</summary>
static class ParticleTextures
{
    public static readonly Dictionary<string, Action<SKCanvas>> Motifs = new()
    {
        ["Glint"] = c => Star(c, 4, 0.17f, SKColors.White),
        ["Twinkle"] = Twinkle,
        ["Star"] = c => Star(c, 5, 0.45f, SKColors.White),
        ["Snowflake"] = Snowflake,
        ["Bubble"] = Bubble,
        ["Flower"] = c => c.Petals(0, 0, 0.9f, 5, 0xFFFFFF, 0xBEBEBE, 0.46f),
        ["Heart"] = c => Fill(c, "M0 .85 C-1.5 -.2 -.7 -1.15 0 -.35 C.7 -1.15 1.5 -.2 0 .85Z"),
        ["Flame"] = Flame,
        ["Music"] = c => Fill(c, "M-.2 .55 A.32 .26 0 1 1 -.3 .3 L-.3 -.9 L.6 -1 L.6 .35 A.32 .26 0 1 1 .45 .1 L.45 -.55 L-.15 -.5Z"),
        ["Confetti"] = Confetti,
        ["Rainbow"] = Rainbow,
        ["Gold"] = Gold,
        ["Feather"] = c => Fill(c, "M-.9 .9 C-.95 -.2 .1 -1 .9 -.95 C.9 .0 .1 .75 -.55 .6 L-.8 1Z"),
        ["Candy"] = Candy,
        ["Puff"] = c => Disc(c, 1, SKColors.White, SKColors.White.WithAlpha(0)),
        ["Bite"] = Bite,
    };

    public static void Register(AssetRegistry registry)
    {
        foreach (var (name, motif) in Motifs)
            registry.AddTexture("Textures/Sparks/" + name, 64, 64, canvas =>
            {
                canvas.Translate(32, 32);
                canvas.Scale(29);
                motif(canvas);
            });
    }

    static void Fill(SKCanvas c, string path)
    {
        using var shape = SKPath.ParseSvgPathData(path);
        using var paint = new SKPaint
        {
            IsAntialias = true, Shader = SKShader.CreateLinearGradient(new(0, -1), new(0, 1), [SKColors.White, new(205, 205, 205)], SKShaderTileMode.Clamp),
        };
        c.DrawPath(shape, paint);
    }

    // Dark at the tips and white in the center, so that a color ramp shows its full range.
    static void Twinkle(SKCanvas c)
    {
        Disc(c, 0.85f, new(60, 60, 60, 120), new(60, 60, 60, 0));
        using var path = SKPath.ParseSvgPathData("M0 -1 C.12 -.3 .3 -.12 1 0 C.3 .12 .12 .3 0 1 C-.12 .3 -.3 .12 -1 0 C-.3 -.12 -.12 -.3 0 -1Z");
        using var paint = new SKPaint
        {
            IsAntialias = true, Shader = SKShader.CreateRadialGradient(new(0, 0), 0.8f, [SKColors.White, new(225, 225, 225), new(80, 80, 80), new(50, 50, 50)],
                [0, 0.18f, 0.45f, 1], SKShaderTileMode.Clamp),
        };
        c.DrawPath(path, paint);
    }

    static SKPaint Flat(int color) => new() { IsAntialias = true, Color = new((uint)color | 0xFF000000) };

    static void Dot(SKCanvas c, float x, float y, float radius, int color)
    {
        using var paint = Flat(color);
        c.DrawCircle(x, y, radius, paint);
    }

    static void Rainbow(SKCanvas c)
    {
        int[] colors = [0xFF4A5A, 0xFFA02A, 0xFFE63A, 0x4AD06A, 0x4AA0FF, 0xA86AF0];
        for (int i = 0; i < colors.Length; i++)
        {
            float radius = 0.9f - i * 0.11f;
            using var paint = Flat(colors[i]);
            (paint.Style, paint.StrokeWidth) = (SKPaintStyle.Stroke, 0.13f);
            c.DrawArc(new(-radius, 0.45f - radius, radius, 0.45f + radius), 180, 180, false, paint);
        }
    }

    static void Flame(SKCanvas c)
    {
        Tongue("M-.1 -1 C.25 -.6 .2 -.3 .35 -.15 C.45 -.3 .45 -.45 .4 -.6 C.85 -.1 .8 .95 0 .95 C-.8 .95 -.75 .1 -.4 -.25 C-.2 -.5 -.1 -.7 -.1 -1Z", 0xFF6A20);
        Tongue("M-.05 -.5 C.1 -.1 .55 .1 .45 .5 C.35 .85 -.35 .85 -.45 .5 C-.55 .1 -.1 -.05 -.05 -.5Z", 0xFFB82A);
        Tongue("M0 0 C.1 .2 .28 .3 .24 .55 C.18 .75 -.18 .75 -.24 .55 C-.28 .3 -.05 .2 0 0Z", 0xFFF4A8);

        void Tongue(string path, int color)
        {
            using var shape = SKPath.ParseSvgPathData(path);
            using var paint = Flat(color);
            c.DrawPath(shape, paint);
        }
    }

    // A handful of grains, each with a highlight.
    static void Gold(SKCanvas c)
    {
        foreach (var (x, y, radius) in ((float, float, float)[])[(-0.5f, -0.45f, 0.24f), (0.35f, -0.6f, 0.17f), (0.1f, 0.05f, 0.3f), (-0.55f, 0.45f, 0.16f),
            (0.65f, 0.2f, 0.18f), (0.25f, 0.7f, 0.21f)])
        {
            Dot(c, x, y, radius, 0xB89A90);
            Dot(c, x, y, radius * 0.76f, 0xFFFFFF);
        }
    }

    static void Confetti(SKCanvas c)
    {
        foreach (var (x, y, angle, color) in ((float, float, float, int)[])[(-0.5f, -0.5f, 20, 0xFF4A8A), (0.45f, -0.55f, -35, 0xFFCC2A), (0.05f, 0, 70, 0x3AA0FF),
            (-0.55f, 0.5f, -15, 0x3AC86A), (0.55f, 0.5f, 40, 0xA85AF0)])
        {
            using var paint = Flat(color);
            c.Save();
            c.Translate(x, y);
            c.RotateDegrees(angle);
            c.DrawRect(-0.27f, -0.16f, 0.54f, 0.32f, paint);
            c.Restore();
        }
    }

    // Flesh with a rim of peel; a color ramp tints both.
    static void Bite(SKCanvas c)
    {
        using var path = SKPath.ParseSvgPathData("M-.6 -.5 L.2 -.8 L.8 -.1 L.4 .7 L-.5 .6 L-.8 0Z");
        using var paint = new SKPaint
        {
            IsAntialias = true, Shader = SKShader.CreateLinearGradient(new(-0.5f, -0.6f), new(0.5f, 0.7f),
                [new(0, 0, 0), new(40, 40, 40), new(150, 150, 150), new(230, 230, 230)],
                [0, 0.45f, 0.55f, 1], SKShaderTileMode.Clamp),
        };
        c.DrawPath(path, paint);
    }

    static void Disc(SKCanvas c, float radius, params SKColor[] colors)
    {
        using var paint = new SKPaint { IsAntialias = true, Shader = SKShader.CreateRadialGradient(new(0, 0), radius, colors, SKShaderTileMode.Clamp) };
        c.DrawCircle(0, 0, radius, paint);
    }

    static void Star(SKCanvas c, int points, float innerRadius, SKColor color)
    {
        Disc(c, 1, color.WithAlpha(110), color.WithAlpha(34), color.WithAlpha(0));
        var path = new SKPathBuilder();
        for (int i = 0; i < points * 2; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / points);
            float r = (i & 1) == 0 ? 0.96f : innerRadius;
            if (i == 0) path.MoveTo(sin * r, -cos * r);
            else path.LineTo(sin * r, -cos * r);
        }
        path.Close();
        using var shape = path.Detach();
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        c.DrawPath(shape, paint);
    }

    static void Snowflake(SKCanvas c)
    {
        using var paint = new SKPaint
            { IsAntialias = true, Color = SKColors.White, Style = SKPaintStyle.Stroke, StrokeWidth = 0.15f, StrokeCap = SKStrokeCap.Round };
        for (int i = 0; i < 6; i++)
        {
            c.Save();
            c.RotateDegrees(i * 60);
            c.DrawLine(0, 0, 0, -0.9f, paint);
            c.DrawLine(0, -0.55f, 0.28f, -0.8f, paint);
            c.DrawLine(0, -0.55f, -0.28f, -0.8f, paint);
            c.Restore();
        }
    }

    static void Bubble(SKCanvas c)
    {
        Disc(c, 0.92f, SKColors.White.WithAlpha(40), SKColors.White.WithAlpha(70), SKColors.White.WithAlpha(235));
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        c.DrawOval(-0.35f, -0.4f, 0.2f, 0.14f, paint);
    }

    static void Candy(SKCanvas c)
    {
        foreach (float s in (float[])[-1, 1])
        {
            using var wrapper = SKPath.ParseSvgPathData(s < 0 ? "M-.4 0 L-1 -.5 L-.85 0 L-1 .5Z" : "M.4 0 L1 -.5 L.85 0 L1 .5Z");
            using var wrapperPaint = Flat(0xFFD040);
            c.DrawPath(wrapper, wrapperPaint);
        }
        Dot(c, 0, 0, 0.6f, 0xFF4A90);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White, Style = SKPaintStyle.Stroke, StrokeWidth = 0.16f };
        c.DrawArc(new(-0.32f, -0.32f, 0.32f, 0.32f), 0, 250, false, paint);
    }
}
