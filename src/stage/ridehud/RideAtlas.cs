using SkiaSharp;
using static Velmora.Stage.Brush;

namespace Velmora.Stage;

/// <summary>The pictures of the ride's meters.</summary>
sealed class RideAtlas : StageModule
{
    public const string Path = "Atlases/Ride";
    public const int PetalRadius = 68, FlowerStages = 5, WonRings = 4, HeartSize = 50, FaceRadius = 34, CountPetal = 136, CountRing = 84;
    const int Petal = 0xFFF5EE, OuterPetal = 0xFFEAE0;                      // a little warm: in the shade of pure white a yellow flower turns green

    public override void Register(Catalogue catalogue) => AtlasMaker.Register(catalogue, Path, atlas =>
    {
        atlas.Add("PetalPlate", 186, 186, canvas => Plate(canvas, PetalRadius));
        atlas.Add("PowerPlate", 144, 144, canvas => Plate(canvas, 46));
        for (int i = 0; i < FlowerStages; i++)
        {
            float open = i / (FlowerStages - 1f);
            atlas.Add("Flower" + i, 96, 96, canvas => Flower(canvas, 42, open));
        }
        atlas.Add("FlowerHeart", 20, 20, canvas => FlowerRing(canvas, 42, 1, -1, 0));
        for (int i = 0; i < WonRings; i++)
        {
            int ring = WonRings - 2 - i;                                    // the last one is the heart of gold
            atlas.Add("Won" + i, 330, 330, canvas => FlowerRing(canvas, 160, 1, ring, Petal));
        }
        for (int i = 0; i < 2; i++)
        {
            int ink = i == 0 ? 0xFFB4D6 : 0xFF82BA;
            atlas.Add("CountPetal" + i, CountPetal + 8, 100, canvas => Frames.Leaf(canvas, -CountPetal / 2, 0, 0, CountPetal, ink, hasVein: false));
        }
        atlas.Add("CountFace", 218, 218, CountFace);
        atlas.Add("CountStep", 66, 66, canvas =>
        {
            Icons.Draw(canvas, "petal", 0, 0, 26, 0xFFFFFF);                // its rim, on a road of any colour
            Icons.Draw(canvas, "petal", 0, 0, 20, 0xFF8FC0, 0xF0408C, 0);
        });
        atlas.Add("HeartSocket", 58, 58, canvas => Heart(canvas, 0x6A4A6E, 0x4A2E54, false));
        atlas.Add("Heart", 58, 58, canvas => Heart(canvas, 0xFF8AA0, 0xE8274F, true));
        atlas.Add("HeartArmour", 74, 74, canvas =>
        {
            Icons.Draw(canvas, "shield", 0, 0, 31, 0xFFF0C0, 0xD89A3A);
            Icons.Draw(canvas, "heart", 0, -2, 14, 0xFF8AA0, 0xE8274F);     // it counts as one
        });
        atlas.Add("EmberPlate", 196, 88, EmberPlate);
        atlas.Add("EmberOrb", 100, 100, canvas => Enamel.Orb(canvas, 0, 0, 22));
        atlas.Add("PauseRibbon", 480, 100, canvas => Frames.Ribbon(canvas, 0, -8, 360, 0x4FA6D8));
        atlas.Add("EmberLost", 120, 120, canvas =>
        {
            Enamel.Orb(canvas, 0, 0, 24);
            using var edge = Line(0xFFF8EA, 14);
            using var stroke = Line(0xD83A50, 8);
            foreach (var line in (SKPaint[])[edge, stroke]) canvas.DrawLine(-25, 25, 25, -25, line);
        });
        atlas.Add("Rays", 400, 400, Rays);
        atlas.Add("EnergyEmpty", 476, 86, canvas => Frames.Meter(canvas, 440, isFull: false));
        atlas.Add("EnergyFull", 476, 86, canvas =>
        {
            Frames.Meter(canvas, 440, isFull: true);
            using var glint = Plain(0xFFFFFF, 0.45f);
            canvas.DrawRoundRect(-204, -12, 410, 8, 4, 4, glint);
        });
        atlas.Add("EnergyGlow", 500, 96, canvas =>
        {
            using var soft = Plain(0xFFFFFF, 0.95f);
            soft.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 6);
            canvas.DrawRoundRect(-228, -30, 456, 60, 30, 30, soft);
        });
        atlas.Add("Shine", 90, 40, canvas =>
        {
            using var light = new SKPaint { Shader = SKShader.CreateLinearGradient(new(-40, 0), new(40, 0),
                [Ink(0xFFFFFF, 0), Ink(0xFFFFFF, 0.9f), Ink(0xFFFFFF, 0)], null, SKShaderTileMode.Clamp) };
            canvas.DrawRect(-40, -17, 80, 34, light);
        });
        atlas.Add("Apple", 66, 66, canvas => Icons.Draw(canvas, "apple", 0, 0, 27, 0xFF8A70, 0xD42F3A));
        atlas.Add("Bolt", 66, 84, canvas => Icons.Draw(canvas, "CHARGE", 0, 0, 34, 0xFFF08A, 0xFF9A2E));
        atlas.Add("BoltOut", 54, 66, canvas => Icons.Draw(canvas, "CHARGE", 0, 0, 26, 0xD8D0DC, 0x9A8CA4));
        atlas.Add("FaceRing", 120, 120, canvas =>
        {
            using var whole = Circle(0, 0, FaceRadius + 6);
            Shadow(canvas, whole, 6, 5);
            using var gold = Golden(-40, 40);
            canvas.DrawPath(whole, gold);
        });
        atlas.Add("Thought", 150, 166, Thought);
        atlas.Add("Mark", 60, 66, canvas =>
        {
            using var ink = Down(-28, 28, (0, Ink(0xFF9A8A)), (1, Ink(0xE0303A)));
            canvas.DrawRoundRect(-7, -28, 14, 36, 7, 7, ink);
            canvas.DrawCircle(0, 20, 8, ink);
        });
    });

    // A carrot in a cloud.
    static void Thought(SKCanvas canvas)
    {
        using var cloud = Shape(it =>
        {
            for (int i = 0; i < 9; i++) it.AddCircle(8 + 38 * MathF.Sin(i * 0.698f), -8 + 34 * MathF.Cos(i * 0.698f), 21 + 4 * (i % 2));
            it.AddCircle(8, -8, 38);
            it.AddCircle(-44, 46, 9);
            it.AddCircle(-60, 62, 5.5f);
        });
        cloud.FillType = SKPathFillType.Winding;
        Shadow(canvas, cloud, 5, 4);
        using var white = Down(-70, 70, (0, Ink(0xFFFFFF)), (1, Ink(0xF2E6FA)));
        canvas.DrawPath(cloud, white);
        canvas.Save();
        canvas.Translate(8, -8);
        canvas.RotateDegrees(38);
        for (int i = -1; i <= 1; i++) Frames.Leaf(canvas, 0, -18, i * 26 - 90, 26, i == 0 ? 0x7CC84A : 0x4FA83E);
        using var root = Shape(it =>
        {
            it.MoveTo(-13, -16);
            it.QuadTo(0, -26, 13, -16);
            it.QuadTo(12, 14, 0, 40);
            it.QuadTo(-12, 14, -13, -16);
            it.Close();
        });
        using var orange = Down(-22, 40, (0, Ink(0xFFA84A)), (1, Ink(0xF0702A)));
        canvas.DrawPath(root, orange);
        using var crease = Line(0xD8581E, 2, 0.6f);
        for (int i = 0; i < 3; i++) canvas.DrawLine(i == 1 ? 3 : -10 + i * 2, -8 + i * 11, i == 1 ? 11 : -2, -8 + i * 11, crease);
        canvas.Restore();
    }

    static void Plate(SKCanvas canvas, float r)
    {
        using var whole = Circle(0, 0, r);
        Shadow(canvas, whole, 8, 6);
        using var gold = Golden(-r, r);
        canvas.DrawPath(whole, gold);
        using var night = Down(-r, r, (0, Ink(0x4A2A5A)), (1, Ink(0x6A3F7A)));
        canvas.DrawCircle(0, 0, r * 0.93f, night);
        using var groove = Line(0x2E1640, r * 0.20f, 0.7f);
        canvas.DrawCircle(0, 0, r * 0.78f, groove);
        using var heart = Round(0, -r * 0.2f, r * 0.8f, (0, Ink(0xFFF8FC)), (1, Ink(0xFFD3E6)));
        canvas.DrawCircle(0, 0, r * 0.62f, heart);
    }

    // A groove for the ring that runs out, cream within.
    static void CountFace(SKCanvas canvas)
    {
        using var whole = Circle(0, 0, CountRing + 4);
        Shadow(canvas, whole, 6, 5);
        using var gold = Plain(0xFFE9A8);
        canvas.DrawPath(whole, gold);
        using var night = Plain(0x4A2A5A);
        canvas.DrawCircle(0, 0, CountRing, night);
        using var cream = Plain(0xFFFAF0);
        canvas.DrawCircle(0, 0, CountRing * 0.84f, cream);
    }

    static void Flower(SKCanvas canvas, float r, float open)
    {
        for (int ring = 2; ring >= 0; ring--) FlowerRing(canvas, r, open, ring, ring == 2 ? OuterPetal : Petal, hasVein: false);
    }

    // The horse's own colour is laid over pale petals.
    static void FlowerRing(SKCanvas canvas, float r, float open, int ring, int ink, bool hasVein = true)
    {
        if (ring >= 0)
        {
            for (int i = 0; i < 6; i++)
                Frames.Leaf(canvas, 0, 0, i * 60 + ring * 30, r * (0.46f + 0.20f * ring) * (0.55f + 0.5f * open), ink, hasVein);
            return;
        }
        using var middle = Round(0, -2, r * 0.2f, (0, Ink(0xFFF6B0)), (1, Ink(0xFFB52E)));
        canvas.DrawCircle(0, 0, r * 0.15f, middle);
    }

    static void Heart(SKCanvas canvas, int light, int deep, bool isFull)
    {
        if (!isFull) Icons.Draw(canvas, "heart", 0, 0, HeartSize / 2, 0xFFF0C0, 0xD0923A);
        Icons.Draw(canvas, "heart", 0, -0.5f, HeartSize * 0.4f, light, deep, 0);
        if (!isFull) return;
        using var glint = Plain(0xFFFFFF, 0.75f);
        canvas.DrawOval(-8, -9, 5.4f, 3.5f, glint);
    }

    static void EmberPlate(SKCanvas canvas)
    {
        using var plate = Box(-82, -25, 164, 50, 25);
        Shadow(canvas, plate, 6, 4);
        using var night = Down(-25, 25, (0, Ink(0x6A3F5E, 0.92f)), (1, Ink(0x3E2148, 0.92f)));
        canvas.DrawPath(plate, night);
        using var rim = Line(Gold, 3);
        canvas.DrawPath(plate, rim);
    }

    static void Rays(SKCanvas canvas)
    {
        for (int i = 0; i < 14; i++)
        {
            float at = i * MathF.Tau / 14, half = i % 2 == 0 ? 0.13f : 0.075f, length = i % 2 == 0 ? 190 : 156;
            using var beam = Shape(it =>
            {
                it.MoveTo(0, 0);
                it.LineTo(MathF.Cos(at - half) * length, MathF.Sin(at - half) * length);
                it.LineTo(MathF.Cos(at + half) * length, MathF.Sin(at + half) * length);
                it.Close();
            });
            using var light = Round(0, 0, length, (0, Ink(0xFFF2B0, 0.8f)), (0.45f, Ink(0xFFF2B0, 0.45f)), (1, Ink(0xFFF2B0, 0)));
            canvas.DrawPath(beam, light);
        }
    }
}
