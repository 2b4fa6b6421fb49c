using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora;

// Turns the movement of a finger into a swipe. Arrow keys and the gamepad swipe too: a press counts as a whole touch.
[Order(-100)]                                          // so that the rider responds in the same frame
public class SwipeDetector : Subject, ITouchable
{
    [Flags]
    public enum eSwipeDirection { UP = 1, DOWN = 2, LEFT = 4, RIGHT = 8, UP_LEFT = 5, UP_RIGHT = 9, DOWN_LEFT = 6, DOWN_RIGHT = 10 }

    const float BufferTime = 0.2f;                     // seconds for which a swipe that came too early is retried

    static readonly (Keys key, eSwipeDirection direction)[] KeyBindings =
    [
        (Keys.Left, eSwipeDirection.LEFT), (Keys.A, eSwipeDirection.LEFT), (Keys.PadLeft, eSwipeDirection.LEFT),
        (Keys.Right, eSwipeDirection.RIGHT), (Keys.D, eSwipeDirection.RIGHT), (Keys.PadRight, eSwipeDirection.RIGHT),
        (Keys.Up, eSwipeDirection.UP), (Keys.W, eSwipeDirection.UP), (Keys.Space, eSwipeDirection.UP),
        (Keys.PadUp, eSwipeDirection.UP), (Keys.PadA, eSwipeDirection.UP),
        (Keys.Down, eSwipeDirection.DOWN), (Keys.S, eSwipeDirection.DOWN), (Keys.PadDown, eSwipeDirection.DOWN),
    ];

    [Stored] public float m_MinimumSwipeDistance = 50, m_MaxSwipeTime = 0.5f;
    [Stored] public bool m_SwallowTouches, m_RoundToClosestAxis = true;
    [Stored] public bool m_TriggerBeforeTouchEnds, m_AllowMultipleSwipesPerTouch, m_FallBackOnTouchEndSwipe;
    [Stored] public TouchPriority m_TouchPriority = TouchPriority.High;

    TouchableComponent? m_TouchableComponent;
    readonly Dictionary<int, Stroke> strokes = [];     // by finger id
    object? bufferedSwipe;                             // a swipe that came too early
    float swipeTime;

    /// <summary>False until the move that the last swipe started has ended.</summary>
    public bool ShouldHandleSwipe { get; private set; } = true;

    public void Initialize() => RegisterTouchComponent();

    public void RegisterTouchComponent()
    {
        if (m_TouchableComponent != null) return;
        m_TouchableComponent = new(this);
        m_TouchableComponent.RegisterTouchComponent(m_TouchPriority);
        m_TouchableComponent.TouchHandler.HandleMultipleTouch = true;
        m_TouchableComponent.TouchHandler.SwallowsTouches = m_SwallowTouches;
    }

    public void UnregisterTouchComponent()
    {
        m_TouchableComponent?.UnregisterTouchComponent();
        m_TouchableComponent = null;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        UnregisterTouchComponent();
    }

    /// <summary>Accepts the next swipe, even within the same touch. Calling this in response to a swipe marks it as too early.</summary>
    public void Reset() => ShouldHandleSwipe = true;

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (!AcceptsSwipes) return false;
        strokes[touch.FingerId] = new(PositionOf(touch));
        return true;
    }

    public virtual void OnTouchMoved(TouchEvent touch)
    {
        if (!m_TriggerBeforeTouchEnds || !strokes.TryGetValue(touch.FingerId, out var stroke)) return;
        Vector3 offset = stroke.MoveTo(PositionOf(touch), ShouldHandleSwipe);
        if (!(offset.Length() > m_MinimumSwipeDistance)) return;
        SendSwipe(DirectionOf(offset), Time.Now);
        if (m_AllowMultipleSwipesPerTouch) OnTouchBegan(touch);
    }

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        if (!strokes.Remove(touch.FingerId, out var stroke) || (m_TriggerBeforeTouchEnds && !m_FallBackOnTouchEndSwipe)) return;
        bool isQuick = Time.Now - stroke.LastStepTime <= m_MaxSwipeTime;
        Vector3 offset = stroke.MoveTo(PositionOf(touch), ShouldHandleSwipe);
        if (isQuick && offset.Length() >= m_MinimumSwipeDistance) SendSwipe(DirectionOf(offset), Time.Now);
    }

    object DirectionOf(Vector3 offset)
    {
        if (!m_RoundToClosestAxis) return offset.Normalized();
        float x = MathF.Abs(offset.X);
        return offset.Y > x ? eSwipeDirection.UP : offset.Y < -x ? eSwipeDirection.DOWN : offset.X > 0 ? eSwipeDirection.RIGHT : eSwipeDirection.LEFT;
    }

    void SendSwipe(object swipe, float time)
    {
        (bufferedSwipe, swipeTime, ShouldHandleSwipe) = (null, time, false);
        NotifyObservers(swipe);
        if (ShouldHandleSwipe) bufferedSwipe = swipe;
        else foreach (var stroke in strokes.Values) stroke.IsHandled |= stroke.WasMovingAt(time);  // children often swipe with two fingers
    }

    Vector3 PositionOf(TouchEvent touch) => CameraManager.Instance.GUICamera is { } camera ? camera.ScreenToWorld(new(touch.Position, 0)) : new(touch.Position, 0);

    // While a popup is open, keys move the focus between its buttons, and touches are meant for the popup.
    static bool AcceptsSwipes => FlowManager.Current is not { } flow || (FlowManager.IsTouchInputEnabled && flow.CurrentView is not { CapturesKeys: false });

    protected override void OnFrame()
    {
        if (m_TouchableComponent == null || !AcceptsSwipes) return;
        if (bufferedSwipe != null && Time.Now - swipeTime <= BufferTime) SendSwipe(bufferedSwipe, swipeTime);
        foreach (var (key, direction) in KeyBindings)
            if (Input.JustPressed(key)) SendSwipe(direction, Time.Now);
    }

    // A stroke starts where the finger touches down, halts or turns. It is a single swipe, however long it gets.
    sealed class Stroke(Vector3 begin)
    {
        const float MinStep = 10, HaltTime = 0.15f, MaxTurnCosine = 0.7f;   // a finger that takes longer for a step has halted

        Vector3 begin = begin, last = begin;
        bool hasTurned;

        public float LastStepTime { get; private set; } = Time.Now;
        public bool IsHandled { get; set; }

        public bool WasMovingAt(float time) => time - LastStepTime is >= 0 and <= HaltTime;

        /// <summary>Returns the offset from the start of the stroke, or zero once handled. A turn after that only counts if isReady, as most fingers just swing
        /// back.</summary>
        public Vector3 MoveTo(Vector3 position, bool isReady)
        {
            Vector3 step = position - last, traveled = last - begin;
            bool isStep = step.Length() >= MinStep;
            hasTurned |= isStep && Vector3.Dot(step, traveled) < MaxTurnCosine * step.Length() * traveled.Length();
            if (!WasMovingAt(Time.Now) || (hasTurned && (isReady || !IsHandled))) (begin, hasTurned, IsHandled) = (last, false, false);
            if (hasTurned || isStep) (last, LastStepTime) = (position, Time.Now);
            return IsHandled ? default : position - begin;
        }
    }
}
