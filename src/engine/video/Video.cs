namespace Engine;

/// <summary>A film: a small stage with a length. Nothing is recorded; it is acted anew each time and filmed as somebody watches.</summary>
public sealed class Video(string scene, float length, int width, int height, float rate = 30) : EngineObject
{
    public string Scene { get; } = scene;
    public float Length { get; } = Math.Max(0, length);
    public int Width { get; } = Math.Max(1, width);
    public int Height { get; } = Math.Max(1, height);
    public float Rate { get; } = Math.Max(1, rate);                                       // pictures a second
    public List<(string language, Sound sound)> Tracks { get; } = [];
}

/// <summary>Somebody on a film's stage who acts by the film's time. He is told each moment once, after jumps too.</summary>
public interface IFilmed
{
    void Show(float seconds);
}

/// <summary>Where a film's picture goes.</summary>
public enum VideoPlace { CameraFar, CameraNear, Texture, Material }

/// <summary>How a picture is laid into another shape.</summary>
public enum VideoFit { None, Height, Width, Inside, Outside, Stretch }
