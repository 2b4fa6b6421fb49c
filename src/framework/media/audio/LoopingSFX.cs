namespace Vorel.Audio;

/// <summary>A long sound with a beginning, a loop and an end.</summary>
public class LoopingSFX
{
    public string Tag { get; set; } = "";
    public SoundSource? BeginAudioSource { get; set; }
    public SoundSource? LoopAudioSource { get; set; }
    public SoundSource? EndAudioSource { get; set; }
    public float Volume { get; set; }                                                     // unchanged while muted

    public bool IsBusy => IsUnderway(BeginAudioSource) || IsUnderway(LoopAudioSource) || IsUnderway(EndAudioSource);

    static bool IsUnderway(SoundSource? part) => part != null && (part.IsPlaying || part.SamplePosition > 0);

    public void Play()
    {
        if (BeginAudioSource == null) LoopAudioSource?.Play();
        else if (!BeginAudioSource.IsPlaying && LoopAudioSource is { IsPlaying: false })
        {
            // Both are scheduled on the same clock: the loop starts in the last 10 ms of its beginning.
            double start = AudioOutput.Clock + 0.02;
            BeginAudioSource.PlayAt(start);
            LoopAudioSource.PlayAt(start + BeginAudioSource.Sound!.SampleCount / (double)BeginAudioSource.Sound.SampleRate - 0.01);
        }
    }

    public void Stop()
    {
        BeginAudioSource?.Stop();
        LoopAudioSource?.Stop();
        if (EndAudioSource is { IsPlaying: false }) EndAudioSource.Play();
    }

    public void Kill()
    {
        BeginAudioSource?.Stop();
        LoopAudioSource?.Stop();
        EndAudioSource?.Stop();
    }

    /// <summary>A loop that waits for its beginning to end is paused together with it, and later waits for the rest.</summary>
    public void Pause()
    {
        BeginAudioSource?.Pause();
        LoopAudioSource?.Pause();
        EndAudioSource?.Pause();
    }

    public void Resume()
    {
        BeginAudioSource?.Resume();
        LoopAudioSource?.Resume();
        EndAudioSource?.Resume();
    }

    public void Mute() => SetVolume(0);
    public void RestoreVolume() => SetVolume(Volume);

    void SetVolume(float volume)
    {
        BeginAudioSource?.Volume = volume;
        LoopAudioSource?.Volume = volume;
        EndAudioSource?.Volume = volume;
    }
}
