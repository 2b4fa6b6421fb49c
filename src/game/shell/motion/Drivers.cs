// Small components that animate their node as long as they exist.
using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>Oscillates around its position, with its own amplitude and speed on each axis.</summary>
public class SinUpdate : Component
{
    [Stored] public bool m_IsLocal;
    [Stored] public Vector3 m_Amplitude, m_Frequency = Vector3.One;

    Vector3 m_StartPosition;
    float m_Time;

    protected override void OnCreated() => m_StartPosition = m_IsLocal ? Node.LocalPosition : Node.Position;

    protected override void OnFrame()
    {
        m_Time += Time.Delta;
        var t = m_Time * m_Frequency;
        var position = m_StartPosition + m_Amplitude * new Vector3(MathF.Sin(t.X), MathF.Sin(t.Y), MathF.Sin(t.Z));
        if (m_IsLocal) Node.LocalPosition = position;
        else Node.Position = position;
    }
}

/// <summary>Rotates around its own axes, in degrees per second.</summary>
public class RotateUpdate : Component
{
    [Stored] public Vector3 m_TurnSpeed;

    protected override void OnFrame() => Node.Rotate(m_TurnSpeed * Time.Delta);
}

/// <summary>Rotates by changing one of its Euler angles, in degrees per second, and stops during a pause.</summary>
public class ApplyConstantRotation : Component
{
    public enum eAxis { x, y, z }

    [Stored] public eAxis m_RotationAxis = eAxis.z;
    [Stored] public float m_Speed = 10;

    [Pausable] protected override void OnFrame()
    {
        var angles = Node.LocalAngles;
        angles[(int)m_RotationAxis] += m_Speed * Time.Delta;
        Node.LocalAngles = angles;
    }
}

/// <summary>Applies its color, which a clip animates, to materials.</summary>
public class ColorAnimation : Component
{
    [Stored] public Renderer? m_Renderer;
    [Stored] public Renderer[]? m_Renderers;
    [Stored] public Color m_Color;

    protected override void OnLateFrame()
    {
        m_Renderer?.Material.Tint = m_Color;
        if (m_Renderers == null) return;
        foreach (var renderer in m_Renderers)
            renderer?.Material.Tint = m_Color;
    }
}

/// <summary>Notifies its observers when an animation clip triggers an event.</summary>
public class AnimationEventTrigger : Subject
{
    public const string ANIMATION_EVENT_FUNCTION_NAME = nameof(OnAnimationEvent);

    [Stored] public int m_ID;

    public int ID { get => m_ID; set => m_ID = value; }

    public void OnAnimationEvent() => NotifyObservers(ID);
}
