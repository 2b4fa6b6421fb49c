namespace Velmora;

/// <summary>Extracts one aspect of a segment, row by row. The segment passes it every cell:
/// rows in order, lanes in order within a row, and the cells of one place from the bottom up.</summary>
public abstract class SegmentComponentCache
{
    protected Segment m_Segment = null!;
    protected int m_CurrRowIndex, m_CurrLaneIndex;
    protected float m_AccumulatedHeight;                                  // of the cell's content so far

    public ValidationInfo ValidationInfo { get; } = new();

    public virtual void OnSegmentRowStarted(int rowIndex) => m_CurrRowIndex = rowIndex;
    public virtual void OnSegmentLaneStarted(int laneIndex) => (m_CurrLaneIndex, m_AccumulatedHeight) = (laneIndex, 0);
    public abstract void ParseSegmentLaneCell(SegmentLaneCell cell);
    public virtual void OnSegmentLaneDone() { }
    public virtual void OnSegmentDone() { }

    public virtual void Initialize(Segment segment)
    {
        ValidationInfo.Clear();
        m_Segment = segment;
    }
}
