using Vorel.Types;

namespace Velmora;

/// <summary>The segments that the current biome allows, by what they need: ordinary ones, those in side view, those that wait for a weather.</summary>
public sealed class BiomeSegmentManager : IDisposable
{
    readonly WeatherController m_WeatherController;
    readonly List<string> m_StaticObstacleIds = [], m_SideScrollingObstacleIds = [], m_DynamicObstacleIds = [], m_AllObstacleIds = [];
    readonly Dictionary<eWeatherId, List<string>> m_DynamicObstacleIdsByWeather = [];
    readonly Dictionary<eWeatherId, Dictionary<string, List<Segment>>> m_DynamicSegmentsByWeather = [];

    Biome m_Biome = null!;
    SegmentFrequencies m_SegmentTagFrequencies = new();
    ExtraGuardianSpawner? m_ExtraGuardianSpawner;
    bool isPlain;
    readonly HashSet<string> unknownTags = [];                            // of this biome
    List<Segment> m_Segments = [], m_DynamicSegments = [];
    readonly List<Segment> m_SegmentSearch = [];                          // the last answer: the next search fills it again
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

        // an empty segment would hold the road on one spot
        List<Segment> usable = SegmentManager.Instance.FilterSegmentsContainingObstacles(m_AllObstacleIds);
        usable.RemoveAll(s => s.Length == 0);
        m_Segments = SegmentManager.FilterSegmentsContainingObstacles(usable, m_StaticObstacleIds);
        isPlain = false;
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

    /// <summary>The weather decides which surprises can come.</summary>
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

    /// <summary>Never empty: without a candidate the road goes on bare for a row.</summary>
    public List<Segment> GetNextAvailableSegments(string newTag, Segment? previousSegment)
    {
        string previous = previousSegment?.SegmentId ?? "";
        List<Segment> candidates = GetAllSegmentsContainingTag(newTag);
        if (m_Segments.Count == 0) candidates.Add(PlainRoad());
        if (m_Segments.Count == 0) return candidates;
        if (candidates.Count == 0) GetAnySegment(newTag);
        for (int i = candidates.Count - 1; i >= 0; i--)
            if (!MayFollow(candidates[i], previous)) candidates.RemoveAt(i);
        if (candidates.Count > 0) return candidates;
        candidates.Add(SegmentManager.Instance.GenerateEmptySegment(1, previousSegment));
        Log.Error("Segments: No segment available for '" + previous + "' with the tag '" + newTag + "'");
        return candidates;
    }

    // A table may ask for a kind that nothing has: any segment is better than a bare road for ever.
    void GetAnySegment(string unknownTag)
    {
        if (unknownTags.Add(unknownTag)) Log.Error($"Segments: {m_Biome.Id.Value} has none with the tag '{unknownTag}'. Any other comes instead.");
        GetAllSegmentsContainingTag("");
    }

    // On a bare road no child could ever win. Said once for a biome, not for every stretch.
    Segment PlainRoad()
    {
        if (!isPlain) Log.Error($"Segments: {m_Biome.Id.Value} has none that can be ridden. There are only petals on its road.");
        isPlain = true;
        return new("Plain", true, [], [], [], [], [], [new(".4 p1 .3 p1 .21"), new(".14 p1 .3 p1 .11"), new(".24 p1 .3 p1 .")]);
    }

    bool MayFollow(Segment segment, string previous) =>
        (segment.MandatoryBeforeSegmentIds.Count == 0 || segment.MandatoryBeforeSegmentIds.Contains(previous))
        && !segment.ExcludedBeforeSegmentIds.Contains(previous)
        && !m_Biome.IsExcludedBiomeSegment(segment.SegmentId);

    /// <summary>All of them without a tag.</summary>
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

    /// <summary>The weather stays until the rider has met its surprise, and brings no other.</summary>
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
