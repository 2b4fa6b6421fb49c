namespace Velmora;

/// <summary>The biome's own segments, until its distance is covered.</summary>
public sealed class BiomeSequencerState : PathItemGeneratorSequencerState
{
    const int USED_SEGMENT_HISTORY_COUNT = 2, MinCandidates = 3;

    readonly Dictionary<string, Queue<string>> m_LastUsedSegmentsByTag = [];

    // Kept across rides, to prefer segments that have not been shown for a long time.
    static readonly List<string> usageHistory = [];
    static BiomeSequencerState() => Statics.OnReset(usageHistory.Clear);

    public override string FirstSegmentTag => m_SegmentSequencerContext.BiomeSegments.FirstSegmentTag;

    public override Segment? GetNextSegment(Segment? previousSegment, string forcedTag)
    {
        SegmentSequencerContext context = m_SegmentSequencerContext;
        string tag = forcedTag.Length > 0 ? forcedTag : FrequencyCalculator.ChooseNext(context.BiomeSegments.TagFrequencies);
        if (!context.HasSpawnedSideSegment && context.NextSideScrollingDistance < context.CurrentDistanceCovered)
        {
            context.HasSpawnedSideSegment = true;                         // used up even if no segment is found
            if (context.SelectSideScrollingSegment(tag) is { } sideSegment) return sideSegment;
        }
        if (Rng.Value < context.DynamicSegmentPercentage && context.GetDynamicSegmentsForTag(tag) is { Count: > 0 } dynamicSegments)
        {
            Segment dynamicSegment = PickRandom(dynamicSegments);
            context.SelectDynamicSegment(tag, dynamicSegment.SegmentId);
            return dynamicSegment;
        }
        List<Segment> candidates = context.BiomeSegments.GetNextAvailableSegments(tag, previousSegment);
        return candidates.Count switch
        {
            0 => null,
            < MinCandidates => PickRandom(candidates),
            _ => ChooseLeastRecent(tag, candidates),
        };
    }

    // Picks at random from the half that was shown least recently, without the last one used for this tag.
    Segment ChooseLeastRecent(string tag, List<Segment> candidates)
    {
        if (!m_LastUsedSegmentsByTag.TryGetValue(tag, out Queue<string>? used)) m_LastUsedSegmentsByTag[tag] = used = [];
        for (int i = candidates.Count - 1; i >= 0; i--)
            if (used.Contains(candidates[i].SegmentId)) candidates.RemoveAt(i);
        if (candidates.Count >= MinCandidates)
        {
            candidates.Sort(static (a, b) => usageHistory.IndexOf(a.SegmentId).CompareTo(usageHistory.IndexOf(b.SegmentId)));
            candidates.RemoveRange((candidates.Count + 1) / 2, candidates.Count / 2);
        }
        Segment chosen = PickRandom(candidates);
        usageHistory.Remove(chosen.SegmentId);
        usageHistory.Add(chosen.SegmentId);
        used.Enqueue(chosen.SegmentId);
        if (used.Count >= USED_SEGMENT_HISTORY_COUNT) used.Dequeue();
        return chosen;
    }

    static Segment PickRandom(IReadOnlyList<Segment> segments) => segments[Rng.Range(0, segments.Count)];

    /// <summary>Not done until the rider has left the current dynamic segment.</summary>
    public override bool IsStateDone()
    {
        if (!m_SegmentSequencerContext.EndOfBiomeReached || m_SegmentSequencerContext.HasCurrentDynamicSegment) return base.IsStateDone();
        ForceNextState();
        return true;
    }
}
