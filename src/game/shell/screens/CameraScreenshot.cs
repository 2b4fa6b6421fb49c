using System.Collections;
using Vorel.Cameras;

namespace Velmora;

/// <summary>Captures what a camera sees, or the whole screen. The receiver owns the texture.</summary>
public class CameraScreenshot : Component, ITieredOptimization
{
    [Stored] public List<Node> m_HiddenObjects = [];
    [Stored] public Camera? m_Camera;
    [Stored] public int m_Downscale = 1;                            // divides width and height: a blurred image needs few pixels
    RenderTexture? m_RenderTexture;
    float m_CameraSize, m_CameraAspect = 1;
    int pendingCount;

    public void HighEndOptimization() => m_RenderTexture = new(Host.Width, Host.Height);
    public void MidEndOptimization() => m_RenderTexture = new(2048, 1024);
    public void LowEndOptimization() => m_RenderTexture = new(1024, 512);
    public void LowEndAndroidOptimization() => LowEndOptimization();

    public void TakeScreenshot(Action<Texture?> onScreenshotTaken)
    {
        if (m_Camera == null) m_Camera = Node.Get<Camera>();
        TieredOptimizationHelper.Optimize(this);
        foreach (var it in m_HiddenObjects)
            it?.Active = false;
        pendingCount++;
        var texture = m_RenderTexture!;                             // each request gets its own
        if (m_Downscale > 1) texture = new(texture.Width / m_Downscale, texture.Height / m_Downscale);
        m_RenderTexture = null;
        m_Camera?.WillCapture = m_Camera.IsLive;
        Run(m_Camera == null ? CaptureScreen(texture, onScreenshotTaken) : CaptureCamera(m_Camera, texture, onScreenshotTaken));
    }

    // The texture's shape must not change the framing. The target is set only at the end of the frame, or the screen would flash black.
    IEnumerator CaptureCamera(Camera camera, RenderTexture texture, Action<Texture?> onTaken)
    {
        yield return Wait.EndOfFrame;
        if (camera.Exists && camera.Capture() is { } drawn) texture = drawn;
        else if (camera.Exists)
        {
            (m_CameraSize, m_CameraAspect) = (camera.Size, camera.Aspect);
            camera.Target = texture;
            (camera.Size, camera.Aspect) = (m_CameraSize, m_CameraAspect);
            camera.Render();
            camera.Target = null;
        }
        Finish(texture, onTaken);
    }

    IEnumerator CaptureScreen(RenderTexture texture, Action<Texture?> onTaken)
    {
        yield return Wait.EndOfFrame;
        RenderTexture.Blit(null, texture);
        Finish(texture, onTaken);
    }

    void Finish(RenderTexture texture, Action<Texture?> onTaken)
    {
        if (--pendingCount == 0) foreach (var it in m_HiddenObjects)
            it?.Active = true;
        onTaken(texture);
    }

    /// <summary>Returns the size at which a screenshot fills the window. The GUI camera may show only a part of it.</summary>
    public static Vector3 GetScreenshotScale() => CameraManager.Instance.GUICamera is { } camera
        ? new(2 * camera.Size * camera.Aspect / camera.Viewport.Width, 2 * camera.Size / camera.Viewport.Height, 1) : Vector3.One;
}
