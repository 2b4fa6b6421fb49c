using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.UI.Scrollers.Draggable;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Stage;

/// <summary>What else children touch in the stable: buckets of fruit and the horse's thoughts open a shelf, hay rustles, lamps swing, the rug gives way.
/// The room has a camera of its own, so the touch areas follow it.</summary>
sealed class RoomTouchAreas : Component
{
    const float DepthOffset = 140;                                  // behind the UI and the horse's own touch areas

    [Stored] public Camera Camera = null!;
    [Stored] public ActivityRotationScroller Wheel = null!;
    [Stored] public StableBubbleHintManager Thoughts = null!;
    [Stored] public TouchFeedback ThoughtTouchArea = null!;
    [Stored] public List<TouchFeedback> TouchAreas = [];
    [Stored] public List<Vector3> CenterOffsets = [];
    bool isSwitching;

    public static RoomTouchAreas Make(Node ui, Camera camera, Node room, StableBubbleHintManager thoughts)
    {
        var it = new Node("RoomTouches", ui).Add<RoomTouchAreas>();
        it.Thoughts = thoughts;
        var bubble = thoughts.m_BubbleHint.m_Bubbles[^1].Node;
        it.ThoughtTouchArea = TouchFeedback.Make(bubble, default, 170, bubble, "Stable_ItemIn");
        it.Camera = camera;
        for (int i = 0; i < 2; i++)
        {
            it.Add(room.FindChild("Hay" + i)!, V(0, 0.55f, 0), 130, "Hit_Hedge");
            it.Add(room.FindChild("Bucket" + i)!, V(0, 0.42f, 0), i == 0 ? 160 : 80, "Stable_ItemIn");
            it.Add(room.FindChild("Lamp" + i)!, V(0, -0.8f, 0), 110, "Decor_WindChime_Start").Swings = true;
        }
        it.Add(room.FindChild("Rug")!, V(0.16f, 0, -0.5f), 130, "Stable_EatSoft").Node.Get<BoxCollider>()!.Size = V(450, 130, 1);
        return it;
    }

    TouchFeedback Add(Node target, Vector3 center, float size, string sound)
    {
        var feedback = TouchFeedback.Make(Node, default, size, target, sound);
        (feedback.Priority, feedback.Strength) = (TouchPriority.Lowest, 0.08f);
        TouchAreas.Add(feedback);
        CenterOffsets.Add(center);
        return feedback;
    }

    protected override void OnFirstFrame()
    {
        foreach (var area in TouchAreas)
            if (area.HopNode.Name.StartsWith("Bucket", StringComparison.Ordinal)) area.Triggered = () => OpenActivity(eActivity.FOOD);
        ThoughtTouchArea.Triggered = () =>
        {
            if (Thoughts.WishedItem is { } item) Wheel.m_StableItemController!.ShowItem(Thoughts.WishedActivity, item);
            OpenActivity(Thoughts.WishedActivity);
        };
    }

    // Ignored while a decoration is held: the second finger of a pinch may land anywhere.
    void OpenActivity(eActivity activity)
    {
        if (TransformableController.IsHoldingScalable) return;
        Wheel.Select(activity);
        isSwitching = true;
    }

    // Undoes the switch if the finger that caused it turns out to be part of a pinch.
    void ReturnToDecorations()
    {
        isSwitching = false;
        Wheel.Select(eActivity.DECOR);
    }

    protected override void OnLateFrame()
    {
        isSwitching &= Wheel.IsLeaving;
        if (isSwitching && TransformableController.IsHoldingScalable && Input.Touches.Length > 1) ReturnToDecorations();
        if (CameraManager.Instance.GUICamera is not { } uiCamera) return;
        for (int i = 0; i < TouchAreas.Count; i++)
        {
            var screenPosition = Camera.WorldToScreen(TouchAreas[i].HopNode.Position + CenterOffsets[i]);
            TouchAreas[i].Node.Position = uiCamera.ScreenToWorld(screenPosition with { Z = 0 }) with { Z = Node.Position.Z + DepthOffset };
        }
    }
}
