using Vorel.Types.Coroutines;

namespace Vorel.Audio;

/// <summary>One spoken clip at a time.</summary>
sealed class VoicePlayer(AudioManager home)
{
    AddressableAudioClip? lent;                                                           // is given back when it was heard
    StoppableCoroutine? watch;

    public Source? Source;

    public bool IsPlaying => Source is { IsPlaying: true };

    public void Speak(Sound clip, float volume)
    {
        if (Source == null) return;
        Source.Sound = clip;
        Source.Volume = volume;
        Source.Play();
    }

    public void Speak(AddressableAudioClip clip, Sound sound, float volume)
    {
        Speak(sound, volume);
        lent = clip;
        watch = home.StartStoppableCoroutine(Watch(clip), true);
    }

    IEnumerator Watch(AddressableAudioClip clip)
    {
        while (!IsPlaying || Source!.IsWaiting || (clip.CurrentTime += Time.Delta) < clip.Duration) yield return null;
        home.StopVOSFX(false);
    }

    public void Stop()
    {
        Source?.Stop();
        if (home.UseAddressableVO)
        {
            lent?.Unload();
            lent = null;
            watch?.Stop();
            watch = null;
        }
        AudioManager.Clear(Source);
    }
}
