using System.Collections;
using Velmora.Analytics;
using Vorel.Configurations;
using Vorel.Json;

namespace Velmora;

/// <summary>Places a heart now and then; the fewer the rider has, the sooner.</summary>
public class HeartGenerator : PathItemGenerator
{
    public const string HEALTH_ROOT = "Health", HEART_PATH = "Heart", SPAWN_HEARTS_ON_ENDLESSS_MODE_KEY = "SpawnHeartsOnEndlessMode";
    public const string CONFIG_LIFE_SPAWNING_PROBABILITIES = "LifeSpawningProbabilitiesPerLifeAmount";
    public const int MAX_VISIBLE_HEARTS = 1;

    const string FileKey = "SegmentSequencer";
    static readonly JsonTable DEFAULT_SPAWNING_PROBABILITY = new() { ["1"] = 0.5, ["2"] = 0.35, ["3"] = 0.0 };

    Dictionary<int, float>? m_SpawningProbabilitiesPerLifeCount;
    float m_CurrentSpawnProbability;
    PlayerContext m_PlayerContext = null!;
    bool m_SpawnHeartsOnEndlessMode;

    public bool IsAlwaysSpawningHearts { get; set; }

    public Dictionary<int, float> SpawningProbabilitiesPerLifeCount
    {
        get
        {
            if (m_SpawningProbabilitiesPerLifeCount is null)
            {
                m_SpawningProbabilitiesPerLifeCount = [];
                Load(DataServerClient.GetJsonFileForKey(FileKey, DataServerCallback));
            }
            return m_SpawningProbabilitiesPerLifeCount;
        }
    }

    public void Initialize(PlayerContext playerContext)
    {
        m_PlayerContext = playerContext;
        PrePool(HEART_PATH, 1);
        m_SpawnHeartsOnEndlessMode = ConfigurationManager.Instance.GetBoolValue(SPAWN_HEARTS_ON_ENDLESSS_MODE_KEY, false);
    }

    public void Load(JsonFile jsonFile)
    {
        Dictionary<int, float> probabilities = m_SpawningProbabilitiesPerLifeCount ??= [];
        probabilities.Clear();
        if (jsonFile.GetObjectValue(HEALTH_ROOT) is IDictionary health && health.Contains(CONFIG_LIFE_SPAWNING_PROBABILITIES))
            foreach (DictionaryEntry entry in health[CONFIG_LIFE_SPAWNING_PROBABILITIES] as IDictionary ?? DEFAULT_SPAWNING_PROBABILITY)
                if (DataParser.TryParseInt(entry.Key, out int hearts) && DataParser.TryParseFloat(entry.Value, out float probability))
                    probabilities[hearts] = probability;
        Destroy(jsonFile);
    }

    public void DataServerCallback(DataServerRequest request)
    {
        if (RemoteFile.ReadResponse(request) is { } file) Load(file);
    }

    public void UpdateSpawningProbability(int currentLifeCount) =>
        m_CurrentSpawnProbability = SpawningProbabilitiesPerLifeCount.GetValueOrDefault(currentLifeCount);

    public void SpawnLife(Vector3 position, Vector3 direction, IReadOnlyList<ItemCellCache> laneCells, bool isEndlessMode, float[] laneHeightOffsets)
    {
        if (isEndlessMode && !m_SpawnHeartsOnEndlessMode && !IsAlwaysSpawningHearts) return;
        if (laneCells.Count == 0) return;
        UpdateSpawningProbability(m_PlayerContext.PlayerHealth);
        for (int i = 0; i < laneCells.Count; i++)
        {
            if (!IsAlwaysSpawningHearts && (CountInUse(HEART_PATH) >= MAX_VISIBLE_HEARTS || Rng.Value > m_CurrentSpawnProbability)) return;
            if (FetchPathItem(HEART_PATH) is not Heart heart) continue;
            VelmoraAnalyticsEvents.HeartsSpawned++;
            heart.Reposition(position, direction, GetItemOffset(laneCells[i].LaneIndex, laneCells[i].HeightOffset, laneHeightOffsets));
        }
    }
}
