namespace Velmora;

/// <summary>Combines the cells that name an obstacle into placed obstacles, each anchored at the center of what it covers.</summary>
public sealed class ObstacleCache : SegmentComponentCache
{
    readonly Dictionary<int, int[]> m_CellAnchorPointers = [];                    // by row, then lane: anchor row of the obstacle covering the cell
    readonly Dictionary<int, List<ObstacleAnchorCache>> m_RowObstacles = [], m_RowEventObstacles = [];
    readonly OrderedDictionary<string, List<((int row, int lane) start, int count)>> m_ObstaclePositionsCountById = [];       // not complete yet
    readonly List<ObstacleAnchorCache> cacheRowBuffer = [];

    public ObstacleCache(Segment segment) => Initialize(segment);

    public override void Initialize(Segment segment)
    {
        base.Initialize(segment);
        m_CellAnchorPointers.Clear();
        m_RowObstacles.Clear();
        m_RowEventObstacles.Clear();
        m_ObstaclePositionsCountById.Clear();
    }

    public override void ParseSegmentLaneCell(SegmentLaneCell cell)
    {
        if (cell.CellType != SegmentLaneCell.eType.LETHAL_OBSTACLE)
        {
            m_AccumulatedHeight += m_Segment.GetCellItemHeight(cell);
            return;
        }
        string id = cell.GetObstacleId();
        if (m_Segment.GetObstacle(id) is not { } obstacle)
            ValidationInfo.AddError("Obstacle Cache: Obstacle '" + id + "' isn't defined (row="
                + m_CurrRowIndex + ", lane=" + m_CurrLaneIndex + ") in segment " + m_Segment.SegmentId);
        else if (obstacle.NbActions == 1)
        {
            AddObstacle(obstacle, m_CurrRowIndex, m_CurrLaneIndex, m_AccumulatedHeight);
            m_AccumulatedHeight += obstacle.GetCellAction(0, 0)?.HeightOffset ?? 0;
        }
        else AddCellOf(obstacle);
    }

    void AddCellOf(ObstacleData obstacle)
    {
        if (!m_ObstaclePositionsCountById.TryGetValue(obstacle.ObstacleId, out var incomplete)) m_ObstaclePositionsCountById[obstacle.ObstacleId] = incomplete = [];
        int index = incomplete.FindIndex(o => obstacle.GetCellAction(m_CurrRowIndex - o.start.row, m_CurrLaneIndex - o.start.lane) is not null);
        if (index < 0)
        {
            incomplete.Add(((m_CurrRowIndex, m_CurrLaneIndex), 1));
            return;
        }
        var (start, count) = incomplete[index];
        incomplete.RemoveAt(index);
        if (count + 1 < obstacle.NbActions)
        {
            incomplete.Add((start, count + 1));
            return;
        }
        AddObstacle(obstacle, start.row, start.lane, m_AccumulatedHeight);
        m_AccumulatedHeight += GetObstacleCellAction(obstacle, m_CurrRowIndex, m_CurrLaneIndex)?.HeightOffset ?? 0;
    }

    public override void OnSegmentDone()
    {
        foreach (var (id, incomplete) in m_ObstaclePositionsCountById)
            foreach (var (start, _) in incomplete)
                ValidationInfo.AddError("Obstacle Cache: The obstacle '"
                    + id + "' isn't valid at row " + start.row + " and lane " + start.lane + " for segment " + m_Segment.SegmentId);
        m_ObstaclePositionsCountById.Clear();
    }

    public bool AddObstacle(ObstacleData obstacle, int startRowIndex, int startLaneIndex, float heightOffset)
    {
        int anchorRow = (int)MathF.Floor((obstacle.NbRows - 1) * 0.5f + startRowIndex);
        float anchorLane = (obstacle.NbLanes - 1) * 0.5f + startLaneIndex;
        if (obstacle.IsEventTrigger) return AddEventObstacle(obstacle, anchorRow, anchorLane, heightOffset);
        if (startLaneIndex + obstacle.NbLanes > Segment.LaneCount)
        {
            ValidationInfo.AddError("Obstacle Cache: The obstacle '" + obstacle.ObstacleId + "' extends beyond the road at row "
                + startRowIndex + " and lane " + startLaneIndex + " for segment " + m_Segment.SegmentId);
            return false;
        }

        for (int row = startRowIndex; row < startRowIndex + obstacle.NbRows; row++)
        {
            if (!m_CellAnchorPointers.TryGetValue(row, out int[]? pointers)) m_CellAnchorPointers[row] = pointers = [-1, -1, -1];
            pointers.AsSpan(startLaneIndex, obstacle.NbLanes).Fill(anchorRow);
        }
        List<ObstacleAnchorCache> anchors = GetOrAddRow(m_RowObstacles, anchorRow);
        if (anchors.Exists(a => a.LaneIndexFloored == startLaneIndex))
        {
            ValidationInfo.AddError("Obstacle Cache: Cannot have two obstacles on same row "
                + anchorRow + " and lane " + startLaneIndex + " for segment " + m_Segment.SegmentId);
            return false;
        }
        anchors.Add(new(obstacle.ObstacleId, anchorLane, heightOffset));
        return true;
    }

    public bool AddEventObstacle(ObstacleData obstacleData, int rowIndex, float laneIndex, float heightOffset)
    {
        if (!obstacleData.IsEventTrigger)
        {
            ValidationInfo.AddError("Obstacle Cache: Trying to add a non-event obstacle to the event list for row "
                + rowIndex + " for segment " + m_Segment.SegmentId);
            return false;
        }
        GetOrAddRow(m_RowEventObstacles, rowIndex).Add(new(obstacleData.ObstacleId, laneIndex, heightOffset));
        return true;
    }

    static List<ObstacleAnchorCache> GetOrAddRow(Dictionary<int, List<ObstacleAnchorCache>> rows, int row)
    {
        if (!rows.TryGetValue(row, out List<ObstacleAnchorCache>? anchors)) rows[row] = anchors = [];
        return anchors;
    }

    /// <summary>Returns what the obstacle requires of the rider in a cell that it covers.</summary>
    public ObstacleData.sLaneAction? GetObstacleCellAction(ObstacleData? obstacle, int rowIndex, int laneIndex)
    {
        if (obstacle is null) return null;
        int anchorRow = GetObstacleAnchorPointer(rowIndex, laneIndex);
        if (!m_RowObstacles.TryGetValue(anchorRow, out List<ObstacleAnchorCache>? anchors)) return null;
        foreach (ObstacleAnchorCache anchor in anchors)
        {
            if (anchor.ObstacleId != obstacle.ObstacleId) continue;
            int localRow = (obstacle.NbRows - 1) / 2 + rowIndex - anchorRow;
            int localLane = (obstacle.NbLanes - 1) / 2 + laneIndex - anchor.LaneIndexFloored;
            if (localRow >= 0 && localRow < obstacle.NbRows && localLane >= 0 && localLane < obstacle.NbLanes)
                return obstacle.GetCellAction(localRow, localLane);
        }
        return null;
    }

    public int GetObstacleAnchorPointer(int rowIndex, int laneIndex) =>
        m_CellAnchorPointers.TryGetValue(rowIndex, out int[]? pointers) && laneIndex < pointers.Length ? pointers[laneIndex] : -1;

    /// <summary>Returns the same list every time: use it before the next call.</summary>
    public IReadOnlyList<ObstacleAnchorCache> GetRowObstacleAnchors(int rowIndex)
    {
        cacheRowBuffer.Clear();
        if (m_RowObstacles.TryGetValue(rowIndex, out List<ObstacleAnchorCache>? anchors)) cacheRowBuffer.AddRange(anchors);
        if (m_RowEventObstacles.TryGetValue(rowIndex, out anchors)) cacheRowBuffer.AddRange(anchors);
        return cacheRowBuffer;
    }

    public override string ToString() => "Nb Obstacle Rows: " + m_RowObstacles.Count;
}
