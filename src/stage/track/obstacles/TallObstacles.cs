using static Velmora.Stage.MeshDetails;

namespace Velmora.Stage;

/// <summary>Obstacles to ride around: upright, far taller than a horse can jump, and most of them with a face.</summary>
static class TallObstacles
{
    /// <summary>An upright stone, in the style of each biome.</summary>
    public static MeshBuilder Rock(TrackColors colors)
    {
        if (colors == TrackColors.Tundra) return Ice();
        if (colors == TrackColors.Jungle) return StoneHead(colors);
        Vector3 stone = Hex(colors.Stone);
        var model = new SdfModel { Blend = 0.16f, Gloss = 0.08f, Color = stone };
        if (colors == TrackColors.Desert)
        {
            foreach (var (y, r, h) in ((float, float, float)[])[(0.25f, 0.86f, 0.36f),
                (0.85f, 0.66f, 0.34f), (1.35f, 0.74f, 0.22f), (1.80f, 0.54f, 0.34f), (2.32f, 0.76f, 0.24f)])
                model.Ellipsoid(V(0.05f * MathF.Sin(y * 3), y, 0), V(r, h + 0.08f, r * 0.62f));
            model.Paint((p, old) => Mix(Hex(0xB8452F), Hex(0xFFC08A), 0.5f + 0.5f * MathF.Sin(p.Y * 8.5f + Noise(p.X * 2, p.Z * 2) * 1.5f)));
            return model.Build(0.21f, 1, 0.2f).CoverTop(colors.Cover, 0.8f, 1.1f)
                .Blossom(V(-0.5f, 0.52f, -0.50f), 0.20f, colors.Petal, colors.BlossomCenter, 6)
                .Blossom(V(0.44f, 0.30f, -0.58f), 0.15f, 0xFFC83C, colors.BlossomCenter, 6)
                .Eyes(V(0.02f, 1.78f, -0.50f), 0.20f, 0.10f, isAsleep: true).Smile(V(0.02f, 1.60f, -0.52f), 0.11f);
        }
        model.Box(V(0, 0.5f, 0), V(0.86f, 0.62f, 0.50f), 0.26f, Euler(0.05f, 0.1f, 0.05f))
            .Box(V(-0.06f, 1.35f, 0), V(0.66f, 0.74f, 0.42f), 0.26f, Euler(0, -0.12f, -0.08f))
            .Box(V(0.08f, 2.05f, 0), V(0.44f, 0.46f, 0.34f), 0.24f, Euler(0, 0.2f, 0.14f));
        var mesh = model.Build(0.23f, 1, 0.2f);
        mesh.ForEach((ref Vertex vertex) => vertex.Color *= 0.90f + 0.2f * Noise(vertex.Position.X * 2, vertex.Position.Y * 2, vertex.Position.Z * 2))
            .CoverTop(colors.Cover, 0.22f, 0.55f);
        if (colors == TrackColors.Woods)
        {
            mesh.Merge(Plants.Mushroom(0xF0586A, 0xFFF6E6, 0.2f, 8), MatrixAt(-0.72f, 0, -0.44f, 0.55f));
            mesh.Merge(Plants.Fern(6, colors.DarkLeaf, colors.LightLeaf, 0.5f, 6), MatrixAt(0.05f, 2.42f, 0));
        }
        else for (int i = 0; i < 9; i++)                       // a crown of flowers
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 9);
            mesh.Blossom(V(0.08f + sin * 0.42f, 2.36f + 0.05f * cos, cos * 0.32f), 0.17f,
                i % 3 == 0 ? 0xFFC83C : i % 3 == 1 ? colors.Petal : 0xFFF4FA, colors.BlossomCenter);
        }
        return mesh.Eyes(V(-0.02f, 1.48f, -0.47f), 0.22f, 0.12f, isAsleep: true).Smile(V(-0.02f, 1.22f, -0.50f), 0.14f);
    }

    static MeshBuilder Ice()
    {
        var mesh = new MeshBuilder { Gloss = 0.8f, Glow = 0.10f };
        foreach (var (x, z, length, r, lean) in ((float, float, float, float, float)[])
            [(0, 0, 2.7f, 0.46f, 0.05f), (-0.52f, -0.06f, 1.9f, 0.30f, -0.24f), (0.50f, -0.04f, 2.1f, 0.33f, 0.22f),
                (-0.24f, -0.30f, 1.2f, 0.24f, -0.1f), (0.30f, -0.32f, 1.0f, 0.22f, 0.2f),
                (-0.72f, -0.1f, 0.9f, 0.19f, -0.22f), (0.74f, -0.1f, 0.8f, 0.17f, 0.22f)])
            mesh.Loft([V(x, -0.2f, z), V(x + lean * 0.5f, length * 0.4f, z), V(x + lean * 0.9f, length * 0.78f, z),
                V(x + lean * 1.1f, length, z)], t => r * (t < 0.74f ? 0.86f + 0.22f * t : (1 - t) * 3.9f),
                t => Mix(Hex(0x2E52CE), Hex(0xC0F6FF), SmoothStep(0, 1, t)), 4, 6, rootOcclusion: 0.6f);
        return mesh;
    }

    // An old stone face, fast asleep.
    static MeshBuilder StoneHead(TrackColors colors)
    {
        var model = new SdfModel { Blend = 0.07f, Gloss = 0.06f, Color = Hex(0xBCC8AE) };
        model.Box(V(0, 1.10f, 0), V(0.86f, 1.25f, 0.46f), 0.24f).Box(V(0, 1.78f, -0.38f), V(0.68f, 0.17f, 0.2f), 0.09f)
            .Box(V(0, 0.12f, 0), V(0.98f, 0.2f, 0.52f), 0.1f);
        model.Color = Hex(0xA4B498);
        model.Box(V(0, 1.18f, -0.46f), V(0.18f, 0.40f, 0.16f), 0.08f).Ellipsoid(V(-0.9f, 1.3f, 0), V(0.16f, 0.34f, 0.2f))
            .Ellipsoid(V(0.9f, 1.3f, 0), V(0.16f, 0.34f, 0.2f));
        return model.Build(0.225f, 1.1f, 0.12f).CoverTop(colors.Cover, 0.2f, 0.55f)
            .Eyes(V(0, 1.44f, -0.50f), 0.43f, 0.18f, isAsleep: true).Smile(V(0, 0.56f, -0.52f), 0.28f)
            .Merge(Plants.Fern(2, colors.DarkLeaf, colors.LightLeaf, 0.75f, 7), MatrixAt(0, 2.28f, 0))
            .Blossom(V(-0.52f, 2.18f, -0.42f), 0.22f, colors.Petal, colors.BlossomCenter).Blossom(V(-0.76f, 1.96f, -0.40f), 0.15f, 0xB48AF8, colors.BlossomCenter);
    }

    /// <summary>A rock across two lanes, bluer than the upright one except in the desert.</summary>
    public static MeshBuilder Boulder(TrackColors colors)
    {
        Vector3 stone = Mix(Hex(colors.Stone), Hex(0x5A78F0), 0.4f);
        var model = new SdfModel { Blend = 0.2f, Gloss = colors == TrackColors.Tundra ? 0.4f : 0.06f, Color = stone };
        model.Ellipsoid(V(-1.15f, 0.85f, 0), V(1.15f, 1.15f, 0.52f), Euler(0, 0.1f, 0.12f))
            .Ellipsoid(V(1.0f, 1.05f, 0.02f), V(1.28f, 1.35f, 0.54f), Euler(0, -0.08f, -0.1f)).Ellipsoid(V(0.02f, 0.4f, -0.1f), V(0.9f, 0.62f, 0.50f))
            .Ellipsoid(V(1.95f, 0.3f, -0.08f), V(0.38f, 0.42f, 0.4f)).Ellipsoid(V(-1.95f, 0.26f, -0.06f), V(0.36f, 0.40f, 0.4f));
        model.Displacement = p => 0.05f * MathF.Sin(p.X * 2.6f + p.Y * 1.8f) + 0.03f * MathF.Sin(p.Y * 5 + p.X * 3);
        if (colors == TrackColors.Desert) model.Paint((p, old) => Mix(Hex(0xBC4A32), Hex(0xFFB47C), 0.5f + 0.5f * MathF.Sin(p.Y * 7 + Noise(p.X, p.Z) * 2)));
        var mesh = model.Build(0.345f, 1, 0.3f)
            .ForEach((ref Vertex vertex) => vertex.Color *= 0.88f + 0.24f * Noise(vertex.Position.X * 1.6f, vertex.Position.Y * 1.6f, vertex.Position.Z * 1.6f))
            .CoverTop(colors.Cover, colors == TrackColors.Desert ? 0.7f : 0.2f, colors == TrackColors.Desert ? 1.1f : 0.5f);
        mesh.Eyes(V(1.0f, 1.30f, -0.52f), 0.30f, 0.15f, isAsleep: true).Smile(V(1.0f, 0.98f, -0.56f), 0.18f)
            .Eyes(V(-1.15f, 0.98f, -0.50f), 0.24f, 0.12f, isAsleep: true).Smile(V(-1.15f, 0.72f, -0.54f), 0.13f);
        if (colors == TrackColors.Tundra)
            return mesh.Merge(Rocks.Crystal(4, 0x4E86F2, 0xD8FFFF), MatrixAt(-0.1f, 0.1f, -0.42f, 0.34f))
                .Merge(Rocks.Crystal(7, 0x4E86F2, 0xD8FFFF), MatrixAt(-2.1f, 0.1f, -0.2f, 0.3f));
        foreach (var (x, size) in ((float, float)[])[(-1.8f, 0.4f), (-0.15f, 0.5f), (1.8f, 0.42f)])
            mesh.Merge(Plants.Fern((int)(x * 3) + 12, colors.DarkLeaf, colors.LightLeaf, size, 6), MatrixAt(x, 0, -0.50f));
        for (int i = 0; i < 6; i++)
            mesh.Blossom(V(-0.55f + i * 0.24f, 0.86f - 0.10f * MathF.Abs(i - 2.5f), -0.58f), 0.14f, i % 2 == 0 ? colors.Petal : 0xFFF6EE, colors.BlossomCenter);
        return mesh;
    }

    /// <summary>A trunk as wide as its lane, with roots along the road. Its crown leans back, so that the road stays in sight.</summary>
    public static MeshBuilder BigTree(TrackColors colors)
    {
        Vector3 wood = Hex(colors.Wood);
        var model = new SdfModel { Blend = 0.26f, Gloss = 0.04f, Color = wood };
        model.Capsule(V(0, 0, 0), V(0.05f, 3.0f, 0.1f), 0.70f, 0.46f);
        foreach (var (x, z) in ((float, float)[])[(0.4f, -0.6f), (-0.4f, -0.6f), (0.7f, 0.1f), (-0.7f, 0.1f)])
            model.Capsule(V(x * 0.5f, 0.7f, z * 0.4f), V(x, 0.05f, z), 0.32f, 0.26f);
        model.Displacement = p => 0.035f * MathF.Sin(MathF.Atan2(p.X, p.Z) * 9 + p.Y * 0.8f);
        model.Paint((p, old) => old * (0.84f + 0.3f * Noise(p.X * 2.2f, p.Y * 0.9f, p.Z * 2.2f)));
        var mesh = model.Build(0.36f, 1, 0.24f);
        foreach (var (x, z, r) in ((float, float, float)[])[(0.62f, -1.9f, 0.25f),
            (-0.66f, -1.55f, 0.23f), (0.1f, 1.9f, 0.24f), (0.98f, -0.4f, 0.21f), (-0.98f, -0.2f, 0.21f)])
            mesh.Loft([V(x * 0.2f, 0.85f, z * 0.18f), V(x * 0.6f, 0.42f, z * 0.45f), V(x * 0.92f, 0.16f, z * 0.75f), V(x, -0.1f, z)],
                t => r * (1.15f - 0.75f * t), t => wood * (0.95f - 0.15f * t), 5, 6);
        mesh.CoverTop(colors.Cover, 0.45f, 0.85f);
        if (colors == TrackColors.Tundra) Boughs(mesh, colors);
        else
        {
            var crown = new SdfModel { Blend = 0.2f, Gloss = 0, Sway = 0.2f, Color = Hex(colors.LightLeaf) };
            for (int i = 0; i < 6; i++)
            {
                var (sin, cos) = MathF.SinCos(i * 1.05f);
                crown.Ellipsoid(V(sin * 0.54f, 3.45f + 0.3f * (i % 2), 0.2f + cos * 0.75f), new Vector3(0.52f, 0.54f, 0.62f));
            }
            crown.Ellipsoid(V(0, 4.0f, 0.2f), V(0.85f, 0.6f, 0.8f));
            bool isPink = colors == TrackColors.Woods;
            var leaves = crown.Build(0.37f, 1, 0.2f).ShadeFoliage(isPink ? 0xC0568E : colors.DarkLeaf, isPink ? 0xFFC4DE : colors.LightLeaf, 3, 4.6f);
            if (colors == TrackColors.Fields)                  // apples hang where the rider sees them
                foreach (var vertex in leaves.Vertices.Where((vertex, i) => i % 3 == 0 && vertex.Normal.Z < -0.5f))
                    mesh.Dome(vertex.Position + vertex.Normal * 0.05f, V(0.12f, 0, 0), V(0, 0.12f, 0), 0.1f, [(1, Hex(0xFF6A5A), Hex(0xD8303A))], 8);
            mesh.Merge(leaves.Fluff(235, 0.25f, 1.4f, 2, 0.7f, 0.5f));
        }
        Window(mesh, V(0.02f, 1.55f, -0.64f));
        return mesh;
    }

    // A small window, as if someone lived in the tree.
    static void Window(MeshBuilder mesh, Vector3 at)
    {
        var frame = Hex(0x6A4230);
        mesh.Dome(at, V(0.27f, 0, 0), V(0, 0.34f, 0), 0.08f, [(0.76f, frame * 0.4f, frame * 0.4f), (1, frame * 1.5f, frame * 1.1f)], 12);
        mesh.Glow = 1;
        mesh.Dome(at + V(0, 0, -0.085f), V(0.18f, 0, 0), V(0, 0.24f, 0), 0.03f, [(0.6f, Hex(0xFFF8C0), Hex(0xFFE88A)), (1, Hex(0xFFD45A), Hex(0xFFA83C))], 10);
        mesh.Glow = 0;
    }

    // Layers of fir branches under snow.
    static void Boughs(MeshBuilder mesh, TrackColors colors)
    {
        for (int i = 0; i < 3; i++)
        {
            float y = 2.35f + i * 0.72f, r = 1.12f - i * 0.30f;
            mesh.Lathe(V(0.04f, y, 0.1f), [(r * 0.4f, 0.12f, Hex(colors.DarkLeaf) * 0.6f), (r, -0.16f, Hex(colors.DarkLeaf)),
                (r * 0.96f, 0.02f, Hex(0x6A98C8)), (r * 0.72f, 0.28f, Hex(colors.Cover)), (0.02f, 1.0f, Hex(colors.Cover))], 11, 0.10f);
        }
    }

    static void CactusTrunk(MeshBuilder mesh, TrackColors colors, Vector3 at, float h, float r, int sides)
    {
        Vector3 deep = Hex(0x3E8A62), light = Hex(0xA8DA82);
        int first = mesh.Vertices.Count;
        mesh.Loft([at - V(0, 0.2f, 0), at + V(0.02f, h * 0.5f, 0), at + V(0, h * 0.9f, 0), at + V(0, h, 0)],
            t => r * MathF.Sqrt(MathF.Max(0.01f, 1 - MathF.Pow(t, 12))) * (0.95f + 0.08f * MathF.Sin(t * 3)),
            t => Mix(deep, light, 0.25f + t * 0.6f), 9, sides * 2);
        for (int i = first; i < mesh.Vertices.Count; i++)                  // every other row of vertices is a groove
        {
            if ((i - first) % 2 == 0) continue;
            var vertex = mesh.Vertices[i];
            var axis = V(at.X, vertex.Position.Y, at.Z);
            mesh.Vertices[i] = vertex with { Position = axis + (vertex.Position - axis) * 0.84f, Color = vertex.Color * 0.72f };
        }
        mesh.Blossom(at + V(0, h + 0.02f, 0), r * 0.75f, colors.Petal, colors.BlossomCenter, 7, 0.35f, V(0, 1, -0.5f))
            .Blossom(at + V(-r * 0.55f, h * 0.96f, -r * 0.3f), r * 0.45f, 0xFFB8D8, colors.BlossomCenter, 6, 0.35f, V(-0.3f, 0.8f, -0.6f));
    }

    static void CactusArm(MeshBuilder mesh, TrackColors colors, Vector3 at, int side, float up, float r)
    {
        Vector3 deep = Hex(0x4A9A68), light = Hex(0xB0DE8A), tip = at + V(side * 0.46f, up, 0);
        mesh.Loft([at, at + V(side * 0.38f, 0.05f, 0), at + V(side * 0.48f, up * 0.5f, 0), tip],
            t => r * MathF.Min(1, 1.08f - MathF.Pow(t, 9)), t => Mix(deep, light, t), 7, 8);
        mesh.Blossom(tip, r * 0.9f, colors.Petal, colors.BlossomCenter, 6, 0.35f, V(0, 0.9f, -0.6f));
    }

    public static MeshBuilder Cactus(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0.12f };
        CactusTrunk(mesh, colors, default, 2.7f, 0.46f, 9);
        CactusArm(mesh, colors, V(0.30f, 0.95f, 0), 1, 0.95f, 0.21f);
        CactusArm(mesh, colors, V(-0.30f, 1.25f, 0), -1, 0.80f, 0.19f);
        return mesh.Eyes(V(0, 1.72f, -0.44f), 0.16f, 0.105f).Smile(V(0, 1.48f, -0.46f), 0.12f);
    }

    /// <summary>An old oak with a friendly face.</summary>
    public static MeshBuilder OldOak(TrackColors colors)
    {
        var model = new SdfModel { Blend = 0.2f, Gloss = 0.04f, Color = Hex(0x8A6248), Displacement = p => 0.03f * MathF.Sin(MathF.Atan2(p.X, p.Z) * 8 + p.Y) };
        model.Capsule(V(0, 0.1f, 0), V(0, 1.9f, 0), 0.62f, 0.50f).Capsule(V(0.2f, 1.7f, 0), V(0.78f, 2.5f, 0.05f), 0.22f, 0.12f)
            .Capsule(V(-0.2f, 1.8f, 0), V(-0.72f, 2.4f, 0.05f), 0.2f, 0.11f);
        foreach (var (x, z) in ((float, float)[])[(-0.92f, -0.2f), (0.94f, -0.15f), (0.35f, -0.44f), (-0.3f, -0.44f)])
            model.Capsule(V(x * 0.4f, 0.35f, z * 0.4f), V(x, 0.02f, z), 0.24f, 0.10f);
        model.Color = Hex(0xA67C5C);
        model.Ellipsoid(V(0, 1.15f, -0.56f), V(0.11f, 0.15f, 0.13f));              // the nose
        var mesh = model.Build(0.225f, 1, 0.16f).CoverTop(colors.Cover, 0.4f, 0.75f);
        var crown = new SdfModel { Blend = 0.2f, Gloss = 0, Sway = 0.15f, Color = Hex(colors.LightLeaf) };
        foreach (var (x, y, r) in ((float, float, float)[])[(0, 2.75f, 0.68f),
            (0.58f, 2.62f, 0.46f), (-0.58f, 2.55f, 0.46f), (0.32f, 3.15f, 0.46f), (-0.35f, 3.1f, 0.46f)])
            crown.Ellipsoid(V(x, y, 0.08f), V(r, r * 0.82f, r * 0.72f));
        mesh.Merge(crown.Build(0.42f, 1, 0.2f).ShadeFoliage(colors.DarkLeaf, colors.LightLeaf, 2.1f, 3.6f).Fluff(170, 0.25f, 1.3f, 4, 0.7f, 0.5f));
        foreach (int side in (int[])[-1, 1])
            mesh.Loft([V(side * 0.10f, 1.56f, -0.55f), V(side * 0.24f, 1.62f, -0.55f), V(side * 0.40f, 1.52f, -0.48f)],
                t => 0.055f * (1.1f - t * 0.5f), _ => Hex(0x6FA04A), 3, 5);
        return mesh.Eyes(V(0, 1.42f, -0.54f), 0.22f, 0.12f).Smile(V(0, 0.88f, -0.63f), 0.18f);
    }

    public static MeshBuilder Beehive(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0.1f };
        Vector3 honey = Hex(0xFFC04A), deep = Hex(0xD8882E), wood = Hex(0xB88458);
        foreach (var (x, z) in ((float, float)[])[(-0.5f, -0.28f), (0.5f, -0.28f), (-0.5f, 0.28f), (0.5f, 0.28f)])
            mesh.Stick(V(x * 1.25f, -0.1f, z), V(x, 0.85f, z), 0.10f, 0x9A6A44, 0.8f, 5, 0, hasEnds: false);
        mesh.Lathe(V(0, 0.80f, 0), [(0.2f, 0, wood * 0.6f), (0.90f, 0, wood * 0.8f), (0.92f, 0.10f, wood), (0.4f, 0.12f, wood * 1.1f)], 14, 0, 0.62f);
        var rows = new List<(float, float, Vector3)>();
        for (int i = 0; i < 6; i++)
        {
            float r = 0.80f * MathF.Sqrt(1 - MathF.Pow(i / 6.2f, 2.4f));
            rows.AddRange([(r * 0.90f, i * 0.27f, deep), (r, i * 0.27f + 0.13f, honey)]);
        }
        rows.Add((0, 1.68f, honey));
        mesh.Lathe(V(0, 0.90f, 0), [.. rows], 12, 0, 0.66f);
        mesh.Dome(V(0, 1.20f, -0.53f), V(0.17f, 0, 0), V(0, 0.19f, 0), 0.03f, [(0.78f, Hex(0x4A2A28), Hex(0x4A2A28)), (1, deep * 0.8f, deep * 0.8f)], 10);
        foreach (var (x, y, z, size) in ((float, float, float, float)[])[(-0.78f, 1.75f, -0.40f, 0.13f),
            (0.72f, 2.1f, -0.34f, 0.12f), (0.52f, 1.25f, -0.60f, 0.10f)])
            Bee(mesh, V(x, y, z), size);
        return mesh.Eyes(V(0, 1.78f, -0.50f), 0.19f, 0.11f).Smile(V(0, 1.54f, -0.53f), 0.13f)
            .Blossom(V(-0.62f, 0.98f, -0.52f), 0.17f, colors.Petal, colors.BlossomCenter).Blossom(V(0.66f, 0.98f, -0.50f), 0.15f, 0xFFF4FA, colors.BlossomCenter);
    }

    static void Bee(MeshBuilder mesh, Vector3 at, float size)
    {
        Vector3 yellow = Hex(0xFFD23C), dark = Hex(0x4A2A38);
        mesh.Lathe(at - V(0, size, 0), [(0, 0, dark), (size * 0.7f, size * 0.4f, yellow), (size * 0.8f, size * 0.8f, dark),
            (size * 0.8f, size * 1.1f, yellow), (size * 0.6f, size * 1.6f, dark), (0, size * 2, dark)], 6);
        mesh.Glow = 0.5f;
        foreach (int side in (int[])[-1, 1])
            mesh.Leaf([at, at + V(side * size * 1.1f, size * 0.7f, 0), at + V(side * size * 1.8f, size * 0.5f, 0)],
                Vector3.UnitY, t => size * 0.55f * MathF.Sin(0.5f + t * 2.3f), _ => Hex(0xE8FAFF), 2, 0.1f, 0.5f, 1);
        mesh.Glow = 0;
    }

    public static MeshBuilder Snowman(TrackColors colors)
    {
        var model = new SdfModel { Blend = 0.07f, Gloss = 0.2f, Color = Vector3.One };
        model.Ellipsoid(V(0, 0.62f, 0), V(0.86f, 0.72f, 0.48f)).Ellipsoid(V(0, 1.52f, 0), V(0.62f, 0.54f, 0.44f)).Ellipsoid(V(0, 2.22f, 0), V(0.44f, 0.42f, 0.40f));
        var mesh = model.Build(0.255f, 0.9f, 0.2f)
            .ForEach((ref Vertex vertex) =>
                vertex.Color = Mix(Hex(0x98AEEE), Hex(0xFFFFFF), 0.3f + 0.5f * SmoothStep(-0.5f, 0.6f, vertex.Normal.Y) + 0.2f * vertex.Occlusion));
        Vector3 red = Hex(0xF0506A), dark = Hex(0x3A2A58);
        mesh.Lathe(V(0, 1.86f, 0), [(0.40f, 0, red * 0.75f), (0.52f, 0.05f, red), (0.50f, 0.16f, red * 1.1f), (0.36f, 0.2f, red)], 10, 0, 0.9f);
        mesh.Leaf([V(0.26f, 1.95f, -0.40f), V(0.33f, 1.60f, -0.52f), V(0.40f, 1.25f, -0.50f)],
            Vector3.UnitX, _ => 0.12f, t => red * (1.1f - 0.3f * t), 3, 0.05f, 0, 0.3f);
        mesh.Loft([V(0, 2.18f, -0.38f), V(0.01f, 2.18f, -0.56f), V(0.03f, 2.15f, -0.74f)],
            t => 0.075f * (1.05f - t), t => Mix(Hex(0xFF7A2E), Hex(0xFFB45A), t), 3, 6);
        foreach (float y in (float[])[1.66f, 1.42f, 0.92f])
            mesh.Dome(V(0, y, y > 1.2f ? -0.45f : -0.49f), V(0.07f, 0, 0), V(0, 0.07f, 0), 0.05f, [(1, dark, dark)], 8);
        foreach (int side in (int[])[-1, 1])
        {
            mesh.Stick(V(side * 0.52f, 1.62f, -0.05f), V(side * 1.0f, 1.98f, -0.12f), 0.055f, colors.Wood, 0.6f, 4, hasEnds: false)
                .Stick(V(side * 0.84f, 1.86f, -0.1f), V(side * 0.80f, 2.10f, -0.14f), 0.035f, colors.Wood, 0.6f, 4, hasEnds: false);
        }
        return mesh.Eyes(V(0, 2.34f, -0.37f), 0.15f, 0.085f).Smile(V(0, 2.02f, -0.41f), 0.12f);
    }

    /// <summary>Flies off the snowman when the horse runs into him.</summary>
    public static MeshBuilder Hat(TrackColors colors)
    {
        Vector3 red = Hex(0xF0506A), dark = Hex(0x3A2A58);
        return new MeshBuilder { Gloss = 0.2f }.Lathe(V(0, 2.50f, 0), [(0.46f, 0, dark * 1.3f), (0.60f, 0.02f, dark * 1.5f),
            (0.58f, 0.07f, dark * 1.8f), (0.37f, 0.08f, red), (0.36f, 0.17f, red),
            (0.36f, 0.18f, dark * 1.6f), (0.38f, 0.48f, dark * 2), (0, 0.50f, dark * 2.2f)], 11, 0, 0.9f);
    }

    /// <summary>Three carved figures, each on the shoulders of the one below.</summary>
    public static MeshBuilder Totem(TrackColors biome)
    {
        var mesh = new MeshBuilder { Gloss = 0.12f };
        int[] colors = [0x3FA88A, 0xF0A03C, 0xD8506A];
        for (int i = 0; i < 3; i++)
        {
            float y = i * 0.92f - 0.05f;
            Vector3 color = Hex(colors[i]);
            var head = new SdfModel { Blend = 0.05f, Gloss = 0.12f, Color = color };
            head.Box(V(0, y + 0.46f, 0), V(0.64f - i * 0.05f, 0.44f, 0.44f), 0.14f);
            head.Color = Mix(color, Vector3.One, 0.35f);
            head.Box(V(0, y + 0.36f, -0.46f), V(0.11f, 0.15f, 0.10f), 0.05f);
            mesh.Merge(head.Build(0.33f, 1, 0.1f));
            mesh.Lathe(V(0, y + 0.86f, 0), [(0.5f, 0, Hex(0xFFF0C8) * 0.8f), (0.60f, 0.03f, Hex(0xFFF0C8)), (0.5f, 0.10f, Hex(0xFFE0A0))], 10, 0, 0.75f);
            mesh.Eyes(V(0, y + 0.58f, -0.45f), 0.24f, i == 1 ? 0.13f : 0.115f, isAsleep: i == 0).Smile(V(0, y + 0.17f, -0.46f), 0.17f, 0x5A2A40);
        }
        foreach (int side in (int[])[-1, 1])                                       // the middle one has wings
            for (int k = 0; k < 3; k++)
                mesh.Leaf([V(side * 0.5f, 1.30f, 0.05f), V(side * (0.85f - k * 0.08f), 1.58f - k * 0.24f, 0.02f),
                    V(side * (1.05f - k * 0.1f), 1.72f - k * 0.36f, 0)], Vector3.UnitY, t => 0.15f * MathF.Sin(0.6f + t * 2.2f),
                    t => Mix(Hex(k == 1 ? 0xFFE08A : 0xF0603C), Hex(0xFFF4D0), t * 0.4f), 3, 0.1f);
        for (int i = 0; i < 5; i++)
            mesh.Leaf([V(0, 2.75f, 0.05f), V(-0.5f + i * 0.25f, 3.02f, 0.05f), V(-0.72f + i * 0.36f, 3.2f - 0.08f * MathF.Abs(i - 2), 0)],
                V(0.3f, 0, 1), t => 0.13f * MathF.Sin(0.5f + t * 2.3f),
                t => Mix(Hex(i % 2 == 0 ? 0x4CC0B4 : 0xFF6288), Hex(0xFFF4D0), t * 0.5f), 3, 0.3f, 0, 0.3f);
        return mesh;
    }

    /// <summary>A thin, leaning tree. It falls as a whole, so its pivot is at its foot.</summary>
    public static MeshBuilder LeaningTree(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0.04f };
        Vector3 wood = Hex(colors.Wood);
        mesh.Loft([V(0, -0.3f, 0), V(0.05f, 0.9f, 0), V(0.02f, 1.9f, 0), V(0.08f, 2.6f, 0)],
            t => 0.34f * (1 - 0.5f * t) + 0.16f * MathF.Exp(-t * 9), t => wood * (0.8f + 0.35f * t), 7, 9);
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
            mesh.Loft([V(sin * 0.05f, 0.42f, cos * 0.05f), V(sin * 0.5f, 0.15f, cos * 0.5f), V(sin * 0.95f, -0.12f, cos * 0.95f)],
                t => 0.17f * (1.1f - t), t => wood * (0.9f - 0.25f * t), 3, 5);
        }
        if (colors == TrackColors.Tundra)
        {
            for (int i = 0; i < 3; i++)
                mesh.Lathe(V(0.06f, 1.35f + i * 0.55f, 0), [(0.2f, 0.1f, Hex(colors.DarkLeaf) * 0.6f), (0.80f - i * 0.2f, -0.12f, Hex(colors.DarkLeaf)),
                    (0.74f - i * 0.2f, 0.02f, Hex(0x6A98C8)), (0.5f - i * 0.12f, 0.22f, Hex(colors.Cover)), (0.02f, 0.74f, Hex(colors.Cover))], 10, 0.1f);
            return mesh.Eyes(V(0.03f, 0.98f, -0.27f), 0.11f, 0.08f);
        }
        var crown = new SdfModel { Blend = 0.3f, Gloss = 0, Sway = 0.2f, Color = Hex(colors.LightLeaf) };
        foreach (var (x, y, r) in ((float, float, float)[])[(0.05f, 2.6f, 0.62f), (0.5f, 2.4f, 0.42f), (-0.45f, 2.4f, 0.42f), (0.05f, 3.05f, 0.42f)])
            crown.Ellipsoid(V(x, y, 0), V(r, r * 0.85f, r * 0.8f));
        mesh.Merge(crown.ShrinkWrap(V(0.03f, 2.6f, 0), 20, 11, 1, 0.2f).ShadeFoliage(colors.DarkLeaf, colors.LightLeaf, 2, 3.4f)
            .Fluff(170, 0.23f, 1.3f, 4, 0.7f, 0.5f, minNormalY: -0.15f));
        return mesh.Eyes(V(0.03f, 1.30f, -0.25f), 0.12f, 0.09f).Smile(V(0.03f, 1.06f, -0.27f), 0.08f);
    }

    /// <summary>A bare tree with a copper star that attracts lightning.</summary>
    public static MeshBuilder StormTree(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0.08f };
        var wood = Mix(Hex(colors.Wood), Hex(0x6A5A8A), 0.5f);
        void Bough(Vector3 a, Vector3 b, Vector3 c, float r) => mesh.Loft([a, b, c], t => r * (1.08f - t), t => wood * (0.8f + 0.5f * t), 5, 7);
        mesh.Loft([V(0, -0.3f, 0), V(0.04f, 0.9f, 0), V(-0.05f, 1.8f, 0), V(0.04f, 2.7f, 0)],
            t => 0.42f * (1 - 0.72f * t) + 0.2f * MathF.Exp(-t * 9), t => wood * (0.78f + 0.4f * t), 7, 9);
        Bough(V(0, 1.35f, 0), V(0.55f, 1.75f, 0), V(0.85f, 2.45f, 0.05f), 0.17f);
        Bough(V(0, 1.55f, 0), V(-0.55f, 1.9f, 0), V(-0.88f, 2.5f, -0.05f), 0.16f);
        Bough(V(0.5f, 1.7f, 0), V(0.85f, 1.75f, -0.05f), V(1.0f, 2.05f, 0), 0.09f);
        Bough(V(-0.5f, 1.85f, 0), V(-0.82f, 1.8f, 0), V(-1.02f, 2.0f, 0), 0.09f);
        foreach (float x in (float[])[-0.6f, 0.62f]) Bough(V(x * 0.3f, 0.4f, -0.1f), V(x * 0.8f, 0.14f, -0.2f), V(x * 1.5f, -0.05f, -0.25f), 0.2f);
        mesh.Glow = 0.7f;
        mesh.Blossom(V(0.04f, 2.86f, -0.05f), 0.34f, 0xFFC04A, 0xFFFBE0, 5, 0.7f, V(0, 0.1f, -1));
        mesh.Glow = 0;
        return mesh.Eyes(V(0, 1.12f, -0.31f), 0.14f, 0.10f).Smile(V(0, 0.86f, -0.35f), 0.08f);
    }

    /// <summary>A piece of a star, still glowing.</summary>
    public static MeshBuilder StarRock(TrackColors colors)
    {
        var model = new SdfModel { Blend = 0.14f, Gloss = 0.5f, Color = Hex(0x5A4A9A) };
        model.Ellipsoid(V(0, 0.85f, 0), V(0.82f, 0.95f, 0.46f), Euler(0, 0, 0.3f))
            .Ellipsoid(V(0.34f, 1.55f, 0), V(0.46f, 0.56f, 0.38f)).Ellipsoid(V(-0.42f, 0.42f, -0.05f), V(0.5f, 0.45f, 0.42f));
        model.Displacement = p => 0.05f * MathF.Sin(p.X * 5) * MathF.Sin(p.Y * 4);
        var mesh = model.Build(0.2f, 1, 0.2f).ForEach((ref Vertex vertex) =>
        {
            vertex.Color = Mix(Hex(0x5A48A8), Hex(0xB4A4FF),
                SmoothStep(0.2f, 2, vertex.Position.Y + 0.3f * Noise(vertex.Position.X * 3, vertex.Position.Y * 3, vertex.Position.Z * 3)));
        });
        mesh.Glow = 0.8f;
        for (int i = 0; i < 9; i++)      // a wreath of stars around the face
        {
            var (sin, cos) = MathF.SinCos(i * 0.70f + 0.3f);
            mesh.Blossom(V(sin * (0.50f + 0.08f * Hash(i)), 1.0f + cos * (0.50f + 0.12f * Hash(i + 9)), -0.50f),
                0.07f + 0.08f * Hash(i + 4), 0xFFD25A, 0xFFFFF0, 4, 0.9f, V(0, 0.1f, -1));
        }
        foreach (var (x, y, length, lean) in ((float, float, float, float)[])[(0.35f, 1.9f, 0.75f, 0.1f),
            (-0.35f, 1.5f, 0.6f, -0.5f), (0.72f, 1.4f, 0.5f, 0.6f), (-0.78f, 0.7f, 0.45f, -0.6f)])
            mesh.Loft([V(x, y, 0), V(x + lean * length * 0.5f, y + length * 0.55f, -0.05f), V(x + lean * length, y + length, -0.08f)],
                t => 0.16f * (1.05f - t), t => Mix(Hex(0xFFC04A), Hex(0xFFFBE0), t), 2, 5);
        mesh.Glow = 0;
        return mesh.Eyes(V(0, 1.15f, -0.52f), 0.20f, 0.11f).Smile(V(0, 0.88f, -0.54f), 0.12f);
    }
}
