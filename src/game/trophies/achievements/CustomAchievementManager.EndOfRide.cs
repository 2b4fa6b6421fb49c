using Velmora;
using Velmora.Analytics;

namespace Vorel.Achievements;

/// <summary>Records the results at the end of a ride.</summary>
public sealed partial class CustomAchievementManager
{
    public const string COMPLETE_ACHIEVEMENT_CURRENCY_MESSAGE = "CompletedRun", COMPLETE_ACHIEVEMENT_CURRENCY_MESSAGE_FTUX = "CompletedRunFtux";
    const string BonusSource = "RunCompleteBonus";

    public void CompleteAchievement(Achievement? achievement, eCharacterId characterId, int petals, int embersCollected, bool endOfRunBonus,
        IReadOnlyList<TrophySystem.Trophy>? trophies, bool isEndless, bool isFTUX, bool comingFromHomeButton)
    {
        int plainGoal = RideDefinition.GetPetalGoal(GetNbRewardsEarned(characterId));            // before this ride's flower counts as earned
        if (achievement is not null)
        {
            achievement.IsCompleted = true;
            VelmoraAnalyticsUserProperties.UpdateFlowersUnlocked();
            VelmoraAnalyticsUserProperties.UpdateTotalGuardianFlowerCollected(characterId);
            if (AreAllAchievementsEarned(characterId)) VelmoraAnalyticsUserProperties.UpdateGuardianProgressCompleted();
        }
        if (petals >= 0) VelmoraAnalyticsUserProperties.UpdateHighScore(petals);
        // With petal armor, a flower requires more petals: no endless ride without it could ever beat that score.
        RecordHighScore(characterId, isEndless ? petals : Math.Min(petals, plainGoal));
        if (trophies is not null) TrophySystem.TrophyManager.Instance.OnRunCompleted();
        if (comingFromHomeButton) return;

        string source = COMPLETE_ACHIEVEMENT_CURRENCY_MESSAGE, detail = CategoryOf(characterId);
        if (endOfRunBonus)
        {
            int bonus = CustomSaveManager.Instance.HasCompletedNewFtux
                ? DataParser.GetIntSetting("RunCompleteBonus", 0)
                : PayoffController.FtuxRunCompleteBonusAmount(embersCollected);
            VelmoraAnalyticsEvents.SuccessRunEmbersCollected = bonus;
            embersCollected += bonus;
            source = BonusSource;
        }
        else detail += isEndless ? "_Endless" : "_NotEndless";
        VelmoraAnalyticsEvents.GetEmbersEvent(source, embersCollected, detail);
        EmberManager.Instance.GiveEmbers(isFTUX ? COMPLETE_ACHIEVEMENT_CURRENCY_MESSAGE_FTUX : COMPLETE_ACHIEVEMENT_CURRENCY_MESSAGE, embersCollected);
        StableDataManager.Instance.PostRun(characterId);
    }

    void RecordHighScore(eCharacterId characterId, int petals)
    {
        if (m_HighScores.TryGetValue(characterId, out int highScore) && highScore >= petals) return;
        (m_PreviousHighScores[characterId], m_HighScores[characterId]) = (highScore, petals);
        SaveHighScores();
        PendingMoments.Add(eMoment.Record, characterId, from: highScore);
    }
}
