// Menu music, which plays alongside the game's music.

namespace Vorel.Audio;

public sealed partial class AudioManager
{
    SoundSource? _uiMusicAudioSource;
    Coroutine? _uiMusicFadeInCoroutine, _uiMusicFadeOutCoroutine;
    AudioFadeParams _uiMusicFadeInParams, _uiMusicFadeOutParams;

    public void PlayUIMusic(string path) => PlayUIMusic(path, true);
    public void PlayUIMusic(string path, bool fadeIn) => PlayUIMusic(FindMusic(path), fadeIn);
    public void PlayUIMusic(Sound? audioClip) => PlayUIMusic(audioClip, true);

    public void PlayUIMusic(Sound? audioClip, bool fadeIn)
    {
        if (audioClip == null || _uiMusicAudioSource == null) return;
        if (_uiMusicAudioSource.Sound is { } current && current.Name == audioClip.Name)
        {
            if (!_uiMusicAudioSource.IsPlaying) _uiMusicAudioSource.Play();
            return;
        }
        _uiMusicAudioSource.Sound = audioClip;
        if (fadeIn && !_isMusicMuted)
            FadeInMusic(ref _uiMusicFadeInCoroutine, ref _uiMusicFadeInParams, new() { Source = _uiMusicAudioSource, EndVolume = _uiMusicVolume });
        else _uiMusicAudioSource.Play();
    }

    public void StopUIMusic(bool fadeOut = true)
    {
        if (fadeOut) RunNamed(nameof(StopUIMusicFadeOutCoroutine), StopUIMusicFadeOutCoroutine());
        else Clear(_uiMusicAudioSource);
    }

    IEnumerator StopUIMusicFadeOutCoroutine()
    {
        if (_uiMusicAudioSource == null) yield break;
        FadeOutMusic(ref _uiMusicFadeOutCoroutine, ref _uiMusicFadeOutParams,
            new() { Source = _uiMusicAudioSource, InitialVolume = _uiMusicAudioSource.Volume, StopOnEnd = true });
        yield return _uiMusicFadeOutCoroutine;
    }

    public void SetUIMusicVolume(float aVolume)
    {
        if (!_isMusicMuted) SetVolume(_uiMusicAudioSource, aVolume);
    }

    public void EnableUIMusicLowPassFilter(float cutoffFrequency, float lowpassResonanceQ) =>
        SetFilter(_uiMusicLowPassFilter, cutoffFrequency, lowpassResonanceQ);

    public void DisableUIMusicLowPassFilter() => _uiMusicLowPassFilter?.Enabled = false;
}
