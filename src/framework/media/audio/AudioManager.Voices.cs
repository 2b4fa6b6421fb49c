// Plays one spoken clip at a time, in the player's language. Lines that queue go through the voiceover manager.
using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.Audio;

public delegate void VOSFXCompleteDelegate();

public sealed partial class AudioManager
{
    readonly VoicePlayer voice;
    SoundSource? _narratorAudioSource;
    bool _useAddressableVO, _useLocalizedVO;

    /// <summary>Called by StopVOSFX, even if nothing was playing. A Sound that ends by itself does not call it.</summary>
    public VOSFXCompleteDelegate? VOSFXComplete { get; set; }
    public bool UseAddressableVO { get => _useAddressableVO; set => _useAddressableVO = value; }
    public bool UseLocalizedVO { get => _useLocalizedVO; set => _useLocalizedVO = value; }
    public SoundSource? NarratorAudioSource { get => _narratorAudioSource; set => _narratorAudioSource = value; }

    bool CanSpeak => !_isPausedVOSFX && _isVOEnabled;

    public void PlayVOSFX(string path)
    {
        if (!CanSpeak) return;
        if (_useAddressableVO) PlayVOSFX(FindAddressableVO(path, _useLocalizedVO));
        else PlayVOSFX(FindVO(path, _useLocalizedVO));
    }

    public void PlayVOSFX(Sound? audioClip) => PlayVOSFX(audioClip, 1);

    public void PlayVOSFX(Sound? audioClip, float aPercentVolumeAdjustment)
    {
        if (audioClip == null || !CanSpeak) return;
        StopVOSFX(false);
        voice.Speak(audioClip, VOSFXVolume * aPercentVolumeAdjustment);
    }

    public void PlayVOSFX(AddressableAudioClip? audioClip)
    {
        if (audioClip?.Audio is not { } clip || !CanSpeak) return;
        StopVOSFX(false);
        voice.Speak(audioClip, clip, VOSFXVolume);
    }

    public void StopVOSFX(bool fadeOut = false)
    {
        voice.Stop();
        VOSFXComplete?.Invoke();
    }

    public bool IsVOSFXPlaying() => voice.IsPlaying;

    public static Sound? FindVO(string path, bool isLocalized) =>
        (isLocalized ? LoadLocalizedResource<Sound>(DefaultVOPath + "{0}/" + path) : null) ?? Find(DefaultVOPath, path);

    public static AddressableAudioClip FindAddressableVO(string path, bool isLocalized)
    {
        var clip = isLocalized ? LoadLocalizedAddressableVO(DefaultVOPath + "{0}/" + path) : new AddressableAudioClip();
        if (!isLocalized) clip.Load(DefaultVOPath + path);
        if (clip.Audio == null) clip.Load(path);
        return clip;
    }

    public static AddressableAudioClip LoadLocalizedAddressableVO(string pathFormat)
    {
        ArgumentNullException.ThrowIfNull(pathFormat);
        var clip = new AddressableAudioClip();
        foreach (string id in GetFallbackLocaleIdentifiers())
            if (id.Length > 0 && clip.Load(string.Format(CultureInfo.InvariantCulture, pathFormat, id))) break;
        return clip;
    }

    public static T? LoadLocalizedResource<T>(string pathFormat) where T : EngineObject
    {
        ArgumentNullException.ThrowIfNull(pathFormat);
        foreach (string id in GetFallbackLocaleIdentifiers())
            if (id.Length > 0 && Resources.Load<T>(string.Format(CultureInfo.InvariantCulture, pathFormat, id)) is { } found) return found;
        return null;
    }

    /// <summary>Returns the player's language first, then its fallbacks.</summary>
    public static List<string> GetFallbackLocaleIdentifiers()
    {
        var ids = new List<string>();
        if (CoreServices.Get<ILocalizationService>() is not { Locale: { } locale } service) return ids;
        foreach (var it in service.GetFallbacks(locale) ?? [])
            if (it is not null) ids.Add(it.ID);
        return ids;
    }
}
