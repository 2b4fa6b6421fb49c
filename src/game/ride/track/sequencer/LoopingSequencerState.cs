namespace Velmora;

/// <summary>Loops endlessly through fixed segments, for test rides.</summary>
public sealed class LoopingSequencerState : PathItemGeneratorSequencerState
{
    int m_CurrentSegmentIndex;

    public override Segment? GetNextSegment(Segment? previousSegment, string forcedTag)
    {
        if (m_SegmentSequencerContext.LoopingSegments is not { Count: > 0 } segments) return base.GetNextSegment(previousSegment, forcedTag);
        m_CurrentSegmentIndex = (m_CurrentSegmentIndex + 1) % segments.Count;
        return segments[m_CurrentSegmentIndex];
    }
}
