namespace Vorel.Analytics;

public interface IEventHandler
{
    void OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted);
}

public interface ITimedEventHandler
{
    void OnTimedEventEnded(string name, Dictionary<string, string>? parameters, bool isWhitelisted);
    void OnTimedEventStarted(string name, Dictionary<string, string>? parameters, bool isWhitelisted);
}

public interface IUserPropertyHandler
{
    void OnUserPropertyUpdated(string name, string value);
    void OnUserPropertyUpdated(string name, Dictionary<string, string> parameters);
}

/// The one entry for everything that is reported: events, timed events and user properties.
public static partial class VorelTelemetry
{
    static readonly HashSet<IEventHandler> s_eventHandlers = [];
    static readonly HashSet<ITimedEventHandler> s_timedEventHandlers = [];
    static readonly HashSet<IUserPropertyHandler> s_userPropertyHandlers = [];

    static VorelTelemetry() => Statics.OnReset(() =>
    {
        s_eventHandlers.Clear();
        s_timedEventHandlers.Clear();
        s_userPropertyHandlers.Clear();
        s_contextStack.Clear();
    });

    public static void AddEventHandler(IEventHandler handler) => s_eventHandlers.Add(handler);
    public static void RemoveEventHandler(IEventHandler handler) => s_eventHandlers.Remove(handler);
    public static void AddTimedEventHandler(ITimedEventHandler handler) => s_timedEventHandlers.Add(handler);
    public static void RemoveTimedEventHandler(ITimedEventHandler handler) => s_timedEventHandlers.Remove(handler);
    public static void AddUserPropertyHandler(IUserPropertyHandler handler) => s_userPropertyHandlers.Add(handler);
    public static void RemoveUserPropertyHandler(IUserPropertyHandler handler) => s_userPropertyHandlers.Remove(handler);

    public static void LogEvent(string eventName, Dictionary<string, string>? parameters = null, bool ignoreWhitelist = false)
    {
        foreach (var handler in s_eventHandlers) handler.OnEventLogged(eventName, parameters, true);
    }

    public static void StartTimedEvent(string eventName, Dictionary<string, string>? parameters = null, bool ignoreWhitelist = false)
    {
        foreach (var handler in s_timedEventHandlers) handler.OnTimedEventStarted(eventName, parameters, true);
    }

    public static void EndTimedEvent(string eventName, Dictionary<string, string>? parameters = null, bool ignoreWhitelist = false)
    {
        foreach (var handler in s_timedEventHandlers) handler.OnTimedEventEnded(eventName, parameters, true);
    }

    public static void SetUserProperty(string key, string value)
    {
        TelemetryServiceManager.SetUserProperty(key, value);
        foreach (var handler in s_userPropertyHandlers) handler.OnUserPropertyUpdated(key, value);
    }

    public static void SetUserProperty(string key, Func<string> value)
    {
        TelemetryServiceManager.SetUserProperty(key, value);
        string now = value();
        foreach (var handler in s_userPropertyHandlers) handler.OnUserPropertyUpdated(key, now);
    }
}
