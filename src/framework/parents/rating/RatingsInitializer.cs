using Vorel.Initialization;

namespace Vorel.Ratings.Initialization;

public class RatingsInitializer : ModuleInitializer
{
    public override bool IsModuleInitialized() => !RateThisAppManager.IsInstanceNull;

    public override void InitializeModule()
    {
        RateThisAppManager.PrewarmInstance();
        OnSuccess();
    }
}
