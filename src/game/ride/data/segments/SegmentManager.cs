using System.Collections;
using Vorel.Json;

namespace Velmora;

/// <summary>Holds all authored segments and generates the empty sections between them.</summary>
public sealed class SegmentManager() : RemoteTable<SegmentManager>(SEGMENTS_FILE_KEY)
{
    public const string SEGMENTS_FILE_KEY = "Segments";

    internal readonly List<Segment> m_Segments = [];                       // in the file's order
    Dictionary<string, List<Segment>>? m_SegmentsByTag;

    public IReadOnlyList<Segment> Segments => m_Segments;

    public override ValidationInfo ValidationInfo => ValidationInfo.Combine(m_Segments.Select(it => it.ValidationInfo));

    protected override bool Replace(JsonFile file)
    {
        List<Segment> segments = Load(file, true, "");
        if (!segments.Exists(s => s.Length > 0))
        {
            RemoteFile.ReportUnusable(SEGMENTS_FILE_KEY);
            return false;
        }
        m_Segments.Clear();
        m_Segments.AddRange(segments);
        m_SegmentsByTag = null;
        return true;
    }

    public Segment? GetSegment(string segmentId) => m_Segments.Find(s => s.SegmentId == segmentId);

    /// <summary>Returns the segments with these tags, in the order of the tags and each only once. Without tags, returns all segments.</summary>
    public List<Segment> GetAllSegmentsContainingTag(IReadOnlyList<string>? tags)
    {
        m_SegmentsByTag ??= PopulateTagDictionary(m_Segments);
        return FilterByTags(m_Segments, m_SegmentsByTag, tags);
    }

    internal static Dictionary<string, List<Segment>> PopulateTagDictionary(IReadOnlyList<Segment> segments)
    {
        Dictionary<string, List<Segment>> byTag = [];
        foreach (Segment segment in segments)
            foreach (string tag in segment.Tags)
            {
                if (!byTag.TryGetValue(tag, out List<Segment>? tagged)) byTag[tag] = tagged = [];
                tagged.Add(segment);
            }
        return byTag;
    }

    internal static List<Segment> FilterByTags(IReadOnlyList<Segment> all, Dictionary<string, List<Segment>> byTag, IReadOnlyList<string>? tags) => tags switch
    {
        null or { Count: 0 } => [.. all],
        [var tag] => RemoveDuplicates(byTag.GetValueOrDefault(tag) ?? []),
        _ => [.. tags.SelectMany(tag => byTag.GetValueOrDefault(tag) ?? []).Distinct()],
    };

    // A segment that names a tag twice is listed twice in a row.
    static List<Segment> RemoveDuplicates(List<Segment> tagged)
    {
        List<Segment> all = new(tagged.Count);
        foreach (Segment segment in tagged)
            if (all.Count == 0 || all[^1] != segment) all.Add(segment);
        return all;
    }

    public List<Segment> FilterSegmentsContainingObstacles(IReadOnlyCollection<string> availableObstacleIds) =>
        FilterSegmentsContainingObstacles(m_Segments, availableObstacleIds);
    public static List<Segment> FilterSegmentsContainingObstacles(IReadOnlyList<Segment> segments, IReadOnlyCollection<string> availableObstacleIds) =>
        [.. segments.Where(s => s.ContainsAllObstacles(availableObstacleIds))];

    public List<Segment> FilterDynamicSegments(IReadOnlyCollection<string> dynamicObstacleIds) => FilterDynamicSegments(m_Segments, dynamicObstacleIds);
    public static List<Segment> FilterDynamicSegments(IReadOnlyList<Segment> segments, IReadOnlyCollection<string> dynamicObstacleIds) =>
        [.. segments.Where(s => s.ContainsAtLeastOneObstacle(dynamicObstacleIds))];

    public static List<Segment> FilterSideScrollingSegments(IReadOnlyList<Segment> segments, IReadOnlyCollection<string> sideScrollingObstacleIds) =>
        FilterDynamicSegments(segments, sideScrollingObstacleIds);

    public Segment GenerateEmptySegment(int rowCount, Segment? previousSegment) =>
        Generate("Empty_", previousSegment, () => [Empty(rowCount)]);

    public Segment GeneratePortalSegment(int emptyCellsBefore, int emptyCellsAfter, Segment? previousSegment) =>
        Generate("Portal_", previousSegment, () => [Empty(emptyCellsBefore), new(SegmentLaneCell.eType.PORTAL, 1), Empty(emptyCellsAfter)]);

    static SegmentLaneCell Empty(int rows) => new(SegmentLaneCell.eType.EMPTY, rows);

    static Segment Generate(string id, Segment? previousSegment, Func<SegmentLaneCell[]> cells)
    {
        int laneCount = previousSegment?.Lanes.Count ?? Segment.LaneCount;
        // a run of zero rows would become one empty cell
        IEnumerable<SegmentLane> generatedLanes = Enumerable.Range(0, laneCount)
            .Select(_ => new SegmentLane(cells().Where(c => c.CellType != SegmentLaneCell.eType.EMPTY || c.GetEmptyAmount() > 0)));
        return new(id + laneCount, true, [], [], [], [], [], generatedLanes);
    }

    public static List<Segment> Load(JsonFile jsonFile, bool loadCache, string requestedSegmentId)
    {
        List<Segment> segments =
            [.. KeysOf(jsonFile, requestedSegmentId).Select(id => new Segment(id, jsonFile.GetObjectValue(id, null) as Hashtable, loadCache))];
        EngineObject.Destroy(jsonFile);
        return segments;
    }

    public static List<string> LoadIds(JsonFile jsonFile, string requestedSegmentId)
    {
        List<string> ids = [.. KeysOf(jsonFile, requestedSegmentId)];
        EngineObject.Destroy(jsonFile);
        return ids;
    }

    static IEnumerable<string> KeysOf(JsonFile file, string requested) =>
        file.GetAllKeys().Where(key => !DataParser.IsHash(key) && (requested.Length == 0 || key == requested));

    public static List<Segment> LoadImmediate(bool loadCache, string requestedSegmentId) =>
        Load(RemoteFile.LoadBuiltIn(SEGMENTS_FILE_KEY), loadCache, requestedSegmentId);
    public static List<string> LoadIdsImmediate(string requestedSegmentId) => LoadIds(RemoteFile.LoadBuiltIn(SEGMENTS_FILE_KEY), requestedSegmentId);
}
