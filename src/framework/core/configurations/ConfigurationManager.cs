using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Configurations;

/// <summary>The general configuration: a flat set of values that any code reads by name, with its own default.</summary>
public class ConfigurationManagerConfiguration : FilterableConfiguration
{
    public const string ConfigFilename = "Configurations";
    public override string Key => ConfigFilename;

    readonly HashSet<string> missing = [];

    public override void LoadFromJsonFile(JsonFile file) { }

    public T GetValue<T>(string key, T defaultValue)
    {
        if (Configuration == null) return defaultValue;
        IDictionary values = Configuration.Values;
        T? value = defaultValue;
        // or a misspelled name would silently use the default
        if (!values.TryGetValue(key, ref value) && !values.Contains(key) && missing.Add(key))
            Log.Warning($"{ConfigFilename}.json has no {key}. Using the default.");
        return value ?? defaultValue;
    }

    public string? ToJsonString() => Configuration?.ToJson(false);
    public void FromJsonString(string? json) => Configuration?.ParseFromString(json);
}

/// <summary>Provides the values of the general configuration.</summary>
public class ConfigurationManager
{
    static ConfigurationManager? s_instance;

    static ConfigurationManager() => Statics.OnReset(() => (s_instance, OnConfigManagerInitialized) = (null, null));

    public static ConfigurationManager Instance => s_instance ??= new();
    public static bool IsInstanceNull => s_instance == null;

    /// <summary>Raised after each update of the general configuration.</summary>
    public static event Action? OnConfigManagerInitialized;

    ConfigurationManagerConfiguration? _configuration, _customConfiguration, _currentConfiguration;

    public ConfigurationManagerConfiguration? CurrentConfiguration => _currentConfiguration;
    public bool IsUsingCustomFile => _currentConfiguration != null && _currentConfiguration == _customConfiguration;

    public void Initialize()
    {
        _customConfiguration ??= DynamicConfiguration.Create<ConfigurationManagerConfiguration>();
        if (_configuration == null)
        {
            _configuration = DynamicConfiguration.Create<ConfigurationManagerConfiguration>();
            _configuration.Updated += OnConfigurationUpdated;
            _configuration.Load();
        }
        _currentConfiguration = _configuration;
        ResetCustomConfigFile();
    }

    public string GetStringValue(string key, string defaultValue) => GetValue(key, defaultValue);
    public int GetIntValue(string key, int defaultValue) => GetValue(key, defaultValue);
    public float GetFloatValue(string key, float defaultValue) => GetValue(key, defaultValue);
    public bool GetBoolValue(string key, bool defaultValue) => GetValue(key, defaultValue);
    public object? GetObjectValue(string key, object? defaultValue) => GetValue(key, defaultValue);

    public T GetValue<T>(string key, T defaultValue) =>
        _currentConfiguration == null ? defaultValue : _currentConfiguration.GetValue(key, defaultValue);

    public void OnConfigurationUpdated(DynamicConfiguration configuration)
    {
        _currentConfiguration = _configuration;
        ResetCustomConfigFile();
        OnConfigManagerInitialized?.Invoke();
    }

    // The custom copy lets developer tools try other values.

    public void ResetCustomConfigFile() => _customConfiguration?.FromJsonString(_configuration?.ToJsonString());
    public void UpdateCustomFile(string json) => _currentConfiguration?.FromJsonString(json);
    public void UseCustomConfigFile(bool enabled) => _currentConfiguration = enabled ? _customConfiguration : _configuration;

    public override string ToString() => _currentConfiguration?.ToJsonString() ?? "";
}
