namespace Velmora.Stage;

/// <summary>Dancer: the figure on the plate. CrankX: how far out the crank is. CustomEmblem: replaces the emblem on the front.</summary>
sealed record MusicBox(Action<MeshBuilder>? Dancer, Func<Breed, bool, MeshBuilder>? Box = null, float CrankX = 0.37f, Action<MeshBuilder>? CustomEmblem = null);

/// <summary>The shape of a closed music box hints at its tune; an open one usually shows a figure on its plate.</summary>
static class MusicBoxes
{
    static readonly Vector3 gold = Hex(Paints.Gold), cream = Hex(0xFFF0D6), dark = Hex(0x3A1A38), bark = Hex(0x8A5E3E);
    static readonly Vector3 plate = V(0, -0.05f, -0.02f);

    public static MeshBuilder Make(Breed horse, bool isOpen)
    {
        var look = Home.Of(horse).MusicBox;
        var it = (look.Box ?? Box)(horse, isOpen);
        it.Gloss = 0.7f;
        it.Loft([V(look.CrankX, -0.24f, 0), V(look.CrankX + 0.10f, -0.24f, 0), V(look.CrankX + 0.10f, -0.13f, 0)], _ => 0.02f, _ => gold, 6, 6);
        it.Lathe(V(look.CrankX + 0.10f, -0.15f, 0), [(0, 0, horse.HairColor), (0.035f, 0.03f, horse.HairColor), (0, 0.065f, horse.HairColor)], 8);
        if (look.CustomEmblem != null) look.CustomEmblem(it);
        else it.AddEmblem(horse, V(0, -0.24f, -0.27f), 0.12f);
        it.Gloss = 0.4f;
        if (isOpen) look.Dancer?.Invoke(it);
        return it;
    }

    static MeshBuilder Box(Breed horse, bool isOpen)
    {
        var model = new SdfModel { Gloss = 0.35f, Blend = 0.01f, Color = Emblem.ColorOf(horse) };
        model.Box(V(0, -0.25f, 0), V(0.36f, 0.16f, 0.25f), 0.04f);
        model.Color = Emblem.PaleColorOf(horse);
        if (isOpen) model.Box(V(0, 0.09f, 0.24f), V(0.36f, 0.21f, 0.04f), 0.04f, Euler(-0.2f));
        else model.Box(V(0, -0.03f, 0), V(0.385f, 0.065f, 0.28f), 0.045f);
        var it = model.Build(0.026f, 0.9f, 0.05f);
        it.Gloss = 0.7f;
        it.Box(V(0, -0.095f, 0), V(0.372f, 0.016f, 0.265f), gold);
        for (int side = -1; side <= 1; side += 2) it.Lathe(V(0.28f * side, -0.46f, -0.18f),
            [(0.03f, 0, gold * 0.8f), (0.045f, 0.03f, gold), (0.03f, 0.06f, gold)], 10);
        if (isOpen) it.Lathe(V(0, -0.08f, 0), [(0.20f, 0, gold), (0.18f, 0.03f, gold * 1.1f), (0, 0.035f, cream)], 20);
        return it;
    }

    // It plays a march.
    public static MeshBuilder Drum(Breed _, bool isOpen)
    {
        Vector3 red = Hex(0xD8382F);
        var it = new MeshBuilder { Gloss = 0.4f };
        it.Lathe(V(0, -0.42f, 0),
            [(0.33f, 0, gold * 0.8f), (0.355f, 0.02f, gold), (0.355f, 0.055f, gold), (0.33f, 0.06f, red * 0.85f), (0.33f, 0.31f, red * 1.1f),
            (0.355f, 0.315f, gold), (0.355f, 0.36f, gold), (0.32f, 0.375f, cream), (0, 0.385f, cream)], 30);
        var cord = new Vector3[17];
        for (int i = 0; i < cord.Length; i++)
        {
            var (sin, cos) = MathF.SinCos((i / 16f - 0.5f) * MathF.PI);
            cord[i] = V(sin * 0.345f, i % 2 == 0 ? -0.355f : -0.12f, -cos * 0.345f);
        }
        for (int i = 0; i < 16; i++) it.Loft([cord[i], cord[i + 1]], _ => 0.011f, _ => cream, 1, 5, rootOcclusion: 1);
        for (int side = -1; side <= 1; side += 2)
        {
            Vector3 foot = V(0.10f * side, 0, -0.16f), tip = isOpen ? V(0.34f * side, 0.30f, -0.14f) : V(-0.20f * side, 0.05f, -0.2f + 0.05f * side);
            if (!isOpen) foot = V(0.30f * side, 0.01f, -0.2f + 0.05f * side);
            it.Loft([foot, tip], _ => 0.017f, _ => Hex(0xC98B54), 1, 6, rootOcclusion: 1);
            it.Lathe(tip - V(0, 0.03f, 0), [(0, 0, cream), (0.035f, 0.03f, cream), (0, 0.065f, cream)], 9);
        }
        return it;
    }

    public static MeshBuilder Stump(Breed _, bool isOpen)
    {
        var model = new SdfModel { Gloss = 0.1f, Blend = 0.05f, Color = bark, Displacement = p => 0.010f * MathF.Sin(MathF.Atan2(p.X, p.Z) * 16 + p.Y * 3) };
        model.Cylinder(V(0, -0.42f, 0), V(0, -0.09f, 0), 0.36f, 0.32f, 0.02f);
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 1.26f + 0.3f);
            model.Capsule(V(sin * 0.30f, -0.30f, -cos * 0.30f), V(sin * 0.45f, -0.42f, -cos * 0.42f), 0.08f, 0.035f);
        }
        model.Patch(V(0, -0.42f, 0), V(0.6f, 0.10f, 0.6f), Hex(0x86B04A), 0.5f);
        var it = model.Build(0.026f, 0.9f, 0.05f);
        float top = isOpen ? 0.10f : -0.04f;
        Vector3 up = isOpen ? V(0, 0.23f, 0.02f) : V(0, 0.07f, 0.25f);
        it.Dome(V(0, top, isOpen ? 0.22f : 0), V(0.32f, 0, 0), up, 0.02f,
            [(0.22f, Hex(0xF0C888), Hex(0xF0C888)), (0.28f, bark, bark), (0.50f, Hex(0xF0C888), Hex(0xE8BC7A)), (0.55f, bark, bark),
                (0.86f, Hex(0xF0C888), Hex(0xE8BC7A)), (1, bark, bark)], 26);
        return it;
    }

    // Open, it is full of falling snow.
    public static MeshBuilder SnowGlobe(Breed horse, bool isOpen)
    {
        var it = new MeshBuilder { Gloss = 0.4f };
        Vector3 blue = Hex(0x5CB8D8), snow = Vector3.One;
        it.Lathe(V(0, -0.46f, 0),
            [(0, 0, blue * 0.7f), (0.34f, 0, blue * 0.7f), (0.35f, 0.05f, blue), (0.29f, 0.15f, blue * 1.1f), (0.30f, 0.18f, gold), (0.27f, 0.20f, gold),
            (0, 0.2f, snow)], 28);
        it.Glow = 0.5f;
        it.Dome(V(0, 0.05f, 0.05f), V(0.36f, 0, 0), V(0, 0.36f, 0), 0.02f, [(0.90f, Hex(0x8AD0F4), Hex(0xC8EEFF)), (1, snow, Hex(0xBFE8FF))], 36);
        it.Glow = 0.2f;
        it.Dome(V(0, -0.20f, 0), V(0.26f, 0, 0), V(0, 0.09f, 0), 0.04f, [(1, snow, Hex(0xD8ECFF))], 24);
        foreach (var (x, size) in ((float, float)[])[(-0.13f, 0.8f), (0.10f, 1.1f)])
            for (int i = 0; i < 3; i++)
                it.Lathe(V(x, -0.19f + i * 0.09f * size, -0.08f),
                    [((0.105f - 0.022f * i) * size, 0, Hex(0x3F9A7A)), ((0.04f - 0.01f * i) * size, 0.09f * size, Hex(0x5AB890)), (0, 0.13f * size, snow)], 12);
        it.Glow = 0.9f;
        for (int i = 0; i < (isOpen ? 34 : 8); i++)
        {
            float distance = 0.30f * MathF.Sqrt(Hash(i + 9));
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            float size = isOpen ? 0.020f : 0.013f;
            it.Dome(V(sin * distance, 0.06f + cos * distance, -0.22f), V(size, 0, 0), V(0, size, 0), 0.004f, [(1, snow, snow)], 8);
        }
        it.Glow = 0.6f;
        it.Loft([V(-0.25f, 0.12f, -0.24f), V(-0.20f, 0.24f, -0.24f), V(-0.09f, 0.31f, -0.24f)], t => 0.018f * MathF.Sin(MathF.PI * (0.1f + 0.8f * t)), _ =>
            snow, 8, 6, rootOcclusion: 1);
        it.Glow = 0;
        return it.AddEmblem(horse, V(0, -0.37f, -0.34f), 0.08f);
    }

    // Shows the clockwork that plays the song.
    public static void Cogs(MeshBuilder it)
    {
        it.Dome(V(0, -0.25f, -0.26f), V(0.27f, 0, 0), V(0, 0.12f, 0), 0.004f, [(0.92f, Hex(0x2E1E5A), Hex(0x4A3A8A)), (1, gold, gold)], 26);
        foreach (var (x, y, size) in ((float, float, float)[])[(-0.10f, -0.25f, 0.105f), (0.07f, -0.22f, 0.08f), (0.17f, -0.29f, 0.055f)])
        {
            it.Blossom(V(x, y, -0.275f), V(0, 0, -1), size, 9, gold * 0.8f, gold, gold, 0, 0.17f);
            it.Dome(V(x, y, -0.285f), V(size * 0.74f, 0, 0), V(0, size * 0.74f, 0), 0.01f, [(0.3f, Hex(0x4A3A8A), Hex(0x4A3A8A)), (1, Hex(0xFFE08A), gold)],
                16);
        }
    }

    public static void Moon(MeshBuilder it)
    {
        var moon = new SdfModel { Gloss = 0.2f, Glow = 0.5f, Blend = 0.01f, Color = Hex(0xFFE88A) };        // for a lullaby
        moon.Ellipsoid(plate + V(0, 0.23f, 0), V(0.19f, 0.19f, 0.07f));
        moon.Subtracts = true;
        moon.Ellipsoid(plate + V(0.10f, 0.28f, 0), V(0.155f, 0.155f, 0.3f));
        it.Merge(moon.Build(0.016f, 0.5f, 0.03f));
    }

    public static void Stars(MeshBuilder it)
    {
        Chimes.Star(it, plate + V(0, 0.24f, -0.05f), 0.17f);
        Chimes.Star(it, plate + V(-0.22f, 0.16f, -0.05f), 0.07f);
        Chimes.Star(it, plate + V(0.22f, 0.19f, -0.05f), 0.08f);
    }

    public static void Heart(MeshBuilder it)
    {
        var heart = new SdfModel { Gloss = 0.6f, Blend = 0.03f, Color = Hex(0xF0506A) };                    // for Thorn, who secretly loves the tune
        for (int side = -1; side <= 1; side += 2) heart.Capsule(plate + V(0.068f * side, 0.26f, -0.05f), plate + V(0, 0.11f, -0.05f), 0.085f, 0.02f);
        it.Merge(heart.Build(0.018f, 0.6f, 0.03f));
    }

    public static void Note(MeshBuilder it)
    {
        it.Gloss = 0.7f;
        it.Loft([plate + V(0.10f, 0.36f, -0.06f), plate + V(0.10f, 0.10f, -0.06f)], _ => 0.016f, _ => gold, 1, 6, rootOcclusion: 1);
        it.Loft([plate + V(-0.10f, 0.31f, -0.06f), plate + V(-0.10f, 0.06f, -0.06f)], _ => 0.016f, _ => gold, 1, 6, rootOcclusion: 1);
        it.Loft([plate + V(-0.11f, 0.31f, -0.06f), plate + V(0.11f, 0.36f, -0.06f)], _ => 0.034f, _ => gold, 1, 6, rootOcclusion: 1);
        for (int side = -1; side <= 1; side += 2) it.Dome(plate + V(0.10f * side - 0.045f, 0.075f + 0.02f * side, -0.06f), V(0.065f, 0.015f, 0),
            V(-0.01f, 0.05f, 0), 0.03f, [(1, Hex(0xFFE08A), gold)], 14);
    }

    public static void Ballerina(MeshBuilder it)
    {
        it.Lathe(plate, [(0, 0.02f, gold), (0.02f, 0.02f, cream), (0.02f, 0.16f, cream)], 6);               // her skirt is an orchid
        it.Blossom(plate + V(0, 0.14f, -0.04f), V(0, -1.2f, -1), 0.18f, 10, Hex(0xD040B0), Hex(0xFFC8F4), gold, 0.1f, 0.42f);
        it.Lathe(plate + V(0, 0.15f, -0.07f),
            [(0.035f, 0, Hex(0xD040B0)), (0.045f, 0.08f, Hex(0xFF8AE0)), (0.018f, 0.11f, cream), (0.06f, 0.16f, cream), (0.05f, 0.22f, cream),
            (0, 0.25f, Hex(0x8A3BB0))], 14);
        for (int side = -1; side <= 1; side += 2) it.Loft([plate + V(0.03f * side, 0.25f, -0.05f), plate + V(0.13f * side, 0.31f, -0.06f),
            plate + V(0.05f * side, 0.45f, -0.06f)], _ => 0.014f, _ => cream, 8, 6, rootOcclusion: 1);
    }

    // A laughing head on a spring.
    public static void Joker(MeshBuilder it)
    {
        var spring = new Vector3[26];
        for (int i = 0; i < spring.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 1.05f);
            spring[i] = plate + V(cos * 0.055f, 0.02f + i * 0.006f, sin * 0.05f - 0.03f);
        }
        it.Loft(spring, _ => 0.010f, _ => Hex(0xD8D0E0), 90, 5, rootOcclusion: 1);
        var head = plate + V(0, 0.28f, -0.04f);
        it.Merge(new SdfModel { Gloss = 0.4f, Color = Hex(0xFFC84A) }.Ellipsoid(head, V(0.15f, 0.14f, 0.12f)).Build(0.02f, 0.5f, 0.03f));
        for (int side = -1; side <= 1; side += 2) it.Dome(head + V(0.055f * side, 0.035f, -0.115f), V(0.020f, 0, 0), V(0, 0.030f, 0), 0.01f, [(1, dark, dark)],
            10);
        it.Dome(head + V(0, 0, -0.13f), V(0.032f, 0, 0), V(0, 0.032f, 0), 0.03f, [(1, Hex(0xFF6A4A), Hex(0xE03A2A))], 12);
        it.Dome(head + V(0, -0.055f, -0.115f), V(0.062f, 0, 0), V(0, 0.035f, 0), 0.004f, [(1, Hex(0x8A2A3A), Hex(0xFF7A8A))], 14);
        for (int i = -1; i <= 1; i++)
        {
            var tip = head + V(0.15f * i, 0.24f - 0.05f * i * i, -0.02f);
            it.Loft([head + V(0.05f * i, 0.10f, -0.02f), tip], t => 0.055f * (1 - 0.8f * t), _ => Hex(i == 0 ? 0xE8482A : 0x5AA84A), 4, 8, rootOcclusion: 1);
            it.Lathe(tip - V(0, 0.02f, 0), [(0, 0, gold), (0.026f, 0.025f, gold), (0, 0.05f, gold)], 8);
        }
    }

    /// <summary>Seen from the side, about one unit high, its feet at the origin.</summary>
    public static MeshBuilder TinyHorse(Breed horse)
    {
        var model = new SdfModel { Gloss = 0.4f, Blend = 0.07f, Color = horse.CoatColor };
        model.Ellipsoid(V(0, 0.42f, 0), V(0.27f, 0.17f, 0.15f)).Capsule(V(-0.18f, 0.46f, 0), V(-0.30f, 0.76f, 0), 0.12f, 0.09f)
            .Capsule(V(-0.30f, 0.80f, 0), V(-0.46f, 0.72f, 0), 0.105f, 0.075f);
        model.Capsule(V(-0.27f, 0.86f, 0), V(-0.25f, 0.97f, 0), 0.04f, 0.012f);
        foreach (var (x, foot, lift) in ((float, float, float)[])[(-0.18f, -0.33f, 0.20f), (-0.14f, -0.14f, 0), (0.16f, 0.20f, 0), (0.20f, 0.34f, 0.04f)])
            model.Capsule(V(x, 0.34f, 0), V(foot, lift + 0.04f, 0), 0.075f, 0.045f);
        var it = model.Build(0.03f, 0.7f, 0.05f);
        it.Loft([V(-0.30f, 0.94f, -0.04f), V(-0.14f, 0.84f, -0.06f), V(-0.08f, 0.58f, -0.07f)], t => 0.10f * MathF.Sin(MathF.PI * (0.15f + 0.75f * t)), t =>
            Mix(horse.HairColor, horse.HairTipColor, t), 10, 7, 0.5f);
        it.Loft([V(0.24f, 0.50f, 0), V(0.42f, 0.56f, 0), V(0.50f, 0.30f, 0)], t => 0.10f * MathF.Sin(MathF.PI * (0.15f + 0.8f * t)), t =>
            Mix(horse.HairColor, horse.HairTipColor, t), 10, 7, 0.6f);
        return it.Dome(V(-0.36f, 0.80f, -0.11f), V(0.024f, 0, 0), V(0, 0.032f, 0), 0.01f, [(1, dark, dark)], 10);
    }
}
