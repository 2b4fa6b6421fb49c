using Vorel.Analytics.Configurations;
using Vorel.Analytics.iOS;
using Vorel.Configurations;
using Vorel.Configurations.Analytics;
using Vorel.Initialization;

namespace Vorel.Analytics.Configurations
{
    /// <summary>Lets configurations report the source of their content.</summary>
    public class ConfigurationsUserProperties : IUserProperties
    {
        public string this[string key] { set => VorelTelemetry.SetUserProperty(key, value); }
    }
}

namespace Vorel.Analytics.Initialization
{
    public class AnalyticsSettings : ModuleSettings
    {
        [Stored] public bool _isSearchAdAttributionEnabled = true;
        [Stored] public string _telemetryConsolePrefabPath = "Prefabs/TelemetryConsole";

        public bool IsSearchAdAttributionEnabled => _isSearchAdAttributionEnabled;
        public string TelemetryConsolePrefabPath => _telemetryConsolePrefabPath;
        public bool IsTelemetryConsoleEnabled => false;
    }

    public class AnalyticsInitializer : ModuleInitializer<AnalyticsSettings>
    {
        public override bool IsModuleInitialized() => true;

        public override void InitializeModule()
        {
            DynamicConfiguration.UserProperties = new ConfigurationsUserProperties();
            VorelTelemetry.Initialize();
            if (Settings is { IsSearchAdAttributionEnabled: true }) SearchAdAttributionDetailsListener.PrewarmInstance();
            OnSuccess();
        }
    }
}
