namespace Vorel.Audio;

/// <summary>One long sound: a beginning, a loop, an end.</summary>
public class LoopingSFX
{
    public string Tag { get; set; } = "";
    public Source? BeginAudioSource { get; set; }
    public Source? LoopAudioSource { get; set; }
    public Source? EndAudioSource { get; set; }
    public float Volume { get; set; }                                                     // kept while muted

    public bool IsBusy => IsUnderway(BeginAudioSource) || IsUnderway(LoopAudioSource) || IsUnderway(EndAudioSource);

    static bool IsUnderway(Source? part) => part != null && (part.IsPlaying || part.Sample > 0);

    public void Play()
    {
        if (BeginAudioSource == null) LoopAudioSource?.Play();
        else if (!BeginAudioSource.IsPlaying && LoopAudioSource is { IsPlaying: false })
        {
            // Both are planned on the same clock: the loop rises in the last 10 ms of its beginning.
            double start = Speaker.Clock + 0.02;
            BeginAudioSource.PlayAt(start);
            LoopAudioSource.PlayAt(start + BeginAudioSource.Sound!.Samples / (double)BeginAudioSource.Sound.Rate - 0.01);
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

    /// <summary>A loop that waits for its beginning to end is held together with it, and goes on waiting for the rest.</summary>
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
