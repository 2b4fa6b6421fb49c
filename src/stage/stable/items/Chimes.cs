namespace Velmora.Stage;

/// <summary>Hang: adds the pieces on one string, given its x, its lower end and its number. CustomEmblem: replaces the emblem on the roof.</summary>
sealed record Chime(Action<MeshBuilder, float, float, int> Hang, string Sound = "Decor_WindChime", Func<MeshBuilder, MeshBuilder>? CustomEmblem = null);

/// <summary>Ten wind chimes: five strings under a small roof.</summary>
static class Chimes
{
    const float Spacing = 0.165f;
    static readonly Vector3 thread = Hex(0xFFF0D6), gold = Hex(Paints.Gold), wood = Hex(0xA86E44);

    public static MeshBuilder Make(Breed horse)
    {
        var home = Home.Of(horse);
        bool isWooden = home.IsRustic;
        Vector3 pale = Emblem.PaleColorOf(horse), roof = isWooden ? wood : Emblem.ColorOf(horse);
        var it = new MeshBuilder { Gloss = 0.25f };
        it.Loft([V(0, 0.52f, 0), V(0, 0.40f, 0)], _ => 0.012f, _ => wood, 2, 5);
        it.Lathe(V(0, 0.28f, 0), [(0.42f, 0, roof * 0.8f), (0.43f, 0.035f, roof), (0.20f, 0.12f, isWooden ? wood * 1.2f : pale), (0, 0.15f, pale)], 26);
        for (int i = 0; i < 5; i++) home.Chime.Hang(it, (i - 2) * Spacing, -0.10f - 0.10f * (i % 2) - 0.05f * (2 - Math.Abs(i - 2)), i);
        if (home.Chime.CustomEmblem != null) return home.Chime.CustomEmblem(it);
        it.Gloss = 0.3f;
        return it.AddEmblem(horse, V(0, 0.36f, -0.30f), 0.13f);
    }

    public static void Tube(MeshBuilder it, float x, float low, bool isWood)
    {
        it.Gloss = isWood ? 0.1f : 0.9f;
        it.Loft([V(x, 0.28f, -0.02f), V(x, 0.18f, -0.02f)], _ => 0.007f, _ => thread, 1, 4);
        it.Loft([V(x, 0.20f, -0.02f), V(x, low - 0.24f, -0.02f)], _ => isWood ? 0.062f : 0.042f,
            t => isWood ? wood * (0.95f + 0.18f * MathF.Sin(t * 34 + x * 30)) : Mix(Hex(0xFFF2A0), Hex(0xFFB42E), t), 18, 10, rootOcclusion: 1);
        if (isWood) it.Dome(V(x, low - 0.17f, -0.085f), V(0.016f, 0, 0), V(0, 0.026f, 0), 0.001f, [(1, wood * 0.4f, wood * 0.4f)], 10);
    }

    public static MeshBuilder Sun(MeshBuilder it)
    {
        it.Glow = 0.5f;
        it.Blossom(V(0, 0.30f, -0.44f), V(0, 0, -1), 0.24f, 12, Hex(0xFFC83A), Hex(0xFF8A2A), gold, 0, 0.16f);
        return it.Dome(V(0, 0.30f, -0.47f), V(0.135f, 0, 0), V(0, 0.135f, 0), 0.03f, [(0.7f, Hex(0xFFF2A0), Hex(0xFFE06A)), (1, Hex(0xFFD850), Hex(0xFFC030))],
            22);
    }

    /// <summary>Two pieces on each string.</summary>
    public static Action<MeshBuilder, float, float, int> Pairs(Action<MeshBuilder, Vector3, int> piece) => (it, x, low, number) =>
    {
        it.Gloss = 0.1f;
        it.Loft([V(x, 0.29f, -0.02f), V(x, low, -0.02f)], _ => 0.007f, _ => thread, 1, 4);
        for (int i = 0; i < 2; i++)
        {
            it.Gloss = 0.9f;
            piece(it, V(x, low + 0.25f * i, -0.04f), number + i);
        }
    };

    public static void Drop(MeshBuilder it, Vector3 at, int _) =>
        it.SmoothLathe(at, [(0, -0.10f, Hex(0x4AB0E0)), (0.06f, -0.07f, Hex(0x6AC8F0)), (0.075f, -0.02f, Hex(0x8AD8F8)), (0.03f, 0.08f, Hex(0xC8F0FF)),
            (0, 0.13f, Vector3.One)], 14);

    public static void Acorn(MeshBuilder it, Vector3 at, int _)
    {
        it.Gloss = 0.4f;
        it.SmoothLathe(at, [(0, -0.13f, Hex(0x8A5228)), (0.02f, -0.10f, Hex(0xB06A30)), (0.068f, -0.03f, Hex(0xD08A40)), (0.066f, 0.02f, Hex(0xC07A38))], 14);
        it.Gloss = 0;
        it.Lathe(at, [(0.082f, 0.01f, Hex(0x6A4428)), (0.080f, 0.04f, Hex(0x8A5E38)), (0.04f, 0.085f, Hex(0x9A6A40)), (0, 0.095f, Hex(0x9A6A40))], 14, 0.05f);
    }

    public static void Rose(MeshBuilder it, Vector3 at, int _)
    {
        for (int ring = 0; ring < 3; ring++)
            it.Blossom(at + V(0, 0, -0.02f * ring), V(0, 0.1f, -1), 0.10f - 0.026f * ring, 6, Hex(0xF0507A), Hex(0xFFB8CC), Hex(0xD83A66), 0.7f, 0.6f,
                ring * 0.5f);
    }

    public static void BellOrFeather(MeshBuilder it, Vector3 at, int number)
    {
        it.Gloss = number % 2 == 0 ? 0.9f : 0.1f;
        if (number % 2 == 0) Bell(it, at, 0xFFE27A, 0xE0A030);
        else it.Leaf([at + V(0, 0.10f, 0), at - V(0.012f, 0.02f, 0), at - V(-0.02f, 0.15f, 0)], V(1, 0, 0),
            t => 0.058f * MathF.Sin(MathF.PI * (0.1f + 0.85f * t)), t => Mix(Vector3.One, Hex(0x7A5AD8), t), 8, 0.3f);
    }

    public static void Icicle(MeshBuilder it, Vector3 at, int _)
    {
        it.Glow = 0.3f;
        it.Loft([at + V(0, 0.10f, 0), at - V(0, 0.17f, 0)], t => 0.060f * (1 - 0.95f * t) * (1 + 0.12f * MathF.Sin(t * 16)), t =>
            Mix(Hex(0xA8E4FF), Hex(0x2A86E4), t), 12, 8, rootOcclusion: 1);  // blue, because snow lies behind them
        it.Glow = 0;
    }

    /// <summary>Five points with a bulging middle.</summary>
    public static void Star(MeshBuilder it, Vector3 at, float radius)
    {
        it.Glow = 0.35f;
        int center = it.AddVertex(at - V(0, 0, radius * 0.35f), -Vector3.UnitZ, Hex(0xFFFAD0));
        for (int i = 0; i < 10; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 10);
            float reach = radius * (i % 2 == 0 ? 1 : 0.48f);
            it.AddVertex(at + V(sin, cos, 0) * reach, Vector3.Normalize(V(sin, cos, -1)), Hex(i % 2 == 0 ? 0xFFE06A : 0xFFC83C));
        }
        for (int i = 0; i < 10; i++) it.AddTriangle(center, center + 1 + i, center + 1 + (i + 1) % 10);
        it.Glow = 0;
    }

    public static void Bell(MeshBuilder it, Vector3 at, int outerColor, int innerColor)
    {
        Vector3 color = Hex(outerColor), low = Hex(innerColor);
        it.Lathe(at, [(0, -0.09f, low * 0.7f), (0.022f, -0.07f, low * 0.7f), (0, -0.05f, low)], 8);
        it.SmoothLathe(at, [(0.085f, -0.065f, low), (0.074f, -0.045f, color), (0.055f, 0.02f, color), (0.03f, 0.065f, color), (0, 0.075f, color)], 16);
    }

    // A fan of ribs.
    public static void Shell(MeshBuilder it, Vector3 at, int number)
    {
        int[] colors = [0xFF9AC8, 0xFFD08A, 0xB08AF0];
        var color = Hex(colors[number % colors.Length]);
        it.Gloss = 0.5f;
        for (int rib = -3; rib <= 3; rib++)
        {
            var (sin, cos) = MathF.SinCos(rib * 0.30f);
            it.Leaf([at + V(0, 0.07f, 0), at + V(sin * 0.07f, 0.07f - cos * 0.07f, -0.015f), at + V(sin * 0.15f, 0.07f - cos * 0.15f, 0)], V(cos, sin, 0),
                t => 0.006f + 0.021f * t, t => Mix(color, Vector3.One, 0.15f + 0.55f * t), 5, 0.4f);
        }
    }
}
