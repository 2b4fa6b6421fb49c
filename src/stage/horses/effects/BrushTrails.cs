using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Trails behind a groomed horse, one for each brush. Only the seven plain colors share one and tint it with a color ramp.</summary>
sealed class BrushTrails : StageModule
{
    /// <summary>Each particle gets a color between MinColor and MaxColor. Gravity below 0 makes it rise. Spin: degrees per second.</summary>
    public sealed record TrailStyle(string Brush, string Spark, int MinColor, int MaxColor, float Size, float Gravity = 0.06f, float Spin = 60);

    public static readonly TrailStyle[] Styles =
    [
        new("Default", "Puff", 0xFFF6DC, 0xFFFFFF, 0.17f), new(CharacterBrushTrail.COLOURED_TRAIL_ID, "Twinkle", 0xFFFFFF, 0xFFFFFF, 0.25f),
        new("Star", "Star", 0xFFD83A, 0xFFF29A, 0.24f), new("Soapy", "Bubble", 0xC8F0FF, 0xFFFFFF, 0.26f, -0.05f, 0),
        new("Flower", "Flower", 0x7C6AF0, 0xD8CCFF, 0.25f, 0.08f, 90),                                    // not pink, like the petals to collect on the road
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

    public override void Register(AssetRegistry registry)
    {
        ParticleTextures.Register(registry);
        foreach (var (brush, dark, light) in Ramps) AddRamp(registry, $"Textures/BrushColourRamps/ColRamp_{brush}Particle", dark, light);
        foreach (var style in Styles) registry.AddTemplate($"{CharacterBrushTrail.RESOURCE_PATH_BRUSH_TRAIL}/{style.Brush}BrushTrail", () => Make(style));
    }

    /// <summary>Adds a color ramp for a gray texture, from dark to light.</summary>
    public static void AddRamp(AssetRegistry registry, string path, int dark, int light) => registry.AddTexture(path, 64, 4, canvas =>
    {
        SKColor Of(int rgb) => new((uint)rgb | 0xFF000000);
        using var paint = new SKPaint { Shader = SKShader.CreateLinearGradient(new(0, 0), new(64, 0), [Of(dark), Of(light)], SKShaderTileMode.Clamp) };
        canvas.DrawRect(0, 0, 64, 4, paint);
    });

    /// <summary>glows: additive blending, for dark scenes. On light ground particles must cover.</summary>
    public static Material MakeMaterial(string spark, bool glows = false)
    {
        var material = new Material(Shader.Find(glows ? "glow" : "sprite")!);
        material.Texture = Resources.LoadRequired<Texture>("Textures/Sparks/" + spark);
        return material;
    }

    /// <summary>Three particles of the brush's own trail, outlined for any background. None for plain brushes: their color is enough.</summary>
    public static void DrawIcon(SKCanvas canvas, string brush, float x, float y, float size)
    {
        if (brush == eBrushId.DEFAULT || Array.Find(Styles, it => it.Brush.Equals(brush, StringComparison.OrdinalIgnoreCase)) is not { } style) return;
        Put(x - size * 1.45f, y + size * 0.55f, size * 0.55f, style.MaxColor);
        Put(x + size * 1.45f, y + size * 0.1f, size * 0.6f, style.MaxColor);
        Put(x, y, size, style.MinColor);

        void Put(float x, float y, float size, int color)
        {
            Stamp(x, y, size * 1.2f, Hex(style.MinColor) * 0.55f);
            Stamp(x, y, size, Hex(color));
        }

        void Stamp(float x, float y, float size, Vector3 color)
        {
            var c = ToColor32(color);
            using var tint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(new(c.R, c.G, c.B), SKBlendMode.Modulate) };
            canvas.SaveLayer(tint);
            canvas.Translate(x, y);
            canvas.Scale(size);
            ParticleTextures.Motifs[style.Spark](canvas);
            canvas.Restore();
        }
    }

    static Node Make(TrailStyle style)
    {
        var root = new Node(style.Brush + "BrushTrail");
        var trail = style.Brush == CharacterBrushTrail.COLOURED_TRAIL_ID ? root.Add<ColouredBrushTrail>() : root.Add<BrushTrail>();
        Material material;
        if (trail is ColouredBrushTrail)
        {
            material = new Material(Shader.Find("Vorel Works/Color Ramp Alpha")!);
            material.Texture = Resources.LoadRequired<Texture>("Textures/Sparks/" + style.Spark);
        }
        else material = MakeMaterial(style.Spark);
        trail.m_RegularParticles = [Stream("Trail", 26, 1)];
        trail.m_SuperParticles = [Stream("SuperTrail", 44, 1.5f)];
        trail.m_SuperParticles[0].PlaysAtStart = false;
        return root;

        Particles Stream(string name, float rate, float strength)
        {
            var particles = new Node(name, root) { LocalPosition = V(0, -0.25f, -0.4f) }.Add<Particles>();
            particles.Node.Add<InheritMotion>();
            particles.EmissionShape = Particles.Shape.Box;
            particles.BoxSize = V(0.7f, 0.8f, 0.4f) * strength;
            particles.InWorldSpace = true;
            particles.MaxParticles = 120;
            particles.Lifetime = ParticleValue.Between(0.6f, 1.3f);
            particles.StartSpeed = ParticleValue.Between(0, 0.4f);
            particles.StartSize = ParticleValue.Between(style.Size * 0.6f, style.Size * 1.25f * strength);
            particles.StartAngle = ParticleValue.Between(-40, 40);
            particles.Spin = ParticleValue.Between(-style.Spin, style.Spin);
            particles.Gravity = style.Gravity;
            particles.Velocity = V(0, 0.2f, -3.4f);
            particles.EmissionRate = rate;
            particles.Tint(style.MinColor, style.MaxColor);
            particles.Fade(0.12f, 0.6f);
            particles.SizeOverLifetime = new((0, 0.4f), (0.25f, 1), (1, 0.5f));
            particles.SharedMaterial = material;
            return particles;
        }
    }
}
