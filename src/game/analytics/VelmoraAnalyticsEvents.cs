using System.Globalization;
using Vorel.Analytics;
using Vorel.Downloads.Requests;

namespace Velmora.Analytics;

/// <summary>Counts what the player does on a screen while it is open and reports it in one event when it closes.</summary>
public static partial class VelmoraAnalyticsEvents
{
    const string NotAvailable = "NotAvailable", TreeEntryPoint = "EverBloomTree", BackFromRun = "BackFromRun";

    // Maps the key of the previous view to the reported entry point.
    static readonly Dictionary<string, string> EntryPoints = new()
    {
        ["FTUX_TRANSITION"] = "FtuxTransition",
        ["BUD_BLOOM"] = TreeEntryPoint,
        ["TREETOP"] = TreeEntryPoint,
        ["STABLE"] = "Stable",
        ["GAME_SCENE"] = BackFromRun,
        ["RIDE_END"] = BackFromRun,
        ["TROPHY_MENU"] = "AchievementsMenu",
        ["MAIN_MENU"] = "Carousel",
        ["FAILED_RUN_MENU"] = "RestartFromFailMenu",
        ["PAUSE_MENU"] = "RestartFromPauseMenu",
        ["SETTINGS"] = "Settings",
    };

    // Maps the flow action that left a screen to the reported exit reason.
    static readonly Dictionary<string, string> ExitPoints = new()
    {
        ["GO_TO_SETTINGS"] = "SettingButton",
        ["GO_TO_STABLE"] = "EnteredStable",
        ["GO_TO_TREETOP_BONUS"] = "EverBloomTreeButton",
        ["GO_TO_TROPHY_MENU"] = "AchievementButton",
        ["STABLE_HOME_BUTTON"] = "HomeButton",
        ["PLAY"] = "PlayButton",
    };

    // Shared by all screens; each start replaces it.
    static DurationTracker? _timeTracker;

    static VelmoraAnalyticsEvents() => Statics.OnReset(() =>
    {
        ResetRide();
        ResetMenus();
        ResetStableValues();
        ResetStableVisit();
        _ftuxStepDuration.Clear();
        RunnerEntryPoint = CarouselEntryPoint = _treeEntryPoint = stableEntryPoint = "";
        _timeTracker = null;
    });

    public static void StartTimeTracker() => (_timeTracker = new()).Begin();

    public static void LogEvent(string key, Dictionary<string, string> parameters) => VorelTelemetry.LogEvent(key, parameters, false);

    static string EndTimer()
    {
        double seconds = _timeTracker?.End() ?? 0;
        _timeTracker = null;
        return Text((int)Math.Ceiling(seconds));
    }

    static int ElapsedSeconds => (int)Math.Ceiling(_timeTracker?.CurrentTimeElapsed() ?? 0);

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
    static string JoinOrDefault(List<string> items, string placeholder) => items.Count > 0 ? string.Join(", ", items) : placeholder;
    static string ExitReason(string? transition) => ExitPoints.GetValueOrDefault(transition ?? "", NotAvailable);
}
