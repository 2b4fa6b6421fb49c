namespace Velmora.Stage;

/// <summary>Particles around the horse in its stable: dust while it is dirty, crumbs while it eats, smoke in which new armor appears.</summary>
sealed class CareEffects : StageModule
{
    static readonly (string food, int dark, int light)[] foods =
    [
        ("APPLE", 0xD8323A, 0xFFF0D0), ("CARROT", 0xE86A1A, 0xFFC070), ("CORN_COB", 0xE0A020, 0xFFF0A0), ("BANANA", 0xE8C030, 0xFFF8D0),
        ("WATERMELON", 0xE83A50, 0x8AD070),
        ("GOLDEN_APPLE", 0xE09A10, 0xFFF4B0),
    ];

    public override void Register(AssetRegistry registry)
    {
        foreach (var (food, dark, light) in foods) BrushTrails.AddRamp(registry, string.Format(StableCharacterBehaviour.FOOD_COLOUR_RAMP_PATH, food), dark, light);
        registry.AddTemplate(CharacterDirtControllerComponent.PARTICLE_PATH, Dust);
        registry.AddTemplate(StableCharacterBehaviour.FOOD_PARTICLE_PATH, Crumbs);
        registry.AddTemplate(StableCharacterBehaviour.REVEAL_PUFF_PATH, Smoke);
    }

    static Node Dust()
    {
        var root = new Node("DirtCloud");
        for (int i = 0; i < 2; i++)
        {
            var particles = new Node("Dust", root) { LocalPosition = V(0, i == 0 ? 1.1f : 0.45f, 0) }.Add<Particles>();
            particles.EmissionShape = Particles.Shape.Box;
            particles.BoxSize = V(1.5f, 0.7f, 2.1f);                 // wider than the horse, which would hide the dust
            particles.EmissionRate = 26;                             // many small specks: a few large ones look like smudges beside the horse
            particles.Lifetime = ParticleValue.Between(1.4f, 2.6f);
            particles.StartSpeed = ParticleValue.Between(0.02f, 0.12f);
            particles.StartSize = ParticleValue.Between(0.05f, 0.13f);
            particles.Velocity = V(0, 0.2f, 0);
            particles.Spin = ParticleValue.Between(-20, 20);
            particles.ColorOverLifetime = new((0, new(1, 1, 1, 0)), (0.3f, new(1, 1, 1, 0.9f)), (1, new(1, 1, 1, 0)));
            particles.SizeOverLifetime = new((0, 0.6f), (1, 1.3f));
            particles.PlaysAtStart = false;
            particles.SharedMaterial = BrushTrails.MakeMaterial("Puff");
        }
        return root;
    }

    static Node Crumbs()
    {
        var root = new Node("Crumbs");
        var particles = root.Add<Particles>();
        particles.Loops = false;
        particles.PlaysAtStart = false;
        particles.InWorldSpace = true;
        particles.Duration = 1.2f;
        particles.EmissionRate = 26;
        particles.EmissionShape = Particles.Shape.Sphere;
        particles.Radius = 0.05f;
        particles.Lifetime = ParticleValue.Between(0.5f, 0.9f);
        particles.StartSpeed = ParticleValue.Between(0.4f, 1.1f);
        particles.StartSize = ParticleValue.Between(0.035f, 0.085f);
        particles.Gravity = 0.7f;
        particles.StartAngle = ParticleValue.Between(0, 360);
        particles.Spin = ParticleValue.Between(-300, 300);
        particles.SizeOverLifetime = new((0, 1), (0.7f, 1), (1, 0.3f));
        particles.SharedMaterial = new Material(Shader.Find("Vorel Works/Color Ramp Alpha")!);
        particles.SharedMaterial.Texture = Resources.LoadRequired<Texture>("Textures/Sparks/Bite");
        particles.SharedMaterial.Set("_RampTex", Resources.LoadRequired<Texture>(string.Format(StableCharacterBehaviour.FOOD_COLOUR_RAMP_PATH, "APPLE")));
        return root;
    }

    // At its densest when the new piece is put on, gone soon after.
    static Node Smoke()
    {
        var root = new Node("OnCharacterRevealPuff");
        root.Add<RevealPuffController>().m_TimeToTriggerEvent = 0.6f;
        Burst("Smoke", "Puff", 34, ParticleValue.Between(0.7f, 1.4f), 0xFFF4FA, 0xE8D8F8, ParticleValue.Between(1.1f, 1.7f));
        Burst("Glints", "Glint", 26, ParticleValue.Between(0.10f, 0.30f), 0xFFE06A, 0xFFFFFF, ParticleValue.Between(0.8f, 1.5f));
        return root;

        void Burst(string name, string spark, int count, ParticleValue size, int minColor, int maxColor, ParticleValue lifetime)
        {
            var particles = new Node(name, root) { LocalPosition = V(0, 0, 1) }.Add<Particles>();       // the game puts it far in front of the horse
            particles.Loops = false;
            particles.PlaysAtStart = false;
            particles.Duration = 2;
            particles.EmissionRate = 0;
            particles.Lifetime = lifetime;
            particles.Bursts = [(0, count / 2, count / 2), (0.25f, count / 3, count / 3), (0.5f, count / 4, count / 4)];
            particles.EmissionShape = Particles.Shape.Sphere;
            particles.Radius = 0.3f;
            particles.StartSpeed = ParticleValue.Between(0.2f, 1.3f);
            particles.StartSize = size;
            particles.Gravity = -0.02f;
            (particles.StartAngle, particles.Spin) = (ParticleValue.Between(0, 360), ParticleValue.Between(-30, 30));
            particles.Tint(minColor, maxColor);
            particles.ColorOverLifetime = new((0, new(1, 1, 1, 0)), (0.15f, new(1, 1, 1, 0.95f)), (0.5f, new(1, 1, 1, 0.8f)), (1, new(1, 1, 1, 0)));
            particles.SizeOverLifetime = new((0, 0.5f), (0.4f, 1), (1, 1.25f));
            particles.SharedMaterial = BrushTrails.MakeMaterial(spark);
        }
    }
}
