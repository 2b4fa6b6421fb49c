namespace Velmora;

/// <summary>What all generators need to lay a row.</summary>
public partial class PathItemGenerator
{
    /// <summary>Sideways and up from the row's point, by the row's own ground.</summary>
    protected static Vector3 LanePlace(float laneIndex, float height, float[] laneHeightOffsets)
    {
        int lane = (int)MathF.Floor(laneIndex);
        return new(GetLaneOffset(laneIndex), height + (lane >= 0 && lane < laneHeightOffsets.Length ? laneHeightOffsets[lane] : 0), 0);
    }

    protected int CountInUse(string itemKey) => m_InUse.TryGetValue(itemKey, out List<PathItem>? items) ? items.Count : 0;
}
