namespace Velmora.Stage;

/// <summary>Motion: how it moves when touched.</summary>
sealed record Friend(string Name, int Color, int BellyColor, TouchMotion Motion, float EarLength = 0, bool HasBeak = false,
    bool HasFeelers = false, int TailColor = 0,
    Action<MeshBuilder>? Extra = null);

/// <summary>A small friend for each horse: round, with a wide smile, and recognizable by its ears, beak or wings.</summary>
static class Friends
{
    static readonly Vector3 cream = Hex(0xFFF0D6), dark = Hex(0x2A1530);

    public static MeshBuilder Make(Friend look)
    {
        string name = look.Name;
        if (name == "Ladybird") return Ladybird(look);
        bool isFrog = name == "Frog";
        var model = new SdfModel { Gloss = 0.3f, Blend = 0.06f, Color = Hex(look.Color) };
        model.Ellipsoid(V(0, -0.16f, 0), V(0.30f, 0.26f, 0.25f)).Ellipsoid(V(0, 0.12f, -0.05f), V(0.29f, 0.23f, 0.23f));
        for (int side = -1; side <= 1; side += 2)
        {
            if (name == "Squirrel") model.Sphere(V(0.215f * side, 0.035f, -0.15f), 0.165f);
            model.Capsule(V(0.13f * side, -0.30f, -0.12f), V(0.15f * side, -0.39f, -0.22f), 0.075f, 0.06f);
            if (isFrog) model.Sphere(V(0.16f * side, 0.30f, -0.08f), 0.095f);
            else if (look.EarLength > 0) model.Capsule(V(0.17f * side, 0.26f, 0), V(0.24f * side, 0.30f + 0.17f * look.EarLength, 0.02f), 0.085f, 0.02f);
        }
        if (look.TailColor != 0)
        {
            model.Color = Hex(look.TailColor);
            model.Capsule(V(0.20f, -0.26f, 0.14f), V(0.38f, 0.08f, 0.16f), 0.09f, 0.13f);
            if (name == "Squirrel") model.Capsule(V(0.38f, 0.10f, 0.16f), V(0.30f, 0.30f, 0.16f), 0.13f, 0.09f);
            if (name == "Fox")
            {
                model.Color = Vector3.One;
                model.Capsule(V(0.39f, 0.12f, 0.16f), V(0.40f, 0.24f, 0.15f), 0.115f, 0.03f);
            }
            model.Color = Hex(look.Color);
        }
        model.Patch(V(0, -0.15f, -0.25f), V(0.19f, 0.21f, 0.12f), Hex(look.BellyColor), 0.4f);
        if (!isFrog) model.Patch(V(0, 0.06f, -0.27f), V(0.20f, 0.13f, 0.13f), Hex(look.BellyColor), 0.4f);
        var it = model.Build(0.026f, 0.9f, 0.04f);
        float eyeX = name == "Owl" ? 0.13f : 0.115f;
        for (int side = -1; side <= 1; side += 2)
        {
            if (name == "Owl") it.Dome(V(eyeX * side, 0.165f, -0.25f), V(0.105f, 0, 0), V(0, 0.11f, 0), 0.02f,
                [(0.8f, Vector3.One, cream), (1, Hex(0xE8B86A), Hex(0xD8A050))], 18);
            Eye(it, isFrog ? V(0.165f * side, 0.305f, -0.165f) : V(eyeX * side, 0.17f, name == "Owl" ? -0.272f : -0.262f), name == "Owl" ? 1.25f : 1);
        }
        if (look.HasBeak) it.Loft([V(0, 0.10f, -0.26f), V(0, 0.07f, -0.33f), V(0, name == "Parrot" ? -0.03f : 0.03f, -0.35f)], t =>
            (name == "Parrot" ? 0.085f : 0.055f) * (1 - t * 0.9f), _ => Hex(0xFFA83A), 8, 10);
        else Smile(it, isFrog ? 1 : 0.55f);
        if (look.HasFeelers) Feelers(it, 0);
        look.Extra?.Invoke(it);
        return it;
    }

    static void Eye(MeshBuilder mesh, Vector3 at, float size = 1)
    {
        mesh.Gloss = 0.9f;
        mesh.Dome(at, V(0.050f, 0, 0) * size, V(0, 0.060f, 0) * size, 0.02f, [(1, dark, Hex(0x5A3A60))], 14);
        mesh.Glow = 1;
        mesh.Dome(at + V(-0.016f, 0.022f, -0.028f) * size, V(0.016f, 0, 0) * size, V(0, 0.019f, 0) * size, 0.004f, [(1, cream, cream)], 8);
        mesh.Glow = 0;
    }

    static void Smile(MeshBuilder mesh, float width, float y = 0, float z = 0) =>
        mesh.Loft([V(-0.17f * width, 0.09f + y, -0.255f + z), V(-0.07f * width, 0.035f + y, -0.29f + z),
            V(0.07f * width, 0.035f + y, -0.29f + z), V(0.17f * width, 0.09f + y, -0.255f + z)], _ => 0.009f, _ => Hex(0x5A2A40), 10, 5, rootOcclusion: 1);

    static void Feelers(MeshBuilder mesh, float y)
    {
        for (int side = -1; side <= 1; side += 2)
        {
            mesh.Loft([V(0.08f * side, 0.30f + y, -0.05f), V(0.12f * side, 0.42f + y, -0.06f), V(0.20f * side, 0.47f + y, -0.08f)], _ => 0.012f, _ => dark, 8, 5);
            mesh.Lathe(V(0.20f * side, 0.45f + y, -0.08f), [(0, 0, cream), (0.035f, 0.03f, Hex(0xFFE27A)), (0, 0.065f, Hex(0xFFE27A))], 8);
        }
    }

    public static void Wings(MeshBuilder mesh, int color, float length)
    {
        mesh.Gloss = 0.4f;
        for (int side = -1; side <= 1; side += 2)
            for (int i = 0; i < 2; i++)
            {
                var direction = V(side * 0.9f, i == 0 ? 0.45f : -0.30f, 0.1f) * length;
                var at = V(0.20f * side, -0.02f, 0.06f);
                mesh.Leaf([at, at + direction * 0.5f, at + direction], V(direction.Y, -direction.X, 0.15f),
                    t => length * 0.42f * MathF.Sin(MathF.PI * (0.12f + t * 0.80f)), t => Mix(Hex(color) * 0.9f, Mix(Hex(color), Vector3.One, 0.35f), t), 6, 0.12f);
            }
    }

    public static void Cape(MeshBuilder mesh)
    {
        mesh.Gloss = 0.3f;
        Vector3 red = Hex(0xE0382F);
        mesh.Leaf([V(-0.14f, 0, 0.08f), V(-0.30f, -0.16f, 0.14f), V(-0.38f, -0.35f, 0.12f)], V(0.7f, -0.5f, 0), t => 0.10f + 0.13f * t, t =>
            Mix(red * 0.8f, red * 1.15f, t), 8, 0.1f);
        mesh.Loft([V(-0.24f, -0.02f, -0.10f), V(-0.12f, -0.06f, -0.25f), V(0.12f, -0.06f, -0.25f), V(0.24f, -0.02f, -0.10f)], _ => 0.036f, _ => red, 14, 8,
            rootOcclusion: 1);
        mesh.Lathe(V(0, -0.11f, -0.29f), [(0, 0, Hex(0xFFB42E)), (0.045f, 0.04f, Hex(0xFFE27A)), (0, 0.085f, Hex(0xFFE27A))], 10);
    }

    // A nut in each cheek, the third in its paws.
    public static void Mouthful(MeshBuilder mesh)
    {
        mesh.Gloss = 0.5f;
        var at = V(0, -0.17f, -0.30f);
        mesh.SmoothLathe(at, [(0, -0.09f, Hex(0xA86A30)), (0.075f, -0.01f, Hex(0xC88A44)), (0.08f, 0.03f, Hex(0xD89A50))], 14);
        mesh.SmoothLathe(at, [(0.098f, 0.02f, Hex(0x6A4428)), (0.09f, 0.07f, Hex(0x8A5E38)), (0, 0.11f, Hex(0x8A5E38))], 14);
        for (int side = -1; side <= 1; side += 2)
            mesh.Loft([V(0.22f * side, -0.09f, -0.16f), V(0.16f * side, -0.17f, -0.30f), V(0.075f * side, -0.17f, -0.36f)], t => 0.055f - 0.008f * t, _ =>
                Hex(0xB8744A), 8, 8, rootOcclusion: 0.9f);
    }

    public static void Lamp(MeshBuilder mesh)
    {
        Wings(mesh, 0xE8F4FF, 0.36f);
        mesh.Glow = 1;
        mesh.Dome(V(0, -0.19f, -0.235f), V(0.20f, 0, 0), V(0, 0.19f, 0), 0.07f, [(0.5f, Vector3.One, Hex(0xFFF8C0)), (1, Hex(0xFFF08A), Hex(0xFFD83A))], 24);
        mesh.Glow = 0;
    }

    public static void WingsWithEyes(MeshBuilder mesh)
    {
        mesh.Gloss = 0.2f;
        for (int side = -1; side <= 1; side += 2)
            for (int i = 0; i < 2; i++)
            {
                float size = i == 0 ? 0.21f : 0.15f;
                mesh.Dome(V((i == 0 ? 0.33f : 0.29f) * side, i == 0 ? 0.08f : -0.22f, 0.16f), V(size, 0.05f * side, 0), V(-0.05f * side, size * 1.05f, 0), 0.02f,
                    [(0.22f, dark, dark), (0.36f, Hex(0xFFE27A), Hex(0xFFD04A)), (0.72f, Hex(0xE0C8FF), Hex(0xC8A8F4)), (0.84f, Hex(0x8A68D8), Hex(0x8A68D8)),
                        (1, Hex(0xF0E4FF), Hex(0xD8C0FF))], 24);
            }
        for (int i = 0; i < 15; i++)                                 // a collar of down
        {
            var (sin, cos) = MathF.SinCos((i - 7) * 0.21f);
            mesh.Lathe(V(sin * 0.25f, -0.075f + 0.02f * (i % 2), -cos * 0.22f), [(0, 0, Vector3.One), (0.05f, 0.045f, Vector3.One), (0, 0.095f, Vector3.One)], 8);
        }
    }

    public static void WoollyHat(MeshBuilder mesh)
    {
        Wings(mesh, 0x4A5A8A, 0.27f);
        Vector3 red = Hex(0xF0586A);
        mesh.Gloss = 0;
        for (int row = 0; row < 5; row++)                            // knitted in rows
        {
            float r = 0.235f * MathF.Cos(row * 0.29f);
            mesh.Lathe(V(0, 0.255f + row * 0.038f, -0.04f),
                [(r, 0, (row % 2 == 0 ? red : cream) * 0.82f), (r + 0.016f, 0.022f, row % 2 == 0 ? red : cream),
                (r - 0.012f, 0.046f, row % 2 == 0 ? red : cream)], 26, 0.006f);
        }
        mesh.Lathe(V(0, 0.215f, -0.04f), [(0.235f, 0, cream * 0.85f), (0.275f, 0.03f, cream), (0.235f, 0.065f, cream)], 28, 0.02f);
        var bobble = new SdfModel { Gloss = 0, Color = Vector3.One, Displacement = p =>
            0.010f * MathF.Sin(p.X * 70) * MathF.Sin(p.Y * 70) * MathF.Sin(p.Z * 70 + 1) }.Sphere(V(0, 0.475f, -0.04f), 0.085f).Build(0.016f, 0.8f, 0.03f);
        mesh.Merge(bobble);
    }

    public static void Crest(MeshBuilder mesh)
    {
        Wings(mesh, 0xF0586A, 0.32f);
        int[] colors = [0xFF5A6A, 0xFFC83A, 0x5A9AF0];
        for (int i = -1; i <= 1; i++)
            mesh.Leaf([V(i * 0.05f, 0.30f, -0.06f), V(i * 0.12f, 0.42f, -0.05f), V(i * 0.20f + 0.04f, 0.50f, 0)], V(1, -i * 0.5f, 0),
                t => 0.045f * MathF.Sin(MathF.PI * (0.15f + 0.8f * t)), t => Mix(Hex(colors[i + 1]), Vector3.One, 0.3f * t), 6, 0.2f);
    }

    // Seen from above, so that its dots can be counted: three, three and one.
    static MeshBuilder Ladybird(Friend look)
    {
        var model = new SdfModel { Gloss = 0.4f, Blend = 0.04f, Color = Hex(look.Color) };
        model.Ellipsoid(V(0, -0.25f, -0.20f), V(0.23f, 0.18f, 0.16f));
        for (int side = -1; side <= 1; side += 2)
            for (int i = 0; i < 3; i++) model.Capsule(V(0.25f * side, 0.14f - 0.17f * i, 0), V(0.44f * side, 0.14f - 0.21f * i, -0.04f), 0.045f, 0.035f);
        model.Patch(V(0, -0.29f, -0.34f), V(0.17f, 0.11f, 0.10f), Hex(look.BellyColor), 0.3f);
        var it = model.Build(0.024f, 0.9f, 0.04f);
        it.Merge(new SdfModel { Gloss = 0.9f, Color = Hex(0xF0402F) }.Ellipsoid(V(0, 0.08f, 0), V(0.37f, 0.35f, 0.24f)).Build(0.024f, 0.6f, 0.04f));
        it.Gloss = 0.6f;
        it.Loft([V(0, 0.43f, -0.03f), V(0, 0.28f, -0.205f), V(0, 0.08f, -0.245f), V(0, -0.10f, -0.215f)], _ => 0.010f, _ => dark, 16, 5, rootOcclusion: 1);
        foreach (var (x, y) in ((float, float)[])[(-0.22f, 0.22f), (0.22f, 0.22f), (-0.16f, 0.05f), (0.16f, 0.05f), (-0.28f, -0.04f), (0.28f, -0.04f),
            (0, 0.31f)])
        {
            float depth = 0.24f * MathF.Sqrt(MathF.Max(0.05f, 1 - x * x / 0.137f - (y - 0.08f) * (y - 0.08f) / 0.1225f));
            var forward = Vector3.Normalize(V(x / 0.137f, (y - 0.08f) / 0.1225f, -depth / 0.0576f));
            var right = Vector3.Normalize(Vector3.Cross(forward, Vector3.UnitY));
            it.Dome(V(x, y, -depth) + forward * 0.004f, -right * 0.078f, Vector3.Cross(right, forward) * -0.078f, 0.035f, [(1, dark, dark)], 16);
        }
        for (int side = -1; side <= 1; side += 2) Eye(it, V(0.085f * side, -0.20f, -0.355f), 0.95f);
        Smile(it, 0.45f, -0.37f, -0.10f);
        for (int side = -1; side <= 1; side += 2)
            it.Loft([V(0.10f * side, -0.11f, -0.28f), V(0.17f * side, -0.06f, -0.36f), V(0.24f * side, -0.08f, -0.38f)], _ => 0.012f, _ => dark, 8, 5,
                rootOcclusion: 1);
        return it;
    }

    public static void Spines(MeshBuilder mesh)
    {
        mesh.Gloss = 0.1f;
        for (int i = 0; i < 260; i++)
        {
            float elevation = Hash(i) * 1.5f - 0.35f, azimuth = (Hash(i + 200) - 0.5f) * 4.4f;
            var direction = Vector3.Normalize(V(MathF.Sin(azimuth) * MathF.Cos(elevation), MathF.Sin(elevation), 0.15f + MathF.Cos(azimuth) * MathF.Cos(elevation)));
            if (direction.Z < -0.15f) continue;
            var root = V(0, 0.02f, 0.02f) + direction * V(0.27f, 0.30f, 0.22f);
            mesh.Loft([root, root + direction * 0.17f], t => 0.024f * (1.05f - t), t => Mix(Hex(0x6A4A3A), Hex(0xE8C8A0), t), 2, 5);
        }
    }
}
