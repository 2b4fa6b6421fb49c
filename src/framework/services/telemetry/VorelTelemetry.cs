using Vorel.Analytics.Services;
using Vorel.Networking;

namespace Vorel.Analytics;

/// <summary>Single entry point for everything that is reported: events, timed events and user properties.
/// Services send the data; handlers are notified of all of it.</summary>
public static partial class VorelTelemetry
{
    const string NoName = "UNKNOWN", DebugEvent = "DEBUG", TypeKey = "TYPE";

    static VorelTelemetry() => Statics.OnReset(() =>
    {
        s_eventHandlers.Clear();
        s_savedEventHandlers.Clear();
        s_timedEventHandlers.Clear();
        s_userPropertyHandlers.Clear();
        s_contextStack.Clear();
        TelemetryEventNames.Clear();
        s_configuration = null;
        s_isInitialized = false;
        s_attributionTokenReceived = null;
        s_googlePlay = null;
    });

    /// <summary>`ignoreWhitelist` is only recorded with the event's name: each service decides by itself what it sends.</summary>
    public static void LogEvent(string eventName, Dictionary<string, string>? parameters = null, bool ignoreWhitelist = false)
    {
        Record(eventName, ignoreWhitelist);
        string name = FillEmptyParts(eventName);
        var services = TelemetryServiceManager.ListOfServices;
        for (int i = 0; i < services.Count; i++)
        {
            var service = services[i];
            if (!service.IsEnabled) service.QueueEvent(name, parameters);
            else if (service.CanQueueEvents() && VorelInternetReachability.Instance.IsInternetReachable) service.QueueEvent(name, parameters);
            else if (service.CanLogEvent(name)) service.LogEvent(name, parameters);
        }
        foreach (var handler in s_eventHandlers) handler.OnEventLogged(name, parameters, true);
    }

    public static void LogEvent(TelemetryEvent telemetryEvent, bool ignoreWhitelist = false) =>
        LogEvent(telemetryEvent.EventName, telemetryEvent.GetParameters, ignoreWhitelist);

    public static void LogDebug(string typeName, Dictionary<string, string>? parameters = null)
    {
        parameters ??= [];
        parameters.TryAdd(TypeKey, typeName);
        LogEvent(DebugEvent, parameters, true);
    }

    public static void StartTimedEvent(string eventName, Dictionary<string, string>? parameters = null, bool ignoreWhitelist = false)
    {
        Record(eventName, ignoreWhitelist);
        TelemetryServiceManager.StartTimedEvent(eventName, parameters);
        foreach (var handler in s_timedEventHandlers) handler.OnTimedEventStarted(eventName, parameters, true);
    }

    public static void EndTimedEvent(string eventName, Dictionary<string, string>? parameters = null, bool ignoreWhitelist = false)
    {
        Record(eventName, ignoreWhitelist);
        TelemetryServiceManager.EndTimedEvent(eventName, parameters);
        foreach (var handler in s_timedEventHandlers) handler.OnTimedEventEnded(eventName, parameters, true);
    }

    // "A..B" becomes "A.UNKNOWN.B".
    static string FillEmptyParts(string name) => string.IsNullOrEmpty(name) || !name.Contains("..")
        ? name : string.Join('.', name.Split('.').Select(part => part.Length == 0 ? NoName : part));
}
