// Pauses and resumes the channels, one by one or all together.
namespace Vorel.Audio;

public sealed partial class AudioManager
{
    bool _isPausedSFX, _isPausedUISFX, _isPausedVOSFX;

    public bool MusicPaused { get => music.IsPaused; set => music.IsPaused = value; }
    public bool IsPausedSFX { get => _isPausedSFX; set => _isPausedSFX = value; }
    public bool IsVOSFXPaused => _isPausedVOSFX;

    public void PauseMusic() => music.Pause();
    public void PlayMusic() => music.Resume();

    public void PauseUIMusic() => _uiMusicAudioSource?.Pause();

    public void PlayUIMusic()
    {
        if (_uiMusicAudioSource is { IsPlaying: false, Sound: not null } source) source.Play();
    }

    public void PauseSFX()
    {
        if (_isPausedSFX) return;
        _isPausedSFX = true;
        foreach (var source in _sfxAudioSourceList) source.Pause();
    }

    public void ResumeSFX()
    {
        if (_isPausedSFX) PlaySFX();
    }

    public void PlaySFX()
    {
        _isPausedSFX = false;
        foreach (var source in _sfxAudioSourceList) source.Resume();
    }

    public void PauseUISFX() => PauseSource(_uisfxAudioSource, ref _isPausedUISFX);
    public void ResumeUISFX() => ResumeSource(_uisfxAudioSource, ref _isPausedUISFX);
    public void PauseVOSFX() => PauseSource(voice.Source, ref _isPausedVOSFX);
    public void ResumeVOSFX() => ResumeSource(voice.Source, ref _isPausedVOSFX);

    static void PauseSource(SoundSource? source, ref bool isPaused)
    {
        if (!isPaused) source?.Pause();
        isPaused = true;
    }

    static void ResumeSource(SoundSource? source, ref bool isPaused)
    {
        if (isPaused) source?.Resume();
        isPaused = false;
    }

    public void PauseAllSFX(bool isPaused)
    {
        if (isPaused)
        {
            PauseSFX();
            PauseUISFX();
            PauseVOSFX();
            return;
        }
        ResumeSFX();
        ResumeVOSFX();
        ResumeUISFX();
    }

    public void PauseAll()
    {
        PauseAllLoopingSFX();
        PauseMusic();
        PauseSFX();
        PauseUIMusic();
        PauseUISFX();
        PauseVOSFX();
    }

    public void ResumeAll()
    {
        ResumeAllLoopingSFX();
        PlayMusic();
        ResumeSFX();
        PlayUIMusic();
        ResumeUISFX();
        ResumeVOSFX();
    }

    public void StopAllAudio()
    {
        StopAllLoopingSFX();
        StopSFX();
        StopMusic(false);
        StopUIMusic(false);
    }

    /// <summary>Also true for a source that was paused part-way.</summary>
    public static bool IsAudioSourcePlaying(SoundSource? source) =>
        source != null && (source.IsPlaying || source.SamplePosition > 0 && source.SamplePosition < (source.Sound?.SampleCount ?? 0));
}
