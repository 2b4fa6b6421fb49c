namespace Engine;

public sealed class Source : Component
{
    public Sound? Sound { get; set; }
    public float Volume { get; set; }
    public float Pitch { get; set; }
    public bool Loops { get; set; }
    public bool IsMute { get; set; }
    public void Play() { }
    public void PlayIn(float seconds) { }
    public void PlayAt(double clock) { }
    public void EndAt(double clock) { }
    public void PlayOver(Sound sound, float volume = 1) { }                               // one-shot: overlaps, follows Volume, outlives a change of Sound
    public void Pause() { }
    public void Resume() { }
    public void Stop() { }
    public bool IsPlaying { get; }
    public float Position { get; set; }
    public int Sample { get; set; }
    public Action<float[], int>? Filter { get; set; }                                     // on the mixing thread
}

// beside a source
public sealed class LowPass : Component
{
    public float Cutoff { get; set; }
    public float Resonance { get; set; }
}
