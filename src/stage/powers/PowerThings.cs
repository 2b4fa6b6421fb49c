namespace Velmora.Stage;

/// <summary>Pieces that the powers are put together from.</summary>
static class PowerThings
{
    public static void Register(Catalogue c)
    {
        c.Shape("Shapes/Powers/Bubble", () => Bowl(1.16f, 0.9f, 0.5f, 7, 24).ToTreatMesh("Bubble"));
        c.Shape("Shapes/Powers/Comet", () => Bowl(1.08f, 2.3f, 0.56f, 8, 24).ToTreatMesh("Comet"));
        c.Shape("Shapes/Powers/Disc", () => Disc().ToTreatMesh("Disc"));
        c.Shape("Shapes/Powers/Fireball", () => Fireball().ToTreatMesh("Fireball"));
        c.Shape("Shapes/Powers/Crystal", () => Crystal().ToTreatMesh("Crystal"));
        c.Shape("Shapes/Powers/Star", () => Star().ToTreatMesh("Star"));
        Of("Bubble", "Velmora/Bubble", 0x5AB4FF, 0xD8F4FF);
        Of("Comet", "Velmora/Bubble", 0xFF9A2A, 0xFFF2B0);
        Of("Wave", "Velmora/Pulse", 0xFFD24A, 0xFFFFFF);
        Of("Pulse", "Velmora/Pulse", 0x5ADC84, 0xFFE4F4);
        Frozen("Ice_Biome_All", "Velmora/Ice");
        Frozen("Ice_Biome_All_Cutout", "Velmora/Ground Shade Cutout");          // the shade below stays a shade

        void Frozen(string name, string shader) =>
            c.Asset("Materials/PowerupEffects/" + name, () => new Material(Shader.Find(shader)!) { Name = name });

        void Of(string name, string shader, int ink, int rim) => c.Asset("Materials/Powers/" + name, () =>
        {
            var it = new Material(Shader.Find(shader)!) { Name = name };
            it.Tint = Ink(Hex(ink));
            it.Set("_Rim", Ink(Hex(rim)));
            return it;
        });
    }

    // A bowl open to the rider. deep: how far its middle lies ahead; open: how much of the ball it covers.
    static Shape Bowl(float radius, float deep, float open, int rings, int sides)
    {
        var shape = new Shape();
        for (int r = 0; r <= rings; r++)
            for (int k = 0; k <= sides; k++)
            {
                float angle = r / (float)rings * open * MathF.PI, turn = k * MathF.Tau / sides;
                var (sin, cos) = MathF.SinCos(angle);
                var way = V(sin * MathF.Sin(turn), sin * MathF.Cos(turn), cos);
                shape.Uv = new(k / (float)sides, r / (float)rings);
                shape.Add(way * V(radius, radius, deep), Vector3.Normalize(way / V(radius, radius, deep)), Vector3.One);
            }
        for (int r = 0; r < rings; r++)
            for (int k = 0; k < sides; k++)
            {
                int a = r * (sides + 1) + k;
                shape.Quad(a, a + 1, a + sides + 2, a + sides + 1);
            }
        return shape;
    }

    // Lies on the ground, one unit in radius; its picture's height runs from the middle to the rim.
    static Shape Disc()
    {
        const int sides = 30;
        var shape = new Shape();
        for (int k = 0; k <= sides; k++)
        {
            var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
            shape.Uv = new(k / (float)sides, 0);
            shape.Add(V(sin * 0.08f, 0, cos * 0.08f), Vector3.UnitY, Vector3.One);
            shape.Uv = new(k / (float)sides, 1);
            shape.Add(V(sin, 0, cos), Vector3.UnitY, Vector3.One);
        }
        for (int k = 0; k < sides; k++) shape.Quad(k * 2, k * 2 + 1, k * 2 + 3, k * 2 + 2);
        return shape;
    }

    // A glowing ball in a wreath of flames that lick round it, its point toward the rider, who sees it turn like a pinwheel.
    static Shape Fireball()
    {
        var shape = new Shape { Gloss = 0, Glow = 1 }.Lathe(default,
        [
            (0.01f, -0.80f, Hex(0xFFFFE0)), (0.17f, -0.62f, Hex(0xFFF08A)), (0.33f, -0.36f, Hex(0xFFC048)), (0.43f, -0.02f, Hex(0xFF8A2C)),
            (0.36f, 0.26f, Hex(0xF04A28)), (0.01f, 0.46f, Hex(0xE03A20)),
        ], 16);
        for (int i = 0; i < 8; i++)
        {
            Vector3 Round(float turn, float away, float y)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8 + turn);
                return V(cos * away, y, sin * away);
            }
            shape.Leaf([Round(0, 0.24f, 0.02f), Round(0.3f, 0.54f, 0.06f), Round(0.95f, 0.68f + 0.12f * (i & 1), 0.16f)],
                Round(MathF.PI / 2 + 0.55f, 1, 0), t => 0.20f * MathF.Sin(MathF.PI * (0.33f + 0.67f * t)),
                t => Mix(Hex(0xFFB038), Hex(0xF0481E), t), 5, 0, both: false);
        }
        return shape;
    }

    // Six arms of ice round a clear heart, toward the rider.
    static Shape Crystal()
    {
        var shape = new Shape { Gloss = 0.9f, Glow = 0.3f };
        for (int i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6);
            Vector3 way = V(sin, cos, 0), side = V(cos, -sin, 0);
            shape.Loft([default, way * 0.35f, way * 0.72f], t => 0.13f * (1 - t * 0.92f), t => Mix(Hex(0x7AC8F8), Vector3.One, t), 3, 4, open0: 1);
            foreach (int s in (int[])[-1, 1])
                shape.Loft([way * 0.34f, way * 0.46f + side * s * 0.12f, way * 0.56f + side * s * 0.22f], t => 0.06f * (1 - t * 0.9f),
                    t => Mix(Hex(0x9ADCFF), Vector3.One, t), 2, 4, open0: 1);
        }
        foreach (int face in (int[])[-1, 1])
            shape.Dome(default, V(0.2f * face, 0, 0), V(0, 0.2f, 0), 0.17f, [(1, Vector3.One, Hex(0xC8F0FF))], 8);
        return shape;
    }

    // Five round points, thick in the middle.
    static Shape Star()
    {
        var clay = new Clay { Blend = 0.16f, Gloss = 0.6f, Ink = Hex(0xFFD23C) };
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
            clay.Limb(default, V(sin, cos, 0) * 0.68f, 0.30f, 0.09f);
        }
        return clay.Build(0.12f, 0.3f, 0.1f).Each((ref Corner c) => c.Ink = Mix(Hex(0xFFE25A), Hex(0xFF9410), Smooth(0, 0.7f, c.Place.Length())));
    }

    public static T Bubble<T>(Node power, string look, Vector3 place) where T : PowerupShield, new()
    {
        var it = new Node(look, power).Add<T>();
        it.m_OffsetFromPlayer = place;
        it.m_Collider = it.Node.Add<BoxCollider>();
        (it.m_Collider.Center, it.m_Collider.Size) = (V(0, -0.2f, 0.5f), V(1.5f, 1.8f, 1.6f));
        it.m_Shield = Parts.Body(it.Node, "Film", "Shapes/Powers/" + look, "Materials/Powers/" + look);
        return it;
    }

    /// <summary>Something that flies along the road. It lies still until it is copied.</summary>
    public static T Shot<T>(PowerupProjectileContext power, string name, float height, float reach) where T : Projectile, new()
    {
        var it = new Node(name, power.Node) { Active = false }.Add<T>();
        it.Node.Add<SphereCollider>().Radius = reach;
        if (it is PathProjectile runner)
        {
            runner.m_OffsetFromGround = height;
            runner.m_ChasmFloater = true;
        }
        power.m_SourceProjectile = it;
        return it;
    }

    /// <summary>Small lights that hang about a thing.</summary>
    public static Particles Motes(Node parent, string name, int low, int high, float radius, float rate)
    {
        var it = new Node(name, parent).Add<Particles>();
        it.PlaysAtStart = false;
        it.InWorld = false;
        it.From = Particles.Shape.Sphere;
        it.Radius = radius;
        it.OverTime = rate;
        it.Lifetime = Amount.Between(0.5f, 0.9f);
        it.StartSpeed = 0.2f;
        it.Most = (int)(rate * 1.2f) + 4;
        it.StartSize = Amount.Between(0.08f, 0.2f);
        it.Gravity = -0.05f;
        return Lights(it, low, high);
    }

    /// <summary>What a thing in flight leaves behind.</summary>
    public static Particles Tail(Node parent, int low, int high, float size, float life, float density)
    {
        var it = new Node("Tail", parent).Add<Particles>();
        it.PlaysAtStart = false;
        it.InWorld = true;
        it.From = Particles.Shape.Sphere;
        it.Radius = size * 0.28f;
        it.OverTime = 0;
        it.OverDistance = density;
        it.Lifetime = Amount.Between(life * 0.6f, life);
        it.StartSpeed = 0.6f;
        it.Most = 70;
        it.StartSize = Amount.Between(size * 0.6f, size);
        it.Gravity = -0.08f;
        it.SizeOverLife = new((0, 1), (1, 0.15f));
        return Lights(it, low, high);
    }

    static Particles Lights(Particles it, int low, int high)
    {
        it.Tint(low, high);
        it.ColorOverLife = new((0, new(1, 1, 1, 0)), (0.15f, new(1, 1, 1)), (0.6f, new(1, 1, 1, 0.8f)), (1, new(1, 1, 1, 0)));
        it.SharedMaterial = Resources.Need<Material>("Materials/Track/Sparks");
        return it;
    }

    /// <summary>Air that streams past a charging horse.</summary>
    public static Particles Streaks(Node parent)
    {
        var it = new Node("Streaks", parent).Add<Particles>();
        it.PlaysAtStart = false;
        it.InWorld = false;
        it.From = Particles.Shape.Box;
        it.BoxSize = V(11, 6, 3);
        it.StartSpeed = 0;
        it.Velocity = V(0, 0, -42);
        it.Lifetime = Amount.Between(0.35f, 0.5f);
        it.StartSize = Amount.Between(0.03f, 0.07f);
        it.Most = 40;
        it.IsStretched = true;
        return Lights(it, 0xFFE08A, 0xFFFFFF);
    }
}
