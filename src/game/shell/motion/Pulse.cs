namespace Velmora;

/// <summary>Pulses: the scale oscillates between two factors of the original one.</summary>
public class Pulse : Component
{
    [Stored] public bool m_PlayOnAwake, m_ResetScaleOnDisable;
    [Stored] public float m_MinScale = 0.9f, m_MaxScale = 1.2f, m_Speed = 1;
    [Stored] public bool m_ScaleX = true, m_ScaleY = true, m_ScaleZ = true, m_HandlePauseManager = true;

    Vector3 m_OriginalScale = Vector3.One;
    float m_Timer, m_CyclesStartTime, m_NumCycles;
    bool m_IsEnabled, m_IsCycling;
    Action? m_OnCyclesComplete;

    public bool IsPaused { get; set; }
    public float Speed { get => m_Speed; set => m_Speed = value; }

    /// <summary>Current level, 0 to 1, for others that keep in step.</summary>
    public float TimeScale { get; private set; }

    public virtual bool IsEnabled
    {
        get => m_IsEnabled;
        set
        {
            m_Timer = 0;
            m_IsEnabled = value;
            if (value) UpdatePulse();
            else if (m_ResetScaleOnDisable) Node.LocalScale = m_OriginalScale;
        }
    }

    /// <summary>Calls back after this many cycles; the pulse itself continues.</summary>
    public void CountedPulse(float cycles, Action? onComplete)
    {
        m_NumCycles = cycles;
        m_OnCyclesComplete = onComplete;
        m_CyclesStartTime = 0;
        m_IsCycling = true;
        IsEnabled = true;
    }

    public void Reset() => m_Timer = 0;

    protected override void OnCreated()
    {
        m_OriginalScale = Node.LocalScale;
        IsEnabled = m_PlayOnAwake;
    }

    protected override void OnFrame()
    {
        if (!m_IsEnabled || IsPaused || (m_HandlePauseManager && Time.IsPaused)) return;
        UpdatePulse();
    }

    protected virtual void UpdatePulse()
    {
        m_Timer += Time.Delta * m_Speed;
        TimeScale = (MathF.Sin(m_Timer) + 1) / 2;
        float scale = Maths.Lerp(m_MinScale, m_MaxScale, TimeScale);
        Node.LocalScale = m_OriginalScale * new Vector3(m_ScaleX ? scale : 1, m_ScaleY ? scale : 1, m_ScaleZ ? scale : 1);

        if (!m_IsCycling || m_Timer - m_CyclesStartTime < m_NumCycles * MathF.Tau) return;
        m_IsCycling = false;
        Pending.Take(ref m_OnCyclesComplete)?.Invoke();
    }
}
