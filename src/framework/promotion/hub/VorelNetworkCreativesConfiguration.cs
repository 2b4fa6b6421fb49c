using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.VorelNetwork;

namespace Vorel.Downloads.Requests.Configurations;

/// <summary>The games that can be promoted, with their names and images.</summary>
public sealed class VorelNetworkCreativesConfiguration : FilterableConfiguration
{
    static readonly OrderedDictionary<string, AppMetadata> m_AppMetadata = [];
    static readonly OrderedDictionary<string, Tier> m_Tiers = [];

    static VorelNetworkCreativesConfiguration() => Statics.OnReset(() =>
    {
        m_AppMetadata.Clear();
        m_Tiers.Clear();
        HubUIAssetPath = DefaultAssetPath;
    });

    const string DefaultAssetPath = "https://house.invalid/VorelNetworkHub/";

    public static string HubUIAssetPath { get; private set; } = DefaultAssetPath;
    public override string Key => "VorelNetworkCreatives";

    public static AppMetadata? GetAppMetadata(string? appName) => appName == null ? null : m_AppMetadata.GetValueOrDefault(appName);
    public static IReadOnlyCollection<AppMetadata> AppNames() => m_AppMetadata.Values;

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (!ContainsContent(file)) return;
        var values = file!.Values;
        HubUIAssetPath = values.GetValue("HubUIAssetPath", DefaultAssetPath) ?? DefaultAssetPath;
        m_AppMetadata.Clear();
        foreach (DictionaryEntry it in values.GetValue<Hashtable>("Tiers") ?? []) m_Tiers[(string)it.Key] = Tier.FromHashTable(it.Value as Hashtable);
        foreach (DictionaryEntry it in values.GetValue<Hashtable>("Creatives") ?? [])
        {
            var game = AppMetadata.FromHashTable(it.Value as Hashtable ?? []);
            game.Name = (string)it.Key;
            m_AppMetadata[game.Name] = game;
        }
    }

    /// <summary>Some countries get videos of a lower resolution.</summary>
    public sealed record Tier(string Resolution, List<string> Countries)
    {
        public static Tier FromHashTable(Hashtable? table) =>
            new(table?.GetValue("Resolution", "") ?? "", [.. (table?["Countries"] as ArrayList ?? []).OfType<string>()]);

        public static void ApplyQualityTier(ConfigURIs uris)
        {
            string resolution = m_Tiers.Values.FirstOrDefault(it => it.Countries.Contains(DataServerClient.ClientCountryCode))?.Resolution ?? "";
            if (resolution == "") return;
            foreach (var it in uris.Creatives)
                if (it.URI?.Split('_', '.') is [.., { Length: > 0 } oldResolution, _]) it.URI = it.URI.Replace(oldResolution, resolution, StringComparison.Ordinal);
        }
    }

    public sealed class AppMetadata
    {
        public ConfigURIs? ImageURIInfo, VideoURIInfo, IconURIInfo;
        public string? Brand, LegacyVideoURI, StoreKey, EndCardText;
        public string Name = "", AppNameLine1 = "", AppNameLine2 = "", Url = "";
        public bool CheckUserInterest, HideVorelBranding;

        public string IconURI => IconURIInfo?.WeightSelectedURI ?? "";
        public string ImageURI => ImageURIInfo?.WeightSelectedURI ?? "";
        public string VideoURI => VideoURIInfo?.WeightSelectedURI ?? "";

        /// <summary>Picks another creative at random.</summary>
        public static ConfigURIs? SetWeightSelectedURI(ConfigURIs? uris)
        {
            uris?.CalculateWeightedCreative();
            return uris;
        }

        public static AppMetadata FromHashTable(Hashtable table)
        {
            var metadata = new AppMetadata
            {
                Brand = table["Brand"] as string, StoreKey = table["StoreKey"] as string, EndCardText = table["EndCardText"] as string,
                AppNameLine1 = table.GetValue("AppNameLine1", "") ?? "",
                AppNameLine2 = table.GetValue("AppNameLine2", "") ?? "", Url = table.GetValue("Url", "") ?? "",
                CheckUserInterest = table.GetValue("CheckUserInterest", false), HideVorelBranding = table.GetValue("HideVorelBranding", false),
                IconURIInfo = Read("IconURI"), ImageURIInfo = Read("ImageURI"), VideoURIInfo = Read("VideoURI"),
            };
            if (metadata.VideoURIInfo != null) Tier.ApplyQualityTier(metadata.VideoURIInfo);
            return metadata;

            ConfigURIs? Read(string key) => table[key] is ArrayList list ? ConfigURIs.FromArrayList(list) : null;
        }
    }
}
