using Direction = Velmora.SwipeDetector.eSwipeDirection;
using Lesson = Velmora.eSegmentFTUXStateId;

namespace Velmora.Stage;

/// <summary>The lessons of the first ride: right, left, up, petals, embers.</summary>
static class RideLessons
{
    const float Timeout = 12;                             // seconds until the horse goes on by itself

    public static SegmentFTUXContext Make(Node ui, RideRider rider, RideHud hud, GameScenePause pause, DayCycleController day, RideCameraRig rig)
    {
        var root = new Node("Lessons", ui);
        var it = root.Add<SegmentFTUXContext>();
        it.m_DayCycleController = day;
        it.m_PlayerController = rider.Controller;
        it.m_PlayerContext = rider.Context;
        it.m_ObstacleGenerator = rider.Context.m_ObstacleGenerator;
        it.m_GameScenePauseManager = pause;
        it.m_PauseOverlay = LessonSpotlight.Make(root, it, rig.Camera);

        var hint = it.m_Hint = new Node("Hint", root).Add<FTUXHint>();
        hint.m_FairyGuide = new Node("Fairy", hint.Node) { LocalPosition = V(0, 0, -20) }.Add<HintFairyGuideBehaviour>();
        hint.m_FairyGuide.m_FairyGuideScale = new(165);
        hint.m_FairyGuide.m_FairySpeed = 330;
        hint.m_LoopTime = 2.3f;                               // enough for the hand to show the swipe once
        (hint.m_CenterOffset, hint.m_LengthScale) = (SwipeHint.SideOffset, SwipeHint.HalfLength / FTUXHint.HORIZONTAL_CENTER_BUFFER);
        var swipeHint = new Node("Gesture", hint.Node) { LocalPosition = V(0, 0, -90) }.Add<SwipeHint>();
        (swipeHint.Hint, swipeHint.Lessons) = (hint, it);
        var shake = root.Add<HeadShake>();
        (shake.Player, shake.Lessons) = (rider.Controller, it);
        shake.Snort = Sounds.Effect("Horse_Snort");

        AddSwipeLesson(Lesson.LANE_CHANGE_RIGHT_TUTORIAL_STATE, "FTUX_RIGHT", Direction.RIGHT, Lesson.LANE_CHANGE_LEFT_TUTORIAL_STATE);
        AddSwipeLesson(Lesson.LANE_CHANGE_LEFT_TUTORIAL_STATE, "FTUX_LEFT", Direction.LEFT, Lesson.JUMP_TUTORIAL_FIRST_STATE);
        AddSwipeLesson(Lesson.JUMP_TUTORIAL_FIRST_STATE, "FTUX_JUMP", Direction.UP, Lesson.PETAL_TUTORIAL_STATE);
        AddLookLesson(Lesson.PETAL_TUTORIAL_STATE, "FTUX_PETALS", hud.PetalMeter.Node, hud.Embers.Node, V(-70, 200, -20), Edge.None, Lesson.EMBER_TUTORIAL_STATE);
        AddLookLesson(Lesson.EMBER_TUTORIAL_STATE, "FTUX_EMBERS", hud.Embers.Node, hud.PetalMeter.Node, V(190, 130, -20), Edge.Right, Lesson.FTUX_COMPLETE_STATE);
        AddLesson<SegmentFTUXCompleteState>(Lesson.FTUX_COMPLETE_STATE);
        return it;

        T AddLesson<T>(Lesson id) where T : SegmentFTUXState, new()
        {
            var state = it.AddState<T>(id);
            if (state is SegmentFTUXTaggedState lesson) it.m_FTUXStateOrder.Add(lesson);
            return state;
        }

        void AddSwipeLesson(Lesson id, string segment, Direction direction, Lesson next)
        {
            var state = AddLesson<SegmentFTUXWaitForInputState>(id);
            state.m_FTUXSegmentTag = segment;
            state.m_TargetDirection = direction;
            state.m_NextState = next;
            state.m_PauseDistance = direction == Direction.UP ? 5 : 7;
            state.m_Timeout = Timeout;
        }

        void AddLookLesson(Lesson id, string segment, Node meter, Node other, Vector3 fairyPosition, Edge edge, Lesson next)
        {
            var state = AddLesson<SegmentFTUXSlowDownState>(id);
            state.m_FTUXSegmentTag = segment;
            state.m_RideIntroRoot = meter;
            state.m_ElementToHide = other;
            state.m_NextState = next;
            (state.m_DistanceToTriggerSlowMo, state.m_SlowMoDistance) = (8, 40);
            state.m_IdleTransform = new("FairyPlace", root) { LocalPosition = fairyPosition };
            Ui.AnchorTo(state.m_IdleTransform, edge);
        }
    }
}
