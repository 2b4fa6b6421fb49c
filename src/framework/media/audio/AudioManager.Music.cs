// The game's music (see MusicPlayer) and the sound of videos.
namespace Vorel.Audio;

public sealed partial class AudioManager
{
    readonly MusicPlayer music;
    SoundSource? _videoAudioSource;
    LowPass? _uiMusicLowPassFilter;

    public SoundSource? MusicAudioSource1 => music.First;
    public SoundSource? MusicAudioSource2 => music.Second;
    public SoundSource? UIMusicAudioSource => _uiMusicAudioSource;
    public SoundSource? VideoAudioSource => _videoAudioSource;

    public SoundSource? PlayingMusicAudioSource => music.ActiveSource;
    public Sound? PlayingMusicClip => PlayingMusicAudioSource?.Sound;
    public string PlayingMusicClipName => PlayingMusicClip?.Name ?? "";
    public bool IsPlayingMusic => music.IsPlaying;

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
        if (audioClip != null) music.Play(audioClip, crossFade, volume, playOneShot, timeSamples);
    }

    public void PlayMusicAtTime(string path, float time)
    {
        if (FindMusic(path) is { } clip) PlayMusic(clip, false, 1, false, (int)(clip.SampleRate * time));
    }

    public void PlayMusicInSync(Sound? audioClip, bool crossFade)
    {
        if (audioClip == null) return;
        float position = MusicAudioSource1 is { IsPlaying: true } first
            ? first.Position : MusicAudioSource2 is { IsPlaying: true } second ? second.Position : 0;
        PlayMusic(audioClip, crossFade, MusicVolume, false, 0);
        music.Seek(position);
    }

    public void StopMusic(bool fadeOut = true) => music.Stop(fadeOut);
    public void SetMusicAsLooping(bool loop) => music.SetLoops(loop);

    public void SetMusicVolume(float aVolume)
    {
        if (!_isMusicMuted) SetVolume(PlayingMusicAudioSource, aVolume);
    }

    public void EnableMusicLowPassFilter(float cutoffFrequency, float lowpassResonanceQ) => music.ApplyLowPass(cutoffFrequency, lowpassResonanceQ);
    public void DisableMusicLowPassFilter() => music.RemoveLowPass();

    internal static void SetFilter(LowPass? filter, float cutoff, float resonance)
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

    public void StopVideoSource() => _videoAudioSource?.Stop();
    public void PauseVideoSource() => _videoAudioSource?.Pause();
    public void ResumeVideoSource() => _videoAudioSource?.Resume();
}
