namespace Velmora.Stage;

/// <summary>The stable inside a hollow tree: boards, a round door to the meadow, lanterns, straw. It is drawn around the horse's place, the door
/// ahead.</summary>
static class StableShapes
{
    const float Radius = 4.5f, Height = 5.4f, Bow = 3.7f;
    const float Rope = 1;                                           // from a lamp to its hook
    static readonly Vector3 Hook = V(2.8f, 2.15f + Rope, 1.25f);
    const int Planks = 34;

    /// <summary>Where the eye comes in and where it stays. It only looks ahead, so nothing here needs a back.</summary>
    public static readonly Vector3[] Eyes = [V(0, 2, -9), V(0, 1.8f, -7)];

    /// <summary>All that one sees of the land outside lies within these, in the plane of the door.</summary>
    public const float DoorAt = 3.86f, DoorSide = 2.4f, DoorTop = 3.65f;

    static readonly Vector3 lightWood = Hex(0xD8A268);

    // Where lamps hang, their colour, how far they reach. The last is the daylight from the door.
    static readonly (Vector3 at, Vector3 ink, float reach)[] lamps =
    [
        (V(-2.75f, 2.42f, 1.3f), Hex(0xFFC060) * 0.9f, 3.2f), (V(2.9f, 2.42f, 1.2f), Hex(0xFFC060) * 0.9f, 3.2f), (V(0, 1.6f, 3.6f), Hex(0xFFF0B8) * 0.9f, 4.2f)
    ];

    // Pools of warm light, painted once.
    static Shape Warm(this Shape shape) => shape.Each((ref Corner c) =>
    {
        var more = Vector3.One;
        foreach (var (at, ink, reach) in lamps)
        {
            float near = 1 - (c.Place - at).Length() / reach;
            if (near > 0) more += ink * near * near * (0.45f + 0.55f * MathF.Max(0, Vector3.Dot(c.Normal, Vector3.Normalize(at - c.Place))));
        }
        c.Ink *= more;
    });

    static bool IsDoor(int plank, float up)
    {
        float side = MathF.Abs(plank + 0.5f - Planks / 2f) / 4.4f;
        return side < 1 && up * Height < 2.2f + 1.25f * MathF.Sqrt(1 - side * side);
    }

    public static Shape Walls()
    {
        var it = new Shape { Gloss = 0.05f };
        foreach (var (ink, back, gap) in ((int, float, float)[])[(0xB07A50, 0, 0.06f), (0x5A3626, 0.04f, -0.02f)])
            it.Boards(Planks, 18, Hex(ink), (across, up) =>
            {
                var (sin, cos) = MathF.SinCos((across - 0.5f) * Bow);
                float r = Radius + back - up * up;
                return V(sin * r * 1.12f, up * Height, cos * r);
            }, IsDoor, gap);
        var arch = Arch(0);
        it.Loft(arch, _ => 0.17f, t => Hex(0x8A5A3A) * (1 + 0.12f * MathF.Sin(t * 70)), 30, 8);
        for (int side = -1; side <= 1; side += 2) Side(it, side);
        return it.Warm();
    }

    static Vector3[] Arch(float ahead)
    {
        var it = new Vector3[13];
        for (int i = 0; i < it.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 12);
            it[i] = V(-cos * 2.28f, i % 12 == 0 ? 0 : 2.15f + sin * 1.35f, DoorAt) + V(0, 0.55f, -1) * ahead;
        }
        return it;
    }

    // A root that carries the roof, a stall's rail, the lamp's arm.
    static void Side(Shape on, int side)
    {
        on.Join(StableFront.Arm(), Matrix4x4.CreateTranslation(Hook.X * side, Hook.Y, Hook.Z));
        on.Loft([V(4.3f * side, -0.3f, 0.4f), V(3.75f * side, 1.4f, 0.9f),
            V(3.35f * side, 3.0f, 1.2f), V(1.6f * side, 4.7f, 1.3f), V(-0.2f * side, 5.1f, 1.3f)],
            t => 0.42f - 0.2f * t + 0.3f * MathF.Exp(-t * 12), t => Mix(Hex(0x7A5038), Hex(0xB07E54), t) * (1 + 0.07f * MathF.Sin(t * 50)), 16, 9);
        on.Slab(V(2.15f * side, 0.62f, 2.4f), V(0.09f, 0.62f, 0.09f), lightWood * 0.9f);
        for (int i = 0; i < 2; i++) on.Slab(V(3.3f * side, 1.0f - i * 0.45f, 2.4f), V(1.15f, 0.075f, 0.05f), lightWood * (1 - i * 0.05f));
        on.Lathe(V(2.15f * side, 1.22f, 2.4f), [(0.13f, 0, lightWood), (0.14f, 0.08f, lightWood * 1.1f), (0, 0.19f, lightWood * 1.1f)], 10);
    }

    public static Shape Floor()
    {
        var it = new Shape { Gloss = 0.05f };
        it.Slab(V(0, -0.06f, 0), V(7, 0.04f, 5.1f), Hex(0x6A4530));
        it.Boards(22, 12, Hex(0xC9935F), (across, up) => V((across - 0.5f) * 12, 0, -5 + up * 10.2f), gap: 0.045f);
        for (int i = 0; i < 60; i++)
        {
            Vector3 at = V((Hash(i) - 0.5f) * 7, 0.01f, -2 + 4.5f * Hash(i + 100));
            for (int k = 0; k < 3; k++)
            {
                var (sin, cos) = MathF.SinCos(i * 2.1f + k * 1.3f);
                it.Leaf([at, at + V(cos * 0.1f, 0.02f, sin * 0.1f), at + V(cos * 0.2f, 0.012f, sin * 0.2f)],
                    V(-sin, 0, cos), _ => 0.009f, t => Mix(Hex(0xD8A84A), Hex(0xFFE08A), t), 2, 0, both: false);
            }
        }
        return it.Skyward(1).Warm();
    }

    /// <summary>Buckets of fruit, hay, lamps: what a stable smells of and what one likes to touch. Each moves about its own place, lamps about their hook.</summary>
    public static readonly (string name, Vector3 at, Func<Shape> make)[] Things =
    [
        ("Hay0", V(-3.0f, 0, 1.5f), () => Hay(1).Sized(1.15f)), ("Hay1", V(3.3f, 0, 1.7f), () => Hay(4).Sized(0.9f, 2)),
        ("Bucket0", V(2.05f, 0, -0.2f), () => Bucket(0xA8683C, 0xE8403A).Sized(1.15f)),
        ("Bucket1", V(2.85f, 0, 0.25f), () => Bucket(0x5A9AC0, 0xFF9A3A).Sized(0.95f)),
        ("Lamp0", Hook with { X = -Hook.X }, Lamp), ("Lamp1", Hook, Lamp),
    ];

    static Shape Lamp() => new Shape().Join(StableFront.Lantern(), Matrix4x4.CreateScale(1.05f) * Matrix4x4.CreateTranslation(0, -Rope, 0));

    static Shape Sized(this Shape thing, float size, float turn = 0) => new Shape().Join(thing, Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(turn));

    /// <summary>In the light of its place, but drawn around itself.</summary>
    public static Shape Lit(Shape thing, Vector3 at) =>
        new Shape().Join(new Shape().Join(thing, Matrix4x4.CreateTranslation(at)).Warm().SeenFrom([.. Eyes, .. swinging]), Matrix4x4.CreateTranslation(-at));

    // To a thing that swings or hops, the eye does.
    static readonly Vector3[] swinging = [V(-3, 2, -8), V(3, 2, -8), V(0, 4, -8), V(0, 0, -8)];

    static Shape Hay(int seed)
    {
        var clay = new Clay { Blend = 0.3f, Gloss = 0, Ink = Hex(0xDBA23E) };
        clay.Egg(V(0, 0.1f, 0), V(1.1f, 0.62f, 0.8f)).Egg(V(0.5f, 0.1f, -0.25f), V(0.75f, 0.42f, 0.6f)).Egg(V(-0.55f, 0.05f, -0.2f), V(0.7f, 0.40f, 0.55f));
        return clay.Build(0.17f, 0.9f, 0.15f).Fluff(620, 0.30f, 1.16f, seed, 0.1f, 0.06f);
    }

    static Shape Bucket(int ink, int fruit)
    {
        Vector3 wood = Hex(ink), band = Hex(0xB8A890);
        var it = new Shape { Gloss = 0.2f };
        it.Lathe(default,
        [
            (0.27f, 0, wood * 0.7f), (0.30f, 0.12f, wood), (0.305f, 0.14f, band), (0.315f, 0.20f, band), (0.32f, 0.22f, wood), (0.36f, 0.46f, wood * 1.1f),
            (0.33f, 0.46f, wood * 0.8f), (0.30f, 0.30f, wood * 0.5f), (0, 0.30f, wood * 0.5f)
        ], 14);
        it.Gloss = 0.5f;
        for (int i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var at = i == 7 ? V(0, 0.47f, 0) : V(sin * 0.19f, 0.36f, cos * 0.19f);
            var skin = Hex(fruit) * (0.85f + 0.25f * Hash(i));
            it.Lathe(at,
            [
                (0.105f, 0.025f, skin * 0.85f), (0.130f, 0.10f, skin), (0.107f, 0.175f, skin * 1.1f), (0.060f, 0.212f, skin * 1.12f),
                (0, 0.18f, skin * 0.7f)
            ], 14);
            it.Leaf([at + V(0, 0.19f, 0), at + V(0.05f, 0.25f, 0), at + V(0.11f, 0.23f, 0)],
                V(0, 0, 1), t => 0.03f * MathF.Sin(MathF.PI * (0.1f + t * 0.85f)), _ => Hex(0x7AC04A), 2);
        }
        return it;
    }

    static readonly Vector3[][] vines =
        [Arch(0.18f), [V(-3.5f, 3.1f, 1.1f), V(-1.8f, 2.75f, 1.5f), V(0, 3.95f, 1.5f), V(1.8f, 2.75f, 1.5f), V(3.5f, 3.1f, 1.1f)]];

    // In the draught of the open door; blossoms go with their vine.
    static Shape Stirred(this Shape it) => it.Each((ref Corner c) => c.Sway = 0.2f);

    public static Shape Vines()
    {
        var it = new Shape();
        foreach (var path in vines)
        {
            it.Loft(path, _ => 0.036f, _ => Hex(0x5A8A3A), 22, 5);
            for (int i = 0; i < 42; i++)
            {
                var p = Bend(path, (i + 0.5f) / 42);
                var way = Vector3.Normalize(V(Hash(i) - 0.5f, Hash(i + 5) * 0.8f - 0.55f, -0.45f - Hash(i + 9) * 0.4f));
                float length = 0.24f * (0.8f + 0.5f * Hash(i + 3));
                it.Leaf([p, p + way * length * 0.5f, p + way * length - V(0, 0.05f, 0)],
                    Vector3.Cross(way, V(0.2f, 1, 0)), t => length * 0.30f * MathF.Sin(MathF.PI * (0.08f + t * 0.88f)),
                    t => Mix(Hex(0x4F9A3F), Hex(0xA4D860), t), 2, 0.2f);
            }
        }
        return it.Warm().Stirred().SeenFrom(Eyes);
    }

    /// <summary>The flowers of the horse that lives here.</summary>
    public static Shape Blossoms(Breed horse, int vine)
    {
        var it = new Shape();
        for (int i = 0; i < 15; i++)
            it.Mark(horse, Bend(vines[vine], (i + 0.5f) / 15) + V(0, 0, -0.08f), 0.16f * (0.8f + 0.4f * Hash(i + 2)), V(Hash(i) - 0.5f, 0.3f, -1));
        return it.Stirred().SeenFrom(Eyes);
    }

    /// <summary>The rug's fields: the horse's colour, and what lies between.</summary>
    public static Shape Rug(bool isOwn)
    {
        Vector3 cream = Hex(0xFFF0DC), teal = Hex(0x4FB8B0);
        var it = new Shape { Gloss = 0 };
        if (isOwn)
        {
            it.Dome(V(0, 0.020f, 0.3f), V(2.1f, 0, 0) * 0.30f, V(0, 0, 1.5f) * 0.30f, 0.001f, [(1, new(0.95f), new(0.95f))], 40);
            const int sides = 60;
            for (int i = 0; i <= sides; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
                foreach (float r in (float[])[0.70f, 0.90f]) it.Add(V(cos * 2.1f * r, 0.020f, 0.3f + sin * 1.5f * r), Vector3.UnitY, new(0.95f));
            }
            int first = it.Corners.Count - 2 * (sides + 1);
            for (int i = 0; i < sides; i++) it.Quad(first + 2 * i, first + 2 * i + 1, first + 2 * i + 3, first + 2 * i + 2);
        }
        else it.Dome(V(0, 0.012f, 0.3f), V(2.1f, 0, 0), V(0, 0, 1.5f), 0.001f, [(0.36f, cream, cream), (0.64f, teal, teal), (1, cream, cream)], 40);
        return it.Skyward(1);
    }
}
