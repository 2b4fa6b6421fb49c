namespace Velmora.Stage;

/// <summary>The scenery's plants except trees, and its butterflies. On a software renderer, one patch of many blades is much cheaper than many tufts.</summary>
static class Plants
{
    /// <summary>Blades of grass. spread &gt; 0: in four tufts, about that far from the middle.</summary>
    public static MeshBuilder Grass(int seed, int rootColor, int tipColor, float height = 0.55f, int blades = 7, float width = 0.045f, float spread = 0)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3 deep = Hex(rootColor), light = Hex(tipColor);
        for (int i = 0; i < blades; i++)
        {
            int tuft = i % 4;
            float length = height * (0.7f + 0.6f * Hash(seed + i)) * (1 + 0.4f * spread * (Hash(tuft + seed) - 0.5f)), offset = 0.05f + 0.12f * Hash(seed + i + 9);
            var (sin, cos) = MathF.SinCos(i * 2.4f + seed);
            var (ts, tc) = MathF.SinCos(tuft * 1.7f + seed);
            Vector3 lean = V(sin, 0, cos), side = V(cos, 0, -sin) * width, at = V(ts, 0, tc) * spread * (0.5f + 0.7f * Hash(tuft + seed + 3)) + lean * offset;
            mesh.AddTriangle(mesh.AddVertex(at - side, Vector3.UnitY, deep, 0.8f, 0),
                mesh.AddVertex(at + lean * length * 0.45f + V(0, length, 0), Vector3.UnitY, light, 1, 0.5f),
                mesh.AddVertex(at + side, Vector3.UnitY, deep, 0.8f, 0));
        }
        return mesh;
    }

    /// <summary>A handful of flowers on stalks, facing the rider: flat ones would be invisible from the saddle. isDaisy: for red and pink ones, which
    /// would otherwise look like the round petals that are collected on the road.</summary>
    public static MeshBuilder Flowers(int seed, int petalColor, int centerColor, int count = 6, float height = 0.5f, float size = 0.17f, float spread = 0.10f,
        bool isLod = false, bool isDaisy = false)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3 color = Hex(petalColor), center = Hex(centerColor);
        // more saturated, because yellow that is only darker looks like brass
        Vector3 throat = Mix(color, color * color, 0.70f) * 0.80f, side = Mix(color, color * color, 0.35f) * 0.90f;
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f + seed);
            float distance = 0.12f + spread * i, blossomSize = size * (0.8f + 0.5f * Hash(seed + i + 50));
            var at = V(sin * distance, height * (0.75f + 0.5f * Hash(seed + i)), cos * distance);
            Vector3 foot = at * V(0.9f, 0, 0.9f), halfStalk = V(0.05f, 0, 0);  // wide at the ground: on a thin stalk, the flower would seem to hover
            mesh.AddTriangle(mesh.AddVertex(foot - halfStalk, Vector3.UnitY, Hex(0x4E8A3A), 1, 0), mesh.AddVertex(at, Vector3.UnitY, Hex(0x7AB04A), 1, 0.4f),
                mesh.AddVertex(foot + halfStalk, Vector3.UnitY, Hex(0x4E8A3A), 1, 0));
            mesh.Sway = 0.4f;
            var (yawSin, yawCos) = MathF.SinCos(0.75f * MathF.Sin(i * 2.3f + seed));   // in different directions: from the side, they would be lines
            var toRider = V(-0.8f * yawSin, 0.6f, -0.8f * yawCos);
            if (isLod) mesh.FlatBlossom(at, toRider, blossomSize * 1.2f, 5, 2, center, color, color, widthRatio: 1.3f, turn: i);
            else mesh.FlatBlossom(at, toRider, blossomSize * 1.2f, isDaisy ? 6 : 5, isDaisy ? 4 : 5, throat, side, Mix(color, Vector3.One, 0.22f), center,
                widthRatio: isDaisy ? 0.72f : 1, turn: i);
            mesh.Sway = 0;
        }
        return mesh.ForEach((ref Vertex vertex) => vertex.Normal = V(0, 1, -0.2f));  // as bright as the meadow
    }

    /// <summary>Many small blossoms over a whole cell of the ground: a carpet from afar, but still flowers up close.</summary>
    public static MeshBuilder Carpet(int seed, int petalColor, int centerColor, int count, float width)
    {
        var mesh = new MeshBuilder { Gloss = 0, Sway = 0.35f };
        for (int i = 0; i < count; i++)
        {
            var at = V((Hash(seed + i) - 0.5f) * width, 0.30f + 0.22f * Hash(seed + i * 7), (Hash(seed + i * 5) - 0.5f) * width);
            var color = Hex(petalColor) * (0.86f + 0.2f * Hash(i + seed));
            mesh.FlatBlossom(at, V(0, 0.6f, -0.8f), 0.27f + 0.12f * Hash(seed + i * 3), 4, 2, Hex(centerColor), color, color, turn: i * 1.7f);
        }
        return mesh.ForEach((ref Vertex vertex) => vertex.Normal = V(0, 1, -0.25f));
    }

    public static MeshBuilder Fern(int seed, int rootColor, int tipColor, float size = 1, int fronds = 7, float width = 0.17f, bool isLod = false)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3 deep = Hex(rootColor), light = Hex(tipColor);
        for (int i = 0; i < fronds; i++)
        {
            float length = size * (0.8f + 0.5f * Hash(seed + i + 3));
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / fronds + Hash(seed + i) * 0.5f);
            if (isLod && cos > 0.8f) continue;                                              // hidden behind the others
            var direction = V(sin, 0, cos);
            mesh.Leaf([V(0, 0, 0), direction * length * 0.4f + V(0, length * 0.62f, 0),
                direction * length * 0.85f + V(0, length * 0.62f, 0), direction * length * 1.15f + V(0, length * 0.25f, 0)],
                V(cos, 0, -sin), t => width * size * MathF.Sin(MathF.PI * (0.06f + t * 0.92f)) * (!isLod && (int)(t * 4 + 0.5f) % 2 == 0
                    ? 0.72f : 1.12f), t => Mix(deep, light, t), isLod ? 2 : 4, -0.3f, 0, 0.35f, false);
        }
        return mesh.BendNormalsUp(0.75f);
    }

    /// <summary>Taller than a horse, and facing the rider.</summary>
    public static MeshBuilder Sunflower(int seed, bool isLod = false)
    {
        var mesh = new MeshBuilder { Gloss = 0, Sway = 0.25f };
        Vector3 stalk = Hex(0x5F9A3A), leaf = Hex(0x8CC84A), gold = Hex(0xFFC42E);
        float h = 4.3f + Hash(seed);
        mesh.Loft([V(0, -0.2f, 0), V(0.12f, h * 0.5f, 0), V(0, h, -0.1f)],
            t => 0.13f * (1.1f - 0.4f * t), t => Mix(stalk * 0.8f, leaf, t), isLod ? 1 : 3, isLod ? 3 : 5);
        for (int i = 0; i < 4; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 1.9f + seed);
            var at = V(0, h * (0.2f + 0.15f * i), 0);
            mesh.Leaf([at, at + V(sin * 0.7f, 0.3f, cos * 0.7f), at + V(sin * 1.35f, -0.15f, cos * 1.35f)],
                V(cos, 0, -sin), t => 0.36f * MathF.Sin(MathF.PI * (0.08f + t * 0.88f)), t => Mix(stalk, leaf, t), isLod ? 1 : 2);
        }
        Vector3 center = V(0, h + 0.15f, -0.25f), up = Vector3.Normalize(V(0, 1, 0.25f)), forward = Vector3.Normalize(V(0, 0.25f, -1));
        int petals = isLod ? 8 : 13;
        for (int i = 0; i < petals; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / petals);
            Vector3 away = V(1, 0, 0) * sin + up * cos, side = V(1, 0, 0) * cos - up * sin, n = Vector3.Normalize(forward + away * 0.3f);
            float halfWidth = 3 / (float)petals;
            int a = mesh.AddVertex(center + away * 0.45f, n, gold * 0.86f), b = mesh.AddVertex(center + away * 0.85f - side * halfWidth, n, gold),
                c = mesh.AddVertex(center + away * 1.28f - forward * 0.1f, n, Mix(gold, Vector3.One, 0.3f)),
                d = mesh.AddVertex(center + away * 0.85f + side * halfWidth, n, gold);
            mesh.AddQuad(a, b, c, d);
        }
        int sides = isLod ? 6 : 11, centerIndex = mesh.AddVertex(center + forward * 0.23f, forward, Hex(0x5A3020));  // dark seeds, ripe at the rim
        for (int i = 0; i < sides; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
            var away = V(1, 0, 0) * cos + up * sin;
            mesh.AddVertex(center + forward * 0.05f + away * 0.56f, Vector3.Normalize(forward + away * 0.5f), Hex(0xD08A38));
        }
        for (int i = 0; i < sides; i++) mesh.AddTriangle(centerIndex, centerIndex + 1 + (i + 1) % sides, centerIndex + 1 + i);
        return mesh;
    }

    /// <summary>Three butterflies, for the space just above the leaves.</summary>
    public static MeshBuilder Butterflies(int seed, int color, int rimColor, bool isLod = false)
    {
        var mesh = new MeshBuilder { Gloss = 0, Sway = 1, Glow = 0.45f };   // bright, wherever the light comes from
        for (int i = 0; i < 3; i++)
        {
            var at = V((Hash(seed + i) - 0.5f) * 2.4f, i * 0.45f, (Hash(seed + i + 5) - 0.5f) * 2);
            foreach (int side in (int[])[-1, 1])
                foreach (float up in (float[])[0.20f, -0.13f])      // two wings on each side, slightly folded
                    mesh.Leaf([at, at + V(side * 0.15f, up * 0.7f, 0.08f), at + V(side * 0.28f, up * 1.1f, 0.04f)], V(0, 1, 0),
                        t => (up > 0 ? 0.17f : 0.13f) * MathF.Sin(MathF.PI * (0.12f + t * 0.77f)), t => Mix(Hex(color), Hex(rimColor), t * t), isLod ? 1 : 2);
        }
        return mesh;
    }

    public static MeshBuilder Mushroom(int capColor, int spotColor, float glow = 0.15f, int sides = 10, bool isLod = false)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3 cap = Hex(capColor), white = Hex(spotColor);
        if (isLod)
            return mesh.Lathe(V(0, -0.1f, 0), [(0.18f, 0, white * 0.85f), (0.14f, 0.72f, white * 0.95f)], 4)
                .Lathe(V(0, 0.62f, 0), [(0.44f, -0.02f, white * 0.85f), (0.54f, 0.03f, cap * 0.85f), (0.40f, 0.27f, cap * 1.04f), (0, 0.42f, cap * 1.12f)], 7);
        mesh.Lathe(V(0, -0.1f, 0), [(0.20f, 0, white * 0.8f), (0.13f, 0.35f, white), (0.15f, 0.72f, white * 0.95f)], sides * 2 / 3);
        mesh.Glow = glow;
        mesh.Lathe(V(0, 0.62f, 0), [(0.12f, 0.04f, white * 0.75f), (0.44f, -0.02f, white * 0.85f),
            (0.52f, 0.03f, cap * 0.8f), (0.46f, 0.20f, cap), (0.28f, 0.35f, cap * 1.05f), (0, 0.41f, cap * 1.1f)], sides);
        for (int i = 0; i < 6; i++)
        {
            float r = 0.15f + 0.05f * i;
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var at = V(sin * r, 1.03f - r * r * 1.05f, cos * r);
            var up = Vector3.Normalize(V(at.X * 1.8f, 0.9f, at.Z * 1.8f));
            var side = Vector3.Normalize(Vector3.Cross(up, V(0.2f, 0.1f, 1)));
            mesh.Dome(at + up * 0.012f, Vector3.Cross(up, side) * 0.062f, side * 0.062f, 0.02f, [(1, white, white)], 5);
        }
        return mesh;
    }

    public static MeshBuilder Cactus(int seed, bool isLod = false)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3 deep = Hex(0x4F9A6A), light = Hex(0x9AD07A);
        float h = 2.6f + Hash(seed);
        int side = seed % 2 * 2 - 1;
        Arm([V(0, -0.5f, 0), V(0, h * 0.5f, 0.03f), V(0.02f, h, 0)], 0.36f, foot: 0.7f);
        Arm([V(0.2f * side, h * 0.42f, 0), V(0.85f * side, h * 0.45f, 0), V(0.95f * side, h * 0.60f, 0), V(0.95f * side, h * 0.85f, 0)], 0.21f);
        if (seed % 3 > 0)
            Arm([V(-0.2f * side, h * 0.30f, 0), V(-0.72f * side, h * 0.32f, 0.1f),
                V(-0.82f * side, h * 0.46f, 0.1f), V(-0.80f * side, h * 0.64f, 0.1f)], 0.18f);
        return mesh;

        // foot: how much wider and darker an arm is where it stands on the ground.
        void Arm(Vector3[] path, float r, float foot = 0)
        {
            mesh.Loft(path, t => r * MathF.Sqrt(1 - MathF.Pow(MathF.Max(0, t * 4 - 3), 2)) * (1 + 0.06f * MathF.Sin(t * 3) + foot * Root(t)),
                t => Mix(deep, light, t * 0.8f) * (1 - foot * Root(t)), isLod ? 4 : foot > 0 ? 8 : 7, isLod ? 5 : foot > 0 ? 7 : 6);
            mesh.Glow = 0.4f;
            if (isLod) mesh.Lathe(path[^1], [(0.1f, 0, Hex(0xFF4F98)), (r * 1.6f, r * 0.8f, Hex(0xFFB0D0))], 5);
            else mesh.Blossom(path[^1] - V(0, r * 0.18f, 0), V(0, 1, 0), r * 1.5f, 5, Hex(0xFF4F98), Hex(0xFFB0D0), null, 2, 0.54f, isLowPoly: true);
            mesh.Glow = 0;

            static float Root(float t) => MathF.Pow(MathF.Max(0, 1 - t * 4), 2);
        }
    }
}
