namespace Velmora;

/// <summary>Applies the lane heights and the world elevation of the segments' rows to the points of the path.
/// Small changes ramp between two rows. From MinStepHeight on, world rises and lane falls happen at the earlier row, world falls and lane rises at the later.</summary>
public sealed partial class WorldModifiers
{
    const float MinStepHeight = 3;

    /// <summary>Shared by all points without rows around them, so it must stay zero.</summary>
    public static readonly float[] DEFAULT_LANE_HEIGHTS = new float[3];

    static readonly List<WorldPointModifiers> m_Modifiers = [];
    static readonly Vector3[] FlatOffsets = PathMeshGenerator.SetPathLaneOffsets(DEFAULT_LANE_HEIGHTS);
    static readonly Stack<WorldPointModifiers> modifierPool = [];
    static WorldModifiers() => Statics.OnReset(m_Modifiers.Clear);

    readonly List<float> m_WorldPointElevations = [];
    readonly List<float[]> m_PathLaneHeights = [], m_AdditionalHeights = [];
    readonly List<Vector3[]> m_PathLaneOffsets = [];

    // Arrays of the last consolidation, reused by the next.
    readonly Stack<float[]> heightPool = [];
    readonly Stack<Vector3[]> offsetPool = [];

    public List<float> WorldPointElevations => m_WorldPointElevations;
    public List<float[]> PathLaneHeights => m_PathLaneHeights;
    public List<float[]> AdditionalHeights => m_AdditionalHeights;
    public List<Vector3[]> PathLaneOffsets => m_PathLaneOffsets;
    public float AccumulatedWorldElevation { get; private set; }

    public void AddModifiers(Vector3 worldPosition, float[]? laneHeights, float[]? additionalHeights, float elevationOffset)
    {
        AccumulatedWorldElevation += elevationOffset;
        if (modifierPool.TryPop(out WorldPointModifiers? row))
            row.Set(worldPosition, laneHeights, additionalHeights, AccumulatedWorldElevation, elevationOffset);
        else row = new(worldPosition, laneHeights, additionalHeights, AccumulatedWorldElevation, elevationOffset);
        m_Modifiers.Add(row);
    }

    public void Reset()
    {
        AccumulatedWorldElevation = 0;
        m_Modifiers.Clear();
        ClearPoints();
    }

    public void Consolidate(IReadOnlyList<Vector3> pathPoints)
    {
        if (pathPoints.Count > 0) DropRowsBehind(pathPoints[0].Z);
        MoveLaneFallsToEarlierRow();
        MoveLaneRisesAndWorldFallsToLaterRow();
        ClearPoints();

        int next = 1;
        float elevation = 0;
        if (m_Modifiers.Count > 0)
        {
            elevation = m_Modifiers[0].Elevation;
            m_Modifiers[0].HasBeenConsidered = true;
        }
        for (int i = 0; i < pathPoints.Count; i++)
        {
            float depth = pathPoints[i].Z;
            while (next < m_Modifiers.Count && m_Modifiers[next].WorldPosition.Z < depth)
            {
                m_Modifiers[next].HasBeenConsidered = true;
                elevation = m_Modifiers[next].Elevation;
                next++;
            }
            if (next < m_Modifiers.Count && m_Modifiers[next - 1].WorldPosition.Z < depth)
                elevation = AddPointBetween(m_Modifiers[next - 1], m_Modifiers[next], depth);
            else
            {
                m_WorldPointElevations.Add(elevation);
                m_PathLaneHeights.Add(DEFAULT_LANE_HEIGHTS);
                m_AdditionalHeights.Add(DEFAULT_LANE_HEIGHTS);
                m_PathLaneOffsets.Add(FlatOffsets);
            }
        }
    }

    static void DropRowsBehind(float depth)
    {
        int passed = 0;
        while (passed + 1 < m_Modifiers.Count && m_Modifiers[passed + 1].WorldPosition.Z <= depth) passed++;
        for (int i = 0; i < passed; i++) modifierPool.Push(m_Modifiers[i]);
        m_Modifiers.RemoveRange(0, passed);
    }

    static void MoveLaneFallsToEarlierRow()
    {
        for (int i = 1; i < m_Modifiers.Count; i++)
            if (!m_Modifiers[i].HasBeenConsidered && HasLaneFall(m_Modifiers[i - 1], m_Modifiers[i]))
                m_Modifiers[i].UpdateWorldPosition(m_Modifiers[i - 1].WorldPosition);
    }

    static void MoveLaneRisesAndWorldFallsToLaterRow()
    {
        for (int i = m_Modifiers.Count - 2; i >= 0 && !m_Modifiers[i].HasBeenConsidered; i--)
            if (m_Modifiers[i].Elevation - m_Modifiers[i + 1].Elevation >= MinStepHeight || HasLaneFall(m_Modifiers[i + 1], m_Modifiers[i]))
                m_Modifiers[i].UpdateWorldPosition(m_Modifiers[i + 1].WorldPosition);
    }

    static bool HasLaneFall(WorldPointModifiers from, WorldPointModifiers to)
    {
        for (int lane = 0; lane < from.LaneHeights.Length; lane++)
            if (from.LaneHeights[lane] - to.LaneHeights[lane] >= MinStepHeight) return true;
        return false;
    }

    float AddPointBetween(WorldPointModifiers previous, WorldPointModifiers current, float depth)
    {
        float start = previous.WorldPosition.Z;
        float t = Math.Clamp((depth - start) / (current.WorldPosition.Z - start), 0, 1);
        float rise = current.Elevation - previous.Elevation;
        float elevation = rise == 0 || rise >= MinStepHeight ? current.Elevation : previous.Elevation + rise * t;

        m_WorldPointElevations.Add(elevation);
        m_PathLaneHeights.Add(Lerp(previous.LaneHeights, current.LaneHeights, t));
        m_AdditionalHeights.Add(Lerp(previous.AdditionalHeights, current.AdditionalHeights, t));

        Vector3[] offsets = offsetPool.Count > 0 ? offsetPool.Pop() : new Vector3[FlatOffsets.Length];
        for (int i = 0; i < offsets.Length; i++)
            offsets[i] = previous.PathLaneOffsets[i] + (current.PathLaneOffsets[i] - previous.PathLaneOffsets[i]) * t;
        m_PathLaneOffsets.Add(offsets);
        return elevation;
    }

    float[] Lerp(float[] from, float[] to, float t)
    {
        float[] heights = heightPool.Count > 0 ? heightPool.Pop() : new float[DEFAULT_LANE_HEIGHTS.Length];
        for (int i = 0; i < heights.Length; i++) heights[i] = from[i] + (to[i] - from[i]) * t;
        return heights;
    }

    void ClearPoints()
    {
        ReturnAll(m_PathLaneHeights, heightPool, DEFAULT_LANE_HEIGHTS);
        ReturnAll(m_AdditionalHeights, heightPool, DEFAULT_LANE_HEIGHTS);
        ReturnAll(m_PathLaneOffsets, offsetPool, FlatOffsets);
        m_WorldPointElevations.Clear();
    }

    static void ReturnAll<T>(List<T> used, Stack<T> pool, T shared) where T : class
    {
        foreach (T array in used)
            if (!ReferenceEquals(array, shared)) pool.Push(array);
        used.Clear();
    }
}
