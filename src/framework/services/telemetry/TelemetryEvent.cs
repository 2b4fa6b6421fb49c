namespace Vorel.Analytics;

/// <summary>An event put together step by step and logged later.</summary>
public class TelemetryEvent(string eventName, bool isUniqueEvent = false)
{
    public string EventName { get; } = eventName;

    /// <summary>It pushes out what its context holds already.</summary>
    public bool IsUniqueEvent { get; } = isUniqueEvent;
    public Dictionary<string, string> GetParameters { get; } = [];

    public void AddParameter(string key, string value) => GetParameters[key] = value;
    public void RemoveParameter(string key) => GetParameters.Remove(key);
    public void ClearParameters() => GetParameters.Clear();
}

public readonly record struct QueuedEvent(string EventName, Dictionary<string, string>? Parameters);
