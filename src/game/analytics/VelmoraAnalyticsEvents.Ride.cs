using System.Globalization;
using Engine;
using Vorel.Analytics;
using Vorel.Downloads.Requests;
using Vorel.Flow;

namespace Velmora.Analytics;

/// What happens in a ride, told in one event when it closes.
public static partial class VelmoraAnalyticsEvents
{
    const string NotAvailable = "NotAvailable";

    static readonly Dictionary<string, string> EntryPoints = new()
    {
        ["FTUX_TRANSITION"] = "FtuxTransition",
        ["BUD_BLOOM"] = "EverBloomTree",
        ["TREETOP"] = "EverBloomTree",
        ["STABLE"] = "Stable",
        ["GAME_SCENE"] = "BackFromRun",
        ["RIDE_END"] = "BackFromRun",
        ["TROPHY_MENU"] = "AchievementsMenu",
        ["MAIN_MENU"] = "Carousel",
        ["FAILED_RUN_MENU"] = "RestartFromFailMenu",
        ["PAUSE_MENU"] = "RestartFromPauseMenu",
        ["SETTINGS"] = "Settings",
    };

    static string _exitGameSceneReason = "";
    static DurationTracker? _timeTracker;

    public static List<string> BiomesVisited { get; } = [];
    public static List<string> BrushesUsed { get; } = [];
    public static List<string> ArmorUsed { get; } = [];
    public static int PowerUpsUsed { get; set; }
    public static int PauseCount { get; set; }
    public static int HeartsSpawned { get; set; }
    public static int HeartsCollected { get; set; }
    public static int HitObstacleCount { get; set; }
    public static int FallenCount { get; set; }
    public static int BuyBacks { get; set; }
    public static int BuyBackEmberCost { get; set; }
    public static bool SpeedBoostActivated { get; set; }
    public static string RunnerEntryPoint { get; set; } = "";

    public static void StartTimeTracker() => (_timeTracker = new()).Begin();

    public static void SetRunSuccessful() => _exitGameSceneReason = "SuccessfulyFinished";
    public static void SetRunFailed() => _exitGameSceneReason = "LostAllHearts";
    public static void SetHomeButtonPressed() => _exitGameSceneReason = "HomeButtonInPauseMenu";
    public static void SetRunRestarted() => _exitGameSceneReason = "RestartFromPauseMenu";

    public static void StartFtuxEvent(string? ftuxType) => LogEvent("StartFTUX", new() { ["ftux_name"] = ftuxType ?? "" });

    public static void CompleteFTUXEvent(string? ftuxType) => LogEvent("CompleteFTUX", new()
    {
        ["ftux_name"] = ftuxType ?? "",
        ["duration"] = Text((int)Math.Ceiling(_timeTracker?.CurrentTimeElapsed() ?? 0)),
    });

    public static void LogEvent(string key, Dictionary<string, string> parameters) => VorelTelemetry.LogEvent(key, parameters, false);

    public static void CloseRunnerScene(bool isEndless, PlayerContext playerContext)
    {
        RideDefinition ride = playerContext.RideDefinition;
        float happiness = StableDataManager.Instance.GetHappinessPoints(ride.CharacterId);
        int goal = isEndless ? 0 : ride.PetalGoal, petals = playerContext.PetalsCollected;
        int power = (int)(playerContext.PowerupContext.Alive()?.EnhancementMultiplier ?? 0);
        LogEvent("CloseRunnerScene", new()
        {
            ["duration"] = TakeDuration(),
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
            ["list_active_armor"] = ArmorUsed.Count > 0 ? string.Join(", ", ArmorUsed) : "NoArmor",
            ["nb_active_armor"] = Text(ArmorUsed.Count),
            ["list_biomes"] = string.Join(", ", BiomesVisited),
            ["petals_multiplier_status_effect"] = Text((int)playerContext.PetalUI.PetalMultiplier),
            ["ember_multiplier_status_effect"] = Text(playerContext.EmberUI.EmberMultiplier),
            ["life_protections_status_effect"] = Text(playerContext.ExtraHealth),
            ["powerups_power_multiplier_status_effect"] = Text(power == 0 ? 1 : power),
        });
        ForgetRide();
    }

    static string TakeDuration()
    {
        double seconds = _timeTracker?.End() ?? 0;
        _timeTracker = null;
        return Text((int)Math.Ceiling(seconds));
    }

    static void ForgetRide()
    {
        _exitGameSceneReason = "";
        BuyBackEmberCost = BuyBacks = HitObstacleCount = FallenCount = SuccessRunEmbersCollected = 0;
        HeartsSpawned = PowerUpsUsed = PauseCount = HeartsCollected = 0;
        SpeedBoostActivated = false;
        BiomesVisited.Clear();
    }

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}
