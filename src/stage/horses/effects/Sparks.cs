using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The small pictures that horses leave behind them, each in a box from -1 to 1.</summary>
static class Sparks
{
    public static readonly Dictionary<string, Action<SKCanvas>> Motifs = new()
    {
        ["Glint"] = c => Star(c, 4, 0.17f, SKColors.White),
        ["Twinkle"] = Twinkle,
        ["Dust"] = Dust,
        ["Star"] = c => Star(c, 5, 0.45f, SKColors.White),
        ["Snowflake"] = Snowflake,
        ["Bubble"] = Bubble,
        ["Flower"] = c => c.Petals(0, 0, 0.9f, 5, 0xFFFFFF, 0xBEBEBE, 0.46f),
        ["Heart"] = c => Fill(c, "M0 .85 C-1.5 -.2 -.7 -1.15 0 -.35 C.7 -1.15 1.5 -.2 0 .85Z"),
        ["Flame"] = Flame,
        ["Music"] = c => Fill(c, "M-.2 .55 A.32 .26 0 1 1 -.3 .3 L-.3 -.9 L.6 -1 L.6 .35 A.32 .26 0 1 1 .45 .1 L.45 -.55 L-.15 -.5Z"),
        ["Confetti"] = c => Fill(c, "M-.75 -.3 L.6 -.55 L.75 .3 L-.6 .55Z"),
        ["Feather"] = c => Fill(c, "M-.9 .9 C-.95 -.2 .1 -1 .9 -.95 C.9 .0 .1 .75 -.55 .6 L-.8 1Z"),
        ["Candy"] = Candy,
        ["Puff"] = c => Disc(c, 1, SKColors.White, SKColors.White.WithAlpha(0)),
        ["Bite"] = Bite,
        ["Crumb"] = c => Fill(c, "M-.6 -.5 L.2 -.8 L.8 -.1 L.4 .7 L-.5 .6 L-.8 0Z"),
    };

    public static void Register(Catalogue c)
    {
        foreach (var (name, motif) in Motifs)
            c.Picture("Textures/Sparks/" + name, 64, 64, canvas =>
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

    // A light heart in a deeper rim: a ramp gives both their colours.
    static void Twinkle(SKCanvas c)
    {
        Star(c, 4, 0.36f, new(50, 50, 50));
        c.Scale(0.5f);
        Star(c, 4, 0.36f, SKColors.White);
    }

    static void Dust(SKCanvas c)
    {
        foreach (var (x, y, size) in ((float, float, float)[])[(-0.05f, 0.05f, 0.56f), (0.6f, -0.5f, 0.38f), (-0.6f, -0.55f, 0.34f), (-0.55f, 0.62f, 0.36f), (0.62f, 0.6f, 0.32f)])
        {
            c.Save();
            c.Translate(x, y);
            c.Scale(size);
            Star(c, 4, 0.36f, SKColors.White);
            c.Restore();
        }
    }

    // Two tongues round a bright heart.
    static void Flame(SKCanvas c)
    {
        using var shape = SKPath.ParseSvgPathData("M.12 -1 C.2 -.55 .78 -.3 .72 .3 C.68 .75 .36 1 0 1 C-.4 1 -.74 .74 -.7 .25 C-.68 0 -.6 -.18 -.5 -.5 C-.32 -.36 -.22 -.24 -.16 -.06 C-.1 -.4 -.08 -.7 .12 -1Z");
        using var paint = new SKPaint { IsAntialias = true, Color = new(200, 200, 200) };
        c.DrawPath(shape, paint);
        paint.Color = SKColors.White;
        c.Translate(0.02f, 0.42f);
        c.Scale(0.52f);
        c.DrawPath(shape, paint);
    }

    // Flesh with a rim of peel: a ramp gives both their colours.
    static void Bite(SKCanvas c)
    {
        using var shape = SKPath.ParseSvgPathData("M-.6 -.5 L.2 -.8 L.8 -.1 L.4 .7 L-.5 .6 L-.8 0Z");
        using var paint = new SKPaint
        {
            IsAntialias = true, Shader = SKShader.CreateLinearGradient(new(-0.5f, -0.6f), new(0.5f, 0.7f),
                [new(0, 0, 0), new(40, 40, 40), new(150, 150, 150), new(230, 230, 230)],
                [0, 0.45f, 0.55f, 1], SKShaderTileMode.Clamp),
        };
        c.DrawPath(shape, paint);
    }

    static void Disc(SKCanvas c, float radius, params SKColor[] inks)
    {
        using var paint = new SKPaint { IsAntialias = true, Shader = SKShader.CreateRadialGradient(new(0, 0), radius, inks, SKShaderTileMode.Clamp) };
        c.DrawCircle(0, 0, radius, paint);
    }

    static void Star(SKCanvas c, int points, float waist, SKColor ink)
    {
        Disc(c, 1, ink.WithAlpha(110), ink.WithAlpha(34), ink.WithAlpha(0));
        var path = new SKPathBuilder();
        for (int i = 0; i < points * 2; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / points);
            float r = (i & 1) == 0 ? 0.96f : waist;
            if (i == 0) path.MoveTo(sin * r, -cos * r);
            else path.LineTo(sin * r, -cos * r);
        }
        path.Close();
        using var shape = path.Detach();
        using var paint = new SKPaint { IsAntialias = true, Color = ink };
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
        Fill(c, "M-.5 0 L-1 -.45 L-1 .45Z M.5 0 L1 -.45 L1 .45Z");
        Disc(c, 0.56f, SKColors.White, SKColors.White, new(200, 200, 200));
        using var paint = new SKPaint { IsAntialias = true, Color = new(170, 170, 170), Style = SKPaintStyle.Stroke, StrokeWidth = 0.12f };
        c.DrawArc(new(-0.3f, -0.3f, 0.3f, 0.3f), 0, 250, false, paint);
    }
}
