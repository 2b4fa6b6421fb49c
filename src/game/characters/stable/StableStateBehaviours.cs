// Code attached to states of the stable horse's animator.
using Vorel.Utilities;

namespace Velmora;

/// <summary>Lets crumbs fall shortly after the horse starts chewing, or not at all if it stops before.</summary>
public class MouthChewAnimationTimerEvent : StateBehaviour
{
    public const float TIMER_DURATION = 0.08f;

    readonly Timer m_Timer = new(TIMER_DURATION);

    public Timer Timer => m_Timer;

    public override void OnEnter(StateInfo state) => m_Timer.Start();
    public override void OnUpdate(StateInfo state) => m_Timer.Update();
    public override void OnExit(StateInfo state) => m_Timer.Stop();
}

/// <summary>Blends an idle horse between random poses.</summary>
public class TwoDimensionalBlendTreeRandomizer : StateBehaviour
{
    public string m_XAxis = "", m_YAxis = "";
    public Vector2 m_XRange, m_YRange, m_Time;
    public bool m_UseDeltaMax = true;
    public Vector2 m_DeltaMax;

    const float SpringFrequency = 6;                              // of the spring that moves the head to its next pose

    readonly Timer m_Timer = new();
    Vector2 m_CurrentBlend, appliedBlend, velocity;
    bool m_RandomizeNextUpdate;

    public TwoDimensionalBlendTreeRandomizer()
    {
        m_Timer.OnDone += () => m_RandomizeNextUpdate = true;
        StartTimer();
    }

    void StartTimer() => m_Timer.Start(Rng.Range(m_Time.X, m_Time.Y));

    public override void OnEnter(StateInfo state)
    {
        Randomize();
        ApplyBlend(m_CurrentBlend);                               // entering this state already blends
        velocity = default;
    }

    public override void OnUpdate(StateInfo state)
    {
        m_Timer.Update();
        if (m_RandomizeNextUpdate)
        {
            m_RandomizeNextUpdate = false;
            Randomize();
            StartTimer();
        }
        float step = MathF.Min(Time.Delta, 1 / 30f);
        velocity += ((m_CurrentBlend - appliedBlend) * SpringFrequency - 2 * velocity) * SpringFrequency * step;
        ApplyBlend(appliedBlend + velocity * step);
    }

    void Randomize()
    {
        var blend = new Vector2(Rng.Range(m_XRange.X, m_XRange.Y), Rng.Range(m_YRange.X, m_YRange.Y));
        m_CurrentBlend = m_UseDeltaMax ? Vector2.Clamp(blend, m_CurrentBlend - m_DeltaMax, m_CurrentBlend + m_DeltaMax) : blend;
    }

    void ApplyBlend(Vector2 blend)
    {
        appliedBlend = blend;
        Animator.Set(m_XAxis, blend.X);
        Animator.Set(m_YAxis, blend.Y);
    }
}
