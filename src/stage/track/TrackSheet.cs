namespace Velmora.Stage;

/// <summary>Contact sheets of everything on the road, for developers: --view TrackObstacles --shot sheet.png.</summary>
sealed class TrackSheets : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        foreach (string name in (string[])["TrackObstacles", "TrackSpecials", "TrackTreats"]) registry.AddScene(name, () => new Node(name).Add<TrackSheet>());
    }
}

public sealed class TrackSheet : Component
{
    protected override void OnFirstFrame()
    {
        HorseSheet.HideOthers(Node);
        AddRideCamera(Node);
        SceneEnvironment.SunDirection = V(0.45f, 0.8f, -0.45f);
        if (Node.Name == "TrackObstacles")
        {
            ObstacleKind[] common = [.. ObstacleKind.Standing.Where(it => it.Biomes.Length == TrackColors.All.Length)];
            ObstacleKind[][] kindsByBiome =
                [.. TrackColors.All.Select(colors => (ObstacleKind[])[.. common, .. ObstacleKind.Standing.Where(it => it.Biomes is [var only] && only == colors)])];
            for (int row = 0; row < kindsByBiome.Length; row++)
                for (int column = 0; column < kindsByBiome[row].Length; column++)
                {
                    var kind = kindsByBiome[row][column];
                    float distance = kind.Evasion == Evasion.Jump ? 2.4f + kind.Lanes * 2.5f : kind.Rows > 1 ? 11 : 7 + kind.Lanes;
                    float targetHeight = kind.Evasion == Evasion.Jump ? 0.35f : kind.Rows > 1 ? 2 : 1.35f;
                    AddCell(column, row, kindsByBiome[row].Length, kindsByBiome.Length, kind.Asset, TrackColors.All[row], distance, targetHeight);
                }
            return;
        }
        var items = Node.Name == "TrackSpecials" ? specials : pickups;
        for (int i = 0; i < items.Length; i++) AddCell(i % 4, i / 4, 4, items.Length / 4, items[i].name, items[i].colors, items[i].distance, items[i].targetHeight);
    }

    static readonly (string name, TrackColors colors, float distance, float targetHeight)[] specials =
    [
        ("LeaningTreeLeft", TrackColors.Woods, 7.4f, 1.4f), ("StormTree", TrackColors.Fields, 7.4f, 1.4f), ("StarRock", TrackColors.Desert, 7.4f, 1.4f),
        ("Chasm", TrackColors.Woods, 7.4f, 1.4f), ("ChasmWarningLeft", TrackColors.Woods, 7.4f, 1.4f), ("ChasmWarningRight", TrackColors.Woods, 4.6f, 0.8f),
        ("LeafPile", TrackColors.Woods, 4.6f, 0.8f),
        ("SnowPile", TrackColors.Tundra, 4.6f, 0.8f), ("Tumbleweed", TrackColors.Desert, 4.6f, 0.8f), ("Butterflies", TrackColors.Fields, 4.6f, 0.8f),
        ("Macaws", TrackColors.Jungle, 4.6f, 0.8f), ("Bubbles", TrackColors.Fields, 4.6f, 0.8f),
    ];

    static readonly (string name, TrackColors colors, float distance, float targetHeight)[] pickups =
    [
        ("Ember", TrackColors.Woods, 3.6f, 0.7f), ("EmberLarge", TrackColors.Fields, 3.6f, 0.7f), ("PETAL_INDIVIDUAL", TrackColors.Desert, 3.6f, 0.7f),
        ("PETAL_GROUP", TrackColors.Woods, 3.6f, 0.7f), ("PETAL_SUPER", TrackColors.Woods, 3.6f, 0.7f), ("Heart", TrackColors.Woods, 3.6f, 0.7f),
        ("PowerupItem", TrackColors.Woods, 3.6f, 0.7f), ("Portal", TrackColors.Tundra, 17, 3),
    ];

    /// <summary>Registers a stand-in for the ride's camera, which embers and horses look up.</summary>
    public static void AddRideCamera(Node sheet)
    {
        var camera = new Node("Watcher", sheet).Add<Camera>();
        camera.Node.LocalAngles = new(14, 0, 0);
        camera.Enabled = false;
        RegisterCamera(camera);
    }

    /// <summary>Replaces the camera of the previous sheet.</summary>
    public static void RegisterCamera(Camera camera)
    {
        var cameras = Vorel.Cameras.CameraManager.Instance;
        if (cameras.RegisteredKeys.Contains("PerspectiveCamera")) cameras.UnregisterCamera("PerspectiveCamera");
        cameras.RegisterCamera("PerspectiveCamera", camera, false);
    }

    void AddCell(int column, int row, int columns, int rows, string name, TrackColors colors, float distance, float targetHeight)
    {
        FrameUpdateVariables.CurrentBiomeId = colors.Id;
        Vector3 origin = V(column * 60, 0, row * 60);
        var item = Copy(Resources.LoadRequired<PathItem>(PathItemGenerator.DEFAULT_LOADING_PATH + name)!);
        item.Name = name;
        item.Initialize();
        item.Reposition(origin, Vector3.Zero, name == "Chasm" ? V(0, -4.4f, 0) : Vector3.Zero);
        (item as Petal)?.Initialize(((Petal)item).m_PetalType);
        (item as PowerupItem)?.SetTexture(Resources.LoadRequired<Texture>("Textures/PowerUpItems/TextureCoinLily")!);
        if (item is PowerupItem or Heart) item.m_Item.LocalAngles = new(0, 62, 0);
        if (item is AsteroidObstacle) item.Node.Find<LethalObstacleSkin>(true)!.Node.Active = true;

        var ground = new Node("Ground", Node).Add<MeshRenderer>();
        var road = Hex(colors == TrackColors.Tundra ? 0xB4C0E4 : colors == TrackColors.Desert ? 0xF0B884 : colors == TrackColors.Jungle ? 0xB48F66 : 0xD2AF82);
        ground.Node.Position = origin - V(0, 0.01f, 0);
        ground.Mesh = new MeshBuilder { Gloss = 0 }.Lathe(default, [(24, -0.01f, road), (0, 0, road)], 24).ToMesh();
        ground.SharedMaterial = new Material(Shader.Find("unlit")!);
        var camera = new Node("Eye", Node).Add<Camera>();
        camera.Node.Position = origin + V(0.9f, distance * 0.36f + 0.6f, -distance);
        camera.Node.LookAt(origin + V(0, targetHeight, 0));
        camera.FieldOfView = 34;
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = ToColor(Mix(road, Vector3.One, 0.3f));
        camera.Far = 55;
        camera.Viewport = new(column / (float)columns, 1 - (row + 1) / (float)rows, 1f / columns, 1f / rows);
    }
}
