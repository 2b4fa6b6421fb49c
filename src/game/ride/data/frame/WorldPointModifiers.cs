using System.Numerics;

namespace Velmora;

public sealed partial class WorldModifiers
{
    /// What one row of a segment does to the road and the world at its place.
    public sealed class WorldPointModifiers
    {
        readonly float m_ElevationOffset;

        public WorldPointModifiers(Vector3 worldPosition, float[]? laneHeights, float[]? additionalHeights, float elevation, float elevationOffset)
        {
            WorldPosition = worldPosition;
            LaneHeights = SetHeightValues(laneHeights);
            AdditionalHeights = SetHeightValues(additionalHeights);
            Elevation = elevation;
            m_ElevationOffset = elevationOffset;
            PathLaneOffsets = PathMeshGenerator.SetPathLaneOffsets(LaneHeights);
        }

        public Vector3 WorldPosition { get; private set; }
        public float[] LaneHeights { get; }
        public float[] AdditionalHeights { get; }
        public float Elevation { get; }
        public float ElevationOffset => HasBeenConsidered ? 0 : m_ElevationOffset;
        public Vector3[] PathLaneOffsets { get; }

        /// A point of the path already lies beyond this row: its place is fixed.
        public bool HasBeenConsidered { get; set; }

        public void UpdateWorldPosition(Vector3 position) =>
            WorldPosition = new(position.X, WorldPosition.Y, position.Z);

        static float[] SetHeightValues(float[]? heights)
        {
            var values = new float[DEFAULT_LANE_HEIGHTS.Length];
            for (int i = 0; i < values.Length && i < heights?.Length; i++) values[i] = heights[i];
            return values;
        }
    }
}
