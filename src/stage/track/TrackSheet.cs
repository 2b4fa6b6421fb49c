namespace Velmora.Stage;

/// <summary>Contact sheets of everything on the road, for those who work on it: --view TrackObstacles --shot sheet.png.</summary>
sealed class TrackSheets : StageModule
{
    public override void Register(Catalogue c)
    {
        foreach (string name in (string[])["TrackObstacles", "TrackSpecials", "TrackTreats"]) c.Scene(name, () => new Node(name).Add<TrackSheet>());
    }
}

public sealed class TrackSheet : Component
{
    protected override void OnFirstFrame()
    {
        HorseSheet.HideOthers(Node);
        AddWatcher(Node);
        Surroundings.Sun = V(0.45f, 0.8f, -0.45f);
        if (Node.Name == "TrackObstacles")
        {
            Stock[] common = [.. Stock.Standing.Where(it => it.Where.Length == Dress.All.Length)];
            Stock[][] lands = [.. Dress.All.Select(dress => (Stock[])[.. common, .. Stock.Standing.Where(it => it.Where is [var only] && only == dress)])];
            for (int row = 0; row < lands.Length; row++)
                for (int column = 0; column < lands[row].Length; column++)
                {
                    var stock = lands[row][column];
                    float away = stock.Manner == Manner.Jump ? 2.4f + stock.Lanes * 2.5f : stock.Rows > 1 ? 11 : 7 + stock.Lanes;
                    float high = stock.Manner == Manner.Jump ? 0.35f : stock.Rows > 1 ? 2 : 1.35f;
                    Cell(column, row, lands[row].Length, lands.Length, stock.Asset, Dress.All[row], away, high);
                }
            return;
        }
        var things = Node.Name == "TrackSpecials" ? specials : treats;
        for (int i = 0; i < things.Length; i++) Cell(i % 4, i / 4, 4, things.Length / 4, things[i].name, things[i].dress, things[i].away, things[i].high);
    }

    static readonly (string name, Dress dress, float away, float high)[] specials =
    [
        ("LeaningTreeLeft", Dress.Woods, 7.4f, 1.4f), ("StormTree", Dress.Fields, 7.4f, 1.4f), ("StarRock", Dress.Desert, 7.4f, 1.4f),
        ("Chasm", Dress.Woods, 7.4f, 1.4f), ("ChasmWarningLeft", Dress.Woods, 7.4f, 1.4f), ("ChasmWarningRight", Dress.Woods, 4.6f, 0.8f),
        ("LeafPile", Dress.Woods, 4.6f, 0.8f),
        ("SnowPile", Dress.Tundra, 4.6f, 0.8f), ("Tumbleweed", Dress.Desert, 4.6f, 0.8f), ("Butterflies", Dress.Fields, 4.6f, 0.8f),
        ("Macaws", Dress.Jungle, 4.6f, 0.8f), ("Bubbles", Dress.Fields, 4.6f, 0.8f),
    ];

    static readonly (string name, Dress dress, float away, float high)[] treats =
    [
        ("Ember", Dress.Woods, 3.6f, 0.7f), ("EmberLarge", Dress.Fields, 3.6f, 0.7f), ("PETAL_INDIVIDUAL", Dress.Desert, 3.6f, 0.7f),
        ("PETAL_GROUP", Dress.Woods, 3.6f, 0.7f), ("PETAL_SUPER", Dress.Woods, 3.6f, 0.7f), ("Heart", Dress.Woods, 3.6f, 0.7f),
        ("PowerupItem", Dress.Woods, 3.6f, 0.7f), ("Portal", Dress.Tundra, 17, 3),
    ];

    /// <summary>Embers and horses look for the ride's camera.</summary>
    public static void AddWatcher(Node sheet)
    {
        var camera = new Node("Watcher", sheet).Add<Camera>();
        camera.Node.LocalAngles = new(14, 0, 0);
        camera.Enabled = false;
        Watch(camera);
    }

    /// <summary>In place of that of the sheet before.</summary>
    public static void Watch(Camera camera)
    {
        var cameras = Vorel.Cameras.CameraManager.Instance;
        if (cameras.RegisteredKeys.Contains("PerspectiveCamera")) cameras.UnregisterCamera("PerspectiveCamera");
        cameras.RegisterCamera("PerspectiveCamera", camera, false);
    }

    void Cell(int column, int row, int columns, int rows, string name, Dress dress, float away, float high)
    {
        FrameUpdateVariables.CurrentBiomeId = dress.Id;
        Vector3 home = V(column * 60, 0, row * 60);
        var item = Copy(Resources.Need<PathItem>(PathItemGenerator.DEFAULT_LOADING_PATH + name)!);
        item.Name = name;
        item.Initialize();
        item.Reposition(home, Vector3.Zero, name == "Chasm" ? V(0, -4.4f, 0) : Vector3.Zero);
        (item as Petal)?.Initialize(((Petal)item).m_PetalType);
        (item as PowerupItem)?.SetTexture(Resources.Need<Texture>("Textures/PowerUpItems/TextureCoinLily")!);
        if (item is PowerupItem or Heart) item.m_Item.LocalAngles = new(0, 62, 0);
        if (item is AsteroidObstacle) item.Node.Find<LethalObstacleSkin>(true)!.Node.Active = true;

        var ground = new Node("Ground", Node).Add<MeshRenderer>();
        var road = Hex(dress == Dress.Tundra ? 0xB4C0E4 : dress == Dress.Desert ? 0xF0B884 : dress == Dress.Jungle ? 0xB48F66 : 0xD2AF82);
        ground.Node.Position = home - V(0, 0.01f, 0);
        ground.Mesh = new Shape { Gloss = 0 }.Lathe(default, [(24, -0.01f, road), (0, 0, road)], 24).ToMesh();
        ground.SharedMaterial = new Material(Shader.Find("unlit")!);
        var camera = new Node("Eye", Node).Add<Camera>();
        camera.Node.Position = home + V(0.9f, away * 0.36f + 0.6f, -away);
        camera.Node.LookAt(home + V(0, high, 0));
        camera.FieldOfView = 34;
        camera.Backdrop = Backdrop.Color;
        camera.Background = Ink(Mix(road, Vector3.One, 0.3f));
        camera.Far = 55;
        camera.Viewport = new(column / (float)columns, 1 - (row + 1) / (float)rows, 1f / columns, 1f / rows);
    }
}
