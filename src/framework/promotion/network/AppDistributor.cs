using Vorel.Analytics;
using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.VorelNetwork;

/// <summary>Opens the store pages of other games and passes on where the player came from.</summary>
public interface IAppDistributor
{
    void OpenProductPage(string appIdentifier, IDictionary<string, object> parameters);
    void OpenPreloadedProductPage(string appIdentifier, IDictionary<string, object> parameters);
    void PreloadProductPage(string appIdentifier, IDictionary<string, object> parameters);
    bool StoreViewActive { get; }
    event Action<bool>? StoreViewOpened;
}

public abstract class AppDistributor : IAppDistributor
{
    static Action<bool>? s_storeViewOpened;
    static AppDistributor() => Statics.OnReset(() => s_storeViewOpened = null);

    public event Action<bool>? StoreViewOpened { add => s_storeViewOpened += value; remove => s_storeViewOpened -= value; }
    public virtual bool StoreViewActive => false;

    public abstract void OpenProductPage(string appIdentifier, IDictionary<string, object> parameters);
    public abstract void OpenPreloadedProductPage(string appIdentifier, IDictionary<string, object> parameters);
    public abstract void PreloadProductPage(string appIdentifier, IDictionary<string, object> parameters);
    public static void OpenUrl(string url) => HouseNetwork.Open(url);

    /// <summary>Escapes values, so that none can add another parameter.</summary>
    protected static string Escape(object? value) => Uri.EscapeDataString(Convert.ToString(value, CultureInfo.InvariantCulture) ?? "");
}

public sealed class GooglePlay : AppDistributor
{
    public override void OpenProductPage(string appIdentifier, IDictionary<string, object> parameters)
    {
        ArgumentNullException.ThrowIfNull(appIdentifier);
        ArgumentNullException.ThrowIfNull(parameters);
        string link = $"{VorelNetworkInitializer.StoreAddress}/store/apps/details?id={Escape(appIdentifier)}"
            + $"&utm_campaign={Escape(parameters["utm_campaign"])}&utm_medium={Escape(parameters["utm_medium"])}&utm_source={Escape(parameters["utm_source"])}";
        VorelTelemetry.LogDebug("DEBUG", new() { ["url"] = link });
        VorelNetworkNativeUtilities.OpenGoogleStore(link);
    }

    public override void OpenPreloadedProductPage(string appIdentifier, IDictionary<string, object> parameters) => OpenProductPage(appIdentifier, parameters);
    public override void PreloadProductPage(string appIdentifier, IDictionary<string, object> parameters) { }       // browsers preload nothing
}

/// <summary>For a store with its own URI scheme, which desktops cannot open.</summary>
public sealed class AmazonAppStore : AppDistributor
{
    public override void OpenProductPage(string appIdentifier, IDictionary<string, object> parameters)
    {
        ArgumentNullException.ThrowIfNull(appIdentifier);
        VorelNetworkNativeUtilities.OpenAmazonStore($"amzn://apps/android?p={Escape(appIdentifier)}");
    }

    public override void OpenPreloadedProductPage(string appIdentifier, IDictionary<string, object> parameters) => OpenProductPage(appIdentifier, parameters);
    public override void PreloadProductPage(string appIdentifier, IDictionary<string, object> parameters) { }
}

public sealed class AppleAppStore : AppDistributor
{
    public override void OpenProductPage(string appIdentifier, IDictionary<string, object> parameters)
    {
        PreloadProductPage(appIdentifier, parameters);
        OpenUrl($"{VorelNetworkInitializer.StoreAddress}/app/id{Escape(parameters["id"])}");
    }

    public override void OpenPreloadedProductPage(string appIdentifier, IDictionary<string, object> parameters) => OpenProductPage(appIdentifier, parameters);

    public override void PreloadProductPage(string appIdentifier, IDictionary<string, object> parameters)
    {
        ArgumentNullException.ThrowIfNull(parameters);
        parameters["mt"] = "8";
        parameters["pt"] = VorelNetworkService.Configuration?.ProviderToken ?? "";
    }
}

/// <summary>Excludes brands in some countries.</summary>
public sealed class VorelNetworkDistributionConfiguration : FilterableConfiguration
{
    Dictionary<string, string?>? m_AppBrands;
    Dictionary<string, HashSet<string>>? m_BrandBlocked;

    public override string Key => "VorelNetworkDistribution";
    public event Action<DynamicConfiguration>? OnDataServerError;

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (!ContainsContent(file)) return;
        var values = file!.Values;
        if (values.GetValue<Hashtable>("APP_BRANDS") is { } brands)
        {
            m_AppBrands = [];
            foreach (DictionaryEntry it in brands) m_AppBrands[(string)it.Key] = it.Value as string;
        }
        if (values.GetValue<Hashtable>("BRAND_BLOCKED") is not { } blocked) return;
        m_BrandBlocked = [];
        foreach (DictionaryEntry it in blocked) m_BrandBlocked[(string)it.Key] = [.. (it.Value as ArrayList ?? []).OfType<string>()];
    }

    public bool IsAppAvailable(string appCode, string countryCode) => m_AppBrands?.GetValueOrDefault(appCode) is not { Length: > 0 } brand
        || m_BrandBlocked?.GetValueOrDefault(brand)?.Contains(countryCode) != true;

    public override void OnServerResponseError(DataServerRequest request)
    {
        base.OnServerResponseError(request);
        OnDataServerError?.Invoke(this);
    }
}

public static class VorelNetworkDistributionUtility
{
    static VorelNetworkDistributionConfiguration? m_DistributionConfiguration;
    static VorelNetworkDistributionUtility() => Statics.OnReset(() => m_DistributionConfiguration = null);

    /// <summary>The callback is invoked after any response, including errors.</summary>
    public static void LoadConfiguration(Action<DynamicConfiguration> callback)
    {
        if (m_DistributionConfiguration is { Exists: true }) return;
        m_DistributionConfiguration = DynamicConfiguration.Create<VorelNetworkDistributionConfiguration>();
        m_DistributionConfiguration.ServerResponseReceived += callback;
        m_DistributionConfiguration.OnDataServerError += callback;
        m_DistributionConfiguration.Load();
    }

    public static bool IsAppAvailable(string appCode) => m_DistributionConfiguration?.IsAppAvailable(appCode, DataServerClient.ClientCountryCode) ?? true;
}
