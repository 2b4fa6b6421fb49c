using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>How it all began: the great tree wakes, and the guardians gallop home to it from their five lands.</summary>
sealed class IntroFilm : Film
{
    public const string Scene = "IntroFilm";
    public const float Waking = 4.4f, Ride = 1.7f, Length = Waking + 5 * Ride + 4.6f;
    const float Speed = 13;

    sealed record Shot(string Biome, eTimeOfDay Hour, string First, string Second, string[] Tall, string[] Low);

    static readonly Shot[] shots =
    [
        new("EVERBLOOM_WOODS", eTimeOfDay.SUNRISE, "OAKHEART", "THORN", ["Pink", "Green", "Blue"], ["Toadstool", "Fern", "PinkFlowers"]),
        new("FLOWER_FIELDS", eTimeOfDay.DAY, "MAPLE", "VIOLET", ["Green", "Pink"], ["FF_Flower01", "FF_Flower02", "FF_Flower03"]),
        new("TUNDRA_FOREST", eTimeOfDay.NIGHT, "CRIMSON", "ORCHID", ["Fir", "BlueFir"], ["Crystal", "VioletCrystal", "Rock"]),
        new("DESERT", eTimeOfDay.DUSK, "MINT", "STAR_FLOWER", ["Mesa", "Cactus"], ["YoungCactus", "Agave", "Rock"]),
        new("JUNGLE", eTimeOfDay.DAWN, "LILY", "ROSE", ["Palm", "Tree"], ["BigLeaves", "RoundLeaves"]),
    ];

    /// <summary>Who is named when, for the narrator.</summary>
    public static IEnumerable<(string line, float at)> Lines
    {
        get
        {
            yield return ("EVOLUTION_1", 0.9f);
            for (int i = 0; i < shots.Length; i++)
            {
                yield return (LineOf(shots[i].First), Waking + i * Ride + 0.06f);
                yield return (LineOf(shots[i].Second), Waking + i * Ride + 0.88f);
            }
        }
    }

    static string LineOf(string horse) => "CHARACTER_NAME_" + horse.Replace("_", "");

    [Stored] public Node m_Tree = null!, m_Heaven = null!;
    [Stored] public List<Node> m_Flowers = [], m_Lands = [], m_Grounds = [];
    [Stored] public List<Material> m_Hills = [];
    [Stored] public WorldText m_Title = null!;
    [Stored] public MeshRenderer m_Veil = null!;

    public static void Build()
    {
        var root = new Node(Scene);
        var film = root.Add<IntroFilm>();
        film.m_Eye = Eye(root, 40);
        film.PlantTree(root);
        foreach (var shot in shots) film.Lay(root, shot);

        var title = film.m_Title = new Node("Title", film.m_Eye.Node) { LocalPosition = V(0, -1.55f, 8) }.Add<WorldText>();
        title.Text = "Velmora";
        title.Anchor = Anchor.Middle;
        title.FontSize = 10;
        title.Size = 1.45f;
        title.Color = new(1, 0.97f, 0.88f);
        title.Font = Resources.Load<Font>("Fonts/VelmoraRound-Bold")!;
        title.Material.Set("_OutlineWidth", 0.12f);
        title.Material.Set("_OutlineColor", Ink(Hex(0x5A2E63)));

        var veil = Put(film.m_Eye.Node, "Veil", Mesh.Quad, new Material(Shader.Find("sprite")!), V(0, 0, 0.5f), 2);
        film.m_Veil = veil.Get<MeshRenderer>()!;
    }

    void PlantTree(Node root)
    {
        m_Tree = new("Tree", root);
        var plain = new Material(Shader.Find("painted")!);
        var leaves = Resources.Load<Material>(BiomeLook.All[0].MaterialOf("Leafy"))!;
        Put(m_Tree, "Wood", Resources.Load<Mesh>(IntroTree.Wood)!, plain);
        Put(m_Tree, "Crown", Resources.Load<Mesh>(IntroTree.Crown)!, leaves);
        for (int i = 0; i < 10; i++) m_Flowers.Add(Put(m_Tree, "Flowers", Resources.Load<Mesh>($"Shapes/Videos/Flowers{i}")!, plain, Bend(IntroTree.Branch(i).path, 0.7f)));
        m_Heaven = new("Clouds", m_Tree);
        var cloud = Resources.Load<Mesh>(IntroTree.Cloud)!;
        foreach (var (x, y, z, size) in new[] { (-7.6f, -2.9f, 3f, 0.8f), (7.2f, -3.0f, 3f, 0.9f), (-3.2f, -3.6f, -0.8f, 0.8f), (3.4f, -3.7f, -0.6f, 0.85f), (-6.6f, -3.6f, -1f, 0.7f), (7.0f, -3.6f, -1.5f, 0.75f),
            (0, -4.1f, -2f, 0.8f), (-11f, -1.5f, 9f, 1f), (11.5f, -1.2f, 9f, 1.1f), (-14f, 3.5f, 14f, 1.2f), (13f, 5.5f, 16f, 1.1f) })
            Put(m_Heaven, "Cloud", cloud, plain, V(x, y, z), size);
    }

    // A strip of land that rushes by on the far side, and two riders' friends before it.
    void Lay(Node root, Shot shot)
    {
        var look = BiomeLook.Of(shot.Biome)!;
        var land = new Node(look.Asset, root);
        var ground = new Node("Ground", land);
        m_Lands.Add(land);
        m_Grounds.Add(ground);
        var plain = new Material(Shader.Find("painted")!);
        Vector3 low = Hex(look.Low) * 0.86f, high = Hex(look.High) * 0.84f, road = Hex(look.Road.Earth);
        Put(land, "Meadow", new Shape { Gloss = 0 }.Lathe(default, [(320, -0.4f, low), (90, -0.1f, Mix(low, high, 0.3f)), (40, -0.06f, Mix(low, high, 0.6f)), (14, -0.06f, high), (0, -0.06f, high)], 36).ToMesh(), plain);
        var strip = new Shape { Gloss = 0 };
        for (int i = 0; i < 45; i++) strip.Slab(V(-1.0f + 0.2f * Hash(i + 5), -0.05f, i * 2 - 30), V(3.2f, 0.05f, 1), road * (0.96f + 0.05f * Hash(i)));
        Put(ground, "Road", strip.ToMesh(), plain);
        var hills = new Material(Resources.Load<Material>(look.MaterialOf("Far"))!);
        Put(land, "Horizon", Resources.Load<Mesh>($"Shapes/Ride/{look.Asset}/Horizon")!, hills, V(0, -2, 0)).LocalAngles = V(0, -90, 0);
        m_Hills.Add(hills);

        for (int i = 0; i < 34; i++) Thing(shot.Tall, -9 - 34 * Hash(i + 11) - (i % 3 == 0 ? 14 : 0), i * 3.4f - 44 + 2 * Hash(i), i);
        for (int i = 0; i < 46; i++) Thing(shot.Low, -5.2f - 5 * Hash(i + 40), i * 2.1f - 34 + Hash(i + 7), i);
        for (int i = 0; i < 16; i++) Thing([shot.Low[^1]], 3.1f + 0.8f * Hash(i + 90), i * 5f - 30 + 2 * Hash(i + 9), i, 0.45f);

        void Thing(string[] kinds, float x, float z, int i, float size = 1)
        {
            var thing = look.Things.First(it => it.Name == kinds[i % kinds.Length]);
            if (thing.Name == "Mesa") x -= 34;
            bool isFar = thing.Far != null && x < -22;
            var mesh = Resources.Load<Mesh>($"Shapes/Ride/{look.Asset}/{thing.Name}{(isFar ? "Far" : "")}")!;
            Put(ground, thing.Name, mesh, Resources.Load<Material>(look.MaterialOf(thing.Cloth.ToString()))!, V(x, -0.05f, z), size * thing.Size * (0.85f + 0.35f * Hash(i + 3))).LocalAngles = V(0, 360 * Hash(i), 0);
        }
    }

    protected override void OnFirstFrame()
    {
        foreach (var hills in m_Hills) hills.Set("_FogHeight", Node.Position.Y);            // a film's stage stands anywhere
        for (int i = 0; i < shots.Length; i++)
        {
            Saddle(m_Lands[i], shots[i].First, V(0.1f, 0, 0.9f));
            Saddle(m_Lands[i], shots[i].Second, V(-2.3f, 0, -1.5f));
        }
    }

    static void Saddle(Node land, string id, Vector3 at)
    {
        var breed = Herd.Get(id);
        var node = Copy(Resources.Load<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.MAIN_MENU_ID, breed.Asset))!, land);
        node.LocalPosition = at;
        var data = new CharacterData { m_CleanlinessHead = 1, m_CleanlinessBody = 1, m_CleanlinessLegs = 1 };
        data.Initialize(breed.Id);
        if (node.Get<MainMenuCharacterHair>() is { } hair) (hair.m_ExternalAcceleration, hair.m_RandomAcceleration) = (V(0, 2, -14), V(3, 3, 3));
        node.Get<CharacterBehaviour>()!.Initialize(breed.Id, data);
        node.Get<Animator>()!.Set("Speed", 12f);
    }

    public override void Show(float seconds)
    {
        float ride = seconds - Waking;
        int shot = ride < 0 || ride >= shots.Length * Ride ? -1 : (int)(ride / Ride);
        m_Tree.Active = shot < 0;
        m_Title.Node.Active = ride - shots.Length * Ride > 0.7f;
        for (int i = 0; i < m_Lands.Count; i++) m_Lands[i].Active = i == shot;
        if (shot >= 0) ShowRide(shot, ride - shot * Ride);
        else ShowTree(seconds, ride - shots.Length * Ride);
        float cut = ride < 0 ? seconds : shot >= 0 ? ride - shot * Ride : ride - shots.Length * Ride;
        float veil = MathF.Max(1 - Smooth(0, ride < 0 ? 0.8f : 0.22f, cut), Smooth(Length - 0.5f, Length, seconds));
        m_Veil.Node.Active = veil > 0.001f;
        m_Veil.SharedMaterial!.Set("_Color", new Color(1, 1, 1, veil));
    }

    void ShowRide(int shot, float t)
    {
        Shine(shots[shot].Biome, shots[shot].Hour);
        m_Grounds[shot].LocalPosition = V(0, 0, 8 - Speed * t);
        float drift = t / Ride, near = shot % 2 == 0 ? 1 : -1;
        Look(V(6.6f - 0.4f * drift, 1.7f, 2.8f + near * (1.6f - 3.2f * drift)), V(-1.1f, 1.45f, 0.15f));
    }

    void ShowTree(float seconds, float end)
    {
        Shine("EVERBLOOM_WOODS", end < 0 ? eTimeOfDay.SUNRISE : eTimeOfDay.DAY);
        Surroundings.Sun = V(-0.5f, 0.75f, -0.6f);
        for (int i = 0; i < m_Flowers.Count; i++) m_Flowers[i].LocalScale = new(end >= 0 ? 1 : MathF.Max(0.001f, Pop((seconds - 1.3f - 0.24f * i) / 0.7f)));
        m_Heaven.LocalPosition = V(0.12f * seconds, 0, 0);
        if (end < 0)
        {
            float t = Smooth(0, Waking, seconds);
            Look(V(2.5f - 2.5f * t, -1.5f + 3.5f * t, -10.5f - 2.5f * t), V(0, 0.2f + 2.1f * t, 0));
        }
        else
        {
            float t = Smooth(0, 4, end);
            Look(V(0, 2.2f, -11.5f - 4.5f * t), V(0, 2.4f - 0.5f * t, 0));
        }
        m_Title.Node.LocalScale = new(MathF.Max(0.001f, Pop((end - 0.7f) / 0.6f)));
    }
}
