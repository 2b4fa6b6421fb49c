using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Configurations;

/// <summary>The URLs of the configuration servers. Each ends with "/".</summary>
public class DataServerClientConfiguration : FilterableConfiguration
{
    public const string ConfigFilename = "DataServerClient";

    public static class Keys
    {
        public const string ProductionURL = "ProductionURL";
        public const string DevelopmentURL = "DevelopmentURL";
    }

    public static class Defaults
    {
        public const string ProductionURL = "https://data.velmora.invalid/";
        public const string DevelopmentURL = "https://staging.data.velmora.invalid/";
    }

    string _productionURL = Defaults.ProductionURL, _developmentURL = Defaults.DevelopmentURL;

    public override string Key => ConfigFilename;
    public override bool IsCacheEnabled => false;
    public string ProductionURL => _productionURL;
    public string DevelopmentURL => _developmentURL;

    public override void LoadFromJsonFile(JsonFile file)
    {
        if (!ContainsContent(file)) return;
        IDictionary values = file.Values;
        _productionURL = values.GetValue(Keys.ProductionURL, Defaults.ProductionURL) ?? Defaults.ProductionURL;
        _developmentURL = values.GetValue(Keys.DevelopmentURL, Defaults.DevelopmentURL) ?? Defaults.DevelopmentURL;
    }
}
