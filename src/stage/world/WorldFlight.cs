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
            controller.m_CameraNode = camera.Node;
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

    [Stored] public Node m_CameraNode = null!;
    [Stored] public TerrainGenerator m_Terrain = null!;
    [Stored] public PathGenerator m_Path = null!;
    [Stored] public WeatherController m_Weather = null!;
    [Stored] public AmbienceController m_Ambience = null!;
    [Stored] public BiomeTransitionner m_Transition = null!;
    [Stored] public Vorel.ResourceLoader.Loader m_Biomes = null!;

    Biome? biome;
    int nextBiomeIndex;
    float remainingDistance;
    bool isLeaving;
    string lastBiome = "", lastTimeOfDay = "", lastWeather = "", lastEvent = "";
    Vector3 lookTarget;

    protected override void OnFirstFrame()
    {
        if (!CameraManager.IsInstanceNull) TrackSheet.RegisterCamera(m_CameraNode.Get<Camera>()!);
        BiomeManager.Instance.Initialize();
        BaseSceneryManager.RepoolingLimit = new("Limit", Node);
        FrameUpdateVariables.InitializeSpeeds(MaxSpeed, MaxSpeed);
        m_Transition.EndCurrentBiome = EndBiome;
        m_Transition.StartNextBiome = StartBiome;
        StartBiome();
        FrameUpdateVariables.FirstTimeInitialize();
        m_Transition.Initialize(m_Weather);
        m_Weather.StartWeather(true);
    }

    void StartBiome()
    {
        FrameUpdateVariables.Initialize();
        var look = BiomeLook.All[nextBiomeIndex++ % BiomeLook.All.Length];
        biome = m_Biomes.LoadAndAssignAssetAsChildren(look.Asset, Node, forcePrefabToParentScaleAndPosition: true)!.Get<Biome>()!;
        FrameUpdateVariables.CurrentBiomeId = biome.Id;
        biome.Initialize(1 + nextBiomeIndex / BiomeLook.All.Length);
        m_Terrain.Initialize(biome.Topography, biome.TerrainMaterial!, biome.MaxHeightPerChannel, biome.MaxDepthPerChannel);
        m_Path.Initialize(m_Terrain, biome.DeviationValues);
        biome.InitializeComponents(m_Terrain);
        m_Weather.Initialize(biome.WeatherValues, BiomeLength);
        m_Ambience.Initialize(biome.Id.Value, m_Weather);
        m_Path.PostInitialize();
        m_Terrain.PostInitialize();
        biome.ConsolidateScenery();
        UpdateRepoolingLimit();
        remainingDistance = BiomeLength;
        isLeaving = false;
        this.lookTarget = default;
    }

    void EndBiome()
    {
        m_Weather.Clean();
        biome!.DestroyComponents();
        m_Terrain.CleanMaterial();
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
        if (timeOfDay != lastTimeOfDay) m_Weather.Initialize(30);  // runs through the day within seconds, up to this time
        if (timeOfDay.Length > 0) m_Weather.IsUpdatingDistance = Enum.GetName(m_Weather.TimeOfDay) != timeOfDay;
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
        m_Weather.IsPaused = false;      // the previous biome may have been about to end
        m_Weather.StartWeather(true);
        lastTimeOfDay = lastWeather = "";
    }

    void Fly()
    {
        m_Path.MoveAlongPath();
        remainingDistance -= FrameUpdateVariables.DeltaMovement.Length();
        m_Weather.UpdatePosition();
        biome!.UpdateComponents();
        m_Ambience.UpdateParticles();
        FrameUpdateVariables.UpdateMovementListeners();
        UpdateRepoolingLimit();
        m_Terrain.RecenterTerrain(m_Path.ExtendPath());
        biome.ConsolidateScenery();
    }

    // CycleWeather moves on to this weather, because it is the only one in the table besides FINE.
    void ShowWeather(string weather)
    {
        m_Weather.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency>
            { ["FINE"] = new(new(1000, 1000), new()), [weather] = new(new(1000, 1000), new()) });
        m_Weather.CycleWeather();
    }

    static void UpdateRepoolingLimit() => BaseSceneryManager.RepoolingLimit!.Position = FrameUpdateVariables.CenteredPosition - new Vector3(0, 0, 14);

    void MoveCamera()
    {
        Vector3 here = FrameUpdateVariables.CenteredPosition, target = FrameUpdateVariables.GetPointOnPath(16, 0.1f);
        lookTarget = lookTarget == default ? target : Vector3.Lerp(lookTarget, target, MathF.Min(1, Time.Delta * 5));
        m_CameraNode.Position = here + V(0, 3.9f, -5.2f);
        m_CameraNode.LookAt(lookTarget + V(0, 1.0f, 0));
    }
}
