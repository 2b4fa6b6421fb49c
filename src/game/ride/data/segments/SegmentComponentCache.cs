namespace Velmora;

/// <summary>Cuts one aspect of a segment into rows while the segment hands it every cell:
/// rows in order, lanes within a row in order, the cells of a place bottom first.</summary>
public abstract class SegmentComponentCache
{
    protected Segment m_Segment = null!;
    protected int m_CurrRowIndex, m_CurrLaneIndex;
    protected float m_AccumulatedHeight;                                  // of what lies in the cell so far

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
