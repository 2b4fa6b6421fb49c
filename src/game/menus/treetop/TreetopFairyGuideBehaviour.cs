using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Curves;
using Vorel.Flow;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Flies between a few resting places around the tree.</summary>
public class TreetopFairyGuideBehaviour : FairyGuideBehaviour
{
    public enum eState { IDLE, MOVING_OFFSCREEN }

    public static readonly IReadOnlyList<string> INTRO_VIDEO_VIEWS = TreetopView.INTRO_VIDEO_VIEWS;
    public const string EVENT_FAIRY_GUIDE_CHANGE_IDLE = "EventTapFairyGuide";
    public static readonly Vector3 FAIRY_GUIDE_SCALE = new(100);
    public const float IDLE_FAIRY_GUIDE_SPEED = 300, FAST_FAIRY_GUIDE_SPEED = 500, IDLE_TIME = 5, RIPPLE_TIME = 3;
    public static readonly Vector2 APEX_RANGE = new(-200, 200);

    [Stored] public Node m_OffscreenAnchor = null!;
    [Stored] public List<Node> m_IdlePositions = [];
    [Stored] public Vector2 m_IdleHorizontalOffsetRange, m_IdleVerticalOffsetRange;
    [Stored] public Sound? m_FairySwoosh;
    readonly Timer m_IdleTimer = new(), m_TouchRippleTimer = new();
    eState m_State;
    int m_CurrentPosIndex;

    public override void Initialize()
    {
        base.Initialize();
        if (m_FairyGuide == null) return;
        if (FlowManager.Current is { } flow && INTRO_VIDEO_VIEWS.Contains(flow.LastActiveViewKey))
        {
            FairyGuide?.ForceParticles = true;
            m_TouchRippleTimer.OnDone = OnRippleTimerDone;
            m_TouchRippleTimer.Start(RIPPLE_TIME);
        }
        m_FairyGuide.Node.SetLayer(Node.Layer, includeChildren: true);
        m_FairyGuide.ResizeFairyGuide(FAIRY_GUIDE_SCALE);
        m_FairyGuide.FlightSpeed = FAST_FAIRY_GUIDE_SPEED;
        if (PayoffController.IsInPayoff) return;
        m_FairyGuide.IdleAt(m_OffscreenAnchor.Position, true);
        StartIdleTimer();
    }

    void StartIdleTimer()
    {
        m_IdleTimer.OnDone = OnIdleTimerDone;
        m_IdleTimer.Start(IDLE_TIME);
    }

    public void MoveToNextIdle(bool startTimer) => MoveToNextIdle(startTimer, true);

    void MoveToNextIdle(bool startTimer, bool playsSound)
    {
        if (m_FairyGuide == null || m_IdlePositions.Count == 0) return;
        if (startTimer) StartIdleTimer();
        if (playsSound && m_FairySwoosh != null) AudioManager.Instance.PlaySFX(m_FairySwoosh);
        m_State = eState.IDLE;
        m_FairyGuide.FlightSpeed = IDLE_FAIRY_GUIDE_SPEED;
        Vector3 offset = new(Rng.Range(m_IdleHorizontalOffsetRange.X, m_IdleHorizontalOffsetRange.Y),
            Rng.Range(m_IdleVerticalOffsetRange.X, m_IdleVerticalOffsetRange.Y), 0);
        m_FairyGuide.MoveToPosition(m_IdlePositions[m_CurrentPosIndex].Position + offset, Rng.Range(APEX_RANGE.X, APEX_RANGE.Y),
            eFairyGuideStateId.IDLE_STATE, null, Space.World);
        m_CurrentPosIndex = (m_CurrentPosIndex + 1) % m_IdlePositions.Count;
    }

    /// <summary>Moves on only when she has finished speaking, so that the player can tap her. With nothing to say she moves silently.</summary>
    public void OnIdleTimerDone()
    {
        if (m_State != eState.IDLE) return;
        m_IdleTimer.Start(IDLE_TIME);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_FAIRY_GUIDE_CHANGE_IDLE, null, null, line =>
        {
            if (Exists && m_State == eState.IDLE) MoveToNextIdle(true, line != null);
        }));
    }

    public void MoveOffscreen(Action? onDone)
    {
        m_State = eState.MOVING_OFFSCREEN;
        if (m_TouchRippleTimer.IsStarted) m_TouchRippleTimer.Stop();
        if (m_FairyGuide == null)
        {
            onDone?.Invoke();
            return;
        }
        m_FairyGuide.FlightSpeed = FAST_FAIRY_GUIDE_SPEED;
        m_FairyGuide.MoveToPosition(m_OffscreenAnchor.Position, eFairyGuideStateId.IDLE_STATE, onDone, Space.World);
    }

    public void OnRippleTimerDone()
    {
        if (Node.Find<FairyGuideTouchHint>() is { } hint) hint.PlayTouchRipple();
        m_TouchRippleTimer.Restart();
    }

    public void IdleAtPosition(float x, float y, float z, bool force) => m_FairyGuide?.IdleAt(new(x, y, z), force);

    public void MoveToPosition(float x, float y, float z, Action? onDone)
    {
        m_IdleTimer.Stop();
        m_FairyGuide?.MoveToPosition(new(x, y, z), eFairyGuideStateId.IDLE_STATE, onDone, Space.World);
    }

    public void MoveAlongPath(BezierPath path, Action? onDone) => m_FairyGuide?.FollowPath(path, eFairyGuideStateId.IDLE_STATE, onDone);

    [Pausable] protected override void OnFrame()
    {
        m_IdleTimer.Update();
        m_TouchRippleTimer.Update();
    }
}
