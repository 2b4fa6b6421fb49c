using Vorel.Configurations.Saving;
using Vorel.Initialization;
using Vorel.Saving;

namespace Vorel.Configurations;

/// <summary>Identifies the application to the data server, or turns requests off.</summary>
public class ConfigurationsSettings : ModuleSettings
{
    [Stored] public string _brandName = "";
    [Stored] public string _appName = "";
    [Stored] public bool _isOffline;

    public string BrandName => _brandName;
    public string AppName => _appName;
    public bool IsOffline => _isOffline;
    public bool HasAppKeys => _brandName.Length > 0 && _appName.Length > 0;
}

public class ConfigurationsInitializer : ModuleInitializer<ConfigurationsSettings>
{
    public override void InitializeModule()
    {
        if (Settings is not { HasAppKeys: true } settings)
        {
            Log.Error("DataServerClient: No app keys for the current platform exist. " +
                      "Please set the app keys for the current platform in the ConfigurationsSettings asset.");
            OnFailure();
            return;
        }
        DataServerClient.IsOffline = settings.IsOffline;
        DataServerClient.Instance.Initialize(settings, "", DataServerCallbackMode.Single);
        ConfigurationManager.Instance.Initialize();
        new SaveDataOverrides(SaveManager.Instance).Apply();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => !DataServerClient.IsInstanceNull && !ConfigurationManager.IsInstanceNull;
}
