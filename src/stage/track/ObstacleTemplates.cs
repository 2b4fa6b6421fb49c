using Vorel.Types;
using static Velmora.Stage.Parts;

namespace Velmora.Stage;

/// <summary>The obstacles that cost a heart, each with a look for every country where it stands.</summary>
sealed class ObstacleTemplates : StageModule
{
    const string Items = PathItemGenerator.DEFAULT_LOADING_PATH;

    public override void Register(Catalogue c)
    {
        c.Shape("Shapes/Track/ShadeLow", () => TrackMesh.Shade(1, 0.72f));
        foreach (var stock in Stock.Standing)
        {
            Looks(c, stock, node => node.Add<LethalObstacleSkin>());
            c.Template(Items + stock.Asset, () => Make<LethalObstacle>(stock.Asset, stock));
        }
        Looks(c, Stock.LeaningTree, node => node.Add<FallingObstacleSkin>());
        c.Template(Items + "LeaningTreeLeft", () => Falling("LeaningTreeLeft", "Left", -1));
        c.Template(Items + "LeaningTreeRight", () => Falling("LeaningTreeRight", "Right", 1));
        Looks(c, Stock.StormTree, node => node.Add<LethalObstacleSkin>());
        c.Template(Items + "StormTree", Stormy);
        Looks(c, Stock.StarRock, node => node.Add<AsteroidObstacleSkin>());
        c.Template(Items + "StarRock", FromTheSky);
        c.Shape("Shapes/Track/Cloud", () => Soft.Cloud().ToTrackMesh("Cloud"));
        c.Template(Items + "Chasm", Chasm);
    }

    static void Looks(Catalogue c, Stock stock, Func<Node, LethalObstacleSkin> skinOf)
    {
        foreach (var dress in stock.Where)
        {
            c.Shape(stock.MeshOf(dress), () => stock.Make(dress).ToTrackMesh(stock.Asset + dress.Asset));
            if (stock.Loose is { } loose) c.Shape(stock.MeshOf(dress) + "Loose", () => loose(dress).ToTrackMesh(stock.Asset + "Loose"));
            c.Template(stock.LookOf(dress), () => Look(stock, dress, skinOf));
        }
    }

    static Node Look(Stock stock, Dress dress, Func<Node, LethalObstacleSkin> skinOf)
    {
        var root = new Node(dress.Asset);
        var skin = skinOf(root);
        Vector3 room = stock.Room;
        var body = Body(root, "Body", stock.MeshOf(dress), ObstacleMaterial);
        if (skin is AsteroidObstacleSkin star)
        {
            star.m_Item = body.Node;
            star.m_ShakeInensity = new MinMaxFloat(-0.05f, 0.05f);
        }
        if (stock.Loose != null) skin.m_LoosePart = Body(root, "Loose", stock.MeshOf(dress) + "Loose", ObstacleMaterial).Node;
        skin.m_IsLow = stock.Manner == Manner.Jump;
        skin.m_WayOut = stock.WayOut;
        skin.m_HalfWidth = room.X / 2 + 0.4f;
        skin.m_Middle = stock.WayOut == eWayOut.ROLL ? 0.33f : 0;
        bool isSlim = stock == Stock.LeaningTree || stock == Stock.StormTree;
        Touch(root, new(0, room.Y / 2, 0), isSlim ? room with { X = 1.2f } : room);
        string sound = stock.SoundIn(dress);
        skin.m_OnCollisionSystem = sound switch
        {
            "Hit_Ice" => Crumbs(root, new(0, 0.4f, 0), room, 26, 0x8AD0FF, 0xF4FFFF, 0.4f),
            "Hit_Snow" => Crumbs(root, new(0, 0.8f, 0), room, 26, 0xD0DEFF, 0xFFFFFF, 0.26f),
            "Hit_Rock" or "Hit_Jars" => Crumbs(root, new(0, 0.5f, 0), room, 34, 0xFFFFFF, 0xFFE6A8, 0.4f, 5.5f),
            "Hit_Hedge" or "Hit_Soft" => Crumbs(root, new(0, 0.4f, 0), room, 26, dress.Top, 0xFFFFFF, 0.38f, 5, 0.5f),
            _ => Crumbs(root, new(0, 0.4f, 0), room, 32, 0xFFFFFF, dress.Cut, 0.38f, 5.5f)
        };
        skin.m_OnHitSFX = Sounds.Of(sound);
        if (stock.HidesEmber)
        {
            skin.m_GeneratesEmber = true;
            skin.m_EmberOffset = new(0, 0, 2.2f);
            skin.m_PetalOffset = new(0, 0, -0.4f);
        }
        if (skin is FallingObstacleSkin falling)
            falling.m_FallParticles = Crumbs(root, new(0, 1.8f, 0), new(1, 1, 1), 26, dress.Top, dress.Cover, 0.3f, 3, 0.3f);
        return root;
    }

    static T Begin<T>(string name, Stock? stock) where T : LethalObstacle, new()
    {
        var it = new Node(name).Add<T>();
        it.m_Item = new Node("Item", it.Node);
        it.m_LeaningAngleModifier = 1;
        foreach (var dress in stock?.Where ?? []) it.SetSkin(dress.Id, Resources.Need<Node>(stock!.LookOf(dress)));
        return it;
    }

    static Node Make<T>(string name, Stock stock) where T : LethalObstacle, new()
    {
        var it = Begin<T>(name, stock);
        var shade = Body(it.m_Item, "Shade", "Shapes/Track/ShadeLow", ShadeMaterial);
        shade.Node.LocalScale = new(stock.Lanes * 1.3f, 1, 1 + (stock.Rows - 1) * 2.6f);
        return it.Node;
    }

    // Shakes for a moment and then lies across its lane.
    static Node Falling(string name, string side, int from)
    {
        var it = Begin<FallingObstacle>(name, Stock.LeaningTree);
        it.m_PositionAnchor = new Node("PositionAnchor", it.m_Item);
        it.m_RotationAnchor = new Node("RotationAnchor", it.m_PositionAnchor);
        it.m_Parent = it.m_RotationAnchor;
        it.m_SideIdentifier = side;
        it.m_FallingOffset = from;
        it.m_StartRotation = new(0, 0, from * 6);
        it.m_Animation = it.Node.Add<ClipPlayer>();
        it.m_Animation.Clips = [Shaking("Shake", from, false), Shaking("ShakeAndFall" + side, from, true)];
        it.m_ShakeSFXs = Sounds.All("Hit_Shake");
        it.m_ImpactSFX = Sounds.Of("Hit_Impact");
        Body(it.m_Item, "Shade", "Shapes/Track/ShadeLow", ShadeMaterial).Node.LocalScale = new(1.8f, 1, 1.2f);         // it may stand beside the middle
        return it.Node;
    }

    static Clip Shaking(string name, int from, bool falls)
    {
        var clip = new Clip(name, 1.5f, false);
        var keys = new List<(float, Vector3)>();
        for (int i = 0; i <= 8; i++) keys.Add((i * 0.09f, new(0, 0, from * 6 + (i % 2 * 2 - 1) * (i is 0 or 8 ? 0 : 3.5f))));
        if (falls) keys.AddRange([(0.9f, new(0, 0, from * 12)), (1.05f, new(0, 0, from * 30)), (1.18f, new(0, 0, from * 56)), (1.3f, new(0, 0, from * 86)),
            (1.38f, new(0, 0, from * 81)), (1.5f, new(0, 0, from * 86))]);
        else keys.Add((1.5f, new(0, 0, from * 6)));
        clip.Turn("RotationAnchor", [.. keys]);
        return clip;
    }

    static Node Stormy()
    {
        var it = Begin<LightningObstacle>("StormTree", Stock.StormTree);
        it.m_StrikeBuffer = new MinMaxFloat(0.7f, 1.1f);
        it.m_LightningEnd = new Node("StrikeEnd", it.Node);
        it.m_LightningEndOffset = new(0, 2.6f, 0);
        it.m_LightningBolt = new Node("Bolt", it.Node).Add<Bolt>();
        it.m_LightningBolt.From = new Node("Sky", it.Node) { LocalPosition = new(3, 34, 8) };
        it.m_LightningBolt.To = it.m_LightningEnd;
        it.m_LightningBolt.Width = 0.85f;
        it.m_LightningBolt.Color = new(1, 0.9f, 0.4f);                       // golden: seen before every sky
        it.m_LightningSFXs = Sounds.All("Hit_Lightning");
        Body(it.m_Item, "Shade", "Shapes/Track/ShadeLow", ShadeMaterial).Node.LocalScale = new(1.2f, 1, 1.1f);
        return it.Node;
    }

    // Its place is marked long before it lands, and it stands there a good second before the horse arrives.
    static Node FromTheSky()
    {
        var it = Begin<AsteroidObstacle>("StarRock", Stock.StarRock);
        it.m_FallingBuffer = new MinMaxFloat(1.2f, 1.6f);
        var glow = Body(it.m_Item, "Target", "Shapes/Track/ShadeLow", "Materials/Track/TargetGlow");
        glow.Node.LocalScale = new(1.05f, 1, 1.4f);
        var star = new Node("Star", it.m_Item);
        it.m_Asteroid = star.Add<Asteroid>();
        var trail = new Node("Trail", star) { LocalPosition = new(0, 1, 0) }.Add<Particles>();
        trail.PlaysAtStart = false;
        trail.InWorld = true;
        trail.StartsWarm = false;
        trail.OverTime = 90;
        trail.StartSpeed = 0.4f;
        trail.From = Particles.Shape.Sphere;
        trail.Radius = 0.5f;
        trail.Lifetime = Amount.Between(0.3f, 0.7f);
        trail.StartSize = Amount.Between(0.9f, 2.2f);
        trail.Most = 90;
        trail.Tint(0xFF9A3C, 0xFFF4B0);
        trail.ColorOverLife = new((0, new(1, 1, 1)), (1, new(1, 0.6f, 0.8f, 0)));
        trail.SharedMaterial = Resources.Need<Material>("Materials/Track/Sparks");
        it.m_Asteroid.m_Trail = trail;
        it.m_AsteroidSFXs = Sounds.All("Hit_Meteor");
        return it.Node;
    }

    // A gap is nine deep. It is felt from its floor to a little below the road; far down lies a bed of cloud.
    static Node Chasm()
    {
        var it = Begin<RespawnObstacle>("Chasm", null);
        it.m_PathItemCollision = Touch(it.m_Item, new(0, 3.9f, 0), new(2.5f, 7.8f, 2.9f), it);
        Body(it.m_Item, "Cloud", "Shapes/Track/Cloud", ObstacleMaterial).Node.LocalPosition = new(0, 4.4f, 0);
        it.m_RespawnPoint = new Node("RespawnPoint", it.Node) { LocalPosition = new(0, 0, 5.5f) };
        return it.Node;
    }
}
