using System.Collections;
using VelMora.Extensions;
using Vorel.Sprites;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Slows time down while the fairy points at the meter that fills with the items of this road segment.</summary>
public class SegmentFTUXSlowDownState : SegmentFTUXTaggedState
{
    public const string EVENT_SLOW_DOWN_TUTORIAL = "EventSlowDownTutorial";
    const float FADE_TIME = 0.25f, FADE_MIN = 0.25f, RowLength = SegmentSequencerContext.PATH_ITEM_SEPARATION;

    [Stored] public float m_SlowMoTimeScale = 0.5f, m_EaseTime = 0.5f, m_DistanceToTriggerSlowMo, m_SlowMoDistance;
    [Stored] public Node? m_IdleTransform, m_ElementToHide, m_RideIntroRoot;

    RideIntroUI? m_RideIntro;
    float m_CurrentDistance, m_SegmentDistance;
    bool m_IsInSlowMo;
    StoppableCoroutine? easing;

    bool InSlowMoZone() => m_DistanceToTriggerSlowMo <= m_CurrentDistance && !AfterSlowMoZone();
    bool AfterSlowMoZone() => m_CurrentDistance >= m_DistanceToTriggerSlowMo + m_SlowMoDistance;

    public override void OnBegin()
    {
        base.OnBegin();
        FrameUpdateVariables.OnMovementUpdated += UpdateMovement;
        if (LessonSegment is not { } segment)
        {
            IsDone = true;
            return;
        }
        m_SegmentDistance = segment.Length * RowLength;
        if (m_DistanceToTriggerSlowMo >= m_SegmentDistance) m_DistanceToTriggerSlowMo = m_SegmentDistance * 0.5f;
        Lessons.PlayerContext.IsUpdatingHealth = false;
        Lessons.PlayerController.InputDisabled = false;
        Lessons.GameScenePauseManager.IsActive = false;
        Lessons.Hint?.SetIdlePosition(m_IdleTransform);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_SLOW_DOWN_TUTORIAL, m_SegmentFTUXStateId));
        m_RideIntro = m_RideIntroRoot?.Find<RideIntroUI>(true);
    }

    void UpdateMovement(Vector3 movement)
    {
        m_CurrentDistance += movement.Z;
        if (m_IsInSlowMo)
        {
            if (AfterSlowMoZone()) StartEasing(EndSlowMotion());
        }
        else if (m_SegmentDistance > 0 && InSlowMoZone()) StartEasing(BeginSlowMotion());
        if (!IsDone && m_SegmentDistance > 0 && m_CurrentDistance >= m_SegmentDistance) IsDone = true;
    }

    void StartEasing(IEnumerator steps)
    {
        easing?.Stop();
        easing = this.StartStoppableCoroutine(steps);
    }

    IEnumerator BeginSlowMotion()
    {
        FadeHideElement(false);
        ScaleRideIntro(true);
        m_IsInSlowMo = true;
        Lessons.FadeOverlayIn();
        Lessons.Hint?.PlayTapMeHint();
        return EaseTimeScale(m_SlowMoTimeScale);
    }

    IEnumerator EndSlowMotion()
    {
        FadeHideElement(true);
        ScaleRideIntro(false);
        m_IsInSlowMo = false;
        IEnumerator steps = EaseTimeScale(1);
        while (steps.MoveNext()) yield return steps.Current;
        Lessons.FadeOverlayOut();
        Lessons.Hint?.StopHint();
        ReportCompletion();
    }

    // Runs in real time, so the scaled frame time is divided by the time scale.
    IEnumerator EaseTimeScale(float target)
    {
        float from = target < 1 ? 1 : m_SlowMoTimeScale;
        for (float t = 0; t < m_EaseTime;)
        {
            t = Math.Clamp(t + Time.Delta / Time.Scale, 0, m_EaseTime);
            Time.Slow(this, Maths.Lerp(from, target, t / m_EaseTime));
            CustomAudioManager.Current?.SetSFXPitch(Time.Scale);
            if (Lessons.Hint?.FairyGuide?.Animator is { } animator) animator.Speed = 1 / Time.Scale;
            if (t < m_EaseTime) yield return null;
        }
    }

    // Dims the element that this lesson is not about, or restores it.
    void FadeHideElement(bool fadeIn)
    {
        if (m_ElementToHide == null) return;
        float alpha = fadeIn ? 1 : FADE_MIN;
        WorldText? label = m_ElementToHide.Find<WorldText>();
        VorelSprite[] sprites = m_ElementToHide.FindAll<VorelSprite>();
        List<Renderer> others = [.. m_ElementToHide.FindAll<Renderer>().Where(it => it != label && it.Node.Get<VorelSprite>() == null)];
        if (label != null) this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(label, alpha, FADE_TIME));
        this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprites(sprites, FADE_TIME, alpha));
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(others, alpha, FADE_TIME));
    }

    void ScaleRideIntro(bool grow) => m_RideIntro?.FtuxScale(grow);

    public override void OnEnd()
    {
        base.OnEnd();
        FrameUpdateVariables.OnMovementUpdated -= UpdateMovement;
        if (m_IsInSlowMo) StartEasing(EndSlowMotion());    // a short lesson must not leave the ride slow
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        FrameUpdateVariables.OnMovementUpdated -= UpdateMovement;
    }
}
