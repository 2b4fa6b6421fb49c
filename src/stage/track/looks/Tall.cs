using static Velmora.Stage.Trim;

namespace Velmora.Stage;

/// <summary>Things to ride round: they stand, far taller than a horse can jump, and most of them have a face.</summary>
static class Tall
{
    /// <summary>One stone on its end, as each country makes them.</summary>
    public static Shape Rock(Dress d)
    {
        if (d == Dress.Tundra) return Ice();
        if (d == Dress.Jungle) return Head(d);
        Vector3 stone = Hex(d.Stone);
        var clay = new Clay { Blend = 0.16f, Gloss = 0.08f, Ink = stone };
        if (d == Dress.Desert)
        {
            foreach (var (y, r, h) in ((float, float, float)[])[(0.25f, 0.86f, 0.36f),
                (0.85f, 0.66f, 0.34f), (1.35f, 0.74f, 0.22f), (1.80f, 0.54f, 0.34f), (2.32f, 0.76f, 0.24f)])
                clay.Egg(V(0.05f * MathF.Sin(y * 3), y, 0), V(r, h + 0.08f, r * 0.62f));
            clay.Paint((p, old) => Mix(Hex(0xB8452F), Hex(0xFFC08A), 0.5f + 0.5f * MathF.Sin(p.Y * 8.5f + Noise(p.X * 2, p.Z * 2) * 1.5f)));
            return clay.Build(0.21f, 1, 0.2f).Cover(d.Cover, 0.8f, 1.1f)
                .Blossom(V(-0.5f, 0.52f, -0.50f), 0.20f, d.Petal, d.Heart, 6).Blossom(V(0.44f, 0.30f, -0.58f), 0.15f, 0xFFC83C, d.Heart, 6)
                .Eyes(V(0.02f, 1.78f, -0.50f), 0.20f, 0.10f, isAsleep: true).Smile(V(0.02f, 1.60f, -0.52f), 0.11f);
        }
        clay.Box(V(0, 0.5f, 0), V(0.86f, 0.62f, 0.50f), 0.26f, Turn(0.05f, 0.1f, 0.05f))
            .Box(V(-0.06f, 1.35f, 0), V(0.66f, 0.74f, 0.42f), 0.26f, Turn(0, -0.12f, -0.08f))
            .Box(V(0.08f, 2.05f, 0), V(0.44f, 0.46f, 0.34f), 0.24f, Turn(0, 0.2f, 0.14f));
        var shape = clay.Build(0.23f, 1, 0.2f);
        shape.Each((ref Corner c) => c.Ink *= 0.90f + 0.2f * Noise(c.Place.X * 2, c.Place.Y * 2, c.Place.Z * 2)).Cover(d.Cover, 0.22f, 0.55f);
        if (d == Dress.Woods)
        {
            shape.Join(Plants.Mushroom(0xF0586A, 0xFFF6E6, 0.2f, 8), At(-0.72f, 0, -0.44f, 0.55f));
            shape.Join(Plants.Fern(6, d.Low, d.Top, 0.5f, 6), At(0.05f, 2.42f, 0));
        }
        else for (int i = 0; i < 9; i++)                       // a crown of flowers
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 9);
            shape.Blossom(V(0.08f + sin * 0.42f, 2.36f + 0.05f * cos, cos * 0.32f), 0.17f, i % 3 == 0 ? 0xFFC83C : i % 3 == 1 ? d.Petal : 0xFFF4FA, d.Heart);
        }
        return shape.Eyes(V(-0.02f, 1.48f, -0.47f), 0.22f, 0.12f, isAsleep: true).Smile(V(-0.02f, 1.22f, -0.50f), 0.14f);
    }

    static Shape Ice()
    {
        var shape = new Shape { Gloss = 0.8f, Glow = 0.10f };
        foreach (var (x, z, length, r, lean, turn) in ((float, float, float, float, float, float)[])
            [(0, 0, 2.7f, 0.46f, 0.05f, 0), (-0.52f, -0.06f, 1.9f, 0.30f, -0.24f, 1), (0.50f, -0.04f, 2.1f, 0.33f, 0.22f, 2),
                (-0.24f, -0.30f, 1.2f, 0.24f, -0.1f, 3), (0.30f, -0.32f, 1.0f, 0.22f, 0.2f, 4),
                (-0.72f, -0.1f, 0.9f, 0.19f, -0.22f, 5), (0.74f, -0.1f, 0.8f, 0.17f, 0.22f, 6)])
            shape.Loft([V(x, -0.2f, z), V(x + lean * 0.5f, length * 0.4f, z), V(x + lean * 0.9f, length * 0.78f, z),
                V(x + lean * 1.1f, length, z)], t => r * (t < 0.74f ? 0.86f + 0.22f * t : (1 - t) * 3.9f),
                t => Mix(Hex(0x2E52CE), Hex(0xC0F6FF), Smooth(0, 1, t)), 4, 6, open0: 0.6f);
        return shape;
    }

    // An old stone face, fast asleep.
    static Shape Head(Dress d)
    {
        var clay = new Clay { Blend = 0.07f, Gloss = 0.06f, Ink = Hex(0xBCC8AE) };
        clay.Box(V(0, 1.10f, 0), V(0.86f, 1.25f, 0.46f), 0.24f).Box(V(0, 1.78f, -0.38f), V(0.68f, 0.17f, 0.2f), 0.09f)
            .Box(V(0, 0.12f, 0), V(0.98f, 0.2f, 0.52f), 0.1f);
        clay.Ink = Hex(0xA4B498);
        clay.Box(V(0, 1.18f, -0.46f), V(0.18f, 0.40f, 0.16f), 0.08f).Egg(V(-0.9f, 1.3f, 0), V(0.16f, 0.34f, 0.2f)).Egg(V(0.9f, 1.3f, 0), V(0.16f, 0.34f, 0.2f));
        return clay.Build(0.225f, 1.1f, 0.12f).Cover(d.Cover, 0.2f, 0.55f)
            .Eyes(V(0, 1.44f, -0.50f), 0.43f, 0.18f, isAsleep: true).Smile(V(0, 0.56f, -0.52f), 0.28f)
            .Join(Plants.Fern(2, d.Low, d.Top, 0.75f, 7), At(0, 2.28f, 0))
            .Blossom(V(-0.52f, 2.18f, -0.42f), 0.22f, d.Petal, d.Heart).Blossom(V(-0.76f, 1.96f, -0.40f), 0.15f, 0xB48AF8, d.Heart);
    }

    /// <summary>Two lanes of rock, bluer than one that stands.</summary>
    public static Shape Boulder(Dress d)
    {
        Vector3 stone = Mix(Hex(d.Stone), Hex(0x5A78F0), 0.4f);
        var clay = new Clay { Blend = 0.2f, Gloss = d == Dress.Tundra ? 0.4f : 0.06f, Ink = stone };
        clay.Egg(V(-1.15f, 0.85f, 0), V(1.15f, 1.15f, 0.52f), Turn(0, 0.1f, 0.12f))
            .Egg(V(1.0f, 1.05f, 0.02f), V(1.28f, 1.35f, 0.54f), Turn(0, -0.08f, -0.1f)).Egg(V(0.02f, 0.4f, -0.1f), V(0.9f, 0.62f, 0.50f))
            .Egg(V(1.95f, 0.3f, -0.08f), V(0.38f, 0.42f, 0.4f)).Egg(V(-1.95f, 0.26f, -0.06f), V(0.36f, 0.40f, 0.4f));
        clay.Bump = p => 0.05f * MathF.Sin(p.X * 2.6f + p.Y * 1.8f) + 0.03f * MathF.Sin(p.Y * 5 + p.X * 3);
        if (d == Dress.Desert) clay.Paint((p, old) => Mix(Hex(0xBC4A32), Hex(0xFFB47C), 0.5f + 0.5f * MathF.Sin(p.Y * 7 + Noise(p.X, p.Z) * 2)));
        var shape = clay.Build(0.345f, 1, 0.3f)
            .Each((ref Corner c) => c.Ink *= 0.88f + 0.24f * Noise(c.Place.X * 1.6f, c.Place.Y * 1.6f, c.Place.Z * 1.6f))
            .Cover(d.Cover, d == Dress.Desert ? 0.7f : 0.2f, d == Dress.Desert ? 1.1f : 0.5f);
        shape.Eyes(V(1.0f, 1.30f, -0.52f), 0.30f, 0.15f, isAsleep: true).Smile(V(1.0f, 0.98f, -0.56f), 0.18f)
            .Eyes(V(-1.15f, 0.98f, -0.50f), 0.24f, 0.12f, isAsleep: true).Smile(V(-1.15f, 0.72f, -0.54f), 0.13f);
        if (d == Dress.Tundra)
            return shape.Join(Rocks.Crystal(4, 0x4E86F2, 0xD8FFFF), At(-0.1f, 0.1f, -0.42f, 0.34f))
                .Join(Rocks.Crystal(7, 0x4E86F2, 0xD8FFFF), At(-2.1f, 0.1f, -0.2f, 0.3f));
        foreach (var (x, size) in ((float, float)[])[(-1.8f, 0.4f), (-0.15f, 0.5f), (1.8f, 0.42f)])
            shape.Join(Plants.Fern((int)(x * 3) + 12, d.Low, d.Top, size, 6), At(x, 0, -0.50f));
        for (int i = 0; i < 6; i++)
            shape.Blossom(V(-0.55f + i * 0.24f, 0.86f - 0.10f * MathF.Abs(i - 2.5f), -0.58f), 0.14f, i % 2 == 0 ? d.Petal : 0xFFF6EE, d.Heart);
        return shape;
    }

    /// <summary>A trunk as broad as its lane with roots along the road; its crown leans back, so that the road stays in sight.</summary>
    public static Shape BigTree(Dress d)
    {
        Vector3 wood = Hex(d.Wood);
        var clay = new Clay { Blend = 0.26f, Gloss = 0.04f, Ink = wood };
        clay.Limb(V(0, 0, 0), V(0.05f, 3.0f, 0.1f), 0.70f, 0.46f);
        foreach (var (x, z) in ((float, float)[])[(0.4f, -0.6f), (-0.4f, -0.6f), (0.7f, 0.1f), (-0.7f, 0.1f)])
            clay.Limb(V(x * 0.5f, 0.7f, z * 0.4f), V(x, 0.05f, z), 0.32f, 0.26f);
        clay.Bump = p => 0.035f * MathF.Sin(MathF.Atan2(p.X, p.Z) * 9 + p.Y * 0.8f);
        clay.Paint((p, old) => old * (0.84f + 0.3f * Noise(p.X * 2.2f, p.Y * 0.9f, p.Z * 2.2f)));
        var shape = clay.Build(0.36f, 1, 0.24f);
        foreach (var (x, z, r) in ((float, float, float)[])[(0.62f, -1.9f, 0.25f),
            (-0.66f, -1.55f, 0.23f), (0.1f, 1.9f, 0.24f), (0.98f, -0.4f, 0.21f), (-0.98f, -0.2f, 0.21f)])
            shape.Loft([V(x * 0.2f, 0.85f, z * 0.18f), V(x * 0.6f, 0.42f, z * 0.45f), V(x * 0.92f, 0.16f, z * 0.75f), V(x, -0.1f, z)],
                t => r * (1.15f - 0.75f * t), t => wood * (0.95f - 0.15f * t), 5, 6);
        shape.Cover(d.Cover, 0.45f, 0.85f);
        if (d == Dress.Tundra) Boughs(shape, d);
        else
        {
            var crown = new Clay { Blend = 0.2f, Gloss = 0, Sway = 0.2f, Ink = Hex(d.Top) };
            for (int i = 0; i < 6; i++)
            {
                var (sin, cos) = MathF.SinCos(i * 1.05f);
                crown.Egg(V(sin * 0.54f, 3.45f + 0.3f * (i % 2), 0.2f + cos * 0.75f), new Vector3(0.52f, 0.54f, 0.62f));
            }
            crown.Egg(V(0, 4.0f, 0.2f), V(0.85f, 0.6f, 0.8f));
            bool isPink = d == Dress.Woods;
            var leaves = crown.Build(0.37f, 1, 0.2f).Foliage(isPink ? 0xC0568E : d.Low, isPink ? 0xFFC4DE : d.Top, 3, 4.6f);
            if (d == Dress.Fields)                             // apples hang where the rider sees them
                foreach (var c in leaves.Corners.Where((c, i) => i % 3 == 0 && c.Normal.Z < -0.5f))
                    shape.Dome(c.Place + c.Normal * 0.05f, V(0.12f, 0, 0), V(0, 0.12f, 0), 0.1f, [(1, Hex(0xFF6A5A), Hex(0xD8303A))], 8);
            shape.Join(leaves.Fluff(235, 0.25f, 1.4f, 2, 0.7f, 0.5f));
        }
        Window(shape, V(0.02f, 1.55f, -0.64f));
        return shape;
    }

    // Someone small lives here.
    static void Window(Shape shape, Vector3 at)
    {
        var frame = Hex(0x6A4230);
        shape.Dome(at, V(0.27f, 0, 0), V(0, 0.34f, 0), 0.08f, [(0.76f, frame * 0.4f, frame * 0.4f), (1, frame * 1.5f, frame * 1.1f)], 12);
        shape.Glow = 1;
        shape.Dome(at + V(0, 0, -0.085f), V(0.18f, 0, 0), V(0, 0.24f, 0), 0.03f, [(0.6f, Hex(0xFFF8C0), Hex(0xFFE88A)), (1, Hex(0xFFD45A), Hex(0xFFA83C))], 10);
        shape.Glow = 0;
    }

    // Skirts of fir under snow.
    static void Boughs(Shape shape, Dress d)
    {
        for (int i = 0; i < 3; i++)
        {
            float y = 2.35f + i * 0.72f, r = 1.12f - i * 0.30f;
            shape.Lathe(V(0.04f, y, 0.1f), [(r * 0.4f, 0.12f, Hex(d.Low) * 0.6f), (r, -0.16f, Hex(d.Low)),
                (r * 0.96f, 0.02f, Hex(0x6A98C8)), (r * 0.72f, 0.28f, Hex(d.Cover)), (0.02f, 1.0f, Hex(d.Cover))], 11, 0.10f);
        }
    }

    static void Column(Shape shape, Dress d, Vector3 at, float h, float r, int sides)
    {
        Vector3 deep = Hex(0x3E8A62), light = Hex(0xA8DA82);
        int first = shape.Corners.Count;
        shape.Loft([at - V(0, 0.2f, 0), at + V(0.02f, h * 0.5f, 0), at + V(0, h * 0.9f, 0), at + V(0, h, 0)],
            t => r * MathF.Sqrt(MathF.Max(0.01f, 1 - MathF.Pow(t, 12))) * (0.95f + 0.08f * MathF.Sin(t * 3)),
            t => Mix(deep, light, 0.25f + t * 0.6f), 9, sides * 2);
        for (int i = first; i < shape.Corners.Count; i++)                  // every other line is a groove
        {
            if ((i - first) % 2 == 0) continue;
            var c = shape.Corners[i];
            var axis = V(at.X, c.Place.Y, at.Z);
            shape.Corners[i] = c with { Place = axis + (c.Place - axis) * 0.84f, Ink = c.Ink * 0.72f };
        }
        shape.Blossom(at + V(0, h + 0.02f, 0), r * 0.75f, d.Petal, d.Heart, 7, 0.35f, V(0, 1, -0.5f))
            .Blossom(at + V(-r * 0.55f, h * 0.96f, -r * 0.3f), r * 0.45f, 0xFFB8D8, d.Heart, 6, 0.35f, V(-0.3f, 0.8f, -0.6f));
    }

    static void Arm(Shape shape, Dress d, Vector3 at, int side, float up, float r)
    {
        Vector3 deep = Hex(0x4A9A68), light = Hex(0xB0DE8A), tip = at + V(side * 0.46f, up, 0);
        shape.Loft([at, at + V(side * 0.38f, 0.05f, 0), at + V(side * 0.48f, up * 0.5f, 0), tip],
            t => r * MathF.Min(1, 1.08f - MathF.Pow(t, 9)), t => Mix(deep, light, t), 7, 8);
        shape.Blossom(tip, r * 0.9f, d.Petal, d.Heart, 6, 0.35f, V(0, 0.9f, -0.6f));
    }

    public static Shape Cactus(Dress d)
    {
        var shape = new Shape { Gloss = 0.12f };
        Column(shape, d, default, 2.7f, 0.46f, 9);
        Arm(shape, d, V(0.30f, 0.95f, 0), 1, 0.95f, 0.21f);
        Arm(shape, d, V(-0.30f, 1.25f, 0), -1, 0.80f, 0.19f);
        return shape.Eyes(V(0, 1.72f, -0.44f), 0.16f, 0.105f).Smile(V(0, 1.48f, -0.46f), 0.12f);
    }

    /// <summary>An oak that has seen everything and is friendly all the same.</summary>
    public static Shape OldOak(Dress d)
    {
        var clay = new Clay { Blend = 0.2f, Gloss = 0.04f, Ink = Hex(0x8A6248), Bump = p => 0.03f * MathF.Sin(MathF.Atan2(p.X, p.Z) * 8 + p.Y) };
        clay.Limb(V(0, 0.1f, 0), V(0, 1.9f, 0), 0.62f, 0.50f).Limb(V(0.2f, 1.7f, 0), V(0.78f, 2.5f, 0.05f), 0.22f, 0.12f)
            .Limb(V(-0.2f, 1.8f, 0), V(-0.72f, 2.4f, 0.05f), 0.2f, 0.11f);
        foreach (var (x, z) in ((float, float)[])[(-0.92f, -0.2f), (0.94f, -0.15f), (0.35f, -0.44f), (-0.3f, -0.44f)])
            clay.Limb(V(x * 0.4f, 0.35f, z * 0.4f), V(x, 0.02f, z), 0.24f, 0.10f);
        clay.Ink = Hex(0xA67C5C);
        clay.Egg(V(0, 1.15f, -0.56f), V(0.11f, 0.15f, 0.13f));                     // his nose
        var shape = clay.Build(0.225f, 1, 0.16f).Cover(d.Cover, 0.4f, 0.75f);
        var crown = new Clay { Blend = 0.2f, Gloss = 0, Sway = 0.15f, Ink = Hex(d.Top) };
        foreach (var (x, y, r) in ((float, float, float)[])[(0, 2.75f, 0.68f),
            (0.58f, 2.62f, 0.46f), (-0.58f, 2.55f, 0.46f), (0.32f, 3.15f, 0.46f), (-0.35f, 3.1f, 0.46f)])
            crown.Egg(V(x, y, 0.08f), V(r, r * 0.82f, r * 0.72f));
        shape.Join(crown.Build(0.42f, 1, 0.2f).Foliage(d.Low, d.Top, 2.1f, 3.6f).Fluff(170, 0.25f, 1.3f, 4, 0.7f, 0.5f));
        foreach (int side in (int[])[-1, 1])
            shape.Loft([V(side * 0.10f, 1.56f, -0.55f), V(side * 0.24f, 1.62f, -0.55f), V(side * 0.40f, 1.52f, -0.48f)],
                t => 0.055f * (1.1f - t * 0.5f), _ => Hex(0x6FA04A), 3, 5);
        return shape.Eyes(V(0, 1.42f, -0.54f), 0.22f, 0.12f).Smile(V(0, 0.88f, -0.63f), 0.18f);
    }

    /// <summary>Home of busy people.</summary>
    public static Shape Beehive(Dress d)
    {
        var shape = new Shape { Gloss = 0.1f };
        Vector3 honey = Hex(0xFFC04A), deep = Hex(0xD8882E), wood = Hex(0xB88458);
        foreach (var (x, z) in ((float, float)[])[(-0.5f, -0.28f), (0.5f, -0.28f), (-0.5f, 0.28f), (0.5f, 0.28f)])
            shape.Stick(V(x * 1.25f, -0.1f, z), V(x, 0.85f, z), 0.10f, 0x9A6A44, 0.8f, 5, 0, hasEnds: false);
        shape.Lathe(V(0, 0.80f, 0), [(0.2f, 0, wood * 0.6f), (0.90f, 0, wood * 0.8f), (0.92f, 0.10f, wood), (0.4f, 0.12f, wood * 1.1f)], 14, 0, 0.62f);
        var rows = new List<(float, float, Vector3)>();
        for (int i = 0; i < 6; i++)
        {
            float r = 0.80f * MathF.Sqrt(1 - MathF.Pow(i / 6.2f, 2.4f));
            rows.AddRange([(r * 0.90f, i * 0.27f, deep), (r, i * 0.27f + 0.13f, honey)]);
        }
        rows.Add((0, 1.68f, honey));
        shape.Lathe(V(0, 0.90f, 0), [.. rows], 12, 0, 0.66f);
        shape.Dome(V(0, 1.20f, -0.53f), V(0.17f, 0, 0), V(0, 0.19f, 0), 0.03f, [(0.78f, Hex(0x4A2A28), Hex(0x4A2A28)), (1, deep * 0.8f, deep * 0.8f)], 10);
        foreach (var (x, y, z, size) in ((float, float, float, float)[])[(-0.78f, 1.75f, -0.40f, 0.13f),
            (0.72f, 2.1f, -0.34f, 0.12f), (0.52f, 1.25f, -0.60f, 0.10f)])
            Bee(shape, V(x, y, z), size);
        return shape.Eyes(V(0, 1.78f, -0.50f), 0.19f, 0.11f).Smile(V(0, 1.54f, -0.53f), 0.13f)
            .Blossom(V(-0.62f, 0.98f, -0.52f), 0.17f, d.Petal, d.Heart).Blossom(V(0.66f, 0.98f, -0.50f), 0.15f, 0xFFF4FA, d.Heart);
    }

    static void Bee(Shape shape, Vector3 at, float size)
    {
        Vector3 yellow = Hex(0xFFD23C), dark = Hex(0x4A2A38);
        shape.Lathe(at - V(0, size, 0), [(0, 0, dark), (size * 0.7f, size * 0.4f, yellow), (size * 0.8f, size * 0.8f, dark),
            (size * 0.8f, size * 1.1f, yellow), (size * 0.6f, size * 1.6f, dark), (0, size * 2, dark)], 6);
        shape.Glow = 0.5f;
        foreach (int side in (int[])[-1, 1])
            shape.Leaf([at, at + V(side * size * 1.1f, size * 0.7f, 0), at + V(side * size * 1.8f, size * 0.5f, 0)],
                Vector3.UnitY, t => size * 0.55f * MathF.Sin(0.5f + t * 2.3f), _ => Hex(0xE8FAFF), 2, 0.1f, 0.5f, 1);
        shape.Glow = 0;
    }

    public static Shape Snowman(Dress d)
    {
        var clay = new Clay { Blend = 0.07f, Gloss = 0.2f, Ink = Vector3.One };
        clay.Egg(V(0, 0.62f, 0), V(0.86f, 0.72f, 0.48f)).Egg(V(0, 1.52f, 0), V(0.62f, 0.54f, 0.44f)).Egg(V(0, 2.22f, 0), V(0.44f, 0.42f, 0.40f));
        var shape = clay.Build(0.255f, 0.9f, 0.2f)
            .Each((ref Corner c) => c.Ink = Mix(Hex(0x98AEEE), Hex(0xFFFFFF), 0.3f + 0.5f * Smooth(-0.5f, 0.6f, c.Normal.Y) + 0.2f * c.Open));
        Vector3 red = Hex(0xF0506A), dark = Hex(0x3A2A58);
        shape.Lathe(V(0, 1.86f, 0), [(0.40f, 0, red * 0.75f), (0.52f, 0.05f, red), (0.50f, 0.16f, red * 1.1f), (0.36f, 0.2f, red)], 10, 0, 0.9f);
        shape.Leaf([V(0.26f, 1.95f, -0.40f), V(0.33f, 1.60f, -0.52f), V(0.40f, 1.25f, -0.50f)],
            Vector3.UnitX, _ => 0.12f, t => red * (1.1f - 0.3f * t), 3, 0.05f, 0, 0.3f);
        shape.Loft([V(0, 2.18f, -0.38f), V(0.01f, 2.18f, -0.56f), V(0.03f, 2.15f, -0.74f)],
            t => 0.075f * (1.05f - t), t => Mix(Hex(0xFF7A2E), Hex(0xFFB45A), t), 3, 6);
        foreach (float y in (float[])[1.66f, 1.42f, 0.92f])
            shape.Dome(V(0, y, y > 1.2f ? -0.45f : -0.49f), V(0.07f, 0, 0), V(0, 0.07f, 0), 0.05f, [(1, dark, dark)], 8);
        foreach (int side in (int[])[-1, 1])
        {
            shape.Stick(V(side * 0.52f, 1.62f, -0.05f), V(side * 1.0f, 1.98f, -0.12f), 0.055f, d.Wood, 0.6f, 4, hasEnds: false)
                .Stick(V(side * 0.84f, 1.86f, -0.1f), V(side * 0.80f, 2.10f, -0.14f), 0.035f, d.Wood, 0.6f, 4, hasEnds: false);
        }
        return shape.Eyes(V(0, 2.34f, -0.37f), 0.15f, 0.085f).Smile(V(0, 2.02f, -0.41f), 0.12f);
    }

    /// <summary>The snowman loses it when he is run into.</summary>
    public static Shape Hat(Dress d)
    {
        Vector3 red = Hex(0xF0506A), dark = Hex(0x3A2A58);
        return new Shape { Gloss = 0.2f }.Lathe(V(0, 2.50f, 0), [(0.46f, 0, dark * 1.3f), (0.60f, 0.02f, dark * 1.5f),
            (0.58f, 0.07f, dark * 1.8f), (0.37f, 0.08f, red), (0.36f, 0.17f, red),
            (0.36f, 0.18f, dark * 1.6f), (0.38f, 0.48f, dark * 2), (0, 0.50f, dark * 2.2f)], 11, 0, 0.9f);
    }

    /// <summary>Three carved fellows, one on the other's shoulders.</summary>
    public static Shape Totem(Dress d)
    {
        var shape = new Shape { Gloss = 0.12f };
        int[] inks = [0x3FA88A, 0xF0A03C, 0xD8506A];
        for (int i = 0; i < 3; i++)
        {
            float y = i * 0.92f - 0.05f;
            Vector3 ink = Hex(inks[i]);
            var head = new Clay { Blend = 0.05f, Gloss = 0.12f, Ink = ink };
            head.Box(V(0, y + 0.46f, 0), V(0.64f - i * 0.05f, 0.44f, 0.44f), 0.14f);
            head.Ink = Mix(ink, Vector3.One, 0.35f);
            head.Box(V(0, y + 0.36f, -0.46f), V(0.11f, 0.15f, 0.10f), 0.05f);
            shape.Join(head.Build(0.33f, 1, 0.1f));
            shape.Lathe(V(0, y + 0.86f, 0), [(0.5f, 0, Hex(0xFFF0C8) * 0.8f), (0.60f, 0.03f, Hex(0xFFF0C8)), (0.5f, 0.10f, Hex(0xFFE0A0))], 10, 0, 0.75f);
            shape.Eyes(V(0, y + 0.58f, -0.45f), 0.24f, i == 1 ? 0.13f : 0.115f, isAsleep: i == 0).Smile(V(0, y + 0.17f, -0.46f), 0.17f, 0x5A2A40);
        }
        foreach (int side in (int[])[-1, 1])                                       // the middle one has wings
            for (int k = 0; k < 3; k++)
                shape.Leaf([V(side * 0.5f, 1.30f, 0.05f), V(side * (0.85f - k * 0.08f), 1.58f - k * 0.24f, 0.02f),
                    V(side * (1.05f - k * 0.1f), 1.72f - k * 0.36f, 0)], Vector3.UnitY, t => 0.15f * MathF.Sin(0.6f + t * 2.2f),
                    t => Mix(Hex(k == 1 ? 0xFFE08A : 0xF0603C), Hex(0xFFF4D0), t * 0.4f), 3, 0.1f);
        for (int i = 0; i < 5; i++)
            shape.Leaf([V(0, 2.75f, 0.05f), V(-0.5f + i * 0.25f, 3.02f, 0.05f), V(-0.72f + i * 0.36f, 3.2f - 0.08f * MathF.Abs(i - 2), 0)],
                V(0.3f, 0, 1), t => 0.13f * MathF.Sin(0.5f + t * 2.3f),
                t => Mix(Hex(i % 2 == 0 ? 0x4CC0B4 : 0xFF6288), Hex(0xFFF4D0), t * 0.5f), 3, 0.3f, 0, 0.3f);
        return shape;
    }

    /// <summary>A thin tree that has leaned too long. It falls as a whole: its foot is its pivot.</summary>
    public static Shape LeaningTree(Dress d)
    {
        var shape = new Shape { Gloss = 0.04f };
        Vector3 wood = Hex(d.Wood);
        shape.Loft([V(0, -0.3f, 0), V(0.05f, 0.9f, 0), V(0.02f, 1.9f, 0), V(0.08f, 2.6f, 0)],
            t => 0.34f * (1 - 0.5f * t) + 0.16f * MathF.Exp(-t * 9), t => wood * (0.8f + 0.35f * t), 7, 9);
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
            shape.Loft([V(sin * 0.05f, 0.42f, cos * 0.05f), V(sin * 0.5f, 0.15f, cos * 0.5f), V(sin * 0.95f, -0.12f, cos * 0.95f)],
                t => 0.17f * (1.1f - t), t => wood * (0.9f - 0.25f * t), 3, 5);
        }
        if (d == Dress.Tundra)
        {
            for (int i = 0; i < 3; i++)
                shape.Lathe(V(0.06f, 1.35f + i * 0.55f, 0), [(0.2f, 0.1f, Hex(d.Low) * 0.6f), (0.80f - i * 0.2f, -0.12f, Hex(d.Low)),
                    (0.74f - i * 0.2f, 0.02f, Hex(0x6A98C8)), (0.5f - i * 0.12f, 0.22f, Hex(d.Cover)), (0.02f, 0.74f, Hex(d.Cover))], 10, 0.1f);
            return shape.Eyes(V(0.03f, 0.98f, -0.27f), 0.11f, 0.08f);
        }
        var crown = new Clay { Blend = 0.3f, Gloss = 0, Sway = 0.2f, Ink = Hex(d.Top) };
        foreach (var (x, y, r) in ((float, float, float)[])[(0.05f, 2.6f, 0.62f), (0.5f, 2.4f, 0.42f), (-0.45f, 2.4f, 0.42f), (0.05f, 3.05f, 0.42f)])
            crown.Egg(V(x, y, 0), V(r, r * 0.85f, r * 0.8f));
        shape.Join(crown.Wrap(V(0.03f, 2.6f, 0), 20, 11, 1, 0.2f).Foliage(d.Low, d.Top, 2, 3.4f).Fluff(170, 0.23f, 1.3f, 4, 0.7f, 0.5f, lowest: -0.15f));
        return shape.Eyes(V(0.03f, 1.30f, -0.25f), 0.12f, 0.09f).Smile(V(0.03f, 1.06f, -0.27f), 0.08f);
    }

    /// <summary>A bare tree with a copper star: lightning loves it.</summary>
    public static Shape StormTree(Dress d)
    {
        var shape = new Shape { Gloss = 0.08f };
        var wood = Mix(Hex(d.Wood), Hex(0x6A5A8A), 0.5f);
        void Bough(Vector3 a, Vector3 b, Vector3 c, float r) => shape.Loft([a, b, c], t => r * (1.08f - t), t => wood * (0.8f + 0.5f * t), 5, 7);
        shape.Loft([V(0, -0.3f, 0), V(0.04f, 0.9f, 0), V(-0.05f, 1.8f, 0), V(0.04f, 2.7f, 0)],
            t => 0.42f * (1 - 0.72f * t) + 0.2f * MathF.Exp(-t * 9), t => wood * (0.78f + 0.4f * t), 7, 9);
        Bough(V(0, 1.35f, 0), V(0.55f, 1.75f, 0), V(0.85f, 2.45f, 0.05f), 0.17f);
        Bough(V(0, 1.55f, 0), V(-0.55f, 1.9f, 0), V(-0.88f, 2.5f, -0.05f), 0.16f);
        Bough(V(0.5f, 1.7f, 0), V(0.85f, 1.75f, -0.05f), V(1.0f, 2.05f, 0), 0.09f);
        Bough(V(-0.5f, 1.85f, 0), V(-0.82f, 1.8f, 0), V(-1.02f, 2.0f, 0), 0.09f);
        foreach (float x in (float[])[-0.6f, 0.62f]) Bough(V(x * 0.3f, 0.4f, -0.1f), V(x * 0.8f, 0.14f, -0.2f), V(x * 1.5f, -0.05f, -0.25f), 0.2f);
        shape.Glow = 0.7f;
        shape.Blossom(V(0.04f, 2.86f, -0.05f), 0.34f, 0xFFC04A, 0xFFFBE0, 5, 0.7f, V(0, 0.1f, -1));
        shape.Glow = 0;
        return shape.Eyes(V(0, 1.12f, -0.31f), 0.14f, 0.10f).Smile(V(0, 0.86f, -0.35f), 0.08f);
    }

    /// <summary>A piece of a star, still warm.</summary>
    public static Shape StarRock(Dress d)
    {
        var clay = new Clay { Blend = 0.14f, Gloss = 0.5f, Ink = Hex(0x5A4A9A) };
        clay.Egg(V(0, 0.85f, 0), V(0.82f, 0.95f, 0.46f), Turn(0, 0, 0.3f))
            .Egg(V(0.34f, 1.55f, 0), V(0.46f, 0.56f, 0.38f)).Egg(V(-0.42f, 0.42f, -0.05f), V(0.5f, 0.45f, 0.42f));
        clay.Bump = p => 0.05f * MathF.Sin(p.X * 5) * MathF.Sin(p.Y * 4);
        var shape = clay.Build(0.2f, 1, 0.2f).Each((ref Corner c) =>
        {
            c.Ink = Mix(Hex(0x5A48A8), Hex(0xB4A4FF), Smooth(0.2f, 2, c.Place.Y + 0.3f * Noise(c.Place.X * 3, c.Place.Y * 3, c.Place.Z * 3)));
        });
        shape.Glow = 0.8f;
        for (int i = 0; i < 9; i++)      // a wreath of stars round the face
        {
            var (sin, cos) = MathF.SinCos(i * 0.70f + 0.3f);
            shape.Blossom(V(sin * (0.50f + 0.08f * Hash(i)), 1.0f + cos * (0.50f + 0.12f * Hash(i + 9)), -0.50f),
                0.07f + 0.08f * Hash(i + 4), 0xFFD25A, 0xFFFFF0, 4, 0.9f, V(0, 0.1f, -1));
        }
        foreach (var (x, y, length, lean) in ((float, float, float, float)[])[(0.35f, 1.9f, 0.75f, 0.1f),
            (-0.35f, 1.5f, 0.6f, -0.5f), (0.72f, 1.4f, 0.5f, 0.6f), (-0.78f, 0.7f, 0.45f, -0.6f)])
            shape.Loft([V(x, y, 0), V(x + lean * length * 0.5f, y + length * 0.55f, -0.05f), V(x + lean * length, y + length, -0.08f)],
                t => 0.16f * (1.05f - t), t => Mix(Hex(0xFFC04A), Hex(0xFFFBE0), t), 2, 5);
        shape.Glow = 0;
        return shape.Eyes(V(0, 1.15f, -0.52f), 0.20f, 0.11f).Smile(V(0, 0.88f, -0.54f), 0.12f);
    }
}
