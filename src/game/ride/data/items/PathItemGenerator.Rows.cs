namespace Velmora;

/// <summary>Helpers for generators that place the items of a row.</summary>
public partial class PathItemGenerator
{
    /// <summary>Offset from the row's point: sideways to the lane, and up by height plus the lane's own ground.</summary>
    protected static Vector3 GetItemOffset(float laneIndex, float height, float[] laneHeightOffsets)
    {
        int lane = (int)MathF.Floor(laneIndex);
        return new(GetLaneOffset(laneIndex), height + (lane >= 0 && lane < laneHeightOffsets.Length ? laneHeightOffsets[lane] : 0), 0);
    }

    protected int CountInUse(string itemKey) => m_InUse.TryGetValue(itemKey, out List<PathItem>? items) ? items.Count : 0;
}
