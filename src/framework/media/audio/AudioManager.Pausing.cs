// Holding the channels and letting them go on, one by one or all together.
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

    public void PauseUISFX() => Hold(_uisfxAudioSource, ref _isPausedUISFX);
    public void ResumeUISFX() => GoOn(_uisfxAudioSource, ref _isPausedUISFX);
    public void PauseVOSFX() => Hold(voice.Source, ref _isPausedVOSFX);
    public void ResumeVOSFX() => GoOn(voice.Source, ref _isPausedVOSFX);

    static void Hold(Source? source, ref bool isPaused)
    {
        if (!isPaused) source?.Pause();
        isPaused = true;
    }

    static void GoOn(Source? source, ref bool isPaused)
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

    /// <summary>Also true for one that was held or stopped part-way.</summary>
    public static bool IsAudioSourcePlaying(Source? source) =>
        source != null && (source.IsPlaying || source.Sample > 0 && source.Sample < (source.Sound?.Samples ?? 0));
}
