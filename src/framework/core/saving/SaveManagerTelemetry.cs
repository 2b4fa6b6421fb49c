using Vorel.Saving.Exceptions;

namespace Vorel.Saving.Analytics;

public enum SavingTelemetryEventType
{
    MismatchedHash,
    MismatchedLegacyHash,
    HashWriteException,
    SaveFileWriteException,
    HashReadException,
    SaveFileReadException,
    ModuleUpdateSuccess,
    ModuleUpdateFailure,
    LegacyLoadingFailure,
}

public class TelemetryEvent
{
    public bool IsWhitelistIgnored { get; set; }
    public string Name { get; set; } = "";
    public Dictionary<string, string> Parameters { get; set; } = [];
}

/// <summary>Problems with saved files, queued until the telemetry service has started.</summary>
public static class SaveManagerTelemetry
{
    public const string FirstLaunchEvent = "FirstLaunch";
    public const string DateFormat = "dd/MM/yyyy";

    public static event Action? EventQueued;
    public static Queue<TelemetryEvent> QueuedEvents { get; } = new();

    static bool s_cloudEnabled;

    static SaveManagerTelemetry() => Statics.OnReset(() =>
    {
        EventQueued = null;
        QueuedEvents.Clear();
    });

    public static bool CloudEnabled { get => s_cloudEnabled; set => CloudUserProperty(false); }

    /// <summary>The store has no cloud storage, so this stays false whatever is requested.</summary>
    public static void CloudUserProperty(bool enabled) => s_cloudEnabled = false;

    public static void LogEvent(string logType, SavingTelemetryEventType eventType, Dictionary<string, string>? parameters = null)
    {
        parameters ??= [];
        parameters["eventType"] = eventType.ToString();
        parameters["TYPE"] = logType;
        QueuedEvents.Enqueue(new() { Name = "DEBUG", IsWhitelistIgnored = true, Parameters = parameters });
        EventQueued?.Invoke();
    }

    public static void LogException(string logType, SavingTelemetryEventType eventType, Exception exception) =>
        LogEvent(logType, eventType, new() { ["EXCEPTION"] = exception.ToString() });

    /// <summary>Never sends the data or its valid signature: with both, anyone could forge a save.</summary>
    public static void LogException(string logType, InvalidSignatureException? exception) =>
        LogEvent(logType, SavingTelemetryEventType.MismatchedHash, exception == null ? null : new()
        {
            ["expectedSignature"] = exception.ExpectedSignature == null ? "null" : Convert.ToBase64String(exception.ExpectedSignature),
            ["signature"] = exception.Signature == null ? "null" : $"{exception.Signature.Length} bytes",
            ["signedData"] = exception.SignedData == null ? "null" : $"{exception.SignedData.Length} characters",
        });
}
