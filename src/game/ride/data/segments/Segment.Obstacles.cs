namespace Velmora;

/// <summary>Obstacle lookups for the caches of a segment.</summary>
public sealed partial class Segment
{
    const float ItemHeight = 3;

    Dictionary<string, ObstacleData>? m_TempLoadedObstacles;

    public ObstacleData? GetObstacle(string obstacleId) => GetObstacle(obstacleId, ref m_TempLoadedObstacles);

    /// <summary>Without an ObstacleManager, loads the built-in table into builtInObstacles, once.</summary>
    public static ObstacleData? GetObstacle(string obstacleId, ref Dictionary<string, ObstacleData>? builtInObstacles)
    {
        if (ObstacleManager.Current is { } table) return table.GetObstacle(obstacleId);
        builtInObstacles ??= ObstacleManager.LoadImmediate("");
        return builtInObstacles.GetValueOrDefault(obstacleId);
    }

    public ObstacleData.sLaneAction? GetObstacleCellAction(string obstacleId, int rowIndex, int laneIndex)
    {
        if (obstacleId.Length == 0 || GetObstacle(obstacleId) is not { } obstacle || !HasObstacleCache()) return null;
        return m_ObstacleCache!.GetObstacleCellAction(obstacle, rowIndex, laneIndex);
    }

    /// <summary>Adds an obstacle that no cell names.</summary>
    public void AddObstacle(string obstacleId, int rowIndex, int laneIndex, float heightOffset)
    {
        if (obstacleId.Length > 0 && GetObstacle(obstacleId) is { } obstacle && HasObstacleCache())
            m_ObstacleCache!.AddObstacle(obstacle, rowIndex, laneIndex, heightOffset);
    }

    /// <summary>Height that a cell's item takes up.</summary>
    public float GetCellItemHeight(int rowIndex, int laneIndex, SegmentLaneCell cell) =>
        cell.CellType == SegmentLaneCell.eType.LETHAL_OBSTACLE
            ? GetObstacleCellAction(cell.GetObstacleId(), rowIndex, laneIndex)?.HeightOffset ?? 0
            : GetCellItemHeight(cell);

    public float GetCellItemHeight(SegmentLaneCell cell) => cell.IsPetal() || cell.IsEmber() ? ItemHeight : 0;

    bool HasObstacleCache()
    {
        if (m_ObstacleCache is null) Log.Error("ObstacleCache is null!");
        return m_ObstacleCache is not null;
    }
}
