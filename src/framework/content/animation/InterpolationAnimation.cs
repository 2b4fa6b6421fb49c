namespace Vorel.Animations.Interpolation;

public delegate void InterpolationCompleteDelegate(Node animatedObject);

/// <summary>Tweens the position, rotation and scale of an object, or the position, rotation and zoom of a camera.
/// Runs on a helper node below the animated one; the helper is destroyed when the tween ends.</summary>
[Requires(typeof(InterpolationAnimationPauseHandler))]
public partial class InterpolationAnimation : Component
{
    public InterpolationCompleteDelegate? InterpolationCompleted;
    [Stored] public Vector3 NewPosition, NewAngle, NewLocalScale;
    [Stored] public float NewCameraSize, Duration;
    [Stored] public InterpolationEaseInOutType EaseInOutType;

    /// <summary>Whether position and angles are relative to the parent. The scale always is.</summary>
    [Stored] public bool IsLocal = true;

    Node? _animatedObj;
    Camera? _animatedCamera;
    bool _isStarted, _isStopped, _isPaused, _canPause, _isUsingUnscaledTime;

    /// <summary>Returns a tween that has not started yet: set IsLocal if needed, then call StartAnimation.</summary>
    public static InterpolationAnimation InterpolateObject(Node animatedObj, Vector3 newPosition, Vector3 newAngle, Vector3 newScale,
        float duration, InterpolationEaseInOutType easeInOutType = InterpolationEaseInOutType.Linear,
        InterpolationCompleteDelegate? interpolationCompleteDelegate = null, bool canPause = true, bool useUnscaleTime = false)
    {
        var tween = Create(animatedObj, newPosition, newAngle, duration, easeInOutType, interpolationCompleteDelegate, canPause);
        tween._animatedObj = animatedObj;
        tween.NewLocalScale = newScale;
        tween._isUsingUnscaledTime = useUnscaleTime;
        return tween;
    }

    /// <summary>The size applies to both the orthographic size and the field of view.</summary>
    public static InterpolationAnimation InterpolateCamera(Camera animatedCamera, Vector3 newPosition, Vector3 newAngle, float newSize,
        float duration, InterpolationEaseInOutType easeInOutType = InterpolationEaseInOutType.Linear,
        InterpolationCompleteDelegate? interpolationCompleteDelegate = null, bool canPause = true)
    {
        var tween = Create(animatedCamera.Node, newPosition, newAngle, duration, easeInOutType, interpolationCompleteDelegate, canPause);
        tween._animatedCamera = animatedCamera;
        tween.NewCameraSize = newSize;
        return tween;
    }

    static InterpolationAnimation Create(Node animated, Vector3 position, Vector3 angle, float duration, InterpolationEaseInOutType ease,
        InterpolationCompleteDelegate? completed, bool canPause)
    {
        var tween = new Node(animated.Name + "_interpolation", animated).Add<InterpolationAnimation>();
        tween.NewPosition = position;
        tween.NewAngle = angle;
        tween.Duration = duration;
        tween.EaseInOutType = ease;
        tween.InterpolationCompleted = completed;
        tween._canPause = canPause;
        return tween;
    }

    public void StartAnimation()
    {
        if (_isStarted) return;
        _isStarted = true;
        if (!Node.ActiveInTree) return;
        if (_animatedObj != null) Run(AnimateObject(_animatedObj));
        else if (_animatedCamera != null) Run(AnimateCamera(_animatedCamera));
    }

    /// <summary>Leaves the object at its current position.</summary>
    public void StopAnimation(bool callCompleteDelegate)
    {
        if (!_isStarted || _isStopped) return;
        _isStopped = true;
        End(callCompleteDelegate);
    }

    public void Pause(bool paused)
    {
        if (!paused || _canPause) _isPaused = paused;
    }

    IEnumerator AnimateObject(Node node)
    {
        yield return null;
        float remaining = Duration, ratio = 0;
        Vector3 position = IsLocal ? node.LocalPosition : node.Position, scale = node.LocalScale;
        var angles = GetUniversalAngles(IsLocal ? node.LocalAngles : node.Angles, NewAngle);
        bool isAtTarget = position.AlmostEquals(NewPosition) && angles.AlmostEquals(NewAngle) && scale.AlmostEquals(NewLocalScale);

        while (_isPaused || ratio < 1 && Duration > 0 && !isAtTarget)
        {
            if (!_isPaused)
            {
                remaining -= _isUsingUnscaledTime ? Time.RealDelta : Time.Delta;
                ratio = GetInterpolationRatio(0, Duration, Duration - remaining, EaseInOutType);
                SetTransform(node, GetInterpolationVector3(position, NewPosition, ratio), GetInterpolationVector3(angles, NewAngle, ratio));
                node.LocalScale = GetInterpolationVector3(scale, NewLocalScale, ratio);
            }
            yield return null;
        }
        SetTransform(node, NewPosition, NewAngle);
        node.LocalScale = NewLocalScale;
        End(callCompleteDelegate: true);
    }

    IEnumerator AnimateCamera(Camera camera)
    {
        yield return null;
        var node = camera.Node;
        float remaining = Duration, ratio = 0, size = camera.Size, fieldOfView = camera.FieldOfView;
        var position = IsLocal ? node.LocalPosition : node.Position;
        var angles = GetUniversalAngles(IsLocal ? node.LocalAngles : node.Angles, NewAngle);
        bool isAtTarget = position.AlmostEquals(NewPosition) && angles.AlmostEquals(NewAngle) && size == NewCameraSize && fieldOfView == NewCameraSize;

        while (ratio < 1 && Duration > 0 && !isAtTarget)
        {
            remaining -= Time.Delta;
            ratio = GetInterpolationRatio(0, Duration, Duration - remaining, EaseInOutType);
            SetTransform(node, GetInterpolationVector3(position, NewPosition, ratio), GetInterpolationVector3(angles, NewAngle, ratio));
            camera.Size = GetInterpolationFloat(size, NewCameraSize, ratio);
            camera.FieldOfView = GetInterpolationFloat(fieldOfView, NewCameraSize, ratio);
            while (_isPaused) yield return null;
            yield return null;
        }
        SetTransform(node, NewPosition, NewAngle);
        camera.Size = camera.FieldOfView = NewCameraSize;
        End(callCompleteDelegate: true);
    }

    void SetTransform(Node node, Vector3 position, Vector3 angles)
    {
        if (IsLocal) (node.LocalPosition, node.LocalAngles) = (position, angles);
        else
        {
            node.Position = position;
            node.Angles = angles;
        }
    }

    void End(bool callCompleteDelegate)
    {
        _isStopped = true;
        var (animated, completed) = (_animatedObj ?? _animatedCamera?.Node, InterpolationCompleted);
        StopAndClear();
        Destroy(Node);
        if (callCompleteDelegate && animated != null) completed?.Invoke(animated);
    }

    void StopAndClear()
    {
        StopCoroutines();
        InterpolationCompleted = null;
        _animatedObj = null;
        _animatedCamera = null;
    }

    protected override void OnDestroyed() => StopAndClear();
}
