using Vorel.Initialization;

namespace Vorel.Audio.Initialization;

public class AudioSettings : ModuleSettings
{
    [Stored] public bool _isMusicEnabled = true, _isNativeAudioEnabled = true, _isSoundEffectsEnabled = true;
    [Stored] public bool _isVoiceoversEnabled = true, _isVoiceoverLocalized = true, _isVoiceOverAddressable;

    public bool IsMusicEnabled => _isMusicEnabled;
    public bool IsNativeAudioEnabled => _isNativeAudioEnabled;
    public bool IsSoundEffectsEnabled => _isSoundEffectsEnabled;
    public bool IsVoiceoversEnabled => _isVoiceoversEnabled;
    public bool IsVoiceoverLocalized => _isVoiceoverLocalized;
    public bool IsVoiceOverAddressable => _isVoiceOverAddressable;
}
