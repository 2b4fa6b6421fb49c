using VelMora.Extensions;
using Vorel.Patterns.States;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The stable's fairy: shows how to turn the wheel and how to brush, and carries a fruit to the horse.</summary>
public class StableFairyGuideBehaviour : HintFairyGuideBehaviour
{
    public const float ANIMATION_TIME_WHEEL = 2, ANIMATION_TIME_BRUSH = 2.1f, FADE_IN_IDLE = 0.4f, BEHIND_Z_VALUE = 5;

    [Stored] public Node? m_OffscreenAnchor, m_ScrollWheelAnchor;
    [Stored] public Vector3 m_DraggOffset = new(70, 0, -50);
    readonly Timer m_BehaviourTimer = new();
    bool m_isPlaying;
    Action? m_OnFadeOutDone;

    public bool IsPlaying => m_isPlaying;
    Node? Model => m_FairyGuide?.FairyGuide?.Node;

    [Pausable] protected override void OnFrame() => m_BehaviourTimer.Update();

    public void SetFairyGuideSpeed(float speed) => m_FairyGuide?.FlightSpeed = speed;

    public void MoveOffscreen(bool snapToPosition) => Idle(m_OffscreenAnchor?.Position, snapToPosition);

    public void MoveFairyZPostion(bool behind, bool snapToPosition) =>
        Idle(Model is { } model ? model.Position with { Z = behind ? BEHIND_Z_VALUE : m_OffscreenAnchor?.Position.Z ?? 0 } : null, false);

    void Idle(Vector3? target, bool snaps)
    {
        m_BehaviourTimer.Stop();
        if (target is not { } position || m_FairyGuide == null) return;
        if (snaps) StopMoving();
        m_FairyGuide.IdleAt(position, snaps);
    }

    void StopMoving()
    {
        m_FairyGuide!.ClearCallbacks();
        m_FairyGuide.CancelMovement();
    }

    public void EnableFairyBody(bool enable) => m_FairyGuide?.EnableFairyBody(enable);

    public void FadeInIdle(Vector3 position, bool snapToPosition, Action? onDone)
    {
        if (m_FairyGuide?.FairyGuide is { } fairy) fairy.IsHovering = false;
        Idle(position, snapToPosition);
        Fade(1, FADE_IN_IDLE, onDone);
    }

    public void PlayPointAt(Vector3 position, FairyGuideContext.ePointDirection direction, bool snapTo, Action? onDone)
    {
        m_BehaviourTimer.Stop();
        if (m_FairyGuide == null) return;
        if (snapTo) StopMoving();
        m_FairyGuide.TapMeAt(position, snapTo, direction, onDone);
        Fade(1, FAIRY_FADE_TIME);
    }

    public void PlayScrollWheelAnimation(bool snapToPosition, Action? onDone)
    {
        if (m_ScrollWheelAnchor != null) Demonstrate(m_ScrollWheelAnchor.Position, snapToPosition, ANIMATION_TIME_WHEEL, () => m_FairyGuide!.ScrollWheelAt());
    }

    public void PlayBrushCharacter(Vector3 position, bool snapToPosition) =>
        Demonstrate(position, snapToPosition, ANIMATION_TIME_BRUSH, () => m_FairyGuide!.SetBrushState());

    void Demonstrate(Vector3 position, bool snaps, float time, Action gesture)
    {
        if (m_FairyGuide == null) return;
        m_isPlaying = true;
        m_BehaviourTimer.Stop();
        FadeInIdle(position, snaps, () =>
        {
            gesture();
            m_BehaviourTimer.OnDone = OnBehaviourTimerDone;
            m_BehaviourTimer.Start(time);
        });
    }

    void OnBehaviourTimerDone() => FairyGuideFadeOut(null, false);

    /// <summary>If it is called repeatedly, only the last callback runs.</summary>
    public void FairyGuideFadeOut(Action? onDone, bool immediate)
    {
        m_OnFadeOutDone = onDone;
        m_BehaviourTimer.Stop();
        m_BehaviourTimer.OnDone = null;
        StopHint(AnimationDone, immediate);
    }

    void AnimationDone()
    {
        m_FairyGuide?.SetIdleState();
        m_isPlaying = false;
        Pending.Take(ref m_OnFadeOutDone)?.Invoke();
    }

    public void PlayDragItem(Node item, Vector3 endPosition, FairyGuideContext.ePointDirection pointDirection, Action? onDone)
    {
        m_BehaviourTimer.Stop();
        if (m_FairyGuide == null || Model is not { } model) return;
        Tween.KillAll(model);
        Tween.KillAll(item);
        item.SetParent(m_FairyGuide.Node);
        item.Position = model.Position + m_DraggOffset;
        item.Active = true;
        m_FairyGuide.SetTapMeState(pointDirection, null);
        Fly(item, endPosition + m_DraggOffset);
        Fly(model, endPosition + m_DraggOffset).OnComplete(() => onDone?.Invoke());
    }

    Tween Fly(Node node, Vector3 target) => Tween.Move(node, target, m_FairyGuide!.FlightSpeed / 2).AtSpeed().With(Ease.InOutQuad);

    public void FairyGuideFlyStraight(Node targetNode, Action? onDone)
    {
        FadeExtensions.SetRendererAlpha(m_FairyRenderers, 1, false);
        m_BehaviourTimer.Stop();
        if (m_FairyGuide?.FairyGuide is not { } fairy) return;
        fairy.IsHovering = false;
        m_FairyGuide.SetLookAt(targetNode);
        m_FairyGuide.SetLookAtState(true);
        Fly(fairy.Node, targetNode.Position).OnComplete(() => onDone?.Invoke());
    }

    public void SetLookAt(Node lookAt) => m_FairyGuide?.SetLookAt(lookAt);
}

/// <summary>A tutorial context with access to the fairy.</summary>
public class StableFairyGuideContext : Context
{
    [Stored] public StableFairyGuideBehaviour? m_FairyGuide;
    public StableFairyGuideBehaviour? FairyGuide => m_FairyGuide;
}
