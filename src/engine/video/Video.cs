namespace Engine;

/// <summary>A small scene with a length. Nothing is recorded: it is played anew each time, and rendered while somebody watches.</summary>
public sealed class Video(string scene, float length, int width, int height, float rate = 30) : EngineObject
{
    public string Scene { get; } = scene;
    public float Length { get; } = Math.Max(0, length);
    public int Width { get; } = Math.Max(1, width);
    public int Height { get; } = Math.Max(1, height);
    public float FrameRate { get; } = Math.Max(1, rate);                                  // frames per second
    public List<(string language, Sound sound)> Tracks { get; } = [];
}

/// <summary>For anything in a video's scene that follows the video's time. Called once per frame, also after jumps.</summary>
public interface ISeekable
{
    void Seek(float seconds);
}

/// <summary>Where a video is shown.</summary>
public enum VideoOutput { CameraFar, CameraNear, Texture, Material }

/// <summary>How an image is fitted into another aspect ratio.</summary>
public enum VideoFit { None, Height, Width, Inside, Outside, Stretch }
