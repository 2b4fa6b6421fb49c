namespace Velmora.Stage;

enum Manner { Jump, Avoid }

/// <summary>One kind of obstacle that hurts: how it is built, where it stands, how much room it takes, what flies when it is hit.</summary>
sealed record Stock(string Asset, Manner Manner, Func<Dress, Shape> Make, Dress[] Where, string Sound, int Lanes = 1, int Rows = 1, bool HidesEmber = false,
    eWayOut WayOut = eWayOut.HOP, Func<Dress, Shape>? Loose = null)
{
    public string LookOf(Dress dress) => $"Prefabs/Scenes/GameScene/Obstacles/{Asset}/{dress.Asset}";
    public string MeshOf(Dress dress) => $"Shapes/Track/{Asset}{dress.Asset}";

    /// <summary>Where it snows, rocks are of ice.</summary>
    public string SoundIn(Dress dress) => Asset == "Rock" && dress == Dress.Tundra ? "Hit_Ice" : Sound;

    /// <summary>Smaller than it looks: a child that nearly made it has made it.</summary>
    public Vector3 Room =>
        new(Lanes * PathMeshGenerator.LANE_TO_LANE_DISTANCE - 0.8f, Manner == Manner.Jump ? 0.58f : 3,
            (Rows - 1) * 3 + (Manner == Manner.Jump ? 0.55f : 0.75f));

    public static readonly Stock[] Standing =
    [
        new("Log", Manner.Jump, Low.Log, Dress.All, "Hit_Log", WayOut: eWayOut.ROLL),
        new("Fence", Manner.Jump, Low.Fence, Dress.All, "Hit_Log", Lanes: 2, WayOut: eWayOut.DUCK),
        new("Hedge", Manner.Jump, Low.Hedge, Dress.All, "Hit_Hedge", Lanes: 3, WayOut: eWayOut.DUCK),
        new("Mushroom", Manner.Jump, Low.Mushrooms, [Dress.Woods], "Hit_Soft"),
        new("HayBale", Manner.Jump, Low.HayBale, [Dress.Fields], "Hit_Hedge", WayOut: eWayOut.ROLL),
        new("IceBlock", Manner.Jump, Low.IceBlock, [Dress.Tundra], "Hit_Ice", WayOut: eWayOut.SPIN),
        new("ClayJars", Manner.Jump, Low.ClayJars, [Dress.Desert], "Hit_Jars", WayOut: eWayOut.SPIN),
        new("RootArch", Manner.Jump, Low.RootArch, [Dress.Jungle], "Hit_Log"),
        new("Rock", Manner.Avoid, Tall.Rock, Dress.All, "Hit_Rock", HidesEmber: true),
        new("Boulder", Manner.Avoid, Tall.Boulder, Dress.All, "Hit_Rock", Lanes: 2),
        new("BigTree", Manner.Avoid, Tall.BigTree, Dress.All, "Hit_Tree", Rows: 2),
        new("OldOak", Manner.Avoid, Tall.OldOak, [Dress.Woods], "Hit_Tree"),
        new("Beehive", Manner.Avoid, Tall.Beehive, [Dress.Fields], "Hit_Log"),
        new("Snowman", Manner.Avoid, Tall.Snowman, [Dress.Tundra], "Hit_Snow", Loose: Tall.Hat),
        new("Cactus", Manner.Avoid, Tall.Cactus, [Dress.Desert], "Hit_Soft"),
        new("Totem", Manner.Avoid, Tall.Totem, [Dress.Jungle], "Hit_Tree"),
    ];

    public static readonly Stock
        LeaningTree = new("LeaningTree", Manner.Avoid, Tall.LeaningTree, [Dress.Woods, Dress.Tundra, Dress.Jungle], "Hit_Tree"),
        StormTree = new("StormTree", Manner.Avoid, Tall.StormTree, Dress.All, "Hit_Tree"),
        StarRock = new("StarRock", Manner.Avoid, Tall.StarRock, [Dress.Desert, Dress.Fields], "Hit_Rock");
}
