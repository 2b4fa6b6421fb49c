// Short effects: a pool of sources used in turn, and one source for the clicks of the interface.

namespace Vorel.Audio;

public sealed partial class AudioManager
{
    const float Moment = 0.06f;                                                           // what spans two lanes is met twice, a frame apart

    readonly List<Source> _sfxAudioSourceList = [];
    readonly int _maxSFXAudioSource = 10;
    readonly SoundRate rate = new();
    int _currentSFXAudioSource = -1;
    Source? _uisfxAudioSource;

    public List<Source> SFXAudioSourceList => _sfxAudioSourceList;
    public int MaxSFXAudioSorce => _maxSFXAudioSource;
    public int CurrentSFXAudioSource { get => _currentSFXAudioSource; set => _currentSFXAudioSource = value; }

    public void PlaySFX(Sound? audioClip) => PlaySFX(audioClip, 0, SFXVolume);
    public void PlaySFX(Sound? audioClip, float delay) => PlaySFX(audioClip, delay, SFXVolume);
    public void PlaySFXAtVolume(Sound? audioClip, float volume) => PlaySFX(audioClip, 0, volume);

    /// <summary>Only one delayed effect waits at a time: a new one takes its place.</summary>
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

    /// <summary>Any of them but the one heard last, which waits at the end of the list.</summary>
    public void PlayRandomSFX(List<Sound> clips)
    {
        if (clips.Count == 0) return;
        int at = Dice.Range(0, Math.Max(1, clips.Count - 1));
        var clip = clips[at];
        clips.RemoveAt(at);
        clips.Add(clip);
        PlaySFX(clip);
    }

    public void PlayRandomSFX(Sound?[] audioClips)
    {
        if (audioClips.Length > 0) PlaySFX(audioClips[Dice.Range(0, audioClips.Length)]);
    }

    public void PlayRandomSFX(string[] paths, bool localized = false, float delay = 0)
    {
        if (paths.Length > 0) PlaySFX(paths[Dice.Range(0, paths.Length)], localized, delay, 1);
    }

    /// <summary>A busy source hands over to the next free one. When all are busy the oldest effect gives way.</summary>
    public void PlaySFXOnAudioSource(Sound? sfx, float volume)
    {
        if (sfx == null || !rate.Allows(sfx) || HasJustBegun(sfx)) return;
        if (_currentSFXAudioSource < 0 || _currentSFXAudioSource >= _sfxAudioSourceList.Count || IsAudioSourcePlaying(GetCurrentSFXAudioSource()))
            _currentSFXAudioSource++;
        if (_currentSFXAudioSource < 0 || _currentSFXAudioSource >= _maxSFXAudioSource) _currentSFXAudioSource = 0;
        // a free one first: else a row of short effects ends a fanfare
        for (int i = 0; i < _maxSFXAudioSource && IsAudioSourcePlaying(GetCurrentSFXAudioSource()); i++)
            _currentSFXAudioSource = (_currentSFXAudioSource + 1) % _maxSFXAudioSource;
        while (_sfxAudioSourceList.Count <= _currentSFXAudioSource) _sfxAudioSourceList.Add(AddSource(Bus.Effects, SFXVolume));

        var source = _sfxAudioSourceList[_currentSFXAudioSource];
        if (source.Sound != null) source.Stop();
        source.Sound = sfx;
        source.Bus = BusOf(sfx);
        source.Pitch = 1;
        source.Volume = _isSFXMuted ? 0 : volume;
        source.Play();
    }

    /// <summary>How the names of sounds begin that answer what the player does: they are heard also while somebody speaks.</summary>
    public static string[] Deeds { get; set; } = [];

    // The air and jingles step back for a voice as far as music does.
    internal static Bus BusOf(Sound clip)
    {
        if (clip.Name.Contains("Amb", StringComparison.Ordinal)) return Bus.Ambience;
        if (clip.Name.Contains("Jingle", StringComparison.Ordinal)) return Bus.Music;
        foreach (string deed in Deeds)
            if (clip.Name.StartsWith(deed, StringComparison.Ordinal)) return Bus.Deed;
        return Bus.Effects;
    }

    // Twice in the same moment it would not be two sounds, only one of twice the strength.
    bool HasJustBegun(Sound sfx)
    {
        foreach (var source in _sfxAudioSourceList)
            if (source.IsPlaying && source.Position < Moment && source.Sound == sfx) return true;
        return false;
    }

    public Source? GetCurrentSFXAudioSource() =>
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

    // A whole path is as good as a name in the folder.
    static Sound? Find(string folder, string? path)
    {
        if (string.IsNullOrEmpty(path)) return null;
        return Resources.Load<Sound>(folder + path) ?? Resources.Need<Sound>(path);
    }

    public void PlayUISFX(string path) => PlayUISFX(FindSFX(path), true);

    /// <summary>As a one-shot clicks may overlap, else each cuts off the one before.</summary>
    public void PlayUISFX(Sound? audioClip, bool playOneShot = true)
    {
        if (audioClip == null || _uisfxAudioSource == null) return;
        _uisfxAudioSource.Sound = audioClip;
        if (playOneShot) _uisfxAudioSource.PlayOver(audioClip);
        else _uisfxAudioSource.Play();
    }

    public bool IsUISFXPlaying() => _uisfxAudioSource is { IsPlaying: true };
    public void StopUISFX() => Clear(_uisfxAudioSource);
}
