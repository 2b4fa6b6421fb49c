using Vorel.Utilities;

namespace Velmora;

/// <summary>Bounces twice, rests, and bounces again until it is stopped.</summary>
public class ArrowHint : Component
{
    public const float FTUX_HINT_INACTIVITY_TIME = 3, HINT_INACTIVITY_TIME = 5, BOUNCE_TIME = 0.5f;
    public const int TOTAL_BOUNCES = 2;

    [Stored] public Node m_ArrowHint = null!;                                              // rests at its parent's origin
    [Stored] public float m_BounceOffset;
    Timer? m_HintTimer;
    bool m_IsPlaying, m_IsFTUX = true;
    int m_NumBounces;

    public bool IsPlaying => m_IsPlaying;
    public float DefaultDelay => m_IsFTUX ? FTUX_HINT_INACTIVITY_TIME : HINT_INACTIVITY_TIME;
    public bool IsFTUX { get => m_IsFTUX; set => m_IsFTUX = value; }

    [Pausable] protected override void OnFrame() => m_HintTimer?.Update();

    public virtual void StartHint()
    {
        ResetTimer();
        m_IsPlaying = true;
        Hint();
    }

    /// <summary>"immediate" only applies in the tutorial.</summary>
    public void StartHint(bool immediate)
    {
        StopHint();
        if (m_IsFTUX && immediate) StartHint();
        else
        {
            m_HintTimer = new(DefaultDelay) { OnDone = StartHint };
            m_HintTimer.Start();
        }
    }

    public virtual void StopHint()
    {
        Tween.KillAll(m_ArrowHint);
        ResetTimer();
        m_ArrowHint.Active = false;
        (m_IsPlaying, m_NumBounces) = (false, 0);
    }

    public virtual void Hint() => BounceArrowOut();

    public virtual void BounceArrowOut()
    {
        if (m_NumBounces >= TOTAL_BOUNCES)
        {
            OnHintComplete();
            return;
        }
        m_ArrowHint.Active = true;
        Bounce(m_BounceOffset, BounceArrowIn);
    }

    public virtual void BounceArrowIn()
    {
        m_NumBounces++;
        Bounce(0, BounceArrowOut);
    }

    void Bounce(float x, Action next) => Tween.Move(m_ArrowHint, new(x, 0, 0), BOUNCE_TIME, local: true).With(Ease.InOutQuad).OnComplete(next);

    public virtual void OnHintComplete()
    {
        m_ArrowHint.Active = false;
        (m_IsPlaying, m_NumBounces) = (false, 0);
        StartHint(false);
    }

    public void ResetTimer()
    {
        m_HintTimer?.Stop();
        m_HintTimer = null;
    }
}
