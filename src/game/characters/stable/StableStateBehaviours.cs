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

    const float Quickness = 6;                                    // of the head on its way to the next pose

    readonly Timer m_Timer = new();
    Vector2 m_CurrentBlend, shown, pace;
    bool m_RandomizeNextUpdate;

    public TwoDimensionalBlendTreeRandomizer()
    {
        m_Timer.OnDone += () => m_RandomizeNextUpdate = true;
        StartTimer();
    }

    void StartTimer() => m_Timer.Start(Dice.Range(m_Time.X, m_Time.Y));

    public override void OnEnter(StateNow state)
    {
        Randomize();
        Show(m_CurrentBlend);                                     // the way into this state is soft by itself
        pace = default;
    }

    public override void OnStay(StateNow state)
    {
        m_Timer.Update();
        if (m_RandomizeNextUpdate)
        {
            m_RandomizeNextUpdate = false;
            Randomize();
            StartTimer();
        }
        float step = MathF.Min(Time.Delta, 1 / 30f);
        pace += ((m_CurrentBlend - shown) * Quickness - 2 * pace) * Quickness * step;
        Show(shown + pace * step);
    }

    void Randomize()
    {
        var blend = new Vector2(Dice.Range(m_XRange.X, m_XRange.Y), Dice.Range(m_YRange.X, m_YRange.Y));
        m_CurrentBlend = m_UseDeltaMax ? Vector2.Clamp(blend, m_CurrentBlend - m_DeltaMax, m_CurrentBlend + m_DeltaMax) : blend;
    }

    void Show(Vector2 blend)
    {
        shown = blend;
        Animator.Set(m_XAxis, blend.X);
        Animator.Set(m_YAxis, blend.Y);
    }
}
