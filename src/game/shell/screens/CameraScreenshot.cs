using System.Numerics;
using Engine;
using Vorel.Cameras;

namespace Velmora;

/// Takes a picture of what a camera sees.
public partial class CameraScreenshot : Component
{
    [Stored] public Camera? m_Camera;

    public void TakeScreenshot(Action<Texture?> onScreenshotTaken) => onScreenshotTaken(null);

    /// The size over which such a picture fills the interface's view.
    public static Vector3 GetScreenshotScale() =>
        CameraManager.Instance.GUICamera is { } camera ? new(2 * camera.Size * camera.Aspect, 2 * camera.Size, 1) : Vector3.One;
}
