namespace Velmora;

/// <summary>How much the whole world rises or sinks at each row.</summary>
public sealed class WorldElevationCache : SegmentComponentCache
{
    /// <summary>A row that sinks further counts as a hill slide, any other change as a drop-off, even a rise.</summary>
    public const float MAX_ELEVATION_PER_CELL = 3;

    readonly Dictionary<int, float> m_ElevationOffsets = [];
    bool m_HasElevationChange;

    public WorldElevationCache(Segment segment) => Initialize(segment);

    public override void Initialize(Segment segment)
    {
        base.Initialize(segment);
        m_ElevationOffsets.Clear();
    }

    public override void OnSegmentRowStarted(int rowIndex)
    {
        base.OnSegmentRowStarted(rowIndex);
        m_HasElevationChange = false;
    }

    public override void ParseSegmentLaneCell(SegmentLaneCell cell)
    {
        if (cell.CellType != SegmentLaneCell.eType.ELEVATION) return;
        if (m_HasElevationChange)
        {
            ValidationInfo.AddError("Multiple elevation changes defined in row " + m_CurrRowIndex + " of " + m_Segment.SegmentId);
            return;
        }
        float elevation = cell.GetElevation();
        if (elevation < -MAX_ELEVATION_PER_CELL) m_Segment.HasHillslides = true;
        else if (elevation != 0) m_Segment.HasDropoffs = true;
        m_ElevationOffsets[m_CurrRowIndex] = elevation;
        m_HasElevationChange = true;
    }

    public float GetElevationOffsetForRow(int rowIndex) => m_ElevationOffsets.GetValueOrDefault(rowIndex);
}
