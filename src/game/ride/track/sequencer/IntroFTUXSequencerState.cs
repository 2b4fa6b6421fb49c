namespace Velmora;

/// <summary>The tutorial segments of the first ride.</summary>
public sealed class IntroFTUXSequencerState : PathItemGeneratorSequencerState
{
    [Stored] public SegmentFTUXContext? m_FTUX;
    [Stored] public string m_FirstFTUXState = "LANE_CHANGE_RIGHT_TUTORIAL_STATE";

    public override void OnBegin()
    {
        base.OnBegin();
        if (m_FTUX == null) return;
        m_FTUX.Initialize();
        m_FTUX.SetCurrentState(m_FirstFTUXState);
    }

    public override void OnEnd()
    {
        base.OnEnd();
        m_SegmentSequencerContext.IsUpdatingDistance = true;
    }

    public override Segment? GetNextSegment(Segment? previousSegment, string forcedTag) => m_FTUX?.GetNextSegment();

    /// <summary>Moves on to the next state after the last lesson.</summary>
    public override void OnNextSegmentNull() => ForceNextState();
    public override string GetNextStateId() => m_SegmentSequencerContext.GetNextStateId();
}
