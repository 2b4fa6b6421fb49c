using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Scroller.Rotation;

/// <summary>A wheel that is turned with a finger. At rest, one element snaps into place.</summary>
public class DraggedRotationScroller : RotationScroller, ITouchable
{
    public const float SNAPPING_SPEED = 50;
    public const int DEFAULT_LAYER = 0, UI_LAYER = 5, GUI_LAYER = 8;
    const float HoldTime = 0.1f;                                                            // a finger that rests this long gives no momentum

    public Action? OnTouchBeginAction, OnTouchMovedAction, OnTouchEndedAction;
    public Action<ScrollableObject>? OnItemSelected;
    [Stored] public TouchPriority m_TouchPriority = TouchPriority.Lowest;
    [Stored] public bool m_SwallowsTouches = true, m_HandleMultipleTouch = true, m_CancelPreviousTouches = true, m_SnapToItem;
    [Stored] public float m_SnapSpeed = SNAPPING_SPEED;

    protected TouchableComponent? m_TouchableComponent;
    protected Vector2 m_CurrentMousePosition;
    protected Camera? m_ReferenceCamera;
    protected bool m_IsTouching;
    protected string m_LastItemSelected = "";
    bool m_IsRotating;                                                                      // true at rest
    int lastLayer;
    float lastMoveTime;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_ReferenceCamera = CameraManager.Instance.MainCamera;
    }

    protected override void OnFirstFrame()
    {
        m_TouchableComponent ??= new(this, m_SwallowsTouches);
        m_TouchableComponent.RegisterTouchComponent(m_TouchPriority);
        var handler = m_TouchableComponent.TouchHandler;
        handler.HandleMultipleTouch = m_HandleMultipleTouch;
        handler.ShouldCancelPreviousTouches = m_CancelPreviousTouches;
        base.OnFirstFrame();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_TouchableComponent?.UnregisterTouchComponent();
    }

    public void EnableTouch(bool isEnabled) => m_TouchableComponent?.TouchHandler.IsEnabled = isEnabled;

    public void EnableScrolling() => m_ScrollingEnabled = true;
    public void DisableScrolling() => m_ScrollingEnabled = false;

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (!m_ScrollingEnabled) return false;
        if (m_IsAutoScrolling)
        {
            StartTurn(m_ElementIndex, null, DEFAULT_TURN_SPEED);
            m_IsAutoScrolling = false;
        }
        m_IsTouching = true;
        IsUnderMomentum = false;
        m_Momentum = 0;
        m_CurrentMousePosition = touch.Position;
        MoveParallaxedScrollers();
        OnTouchBeginAction?.Invoke();
        if (m_IsTurningTo) EndTurnTo();
        return true;
    }

    public virtual void OnTouchMoved(TouchEvent touch)
    {
        // The shorter way around: left of the center, angles jump from 180 to -180.
        float delta = MathF.IEEERemainder(AngleOf(touch.Position) - AngleOf(m_CurrentMousePosition), 360);
        m_Momentum = (delta >= 0 ? 1 : -1) * MathF.Min(MathF.Abs(delta), m_MaxAbsMomentum);
        m_CurrentMousePosition = touch.Position;
        RotateOnTouch();
        MoveParallaxedScrollers();
        OnTouchMovedAction?.Invoke();
        lastMoveTime = Time.Now;
    }

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        m_IsTouching = false;
        if (Time.Now - lastMoveTime > HoldTime) m_Momentum = 0;
        m_IsUnderMomentum = m_CarriesMomentum;
        OnTouchEndedAction?.Invoke();
    }

    protected Vector3 WorldPoint(Vector2 screen) => m_ReferenceCamera != null ? m_ReferenceCamera.ScreenToWorld(new(screen, 0)) : default;

    float AngleOf(Vector2 screen)
    {
        var offset = WorldPoint(screen) - m_CenterPoint!.Position;
        return MathF.Atan2(offset.Y, offset.X) * 180 / MathF.PI;
    }

    void MoveParallaxedScrollers()
    {
        IsUnderMomentum = true;
        ApplyMomentumToParallaxedScrollers();
        IsUnderMomentum = false;
    }

    public virtual void RotateOnTouch() => RotateAround(m_Momentum);

    protected override void OnFrame()
    {
        base.OnFrame();
        UpdateReferenceCamera();
        var focus = GetClosestElement();
        bool isNew = focus != null && focus.ID != m_LastItemSelected;
        if (isNew)
        {
            m_LastItemSelected = focus!.ID;
            OnItemSelected?.Invoke(focus);
        }
        if (m_IsAutoScrolling) return;
        if (!m_IsRotating || m_IsTouching) m_IsSnappedToItem = false;
        else if (!isNew && focus != null && !m_IsTurningTo && m_SnapToItem && !m_IsSnappedToItem)
        {
            StartTurn(m_ElementIndex, OnItemCentered, m_SnapSpeed);
            m_IsSnappedToItem = true;
        }
        m_IsRotating = Maths.AlmostEquals(m_Momentum, 0);
    }

    protected virtual void UpdateReferenceCamera()
    {
        if (Node.Layer == lastLayer) return;
        lastLayer = Node.Layer;
        m_ReferenceCamera = lastLayer is GUI_LAYER or UI_LAYER ? CameraManager.Instance.GUICamera : CameraManager.Instance.MainCamera;
    }

    protected virtual void OnItemCentered(ScrollableObject? centeredObject)
    {
        if (centeredObject != null) OnItemSelected?.Invoke(centeredObject);
    }
}
