using System.Collections;
using Vorel.Cameras;

namespace Velmora;

/// <summary>Takes a picture of what a camera sees, or of the whole screen. Whoever receives it owns it.</summary>
public class CameraScreenshot : Component, ITieredOptimization
{
    [Stored] public List<Node> m_HiddenObjects = [];
    [Stored] public Camera? m_Camera;
    [Stored] public int m_Part = 1;                                 // of the width and height: what is soft needs few pixels
    RenderTexture? m_RenderTexture;
    float m_CameraSize, m_CameraAspect = 1;
    int waiting;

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
        waiting++;
        var picture = m_RenderTexture!;                             // each request has its own
        if (m_Part > 1) picture = new(picture.Width / m_Part, picture.Height / m_Part);
        m_RenderTexture = null;
        m_Camera?.IsTaken = m_Camera.IsLive;
        Run(m_Camera == null ? TakeScreen(picture, onScreenshotTaken) : TakeCamera(m_Camera, picture, onScreenshotTaken));
    }

    // The texture's shape must not change the framing. The target comes last, or the screen would flash black.
    IEnumerator TakeCamera(Camera camera, RenderTexture picture, Action<Texture?> taken)
    {
        yield return Wait.EndOfFrame;
        if (camera.Exists && camera.TakePicture() is { } drawn) picture = drawn;
        else if (camera.Exists)
        {
            (m_CameraSize, m_CameraAspect) = (camera.Size, camera.Aspect);
            camera.Target = picture;
            (camera.Size, camera.Aspect) = (m_CameraSize, m_CameraAspect);
            camera.Render();
            camera.Target = null;
        }
        Finish(picture, taken);
    }

    IEnumerator TakeScreen(RenderTexture picture, Action<Texture?> taken)
    {
        yield return Wait.EndOfFrame;
        RenderTexture.Draw(null, picture);
        Finish(picture, taken);
    }

    void Finish(RenderTexture picture, Action<Texture?> taken)
    {
        if (--waiting == 0) foreach (var it in m_HiddenObjects)
            it?.Active = true;
        taken(picture);
    }

    /// <summary>The size over which such a picture fills the window; the interface may see less of it.</summary>
    public static Vector3 GetScreenshotScale() => CameraManager.Instance.GUICamera is { } camera
        ? new(2 * camera.Size * camera.Aspect / camera.Viewport.Width, 2 * camera.Size / camera.Viewport.Height, 1) : Vector3.One;
}
