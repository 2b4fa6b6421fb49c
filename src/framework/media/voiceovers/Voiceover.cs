namespace Vorel.Audio.Voiceovers.Assets;

/// <summary>A clip from the resources, in the player's language if there is one.</summary>
public class Voiceover : VoiceoverResource
{
    public const string AudioclipPathFormat = "Audio/VO/{0}", LocalizedAudioclipPathFormat = "Audio/VO/{0}/{1}";

    [Stored] public string? _audioClipName;                                               // empty: the name of the asset
    [Stored] public bool _isLocalized = true;
    public string? LocalizationKey;                                                       // the language of the loaded clip
    public Sound? _audioClip, LocalizedAudioClip;

    public string? AudioClipName { get => _audioClipName; set => _audioClipName = value; }
    public bool IsLocalized { get => _isLocalized; set => _isLocalized = value; }

    public override Sound? GetAudioClip()
    {
        if (string.IsNullOrEmpty(_audioClipName)) _audioClipName = Name;
        if (_audioClip != null) return _audioClip;
        try
        {
            if (_isLocalized)
            {
                var locales = GetFallbackLocaleIdentifiers();
                if (LocalizationKey == null || locales.FirstOrDefault() != LocalizationKey)          // the player's language may have changed since
                    LocalizedAudioClip = GetLocalizedAudioClip(_audioClipName, locales, true);
                if (!string.IsNullOrEmpty(LocaleOverride))
                    LocalizedAudioClip = GetLocalizedAudioClip(_audioClipName, LocaleOverride, true) ?? LocalizedAudioClip;
            }
            if (LocalizedAudioClip != null) return LocalizedAudioClip;
            _audioClip = Resources.Load<Sound>(string.Format(CultureInfo.InvariantCulture, AudioclipPathFormat, _audioClipName));
        }
        catch (Exception error)
        {
            Log.Error($"Exception encountered: {error.Message}.\nStack Trace:\n{error.StackTrace}");
        }
        return _audioClip;
    }

    public void SetAudioClip(Sound? clip)
    {
        _audioClip = clip;
        if (clip != null) _audioClipName = clip.Name;
    }

    public Sound? GetLocalizedAudioClip(string voiceoverName) => GetLocalizedAudioClip(voiceoverName, GetFallbackLocaleIdentifiers(), false);

    public Sound? GetLocalizedAudioClip(string voiceoverName, string fallback, bool setLocalizationKey) =>
        GetLocalizedAudioClip(voiceoverName, [fallback], setLocalizationKey);

    public Sound? GetLocalizedAudioClip(string voiceoverName, IEnumerable<string> fallbacks, bool setLocalizationKey)
    {
        if (!_isLocalized) return null;
        foreach (string id in fallbacks)
        {
            if (Resources.Load<Sound>(string.Format(CultureInfo.InvariantCulture, LocalizedAudioclipPathFormat, id, voiceoverName)) is not { } clip) continue;
            if (setLocalizationKey) LocalizationKey = id;
            return clip;
        }
        return null;
    }

    public static List<string> GetFallbackLocaleIdentifiers() => AudioManager.GetFallbackLocaleIdentifiers();

    public override void OnStarted() { }
    public override void OnEnded() => Unload();
    protected override void OnDestroyed() => Unload();

    void Unload()
    {
        if (_audioClip != null) Resources.Unload(_audioClip);
    }

    public override bool Equals(object? obj) => obj is Voiceover other && base.Equals(obj) && IsLocalized == other.IsLocalized;
    public override int GetHashCode() => CombineHash(base.GetHashCode(), IsLocalized.GetHashCode());
}
