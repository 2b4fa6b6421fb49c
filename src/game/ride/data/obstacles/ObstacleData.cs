using System.Collections;
using Vorel.Types;

namespace Velmora;

/// <summary>The cells that an obstacle covers, what the rider must do there, and where it may appear.</summary>
public sealed class ObstacleData
{
    public enum eAction { FREE, JUMP, AVOID, DUCK }
    public enum eType { STATIC, DYNAMIC, SIDE_SCROLLING }

    // Looked up by name, as Enum.Parse would also accept "2" or "JUMP,DUCK".
    static readonly Dictionary<string, eAction> Actions = Enum.GetValues<eAction>().ToDictionary(a => a.ToString());
    static readonly Dictionary<string, eType> Types = Enum.GetValues<eType>().ToDictionary(t => t.ToString());

    public static readonly IReadOnlyDictionary<eAction, float> DEFAULT_ACTION_OFFSETS = new Dictionary<eAction, float>
    {
        [eAction.FREE] = 0, [eAction.JUMP] = 3, [eAction.AVOID] = 6, [eAction.DUCK] = 0,
    };

    /// <summary>What one cell requires of the rider, and its height above the lane.</summary>
    public record struct sLaneAction
    {
        eAction m_Action;

        public sLaneAction(eAction defaultAction, float heightOffset = 0) => (m_Action, HeightOffset) = (defaultAction, heightOffset);

        public float HeightOffset { readonly get; set; }
        public eAction Action
        {
            readonly get => m_Action;
            set
            {
                if (m_Action == value) return;
                m_Action = value;
                HeightOffset = DEFAULT_ACTION_OFFSETS.GetValueOrDefault(value);
            }
        }
    }

    readonly List<List<sLaneAction>> m_LaneActions = [];
    readonly List<string> m_BiomeIds = [], m_WeatherIds = [];

    public ObstacleData(string obstacleId, Hashtable? serialization)
    {
        ObstacleId = obstacleId;
        Deserialize(serialization);
    }

    public string ObstacleId { get; }
    public bool IsEventTrigger { get; private set; }
    public IReadOnlyList<IReadOnlyList<sLaneAction>> LaneActions => m_LaneActions;     // rows front to back
    public IReadOnlyList<string> BiomeIds => m_BiomeIds;                               // empty: every biome
    public IReadOnlyList<string> WeatherIds => m_WeatherIds;
    public eType ObstacleType { get; private set; }
    public ValidationInfo ValidationInfo { get; } = new();

    public int NbRows => m_LaneActions.Count;
    public int NbLanes => m_LaneActions.Count > 0 ? m_LaneActions[0].Count : 0;
    public int NbActions => NbRows * NbLanes;

    public bool IsInBiome(string biomeId) => m_BiomeIds.Count == 0 || m_BiomeIds.Contains(biomeId);

    public sLaneAction? GetCellAction(int localRowIndex, int localLaneIndex)
    {
        if (localRowIndex < 0 || localRowIndex >= m_LaneActions.Count) return null;
        List<sLaneAction> row = m_LaneActions[localRowIndex];
        return localLaneIndex >= 0 && localLaneIndex < row.Count ? row[localLaneIndex] : null;
    }

    void Deserialize(Hashtable? table)
    {
        if (table is null) return;
        if (ObstacleId.StartsWith('P') || ObstacleId.StartsWith('E'))
            ValidationInfo.AddError("Obstacles: '" + ObstacleId + "' must not begin with P or E, which stand for petals and embers in a segment.");
        foreach (object? row in table["lanes"] as ArrayList ?? [])
            if (row is ArrayList cells) m_LaneActions.Add(ReadRow(cells));
        m_BiomeIds.AddRange(ReadEnumNames<eBiomeId>(table["biomes"]));
        m_WeatherIds.AddRange(ReadEnumNames<eWeatherId>(table["weather"]));
        if (table["type"] is string type)
        {
            if (Types.TryGetValue(type, out eType known)) ObstacleType = known;
            else ValidationInfo.AddError("Obstacles: Unknown type of obstacle type '" + type + "' for obstacle '" + ObstacleId + "'");
        }
        if (table["isEvent"] is bool isEvent) IsEventTrigger = isEvent;
    }

    IEnumerable<string> ReadEnumNames<T>(object? names) where T : TypeSafeEnum
    {
        foreach (string name in DataParser.ReadStrings(names))
        {
            if (!TypeSafeEnum.TryGetCastedValue(name, out T? _))
                ValidationInfo.AddError("Obstacles: '" + ObstacleId + "' has an unknown " + typeof(T).Name + ": '" + name + "'.");
            yield return name;
        }
    }

    List<sLaneAction> ReadRow(ArrayList cells)
    {
        List<sLaneAction> row = [];
        foreach (object? cell in cells)
        {
            string text = DataParser.ToInvariantString(cell);
            string[] parts = text.Split(',');
            if (!Actions.TryGetValue(parts[0], out eAction action))
                ValidationInfo.AddError("Obstacles: Unknown type of obstacle action '" + text + "' for obstacle '" + ObstacleId + "'.");
            float height = 0;
            if (parts.Length > 1 && !DataParser.TryParseFloat(parts[1], out height))
                ValidationInfo.AddWarning("No height offset is defined for obstacle action '" + text + "' for obstacle '" + ObstacleId + "'.");
            row.Add(new(action, height));
        }
        return row;
    }
}
