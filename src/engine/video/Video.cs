namespace Engine;

public sealed class Video : EngineObject
{
    public Video(string scene, float length, int width, int height, float rate = 30) { }
    public float Length { get; }
    public int Width { get; }
    public int Height { get; }
    public float Rate { get; }
    public List<(string language, Sound sound)> Tracks { get; } = [];
}

public sealed class VideoPlayer : Component
{
    public Video? Video { get; set; }
    public string Address { get; set; } = "";                                             // an address reports Failed, unless the catalogue has it
    public RenderTexture? Picture { get; }
    public double Position { get; set; }
    public bool Loops { get; set; }
    public float Speed { get; set; }
    public int Track { get; set; }
    public float Volume { get; set; }
    public Source? Output { get; set; }                                                   // null = the speaker
    public void Prepare() { }
    public void Play() { }
    public void Pause() { }
    public void Stop() { }
    public bool IsPrepared { get; }
    public bool IsPlaying { get; }
    public bool IsPaused { get; }
    public event Action? Prepared { add { } remove { } }
    public event Action? Started { add { } remove { } }
    public event Action? FrameReady { add { } remove { } }
    public event Action? Ended { add { } remove { } }
    public event Action? Sought { add { } remove { } }
    public event Action<string>? Failed { add { } remove { } }
}
