namespace Velmora;

/// <summary>One lane of a segment: rows of cells, bottom first.</summary>
public sealed class SegmentLane
{
    /// <summary>Keeps a damaged file from filling the memory. Authored lanes are less than half as long.</summary>
    internal const int MaxRows = 200, MaxLength = 2000;

    public static readonly string[] LANE_CELL_SEPARATOR = [" "], CELL_ITEM_SEPARATOR = [","];

    readonly List<List<SegmentLaneCell>> m_Cells = [];
    readonly List<SegmentLaneCell> m_LaneObstacles = [];

    public SegmentLane(string lane) => ParseLane(lane);

    public SegmentLane(IEnumerable<SegmentLaneCell>? cells)
    {
        foreach (SegmentLaneCell cell in cells ?? []) AddCell(cell, m_Cells.Count);
    }

    public IReadOnlyList<IReadOnlyList<SegmentLaneCell>> Cells => m_Cells;
    internal bool IsTruncated { get; private set; }               // longer than a lane may be

    internal List<SegmentLaneCell>? Row(int index) => index < m_Cells.Count ? m_Cells[index] : null;

    public void ParseLane(string lane)
    {
        m_Cells.Clear();
        m_LaneObstacles.Clear();
        IsTruncated = lane.Length > MaxLength;
        if (IsTruncated) lane = lane[..MaxLength];
        foreach (string group in lane.Split(LANE_CELL_SEPARATOR, StringSplitOptions.RemoveEmptyEntries))
        {
            int row = m_Cells.Count, heightIndex = 0;
            foreach (string item in group.Split(CELL_ITEM_SEPARATOR, StringSplitOptions.None))
            {
                SegmentLaneCell cell = new(item, heightIndex);
                AddCell(cell, row);
                if (!cell.IsEmpty()) heightIndex++;
            }
        }
    }

    public void AddCell(SegmentLaneCell.eType cellType, object value, int rowIndex) => AddCell(new SegmentLaneCell(cellType, value), rowIndex);

    public void AddCell(SegmentLaneCell cell, int rowIndex)
    {
        if (cell.GetEmptyAmount() > 1)
        {
            AddEmptyCells(cell.GetEmptyAmount());
            return;
        }
        if (rowIndex < m_Cells.Count) m_Cells[rowIndex].Add(cell);
        else if (HasRoom()) m_Cells.Add([cell]);
        else return;
        if (cell.CellType is SegmentLaneCell.eType.LETHAL_OBSTACLE or SegmentLaneCell.eType.NON_LETHAL_OBSTACLE) m_LaneObstacles.Add(cell);
    }

    public void AddEmptyCells(int amount)
    {
        for (int i = 0; i < amount && HasRoom(); i++) m_Cells.Add([SegmentLaneCell.Empty]);
    }

    bool HasRoom()
    {
        if (m_Cells.Count < MaxRows) return true;
        IsTruncated = true;
        return false;
    }

    public bool ContainsAllObstacles(IReadOnlyCollection<string> obstacleIds) => m_LaneObstacles.TrueForAll(cell => obstacleIds.Contains(cell.GetObstacleId()));
    public bool ContainsAtLeastOneObstacle(IReadOnlyCollection<string> obstacleIds) => m_LaneObstacles.Exists(cell => obstacleIds.Contains(cell.GetObstacleId()));
}
