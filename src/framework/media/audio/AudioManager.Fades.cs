// The ramps that music and looping effects share.

namespace Vorel.Audio;

public struct AudioFadeParams
{
    public string? Tag { get; set; }                                                      // of a looping effect
    public Source? Source { get; set; }
    public float InitialVolume { get; set; }
    public float EndVolume { get; set; }
    public bool StopOnEnd { get; set; }                                                   // fading in: plays once, without a loop
}

public sealed partial class AudioManager
{
    // Routines that are started and stopped by their name.
    readonly Dictionary<string, Routine> named = [];

    void RunNamed(string name, IEnumerator steps)
    {
        StopNamed(name);
        named[name] = Run(steps);
    }

    void StopNamed(string name)
    {
        if (named.Remove(name, out var routine)) routine.Stop();
    }

    public IEnumerator SFXFadeIn(AudioFadeParams fadeParams) => FadeIn(fadeParams);
    public IEnumerator SFXFadeOut(AudioFadeParams fadeParams) => FadeOut(fadeParams);

    // What is muted on the way stays mute, and comes back at the place that the fade has reached by then.
    float Heard(AudioFadeParams fadeParams, float volume) => (fadeParams.Tag == null ? _isMusicMuted : _isSFXMuted) ? 0 : volume;

    public IEnumerator FadeIn(AudioFadeParams fadeParams)
    {
        if (fadeParams.Source.IfExists() is not { Sound: { } clip } source) yield break;
        source.Volume = Heard(fadeParams, fadeParams.InitialVolume);                      // else its first moment is heard at full level
        if (fadeParams.StopOnEnd) source.PlayOver(clip);
        else source.Play();

        for (float timer = Time.Delta; timer < FadeTime && source.Exists; timer += Time.Delta)
        {
            source.Volume = Heard(fadeParams, Maths.Lerp(fadeParams.InitialVolume, fadeParams.EndVolume, timer / FadeTime));
            yield return null;
        }
        SetVolume(source, Heard(fadeParams, fadeParams.EndVolume));
        RemoveLoopingSFXCoroutine(fadeParams);
    }

    public IEnumerator FadeOut(AudioFadeParams fadeParams)
    {
        if (fadeParams.Source.IfExists() is not { Sound: not null } source) yield break;
        if (fadeParams.Tag is { } tag) loops.BeginsToFade(tag);

        for (float timer = Time.Delta; timer < FadeTime && source.Exists; timer += Time.Delta)
        {
            source.Volume = Heard(fadeParams, Maths.Lerp(fadeParams.InitialVolume, fadeParams.EndVolume, timer / FadeTime));
            yield return null;
        }
        if (source.Exists)
        {
            source.Volume = fadeParams.EndVolume;
            if (fadeParams.StopOnEnd)
            {
                Clear(source);
                if (fadeParams.Tag is { } over) RemoveLoopingSFX(over);
            }
            else source.Pause();
        }
        if (fadeParams.Tag is { } faded) loops.HasFaded(faded);
        RemoveLoopingSFXCoroutine(fadeParams);
    }

    void FadeMusic(string name, ref Routine? slot, ref AudioFadeParams slotParams, AudioFadeParams fadeParams)
    {
        slot?.Stop();
        slotParams = fadeParams;
        slot = Run(name == nameof(FadeIn) ? FadeIn(fadeParams) : FadeOut(fadeParams));
    }

    internal void FadeInMusic(ref Routine? slot, ref AudioFadeParams slotParams, AudioFadeParams fadeParams) =>
        FadeMusic(nameof(FadeIn), ref slot, ref slotParams, fadeParams);

    internal void FadeOutMusic(ref Routine? slot, ref AudioFadeParams slotParams, AudioFadeParams fadeParams) =>
        FadeMusic(nameof(FadeOut), ref slot, ref slotParams, fadeParams);

    public void FadeMusicVolume(float initialVolume, float fadeVolume)
    {
        if (!_isMusicMuted) music.FadeIn(new() { Source = PlayingMusicAudioSource, InitialVolume = initialVolume, EndVolume = fadeVolume });
    }

    internal static void Clear(Source? source)
    {
        if (source == null) return;
        source.Stop();
        source.Sound = null;
    }
}
