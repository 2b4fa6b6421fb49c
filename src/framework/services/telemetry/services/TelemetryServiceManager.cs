using Vorel.Analytics.Services.Properties;

namespace Vorel.Analytics.Services;

/// <summary>Registers the services, selects the active ones, and keeps the user properties for all of them.</summary>
public static class TelemetryServiceManager
{
    const string TelemetryServiceSuffix = "TelemetryService", SaveKey = "VorelTelemetryWrapper";

    static readonly OrderedDictionary<string, TelemetryService> s_services = [];          // by full type name
    static readonly List<TelemetryService> s_activeServices = [];
    static readonly List<string> s_activeServiceNames = [];
    static readonly UserProperties s_currentUserProperties = new();
    static bool s_useAllServices = true;

    static TelemetryServiceManager() => Statics.OnReset(() =>
    {
        s_services.Clear();
        s_activeServices.Clear();
        s_activeServiceNames.Clear();
        s_currentUserProperties.ClearAll();
        (s_useAllServices, ServiceAdded) = (true, null);
    });

    public static event Action<TelemetryService>? ServiceAdded;

    public static List<TelemetryService> ListOfServices => s_activeServices;
    public static Dictionary<string, string> UserProperties => s_currentUserProperties.GetUserProperties();

    public static void Add<T>(T service) where T : TelemetryService
    {
        service.Initialize(SaveKey);
        string key = typeof(T).FullName!;
        s_services[key] = service;
        if (s_useAllServices)
        {
            s_activeServices.Add(service);
            s_activeServiceNames.Add(key);
        }
        else if (s_activeServiceNames.Exists(name => key.EndsWith(name, StringComparison.Ordinal)) && !s_activeServices.Contains(service))
            s_activeServices.Add(service);
        SetServiceUserProperties(service, s_currentUserProperties);
        ServiceAdded?.Invoke(service);
    }

    public static T? GetService<T>() where T : TelemetryService => s_services.GetValueOrDefault(typeof(T).FullName!) as T;
    public static void DestroyService<T>() where T : TelemetryService => s_services.Remove(typeof(T).FullName!);

    /// <summary>A name selects every service whose type name ends with it. The suffix "TelemetryService" is optional.</summary>
    public static void UpdateActiveServices(IList? activeServices, bool useAllServices)
    {
        s_activeServices.Clear();
        s_activeServiceNames.Clear();
        s_useAllServices = useAllServices;
        if (useAllServices)
        {
            s_activeServiceNames.AddRange(s_services.Keys);
            s_activeServices.AddRange(s_services.Values);
            return;
        }
        foreach (object? entry in activeServices ?? Array.Empty<object>())
        {
            string name = entry?.ToString() ?? "";
            if (!name.EndsWith(TelemetryServiceSuffix, StringComparison.Ordinal)) name += TelemetryServiceSuffix;
            s_activeServiceNames.Add(name);
            foreach (var (key, service) in s_services)
                if (key.EndsWith(name, StringComparison.Ordinal) && !s_activeServices.Contains(service)) s_activeServices.Add(service);
        }
    }

    public static void StartTimedEvent(string eventName, Dictionary<string, string>? parameters)
    {
        foreach (var service in s_services.Values) service.StartTimedEvent(eventName, parameters);
    }

    public static void EndTimedEvent(string eventName, Dictionary<string, string>? parameters)
    {
        foreach (var service in s_services.Values) service.EndTimedEvent(eventName, parameters);
    }

    public static void SetUserProperty(string key, string? value)
    {
        s_currentUserProperties.Set(key.ToUpperInvariant(), value);
        UpdateUserProperties();
    }

    public static void SetUserProperty(string key, Func<string>? value)
    {
        s_currentUserProperties.Set(key.ToUpperInvariant(), value);
        UpdateUserProperties();
    }

    public static void SetUserProperties(IDictionary properties)
    {
        foreach (DictionaryEntry entry in properties)
            if (entry.Value != null)
                s_currentUserProperties.Set(entry.Key.ToString()!.ToUpperInvariant(), Convert.ToString(entry.Value, CultureInfo.InvariantCulture));
        UpdateUserProperties();
    }

    public static string? GetUserProperty(string key) => s_currentUserProperties.Get(key.ToUpperInvariant());

    public static void RemoveUserProperty(string key)
    {
        key = key.ToUpperInvariant();
        s_currentUserProperties.Remove(key);
        foreach (var service in s_services.Values) service.RemoveUserProperty(key);
    }

    public static void AddUserProperty(string key, Dictionary<string, string> parameters)
    {
        foreach (var service in s_activeServices) service.AddUserProperty(key, parameters);
    }

    public static void AppendUserProperty(string key, Dictionary<string, string> parameters)
    {
        foreach (var service in s_activeServices) service.AppendUserProperty(key, parameters);
    }

    /// <summary>Passes all properties to all services. Evaluates the producers now.</summary>
    public static void UpdateUserProperties()
    {
        foreach (var service in s_services.Values)
        {
            SetServiceUserProperties(service, s_currentUserProperties);
            service.UpdateUserProperties();
        }
    }

    static readonly Dictionary<string, string> s_propertyBuffer = [];

    public static void SetServiceUserProperties(TelemetryService? service, UserProperties? properties)
    {
        if (service == null || properties == null) return;
        properties.Fill(s_propertyBuffer);
        foreach (var (key, value) in s_propertyBuffer) service.SetUserProperty(key.ToUpperInvariant(), value);
    }
}
