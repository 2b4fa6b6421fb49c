// Two small hints: an arrow that nudges sideways, and a ring that pulses where to tap.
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

/// <summary>Pulses once where the player should tap, then calls OnDone. To stop it silently, clear OnDone first.</summary>
public class PulseTapHint : Component
{
    public const float HINT_DEPTH = -100;

    public Action? OnDone;
    readonly Timer m_SystemTimer = new();
    Particles? m_ParticlePulse;

    public Action? OnDoneDelegate { get => OnDone; set => OnDone = value; }

    protected override void OnCreated()
    {
        m_ParticlePulse = Node.Find<Particles>(includeInactive: true);
        m_SystemTimer.OnDone = OnTimerDone;
    }

    protected override void OnDestroyed() => m_SystemTimer.OnDone = null;

    [Pausable] protected override void OnFrame() => OnUpdate();

    public virtual void OnUpdate() => m_SystemTimer.Update();

    public void StartHint(Vector3 position)
    {
        Node.Position = position with { Z = HINT_DEPTH };
        StartHint();
    }

    public virtual void StartHint()
    {
        if (m_ParticlePulse == null) return;
        m_ParticlePulse.Play();
        m_SystemTimer.Start(m_ParticlePulse.Duration);
    }

    public virtual void StopHint() => StopHint(true);

    public virtual void StopHint(bool withCallbacks)
    {
        m_ParticlePulse?.Stop();
        m_SystemTimer.Stop();
        if (withCallbacks) OnDone?.Invoke();
    }

    void OnTimerDone() => OnDone?.Invoke();
}
