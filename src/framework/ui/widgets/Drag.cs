using Vorel.Cameras;
using Vorel.TouchInput;

namespace Vorel.UI.Components;

/// <summary>How a finger pulls and flings something along one axis: a small dead zone, the pull, and the coasting after it.
/// All in units of the interface plane, so that the content stays under the finger in a window of any size.</summary>
struct Drag
{
    public const float KMaxSpeed = 300, KAutoMoveSpeedTrigger = 50, KMouvementTrigger = 10;
    const float Slowdown = 400;                                     // a second, every second
    const float Rest = 0.15f;                                       // seconds: whoever held still so long flings nothing

    Vector2 _lastTouchPosition;
    float _lastTouchTime, _dragSpeed;

    public bool IsDragging { get; private set; }
    public bool IsAutoMoving { get; private set; }

    /// <summary>Where a touch lies on the interface plane.</summary>
    public static Vector2 Place(TouchEvent evt) =>
        CameraManager.Instance.GUICamera?.FromScreen(new(evt.Position, 0)) is { } place ? new(place.X, place.Y) : evt.Position;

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

    /// <summary>How far to move the content. The move that leaves the dead zone only starts the drag.</summary>
    public float Move(Vector2 position, bool isVertical, out bool hasStarted)
    {
        hasStarted = false;
        var way = position - _lastTouchPosition;
        float distance = isVertical ? way.Y : way.X;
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
        IsAutoMoving = Math.Abs(_dragSpeed) > KAutoMoveSpeedTrigger && Time.Now - _lastTouchTime < Rest;
    }

    /// <summary>The way coasted in this frame; at rest IsAutoMoving is off.</summary>
    public float Coast()
    {
        float speed = _dragSpeed - Math.Sign(_dragSpeed) * Slowdown * Time.Delta;
        if (speed * _dragSpeed <= 0)
        {
            Stop();
            return 0;
        }
        _dragSpeed = speed;
        return speed * Time.Delta;
    }
}
