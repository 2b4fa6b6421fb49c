namespace Velmora.Stage;

/// <summary>Particles around the horse in its stable: dust while it is dirty, crumbs while it eats, smoke in which new armour appears.</summary>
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
            var it = new Node("Dust", root) { LocalPosition = V(0, i == 0 ? 1.1f : 0.45f, 0) }.Add<Particles>();
            it.EmissionShape = Particles.Shape.Box;
            it.BoxSize = V(1.5f, 0.7f, 2.1f);                        // wider than the horse, which would hide the dust
            it.EmissionRate = 26;                                    // many small specks: a few large ones look like smudges beside the horse
            it.Lifetime = ParticleValue.Between(1.4f, 2.6f);
            it.StartSpeed = ParticleValue.Between(0.02f, 0.12f);
            it.StartSize = ParticleValue.Between(0.05f, 0.13f);
            it.Velocity = V(0, 0.2f, 0);
            it.Spin = ParticleValue.Between(-20, 20);
            it.ColorOverLifetime = new((0, new(1, 1, 1, 0)), (0.3f, new(1, 1, 1, 0.9f)), (1, new(1, 1, 1, 0)));
            it.SizeOverLifetime = new((0, 0.6f), (1, 1.3f));
            it.PlaysAtStart = false;
            it.SharedMaterial = BrushTrails.MakeMaterial("Puff");
        }
        return root;
    }

    static Node Crumbs()
    {
        var root = new Node("Crumbs");
        var it = root.Add<Particles>();
        it.Loops = false;
        it.PlaysAtStart = false;
        it.InWorldSpace = true;
        it.Duration = 1.2f;
        it.EmissionRate = 26;
        it.EmissionShape = Particles.Shape.Sphere;
        it.Radius = 0.05f;
        it.Lifetime = ParticleValue.Between(0.5f, 0.9f);
        it.StartSpeed = ParticleValue.Between(0.4f, 1.1f);
        it.StartSize = ParticleValue.Between(0.035f, 0.085f);
        it.Gravity = 0.7f;
        it.StartAngle = ParticleValue.Between(0, 360);
        it.Spin = ParticleValue.Between(-300, 300);
        it.SizeOverLifetime = new((0, 1), (0.7f, 1), (1, 0.3f));
        it.SharedMaterial = new Material(Shader.Find("Vorel Works/Color Ramp Alpha")!);
        it.SharedMaterial.Texture = Resources.LoadRequired<Texture>("Textures/Sparks/Bite");
        it.SharedMaterial.Set("_RampTex", Resources.LoadRequired<Texture>(string.Format(StableCharacterBehaviour.FOOD_COLOUR_RAMP_PATH, "APPLE")));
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

        void Burst(string name, string spark, int count, ParticleValue size, int low, int high, ParticleValue life)
        {
            var it = new Node(name, root) { LocalPosition = V(0, 0, 1) }.Add<Particles>();              // the game puts it far in front of the horse
            it.Loops = false;
            it.PlaysAtStart = false;
            it.Duration = 2;
            it.EmissionRate = 0;
            it.Lifetime = life;
            it.Bursts = [(0, count / 2, count / 2), (0.25f, count / 3, count / 3), (0.5f, count / 4, count / 4)];
            it.EmissionShape = Particles.Shape.Sphere;
            it.Radius = 0.3f;
            it.StartSpeed = ParticleValue.Between(0.2f, 1.3f);
            it.StartSize = size;
            it.Gravity = -0.02f;
            (it.StartAngle, it.Spin) = (ParticleValue.Between(0, 360), ParticleValue.Between(-30, 30));
            it.Tint(low, high);
            it.ColorOverLifetime = new((0, new(1, 1, 1, 0)), (0.15f, new(1, 1, 1, 0.95f)), (0.5f, new(1, 1, 1, 0.8f)), (1, new(1, 1, 1, 0)));
            it.SizeOverLifetime = new((0, 0.5f), (0.4f, 1), (1, 1.25f));
            it.SharedMaterial = BrushTrails.MakeMaterial(spark);
        }
    }
}
