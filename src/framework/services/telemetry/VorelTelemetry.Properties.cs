using Vorel.Analytics.Services;

namespace Vorel.Analytics;

/// <summary>User properties: facts about the player and the installation, sent with every event.</summary>
public static partial class VorelTelemetry
{
    public static void SetUserProperty(string key, string value)
    {
        TelemetryServiceManager.SetUserProperty(key, value);
        foreach (var handler in s_userPropertyHandlers) handler.OnUserPropertyUpdated(key, value);
    }

    /// <summary>`value` is called again each time the properties are sent.</summary>
    public static void SetUserProperty(string key, Func<string> value)
    {
        TelemetryServiceManager.SetUserProperty(key, value);
        string currentValue = value();
        foreach (var handler in s_userPropertyHandlers) handler.OnUserPropertyUpdated(key, currentValue);
    }

    public static void SetUserProperties(IDictionary properties)
    {
        TelemetryServiceManager.SetUserProperties(properties);
        foreach (DictionaryEntry entry in properties)
        {
            if (entry.Value == null) continue;
            string key = entry.Key.ToString()!, value = Convert.ToString(entry.Value, CultureInfo.InvariantCulture)!;
            foreach (var handler in s_userPropertyHandlers) handler.OnUserPropertyUpdated(key, value);
        }
    }

    public static void AddUserProperty(string key, Dictionary<string, string> parameters)
    {
        TelemetryServiceManager.AddUserProperty(key, parameters);
        foreach (var handler in s_userPropertyHandlers) handler.OnUserPropertyUpdated(key, parameters);
    }

    public static void AppendUserProperty(string key, Dictionary<string, string> parameters)
    {
        TelemetryServiceManager.AppendUserProperty(key, parameters);
        foreach (var handler in s_userPropertyHandlers) handler.OnUserPropertyUpdated(key, parameters);
    }

    public static void UpdateUserProperties() => TelemetryServiceManager.UpdateUserProperties();
}
