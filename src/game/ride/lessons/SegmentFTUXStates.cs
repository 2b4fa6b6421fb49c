// Base classes of all lessons, and the state that ends them.
using Velmora.Analytics;
using Vorel.Extensions;
using Vorel.Patterns.States;

namespace Velmora;

public abstract class SegmentFTUXState : State
{
    [Stored] public string m_SegmentFTUXStateId = "";

    public override string StateId { get => m_SegmentFTUXStateId; set => m_SegmentFTUXStateId = value; }
    protected SegmentFTUXContext m_SegmentFTUXContext => (SegmentFTUXContext)CurrentContext;
    protected SegmentFTUXContext Lessons => m_SegmentFTUXContext;
}

/// <summary>A lesson with a segment of its own.</summary>
public abstract class SegmentFTUXTaggedState : SegmentFTUXState
{
    public const string FTUX_TYPE = "Onboarding";

    [Stored] public string m_FTUXSegmentTag = "", m_NextState = "";

    public string SegmentTag => m_FTUXSegmentTag;
    protected Segment? LessonSegment => m_FTUXSegmentTag.Length > 0 ? SegmentManager.Instance.GetSegment(m_FTUXSegmentTag) : null;

    protected void ReportCompletion() => VelmoraAnalyticsEvents.CompleteFTUXStepEvent(FTUX_TYPE, m_SegmentFTUXStateId.EnumToAssetName());
    public override string GetNextStateId() => m_NextState;
}

/// <summary>Ends the lessons and hands control to the player.</summary>
public class SegmentFTUXCompleteState : SegmentFTUXState
{
    public override void OnBegin()
    {
        base.OnBegin();
        IsDone = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        if (Lessons.DayCycleController is { } day) day.IsUpdatingDistance = true;
        Lessons.PlayerController.InputDisabled = false;
        Lessons.GameScenePauseManager.IsActive = true;
        if (Lessons.Hint is { } hint) Destroy(hint.Node);
    }
}
