using Scroller.Rotation;
using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Brush, food, decoration, armour: what clicks in at the top is what one does.</summary>
public class ActivityRotationScroller : DraggedRotationScroller
{
    public const float SCROLL_BEGIN_ROTATION = 22, TAP_TURN_SPEED = 150;
    const float RunOn = 0.25f, MostRunOn = 25;                                              // seconds; degrees: what a quick hand pulls to the top stays there

    [Stored] public StableScrollItemController? m_StableItemController;
    [Stored] public float m_MinimumDragOffset = 5;                                          // units, summed over the samples of a drag
    [Stored] public float m_TapSlip;                                                        // units: no farther from its start a finger still taps
    [Stored] public Sound? m_WheelLockSfx;
    eActivity m_State = eActivity.NONE;
    Vector3 m_LastTouchPosition;
    float m_CurrentDragOffset;
    bool m_CanceledActivityButtons, m_Begin = true;
    ActivityScrollableObject? wanted;                                                       // tapped, not yet at the top
    Vector2 tapped;                                                                         // where it was then
    float quietSince = -Walking.Surprise;                                                   // nobody taps, and no other petal comes under the finger

    public eActivity CurrentActivity => m_State;
    /// <summary>On its way to another activity, or back.</summary>
    public bool IsLeaving => wanted is { } petal && petal.ActivityName != m_State;

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var element in Elements) (element as ActivityScrollableObject)?.RegisterObserver(this);
        if (m_StableItemController != null) RegisterObserver(m_StableItemController);
        m_SnapToItem = false;
        JumpTo(0);
        RotateAround(SCROLL_BEGIN_ROTATION);                                                // askew: it invites a push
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
        var way = WorldPoint(touch.Position) - m_LastTouchPosition;
        float reach = new Vector2(way.X, way.Y).Length();
        m_CurrentDragOffset += reach;
        if (!m_CanceledActivityButtons && m_CurrentDragOffset > m_MinimumDragOffset)
        {
            m_SnapToItem = true;
            m_Begin = false;
            if (reach > m_TapSlip) CancelTap();
        }
        base.OnTouchMoved(touch);
    }

    void CancelTap()
    {
        foreach (var element in Elements) (element as ActivityScrollableObject)?.CancelButtons();
        m_CanceledActivityButtons = true;
        wanted = null;
    }

    /// <summary>A hasty second tap stopped the turn: it goes on.</summary>
    public override void OnTouchEnded(TouchEvent touch)
    {
        base.OnTouchEnded(touch);
        // as far on a slow machine as on a quick one
        float run = MathF.Min(MathF.Abs(m_Momentum) * RunOn, MostRunOn * Time.Delta);
        m_Momentum = MathF.CopySign(MathF.Sqrt(2 * m_MomentumDeceleration * run), m_Momentum);
        if (wanted is { } petal && !IsTurningTo) Choose(petal);
    }

    /// <summary>A tap on a petal. The wheel turns it away from under the finger, also when the fairy turns it: who taps there still means the same one.</summary>
    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is not ActivityScrollableObject activity || m_CanceledActivityButtons) return;
        var finger = Flat(m_LastTouchPosition);
        bool isAgain = (wanted is not null || Time.Now - quietSince < Walking.Surprise) && Vector2.Distance(tapped, finger) < Input.TapSlip;
        if (!isAgain) Choose(activity);
        (tapped, quietSince) = (finger, Time.Now);
    }

    static Vector2 Flat(Vector3 point) => new(point.X, point.Y);

    /// <summary>Turns a petal to the top, as a tap does.</summary>
    public void Choose(ActivityScrollableObject activity)
    {
        if (wanted != activity) tapped = Flat(activity.Node.Position);
        wanted = activity;
        m_Begin = false;
        m_SnapToItem = true;
        m_IsSnappedToItem = false;                                                          // no finger says so when a key turned it
        StopMomentum();                                                                     // a finger that slipped has pushed it a little
        TurnTo(activity, TAP_TURN_SPEED);
        m_StableItemController?.Expect(activity.ActivityName);
    }

    public void Choose(eActivity activity)
    {
        foreach (var element in Elements)
            if (element is ActivityScrollableObject petal && petal.ActivityName == activity && (activity != m_State || IsLeaving)) Choose(petal);
    }

    protected override void OnItemCentered(ScrollableObject? centeredObject)
    {
        if (Time.IsPaused)                                                                  // a page lies over the shelf: it clicks in afterwards
        {
            m_IsSnappedToItem = false;
            return;
        }
        if (wanted is not null) quietSince = Time.Now;
        wanted = null;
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
