using System.Globalization;
using Vorel.Analytics;
using Vorel.Downloads.Requests;

namespace Velmora.Analytics;

/// <summary>What a child does on a screen is counted here while it is open and told in one event when it closes.</summary>
public static partial class VelmoraAnalyticsEvents
{
    const string NotAvailable = "NotAvailable", TreeEntryPoint = "EverBloomTree", BackFromRun = "BackFromRun";

    // From the key of the view that the player came from.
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

    // From the flow action that a screen left with.
    static readonly Dictionary<string, string> ExitPoints = new()
    {
        ["GO_TO_SETTINGS"] = "SettingButton",
        ["GO_TO_STABLE"] = "EnteredStable",
        ["GO_TO_TREETOP_BONUS"] = "EverBloomTreeButton",
        ["GO_TO_TROPHY_MENU"] = "AchievementButton",
        ["STABLE_HOME_BUTTON"] = "HomeButton",
        ["PLAY"] = "PlayButton",
    };

    // One for all screens: whoever starts it measures from there.
    static DurationTracker? _timeTracker;

    static VelmoraAnalyticsEvents() => Statics.OnReset(() =>
    {
        ForgetRide();
        ForgetMenus();
        ResetStableValues();
        ForgetStableVisit();
        _ftuxStepDuration.Clear();
        RunnerEntryPoint = CarouselEntryPoint = _treeEntryPoint = stableEntryPoint = "";
        _timeTracker = null;
    });

    public static void StartTimeTracker() => (_timeTracker = new()).Begin();

    public static void LogEvent(string key, Dictionary<string, string> parameters) => VorelTelemetry.LogEvent(key, parameters, false);

    static string TakeDuration()
    {
        double seconds = _timeTracker?.End() ?? 0;
        _timeTracker = null;
        return Text((int)Math.Ceiling(seconds));
    }

    static int ElapsedSeconds => (int)Math.Ceiling(_timeTracker?.CurrentTimeElapsed() ?? 0);

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
    static string Listed(List<string> items, string placeholder) => items.Count > 0 ? string.Join(", ", items) : placeholder;
    static string ExitReason(string? transition) => ExitPoints.GetValueOrDefault(transition ?? "", NotAvailable);
}
