namespace Velmora;

/// <summary>Opens a ride with a segment for each piece of armor that the horse wears.</summary>
public sealed class StartingSegementSequencerState : PathItemGeneratorSequencerState
{
    [Stored] public List<string> m_StartSegmentIds = [];

    readonly List<Segment> m_StartingSegments = [];
    int m_SegmentIndex;

    public override void OnBegin()
    {
        base.OnBegin();
        m_StartingSegments.Clear();
        foreach (string id in m_StartSegmentIds)
            if (SegmentManager.Instance.GetSegment(id) is { } segment) m_StartingSegments.Add(segment);
    }

    public override Segment? GetNextSegment(Segment? previousSegment, string forcedTag) =>
        m_SegmentIndex < m_StartingSegments.Count ? m_StartingSegments[m_SegmentIndex++] : base.GetNextSegment(previousSegment, forcedTag);

    public override bool IsStateDone()
    {
        if (m_SegmentIndex < Math.Min(m_SegmentSequencerContext.CharacterData.EquippedArmours.Count, m_StartingSegments.Count)) return base.IsStateDone();
        ForceNextState();
        return true;
    }

    public override string GetNextStateId() => m_SegmentSequencerContext.GetNextStateId();
}
