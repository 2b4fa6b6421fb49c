using System.Numerics;
using Engine;
using VelMora.Extensions;
using Vorel.Curves;
using Vorel.Extensions;
using Vorel.Types.Coroutines;

namespace Velmora;

/// The fairy before the picture: she appears for a hint, shows it and fades again. Pausing does not hold her.
public class HintFairyGuideBehaviour : FairyGuideBehaviour
{
    public const float FAIRY_FADE_TIME = 0.2f;

    protected List<Renderer> m_FairyRenderers = [];
    protected Action? m_OnHintDone;

    [Stored] public Vector3 m_FairyGuideScale = new(250);
    [Stored] public float m_FairySpeed = 800;
    [Stored] public FairyGuideContext.ePointDirection m_PointDirection = FairyGuideContext.ePointDirection.LEFT;
    [Stored] public Node? m_IdleTransform;

    public override void Initialize()
    {
        base.Initialize();
        if (m_FairyGuide == null) return;
        m_FairyGuide.ResizeFairyGuide(m_FairyGuideScale);
        (m_FairyGuide.FlightSpeed, m_FairyGuide.IsHandlingPauseManager, m_FairyGuide.PointDirection) = (m_FairySpeed, false, m_PointDirection);
        Node.ChangeLayersRecursively("UI");
        m_FairyGuide.Node.All(m_FairyRenderers, true);
        FadeExtensions.SetRendererAlpha(m_FairyRenderers, 0, false);
    }

    void Fade(float alpha, Action? onDone = null) => this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_FairyRenderers, alpha, FAIRY_FADE_TIME, onDone));

    public void PlaySwipeHint(BezierPath path, Vector3 startPosition, Node? orientationTransform, Action? onDone)
    {
        if (FairyGuide is not { } fairy) return;
        fairy.Node.Position = startPosition;
        Fade(1, () =>
        {
            m_OnHintDone = onDone;
            if (orientationTransform != null) m_FairyGuide!.SetOrientationTransform(orientationTransform);
            else m_FairyGuide!.ClearOrientation(false);
            m_FairyGuide.FollowPath(path, eFairyGuideStateId.IDLE_STATE, OnFollowPathDone);
        });
    }

    void OnFollowPathDone()
    {
        m_FairyGuide!.ClearOrientation(false);
        Fade(0);
        Action? done = m_OnHintDone;
        m_OnHintDone = null;
        done?.Invoke();
    }

    public void PlayTapMeHint()
    {
        if (m_IdleTransform == null || FairyGuide is not { } fairy) return;
        Interrupt();
        m_FairyGuide!.ClearOrientation(true);
        fairy.ForceParticles = true;
        m_FairyGuide.TapMeAt(m_IdleTransform.Position, true, m_PointDirection, null);
        Fade(1);
    }

    public virtual void StopHint(Action? onFadeDone, bool immediate)
    {
        StopRoutines();
        if (m_FairyGuide == null)
        {
            onFadeDone?.Invoke();
            return;
        }
        if (immediate)
        {
            FadeExtensions.SetRendererAlpha(m_FairyRenderers, 0, false);
            onFadeDone?.Invoke();
        }
        else Fade(0, onFadeDone);
        Interrupt();
    }

    void Interrupt()
    {
        m_OnHintDone = null;
        m_FairyGuide!.ClearCallbacks();
        m_FairyGuide.CancelMovement();
    }

    public void SetIdlePosition(Node? idleTransform) => m_IdleTransform = idleTransform;
    public void SetFairyAtTransform(Node idleTransform) => m_FairyGuide.Alive()?.IdleAt(idleTransform.Position, true);
}
