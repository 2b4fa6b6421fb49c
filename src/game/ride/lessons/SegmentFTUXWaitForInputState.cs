using Vorel.Patterns.Observer;
using Vorel.Pausing;
using eSwipeDirection = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora;

/// <summary>Stops the ride in front of an obstacle until the player makes the swipe that leads past it.</summary>
public class SegmentFTUXWaitForInputState : SegmentFTUXTaggedState
{
    public const string EVENT_SWIPE_HINT = "EventPauseForInput";
    public const float DEFAULT_PAUSE_DISTANCE = 5;
    const float ReminderRatio = 0.67f;                                                     // share of m_Timeout after which a voice asks for the swipe

    [Stored] public eSwipeDirection m_TargetDirection;
    [Stored] public float m_PauseDistance = DEFAULT_PAUSE_DISTANCE;

    /// <summary>Seconds after which the horse goes on by itself, so that a child who only watches is not stuck. 0: waits forever.</summary>
    [Stored] public float m_Timeout;

    PathItem? m_NextObstacle;
    bool m_ObstaclePassed, m_IsPausedForInput;
    float waitTime;

    static float PlayerDepth => FrameUpdateVariables.CenteredPosition.Z;

    public override void OnBegin()
    {
        base.OnBegin();
        (m_NextObstacle, m_ObstaclePassed, m_IsPausedForInput) = (null, false, false);
        Lessons.PlayerContext.OnSegmentStarted += StartNewSegment;
        if (LessonSegment is null)
        {
            IsDone = true;
            return;
        }
        Lessons.PlayerContext.IsUpdatingHealth = false;
        Lessons.PlayerController.InputDisabled = true;
        Lessons.GameScenePauseManager.IsActive = false;
        Lessons.PlayerController.SwipeDetector.RegisterObserver(this);
        RegisterObserver(Lessons.PlayerController);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (IsDone) return;
        if (m_IsPausedForInput)
        {
            if (!Time.IsPaused) PauseForInput();
            bool isEarly = waitTime < m_Timeout * ReminderRatio;
            waitTime += Time.RealDelta;
            if (isEarly && waitTime >= m_Timeout * ReminderRatio)
                VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource($"FTUX_SWIPE_{m_TargetDirection}"), null, null);
            if (m_Timeout > 0 && waitTime >= m_Timeout) ContinueRide(m_TargetDirection);
        }
        else if (m_NextObstacle != null)
        {
            if (m_NextObstacle.Node.Position.Z - PlayerDepth <= m_PauseDistance) PauseForInput();
        }
        else if (!m_ObstaclePassed) FindNextObstacleForPause();
    }

    void FindNextObstacleForPause()
    {
        float nearest = float.MaxValue;
        foreach (var items in Lessons.ObstacleGenerator.AllInUse)
            foreach (PathItem item in items)
            {
                float distance = item.Node.Position.Z - PlayerDepth;
                if (distance <= m_PauseDistance || distance >= nearest) continue;
                (nearest, m_NextObstacle) = (distance, item);
            }
        if (m_NextObstacle == null) IsDone = true;
    }

    void PauseForInput()
    {
        if (m_IsPausedForInput && Time.IsPaused) return;
        if (Lessons.Hint is { IsPlaying: false } hint) hint.PlaySwipeHint(m_TargetDirection, true);
        if (!m_IsPausedForInput) (waitTime, Lessons.Obstacle) = (0, m_NextObstacle?.Node);
        m_IsPausedForInput = true;
        PauseManager.Instance.Pause();
        Lessons.FadeOverlayIn();
    }

    public override void OnNotify(ISubject subject, object? args)
    {
        if (args is not eSwipeDirection direction) return;
        bool isSwipeExpected = m_IsPausedForInput && Time.IsPaused;
        if (isSwipeExpected && direction == m_TargetDirection) ContinueRide(direction);
        else
        {
            if (isSwipeExpected) Lessons.RejectSwipe();
            Lessons.PlayerController.SwipeDetector.Reset();             // allows another try, or the same swipe a moment later
        }
    }

    void ContinueRide(eSwipeDirection direction)
    {
        NotifyObservers(direction);
        m_NextObstacle = null;
        m_ObstaclePassed = true;
        ReportCompletion();
        UnPause();
    }

    void UnPause()
    {
        Lessons.Hint?.StopHint();
        m_IsPausedForInput = false;
        PauseManager.Instance.Resume();
        Lessons.FadeOverlayOut();
    }

    void StartNewSegment(string segmentId)
    {
        if (!IsDone && segmentId != m_FTUXSegmentTag) IsDone = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        Lessons.Obstacle = null;
        Lessons.PlayerContext.OnSegmentStarted -= StartNewSegment;
        UnregisterObserver(Lessons.PlayerController);
        Lessons.PlayerController.SwipeDetector.UnregisterObserver(this);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (CurrentContext is SegmentFTUXContext { m_PlayerController.m_SwipeDetector: { } swipeDetector }) swipeDetector.UnregisterObserver(this);
    }
}
