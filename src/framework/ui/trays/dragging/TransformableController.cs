using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Extensions;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Scrollers.Draggable;

public enum TransformableTouchStates { TouchStart, TouchMove, TouchEnd, TouchFail }
public enum TransformType { Draggable, Rotatable, Scalable, All, None }

/// <summary>Lets one finger move an object, and a second one scale and rotate it. Only one object is held at a time.</summary>
public partial class TransformableController : Subject, ITouchable
{
    const float MinDistance = 0.001f, ZoomStep = 1.1f, KeyZoomRate = 8;      // steps per second
    const float PinchEndDelay = 0.5f, PinchThreshold = -400;

    [Stored] public float MinScaleRatio = 0.5f, MaxScaleRatio = 2;
    [Stored] public TouchPriority TouchPriority = TouchPriority.Medium;
    [Stored] public bool SwallowsTouches = true, HandleMultipleTouch = true;
    [Stored] public TransformType Type = TransformType.All;
    [Stored] public bool IsEnabled = true;
    public ITouchable? DraggableObject;
    [Stored] public Sound? SfxTouchBegin, SfxTouchEnd;
    [Stored] public bool UseLocalScaleAtStart = true, UseLossyScale;
    [Stored] public Vector3 StartingLocalScale = Vector3.One;

    public Vector3 Offset;
    protected Vector3 _currentTouchedPosition;
    protected Camera? Camera;
    protected float _unclampedScaleRatio = 1, _currentScaleRatio = 1;
    protected TouchableComponent? _touchComponent;
    protected FingerComponent? FirstFinger, SecondFinger;
    float _initialDistance, _initialScaleRatio = 1, _initialTheta, _onSecondFingerRotation, _lastPinch = float.MinValue;
    Vector3 _secondFingerStart;

    static FingerController? s_fingerController;
    static TransformableController? s_heldObject;

    /// <summary>True while a scalable object is held.</summary>
    public static bool IsHoldingScalable => s_heldObject is { Exists: true, IsScalable: true };

    static TransformableController() => Statics.OnReset(() => (s_fingerController, s_heldObject) = (null, null));

    public Vector3 CurrentTouchedPosition { get => _currentTouchedPosition; set => _currentTouchedPosition = value; }
    public float UnclampedScaleRatio => _unclampedScaleRatio;
    public float CurrentScaleRatio { get => _currentScaleRatio; set => _currentScaleRatio = value; }
    public TouchableComponent? TouchComponent => _touchComponent;
    public virtual bool IsRotatable => Type is TransformType.Rotatable or TransformType.All;
    public virtual bool IsScalable => Type is TransformType.Scalable or TransformType.All;
    public virtual bool IsDraggable => Type is TransformType.Draggable or TransformType.All;
    public virtual bool IsTransformable => Type != TransformType.None;
    public bool IsUsingTwoFingers() => SecondFinger != null;
    public bool IsTryingToScale() => FirstFinger != null && SecondFinger != null;
    /// <summary>True while two fingers move in opposite directions, and shortly afterwards, because they do not lift at the same time.
    /// Fingers that move side by side carry the object.</summary>
    public bool IsPinched => Time.Now - _lastPinch < PinchEndDelay;
    /// <summary>The object's position when the second finger touched down.</summary>
    public Vector3 PinchStartPosition { get; private set; }

    protected override void OnCreated()
    {
        if (UseLocalScaleAtStart) StartingLocalScale = UseLossyScale ? Node.WorldScale : Node.LocalScale;
    }

    protected override void OnFirstFrame()
    {
        _touchComponent = new(this);
        Register();
        Camera = CameraManager.Instance.MainCamera;
        CreateFingerController();
        ClearTouches();
    }

    void Register()
    {
        _touchComponent!.RegisterTouchComponent(TouchPriority);
        _touchComponent.TouchHandler.SwallowsTouches = SwallowsTouches;
        _touchComponent.TouchHandler.HandleMultipleTouch = HandleMultipleTouch;
    }

    public void UpdateTouchHandlerProperties()
    {
        if (_touchComponent == null) return;
        _touchComponent.UnregisterTouchComponent();
        Register();
    }

    protected override void OnDisabled() => Reset();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _touchComponent?.UnregisterTouchComponent();
    }

    public void CreateFingerController()
    {
        if (s_fingerController is { Exists: true }) return;
        s_fingerController = new Node("FingerController", Node.Parent).Add<FingerController>();
        s_heldObject = null;
    }

    public void ClearTouches()
    {
        _touchComponent?.TouchHandler.ClaimedTouches.Clear();
        Reset();
    }

    public void Reset()
    {
        ReleaseSecondFinger();
        FirstFinger?.SetOnFingerEnded(null);
        FirstFinger = null;
        if (ReferenceEquals(s_heldObject, this)) s_heldObject = null;
    }

    void ReleaseSecondFinger()
    {
        if (SecondFinger != null && s_fingerController is { Exists: true }) s_fingerController.SetFingerAvailable(SecondFinger);
        SecondFinger = null;
    }

    protected Vector3 WorldPoint(TouchEvent touch) => Camera != null ? Camera.ScreenToWorld(new(touch.Position, 0)) : _currentTouchedPosition;

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (FirstFinger != null || !IsEnabled || s_heldObject is { Exists: true }) return false;
        s_heldObject = this;
        _currentTouchedPosition = WorldPoint(touch);
        Offset = (Node.Position - _currentTouchedPosition) with { Z = 0 };
        CreateFingerController();
        s_fingerController!.UpdateFingers();
        FirstFinger = s_fingerController.GetFinger(touch.FingerId);
        if (FirstFinger != null)
        {
            FirstFinger.InitPosition();
            CheckForSecondFinger();
        }
        bool isTaken = DraggableObject?.OnTouchBegan(touch) ?? true;
        if (!isTaken) Reset();
        if (SfxTouchBegin != null) AudioManager.Instance.PlaySFX(SfxTouchBegin);
        NotifyObservers(TransformableTouchStates.TouchStart);
        return isTaken;
    }

    public virtual void OnTouchMoved(TouchEvent touch)
    {
        if (!IsEnabled) return;
        if (IsDraggable)
        {
            FirstFinger?.InitPosition();                             // may not be up to date in this frame
            _currentTouchedPosition = FirstFinger != null ? FirstFinger.Position with { Z = Node.Position.Z } : WorldPoint(touch);
            Node.Position = new(_currentTouchedPosition.X + Offset.X, _currentTouchedPosition.Y + Offset.Y, Node.Position.Z + Offset.Z);
        }
        DraggableObject?.OnTouchMoved(touch);
        NotifyObservers(TransformableTouchStates.TouchMove);
    }

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        _currentTouchedPosition = WorldPoint(touch);
        if (SfxTouchEnd != null) AudioManager.Instance.PlaySFX(SfxTouchEnd);
        Reset();
        DraggableObject?.OnTouchEnded(touch);
        NotifyObservers(TransformableTouchStates.TouchEnd);
    }

    void CheckForSecondFinger()
    {
        if (FirstFinger == null || s_fingerController is not { FingerIsAvailable: true } fingers || fingers.GetAvailableFinger() is not { } second) return;
        SecondFinger = second;
        second.SetOnFingerEnded(ReleaseSecondFinger);
        second.InitPosition();
        (_secondFingerStart, PinchStartPosition) = (second.Position, Node.Position);
        _initialDistance = Vector3.Distance(FirstFinger.Position, second.Position);
        _initialScaleRatio = _currentScaleRatio;
        _onSecondFingerRotation = Node.LocalAngles.Z;
        _initialTheta = AngleBetweenFingers();
    }

    float AngleBetweenFingers()
    {
        var direction = (SecondFinger!.Position - FirstFinger!.Position).Normalized();
        return MathF.Atan2(direction.Y, direction.X) * 180 / MathF.PI;
    }

    // Hovering is enough, because small hands cannot hold a mouse button and turn the wheel at the same time.
    bool IsWheelTarget => Input.Wheel != 0 && s_heldObject is not { Exists: true } && TouchManager.Instance.HitTest(Input.MousePosition) == Node;

    protected override void OnFrame()
    {
        if (IsEnabled && IsPinchBeginning) BeginPinch();
        if (!IsEnabled || FirstFinger == null && !ReferenceEquals(s_heldObject, this) && !IsWheelTarget) return;  // keys hold it without a finger
        CheckForSecondFinger();
        // the mouse wheel, Q and E, or a gamepad's shoulder buttons replace the second finger
        float steps = Input.Wheel;
        if (Input.IsDown(Keys.E) || Input.IsDown(Keys.PadShoulderRight)) steps += KeyZoomRate * Time.RealDelta;
        if (Input.IsDown(Keys.Q) || Input.IsDown(Keys.PadShoulderLeft)) steps -= KeyZoomRate * Time.RealDelta;
        if (SecondFinger == null && IsScalable && steps != 0) SetTransformableScale(_currentScaleRatio * MathF.Pow(ZoomStep, steps));
        if (!IsTransformable || FirstFinger == null || SecondFinger == null) return;
        if (Vector3.Dot((SecondFinger.Position - _secondFingerStart) with { Z = 0 }, Node.Position - PinchStartPosition) < PinchThreshold) _lastPinch = Time.Now;
        // two fingers at the same point define no scale
        if (_initialDistance > MinDistance)
        {
            float ratio = Vector3.Distance(FirstFinger.Position, SecondFinger.Position) / _initialDistance * _initialScaleRatio;
            if (IsScalable) SetTransformableScale(ratio);
            else SetClampedScaleRatio(ratio);
        }
        if (IsRotatable)
        {
            float angle = AngleBetweenFingers() - _initialTheta;
            angle -= MathF.Floor(angle / 360) * 360;
            Node.LocalAngles = Node.LocalAngles with { Z = (angle > 180 ? angle - 360 : angle) + _onSecondFingerRotation };
        }
    }

    public void SetClampedScaleRatio(float unclampedRatio) =>
        (_unclampedScaleRatio, _currentScaleRatio) = (unclampedRatio, Math.Clamp(unclampedRatio, MinScaleRatio, MaxScaleRatio));

    public void SetTransformableScale(float unclampedRatio)
    {
        SetClampedScaleRatio(unclampedRatio);
        if (UseLossyScale) Node.SetLossyScale(StartingLocalScale * _currentScaleRatio);
        else Node.LocalScale = StartingLocalScale * _currentScaleRatio;
    }
}
