using Vorel.Analytics.Services;

namespace Vorel.Analytics.Amplitude;

/// <summary>Forwards events and user properties to the analytics client once it has started.</summary>
public class AmplitudeTelemetryService : TelemetryService
{
    static readonly Dictionary<string, string> s_userProperties = [];
    static AmplitudeTelemetryService() => Statics.OnReset(s_userProperties.Clear);

    public override string Name => "Amplitude";

    public override void Initialize(string saveManagerKey)
    {
        Enabled = false;
        if (!IsInitialized) base.Initialize(saveManagerKey);
    }

    public override bool CanQueueEvents() => QueuedEvents != null;

    /// <summary>Ignored: the analytics client does not measure durations.</summary>
    public override void StartTimedEvent(string eventName, Dictionary<string, string>? parameters) { }
    public override void EndTimedEvent(string eventName, Dictionary<string, string>? parameters) { }

    public override void RemoveUserProperty(string key)
    {
        if (!string.IsNullOrEmpty(key)) s_userProperties.Remove(key);
    }

    public override void SetUserProperty(string key, string? value)
    {
        if (!string.IsNullOrEmpty(key) && value != null) s_userProperties[key] = value;
    }

    public override void AddUserProperty(string key, Dictionary<string, string> parameters) =>
        Amplitude.Instance.addUserProperty(key, AmplitudeExtension.ToObjValue(parameters));

    public override void AppendUserProperty(string key, Dictionary<string, string> parameters) =>
        Amplitude.Instance.appendUserProperty(key, AmplitudeExtension.ToObjValue(parameters));

    public override void UpdateUserProperties()
    {
        if (AmplitudeWrapper.Initialized) Amplitude.Instance.setUserProperties(AmplitudeExtension.ToObjValue(s_userProperties));
    }

    public override bool CanLogEvent(string eventName) => IsEventAllowed(eventName) && !IsEventBlocked(eventName);
    public static bool IsEventAllowed(string eventName) => IsEventListed(eventName, AmplitudeWrapper.Configuration.TelemetryWhitelist);
    public static bool IsEventBlocked(string eventName) => IsEventListed(eventName, AmplitudeWrapper.Configuration.TelemetryBlacklist);

    public override void LogEvent(string eventName, Dictionary<string, string>? parameters)
    {
        UpdateUserProperties();
        AmplitudeWrapper.LogEvent(eventName, parameters);
    }
}

public static class AmplitudeExtension
{
    // Reused for every call, because receivers read it at once and do not keep it.
    static readonly Dictionary<string, object> s_eventProperties = [];

    public static Dictionary<string, object> ToObjValue(this Dictionary<string, string> parameters)
    {
        s_eventProperties.Clear();
        foreach (var (key, value) in parameters) s_eventProperties[key] = value;
        return s_eventProperties;
    }
}
