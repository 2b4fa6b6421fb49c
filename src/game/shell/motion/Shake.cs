namespace Velmora;

/// <summary>Sways around its own z axis. The small rotations add up from frame to frame.</summary>
public class Shake : Component
{
    [Stored] public float m_ShakeIntensity = 0.003f, m_ShakeSpeed = 1, m_OffsetTime;
    [Stored] public bool m_PlayOnAwake;

    float m_ShakeTimer;
    bool m_IsShaking;

    public bool IsShaking
    {
        get => m_IsShaking;
        set
        {
            m_ShakeTimer = m_OffsetTime;
            m_IsShaking = value;
            if (value) UpdateShake();
            else Node.Rotation = Quaternion.Identity;
        }
    }

    protected override void OnCreated()
    {
        if (m_PlayOnAwake) IsShaking = true;
    }

    [Pausable] protected override void OnFrame()
    {
        if (m_IsShaking) UpdateShake();
    }

    protected virtual void UpdateShake()
    {
        m_ShakeTimer += Time.Delta * m_ShakeSpeed % MathF.Tau;
        Node.Rotate(new(0, 0, m_ShakeIntensity * MathF.Sin(m_ShakeTimer)));
    }
}
