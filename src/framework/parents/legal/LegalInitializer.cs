using Vorel.Initialization;

namespace Vorel.Legal.Initialization;

public class LegalInitializer : ModuleInitializer
{
    public override bool IsModuleInitialized() => true;

    public override void InitializeModule()
    {
        LegalRequirementsManager.Initialize();
        OnSuccess();
    }
}
