using Vorel.Configurations.Filtering;
using Vorel.Json;

namespace Vorel.Localization.Configurations;

/// <summary>Texts that replace the built-in ones, by locale and key.</summary>
public class OverridesConfiguration : FilterableConfiguration
{
    public static class Keys
    {
        public const string DefaultEntry = "en";
    }

    public static class Defaults
    {
        public static readonly IReadOnlyDictionary<string, string> DefaultEntry = new Dictionary<string, string>();
    }

    Dictionary<string, Dictionary<string, string>?>? _content;

    public override string Key => "LocalizationOverrides";

    public Dictionary<string, string>? Get(string localeID)
    {
        ArgumentNullException.ThrowIfNull(localeID);
        return _content?.GetValueOrDefault(localeID);
    }

    public override void LoadFromJsonFile(JsonFile configuration)
    {
        var values = new JsonTable(configuration.Values);
        values.Remove(JsonFile.HashKey);
        _content = JsonUtility.Read<Dictionary<string, Dictionary<string, string>?>>(Key, values.ToJson());
    }
}
