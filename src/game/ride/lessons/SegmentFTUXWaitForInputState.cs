using Vorel.Patterns.Observer;
using Vorel.Pausing;
using eSwipeDirection = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora;

/// <summary>Stops the ride in front of an obstacle until the swipe comes that leads past it.</summary>
public class SegmentFTUXWaitForInputState : SegmentFTUXTaggedState
{
    public const string EVENT_SWIPE_HINT = "EventPauseForInput";
    public const float DEFAULT_PAUSE_DISTANCE = 5;
    const float SaidAgain = 0.67f;                                                         // of its patience; most have found the way before

    [Stored] public eSwipeDirection m_TargetDirection;
    [Stored] public float m_PauseDistance = DEFAULT_PAUSE_DISTANCE;

    /// <summary>A child that only watches is not held up for ever: after these seconds the horse finds the way itself. 0: it waits.</summary>
    [Stored] public float m_Patience;

    PathItem? m_NextObstacle;
    bool m_ObstaclePassed, m_IsPausedForInput;
    float waited;

    static float Rider => FrameUpdateVariables.CenteredPosition.Z;

    public override void OnBegin()
    {
        base.OnBegin();
        (m_NextObstacle, m_ObstaclePassed, m_IsPausedForInput) = (null, false, false);
        m_SegmentFTUXContext.PlayerContext.OnSegmentStarted += StartNewSegment;
        if (Lesson is null)
        {
            IsDone = true;
            return;
        }
        m_SegmentFTUXContext.PlayerContext.IsUpdatingHealth = false;
        m_SegmentFTUXContext.PlayerController.InputDisabled = true;
        m_SegmentFTUXContext.GameScenePauseManager.IsActive = false;
        m_SegmentFTUXContext.PlayerController.SwipeDetector.RegisterObserver(this);
        RegisterObserver(m_SegmentFTUXContext.PlayerController);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (IsDone) return;
        if (m_IsPausedForInput)
        {
            if (!PauseManager.Instance.IsPaused) PauseForInput();
            bool isEarly = waited < m_Patience * SaidAgain;
            waited += Time.RealDelta;
            if (isEarly && waited >= m_Patience * SaidAgain)
                VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource($"FTUX_SWIPE_{m_TargetDirection}"), null, null);
            if (m_Patience > 0 && waited >= m_Patience) GoOn(m_TargetDirection);
        }
        else if (m_NextObstacle != null)
        {
            if (m_NextObstacle.Node.Position.Z - Rider <= m_PauseDistance) PauseForInput();
        }
        else if (!m_ObstaclePassed) FindNextObstacleForPause();
    }

    void FindNextObstacleForPause()
    {
        float nearest = float.MaxValue;
        foreach (var items in m_SegmentFTUXContext.ObstacleGenerator.AllInUse)
            foreach (PathItem item in items)
            {
                float distance = item.Node.Position.Z - Rider;
                if (distance <= m_PauseDistance || distance >= nearest) continue;
                (nearest, m_NextObstacle) = (distance, item);
            }
        if (m_NextObstacle == null) IsDone = true;
    }

    void PauseForInput()
    {
        if (m_IsPausedForInput && PauseManager.Instance.IsPaused) return;
        if (m_SegmentFTUXContext.Hint is { IsPlaying: false } hint) hint.PlaySwipeHint(m_TargetDirection, true);
        if (!m_IsPausedForInput) (waited, m_SegmentFTUXContext.Obstacle) = (0, m_NextObstacle?.Node);
        m_IsPausedForInput = true;
        PauseManager.Instance.Pause();
        m_SegmentFTUXContext.FadeOverlayIn();
    }

    public override void OnNotify(ISubject subject, object? args)
    {
        if (!m_IsPausedForInput || !PauseManager.Instance.IsPaused || args is not eSwipeDirection direction) return;
        if (direction == m_TargetDirection) GoOn(direction);
        else
        {
            m_SegmentFTUXContext.Refuse();
            m_SegmentFTUXContext.PlayerController.SwipeDetector.Reset();             // the next try counts again
        }
    }

    void GoOn(eSwipeDirection direction)
    {
        NotifyObservers(direction);
        m_NextObstacle = null;
        m_ObstaclePassed = true;
        TellCompletion();
        UnPause();
    }

    void UnPause()
    {
        m_SegmentFTUXContext.Hint?.StopHint();
        m_IsPausedForInput = false;
        PauseManager.Instance.Resume();
        m_SegmentFTUXContext.FadeOverlayOut();
    }

    void StartNewSegment(string segmentId)
    {
        if (!IsDone && segmentId != m_FTUXSegmentTag) IsDone = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        m_SegmentFTUXContext.Obstacle = null;
        m_SegmentFTUXContext.PlayerContext.OnSegmentStarted -= StartNewSegment;
        UnregisterObserver(m_SegmentFTUXContext.PlayerController);
        m_SegmentFTUXContext.PlayerController.SwipeDetector.UnregisterObserver(this);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (CurrentContext is SegmentFTUXContext { m_PlayerController.m_SwipeDetector: { } swipes }) swipes.UnregisterObserver(this);
    }
}
