namespace Velmora;

/// <summary>Shapes one terrain row: where the path crosses it, nine vertices take the heights of path and lanes.</summary>
public partial class TerrainSculptor
{
    const float MAX_SLOPE = 0.96f, MinGapDepth = 3;

    enum Snap { None, Back, Ahead }

    Vector3 m_CurrPoint, m_NextPoint, m_NormalizedPosition;
    float[] m_CurrPointHeights = [], m_NextPointHeights = [], m_NormalizedHeights = [];
    float m_CurrPointElevation, m_NextPointElevation;
    Vector3[] m_CurrPointLaneOffsets = [], m_NextPointLaneOffsets = [], m_NormalizedLaneOffsets = [];
    sPathPointInfo m_NormalizedPoint;
    Coord2 m_LastPathCentredCoord;
    readonly float[] heightBuffer = new float[3];
    bool wasNearGap;
    readonly Vector3[] laneOffsetBuffer = new Vector3[PathMeshGenerator.NB_COLS];

    public void SetVertexAndPathHeight(int meshRow, float rowDepth, int currentIndex, int nextIndex)
    {
        LoadPathPoints(currentIndex, nextIndex);
        float dz = m_NextPoint.Z - m_CurrPoint.Z;
        float t = dz == 0 ? 0 : Math.Clamp((rowDepth - m_CurrPoint.Z) / dz, 0, 1);
        int lanes = Math.Min(m_CurrPointHeights.Length, m_NextPointHeights.Length);
        float depthOffset;
        switch (GetSnap(MAX_SLOPE * dz, lanes))
        {
            case Snap.Back:
                t = 0;
                m_NormalizedPosition = m_CurrPoint;
                m_NormalizedHeights = m_CurrPointHeights;
                m_NormalizedLaneOffsets = m_CurrPointLaneOffsets;
                depthOffset = m_CurrPoint.Z - rowDepth - FORCED_TERRAIN_OFFSET_FROM_PATH;
                break;
            case Snap.Ahead:
                t = 1;
                m_NormalizedPosition = m_NextPoint;
                m_NormalizedHeights = m_NextPointHeights;
                m_NormalizedLaneOffsets = m_NextPointLaneOffsets;
                depthOffset = m_NextPoint.Z - rowDepth + FORCED_TERRAIN_OFFSET_FROM_PATH;
                break;
            default:
                Interpolate(t, lanes);
                m_NormalizedPoint = new(m_CurrPoint, meshRow);
                depthOffset = 0;
                break;
        }
        var pathVertex = m_Terrain.GetClosestTerrainCoordinateInRow(meshRow, m_NormalizedPoint.Position, true);
        bool isNearGap = IsNearGap(rowDepth, currentIndex);
        if (isNearGap && wasNearGap) pathVertex = pathVertex with { x = m_LastPathCentredCoord.x };
        wasNearGap = isNearGap;
        if (lanes == 0)
            for (int c = -NORMALIZATION_UNIT_RADIUS; c <= NORMALIZATION_UNIT_RADIUS; c++) SetPathVertex(pathVertex, c, depthOffset, 0);
        else ShapeLanes(pathVertex, depthOffset, lanes);
        if (isNearGap) PullUnderRoad(pathVertex, depthOffset);
        AdjustTerrainAwayFromPath(pathVertex, m_NormalizedPosition.Y, m_CurrPointElevation + t * (m_NextPointElevation - m_CurrPointElevation));
        SmoothHillsides(pathVertex);
        if (PathMesh is { } road)
        {
            if (PathMeshGenerator.IsSimplePath) road.SetRowPosition(meshRow, m_NormalizedPosition, m_NormalizedLaneOffsets);
            else road.SetRowPosition(meshRow, currentIndex + t);
        }
        m_PathVertices.Add(pathVertex);
        m_CoordToPathPoint[pathVertex] = m_NormalizedPoint;
        m_LastPathCentredCoord = pathVertex;
    }

    void LoadPathPoints(int currentIndex, int nextIndex)
    {
        m_CurrPoint = PathPoints[currentIndex];
        m_NextPoint = PathPoints[nextIndex];
        m_CurrPointHeights = FrameUpdateVariables.PathLaneHeights[currentIndex];
        m_NextPointHeights = FrameUpdateVariables.PathLaneHeights[nextIndex];
        m_CurrPointElevation = FrameUpdateVariables.WorldElevations[currentIndex];
        m_NextPointElevation = FrameUpdateVariables.WorldElevations[nextIndex];
        m_CurrPointLaneOffsets = FrameUpdateVariables.PathLaneOffsets[currentIndex];
        m_NextPointLaneOffsets = FrameUpdateVariables.PathLaneOffsets[nextIndex];
        m_NormalizedPosition = m_CurrPoint;
    }

    // Where it is too steep to interpolate, the row snaps to the higher of the two points.
    Snap GetSnap(float limit, int lanes)
    {
        if (m_CurrPointElevation - m_NextPointElevation >= limit) return Snap.Back;
        if (m_CurrPointElevation - m_NextPointElevation <= -limit) return Snap.Ahead;
        for (int i = 0; i < lanes; i++)
        {
            if (m_CurrPointHeights[i] - m_NextPointHeights[i] >= limit) return Snap.Back;
            if (m_CurrPointHeights[i] - m_NextPointHeights[i] <= -limit) return Snap.Ahead;
        }
        return Snap.None;
    }

    void Interpolate(float t, int lanes)
    {
        m_NormalizedPosition = Vector3.Lerp(m_CurrPoint, m_NextPoint, t);
        m_NormalizedHeights = heightBuffer;
        m_NormalizedLaneOffsets = laneOffsetBuffer;
        for (int i = 0; i < lanes; i++) heightBuffer[i] = m_CurrPointHeights[i] + t * (m_NextPointHeights[i] - m_CurrPointHeights[i]);
        int columns = Math.Min(m_CurrPointLaneOffsets.Length, m_NextPointLaneOffsets.Length);
        for (int i = 0; i < columns; i++) laneOffsetBuffer[i] = Vector3.Lerp(m_CurrPointLaneOffsets[i], m_NextPointLaneOffsets[i], t);
    }

    // Keeps the terrain below the lowest lane next to it, and levels it out on both sides.
    void ShapeLanes(Coord2 pathVertex, float depthOffset, int lanes)
    {
        float first = m_NormalizedHeights[0], last = m_NormalizedHeights[lanes - 1], center = MathF.Min(m_NormalizedHeights[lanes / 2], 0);
        var (from, to) = GetMiddleLaneColumns(first, center, last);
        for (int c = from; c < to; c++) SetPathVertex(pathVertex, c, depthOffset, center);

        if (first <= center && first <= last)
            for (int c = from - 1; c >= -NORMALIZATION_UNIT_RADIUS; c--) SetPathVertex(pathVertex, c, depthOffset, first);
        else
        {
            SetEdgeVertex(pathVertex, from - 1, m_NormalizedPosition - OFFSET, depthOffset, first);
            int steps = from + 5;
            for (int c = from - 2, remaining = steps - 1; c >= -NORMALIZATION_UNIT_RADIUS; c--, remaining--)
                SetPathVertex(pathVertex, c, depthOffset, GetFalloffHeight(remaining, steps, first));
            if (m_LastPathCentredCoord.x > pathVertex.x)
                CopyVertex(new(pathVertex.x + from - 1, m_LastPathCentredCoord.y), new(pathVertex.x + from, m_LastPathCentredCoord.y));
        }

        if (last <= first && center >= last)
            for (int c = to; c <= NORMALIZATION_UNIT_RADIUS; c++) SetPathVertex(pathVertex, c, depthOffset, last);
        else
        {
            float edgeColumn = (m_Terrain.GetMeshVertexPosition(pathVertex).X - m_NormalizedPoint.Position.X + OFFSET.X) / m_Terrain.MeshUnitLength;
            int steps = 5 - to, remaining = steps;
            for (int c = to; c <= NORMALIZATION_UNIT_RADIUS; c++)
            {
                if (c == to || (c - 1 < edgeColumn && edgeColumn <= c))
                {
                    SetEdgeVertex(pathVertex, c, m_NormalizedPosition + OFFSET, depthOffset, last);
                    remaining = --steps;
                }
                else SetPathVertex(pathVertex, c, depthOffset, GetFalloffHeight(--remaining, steps, last));
            }
            if (m_LastPathCentredCoord.x > pathVertex.x) CopyVertex(new(pathVertex.x + to + 1, pathVertex.y), new(pathVertex.x + to, pathVertex.y));
        }
    }

    // Whether only the middle lane is missing nearby. There the side view also shows the terrain in front of the road.
    bool IsNearGap(float depth, int point)
    {
        float reach = 2 * m_Terrain.MeshUnitLength;
        while (point > 0 && PathPoints[point - 1].Z > depth - reach) point--;
        for (; point < PathPoints.Count && PathPoints[point].Z < depth + reach; point++)
            if (FrameUpdateVariables.PathLaneHeights[point] is [var first, var center, var last] && center < MathF.Min(first, last) - MinGapDepth) return true;
        return false;
    }

    // Terrain columns are farther apart than the lanes. Those that drop into the gap, and their neighbors
    // in the rows before and behind it, are pulled under the road, or they would tear the meadow open.
    void PullUnderRoad(Coord2 pathVertex, float depthOffset)
    {
        for (int c = -2; c <= 2; c++)
            SetEdgeVertex(pathVertex, c, m_NormalizedPosition + OFFSET * (c / 2f), depthOffset,
                c < -1 ? m_NormalizedHeights[0] : c > 1 ? m_NormalizedHeights[2] : MathF.Min(m_NormalizedHeights[1], 0));
    }

    // Hills rise gently from the meadow beside the road, instead of being cut off at it.
    void SmoothHillsides(Coord2 pathVertex)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            int foot = pathVertex.x + side * NORMALIZATION_UNIT_RADIUS;
            if (!IsValidColumn(foot) || !IsValidColumn(foot + side * hillsideFalloff.Length)) continue;
            float meadow = m_Terrain.GetMeshVertexPosition(new(foot, pathVertex.y)).Y;
            if (m_NormalizedPosition.Y - meadow > MinGapDepth) continue;
            for (int k = 0; k < hillsideFalloff.Length; k++)
            {
                var coord = new Coord2(foot + side * (k + 1), pathVertex.y);
                m_Terrain.AdjustMeshVertexHeight(coord, (hillsideFalloff[k] - 1) * (m_Terrain.GetMeshVertexPosition(coord).Y - meadow));
            }
        }
    }
    static readonly float[] hillsideFalloff = [0.3f, 0.65f, 0.9f];

    static float GetFalloffHeight(int remaining, int steps, float height) => steps > 0 ? InterpolateValue.QuadIn(remaining / (float)steps, height, 0) : 0;

    // Returns the columns of the middle lane: from inclusive, to exclusive.
    internal static (int from, int to) GetMiddleLaneColumns(float first, float center, float last)
    {
        if (center < first && center < last) return (-1, 2);
        if (first < last) return (1, center < last ? 2 : 1);
        if (last < first) return (center < first ? -1 : 0, 0);
        return first < center ? (0, 0) : (0, 1);
    }

    bool IsValidColumn(int column) => column >= 0 && column <= m_Terrain.MeshWidth;

    void SetPathVertex(Coord2 pathVertex, int column, float depthOffset, float laneHeight)
    {
        if (IsValidColumn(pathVertex.x + column))
            m_Terrain.SetMeshVertexToPathHeight(new(pathVertex.x + column, pathVertex.y), m_NormalizedPosition.Y, new(0, 0, depthOffset), laneHeight);
    }

    void SetEdgeVertex(Coord2 pathVertex, int column, Vector3 position, float depthOffset, float laneHeight)
    {
        if (IsValidColumn(pathVertex.x + column))
            m_Terrain.SetMeshVertexPosition(new(pathVertex.x + column, pathVertex.y), position + new Vector3(0, 0, depthOffset), m_NormalizedPosition.Y, laneHeight);
    }

    void CopyVertex(Coord2 target, Coord2 from)
    {
        if (IsValidColumn(target.x) && IsValidColumn(from.x)) m_Terrain.SetMeshVertexPosition(target, from);
    }
}
