namespace Vorel.Analytics;

/// Holds the user properties. A property with a producer is evaluated each time it is read.
public static class TelemetryServiceManager
{
    static readonly OrderedDictionary<string, Func<string>> s_userProperties = [];

    static TelemetryServiceManager() => Statics.OnReset(() =>
    {
        s_userProperties.Clear();
        UserPropertiesPushed = null;
    });

    public static void SetUserProperty(string key, string value) => SetUserProperty(key, () => value);
    public static void SetUserProperty(string key, Func<string> value) => s_userProperties[key.ToUpperInvariant()] = value;

    public static event Action<Dictionary<string, string>>? UserPropertiesPushed;

    /// Hands all properties to whoever reports them, producers evaluated now.
    public static void UpdateUserProperties() => UserPropertiesPushed?.Invoke(GetUserProperties());

    public static Dictionary<string, string> GetUserProperties() => s_userProperties.ToDictionary(it => it.Key, it => it.Value());
}
