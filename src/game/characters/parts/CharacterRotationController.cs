using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora;

/// <summary>Lets the player turn the horse. When the activity or the armor changes, it turns back to its resting or brushing pose.</summary>
public class CharacterRotationController : Subject, ITouchable
{
    public const float ROTATION_SPEED = 0.3f, SNAP_BACK_SPEED = 8;
    const float MaxSpeed = 110, Acceleration = 600;                                         // degrees per second; no faster than a horse can step

    [Stored] public Node? m_RotationAnchor;
    [Stored] public bool m_IsEnabled;
    [Stored] public Vector3 m_BrushRotation;
    [Stored] public TouchPriority m_TouchPriority = TouchPriority.Medium;
    [Stored] public bool m_HandleMultipleTouches = true, m_SwallowsTouches;

    Vector3 m_OriginalRotation, m_CurrentRotation, m_RotatingTo;
    bool m_RotatingForBrush, isTurnedByUser;
    float speed;
    Vector2 touchStart;
    TouchableComponent? m_TouchableComponent;

    public bool IsEnabled { get => m_IsEnabled; set => (m_IsEnabled, isTurnedByUser) = (value, false); }

    public bool BrushRotate
    {
        get => m_RotatingForBrush;
        set
        {
            m_RotatingTo = value ? m_BrushRotation : m_OriginalRotation;
            m_RotatingForBrush = value;
        }
    }

    public void ResetRotation() => isTurnedByUser = false;

    protected override void OnFirstFrame()
    {
        if (m_RotationAnchor == null) return;
        m_TouchableComponent = new(this, m_SwallowsTouches);
        m_TouchableComponent.TouchHandler.HandleMultipleTouch = m_HandleMultipleTouches;
        m_TouchableComponent.RegisterTouchComponent(m_TouchPriority);
        m_OriginalRotation = m_CurrentRotation = m_RotationAnchor.LocalAngles;
        if (!m_RotatingForBrush) m_RotatingTo = m_OriginalRotation;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_TouchableComponent?.UnregisterTouchComponent();
    }

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        touchStart = touch.Position;
        return m_IsEnabled && m_RotationAnchor != null;
    }

    public virtual void OnTouchEnded(TouchEvent touch) { }

    public virtual void OnTouchMoved(TouchEvent touch)
    {
        isTurnedByUser = m_IsEnabled && (speed < 1 || Vector2.Distance(touch.Position, touchStart) > Input.TouchSlopPixels);  // taps do not stop it
        TurnTo(m_CurrentRotation.Y + touch.DeltaPosition.X * ROTATION_SPEED);
    }

    protected override void OnFrame()
    {
        if (isTurnedByUser || m_RotationAnchor == null || m_CurrentRotation.Y == m_RotatingTo.Y)
        {
            speed = 0;
            return;
        }
        float remainingAngle = Maths.AngleBetween(Maths.FromEuler(m_RotatingTo.X, m_RotatingTo.Y, m_RotatingTo.Z), m_RotationAnchor.LocalRotation);
        speed = MathF.Min(MathF.Min(speed + Acceleration * Time.Delta, MaxSpeed), remainingAngle * SNAP_BACK_SPEED);
        TurnTo(Maths.TowardsAngle(m_CurrentRotation.Y, m_RotatingTo.Y, speed * Time.Delta));
    }

    void TurnTo(float y)
    {
        m_CurrentRotation.Y = y;
        m_RotationAnchor.IfExists()?.LocalAngles = m_CurrentRotation;                       // the touch may outlast the horse
    }
}
