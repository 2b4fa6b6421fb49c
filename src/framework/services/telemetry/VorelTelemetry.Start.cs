using Vorel.Analytics.Configurations;
using Vorel.Analytics.GooglePlay;
using Vorel.Analytics.Services;
using Vorel.Configurations;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Projects;
using Vorel.Saving;

namespace Vorel.Analytics;

public static partial class VorelTelemetry
{
    const string PackageKey = "PACKAGE", CloudEnabledKey = "ICLOUD_ENABLED";

    static VorelTelemetryWrapperConfiguration? s_configuration;
    static bool s_isInitialized;
    static Action<string>? s_attributionTokenReceived;
    static GooglePlayTelemetry? s_googlePlay;

    /// <summary>Loaded on first use.</summary>
    public static VorelTelemetryWrapperConfiguration Configuration
    {
        get
        {
            if (s_configuration is null)
            {
                s_configuration = DynamicConfiguration.Create<VorelTelemetryWrapperConfiguration>();
                s_configuration.Load();
            }
            return s_configuration;
        }
    }

    public static string? AppName => Configuration?.AppNameLocalizationKey is { } key ? CoreServices.Get<ILocalizationService>()?.GetText(key, null) : null;
    public static string? EmailRecipient => Configuration?.EmailRecipient;
    public static bool IsConsoleEnabled => Configuration?.IsConsoleEnabled ?? false;
    public static bool IsSearchAdAttributesEnabled => Configuration?.IsSearchAdAttributesEnabled ?? false;
    public static int TimerCutoffThreshold => Configuration?.TimerCutoff ?? int.MaxValue;

    /// <summary>Raised with a token that tells which ad led to the installation. Adding a callback twice has no effect.</summary>
    public static event Action<string> OnAttributionTokenReceived
    {
        add => s_attributionTokenReceived = s_attributionTokenReceived - value + value;
        remove => s_attributionTokenReceived -= value;
    }

    public static void AttributionTokenReceived(string token) => s_attributionTokenReceived?.Invoke(token);

    /// <summary>Called at startup, and again whenever the configuration changes.</summary>
    public static void Initialize()
    {
        if (!s_isInitialized)
        {
            s_isInitialized = true;
            CoreServices.Set<IEventService>(new EventService());
            DataServerClient.LocaleUpdated += OnDataServerClientLocaleUpdated;
            OnDataServerClientLocaleUpdated(DataServerClient.Locale);
            if (CoreServices.Get<ILocalizationService>() is { } texts)
            {
                texts.LocaleUpdated -= OnLocaleUpdated;
                texts.LocaleUpdated += OnLocaleUpdated;
            }
            Configuration.Updated -= OnConfigurationUpdated;
            Configuration.Updated += OnConfigurationUpdated;
            LoadNames();
            (s_googlePlay ??= new()).LogInstallReferrerDetails();
            SetUserProperty(CloudEnabledKey, SaveManager.Instance.IsCloudEnabled.ToString());
        }
        SetPackageVersions();
    }

    static void OnDataServerClientLocaleUpdated(DataServerClientLocale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        SetUserProperty("DATA_SERVER_COUNTRY", locale.CountryCode);
        SetUserProperty("DATA_SERVER_REGION", locale.RegionCode);
    }

    static void OnLocaleUpdated(Locale locale) => TelemetryServiceManager.UpdateUserProperties();
    static void OnConfigurationUpdated(DynamicConfiguration configuration) => Initialize();

    static void SetPackageVersions()
    {
        foreach (string id in Configuration.PackagesUserProperties)
        {
            if (string.IsNullOrEmpty(id) || ProjectMetadata.Instance?.GetModuleMetadata(id) is not { } module) continue;
            string version = module.Version?.ToString() ?? "", sdk = module.SdkVersion?.ToString() ?? "";
            string value = sdk.Length > 0 ? $"{sdk}_{version}" : version;
            if (value.Length > 0 && module.Name.Length > 0) SetUserProperty($"{PackageKey}_{module.Name}", value);
        }
    }
}
