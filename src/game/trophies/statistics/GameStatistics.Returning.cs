using Velmora;
using Vorel.Achievements;

namespace TrophySystem;

public sealed partial class GameStatistics
{
    /// <summary>Players of the first version had flowers and high scores before rides were counted.</summary>
    public void RewardReturningUserTrophies()
    {
        if (CustomSaveManager.Instance.HasCompletedNewFtux || CustomSaveManager.Instance.UserType != "1.0") return;
        foreach (eCharacterId horse in eCharacterId.ALL)
        {
            RunStats_Total[horse] = new();
            RunStats_Total[horse].AddRunCompleteStat(CustomAchievementManager.Instance.GetNbRewardsEarned(horse),
                CustomAchievementManager.Instance.GetHighScore(horse));
        }
    }
}
