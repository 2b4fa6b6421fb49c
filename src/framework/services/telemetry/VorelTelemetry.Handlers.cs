namespace Vorel.Analytics;

public interface IEventHandler
{
    void OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted);
}

/// <summary>Notified of the event names that an earlier run recorded.</summary>
public interface ISavedEventHandler
{
    void OnEventLoaded(string name, Dictionary<string, string>? parameters, bool isWhitelisted);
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

/// <summary>The registered handlers. They cannot be removed.</summary>
public static partial class VorelTelemetry
{
    static readonly HashSet<IEventHandler> s_eventHandlers = [];
    static readonly HashSet<ISavedEventHandler> s_savedEventHandlers = [];
    static readonly HashSet<ITimedEventHandler> s_timedEventHandlers = [];
    static readonly HashSet<IUserPropertyHandler> s_userPropertyHandlers = [];

    public static void AddEventHandler(IEventHandler handler) => Add(s_eventHandlers, handler);
    public static void AddSavedEventHandler(ISavedEventHandler handler) => Add(s_savedEventHandlers, handler);
    public static void AddTimedEventHandler(ITimedEventHandler handler) => Add(s_timedEventHandlers, handler);
    public static void AddUserPropertyHandler(IUserPropertyHandler handler) => Add(s_userPropertyHandlers, handler);

    static void Add<T>(HashSet<T> handlers, T handler)
    {
        ArgumentNullException.ThrowIfNull(handler);
        handlers.Add(handler);
    }
}
