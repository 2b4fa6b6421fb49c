namespace Velmora;

/// <summary>Ground height of each lane in every row: linear ramps between the heights that the lane specifies,
/// starting and ending at 0. A steep drop is a chasm and is marked with warnings.</summary>
public sealed class PathHeightCache : SegmentComponentCache
{
    public const string OBSTACLE_ID_CHASM_WARNING_LEFT = "CHASM_WARNING_LEFT", OBSTACLE_ID_CHASM_WARNING_RIGHT = "CHASM_WARNING_RIGHT";
    public const int WARNING_FORWARD_OFFSET = 2;
    const float ChasmDepth = 3;

    /// <summary>The last height that a lane specified.</summary>
    public readonly record struct sHeightAnchor(int RowIndex, float Height);

    /// <summary>Lane heights of one row. The arrays belong to the segment and must not be changed.</summary>
    public struct sRowHeights
    {
        public sRowHeights(int length) => (LaneHeights, AdditionalOffsets) = (new float[length], new float[length]);

        public float[] LaneHeights { get; set; }
        public float[] AdditionalOffsets { get; set; }

        public void SetDefaults() => this = new(Segment.LaneCount);
        public readonly float GetTotalHeight(int laneIndex) =>
            laneIndex < LaneHeights.Length ? LaneHeights[laneIndex] + AdditionalOffsets[laneIndex] : 0;
    }

    static readonly sRowHeights Flat = new(Segment.LaneCount);

    readonly List<List<LaneHeightCache>> m_LaneHeights = [];             // by row, then lane
    readonly Dictionary<int, sHeightAnchor> m_HeightAnchors = [];        // by lane, only while the segment is parsed
    sRowHeights[]? rows;                                                 // read by the ride; built once parsing is done

    public PathHeightCache(Segment segment)
    {
        Initialize(segment);
        for (int lane = 0; lane < Segment.LaneCount; lane++) InterpolateHeights(lane, 0, 0);
    }

    public override void Initialize(Segment segment)
    {
        base.Initialize(segment);
        m_LaneHeights.Clear();
        m_HeightAnchors.Clear();
        rows = null;
    }

    public override void OnSegmentRowStarted(int rowIndex)
    {
        base.OnSegmentRowStarted(rowIndex);
        m_LaneHeights.Add([]);
    }

    public override void ParseSegmentLaneCell(SegmentLaneCell cell)
    {
        if (cell.CellType != SegmentLaneCell.eType.LANE_HEIGHT) return;
        float height = cell.GetElevation();
        List<LaneHeightCache> row = m_LaneHeights[m_CurrRowIndex];
        if (row.Count <= m_CurrLaneIndex) row.Add(new(m_CurrLaneIndex, height));
        else if (row[m_CurrLaneIndex].HeightOffset != 0)
            ValidationInfo.AddError("Multiple path heights defined in "
                + m_Segment.SegmentId + " (row: " + m_CurrRowIndex + ", lane: " + m_CurrLaneIndex + ").");
        else row[m_CurrLaneIndex].HeightOffset = height;
        InterpolateHeights(m_CurrLaneIndex, m_CurrRowIndex, height);
    }

    public override void OnSegmentLaneDone()
    {
        List<LaneHeightCache> row = m_LaneHeights[m_CurrRowIndex];
        if (row.Count <= m_CurrLaneIndex) row.Add(new(m_CurrLaneIndex, 0));
    }

    public override void OnSegmentDone()
    {
        for (int lane = 0; lane < Segment.LaneCount; lane++) InterpolateHeights(lane, m_CurrRowIndex, 0);
        for (int row = 0; row < m_LaneHeights.Count - 1; row++)
            if (HasChasm(m_LaneHeights[row], m_LaneHeights[row + 1])) WarnOfChasm(row);
        m_HeightAnchors.Clear();
        rows = m_LaneHeights.Select(HeightsOf).ToArray();
    }

    void InterpolateHeights(int laneIndex, int endRowIndex, float endHeight)
    {
        if (m_HeightAnchors.TryGetValue(laneIndex, out sHeightAnchor anchor))
        {
            float step = (endHeight - anchor.Height) / Math.Max(endRowIndex - anchor.RowIndex, 1), height = anchor.Height;
            for (int row = anchor.RowIndex + 1; row < endRowIndex; row++)
            {
                height += step;
                // a segment may have fewer lanes than the road
                if (laneIndex < m_LaneHeights[row].Count) m_LaneHeights[row][laneIndex].HeightOffset = height;
            }
        }
        m_HeightAnchors[laneIndex] = new(endRowIndex, endHeight);
    }

    static bool HasChasm(List<LaneHeightCache> row, List<LaneHeightCache> next)
    {
        for (int lane = 0; lane < row.Count && lane < next.Count; lane++)
            if (row[lane].HeightOffset - next[lane].HeightOffset >= ChasmDepth) return true;
        return false;
    }

    void WarnOfChasm(int row)
    {
        m_Segment.HasChasms = true;
        int warningRow = Math.Max(row - WARNING_FORWARD_OFFSET, 0);
        m_Segment.AddObstacle(OBSTACLE_ID_CHASM_WARNING_LEFT, warningRow, 0, 0);
        m_Segment.AddObstacle(OBSTACLE_ID_CHASM_WARNING_RIGHT, warningRow, Segment.LaneCount - 1, 0);
    }

    public sRowHeights GetLaneHeightsForRow(int rowIndex)
    {
        if (rowIndex < 0 || rowIndex >= m_LaneHeights.Count) return Flat;
        return rows is null ? HeightsOf(m_LaneHeights[rowIndex]) : rows[rowIndex];
    }

    static sRowHeights HeightsOf(List<LaneHeightCache> lanes)
    {
        sRowHeights heights = new(lanes.Count);
        for (int lane = 0; lane < lanes.Count; lane++)
        {
            heights.LaneHeights[lane] = lanes[lane].HeightOffset;
            heights.AdditionalOffsets[lane] = lanes[lane].AdditionalOffset;
        }
        return heights;
    }
}
