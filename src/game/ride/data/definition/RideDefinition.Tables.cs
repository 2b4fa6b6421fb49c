using Vorel.Achievements;
using Vorel.Types;

namespace Velmora;

/// <summary>Ride settings from the configuration. The lists are read once: a newer copy takes effect at the next start.</summary>
public sealed partial class RideDefinition
{
    const char CHARACTER_BIOME_SEPARATOR = ':';
    public const int MaxGoalReduction = 7;

    /// <summary>Every ride from the menu begins here, whatever biome its horse comes from.</summary>
    public static readonly eBiomeId STARTING_BIOME = eBiomeId.EVERBLOOM_WOODS;

    static IReadOnlyList<eBiomeId>? m_DefaultBiomeEncounterOrder;
    static Dictionary<eCharacterId, eBiomeId>? m_CharacterBiomeAssociation;
    static List<int>? m_PetalGoalProgression;
    static RideDefinition() => Statics.OnReset(() => (m_DefaultBiomeEncounterOrder, m_CharacterBiomeAssociation, m_PetalGoalProgression) = (null, null, null));

    public static void PopulateBiomeEncounterOrder()
    {
        if (m_DefaultBiomeEncounterOrder is not null) return;
        List<eBiomeId> order = ConfigurationLists.ReadEnums<eBiomeId>("LoopingBiomeEncounterOrder");
        m_DefaultBiomeEncounterOrder = order.Count > 0 ? order : eBiomeId.ALL;
    }

    public static void PopulateCharacterBiomeAssociation()
    {
        if (m_CharacterBiomeAssociation is not null) return;
        m_CharacterBiomeAssociation = [];
        foreach (string text in ConfigurationLists.ReadStrings("CharacterStartingBiome"))
        {
            string[] pair = text.Split(CHARACTER_BIOME_SEPARATOR, StringSplitOptions.RemoveEmptyEntries);
            if (pair.Length < 2) continue;
            if (TypeSafeEnum.TryGetCastedValue(pair[0].Trim(), out eCharacterId? horse) && TypeSafeEnum.TryGetCastedValue(pair[1].Trim(), out eBiomeId? biome))
                m_CharacterBiomeAssociation.TryAdd(horse, biome);
            else Log.Error("Ride Definition: '" + text + "' is not a horse and a biome");
        }
    }

    public static void PopulatePetalGoalProgression() => m_PetalGoalProgression ??= ConfigurationLists.ReadInts("PetalGoalProgression");

    /// <summary>Uses the default order, starting with the horse's own biome.</summary>
    public void SetBiomeEncounterOrder(eCharacterId characterId)
    {
        PopulateBiomeEncounterOrder();
        PopulateCharacterBiomeAssociation();
        IReadOnlyList<eBiomeId> order = m_BiomeEncounterOrder = m_DefaultBiomeEncounterOrder!;
        if (!m_CharacterBiomeAssociation!.TryGetValue(characterId, out eBiomeId? start) || !order.Contains(start)) return;
        m_BiomeEncounterOrder = [.. order.SkipWhile(biome => biome != start), .. order.TakeWhile(biome => biome != start)];
    }

    public int GetNextPetalGoal()
    {
        PopulatePetalGoalProgression();
        if (!CustomSaveManager.Instance.HasCompletedNewFtux) return DataParser.GetIntSetting("FtuxPetalGoal", DEFAULT_GOAL_COUNT);
        return Achievement is not null && m_PetalGoalProgression!.Count > 0
            ? AdjustGoal(GetPetalGoal(CustomAchievementManager.Instance.GetNbRewardsEarned(CharacterId)))
            : CustomAchievementManager.Instance.GetHighScore(CharacterId);
    }

    // Armor makes petals count more and raises the goal almost as much, so each piece shortens a ride only a little.
    // Lost rides lower the goal.
    int AdjustGoal(int goal)
    {
        float multiplier = MeterHelper.GetMultiplier(this, eArmourId.eEnhancement.PETAL, "PetalGoalMultipliers");
        float reduction = CustomSaveManager.Instance.GoalReduction
            * Math.Clamp(DataParser.GetSetting("PetalGoalEase", 0), 0, 1f / (MaxGoalReduction + 1));
        return Math.Max(1, (int)(goal * multiplier * (1 - reduction)));
    }

    public static int GetPetalGoal(int nbRewardsEarned)
    {
        PopulatePetalGoalProgression();
        List<int> goals = m_PetalGoalProgression!;
        return goals.Count == 0 ? DEFAULT_GOAL_COUNT : goals[Math.Clamp(nbRewardsEarned, 0, goals.Count - 1)];
    }
}
