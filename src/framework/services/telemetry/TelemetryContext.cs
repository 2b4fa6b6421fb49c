using Vorel.Analytics;

/// <summary>Where events happen, usually a screen. Can hold events back until the context ends.</summary>
public class TelemetryContext(string contextName, bool trackTelemetry)
{
    readonly List<TelemetryEvent> contextEvents = [];

    public string ContextName { get; } = contextName;
    public bool TrackTelemetry { get; } = trackTelemetry;

    public void AddEvent(TelemetryEvent telemetryEvent)
    {
        if (telemetryEvent.IsUniqueEvent) ClearEvents();
        contextEvents.Add(telemetryEvent);
    }

    public void ClearEvents() => contextEvents.Clear();

    public void LogEvents()
    {
        foreach (var telemetryEvent in contextEvents) VorelTelemetry.LogEvent(telemetryEvent);
    }
}
