using TrophySystem;
using Vorel.Achievements;
using Vorel.Flow;

namespace Velmora.App;

/// <summary>Lets scripts skip ahead: to a tree in bloom without days of play, to the end of a ride, to where a button leads.</summary>
static class Cheats
{
    /// <summary>Sets how many flowers this horse, or "ALL", has won.</summary>
    public static void SetFlowers(string horse, int count)
    {
        foreach (var id in eCharacterId.ALL.Where(id => horse == "ALL" || id.Value == horse))
            foreach (var (flower, i) in CustomAchievementManager.Instance.GetAllAchievementsForCharacter(id).Select((it, i) => (it, i)))
                flower.IsCompleted = i < count;
    }

    public static string ProgressSummary => string.Create(CultureInfo.InvariantCulture, $"{EmberManager.Instance.CurrentEmbers:0} embers, "
        + $"{eCharacterId.ALL.Sum(id => CustomAchievementManager.Instance.GetAllAchievementsForCharacter(id).Count(it => it.IsCompleted))} flowers, "
        + $"{TrophyManager.Instance.GetEarnedTrophies(true).Count} trophies");

    public static void EarnTrophies(int count, bool areCollected)
    {
        foreach (var trophy in TrophyManager.Instance.GetEarnedTrophies(false).Take(count).ToArray())
        {
            trophy.IsCollected = areCollected;
            trophy.IsRevealed = areCollected;
            trophy.IsEarned = true;
        }
    }

    public static void EndRide(bool isWon)
    {
        if (FlowManager.Instance.CurrentView is GameSceneView ride)
            ride.PlayerContext.SetCurrentState(isWon ? ePlayerStateId.SUCCESSFULRUN_STATE : ePlayerStateId.FAILEDRUN_STATE);
    }

    /// <summary>Triggers an action of the flow, as a button would. The store needs a horse.</summary>
    public static void TriggerAction(string action, string? horse)
    {
        FlowParameters parameters = [];
        if (horse != null)
        {
            eCharacterId id = horse;
            parameters[StoreView.PARAM_KEY_CHARACTER_ID] = id;
            parameters[StoreView.EMBER_STORE_KEY] = VelMora.Extensions.StoreExtensions.GetEmberCost(id);
        }
        if (!FlowManager.Instance.TriggerAction(action, parameters)) Log.Warning($"The action {action} cannot be triggered here: {Views.Status}");
    }
}
