using Velmora;
using Vorel.Patterns.GameEvents;
using Vorel.Saving;

namespace TrophySystem;

/// <summary>Counts what happens in rides. The current ride is kept apart from the totals of finished ones, which are saved.</summary>
public sealed partial class GameStatistics
{
    public const string SAVE_KEY_GAME_STATISTICS = "GameStatistics", OBSTACLE_ID_FORMAT = "{0}_{1}";

    static readonly CustomGameEvent[] Events =
    [
        CustomGameEvent.OnSpeedBurstTriggered, CustomGameEvent.OnItemCollected, CustomGameEvent.OnObstacleJumped,
        CustomGameEvent.OnObstacleHit, CustomGameEvent.OnChasmHit, CustomGameEvent.OnObstacleDestroyed,
        CustomGameEvent.OnSegmentCompleted, CustomGameEvent.OnBiomeCompleted, CustomGameEvent.OnRunCompleted,
    ];

    static GameStatistics? m_Instance;
    static GameStatistics() => Statics.OnReset(Kill);

    int m_CurrentBiomeObstacleHit;

    public event Action? OnEventRegistered;

    public Dictionary<eBrushId, int> SpeedBursts_Run { get; } = [];
    public Dictionary<eBrushId, int> SpeedBursts_Total { get; } = [];
    public Dictionary<eCollectibleId, Dictionary<eCharacterId, SimpleCounter>> Collectibles_Run { get; } = [];
    public Dictionary<eCollectibleId, Dictionary<eCharacterId, SimpleCounter>> Collectibles_Total { get; } = [];
    public Dictionary<string, Dictionary<eCharacterId, ObstacleStatistic>> ObstacleStats_Run { get; } = [];        // by obstacle and biome
    public Dictionary<string, Dictionary<eCharacterId, ObstacleStatistic>> ObstacleStats_Total { get; } = [];
    public Dictionary<string, int> SegmentsCompleted_Run { get; } = [];
    public Dictionary<string, int> SegmentsCompleted_Total { get; } = [];
    public Dictionary<eBiomeId, Dictionary<eCharacterId, BiomeStatistic>> BiomeStats_Run { get; } = [];
    public Dictionary<eBiomeId, Dictionary<eCharacterId, BiomeStatistic>> BiomeStats_Total { get; } = [];
    public Dictionary<eCharacterId, RunStatistic> RunStats_Total { get; private set; } = [];                       // rides are added here immediately

    public static GameStatistics Instance => m_Instance ??= new();
    public static bool IsInstanceNull => m_Instance is null;
    public static void PrewarmInstance() => m_Instance ??= new();

    public static void Kill()
    {
        if (m_Instance is null) return;
        foreach (CustomGameEvent it in Events) GameEvents.Unregister(it, m_Instance);
        m_Instance = null;
    }

    GameStatistics()
    {
        SaveManager.Instance.AddCloudKey(SAVE_KEY_GAME_STATISTICS, true);
        Load();
        foreach (CustomGameEvent it in Events) GameEvents.Register(it, this);
    }

    public void Load() => Deserialize(SaveManager.Instance.Load(SAVE_KEY_GAME_STATISTICS, ""));

    /// <summary>Adds the ride to the totals and saves them.</summary>
    public void Save()
    {
        Add(SpeedBursts_Total, SpeedBursts_Run);
        Combine(Collectibles_Total, Collectibles_Run);
        Combine(ObstacleStats_Total, ObstacleStats_Run);
        Add(SegmentsCompleted_Total, SegmentsCompleted_Run);
        Combine(BiomeStats_Total, BiomeStats_Run);
        Serialize();
        ResetRunValues();
    }

    public void ResetRunValues()
    {
        SpeedBursts_Run.Clear();
        Collectibles_Run.Clear();
        ObstacleStats_Run.Clear();
        SegmentsCompleted_Run.Clear();
        BiomeStats_Run.Clear();
        m_CurrentBiomeObstacleHit = 0;
    }

    public void ResetAll()
    {
        SpeedBursts_Total.Clear();
        Collectibles_Total.Clear();
        ObstacleStats_Total.Clear();
        SegmentsCompleted_Total.Clear();
        BiomeStats_Total.Clear();
        RunStats_Total.Clear();
        loadedTable.Clear();
        ResetRunValues();
        Save();
    }

    static void Add<TKey>(Dictionary<TKey, int> total, Dictionary<TKey, int> run) where TKey : notnull
    {
        foreach (var (key, count) in run) total[key] = total.GetValueOrDefault(key) + count;
    }

    static void Combine<TKey, T>(Dictionary<TKey, Dictionary<eCharacterId, T>> total, Dictionary<TKey, Dictionary<eCharacterId, T>> run)
        where TKey : notnull where T : SingularStatistic, new()
    {
        foreach (var (key, horses) in run)
            foreach (var (horse, statistic) in horses) GetOrAdd(total, key, horse).Combine(statistic);
    }

    static T GetOrAdd<TKey, T>(Dictionary<TKey, Dictionary<eCharacterId, T>> map, TKey key, eCharacterId horse) where TKey : notnull where T : new()
    {
        if (!map.TryGetValue(key, out Dictionary<eCharacterId, T>? horses)) map[key] = horses = [];
        return GetOrAdd(horses, horse);
    }

    static T GetOrAdd<T>(Dictionary<eCharacterId, T> horses, eCharacterId horse) where T : new()
    {
        if (!horses.TryGetValue(horse, out T? statistic)) horses[horse] = statistic = new();
        return statistic;
    }
}
