using Scroller.Rotation;
using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The wheel with brush, food, decoration and armor. The petal that snaps in at the top is the current activity.</summary>
public class ActivityRotationScroller : DraggedRotationScroller
{
    public const float SCROLL_BEGIN_ROTATION = 22, TAP_TURN_SPEED = 150;
    const float CoastFactor = 0.25f, MaxCoastAngle = 25;                                    // seconds; degrees. A petal pulled to the top stays there

    [Stored] public StableScrollItemController? m_StableItemController;
    [Stored] public float m_MinimumDragOffset = 5;                                          // units, summed over the samples of a drag
    [Stored] public float m_TapSlop;                                                        // units; a finger that moves no farther still taps
    [Stored] public Sound? m_WheelLockSfx;
    eActivity m_State = eActivity.NONE;
    Vector3 m_LastTouchPosition;
    float m_CurrentDragOffset;
    bool m_CanceledActivityButtons, m_Begin = true;
    ActivityScrollableObject? targetPetal;                                                  // selected, not yet at the top
    Vector2 tapPosition;                                                                    // where the finger was, or the petal itself if it was not tapped
    float lastTapTime = -NavigationKeys.ReactionTime;                                       // also set when a petal reaches the top

    public eActivity CurrentActivity => m_State;
    /// <summary>Turning to another activity, or back.</summary>
    public bool IsLeaving => targetPetal is { } petal && petal.ActivityName != m_State;

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var element in Elements) (element as ActivityScrollableObject)?.RegisterObserver(this);
        if (m_StableItemController != null) RegisterObserver(m_StableItemController);
        m_SnapToItem = false;
        JumpTo(0);
        RotateAround(SCROLL_BEGIN_ROTATION);                                                // tilted, to invite a push
    }

    protected override void OnDestroyed()
    {
        foreach (var element in Elements) (element as ActivityScrollableObject)?.UnregisterObserver(this);
        if (m_StableItemController is { Exists: true }) UnregisterObserver(m_StableItemController);
        base.OnDestroyed();
    }

    public override bool OnTouchBegan(TouchEvent touch)
    {
        m_CanceledActivityButtons = false;
        m_CurrentDragOffset = 0;
        m_LastTouchPosition = WorldPoint(touch.Position);
        return base.OnTouchBegan(touch);
    }

    public override void OnTouchMoved(TouchEvent touch)
    {
        var offset = WorldPoint(touch.Position) - m_LastTouchPosition;
        float distance = new Vector2(offset.X, offset.Y).Length();
        m_CurrentDragOffset += distance;
        if (!m_CanceledActivityButtons && m_CurrentDragOffset > m_MinimumDragOffset)
        {
            m_SnapToItem = true;
            m_Begin = false;
            if (distance > m_TapSlop) CancelTap();
        }
        base.OnTouchMoved(touch);
    }

    void CancelTap()
    {
        foreach (var element in Elements) (element as ActivityScrollableObject)?.CancelButtons();
        m_CanceledActivityButtons = true;
        targetPetal = null;
    }

    /// <summary>Resumes a turn that a hasty second tap has stopped.</summary>
    public override void OnTouchEnded(TouchEvent touch)
    {
        base.OnTouchEnded(touch);
        // coasts equally far at any frame rate
        float distance = MathF.Min(MathF.Abs(m_Momentum) * CoastFactor, MaxCoastAngle * Time.Delta);
        m_Momentum = MathF.CopySign(MathF.Sqrt(2 * m_MomentumDeceleration * distance), m_Momentum);
        if (targetPetal is { } petal && !IsTurningTo) Select(petal);
    }

    /// <summary>Handles a tap on a petal. The wheel moves it away from under the finger, also
    /// when the fairy turns it, so another tap there still means the same one.</summary>
    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is not ActivityScrollableObject activity || m_CanceledActivityButtons) return;
        var touchPosition = ToVector2(m_LastTouchPosition);
        bool isRepeatedTap = (targetPetal is not null || Time.Now - lastTapTime < NavigationKeys.ReactionTime)
            && Vector2.Distance(tapPosition, touchPosition) < Input.TouchSlop;
        if (!isRepeatedTap) Select(activity);
        (tapPosition, lastTapTime) = (touchPosition, Time.Now);
    }

    static Vector2 ToVector2(Vector3 point) => new(point.X, point.Y);

    /// <summary>Turns a petal to the top, as a tap does.</summary>
    public void Select(ActivityScrollableObject activity)
    {
        if (targetPetal != activity) tapPosition = ToVector2(activity.Node.Position);
        targetPetal = activity;
        m_Begin = false;
        m_SnapToItem = true;
        m_IsSnappedToItem = false;                                                          // there was no touch to reset it if a key turned it
        StopMomentum();                                                                     // a slipping finger may have pushed it
        TurnTo(activity, TAP_TURN_SPEED);
        m_StableItemController?.OnActivityChanging(activity.ActivityName);
    }

    public void Select(eActivity activity)
    {
        foreach (var element in Elements)
            if (element is ActivityScrollableObject petal && petal.ActivityName == activity && (activity != m_State || IsLeaving)) Select(petal);
    }

    protected override void OnItemCentered(ScrollableObject? centeredObject)
    {
        if (Time.IsPaused)                                                                  // a page covers the shelf: it snaps in afterwards
        {
            m_IsSnappedToItem = false;
            return;
        }
        if (targetPetal is not null) lastTapTime = Time.Now;
        targetPetal = null;
        if (centeredObject is ActivityScrollableObject activity && !m_Begin) OnActivitySelected(activity);
    }

    void OnActivitySelected(ActivityScrollableObject activity)
    {
        switch (activity.ActivityName)
        {
            case eActivity.BRUSH: Telemetry.Grooming_Started(); break;
            case eActivity.FOOD: Telemetry.Feeding_Started(); break;
            case eActivity.ARMOR: Telemetry.ArmorSelection_Started(); break;
            case eActivity.DECOR: Telemetry.RoomDecoration_Started(); break;
        }
        if (activity.ActivityName == m_State) return;
        AudioManager.Instance.PlaySFX(m_WheelLockSfx);
        m_State = activity.ActivityName;
        activity.OnMove(true);
        NotifyObservers(m_State);
    }

    protected override void ChangeFocus(int lastIndex, int currentIndex)
    {
        if (lastIndex < 0 || this[lastIndex] is not ActivityScrollableObject activity || activity.ActivityName != m_State) return;
        m_State = eActivity.NONE;
        activity.OnMove(false);
    }
}
