using Vorel.Initialization;

namespace Vorel.Saving.Initialization;

/// <summary>Opens the save store at startup.</summary>
public class SavingInitializer : ModuleInitializer
{
    public override void InitializeModule()
    {
        SaveManager.Instance.Load();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => !SaveManager.IsInstanceNull;
}
