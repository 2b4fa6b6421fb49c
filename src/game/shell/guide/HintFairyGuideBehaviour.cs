using VelMora.Extensions;
using Vorel.Curves;
using Vorel.Extensions;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>A fairy who appears for a hint and disappears after it.</summary>
public class HintFairyGuideBehaviour : FairyGuideBehaviour
{
    public const float FAIRY_FADE_TIME = 0.2f;

    [Stored] public Vector3 m_FairyGuideScale = new(250, 250, 250);
    [Stored] public float m_FairySpeed = 800;
    [Stored] public FairyGuideContext.ePointDirection m_PointDirection = FairyGuideContext.ePointDirection.LEFT;
    [Stored] public Node? m_IdleTransform;                                                  // where she points from
    protected readonly List<Renderer> m_FairyRenderers = [];
    Action? m_OnHintDone;

    public override void Initialize()
    {
        base.Initialize();
        if (m_FairyGuide == null) return;
        m_FairyGuide.ResizeFairyGuide(m_FairyGuideScale);
        m_FairyGuide.FlightSpeed = m_FairySpeed;
        m_FairyGuide.IsHandlingPauseManager = false;
        m_FairyGuide.PointDirection = m_PointDirection;
        Node.ChangeLayersRecursively("UI");
        m_FairyGuide.Node.FindAll(m_FairyRenderers, includeInactive: true);
        FadeExtensions.SetRendererAlpha(m_FairyRenderers, 0, false);
    }

    protected void Fade(float alpha, float time, Action? onDone = null) =>
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_FairyRenderers, alpha, time, onDone));

    public void PlaySwipeHint(BezierPath path, Vector3 startPosition, Node? orientationTransform, Action? onDone)
    {
        if (m_FairyGuide?.FairyGuide is not { } fairy) return;
        fairy.Node.Position = startPosition;
        Fade(1, FAIRY_FADE_TIME, () =>
        {
            m_OnHintDone = onDone;
            if (orientationTransform != null) m_FairyGuide.SetOrientationTransform(orientationTransform);
            m_FairyGuide.FollowPath(path, eFairyGuideStateId.IDLE_STATE, OnFollowPathDone);
        });
    }

    void OnFollowPathDone()
    {
        m_FairyGuide!.ClearOrientation(false);
        Fade(0, FAIRY_FADE_TIME);
        Pending.Take(ref m_OnHintDone)?.Invoke();
    }

    public void PlayTapMeHint()
    {
        if (m_IdleTransform == null || m_FairyGuide == null) return;
        m_OnHintDone = null;
        m_FairyGuide.ClearCallbacks();
        m_FairyGuide.CancelMovement();
        m_FairyGuide.ClearOrientation(true);
        if (m_FairyGuide.FairyGuide is { } fairy) fairy.ForceParticles = true;
        m_FairyGuide.TapMeAt(m_IdleTransform.Position, true, m_PointDirection, null);
        Fade(1, FAIRY_FADE_TIME);
    }

    public virtual void StopHint(Action? onFadeDone, bool immediate)
    {
        StopCoroutines();
        Fade(0, immediate ? 0 : FAIRY_FADE_TIME, onFadeDone);
        m_OnHintDone = null;
        if (m_FairyGuide == null) return;
        m_FairyGuide.ClearCallbacks();
        m_FairyGuide.CancelMovement();
    }

    public void SetIdlePosition(Node idleTransform) => m_IdleTransform = idleTransform;
    public void SetFairyAtTransform(Node idleTransform) => m_FairyGuide?.IdleAt(idleTransform.Position, true);
}
