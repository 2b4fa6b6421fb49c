using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.UI.Scrollers.Draggable;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Stage;

/// <summary>What else a small hand reaches for in the stable: the apples and what the horse thinks of lead to their shelf, hay rustles,
/// lamps swing, the rug gives way.
/// The place is filmed by another eye than the signs, so the spots follow it.</summary>
sealed class RoomTouches : Component
{
    const float Near = 140;                                         // behind all signs and before the horse's own spots

    [Stored] public Camera m_Eye = null!;
    [Stored] public ActivityRotationScroller m_Wheel = null!;
    [Stored] public StableBubbleHintManager m_Thoughts = null!;
    [Stored] public TouchAnswer m_Thought = null!;
    [Stored] public List<TouchAnswer> m_Spots = [];
    [Stored] public List<Vector3> m_Middles = [];
    bool isLeading;

    public static RoomTouches Make(Node signs, Camera eye, Node place, StableBubbleHintManager thoughts)
    {
        var it = new Node("RoomTouches", signs).Add<RoomTouches>();
        it.m_Thoughts = thoughts;
        var bubble = thoughts.m_BubbleHint.m_Bubbles[^1].Node;
        it.m_Thought = TouchAnswer.Make(bubble, default, 170, bubble, "Stable_ItemIn");
        it.m_Eye = eye;
        for (int i = 0; i < 2; i++)
        {
            it.Add(place.Child("Hay" + i)!, V(0, 0.55f, 0), 130, "Hit_Hedge");
            it.Add(place.Child("Bucket" + i)!, V(0, 0.42f, 0), i == 0 ? 160 : 80, "Stable_ItemIn");
            it.Add(place.Child("Lamp" + i)!, V(0, -0.8f, 0), 110, "Decor_WindChime_Start").m_Swings = true;
        }
        it.Add(place.Child("Rug")!, V(0.16f, 0, -0.5f), 130, "Stable_EatSoft").Node.Get<BoxCollider>()!.Size = V(450, 130, 1);
        return it;
    }

    TouchAnswer Add(Node thing, Vector3 middle, float size, string sound)
    {
        var answer = TouchAnswer.Make(Node, default, size, thing, sound);
        (answer.m_Priority, answer.m_Strength) = (TouchPriority.Lowest, 0.08f);
        m_Spots.Add(answer);
        m_Middles.Add(middle);
        return answer;
    }

    protected override void OnFirstFrame()
    {
        foreach (var spot in m_Spots)
            if (spot.m_Hops.Name.StartsWith("Bucket", StringComparison.Ordinal)) spot.Answered = () => LeadTo(eActivity.FOOD);
        m_Thought.Answered = () =>
        {
            if (m_Thoughts.WishedItem is { } thing) m_Wheel.m_StableItemController!.Present(m_Thoughts.Wish, thing);
            LeadTo(m_Thoughts.Wish);
        };
    }

    // One of two fingers that size a thing of the room may lie anywhere.
    void LeadTo(eActivity activity)
    {
        if (TransformableController.IsHolding) return;
        m_Wheel.Choose(activity);
        isLeading = true;
    }

    // It may also come first.
    void CallBack()
    {
        isLeading = false;
        m_Wheel.Choose(eActivity.DECOR);
    }

    protected override void OnLateFrame()
    {
        isLeading &= m_Wheel.IsLeaving;
        if (isLeading && TransformableController.IsHolding && Input.Touches.Length > 1) CallBack();
        if (CameraManager.Instance.GUICamera is not { } signs) return;
        for (int i = 0; i < m_Spots.Count; i++)
        {
            var seen = m_Eye.ToScreen(m_Spots[i].m_Hops.Position + m_Middles[i]);
            m_Spots[i].Node.Position = signs.FromScreen(seen with { Z = 0 }) with { Z = Node.Position.Z + Near };
        }
    }
}
