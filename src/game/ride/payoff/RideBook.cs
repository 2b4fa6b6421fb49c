using TrophySystem;
using Vorel.Achievements;
using Vorel.Patterns.GameEvents;
using Vorel.Saving;
using Vorel.Types;

namespace Velmora;

public enum eRideEnd { LEFT, LOST, WON }

/// <summary>Writes a ride down, once, whichever way it ends. Petals, records and trophies always count. The embers on the counter
/// come home when the ride is over; who leaves half-way leaves them on the road.</summary>
public sealed class RideBook(PlayerContext player)
{
    const string OldPlayer = "1.0", HeartsBack = "HeartsNotUsed", RideBroken = "RideBrokenOff";

    int safeEmbers, heartPrice;
    bool isClosed;

    /// <summary>The last heart is gone: what lies on the counter comes home, even if bought hearts carry the horse on and the child leaves then.</summary>
    public void OnLastHeart()
    {
        Owe(player.EmbersCollected, heartPrice);
        NotePetals();
    }

    public void OnHeartsBought(int price) => Owe(safeEmbers, price);
    public void OnHeartsUsed() => Owe(safeEmbers, 0);

    // Also noted for the next start: the battery may die before the ride is over.
    void Owe(int embers, int price)
    {
        (safeEmbers, heartPrice) = (embers, price);
        CustomSaveManager.Instance.EmbersOwed = embers + price;
        SaveManager.Instance.SaveSoon();
    }

    /// <summary>An endless ride may last for an hour: its record must not wait for the end.</summary>
    public void NotePetals()
    {
        if (isClosed || !player.RideDefinition.IsEndless) return;
        CustomSaveManager.Instance.PetalsOnTheWay = $"{player.RideDefinition.CharacterId.Value} {player.PetalsCollected}";
        SaveManager.Instance.SaveSoon();
    }

    static void KeepRecord()
    {
        string[] ride = CustomSaveManager.Instance.PetalsOnTheWay.Split(' ');
        CustomSaveManager.Instance.PetalsOnTheWay = "";
        if (ride is not [var id, var count] || !TypeSafeEnum.TryGetCastedValue(id, out eCharacterId? horse)) return;
        int petals = DataText.Int(count);
        GameStatistics.Instance.OnRunLeft(horse, true, petals);
        CustomAchievementManager.Instance.CompleteAchievement(null, horse, petals, 0, endOfRunBonus: false, trophies: [],
            isEndless: true, isFTUX: false, comingFromHomeButton: true);
    }

    /// <summary>At the start: what a ride owed that nobody could end.</summary>
    public static void PayDebts()
    {
        KeepRecord();
        if (CustomSaveManager.Instance.EmbersOwed is not (> 0 and var owed)) return;
        CustomSaveManager.Instance.EmbersOwed = 0;
        EmberManager.Instance.GiveEmbers(RideBroken, owed);
    }

    /// <summary>Home, again, a closed window: nobody waits for the end.</summary>
    public void Leave()
    {
        if (isClosed || player.RideDefinition is null) return;
        if (heartPrice > 0) EmberManager.Instance.GiveEmbers(HeartsBack, heartPrice);         // paid, but never ridden on
        Close(player.IsEndOfRunState || player.FailedDuringHillslide ? eRideEnd.LOST : eRideEnd.LEFT);
    }

    /// <summary>Nothing is written twice; the answer is for the celebration.</summary>
    public RideResult Close(eRideEnd end)
    {
        var ride = player.RideDefinition;
        int purse = EmberManager.Instance.CurrentEmbers, petals = player.PetalsCollected;
        if (isClosed) return new(purse, [], []);
        isClosed = true;
        ride.PetalsCollected = petals;
        CustomSaveManager.Instance.EmbersOwed = 0;
        CustomSaveManager.Instance.PetalsOnTheWay = "";
        if (end == eRideEnd.LEFT) GameStatistics.Instance.OnRunLeft(ride.CharacterId, ride.IsEndless, petals);
        else Count(ride, end == eRideEnd.WON, petals);
        // Who is called to supper with half a flower has lost it, too; a wrong horse left at once is no lost ride.
        if (!ride.IsEndless && (end != eRideEnd.LEFT || petals * 2 >= ride.PetalGoal)) Ease(end == eRideEnd.WON ? -1 : 2);

        var trophies = player.Node.FindUp<GameSceneView>()?.TrophyController;
        // The latest first: the road has told of the others, and a page has room for few.
        RideResult result = new(purse, [.. trophies?.GetDisplayedTrophies(true).Reverse() ?? []], trophies?.InitialTrophyCompletion ?? []);
        CustomAchievementManager.Instance.CompleteAchievement(end == eRideEnd.WON ? ride.Achievement : null, ride.CharacterId, petals,
            player.EmbersCollected, end == eRideEnd.WON, result.Trophies, ride.IsEndless, ride.IsFTUX, end == eRideEnd.LEFT);
        if (end == eRideEnd.WON && ride.Achievement is not null) Owed.NoteFlower(ride.CharacterId);
        if (end == eRideEnd.LEFT && safeEmbers > 0)
            EmberManager.Instance.GiveEmbers(CustomAchievementManager.COMPLETE_ACHIEVEMENT_CURRENCY_MESSAGE, safeEmbers);
        return result;
    }

    static void Ease(int steps)
    {
        var save = CustomSaveManager.Instance;
        save.GoalEase = Math.Clamp(save.GoalEase + steps, 0, RideDefinition.MostEase);
    }

    void Count(RideDefinition ride, bool isWon, int petals)
    {
        var save = CustomSaveManager.Instance;
        save.RunNumber++;
        save.NumRunsCompleted++;
        if (isWon || ride.IsEndless) save.CharacterUpsellCount++;
        if (isWon) GameStatistics.Instance.RewardReturningUserTrophies();
        else if (CustomAchievementManager.Instance.GetNbRewardsEarned() == 0) save.NbFirstGameLoopAttempts++;
        if (!isWon || save.UserType != OldPlayer || ride.Achievement is not null)
            GameEvents.Fire(CustomGameEvent.OnRunCompleted, player, ride.CharacterId, isWon, ride.IsEndless, petals);
    }
}

/// <summary>What a ride has brought, taken before the wallet receives it.</summary>
public readonly record struct RideResult(int StartEmbers, List<Trophy> Trophies, Dictionary<string, float> TrophiesAtStart)
{
    public void StartPayoff(PayoffController.ePayoffType type, PlayerContext player, PetalMeter? petals, string state) =>
        PayoffController.StartPayoff(type, player.RideDefinition, FrameUpdateVariables.CurrentBiomeId, StartEmbers, player.EmbersCollected,
            player.EmberUI, petals, Trophies, TrophiesAtStart, state);
}
