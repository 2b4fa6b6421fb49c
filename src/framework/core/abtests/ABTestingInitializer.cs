using Vorel.Initialization;

namespace Vorel.ABTesting.Initialization;

public class ABTestingInitializer : ModuleInitializer
{
    public override void InitializeModule()
    {
        ABTest.Initialize();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => ABTest.IsInitialized;
}
