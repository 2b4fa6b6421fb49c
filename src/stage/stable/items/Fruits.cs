namespace Velmora.Stage;

/// <summary>The horse's food, in soft shapes: about one unit high, centered on the origin, facing -z.</summary>
static class Fruits
{
    /// <summary>In the order of the shelf.</summary>
    public static readonly (string id, string spriteName, Func<MeshBuilder> make)[] All =
    [
        (eFoodId.APPLE, "Apple", () => Apple()), (eFoodId.CARROT, "Carrot", Carrot), (eFoodId.CORN_COB, "Corn", Corn),
        (eFoodId.BANANA, "Banana", Banana), (eFoodId.WATERMELON, "Watermelon", Watermelon),
        (eFoodId.GOLDEN_APPLE, "GoldenApple", GoldenApple),
    ];

    /// <summary>One leaf, light at its tip.</summary>
    public static MeshBuilder Leaf(MeshBuilder mesh, Vector3 at, Vector3 direction, float length) =>
        mesh.Leaf([at, at + direction * length * 0.5f + V(0, 0.04f, 0), at + direction * length],
            V(direction.Y, -direction.X, 0.2f), t => length * 0.26f * MathF.Sin(MathF.PI * (0.08f + t * 0.84f)),
            t => Mix(Hex(Paints.Leaf), Hex(0xC8EC82), t), 4, 0.2f);

    public static MeshBuilder Apple(int color = 0xE8403A, int topColor = 0xFF8A5A)
    {
        const int steps = 24;
        var it = new MeshBuilder { Gloss = 0.7f, Glow = topColor == 0xFFF0A0 ? 0.25f : 0 };
        var profile = new (float, float, Vector3)[steps + 1];
        for (int i = 0; i <= steps; i++)
        {
            float angle = i * MathF.PI / steps, sin = MathF.Max(0, MathF.Sin(angle)), cos = MathF.Cos(angle);
            float hollow = 0.14f * MathF.Pow(1 - sin, 3) * MathF.Sign(cos) * (angle > 1.6f ? 1 : 0.5f);
            profile[i] = (0.47f * MathF.Pow(sin, 0.8f) * (1 - 0.10f * MathF.Max(0, cos)),
                -0.40f * cos + hollow, Mix(Hex(color) * (0.72f + 0.3f * i / steps), Hex(topColor), SmoothStep(13, 22, i)));
        }
        it.Lathe(V(0, -0.05f, 0), profile, 40);
        (it.Gloss, it.Glow) = (0.1f, 0);
        it.Loft([V(0, 0.2f, 0), V(0.02f, 0.36f, 0), V(0.08f, 0.48f, 0)], _ => 0.028f, _ => Hex(0x7A4A2E), 4, 6);
        return Leaf(it, V(0.03f, 0.36f, -0.02f), Vector3.Normalize(V(-0.9f, 0.35f, -0.2f)), 0.34f);
    }

    // Two glints set it apart from an orange.
    static MeshBuilder GoldenApple()
    {
        var it = Apple(0xFFD02A, 0xFFF0A0);
        it.Glow = 1;
        foreach (var (x, y, size) in ((float, float, float)[])[(-0.17f, 0.08f, 0.24f), (0.2f, -0.17f, 0.15f)])
            for (int i = 0; i < 4; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.PI / 2);
                it.Leaf([V(x, y, -0.5f), V(x + cos * size / 2, y + sin * size / 2, -0.5f), V(x + cos * size, y + sin * size, -0.5f)], V(sin, -cos, 0),
                    t => size * 0.2f * (1 - t) * (1 - t), _ => Vector3.One, 5, 0);
            }
        return it;
    }

    static MeshBuilder Carrot()
    {
        var it = new MeshBuilder { Gloss = 0.35f };
        var down = V(-0.62f, -0.78f, 0);
        it.Loft([-down * 0.28f, down * 0.1f, down * 0.68f], t => 0.19f * MathF.Pow(1 - t * 0.96f, 0.62f) * (1 + 0.05f * MathF.Sin(t * 40)),
            t => Mix(Hex(0xFFA040), Hex(0xFF8A2E) * 0.92f, t), 26, 14);
        for (int i = -2; i <= 2; i++) Leaf(it, -down * 0.24f, Vector3.Normalize(-down + V(down.Y, -down.X, 0) * i * 0.38f), 0.40f - 0.04f * Math.Abs(i));
        return it;
    }

    static MeshBuilder Corn()
    {
        var model = new SdfModel
        {
            Gloss = 0.45f, Color = Hex(0xFFC93A),
            Displacement = p => 0.012f - 0.020f * MathF.Abs(MathF.Sin(MathF.Atan2(p.X, p.Z) * 6) * MathF.Sin(p.Y * 26))
        };
        model.Capsule(V(0, -0.25f, 0), V(0, 0.30f, 0), 0.20f, 0.13f).Paint((p, _) => Mix(Hex(0xF0992A), Hex(0xFFE27A), SmoothStep(-0.3f, 0.4f, p.Y)));
        var it = model.Build(0.022f, 0.8f, 0.03f);
        it.Gloss = 0.1f;
        foreach (var (x, z) in ((float, float)[])[(-0.27f, -0.10f), (0.27f, -0.10f), (0, 0.2f), (-0.12f, -0.22f), (0.14f, -0.21f)])
            it.Leaf([V(x * 0.3f, -0.50f, z * 0.3f), V(x * 1.1f, -0.18f, z * 1.1f), V(x * 1.3f, 0.16f - MathF.Abs(z) * 0.5f, z * 1.1f)], V(-z, 0, x),
                t => 0.15f * MathF.Sin(MathF.PI * (0.16f + t * 0.80f)), t => Mix(Hex(0x5FAE46), Hex(0xBCE47A), t), 6, 0.35f);
        return it;
    }

    static MeshBuilder Banana()
    {
        var it = new MeshBuilder { Gloss = 0.35f };
        foreach (float k in (float[])[1, 0])
            it.Loft([V(0.30f, 0.44f, k * 0.12f), V(0.16f - 0.14f * k, 0.12f, k * 0.1f),
                V(-0.06f - 0.12f * k, -0.20f, k * 0.1f), V(-0.44f, -0.26f - 0.04f * k, k * 0.1f)],
                t => 0.018f + 0.125f * MathF.Pow(MathF.Sin(MathF.PI * (0.06f + t * 0.88f)), 0.55f),
                t => t is < 0.07f or > 0.95f ? Hex(0x7A5230) : Mix(Hex(0xFFE066), Hex(0xF6B92E), t * 0.8f), 26, 7);
        return it;
    }

    // A half slice with its seeds.
    static MeshBuilder Watermelon()
    {
        var model = new SdfModel { Gloss = 0.3f, Blend = 0.01f };
        model.Cylinder(V(0, 0.20f, 0.12f), V(0, 0.20f, -0.12f), 0.52f, 0.52f, 0.04f);
        model.Subtracts = true;
        model.Box(V(0, 0.70f, 0), V(1, 0.5f, 1), 0.03f);
        model.Subtracts = false;
        model.Paint((p, _) =>
        {
            float r = V(p.X, p.Y - 0.20f, 0).Length(), angle = MathF.Atan2(p.X, p.Y - 0.20f);
            return r > 0.46f ? Hex(MathF.Sin(angle * 26) > 0.2f ? 0x3F9A4A : 0x7CCB5A) : r > 0.42f ? Hex(0xE8F6B8) : Mix(Hex(0xFF8A8A), Hex(0xF0465A), r * 2);
        });
        var it = model.Build(0.012f, 0.8f, 0.03f);
        for (int i = 0; i < 9; i++)
        {
            float angle = -1.15f + i * 0.29f, r = i % 2 == 0 ? 0.32f : 0.19f;
            it.Dome(V(MathF.Sin(angle) * r, 0.16f - MathF.Cos(angle) * r, -0.122f),
                V(0.020f, 0, 0), V(0, 0.034f, 0), 0.012f, [(1, Hex(0x4A2A30), Hex(0x3A1A28))], 8);
        }
        return it;
    }
}
