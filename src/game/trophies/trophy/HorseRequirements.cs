using System.Collections;
using Velmora;

namespace TrophySystem;

/// <summary>A requirement on counters that are kept per horse. If no horses are listed, all count.</summary>
public abstract class CharacterStatisticRequirement<T>(Hashtable? table) : BaseTrophyRequirement(table) where T : SingularStatistic
{
    public const string SAVE_KEY_CHARACTER_IDS = "CharacterIds";

    List<eCharacterId> m_CharacterIds = [];

    Func<T, int>? getCurrentCount;
    Func<Dictionary<eCharacterId, T>, int>? sumOverHorses;      // cached: called again and again during a ride

    /// <summary>Returns the count of a single record.</summary>
    protected abstract int GetCurrentCount(T record);
    protected Func<Dictionary<eCharacterId, T>, int> SumOverHorses =>
        sumOverHorses ??= horses => Count(m_CharacterIds, horses, getCurrentCount ??= GetCurrentCount);

    public override void Deserialize(Hashtable table)
    {
        base.Deserialize(table);
        m_CharacterIds = ReadIds<eCharacterId>(table, SAVE_KEY_CHARACTER_IDS);
    }

    public override void AddToSerialization(Hashtable table)
    {
        base.AddToSerialization(table);
        table[SAVE_KEY_CHARACTER_IDS] = ToStringList(m_CharacterIds);
    }
}

public sealed class BiomeStatisticRequirement(Hashtable? table = null) : CharacterStatisticRequirement<BiomeStatistic>(table)
{
    public const string SAVE_KEY_BIOME_IDS = "BiomeIds", SAVE_KEY_IS_IGNORING_HITS = "IsIgnoringHits";

    List<eBiomeId> m_BiomeIds = [];
    bool m_IsIgnoringHits = true;

    public override string TargetLabel => "Nb Biomes to complete";
    protected override int CountTotals() => Count(m_BiomeIds, GameStatistics.Instance.BiomeStats_Total, SumOverHorses);
    protected override int CountRun() => Count(m_BiomeIds, GameStatistics.Instance.BiomeStats_Run, SumOverHorses);
    protected override int GetCurrentCount(BiomeStatistic record) => m_IsIgnoringHits ? record.CompletedTotal : record.CompletedNoHit;

    public override void Deserialize(Hashtable table)
    {
        base.Deserialize(table);
        m_BiomeIds = ReadIds<eBiomeId>(table, SAVE_KEY_BIOME_IDS);
        m_IsIgnoringHits = ReadBool(table, SAVE_KEY_IS_IGNORING_HITS, true);
    }

    public override void AddToSerialization(Hashtable table)
    {
        base.AddToSerialization(table);
        table[SAVE_KEY_BIOME_IDS] = ToStringList(m_BiomeIds);
        table[SAVE_KEY_IS_IGNORING_HITS] = m_IsIgnoringHits.ToString();
    }
}

public sealed class CollectibleRequirement(Hashtable? table = null) : CharacterStatisticRequirement<SimpleCounter>(table)
{
    public const string SAVE_KEY_COLLECTIBLE_IDS = "CollectibleIds";

    List<eCollectibleId> collectibleIds = [];

    public override string TargetLabel => "Amount to collect";
    protected override int CountTotals() => Count(collectibleIds, GameStatistics.Instance.Collectibles_Total, SumOverHorses);
    protected override int CountRun() => Count(collectibleIds, GameStatistics.Instance.Collectibles_Run, SumOverHorses);
    protected override int GetCurrentCount(SimpleCounter record) => record.Counter;

    public override void Deserialize(Hashtable table)
    {
        base.Deserialize(table);
        collectibleIds = ReadIds<eCollectibleId>(table, SAVE_KEY_COLLECTIBLE_IDS);
    }

    public override void AddToSerialization(Hashtable table)
    {
        base.AddToSerialization(table);
        table[SAVE_KEY_COLLECTIBLE_IDS] = ToStringList(collectibleIds);
    }
}

/// <summary>Obstacles are identified together with their biome.</summary>
public abstract class ObstacleStatisticRequirement(Hashtable? table) : CharacterStatisticRequirement<ObstacleStatistic>(table)
{
    public const string SAVE_KEY_OBSTACLE_IDS = "ObstacleIds";

    List<string> obstacleIds = [];

    public override string TargetLabel => "Nb obstacle events";
    protected override int CountTotals() => Count(obstacleIds, GameStatistics.Instance.ObstacleStats_Total, SumOverHorses);
    protected override int CountRun() => Count(obstacleIds, GameStatistics.Instance.ObstacleStats_Run, SumOverHorses);

    public override void Deserialize(Hashtable table)
    {
        base.Deserialize(table);
        obstacleIds = [.. DataParser.ReadStrings(table[SAVE_KEY_OBSTACLE_IDS])];
    }

    public override void AddToSerialization(Hashtable table)
    {
        base.AddToSerialization(table);
        table[SAVE_KEY_OBSTACLE_IDS] = ToStringList(obstacleIds);
    }
}

public sealed class ObstacleJumpedRequirement(Hashtable? table = null) : ObstacleStatisticRequirement(table)
{
    public override string TargetLabel => "Nb obstacles to jump over";
    protected override int GetCurrentCount(ObstacleStatistic record) => record.Jumped;
}

public sealed class ObstacleHitRequirement(Hashtable? table = null) : ObstacleStatisticRequirement(table)
{
    public override string TargetLabel => "Obstacle collisions (NO invinciblity!)";
    protected override int GetCurrentCount(ObstacleStatistic record) => record.Hit;
}

public sealed class ObstacleDestroyedRequirement(Hashtable? table = null) : ObstacleStatisticRequirement(table)
{
    public override string TargetLabel => "Obstacles to destroy with powerup";
    protected override int GetCurrentCount(ObstacleStatistic record) => record.Destroyed;
}
