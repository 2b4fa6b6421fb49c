// Short effects: a pool of sources used in turn, and one source for UI clicks.

namespace Vorel.Audio;

public sealed partial class AudioManager
{
    const float DuplicateWindow = 0.06f;                                                  // an object across two lanes is hit twice, a frame apart

    readonly List<SoundSource> _sfxAudioSourceList = [];
    readonly int _maxSFXAudioSource = 10;
    readonly SoundRateLimiter rateLimiter = new();
    int _currentSFXAudioSource = -1;
    SoundSource? _uisfxAudioSource;

    public List<SoundSource> SFXAudioSourceList => _sfxAudioSourceList;
    public int MaxSFXAudioSorce => _maxSFXAudioSource;
    public int CurrentSFXAudioSource { get => _currentSFXAudioSource; set => _currentSFXAudioSource = value; }

    public void PlaySFX(Sound? audioClip) => PlaySFX(audioClip, 0, SFXVolume);
    public void PlaySFX(Sound? audioClip, float delay) => PlaySFX(audioClip, delay, SFXVolume);
    public void PlaySFXAtVolume(Sound? audioClip, float volume) => PlaySFX(audioClip, 0, volume);

    /// <summary>Only one delayed effect can wait at a time: a new one replaces it.</summary>
    public void PlaySFX(Sound? audioClip, float delay, float volume)
    {
        if (audioClip == null || _isPausedSFX) return;
        if (delay > 0) RunNamed(nameof(PlaySFXWithDelay), PlaySFXWithDelay(audioClip, delay, volume));
        else PlaySFXOnAudioSource(audioClip, volume);
    }

    public void PlaySFX(string path, bool localized = false, float delay = 0, float volume = 1)
    {
        if (!_isPausedSFX) PlaySFX(LoadSFXClip(path, localized), delay, volume);
    }

    IEnumerator PlaySFXWithDelay(Sound clip, float delay, float volume)
    {
        yield return Wait.Seconds(delay);
        PlaySFXOnAudioSource(clip, volume);
    }

    /// <summary>Picks any clip but the last one played, which is kept at the end of the list.</summary>
    public void PlayRandomSFX(List<Sound> clips)
    {
        if (clips.Count == 0) return;
        int index = Rng.Range(0, Math.Max(1, clips.Count - 1));
        var clip = clips[index];
        clips.RemoveAt(index);
        clips.Add(clip);
        PlaySFX(clip);
    }

    public void PlayRandomSFX(Sound?[] audioClips)
    {
        if (audioClips.Length > 0) PlaySFX(audioClips[Rng.Range(0, audioClips.Length)]);
    }

    public void PlayRandomSFX(string[] paths, bool localized = false, float delay = 0)
    {
        if (paths.Length > 0) PlaySFX(paths[Rng.Range(0, paths.Length)], localized, delay, 1);
    }

    /// <summary>Uses the next free source. If all are busy, the oldest effect is cut off.</summary>
    public void PlaySFXOnAudioSource(Sound? sfx, float volume)
    {
        if (sfx == null || !rateLimiter.Allows(sfx) || HasJustStarted(sfx)) return;
        if (_currentSFXAudioSource < 0 || _currentSFXAudioSource >= _sfxAudioSourceList.Count || IsAudioSourcePlaying(GetCurrentSFXAudioSource()))
            _currentSFXAudioSource++;
        if (_currentSFXAudioSource < 0 || _currentSFXAudioSource >= _maxSFXAudioSource) _currentSFXAudioSource = 0;
        // look for a free source first, or a series of short effects would cut off a fanfare
        for (int i = 0; i < _maxSFXAudioSource && IsAudioSourcePlaying(GetCurrentSFXAudioSource()); i++)
            _currentSFXAudioSource = (_currentSFXAudioSource + 1) % _maxSFXAudioSource;
        while (_sfxAudioSourceList.Count <= _currentSFXAudioSource) _sfxAudioSourceList.Add(AddSource(Bus.Effects, SFXVolume));

        var source = _sfxAudioSourceList[_currentSFXAudioSource];
        if (source.Sound != null) source.Stop();
        source.Sound = sfx;
        source.Bus = BusOf(sfx);
        source.Pitch = 1;
        // a jingle takes the place of the music, which would otherwise break off for seconds
        source.Volume = _isSFXMuted && (_isMusicMuted || source.Bus != Bus.Music) ? 0 : volume;
        source.Play();
    }

    /// <summary>Name prefixes of sounds that respond to the player's actions. They are ducked less than others while a voice is speaking.</summary>
    public static string[] PlayerSoundPrefixes { get; set; } = [];

    // The bus decides how far a sound is ducked while a voice is speaking: jingles as far as music.
    internal static Bus BusOf(Sound clip)
    {
        if (clip.Name.Contains("Amb", StringComparison.Ordinal)) return Bus.Ambience;
        if (clip.Name.Contains("Jingle", StringComparison.Ordinal)) return Bus.Music;
        foreach (string prefix in PlayerSoundPrefixes)
            if (clip.Name.StartsWith(prefix, StringComparison.Ordinal)) return Bus.Player;
        return Bus.Effects;
    }

    // Played twice at the same moment, it would sound like one effect at double the volume.
    bool HasJustStarted(Sound sfx)
    {
        foreach (var source in _sfxAudioSourceList)
            if (source.IsPlaying && source.Position < DuplicateWindow && source.Sound == sfx) return true;
        return false;
    }

    public SoundSource? GetCurrentSFXAudioSource() =>
        _currentSFXAudioSource >= 0 && _currentSFXAudioSource < _sfxAudioSourceList.Count ? _sfxAudioSourceList[_currentSFXAudioSource] : null;

    public bool IsSFXPlaying(Sound? audioClip)
    {
        foreach (var source in _sfxAudioSourceList)
            if (source.IsPlaying && source.Sound == audioClip) return true;
        return false;
    }

    public void StopSFX(Sound? audioClip)
    {
        foreach (var source in _sfxAudioSourceList)
            if (source.IsPlaying && source.Sound == audioClip) source.Stop();
    }

    public void StopSFX()
    {
        foreach (var source in _sfxAudioSourceList) source.Stop();
    }

    public static Sound? LoadSFXClip(string path, bool isLocalized) =>
        (isLocalized ? LoadLocalizedResource<Sound>(DefaultSFXPath + "{0}/" + path) : null) ?? FindSFX(path);

    public static Sound? FindSFX(string? path) => Find(DefaultSFXPath, path);

    // Accepts a full path as well as a name in the folder.
    static Sound? Find(string folder, string? path)
    {
        if (string.IsNullOrEmpty(path)) return null;
        return Resources.Load<Sound>(folder + path) ?? Resources.LoadRequired<Sound>(path);
    }

    public void PlayUISFX(string path) => PlayUISFX(FindSFX(path), true);

    /// <summary>One-shot clicks can overlap. Otherwise each click cuts off the previous one.</summary>
    public void PlayUISFX(Sound? audioClip, bool playOneShot = true)
    {
        if (audioClip == null || _uisfxAudioSource == null) return;
        _uisfxAudioSource.Sound = audioClip;
        if (playOneShot) _uisfxAudioSource.PlayOverlapping(audioClip);
        else _uisfxAudioSource.Play();
    }

    public bool IsUISFXPlaying() => _uisfxAudioSource is { IsPlaying: true };
    public void StopUISFX() => Clear(_uisfxAudioSource);
}
