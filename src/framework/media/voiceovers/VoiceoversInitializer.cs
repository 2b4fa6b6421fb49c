using Vorel.Audio.Voiceovers.Assets;
using Vorel.Initialization;

namespace Vorel.Audio.Voiceovers;

public class VoiceoversSettings : ModuleSettings
{
    [Stored] public AssetBundleSettings _assetBundleSettings = new();
    [Stored] public bool _isAudioEnabled = true;

    public AssetBundleSettings AssetBundleSettings => _assetBundleSettings;
    public bool IsAudioEnabled => _isAudioEnabled;
}

public class VoiceoversInitializer : ModuleInitializer<VoiceoversSettings>
{
    public override void InitializeModule()
    {
        VoiceoverManager.Instance.IsEnabled = Settings!.IsAudioEnabled;
        OnSuccess();
    }

    public override bool IsModuleInitialized() => !VoiceoverManager.IsInstanceNull;
}

/// <summary>Plays a line when a button or an animation calls it.</summary>
public class VoiceoverBehaviour : Component
{
    [Stored] public VoiceoverResource? _voiceover;

    public void Play()
    {
        if (_voiceover != null) VoiceoverManager.Current?.Play(_voiceover);
    }
}
