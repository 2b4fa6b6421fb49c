namespace Vorel.Analytics.Services;

/// <summary>Adapter between <see cref="VorelTelemetry"/> and one analytics service. Queues a few events until the service is ready.</summary>
public abstract partial class TelemetryService
{
    public const string DebugTag = "TELEMETRY_SERVICE";
    public const string DateFormat = "dd/MM/yyyy";
    public const int QueueLength = 20;

    public readonly record struct SQueuedEvent(string EventName, Dictionary<string, string>? Parameters);

    protected bool Enabled = true;
    public bool DebugEnabled, LoggingEnabled;
    public bool IsInitialized { get; private set; }
    public string? SaveManagerKey { get; private set; }

    /// <summary>Null after it has been flushed.</summary>
    protected Queue<SQueuedEvent>? QueuedEvents = new();

    public bool IsEnabled { get => Enabled; set => SetEnabled(value); }

    public abstract string Name { get; }

    public virtual void Initialize(string saveManagerKey)
    {
        if (!IsInitialized)
        {
            SaveManagerKey = saveManagerKey + Name;
            IsInitialized = true;
        }
        SetEnabled(Enabled);
    }

    /// <summary>Holds one event more than `QueueLength`; later events are dropped.</summary>
    public virtual void QueueEvent(string eventName, Dictionary<string, string>? parameters)
    {
        if (QueuedEvents is { Count: <= QueueLength } queue) queue.Enqueue(new(eventName, parameters));
    }

    public abstract bool CanQueueEvents();
    public abstract void EndTimedEvent(string eventName, Dictionary<string, string>? parameters);
    public abstract void RemoveUserProperty(string key);
    public abstract void SetUserProperty(string key, string value);
    public abstract void AddUserProperty(string key, Dictionary<string, string> parameters);
    public abstract void AppendUserProperty(string key, Dictionary<string, string> parameters);
    public abstract void StartTimedEvent(string eventName, Dictionary<string, string>? parameters);
    public abstract void UpdateUserProperties();
    public abstract bool CanLogEvent(string eventName);
    public abstract void LogEvent(string eventName, Dictionary<string, string>? parameters);
    public virtual void SetEnabled(bool isEnabled) => Enabled = isEnabled;

    public void LogPendingEventAndFlush()
    {
        while (QueuedEvents is { Count: > 0 } queue)
        {
            var queuedEvent = queue.Dequeue();
            if (Enabled && CanLogEvent(queuedEvent.EventName)) LogEvent(queuedEvent.EventName, queuedEvent.Parameters);
        }
        QueuedEvents = null;
    }

    public static bool IsEventListed(string eventName, List<string>? eventList) => eventList?.Contains(eventName) ?? false;
}
