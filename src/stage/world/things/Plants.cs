namespace Velmora.Stage;

/// <summary>Small green things. On a software renderer one patch of many blades is much cheaper than many tufts.</summary>
static class Plants
{
    /// <summary>Blades of grass; apart &gt; 0 spreads them in four tufts that far from the middle.</summary>
    public static Shape Grass(int seed, int low, int tip, float height = 0.55f, int blades = 7, float wide = 0.045f, float apart = 0)
    {
        var shape = new Shape { Gloss = 0 };
        Vector3 foot = Hex(low), light = Hex(tip);
        for (int i = 0; i < blades; i++)
        {
            int tuft = i % 4;
            float length = height * (0.7f + 0.6f * Hash(seed + i)) * (1 + 0.4f * apart * (Hash(tuft + seed) - 0.5f)), out0 = 0.05f + 0.12f * Hash(seed + i + 9);
            var (sin, cos) = MathF.SinCos(i * 2.4f + seed);
            var (ts, tc) = MathF.SinCos(tuft * 1.7f + seed);
            Vector3 lean = V(sin, 0, cos), side = V(cos, 0, -sin) * wide, at = V(ts, 0, tc) * apart * (0.5f + 0.7f * Hash(tuft + seed + 3)) + lean * out0;
            shape.Triangle(shape.Add(at - side, Vector3.UnitY, foot, 0.8f, 0),
                shape.Add(at + lean * length * 0.45f + V(0, length, 0), Vector3.UnitY, light, 1, 0.5f),
                shape.Add(at + side, Vector3.UnitY, foot, 0.8f, 0));
        }
        return shape;
    }

    /// <summary>A handful of flowers on stalks, their faces toward the rider: flat ones would vanish from the saddle. Red and pink ones are daisies,
    /// because round petals in these colours lie on the road, to be gathered.</summary>
    public static Shape Flowers(int seed, int petal, int heart, int count = 6, float height = 0.5f, float size = 0.17f, float apart = 0.10f,
        bool isFar = false, bool isDaisy = false)
    {
        var shape = new Shape { Gloss = 0 };
        Vector3 ink = Hex(petal), middle = Hex(heart);
        Vector3 throat = Mix(ink, ink * ink, 0.70f) * 0.80f, side = Mix(ink, ink * ink, 0.35f) * 0.90f;      // fuller, not only darker: yellow would be brass
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f + seed);
            float away = 0.12f + apart * i, z = size * (0.8f + 0.5f * Hash(seed + i + 50));
            var at = V(sin * away, height * (0.75f + 0.5f * Hash(seed + i)), cos * away);
            Vector3 foot = at * V(0.9f, 0, 0.9f), broad = V(0.05f, 0, 0);      // a blade that stands on the ground: thin at the foot, the flower would hover
            shape.Triangle(shape.Add(foot - broad, Vector3.UnitY, Hex(0x4E8A3A), 1, 0), shape.Add(at, Vector3.UnitY, Hex(0x7AB04A), 1, 0.4f),
                shape.Add(foot + broad, Vector3.UnitY, Hex(0x4E8A3A), 1, 0));
            shape.Sway = 0.4f;
            var (turn, ahead) = MathF.SinCos(0.75f * MathF.Sin(i * 2.3f + seed));      // not all the same way: from the side they would be lines
            var toRider = V(-0.8f * turn, 0.6f, -0.8f * ahead);
            if (isFar) shape.Posy(at, toRider, z * 1.2f, 5, 2, middle, ink, ink, broad: 1.3f, turn: i);
            else shape.Posy(at, toRider, z * 1.2f, isDaisy ? 6 : 5, isDaisy ? 4 : 5, throat, side, Mix(ink, Vector3.One, 0.22f), middle, broad: isDaisy ? 0.72f : 1, turn: i);
            shape.Sway = 0;
        }
        return shape.Each((ref Corner c) => c.Normal = V(0, 1, -0.2f));            // as bright as the meadow
    }

    /// <summary>Many small blossoms over a whole cell of the ground: from afar a carpet, from near still flowers.</summary>
    public static Shape Carpet(int seed, int petal, int heart, int count, float wide)
    {
        var shape = new Shape { Gloss = 0, Sway = 0.35f };
        for (int i = 0; i < count; i++)
        {
            var at = V((Hash(seed + i) - 0.5f) * wide, 0.30f + 0.22f * Hash(seed + i * 7), (Hash(seed + i * 5) - 0.5f) * wide);
            var ink = Hex(petal) * (0.86f + 0.2f * Hash(i + seed));
            shape.Posy(at, V(0, 0.6f, -0.8f), 0.27f + 0.12f * Hash(seed + i * 3), 4, 2, Hex(heart), ink, ink, turn: i * 1.7f);
        }
        return shape.Each((ref Corner c) => c.Normal = V(0, 1, -0.25f));
    }

    public static Shape Fern(int seed, int low, int tip, float size = 1, int fronds = 7, float wide = 0.17f, bool isFar = false)
    {
        var shape = new Shape { Gloss = 0 };
        Vector3 deep = Hex(low), light = Hex(tip);
        for (int i = 0; i < fronds; i++)
        {
            float length = size * (0.8f + 0.5f * Hash(seed + i + 3));
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / fronds + Hash(seed + i) * 0.5f);
            if (isFar && cos > 0.8f) continue;                                              // behind the others
            var away = V(sin, 0, cos);
            shape.Leaf([V(0, 0, 0), away * length * 0.4f + V(0, length * 0.62f, 0),
                away * length * 0.85f + V(0, length * 0.62f, 0), away * length * 1.15f + V(0, length * 0.25f, 0)],
                V(cos, 0, -sin), t => wide * size * MathF.Sin(MathF.PI * (0.06f + t * 0.92f)) * (!isFar && (int)(t * 4 + 0.5f) % 2 == 0
                    ? 0.72f : 1.12f), t => Mix(deep, light, t), isFar ? 2 : 4, -0.3f, 0, 0.35f, false);
        }
        return shape.Skyward(0.75f);
    }

    /// <summary>Taller than a horse, its face toward the rider.</summary>
    public static Shape Sunflower(int seed, bool isFar = false)
    {
        var shape = new Shape { Gloss = 0, Sway = 0.25f };
        Vector3 stalk = Hex(0x5F9A3A), leaf = Hex(0x8CC84A), gold = Hex(0xFFC42E);
        float h = 4.3f + Hash(seed);
        shape.Loft([V(0, -0.2f, 0), V(0.12f, h * 0.5f, 0), V(0, h, -0.1f)],
            t => 0.13f * (1.1f - 0.4f * t), t => Mix(stalk * 0.8f, leaf, t), isFar ? 1 : 3, isFar ? 3 : 5);
        for (int i = 0; i < 4; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 1.9f + seed);
            var at = V(0, h * (0.2f + 0.15f * i), 0);
            shape.Leaf([at, at + V(sin * 0.7f, 0.3f, cos * 0.7f), at + V(sin * 1.35f, -0.15f, cos * 1.35f)],
                V(cos, 0, -sin), t => 0.36f * MathF.Sin(MathF.PI * (0.08f + t * 0.88f)), t => Mix(stalk, leaf, t), isFar ? 1 : 2);
        }
        Vector3 middle = V(0, h + 0.15f, -0.25f), up = Vector3.Normalize(V(0, 1, 0.25f)), ahead = Vector3.Normalize(V(0, 0.25f, -1));
        int petals = isFar ? 8 : 13;
        for (int i = 0; i < petals; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / petals);
            Vector3 away = V(1, 0, 0) * sin + up * cos, side = V(1, 0, 0) * cos - up * sin, n = Vector3.Normalize(ahead + away * 0.3f);
            float half = 3 / (float)petals;
            int a = shape.Add(middle + away * 0.45f, n, gold * 0.86f), b = shape.Add(middle + away * 0.85f - side * half, n, gold),
                c = shape.Add(middle + away * 1.28f - ahead * 0.1f, n, Mix(gold, Vector3.One, 0.3f)),
                d = shape.Add(middle + away * 0.85f + side * half, n, gold);
            shape.Quad(a, b, c, d);
        }
        int sides = isFar ? 6 : 11, heart = shape.Add(middle + ahead * 0.23f, ahead, Hex(0x5A3020));      // dark seeds, ripe at the rim
        for (int i = 0; i < sides; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
            var away = V(1, 0, 0) * cos + up * sin;
            shape.Add(middle + ahead * 0.05f + away * 0.56f, Vector3.Normalize(ahead + away * 0.5f), Hex(0xD08A38));
        }
        for (int i = 0; i < sides; i++) shape.Triangle(heart, heart + 1 + (i + 1) % sides, heart + 1 + i);
        return shape;
    }

    /// <summary>Three of them, for a little way above the leaves.</summary>
    public static Shape Butterflies(int seed, int ink, int rim, bool isFar = false)
    {
        var shape = new Shape { Gloss = 0, Sway = 1, Glow = 0.45f };      // bright, from whichever side the light comes
        for (int i = 0; i < 3; i++)
        {
            var at = V((Hash(seed + i) - 0.5f) * 2.4f, i * 0.45f, (Hash(seed + i + 5) - 0.5f) * 2);
            foreach (int side in (int[])[-1, 1])
                foreach (float up in (float[])[0.20f, -0.13f])      // two wings a side, a little folded
                    shape.Leaf([at, at + V(side * 0.15f, up * 0.7f, 0.08f), at + V(side * 0.28f, up * 1.1f, 0.04f)], V(0, 1, 0),
                        t => (up > 0 ? 0.17f : 0.13f) * MathF.Sin(MathF.PI * (0.12f + t * 0.77f)), t => Mix(Hex(ink), Hex(rim), t * t), isFar ? 1 : 2);
        }
        return shape;
    }

    public static Shape Mushroom(int cap, int spots, float glow = 0.15f, int sides = 10, bool isFar = false)
    {
        var shape = new Shape { Gloss = 0 };
        Vector3 red = Hex(cap), white = Hex(spots);
        if (isFar)
            return shape.Lathe(V(0, -0.1f, 0), [(0.18f, 0, white * 0.85f), (0.14f, 0.72f, white * 0.95f)], 4)
                .Lathe(V(0, 0.62f, 0), [(0.44f, -0.02f, white * 0.85f), (0.54f, 0.03f, red * 0.85f), (0.40f, 0.27f, red * 1.04f), (0, 0.42f, red * 1.12f)], 7);
        shape.Lathe(V(0, -0.1f, 0), [(0.20f, 0, white * 0.8f), (0.13f, 0.35f, white), (0.15f, 0.72f, white * 0.95f)], sides * 2 / 3);
        shape.Glow = glow;
        shape.Lathe(V(0, 0.62f, 0), [(0.12f, 0.04f, white * 0.75f), (0.44f, -0.02f, white * 0.85f),
            (0.52f, 0.03f, red * 0.8f), (0.46f, 0.20f, red), (0.28f, 0.35f, red * 1.05f), (0, 0.41f, red * 1.1f)], sides);
        for (int i = 0; i < 6; i++)
        {
            float r = 0.15f + 0.05f * i;
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var at = V(sin * r, 1.03f - r * r * 1.05f, cos * r);
            var up = Vector3.Normalize(V(at.X * 1.8f, 0.9f, at.Z * 1.8f));
            var side = Vector3.Normalize(Vector3.Cross(up, V(0.2f, 0.1f, 1)));
            shape.Dome(at + up * 0.012f, Vector3.Cross(up, side) * 0.062f, side * 0.062f, 0.02f, [(1, white, white)], 5);
        }
        return shape;
    }

    public static Shape Cactus(int seed, bool isFar = false)
    {
        var shape = new Shape { Gloss = 0 };
        Vector3 deep = Hex(0x4F9A6A), light = Hex(0x9AD07A);
        float h = 2.6f + Hash(seed);
        int side = seed % 2 * 2 - 1;
        Arm([V(0, -0.5f, 0), V(0, h * 0.5f, 0.03f), V(0.02f, h, 0)], 0.36f, foot: 0.7f);
        Arm([V(0.2f * side, h * 0.42f, 0), V(0.85f * side, h * 0.45f, 0), V(0.95f * side, h * 0.60f, 0), V(0.95f * side, h * 0.85f, 0)], 0.21f);
        if (seed % 3 > 0)
            Arm([V(-0.2f * side, h * 0.30f, 0), V(-0.72f * side, h * 0.32f, 0.1f),
                V(-0.82f * side, h * 0.46f, 0.1f), V(-0.80f * side, h * 0.64f, 0.1f)], 0.18f);
        return shape;

        // What stands on the ground is broad and dark there.
        void Arm(Vector3[] path, float r, float foot = 0)
        {
            shape.Loft(path, t => r * MathF.Sqrt(1 - MathF.Pow(MathF.Max(0, t * 4 - 3), 2)) * (1 + 0.06f * MathF.Sin(t * 3) + foot * Root(t)),
                t => Mix(deep, light, t * 0.8f) * (1 - foot * Root(t)), isFar ? 4 : foot > 0 ? 8 : 7, isFar ? 5 : foot > 0 ? 7 : 6);
            shape.Glow = 0.4f;
            if (isFar) shape.Lathe(path[^1], [(0.1f, 0, Hex(0xFF4F98)), (r * 1.6f, r * 0.8f, Hex(0xFFB0D0))], 5);
            else shape.Blossom(path[^1] - V(0, r * 0.18f, 0), V(0, 1, 0), r * 1.5f, 5, Hex(0xFF4F98), Hex(0xFFB0D0), null, 2, 0.54f, isSmall: true);
            shape.Glow = 0;

            static float Root(float t) => MathF.Pow(MathF.Max(0, 1 - t * 4), 2);
        }
    }
}
