using Vorel.Initialization;

namespace Vorel.Audio.Initialization;

public class AudioInitializer : ModuleInitializer<AudioSettings>
{
    /// <summary>Sets only the flags. Later muting goes through the manager's own methods.</summary>
    public override void InitializeModule()
    {
        var manager = AudioManager.Instance;
        var settings = Settings!;
        manager.IsMusicMuted = !settings.IsMusicEnabled;
        manager.IsSFXMuted = !settings.IsSoundEffectsEnabled;
        manager.IsVOEnabled = settings.IsVoiceoversEnabled;
        manager.UseLocalizedVO = settings.IsVoiceoverLocalized;
        manager.UseAddressableVO = settings.IsVoiceOverAddressable;
        manager.Node.GetOrAdd<AudioManagerPauseHandler>();
        OnSuccess();
    }

    public override bool IsModuleInitialized() => !AudioManager.IsInstanceNull;
}
