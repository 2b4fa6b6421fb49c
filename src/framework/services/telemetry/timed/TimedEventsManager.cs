using Vorel.Debugging;
using Vorel.Json;
using Vorel.Utilities;

namespace Vorel.Analytics.TimedEvents;

/// <summary>Measures how long named activities last, across pauses and restarts, for services that report durations.</summary>
public sealed partial class TimedEventsManager : IDisposable
{
    public const float DefaultAutoSaveInterval = 5;
    public const string DebugTag = "TimedEventsManager";
    public const string DefaultSaveManagerKey = "TimedTelemetryEvents";
    public const string EventIdParameterKey = "EVENT_ID";

    readonly Dictionary<string, TelemetryTimer> _eventTimers = [];
    readonly List<TelemetryTimer> _thresholdedTimers = [];
    readonly DateTime _initializationTime = Time.Local;
    readonly string _saveManagerKey, _sessionId;
    readonly bool _isInitialized;
    float _autoFlushTimer, _autoSaveTimer;
    int _eventCount;
    bool _isLoggingEnabled = true;

    /// <summary>Called for each completed period.</summary>
    public Action<TelemetryTimer>? OnEventEnded { get; set; }
    public Action? OnLoadValidationFailed { get; set; }
    public TimedEventsLogger Logger { get; }
    public bool IsDebugEnabled { get; set; }
    public bool IsHandlingPauseManager { get; set; }
    public bool IsPaused { get; set; }
    public float AutoFlushInterval { get; set; }                                          // 0: never automatically
    public float AutoSaveInterval { get; set; } = DefaultAutoSaveInterval;
    public float FlushThreshold { get; set; }                                             // 0: no minimum
    public bool IsLoggingEnabled { get => _isLoggingEnabled; set => SetLoggingEnabled(value); }

    /// <summary>Immediately reports what an earlier run measured but did not report.</summary>
    public TimedEventsManager(string saveManagerKey = DefaultSaveManagerKey)
    {
        UpdateRunner.UpdateCallback += Update;
        _saveManagerKey = saveManagerKey;
        Logger = new(saveManagerKey);
        OnEventEnded += Logger.LogEvent;
        _sessionId = GetSessionId();
        _isInitialized = true;
        FlushSavedTimers();
    }

    public void Dispose()
    {
        UpdateRunner.UpdateCallback -= Update;
        OnEventEnded -= Logger.LogEvent;
    }

    public void SetLoggingEnabled(bool isEnabled) => _isLoggingEnabled = Logger.IsEnabled = isEnabled;

    bool IsReady(string? eventName)
    {
        if (!_isInitialized) Devorel.LogWarning(DebugTag, $"A TimedEventsManager is uninitialized for event {eventName}.");
        return _isInitialized && !string.IsNullOrEmpty(eventName);
    }

    /// <summary>Resumes a timer that ended below the flush threshold.</summary>
    public void StartTimedEvent(string eventName, Dictionary<string, string>? parameters = null)
    {
        if (!IsReady(eventName)) return;
        EndTimedEvent(eventName);
        if (_eventTimers.TryGetValue(eventName, out var timer))
        {
            timer.Start(reset: false);
            DebugLog("Resumed timed event \"{0}\" ({1:N6})...", eventName, timer.AccumulatedTime);
            return;
        }
        parameters ??= [];
        string id = parameters[EventIdParameterKey] = GetEventId(_sessionId);
        _eventTimers[eventName] = timer = new(eventName, parameters.ToJson()) { EventId = id };
        timer.Start(reset: true);
        DebugLog("Started timed event \"{0}\" ({1})", eventName, GetParametersString(parameters));
    }

    public void EndTimedEvent(string eventName, Dictionary<string, string>? parameters = null)
    {
        if (!IsReady(eventName) || !_eventTimers.TryGetValue(eventName, out var timer)) return;
        timer.Stop();
        int cutoff = VorelTelemetry.TimerCutoffThreshold;
        if (timer.AccumulatedTime > cutoff)
        {
            _eventTimers.Remove(eventName);
            Devorel.LogError(DebugTag, $"Removed timed event {eventName} (over cutoff: {timer.AccumulatedTime} / {cutoff}).");
        }
        else if (timer.AccumulatedTime < FlushThreshold)
            DebugLog("Ended timed event \"{0}\" without flush (below threshold: {1:N6} / {2:N6}).", eventName, timer.AccumulatedTime, FlushThreshold);
        else FlushTimedEvent(eventName);
    }

    /// <summary>Reports the timer. A running timer starts its next period; a stopped one is removed.</summary>
    public void FlushTimedEvent(string eventName)
    {
        if (!IsReady(eventName) || !_eventTimers.TryGetValue(eventName, out var timer)) return;
        OnEventEnded?.Invoke(timer);
        DebugLog("Flushed timed event \"{0}\" ({1:N6}).", eventName, timer.AccumulatedTime);
        if (timer.IsStarted) timer.AccumulatedTime = 0;
        else _eventTimers.Remove(eventName);
    }

    public void RemoveTimedEvent(string eventName)
    {
        if (IsReady(eventName)) _eventTimers.Remove(eventName);
    }

    /// <summary>Saves even while the game is paused.</summary>
    public void Update()
    {
        _autoSaveTimer += Time.Delta;
        if (_autoSaveTimer >= AutoSaveInterval)
        {
            _autoSaveTimer = 0;
            SaveTimers(_saveManagerKey, _eventTimers);
        }
        if (IsPaused || (IsHandlingPauseManager && Time.IsPaused)) return;

        if (!Maths.AlmostEquals(AutoFlushInterval, 0) && (_autoFlushTimer += Time.Delta) >= AutoFlushInterval)
        {
            _autoFlushTimer = 0;
            FlushSavedTimers();
        }

        _thresholdedTimers.Clear();
        foreach (var timer in _eventTimers.Values)
        {
            timer.Update();
            if (FlushThreshold > 0 && timer.AccumulatedTime > FlushThreshold) _thresholdedTimers.Add(timer);
        }
        foreach (var timer in _thresholdedTimers) FlushTimedEvent(timer.EventName);
        _thresholdedTimers.Clear();
    }

    public void DebugLog(string format, params object?[] parameters)
    {
        if (IsDebugEnabled) Devorel.LogFormat(DebugTag, $"[{_saveManagerKey}] {format}", parameters);
    }
}
