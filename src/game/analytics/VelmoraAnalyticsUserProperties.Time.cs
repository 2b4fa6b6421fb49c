using Vorel.Downloads.Requests;

namespace Velmora.Analytics;

/// <summary>Minutes spent in each part of the game, rounded up. `OneSecond` and `OneMinute` are in minutes.</summary>
public static partial class VelmoraAnalyticsUserProperties
{
    const double SixtySeconds = 60, OneSecond = 0.016, OneMinute = 1;

    static DurationTracker? _timeTracker;

    /// <summary>Shared by all three parts, as only one is open at a time.</summary>
    public static DurationTracker? TimeTracker => _timeTracker;

    public static void StartRunnerTimer() => StartTimer();
    public static void StartStableTimer() => StartTimer();
    public static void StartCarouselTimer() => StartTimer();
    public static void EndRunnerTimer() => EndTimer("TOTAL_PLAYTIME_RUNNER");
    public static void EndStableTimer() => EndTimer("TOTAL_PLAYTIME_STABLE");
    public static void EndCarouselTimer() => EndTimer("TOTAL_PLAYTIME_CAROUSEL");

    static void StartTimer() => (_timeTracker = new()).Begin();

    static void EndTimer(string key)
    {
        double minutes = (_timeTracker?.End() ?? 0) / SixtySeconds;
        _timeTracker = null;
        Add(key, minutes is >= OneSecond and <= OneMinute ? 1 : (int)Math.Ceiling(minutes));
    }
}
