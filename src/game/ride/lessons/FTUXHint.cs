using Vorel.Curves;
using Vorel.Patterns.Observer;
using Vorel.Utilities;
using eSwipeDirection = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora;

/// <summary>Lets the fairy demonstrate a swipe, again and again until it is done, or point at something worth seeing.</summary>
public class FTUXHint : Subject
{
    public const float HORIZONTAL_CENTER_BUFFER = 200, VERTICAL_CENTER_BUFFER = 200;

    [Stored] public HintFairyGuideBehaviour? m_FairyGuide;
    [Stored] public float m_LoopTime = 3;

    /// <summary>Distance of the hint's path from the center of the screen, and the part of its full length that is used.</summary>
    [Stored] public float m_CenterOffset, m_LengthScale = 1;

    BezierPath? m_HintPath;
    eSwipeDirection m_HintDirection = eSwipeDirection.RIGHT;
    Vector3 m_StartPosition, m_EndPosition;
    bool m_IsPlaying, m_LoopHint, m_LoopedOnce;
    readonly Timer m_LoopTimer = new();

    public bool IsPlaying => m_IsPlaying;
    public FairyGuide? FairyGuide => m_FairyGuide?.FairyGuide;

    /// <summary>The swipe that the player is asked for; null while the fairy only points.</summary>
    public eSwipeDirection? RequestedSwipe { get; private set; }

    protected override void OnCreated()
    {
        m_LoopTimer.OnDone = StartHint;
        m_LoopTimer.StartTime = m_LoopTime;
        m_LoopedOnce = false;
    }

    protected override void OnFrame() => m_LoopTimer.Update();

    public void Initialize() => m_FairyGuide?.Initialize();

    public void SetIdlePosition(Node? idleTransform)
    {
        if (idleTransform == null || m_FairyGuide == null) return;
        m_FairyGuide.SetIdlePosition(idleTransform);
        // toward the edge where the meter is
        m_FairyGuide.m_PointDirection = idleTransform.Position.X < 0 ? FairyGuideContext.ePointDirection.LEFT : FairyGuideContext.ePointDirection.RIGHT;
    }

    public void PlaySwipeHint(eSwipeDirection direction, bool loop)
    {
        (m_HintDirection, m_LoopHint, m_LoopedOnce) = (direction, loop, false);
        SetHintPath();
        StartHint();
    }

    public void SetHintPath()
    {
        float x = HORIZONTAL_CENTER_BUFFER * m_LengthScale, y = VERTICAL_CENTER_BUFFER * m_LengthScale;
        (m_StartPosition, m_EndPosition) = m_HintDirection switch
        {
            eSwipeDirection.UP => (new(m_CenterOffset, -y, 0), new(m_CenterOffset, y, 0)),
            eSwipeDirection.DOWN => (new(m_CenterOffset, y, 0), new(m_CenterOffset, -y, 0)),
            eSwipeDirection.LEFT => (new(x - m_CenterOffset, 0, 0), new(-x - m_CenterOffset, 0, 0)),
            eSwipeDirection.RIGHT => (new(m_CenterOffset - x, 0, 0), new(m_CenterOffset + x, 0, 0)),
            _ => (m_StartPosition, m_EndPosition),
        };
        LoadBezierPath();
        GenericFunctions.GenerateFourPointBezier(m_HintPath!, [m_StartPosition, m_EndPosition], 0, Space.World);
    }

    void LoadBezierPath() => m_HintPath ??= Node.Find<BezierPath>(true) ?? Node.Add<BezierPath>();

    public void StartHint()
    {
        if (!m_LoopedOnce) NotifyObservers(VoiceoverEventHandler.BuildParameters(SegmentFTUXWaitForInputState.EVENT_SWIPE_HINT, m_HintDirection));
        // no orientation node, as her head would point toward it
        if (m_HintPath != null) m_FairyGuide?.PlaySwipeHint(m_HintPath, m_StartPosition, null, OnHintEnd);
        m_IsPlaying = true;
        RequestedSwipe = m_HintDirection;
    }

    void OnHintEnd()
    {
        m_IsPlaying = false;
        if (!m_LoopHint) return;
        m_LoopTimer.Start(m_LoopTime);
        m_LoopedOnce = true;
    }

    public void PlayTapMeHint()
    {
        m_FairyGuide?.PlayTapMeHint();
        m_IsPlaying = true;
        RequestedSwipe = null;
    }

    public void StopHint()
    {
        m_FairyGuide?.StopHint(null, false);
        m_IsPlaying = false;
        RequestedSwipe = null;
        m_LoopTimer.Stop();
    }
}
