namespace Velmora.Stage;

/// <summary>Meshes, materials and particles that the powers share.</summary>
static class PowerParts
{
    public static void Register(AssetRegistry registry)
    {
        registry.AddMesh("Shapes/Powers/Bubble", () => Bowl(1.16f, 0.9f, 0.5f, 7, 24).ToNamedMesh("Bubble"));
        registry.AddMesh("Shapes/Powers/Comet", () => Bowl(1.08f, 2.3f, 0.56f, 8, 24).ToNamedMesh("Comet"));
        registry.AddMesh("Shapes/Powers/Disc", () => Disc().ToNamedMesh("Disc"));
        registry.AddMesh("Shapes/Powers/Fireball", () => Fireball().ToNamedMesh("Fireball"));
        registry.AddMesh("Shapes/Powers/Crystal", () => Crystal().ToNamedMesh("Crystal"));
        registry.AddMesh("Shapes/Powers/Star", () => Star().ToNamedMesh("Star"));
        AddMaterial("Bubble", "Velmora/Bubble", 0x5AB4FF, 0xD8F4FF);
        AddMaterial("Comet", "Velmora/Bubble", 0xFF9A2A, 0xFFF2B0);
        AddMaterial("Wave", "Velmora/Pulse", 0xFFD24A, 0xFFFFFF);
        AddMaterial("Pulse", "Velmora/Pulse", 0x5ADC84, 0xFFE4F4);
        AddFrozenMaterial("Ice_Biome_All", "Velmora/Ice");
        AddFrozenMaterial("Ice_Biome_All_Cutout", "Velmora/Ground Shade Cutout");  // shadows on the ground stay shadows

        void AddFrozenMaterial(string name, string shader) =>
            registry.AddAsset("Materials/PowerupEffects/" + name, () => new Material(Shader.Find(shader)!) { Name = name });

        void AddMaterial(string name, string shader, int color, int rim) => registry.AddAsset("Materials/Powers/" + name, () =>
        {
            var it = new Material(Shader.Find(shader)!) { Name = name };
            it.Tint = ToColor(Hex(color));
            it.Set("_RimColor", ToColor(Hex(rim)));
            return it;
        });
    }

    // A bowl that opens toward the rider. depth: how far it extends ahead; coverage: the share of a sphere that it covers.
    static MeshBuilder Bowl(float radius, float depth, float coverage, int rings, int sides)
    {
        var mesh = new MeshBuilder();
        for (int r = 0; r <= rings; r++)
            for (int k = 0; k <= sides; k++)
            {
                float angle = r / (float)rings * coverage * MathF.PI, turn = k * MathF.Tau / sides;
                var (sin, cos) = MathF.SinCos(angle);
                var direction = V(sin * MathF.Sin(turn), sin * MathF.Cos(turn), cos);
                mesh.Uv = new(k / (float)sides, r / (float)rings);
                mesh.AddVertex(direction * V(radius, radius, depth), Vector3.Normalize(direction / V(radius, radius, depth)), Vector3.One);
            }
        for (int r = 0; r < rings; r++)
            for (int k = 0; k < sides; k++)
            {
                int a = r * (sides + 1) + k;
                mesh.AddQuad(a, a + 1, a + sides + 2, a + sides + 1);
            }
        return mesh;
    }

    // Lies on the ground, with a radius of one unit; v runs from the center to the rim.
    static MeshBuilder Disc()
    {
        const int sides = 30;
        var mesh = new MeshBuilder();
        for (int k = 0; k <= sides; k++)
        {
            var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
            mesh.Uv = new(k / (float)sides, 0);
            mesh.AddVertex(V(sin * 0.08f, 0, cos * 0.08f), Vector3.UnitY, Vector3.One);
            mesh.Uv = new(k / (float)sides, 1);
            mesh.AddVertex(V(sin, 0, cos), Vector3.UnitY, Vector3.One);
        }
        for (int k = 0; k < sides; k++) mesh.AddQuad(k * 2, k * 2 + 1, k * 2 + 3, k * 2 + 2);
        return mesh;
    }

    // A glowing ball wreathed in flames, its tip toward the rider, who sees it spin like a pinwheel.
    static MeshBuilder Fireball()
    {
        var mesh = new MeshBuilder { Gloss = 0, Glow = 1 }.Lathe(default,
        [
            (0.01f, -0.80f, Hex(0xFFFFE0)), (0.17f, -0.62f, Hex(0xFFF08A)), (0.33f, -0.36f, Hex(0xFFC048)), (0.43f, -0.02f, Hex(0xFF8A2C)),
            (0.36f, 0.26f, Hex(0xF04A28)), (0.01f, 0.46f, Hex(0xE03A20)),
        ], 16);
        for (int i = 0; i < 8; i++)
        {
            Vector3 PointAt(float turn, float radius, float y)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8 + turn);
                return V(cos * radius, y, sin * radius);
            }
            mesh.Leaf([PointAt(0, 0.24f, 0.02f), PointAt(0.3f, 0.54f, 0.06f), PointAt(0.95f, 0.68f + 0.12f * (i & 1), 0.16f)],
                PointAt(MathF.PI / 2 + 0.55f, 1, 0), t => 0.20f * MathF.Sin(MathF.PI * (0.33f + 0.67f * t)),
                t => Mix(Hex(0xFFB038), Hex(0xF0481E), t), 5, 0, isDoubleSided: false);
        }
        return mesh;
    }

    // Six arms of ice around a clear core, facing the rider.
    static MeshBuilder Crystal()
    {
        var mesh = new MeshBuilder { Gloss = 0.9f, Glow = 0.3f };
        for (int i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6);
            Vector3 direction = V(sin, cos, 0), side = V(cos, -sin, 0);
            mesh.Loft([default, direction * 0.35f, direction * 0.72f], t => 0.13f * (1 - t * 0.92f), t => Mix(Hex(0x7AC8F8), Vector3.One, t),
                3, 4, rootOcclusion: 1);
            foreach (int s in (int[])[-1, 1])
                mesh.Loft([direction * 0.34f, direction * 0.46f + side * s * 0.12f, direction * 0.56f + side * s * 0.22f], t => 0.06f * (1 - t * 0.9f),
                    t => Mix(Hex(0x9ADCFF), Vector3.One, t), 2, 4, rootOcclusion: 1);
        }
        foreach (int face in (int[])[-1, 1])
            mesh.Dome(default, V(0.2f * face, 0, 0), V(0, 0.2f, 0), 0.17f, [(1, Vector3.One, Hex(0xC8F0FF))], 8);
        return mesh;
    }

    // Five rounded points, thick in the middle.
    static MeshBuilder Star()
    {
        var model = new SdfModel { Blend = 0.16f, Gloss = 0.6f, Color = Hex(0xFFD23C) };
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
            model.Capsule(default, V(sin, cos, 0) * 0.68f, 0.30f, 0.09f);
        }
        return model.Build(0.12f, 0.3f, 0.1f)
            .ForEach((ref Vertex vertex) => vertex.Color = Mix(Hex(0xFFE25A), Hex(0xFF9410), SmoothStep(0, 0.7f, vertex.Position.Length())));
    }

    public static T ShieldBubble<T>(Node power, string look, Vector3 position) where T : PowerupShield, new()
    {
        var it = new Node(look, power).Add<T>();
        it.m_OffsetFromPlayer = position;
        it.m_Collider = it.Node.Add<BoxCollider>();
        (it.m_Collider.Center, it.m_Collider.Size) = (V(0, -0.2f, 0.5f), V(1.5f, 1.8f, 1.6f));
        it.m_Shield = TrackParts.AddMesh(it.Node, "Film", "Shapes/Powers/" + look, "Materials/Powers/" + look);
        return it;
    }

    /// <summary>Adds a projectile that flies along the road. It stays inactive, as the template for copies.</summary>
    public static T AddProjectile<T>(PowerupProjectileContext power, string name, float height, float radius) where T : Projectile, new()
    {
        var it = new Node(name, power.Node) { Active = false }.Add<T>();
        it.Node.Add<SphereCollider>().Radius = radius;
        if (it is PathProjectile pathProjectile)
        {
            pathProjectile.m_OffsetFromGround = height;
            pathProjectile.m_ChasmFloater = true;
        }
        power.m_SourceProjectile = it;
        return it;
    }

    /// <summary>Small lights that hover around an object.</summary>
    public static Particles GlowParticles(Node parent, string name, int minColor, int maxColor, float radius, float rate)
    {
        var it = new Node(name, parent).Add<Particles>();
        it.PlaysAtStart = false;
        it.InWorldSpace = false;
        it.EmissionShape = Particles.Shape.Sphere;
        it.Radius = radius;
        it.EmissionRate = rate;
        it.Lifetime = ParticleValue.Between(0.5f, 0.9f);
        it.StartSpeed = 0.2f;
        it.MaxParticles = (int)(rate * 1.2f) + 4;
        it.StartSize = ParticleValue.Between(0.08f, 0.2f);
        it.Gravity = -0.05f;
        return StyleAsSparks(it, minColor, maxColor);
    }

    public static Particles TrailParticles(Node parent, int minColor, int maxColor, float size, float lifetime, float density)
    {
        var it = new Node("Tail", parent).Add<Particles>();
        it.PlaysAtStart = false;
        it.InWorldSpace = true;
        it.EmissionShape = Particles.Shape.Sphere;
        it.Radius = size * 0.28f;
        it.EmissionRate = 0;
        it.EmissionPerDistance = density;
        it.Lifetime = ParticleValue.Between(lifetime * 0.6f, lifetime);
        it.StartSpeed = 0.6f;
        it.MaxParticles = 70;
        it.StartSize = ParticleValue.Between(size * 0.6f, size);
        it.Gravity = -0.08f;
        it.SizeOverLifetime = new((0, 1), (1, 0.15f));
        return StyleAsSparks(it, minColor, maxColor);
    }

    static Particles StyleAsSparks(Particles it, int minColor, int maxColor)
    {
        it.Tint(minColor, maxColor);
        it.ColorOverLifetime = new((0, new(1, 1, 1, 0)), (0.15f, new(1, 1, 1)), (0.6f, new(1, 1, 1, 0.8f)), (1, new(1, 1, 1, 0)));
        it.SharedMaterial = Resources.LoadRequired<Material>("Materials/Track/Sparks");
        return it;
    }

    /// <summary>Air that streaks past a charging horse.</summary>
    public static Particles SpeedParticles(Node parent)
    {
        var it = new Node("Streaks", parent).Add<Particles>();
        it.PlaysAtStart = false;
        it.InWorldSpace = false;
        it.EmissionShape = Particles.Shape.Box;
        it.BoxSize = V(11, 6, 3);
        it.StartSpeed = 0;
        it.Velocity = V(0, 0, -42);
        it.Lifetime = ParticleValue.Between(0.35f, 0.5f);
        it.StartSize = ParticleValue.Between(0.03f, 0.07f);
        it.MaxParticles = 40;
        it.IsStretched = true;
        return StyleAsSparks(it, 0xFFE08A, 0xFFFFFF);
    }
}
