using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora;

// Turns a finger's way over the screen into one swipe. Arrow keys and the gamepad swipe too: a press counts as a whole touch.
[Order(-100)]                                          // the rider answers in the same frame
public class SwipeDetector : Subject, ITouchable
{
    [Flags]
    public enum eSwipeDirection { UP = 1, DOWN = 2, LEFT = 4, RIGHT = 8, UP_LEFT = 5, UP_RIGHT = 9, DOWN_LEFT = 6, DOWN_RIGHT = 10 }

    const float Kept = 0.2f;                           // seconds in which a swipe that came too early is offered again

    static readonly (Keys key, eSwipeDirection way)[] Keyboard =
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
    readonly Dictionary<int, Way> ways = [];           // of the fingers on the screen
    object? refused;                                   // a swipe that came too early
    float swipedAt;

    /// <summary>False until the move has ended that the last swipe began.</summary>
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

    /// <summary>Ready for the next swipe, also within the same touch. To answer a swipe by it says that it came too early.</summary>
    public void Reset() => ShouldHandleSwipe = true;

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (!IsMeant) return false;
        ways[touch.FingerId] = new(PlaceOf(touch));
        return true;
    }

    public virtual void OnTouchMoved(TouchEvent touch)
    {
        if (!m_TriggerBeforeTouchEnds || !ways.TryGetValue(touch.FingerId, out var way)) return;
        Vector3 gone = way.GoTo(PlaceOf(touch), ShouldHandleSwipe);
        if (!(gone.Length() > m_MinimumSwipeDistance)) return;
        Offer(DirectionOf(gone), Time.Now);
        if (m_AllowMultipleSwipesPerTouch) OnTouchBegan(touch);
    }

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        if (!ways.Remove(touch.FingerId, out var way) || (m_TriggerBeforeTouchEnds && !m_FallBackOnTouchEndSwipe)) return;
        bool isQuick = Time.Now - way.SteppedAt <= m_MaxSwipeTime;
        Vector3 gone = way.GoTo(PlaceOf(touch), ShouldHandleSwipe);
        if (isQuick && gone.Length() >= m_MinimumSwipeDistance) Offer(DirectionOf(gone), Time.Now);
    }

    object DirectionOf(Vector3 way)
    {
        if (!m_RoundToClosestAxis) return way.Unit();
        float x = MathF.Abs(way.X);
        return way.Y > x ? eSwipeDirection.UP : way.Y < -x ? eSwipeDirection.DOWN : way.X > 0 ? eSwipeDirection.RIGHT : eSwipeDirection.LEFT;
    }

    void Offer(object swipe, float at)
    {
        (refused, swipedAt, ShouldHandleSwipe) = (null, at, false);
        NotifyObservers(swipe);
        if (ShouldHandleSwipe) refused = swipe;
        else foreach (var way in ways.Values) way.IsAnswered |= way.WentOnAt(at);             // small hands often swipe with two fingers
    }

    Vector3 PlaceOf(TouchEvent touch) => CameraManager.Instance.GUICamera is { } camera ? camera.FromScreen(new(touch.Position, 0)) : new(touch.Position, 0);

    // Over a popup the keys walk from button to button, and a finger means what it sees.
    static bool IsMeant => FlowManager.Current is not { } flow || (FlowManager.IsTouchInputEnabled && flow.CurrentView is not { UsesKeys: false });

    protected override void OnFrame()
    {
        if (m_TouchableComponent == null || !IsMeant) return;
        if (refused != null && Time.Now - swipedAt <= Kept) Offer(refused, swipedAt);
        foreach (var (key, way) in Keyboard)
            if (Input.WentDown(key)) Offer(way, Time.Now);
    }

    // A finger's way begins where it comes down, halts or turns. It is one swipe, however long it goes on.
    sealed class Way(Vector3 begin)
    {
        const float Step = 10, Halt = 0.15f, Straight = 0.7f;               // who takes longer for a step has halted

        Vector3 begin = begin, last = begin;
        bool isTurned;

        public float SteppedAt { get; private set; } = Time.Now;
        public bool IsAnswered { get; set; }

        public bool WentOnAt(float time) => time - SteppedAt is >= 0 and <= Halt;

        /// <summary>How far it has come; nothing once it was answered. Who turns after that is heard again when the horse is ready: most hands only swing back.</summary>
        public Vector3 GoTo(Vector3 place, bool isReady)
        {
            Vector3 step = place - last, before = last - begin;
            bool isStep = step.Length() >= Step;
            isTurned |= isStep && Vector3.Dot(step, before) < Straight * step.Length() * before.Length();
            if (!WentOnAt(Time.Now) || (isTurned && (isReady || !IsAnswered))) (begin, isTurned, IsAnswered) = (last, false, false);
            if (isTurned || isStep) (last, SteppedAt) = (place, Time.Now);
            return IsAnswered ? default : place - begin;
        }
    }
}
