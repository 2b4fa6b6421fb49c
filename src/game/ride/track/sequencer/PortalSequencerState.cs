using Vorel.Patterns.States;

namespace Velmora;

/// <summary>The portal to the next biome, with clear road before and after it.</summary>
public sealed class PortalSequencerState : SequencerState
{
    const int EMPTY_CELLS_BEFORE_PORTAL = 10, EMPTY_CELLS_AFTER_PORTAL = 30;

    [Stored] public PortalGenerator m_PortalGenerator = null!;
    [Stored] public int m_EmptyCellsBefore = EMPTY_CELLS_BEFORE_PORTAL, m_EmtpyCellsAfter = EMPTY_CELLS_AFTER_PORTAL;

    public override void Initialize(Action<State> onStateBegin, Action<SequencerState, Segment> onSegmentGenerated)
    {
        base.Initialize(onStateBegin, onSegmentGenerated);
        m_PortalGenerator.Initialize();
    }

    public override Segment GetNextSegment(Segment? previousSegment, string forcedTag) =>
        SegmentManager.Instance.GeneratePortalSegment(m_EmptyCellsBefore, m_EmtpyCellsAfter, null);

    public override bool GenerateAtPosition(Segment? currentSegment, Vector3 worldPosition)
    {
        if (currentSegment is not null)
            m_PortalGenerator.SpawnPortal(worldPosition, worldPosition - m_PreviousGenerationPoint,
                currentSegment.GetRowItemsByLaneIndex(m_CurrentSegmentIndexForGeneration, SegmentLaneCell.eType.PORTAL));
        return base.GenerateAtPosition(currentSegment, worldPosition);
    }

    public override bool IsStateDone()
    {
        m_SegmentSequencerContext.ResetDistanceCovered();
        ForceNextState();
        return true;
    }

    public override string GetNextStateId() => m_SegmentSequencerContext.GetNextStateId();

    public override void ClearAllItems()
    {
        base.ClearAllItems();
        m_PortalGenerator.ClearAllItems();
    }

    public override void Clean()
    {
        base.Clean();
        m_PortalGenerator.Clean();
    }
}
