using Vorel.Types.Coroutines;

namespace Vorel.Audio;

/// <summary>Plays one spoken clip at a time.</summary>
sealed class VoicePlayer(AudioManager manager)
{
    AddressableAudioClip? loadedClip;                                                     // released after it was played
    StoppableCoroutine? stopCoroutine;

    public SoundSource? Source;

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
        loadedClip = clip;
        stopCoroutine = manager.StartStoppableCoroutine(StopWhenFinished(clip), true);
    }

    IEnumerator StopWhenFinished(AddressableAudioClip clip)
    {
        while (!IsPlaying || Source!.IsWaiting || (clip.CurrentTime += Time.Delta) < clip.Duration) yield return null;
        manager.StopVOSFX(false);
    }

    public void Stop()
    {
        Source?.Stop();
        if (manager.UseAddressableVO)
        {
            loadedClip?.Unload();
            loadedClip = null;
            stopCoroutine?.Stop();
            stopCoroutine = null;
        }
        AudioManager.Clear(Source);
    }
}
