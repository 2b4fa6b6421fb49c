using static Velmora.NonLethalObstacleAnchorCache;

namespace Velmora;

/// <summary>The bushes of each row. Consecutive bushes in a lane are marked as parts of one long bush.</summary>
public sealed class NonLethalObstacleCache : SegmentComponentCache
{
    public const string NON_LETHAL_OBSTACLE_ID = "NON_LETHAL";

    readonly Dictionary<int, List<NonLethalObstacleAnchorCache>> m_RowObstacles = [];
    readonly Dictionary<int, List<NonLethalObstacleAnchorCache?>> m_LaneObstacles = [];       // one entry per cell, only while the segment is parsed

    public NonLethalObstacleCache(Segment segment) => Initialize(segment);

    public override void Initialize(Segment segment)
    {
        base.Initialize(segment);
        m_RowObstacles.Clear();
        m_LaneObstacles.Clear();
    }

    public override void ParseSegmentLaneCell(SegmentLaneCell cell) => AddObstacle(cell, m_CurrRowIndex, m_CurrLaneIndex, cell.HeightIndex);

    public void AddObstacle(SegmentLaneCell cell, int rowIndex, int laneIndex, int heightIndex)
    {
        NonLethalObstacleAnchorCache? anchor = null;
        if (cell.CellType == SegmentLaneCell.eType.NON_LETHAL_OBSTACLE)
        {
            anchor = new(NON_LETHAL_OBSTACLE_ID, laneIndex, heightIndex);
            if (!m_RowObstacles.TryGetValue(rowIndex, out var row)) m_RowObstacles[rowIndex] = row = [];
            row.Add(anchor);
        }
        AddCellToLane(anchor, laneIndex);
    }

    public void AddCellToLane(NonLethalObstacleAnchorCache? obstacleCache, int laneIndex)
    {
        if (!m_LaneObstacles.TryGetValue(laneIndex, out var lane)) m_LaneObstacles[laneIndex] = lane = [];
        lane.Add(obstacleCache);
    }

    public override void OnSegmentDone()
    {
        SetupNonLethalMerges();
        m_LaneObstacles.Clear();
    }

    public void SetupNonLethalMerges()
    {
        foreach (var lane in m_LaneObstacles.Values)
            for (int i = 0; i < lane.Count; i++)
            {
                if (lane[i] is not { } anchor) continue;
                bool isFirst = i == 0 || lane[i - 1] is null, isLast = i == lane.Count - 1 || lane[i + 1] is null;
                anchor.NonLethalMergeType = (isFirst, isLast) switch
                {
                    (true, true) => eNonLethalMergeType.SINGLE,
                    (true, false) => eNonLethalMergeType.BOTTOM,
                    (false, true) => eNonLethalMergeType.TOP,
                    _ => eNonLethalMergeType.MIDDLE,
                };
            }
    }

    public IReadOnlyList<NonLethalObstacleAnchorCache> GetRowObstacleAnchors(int rowIndex) =>
        m_RowObstacles.TryGetValue(rowIndex, out var anchors) ? anchors : Array.Empty<NonLethalObstacleAnchorCache>();
}
