namespace Velmora;

/// <summary>The biome's own segments, until its distance is covered.</summary>
public sealed class BiomeSequencerState : PathItemGeneratorSequencerState
{
    const int USED_SEGMENT_HISTORY_COUNT = 2, FewSegments = 3;

    readonly Dictionary<string, Queue<string>> m_LastUsedSegmentsByTag = [];

    // Also of the rides before: the road knows what it has not shown for long.
    static readonly List<string> shown = [];
    static BiomeSequencerState() => Statics.OnReset(shown.Clear);

    public override string FirstSegmentTag => m_SegmentSequencerContext.BiomeSegments.FirstSegmentTag;

    public override Segment? GetNextSegment(Segment? previousSegment, string forcedTag)
    {
        SegmentSequencerContext context = m_SegmentSequencerContext;
        string tag = forcedTag.Length > 0 ? forcedTag : FrequencyCalculator.ChooseNext(context.BiomeSegments.TagFrequencies);
        if (!context.HasSpawnedSideSegment && context.NextSideScrollingDistance < FrameUpdateVariables.CurrentDistanceTraveled)
        {
            context.HasSpawnedSideSegment = true;                         // the chance is used up, whatever comes of it
            if (context.SelectSideScrollingSegment(tag) is { } side) return side;
        }
        if (Dice.Value < context.DynamicSegmentPercentage && context.GetDynamicSegmentsForTag(tag) is { Count: > 0 } surprises)
        {
            Segment surprise = OneOf(surprises);
            context.SelectDynamicSegment(tag, surprise.SegmentId);
            return surprise;
        }
        List<Segment> candidates = context.BiomeSegments.GetNextAvailableSegments(tag, previousSegment);
        return candidates.Count switch
        {
            0 => null,
            < FewSegments => OneOf(candidates),
            _ => ChooseFresh(tag, candidates),
        };
    }

    // Not the one that came last for this tag.
    Segment ChooseFresh(string tag, List<Segment> candidates)
    {
        if (!m_LastUsedSegmentsByTag.TryGetValue(tag, out Queue<string>? used)) m_LastUsedSegmentsByTag[tag] = used = [];
        for (int i = candidates.Count - 1; i >= 0; i--)
            if (used.Contains(candidates[i].SegmentId)) candidates.RemoveAt(i);
        if (candidates.Count >= FewSegments)
        {
            candidates.Sort(static (a, b) => shown.IndexOf(a.SegmentId).CompareTo(shown.IndexOf(b.SegmentId)));
            candidates.RemoveRange((candidates.Count + 1) / 2, candidates.Count / 2);
        }
        Segment chosen = OneOf(candidates);
        shown.Remove(chosen.SegmentId);
        shown.Add(chosen.SegmentId);
        used.Enqueue(chosen.SegmentId);
        if (used.Count >= USED_SEGMENT_HISTORY_COUNT) used.Dequeue();
        return chosen;
    }

    static Segment OneOf(IReadOnlyList<Segment> segments) => segments[Dice.Range(0, segments.Count)];

    /// <summary>Not while a weather's surprise still lies ahead of the rider.</summary>
    public override bool IsStateDone()
    {
        if (!m_SegmentSequencerContext.EndOfBiomeReached || m_SegmentSequencerContext.HasCurrentDynamicSegment) return base.IsStateDone();
        ForceNextState();
        return true;
    }
}
