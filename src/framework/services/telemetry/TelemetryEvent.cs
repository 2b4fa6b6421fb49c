namespace Vorel.Analytics;

/// <summary>An event that is built step by step and logged later.</summary>
public class TelemetryEvent(string eventName, bool isUniqueEvent = false)
{
    public string EventName { get; } = eventName;

    /// <summary>Replaces the events that its context already holds.</summary>
    public bool IsUniqueEvent { get; } = isUniqueEvent;
    public Dictionary<string, string> GetParameters { get; } = [];

    public void AddParameter(string key, string value) => GetParameters[key] = value;
    public void RemoveParameter(string key) => GetParameters.Remove(key);
    public void ClearParameters() => GetParameters.Clear();
}

public readonly record struct QueuedEvent(string EventName, Dictionary<string, string>? Parameters);
