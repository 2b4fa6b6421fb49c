namespace Velmora.Stage;

/// <summary>The stable's place as nodes. What belongs to the horse takes its colour.</summary>
sealed class StableRoom : StageModule
{
    const string Root = "Shapes/Stable/", Plain = "Materials/Stable/Plain", ShadowStop = "Materials/Stable/ShadowStop";

    public override void Register(Catalogue c)
    {
        c.Shape(Root + "Walls", () => StableShapes.Walls().ToSceneryMesh());
        c.Shape(Root + "Floor", () => StableShapes.Floor().ToSceneryMesh());
        foreach (var (name, at, make) in StableShapes.Things) c.Shape(Root + name, () => StableShapes.Lit(make(), at).ToSceneryMesh());
        c.Shape(Root + "Vines", () => StableShapes.Vines().ToSceneryMesh());
        c.Shape(Root + "Rug", () => StableShapes.Rug(false).ToSceneryMesh());
        c.Shape(Root + "OwnRug", () => StableShapes.Rug(true).ToSceneryMesh());
        c.Asset(Plain, () => new Material(Shader.Find("Velmora/Plants")!) { Name = "Stable" });
        c.Asset(ShadowStop, () => new Material(Shader.Find("shadow stop")!) { Name = "ShadowStop" });
        foreach (var horse in Herd.All)
        {
            c.Shape(Own("Garden", horse), () => StableGarden.Make(horse).ToSceneryMesh());
            for (int i = 0; i < 2; i++)
            {
                int vine = i;
                c.Shape(Own("Blossoms" + i, horse), () => StableShapes.Blossoms(horse, vine).ToSceneryMesh());
            }
            c.Asset(string.Format(StableBackgroundSetUp.SKY_MATERIAL_PATH, horse.Asset), () => Sky(horse));
            Tinted(StableBackgroundSetUp.WOOD_MATERIAL_PATH, horse, Home.Of(horse).Wood);
            Tinted(StableBackgroundSetUp.BACKGROUND_OVERLAY_MATERIAL_PATH, horse, Mix(horse.Mark, Hex(0xF27FAE), 0.2f));
            Tinted(StableBackgroundSetUp.LEFTTREE_OVERLAY_MATERIAL_PATH, horse, Vector3.One);
            Tinted(StableBackgroundSetUp.RIGHTTREE_OVERLAY_MATERIAL_PATH, horse, Vector3.One);
        }

        void Tinted(string path, Breed horse, Vector3 ink) => c.Asset(string.Format(path, horse.Asset), () =>
        {
            var it = new Material(Shader.Find("Velmora/Plants")!) { Name = horse.Asset };
            it.Tint = Ink(ink);
            return it;
        });
    }

    static string Own(string shape, Breed horse) => string.Format(StableBackgroundSetUp.OWN_SHAPE_PATH, horse.Asset, shape);

    static Material Sky(Breed horse)
    {
        var it = new Material(Shader.Find("sky")!) { Name = horse.Asset };
        var garden = Home.Of(horse).Garden;
        it.Set("_Top", Ink(Hex(garden.Top)));
        it.Set("_Middle", Ink(Hex(garden.Middle)));
        it.Set("_Horizon", Ink(Hex(garden.Horizon)));
        return it;
    }

    /// <summary>The floor lies at the place's height; its own node is moved there by the caller.</summary>
    public static StableBackgroundSetUp Build(Node place)
    {
        var it = place.Add<StableBackgroundSetUp>();
        it.m_Middle = Put("Walls");
        it.m_StableBackgroundGround = Put("Floor");
        (it.m_LeftTree, it.m_RightTree) = (PutOwn("Garden"), Put("Vines"));
        it.m_LeftTree.SharedMaterial = Resources.Need<Material>("Materials/Glade");                      // with painted leaves
        foreach (var (name, at, _) in StableShapes.Things)
        {
            var thing = Put(name);
            thing.Node.LocalPosition = at;
            if (name.StartsWith("Bucket", StringComparison.Ordinal)) Ground(thing);
        }
        var rug = Put("Rug").Node;
        (it.m_CharacterBackGroundOverlay, it.m_LeftTreeOverlay, it.m_RightTreeOverlay) = (Put("OwnRug"), PutOwn("Blossoms0"), PutOwn("Blossoms1"));
        it.m_CharacterBackGroundOverlay.Node.SetParent(rug);
        Light(place, V(-2.75f, 2.42f, 1.2f), 0.8f, 0xFFC060, 0.5f);
        Light(place, V(2.9f, 2.42f, 1.1f), 0.8f, 0xFFC060, 0.5f);
        Light(place, V(0, 2.0f, 4.0f), 2.9f, 0xFFF6D0, 0.34f);
        Dust(place);
        return it;

        MeshRenderer Put(string shape) => Show(shape, Root + shape);

        MeshRenderer PutOwn(string shape)
        {
            var renderer = Show(shape, Own(shape, Herd.Get(eCharacterId.LILY)));
            it.m_OwnShapes.Add(renderer);
            return renderer;
        }

        MeshRenderer Show(string name, string shape)
        {
            var renderer = new Node(name, place).Add<MeshRenderer>();
            (renderer.Mesh, renderer.SharedMaterial) = (Resources.Need<Mesh>(shape), Resources.Need<Material>(Plain));
            return renderer;
        }
    }

    // Its own shade stays on the floor when it hops. That of the horse ends at it: it is drawn with the horse, over the rug, by a camera that does not see
    // the room.
    static void Ground(MeshRenderer bucket)
    {
        var at = bucket.Node.LocalPosition + V(0.05f, 0, 0);
        var shade = new Node("Shade", bucket.Node.Parent) { LocalPosition = at, LocalScale = V(0.66f, 0.19f, 0.92f) }.Add<MeshRenderer>();
        (shade.Mesh, shade.SharedMaterial) = (Resources.Need<Mesh>("Shapes/Track/ShadeLow"), Resources.Need<Material>(Parts.ShadeMaterial));
        var stop = new Node("ShadowStop", bucket.Node) { Layer = Layers.Named("Character") }.Add<MeshRenderer>();
        (stop.Mesh, stop.SharedMaterial) = (bucket.Mesh, Resources.Need<Material>(ShadowStop));
    }

    static void Light(Node place, Vector3 at, float size, int ink, float strength)
    {
        var it = new Node("Light", place) { LocalPosition = at, LocalScale = new(size * 2) }.Add<MeshRenderer>();
        var material = new Material(Shader.Find("glow")!) { Name = "Light" };
        material.Picture = Resources.Need<Texture>("Textures/Stable/Glow");
        material.Tint = Ink(Hex(ink), strength);
        (it.Mesh, it.SharedMaterial) = (Mesh.Quad, material);
    }

    // Motes in the daylight.
    static void Dust(Node place)
    {
        var it = new Node("Motes", place) { LocalPosition = V(0, 1.9f, 1) }.Add<Particles>();
        it.From = Particles.Shape.Box;
        it.BoxSize = V(5, 3, 4);
        it.StartSpeed = 0.04f;
        it.Velocity = V(0.05f, -0.04f, 0);
        it.Lifetime = Amount.Between(5, 9);
        it.OverTime = 5;
        it.Most = 46;
        it.StartSize = Amount.Between(0.025f, 0.07f);
        it.StartsWarm = true;
        it.ColorOverLife = new((0, Ink(Hex(0xFFF2B8), 0)), (0.3f, Ink(Hex(0xFFF2B8), 0.8f)), (0.7f, Ink(Hex(0xFFF2B8), 0.8f)), (1, Ink(Hex(0xFFF2B8), 0)));
        it.SharedMaterial = Ripples.Light("Textures/Sparks/Glint");
    }
}
