namespace Velmora;

/// <summary>One item placed in a row of a segment.</summary>
public class ItemCellCache
{
    public const float DEFAULT_CELL_HEIGHT = 0;

    public ItemCellCache(SegmentLaneCell cell, float laneIndex, float heightOffset)
    {
        Cell = cell;
        LaneIndex = laneIndex;
        HeightOffset = heightOffset;
        LaneIndexFloored = (int)MathF.Floor(laneIndex);
    }

    public SegmentLaneCell Cell { get; set; }        // for an item on a path: the cell that closed the path
    public float LaneIndex { get; set; }             // may lie between two lanes on a path
    public float HeightOffset { get; set; }          // above the lane's ground
    public int LaneIndexFloored { get; set; }
}

public sealed class PetalCellCache(SegmentLaneCell cell, float laneIndex, float heightOffset) : ItemCellCache(cell, laneIndex, heightOffset)
{
    public const float PETAL_CELL_HEIGHT = 3;
}

public sealed class EmberCellCache(SegmentLaneCell cell, float laneIndex, float heightOffset) : ItemCellCache(cell, laneIndex, heightOffset)
{
    public const float EMBER_CELL_HEIGHT = 3;
}

/// <summary>The height of one lane in one row.</summary>
public sealed class LaneHeightCache
{
    public LaneHeightCache(float laneIndex, float heightOffset)
    {
        LaneIndex = laneIndex;
        HeightOffset = heightOffset;
        LaneIndexFloored = (int)MathF.Floor(laneIndex);
    }

    public float LaneIndex { get; set; }
    public int LaneIndexFloored { get; set; }
    public float HeightOffset { get; set; }
    public float AdditionalOffset { get; set; }      // included wherever a total height is used
}

/// <summary>One placed obstacle.</summary>
public class ObstacleAnchorCache
{
    public ObstacleAnchorCache(string obstacleId, float laneIndex, float heightOffset)
    {
        ObstacleId = obstacleId;
        LaneIndex = laneIndex;
        HeightOffset = heightOffset;
        LaneIndexFloored = (int)MathF.Floor(laneIndex);
    }

    public string ObstacleId { get; set; }
    public float LaneIndex { get; set; }             // center of the lanes that it covers
    public float HeightOffset { get; set; }
    public int LaneIndexFloored { get; set; }
}

public sealed class NonLethalObstacleAnchorCache(string obstacleId, float laneIndex, float heightIndex)
    : ObstacleAnchorCache(obstacleId, laneIndex, heightIndex)
{
    /// <summary>Which part of a long bush this is.</summary>
    public enum eNonLethalMergeType { SINGLE, TOP, MIDDLE, BOTTOM }

    public eNonLethalMergeType NonLethalMergeType { get; set; }
}
