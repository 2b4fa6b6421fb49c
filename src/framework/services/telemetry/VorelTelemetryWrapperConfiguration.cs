using Vorel.Analytics.Services;
using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Analytics.Configurations;

/// <summary>What is reported, to which services, and what testers can see of it.</summary>
public class VorelTelemetryWrapperConfiguration : FilterableConfiguration
{
    public static class Keys
    {
        public const string IsConsoleEnabled = "ShowConsoleWindow";
        public const string IsServiceDebuggingEnabled = "EnableServiceDebug";
        public const string IsServiceLoggingEnabled = "EnableServiceLogging";
        public const string IsSearchAdAttributesEnabled = "EnableSearchAdsAttributes";
        public const string AppNameLocalizationKey = "AppTitleLocalizationKey";
        public const string EmailRecipient = "EmailRecipient";
        public const string TimerCutoff = "TimerCutoff";
        public const string ListOfServices = "ListOfServices";
        public const string PackagesUserProperties = "ModulesUserProperties";
    }

    public static class Defaults
    {
        public const string AppNameLocalizationKey = "APP_TITLE";
        public const string EmailRecipient = "telemetry@velmora.invalid";
        public const int TimerCutoff = 60 * 24 * 60 * 60;                                 // 60 days in seconds

        public static readonly IReadOnlyList<string> PackagesUserProperties =
        [
            "com.vorel.age-gates", "com.vorel.analytics.amplitude", "com.amplitude.sdk", "com.vorel.settings", "com.vorel.analytics",
            "com.vorel.ab-testing", "com.vorel.vorelnetwork", "com.vorel.configurations", "com.vorel.ratings",
        ];
    }

    public override string Key => "Telemetry";

    public bool IsConsoleEnabled { get; set; }
    public bool IsEventNameCollectionEnabled { get; set; }                                // set only by code
    public bool IsServiceDebuggingEnabled { get; set; }
    public bool IsServiceLoggingEnabled { get; set; }
    public bool IsSearchAdAttributesEnabled { get; set; }
    public string? AppNameLocalizationKey { get; set; }
    public string? EmailRecipient { get; set; }
    public int TimerCutoff { get; set; }
    public ArrayList? ListOfServices { get; set; }

    /// <summary>Modules whose versions are reported as user properties.</summary>
    public List<string> PackagesUserProperties { get; private set; } = [.. Defaults.PackagesUserProperties];

    /// <summary>All services are active if there is no list of services, and none if the list is empty.</summary>
    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (file?.Values is not { } values) return;
        IsConsoleEnabled = values.GetValue(Keys.IsConsoleEnabled, false);
        IsServiceDebuggingEnabled = values.GetValue(Keys.IsServiceDebuggingEnabled, false);
        IsServiceLoggingEnabled = values.GetValue(Keys.IsServiceLoggingEnabled, false);
        IsSearchAdAttributesEnabled = values.GetValue(Keys.IsSearchAdAttributesEnabled, false);
        AppNameLocalizationKey = values.GetValue(Keys.AppNameLocalizationKey, Defaults.AppNameLocalizationKey);
        EmailRecipient = values.GetValue(Keys.EmailRecipient, Defaults.EmailRecipient);
        TimerCutoff = values.GetValue(Keys.TimerCutoff, Defaults.TimerCutoff);
        ListOfServices = values.GetValue<ArrayList>(Keys.ListOfServices) ?? [];
        TelemetryServiceManager.UpdateActiveServices(ListOfServices, !values.ContainsKey(Keys.ListOfServices));
        if (values.GetValue<ArrayList>(Keys.PackagesUserProperties) is { } additionalPackages)
            PackagesUserProperties = [.. Defaults.PackagesUserProperties, .. additionalPackages.OfType<string>()];
        IsEventNameCollectionEnabled = false;
    }
}
