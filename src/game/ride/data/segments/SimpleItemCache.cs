namespace Velmora;

/// <summary>The hearts or power-up items of each row. Each stands on whatever lies below it in its cell.</summary>
public sealed class SimpleItemCache : SegmentComponentCache
{
    readonly Dictionary<int, List<ItemCellCache>> m_RowItems = [];
    readonly SegmentLaneCell.eType m_TargetType;

    public SimpleItemCache(Segment segment, SegmentLaneCell.eType targetType)
    {
        m_TargetType = targetType;
        Initialize(segment);
    }

    public override void Initialize(Segment segment)
    {
        base.Initialize(segment);
        m_RowItems.Clear();
    }

    public override void ParseSegmentLaneCell(SegmentLaneCell cell)
    {
        if (cell.CellType == m_TargetType)
        {
            if (!m_RowItems.TryGetValue(m_CurrRowIndex, out List<ItemCellCache>? items)) m_RowItems[m_CurrRowIndex] = items = [];
            items.Add(new(cell, m_CurrLaneIndex, m_AccumulatedHeight));
        }
        m_AccumulatedHeight += m_Segment.GetCellItemHeight(m_CurrRowIndex, m_CurrLaneIndex, cell);
    }

    public IReadOnlyList<ItemCellCache> GetRowItems(int rowIndex) =>
        m_RowItems.TryGetValue(rowIndex, out List<ItemCellCache>? items) ? items : Array.Empty<ItemCellCache>();
}
