using Vorel.Utilities;

namespace Vorel.Advertisements.PlayTime;

/// <summary>Counts minutes of play, including pauses.</summary>
public sealed class PlayTimeTracker(float seconds)
{
    readonly Timer _adTimer = new(seconds, useUnscaledTime: true);

    public void StartTimer()
    {
        if (_adTimer.IsStarted) return;
        UpdateRunner.UpdateCallback += OnUpdate;
        _adTimer.OnDone = OnTimerDone;
        _adTimer.Start();
    }

    public void StopTimer()
    {
        UpdateRunner.UpdateCallback -= OnUpdate;
        _adTimer.OnDone = null;
        _adTimer.Stop();
    }

    void OnUpdate() => _adTimer.Update();

    void OnTimerDone()
    {
        StopTimer();
        PlayTimeTrackerEvents.UpdatePlayTimeTelemetry();
        StartTimer();
    }
}
