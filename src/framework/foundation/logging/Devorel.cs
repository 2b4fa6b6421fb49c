// The tagged log. Errors go to the engine's log and to subscribers; everything else is dropped.

namespace Vorel.Debugging;

public delegate void DevorelLog(List<string> tags, string message, string stackTrace);

public interface ILogger
{
    void Log(string tag, string message);
}

public static class Devorel
{
    public const string DefaultTag = "DEFAULT";
    static readonly char[] separators = [' ', ',', ';'];
    static DevorelLog? logger;

    static Devorel() => Statics.OnReset(() => (logger, NativeLogger) = (null, null));

    public static ILogger? NativeLogger { get; set; }

    /// <summary>Each logger is added only once.</summary>
    public static event DevorelLog? DevorelLogger
    {
        add
        {
            logger -= value;
            logger += value;
        }
        remove => logger -= value;
    }

    public static void Log(string message) { }
    public static void Log(string tags, string message) { }
    public static void LogWarning(string message) { }
    public static void LogWarning(string tags, string message) { }

    /// <summary>Still formats the text, so that a format that does not match its parameters is noticed.</summary>
    public static void LogFormat(string tags, string format, params object?[] parameters) => Format(format, parameters);
    public static void LogWarningFormat(string tags, string format, params object?[] parameters) => Format(format, parameters);

    public static void LogError(string message) => LogError(DefaultTag, message);

    public static void LogError(string tags, string message)
    {
        string trace = Environment.StackTrace;
        Engine.Log.Error(message);
        WriteLog(tags, message, trace);
    }

    public static void LogErrorFormat(string tags, string format, params object?[] parameters) => LogError(tags, Format(format, parameters));

    public static void LogException(string message) => LogException(DefaultTag, message);
    public static void LogException(string tags, string message) => LogException(tags, new Exception(message));
    public static void LogException(Exception exception) => LogException(DefaultTag, exception);

    public static void LogException(string tags, Exception exception)
    {
        string trace = Environment.StackTrace;
        Engine.Log.Error(exception);
        WriteLog(tags, exception.Message, trace);
    }

    public static void LogExceptionFormat(string tags, string format, params object?[] parameters) => LogException(tags, Format(format, parameters));

    public static void LogNative(string tags, string message) => NativeLogger?.Log(tags, message);

    /// <summary>Does nothing: crash reports are left to the host.</summary>
    public static void SetBacktraceAttributes(IDictionary<string, string> attributes) { }
    public static void SetBacktraceAttributes(string attributeName, string attributeValue) { }
    public static void LogBacktraceBreadcrumb(string message, object? logType = null, IDictionary<string, string>? attributes = null) { }

    static string Format(string format, object?[] parameters) => string.Format(CultureInfo.CurrentCulture, format, parameters);

    static void WriteLog(string tags, string message, string trace) =>
        logger?.Invoke([.. tags.Split(separators, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)], message, trace);
}
