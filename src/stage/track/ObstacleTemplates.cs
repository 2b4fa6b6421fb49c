using Vorel.Types;
using static Velmora.Stage.TrackParts;

namespace Velmora.Stage;

/// <summary>The obstacles that cost a heart, each with a skin for every biome in which it appears.</summary>
sealed class ObstacleTemplates : StageModule
{
    const string Items = PathItemGenerator.DEFAULT_LOADING_PATH;

    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh("Shapes/Track/ShadeLow", () => TrackMesh.ShadowMesh(1, 0.72f));
        foreach (var kind in ObstacleKind.Standing)
        {
            AddSkins(registry, kind, node => node.Add<LethalObstacleSkin>());
            registry.AddTemplate(Items + kind.Asset, () => Make<LethalObstacle>(kind.Asset, kind));
        }
        AddSkins(registry, ObstacleKind.LeaningTree, node => node.Add<FallingObstacleSkin>());
        registry.AddTemplate(Items + "LeaningTreeLeft", () => LeaningTree("LeaningTreeLeft", "Left", -1));
        registry.AddTemplate(Items + "LeaningTreeRight", () => LeaningTree("LeaningTreeRight", "Right", 1));
        AddSkins(registry, ObstacleKind.StormTree, node => node.Add<LethalObstacleSkin>());
        registry.AddTemplate(Items + "StormTree", StormTree);
        AddSkins(registry, ObstacleKind.StarRock, node => node.Add<AsteroidObstacleSkin>());
        registry.AddTemplate(Items + "StarRock", StarRock);
        registry.AddMesh("Shapes/Track/Cloud", () => HarmlessObstacles.Cloud().ToTrackMesh("Cloud"));
        registry.AddTemplate(Items + "Chasm", Chasm);
    }

    static void AddSkins(AssetRegistry registry, ObstacleKind kind, Func<Node, LethalObstacleSkin> addSkin)
    {
        foreach (var colors in kind.Biomes)
        {
            registry.AddMesh(kind.MeshPath(colors), () => kind.Make(colors).ToTrackMesh(kind.Asset + colors.Asset));
            if (kind.LoosePart is { } loose) registry.AddMesh(kind.MeshPath(colors) + "Loose", () => loose(colors).ToTrackMesh(kind.Asset + "Loose"));
            registry.AddTemplate(kind.SkinPath(colors), () => MakeSkin(kind, colors, addSkin));
        }
    }

    static Node MakeSkin(ObstacleKind kind, TrackColors colors, Func<Node, LethalObstacleSkin> addSkin)
    {
        var root = new Node(colors.Asset);
        var skin = addSkin(root);
        Vector3 hitBox = kind.HitBoxSize;
        var body = AddMesh(root, "Body", kind.MeshPath(colors), ObstacleMaterial);
        if (kind.HasTwoSides) body.Node.Add<PathItemMesh>().m_Randomize_Y = true;
        if (skin is AsteroidObstacleSkin asteroid)
        {
            asteroid.m_Item = body.Node;
            asteroid.m_ShakeInensity = new MinMaxFloat(-0.05f, 0.05f);
        }
        if (kind.LoosePart != null) skin.m_LoosePart = AddMesh(root, "Loose", kind.MeshPath(colors) + "Loose", ObstacleMaterial).Node;
        skin.m_IsLow = kind.Evasion == Evasion.Jump;
        skin.m_HitReaction = kind.HitReaction;
        skin.m_HalfWidth = hitBox.X / 2 + 0.4f;
        skin.m_PivotHeight = kind.HitReaction == eHitReaction.ROLL ? 0.33f : 0;
        bool isSlim = kind == ObstacleKind.LeaningTree || kind == ObstacleKind.StormTree;
        AddCollider(root, new(0, hitBox.Y / 2, 0), isSlim ? hitBox with { X = 1.2f } : hitBox);
        string sound = kind.SoundFor(colors);
        skin.m_OnCollisionSystem = sound switch
        {
            "Hit_Ice" => DebrisParticles(root, new(0, 0.4f, 0), hitBox, 26, 0x8AD0FF, 0xF4FFFF, 0.4f),
            "Hit_Snow" => DebrisParticles(root, new(0, 0.8f, 0), hitBox, 26, 0xD0DEFF, 0xFFFFFF, 0.26f),
            "Hit_Rock" or "Hit_Jars" => DebrisParticles(root, new(0, 0.5f, 0), hitBox, 34, 0xFFFFFF, 0xFFE6A8, 0.4f, 5.5f),
            "Hit_Hedge" or "Hit_Soft" => DebrisParticles(root, new(0, 0.4f, 0), hitBox, 26, colors.LightLeaf, 0xFFFFFF, 0.38f, 5, 0.5f),
            _ => DebrisParticles(root, new(0, 0.4f, 0), hitBox, 32, 0xFFFFFF, colors.Cut, 0.38f, 5.5f)
        };
        skin.m_OnHitSFX = Sounds.Effect(sound);
        if (kind.HidesEmber)
        {
            skin.m_GeneratesEmber = true;
            skin.m_EmberOffset = new(0, 0, 2.2f);
            skin.m_PetalOffset = new(0, 0, -0.4f);
        }
        if (skin is FallingObstacleSkin falling)
            falling.m_FallParticles = DebrisParticles(root, new(0, 1.8f, 0), new(1, 1, 1), 26, colors.LightLeaf, colors.Cover, 0.3f, 3, 0.3f);
        return root;
    }

    static T CreateItem<T>(string name, ObstacleKind? kind) where T : LethalObstacle, new()
    {
        var it = new Node(name).Add<T>();
        it.m_Item = new Node("Item", it.Node);
        it.m_LeaningAngleModifier = 1;
        foreach (var colors in kind?.Biomes ?? []) it.SetSkin(colors.Id, Resources.LoadRequired<Node>(kind!.SkinPath(colors)));
        return it;
    }

    static Node Make<T>(string name, ObstacleKind kind) where T : LethalObstacle, new()
    {
        var it = CreateItem<T>(name, kind);
        var shade = AddMesh(it.m_Item, "Shade", "Shapes/Track/ShadeLow", ShadowMaterial);
        shade.Node.LocalScale = new(kind.Lanes * 1.3f, 1, 1 + (kind.Rows - 1) * 2.6f);
        if (kind is { Evasion: Evasion.Avoid, Lanes: 1, Rows: 1 })           // a turned log would be harder to jump over
        {
            var variation = it.Node.Add<LocalTransformVariation>();
            (variation.m_LocalRotationChangeLimit, variation.m_LocalPositionOffset) = (new(0, 14, 0), Vector3.Zero);
        }
        return it.Node;
    }

    // Shakes for a moment, then falls across its lane.
    static Node LeaningTree(string name, string side, int sideSign)
    {
        var it = CreateItem<FallingObstacle>(name, ObstacleKind.LeaningTree);
        it.m_PositionAnchor = new Node("PositionAnchor", it.m_Item);
        it.m_RotationAnchor = new Node("RotationAnchor", it.m_PositionAnchor);
        it.m_Parent = it.m_RotationAnchor;
        it.m_SideIdentifier = side;
        it.m_FallingOffset = sideSign;
        it.m_StartRotation = new(0, 0, sideSign * 6);
        it.m_Animation = it.Node.Add<AnimationPlayer>();
        it.m_Animation.Clips = [ShakeClip("Shake", sideSign, false), ShakeClip("ShakeAndFall" + side, sideSign, true)];
        it.m_ShakeSFXs = Sounds.All("Hit_Shake");
        it.m_ImpactSFX = Sounds.Effect("Hit_Impact");
        AddMesh(it.m_Item, "Shade", "Shapes/Track/ShadeLow", ShadowMaterial).Node.LocalScale = new(1.8f, 1, 1.2f);     // the tree may be off-center
        return it.Node;
    }

    static AnimationClip ShakeClip(string name, int sideSign, bool falls)
    {
        var clip = new AnimationClip(name, 1.5f, false);
        var keys = new List<(float, Vector3)>();
        for (int i = 0; i <= 8; i++) keys.Add((i * 0.09f, new(0, 0, sideSign * 6 + (i % 2 * 2 - 1) * (i is 0 or 8 ? 0 : 3.5f))));
        if (falls) keys.AddRange([(0.9f, new(0, 0, sideSign * 12)), (1.05f, new(0, 0, sideSign * 30)), (1.18f, new(0, 0, sideSign * 56)),
            (1.3f, new(0, 0, sideSign * 86)),
            (1.38f, new(0, 0, sideSign * 81)), (1.5f, new(0, 0, sideSign * 86))]);
        else keys.Add((1.5f, new(0, 0, sideSign * 6)));
        clip.Rotate("RotationAnchor", [.. keys]);
        return clip;
    }

    static Node StormTree()
    {
        var it = CreateItem<LightningObstacle>("StormTree", ObstacleKind.StormTree);
        it.m_StrikeBuffer = new MinMaxFloat(0.7f, 1.1f);
        it.m_LightningEnd = new Node("StrikeEnd", it.Node);
        it.m_LightningEndOffset = new(0, 2.6f, 0);
        it.m_LightningBolt = new Node("Bolt", it.Node).Add<LightningBolt>();
        it.m_LightningBolt.From = new Node("Sky", it.Node) { LocalPosition = new(3, 34, 8) };
        it.m_LightningBolt.To = it.m_LightningEnd;
        it.m_LightningBolt.Width = 0.85f;
        it.m_LightningBolt.Color = new(1, 0.9f, 0.4f);                       // golden, to stand out against any sky
        it.m_LightningSFXs = Sounds.All("Hit_Lightning");
        AddMesh(it.m_Item, "Shade", "Shapes/Track/ShadeLow", ShadowMaterial).Node.LocalScale = new(1.2f, 1, 1.1f);
        return it.Node;
    }

    // The landing spot is marked long before the rock arrives, and the rock is in place a good second before the horse.
    static Node StarRock()
    {
        var it = CreateItem<AsteroidObstacle>("StarRock", ObstacleKind.StarRock);
        it.m_FallingBuffer = new MinMaxFloat(1.2f, 1.6f);
        var glow = AddMesh(it.m_Item, "Target", "Shapes/Track/ShadeLow", "Materials/Track/TargetGlow");
        glow.Node.LocalScale = new(1.05f, 1, 1.4f);
        var star = new Node("Star", it.m_Item);
        it.m_Asteroid = star.Add<Asteroid>();
        var trail = new Node("Trail", star) { LocalPosition = new(0, 1, 0) }.Add<Particles>();
        trail.PlaysAtStart = false;
        trail.InWorldSpace = true;
        trail.IsPrewarmed = false;
        trail.EmissionRate = 90;
        trail.StartSpeed = 0.4f;
        trail.EmissionShape = Particles.Shape.Sphere;
        trail.Radius = 0.5f;
        trail.Lifetime = ParticleValue.Between(0.3f, 0.7f);
        trail.StartSize = ParticleValue.Between(0.9f, 2.2f);
        trail.MaxParticles = 90;
        trail.Tint(0xFF9A3C, 0xFFF4B0);
        trail.ColorOverLifetime = new((0, new(1, 1, 1)), (1, new(1, 0.6f, 0.8f, 0)));
        trail.SharedMaterial = Resources.LoadRequired<Material>("Materials/Track/Sparks");
        it.m_Asteroid.m_Trail = trail;
        it.m_AsteroidSFXs = Sounds.All("Hit_Meteor");
        return it.Node;
    }

    // A gap is nine units deep. Its trigger reaches from the floor to just below the road; halfway down lies a bed of clouds.
    static Node Chasm()
    {
        var it = CreateItem<RespawnObstacle>("Chasm", null);
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, 3.9f, 0), new(2.5f, 7.8f, 2.9f), it);
        AddMesh(it.m_Item, "Cloud", "Shapes/Track/Cloud", ObstacleMaterial).Node.LocalPosition = new(0, 4.4f, 0);
        it.m_RespawnPoint = new Node("RespawnPoint", it.Node) { LocalPosition = new(0, 0, 5.5f) };
        return it.Node;
    }
}
