// Lowers the music for a while and then restores it.

namespace Vorel.Audio;

public struct DuckMusicParams
{
    public float InitialVolume { get; set; }
    public float TransitionTime { get; set; }                                             // seconds to fade down, and as many to fade up again
    public float DuckedTime { get; set; }
    public float DuckedVolume { get; set; }
    public float VolumeChangePerSecond { get; set; }
}

public sealed partial class AudioManager
{
    DuckMusicParams _sDuckingParams;
    bool _sDuckingActive;

    public void DuckMusic(float duckedVolume, float duckingInterval, float volumeChangePerSecond)
    {
        // During a duck, the current volume is not the one to restore.
        float volume = _sDuckingActive ? _sDuckingParams.InitialVolume : PlayingMusicAudioSource?.Volume ?? MusicVolume;
        float transition = volumeChangePerSecond > 0 ? Math.Max(0, (volume - duckedVolume) / volumeChangePerSecond) : 0;
        DuckMusic(new DuckMusicParams
        {
            InitialVolume = volume,
            TransitionTime = transition,
            DuckedTime = duckingInterval - 2 * transition,
            DuckedVolume = duckedVolume,
            VolumeChangePerSecond = volumeChangePerSecond,
        });
    }

    public void DuckMusic(DuckMusicParams duckingParams)
    {
        CancelMusicDuckingCoroutine();
        _sDuckingParams = duckingParams;
        RunNamed(nameof(DuckMusicCoroutine), DuckMusicCoroutine(duckingParams));
    }

    public void CancelMusicDuckingCoroutine()
    {
        if (!_sDuckingActive) return;
        SetMusicVolume(_sDuckingParams.InitialVolume);
        StopNamed(nameof(DuckMusicCoroutine));
        _sDuckingActive = false;
    }

    IEnumerator DuckMusicCoroutine(DuckMusicParams duckingParams)
    {
        _sDuckingActive = true;
        float elapsed = Time.Delta;
        for (; elapsed < duckingParams.TransitionTime; elapsed += Time.Delta)
        {
            SetMusicVolume(Maths.Lerp(duckingParams.InitialVolume, duckingParams.DuckedVolume, elapsed / duckingParams.TransitionTime));
            yield return null;
        }
        SetMusicVolume(duckingParams.DuckedVolume);
        elapsed += duckingParams.DuckedTime;
        if (duckingParams.DuckedTime > 0) yield return Wait.Seconds(duckingParams.DuckedTime);

        for (elapsed += Time.Delta; elapsed < duckingParams.DuckedTime + 2 * duckingParams.TransitionTime; elapsed += Time.Delta)
        {
            SetMusicVolume(Maths.Lerp(duckingParams.DuckedVolume, duckingParams.InitialVolume,
                (elapsed - duckingParams.DuckedTime - duckingParams.TransitionTime) / duckingParams.TransitionTime));
            yield return null;
        }
        SetMusicVolume(duckingParams.InitialVolume);
        _sDuckingActive = false;
    }

    public void PlaySFXWithMusicDucking(Sound? clip, float duckedVolume, float volumeChangePerSecond)
    {
        if (clip == null)
        {
            Log.Warning("Requested to play null clip!");
            return;
        }
        DuckMusic(duckedVolume, clip.Length, volumeChangePerSecond);
        PlaySFX(clip);
    }
}
