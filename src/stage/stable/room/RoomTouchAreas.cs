using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.UI.Scrollers.Draggable;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Stage;

/// <summary>What else children touch in the stable: buckets of fruit and the horse's thoughts open a shelf, hay rustles, lamps swing, the rug gives way.
/// The room has a camera of its own, so the touch areas follow it.</summary>
sealed class RoomTouchAreas : Component
{
    const float DepthOffset = 140;                                  // behind the UI and in front of the horse's own touch areas

    [Stored] public Camera m_Camera = null!;
    [Stored] public ActivityRotationScroller m_Wheel = null!;
    [Stored] public StableBubbleHintManager m_Thoughts = null!;
    [Stored] public TouchFeedback m_Thought = null!;
    [Stored] public List<TouchFeedback> m_Spots = [];
    [Stored] public List<Vector3> m_Centers = [];
    bool isSwitching;

    public static RoomTouchAreas Make(Node ui, Camera camera, Node node, StableBubbleHintManager thoughts)
    {
        var it = new Node("RoomTouches", ui).Add<RoomTouchAreas>();
        it.m_Thoughts = thoughts;
        var bubble = thoughts.m_BubbleHint.m_Bubbles[^1].Node;
        it.m_Thought = TouchFeedback.Make(bubble, default, 170, bubble, "Stable_ItemIn");
        it.m_Camera = camera;
        for (int i = 0; i < 2; i++)
        {
            it.Add(node.FindChild("Hay" + i)!, V(0, 0.55f, 0), 130, "Hit_Hedge");
            it.Add(node.FindChild("Bucket" + i)!, V(0, 0.42f, 0), i == 0 ? 160 : 80, "Stable_ItemIn");
            it.Add(node.FindChild("Lamp" + i)!, V(0, -0.8f, 0), 110, "Decor_WindChime_Start").m_Swings = true;
        }
        it.Add(node.FindChild("Rug")!, V(0.16f, 0, -0.5f), 130, "Stable_EatSoft").Node.Get<BoxCollider>()!.Size = V(450, 130, 1);
        return it;
    }

    TouchFeedback Add(Node thing, Vector3 center, float size, string sound)
    {
        var answer = TouchFeedback.Make(Node, default, size, thing, sound);
        (answer.m_Priority, answer.m_Strength) = (TouchPriority.Lowest, 0.08f);
        m_Spots.Add(answer);
        m_Centers.Add(center);
        return answer;
    }

    protected override void OnFirstFrame()
    {
        foreach (var spot in m_Spots)
            if (spot.m_Hops.Name.StartsWith("Bucket", StringComparison.Ordinal)) spot.Triggered = () => OpenActivity(eActivity.FOOD);
        m_Thought.Triggered = () =>
        {
            if (m_Thoughts.WishedItem is { } thing) m_Wheel.m_StableItemController!.ShowItem(m_Thoughts.WishedActivity, thing);
            OpenActivity(m_Thoughts.WishedActivity);
        };
    }

    // Ignored while a decoration is held: the second finger of a pinch may land anywhere.
    void OpenActivity(eActivity activity)
    {
        if (TransformableController.IsHolding) return;
        m_Wheel.Select(activity);
        isSwitching = true;
    }

    // Undoes the switch if the finger that caused it turns out to be part of a pinch.
    void ReturnToDecorations()
    {
        isSwitching = false;
        m_Wheel.Select(eActivity.DECOR);
    }

    protected override void OnLateFrame()
    {
        isSwitching &= m_Wheel.IsLeaving;
        if (isSwitching && TransformableController.IsHolding && Input.Touches.Length > 1) ReturnToDecorations();
        if (CameraManager.Instance.GUICamera is not { } uiCamera) return;
        for (int i = 0; i < m_Spots.Count; i++)
        {
            var seen = m_Camera.WorldToScreen(m_Spots[i].m_Hops.Position + m_Centers[i]);
            m_Spots[i].Node.Position = uiCamera.ScreenToWorld(seen with { Z = 0 }) with { Z = Node.Position.Z + DepthOffset };
        }
    }
}
