using Vorel.Configurations;

namespace Velmora;

/// <summary>Occasional segments: those that need a certain weather, and side-scrolling ones, of which a biome has at most one.</summary>
public sealed partial class SegmentSequencerContext
{
    const float SIDE_SCROLLING_RANGE_BUFFER = 250;
    const string CONFIG_SIDE_SCROLLING_ELIGIBLE_BIOMES = "SideScrollingEligibleBiomes",
        CONFIG_SIDE_SCROLLING_ELIGIBLE_BIOME_FREQUENCY = "SideScrollingEligibleBiomeFrequency";

    readonly List<eBiomeId> m_EligibleSidescrollingBiomes = [];
    int m_CurrentEligibleBiomeCount = -1, m_SideScrollingEligibleBiomeFrequency;
    Segment? m_CurrentSideScroller;
    bool m_IsInSideSegment, m_IsInDynamicSegment, isEndOfBiomeInitiated;
    string m_CurrentDynamicSegmentId = "";            // set until the rider has left the segment

    /// <summary>In units of road laid out, like CurrentDistanceCovered: when the rider gets that far, the road may already have ended.</summary>
    public float NextSideScrollingDistance { get; private set; }
    public bool HasSpawnedSideSegment { get; set; }   // also true if the biome has none
    public bool HasCurrentDynamicSegment => m_CurrentDynamicSegmentId.Length > 0;

    void LoadSideScrollingConfigs()
    {
        m_SideScrollingEligibleBiomeFrequency = ConfigurationManager.Instance.GetIntValue(CONFIG_SIDE_SCROLLING_ELIGIBLE_BIOME_FREQUENCY, 0);
        m_EligibleSidescrollingBiomes.AddRange(ConfigurationLists.ReadEnums<eBiomeId>(CONFIG_SIDE_SCROLLING_ELIGIBLE_BIOMES));
    }

    void SideScrollingInitialization(eBiomeId biomeId)
    {
        m_CurrentSideScroller = null;
        HasSpawnedSideSegment = true;
        if (m_CurrentRide.IsFTUX || !m_EligibleSidescrollingBiomes.Contains(biomeId)) return;
        // the biome that gets the first one changes from ride to ride
        int encounter = ++m_CurrentEligibleBiomeCount, first = (CustomSaveManager.Instance.NumRunsCompleted - 1) % m_EligibleSidescrollingBiomes.Count;
        bool isDue = m_SideScrollingEligibleBiomeFrequency == 0 ? encounter == first
            : encounter >= first && (encounter - first) % m_SideScrollingEligibleBiomeFrequency == 0;
        if (!isDue) return;
        NextSideScrollingDistance = Rng.Range(SIDE_SCROLLING_RANGE_BUFFER, MaxDistanceToCover - SIDE_SCROLLING_RANGE_BUFFER);
        HasSpawnedSideSegment = false;
    }

    public Segment? SelectSideScrollingSegment(string tag)
    {
        IReadOnlyList<Segment> segments = m_BiomeSegments.GetSideScrollingSegmentsForTag(tag);
        if (segments.Count > 0) m_CurrentSideScroller = segments[Rng.Range(0, segments.Count)];
        return m_CurrentSideScroller;
    }

    // A dynamic segment that the rider never reached must not lock the weather of the next biome.
    void ResetDynamicSegment()
    {
        if (HasCurrentDynamicSegment) m_BiomeSegments.OnDynamicSegmentCompleted();
        m_CurrentDynamicSegmentId = "";
        m_IsInDynamicSegment = isEndOfBiomeInitiated = false;
    }

    /// <summary>Empty once the biome's end has begun: nobody gets past the portal, and the weather has to clear before it.</summary>
    public IReadOnlyList<Segment> GetDynamicSegmentsForTag(string tag) => isEndOfBiomeInitiated ? [] : m_BiomeSegments.GetDynamicSegmentsForTag(tag);

    public void SelectDynamicSegment(string tag, string segmentId)
    {
        m_CurrentDynamicSegmentId = segmentId;
        m_BiomeSegments.SelectDynamicSegment(tag, segmentId);
    }

    /// <summary>Called when the rider enters a segment, and thus leaves the previous one.</summary>
    public void OnPlayerStartedSegment(string segmentId)
    {
        if (HasCurrentDynamicSegment && segmentId == m_CurrentDynamicSegmentId) m_IsInDynamicSegment = true;
        else if (m_IsInDynamicSegment)
        {
            m_IsInDynamicSegment = false;
            m_CurrentDynamicSegmentId = "";
            m_BiomeSegments.OnDynamicSegmentCompleted();
        }
        if (m_CurrentSideScroller?.SegmentId == segmentId) m_IsInSideSegment = true;
        else if (m_IsInSideSegment)
        {
            m_IsInSideSegment = false;
            m_CurrentSideScroller = null;
        }
    }
}
