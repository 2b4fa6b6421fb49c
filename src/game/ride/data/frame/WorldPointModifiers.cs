namespace Velmora;

public sealed partial class WorldModifiers
{
    /// <summary>What one row of a segment does to the road and the world at its place.</summary>
    public sealed class WorldPointModifiers
    {
        float m_ElevationOffset;

        public WorldPointModifiers(Vector3 worldPosition, float[]? laneHeights, float[]? additionalHeights, float elevation, float elevationOffset) =>
            Set(worldPosition, laneHeights, additionalHeights, elevation, elevationOffset);

        /// <summary>Rows left behind serve again for new ones.</summary>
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

        /// <summary>A point of the path already lies beyond this row: its place is fixed.</summary>
        public bool HasBeenConsidered { get; set; }

        public void UpdateWorldPosition(Vector3 position) =>
            WorldPosition = new(position.X, WorldPosition.Y, position.Z);

        static void SetHeightValues(float[] values, float[]? heights)
        {
            for (int i = 0; i < values.Length; i++) values[i] = i < heights?.Length ? heights[i] : 0;
        }
    }
}
