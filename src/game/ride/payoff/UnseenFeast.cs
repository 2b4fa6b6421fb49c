using Vorel.Achievements;
using Vorel.Saving;

namespace Velmora;

/// <summary>Some feasts come but once: a horse's first flower, the tree that grows, a branch in full bloom, a medal that turns to gold, the last flower of all.
/// Whoever left or closed the window before the end sees them on the next way to the horses.</summary>
public static class UnseenFeast
{
    const string OnlyAtHome = "+";                                                        // the tree was seen, the medal was not

    static string Horse
    {
        get => CustomSaveManager.Instance.UnseenFeast;
        set
        {
            if (Horse == value) return;
            CustomSaveManager.Instance.UnseenFeast = value;
            SaveManager.Instance.SaveSoon();
        }
    }

    public static bool IsWaiting => Horse.Length > 0;

    public static bool IsRare(eCharacterId horse) => CustomAchievementManager.Instance is var flowers
        && (flowers.AreAllAchievementsEarned(horse) || flowers.ProgressionThresholds.Contains(flowers.GetNbRewardsEarned()));

    public static void OnFlowerWon(eCharacterId horse)
    {
        if (IsRare(horse) || CustomAchievementManager.Instance.GetNbRewardsEarned(horse) == 1) Horse = horse.Value;
    }

    public static void OnTreeSeen(eCharacterId horse)
    {
        if (Horse == horse.Value) Horse = CustomAchievementManager.Instance.AreAllAchievementsEarned(horse) ? horse.Value + OnlyAtHome : "";
    }

    public static void OnOver() => Horse = "";

    /// <summary>The horses are about to appear: one of them still has its medal to come.</summary>
    public static void BeginAtHome() => Begin(OnlyAtHome, eStoryModeSuccessPayoffStateId.TRANSITION_TO_CAROUSEL_STATE);

    /// <summary>True when the way leads to the great tree first.</summary>
    public static bool BeginAtTree() => Begin("", eStoryModeSuccessPayoffStateId.LOAD_TREETOP_STATE);

    static bool Begin(string mark, string step)
    {
        if (PayoffController.IsInPayoff || eCharacterId.ALL.Find(it => it.Value + mark == Horse) is not { } horse) return false;
        PayoffController.StartPayoff(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, RideDefinition.Won(horse), eBiomeId.DESERT,
            EmberManager.Instance.CurrentEmbers, 0, null, null, null, null, step);
        return true;
    }
}
