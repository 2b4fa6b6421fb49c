using Vorel.Core;
using Vorel.Initialization;
using Vorel.Platforms.Applications;
using Vorel.Platforms.Desktop;
using Vorel.Platforms.Distribution;

namespace Vorel.Platforms.Initialization;

public class PlatformsInitializer : ModuleInitializer
{
    public override void InitializeModule()
    {
        CoreServices.Set<IApplicationService>(new DesktopApplicationService());
        CoreServices.Set<IPlatformService>(new DesktopPlatformService());
        CoreServices.Set<IDistributionService>(new GoogleDistributionService());
        OnSuccess();
    }

    public override bool IsModuleInitialized() => CoreServices.Get<IApplicationService>() != null && CoreServices.Get<IPlatformService>() != null;
}
