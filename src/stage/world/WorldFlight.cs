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
            var pilot = root.Add<FlightController>();
            pilot.m_CameraNode = camera.Node;
            new RideWorld(root, camera).AssignTo(pilot);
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
    int visit;
    float left;
    bool isLeaving;
    string lastBiome = "", lastHour = "", lastWeather = "", lastEvent = "";
    Vector3 look;

    protected override void OnFirstFrame()
    {
        if (!CameraManager.IsInstanceNull) TrackSheet.RegisterCamera(m_CameraNode.Get<Camera>()!);
        BiomeManager.Instance.Initialize();
        BaseSceneryManager.RepoolingLimit = new("Limit", Node);
        FrameUpdateVariables.InitializeSpeeds(MaxSpeed, MaxSpeed);
        m_Transition.EndCurrentBiome = End;
        m_Transition.StartNextBiome = Begin;
        Begin();
        FrameUpdateVariables.FirstTimeInitialize();
        m_Transition.Initialize(m_Weather);
        m_Weather.StartWeather(true);
    }

    void Begin()
    {
        FrameUpdateVariables.Initialize();
        var look = BiomeLook.All[visit++ % BiomeLook.All.Length];
        biome = m_Biomes.LoadAndAssignAssetAsChildren(look.Asset, Node, forcePrefabToParentScaleAndPosition: true)!.Get<Biome>()!;
        FrameUpdateVariables.CurrentBiomeId = biome.Id;
        biome.Initialize(1 + visit / BiomeLook.All.Length);
        m_Terrain.Initialize(biome.Topography, biome.TerrainMaterial!, biome.MaxHeightPerChannel, biome.MaxDepthPerChannel);
        m_Path.Initialize(m_Terrain, biome.DeviationValues);
        biome.InitializeComponents(m_Terrain);
        m_Weather.Initialize(biome.WeatherValues, BiomeLength);
        m_Ambience.Initialize(biome.Id.Value, m_Weather);
        m_Path.PostInitialize();
        m_Terrain.PostInitialize();
        biome.ConsolidateScenery();
        Follow();
        left = BiomeLength;
        isLeaving = false;
        this.look = default;
    }

    void End()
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
        Look();
        if (left < 200 && !isLeaving)
        {
            isLeaving = true;
            GameEvents.Fire(CustomGameEvent.OnEndOfBiomeInitiated, this);
        }
        if (left <= 0 && left > -1e6f)
        {
            left = -1e7f;
            GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        }
    }

    void ReadSettings()
    {
        var saved = SaveManager.Instance;
        int speed = saved.Load("FLIGHT_SPEED", MaxSpeed);
        if (speed != FrameUpdateVariables.Speed) FrameUpdateVariables.InitializeSpeeds(speed, speed);
        string wanted = saved.Load("FLIGHT_BIOME", "");
        if (wanted != lastBiome) Visit(wanted);
        lastBiome = wanted;
        string time = saved.Load("FLIGHT_HOUR", "");
        if (time != lastHour) m_Weather.Initialize(30);  // runs through the day within seconds, up to this time
        if (time.Length > 0) m_Weather.IsUpdatingDistance = Enum.GetName(m_Weather.TimeOfDay) != time;
        lastHour = time;
        string happens = saved.Load("FLIGHT_EVENT", "");
        if (happens != lastEvent && happens == "TUNNEL") biome!.ForceTunnelMonument();
        if (happens != lastEvent && happens == "SIDE") biome!.ForceSideMonument();
        lastEvent = happens;
        string weather = saved.Load("FLIGHT_WEATHER", "");
        if (weather != lastWeather && weather.Length > 0)
        {
            left = MathF.Max(left, BiomeLength);      // near the end of a biome, the weather would clear up again
            Show(weather);
        }
        lastWeather = weather;
    }

    void Visit(string land)
    {
        int at = Array.FindIndex(BiomeLook.All, look => look.Id.Value == land);
        if (at < 0) return;
        visit = at;
        End();
        Begin();
        m_Weather.IsPaused = false;      // the previous biome may have been about to end
        m_Weather.StartWeather(true);
        lastHour = lastWeather = "";
    }

    void Fly()
    {
        m_Path.MoveAlongPath();
        left -= FrameUpdateVariables.DeltaMovement.Length();
        m_Weather.UpdatePosition();
        biome!.UpdateComponents();
        m_Ambience.UpdateParticles();
        FrameUpdateVariables.UpdateMovementListeners();
        Follow();
        m_Terrain.RecenterTerrain(m_Path.ExtendPath());
        biome.ConsolidateScenery();
    }

    // The next weather is the one shown, because it is the only other one in the table.
    void Show(string weather)
    {
        m_Weather.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency>
            { ["FINE"] = new(new(1000, 1000), new()), [weather] = new(new(1000, 1000), new()) });
        m_Weather.CycleWeather();
    }

    static void Follow() => BaseSceneryManager.RepoolingLimit!.Position = FrameUpdateVariables.CenteredPosition - new Vector3(0, 0, 14);

    void Look()
    {
        Vector3 here = FrameUpdateVariables.CenteredPosition, ahead = FrameUpdateVariables.GetPointOnPath(16, 0.1f);
        look = look == default ? ahead : Vector3.Lerp(look, ahead, MathF.Min(1, Time.Delta * 5));
        m_CameraNode.Position = here + V(0, 3.9f, -5.2f);
        m_CameraNode.LookAt(look + V(0, 1.0f, 0));
    }
}
