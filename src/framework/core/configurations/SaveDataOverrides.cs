using Vorel.Configurations.Filtering;
using Vorel.Json;
using Vorel.Saving;

namespace Vorel.Configurations.Saving;

/// <summary>Values from a configuration that take precedence over saved ones.</summary>
public class SaveDataOverridesConfiguration : FilterableConfiguration
{
    public static class Keys
    {
        public const string SaveManagerOverrides = "SaveManagerOverrides";
    }

    public static class Defaults
    {
        public static Hashtable SaveManagerOverrides => new JsonTable();
    }

    readonly Dictionary<string, object?> _overrides = [];

    public override string Key => "SaveManager";
    public IReadOnlyDictionary<string, object?> Overrides => _overrides;

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (file == null) return;
        var pairs = file.Values[Keys.SaveManagerOverrides] as Hashtable ?? Defaults.SaveManagerOverrides;
        foreach (DictionaryEntry pair in pairs)
            if (pair.Key is string { Length: > 0 } key) _overrides[key] = pair.Value;
    }
}

public class SaveDataOverrides
{
    readonly SaveDataOverridesConfiguration _configuration;
    readonly SaveManager _manager;

    public SaveDataOverrides(SaveManager manager)
    {
        ArgumentNullException.ThrowIfNull(manager);
        _manager = manager;
        _configuration = DynamicConfiguration.Create<SaveDataOverridesConfiguration>();
        _configuration.Load();
    }

    public void Apply() => Apply(_manager, _configuration);

    public static void Apply(SaveManager manager, SaveDataOverridesConfiguration configuration)
    {
        ArgumentNullException.ThrowIfNull(manager);
        ArgumentNullException.ThrowIfNull(configuration);
        foreach (var (key, value) in configuration.Overrides) manager.Overrides[key] = value;
    }
}
