using System.Collections;
using Vorel.Json;

namespace Velmora;

/// <summary>The definitions of all obstacles, from a built-in file.</summary>
public sealed class ObstacleManager : RideTable<ObstacleManager>
{
    const string ResourcePath = "Gameplay/Obstacles";

    Dictionary<string, ObstacleData> m_Obstacles = [];

    public override void Initialize()
    {
        if (Read() is { } table) Initialize(table);
    }

    internal void Initialize(Hashtable table) => m_Obstacles = Load(table, "");

    public ObstacleData? GetObstacle(string obstacleId) => m_Obstacles.GetValueOrDefault(obstacleId);

    public List<ObstacleData> FilterBiomeObstacles(string biomeId, ObstacleData.eType type) => FilterBiomeObstacles(m_Obstacles, biomeId, type);

    public static List<ObstacleData> FilterBiomeObstacles(IReadOnlyDictionary<string, ObstacleData> obstacles, string biomeId, ObstacleData.eType type) =>
        [.. obstacles.Values.Where(o => o.IsInBiome(biomeId) && o.ObstacleType == type)];

    public override ValidationInfo ValidationInfo => ValidationInfo.Combine(m_Obstacles.Values.Select(it => it.ValidationInfo));

    public static Dictionary<string, ObstacleData> Load(Hashtable serialization, string requestedObstacleId) =>
        LoadIds(serialization, requestedObstacleId).ToDictionary(id => id, id => new ObstacleData(id, serialization[id] as Hashtable));

    public static Dictionary<string, ObstacleData> LoadImmediate(string requestedObstacleId) => Load(Read() ?? [], requestedObstacleId);

    public static List<string> LoadIds(Hashtable serialization, string requestedObstacleId) =>
        [.. serialization.Keys.Cast<string>().Where(id => requestedObstacleId.Length == 0 || id == requestedObstacleId)];

    public static List<string> LoadIdsImmediate(string requestedObstacleId) => LoadIds(Read() ?? [], requestedObstacleId);

    static Hashtable? Read() => Resources.LoadRequired<TextAsset>(ResourcePath) is { } file ? JsonUtility.ReadTable(ResourcePath, file.Text) : null;
}
