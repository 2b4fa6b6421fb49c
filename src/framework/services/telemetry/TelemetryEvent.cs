namespace Vorel.Analytics;

/// An event put together step by step and logged later.
public class TelemetryEvent(string eventName, bool isUniqueEvent = false)
{
    public string EventName { get; } = eventName;

    /// It pushes out what its context holds already.
    public bool IsUniqueEvent { get; } = isUniqueEvent;
    public Dictionary<string, string> GetParameters { get; } = [];

    public void AddParameter(string key, string value) => GetParameters[key] = value;
    public void RemoveParameter(string key) => GetParameters.Remove(key);
    public void ClearParameters() => GetParameters.Clear();
}

public readonly record struct QueuedEvent(string EventName, Dictionary<string, string>? Parameters);
