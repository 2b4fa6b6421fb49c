using System.Collections;
using Velmora;
using Vorel.Json;
using Vorel.Types;

namespace TrophySystem;

/// <summary>A count to reach, over all rides or within a single one.</summary>
public abstract class BaseTrophyRequirement
{
    public const string SAVE_KEY_REQUIREMENT_TYPE = "RequirementType", SAVE_KEY_TARGET = "TargetCounter", SAVE_KEY_IS_SINGLE_RUN = "IsSingleRun";

    // Types that a file may use.
    static readonly Dictionary<string, Func<Hashtable, BaseTrophyRequirement>> Factories = new()
    {
        ["TrophySystem.BiomeStatisticRequirement"] = table => new BiomeStatisticRequirement(table),
        ["TrophySystem.CollectibleRequirement"] = table => new CollectibleRequirement(table),
        ["TrophySystem.ObstacleJumpedRequirement"] = table => new ObstacleJumpedRequirement(table),
        ["TrophySystem.ObstacleHitRequirement"] = table => new ObstacleHitRequirement(table),
        ["TrophySystem.ObstacleDestroyedRequirement"] = table => new ObstacleDestroyedRequirement(table),
        ["TrophySystem.RunCompletionRequirement"] = table => new RunCompletionRequirement(table),
        ["TrophySystem.RunHighScoreRequirement"] = table => new RunHighScoreRequirement(table),
        ["TrophySystem.RunHighScoresBeatenRequirement"] = table => new RunHighScoresBeatenRequirement(table),
        ["TrophySystem.SegmentRequirement"] = table => new SegmentRequirement(table),
        ["TrophySystem.SpeedBurstRequirement"] = table => new SpeedBurstRequirement(table),
    };

    public static BaseTrophyRequirement? Create(string requirementType, Hashtable table) => Factories.GetValueOrDefault(requirementType)?.Invoke(table);

    float m_CompletionRatio;
    int m_CurrentTotal;

    protected BaseTrophyRequirement(Hashtable? table)
    {
        if (table is not null) Deserialize(table);
        Initialize();
    }

    public virtual bool AllowSingleRun => true;
    public virtual string TargetLabel => "Goal";
    public int RequirementTarget { get; private set; }
    public bool IsSingleRunRequirement { get; private set; }
    public float CompletionRatio { get => m_CompletionRatio; protected set => m_CompletionRatio = Math.Clamp(value, 0, 1); }
    public int CurrentTotal { get => m_CurrentTotal; protected set => m_CurrentTotal = Math.Clamp(value, 0, RequirementTarget); }

    /// <summary>Progress toward the target: from all finished rides, and from the current one.</summary>
    protected abstract int CountTotals();
    protected abstract int CountRun();

    public virtual void Initialize()
    {
        if (!AllowSingleRun) IsSingleRunRequirement = false;
        if (RequirementTarget <= 0) Log.Error($"A trophy's requirement target cannot be {RequirementTarget}.");
        RequirementTarget = Math.Clamp(RequirementTarget, 1, CloudProgress.MaxCount);
        UpdateCurrentTotal();
        CompletionRatio = (float)CurrentTotal / RequirementTarget;
    }

    public virtual void UpdateCurrentTotal() => CurrentTotal = IsSingleRunRequirement ? 0 : CountTotals();
    public virtual void UpdateCompletionRatio() => CompletionRatio = ((float)CurrentTotal + CountRun()) / RequirementTarget;

    public virtual bool IsRequirementMet()
    {
        UpdateCompletionRatio();
        return CompletionRatio >= 1;
    }

    public Hashtable Serialize()
    {
        JsonTable table = new() { [SAVE_KEY_REQUIREMENT_TYPE] = GetType().FullName };
        AddToSerialization(table);
        return table;
    }

    public virtual void AddToSerialization(Hashtable table)
    {
        table[SAVE_KEY_TARGET] = RequirementTarget.ToString();
        table[SAVE_KEY_IS_SINGLE_RUN] = IsSingleRunRequirement.ToString();
    }

    public virtual void Deserialize(Hashtable table)
    {
        RequirementTarget = DataParser.ToInt(table[SAVE_KEY_TARGET]);
        IsSingleRunRequirement = ReadBool(table, SAVE_KEY_IS_SINGLE_RUN, false);
    }

    protected static bool ReadBool(Hashtable table, string key, bool defaultValue) =>
        table.ContainsKey(key) ? bool.TryParse(DataParser.ToInvariantString(table[key]), out bool value) && value : defaultValue;

    /// <summary>Throws InvalidCastException for an unknown id: if it were skipped, the filter could match everything.</summary>
    protected static List<T> ReadIds<T>(Hashtable table, string key) where T : TypeSafeEnum =>
        [.. DataParser.ReadStrings(table[key]).Select(TypeSafeEnum.CastedImplicitOperator<T>)];

    protected static ArrayList ToStringList<T>(List<T> ids) => new(ids.Select(id => id!.ToString()).ToArray());

    /// <summary>An empty filter counts everything.</summary>
    protected static int Count<TKey, T>(List<TKey> filter, Dictionary<TKey, T> map, Func<T, int> count) where TKey : notnull
    {
        int sum = 0;
        if (filter.Count == 0)
            foreach (T value in map.Values) sum += count(value);
        foreach (TKey key in filter)
            if (map.TryGetValue(key, out T? value)) sum += count(value);
        return sum;
    }
}
