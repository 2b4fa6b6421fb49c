namespace Velmora.Stage;

/// <summary>The potted plants of the ten horses.</summary>
static class Flowerpots
{
    static readonly Vector3 gold = Hex(Paints.Gold), stem = Hex(0x5A9A44), bark = Hex(0x8A5E3E);

    public static MeshBuilder Make(Breed horse)
    {
        Vector3 color = Emblem.ColorOf(horse), pale = Emblem.PaleColorOf(horse), earth = Hex(0x6A4430);
        if (Home.Of(horse).IsRustic) (color, pale) = (Hex(0xB0703E), Hex(0xD8A060));
        var it = new MeshBuilder { Gloss = 0.3f };
        it.Lathe(V(0, -0.48f, 0),
        [
            (0, 0, color * 0.7f), (0.19f, 0, color * 0.7f), (0.26f, 0.25f, color), (0.31f, 0.26f, pale), (0.32f, 0.34f, pale), (0.27f, 0.34f, pale * 0.8f),
                (0.24f, 0.30f, earth), (0, 0.31f, earth)
        ], 24);
        it.AddEmblem(horse, V(0, -0.35f, -0.27f), 0.095f);
        it.Gloss = 0.1f;
        return Home.Of(horse).Flowerpot(it);
    }

    static void Stalk(MeshBuilder it, params Vector3[] path) => it.Loft(path, t => 0.019f - 0.006f * t, t => Mix(stem * 0.8f, stem * 1.15f, t), 10, 6);

    static void Blades(MeshBuilder it, int count, float length, float width = 0.045f)
    {
        for (int i = 0; i < count; i++)
        {
            float lean = (i - (count - 1) / 2f) / count * 1.5f, bladeLength = length * (0.8f + 0.3f * Hash(i));
            it.Leaf([V(lean * 0.2f, -0.18f, 0.02f), V(lean * 0.5f, -0.18f + bladeLength * 0.6f, 0),
                V(lean * 0.78f, -0.18f + bladeLength * (1 - 0.25f * MathF.Abs(lean)), -0.08f)], V(1, -lean, 0),
                t => width * MathF.Sin(MathF.PI * (0.16f + 0.82f * t)), t => Mix(Hex(0x3F8A44), Hex(0x9AD468), t), 6, 0.3f);
        }
    }

    static void Bush(MeshBuilder it, int count, float length)
    {
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            Fruits.Leaf(it, V(sin * 0.08f, -0.14f + 0.03f * (i % 4), cos * 0.08f), Vector3.Normalize(V(sin * 1.1f, 0.75f, -0.3f + cos * 0.5f)),
                length * (0.8f + 0.4f * Hash(i)));
        }
    }

    public static MeshBuilder Lilies(MeshBuilder it)
    {
        Blades(it, 9, 0.46f);
        foreach (var (x, y, size) in ((float, float, float)[])[(-0.20f, 0.20f, 0.22f), (0.19f, 0.26f, 0.22f), (0, 0.08f, 0.25f), (0.02f, 0.40f, 0.15f)])
        {
            Stalk(it, V(x * 0.2f, -0.18f, 0), V(x * 0.7f, y - 0.1f, 0.02f), V(x, y, -0.04f));
            var forward = V(x * 1.2f, 0.25f, -1);
            it.Blossom(V(x, y, -0.10f), forward, size, 6, Hex(0xE8F6C8), Vector3.One, Hex(0xBFE08A), 0.8f, 0.25f);
            for (int i = 0; i < 5; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
                var tip = V(x + sin * 0.045f, y + 0.01f + cos * 0.045f, -0.24f);
                it.Loft([V(x, y, -0.12f), tip], _ => 0.005f, _ => Hex(0xE8E08A), 2, 4);
                it.Dome(tip, V(0.016f, 0, 0), V(0, 0.012f, 0), 0.008f, [(1, Hex(0xFF9A2A), Hex(0xE8781A))], 8);
            }
        }
        return it;
    }

    public static MeshBuilder FireFlowers(MeshBuilder it)
    {
        Bush(it, 9, 0.28f);
        foreach (var (x, y, size) in ((float, float, float)[])[(-0.28f, 0.04f, 0.25f), (0.28f, 0.07f, 0.25f), (0, 0.16f, 0.34f)])
        {
            Stalk(it, V(x * 0.3f, -0.18f, 0), V(x, y, 0));
            it.Glow = 0.3f;
            for (int layer = 0; layer < 2; layer++)
                for (int i = 0; i < 5; i++)
                {
                    float lean = (i - 2) * 0.5f * (1 - layer * 0.35f), height = size * (1 - 0.13f * MathF.Abs(i - 2)) * (1 - layer * 0.32f);
                    float z = -0.05f - 0.05f * layer - 0.01f * (2 - MathF.Abs(i - 2));
                    it.Leaf([V(x, y - 0.03f, z), V(x + lean * size * 0.55f, y + height * 0.42f, z - 0.03f), V(x + lean * size * 0.48f, y + height, z)], V(1, 0, 0),
                        t => size * 0.20f * MathF.Sin(MathF.PI * MathF.Pow(0.1f + t * 0.9f, 0.75f)),
                        t => layer == 0 ? Mix(Hex(0xE0302A), Hex(0xFF8A2A), t) : Mix(Hex(0xFF9A2A), Hex(0xFFF08A), t), 8, 0.15f);
                }
            it.Glow = 0;
        }
        return it;
    }

    public static MeshBuilder LittleMaple(MeshBuilder it)
    {
        it.Loft([V(0, -0.18f, 0), V(0.02f, 0.02f, 0), V(0, 0.22f, 0)], t => 0.042f - 0.02f * t, t => bark * (0.8f + 0.3f * t), 8, 8);
        for (int side = -1; side <= 1; side += 2) it.Loft([V(0.01f, 0, 0), V(0.16f * side, 0.16f, 0)], _ => 0.018f, _ => bark, 4, 6);
        int[] colors = [0xE8482A, 0xFF9A2E, 0xFFC84A, 0xF06A2A];
        for (int i = 0; i < 46; i++)
        {
            float angle = i * 2.4f, distance = 0.31f * MathF.Sqrt(i / 46f);
            var (sin, cos) = MathF.SinCos(angle);
            var at = V(sin * distance * 1.1f, 0.24f + cos * distance * 0.85f, -0.06f - 0.16f * (1 - distance / 0.31f) - 0.002f * i);
            it.Blossom(at, V(sin * 0.6f, cos * 0.5f, -1), 0.115f, 5, Hex(colors[i % 4]) * 0.92f, Hex(colors[(i + 1) % 4]), Hex(0xC84A24), 0.1f, 0.24f,
                Hash(i) * 6);
        }
        return it;
    }

    // Five leaves, and the acorn that it grew from.
    public static MeshBuilder BabyOak(MeshBuilder it)
    {
        it.Loft([V(0, -0.18f, 0), V(-0.02f, 0.08f, 0), V(0.01f, 0.30f, 0)], t => 0.030f - 0.014f * t, t => Mix(bark, stem, t), 10, 8);
        foreach (var (y, direction, length) in ((float, Vector3, float)[])
            [(0.02f, V(-0.9f, 0.38f, -0.2f), 0.36f), (0.07f, V(0.9f, 0.42f, -0.2f), 0.36f), (0.20f, V(-0.72f, 0.65f, -0.2f), 0.34f),
                (0.24f, V(0.72f, 0.7f, -0.2f), 0.33f), (0.28f, V(0.05f, 1, -0.2f), 0.27f)])
        {
            var at = V(0, y, -0.02f);
            it.Leaf([at, at + direction * length * 0.5f, at + direction * length], V(direction.Y, -direction.X, 0),
                t => length * (0.17f + 0.12f * t) * MathF.Sin(MathF.PI * (0.05f + 0.9f * t)) * (1 + 0.30f * MathF.Sin(t * 19)), t =>
                    Mix(Hex(0x5A9A3A), Hex(0xB8E06A), t), 26, 0.15f);
        }
        it.Gloss = 0.5f;
        var acorn = V(0.13f, -0.13f, -0.20f);
        it.SmoothLathe(acorn, [(0, -0.05f, Hex(0xA86A30)), (0.060f, -0.01f, Hex(0xC88A44)), (0.062f, 0.04f, Hex(0xD89A50))], 14);
        return it.Lathe(acorn, [(0.076f, 0.035f, bark * 0.8f), (0.072f, 0.07f, bark), (0, 0.105f, bark), (0.01f, 0.13f, bark)], 12, 0.04f);
    }

    static void Rose(MeshBuilder it, Vector3 at, float size, int color, int edgeColor)
    {
        for (int ring = 0; ring < 4; ring++)
            it.Blossom(at - V(0, 0, 0.035f * ring), V(at.X * 0.8f, 0.2f, -1), size * (1 - 0.23f * ring), 7 - ring, Hex(color) * (0.82f + 0.05f * ring),
                Hex(edgeColor), Hex(color) * 0.85f, 0.55f, 0.56f, ring * 0.55f);
    }

    public static MeshBuilder Roses(MeshBuilder it)
    {
        Bush(it, 14, 0.38f);
        Rose(it, V(-0.25f, 0.12f, -0.10f), 0.18f, 0xD93A66, 0xFF9AB4);
        Rose(it, V(0.24f, 0.16f, -0.10f), 0.18f, 0xE85A86, 0xFFB8CC);
        Rose(it, V(0.02f, 0.02f, -0.18f), 0.20f, 0xE04A76, 0xFFA8C0);
        Stalk(it, V(0.02f, 0, 0), V(0, 0.24f, -0.02f), V(0, 0.33f, -0.04f));
        Fruits.Leaf(it, V(0, 0.24f, -0.04f), V(0.85f, 0.3f, -0.2f), 0.17f);
        Rose(it, V(0, 0.37f, -0.08f), 0.14f, 0xD0244E, 0xFF6A8A);           // the one that the voice gives to the player
        return it;
    }

    public static MeshBuilder MoonFlowers(MeshBuilder it)
    {
        Bush(it, 12, 0.36f);
        it.Glow = 0.2f;
        foreach (var (x, y, size) in ((float, float, float)[])[(-0.24f, 0.12f, 0.20f), (0.23f, 0.18f, 0.21f), (0, 0.02f, 0.17f), (-0.03f, 0.32f, 0.22f)])
        {
            var forward = V(x * 0.7f, 0.25f, -1);
            it.Blossom(V(x, y, -0.14f), forward, size, 5, Hex(0xFFD86A), Hex(0xF8F6FF), Hex(0xFFC83C), 0.3f, 0.46f);
            it.Blossom(V(x, y, -0.17f), forward, size * 0.55f, 5, Hex(0xFFC040), Hex(0xFFE27A), Hex(0xFFC83C), 0.2f, 0.16f, 0.63f);
        }
        return it;
    }

    public static MeshBuilder Blackberries(MeshBuilder it)
    {
        for (int side = -1; side <= 1; side += 2) Stalk(it, V(0, -0.18f, 0), V(0.14f * side, 0.24f, 0), V(0.36f * side, 0.16f, -0.06f),
            V(0.42f * side, -0.02f, -0.1f));
        Bush(it, 18, 0.40f);
        foreach (var (x, y, color) in ((float, float, int)[])
            [(-0.33f, 0.04f, 0x4A2A6A), (0.33f, 0.06f, 0x4A2A6A), (-0.13f, 0.18f, 0x5A2A70), (0.14f, 0.22f, 0x4A2A6A), (0.02f, 0.02f, 0x4A2A6A),
                (0.01f, 0.34f, 0xD8486A), (-0.24f, 0.30f, 0xC83A60)])
        {
            it.Gloss = 0.9f;
            for (int i = 0; i < 16; i++)
            {
                float up = 1 - 2 * (i + 0.5f) / 16, ringRadius = MathF.Sqrt(1 - up * up) * (1 - 0.15f * up);
                var (sin, cos) = MathF.SinCos(i * 2.4f);
                it.Dome(V(x + sin * ringRadius * 0.062f, y + up * 0.072f, -0.20f - cos * ringRadius * 0.05f), V(0.030f, 0, 0), V(0, 0.030f, 0), 0.022f,
                    [(0.5f, Hex(color) * 1.5f, Hex(color) * 1.3f), (1, Hex(color) * 1.1f, Hex(color) * 0.8f)], 9);
            }
            it.Gloss = 0.1f;
            it.Blossom(V(x, y + 0.075f, -0.20f), V(0, 1, -0.6f), 0.055f, 5, stem, Hex(0xA8D86A), stem, 0, 0.3f);
        }
        return it;
    }

    public static MeshBuilder Violets(MeshBuilder it)
    {
        Bush(it, 16, 0.34f);
        for (int i = 0; i < 11; i++)
        {
            float distance = 0.31f * MathF.Sqrt((i + 0.4f) / 11);
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            Vector3 at = V(sin * distance * 1.05f, 0.14f + cos * distance * 0.85f, -0.17f);
            Stalk(it, V(at.X * 0.3f, -0.12f, 0), V(at.X * 0.8f, at.Y + 0.04f, -0.06f), at);
            it.Blossom(at, V(sin * 0.4f, -0.25f, -1), 0.12f, 5, Hex(i % 3 == 0 ? 0x8A5AE0 : 0x6A44C8), Hex(0xC0A0FF), Hex(0xFFD23C), 0.25f, 0.52f, 0.63f);
        }
        return it;
    }

    public static MeshBuilder Snowdrops(MeshBuilder it)
    {
        Blades(it, 9, 0.42f, 0.032f);
        foreach (var (x, top, side) in ((float, float, int)[])[(-0.26f, 0.20f, -1), (0.26f, 0.22f, 1), (-0.08f, 0.38f, -1), (0.12f, 0.42f, 1),
            (0.02f, 0.18f, -1)])
        {
            var head = V(x + 0.075f * side, top - 0.07f, -0.12f);
            Stalk(it, V(x * 0.3f, -0.18f, 0), V(x * 0.8f, top * 0.6f, -0.05f), V(x, top, -0.1f), V(x + 0.055f * side, top - 0.01f, -0.12f), head);
            it.Gloss = 0.3f;
            it.Dome(head - V(0, 0, 0.01f), V(0.032f, 0, 0), V(0, 0.036f, 0), 0.02f, [(1, Hex(0x9AD46A), stem)], 10);
            for (int i = -1; i <= 1; i++)
                it.Leaf([head, head + V(i * 0.060f, -0.07f, -0.03f + 0.02f * MathF.Abs(i)), head + V(i * 0.062f, -0.175f, 0)], V(1, 0, 0),
                    t => 0.047f * MathF.Sin(MathF.PI * MathF.Pow(0.06f + t * 0.9f, 1.2f)), t => Mix(Hex(0xE8F4FF), Vector3.One, t), 8, 0.25f);
            it.Gloss = 0.1f;
        }
        return it;
    }

    public static MeshBuilder Orchids(MeshBuilder it)
    {
        Blades(it, 5, 0.26f, 0.07f);
        foreach (int side in (int[])[-1, 1])
        {
            Vector3[] path = [V(0, -0.18f, 0), V(0.05f * side, 0.14f, 0), V(0.16f * side, 0.42f, -0.03f), V(0.40f * side, 0.36f, -0.06f)];
            Stalk(it, path);
            for (int i = 0; i < 4; i++)
            {
                var at = CatmullRom(path, 0.46f + i * 0.175f) + V(0.02f * side, -0.02f, -0.08f);
                float size = 0.145f - 0.015f * i;
                it.Blossom(at, V(side * 0.15f, 0, -1), size, 5, Hex(0xD040B0), Hex(0xFFC0F0), gold, 0.15f, 0.46f);
                it.Leaf([at - V(0, 0, 0.02f), at + V(0, -size * 0.4f, -0.05f), at + V(0, -size * 0.75f, -0.02f)], V(1, 0, 0),
                    t => size * 0.24f * MathF.Sin(MathF.PI * (0.15f + 0.75f * t)), t => Mix(Hex(0xFFE27A), Hex(0x8A2AA8), t), 5, 0.3f);
            }
        }
        return it;
    }
}
