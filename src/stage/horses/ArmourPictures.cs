using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The enamel of the armour: one picture for each horse and kind. Across: once around the sheet. Up: from its middle to the golden hem; the
/// topmost strip holds plain gem and gold.</summary>
static class ArmourPictures
{
    public const int Size = 256;
    const float Sheet = 0.86f;

    public static Vector2 Gem => new(0.25f, 0.95f);
    public static Vector2 Gold => new(0.75f, 0.95f);
    public static Vector2 Enamel => new(0.5f, 0.72f * Sheet);
    public static Vector2 OnSheet(float u, float v) => new(u, MathF.Min(v, 0.995f) * Sheet);

    static (Vector3 main, Vector3 deep, Vector3 gem) Inks(eArmourId.eEnhancement kind) => kind switch
    {
        eArmourId.eEnhancement.PETAL => (Hex(0xFF9CC6), Hex(0xE0568E), Hex(0xFFF0F8)),
        eArmourId.eEnhancement.POWERUP => (Hex(0x5CCFE0), Hex(0x2F74B8), Hex(0xFFE06A)),
        eArmourId.eEnhancement.HEART => (Hex(0xF2586F), Hex(0xA82346), Hex(0xFFD0D8)),
        _ => (Hex(0xFFA850), Hex(0xC2532A), Hex(0xFFF0A0)),
    };

    public static void Paint(SKCanvas canvas, Breed horse, eArmourId.eEnhancement kind)
    {
        var (main, deep, gem) = Inks(kind);
        deep = Mix(deep, horse.Hair * 0.7f, 0.18f);      // every horse wears its own shade of it
        var gold = Mix(Hex(0xFFD468), horse.Mark, 0.15f);
        Band(0, 0.52f, deep, Mix(deep, main, 0.35f));
        Band(0.50f, 0.56f, gold, gold * 0.9f);
        Band(0.56f, 0.85f, Mix(main, Vector3.One, 0.18f), main);
        Band(0.85f, 1.02f, gold, gold * 0.82f);
        Motifs(canvas, kind, 6, 0.34f, 0.17f, Mix(main, Vector3.One, 0.35f));
        Fill(0, Sheet + 0.01f, 0.5f, 1, Mix(gem, Vector3.One, 0.35f));
        Fill(0.5f, Sheet + 0.01f, 1, 1, gold);

        void Band(float from, float to, Vector3 low, Vector3 high)
        {
            using var paint = new SKPaint
            {
                Shader = SKShader.CreateLinearGradient(new(0, Y(from * Sheet)), new(0, Y(to * Sheet)), [Sk(low), Sk(high)], SKShaderTileMode.Clamp),
            };
            canvas.DrawRect(new(0, Y(to * Sheet), Size, Y(from * Sheet)), paint);
        }

        void Fill(float left, float low, float right, float high, Vector3 ink)
        {
            using var paint = new SKPaint { Color = Sk(ink) };
            canvas.DrawRect(new(left * Size, Y(high), right * Size, Y(low)), paint);
        }
    }

    // A ring of small signs that tell the kinds apart: petals, stars, hearts, drops of fire.
    static void Motifs(SKCanvas canvas, eArmourId.eEnhancement kind, int count, float v, float size, Vector3 ink)
    {
        using var paint = new SKPaint { Color = Sk(ink), IsAntialias = true };
        float r = size * Size * Sheet / 2;
        for (int i = 0; i <= count; i++)
        {
            canvas.Save();
            canvas.Translate((i + 0.5f) / count * Size, Y(v * Sheet));
            canvas.Scale(0.6f, 1);      // the sheet is wider than its picture
            using var path = Sign(kind, r);
            canvas.DrawPath(path, paint);
            canvas.Restore();
        }
    }

    static SKPath Sign(eArmourId.eEnhancement kind, float r)
    {
        var build = new SKPathBuilder();
        switch (kind)
        {
            case eArmourId.eEnhancement.PETAL:
                for (int i = 0; i < 5; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
                    build.AddCircle(sin * r * 0.55f, -cos * r * 0.55f, r * 0.42f);
                }
                break;
            case eArmourId.eEnhancement.POWERUP:
                for (int i = 0; i < 8; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
                    float far = (i & 1) == 0 ? r : r * 0.36f;
                    if (i == 0) build.MoveTo(sin * far, -cos * far);
                    else build.LineTo(sin * far, -cos * far);
                }
                build.Close();
                break;
            case eArmourId.eEnhancement.HEART:
                build.MoveTo(0, r * 0.9f);
                build.CubicTo(-r * 1.5f, -r * 0.2f, -r * 0.7f, -r * 1.2f, 0, -r * 0.35f);
                build.CubicTo(r * 0.7f, -r * 1.2f, r * 1.5f, -r * 0.2f, 0, r * 0.9f);
                build.Close();
                break;
            default:
                build.MoveTo(0, -r);
                build.CubicTo(r * 0.2f, -r * 0.3f, r * 0.9f, r * 0.1f, 0, r);
                build.CubicTo(-r * 0.9f, r * 0.1f, -r * 0.2f, -r * 0.3f, 0, -r);
                build.Close();
                break;
        }
        return build.Detach();
    }

    static float Y(float v) => (1 - v) * Size;
    static SKColor Sk(Vector3 ink)
    {
        var c = Ink32(ink);
        return new(c.R, c.G, c.B);
    }
}
