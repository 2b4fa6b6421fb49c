// Volume fades shared by music and looping effects.

namespace Vorel.Audio;

public struct AudioFadeParams
{
    public string? Tag { get; set; }                                                      // of a looping effect
    public SoundSource? Source { get; set; }
    public float InitialVolume { get; set; }
    public float EndVolume { get; set; }
    public bool StopOnEnd { get; set; }                                                   // for a fade-in: plays once, without looping
}

public sealed partial class AudioManager
{
    // Coroutines that are started and stopped by name.
    readonly Dictionary<string, Coroutine> namedCoroutines = [];

    void RunNamed(string name, IEnumerator steps)
    {
        StopNamed(name);
        namedCoroutines[name] = Run(steps);
    }

    void StopNamed(string name)
    {
        if (namedCoroutines.Remove(name, out var routine)) routine.Stop();
    }

    public IEnumerator SFXFadeIn(AudioFadeParams fadeParams) => FadeIn(fadeParams);
    public IEnumerator SFXFadeOut(AudioFadeParams fadeParams) => FadeOut(fadeParams);

    // A sound muted during a fade stays silent. Unmuted, it returns at the volume that the fade has reached by then.
    float GetAudibleVolume(AudioFadeParams fadeParams, float volume) => (fadeParams.Tag == null ? _isMusicMuted : _isSFXMuted) ? 0 : volume;

    public IEnumerator FadeIn(AudioFadeParams fadeParams)
    {
        if (fadeParams.Source.IfExists() is not { Sound: { } clip } source) yield break;
        source.Volume = GetAudibleVolume(fadeParams, fadeParams.InitialVolume);           // or its first moment would be heard at full volume
        if (fadeParams.StopOnEnd) source.PlayOverlapping(clip);
        else source.Play();

        for (float timer = Time.Delta; timer < FadeTime && source.Exists; timer += Time.Delta)
        {
            source.Volume = GetAudibleVolume(fadeParams, Maths.Lerp(fadeParams.InitialVolume, fadeParams.EndVolume, timer / FadeTime));
            yield return null;
        }
        SetVolume(source, GetAudibleVolume(fadeParams, fadeParams.EndVolume));
        RemoveLoopingSFXCoroutine(fadeParams);
    }

    public IEnumerator FadeOut(AudioFadeParams fadeParams)
    {
        if (fadeParams.Source.IfExists() is not { Sound: not null } source) yield break;
        if (fadeParams.Tag is { } tag) loops.MarkStopping(tag);

        for (float timer = Time.Delta; timer < FadeTime && source.Exists; timer += Time.Delta)
        {
            source.Volume = GetAudibleVolume(fadeParams, Maths.Lerp(fadeParams.InitialVolume, fadeParams.EndVolume, timer / FadeTime));
            yield return null;
        }
        if (source.Exists)
        {
            source.Volume = fadeParams.EndVolume;
            if (fadeParams.StopOnEnd)
            {
                Clear(source);
                if (fadeParams.Tag is { } stoppedTag) RemoveLoopingSFX(stoppedTag);
            }
            else source.Pause();
        }
        if (fadeParams.Tag is { } fadedTag) loops.UnmarkStopping(fadedTag);
        RemoveLoopingSFXCoroutine(fadeParams);
    }

    void FadeMusic(string name, ref Coroutine? slot, ref AudioFadeParams slotParams, AudioFadeParams fadeParams)
    {
        slot?.Stop();
        slotParams = fadeParams;
        slot = Run(name == nameof(FadeIn) ? FadeIn(fadeParams) : FadeOut(fadeParams));
    }

    internal void FadeInMusic(ref Coroutine? slot, ref AudioFadeParams slotParams, AudioFadeParams fadeParams) =>
        FadeMusic(nameof(FadeIn), ref slot, ref slotParams, fadeParams);

    internal void FadeOutMusic(ref Coroutine? slot, ref AudioFadeParams slotParams, AudioFadeParams fadeParams) =>
        FadeMusic(nameof(FadeOut), ref slot, ref slotParams, fadeParams);

    public void FadeMusicVolume(float initialVolume, float fadeVolume)
    {
        if (!_isMusicMuted) music.FadeIn(new() { Source = PlayingMusicAudioSource, InitialVolume = initialVolume, EndVolume = fadeVolume });
    }

    internal static void Clear(SoundSource? source)
    {
        if (source == null) return;
        source.Stop();
        source.Sound = null;
    }
}
