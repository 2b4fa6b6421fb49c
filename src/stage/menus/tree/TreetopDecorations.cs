namespace Velmora.Stage;

/// <summary>What the great tree wears in each stage: a few leaves, new ones, all of them, blossoms and birds, then lanterns and bloom.</summary>
sealed class TreetopDecorations : StageModule
{
    const string Crown = "Shapes/Treetop/Crown", Lanterns = "Shapes/Treetop/Lanterns", Lights = "Shapes/Treetop/Lights", Butterfly = "Shapes/Treetop/Butterfly";

    /// <summary>Node with the cloud of leaves or petals in which the tree grows.</summary>
    public const string GrowthNodeName = "Growing";

    const float TopStart = 4.9f;
    static readonly int[] whiteColors = [0xFFFFFF, 0xFFF3C8, 0xFFE2F0], festiveColors = [0xFFFFFF, 0xFFD0E6, 0xFFF0A8];

    public override void Register(AssetRegistry registry)
    {
        for (int i = 0; i < TreeStage.All.Length; i++)
        {
            int stage = i;
            registry.AddMesh(Crown + stage, () => MakeCrown(stage).ToSceneryMesh(isFront: true));
        }
        registry.AddMesh(Lanterns, () => MakeLanterns().ToSceneryMesh());
        registry.AddMesh(Lights, () => MakeLanternGlow().ToMesh());
        foreach (var (i, color, edge) in ((int, int, int)[])[(0, 0xFF9ACB, 0xB44AA0), (1, 0x8AD4FF, 0x4A5AC8), (2, 0xFFDC6A, 0xF0803C)])
            registry.AddMesh(Butterfly + i, () => HarmlessObstacles.Butterfly(color, edge).ToSceneryMesh());
    }

    public static Node Make(Node parent, int stage)
    {
        var it = new Node("Dress", parent);
        AddMesh(it, Crown + stage, default, isLeafy: true);
        if (stage >= TreeStage.Flowering) Songbirds.AddTo(it);
        for (int i = 0; i <= stage && stage > 1; i++)
        {
            float side = i % 2 * 2 - 1;
            var butterfly = AddMesh(it, Butterfly + i % 3, V(side * (2.2f + 3 * Hash(i + 5)), -0.6f + 5.4f * Hash(i * 3 + 1), -1.5f));
            (butterfly.LocalScale, butterfly.LocalAngles) = (new(0.9f + 0.4f * Hash(i)), V(0, 0, -25 * side));
            var fluttering = butterfly.Add<Fluttering>();
            (fluttering.Beat, fluttering.Phase, fluttering.Amplitude) = (9, i * 1.7f, 5);
        }
        if (stage >= TreeStage.Full) AddLanterns(it);
        var (minColor, maxColor) = TreeStage.All[stage].Falling;
        if (stage >= TreeStage.Flowering) FallingPetals(it, minColor, maxColor).EmissionRate = stage >= TreeStage.Full ? 7 : 4;
        if (stage > 0)
        {
            var cloud = FallingPetals(it, minColor, maxColor);
            cloud.Node.Name = GrowthNodeName;
            (cloud.PlaysAtStart, cloud.Loops, cloud.IsPrewarmed, cloud.MaxParticles) = (false, false, false, 150);
            cloud.Bursts = [(0, 70, 80), (0.8f, 60, 70)];
        }
        return it;
    }

    static Node AddMesh(Node parent, string shape, Vector3 position, bool isLeafy = false) =>
        VideoScene.AddMesh(parent, shape, Resources.LoadRequired<Mesh>(shape),
            Resources.LoadRequired<Material>(isLeafy ? "Materials/Glade" : "Materials/GladePlain"), position);

    // Leaves or petals that float down around the tree.
    public static Particles FallingPetals(Node tree, int minColor, int maxColor)
    {
        var it = new Node("Falling", tree) { LocalPosition = V(0, 4.5f, -2) }.Add<Particles>();
        it.EmissionShape = Particles.Shape.Box;
        it.BoxSize = V(15, 4, 2);
        it.EmissionRate = 0;
        it.Lifetime = ParticleValue.Between(6, 9);
        it.StartSize = ParticleValue.Between(0.16f, 0.3f);
        it.StartSpeed = 0.1f;
        it.Velocity = V(-0.25f, -0.5f, 0);
        (it.StartAngle, it.Spin) = (ParticleValue.Between(0, 360), ParticleValue.Between(-60, 60));
        it.IsPrewarmed = true;
        it.MaxParticles = 90;
        it.Tint(minColor, maxColor);
        it.Fade(0.1f, 0.8f);
        it.SharedMaterial = PetalTexture.Material("Petals");
        return it;
    }

    // Next to the trunk, where no horse has its flowers. All lanterns are one mesh, and so are their lights.
    static void AddLanterns(Node it)
    {
        AddMesh(it, Lanterns, default);
        var light = AddMesh(it, Lights, default).Get<MeshRenderer>()!;
        light.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Puff");
        light.SharedMaterial.Tint = ToColor(Hex(0xFFD070), 0.75f);
    }

    static IEnumerable<Vector3> LanternPositions =>
        Enumerable.Range(0, Herd.All.Length).Select(i => CatmullRom(GreatTree.Branch(i).path, 0.25f) + V(0, -0.05f, -0.2f));

    static MeshBuilder MakeLanterns()
    {
        const float size = 0.95f;
        var lantern = StableFront.Lantern();
        return LanternPositions.Aggregate(new MeshBuilder(),
            (all, hook) => all.Merge(lantern, Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(hook - V(0, 0.98f * size, 0))));
    }

    static MeshBuilder MakeLanternGlow()
    {
        const float half = 0.43f;
        var it = new MeshBuilder();
        foreach (var hook in LanternPositions)
        {
            int first = it.Vertices.Count;
            foreach (var (x, y) in ((int, int)[])[(-1, -1), (-1, 1), (1, 1), (1, -1)])
            {
                it.Uv = new((x + 1) / 2, (y + 1) / 2);
                it.AddVertex(hook + V(x * half, y * half - 0.74f, -0.2f), -Vector3.UnitZ, Vector3.One);
            }
            it.AddQuad(first, first + 1, first + 2, first + 3);
        }
        return it;
    }

    static MeshBuilder MakeCrown(int stage)
    {
        var leaves = TreeStage.All[stage].Leaves;
        if (stage < TreeStage.Flowering) return GreatTree.MakeCrown(leaves, model => model);
        bool isFull = stage >= TreeStage.Full;
        var crown = GreatTree.MakeCrown(leaves, model => !isFull ? model : model.Paint((p, color) =>
            Mix(color, Mix(Hex(0xFFA0D0), Hex(0xFFECF4), SmoothStep(5, 6.6f, p.Y + 0.5f * MathF.Sin(p.X * 2.1f))), SmoothStep(TopStart, TopStart + 0.6f, p.Y))));
        if (isFull) crown.ForEach((ref Vertex vertex) => (vertex.Leaf, vertex.Occlusion) = vertex.Position.Y > TopStart
            ? (0.3f, MathF.Max(vertex.Occlusion, 0.8f)) : (vertex.Leaf, vertex.Occlusion));
        return ScatterBlossoms(crown, isFull ? 300 : 240, isFull ? festiveColors : whiteColors);
    }

    // Small blossoms all over the leaves, except where they would be lost among a horse's own flowers.
    static MeshBuilder ScatterBlossoms(MeshBuilder crown, int count, int[] colors)
    {
        int vertexCount = crown.Vertices.Count;
        (crown.Gloss, crown.Glow, crown.Sway) = (0, 0.25f, 0.05f);
        for (int i = 0, tries = 0; i < count && tries < count * 20; tries++)
        {
            var leaf = crown.Vertices[(int)(Hash(tries * 7 + 3) * vertexCount)];
            if (leaf.Normal.Z > -0.35f || leaf.Position.Z > 1.5f || IsNearFlowers(leaf.Position)
                || leaf.Position.Y < TopStart && Hash(tries + 4) < 0.6f) continue;
            i++;
            var direction = Vector3.Normalize(leaf.Normal + V(0, 0.2f, -1));
            var color = Hex(colors[i % colors.Length]);
            crown.FlatBlossom(leaf.Position + direction * 0.14f, direction, 0.12f + 0.08f * Hash(tries), 5, 3, color * 0.86f, color, color, Hex(0xFFC23C), 4,
                turn: Hash(tries + 9) * 6);
        }
        return crown;
    }

    static bool IsNearFlowers(Vector3 position)
    {
        for (int i = 0; i < Herd.All.Length; i++)
            for (float t = 0.3f; t <= 1; t += 0.07f)
            {
                var offset = CatmullRom(GreatTree.Branch(i).path, t) + V(0, 0.2f, 0) - position;
                if (offset.X * offset.X + offset.Y * offset.Y < 0.42f * 0.42f) return true;
            }
        return false;
    }
}
