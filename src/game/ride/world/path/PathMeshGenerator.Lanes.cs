namespace Velmora;

/// <summary>The road's cross-section at one point of the path: ten vertex columns from left to right,
/// with a small ragged cliff wherever two neighboring lanes differ in height.</summary>
public partial class PathMeshGenerator
{
    public const float LANE_TO_LANE_DISTANCE = 2.6f;
    public const float MESH_EXTENTS = 6.5f;
    public const float LANE_EXTENT = 1.3f;
    public const float MAX_HORIZONTAL_RANDOMNESS = 0.7f;
    public const float MAX_VERTICAL_MULTIPLIER = 0.25f;

    const int CrossSectionColumns = 10;
    const float OuterLaneEdge = 3.9f, EdgeRandomness = 0.35f;

    public static Vector3[] SetPathLaneOffsets(float[]? laneHeights)
    {
        var offsets = new Vector3[CrossSectionColumns];
        SetPathLaneOffsets(laneHeights, offsets);
        return offsets;
    }

    /// <summary>Same as above, but writes into the given array.</summary>
    public static void SetPathLaneOffsets(float[]? laneHeights, Vector3[] offsets)
    {
        int lanes = laneHeights?.Length ?? 0;
        float left = lanes > 0 ? laneHeights![0] : 0;
        float center = lanes > 1 ? laneHeights![1] : left;
        float right = lanes > 2 ? laneHeights![2] : center;

        offsets[0] = new(-MESH_EXTENTS, left, 0);
        offsets[1] = new(-OuterLaneEdge, left, 0);
        SetLaneEdge(offsets, 2, -LANE_EXTENT, left, center);
        SetLaneEdge(offsets, 5, LANE_EXTENT, center, right);
        offsets[8] = new(OuterLaneEdge, right, 0);
        offsets[9] = new(MESH_EXTENTS, right, 0);
    }

    static void SetLaneEdge(Vector3[] offsets, int column, float x, float from, float to)
    {
        if (from == to)
        {
            offsets[column] = offsets[column + 1] = offsets[column + 2] = new(x, from, 0);
            return;
        }
        offsets[column] = new Vector3(x, from, 0) + AddPositionRandomness();
        offsets[column + 1] = new Vector3(x, (from + to) / 2, 0) + AddPositionRandomness(MathF.Abs(from - to) * MAX_VERTICAL_MULTIPLIER);
        offsets[column + 2] = new Vector3(x, to, 0) + AddPositionRandomness();
    }

    public static Vector3 AddPositionRandomness(float maxHorizontal, float maxVertical, float maxDepth) =>
        Rng.InSphere * new Vector3(maxHorizontal, maxVertical, maxDepth);

    public static Vector3 AddPositionRandomness() => AddPositionRandomness(EdgeRandomness, 0, 0);

    public static Vector3 AddPositionRandomness(float maxVertical)
    {
        float horizontal = MathF.Min(maxVertical, MAX_HORIZONTAL_RANDOMNESS);
        return AddPositionRandomness(horizontal, maxVertical, horizontal);
    }
}
