namespace Velmora.Analytics;

/// <summary>Counts what happens in a ride and reports it in one event when the ride closes.</summary>
public static partial class VelmoraAnalyticsEvents
{
    static string _exitGameSceneReason = "";

    public static List<string> BiomesVisited { get; } = [];
    public static int PowerUpsUsed { get; set; }
    public static int PauseCount { get; set; }
    public static int HeartsSpawned { get; set; }
    public static int HeartsCollected { get; set; }
    public static int HitObstacleCount { get; set; }
    public static int FallenCount { get; set; }
    /// <summary>Bonus embers of the ride that ended.</summary>
    public static int SuccessRunEmbersCollected { get; set; }
    public static int BuyBacks { get; set; }
    public static int BuyBackEmberCost { get; set; }
    public static bool SpeedBoostActivated { get; set; }
    public static string RunnerEntryPoint { get; set; } = "";

    public static void SetRunSuccessful() => _exitGameSceneReason = "SuccessfulyFinished";
    public static void SetRunFailed() => _exitGameSceneReason = "LostAllHearts";
    public static void SetHomeButtonPressed() => _exitGameSceneReason = "HomeButtonInPauseMenu";
    public static void SetRunRestarted() => _exitGameSceneReason = "RestartFromPauseMenu";

    public static void CloseRunnerScene(bool isEndless, PlayerContext playerContext)
    {
        RideDefinition ride = playerContext.RideDefinition;
        float happiness = StableDataManager.Instance.GetHappinessPoints(ride.CharacterId);
        int goal = isEndless ? 0 : ride.PetalGoal, petals = playerContext.PetalsCollected;
        int power = (int)(playerContext.PowerupContext?.EnhancementMultiplier ?? 0);
        LogEvent("CloseRunnerScene", new()
        {
            ["duration"] = EndTimer(),
            ["is_endless"] = isEndless.ToString(),
            ["entry_point"] = EntryPoints.GetValueOrDefault(RunnerEntryPoint, NotAvailable),
            ["exit_reason"] = _exitGameSceneReason,
            ["energy_percentage_start"] = Text((int)MathF.Ceiling(happiness * 100)),
            ["nb_petals_needed_to_complete"] = Text(goal),
            ["nb_petals_collected"] = Text(petals),
            ["nb_powerups_used"] = Text(PowerUpsUsed),
            ["nb_times_paused"] = Text(PauseCount),
            ["nb_embers_collected_in_runner"] = Text(playerContext.EmbersCollected),
            ["nb_embers_recieved_from_level_completion"] = Text(SuccessRunEmbersCollected),
            ["nb_available_extra_hearts_in_runner"] = Text(HeartsSpawned),
            ["nb_received_extra_hearts_in_runner"] = Text(HeartsCollected),
            ["nb_times_bought_back"] = Text(BuyBacks),
            ["total_embers_spent_to_buy_back"] = Text(BuyBackEmberCost),
            ["nb_times_object_hit"] = Text(HitObstacleCount),
            ["nb_times_fell"] = Text(FallenCount),
            ["status_speedboost"] = SpeedBoostActivated.ToString(),
            ["status_low_energy"] = (happiness <= 0.111f).ToString(),
            ["level_progression_percentage"] = Text(goal > 0 ? (int)MathF.Round((float)petals / goal * 100) : 0),
            ["used_brush_name"] = BrushesUsed.Count > 0 ? BrushesUsed[^1] : "NoBrush",
            ["list_active_armor"] = JoinOrDefault(ArmorUsed, "NoArmor"),
            ["nb_active_armor"] = Text(ArmorUsed.Count),
            ["list_biomes"] = JoinOrDefault(BiomesVisited, ""),
            ["petals_multiplier_status_effect"] = Text((int)playerContext.PetalUI.PetalMultiplier),
            ["ember_multiplier_status_effect"] = Text(playerContext.EmberUI.EmberMultiplier),
            ["life_protections_status_effect"] = Text(playerContext.ExtraHealth),
            ["powerups_power_multiplier_status_effect"] = Text(power == 0 ? 1 : power),
        });
        ResetRide();
    }

    static void ResetRide()
    {
        _exitGameSceneReason = "";
        BuyBackEmberCost = BuyBacks = HitObstacleCount = FallenCount = SuccessRunEmbersCollected = 0;
        HeartsSpawned = PowerUpsUsed = PauseCount = HeartsCollected = 0;
        SpeedBoostActivated = false;
        BiomesVisited.Clear();
    }
}
