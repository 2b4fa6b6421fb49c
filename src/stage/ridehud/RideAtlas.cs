using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Sprites of the meters during a ride.</summary>
sealed class RideAtlas : StageModule
{
    public const string Path = "Atlases/Ride";
    public const int PetalMeterRadius = 68, FlowerStageCount = 5, VictoryFlowerLayers = 4, HeartSize = 50, FaceRadius = 34, CountdownPetalLength = 136,
        CountdownRingRadius = 84;
    const int PetalColor = 0xFFF5EE, OuterPetalColor = 0xFFEAE0;            // slightly warm: shaded pure white turns a yellow flower green

    public override void Register(AssetRegistry registry) => AtlasMaker.Register(registry, Path, atlas =>
    {
        atlas.Add("PetalPlate", 186, 186, canvas => Plate(canvas, PetalMeterRadius));
        atlas.Add("PowerPlate", 144, 144, canvas => Plate(canvas, 46));
        for (int i = 0; i < FlowerStageCount; i++)
        {
            float open = i / (FlowerStageCount - 1f);
            atlas.Add("Flower" + i, 96, 96, canvas => Flower(canvas, 42, open));
        }
        atlas.Add("FlowerHeart", 20, 20, canvas => FlowerRing(canvas, 42, 1, -1, 0));
        for (int i = 0; i < VictoryFlowerLayers; i++)
        {
            int ring = VictoryFlowerLayers - 2 - i;                         // the last one is the golden center
            atlas.Add("Won" + i, 330, 330, canvas => FlowerRing(canvas, 160, 1, ring, PetalColor));
        }
        for (int i = 0; i < 2; i++)
        {
            int color = i == 0 ? 0xFFB4D6 : 0xFF82BA;
            atlas.Add("CountPetal" + i, CountdownPetalLength + 8, 100,
                canvas => Panels.Leaf(canvas, -CountdownPetalLength / 2, 0, 0, CountdownPetalLength, color, hasVein: false));
        }
        atlas.Add("CountFace", 218, 218, CountdownFace);
        atlas.Add("CountStep", 66, 66, canvas =>
        {
            Icons.Draw(canvas, "petal", 0, 0, 26, 0xFFFFFF);                // a rim that stands out on any road
            Icons.Draw(canvas, "petal", 0, 0, 20, 0xFF8FC0, 0xF0408C, 0);
        });
        atlas.Add("HeartSocket", 58, 58, canvas => Heart(canvas, 0x6A4A6E, 0x4A2E54, false));
        atlas.Add("Heart", 58, 58, canvas => Heart(canvas, 0xFF8AA0, 0xE8274F, true));
        atlas.Add("HeartArmour", 74, 74, canvas =>
        {
            Icons.Draw(canvas, "shield", 0, 0, 31, 0xFFF0C0, 0xD89A3A);
            Icons.Draw(canvas, "heart", 0, -2, 14, 0xFF8AA0, 0xE8274F);     // the shield counts as one heart
        });
        atlas.Add("EmberPlate", 196, 88, EmberPlate);
        atlas.Add("EmberGlow", 228, 110, canvas =>
        {
            using var soft = FillPaint(0xFFD24A);
            soft.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 8);
            canvas.DrawRoundRect(-94, -37, 188, 74, 37, 37, soft);
        });
        atlas.Add("EmberOrb", 100, 100, canvas => RoundSprites.Ember(canvas, 0, 0, 22));
        atlas.Add("PauseRibbon", 480, 100, canvas => Panels.Ribbon(canvas, 0, -8, 360, 0x4FA6D8));
        atlas.Add("EmberLost", 120, 120, canvas =>
        {
            RoundSprites.Ember(canvas, 0, 0, 24);
            using var edge = StrokePaint(0xFFF8EA, 14);
            using var stroke = StrokePaint(0xD83A50, 8);
            foreach (var line in (SKPaint[])[edge, stroke]) canvas.DrawLine(-25, 25, 25, -25, line);
        });
        atlas.Add("Rays", 400, 400, Rays);
        atlas.Add("EnergyEmpty", 476, 86, canvas => Panels.Meter(canvas, 440, isFull: false));
        atlas.Add("EnergyFull", 476, 86, canvas =>
        {
            Panels.Meter(canvas, 440, isFull: true);
            using var glint = FillPaint(0xFFFFFF, 0.45f);
            canvas.DrawRoundRect(-204, -12, 410, 8, 4, 4, glint);
        });
        atlas.Add("EnergyGlow", 500, 96, canvas =>
        {
            using var soft = FillPaint(0xFFFFFF, 0.95f);
            soft.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 6);
            canvas.DrawRoundRect(-228, -30, 456, 60, 30, 30, soft);
        });
        atlas.Add("Shine", 90, 40, canvas =>
        {
            using var light = new SKPaint { Shader = SKShader.CreateLinearGradient(new(-40, 0), new(40, 0),
                [FromRgb(0xFFFFFF, 0), FromRgb(0xFFFFFF, 0.9f), FromRgb(0xFFFFFF, 0)], null, SKShaderTileMode.Clamp) };
            canvas.DrawRect(-40, -17, 80, 34, light);
        });
        atlas.Add("Apple", 66, 66, canvas => Icons.Draw(canvas, "apple", 0, 0, 27, 0xFF8A70, 0xD42F3A));
        atlas.Add("Bolt", 66, 84, canvas => Icons.Draw(canvas, "CHARGE", 0, 0, 34, 0xFFF08A, 0xFF9A2E));
        atlas.Add("BoltOut", 54, 66, canvas => Icons.Draw(canvas, "CHARGE", 0, 0, 26, 0xD8D0DC, 0x9A8CA4));
        atlas.Add("FaceRing", 120, 120, canvas =>
        {
            using var outline = Circle(0, 0, FaceRadius + 6);
            Shadow(canvas, outline, 6, 5);
            using var gold = GoldGradient(-40, 40);
            canvas.DrawPath(outline, gold);
        });
        atlas.Add("Thought", 150, 166, ThoughtBubble);
        atlas.Add("Mark", 60, 66, canvas =>
        {
            using var paint = VerticalGradient(-28, 28, (0, FromRgb(0xFF9A8A)), (1, FromRgb(0xE0303A)));
            canvas.DrawRoundRect(-7, -28, 14, 36, 7, 7, paint);
            canvas.DrawCircle(0, 20, 8, paint);
        });
    });

    // A carrot in a cloud.
    static void ThoughtBubble(SKCanvas canvas)
    {
        using var cloud = MakePath(it =>
        {
            for (int i = 0; i < 9; i++) it.AddCircle(8 + 38 * MathF.Sin(i * 0.698f), -8 + 34 * MathF.Cos(i * 0.698f), 21 + 4 * (i % 2));
            it.AddCircle(8, -8, 38);
            it.AddCircle(-44, 46, 9);
            it.AddCircle(-60, 62, 5.5f);
        });
        cloud.FillType = SKPathFillType.Winding;
        Shadow(canvas, cloud, 5, 4);
        using var white = VerticalGradient(-70, 70, (0, FromRgb(0xFFFFFF)), (1, FromRgb(0xF2E6FA)));
        canvas.DrawPath(cloud, white);
        canvas.Save();
        canvas.Translate(8, -8);
        canvas.RotateDegrees(38);
        for (int i = -1; i <= 1; i++) Panels.Leaf(canvas, 0, -18, i * 26 - 90, 26, i == 0 ? 0x7CC84A : 0x4FA83E);
        using var root = MakePath(it =>
        {
            it.MoveTo(-13, -16);
            it.QuadTo(0, -26, 13, -16);
            it.QuadTo(12, 14, 0, 40);
            it.QuadTo(-12, 14, -13, -16);
            it.Close();
        });
        using var orange = VerticalGradient(-22, 40, (0, FromRgb(0xFFA84A)), (1, FromRgb(0xF0702A)));
        canvas.DrawPath(root, orange);
        using var crease = StrokePaint(0xD8581E, 2, 0.6f);
        for (int i = 0; i < 3; i++) canvas.DrawLine(i == 1 ? 3 : -10 + i * 2, -8 + i * 11, i == 1 ? 11 : -2, -8 + i * 11, crease);
        canvas.Restore();
    }

    static void Plate(SKCanvas canvas, float r)
    {
        using var outline = Circle(0, 0, r);
        Shadow(canvas, outline, 8, 6);
        using var gold = GoldGradient(-r, r);
        canvas.DrawPath(outline, gold);
        using var night = VerticalGradient(-r, r, (0, FromRgb(0x4A2A5A)), (1, FromRgb(0x6A3F7A)));
        canvas.DrawCircle(0, 0, r * 0.93f, night);
        using var groove = StrokePaint(0x2E1640, r * 0.20f, 0.7f);
        canvas.DrawCircle(0, 0, r * 0.78f, groove);
        using var center = RadialGradient(0, -r * 0.2f, r * 0.8f, (0, FromRgb(0xFFF8FC)), (1, FromRgb(0xFFD3E6)));
        canvas.DrawCircle(0, 0, r * 0.62f, center);
    }

    // A groove for the ring that runs out, and a cream face inside it.
    static void CountdownFace(SKCanvas canvas)
    {
        using var outline = Circle(0, 0, CountdownRingRadius + 4);
        Shadow(canvas, outline, 6, 5);
        using var gold = FillPaint(0xFFE9A8);
        canvas.DrawPath(outline, gold);
        using var night = FillPaint(0x4A2A5A);
        canvas.DrawCircle(0, 0, CountdownRingRadius, night);
        using var cream = FillPaint(0xFFFAF0);
        canvas.DrawCircle(0, 0, CountdownRingRadius * 0.84f, cream);
    }

    static void Flower(SKCanvas canvas, float r, float open)
    {
        for (int ring = 2; ring >= 0; ring--) FlowerRing(canvas, r, open, ring, ring == 2 ? OuterPetalColor : PetalColor, hasVein: false);
    }

    // The petals are pale, because they are tinted with the horse's color.
    static void FlowerRing(SKCanvas canvas, float r, float open, int ring, int color, bool hasVein = true)
    {
        if (ring >= 0)
        {
            for (int i = 0; i < 6; i++)
                Panels.Leaf(canvas, 0, 0, i * 60 + ring * 30, r * (0.46f + 0.20f * ring) * (0.55f + 0.5f * open), color, hasVein);
            return;
        }
        using var middle = RadialGradient(0, -2, r * 0.2f, (0, FromRgb(0xFFF6B0)), (1, FromRgb(0xFFB52E)));
        canvas.DrawCircle(0, 0, r * 0.15f, middle);
    }

    static void Heart(SKCanvas canvas, int light, int dark, bool isFull)
    {
        if (!isFull) Icons.Draw(canvas, "heart", 0, 0, HeartSize / 2, 0xFFF0C0, 0xD0923A);
        Icons.Draw(canvas, "heart", 0, -0.5f, HeartSize * 0.4f, light, dark, 0);
        if (!isFull) return;
        using var glint = FillPaint(0xFFFFFF, 0.75f);
        canvas.DrawOval(-8, -9, 5.4f, 3.5f, glint);
    }

    static void EmberPlate(SKCanvas canvas)
    {
        using var plate = RoundRect(-82, -25, 164, 50, 25);
        Shadow(canvas, plate, 6, 4);
        using var night = VerticalGradient(-25, 25, (0, FromRgb(0x6A3F5E, 0.92f)), (1, FromRgb(0x3E2148, 0.92f)));
        canvas.DrawPath(plate, night);
        using var rim = StrokePaint(Gold, 3);
        canvas.DrawPath(plate, rim);
    }

    static void Rays(SKCanvas canvas)
    {
        for (int i = 0; i < 14; i++)
        {
            float angle = i * MathF.Tau / 14, halfAngle = i % 2 == 0 ? 0.13f : 0.075f, length = i % 2 == 0 ? 190 : 156;
            using var beam = MakePath(it =>
            {
                it.MoveTo(0, 0);
                it.LineTo(MathF.Cos(angle - halfAngle) * length, MathF.Sin(angle - halfAngle) * length);
                it.LineTo(MathF.Cos(angle + halfAngle) * length, MathF.Sin(angle + halfAngle) * length);
                it.Close();
            });
            using var light = RadialGradient(0, 0, length, (0, FromRgb(0xFFF2B0, 0.8f)), (0.45f, FromRgb(0xFFF2B0, 0.45f)), (1, FromRgb(0xFFF2B0, 0)));
            canvas.DrawPath(beam, light);
        }
    }
}
