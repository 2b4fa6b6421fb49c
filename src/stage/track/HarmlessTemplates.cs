using static Velmora.Stage.TrackParts;

namespace Velmora.Stage;

/// <summary>Obstacles that cost nothing: piles and flocks that burst with joy, bushes that only slow the horse, lanterns before a gap,
/// and invisible triggers.</summary>
sealed class HarmlessTemplates : StageModule
{
    const string Items = PathItemGenerator.DEFAULT_LOADING_PATH;

    public override void Register(AssetRegistry registry)
    {
        Pile("LeafPile", HarmlessObstacles.LeafPile, TrackColors.Woods, 0xFF8A3C, 0xFFD25A, "Hit_Hedge");
        Pile("SnowPile", HarmlessObstacles.SnowPile, TrackColors.Tundra, 0xD8E6FF, 0xFFFFFF, "Hit_Snow");
        Pile("Tumbleweed", HarmlessObstacles.Tumbleweed, TrackColors.Desert, 0xA8682E, 0xFFA8C8, "Hit_Hedge", rolls: true);

        foreach (var (i, color, edge) in ((int, int, int)[])[(0, 0xFF7AB8, 0x8A3A9A), (1, 0x7AC8FF, 0x3A4AB0), (2, 0xFFD24A, 0xE8603C)])
            AddFlockMesh(registry, "Butterfly" + i, () => HarmlessObstacles.Butterfly(color, edge));
        foreach (var (i, color, wing) in ((int, int, int)[])[(0, 0xF0404A, 0x3A8AF0), (1, 0x3AA8F0, 0xFFC83C), (2, 0x4CC05A, 0xF0604A)])
            AddFlockMesh(registry, "Macaw" + i, () => HarmlessObstacles.Macaw(color, wing));
        foreach (var (i, color) in ((int, int)[])[(0, 0xFFB0DC), (1, 0x9AE0FF), (2, 0xC8B0FF)]) AddFlockMesh(registry, "Bubble" + i,
            () => HarmlessObstacles.Bubble(color));
        registry.AddTemplate(Items + "Butterflies", () => Flock("Butterflies", "Butterfly", 8, 2, 0xFFB0DC, 0xFFE88A, beat: 13, "Decor_Moth"));
        registry.AddTemplate(Items + "Macaws", () => Flock("Macaws", "Macaw", 3, 2.4f, 0xFF6A5A, 0xFFD24A, beat: 9, "Decor_Parrot"));
        registry.AddTemplate(Items + "Bubbles", () => Flock("Bubbles", "Bubble", 7, 0.62f, 0xC8F0FF, 0xFFFFFF, beat: 0, "Decor_WaterChime_Start"));

        registry.AddTemplate(Items + "NonLethal", Bushes);
        foreach (var colors in TrackColors.All)
        {
            registry.AddMesh("Shapes/Track/Bush" + colors.Asset, () =>
            {
                var mesh = HarmlessObstacles.Bush(colors).ToSceneryMesh();
                mesh.Name = "Bush" + colors.Asset;
                return mesh;
            });
            registry.AddTemplate($"Prefabs/Scenes/GameScene/Obstacles/NonLethal/{colors.Asset}", () => Bush(colors));
        }
        foreach (var (name, side) in ((string, int)[])[("ChasmWarningLeft", -1), ("ChasmWarningRight", 1)])
        {
            registry.AddMesh("Shapes/Track/" + name, () => HarmlessObstacles.WarningLantern(side).ToTrackMesh(name));
            registry.AddTemplate(Items + name, () =>
            {
                var it = CreateItem<Obstacle>(name);
                AddMesh(it.m_Item, "Body", "Shapes/Track/" + name, ObstacleMaterial);
                Halo(it.m_Item, 0xFFA83C, 0.85f, new(side * 0.63f, 1.35f, 0));
                return it.Node;
            });
        }
        foreach (var (name, state) in ((string, string)[])[("CamHillslide", "HILLSLIDE_CHECK_STATE"), ("CamLeap", "LEAP_OF_FAITH_CHECK_STATE"),
            ("CamChasm", "CHASM_CHECK_STATE"), ("CamBase", "BASE_STATE"), ("SideStart", "SIDE_STATE"), ("SideEnd", "BASE_STATE")])
            registry.AddTemplate(Items + name, () =>
            {
                var it = CreateItem<CameraTriggerObstacle>(name);
                it.m_CameraState = state;
                return FullWidthTrigger(it);
            });
        registry.AddTemplate(Items + "NoPower", () => FullWidthTrigger(CreateItem<KillPowerupObstacle>("NoPower")));

        void Pile(string name, Func<TrackColors, MeshBuilder> make, TrackColors colors, int minColor, int maxColor, string sound, bool rolls = false)
        {
            registry.AddMesh("Shapes/Track/" + name, () => make(colors).ToTrackMesh(name));
            registry.AddTemplate(Items + name, () =>
            {
                var it = CreateItem<Obstacle>(name);
                AddMesh(it.m_Item, "Shade", "Shapes/Track/ShadeLow", ShadowMaterial);
                var body = AddMesh(it.m_Item, "Body", "Shapes/Track/" + name, ObstacleMaterial);
                if (rolls) body.Node.Add<Rolling>();
                it.m_PathItemCollision = AddCollider(it.m_Item, new(0, 0.35f, 0), new(1.9f, 0.7f, 0.8f), it);
                it.m_OnCollisionSystem = DebrisParticles(it.m_Item, new(0, 0.3f, 0), new(1.4f, 0.5f, 0.6f), 42, minColor, maxColor, 0.32f, 5.5f, 0.35f);
                it.m_OnHitSFX = Sounds.Effect(sound);
                return it.Node;
            });
        }
    }

    static T CreateItem<T>(string name) where T : Obstacle, new()
    {
        var it = new Node(name).Add<T>();
        it.m_Item = new Node("Item", it.Node);
        it.m_LeaningAngleModifier = 1;
        return it;
    }

    // Spans the whole road, and also triggers for a flying horse.
    static Node FullWidthTrigger(Obstacle it)
    {
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, 6, 0), new(9, 12, 0.5f), it);
        return it.Node;
    }

    static void AddFlockMesh(AssetRegistry registry, string name, Func<MeshBuilder> make) =>
        registry.AddMesh("Shapes/Track/" + name, () => make().ToTrackMesh(name));

    static Node Flock(string name, string mesh, int count, float size, int minColor, int maxColor, float beat, string sound)
    {
        var it = CreateItem<Obstacle>(name);
        for (int i = 0; i < count; i++)
        {
            var member = AddMesh(it.m_Item, mesh, $"Shapes/Track/{mesh}{i % 3}", ObstacleMaterial).Node;
            float a = i * 2.4f, r = 0.35f + 0.75f * Hash(i + count);
            (member.LocalPosition, member.LocalScale) = (new(MathF.Sin(a) * r, 0.55f + 1.1f * Hash(i * 3 + count), MathF.Cos(a) * r * 0.7f),
                new(size * (0.75f + 0.5f * Hash(i + 7))));
            member.LocalAngles = new(-35, (Hash(i) - 0.5f) * 70, 0);               // wings are seen from behind, not edge on
            var fluttering = member.Add<Fluttering>();
            fluttering.Beat = beat;
            fluttering.Phase = Hash(i + 3) * 6;
        }
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, 0.9f, 0), new(1.9f, 1.8f, 0.9f), it);
        it.m_OnCollisionSystem = DebrisParticles(it.m_Item, new(0, 0.8f, 0), new(1.2f, 0.8f, 0.8f), 34, minColor, maxColor, 0.2f, 6, -0.05f, glow: 1);
        it.m_OnHitSFX = Sounds.Effect(sound);
        return it.Node;
    }

    static Node Bushes()
    {
        var it = CreateItem<NonLethalObstacle>("NonLethal");
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, 0.25f, 0), new(1.7f, 0.5f, 2.6f), it);
        foreach (var colors in TrackColors.All) it.SetSkin(colors.Id, Resources.LoadRequired<Node>($"Prefabs/Scenes/GameScene/Obstacles/NonLethal/{colors.Asset}"));
        return it.Node;
    }

    static Node Bush(TrackColors colors)
    {
        var root = new Node(colors.Asset);
        var it = root.Add<NonLethalObstacleAsset>();
        it.m_AssetAnchor = new Node("Meshes", root);
        AddMesh(it.m_AssetAnchor, "Bush", "Shapes/Track/Bush" + colors.Asset, "Materials/Track/Bush");
        it.m_AngleToPath = true;
        it.m_ParticleSystem = DebrisParticles(root, new(0, 0.3f, 0), new(1.2f, 0.3f, 1), 24, colors.LightLeaf, colors.Petal, 0.16f, 3.5f, 0.4f);
        it.m_OnHitSFX = Sounds.Effect(colors == TrackColors.Tundra ? "Hit_Snow" : "Hit_Hedge");
        return root;
    }
}

/// <summary>Hovers and beats its wings; without a beat it only drifts, like a bubble.</summary>
sealed class Fluttering : Component
{
    [Stored] public float Beat, Phase, Amplitude = 1;

    /// <summary>Stored, as a copy may be made of one whose wings are half closed.</summary>
    [Stored] public Vector3 RestPosition, RestScale;

    protected override void OnCreated()
    {
        if (RestScale == default) (RestPosition, RestScale) = (Node.LocalPosition, Node.LocalScale);
    }

    protected override void OnFrame()
    {
        float t = Time.Now + Phase;
        Node.LocalPosition = RestPosition + Amplitude * new Vector3(MathF.Sin(t * 1.3f) * 0.14f, MathF.Sin(t * 2.1f) * 0.12f, MathF.Cos(t * 1.1f) * 0.1f);
        if (Beat > 0) Node.LocalScale = RestScale * new Vector3(0.35f + 0.65f * MathF.Abs(MathF.Sin(t * Beat)), 1, 1);
    }
}

/// <summary>Rolls in place, and hops a little.</summary>
sealed class Rolling : Component
{
    protected override void OnFrame()
    {
        Node.LocalPosition = new(MathF.Sin(Time.Now * 1.1f) * 0.35f, MathF.Abs(MathF.Sin(Time.Now * 3.3f)) * 0.12f, 0);
        Node.LocalAngles = new(0, 0, -MathF.Sin(Time.Now * 1.1f) * 50);
    }
}
