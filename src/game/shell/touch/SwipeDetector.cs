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

    const float KeptPress = 0.2f;                      // seconds in which a press that came too early still counts
    const int None = -1;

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
    Vector3 m_TouchStartPosition, m_TouchCurrentPosition, m_TouchCurrentDirection;
    float m_TouchStartTime;
    readonly List<(float time, Vector3 position, int finger)> m_PreviousPositionsByTime = [];
    int startingFinger;                                // whose whole way is judged when it lifts
    bool m_ShouldHandleSwipe = true;
    eSwipeDirection pressed;
    float pressedAt;

    public bool ShouldHandleSwipe => m_ShouldHandleSwipe;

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

    /// <summary>Ready for the next swipe, also within the same touch.</summary>
    public void Reset()
    {
        m_PreviousPositionsByTime.Clear();
        m_ShouldHandleSwipe = true;
    }

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        m_ShouldHandleSwipe = true;
        m_TouchStartPosition = m_TouchCurrentPosition = PlaceOf(touch);
        (m_TouchStartTime, startingFinger) = (Time.Now, touch.FingerId);
        BeginAnew(touch.FingerId);
        return true;
    }

    public virtual void OnTouchMoved(TouchEvent touch)
    {
        if (!m_TriggerBeforeTouchEnds || !m_ShouldHandleSwipe) return;
        m_TouchCurrentPosition = PlaceOf(touch);
        m_PreviousPositionsByTime.Add((Time.Now, m_TouchCurrentPosition, touch.FingerId));
        m_TouchCurrentDirection = m_TouchCurrentPosition - WayBegin(touch.FingerId);
        if (!(m_TouchCurrentDirection.Length() > m_MinimumSwipeDistance)) return;
        if (m_AllowMultipleSwipesPerTouch) BeginAnew(touch.FingerId);
        else m_ShouldHandleSwipe = false;
        TriggerSwipe(m_TouchCurrentDirection);
        if (touch.FingerId == startingFinger && !m_ShouldHandleSwipe) startingFinger = None;       // it was answered: its end is no second swipe
    }

    void BeginAnew(int finger)
    {
        Forget(finger);
        m_PreviousPositionsByTime.Add((Time.Now, m_TouchCurrentPosition, finger));
    }

    void Forget(int finger) => m_PreviousPositionsByTime.RemoveAll(it => it.finger == finger);

    // Each finger has a way of its own: small hands hold the screen with a thumb that is never quite still.
    // Only the latest stretch counts: a finger that rested may set out in another direction.
    Vector3 WayBegin(int finger)
    {
        var all = m_PreviousPositionsByTime;
        int first = Next(0);
        for (int next = Next(first + 1); next < all.Count - 1 && all[first].time < Time.Now - m_MaxSwipeTime; next = Next(first + 1))
        {
            all.RemoveAt(first);
            first = next - 1;
        }
        return all[first].position;

        int Next(int i)
        {
            while (i < all.Count && all[i].finger != finger) i++;
            return i;
        }
    }

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        Forget(touch.FingerId);
        if (touch.FingerId != startingFinger) return;
        if ((m_TriggerBeforeTouchEnds && !m_FallBackOnTouchEndSwipe) || !m_ShouldHandleSwipe) return;
        Vector3 way = PlaceOf(touch) - m_TouchStartPosition;
        if (way.Length() >= m_MinimumSwipeDistance && Time.Now - m_TouchStartTime <= m_MaxSwipeTime) TriggerSwipe(way);
    }

    void TriggerSwipe(Vector3 way)
    {
        if (!m_RoundToClosestAxis)
        {
            NotifyObservers(way.Unit());
            return;
        }
        float x = MathF.Abs(way.X);
        NotifyObservers(way.Y > x ? eSwipeDirection.UP : way.Y < -x ? eSwipeDirection.DOWN : way.X > 0 ? eSwipeDirection.RIGHT : eSwipeDirection.LEFT);
    }

    Vector3 PlaceOf(TouchEvent touch) => CameraManager.Instance.GUICamera is { } camera ? camera.FromScreen(new(touch.Position, 0)) : new(touch.Position, 0);

    // Over a popup the keys walk from button to button.
    static bool HearsKeys => FlowManager.IsInstanceNull || (FlowManager.IsTouchInputEnabled && FlowManager.Instance.CurrentView is not { UsesKeys: false });

    /// <summary>The owner answers a press that it cannot use yet by a reset: it is then offered again for a moment.</summary>
    protected override void OnFrame()
    {
        if (m_TouchableComponent == null || !HearsKeys) return;
        foreach (var (key, way) in Keyboard)
            if (Input.WentDown(key)) (pressed, pressedAt, m_ShouldHandleSwipe) = (way, Time.Now, true);
        if (pressed == 0) return;
        if (Time.Now - pressedAt > KeptPress) pressed = 0;
        else if (m_ShouldHandleSwipe)
        {
            m_ShouldHandleSwipe = false;
            NotifyObservers(pressed);
            if (!m_ShouldHandleSwipe) pressed = 0;
        }
    }
}
