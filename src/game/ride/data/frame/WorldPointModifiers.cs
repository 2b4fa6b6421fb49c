namespace Velmora;

public sealed partial class WorldModifiers
{
    /// <summary>How one row of a segment changes the road and the world at its position.</summary>
    public sealed class WorldPointModifiers
    {
        float m_ElevationOffset;

        public WorldPointModifiers(Vector3 worldPosition, float[]? laneHeights, float[]? additionalHeights, float elevation, float elevationOffset) =>
            Set(worldPosition, laneHeights, additionalHeights, elevation, elevationOffset);

        /// <summary>Reuses an old instance for a new row.</summary>
        internal void Set(Vector3 worldPosition, float[]? laneHeights, float[]? additionalHeights, float elevation, float elevationOffset)
        {
            WorldPosition = worldPosition;
            SetHeightValues(LaneHeights, laneHeights);
            SetHeightValues(AdditionalHeights, additionalHeights);
            Elevation = elevation;
            m_ElevationOffset = elevationOffset;
            HasBeenConsidered = false;
            PathMeshGenerator.SetPathLaneOffsets(LaneHeights, PathLaneOffsets);
        }

        public Vector3 WorldPosition { get; private set; }
        public float[] LaneHeights { get; } = new float[DEFAULT_LANE_HEIGHTS.Length];
        public float[] AdditionalHeights { get; } = new float[DEFAULT_LANE_HEIGHTS.Length];
        public float Elevation { get; private set; }
        public float ElevationOffset => HasBeenConsidered ? 0 : m_ElevationOffset;
        public Vector3[] PathLaneOffsets { get; } = new Vector3[FlatOffsets.Length];

        /// <summary>True once a point of the path lies beyond this row, which fixes its position.</summary>
        public bool HasBeenConsidered { get; set; }

        public void UpdateWorldPosition(Vector3 position) =>
            WorldPosition = new(position.X, WorldPosition.Y, position.Z);

        static void SetHeightValues(float[] values, float[]? heights)
        {
            for (int i = 0; i < values.Length; i++) values[i] = i < heights?.Length ? heights[i] : 0;
        }
    }
}
