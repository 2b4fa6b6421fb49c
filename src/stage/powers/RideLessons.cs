using Direction = Velmora.SwipeDetector.eSwipeDirection;
using Lesson = Velmora.eSegmentFTUXStateId;

namespace Velmora.Stage;

/// <summary>The first ride teaches itself: right, left, up, petals, embers.</summary>
static class RideLessons
{
    const float Patience = 11;                            // seconds until the horse goes on by itself

    public static SegmentFTUXContext Make(Node signs, RideRider rider, RideMeters meters, GameScenePause pause, DayCycleController day)
    {
        var root = new Node("Lessons", signs);
        var it = root.Add<SegmentFTUXContext>();
        it.m_DayCycleController = day;
        it.m_PlayerController = rider.Controller;
        it.m_PlayerContext = rider.Context;
        it.m_ObstacleGenerator = rider.Context.m_ObstacleGenerator;
        it.m_GameScenePauseManager = pause;
        it.m_PauseOverlay = Dusk(root);

        var hint = it.m_Hint = new Node("Hint", root).Add<FTUXHint>();
        hint.m_FairyGuide = new Node("Fairy", hint.Node) { LocalPosition = V(0, 0, -20) }.Add<HintFairyGuideBehaviour>();
        hint.m_FairyGuide.m_FairyGuideScale = new(230);
        hint.m_FairyGuide.m_FairySpeed = 330;
        hint.m_LoopTime = 1.6f;
        new Node("Gesture", hint.Node) { LocalPosition = V(0, 0, -90) }.Add<SwipeSign>().m_Hint = hint;

        Swipe(Lesson.LANE_CHANGE_RIGHT_TUTORIAL_STATE, "FTUX_RIGHT", Direction.RIGHT, Lesson.LANE_CHANGE_LEFT_TUTORIAL_STATE);
        Swipe(Lesson.LANE_CHANGE_LEFT_TUTORIAL_STATE, "FTUX_LEFT", Direction.LEFT, Lesson.JUMP_TUTORIAL_FIRST_STATE);
        Swipe(Lesson.JUMP_TUTORIAL_FIRST_STATE, "FTUX_JUMP", Direction.UP, Lesson.PETAL_TUTORIAL_STATE);
        Look(Lesson.PETAL_TUTORIAL_STATE, "FTUX_PETALS", meters.PetalMeter.Node, meters.Embers.Node, V(-120, 150, -20), Edge.None, Lesson.EMBER_TUTORIAL_STATE);
        Look(Lesson.EMBER_TUTORIAL_STATE, "FTUX_EMBERS", meters.Embers.Node, meters.PetalMeter.Node, V(190, 130, -20), Edge.Right, Lesson.FTUX_COMPLETE_STATE);
        Add<SegmentFTUXCompleteState>(Lesson.FTUX_COMPLETE_STATE);
        return it;

        T Add<T>(Lesson id) where T : SegmentFTUXState, new()
        {
            var state = new Node(id.Value, root).Add<T>();
            state.m_SegmentFTUXStateId = id;
            it.States.Add(state);
            if (state is SegmentFTUXTaggedState lesson) it.m_FTUXStateOrder.Add(lesson);
            return state;
        }

        void Swipe(Lesson id, string segment, Direction way, Lesson next)
        {
            var state = Add<SegmentFTUXWaitForInputState>(id);
            state.m_FTUXSegmentTag = segment;
            state.m_TargetDirection = way;
            state.m_NextState = next;
            state.m_PauseDistance = way == Direction.UP ? 5 : 7;
            state.m_Patience = Patience;
        }

        void Look(Lesson id, string segment, Node meter, Node other, Vector3 fairy, Edge edge, Lesson next)
        {
            var state = Add<SegmentFTUXSlowDownState>(id);
            state.m_FTUXSegmentTag = segment;
            state.m_RideIntroRoot = meter;
            state.m_ElementToHide = other;
            state.m_NextState = next;
            (state.m_DistanceToTriggerSlowMo, state.m_SlowMoDistance) = (8, 40);
            state.m_IdleTransform = new("FairyPlace", root) { LocalPosition = fairy };
            Ui.Follow(state.m_IdleTransform, edge);
        }
    }

    // The picture steps back behind the fairy.
    static Renderer Dusk(Node root)
    {
        var quad = new Node("Dusk", root) { LocalPosition = V(0, 0, 380), LocalScale = V(2000, 900, 1) }.Add<MeshRenderer>();
        (quad.Mesh, quad.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("Vorel Works/Unlit Transparent")!) { Name = "Dusk" });
        quad.SharedMaterial.Set("_Color", new Color(0.16f, 0.08f, 0.30f));
        return quad;
    }
}
