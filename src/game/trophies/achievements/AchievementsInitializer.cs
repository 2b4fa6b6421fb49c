using Vorel.Initialization;

namespace Vorel.Achievements.Initialization;

public sealed class AchievementsSettings : ModuleSettings
{
    [Stored] public bool _isEncryptionEnabled;
    public bool IsEncryptionEnabled => _isEncryptionEnabled;
}

public sealed class AchievementsInitializer : ModuleInitializer<AchievementsSettings>
{
    public override void InitializeModule()
    {
        AchievementManager.UseEncryptionSaving = Settings!.IsEncryptionEnabled;
        if (AchievementManager.Instance is not null) OnSuccess();
        else OnFailure();
    }

    public override bool IsModuleInitialized() => !AchievementManager.IsInstanceNull;
}
