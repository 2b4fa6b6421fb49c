using Vorel.Cameras;

namespace Vorel.UI.Scrollers.Draggable;

/// <summary>A touch as a node in the world.</summary>
public class FingerComponent : Component
{
    public delegate void OnFingerEndedDelegate();
    public const float MoveThreshold = 0.001f;

    public int FingerId = -1;
    Camera? _camera;
    OnFingerEndedDelegate? _onFingerEndedDelegate;
    Vector3 _lastPosition;

    public bool IsActive => FingerId != -1;
    public Vector3 Position => Node.Position;
    public Vector3 LastPosition => _lastPosition;
    public Vector3 DeltaPosition => Node.Position - _lastPosition;

    protected override void OnFirstFrame() => _lastPosition = Node.Position;

    protected override void OnFrame()
    {
        _lastPosition = Node.Position;
        SetPosition();
    }

    protected override void OnDestroyed() => (_camera, _onFingerEndedDelegate) = (null, null);

    void SetPosition()
    {
        if (_camera == null) _camera = CameraManager.Instance.MainCamera;
        if (!IsActive || _camera == null) return;
        foreach (var touch in Input.Touches)
            if (touch.Finger == FingerId) Node.Position = _camera.ScreenToWorld(new(touch.Position, _camera.WorldToScreen(Node.Position).Z));
    }

    public void InitPosition()
    {
        SetPosition();
        _lastPosition = Node.Position;
    }

    public void SetCamera(Camera camera) => _camera = camera;

    public void SetFingerId(int fingerId)
    {
        if (fingerId >= 0) FingerId = fingerId;
    }

    public void SetInactive() => (_onFingerEndedDelegate, FingerId) = (null, -1);
    public void SetOnFingerEnded(OnFingerEndedDelegate? onFingerEndedDelegate) => _onFingerEndedDelegate = onFingerEndedDelegate;
    public void OnFingerEnded() => _onFingerEndedDelegate?.Invoke();
    public bool IsMoving(bool useThreshold) => useThreshold ? DeltaPosition.Length() > MoveThreshold : !DeltaPosition.AlmostEquals(Vector3.Zero);
    public bool IsMovingInSameDirection(FingerComponent finger) => Vector3.Dot(DeltaPosition.Normalized(), finger.DeltaPosition.Normalized()) >= 0;
}

/// <summary>Assigns the screen's touches to the object being held, because the second finger may be anywhere.</summary>
public class FingerController : Component
{
    public const int MaxFingerCount = 5;

    readonly List<FingerComponent> _availableFingers = [];
    readonly Queue<FingerComponent> _inactiveFingers = new();
    readonly Dictionary<int, FingerComponent> _activeFingers = [];

    public bool FingerIsAvailable => _availableFingers.Count > 0;

    protected override void OnCreated()
    {
        for (int i = 0; i < MaxFingerCount; i++)
        {
            var finger = new Node("Finger" + i, Node).Add<FingerComponent>();
            finger.SetCamera(CameraManager.Instance.MainCamera);
            _inactiveFingers.Enqueue(finger);
        }
    }

    protected override void OnFrame() => UpdateFingers();

    protected override void OnDestroyed()
    {
        _availableFingers.Clear();
        _inactiveFingers.Clear();
        _activeFingers.Clear();
    }

    public void UpdateFingers()
    {
        foreach (var touch in Input.Touches)
        {
            bool isKnown = _activeFingers.TryGetValue(touch.Finger, out var finger);
            if (touch.Phase == TouchPhase.Began && !isKnown && Input.Touches.Length <= MaxFingerCount && _inactiveFingers.TryDequeue(out var next))
            {
                next.SetFingerId(touch.Finger);
                _availableFingers.Add(next);
                _activeFingers[touch.Finger] = next;
            }
            else if (touch.Phase is TouchPhase.Ended or TouchPhase.Canceled && isKnown)
            {
                finger!.OnFingerEnded();
                finger.SetInactive();
                _activeFingers.Remove(touch.Finger);
                _availableFingers.Remove(finger);
                _inactiveFingers.Enqueue(finger);
            }
        }
    }

    public FingerComponent? GetAvailableFinger() => RemoveAvailable(_availableFingers.Count - 1);
    public FingerComponent? GetFinger(int fingerId) => RemoveAvailable(_availableFingers.FindLastIndex(finger => finger.FingerId == fingerId));

    FingerComponent? RemoveAvailable(int index)
    {
        if (index < 0) return null;
        var finger = _availableFingers[index];
        _availableFingers.RemoveAt(index);
        (finger.Node.LocalAngles, finger.Node.LocalScale) = (Vector3.Zero, Vector3.One);
        return finger;
    }

    public void SetFingerAvailable(FingerComponent? finger)
    {
        if (finger == null) return;
        if (!_availableFingers.Contains(finger)) _availableFingers.Add(finger);
        finger.SetOnFingerEnded(null);
    }
}
