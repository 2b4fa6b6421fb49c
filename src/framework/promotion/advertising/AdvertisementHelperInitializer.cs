using Vorel.Initialization;

namespace Vorel.Advertising.Initialization;

public sealed class AdvertisementHelperSettings : ModuleSettings;

/// <summary>Initializes <see cref="AdvertisementHelper"/>, then the ad networks.</summary>
public sealed class AdvertisementHelperInitializer : ModuleInitializer<AdvertisementHelperSettings>
{
    [Stored] public ModuleInitializer?[] _adServices = [];

    public override void InitializeModule()
    {
        AdvertisementHelper.Initialize();
        foreach (var service in _adServices) service?.Initialize();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => AdvertisementHelper.Initialized;
}
