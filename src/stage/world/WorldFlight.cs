using Vorel.Cameras;
using Vorel.Patterns.GameEvents;
using Vorel.Saving;

namespace Velmora.Stage;

/// <summary>A developer's scene: a camera glides along the endless road through all biomes, as a ride would, without horse or obstacles.</summary>
sealed class WorldFlight : StageModule
{
    public override void Register(Catalogue c)
    {
        c.Picture("Pictures/Ride/Hills", 512, 256, GroundPictures.Hills);
        c.Scene("WorldFlight", () =>
        {
            var root = new Node("WorldFlight");
            var eye = new Node("Eye", root).Add<Camera>();
            eye.FieldOfView = 52;
            eye.Near = 0.3f;
            eye.Far = 900;
            eye.Node.Tag = "MainCamera";
            var pilot = root.Add<Pilot>();
            pilot.m_Eye = eye.Node;
            new RideWorld(root, eye).HandTo(pilot);
        });
    }
}

/// <summary>Does what the ride does each frame, in the same order. Saved values set it up for pictures: FLIGHT_BIOME, FLIGHT_HOUR, FLIGHT_WEATHER,
/// FLIGHT_SPEED, FLIGHT_EVENT (TUNNEL or SIDE).</summary>
sealed class Pilot : Component
{
    const float BiomeLength = 2500;
    const int MaxSpeed = 32;

    [Stored] public Node m_Eye = null!;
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
    string place = "", hour = "", sky = "", happening = "";
    Vector3 look;

    protected override void OnFirstFrame()
    {
        if (!CameraManager.IsInstanceNull) TrackSheet.Watch(m_Eye.Get<Camera>()!);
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
        if (Time.Frame % 10 == 0) Listen();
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

    void Listen()
    {
        var saved = SaveManager.Instance;
        int speed = saved.Load("FLIGHT_SPEED", MaxSpeed);
        if (speed != FrameUpdateVariables.Speed) FrameUpdateVariables.InitializeSpeeds(speed, speed);
        string wanted = saved.Load("FLIGHT_BIOME", "");
        if (wanted != place) Visit(wanted);
        place = wanted;
        string time = saved.Load("FLIGHT_HOUR", "");
        if (time != hour) m_Weather.Initialize(30);      // a day passes within seconds, until this hour
        if (time.Length > 0) m_Weather.IsUpdatingDistance = Enum.GetName(m_Weather.TimeOfDay) != time;
        hour = time;
        string happens = saved.Load("FLIGHT_EVENT", "");
        if (happens != happening && happens == "TUNNEL") biome!.ForceTunnelMonument();
        if (happens != happening && happens == "SIDE") biome!.ForceSideMonument();
        happening = happens;
        string weather = saved.Load("FLIGHT_WEATHER", "");
        if (weather != sky && weather.Length > 0)
        {
            left = MathF.Max(left, BiomeLength);      // near its end a land would clear it again
            Show(weather);
        }
        sky = weather;
    }

    void Visit(string land)
    {
        int at = Array.FindIndex(BiomeLook.All, look => look.Id.Value == land);
        if (at < 0) return;
        visit = at;
        End();
        Begin();
        m_Weather.IsPaused = false;      // the land before may have been about to end
        m_Weather.StartWeather(true);
        hour = sky = "";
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

    // The only other weather in the table is the next one.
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
        m_Eye.Position = here + V(0, 3.9f, -5.2f);
        m_Eye.LookAt(look + V(0, 1.0f, 0));
    }
}
