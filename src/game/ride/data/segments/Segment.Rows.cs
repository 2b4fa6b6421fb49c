namespace Velmora;

/// <summary>The rows of a segment, as the ride reads them while it lays the segment along the path.
/// Reading them allocates nothing. Iterate over the lists by index, as an enumerator would allocate.</summary>
public sealed partial class Segment
{
    ObstacleCache? m_ObstacleCache;
    WorldElevationCache? m_WorldElevationCache;
    PathHeightCache? m_PathHeightCache;
    PetalCache? m_PetalCache;
    EmberCache? m_EmberCache;
    SimpleItemCache? m_HeartCache, m_PowerupCache;
    NonLethalObstacleCache? m_NonLethalObstacleCache;

    public PathHeightCache.sRowHeights GetLaneHeights(int rowIndex) => m_PathHeightCache!.GetLaneHeightsForRow(rowIndex);
    public float GetWorldElevationOffset(int rowIndex) => m_WorldElevationCache!.GetElevationOffsetForRow(rowIndex);
    // valid only until the next call
    public IReadOnlyList<ObstacleAnchorCache> GetRowObstacleAnchors(int rowIndex) => m_ObstacleCache!.GetRowObstacleAnchors(rowIndex);
    public IReadOnlyList<NonLethalObstacleAnchorCache> GetNonLethalRowObstacleAnchors(int rowIndex) =>
        m_NonLethalObstacleCache!.GetRowObstacleAnchors(rowIndex);
    public IReadOnlyList<PetalCellCache> GetRowPetalCells(int rowIndex) => m_PetalCache!.GetRowPetalCells(rowIndex);
    public IReadOnlyList<EmberCellCache> GetRowEmberCells(int rowIndex) => m_EmberCache!.GetRowEmberCells(rowIndex);
    public IReadOnlyList<ItemCellCache> GetRowHearts(int rowIndex) => m_HeartCache!.GetRowItems(rowIndex);
    public IReadOnlyList<ItemCellCache> GetRowPowerups(int rowIndex) => m_PowerupCache!.GetRowItems(rowIndex);

    public int GetFirstRowIndexOfObstacle(string obstacleId)
    {
        for (int row = 0; row < Length; row++)
        {
            IReadOnlyList<ObstacleAnchorCache> anchors = GetRowObstacleAnchors(row);
            for (int i = 0; i < anchors.Count; i++)
                if (anchors[i].ObstacleId == obstacleId) return row;
        }
        return -1;
    }

    public void ClearCache()
    {
        m_ObstacleCache = null;
        m_WorldElevationCache = null;
        m_PathHeightCache = null;
        m_PetalCache = null;
        m_EmberCache = null;
        m_HeartCache = m_PowerupCache = null;
        m_NonLethalObstacleCache = null;
    }

    /// <summary>Obstacles come first, as the other caches ask for their heights.</summary>
    public void LoadCache()
    {
        m_TempLoadedObstacles = null;
        m_ObstacleCache = new(this);
        m_WorldElevationCache = new(this);
        m_PathHeightCache = new(this);
        m_PetalCache = new(this);
        m_EmberCache = new(this);
        m_HeartCache = new(this, SegmentLaneCell.eType.HEART);
        m_PowerupCache = new(this, SegmentLaneCell.eType.POWERUP);
        m_NonLethalObstacleCache = new(this);

        ParseComponentCaches(m_ObstacleCache);
        Length = 0;
        ParseComponentCaches([m_WorldElevationCache, m_PathHeightCache, m_PetalCache, m_EmberCache, m_HeartCache, m_PowerupCache, m_NonLethalObstacleCache]);
        if (Length == 0) m_ValidationInfo.AddWarning("Segment is empty!");
        m_TempLoadedObstacles = null;
    }

    public ValidationInfo ValidationInfo
    {
        get
        {
            ValidationInfo merged = new();
            merged.Merge(m_ValidationInfo);
            foreach (SegmentLane lane in m_Lanes)
                foreach (IReadOnlyList<SegmentLaneCell> row in lane.Cells)
                    foreach (SegmentLaneCell cell in row)
                        if (cell.HasMessages) merged.Merge(cell.ValidationInfo);
            merged.Merge(m_WorldElevationCache?.ValidationInfo);
            merged.Merge(m_PathHeightCache?.ValidationInfo);
            merged.Merge(m_ObstacleCache?.ValidationInfo);
            merged.Merge(m_PetalCache?.ValidationInfo);
            merged.Merge(m_EmberCache?.ValidationInfo);
            merged.Merge(m_HeartCache?.ValidationInfo);
            merged.Merge(m_PowerupCache?.ValidationInfo);
            merged.Merge(m_NonLethalObstacleCache?.ValidationInfo);
            return merged;
        }
    }

    public override string ToString() =>
        SegmentId + "\nSegment Tag: " + string.Join(", ", m_Tags) + "\nSegment Length: " + Length + "\n" + m_ObstacleCache;
}
