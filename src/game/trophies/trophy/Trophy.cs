using System.Collections;
using Velmora;
using Vorel.Json;
using Vorel.Saving;

namespace TrophySystem;

/// <summary>A goal over many rides, worth embers. Its flags are saved under its id.</summary>
public sealed class Trophy
{
    public enum eTier { BRONZE, SILVER, GOLD, PLATINUM }

    public const string SAVE_KEY_ID = "TrophyId", SAVE_KEY_TITLE = "Title",
        SAVE_KEY_INFO = "Info", SAVE_KEY_TIER = "Tier", SAVE_KEY_REQUIREMENTS = "Requirements",
        SAVE_KEY_IS_EARNED = "TROPHY_EARNED_{0}", SAVE_KEY_IS_COLLECTED = "TROPHY_COLLECTED_{0}", SAVE_KEY_IS_REVEALED = "TROPHY_REVEALED_{0}",
        CONFIG_KEY_TIER_VALUE_FORMAT = "TrophyEmberValue_{0}";

    public static readonly IReadOnlyDictionary<eTier, int> DEFAULT_TIER_EMBER_VALUE = new Dictionary<eTier, int>
    {
        [eTier.BRONZE] = 100, [eTier.SILVER] = 200, [eTier.GOLD] = 300, [eTier.PLATINUM] = 400,
    };

    static Dictionary<eTier, int>? m_TierEmberValue;

    // Stored by id, so that a reloaded list shares them with the trophies on screen.
    sealed class Flags { public bool IsEarned, IsCollected, IsRevealed; }
    static readonly Dictionary<string, Flags> s_Flags = [];
    static Trophy() => Statics.OnReset(() => { m_TierEmberValue = null; s_Flags.Clear(); });

    readonly List<BaseTrophyRequirement> m_Requirements = [];
    Flags flags = new();

    public Trophy(int index, Hashtable? table)
    {
        Index = index;
        Deserialize(table);
        Initialize();
    }

    public Trophy(string id)
    {
        Id = id;
        Initialize();
    }

    public int Index { get; }                                     // in file order
    public string Id { get; private set; } = "";
    public string LocalizationKey_Title { get; set; } = "";
    public string LocalizationKey_Info { get; set; } = "";
    public eTier Tier { get; set; }
    public IReadOnlyList<BaseTrophyRequirement> Requirements => m_Requirements;
    public int TotalRequirement { get; set; }
    public int CurrentTotal { get; set; }
    public bool IsSingleRunTrophy { get; set; }

    public bool IsEarned { get => flags.IsEarned; set => SetFlag(ref flags.IsEarned, value, SAVE_KEY_IS_EARNED); }
    public bool IsCollected { get => flags.IsCollected; set => SetFlag(ref flags.IsCollected, value, SAVE_KEY_IS_COLLECTED); }
    public bool IsRevealed { get => flags.IsRevealed; set => SetFlag(ref flags.IsRevealed, value, SAVE_KEY_IS_REVEALED); }

    public float CompletionRatio
    {
        get
        {
            if (m_Requirements.Count == 0) return 0;
            if (IsSingleRunTrophy && IsEarned) return 1;
            float sum = 0;
            foreach (BaseTrophyRequirement requirement in m_Requirements)
            {
                requirement.UpdateCompletionRatio();
                sum += requirement.CompletionRatio;
            }
            return sum / m_Requirements.Count;
        }
    }

    public bool IsRequirementMet() => m_Requirements.TrueForAll(r => r.IsRequirementMet());

    public void UpdateCurrentTotal()
    {
        foreach (BaseTrophyRequirement requirement in m_Requirements) requirement.UpdateCurrentTotal();
        CurrentTotal = m_Requirements.Sum(r => r.CurrentTotal);
    }

    public int GetEmberValue()
    {
        if (m_TierEmberValue is null) LoadEmberTierValues();
        return m_TierEmberValue!.GetValueOrDefault(Tier);
    }

    public static void LoadEmberTierValues() => m_TierEmberValue = DEFAULT_TIER_EMBER_VALUE.ToDictionary(
        tier => tier.Key, tier => DataParser.GetIntSetting(string.Format(CONFIG_KEY_TIER_VALUE_FORMAT, tier.Key), tier.Value));

    public void Reset()
    {
        IsEarned = IsCollected = IsRevealed = false;
        foreach (string key in new[] { SAVE_KEY_IS_EARNED, SAVE_KEY_IS_COLLECTED, SAVE_KEY_IS_REVEALED }) SaveManager.Instance.Remove(KeyOf(key));
    }

    public void Initialize()
    {
        if (!s_Flags.TryGetValue(Id, out flags!)) s_Flags[Id] = flags = new();
        flags.IsEarned = LoadFlag(SAVE_KEY_IS_EARNED);
        flags.IsCollected = LoadFlag(SAVE_KEY_IS_COLLECTED);
        flags.IsRevealed = LoadFlag(SAVE_KEY_IS_REVEALED);
        IsSingleRunTrophy = m_Requirements.Exists(r => r.IsSingleRunRequirement);
        TotalRequirement = m_Requirements.Sum(r => r.RequirementTarget);
        UpdateCurrentTotal();
    }

    string KeyOf(string format) => string.Format(format, Id);

    bool LoadFlag(string format)
    {
        SaveManager.Instance.AddCloudKey(KeyOf(format), true);
        return SaveManager.Instance.Load(KeyOf(format), false);
    }

    void SetFlag(ref bool flag, bool value, string format)
    {
        if (flag == value) return;
        flag = value;
        SaveManager.Instance.Save(KeyOf(format), value);
    }

    public void Deserialize(Hashtable? table)
    {
        if (table is null) return;
        Id = DataParser.ToInvariantString(table[SAVE_KEY_ID]);
        LocalizationKey_Title = DataParser.ToInvariantString(table[SAVE_KEY_TITLE]);
        LocalizationKey_Info = DataParser.ToInvariantString(table[SAVE_KEY_INFO]);
        string tier = DataParser.ToInvariantString(table[SAVE_KEY_TIER]);
        Tier = DEFAULT_TIER_EMBER_VALUE.Keys.FirstOrDefault(t => t.ToString() == tier);
        if (tier != "" && Tier.ToString() != tier) Log.Error($"Unknown tier {tier} of trophy {Id}. Using bronze");
        foreach (object? entry in table[SAVE_KEY_REQUIREMENTS] as ArrayList ?? [])
        {
            if (entry is not Hashtable requirement || !requirement.ContainsKey(BaseTrophyRequirement.SAVE_KEY_REQUIREMENT_TYPE)) continue;
            string type = DataParser.ToInvariantString(requirement[BaseTrophyRequirement.SAVE_KEY_REQUIREMENT_TYPE]);
            if (BaseTrophyRequirement.Create(type, requirement) is { } made) m_Requirements.Add(made);
            else Log.Error("No trophy requirement of type " + type + " exists in this project!");
        }
        if (m_Requirements.Count == 0) Log.Error("No requirements defined for Trophy! (" + Id + ")");
    }

    public Hashtable Serialize() => new JsonTable
    {
        [SAVE_KEY_ID] = Id,
        [SAVE_KEY_TITLE] = LocalizationKey_Title,
        [SAVE_KEY_INFO] = LocalizationKey_Info,
        [SAVE_KEY_TIER] = Tier.ToString(),
        [SAVE_KEY_REQUIREMENTS] = new ArrayList(m_Requirements.ConvertAll(r => r.Serialize())),
    };
}
