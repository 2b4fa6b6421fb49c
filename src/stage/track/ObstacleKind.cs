namespace Velmora.Stage;

enum Evasion { Jump, Avoid }

/// <summary>A kind of obstacle that hurts: how it is built, where it stands, how much room it takes, and what flies off when it is hit.
/// Some of those with two good sides stand turned around.</summary>
sealed record ObstacleKind(string Asset, Evasion Evasion, Func<TrackColors, MeshBuilder> Make, TrackColors[] Biomes, string Sound, int Lanes = 1, int Rows = 1,
    bool HidesEmber = false, bool HasTwoSides = false,
    eHitReaction HitReaction = eHitReaction.HOP, Func<TrackColors, MeshBuilder>? LoosePart = null)
{
    public string SkinPath(TrackColors colors) => $"Prefabs/Scenes/GameScene/Obstacles/{Asset}/{colors.Asset}";
    public string MeshPath(TrackColors colors) => $"Shapes/Track/{Asset}{colors.Asset}";

    /// <summary>In the tundra, rocks are made of ice.</summary>
    public string SoundFor(TrackColors colors) => Asset == "Rock" && colors == TrackColors.Tundra ? "Hit_Ice" : Sound;

    /// <summary>Smaller than it looks, so that a child who almost cleared the obstacle gets past it.</summary>
    public Vector3 HitBoxSize =>
        new(Lanes * PathMeshGenerator.LANE_TO_LANE_DISTANCE - 0.8f, Evasion == Evasion.Jump ? 0.58f : 3,
            (Rows - 1) * 3 + (Evasion == Evasion.Jump ? 0.55f : 0.75f));

    public static readonly ObstacleKind[] Standing =
    [
        new("Log", Evasion.Jump, LowObstacles.Log, TrackColors.All, "Hit_Log", HitReaction: eHitReaction.ROLL, HasTwoSides: true),
        new("Fence", Evasion.Jump, LowObstacles.Fence, TrackColors.All, "Hit_Log", Lanes: 2, HitReaction: eHitReaction.DUCK),
        new("Hedge", Evasion.Jump, LowObstacles.Hedge, TrackColors.All, "Hit_Hedge", Lanes: 3, HitReaction: eHitReaction.DUCK),
        new("Mushroom", Evasion.Jump, LowObstacles.Mushrooms, [TrackColors.Woods], "Hit_Soft"),
        new("HayBale", Evasion.Jump, LowObstacles.HayBale, [TrackColors.Fields], "Hit_Hedge", HitReaction: eHitReaction.ROLL),
        new("IceBlock", Evasion.Jump, LowObstacles.IceBlock, [TrackColors.Tundra], "Hit_Ice", HitReaction: eHitReaction.SPIN),
        new("ClayJars", Evasion.Jump, LowObstacles.ClayJars, [TrackColors.Desert], "Hit_Jars", HitReaction: eHitReaction.SPIN, HasTwoSides: true),
        new("RootArch", Evasion.Jump, LowObstacles.RootArch, [TrackColors.Jungle], "Hit_Log"),
        new("Rock", Evasion.Avoid, TallObstacles.Rock, TrackColors.All, "Hit_Rock", HidesEmber: true),
        new("Boulder", Evasion.Avoid, TallObstacles.Boulder, TrackColors.All, "Hit_Rock", Lanes: 2),
        new("BigTree", Evasion.Avoid, TallObstacles.BigTree, TrackColors.All, "Hit_Tree", Rows: 2),
        new("OldOak", Evasion.Avoid, TallObstacles.OldOak, [TrackColors.Woods], "Hit_Tree"),
        new("Beehive", Evasion.Avoid, TallObstacles.Beehive, [TrackColors.Fields], "Hit_Log"),
        new("Snowman", Evasion.Avoid, TallObstacles.Snowman, [TrackColors.Tundra], "Hit_Snow", LoosePart: TallObstacles.Hat),
        new("Cactus", Evasion.Avoid, TallObstacles.Cactus, [TrackColors.Desert], "Hit_Soft"),
        new("Totem", Evasion.Avoid, TallObstacles.Totem, [TrackColors.Jungle], "Hit_Tree"),
    ];

    public static readonly ObstacleKind
        LeaningTree = new("LeaningTree", Evasion.Avoid, TallObstacles.LeaningTree, [TrackColors.Woods, TrackColors.Tundra, TrackColors.Jungle], "Hit_Tree"),
        StormTree = new("StormTree", Evasion.Avoid, TallObstacles.StormTree, TrackColors.All, "Hit_Tree"),
        StarRock = new("StarRock", Evasion.Avoid, TallObstacles.StarRock, [TrackColors.Desert, TrackColors.Fields], "Hit_Rock");
}
