// Small things that belong to states of the stable horse's animator.
using Vorel.Utilities;

namespace Velmora;

/// <summary>Crumbs fall a moment after the chewing has begun, and not at all when it is broken off.</summary>
public class MouthChewAnimationTimerEvent : StateBehaviour
{
    public const float TIMER_DURATION = 0.08f;

    readonly Timer m_Timer = new(TIMER_DURATION);

    public Timer Timer => m_Timer;

    public override void OnEnter(StateNow state) => m_Timer.Start();
    public override void OnStay(StateNow state) => m_Timer.Update();
    public override void OnLeave(StateNow state) => m_Timer.Stop();
}

/// <summary>Lets an idle horse wander between its poses.</summary>
public class TwoDimensionalBlendTreeRandomizer : StateBehaviour
{
    public string m_XAxis = "", m_YAxis = "";
    public Vector2 m_XRange, m_YRange, m_Time;
    public bool m_UseDeltaMax = true;
    public Vector2 m_DeltaMax;

    readonly Timer m_Timer = new();
    Vector2 m_CurrentBlend;
    bool m_RandomizeNextUpdate;

    public TwoDimensionalBlendTreeRandomizer()
    {
        m_Timer.OnDone += () => m_RandomizeNextUpdate = true;
        StartTimer();
    }

    void StartTimer() => m_Timer.Start(Dice.Range(m_Time.X, m_Time.Y));

    public override void OnEnter(StateNow state) => Randomize();

    public override void OnStay(StateNow state)
    {
        m_Timer.Update();
        if (!m_RandomizeNextUpdate) return;
        m_RandomizeNextUpdate = false;
        Randomize();
        StartTimer();
    }

    void Randomize()
    {
        var blend = new Vector2(Dice.Range(m_XRange.X, m_XRange.Y), Dice.Range(m_YRange.X, m_YRange.Y));
        m_CurrentBlend = m_UseDeltaMax ? Vector2.Clamp(blend, m_CurrentBlend - m_DeltaMax, m_CurrentBlend + m_DeltaMax) : blend;
        Animator.Set(m_XAxis, m_CurrentBlend.X);
        Animator.Set(m_YAxis, m_CurrentBlend.Y);
    }
}
