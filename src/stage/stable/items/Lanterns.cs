namespace Velmora.Stage;

/// <summary>The lanterns of the ten horses.</summary>
static class Lanterns
{
    static readonly Vector3 iron = Hex(0x6A4A44), gold = Hex(Paints.Gold), light = Hex(0xFFF0A8), dark = Hex(0x3A1A38);

    public static MeshBuilder Make(Breed horse)
    {
        var it = new MeshBuilder { Gloss = 0.4f };
        it.Loft([V(0, 0.50f, 0), V(0, 0.24f, 0)], _ => 0.013f, _ => iron, 1, 6);
        return Home.Of(horse).Lantern(it);
    }

    static MeshBuilder Globe(MeshBuilder it, int color, int bottomColor, Vector3 capColor)
    {
        it.Lathe(V(0, 0.14f, 0), [(0.20f, 0, capColor * 0.8f), (0.22f, 0.03f, capColor), (0.10f, 0.11f, capColor), (0, 0.13f, capColor)], 20);
        it.Lathe(V(0, -0.42f, 0), [(0, 0, capColor * 0.7f), (0.17f, 0, capColor * 0.8f), (0.19f, 0.05f, capColor)], 20);
        it.Glow = 0.5f;
        it.SmoothLathe(V(0, -0.38f, 0),
            [(0.18f, 0, Hex(bottomColor)), (0.29f, 0.12f, Hex(bottomColor)), (0.32f, 0.26f, Hex(color)), (0.28f, 0.42f, Hex(color)),
                (0.17f, 0.53f, Hex(color) * 0.9f)], 30);
        it.Glow = 0;
        return it;
    }

    static void Eyes(MeshBuilder it, float eyeX, float y, float z, float size)
    {
        for (int side = -1; side <= 1; side += 2)
        {
            it.Dome(V(eyeX * side, y, z), V(size, 0, 0), V(0, size * 1.15f, 0), size * 0.3f, [(1, dark, dark)], 14);
            it.Dome(V(eyeX * side - size * 0.3f, y + size * 0.4f, z - size * 0.35f), V(size * 0.32f, 0, 0), V(0, size * 0.32f, 0), 0.002f,
                [(1, Vector3.One, Vector3.One)], 8);
        }
    }

    public static MeshBuilder WaterLily(MeshBuilder it)
    {
        for (int side = -1; side <= 1; side++) it.Loft([V(0, 0.26f, 0), V(0.30f * side, -0.04f, 0.02f)], _ => 0.007f, _ => iron, 1, 4);
        it.Dome(V(0, -0.30f, 0.06f), V(0.44f, 0, 0), V(0, 0.11f, 0.3f), 0.03f, [(1, Hex(0x7CC870), Hex(0x3F8A50))], 26);
        it.Blossom(V(0, -0.26f, 0), V(0, 1, -0.45f), 0.44f, 10, Hex(0xFF9AC0), Vector3.One, gold, 0.9f, 0.24f);
        it.Glow = 0.9f;
        it.Blossom(V(0, -0.22f, -0.03f), V(0, 1, -0.35f), 0.30f, 8, Hex(0xFFD27A), Hex(0xFFFBE0), light, 1.4f, 0.26f, 0.3f);
        return it.Lathe(V(0, -0.16f, -0.06f), [(0.07f, 0, gold), (0.10f, 0.08f, light), (0, 0.18f, Vector3.One)], 12);
    }

    public static MeshBuilder Spark(MeshBuilder it)
    {
        Globe(it, 0xFF6A48, 0xD8302A, gold);
        it.Glow = 1;
        it.Dome(V(0, -0.15f, -0.315f), V(0.20f, 0, 0), V(0, 0.20f, 0), 0.01f, [(0.6f, Hex(0xFFA050), Hex(0xFF9040)), (1, Hex(0xFF7A40), Hex(0xF05A34))], 20);
        it.Leaf([V(0, -0.27f, -0.34f), V(0, -0.13f, -0.35f), V(0.02f, 0.06f, -0.35f)], V(1, 0, 0),
            t => 0.12f * MathF.Pow(1 - t, 0.8f) * MathF.Sqrt(MathF.Min(1, t * 5 + 0.25f)), t => Mix(Hex(0xFFF6B0), Hex(0xFFD040), t), 10, 0);
        Eyes(it, 0.042f, -0.19f, -0.37f, 0.022f);
        return it.Loft([V(-0.035f, -0.228f, -0.37f), V(0, -0.247f, -0.37f), V(0.035f, -0.228f, -0.37f)], _ => 0.006f, _ => dark, 6, 4);
    }

    public static MeshBuilder Pumpkin(MeshBuilder it)
    {
        var model = new SdfModel { Gloss = 0.35f, Blend = 0.03f, Color = Hex(0xFF8A2A) };
        for (int i = 0; i < 9; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 9);
            model.Ellipsoid(V(sin * 0.23f, -0.12f, -cos * 0.20f), V(0.16f, 0.27f, 0.16f));
        }
        it.Merge(model.Build(0.026f, 1.1f, 0.05f));
        it.Loft([V(0, 0.12f, 0), V(0.03f, 0.22f, 0), V(0, 0.28f, 0)], t => 0.06f - 0.035f * t, _ => Hex(0x6FA044), 5, 8);
        Fruits.Leaf(it, V(0.04f, 0.17f, -0.04f), V(0.9f, 0.1f, -0.2f), 0.24f);
        it.Glow = 1;
        for (int side = -1; side <= 1; side += 2)
            it.Dome(V(0.13f * side, -0.04f, -0.385f), V(0, 0.075f, 0), V(-0.065f, 0, 0), 0.004f, [(0.6f, light, light), (1, Hex(0xFFD040), Hex(0xFFD040))], 3);
        it.Dome(V(0, -0.10f, -0.39f), V(0, 0.035f, 0), V(-0.03f, 0, 0), 0.004f, [(1, Hex(0xFFD040), Hex(0xFFD040))], 3);
        return it.Loft([V(-0.20f, -0.15f, -0.36f), V(-0.10f, -0.24f, -0.39f), V(0.10f, -0.24f, -0.39f), V(0.20f, -0.15f, -0.36f)],
            t => 0.008f + 0.030f * MathF.Sin(t * MathF.PI), _ => Hex(0xFFE060), 14, 6, 0.4f, V(0, 1, 0), rootOcclusion: 1);
    }

    // Crooked, with a candle inside and moss on its roof.
    public static MeshBuilder Old(MeshBuilder it)
    {
        Vector3 bark = Hex(0x8A6246), moss = Hex(0x86B04A);
        it.Gloss = 0.1f;
        it.Lathe(V(0, -0.44f, 0), [(0, 0, bark * 0.6f), (0.27f, 0, bark * 0.7f), (0.28f, 0.07f, bark), (0, 0.08f, bark)], 9, 0.04f);
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
            it.Loft([V(sin * 0.22f, -0.38f, cos * 0.2f), V(sin * 0.27f, -0.15f, cos * 0.24f), V(sin * 0.20f, 0.08f, cos * 0.18f)], _ => 0.025f, t =>
                bark * (0.8f + 0.3f * t), 6, 6);
        }
        it.Lathe(V(0, 0.05f, 0),
            [(0.33f, -0.02f, bark * 0.7f), (0.32f, 0.03f, moss * 0.8f), (0.20f, 0.16f, moss), (0.05f, 0.22f, moss * 1.1f), (0, 0.22f, moss)], 12, 0.06f);
        it.Lathe(V(0, -0.36f, -0.02f), [(0.11f, 0, Hex(0xF6E2B8)), (0.10f, 0.17f, Hex(0xFFF6DC)), (0.07f, 0.19f, Hex(0xFFF6DC)), (0, 0.17f, light)], 12, 0.1f);
        it.Glow = 1;
        it.Lathe(V(0, -0.17f, -0.02f), [(0, -0.01f, Hex(0xFF9A30)), (0.05f, 0.04f, Hex(0xFFC040)), (0.03f, 0.11f, light), (0, 0.19f, light)], 10);
        it.Glow = 0;
        return it.Blossom(V(0.17f, 0.15f, -0.22f), V(0.2f, 0.5f, -1), 0.07f, 6, Vector3.One, Vector3.One, gold);
    }

    // A shade, and an open book below it.
    public static MeshBuilder ForReading(MeshBuilder it)
    {
        Vector3 pink = Hex(0xFF8FB0), pale = Hex(0xFFE0EA);
        it.Glow = 0.35f;
        it.Lathe(V(0, 0, 0), [(0.36f, -0.02f, pale), (0.33f, 0.06f, pink), (0.16f, 0.27f, pale), (0, 0.28f, pale)], 24);
        for (int i = 0; i < 18; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 18);
            it.Lathe(V(sin * 0.35f, -0.06f, cos * 0.35f), [(0, 0, pink), (0.035f, 0.035f, pink), (0, 0.07f, pink)], 7);
        }
        it.Glow = 1;
        it.Lathe(V(0, -0.12f, 0), [(0, 0, Vector3.One), (0.10f, 0.05f, light), (0.11f, 0.12f, light)], 12);
        it.Glow = 0.15f;
        for (int side = -1; side <= 1; side += 2)
        {
            var rotation = Euler(0.25f, 0.30f * side);
            it.Box(V(0.17f * side, -0.31f, 0.01f), V(0.185f, 0.145f, 0.012f), Hex(0xC8406A), rotation);
            it.Box(V(0.165f * side, -0.305f, -0.014f), V(0.165f, 0.130f, 0.010f), Hex(0xFFF8EA), rotation);
            for (int line = 0; line < 4; line++)
                it.Box(V(0.165f * side, -0.235f - line * 0.046f, -0.07f), V(0.12f, 0.007f, 0.004f), Hex(0xC8A8B8));
        }
        return it;
    }

    public static MeshBuilder Moon(MeshBuilder it)
    {
        var model = new SdfModel { Gloss = 0.2f, Glow = 0.75f, Blend = 0.01f, Color = Hex(0xFFE88A) };
        model.Ellipsoid(V(0, -0.12f, 0), V(0.36f, 0.36f, 0.13f));
        model.Subtracts = true;
        model.Ellipsoid(V(0.19f, -0.03f, 0), V(0.29f, 0.29f, 0.5f));
        model.Subtracts = false;
        model.Patch(V(-0.20f, -0.24f, -0.1f), V(0.05f, 0.05f, 0.1f), Hex(0xF6CC5A)).Patch(V(-0.26f, -0.06f, -0.1f), V(0.03f, 0.035f, 0.1f), Hex(0xF6CC5A));
        it.Merge(model.Build(0.022f, 0.5f, 0.03f));
        it.Loft([V(0, 0.26f, 0), V(-0.02f, 0.22f, 0)], _ => 0.012f, _ => iron, 1, 5);
        it.Loft([V(0.05f, 0.30f, -0.02f), V(0.14f, 0.02f, -0.02f)], _ => 0.006f, _ => iron, 1, 4);
        Chimes.Star(it, V(0.14f, -0.09f, -0.02f), 0.15f);
        return it;
    }

    public static MeshBuilder Watchful(MeshBuilder it)
    {
        Globe(it, 0xA6E86A, 0x4F9A4A, Hex(0x4A5A44));
        for (int i = -2; i <= 2; i++) Fruits.Leaf(it, V(i * 0.06f, 0.20f, -0.12f), Vector3.Normalize(V(i * 0.5f, 0.5f, -0.2f)), 0.22f);
        it.Glow = 0.6f;
        for (int side = -1; side <= 1; side += 2)
            it.Dome(V(0.115f * side, -0.09f, -0.30f), V(0.095f, 0, 0), V(0, 0.11f, 0), 0.03f, [(1, Vector3.One, Hex(0xF0FFD8))], 18);
        Eyes(it, 0.105f, -0.10f, -0.335f, 0.052f);
        return it;
    }

    public static MeshBuilder Question(MeshBuilder it)
    {
        Globe(it, 0xC9B0FF, 0x8A68D8, Hex(0x5B3FB5));
        it.Glow = 1;
        it.Loft([V(-0.095f, 0.02f, -0.345f), V(-0.03f, 0.095f, -0.335f), V(0.075f, 0.06f, -0.345f), V(0.065f, -0.04f, -0.355f), V(0, -0.10f, -0.36f),
            V(0, -0.16f, -0.36f)],
            _ => 0.026f, _ => Hex(0xFFF6B8), 22, 7, rootOcclusion: 1);
        return it.Dome(V(0, -0.235f, -0.35f), V(0.034f, 0, 0), V(0, 0.034f, 0), 0.02f, [(1, Hex(0xFFF6B8), Hex(0xFFE27A))], 12);
    }

    public static MeshBuilder Ice(MeshBuilder it)
    {
        Globe(it, 0x9AE0FF, 0x4A9AE0, Hex(0x5A8AC8));
        var snow = new SdfModel { Gloss = 0.1f, Color = Vector3.One, Blend = 0.06f };
        snow.Ellipsoid(V(0, 0.20f, 0), V(0.26f, 0.08f, 0.26f));
        for (int i = -2; i <= 2; i++) snow.Capsule(V(i * 0.105f, 0.17f, -0.18f + 0.03f * i * i), V(i * 0.11f, 0.06f - 0.04f * (i & 1), -0.20f + 0.03f * i * i),
            0.05f, 0.022f);
        it.Merge(snow.Build(0.022f, 0.7f, 0.04f));
        it.Glow = 1;
        it.Blossom(V(0, -0.13f, -0.33f), V(0, 0, -1), 0.15f, 6, Vector3.One, Vector3.One, Vector3.One, 0, 0.11f);
        return it;
    }

    public static MeshBuilder Butterfly(MeshBuilder it)
    {
        int[] rims = [0xFF5AA8, 0x6A5AE8];
        it.Glow = 0.55f;
        for (int side = -1; side <= 1; side += 2)
            for (int i = 0; i < 2; i++)
            {
                float size = i == 0 ? 0.25f : 0.18f, angle = (i == 0 ? 0.35f : -0.35f) * side;
                var (sin, cos) = MathF.SinCos(angle);
                it.Dome(V((i == 0 ? 0.25f : 0.19f) * side, i == 0 ? 0.05f : -0.24f, 0), V(cos, sin, 0) * size, V(-sin, cos, 0) * size * 0.9f, 0.03f,
                    [(0.28f, light, light), (0.52f, Hex(0xFFB03A), Hex(0xFF8A3A)), (0.76f, Hex(0x5AE0C8), Hex(0x4AB8E8)),
                        (1, Hex(rims[i]), Hex(rims[i]) * 0.9f)], 24);
            }
        it.Glow = 0.9f;
        it.Loft([V(0, 0.14f, -0.05f), V(0, -0.10f, -0.06f), V(0, -0.36f, -0.05f)], t => 0.03f + 0.045f * MathF.Sin(MathF.PI * (0.1f + t * 0.8f)), t =>
            Mix(light, gold, t), 12, 10);
        it.Glow = 0;
        for (int side = -1; side <= 1; side += 2) it.Loft([V(0, 0.15f, -0.05f), V(0.07f * side, 0.24f, -0.05f), V(0.13f * side, 0.26f, -0.05f)], _ => 0.010f,
            _ => dark, 6, 5);
        return it;
    }
}
