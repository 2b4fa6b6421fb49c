using SkiaSharp;

namespace Velmora.Stage;

/// <summary>What a groomed horse leaves behind: fourteen trails, one for each brush; the seven plain colours share one and bring a ramp.</summary>
sealed class BrushTrails : StageModule
{
    /// <summary>Picture, two inks between which each spark has its own, size, fall (below 0 it rises), spin in degrees a second.</summary>
    public sealed record Look(string Brush, string Spark, int Low, int High, float Size, float Fall = 0.06f, float Spin = 60);

    public static readonly Look[] Looks =
    [
        new("Default", "Puff", 0xFFF6DC, 0xFFFFFF, 0.17f), new(CharacterBrushTrail.COLOURED_TRAIL_ID, "Twinkle", 0xFFFFFF, 0xFFFFFF, 0.25f),
        new("Star", "Star", 0xFFD83A, 0xFFF29A, 0.24f), new("Soapy", "Bubble", 0xC8F0FF, 0xFFFFFF, 0.26f, -0.05f, 0),
        new("Flower", "Flower", 0x7C6AF0, 0xD8CCFF, 0.25f, 0.08f, 90),                                    // not pink: those one gathers
        new("Rainbow", "Rainbow", 0xFFFFFF, 0xFFFFFF, 0.29f, 0.03f, 15), new("Snowflake", "Snowflake", 0xBFE8FF, 0xFFFFFF, 0.23f, 0.05f, 70),
        new("Flame", "Flame", 0xFFFFFF, 0xFFFFFF, 0.30f, -0.06f, 0),
        new("Music", "Music", 0x9A5AE8, 0xF07AC8, 0.26f, -0.03f, 20), new("Heart", "Heart", 0xFF4A70, 0xFFA0B8, 0.22f, -0.02f, 20),
        new("Gold", "Gold", 0xFFB818, 0xFFDC50, 0.32f, 0.08f, 40),
        new("Confetti", "Confetti", 0xFFFFFF, 0xFFFFFF, 0.34f, 0.1f, 120), new("Wing", "Feather", 0xE8F4FF, 0xFFFFFF, 0.27f, 0.03f, 80),
        new("Candy", "Candy", 0xFFFFFF, 0xFFFFFF, 0.28f, 0.08f, 120),
    ];

    public static readonly (string brush, int dark, int light)[] Ramps =
    [
        ("Pink", 0xE0408A, 0xFFD8EC), ("Yellow", 0xF0A010, 0xFFF6B0), ("Blue", 0x2A6AE0, 0xC8E8FF), ("Red", 0xD02A3A, 0xFFC0B8), ("Green", 0x2A9A4A, 0xD0FFC0),
        ("Orange", 0xE8701A, 0xFFE0B0), ("White", 0x8C9CF0, 0xFFFFFF),
    ];

    public override void Register(Catalogue c)
    {
        Sparks.Register(c);
        foreach (var (brush, dark, light) in Ramps) Ramp(c, $"Textures/BrushColourRamps/ColRamp_{brush}Particle", dark, light);
        foreach (var look in Looks) c.Template($"{CharacterBrushTrail.RESOURCE_PATH_BRUSH_TRAIL}/{look.Brush}BrushTrail", () => Make(look));
    }

    /// <summary>From the dark to the light end of a grey picture.</summary>
    public static void Ramp(Catalogue c, string path, int dark, int light) => c.Picture(path, 64, 4, canvas =>
    {
        SKColor Of(int rgb) => new((uint)rgb | 0xFF000000);
        using var paint = new SKPaint { Shader = SKShader.CreateLinearGradient(new(0, 0), new(64, 0), [Of(dark), Of(light)], SKShaderTileMode.Clamp) };
        canvas.DrawRect(0, 0, 64, 4, paint);
    });

    /// <summary>Sparks that add their light are for the dark: on light ground they must cover.</summary>
    public static Material Paint(string spark, bool glows = false)
    {
        var material = new Material(Shader.Find(glows ? "glow" : "sprite")!);
        material.Picture = Resources.Need<Texture>("Textures/Sparks/" + spark);
        return material;
    }

    /// <summary>Three sparks of a brush's own trail, with a rim that stands out on any ground. Plain brushes have none: their colour says it.</summary>
    public static void Sign(SKCanvas canvas, string brush, float x, float y, float size)
    {
        if (brush == eBrushId.DEFAULT || Array.Find(Looks, it => it.Brush.Equals(brush, StringComparison.OrdinalIgnoreCase)) is not { } look) return;
        Put(x - size * 1.45f, y + size * 0.55f, size * 0.55f, look.High);
        Put(x + size * 1.45f, y + size * 0.1f, size * 0.6f, look.High);
        Put(x, y, size, look.Low);

        void Put(float x, float y, float size, int ink)
        {
            Stamp(x, y, size * 1.2f, Hex(look.Low) * 0.55f);
            Stamp(x, y, size, Hex(ink));
        }

        void Stamp(float x, float y, float size, Vector3 ink)
        {
            var c = Ink32(ink);
            using var tint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(new(c.R, c.G, c.B), SKBlendMode.Modulate) };
            canvas.SaveLayer(tint);
            canvas.Translate(x, y);
            canvas.Scale(size);
            Sparks.Motifs[look.Spark](canvas);
            canvas.Restore();
        }
    }

    static Node Make(Look look)
    {
        var root = new Node(look.Brush + "BrushTrail");
        var trail = look.Brush == CharacterBrushTrail.COLOURED_TRAIL_ID ? root.Add<ColouredBrushTrail>() : root.Add<BrushTrail>();
        Material paint;
        if (trail is ColouredBrushTrail)
        {
            paint = new Material(Shader.Find("Vorel Works/Color Ramp Alpha")!);
            paint.Picture = Resources.Need<Texture>("Textures/Sparks/" + look.Spark);
        }
        else paint = Paint(look.Spark);
        trail.m_RegularParticles = [Stream("Trail", 26, 1)];
        trail.m_SuperParticles = [Stream("SuperTrail", 44, 1.5f)];
        trail.m_SuperParticles[0].PlaysAtStart = false;
        return root;

        Particles Stream(string name, float rate, float strength)
        {
            var it = new Node(name, root) { LocalPosition = V(0, -0.25f, -0.4f) }.Add<Particles>();
            it.Node.Add<Wake>();
            it.From = Particles.Shape.Box;
            it.BoxSize = V(0.7f, 0.8f, 0.4f) * strength;
            it.InWorld = true;
            it.Most = 120;
            it.Lifetime = Amount.Between(0.6f, 1.3f);
            it.StartSpeed = Amount.Between(0, 0.4f);
            it.StartSize = Amount.Between(look.Size * 0.6f, look.Size * 1.25f * strength);
            it.StartAngle = Amount.Between(-40, 40);
            it.Spin = Amount.Between(-look.Spin, look.Spin);
            it.Gravity = look.Fall;
            it.Velocity = V(0, 0.2f, -3.4f);
            it.OverTime = rate;
            it.Tint(look.Low, look.High);
            it.Fade(0.12f, 0.6f);
            it.SizeOverLife = new((0, 0.4f), (0.25f, 1), (1, 0.5f));
            it.SharedMaterial = paint;
            return it;
        }
    }
}
