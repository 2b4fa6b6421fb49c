using Vorel.Achievements;
using Vorel.Cameras;

namespace Velmora;

/// <summary>Brings the cameras from the picture of the screen that was left to the screen that comes.
/// All moves are told as one height; each camera follows it with a scale and an offset of its own.</summary>
public abstract class BaseTransitionController : Component
{
    public enum eTransitionDirection { UP, DOWN }

    public readonly record struct sCameraInfo(Camera Camera, float Scale = 1, Vector3 Offset = default);

    [Stored] public float m_HorizontalScrollSpeed, m_VerticalScrollSpeed = 3000;
    [Stored] public Node? m_UpwardTarget, m_DownwardTarget;
    [Stored] public Renderer? m_UpwardScreenshotRenderer, m_DownwardScreenshotRenderer;
    [Stored] public ApplyProgressionShader? m_ProgressionShaderController;
    protected readonly InterpolateValue m_Interpolation = new();
    protected readonly List<sCameraInfo> m_Cameras = [];
    protected eTransitionDirection m_Direction = eTransitionDirection.DOWN;
    protected Node? m_StartTransform, m_TargetTransform;
    Texture? m_ScreenshotTexture;
    Action? m_OnMoveToTarget, m_OnTransitionComplete;

    /// <summary>Nothing moves before the screen that comes is there.</summary>
    public bool SceneIsLoaded { get; set; }
    public Texture? ScreenshotTexture => m_ScreenshotTexture;

    public virtual void Initialize(eTransitionDirection direction, Action? onMoveToTarget, Action? onDone)
    {
        (m_Direction, m_OnMoveToTarget, m_OnTransitionComplete) = (direction, onMoveToTarget, onDone);
        (m_StartTransform, m_TargetTransform) = direction == eTransitionDirection.UP ? (m_DownwardTarget, m_UpwardTarget) : (m_UpwardTarget, m_DownwardTarget);
        m_Cameras.Clear();
        AddCamera(CameraManager.Instance.MainCamera);
        if (CameraManager.Instance.GUICamera is { } gui) AddCamera(gui);
        m_ProgressionShaderController?.Initialize(CustomAchievementManager.Instance.GetProgressionState());
    }

    public void AddCamera(Camera camera) => m_Cameras.Add(new(camera));
    public void AddCamera(Camera camera, float scale, Vector3 offset) => m_Cameras.Add(new(camera, scale, offset));

    /// <summary>From now on the picture is the controller's own.</summary>
    public void SetTexture(Texture? texture)
    {
        if (texture == null) return;
        m_ScreenshotTexture = texture;
        var seen = CameraManager.Instance.GUICamera?.Viewport ?? new(0, 0, 1, 1);           // its bars would cover the screen that comes
        foreach (var quad in (Renderer?[])[m_UpwardScreenshotRenderer, m_DownwardScreenshotRenderer])
        {
            if (quad == null || !quad.Enabled || quad.SharedMaterial == null) continue;
            quad.Material.Picture = texture;
            (quad.Material.PictureScale, quad.Material.PictureOffset) = (new(seen.Width, seen.Height), new(seen.X, seen.Y));
            quad.Node.LocalScale = CameraScreenshot.GetScreenshotScale() * new Vector3(seen.Width, seen.Height, 1);
        }
    }

    public abstract void StartTransition();

    protected void SetCameraHeight(float height)
    {
        foreach (var it in m_Cameras)
            if (it.Camera.Exists) it.Camera.Node.Position = it.Camera.Node.Position with { Y = height * it.Scale + it.Offset.Y };
    }

    protected void TellMoveToTarget() => Once.Take(ref m_OnMoveToTarget)?.Invoke();

    protected void TellComplete()
    {
        Destroy(m_ScreenshotTexture);
        m_ScreenshotTexture = null;
        Once.Take(ref m_OnTransitionComplete)?.Invoke();
    }
}
