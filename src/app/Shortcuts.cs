using TrophySystem;
using Vorel.Achievements;
using Vorel.Flow;

namespace Velmora.App;

/// <summary>What scripts may skip: days of play before a tree in bloom, the end of a ride, the way to a button.</summary>
static class Shortcuts
{
    /// <summary>As if this horse, or every one, had won that many flowers.</summary>
    public static void Flowers(string horse, int count)
    {
        foreach (var id in eCharacterId.ALL.Where(id => horse == "ALL" || id.Value == horse))
            foreach (var (flower, i) in CustomAchievementManager.Instance.GetAllAchievementsForCharacter(id).Select((it, i) => (it, i)))
                flower.IsCompleted = i < count;
    }

    public static string Earned => string.Create(CultureInfo.InvariantCulture, $"{EmberManager.Instance.CurrentEmbers:0} embers, "
        + $"{eCharacterId.ALL.Sum(id => CustomAchievementManager.Instance.GetAllAchievementsForCharacter(id).Count(it => it.IsCompleted))} flowers, "
        + $"{TrophyManager.Instance.GetEarnedTrophies(true).Count} trophies");

    public static void Trophies(int count, bool areTaken)
    {
        foreach (var trophy in TrophyManager.Instance.GetEarnedTrophies(false).Take(count).ToArray())
        {
            trophy.IsCollected = areTaken;
            trophy.IsRevealed = areTaken;
            trophy.IsEarned = true;
        }
    }

    public static void EndRide(bool isWon)
    {
        if (FlowManager.Instance.CurrentView is GameSceneView ride)
            ride.PlayerContext.SetCurrentState(isWon ? ePlayerStateId.SUCCESSFULRUN_STATE : ePlayerStateId.FAILEDRUN_STATE);
    }

    /// <summary>An action of the flow, as a button would trigger it; the store asks for a horse.</summary>
    public static void Act(string action, string? horse)
    {
        FlowParameters parameters = [];
        if (horse != null)
        {
            eCharacterId id = horse;
            parameters[StoreView.PARAM_KEY_CHARACTER_ID] = id;
            parameters[StoreView.EMBER_STORE_KEY] = VelMora.Extensions.StoreExtensions.GetEmberCost(id);
        }
        if (!FlowManager.Instance.TriggerAction(action, parameters)) Log.Warning($"{action} leads nowhere from here");
    }
}
