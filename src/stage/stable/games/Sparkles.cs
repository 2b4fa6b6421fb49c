namespace Velmora.Stage;

/// <summary>Particle effects in screen units: bursts, puffs, and what falls out of a brush.</summary>
static class Sparkles
{
    public static Particles Burst(Node parent, string name, string spark, int minColor, int maxColor, int count, float size, float speed, float lifetime = 0.9f)
    {
        var it = new Node(name, parent) { LocalPosition = V(0, 0, -12) }.Add<Particles>();
        it.PlaysAtStart = false;
        it.Loops = false;
        it.Duration = 0.2f;
        it.InWorldSpace = true;
        it.EmissionRate = 0;
        it.MaxParticles = count * 2;
        it.EmissionShape = Particles.Shape.Sphere;
        it.Radius = size;
        it.StartSpeed = ParticleValue.Between(speed * 0.35f, speed);
        it.Lifetime = ParticleValue.Between(lifetime * 0.5f, lifetime);
        it.StartSize = ParticleValue.Between(size * 0.6f, size * 1.3f);
        it.StartAngle = ParticleValue.Between(0, 360);
        it.Spin = ParticleValue.Between(-120, 120);
        it.Bursts = [(0, count, count + count / 3)];
        it.Tint(minColor, maxColor);
        it.Fade(0.6f);
        it.SizeOverLifetime = new((0, 0.4f), (0.25f, 1), (1, 0.2f));
        it.SharedMaterial = BrushTrails.MakeMaterial(spark);
        return it;
    }

    /// <summary>A soft cloud out of which an object appears.</summary>
    public static Particles Cloud(Node parent, string name, float size)
    {
        var it = Burst(parent, name, "Puff", 0xFFFFFF, 0xFFE8F4, 12, size, size * 1.6f, 0.6f);
        it.Radius = size * 0.4f;
        it.SizeOverLifetime = new((0, 0.5f), (1, 1.5f));
        it.ColorOverLifetime = new((0, new(1, 1, 1, 0.9f)), (1, new(1, 1, 1, 0)));
        return it;
    }

    /// <summary>Emits for as long as it is played.</summary>
    public static Particles Stream(Node node, string spark, int minColor, int maxColor, float size, float perSecond, float fallSpeed = 60, bool glows = false)
    {
        var it = node.Add<Particles>();
        it.PlaysAtStart = false;
        it.InWorldSpace = true;
        it.EmissionRate = perSecond;
        it.MaxParticles = (int)(perSecond * 1.6f);
        it.EmissionShape = Particles.Shape.Sphere;
        it.Radius = 46;
        it.StartSpeed = ParticleValue.Between(14, 90);
        it.Lifetime = ParticleValue.Between(0.5f, 1.3f);
        it.StartSize = ParticleValue.Between(size * 0.5f, size * 1.2f);
        // what rises stays upright
        (it.StartAngle, it.Spin) = fallSpeed < 0 ? (ParticleValue.Between(-25, 25), 0) : (ParticleValue.Between(0, 360), ParticleValue.Between(-90, 90));
        it.Velocity = V(0, -fallSpeed, 0);
        it.Tint(minColor, maxColor);
        it.Fade(0.6f);
        it.SizeOverLifetime = new((0, 0.3f), (0.2f, 1), (1, 0.4f));
        it.SharedMaterial = BrushTrails.MakeMaterial(spark, glows);
        return it;
    }
}

/// <summary>The trail that each brush leaves while it rubs, and the burst when it is picked up.</summary>
sealed class BrushParticleTemplates : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        foreach (var it in BrushTrails.Styles)
        {
            string brush = it.Brush == "Default" ? "" : it.Brush == CharacterBrushTrail.COLOURED_TRAIL_ID ? BrushGameController.COLOR_RAMP_PARTICLE_PREFIX
                : it.Brush.ToUpperInvariant();
            float size = it.Size * 125;
            registry.AddTemplate(string.Format(BrushGameController.BRUSH_FOLLOW_PARTICLE_SYSTEM_PATH, brush), () =>
            {
                var root = new Node(brush + "Follow");
                SetRampMaterial(Sparkles.Stream(new Node("Stream", root), it.Spark, it.MinColor, it.MaxColor, size, 26, it.Gravity * 900), brush);
                Ui.Finish(root);
                return root;
            });
            if (brush.Length > 0) registry.AddTemplate(string.Format(BrushGameController.REVEAL_PARTICLE_SYSTEM_PATH, brush), () =>
            {
                var root = new Node(brush + "Reveal");
                SetRampMaterial(Sparkles.Burst(root, "Burst", it.Spark, it.MinColor, it.MaxColor, 16, size * 1.2f, 260), brush);
                Ui.Finish(root);
                return root;
            });
        }
        foreach (var (brush, dark, light) in BrushTrails.Ramps)
            BrushTrails.AddRamp(registry, string.Format(BrushGameController.COLOR_RAMP_PATH, brush.ToUpperInvariant()), dark, light);
    }

    static void SetRampMaterial(Particles it, string brush)
    {
        if (brush != BrushGameController.COLOR_RAMP_PARTICLE_PREFIX) return;
        it.SharedMaterial = new Material(Shader.Find("Vorel Works/Color Ramp Alpha")!);
        it.SharedMaterial.Texture = Resources.LoadRequired<Texture>("Textures/Sparks/Twinkle");
    }
}
