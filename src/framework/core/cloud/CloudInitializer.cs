using Vorel.Core;
using Vorel.Initialization;

namespace Vorel.Saving.Cloud;

public class CloudInitializer : ModuleInitializer<CloudSettings>
{
    public override void InitializeModule()
    {
        var saving = new CloudSaving();
        saving.Initialize(() =>
        {
            CoreServices.Set<ICloudSaving>(saving);
            OnSuccess();
        }, OnFailure);
    }

    public override bool IsModuleInitialized() => false;
}
