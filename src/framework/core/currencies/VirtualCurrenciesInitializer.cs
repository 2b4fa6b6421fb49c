using Vorel.Initialization;

namespace Vorel.VirtualCurrencies.Initialization;

public class VirtualCurrenciesInitializer : ModuleInitializer
{
    public override void InitializeModule()
    {
        ProductExchange.Initialize();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => true;
}
