namespace Engine;

// plain named clips
public sealed class ClipPlayer : Component
{
    public List<Clip> Clips = [];
    public bool IsUnscaled;
    public void Play(string clip) { }
    public void Queue(string clip) { }
    public void Stop() { }
    public bool IsPlaying { get; }
    public float LengthOf(string clip) => default!;
    public float TimeOf(string clip) => default!;
    public void SetTime(string clip, float time) { }
    public void SetSpeed(string clip, float speed) { }
}
