using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Enamel textures of the armor, one for each horse and kind. U runs once around the plate, V from its middle to the golden hem; the
/// topmost strip holds plain gem and gold.</summary>
static class ArmourTextures
{
    public const int Size = 256;
    const float EnamelHeight = 0.86f;

    public static Vector2 GemUv => new(0.25f, 0.95f);
    public static Vector2 GoldUv => new(0.75f, 0.95f);
    public static Vector2 EnamelUv => new(0.5f, 0.72f * EnamelHeight);
    public static Vector2 ToTextureUv(float u, float v) => new(u, MathF.Min(v, 0.995f) * EnamelHeight);

    static (Vector3 main, Vector3 deep, Vector3 gem) ColorsOf(eArmourId.eEnhancement kind) => kind switch
    {
        eArmourId.eEnhancement.PETAL => (Hex(0xFF9CC6), Hex(0xE0568E), Hex(0xFFF0F8)),
        eArmourId.eEnhancement.POWERUP => (Hex(0x5CCFE0), Hex(0x2F74B8), Hex(0xFFE06A)),
        eArmourId.eEnhancement.HEART => (Hex(0xF2586F), Hex(0xA82346), Hex(0xFFD0D8)),
        _ => (Hex(0xFFA850), Hex(0xC2532A), Hex(0xFFF0A0)),
    };

    public static void Paint(SKCanvas canvas, Breed horse, eArmourId.eEnhancement kind)
    {
        var (main, deep, gem) = ColorsOf(kind);
        deep = Mix(deep, horse.HairColor * 0.7f, 0.18f);  // each horse gets its own shade
        var gold = Mix(Hex(0xFFD468), horse.MarkColor, 0.15f);
        Band(0, 0.52f, deep, Mix(deep, main, 0.35f));
        Band(0.50f, 0.56f, gold, gold * 0.9f);
        Band(0.56f, 0.85f, Mix(main, Vector3.One, 0.18f), main);
        Band(0.85f, 1.02f, gold, gold * 0.82f);
        Motifs(canvas, kind, 6, 0.34f, 0.17f, Mix(main, Vector3.One, 0.35f));
        Fill(0, EnamelHeight + 0.01f, 0.5f, 1, Mix(gem, Vector3.One, 0.35f));
        Fill(0.5f, EnamelHeight + 0.01f, 1, 1, gold);

        void Band(float from, float to, Vector3 bottom, Vector3 top)
        {
            using var paint = new SKPaint
            {
                Shader = SKShader.CreateLinearGradient(new(0, Y(from * EnamelHeight)), new(0, Y(to * EnamelHeight)), [ToSkColor(bottom), ToSkColor(top)],
                    SKShaderTileMode.Clamp),
            };
            canvas.DrawRect(new(0, Y(to * EnamelHeight), Size, Y(from * EnamelHeight)), paint);
        }

        void Fill(float left, float bottom, float right, float top, Vector3 color)
        {
            using var paint = new SKPaint { Color = ToSkColor(color) };
            canvas.DrawRect(new(left * Size, Y(top), right * Size, Y(bottom)), paint);
        }
    }

    // Ring of small motifs that tell the kinds apart: petals, stars, hearts, flames.
    static void Motifs(SKCanvas canvas, eArmourId.eEnhancement kind, int count, float v, float size, Vector3 color)
    {
        using var paint = new SKPaint { Color = ToSkColor(color), IsAntialias = true };
        float r = size * Size * EnamelHeight / 2;
        for (int i = 0; i <= count; i++)
        {
            canvas.Save();
            canvas.Translate((i + 0.5f) / count * Size, Y(v * EnamelHeight));
            canvas.Scale(0.6f, 1);      // the plate stretches its texture horizontally
            using var path = MotifPath(kind, r);
            canvas.DrawPath(path, paint);
            canvas.Restore();
        }
    }

    static SKPath MotifPath(eArmourId.eEnhancement kind, float r)
    {
        var builder = new SKPathBuilder();
        switch (kind)
        {
            case eArmourId.eEnhancement.PETAL:
                for (int i = 0; i < 5; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
                    builder.AddCircle(sin * r * 0.55f, -cos * r * 0.55f, r * 0.42f);
                }
                break;
            case eArmourId.eEnhancement.POWERUP:
                for (int i = 0; i < 8; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
                    float radius = (i & 1) == 0 ? r : r * 0.36f;
                    if (i == 0) builder.MoveTo(sin * radius, -cos * radius);
                    else builder.LineTo(sin * radius, -cos * radius);
                }
                builder.Close();
                break;
            case eArmourId.eEnhancement.HEART:
                builder.MoveTo(0, r * 0.9f);
                builder.CubicTo(-r * 1.5f, -r * 0.2f, -r * 0.7f, -r * 1.2f, 0, -r * 0.35f);
                builder.CubicTo(r * 0.7f, -r * 1.2f, r * 1.5f, -r * 0.2f, 0, r * 0.9f);
                builder.Close();
                break;
            default:
                builder.MoveTo(0, -r);
                builder.CubicTo(r * 0.2f, -r * 0.3f, r * 0.9f, r * 0.1f, 0, r);
                builder.CubicTo(-r * 0.9f, r * 0.1f, -r * 0.2f, -r * 0.3f, 0, -r);
                builder.Close();
                break;
        }
        return builder.Detach();
    }

    static float Y(float v) => (1 - v) * Size;
    static SKColor ToSkColor(Vector3 color)
    {
        var c = ToColor32(color);
        return new(c.R, c.G, c.B);
    }
}
