namespace Velmora.Stage;

/// <summary>The great tree among the clouds, as seen from afar, with a branch for each guardian.</summary>
static class GreatTree
{
    public const string Wood = "Shapes/Videos/TreeWood", Crown = "Shapes/Videos/TreeCrown", Cloud = "Shapes/Videos/Cloud";

    /// <summary>The whole tree among its clouds; the flowers of each branch can open.</summary>
    public static (Node tree, List<Node> flowers, Node cloudGroup) Build(Node root)
    {
        var tree = new Node("Tree", root);
        var plain = new Material(Shader.Find("lit untextured")!);
        VideoScene.AddMesh(tree, "Wood", Resources.LoadRequired<Mesh>(Wood)!, plain);
        VideoScene.AddMesh(tree, "Crown", Resources.LoadRequired<Mesh>(Crown)!, Resources.LoadRequired<Material>(BiomeLook.All[0].MaterialPathOf("Leafy"))!);
        List<Node> flowers = [];
        for (int i = 0; i < 10; i++)
            flowers.Add(VideoScene.AddMesh(tree, "Flowers", Resources.LoadRequired<Mesh>($"Shapes/Videos/Flowers{i}")!, plain, CatmullRom(Branch(i).path, 0.7f)));
        var clouds = new Node("Clouds", tree);
        var cloud = Resources.LoadRequired<Mesh>(Cloud)!;
        foreach (var (x, y, z, size) in new[] { (-7.6f, -2.9f, 3f, 0.8f), (7.2f, -3.0f, 3f, 0.9f), (-3.2f, -3.6f, -0.8f, 0.8f), (3.4f, -3.7f, -0.6f, 0.85f),
            (-6.6f, -3.6f, -1f, 0.7f), (7.0f, -3.6f, -1.5f, 0.75f),
            (0, -4.1f, -2f, 0.8f), (-11f, -1.5f, 9f, 1f), (11.5f, -1.2f, 9f, 1.1f), (-14f, 3.5f, 14f, 1.2f), (13f, 5.5f, 16f, 1.1f) })
            VideoScene.AddMesh(clouds, "Cloud", cloud, plain, V(x, y, z), size);
        return (tree, flowers, clouds);
    }

    public static (Vector3[] path, int side) Branch(int i)
    {
        int side = i % 2 * 2 - 1;
        float y = -1.35f + i / 2 * 1.32f + (side > 0 ? 0.45f : 0), reach = side * (4.7f - 0.30f * (i / 2) + 0.35f * Hash(i + 3));
        return ([V(reach * 0.14f, y - 0.24f, 0.25f), V(reach * 0.24f, y - 0.10f, 0.15f), V(reach * 0.45f, y + 0.05f, -0.1f),
            V(reach * 0.80f, y + 0.15f, -0.5f), V(reach, y + 0.62f, -0.7f)], side);
    }

    public static MeshBuilder MakeWood()
    {
        static float Rib(Vector3 p) => MathF.Sin(MathF.Atan2(p.X, p.Z - 0.5f) * 7 + p.Y * 0.7f);
        var model = new SdfModel { Blend = 0.5f, Gloss = 0, Color = Hex(0xA87A58), Displacement = p => 0.045f * Rib(p) };
        model.Capsule(V(-0.1f, -7, 0.6f), V(0.25f, -0.5f, 0.5f), 1.5f, 0.74f).Capsule(V(0.25f, -0.5f, 0.5f), V(-0.25f, 2.8f, 0.5f), 0.74f, 0.55f)
            .Capsule(V(-0.25f, 2.8f, 0.5f), V(0.15f, 6.6f, 0.6f), 0.55f, 0.34f);
        model.Blend = 0.25f;
        for (int i = 0; i < 10; i++)                 // so that branches grow out of the trunk
        {
            var path = Branch(i).path;
            model.Capsule(V(0, path[0].Y - 0.35f, 0.5f), path[0], 0.34f, 0.31f).Capsule(path[0], path[1], 0.31f, 0.20f);
        }
        model.Paint((p, color) => Mix(color * 0.74f, color * 1.12f, 0.5f - 0.5f * Rib(p)));
        var wood = model.Build(0.22f, 0.9f, 0.2f);
        for (int i = 0; i < 10; i++)
            wood.Loft([V(0, Branch(i).path[0].Y - 0.35f, 0.5f), .. Branch(i).path], t => 0.27f * (1.12f - t), t => Mix(Hex(0x94694A), Hex(0xB98A60), t), 10, 7);
        return wood;
    }

    const float BackDepth = 1.9f;

    /// <summary>The density of the leaves, up to 1, and their colors at the bottom, in the light, and on the shaded far side.</summary>
    public sealed record LeafStyle(float Density, int LowColor, int HighColor, int DeepColor);

    public static readonly LeafStyle Summer = new(1, 0x4FA56E, 0xC8EC82, 0x3F8C74);

    public static MeshBuilder MakeCrown() => MakeCrown(Summer, model => model);

    public static MeshBuilder MakeCrown(LeafStyle leaves, Func<SdfModel, SdfModel> paint)
    {
        float density = leaves.Density;
        var model = new SdfModel { Blend = 0.35f, Gloss = 0, Sway = 0.05f,
            Displacement = p => 0.07f * MathF.Sin(p.X * 2.7f) * MathF.Sin(p.Y * 3.1f) * MathF.Sin(p.Z * 2.9f) };
        for (int i = 0; i < 24; i++)
        {
            float angle = i * 0.7f, r = (2.9f * Hash(i) + 0.6f) * density;
            model.Sphere(V(MathF.Sin(angle) * r * 1.35f, 6.25f + 1.5f * Hash(i + 9) * density - 0.10f * r * r, 0.9f + MathF.Cos(angle) * 0.8f),
                (0.70f + 0.40f * Hash(i + 20)) * density);
        }
        for (int i = 0; i < 10; i++)
            for (int j = 0; j < 5; j++)
            {
                model.Ellipsoid(CatmullRom(Branch(i).path, 0.40f + 0.15f * j) + V(0, 0.18f + 0.16f * Hash(i * 9 + j), 0.75f),
                    V(0.62f, 0.44f + 0.16f * Hash(i * 7 + j), 0.45f) * density);
                // shaded leaves close the far side of the crown, because holes in it would look torn
                model.Ellipsoid(CatmullRom(Branch(i).path, 0.05f + 0.22f * j) + V(0, 0.62f + 0.2f * Hash(i * 5 + j), BackDepth + 0.5f * Hash(i + j * 3)),
                    V(0.82f, 0.88f, 0.45f));
            }
        for (int i = -2; i <= 2; i++) model.Ellipsoid(V(i * 0.95f, 5.5f, BackDepth), V(0.85f, 0.8f, 0.45f));
        model.Paint((p, _) => Mix(Mix(Hex(leaves.LowColor), Hex(leaves.HighColor),
            SmoothStep(-0.5f, 0.45f, MathF.Sin(p.Y * 4.7f + 1) * 0.3f + (p.Y - 2.5f) * 0.09f)),
            Hex(leaves.DeepColor), 0.8f * SmoothStep(BackDepth - 0.9f, BackDepth - 0.2f, p.Z) * SmoothStep(6, 4.8f, p.Y)));
        return paint(model).Build(0.36f, 1, 0.25f).CullBackfaces(V(-6, 3, -14), V(6, 0, -12), V(0, -2, -10)).Leafy(0.62f)
            .Fluff((int)(2000 * density), 0.26f, 1.10f, 1, 0, 0.5f).Merge(MakeBacking(Hex(leaves.DeepColor)));
    }

    // Hides the sky, which would show through where coarse leaves fold.
    static MeshBuilder MakeBacking(Vector3 color)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        foreach (var (x, y) in ((float, float)[])[(-3.2f, -1.2f), (3.2f, -0.7f), (-3.6f, 0.5f), (3.6f, 0.5f), (-3.2f, 4.5f), (3.2f, 4.5f), (-2.4f, 6.1f), (2.4f, 6.1f)])
            mesh.AddVertex(V(x, y, BackDepth + 0.9f), -Vector3.UnitZ, color);
        for (int i = 0; i < 6; i += 2) mesh.AddQuad(i, i + 1, i + 3, i + 2);
        return mesh.Leafy(0.62f);
    }

    /// <summary>The flowers of one branch, centered on its middle.</summary>
    public static MeshBuilder MakeFlowers(int branch)
    {
        var mesh = new MeshBuilder { Gloss = 0.05f };
        var (path, _) = Branch(branch);
        var horse = Herd.All[branch];
        var center = CatmullRom(path, 0.7f);
        for (int j = 0; j < 8; j++)
            mesh.Blossom(CatmullRom(path, 0.42f + 0.58f * j / 7f) + V(0, 0.10f + 0.18f * Hash(j + branch), -0.34f - 0.1f * Hash(j)) - center,
                V(Hash(j * 3) - 0.5f, 0.35f, -1), 0.29f + 0.06f * Hash(j), 6, horse.BlossomColor, Mix(horse.MarkColor, Vector3.One, 0.35f), Hex(0xFFD35A));
        return mesh;
    }

    public static MeshBuilder MakeCloud()
    {
        var model = new SdfModel { Blend = 0.22f, Gloss = 0, Glow = 0.10f };
        for (int i = 0; i < 17; i++)
        {
            float u = i == 16 ? 0 : i / 8f - 1, r = Hash(i + 97), hump = MathF.Max(0, 1 - u * u);
            model.Sphere(V(u * 2.9f + r - 0.5f, 0.15f + hump * 0.75f * r, (Hash(i + 5) - 0.5f) * 1.5f), 0.42f + 0.62f * hump * (0.45f + 0.7f * Hash(i * 3 + 40)));
        }
        return model.Build(0.32f, 0.7f, 0.35f).ForEach((ref Vertex vertex) =>
            vertex.Color = Mix(Hex(0xB4A8E4), Hex(0xFFFAF6), SmoothStep(-0.7f, 0.55f, vertex.Normal.Y + vertex.Position.Y * 0.25f)));
    }
}
