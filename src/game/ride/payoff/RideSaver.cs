using TrophySystem;
using Vorel.Achievements;
using Vorel.Patterns.GameEvents;
using Vorel.Saving;
using Vorel.Types;

namespace Velmora;

public enum eRideEnd { LEFT, LOST, WON }

/// <summary>Saves the result of a ride once, however it ends. Petals, records and trophies always count. The embers on the counter
/// are paid out when the ride is over; a player who leaves halfway loses them.</summary>
public sealed class RideSaver(PlayerContext player)
{
    const string ReturningUserType = "1.0", HeartRefundReason = "HeartsNotUsed", InterruptedRideReason = "RideBrokenOff";

    int safeEmbers, heartPrice;
    bool isClosed;

    /// <summary>Called when the last heart is lost: the embers on the counter are now safe, even if the player buys hearts and leaves.</summary>
    public void OnLastHeart()
    {
        SavePendingEmbers(player.EmbersCollected, heartPrice);
        SaveCheckpoint();
    }

    public void OnHeartsBought(int price) => SavePendingEmbers(safeEmbers, price);
    public void OnHeartsUsed() => SavePendingEmbers(safeEmbers, 0);

    // Also saved for the next start, as the battery may die before the ride is over.
    void SavePendingEmbers(int embers, int price)
    {
        (safeEmbers, heartPrice) = (embers, price);
        CustomSaveManager.Instance.PendingEmbers = embers + price;
        SaveManager.Instance.RequestSave();
    }

    /// <summary>Saves the record of an endless ride before its end, as such a ride may last for an hour.</summary>
    public void SaveCheckpoint()
    {
        if (isClosed || !player.RideDefinition.IsEndless) return;
        CustomSaveManager.Instance.RideCheckpoint = $"{player.RideDefinition.CharacterId.Value} {player.PetalsCollected}";
        SaveManager.Instance.RequestSave();
    }

    static void RestoreCheckpoint()
    {
        string[] parts = CustomSaveManager.Instance.RideCheckpoint.Split(' ');
        CustomSaveManager.Instance.RideCheckpoint = "";
        if (parts is not [var id, var count] || !TypeSafeEnum.TryGetCastedValue(id, out eCharacterId? horse)) return;
        int petals = DataParser.ToInt(count);
        GameStatistics.Instance.OnRunLeft(horse, true, petals);
        CustomAchievementManager.Instance.CompleteAchievement(null, horse, petals, 0, endOfRunBonus: false, trophies: [],
            isEndless: true, isFTUX: false, comingFromHomeButton: true);
    }

    /// <summary>Called when the game starts: restores what an interrupted ride still owes the player.</summary>
    public static void RecoverInterruptedRide()
    {
        RestoreCheckpoint();
        if (CustomSaveManager.Instance.PendingEmbers is not (> 0 and var owed)) return;
        CustomSaveManager.Instance.PendingEmbers = 0;
        EmberManager.Instance.GiveEmbers(InterruptedRideReason, owed);
    }

    /// <summary>Ends a ride that the player leaves by going home, restarting or closing the window.</summary>
    public void Abandon()
    {
        if (isClosed || player.RideDefinition is null) return;
        if (heartPrice > 0) EmberManager.Instance.GiveEmbers(HeartRefundReason, heartPrice);  // hearts paid for but never used
        Close(player.IsEndOfRunState || player.FailedDuringHillslide ? eRideEnd.LOST : eRideEnd.LEFT);
    }

    /// <summary>Saves the ride. A second call saves nothing. The result is for the celebration.</summary>
    public RideResult Close(eRideEnd end)
    {
        var ride = player.RideDefinition;
        int purse = EmberManager.Instance.CurrentEmbers, petals = player.PetalsCollected;
        if (isClosed) return new(purse, [], []);
        isClosed = true;
        ride.PetalsCollected = petals;
        CustomSaveManager.Instance.PendingEmbers = 0;
        CustomSaveManager.Instance.RideCheckpoint = "";
        if (end == eRideEnd.LEFT) GameStatistics.Instance.OnRunLeft(ride.CharacterId, ride.IsEndless, petals);
        else RecordCompletedRide(ride, end == eRideEnd.WON, petals);
        // Leaving with half of the goal or more counts as a lost ride, as a child may be called away. Leaving the wrong horse at once does not.
        if (!ride.IsEndless && (end != eRideEnd.LEFT || petals * 2 >= ride.PetalGoal)) ChangeGoalReduction(end == eRideEnd.WON ? -1 : 2);

        var trophies = player.Node.FindUp<GameSceneView>()?.TrophyController;
        // Latest first: the others were announced during the ride, and the page has room for few.
        RideResult result = new(purse, [.. trophies?.GetDisplayedTrophies(true).Reverse() ?? []], trophies?.InitialTrophyCompletion ?? []);
        CustomAchievementManager.Instance.CompleteAchievement(end == eRideEnd.WON ? ride.Achievement : null, ride.CharacterId, petals,
            player.EmbersCollected, end == eRideEnd.WON, result.Trophies, ride.IsEndless, ride.IsFTUX, end == eRideEnd.LEFT);
        if (end == eRideEnd.WON && ride.Achievement is not null) PendingMoments.AddFlower(ride.CharacterId);
        if (end == eRideEnd.LEFT && safeEmbers > 0)
            EmberManager.Instance.GiveEmbers(CustomAchievementManager.COMPLETE_ACHIEVEMENT_CURRENCY_MESSAGE, safeEmbers);
        return result;
    }

    static void ChangeGoalReduction(int steps)
    {
        var save = CustomSaveManager.Instance;
        save.GoalReduction = Math.Clamp(save.GoalReduction + steps, 0, RideDefinition.MaxGoalReduction);
    }

    void RecordCompletedRide(RideDefinition ride, bool isWon, int petals)
    {
        var save = CustomSaveManager.Instance;
        save.RunNumber++;
        save.NumRunsCompleted++;
        if (isWon || ride.IsEndless) save.CharacterUpsellCount++;
        if (isWon) GameStatistics.Instance.RewardReturningUserTrophies();
        else if (CustomAchievementManager.Instance.GetNbRewardsEarned() == 0) save.NbFirstGameLoopAttempts++;
        if (!isWon || save.UserType != ReturningUserType || ride.Achievement is not null)
            GameEvents.Fire(CustomGameEvent.OnRunCompleted, player, ride.CharacterId, isWon, ride.IsEndless, petals);
    }
}

/// <summary>Result of a ride, captured before the embers are added to the purse.</summary>
public readonly record struct RideResult(int StartEmbers, List<Trophy> Trophies, Dictionary<string, float> InitialTrophyCompletion)
{
    public void StartPayoff(PayoffController.ePayoffType type, PlayerContext player, PetalMeter? petalMeter, string startingStateId) =>
        PayoffController.StartPayoff(type, player.RideDefinition, FrameUpdateVariables.CurrentBiomeId, StartEmbers, player.EmbersCollected,
            player.EmberUI, petalMeter, Trophies, InitialTrophyCompletion, startingStateId);
}
