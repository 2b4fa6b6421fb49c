namespace Velmora.Stage;

/// <summary>The meadow in front of the stables, in pieces as wide as one stable that can be repeated without end.</summary>
sealed class Glade : StageModule
{
    public const float Spacing = 4.7f;
    const string PathPrefix = "Shapes/Glade/";
    const float Size = 0.70f;                                       // scale of a stable's mesh

    public override void Register(AssetRegistry registry)
    {
        for (int i = 0; i < Herd.All.Length; i++)
        {
            int seed = i * 3;
            var horse = Herd.All[i];
            registry.AddMesh(PathPrefix + horse.Asset, () => StableFront.House(horse, seed).ToSceneryMesh());
            registry.AddMesh(PathPrefix + horse.Asset + "Crown", () => StableFront.Crown(horse, seed).ToSceneryMesh());
            registry.AddMesh(PathPrefix + horse.Asset + "Door", () => StableFront.OpenDoor(horse).ToSceneryMesh());
        }
        registry.AddMesh(PathPrefix + "Doorway", () => StableFront.Doorway().ToSceneryMesh());
        registry.AddMesh(PathPrefix + "Lantern",
            () => StableFront.Lantern().Merge(StableFront.LanternArm(), Matrix4x4.CreateTranslation(0, 0.97f, 0)).ToSceneryMesh());
        registry.AddMesh(PathPrefix + "Garland", () => StableFront.Garland(
            [V(-1.35f, 0.05f, 0), V(-1.15f, 1.55f, 0), V(0, 2.45f, -0.05f), V(1.15f, 1.55f, 0), V(1.35f, 0.05f, 0)], Hex(0xFF9CC8), 18, 0.8f)
            .CullForMenu(Size).ToSceneryMesh());
        registry.AddMesh(PathPrefix + "Ground", () => Ground().ToSceneryMesh());
        registry.AddMesh(PathPrefix + "Distance", () => BuildBackground().ToSceneryMesh());
        registry.AddMesh(PathPrefix + "Verge", () => Verge().ToSceneryMesh());
        for (int i = 0; i < 4; i++)
        {
            int kind = i;
            registry.AddMesh(PathPrefix + "Corner" + i, () => Corner(kind).ToSceneryMesh());
        }
        for (int i = 0; i < 3; i++)
        {
            int kind = i;
            registry.AddMesh(PathPrefix + "Tree" + i, () => PutOnMound(kind switch
            {
                0 => Trees.Leafy(2, 0xB4DC66, 0x4FA060, trunkColor: 0xA87A58),
                1 => Trees.Leafy(1, 0xFFB9D4, 0xD070AE, trunkColor: 0xA87A58),
                _ => Trees.Leafy(5, 0xC9E07A, 0x5FA86A, Trees.Crown.Tall, trunkColor: 0xA87A58),
            }).ToSceneryMesh());
        }
        registry.AddAsset("Materials/GladePlain", () => new Material(Shader.Find("Velmora/Plants")!) { Name = "GladePlain" });
        registry.AddAsset("Materials/Glade", () =>
        {
            var it = new Material(Shader.Find("Velmora/Plants")!) { Name = "Glade" };
            var leaves = Resources.LoadRequired<Texture>("Pictures/Ride/Leaves")!;
            leaves.Repeats = true;
            it.SetKeyword("LEAFY", true);
            it.Texture = leaves;
            return it;
        });
    }

    /// <summary>isLeafy is only for treetops: painted leaves cost as much as all other pixels together.</summary>
    public static Node AddMesh(Node parent, string shape, Vector3 position, float size = 1, float angle = 0, bool isLeafy = false, bool isStatic = true)
    {
        var material = Resources.LoadRequired<Material>(isLeafy ? "Materials/Glade" : "Materials/GladePlain");
        var it = VideoScene.AddMesh(parent, shape, Resources.LoadRequired<Mesh>(PathPrefix + shape), material, position, size);
        it.LocalAngles = V(0, angle, 0);
        it.Get<MeshRenderer>()!.IsStatic = isStatic;
        return it;
    }

    /// <summary>Builds one stable and its surroundings. Returns the corner plants left and right: the caller leaves one active on each side.</summary>
    public static (List<Node> left, List<Node> right) Build(Node parent, Breed horse, int number, bool hasTrees = true)
    {
        AddMeadow(parent);
        AddMesh(parent, horse.Asset, V(0, 0, 3.0f), Size);
        AddMesh(parent, horse.Asset + "Crown", V(0, 0, 3.0f), Size, isLeafy: true);
        AddMesh(parent, "Garland", V(0, 0, 2.25f), isStatic: false);
        foreach (int side in (int[])[-1, 1])
        {
            AddMesh(parent, "Lantern", V(1.62f * side, 1.52f, 1.9f), 1, -32 * side, isStatic: false);
            GladeAtmosphere.AddLanternGlow(parent, V(1.62f * side, 1.72f, 1.6f), 1.1f + 0.5f * Hash(number * 2 + side));
        }
        for (int i = 0; hasTrees && i < 2; i++)
        {
            int seed = number * 7 + i * 3;
            float z = 8.5f + 2 * Hash(seed) + i * 7 + (number & 1) * 3.4f;         // neighboring trees never overlap
            AddMesh(parent, "Tree" + (number + i * 2) % 3, V((Hash(seed + 1) - 0.5f) * Spacing * 0.5f + (i - 0.5f) * Spacing * 0.5f, GroundHeight(z), z),
                1.05f + 0.5f * Hash(seed + 2), MaxTreeAngle * (2 * Hash(seed + 4) - 1), isLeafy: true);
        }
        List<Node> left = [], right = [];
        for (int i = 0; i < 4; i++)
        {
            left.Add(AddMesh(parent, "Corner" + i, V(-1.62f, 0, 1.2f), isStatic: false));
            right.Add(AddMesh(parent, "Corner" + i, V(1.62f, 0, 1.2f), isStatic: false));
            if (i % 2 == 1) continue;                                               // no mushroom there
            foreach (var corner in (Node[])[left[i], right[i]])
                VideoScene.AddMesh(corner, "Shade", Resources.LoadRequired<Mesh>("Shapes/Track/ShadeLow"),
                    Resources.LoadRequired<Material>(TrackParts.ShadowMaterial),
                    V(0.48f, 0, -0.28f)).LocalScale = V(0.75f, 0.2f, 0.9f);
        }
        return (left, right);
    }

    /// <summary>Only the ground and what grows on it.</summary>
    public static void AddMeadow(Node parent)
    {
        AddMesh(parent, "Ground", default);
        AddMesh(parent, "Verge", default, isStatic: false);
    }

    /// <summary>Adds a second door in front of the fixed one, which opens when the horse is unlocked. Returns its hinge.</summary>
    public static Node AddDoor(Node doorway, Breed horse)
    {
        const float half = 1.30f * Size, offset = 0.14f;
        doorway.LocalPosition = V(0, 0, 3.0f - offset);
        AddMesh(doorway, "Doorway", default, Size);
        var hinge = new Node("Hinge", doorway) { LocalPosition = V(-half, 0, -0.92f * Size) };
        AddMesh(hinge, horse.Asset + "Door", V(half, 0, 0.68f * Size), Size, isStatic: false);
        return hinge;
    }

    /// <summary>Background too far away to move with the stables: meadows and three rows of hills.</summary>
    public static Node AddBackground(Node parent) => AddMesh(parent, "Distance", default);

    static MeshBuilder BuildBackground()
    {
        var it = new MeshBuilder { Gloss = 0 };
        const int columns = 96;
        const float halfWidth = 90;
        float[] depths = [9, 14, 20, 28, 40];
        foreach (float z in depths)
            for (int i = 0; i <= columns; i++)
                it.AddVertex(V((i / (float)columns * 2 - 1) * halfWidth, GroundHeight(z) - 0.06f, z), Vector3.UnitY,
                    Mix(Hex(0x6FAE4C), Hex(0x97C860), Noise(i * 0.35f, z * 0.3f, 4)));
        Rows(0, depths.Length);
        (float z, float low, float amplitude, int bottomColor, int topColor)[] hills =
            [(42, 4.0f, 1.2f, 0x8CC860, 0x5FAE6C), (58, 7.0f, 1.7f, 0x8CC4A8, 0x78A8C8), (76, 10.6f, 2.4f, 0xB0B8E4, 0x9C94DC)];
        foreach (var (z, low, amplitude, bottomColor, topColor) in hills)
        {
            int first = it.Vertices.Count;
            for (int row = 0; row < 2; row++)
                for (int i = 0; i <= columns; i++)
                {
                    float x = (i / (float)columns * 2 - 1) * halfWidth;
                    it.AddVertex(V(x, row == 0 ? 0 : low + amplitude * (MathF.Sin(x * 0.11f + z) + 0.5f * MathF.Sin(x * 0.27f + z * 2)), z), V(0, 0.6f, -0.8f),
                        Hex(row == 0 ? bottomColor : topColor));
                }
            Rows(first, 2);
        }
        return it;

        void Rows(int first, int rows)
        {
            for (int row = 0; row + 1 < rows; row++)
                for (int i = 0; i < columns; i++)
                {
                    int a = first + row * (columns + 1) + i;
                    it.AddQuad(a, a + columns + 1, a + columns + 2, a + 1);
                }
        }
    }

    const float MaxTreeAngle = 20;                                 // degrees; any further and one would see that trees have no back

    // Puts a tree on a small mound, with grass where the bark ends: from this close, bare roots look cut off.
    static MeshBuilder PutOnMound(MeshBuilder tree)
    {
        Vector3 grass = Hex(0x7DBA4E), light = Hex(0x97C860);
        var hill = new MeshBuilder { Gloss = 0 }.Lathe(default,
            [(2.3f, -0.12f, grass), (1.5f, 0.10f, Mix(grass, light, 0.5f)), (0.75f, 0.36f, light), (0, 0.46f, light)],
            10, 0.06f).BendNormalsUp(0.8f);
        tree.CullWhere(p => p.Y < 0.05f + 0.2f * MathF.Max(0, 1 - new Vector2(p.X, p.Z).Length())).Merge(hill).CullBackfaces(V(-11, 3, -14), V(11, 3, -14));
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI + (i - 2) * 0.65f);
            tree.Merge(Plants.Grass(i, 0x6FAE48, 0xA6D468, 0.5f, 5, 0.06f), MakeTransform(V(sin * 0.72f, 0.30f, cos * 0.72f), 1));
        }
        return tree;
    }

    public static float GroundHeight(float z) => z > 3 ? 0.0016f * (z - 3) * (z - 3) : 0;

    // Same at both edges, so that neighboring pieces join without a seam.
    static MeshBuilder Ground()
    {
        var it = new MeshBuilder { Gloss = 0 };
        const int columns = 12;
        float[] depths = [-4.5f, -3.6f, -2.9f, -2.5f, -2.2f, -1.8f, -1.3f, -0.8f, -0.3f, 0.1f, 0.5f, 0.9f, 1.4f, 2, 3, 4.5f, 7, 10, 14, 20, 28, 40];
        foreach (float z in depths)
            for (int i = 0; i <= columns; i++)
            {
                float x = (i / (float)columns - 0.5f) * Spacing, wave = MathF.Sin(i * MathF.Tau / columns),
                    patch = Noise(2 + MathF.Sin(i * MathF.Tau / columns), z * 0.5f, 2 + MathF.Cos(i * MathF.Tau / columns));
                var grass = Mix(Hex(0x62A844), Hex(0x94C856), patch);
                float distance = MathF.Abs(z + 0.9f + 0.22f * wave);
                var color = Mix(Hex(0xD9B984) * (0.94f + 0.10f * patch), grass, SmoothStep(0.95f, 1.45f, distance));
                it.AddVertex(V(x, GroundHeight(z), z), V(0, 1, -0.05f), color);
            }
        for (int row = 0; row + 1 < depths.Length; row++)
            for (int i = 0; i < columns; i++)
            {
                int a = row * (columns + 1) + i;
                it.AddQuad(a, a + columns + 1, a + columns + 2, a + 1);
            }
        return it;
    }

    // Grass along both sides of the path, flowers on the near one.
    static MeshBuilder Verge()
    {
        var it = new MeshBuilder();
        for (int i = 0; i < 22; i++)
        {
            bool isNear = i % 2 == 0;
            Vector3 position = V((Hash(i * 3) - 0.5f) * Spacing, 0, isNear ? -3.6f + 1.0f * Hash(i * 5 + 1) : 0.7f + 2.4f * Hash(i * 5 + 1));
            it.Merge(Plants.Grass(i, 0x5F9A42, 0x98C858, 0.42f, 7, 0.035f), MakeTransform(position, 0.8f + 0.4f * Hash(i)));
        }
        for (int i = 0; i < 5; i++)
            it.Merge(Plants.Flowers(i + 3, i % 2 == 0 ? 0xFFB0D0 : 0xFFF4F8, 0xFFE27A, 7, 0.34f, 0.15f),
                MakeTransform(V((i / 5f - 0.4f) * Spacing, 0, -3.15f + 0.5f * Hash(i + 30)), 0.62f + 0.3f * Hash(i + 9)));
        return it;
    }

    // Plants at the foot of a stable.
    static MeshBuilder Corner(int kind)
    {
        var it = new MeshBuilder();
        int petal = ((int[])[0xFF8FC0, 0xFFFFFF, 0xFFC86A, 0xB8A0FF])[kind];
        for (int i = 0; i < 3; i++)
            it.Merge(Plants.Flowers(kind * 5 + i, petal, 0xFFD35A, 6, 0.42f, 0.16f), MakeTransform(V((i - 1) * 0.46f, 0, 0.25f * (i & 1)), 0.75f));
        it.Merge(kind switch
        {
            0 => Plants.Mushroom(0xF0586A, 0xFFF3E0),
            1 => Plants.Fern(1, 0x2F7040, 0x78B850, 0.8f),
            2 => Plants.Mushroom(0xFFB04A, 0xFFF8E0),
            _ => Plants.Fern(4, 0x3F8050, 0x9CCB60, 0.7f),
        }, MakeTransform(V(0.25f - 0.5f * (kind & 1), 0, -0.25f), 0.62f));
        return it;
    }

    static Matrix4x4 MakeTransform(Vector3 position, float size) => Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(position);
}
