using Vorel.Cameras;
using Vorel.Patterns.GameEvents;
using Vorel.Saving;

namespace Velmora.Stage;

/// <summary>For developers: a camera flies along the endless road through all biomes, as in a ride, but without a horse or obstacles.</summary>
sealed class WorldFlight : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture("Pictures/Ride/Hills", 512, 256, GroundTextures.Hills);
        registry.AddScene("WorldFlight", () =>
        {
            var root = new Node("WorldFlight");
            var camera = new Node("Eye", root).Add<Camera>();
            camera.FieldOfView = 52;
            camera.Near = 0.3f;
            camera.Far = 900;
            camera.Node.Tag = "MainCamera";
            var controller = root.Add<FlightController>();
            controller.CameraNode = camera.Node;
            new RideWorld(root, camera).AssignTo(controller);
        });
    }
}

/// <summary>Does what a ride does in each frame, in the same order. Saved values set it up for screenshots: FLIGHT_BIOME, FLIGHT_HOUR,
/// FLIGHT_WEATHER, FLIGHT_SPEED, FLIGHT_EVENT (TUNNEL or SIDE).</summary>
sealed class FlightController : Component
{
    const float BiomeLength = 2500;
    const int MaxSpeed = 32;

    [Stored] public Node CameraNode = null!;
    [Stored] public TerrainGenerator Terrain = null!;
    [Stored] public PathGenerator Path = null!;
    [Stored] public WeatherController Weather = null!;
    [Stored] public AmbienceController Ambience = null!;
    [Stored] public BiomeTransitionner Transition = null!;
    [Stored] public Vorel.ResourceLoader.Loader Biomes = null!;

    Biome? biome;
    int nextBiomeIndex;
    float remainingDistance;
    bool isLeaving;
    string lastBiome = "", lastTimeOfDay = "", lastWeather = "", lastEvent = "";
    Vector3 lookTarget;

    protected override void OnFirstFrame()
    {
        if (!CameraManager.IsInstanceNull) TrackSheet.RegisterCamera(CameraNode.Get<Camera>()!);
        BiomeManager.Instance.Initialize();
        BaseSceneryManager.RepoolingLimit = new("Limit", Node);
        FrameUpdateVariables.InitializeSpeeds(MaxSpeed, MaxSpeed);
        Transition.EndCurrentBiome = EndBiome;
        Transition.StartNextBiome = StartBiome;
        StartBiome();
        FrameUpdateVariables.FirstTimeInitialize();
        Transition.Initialize(Weather);
        Weather.StartWeather(true);
    }

    void StartBiome()
    {
        FrameUpdateVariables.Initialize();
        var look = BiomeLook.All[nextBiomeIndex++ % BiomeLook.All.Length];
        biome = Biomes.LoadAndAssignAssetAsChildren(look.Asset, Node, forcePrefabToParentScaleAndPosition: true)!.Get<Biome>()!;
        FrameUpdateVariables.CurrentBiomeId = biome.Id;
        biome.Initialize(1 + nextBiomeIndex / BiomeLook.All.Length);
        Terrain.Initialize(biome.Topography, biome.TerrainMaterial!, biome.MaxHeightPerChannel, biome.MaxDepthPerChannel);
        Path.Initialize(Terrain, biome.DeviationValues);
        biome.InitializeComponents(Terrain);
        Weather.Initialize(biome.WeatherValues, BiomeLength);
        Ambience.Initialize(biome.Id.Value, Weather);
        Path.PostInitialize();
        Terrain.PostInitialize();
        biome.ConsolidateScenery();
        UpdateRepoolingLimit();
        remainingDistance = BiomeLength;
        isLeaving = false;
        this.lookTarget = default;
    }

    void EndBiome()
    {
        Weather.Clean();
        biome!.DestroyComponents();
        Terrain.CleanMaterial();
        Destroy(biome.Node);
        biome = null;
    }

    protected override void OnFrame()
    {
        FrameUpdateVariables.FrameClear();
        if (biome == null) return;
        if (Time.Frame % 10 == 0) ReadSettings();
        Fly();
        MoveCamera();
        if (remainingDistance < 200 && !isLeaving)
        {
            isLeaving = true;
            GameEvents.Fire(CustomGameEvent.OnEndOfBiomeInitiated, this);
        }
        if (remainingDistance <= 0 && remainingDistance > -1e6f)
        {
            remainingDistance = -1e7f;
            GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        }
    }

    void ReadSettings()
    {
        var saved = SaveManager.Instance;
        int speed = saved.Load("FLIGHT_SPEED", MaxSpeed);
        if (speed != FrameUpdateVariables.Speed) FrameUpdateVariables.InitializeSpeeds(speed, speed);
        string biomeId = saved.Load("FLIGHT_BIOME", "");
        if (biomeId != lastBiome) GoToBiome(biomeId);
        lastBiome = biomeId;
        string timeOfDay = saved.Load("FLIGHT_HOUR", "");
        if (timeOfDay != lastTimeOfDay) Weather.Initialize(30);    // runs through the day within seconds, up to this time
        if (timeOfDay.Length > 0) Weather.IsUpdatingDistance = Enum.GetName(Weather.TimeOfDay) != timeOfDay;
        lastTimeOfDay = timeOfDay;
        string eventName = saved.Load("FLIGHT_EVENT", "");
        if (eventName != lastEvent && eventName == "TUNNEL") biome!.ForceTunnelMonument();
        if (eventName != lastEvent && eventName == "SIDE") biome!.ForceSideMonument();
        lastEvent = eventName;
        string weather = saved.Load("FLIGHT_WEATHER", "");
        if (weather != lastWeather && weather.Length > 0)
        {
            remainingDistance = MathF.Max(remainingDistance, BiomeLength);  // near the end of a biome, the weather would clear up again
            ShowWeather(weather);
        }
        lastWeather = weather;
    }

    void GoToBiome(string biomeId)
    {
        int index = Array.FindIndex(BiomeLook.All, look => look.Id.Value == biomeId);
        if (index < 0) return;
        nextBiomeIndex = index;
        EndBiome();
        StartBiome();
        Weather.IsPaused = false;        // the previous biome may have been about to end
        Weather.StartWeather(true);
        lastTimeOfDay = lastWeather = "";
    }

    void Fly()
    {
        Path.MoveAlongPath();
        remainingDistance -= FrameUpdateVariables.DeltaMovement.Length();
        Weather.UpdatePosition();
        biome!.UpdateComponents();
        Ambience.UpdateParticles();
        FrameUpdateVariables.UpdateMovementListeners();
        UpdateRepoolingLimit();
        Terrain.RecenterTerrain(Path.ExtendPath());
        biome.ConsolidateScenery();
    }

    // CycleWeather moves on to this weather, because it is the only one in the table besides FINE.
    void ShowWeather(string weather)
    {
        Weather.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency>
            { ["FINE"] = new(new(1000, 1000), new()), [weather] = new(new(1000, 1000), new()) });
        Weather.CycleWeather();
    }

    static void UpdateRepoolingLimit() => BaseSceneryManager.RepoolingLimit!.Position = FrameUpdateVariables.CenteredPosition - new Vector3(0, 0, 14);

    void MoveCamera()
    {
        Vector3 here = FrameUpdateVariables.CenteredPosition, target = FrameUpdateVariables.GetPointOnPath(16, 0.1f);
        lookTarget = lookTarget == default ? target : Vector3.Lerp(lookTarget, target, MathF.Min(1, Time.Delta * 5));
        CameraNode.Position = here + V(0, 3.9f, -5.2f);
        CameraNode.LookAt(lookTarget + V(0, 1.0f, 0));
    }
}
