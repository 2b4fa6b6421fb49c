using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Debugging;
using Vorel.Json;

namespace Vorel.VirtualCurrencies.Configurations;

/// <summary>The values of named products in a currency.</summary>
public class ProductValuationConfiguration : FilterableConfiguration
{
    public const string Filename = "ProductValuationConfiguration";
    public const string DefaultKeyFormat = "{0}_{1}_Value";
    new const string DebugTag = "VirtualCurrencies";
    static readonly string[] s_ignoredKeys = [Metadata.Key, JsonFile.HashKey];

    readonly Dictionary<string, int> _productCurrrencyValues = [];

    public override string Key => "ProductValuation";

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (file == null) return;
        _productCurrrencyValues.Clear();
        foreach (DictionaryEntry entry in file.Values)
        {
            if (entry.Key?.ToString() is not { Length: > 0 } key || s_ignoredKeys.Contains(key)) continue;
            if (Convert.ToString(entry.Value, CultureInfo.InvariantCulture) is not { Length: > 0 } text) continue;
            if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value)) _productCurrrencyValues[key] = value;
            else Devorel.LogExceptionFormat(DebugTag, "Failed to parse currency (Key: \"{0}\", Value: \"{1}\")", key, text);
        }
    }

    public int GetValue<T>(string productID, string keyFormat = DefaultKeyFormat) => GetValue(typeof(T), productID, keyFormat);

    public int GetValue(Type currencyType, string productID, string keyFormat = DefaultKeyFormat) =>
        _productCurrrencyValues.GetValueOrDefault(string.Format(keyFormat, productID, currencyType.Name));
}
