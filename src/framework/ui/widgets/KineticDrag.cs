using Vorel.Cameras;
using Vorel.TouchInput;

namespace Vorel.UI.Components;

/// <summary>Dragging and flinging along one axis: a small dead zone, the drag, and the inertia after it.
/// Everything is in units of the UI plane, so that the content stays under the finger at any window size.</summary>
struct KineticDrag
{
    public const float KMaxSpeed = 300, KAutoMoveSpeedTrigger = 50, KMouvementTrigger = 10;
    const float Deceleration = 400;                                 // units per second squared
    const float HoldTime = 0.15f;                                   // seconds: holding still for this long prevents a fling

    Vector2 _lastTouchPosition;
    float _lastTouchTime, _dragSpeed;

    public bool IsDragging { get; private set; }
    public bool IsAutoMoving { get; private set; }

    /// <summary>Position of a touch on the UI plane.</summary>
    public static Vector2 GetPosition(TouchEvent evt) =>
        CameraManager.Instance.GUICamera?.ScreenToWorld(new(evt.Position, 0)) is { } position ? new(position.X, position.Y) : evt.Position;

    public void Begin(Vector2 position)
    {
        Stop();
        IsDragging = false;
        _lastTouchPosition = position;
    }

    public void Stop()
    {
        IsAutoMoving = false;
        _dragSpeed = 0;
    }

    /// <summary>Returns how far to move the content. The move that leaves the dead zone only starts the drag.</summary>
    public float Move(Vector2 position, bool isVertical, out bool hasStarted)
    {
        hasStarted = false;
        var delta = position - _lastTouchPosition;
        float distance = isVertical ? delta.Y : delta.X;
        if (!IsDragging && Math.Abs(distance) <= KMouvementTrigger) return 0;

        float seconds = Time.Now - _lastTouchTime;
        _lastTouchPosition = position;
        _lastTouchTime = Time.Now;
        if (!IsDragging)
        {
            IsDragging = hasStarted = true;
            _dragSpeed = 0;
            return 0;
        }
        _dragSpeed = seconds > 0 ? Math.Clamp(distance / seconds, -KMaxSpeed, KMaxSpeed) : 0;
        return distance;
    }

    public void End()
    {
        IsDragging = false;
        IsAutoMoving = Math.Abs(_dragSpeed) > KAutoMoveSpeedTrigger && Time.Now - _lastTouchTime < HoldTime;
    }

    /// <summary>Returns the distance coasted in this frame. Once at rest, IsAutoMoving is false.</summary>
    public float UpdateInertia()
    {
        float speed = _dragSpeed - Math.Sign(_dragSpeed) * Deceleration * Time.Delta;
        if (speed * _dragSpeed <= 0)
        {
            Stop();
            return 0;
        }
        _dragSpeed = speed;
        return speed * Time.Delta;
    }
}
