using System.Collections;
using Velmora;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.Patterns.Singleton;
using Vorel.Saving;

namespace Vorel.Achievements;

/// <summary>The flowers and high scores of the horses. Each horse has its own category, with one achievement per flower.</summary>
public sealed partial class CustomAchievementManager : Singleton<CustomAchievementManager>
{
    public const string HIGH_SCORE_KEY = "HighScores", PROGRESSION_THRESHOLDS_KEY = "TreetopProgressionThresholds";
    public const int MaxAchievements = 12;

    readonly Dictionary<eCharacterId, int> m_PreviousHighScores = [], m_HighScores = [];
    List<int>? m_ProgressionThresholds;

    public new void Initialize() => LoadHighScores();

    /// <summary>Total number of flowers, across all horses, at which the treetop grows.</summary>
    public IReadOnlyList<int> ProgressionThresholds
    {
        get
        {
            LoadProgressionThresholds();
            return m_ProgressionThresholds!;
        }
    }

    public void LoadProgressionThresholds() => m_ProgressionThresholds ??= ConfigurationLists.ReadInts(PROGRESSION_THRESHOLDS_KEY);

    public int GetProgressionState()
    {
        int earned = GetNbRewardsEarned();
        return ProgressionThresholds.TakeWhile(threshold => earned >= threshold).Count();
    }

    public Achievement? FindNextIncompleteAchievement(eCharacterId characterId) =>
        AchievementManager.Instance.FindNextIncompleteAchievement(CategoryOf(characterId));

    /// <summary>Returns the last completed achievement before the first gap.</summary>
    public Achievement? FindLastCompletedAchievement(eCharacterId characterId)
    {
        List<Achievement> all = GetAllAchievementsForCharacter(characterId);
        if (all.Count == 0) return null;
        if (all[^1].IsCompleted) return all[^1];
        for (int i = 1; i < all.Count; i++)
            if (!all[i].IsCompleted && all[i - 1].IsCompleted) return all[i - 1];
        return null;
    }

    public bool AreAllAchievementsEarned(eCharacterId characterId) => FindNextIncompleteAchievement(characterId) is null;
    public bool AreAllAchievementsEarned() => eCharacterId.ALL.All(AreAllAchievementsEarned);

    public int GetNbRewardsEarned(eCharacterId characterId)
    {
        int earned = 0;
        var all = AchievementsOf(characterId);
        for (int i = 0; i < all?.Count; i++)
            if (all.GetValueAtIndex(i).IsCompleted) earned++;
        return earned;
    }

    public int GetNbRewardsEarned() => eCharacterId.ALL.Sum(GetNbRewardsEarned);
    public int GetTotalNbRewards(eCharacterId characterId) => AchievementsOf(characterId)?.Count ?? 0;
    public int GetTotalNbRewards() => eCharacterId.ALL.Sum(GetTotalNbRewards);
    public float GetCompletionRatio() => (float)GetNbRewardsEarned() / Math.Max(GetTotalNbRewards(), 1);

    public int GetHighScore(eCharacterId characterId) => m_HighScores.GetValueOrDefault(characterId);
    public int GetPreviousHighScore(eCharacterId characterId) => m_PreviousHighScores.GetValueOrDefault(characterId);

    public List<Achievement> GetAllAchievementsForCharacter(eCharacterId characterId) => [.. AchievementsOf(characterId)?.Values ?? []];

    public bool IsRewardEarned(string achievementCategory, string rewardName) =>
        AchievementManager.Instance.GetAchievements(achievementCategory)?.Values
            .FirstOrDefault(a => a.Rewards.Any(r => r.RewardName == rewardName))?.IsCompleted ?? false;

    public void Reset()
    {
        AchievementManager.Instance.ResetAchievements();
        SaveManager.Instance.Remove(HIGH_SCORE_KEY);
        LoadHighScores();
    }

    public void LoadHighScores()
    {
        m_HighScores.Clear();
        m_PreviousHighScores.Clear();
        Hashtable saved = SaveManager.Instance.Load(HIGH_SCORE_KEY, "").HashtableFromJson();
        foreach (eCharacterId horse in eCharacterId.ALL)
        {
            m_HighScores[horse] = DataParser.TryParseRounded(saved[horse.Value], out int score) ? score : 0;
            if (!saved.ContainsKey(horse.Value)) m_PreviousHighScores[horse] = 0;
        }
    }

    public void SaveHighScores()
    {
        Hashtable scores = SaveManager.Instance.Load(HIGH_SCORE_KEY, "").HashtableFromJson();          // keeps horses that only a later version knows
        foreach (var (horse, score) in m_HighScores) scores[horse.Value] = score;
        SaveManager.Instance.Save(HIGH_SCORE_KEY, scores.ToJson(), true);
    }

    static string CategoryOf(eCharacterId characterId) => characterId.Value.EnumToAssetName();
    static SortedList<string, Achievement>? AchievementsOf(eCharacterId characterId) => AchievementManager.Instance.GetAchievements(CategoryOf(characterId));
}
