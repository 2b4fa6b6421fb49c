using System.Collections;

namespace Velmora;

/// <summary>A short authored section of the track, written as one string per lane.
/// Its per-row data is computed once, when it is loaded: see the caches.</summary>
public sealed partial class Segment
{
    public const int LaneCount = 3;

    /// <summary>A segment with this obstacle is ridden in side view.</summary>
    public static readonly IReadOnlyList<string> SIDE_SCROLLING_OBSTACLE = ["SIDE_START"];

    readonly List<string> m_MandatoryBeforeSegmentIds = [], m_MandatoryAfterSegmentIds = [],
        m_ExcludedBeforeSegmentIds = [], m_ExcludedAfterSegmentIds = [], m_Tags = [];
    readonly List<SegmentLane> m_Lanes = [];
    readonly ValidationInfo m_ValidationInfo = new();

    public Segment(string segmentId, Hashtable? serialization, bool loadCache)
    {
        SegmentId = segmentId;
        Deserialize(serialization, loadCache);
    }

    /// <summary>For segments that are generated at runtime.</summary>
    public Segment(string segmentId, bool loadCache, IEnumerable<string> mandatoryBeforeSegmentIds, IEnumerable<string> mandatoryAfterSegmentIds,
        IEnumerable<string> excludedBeforeSegmentIds, IEnumerable<string> excludedAfterSegmentIds, IEnumerable<string> tags, IEnumerable<SegmentLane> lanes)
    {
        SegmentId = segmentId;
        m_MandatoryBeforeSegmentIds.AddRange(mandatoryBeforeSegmentIds);
        m_MandatoryAfterSegmentIds.AddRange(mandatoryAfterSegmentIds);
        m_ExcludedBeforeSegmentIds.AddRange(excludedBeforeSegmentIds);
        m_ExcludedAfterSegmentIds.AddRange(excludedAfterSegmentIds);
        m_Tags.AddRange(tags);
        m_Lanes.AddRange(lanes);
        if (loadCache) LoadCache();
    }

    public string SegmentId { get; }
    public IReadOnlyList<string> MandatoryBeforeSegmentIds => m_MandatoryBeforeSegmentIds;
    public IReadOnlyList<string> MandatoryAfterSegmentIds => m_MandatoryAfterSegmentIds;
    public IReadOnlyList<string> ExcludedBeforeSegmentIds => m_ExcludedBeforeSegmentIds;
    public IReadOnlyList<string> ExcludedAfterSegmentIds => m_ExcludedAfterSegmentIds;
    public IReadOnlyList<string> Tags => m_Tags;
    public IReadOnlyList<SegmentLane> Lanes => m_Lanes;
    public int Length { get; private set; }                       // in rows
    public bool HasDropoffs { get; set; }
    public bool HasHillslides { get; set; }
    public bool HasChasms { get; set; }

    public void Deserialize(Hashtable? serialization, bool loadCache)
    {
        ClearCache();
        m_ValidationInfo.Clear();
        m_Lanes.Clear();
        Length = 0;
        HasDropoffs = HasHillslides = HasChasms = false;
        Refill(m_MandatoryBeforeSegmentIds, serialization?["mandatoryBefore"]);
        Refill(m_MandatoryAfterSegmentIds, serialization?["mandatoryAfter"]);
        Refill(m_ExcludedBeforeSegmentIds, serialization?["excludedBefore"]);
        Refill(m_ExcludedAfterSegmentIds, serialization?["excludedAfter"]);
        Refill(m_Tags, serialization?["tags"]);

        int rows = 0;
        foreach (string text in DataParser.ReadStrings(serialization?["lanes"]))
        {
            if (m_Lanes.Count == LaneCount)
            {
                m_ValidationInfo.AddError("Segments: " + SegmentId + " has more lanes than the road. Ignored the others.");
                break;
            }
            SegmentLane lane = new(text);
            if (lane.IsTruncated) m_ValidationInfo.AddError("Segments: " + SegmentId + " is too long. Ignored the rest.");
            m_Lanes.Add(lane);
            rows = Math.Max(rows, lane.Cells.Count);
        }
        foreach (SegmentLane lane in m_Lanes) lane.AddEmptyCells(rows - lane.Cells.Count);
        if (loadCache) LoadCache();
    }

    static void Refill(List<string> list, object? value)
    {
        list.Clear();
        list.AddRange(DataParser.ReadStrings(value));
    }

    public void ParseComponentCaches(SegmentComponentCache componentCache) => ParseComponentCaches([componentCache]);

    /// <summary>Passes each cell to all caches before reading the next one.</summary>
    public void ParseComponentCaches(SegmentComponentCache[] componentCaches)
    {
        for (int row = 0; HasRow(row); row++)
        {
            Length++;
            foreach (SegmentComponentCache cache in componentCaches) cache.OnSegmentRowStarted(row);
            for (int lane = 0; lane < m_Lanes.Count; lane++)
            {
                foreach (SegmentComponentCache cache in componentCaches) cache.OnSegmentLaneStarted(lane);
                foreach (SegmentLaneCell cell in CellsAt(row, lane))
                    foreach (SegmentComponentCache cache in componentCaches) cache.ParseSegmentLaneCell(cell);
                foreach (SegmentComponentCache cache in componentCaches) cache.OnSegmentLaneDone();
            }
        }
        foreach (SegmentComponentCache cache in componentCaches) cache.OnSegmentDone();
    }

    /// <summary>Returns the cells of each lane in this row; empty if no lane has the row.</summary>
    public List<List<SegmentLaneCell>> GetRowCells(int rowIndex)
    {
        List<List<SegmentLaneCell>> row = [];
        if (!HasRow(rowIndex)) return row;
        for (int lane = 0; lane < m_Lanes.Count; lane++) row.Add(CellsAt(rowIndex, lane));
        return row;
    }

    /// <summary>Keyed by lane and height index. If two cells share a key, such as two portals in one place, the lower one is used.</summary>
    public Dictionary<(int lane, int height), SegmentLaneCell> GetRowItemsByLaneIndex(int rowIndex, SegmentLaneCell.eType itemType)
    {
        Dictionary<(int, int), SegmentLaneCell> items = [];
        if (!HasRow(rowIndex)) return items;
        for (int lane = 0; lane < m_Lanes.Count; lane++)
            foreach (SegmentLaneCell cell in CellsAt(rowIndex, lane))
                if (cell.CellType == itemType) items.TryAdd((lane, cell.HeightIndex), cell);
        return items;
    }

    public bool ContainsAllObstacles(IReadOnlyCollection<string> obstacleIds) => m_Lanes.TrueForAll(lane => lane.ContainsAllObstacles(obstacleIds));
    public bool ContainsAtLeastOneObstacle(IReadOnlyCollection<string> obstacleIds) => m_Lanes.Exists(lane => lane.ContainsAtLeastOneObstacle(obstacleIds));

    bool HasRow(int row)
    {
        foreach (SegmentLane lane in m_Lanes)
            if (row >= 0 && row < lane.Cells.Count) return true;
        return false;
    }

    internal List<SegmentLaneCell> CellsAt(int row, int lane) => m_Lanes[lane].Row(row) ?? [SegmentLaneCell.Empty];
}
