namespace Velmora;

/// <summary>A fixed round of segments, for rides that try them out. It has no end.</summary>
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
