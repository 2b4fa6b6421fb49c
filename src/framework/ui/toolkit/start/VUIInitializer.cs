using Vorel.Configurations;
using Vorel.Initialization;
using Vorel.UI.Configurations;

namespace Vorel.UI.Initialization;

public static class VUIInitializer
{
    public const string OverrideConfigPath = "DynamicConfigs/VorelUI";

    static VorelUIConfiguration? s_configuration;

    static VUIInitializer() => Statics.OnReset(() => (s_configuration, ConfigurationUpdated) = (null, null));

    public static VorelUIConfiguration? Configuration => s_configuration;
    public static event Action<VorelUIConfiguration?>? ConfigurationUpdated;

    [Startup(StartupPhase.BeforeFirstScene)]
    public static void OnApplicationLaunch() => LaunchActions();

    static void LaunchActions()
    {
        s_configuration = Load<VorelUIConfiguration>(OverrideConfigPath);
        if (s_configuration is { Exists: true }) s_configuration.Updated += OnConfigurationUpdated;
    }

    static void OnConfigurationUpdated(DynamicConfiguration configuration) => ConfigurationUpdated?.Invoke(configuration as VorelUIConfiguration);

    public static T Load<T>(string overrideResourcePath) where T : DynamicConfiguration, new()
    {
        var configuration = Resources.Load<T>(overrideResourcePath);
        string name = configuration == null ? typeof(T).Name : Path.GetFileNameWithoutExtension(overrideResourcePath);
        configuration ??= DataAsset.Make<T>();
        configuration.Name = name;
        configuration.Load();
        return configuration;
    }
}

public class VUIModuleSettings : ModuleSettings
{
    [Stored] public Node? _defaultEventSystemPrefab;
    public Node? DefaultEventSystemPrefab => _defaultEventSystemPrefab;
}

/// <summary>Creates the event system used while no view has its own.</summary>
public class VUIModuleInitializer : ModuleInitializer<VUIModuleSettings>
{
    IInputSystemController? _defaultEventSystemController;

    public override bool IsModuleInitialized() => true;

    public override void InitializeModule()
    {
        if (Settings?.DefaultEventSystemPrefab is { Exists: true } template)
        {
            var system = EngineObject.Copy(template);
            system.Persist();
            _defaultEventSystemController = system.Get<IInputSystemController>();
            InputSystemHandler.RegisterDefaultSystem(_defaultEventSystemController);
        }
        OnSuccess();
    }
}
