using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.VorelNetwork;

/// <summary>Addresses of the ad network's images and server.</summary>
public sealed class VorelNetworkConfiguration : FilterableConfiguration
{
    public static class Keys
    {
        public const string Enabled = "Enabled", ProviderToken = "ProviderToken", BaseURI = "BaseURI", ResumeLaunchInterval = "ResumeLaunchInterval",
            BaseAPIProdURL = "BaseAPIProdURL", BaseAPIDevURL = "BaseAPIDevURL", ProdAPIKey = "ProdAPIKey", PackageIdMap = "PackageIdMap";
    }

    public static class Defaults
    {
        public const string ProviderToken = "000000", BaseURI = "https://house.invalid/prod/{0}",
            APIURL = "https://api.house.invalid/live/v1/google-get-user-properties";
        public const double ResumeLaunchInterval = 3600;
    }

    string prodApi = "", devApi = "";

    public override string Key => "VorelNetwork";
    public bool Enabled { get; private set; }
    public string ProviderToken { get; private set; } = "";
    public string BaseUri { get; private set; } = "";
    public double ResumeLaunchInterval { get; private set; }
    public string APIKey { get; private set; } = "";
    public string BaseApiUrl => IsDeviceAuthenticated() ? devApi : prodApi;
    public static string CampaignTokenPrefix => string.Create(CultureInfo.InvariantCulture, $"VN_{VorelNetworkInitializer.ProjectId}");
    public static OrderedDictionary<string, string> PackageIdMap => AppsQueryInterop.PackageTable;

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (!ContainsContent(file)) return;
        var values = file!.Values;
        Enabled = values.GetValue(Keys.Enabled, true);
        ProviderToken = values.GetValue(Keys.ProviderToken, Defaults.ProviderToken) ?? "";
        BaseUri = values.GetValue(Keys.BaseURI, Defaults.BaseURI) ?? "";
        ResumeLaunchInterval = values.GetValue(Keys.ResumeLaunchInterval, Defaults.ResumeLaunchInterval);
        prodApi = values.GetValue(Keys.BaseAPIProdURL, Defaults.APIURL) ?? "";
        devApi = values.GetValue(Keys.BaseAPIDevURL, Defaults.APIURL) ?? "";
        APIKey = values.GetValue(Keys.ProdAPIKey, "") ?? "";
        foreach (DictionaryEntry it in values.GetValue<Hashtable>(Keys.PackageIdMap) ?? [])
            if (it is { Key: string { Length: > 0 } package, Value: string { Length: > 0 } app }) PackageIdMap[package] = app;
    }
}

/// <summary>Images of one kind for one game. Picks one at random, by weight.</summary>
public sealed class ConfigURIs
{
    public sealed class CreativeInfo
    {
        public string? URI;
        public float Weight;
    }

    public CreativeInfo[] Creatives { get; internal set; } = [];
    public string WeightSelectedURI { get; private set; } = "";

    public static ConfigURIs FromArrayList(ArrayList list) => new() { Creatives = [.. list.Cast<object?>().Select(it => FromHashtable(it as Hashtable))] };

    public static CreativeInfo FromHashtable(Hashtable? table) => new() { URI = table?["URI"] as string, Weight = table?.GetValue("Weight", 100) ?? 100 };

    public void CalculateWeightedCreative()
    {
        if (GetRandomWeightedIndex() is { } drawn) WeightSelectedURI = drawn.URI ?? "";
    }

    public CreativeInfo? GetRandomWeightedIndex()
    {
        float sum = Creatives.Sum(it => it.Weight), draw = Rng.Value, total = 0;
        if (sum <= 0) return null;
        foreach (var it in Creatives)
        {
            total += it.Weight / sum;
            if (draw <= total) return it;
        }
        return Creatives[^1];                                       // reached only through rounding errors
    }
}
