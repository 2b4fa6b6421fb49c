using Vorel.Addressables;
using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.Audio.Voiceovers.Assets;

/// <summary>A clip from the addressable assets.</summary>
public class AddressableVoiceover : VoiceoverResource
{
    public const string AudioClipPathFormat = "Audio/VO/{0}";
    const string LocalizedFormat = "Audio/VO/{0}/{1}";

    public Sound? _audioClip;
    [Stored] public bool _isLocalized = true;
    public string _audioClipPath = "";                                                    // the key of the loaded clip
    [Stored] public string? _audioClipName;
    public string? _localeID;

    public bool IsLocalized => _isLocalized;
    public string AudioClipPath { get => _audioClipPath; set => _audioClipPath = value; }
    public string? AudioClipName { get => _audioClipName; set => _audioClipName = value; }
    public string? LocaleID { get => _localeID; set => _localeID = value; }

    public override Sound? GetAudioClip()
    {
        if (string.IsNullOrEmpty(_audioClipName)) _audioClipName = Name;
        string? locale = GetActiveLocaleID();
        if (locale != _localeID) (_audioClip, _audioClipPath, _localeID) = (null, "", locale);
        if (_audioClip != null) return _audioClip;
        try
        {
            _audioClip = GetLocalizedAudioClip(_audioClipName);
            if (!string.IsNullOrEmpty(LocaleOverride)) _audioClip = GetLocalizedAudioClip(_audioClipName, LocaleOverride) ?? _audioClip;
            if (_audioClip == null) _audioClip = Load(string.Format(CultureInfo.InvariantCulture, AudioClipPathFormat, _audioClipName),
                error => $"Voiceover {_audioClipName} not found. Exception: {error}");
            if (_audioClip != null) PlaybackDuration = _audioClip.Length;
        }
        catch (Exception error)
        {
            Log.Error($"AddressableVoiceover encountered an error loading '{Name}' AudioClip. ErrorMessage: {error.Message}");
        }
        return _audioClip;
    }

    public Sound? GetLocalizedAudioClip(string voiceoverName) => GetLocalizedAudioClip(voiceoverName, GetFallbackLocaleIdentifiers());
    public Sound? GetLocalizedAudioClip(string voiceoverName, string fallback) => GetLocalizedAudioClip(voiceoverName, [fallback]);

    public Sound? GetLocalizedAudioClip(string voiceoverName, IEnumerable<string> fallbacks)
    {
        if (!_isLocalized) return null;
        foreach (string id in fallbacks)
            if (Load(string.Format(CultureInfo.InvariantCulture, LocalizedFormat, id, voiceoverName),
                error => $"Voiceover {voiceoverName} not found for locale {id}, checking fallbacks. Exception: {error}") is { } clip) return clip;
        return null;
    }

    Sound? Load(string key, Func<Exception, string> message)
    {
        try
        {
            var clip = SyncAddressables.LoadAsset<Sound>(key);
            _audioClipPath = key;
            return clip;
        }
        catch (Exception error)
        {
            Log.Info(message(error));
            return null;
        }
    }

    /// <summary>The next request loads a released clip again.</summary>
    public void Release()
    {
        if (_audioClipPath.Length == 0) return;
        SyncAddressables.Release(_audioClipPath);
        (_audioClip, _audioClipPath) = (null, "");
    }

    public override void OnStarted() { }
    public override void OnEnded() => Release();
    protected override void OnDestroyed() => Release();

    public static string? GetActiveLocaleID()
    {
        if (CoreServices.Get<ILocalizationService>() is not { } service) return null;
        if (service.Locale is null) Log.Error("Current Locale is null");
        return service.Locale?.ID;
    }

    public static List<string> GetFallbackLocaleIdentifiers() => AudioManager.GetFallbackLocaleIdentifiers();
    public static string? ConvertLegacyLocaleID(string? id) => LegacyLocale.Convert(id);

    public override bool Equals(object? obj) =>
        obj is AddressableVoiceover other && base.Equals(obj) && IsLocalized == other.IsLocalized && LocaleID == other.LocaleID;

    public override int GetHashCode() => CombineHash(base.GetHashCode(), IsLocalized.GetHashCode());
}

static class LegacyLocale
{
    /// <summary>EN_US becomes en-us. Two old names are special cases.</summary>
    public static string? Convert(string? id) =>
        id is null ? null
        : id.Equals("ES_LA", StringComparison.OrdinalIgnoreCase) ? "es-419"
        : id.Equals("PT_BR", StringComparison.OrdinalIgnoreCase) ? "pt"
        : id.Replace('_', '-').ToLowerInvariant();
}
