using Vorel.Types;

namespace Velmora;

/// <summary>The segments that the current biome allows: ordinary ones, those in side view, and those that wait for a certain weather.</summary>
public sealed class BiomeSegmentManager : IDisposable
{
    readonly WeatherController m_WeatherController;
    readonly List<string> m_StaticObstacleIds = [], m_SideScrollingObstacleIds = [], m_DynamicObstacleIds = [], m_AllObstacleIds = [];
    readonly Dictionary<eWeatherId, List<string>> m_DynamicObstacleIdsByWeather = [];
    readonly Dictionary<eWeatherId, Dictionary<string, List<Segment>>> m_DynamicSegmentsByWeather = [];

    Biome m_Biome = null!;
    SegmentFrequencies m_SegmentTagFrequencies = new();
    ExtraGuardianSpawner? m_ExtraGuardianSpawner;
    bool isFallbackReported;
    readonly HashSet<string> unknownTags = [];                            // reported once per biome
    List<Segment> m_Segments = [], m_DynamicSegments = [];
    readonly List<Segment> m_SegmentSearch = [];                          // result of the last search, reused by the next
    Dictionary<string, List<Segment>> m_SegmentsByTag = [], m_SideScrollingSegmentsByTag = [];

    public BiomeSegmentManager(WeatherController weatherController)
    {
        m_WeatherController = weatherController;
        m_WeatherController.OnPostInitialize += SetDynamicSegments;
    }

    public void Dispose() => m_WeatherController?.OnPostInitialize -= SetDynamicSegments;

    public IReadOnlyList<string> AllObstacleIds => m_AllObstacleIds;
    public string FirstSegmentTag => m_SegmentTagFrequencies.FirstSegmentTag;
    public OrderedDictionary<string, FrequencyCalculator> TagFrequencies => m_SegmentTagFrequencies.TagFrequencies;

    public void Initialize(Biome biome, SegmentFrequencies segmentTagFrequencies, ExtraGuardianSpawner? extraGuardianSpawner)
    {
        m_Biome = biome;
        m_SegmentTagFrequencies = segmentTagFrequencies;
        m_ExtraGuardianSpawner = extraGuardianSpawner;
        GetObstacleIds(biome.Id);

        // an empty segment would keep the road in one spot
        List<Segment> usable = SegmentManager.Instance.FilterSegmentsContainingObstacles(m_AllObstacleIds);
        usable.RemoveAll(s => s.Length == 0);
        m_Segments = SegmentManager.FilterSegmentsContainingObstacles(usable, m_StaticObstacleIds);
        isFallbackReported = false;
        unknownTags.Clear();
        PopulateTagDictionary(m_Segments, out m_SegmentsByTag);
        PopulateTagDictionary(SegmentManager.FilterSideScrollingSegments(usable, m_SideScrollingObstacleIds), out m_SideScrollingSegmentsByTag);
        m_DynamicSegments = SegmentManager.FilterDynamicSegments(usable, m_DynamicObstacleIds);
    }

    void GetObstacleIds(string biomeId)
    {
        Refill(m_StaticObstacleIds, biomeId, ObstacleData.eType.STATIC);
        Refill(m_SideScrollingObstacleIds, biomeId, ObstacleData.eType.SIDE_SCROLLING);
        Refill(m_DynamicObstacleIds, biomeId, ObstacleData.eType.DYNAMIC);
        m_DynamicObstacleIdsByWeather.Clear();
        foreach (ObstacleData obstacle in ObstacleManager.Instance.FilterBiomeObstacles(biomeId, ObstacleData.eType.DYNAMIC))
            foreach (string weather in obstacle.WeatherIds)
            {
                if (!TypeSafeEnum.TryGetCastedValue(weather, out eWeatherId? id)) continue;
                if (!m_DynamicObstacleIdsByWeather.TryGetValue(id, out List<string>? ids)) m_DynamicObstacleIdsByWeather[id] = ids = [];
                ids.Add(obstacle.ObstacleId);
            }
        m_AllObstacleIds.Clear();
        m_AllObstacleIds.AddRange([.. m_StaticObstacleIds, .. m_SideScrollingObstacleIds, .. m_DynamicObstacleIds]);
    }

    static void Refill(List<string> ids, string biomeId, ObstacleData.eType type)
    {
        ids.Clear();
        ids.AddRange(ObstacleManager.Instance.FilterBiomeObstacles(biomeId, type).Select(o => o.ObstacleId));
    }

    public static void PopulateTagDictionary(IReadOnlyList<Segment> segments, out Dictionary<string, List<Segment>> segmentDictionary) =>
        segmentDictionary = SegmentManager.PopulateTagDictionary(segments);

    /// <summary>Groups the dynamic segments by the weather in which they can appear.</summary>
    public void SetDynamicSegments()
    {
        m_DynamicSegmentsByWeather.Clear();
        foreach (string weather in m_WeatherController.PossibleWeather)
        {
            if (!TypeSafeEnum.TryGetCastedValue(weather, out eWeatherId? id) || !m_DynamicObstacleIdsByWeather.TryGetValue(id, out List<string>? obstacles))
                continue;
            Dictionary<string, List<Segment>> byTag = TagFrequencies.Keys.ToDictionary(tag => tag, _ => new List<Segment>());
            foreach (Segment segment in SegmentManager.FilterSegmentsContainingObstacles(m_DynamicSegments, [.. m_StaticObstacleIds, .. obstacles]))
                foreach (string tag in segment.Tags)
                    if (byTag.TryGetValue(tag, out List<Segment>? segments)) segments.Add(segment);
            m_DynamicSegmentsByWeather[id] = byTag;
        }
    }

    /// <summary>Never returns an empty list: without a candidate, the road continues empty for one row.</summary>
    public List<Segment> GetNextAvailableSegments(string newTag, Segment? previousSegment)
    {
        string previousId = previousSegment?.SegmentId ?? "";
        List<Segment> candidates = GetAllSegmentsContainingTag(newTag);
        if (m_Segments.Count == 0) candidates.Add(CreateFallbackSegment());
        if (m_Segments.Count == 0) return candidates;
        if (candidates.Count == 0) UseAllSegments(newTag);
        for (int i = candidates.Count - 1; i >= 0; i--)
            if (!MayFollow(candidates[i], previousId)) candidates.RemoveAt(i);
        if (candidates.Count > 0) return candidates;
        candidates.Add(SegmentManager.Instance.GenerateEmptySegment(1, previousSegment));
        Log.Error("Segments: No segment available for '" + previousId + "' with the tag '" + newTag + "'");
        return candidates;
    }

    // Used if a table asks for a tag that no segment has: any segment is better than an empty road forever.
    void UseAllSegments(string unknownTag)
    {
        if (unknownTags.Add(unknownTag)) Log.Error($"Segments: {m_Biome.Id.Value} has no segment with the tag '{unknownTag}'. Using any other.");
        GetAllSegmentsContainingTag("");
    }

    // Contains petals only, as no player could win on an empty road. Logged once per biome, not for every segment.
    Segment CreateFallbackSegment()
    {
        if (!isFallbackReported) Log.Error($"Segments: {m_Biome.Id.Value} has no segment that can be ridden. Its road will have only petals.");
        isFallbackReported = true;
        return new("Plain", true, [], [], [], [], [], [new(".4 p1 .3 p1 .21"), new(".14 p1 .3 p1 .11"), new(".24 p1 .3 p1 .")]);
    }

    bool MayFollow(Segment segment, string previousId) =>
        (segment.MandatoryBeforeSegmentIds.Count == 0 || segment.MandatoryBeforeSegmentIds.Contains(previousId))
        && !segment.ExcludedBeforeSegmentIds.Contains(previousId)
        && !m_Biome.IsExcludedBiomeSegment(segment.SegmentId);

    /// <summary>Returns all segments if the tag is empty.</summary>
    public List<Segment> GetAllSegmentsContainingTag(string tag)
    {
        m_SegmentSearch.Clear();
        if (string.IsNullOrEmpty(tag)) m_SegmentSearch.AddRange(m_Segments);
        else if (m_SegmentsByTag.TryGetValue(tag, out List<Segment>? tagged)) m_SegmentSearch.AddRange(tagged);
        return m_SegmentSearch;
    }

    public IReadOnlyList<Segment> GetDynamicSegmentsForTag(string tag) =>
        m_DynamicSegmentsByWeather.TryGetValue(m_WeatherController.CurrentWeatherId, out var byTag) && byTag.TryGetValue(tag, out List<Segment>? segments)
            ? segments : Array.Empty<Segment>();

    public IReadOnlyList<Segment> GetSideScrollingSegmentsForTag(string tag) =>
        m_SideScrollingSegmentsByTag.TryGetValue(tag, out List<Segment>? segments) ? segments : Array.Empty<Segment>();

    /// <summary>Keeps the weather until the rider has passed its dynamic segment, and allows no second one.</summary>
    public void SelectDynamicSegment(string tag, string segmentId)
    {
        m_WeatherController.IsWaitingOnDynamicSegment = true;
        m_DynamicSegmentsByWeather.Remove(m_WeatherController.CurrentWeatherId);
    }

    public void OnDynamicSegmentCompleted() => m_WeatherController.IsWaitingOnDynamicSegment = false;

    public void OnSegmentGenerated(Segment? segment, Vector3 startPos, Vector3 endPos)
    {
        if (segment is not null) m_Biome.OnSegmentGenerationStarted(m_ExtraGuardianSpawner.IfExists()?.WillSpawnOnNext ?? false, segment, startPos.Z, endPos.Z);
    }
}
