// Two sources take turns: a new piece fades in while the old one fades out.
namespace Vorel.Audio;

public sealed partial class AudioManager
{
    Source? _musicAudioSource1, _musicAudioSource2, _videoAudioSource;
    LowPass? _musicLowPassFilter1, _musicLowPassFilter2, _uiMusicLowPassFilter;
    Routine? _musicFadeInCoroutine, _musicFadeOutCoroutine;
    AudioFadeParams _musicFadeInParams, _musicFadeOutParams;

    public Source? MusicAudioSource1 => _musicAudioSource1.Alive();
    public Source? MusicAudioSource2 => _musicAudioSource2.Alive();
    public Source? UIMusicAudioSource => _uiMusicAudioSource.Alive();
    public Source? VideoAudioSource => _videoAudioSource.Alive();

    public Source? PlayingMusicAudioSource => MusicAudioSource2 is { IsPlaying: true } second ? second : MusicAudioSource1;
    public Sound? PlayingMusicClip => PlayingMusicAudioSource?.Sound;
    public string PlayingMusicClipName => PlayingMusicClip?.Name ?? "";
    public bool IsPlayingMusic => MusicAudioSource1 is { IsPlaying: true } || MusicAudioSource2 is { IsPlaying: true };

    static Sound? FindMusic(string path) => Find(DefaultMusicPath, path);

    public void PlayMusic(string path) => PlayMusic(path, true, MusicVolume);
    public void PlayMusic(string path, float volume) => PlayMusic(path, true, volume);
    public void PlayMusic(string path, bool crossFade) => PlayMusic(path, crossFade, MusicVolume);
    public void PlayMusic(string path, bool crossFade, float volume) => PlayMusic(FindMusic(path), crossFade, volume, false, 0);
    public void PlayMusic(Sound? audioClip) => PlayMusic(audioClip, true, MusicVolume, false, 0);
    public void PlayMusic(Sound? audioClip, bool crossFade) => PlayMusic(audioClip, crossFade, MusicVolume, false, 0);
    public void PlayMusic(Sound? audioClip, float volume) => PlayMusic(audioClip, true, volume, false, 0);

    public void PlayMusic(Sound? audioClip, bool crossFade, float volume, bool playOneShot, int timeSamples)
    {
        if (audioClip == null || _musicAudioSource1 == null || _musicAudioSource2 == null) return;
        float before = _isPlayingCustomMusicVolume ? _customMusicVolume : MusicVolume;
        _isPlayingCustomMusicVolume = volume != MusicVolume;
        if (_isPlayingCustomMusicVolume) _customMusicVolume = volume;
        if (IsHeard(_musicAudioSource1, audioClip) || IsHeard(_musicAudioSource2, audioClip)) return;

        if (!crossFade || _isMusicPaused || _isMusicMuted)
        {
            StopFades();
            if (!_isMusicMuted) _musicAudioSource1.Volume = volume;
            _musicAudioSource1.Stop();
            _musicAudioSource1.Sound = audioClip;
            if (!_isMusicPaused) Start(_musicAudioSource1, audioClip, playOneShot, timeSamples);
            Clear(_musicAudioSource2);
            return;
        }

        // While two pieces still sound, the quieter one gives way.
        bool isSecond = _musicAudioSource1.IsPlaying && (!_musicAudioSource2.IsPlaying || _musicAudioSource2.Volume < _musicAudioSource1.Volume);
        var (incoming, outgoing) = isSecond ? (_musicAudioSource2, _musicAudioSource1) : (_musicAudioSource1, _musicAudioSource2);
        bool wasPlaying = IsPlayingMusic;
        incoming.Stop();
        incoming.Sound = audioClip;
        incoming.Sample = timeSamples;
        if (wasPlaying)
            FadeOutMusic(ref _musicFadeOutCoroutine, ref _musicFadeOutParams, new() { Source = outgoing, InitialVolume = Math.Min(before, outgoing.Volume), StopOnEnd = true });
        else outgoing.Sound = null;
        FadeInMusic(ref _musicFadeInCoroutine, ref _musicFadeInParams, new() { Source = incoming, EndVolume = volume, StopOnEnd = playOneShot });
    }

    // A piece that is fading away has to begin again.
    bool IsHeard(Source source, Sound clip) =>
        source.IsPlaying && source.Sound == clip && !(_musicFadeOutCoroutine is { IsOver: false } && _musicFadeOutParams.Source == source);

    static void Start(Source source, Sound clip, bool playOneShot, int timeSamples)
    {
        source.Sample = timeSamples;
        if (playOneShot) source.PlayOver(clip);
        else source.Play();
    }

    void StopFades()
    {
        _musicFadeInCoroutine?.Stop();
        _musicFadeOutCoroutine?.Stop();
    }

    public void PlayMusicAtTime(string path, float time)
    {
        if (FindMusic(path) is { } clip) PlayMusic(clip, false, 1, false, (int)(clip.Rate * time));
    }

    public void PlayMusicInSync(Sound? audioClip, bool crossFade)
    {
        if (audioClip == null) return;
        float position = MusicAudioSource1 is { IsPlaying: true } first ? first.Position : MusicAudioSource2 is { IsPlaying: true } second ? second.Position : 0;
        PlayMusic(audioClip, crossFade, MusicVolume, false, 0);
        Place(MusicAudioSource1);
        Place(MusicAudioSource2);

        void Place(Source? source)
        {
            if (source?.Sound is { } clip && clip.Length >= position) source.Position = position;
        }
    }

    public void StopMusic(bool fadeOut = true)
    {
        if (_musicAudioSource1 == null || _musicAudioSource2 == null) return;
        if (!fadeOut || _isMusicMuted)
        {
            StopFades();
            Clear(_musicAudioSource1);
            Clear(_musicAudioSource2);
            return;
        }
        bool isFirst = _musicAudioSource1.IsPlaying && !_musicAudioSource2.IsPlaying;
        var (fading, other) = isFirst ? (_musicAudioSource1, _musicAudioSource2) : (_musicAudioSource2, _musicAudioSource1);
        Clear(other);
        if (!IsPlayingMusic) return;
        FadeOutMusic(ref _musicFadeOutCoroutine, ref _musicFadeOutParams, new() { Source = fading, InitialVolume = fading.Volume, StopOnEnd = true });
    }

    public void SetMusicAsLooping(bool loop)
    {
        if (_musicAudioSource1 != null) _musicAudioSource1.Loops = loop;
        if (_musicAudioSource2 != null) _musicAudioSource2.Loops = loop;
    }

    public void SetMusicVolume(float aVolume)
    {
        if (!_isMusicMuted) SetVolume(PlayingMusicAudioSource, aVolume);
    }

    public void EnableMusicLowPassFilter(float cutoffFrequency, float lowpassResonanceQ)
    {
        SetFilter(_musicLowPassFilter1, cutoffFrequency, lowpassResonanceQ);
        SetFilter(_musicLowPassFilter2, cutoffFrequency, lowpassResonanceQ);
    }

    public void DisableMusicLowPassFilter()
    {
        if (_musicLowPassFilter1 != null) _musicLowPassFilter1.Enabled = false;
        if (_musicLowPassFilter2 != null) _musicLowPassFilter2.Enabled = false;
    }

    static void SetFilter(LowPass? filter, float cutoff, float resonance)
    {
        if (filter == null) return;
        filter.Cutoff = Math.Clamp(cutoff, 0, 22000);
        filter.Resonance = Math.Clamp(resonance, 1, 10);
        filter.Enabled = true;
    }

    public void PlayVideoSource(Sound? clip, bool looping)
    {
        if (_videoAudioSource == null) return;
        _videoAudioSource.Sound = clip;
        _videoAudioSource.Loops = looping;
        _videoAudioSource.Position = 0;
        _videoAudioSource.Play();
    }

    public void StopVideoSource() => _videoAudioSource.Alive()?.Stop();
    public void PauseVideoSource() => _videoAudioSource.Alive()?.Pause();
    public void ResumeVideoSource() => _videoAudioSource.Alive()?.Resume();
}
