using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>A strip of a land that can rush by behind horses, for films.</summary>
static class FilmLand
{
    const string Meadow = "Shapes/Videos/Meadow", Road = "Shapes/Videos/Road";

    public sealed record Shot(string Biome, eTimeOfDay Hour, string[] Tall, string[] Low);

    public static readonly Shot
        Woods = new("EVERBLOOM_WOODS", eTimeOfDay.SUNRISE, ["Pink", "Green", "Blue"], ["Toadstool", "Fern", "PinkFlowers"]),
        Fields = new("FLOWER_FIELDS", eTimeOfDay.DAY, ["Green", "Pink"], ["FF_Flower01", "FF_Flower02", "FF_Flower03"]),
        Tundra = new("TUNDRA_FOREST", eTimeOfDay.NIGHT, ["Fir", "BlueFir"], ["Crystal", "VioletCrystal", "Rock"]),
        Desert = new("DESERT", eTimeOfDay.DUSK, ["Mesa", "Cactus"], ["YoungCactus", "Agave", "Rock"]),
        Jungle = new("JUNGLE", eTimeOfDay.DAWN, ["Palm", "Tree"], ["BigLeaves", "RoundLeaves"]);

    public static void Register(Catalogue c)
    {
        foreach (var shot in new[] { Woods, Fields, Tundra, Desert, Jungle })
        {
            var look = BiomeLook.Of(shot.Biome)!;
            Vector3 low = Hex(look.Low) * 0.86f, high = Hex(look.High) * 0.84f, road = Hex(look.Road.Earth);
            c.Shape(Meadow + look.Asset, () => new Shape { Gloss = 0 }.Lathe(default, [(320, -0.4f, low), (90, -0.1f, Mix(low, high, 0.3f)),
                (40, -0.06f, Mix(low, high, 0.6f)), (14, -0.06f, high), (0, -0.06f, high)], 36).ToMesh());
            c.Shape(Road + look.Asset, () => MakeRoad(road, high).ToMesh());
        }
    }

    /// <summary>Whoever films moves the ground. hills: their mist lies at the stage's own height.</summary>
    public static (Node land, Node ground, Material hills) Lay(Node root, Shot shot)
    {
        var look = BiomeLook.Of(shot.Biome)!;
        var land = new Node(look.Asset, root);
        var ground = new Node("Ground", land);
        var plain = new Material(Shader.Find("painted")!);
        Film.Put(land, "Meadow", Resources.Need<Mesh>(Meadow + look.Asset)!, plain);
        Film.Put(ground, "Road", Resources.Need<Mesh>(Road + look.Asset)!, plain);
        var hills = new Material(Resources.Need<Material>(look.MaterialOf("Far"))!);
        Film.Put(land, "Horizon", Resources.Need<Mesh>($"Shapes/Ride/{look.Asset}/Horizon")!, hills, V(0, -2, 0)).LocalAngles = V(0, -90, 0);

        for (int i = 0; i < 34; i++) Thing(shot.Tall, -9 - 34 * Hash(i + 11) - (i % 3 == 0 ? 14 : 0), i * 3.4f - 44 + 2 * Hash(i), i);
        for (int i = 0; i < 46; i++) Thing(shot.Low, -5.2f - 5 * Hash(i + 40), i * 2.1f - 34 + Hash(i + 7), i);
        for (int i = 0; i < 16; i++) Thing([shot.Low[^1]], 3.1f + 0.8f * Hash(i + 90), i * 5f - 30 + 2 * Hash(i + 9), i, 0.45f);
        return (land, ground, hills);

        void Thing(string[] kinds, float x, float z, int i, float size = 1)
        {
            var thing = look.Things.First(it => it.Name == kinds[i % kinds.Length]);
            if (thing.Name == "Mesa") x -= 34;
            bool isFar = thing.Far != null && x < -22;
            var mesh = Resources.Need<Mesh>($"Shapes/Ride/{look.Asset}/{thing.Name}{(isFar ? "Far" : "")}")!;
            float turn = kinds == shot.Tall ? 360 * Hash(i) : 70 * Hash(i) - 125;      // flowers look at the viewer
            Film.Put(ground, thing.Name, mesh, Resources.Need<Material>(look.MaterialOf(thing.Cloth.ToString()))!, V(x, -0.05f, z),
                size * thing.Size * (0.85f + 0.35f * Hash(i + 3))).LocalAngles = V(0, turn, 0);
        }
    }

    // Earth with two worn tracks, whose rims wander and end in the grass.
    static Shape MakeRoad(Vector3 earth, Vector3 grass)
    {
        const int length = 90, columns = 9;
        const float middle = -1, half = 3.3f;
        var it = new Shape { Gloss = 0 };
        for (int z = 0; z <= length; z++)
            for (int k = 0; k < columns; k++)
            {
                float side = k / (columns - 1f) * 2 - 1, rim = MathF.Abs(side);
                float wander = rim * 0.28f * MathF.Sin(z * 0.9f + side * 2) * MathF.Sin(z * 0.37f + side);
                var ink = rim == 1 ? grass : earth * (0.94f + 0.06f * MathF.Cos(side * 9.4f) + 0.05f * (Hash(z * columns + k) - 0.5f));
                it.Add(V(middle + side * half + wander, -0.055f * MathF.Pow(rim, 6), z - 30), Vector3.UnitY, ink);
                if (z > 0 && k > 0) it.Quad((z - 1) * columns + k - 1, z * columns + k - 1, z * columns + k, (z - 1) * columns + k);
            }
        return it;
    }

    /// <summary>The longest part of saddling a horse: who does that in view fetches it before.</summary>
    public static Node Fetch(Breed breed, string form = CharacterBehaviour.MAIN_MENU_ID) =>
        Resources.Need<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, form, breed.Asset))!;

    /// <summary>A clean horse, as in the menus or as in its stable.</summary>
    public static Animator Saddle(Node land, Breed breed, Vector3 at, string form = CharacterBehaviour.MAIN_MENU_ID, float speed = 0)
    {
        var node = EngineObject.Copy(Fetch(breed, form), land);
        node.LocalPosition = at;
        var data = new CharacterData { m_CleanlinessHead = 1, m_CleanlinessBody = 1, m_CleanlinessLegs = 1 };
        data.Initialize(breed.Id);
        if (speed > 0 && node.Get<MainMenuCharacterHair>() is { } hair) (hair.m_ExternalAcceleration, hair.m_RandomAcceleration) = (V(0, 2, -14), V(3, 3, 3));
        if (node.Find<CharacterHeadFollow>(inactive: true) is { } look) look.m_CharacterCameraName = "GUICamera";       // nobody to follow here
        node.Get<CharacterBehaviour>()!.Initialize(breed.Id, data);
        var actor = node.Get<Animator>()!;
        if (speed > 0) actor.Set("Speed", speed);
        return actor;
    }
}
