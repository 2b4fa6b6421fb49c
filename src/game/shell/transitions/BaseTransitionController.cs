using Vorel.Achievements;
using Vorel.Cameras;

namespace Velmora;

/// <summary>Moves the cameras from a screenshot of the previous screen to the next screen.
/// All movement is expressed as one height, which each camera follows with its own scale and offset.</summary>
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

    /// <summary>Set when the next screen has loaded; nothing moves before that.</summary>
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

    /// <summary>Hands the screenshot over to the controller.</summary>
    public void SetTexture(Texture? texture)
    {
        if (texture == null) return;
        m_ScreenshotTexture = texture;
        var viewport = CameraManager.Instance.GUICamera?.Viewport ?? new(0, 0, 1, 1);       // the letterbox bars would cover the next screen
        foreach (var quad in (Renderer?[])[m_UpwardScreenshotRenderer, m_DownwardScreenshotRenderer])
        {
            if (quad == null || !quad.Enabled || quad.SharedMaterial == null) continue;
            quad.Material.Texture = texture;
            (quad.Material.TextureScale, quad.Material.TextureOffset) = (new(viewport.Width, viewport.Height), new(viewport.X, viewport.Y));
            quad.Node.LocalScale = CameraScreenshot.GetScreenshotScale() * new Vector3(viewport.Width, viewport.Height, 1);
        }
    }

    public abstract void StartTransition();

    protected void SetCameraHeight(float height)
    {
        foreach (var it in m_Cameras)
            if (it.Camera.Exists) it.Camera.Node.Position = it.Camera.Node.Position with { Y = height * it.Scale + it.Offset.Y };
    }

    protected void NotifyMoveToTarget() => Pending.Take(ref m_OnMoveToTarget)?.Invoke();

    protected void NotifyComplete()
    {
        Destroy(m_ScreenshotTexture);
        m_ScreenshotTexture = null;
        Pending.Take(ref m_OnTransitionComplete)?.Invoke();
    }
}
