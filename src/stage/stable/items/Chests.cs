namespace Velmora.Stage;

/// <summary>Color: null for the color of the horse's other decorations, mixed with wood.</summary>
sealed record Chest(Action<MeshBuilder> Treasure, int? Color = null, bool HasLock = false);

/// <summary>Treasure chests, and what the ten horses keep in them.</summary>
static class Chests
{
    static readonly Vector3 gold = Hex(Paints.Gold), dark = Hex(0x4A2230);

    public static MeshBuilder Make(Breed horse, bool isOpen)
    {
        var look = Home.Of(horse).Chest;
        var color = look.Color is { } own ? Hex(own) : Mix(Emblem.ColorOf(horse), Hex(0xB0703E), Home.Of(horse).IsLikeCoat ? 0 : 0.25f);
        var model = new SdfModel { Gloss = 0.3f, Color = color, Blend = 0.012f };
        model.Box(V(0, -0.24f, 0), V(0.42f, 0.19f, 0.27f), 0.04f);
        if (!isOpen) model.Cylinder(V(-0.42f, -0.02f, 0), V(0.42f, -0.02f, 0), 0.28f, 0.28f, 0.04f);
        var it = model.Build(0.026f, 0.9f, 0.05f);
        if (isOpen) it.Merge(Lid(color));
        it.Gloss = 0.8f;
        foreach (float x in (float[])[-0.27f, 0.27f])
        {
            if (isOpen) it.Box(V(x, -0.24f, -0.275f), V(0.042f, 0.185f, 0.01f), gold);
            else
            {
                var band = new Vector3[11];
                for (int i = 0; i < band.Length; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.PI / 10);
                    band[i] = V(x, -0.02f + 0.295f * sin, -0.295f * cos);
                }
                band[0].Y = -0.42f;
                it.Loft(band, _ => 0.045f, _ => gold, 26, 6, 0.35f, V(1, 0, 0));
            }
        }
        it.Box(V(0, -0.055f, -0.28f), V(0.42f, 0.018f, 0.012f), gold * 0.85f);
        if (look.HasLock) Lock(it, isOpen);
        else it.AddEmblem(horse, V(0, -0.12f, -0.31f), 0.13f);
        if (isOpen)
        {
            it.Glow = 0.15f;
            look.Treasure(it);
        }
        return it;
    }

    // Folded back, so that its hollow side is visible.
    static MeshBuilder Lid(Vector3 color)
    {
        var model = new SdfModel { Gloss = 0.3f, Color = color, Blend = 0.012f };
        model.Cylinder(V(-0.42f, 0.10f, 0.30f), V(0.42f, 0.10f, 0.30f), 0.29f, 0.29f, 0.04f);
        model.Subtracts = true;
        model.Cylinder(V(-0.375f, 0.10f, 0.26f), V(0.375f, 0.10f, 0.26f), 0.245f, 0.245f, 0.02f);
        model.Box(V(0, 0.10f, 0), V(1, 1, 0.27f), 0.01f);
        model.Subtracts = false;
        return model.Paint((p, old) => p.Z > 0.30f ? dark : old).Build(0.02f, 0.6f, 0.05f);
    }

    static void Lock(MeshBuilder it, bool isOpen)
    {
        Vector3 at = V(0, -0.17f, -0.33f);
        float up = isOpen ? 0.07f : 0;
        it.Loft([at + V(-0.075f, 0.08f, 0), at + V(-0.075f, 0.17f + up, 0), at + V(0, 0.235f + up, 0), at + V(0.075f, 0.17f + up, 0),
            at + V(0.075f, isOpen ? 0.16f : 0.08f, 0)], _ => 0.022f, _ => Hex(0xC8D0C8), 18, 8, rootOcclusion: 1);
        it.Box(at, V(0.125f, 0.105f, 0.03f), gold);
        it.Dome(at + V(0, 0.015f, -0.032f), V(0.030f, 0, 0), V(0, 0.030f, 0), 0.002f, [(1, dark, dark)], 12);
        it.Box(at + V(0, -0.03f, -0.034f), V(0.012f, 0.035f, 0.003f), dark);
    }

    static void Ball(MeshBuilder it, Vector3 at, float radiusX, float radiusY, Vector3 color) =>
        it.Dome(at, V(radiusX, 0, 0), V(0, radiusY, 0), radiusX * 0.6f, [(1, Mix(color, Vector3.One, 0.25f), color * 0.85f)], 16);

    public static void Pebbles(MeshBuilder it)
    {
        it.Gloss = 0.9f;
        foreach (var (x, y, color) in ((float, float, int)[])[(-0.20f, 0.10f, 0x9AC8C0), (0.02f, 0.13f, 0xE8D8C0), (0.22f, 0.09f, 0xB0A8D0),
            (-0.28f, 0, 0xF0C0B8), (-0.09f, 0.01f, 0x7AB0B8), (0.11f, 0, 0xC8D8A8), (0.28f, -0.01f, 0xA8C0E0)])
            Ball(it, V(x, y, -0.05f - 0.1f * (0.15f - y)), 0.115f, 0.075f, Hex(color));
    }

    public static void Medals(MeshBuilder it)
    {
        for (int i = 0; i < 4; i++)
        {
            float x = (i - 1.5f) * 0.17f, y = 0.02f + 0.04f * (i % 2);
            it.Leaf([V(x, y + 0.26f, -0.05f), V(x, y, -0.08f)], V(1, 0, 0), _ => 0.038f, _ => Hex(i % 2 == 0 ? 0xE8402F : 0x4A7AE0), 1, 0);
            Ball(it, V(x, y, -0.12f), 0.085f, 0.085f, gold);
            Chimes.Star(it, V(x, y, -0.18f), 0.05f);
        }
    }

    public static void Picnic(MeshBuilder it)
    {
        it.Merge(Fruits.Apple(), Matrix4x4.CreateScale(0.30f) * Matrix4x4.CreateTranslation(-0.22f, 0.07f, -0.06f));
        it.Gloss = 0.3f;
        Ball(it, V(0.02f, 0.05f, -0.08f), 0.12f, 0.12f, Hex(0xD8964A));                                  // a biscuit
        for (int i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 1.05f);
            Ball(it, V(0.02f + sin * 0.06f * (i % 2 + 0.4f), 0.05f + cos * 0.065f, -0.155f), 0.017f, 0.017f, Hex(0x6A3A28));
        }
        it.Loft([V(0.16f, 0.24f, -0.06f), V(0.27f, 0.02f, -0.1f)], t => 0.055f * (1 - 0.8f * t), _ => Hex(0xFF9030), 10, 10, rootOcclusion: 1);
        for (int i = -1; i <= 1; i++) Fruits.Leaf(it, V(0.16f, 0.23f, -0.06f), Vector3.Normalize(V(-0.3f + i * 0.5f, 1, -0.1f)), 0.13f);
        Ball(it, V(-0.06f, -0.01f, -0.16f), 0.055f, 0.055f, Hex(0xE84A5A));
    }

    public static void GoldenAcorn(MeshBuilder it)
    {
        it.Dome(V(0, 0.02f, -0.02f), V(0.33f, 0, 0), V(0, 0.09f, 0), 0.06f, [(1, Hex(0x9AC85A), Hex(0x5A8A3A))], 22);         // on moss
        it.Gloss = 1;
        it.Glow = 0.4f;
        it.SmoothLathe(V(0, 0.04f, -0.16f), [(0, 0, gold), (0.035f, 0.03f, gold), (0.105f, 0.11f, Hex(0xFFE27A)), (0.10f, 0.18f, gold)], 18);
        it.Lathe(V(0, 0.04f, -0.16f),
            [(0.125f, 0.17f, gold * 0.75f), (0.12f, 0.22f, gold * 0.9f), (0.05f, 0.29f, gold), (0.012f, 0.30f, gold), (0.012f, 0.35f, gold)], 16,
            0.03f);
    }

    public static void Letters(MeshBuilder it)
    {
        int[] papers = [0xFFF6E4, 0xFFE0EA, 0xE8F0FF, 0xFFF0C0, 0xFFF6E4];
        for (int i = 0; i < 5; i++)
        {
            var rotation = Euler(0, 0, (i - 2) * -0.22f);
            Vector3 at = V((i - 2) * 0.125f, 0.07f + 0.05f * (i % 2), -0.04f - 0.02f * i);
            it.Box(at, V(0.125f, 0.09f, 0.006f), Hex(papers[i]), rotation);
            for (int side = -1; side <= 1; side += 2)
                it.Loft([at + Vector3.Transform(V(0.12f * side, 0.085f, -0.01f), rotation), at + V(0, -0.005f, -0.01f)], _ => 0.005f, _ => Hex(0xD8A8B8),
                    1, 4, rootOcclusion: 1);
            Ball(it, at + V(0, -0.01f, -0.01f), 0.026f, 0.026f, Hex(0xE03A60));
        }
    }

    public static void SleepingStar(MeshBuilder it)
    {
        it.Dome(V(0, -0.01f, 0), V(0.33f, 0, 0), V(0, 0.10f, 0), 0.06f, [(1, Hex(0x8A9AF0), Hex(0x5A6AD0))], 22);
        Chimes.Star(it, V(0, 0.15f, -0.12f), 0.19f);
        for (int side = -1; side <= 1; side += 2)                                                          // closed eyes: the star is asleep
            it.Loft([V(0.055f * side - 0.026f, 0.16f, -0.2f), V(0.055f * side, 0.145f, -0.2f), V(0.055f * side + 0.026f, 0.16f, -0.2f)], _ => 0.007f,
                _ => dark, 6, 4, rootOcclusion: 1);
        it.Loft([V(-0.02f, 0.105f, -0.2f), V(0, 0.097f, -0.2f), V(0.02f, 0.105f, -0.2f)], _ => 0.005f, _ => dark, 6, 4, rootOcclusion: 1);
        it.Dome(V(0, 0, -0.2f), V(0.30f, 0, 0), V(0, 0.075f, 0), 0.03f, [(1, Hex(0xB8C8FF), Hex(0x7A8AE8))], 22);
    }

    // The emblems of seven horses, as flowers from friends.
    public static void FriendsFlowers(MeshBuilder it)
    {
        for (int i = 0; i < 7; i++) it.AddEmblem(Herd.All[i], V((i - 3) * 0.10f, 0.07f + 0.08f * (i % 2), -0.08f - 0.01f * i), 0.12f);
    }

    // A glowing question mark, because players are asked what they think is inside.
    public static void Question(MeshBuilder it)
    {
        it.Glow = 1;
        Ball(it, V(0, 0.11f, -0.02f), 0.27f, 0.17f, Hex(0xFFF0A8));
        it.Loft([V(-0.07f, 0.19f, -0.24f), V(-0.01f, 0.25f, -0.24f), V(0.065f, 0.20f, -0.24f), V(0.045f, 0.13f, -0.24f), V(0, 0.10f, -0.24f),
            V(0, 0.06f, -0.24f)], _ => 0.022f, _ => Hex(0x6A44C8), 20, 7, rootOcclusion: 1);
        Ball(it, V(0, 0.005f, -0.24f), 0.027f, 0.027f, Hex(0x6A44C8));
    }

    public static void Scarf(MeshBuilder it)
    {
        for (int i = 0; i < 3; i++)
            it.Loft([V(-0.30f + i * 0.03f, 0.02f + i * 0.05f, -0.05f - 0.03f * i), V(0, 0.10f + i * 0.045f, -0.10f - 0.03f * i),
                V(0.30f - i * 0.03f, 0.02f + i * 0.05f, -0.05f - 0.03f * i)],
                _ => 0.055f, t => Hex((int)(t * 9 + i) % 2 == 0 ? 0xFF6A6A : 0xFFFFFF), 27, 10, rootOcclusion: 1);
        it.Leaf([V(0.18f, 0.08f, -0.22f), V(0.20f, -0.05f, -0.32f), V(0.22f, -0.22f, -0.33f)], V(1, 0.1f, 0), _ => 0.062f, t =>
            Hex((int)(t * 5.9f) % 2 == 0 ? 0xFF6A6A : 0xFFFFFF), 12, 0);
        for (int i = 0; i < 5; i++) it.Leaf([V(0.165f + i * 0.026f, -0.21f, -0.34f), V(0.17f + i * 0.027f, -0.27f, -0.34f)], V(1, 0, 0), _ => 0.008f,
            _ => Hex(0xFF6A6A), 1, 0);
    }

    public static void Ribbons(MeshBuilder it)
    {
        int[] colors = [0xFF5AA8, 0xFFD04A, 0x5AD8C8, 0x9A6AF0, 0xFF8A5A];
        for (int i = 0; i < colors.Length; i++)
        {
            float x = (i - 2) * 0.13f;
            int index = i;
            it.Leaf([V(x * 0.6f, 0, -0.02f), V(x * 1.2f - 0.06f, 0.20f, -0.08f), V(x + 0.07f, 0.27f - 0.03f * MathF.Abs(i - 2), -0.14f),
                V(x * 1.1f + 0.02f, 0.07f, -0.22f), V(x * 1.25f, -0.08f, -0.33f), V(x * 1.3f + 0.04f, -0.25f, -0.33f)],
                V(1, 0.2f, 0), _ => 0.036f, t => Hex(colors[index]) * (0.85f + 0.25f * MathF.Sin(t * 14)), 26, 0);
        }
    }
}
