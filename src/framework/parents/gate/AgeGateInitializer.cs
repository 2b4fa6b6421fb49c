using Vorel.AgeGates.Configurations;
using Vorel.Configurations;
using Vorel.UI.Initialization;

namespace Vorel.AgeGates.Initialization;

public static class AgeGateInitializer
{
    public const string OverrideConfigPath = "DynamicConfigs/AgeGate";

    static AgeGateInitializer() => Statics.OnReset(() => (Configuration, ConfigurationUpdated) = (null, null));

    public static AgeGateConfiguration? Configuration { get; private set; }
    public static event Action<AgeGateConfiguration?>? ConfigurationUpdated;

    [Startup(StartupPhase.BeforeFirstScene)]
    public static void OnApplicationLaunch()
    {
        Configuration = Load<AgeGateConfiguration>(OverrideConfigPath);
        Configuration.Updated += OnConfigurationUpdated;
    }

    public static T Load<T>(string path) where T : DynamicConfiguration, new() => VUIInitializer.Load<T>(path);

    static void OnConfigurationUpdated(DynamicConfiguration config) => ConfigurationUpdated?.Invoke(config as AgeGateConfiguration);
}
