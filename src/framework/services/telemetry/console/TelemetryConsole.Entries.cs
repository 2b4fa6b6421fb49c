namespace Vorel.Analytics.Debugging;

/// <summary>Entries shown in the console.</summary>
public partial class TelemetryConsole
{
    public abstract class BaseEvent(string text, Dictionary<string, string>? parameters)
    {
        public Dictionary<string, string>? Parameters { get; } = parameters;
        internal readonly string Text = text;
        internal readonly string[] Lines = [.. (parameters ?? []).Select(it => $"   {it.Key}={it.Value}")];
    }

    public class TelemetryEvent(string name, Dictionary<string, string>? parameters, bool isWhitelisted) : BaseEvent(name, parameters)
    {
        public string EventName { get; } = name;
        public bool IsWhitelisted { get; } = isWhitelisted;
    }

    public class UserPropertyEvent(string name, string value, Dictionary<string, string>? parameters)
        : BaseEvent(value.Length > 0 ? $"{name}={value}" : name, parameters)
    {
        public string PropertyName { get; } = name;
        public string PropertyValue { get; } = value;
    }

    public void OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted)
    {
        _telemetryEventCurrentSession.Add(name);
        Append(new TelemetryEvent(name, parameters, isWhitelisted));
    }

    public void OnTimedEventStarted(string name, Dictionary<string, string>? parameters, bool isWhitelisted) => OnEventLogged(name, parameters, isWhitelisted);
    public void OnTimedEventEnded(string name, Dictionary<string, string>? parameters, bool isWhitelisted) => OnEventLogged(name, parameters, isWhitelisted);
    public void OnEventLoaded(string name, Dictionary<string, string>? parameters, bool isWhitelisted) =>
        Append(new TelemetryEvent(name, parameters, isWhitelisted));
    public void OnUserPropertyUpdated(string name, string value) => Append(new UserPropertyEvent(name, value, null));
    public void OnUserPropertyUpdated(string name, Dictionary<string, string> parameters) => Append(new UserPropertyEvent(name, "", parameters));

    void Append(BaseEvent entry)
    {
        s_consoleContents.Add(entry);
        s_scrollOffset = 0;
        title =
            $"Telemetry EventsTotal No Events: {VorelTelemetry.GetTotalEventCounts()} Event count for Current Session: {_telemetryEventCurrentSession.Count}";
    }
}
