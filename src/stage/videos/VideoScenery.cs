using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>A strip of a biome that can rush past behind the horses of a video.</summary>
static class VideoScenery
{
    const string Meadow = "Shapes/Videos/Meadow", Road = "Shapes/Videos/Road";

    public sealed record Location(string Biome, eTimeOfDay TimeOfDay, string[] TallProps, string[] LowProps);

    public static readonly Location
        Woods = new("EVERBLOOM_WOODS", eTimeOfDay.SUNRISE, ["Pink", "Green", "Blue"], ["Toadstool", "Fern", "PinkFlowers"]),
        Fields = new("FLOWER_FIELDS", eTimeOfDay.DAY, ["Green", "Pink"], ["FF_Flower01", "FF_Flower02", "FF_Flower03"]),
        Tundra = new("TUNDRA_FOREST", eTimeOfDay.NIGHT, ["Fir", "BlueFir"], ["Crystal", "VioletCrystal", "Rock"]),
        Desert = new("DESERT", eTimeOfDay.DUSK, ["Mesa", "Cactus"], ["YoungCactus", "Agave", "Rock"]),
        Jungle = new("JUNGLE", eTimeOfDay.DAWN, ["Palm", "Tree"], ["BigLeaves", "RoundLeaves"]);

    public static void Register(AssetRegistry registry)
    {
        foreach (var location in new[] { Woods, Fields, Tundra, Desert, Jungle })
        {
            var look = BiomeLook.Of(location.Biome)!;
            Vector3 low = Hex(look.LowColor) * 0.86f, high = Hex(look.HighColor) * 0.84f, road = Hex(look.Road.Earth);
            registry.AddMesh(Meadow + look.Asset, () => new MeshBuilder { Gloss = 0 }.Lathe(default, [(320, -0.4f, low), (90, -0.1f, Mix(low, high, 0.3f)),
                (40, -0.06f, Mix(low, high, 0.6f)), (14, -0.06f, high), (0, -0.06f, high)], 36).ToMesh());
            registry.AddMesh(Road + look.Asset, () => MakeRoad(road, high).ToMesh());
        }
    }

    /// <summary>The video moves the ground. hills: the material whose fog must be set to the height of the stage.</summary>
    public static (Node land, Node ground, Material hills) Build(Node root, Location location)
    {
        var look = BiomeLook.Of(location.Biome)!;
        var land = new Node(look.Asset, root);
        var ground = new Node("Ground", land);
        var plain = new Material(Shader.Find("lit untextured")!);
        VideoScene.AddMesh(land, "Meadow", Resources.LoadRequired<Mesh>(Meadow + look.Asset)!, plain);
        VideoScene.AddMesh(ground, "Road", Resources.LoadRequired<Mesh>(Road + look.Asset)!, plain);
        var hills = new Material(Resources.LoadRequired<Material>(look.MaterialPathOf("Far"))!);
        VideoScene.AddMesh(land, "Horizon", Resources.LoadRequired<Mesh>($"Shapes/Ride/{look.Asset}/Horizon")!, hills, V(0, -2, 0)).LocalAngles = V(0, -90, 0);

        for (int i = 0; i < 34; i++) AddProp(location.TallProps, -9 - 34 * Hash(i + 11) - (i % 3 == 0 ? 14 : 0), i * 3.4f - 44 + 2 * Hash(i), i);
        for (int i = 0; i < 46; i++) AddProp(location.LowProps, -5.2f - 5 * Hash(i + 40), i * 2.1f - 34 + Hash(i + 7), i);
        for (int i = 0; i < 16; i++) AddProp([location.LowProps[^1]], 3.1f + 0.8f * Hash(i + 90), i * 5f - 30 + 2 * Hash(i + 9), i, 0.45f);
        return (land, ground, hills);

        void AddProp(string[] names, float x, float z, int i, float size = 1)
        {
            var prop = look.Props.First(it => it.Name == names[i % names.Length]);
            if (prop.Name == "Mesa") x -= 34;
            bool isLod = prop.Lod != null && x < -22;
            var mesh = Resources.LoadRequired<Mesh>($"Shapes/Ride/{look.Asset}/{prop.Name}{(isLod ? "Far" : "")}")!;
            float angle = names == location.TallProps ? 360 * Hash(i) : 70 * Hash(i) - 125;  // flowers face the camera
            VideoScene.AddMesh(ground, prop.Name, mesh, Resources.LoadRequired<Material>(look.MaterialPathOf(prop.Material.ToString()))!, V(x, -0.05f, z),
                size * prop.Size * (0.85f + 0.35f * Hash(i + 3))).LocalAngles = V(0, angle, 0);
        }
    }

    // Earth with two darker ruts. Its edges meander and end in the grass.
    static MeshBuilder MakeRoad(Vector3 earth, Vector3 grass)
    {
        const int length = 90, columns = 9;
        const float center = -1, halfWidth = 3.3f;
        var mesh = new MeshBuilder { Gloss = 0 };
        for (int z = 0; z <= length; z++)
            for (int k = 0; k < columns; k++)
            {
                float side = k / (columns - 1f) * 2 - 1, rim = MathF.Abs(side);
                float offset = rim * 0.28f * MathF.Sin(z * 0.9f + side * 2) * MathF.Sin(z * 0.37f + side);
                var color = rim == 1 ? grass : earth * (0.94f + 0.06f * MathF.Cos(side * 9.4f) + 0.05f * (Hash(z * columns + k) - 0.5f));
                mesh.AddVertex(V(center + side * halfWidth + offset, -0.055f * MathF.Pow(rim, 6), z - 30), Vector3.UnitY, color);
                if (z > 0 && k > 0) mesh.AddQuad((z - 1) * columns + k - 1, z * columns + k - 1, z * columns + k, (z - 1) * columns + k);
            }
        return mesh;
    }

    /// <summary>The slowest part of creating a horse: call this in advance if the horse is added in view.</summary>
    public static Node LoadHorse(Breed breed, string variant = CharacterBehaviour.MAIN_MENU_ID) =>
        Resources.LoadRequired<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, variant, breed.Asset))!;

    /// <summary>A clean horse, as in the menus or as in its stable.</summary>
    public static Animator AddHorse(Node parent, Breed breed, Vector3 position, string variant = CharacterBehaviour.MAIN_MENU_ID, float speed = 0)
    {
        var node = EngineObject.Copy(LoadHorse(breed, variant), parent);
        node.LocalPosition = position;
        var data = new CharacterData { m_CleanlinessHead = 1, m_CleanlinessBody = 1, m_CleanlinessLegs = 1 };
        data.Initialize(breed.Id);
        if (speed > 0 && node.Get<MainMenuCharacterHair>() is { } hair) (hair.m_ExternalAcceleration, hair.m_RandomAcceleration) = (V(0, 2, -14), V(3, 3, 3));
        if (node.Find<CharacterHeadFollow>(includeInactive: true) is { } headFollow) headFollow.m_CharacterCameraName = "GUICamera";  // there is nobody to look at
        node.Get<CharacterBehaviour>()!.Initialize(breed.Id, data);
        var animator = node.Get<Animator>()!;
        if (speed > 0) animator.Set("Speed", speed);
        return animator;
    }
}
