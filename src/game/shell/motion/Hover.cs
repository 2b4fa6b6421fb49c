namespace Velmora;

/// <summary>Hovers in place, moving sideways and up and down at separate speeds.</summary>
public class Hover : Component
{
    [Stored] public float m_HorizontalFloatDistance = 0.05f, m_HorizontalFloatSpeed = 1, m_HorizontalTimeOffset;
    [Stored] public float m_VerticalFloatDistance = 0.05f, m_VerticalFloatSpeed = 1, m_VerticalTimeOffset;
    [Stored] public bool m_PlayOnAwake, m_UseLocalPosition = true, m_RevertToInitialPositionOnStop = true;

    Vector3 m_InitialPosition, m_StartPosition;
    float m_HorizontalFloatTimer, m_VerticalFloatTimer;
    bool m_IsHovering;

    public float HorizontalFloatDistance { get => m_HorizontalFloatDistance; set => m_HorizontalFloatDistance = value; }
    public float HorizontalFloatSpeed { get => m_HorizontalFloatSpeed; set => m_HorizontalFloatSpeed = value; }
    public float VerticalFloatDistance { get => m_VerticalFloatDistance; set => m_VerticalFloatDistance = value; }
    public float VerticalFloatSpeed { get => m_VerticalFloatSpeed; set => m_VerticalFloatSpeed = value; }

    Vector3 Position
    {
        get => m_UseLocalPosition ? Node.LocalPosition : Node.Position;
        set
        {
            if (m_UseLocalPosition) Node.LocalPosition = value;
            else Node.Position = value;
        }
    }

    public bool IsHovering
    {
        get => m_IsHovering;
        set
        {
            if (value && !m_IsHovering)
            {
                m_StartPosition = Position;
                m_HorizontalFloatTimer = m_HorizontalTimeOffset + MathF.PI / 2;
                m_VerticalFloatTimer = m_VerticalTimeOffset;
                UpdateHover();
            }
            else if (!value && m_RevertToInitialPositionOnStop) Position = m_InitialPosition;
            m_IsHovering = value;
        }
    }

    protected override void OnCreated()
    {
        m_InitialPosition = Position;
        if (m_PlayOnAwake) IsHovering = true;
    }

    [Pausable] protected override void OnFrame()
    {
        if (m_IsHovering) UpdateHover();
    }

    protected virtual void UpdateHover()
    {
        m_HorizontalFloatTimer += Time.Delta * m_HorizontalFloatSpeed % MathF.Tau;
        m_VerticalFloatTimer += Time.Delta * m_VerticalFloatSpeed % MathF.Tau;
        Position = new(m_StartPosition.X + MathF.Cos(m_HorizontalFloatTimer) * m_HorizontalFloatDistance,
            m_StartPosition.Y + MathF.Sin(m_VerticalFloatTimer) * m_VerticalFloatDistance, Position.Z);
    }
}
