using VelMora.Extensions;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>An optional soft glow while the power lasts: a second camera whose blurred image is shown on a square quad as high as the view.</summary>
public abstract partial class PowerupContext
{
    const string RideCameraName = "PerspectiveCamera";
    const bool BLUR_DOWNSAMPLE = false;
    const float BLUR_SIZE = 0.4f, GLOW_FADE_TIME = 1;
    const int BLUR_ITERATIONS = 2;

    [Stored] public Camera? m_OutlineCamera;
    [Stored] public Node? m_OutlineQuad;

    Vector3 m_OutlineQuadPos, m_OutlineQuadLocalPos, m_OutlineQuadScale = Vector3.One;
    protected Camera? m_GameSceneCamera;
    BlurEffect? m_Blur;
    StoppableCoroutine? glowFade;
    protected bool m_ShowBlur;

    public virtual void LowEndOptimization() => m_ShowBlur = false;
    public virtual void MidEndOptimization() => m_ShowBlur = m_OutlineCamera != null && m_GameSceneCamera != null;
    public virtual void HighEndOptimization() => m_ShowBlur = m_OutlineCamera != null && m_GameSceneCamera != null;
    public virtual void LowEndAndroidOptimization() => LowEndOptimization();

    void PrepareBlur()
    {
        if (m_OutlineCamera == null) return;
        m_Blur = m_OutlineCamera.Node.Get<BlurEffect>();
        if (m_ShowBlur && m_Blur != null)
        {
            m_Blur.m_DownSample = BLUR_DOWNSAMPLE;
            m_Blur.m_BlurSpread = BLUR_SIZE;
            m_Blur.m_Iterations = BLUR_ITERATIONS;
        }
    }

    public void ToggleOutlineQuad(bool isOn, bool immediate, Action? onComplete = null)
    {
        if (!m_ShowBlur)
        {
            onComplete?.Invoke();
            ShowOutline(false);
            return;
        }
        glowFade?.Stop();
        if (m_OutlineCamera == null) return;
        if (isOn) ShowOutline(true);
        if (m_OutlineQuad?.Get<Renderer>() is not { } quad)
        {
            onComplete?.Invoke();                         // a missing quad must not keep the power from ending
            return;
        }
        if (!isOn) onComplete += () => ShowOutline(false);
        glowFade = this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(quad, isOn ? 1 : 0, immediate ? 0 : GLOW_FADE_TIME, onComplete), true);
    }

    void ShowOutline(bool isOn)
    {
        if (m_OutlineCamera != null) m_OutlineCamera.Enabled = isOn;
        if (m_OutlineQuad != null) m_OutlineQuad.Active = isOn;
    }

    // Keeps the quad in front of the ride camera, wherever it looks.
    void PlaceOutline()
    {
        if (!m_ShowBlur || m_OutlineCamera == null || m_GameSceneCamera == null) return;
        Node outlineNode = m_OutlineCamera.Node, rideNode = m_GameSceneCamera.Node;
        outlineNode.Position = rideNode.Position;
        outlineNode.Forward = rideNode.Forward;
        m_OutlineCamera.FieldOfView = m_GameSceneCamera.FieldOfView;
        if (m_OutlineQuad == null) return;
        m_OutlineQuadPos = outlineNode.Position + Vector3.UnitZ;
        m_OutlineQuad.Position = m_OutlineQuadPos;
        m_OutlineQuadLocalPos = m_OutlineQuad.LocalPosition with { X = 0, Y = 0 };
        m_OutlineQuad.LocalPosition = m_OutlineQuadLocalPos;
        float viewHeight = 2 * Vector3.Distance(outlineNode.Position, m_OutlineQuad.Position) * MathF.Tan(float.DegreesToRadians(m_OutlineCamera.FieldOfView) / 2);
        (m_OutlineQuadScale.X, m_OutlineQuadScale.Y) = (viewHeight, viewHeight);
        m_OutlineQuad.LocalScale = m_OutlineQuadScale;
    }
}
