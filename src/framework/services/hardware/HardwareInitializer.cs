using Vorel.Core;
using Vorel.Hardware.Services;
using Vorel.Initialization;
using Vorel.Permissions;

namespace Vorel.Hardware.Initialization;

public class HardwareInitializer : ModuleInitializer
{
    public override void InitializeModule()
    {
        CoreServices.Set<IHardwareService>(CreateService(CoreServices.Get<IPermissionsService>()!));
        OnSuccess();
    }

    public override bool IsModuleInitialized() => CoreServices.Get<IHardwareService>() != null;
    public static IHardwareService CreateService(IPermissionsService permissions) => new HardwareService(permissions);
}
