// A spoken line, or a group of lines, as the voiceover manager sees it.
using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.Audio.Voiceovers.Assets;

public enum VoiceoverInterruptPriority { Default = 0, VeryLow = -2000, Low = -1000, Medium = 0, High = 1000, VeryHigh = 2000 }

public abstract class VoiceoverResource : DataAsset
{
    public const float Epsilon = 1.1754944e-38f;
    public const int ArbitraryPrime1 = 17, ArbitraryPrime2 = 23;

    [Stored] public float _delayDuration, _disableDuration, _postPlaybackDelayDuration;
    [Stored] public bool _isForced, _isQueueable;
    [Stored] public VoiceoverInterruptPriority _priority;
    [Stored] public string? _localeOverride;
    [Stored] public float _playbackDuration;                                              // 0: the length of the clip
    [Stored] public string? _measuredLocaleID;                                            // locale of the measured clip: lengths differ by language

    public string ResourceName { get => Name; set => Name = value; }
    public string? LocaleOverride { get => _localeOverride; set => _localeOverride = value; }

    public virtual VoiceoverInterruptPriority Priority { get => _priority; set => _priority = value; }
    public virtual Sound? AudioClip => GetAudioClip();
    public virtual bool IsForced { get => _isForced; set => _isForced = value; }
    public virtual bool IsQueueable { get => _isQueueable; set => _isQueueable = value; }
    public virtual float DelayDuration { get => _delayDuration; set => _delayDuration = value; }
    public virtual float DisableDuration { get => _disableDuration; set => _disableDuration = value; }
    public virtual float PlaybackDuration { get => GetPlaybackDuration(); set => (_playbackDuration, _measuredLocaleID) = (value, null); }
    public virtual float PostPlaybackDelayDuration { get => _postPlaybackDelayDuration; set => _postPlaybackDelayDuration = value; }

    public virtual void Reset() { }
    public virtual void OnValidate() => Reset();

    public virtual float GetPlaybackDuration()
    {
        string locale = CoreServices.Get<ILocalizationService>()?.Locale?.ID ?? "";
        if (_measuredLocaleID != null && _measuredLocaleID != locale) _playbackDuration = 0;
        if (_playbackDuration == 0 && AudioClip is { } clip) (_playbackDuration, _measuredLocaleID) = (clip.Length, locale);
        return _playbackDuration;
    }

    public abstract void OnEnded();
    public abstract void OnStarted();
    public abstract Sound? GetAudioClip();

    /// <summary>Compares by value: two assets with the same name and settings are the same line.</summary>
    public static bool operator ==(VoiceoverResource? a, VoiceoverResource? b) =>
        a is { } one ? b is { } other && one.Equals(other) : b is null;

    public static bool operator !=(VoiceoverResource? a, VoiceoverResource? b) => !(a == b);

    public override bool Equals(object? obj) =>
        obj is VoiceoverResource other && string.Equals(Name, other.Name, StringComparison.Ordinal)
        && Math.Abs(DelayDuration - other.DelayDuration) < Epsilon && Math.Abs(DisableDuration - other.DisableDuration) < Epsilon
        && IsQueueable == other.IsQueueable && Priority == other.Priority;

    public override int GetHashCode()
    {
        int hash = ArbitraryPrime1;
        if (!string.IsNullOrEmpty(Name)) hash = CombineHash(hash, Name.GetHashCode(StringComparison.Ordinal));
        hash = CombineHash(hash, DelayDuration.GetHashCode());
        hash = CombineHash(hash, DisableDuration.GetHashCode());
        return CombineHash(CombineHash(hash, IsQueueable.GetHashCode()), (int)Priority);
    }

    protected static int CombineHash(int hash, int part) => unchecked(hash * ArbitraryPrime2 + part);
}
