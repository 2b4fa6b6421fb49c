using System.Collections;
using Velmora;
using Vorel.Json;
using Vorel.Saving;
using Vorel.Types;

namespace TrophySystem;

/// <summary>The save format of the totals. Ids unknown to this version do not count, but are kept for a later one.</summary>
public sealed partial class GameStatistics
{
    const string SAVE_KEY_SPEED_BURSTS = "Stat_SpeedBursts", SAVE_KEY_COLLECTIBLES = "Stat_Collectibles", SAVE_KEY_OBSTACLES = "Stat_Obstacles",
        SAVE_KEY_SEGMENTS = "Stat_Segments", SAVE_KEY_BIOMES = "Stat_Biomes", SAVE_KEY_RUNS = "Stat_Runs";

    Hashtable loadedTable = [];

    void Serialize()
    {
        JsonTable table = new()
        {
            [SAVE_KEY_SPEED_BURSTS] = ToJsonTable(SpeedBursts_Total, count => count.ToString()),
            [SAVE_KEY_COLLECTIBLES] = ToJsonTable(Collectibles_Total, SerializeStatistic),
            [SAVE_KEY_OBSTACLES] = ToJsonTable(ObstacleStats_Total, SerializeStatistic),
            [SAVE_KEY_SEGMENTS] = ToJsonTable(SegmentsCompleted_Total, count => count.ToString()),
            [SAVE_KEY_BIOMES] = ToJsonTable(BiomeStats_Total, SerializeStatistic),
            [SAVE_KEY_RUNS] = SerializeStatistic(RunStats_Total),
        };
        SaveManager.Instance.Save(SAVE_KEY_GAME_STATISTICS, CloudProgress.Merge(table, loadedTable).ToJson(), true);
    }

    static JsonTable SerializeStatistic<T>(Dictionary<eCharacterId, T> horses) where T : SingularStatistic =>
        ToJsonTable(horses, statistic => statistic.Serialize());

    static JsonTable ToJsonTable<TKey, T>(Dictionary<TKey, T> map, Func<T, object> serialize) where TKey : notnull
    {
        JsonTable table = [];
        foreach (var (key, value) in map) table[key.ToString()!] = serialize(value);
        return table;
    }

    void Deserialize(string text)
    {
        if (text.HashtableFromJson() is not { Count: > 0 } table) return;
        CloudProgress.Limit(table, CloudProgress.MaxCount);
        loadedTable = table;
        foreach (var (key, value) in ReadSection(table, SAVE_KEY_SPEED_BURSTS))
            if (TryGetId(key, out eBrushId? brush)) SpeedBursts_Total[brush] = DataParser.ToInt(value);
        foreach (var (key, value) in ReadSection(table, SAVE_KEY_COLLECTIBLES))
            if (TryGetId(key, out eCollectibleId? id)) Collectibles_Total[id] = ParseStatistic<SimpleCounter>(value);
        foreach (var (key, value) in ReadSection(table, SAVE_KEY_OBSTACLES)) ObstacleStats_Total[key] = ParseStatistic<ObstacleStatistic>(value);
        foreach (var (key, value) in ReadSection(table, SAVE_KEY_SEGMENTS)) SegmentsCompleted_Total[key] = DataParser.ToInt(value);
        foreach (var (key, value) in ReadSection(table, SAVE_KEY_BIOMES))
            if (TryGetId(key, out eBiomeId? biome)) BiomeStats_Total[biome] = ParseStatistic<BiomeStatistic>(value);
        RunStats_Total = ParseStatistic<RunStatistic>(table[SAVE_KEY_RUNS]);
    }

    static IEnumerable<(string key, object? value)> ReadSection(Hashtable table, string name)
    {
        if (table[name] is not Hashtable section) yield break;
        foreach (string key in section.Keys) yield return (key, section[key]);
    }

    static Dictionary<eCharacterId, T> ParseStatistic<T>(object? value) where T : SingularStatistic, new()
    {
        Dictionary<eCharacterId, T> horses = [];
        if (value is not Hashtable table) return horses;
        foreach (string key in table.Keys)
        {
            if (!TryGetId(key, out eCharacterId? horse)) continue;
            horses[horse] = new();
            if (table[key] is Hashtable record) horses[horse].Deserialize(record);
        }
        return horses;
    }

    static bool TryGetId<T>(string key, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? id) where T : TypeSafeEnum
    {
        if (TypeSafeEnum.TryGetCastedValue(key, out id)) return true;
        Log.Warning("GameStatistics: unknown " + typeof(T).Name + " " + key);
        return false;
    }
}
