using Vorel.Extensions;
using Vorel.ResourceLoader;

namespace Velmora.Stage;

/// <summary>The world of a ride: ground, path, weather, ambience, and the transition to the next biome.
/// RideScene and WorldFlight add it below their roots.</summary>
sealed class RideWorld
{
    public readonly TerrainGenerator Terrain;
    public readonly PathGenerator Path;
    public readonly WeatherController Weather;
    public readonly AmbienceController Ambience;
    public readonly BiomeTransitionner Transition;

    /// <summary>Loads biomes by their asset names.</summary>
    public readonly Loader Biomes;

    public RideWorld(Node root, Camera camera)
    {
        var world = new Node("World", root);
        Terrain = MakeTerrain(new("Terrain", world), world);
        Path = new Node("Path", world).Add<PathGenerator>();
        Path.Node.GetOrAdd<ExtendedBezierPath>();
        Path.m_SimulatedPath = new Node("SimulatedPath", world).Add<ExtendedBezierPath>();
        Weather = MakeWeather(new("Weather", world), camera);
        Ambience = AmbientParticles.Make(new("Ambience", Weather.Node));
        Transition = new Node("Transition", world).Add<BiomeTransitionner>();
        Transition.m_FlareFadeInTime = 0;                                     // the portal already fills the screen with light
        var flare = new Node("Flare", camera.Node) { LocalPosition = new(0, 0, 20) };
        flare.Add<Flare>().Brightness = 0;
        Transition.m_FallbackFlare = flare.Add<TransitionFlare>();
        Transition.m_TransitionSFX = Sounds.Effect("Ride_Portal");
        Biomes = new Node("Biomes", world).Add<Loader>();
        foreach (var look in BiomeLook.All) Biomes.AssetPathList.Add(new(look.Asset, $"Prefabs/Scenes/GameScene/Biomes/{look.Asset}"));
    }

    public void AssignTo(FlightController controller)
    {
        controller.Terrain = Terrain;
        controller.Path = Path;
        controller.Weather = Weather;
        controller.Ambience = Ambience;
        controller.Transition = Transition;
        controller.Biomes = Biomes;
    }

    static TerrainGenerator MakeTerrain(Node node, Node world)
    {
        node.Add<MeshRenderer>();
        node.Add<HeightMapping>().m_Texture = Resources.LoadRequired<Texture>("Pictures/Ride/Hills");
        node.Add<WeatherRendererCollection>().m_UseAdditiveColor = true;
        var terrain = node.Add<TerrainGenerator>();
        terrain.m_HeightMap = node.Get<HeightMapping>();
        terrain.m_MeshName = "Ground";
        terrain.m_MeshDimensions = new(50, 100);
        terrain.m_ForwardOffsetFromCenter = 0.12f;
        terrain.m_BufferAnchor = new("Buffers", world);
        terrain.m_BufferAnchor.Add<WeatherRendererCollection>().m_UseAdditiveColor = true;
        terrain.m_LeftBuffer = Buffer("Left");
        terrain.m_RightBuffer = Buffer("Right");
        terrain.m_LeftSpawnPoint = new("LeftSpawnPoint", terrain.m_BufferAnchor);
        terrain.m_RightSpawnPoint = new("RightSpawnPoint", terrain.m_BufferAnchor);
        return terrain;

        BufferGenerator Buffer(string name)
        {
            var strip = new Node(name, terrain.m_BufferAnchor);
            strip.Add<MeshRenderer>();
            var buffer = strip.Add<BufferGenerator>();
            (buffer.m_MeshName, buffer.m_MeshDimensions) = (name, new(7, 21));
            return buffer;
        }
    }

    static WeatherController MakeWeather(Node node, Camera camera)
    {
        var weather = node.Add<WeatherController>();
        node.Add<Daylight>();
        camera.Sky = new Material(Shader.Find("Velmora/Sky Panorama")!) { Name = "Sky" };
        weather.m_SkyboxController = node.Add<SkyboxController>();
        weather.m_SkyboxController.m_Skybox = camera;
        weather.m_RendererController = node.Add<WeatherRendererController>();
        weather.m_FogController = node.Add<FogController>();
        weather.m_WeatherAnchor = node;
        weather.m_WeatherLoader = node.Add<Loader>();
        foreach (var look in WeatherLook.All)
        {
            string key = look.Id.EnumToAssetName() + "Weather";
            weather.m_WeatherLoader.AssetPathList.Add(new(key, "Prefabs/Scenes/GameScene/Weather/" + key));
        }
        return weather;
    }
}
