namespace Velmora;

/// <summary>The petals or embers of each row: single ones, and lines that run from cell to cell across rows and lanes,
/// bend at separators, and may rise as an arc.</summary>
public abstract partial class ItemCache<T> : SegmentComponentCache where T : ItemCellCache
{
    const string VALIDATION_MSG_DETAILS = " (row={0}, lane={1}, for segment {2})";
    const string Duplicate = "Can't have 2 items on the same row-lane-itemIndex";
    const string CrossedArc = "Can't have bounds or separators intersecting an arc";
    const int MaxItemsInRow = 60;                                        // only a damaged file has more

    /// <summary>Start of a line that is still open.</summary>
    public readonly record struct sPathAnchor(SegmentLaneCell StartCell, int RowIndex, int LaneIndex);

    readonly Dictionary<int, List<T>> m_RowItems = [];
    readonly OrderedDictionary<string, sPathAnchor> m_PositionById = [];       // lines and arcs not closed yet
    readonly List<string> m_ArcIds = [];                                 // lines that continue after an arc: they may stay open

    protected ItemCache(Segment segment) => Initialize(segment);

    protected virtual string MissingBoundError => "";
    protected virtual float CellHeight => 0;
    protected abstract bool IsPathOfType(SegmentLaneCell cell);
    protected abstract bool IsIndividual(SegmentLaneCell.eType cellType);
    protected abstract bool IsPathBounds(SegmentLaneCell.eType cellType);
    protected abstract bool IsPathSeparator(SegmentLaneCell.eType cellType);
    protected abstract bool IsArc(SegmentLaneCell.eType cellType);
    protected abstract string GetPathId(SegmentLaneCell cell);
    protected abstract string GetArcId(SegmentLaneCell cell);
    protected abstract T CreateItem(SegmentLaneCell cell, float laneIndex, float heightOffset);

    string CacheId => GetType().Name + ": ";
    string ValidationDetails => string.Format(VALIDATION_MSG_DETAILS, m_CurrRowIndex, m_CurrLaneIndex, m_Segment.SegmentId);

    public override void Initialize(Segment segment)
    {
        base.Initialize(segment);
        m_RowItems.Clear();
        m_PositionById.Clear();
        m_ArcIds.Clear();
    }

    public override void ParseSegmentLaneCell(SegmentLaneCell cell)
    {
        if (!IsPathOfType(cell)) m_AccumulatedHeight += m_Segment.GetCellItemHeight(m_CurrRowIndex, m_CurrLaneIndex, cell);
        else if (IsIndividual(cell.CellType)) HandleAddResult(AddItem(m_CurrRowIndex, m_CurrLaneIndex, m_AccumulatedHeight, cell));
        else ParsePathCell(cell);
    }

    void ParsePathCell(SegmentLaneCell cell)
    {
        string id = GetPathId(cell), lineId = GetArcId(cell);
        bool isOpen = m_PositionById.TryGetValue(id, out sPathAnchor start);
        bool isLineOpen = !isOpen && m_PositionById.TryGetValue(lineId, out start);
        bool isArcOfLineOpen = m_PositionById.ContainsKey(SegmentLaneCell.ARC_ID_PREFIX + id);
        bool closesArc = isOpen && id.Contains(SegmentLaneCell.ARC_ID_PREFIX);
        if (closesArc) m_ArcIds.Remove(lineId);

        if (IsArc(cell.CellType))
        {
            if (isOpen || isLineOpen) HandleAddResult(AddItemPath(start.RowIndex, start.LaneIndex, m_CurrRowIndex, m_CurrLaneIndex, cell, closesArc, closesArc));
            Close(closesArc ? id : lineId);
            Open(closesArc ? lineId : id, cell);
            if (closesArc) m_ArcIds.Add(lineId);
        }
        else if (closesArc || (!isOpen && isArcOfLineOpen)) ValidationInfo.AddError(CacheId + CrossedArc + ValidationDetails);
        else if (!isOpen)
        {
            if (IsPathBounds(cell.CellType)) Open(id, cell);
            else ValidationInfo.AddError(CacheId + MissingBoundError + ValidationDetails);
        }
        else
        {
            bool isEnd = !IsPathSeparator(cell.CellType);
            HandleAddResult(AddItemPath(start.RowIndex, start.LaneIndex, m_CurrRowIndex, m_CurrLaneIndex, cell, isEnd, false));
            Close(id);
            if (!isEnd) Open(id, cell);
        }
    }

    void Open(string id, SegmentLaneCell cell) => m_PositionById[id] = new(cell, m_CurrRowIndex, m_CurrLaneIndex);
    void Close(string id) => m_PositionById.Remove(id);

    void HandleAddResult(bool isAdded)
    {
        if (isAdded) m_AccumulatedHeight += CellHeight;
        else ValidationInfo.AddWarning(CacheId + Duplicate + ValidationDetails);
    }

    public override void OnSegmentDone()
    {
        foreach (string id in m_PositionById.Keys)
            if (!m_ArcIds.Contains(id)) ValidationInfo.AddError(CacheId + "Some of the paths don't have end bounds for segment " + m_Segment.SegmentId);
        m_PositionById.Clear();
        m_ArcIds.Clear();
    }

    public bool AddItem(int rowIndex, float laneIndex, float heightOffset, SegmentLaneCell cell)
    {
        if (!m_RowItems.TryGetValue(rowIndex, out List<T>? items)) m_RowItems[rowIndex] = items = [];
        if (items.Count >= MaxItemsInRow) return false;
        foreach (T item in items)
            if (item.LaneIndex == laneIndex && item.HeightOffset == heightOffset) return false;
        items.Add(CreateItem(cell, laneIndex, heightOffset));
        return true;
    }

    public IReadOnlyList<T> GetRowCells(int rowIndex) => m_RowItems.TryGetValue(rowIndex, out List<T>? items) ? items : Array.Empty<T>();
}
