namespace Velmora.Stage;

/// <summary>Builds the stable's room as nodes. What belongs to the horse takes its color.</summary>
sealed class StableRoom : StageModule
{
    const string MeshFolder = "Shapes/Stable/", PlainMaterial = "Materials/Stable/Plain", ShadowStopMaterial = "Materials/Stable/ShadowStop";

    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh(MeshFolder + "Walls", () => StableMeshes.Walls().ToSceneryMesh());
        registry.AddMesh(MeshFolder + "Floor", () => StableMeshes.Floor().ToSceneryMesh());
        foreach (var (name, at, make) in StableMeshes.Props) registry.AddMesh(MeshFolder + name, () => StableMeshes.BakeLightAt(make(), at).ToSceneryMesh());
        registry.AddMesh(MeshFolder + "Vines", () => StableMeshes.Vines().ToSceneryMesh());
        registry.AddMesh(MeshFolder + "Rug", () => StableMeshes.Rug(false).ToSceneryMesh());
        registry.AddMesh(MeshFolder + "OwnRug", () => StableMeshes.Rug(true).ToSceneryMesh());
        registry.AddAsset(PlainMaterial, () => new Material(Shader.Find("Velmora/Plants")!) { Name = "Stable" });
        registry.AddAsset(ShadowStopMaterial, () => new Material(Shader.Find("shadow stop")!) { Name = "ShadowStop" });
        foreach (var horse in Herd.All)
        {
            registry.AddMesh(OwnMeshPath("Garden", horse), () => StableGarden.Make(horse).ToSceneryMesh());
            for (int i = 0; i < 2; i++)
            {
                int vine = i;
                registry.AddMesh(OwnMeshPath("Blossoms" + i, horse), () => StableMeshes.Blossoms(horse, vine).ToSceneryMesh());
            }
            registry.AddAsset(string.Format(StableBackgroundSetUp.SKY_MATERIAL_PATH, horse.Asset), () => Sky(horse));
            AddTintedMaterial(StableBackgroundSetUp.WOOD_MATERIAL_PATH, horse, Home.Of(horse).WoodColor);
            AddTintedMaterial(StableBackgroundSetUp.BACKGROUND_OVERLAY_MATERIAL_PATH, horse, Mix(horse.MarkColor, Hex(0xF27FAE), 0.2f));
            AddTintedMaterial(StableBackgroundSetUp.LEFTTREE_OVERLAY_MATERIAL_PATH, horse, Vector3.One);
            AddTintedMaterial(StableBackgroundSetUp.RIGHTTREE_OVERLAY_MATERIAL_PATH, horse, Vector3.One);
        }

        void AddTintedMaterial(string path, Breed horse, Vector3 color) => registry.AddAsset(string.Format(path, horse.Asset), () =>
        {
            var it = new Material(Shader.Find("Velmora/Plants")!) { Name = horse.Asset };
            it.Tint = ToColor(color);
            return it;
        });
    }

    static string OwnMeshPath(string shape, Breed horse) => string.Format(StableBackgroundSetUp.OWN_MESH_PATH, horse.Asset, shape);

    static Material Sky(Breed horse)
    {
        var it = new Material(Shader.Find("sky")!) { Name = horse.Asset };
        var garden = Home.Of(horse).Garden;
        it.Set("_Top", ToColor(Hex(garden.SkyTop)));
        it.Set("_Middle", ToColor(Hex(garden.SkyMiddle)));
        it.Set("_Horizon", ToColor(Hex(garden.SkyHorizon)));
        return it;
    }

    /// <summary>The floor is at the height of the node, which the caller positions.</summary>
    public static StableBackgroundSetUp Build(Node node)
    {
        var it = node.Add<StableBackgroundSetUp>();
        it.m_Middle = Put("Walls");
        it.m_StableBackgroundGround = Put("Floor");
        it.m_StableBackgroundGround.Node.Tag = StableCharacterBrushTrail.COLLISION_PLANE_TAG;             // the horse's sparkles bounce off it
        (it.m_LeftTree, it.m_RightTree) = (PutOwn("Garden"), Put("Vines"));
        it.m_LeftTree.SharedMaterial = Resources.LoadRequired<Material>("Materials/Glade");              // has a leaf texture
        foreach (var (name, at, _) in StableMeshes.Props)
        {
            var prop = Put(name);
            prop.Node.LocalPosition = at;
            if (name.StartsWith("Bucket", StringComparison.Ordinal)) AddShadow(prop);
        }
        var rug = Put("Rug").Node;
        (it.m_CharacterBackGroundOverlay, it.m_LeftTreeOverlay, it.m_RightTreeOverlay) = (Put("OwnRug"), PutOwn("Blossoms0"), PutOwn("Blossoms1"));
        it.m_CharacterBackGroundOverlay.Node.SetParent(rug);
        AddGlow(node, V(-2.75f, 2.42f, 1.2f), 0.8f, 0xFFC060, 0.5f);
        AddGlow(node, V(2.9f, 2.42f, 1.1f), 0.8f, 0xFFC060, 0.5f);
        AddGlow(node, V(0, 2.0f, 4.0f), 2.9f, 0xFFF6D0, 0.34f);
        AddDust(node);
        return it;

        MeshRenderer Put(string shape) => AddMesh(shape, MeshFolder + shape);

        MeshRenderer PutOwn(string shape)
        {
            var renderer = AddMesh(shape, OwnMeshPath(shape, Herd.Get(eCharacterId.LILY)));
            it.m_OwnMeshes.Add(renderer);
            return renderer;
        }

        MeshRenderer AddMesh(string name, string shape)
        {
            var renderer = new Node(name, node).Add<MeshRenderer>();
            (renderer.Mesh, renderer.SharedMaterial) = (Resources.LoadRequired<Mesh>(shape), Resources.LoadRequired<Material>(PlainMaterial));
            return renderer;
        }
    }

    // The bucket's own shadow stays on the floor when it hops. The horse's shadow must end at the bucket: it is drawn with the horse, over the rug,
    // by a camera that does not see the room.
    static void AddShadow(MeshRenderer bucket)
    {
        var at = bucket.Node.LocalPosition + V(0.05f, 0, 0);
        var shadow = new Node("Shade", bucket.Node.Parent) { LocalPosition = at, LocalScale = V(0.66f, 0.19f, 0.92f) }.Add<MeshRenderer>();
        (shadow.Mesh, shadow.SharedMaterial) = (Resources.LoadRequired<Mesh>("Shapes/Track/ShadeLow"), Resources.LoadRequired<Material>(TrackParts.ShadowMaterial));
        var stop = new Node("ShadowStop", bucket.Node) { Layer = Layers.IndexOf("Character") }.Add<MeshRenderer>();
        (stop.Mesh, stop.SharedMaterial) = (bucket.Mesh, Resources.LoadRequired<Material>(ShadowStopMaterial));
    }

    static void AddGlow(Node node, Vector3 at, float size, int color, float strength)
    {
        var it = new Node("Light", node) { LocalPosition = at, LocalScale = new(size * 2) }.Add<MeshRenderer>();
        var material = new Material(Shader.Find("glow")!) { Name = "Light" };
        material.Texture = Resources.LoadRequired<Texture>("Textures/Stable/Glow");
        material.Tint = ToColor(Hex(color), strength);
        (it.Mesh, it.SharedMaterial) = (Mesh.Quad, material);
    }

    // Dust motes in the daylight.
    static void AddDust(Node node)
    {
        var it = new Node("Motes", node) { LocalPosition = V(0, 1.9f, 1) }.Add<Particles>();
        it.EmissionShape = Particles.Shape.Box;
        it.BoxSize = V(5, 3, 4);
        it.StartSpeed = 0.04f;
        it.Velocity = V(0.05f, -0.04f, 0);
        it.Lifetime = ParticleValue.Between(5, 9);
        it.EmissionRate = 5;
        it.MaxParticles = 46;
        it.StartSize = ParticleValue.Between(0.025f, 0.07f);
        it.IsPrewarmed = true;
        it.ColorOverLifetime = new((0, ToColor(Hex(0xFFF2B8), 0)), (0.3f, ToColor(Hex(0xFFF2B8), 0.8f)), (0.7f, ToColor(Hex(0xFFF2B8), 0.8f)),
            (1, ToColor(Hex(0xFFF2B8), 0)));
        it.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Glint");
    }
}
