namespace Velmora;

/// <summary>Finds the vertex nearest to a position, and applies the sculptor's edits.</summary>
public sealed partial class TerrainGenerator
{
    public float DistanceToVertex(int vertexIndex, Vector3 position, bool ignoreHeight)
    {
        var away = VertexWorldPosition(vertexIndex) - position;
        if (ignoreHeight) away.Y = 0;
        return away.Length();
    }

    public float DistanceToVertex(Coord2 vertex, Vector3 position, bool ignoreHeight) => DistanceToVertex(ToIndex(vertex), position, ignoreHeight);

    public Coord2 GetClosestTerrainCoordinate(Vector3 position, bool ignoreHeight)
    {
        int column = GetClosestTerrainCoordinateInRow(0, position, ignoreHeight).x;
        return new(column, ClosestVertexInCol(column, position, ignoreHeight));
    }

    /// <summary>Returns the height of the vertex nearest to a position; beside the terrain, that of its edge.</summary>
    public float GetHeight(Vector3 position) => GetMeshVertexPosition(GetClosestTerrainCoordinate(position, true)).Y;

    /// <summary>Whether the terrain is deep here, and high again in front and behind.</summary>
    public bool IsCreek(Vector3 at)
    {
        const float depth = 5, halfLength = 14;
        float rim = GetHeight(at) + depth;
        return GetHeight(at with { Z = at.Z - halfLength }) > rim && GetHeight(at with { Z = at.Z + halfLength }) > rim;
    }

    /// <summary>Returns the next row if the position is at or beyond the closest vertex. That row may be outside the terrain.</summary>
    public Coord2 GetClosestTerrainCoordinateAheadOf(Vector3 position, bool ignoreHeight)
    {
        var closest = GetClosestTerrainCoordinate(position, ignoreHeight);
        if (position.Z >= GetMeshVertexPosition(closest).Z) closest.y++;
        return closest;
    }

    public Coord2 GetClosestTerrainCoordinateInRow(int rowIndex, Vector3 position, bool ignoreHeight) =>
        ToCoord(ClosestVertexInRow(rowIndex * NbCols, rowIndex * NbCols + MeshWidth, position));

    int ClosestVertexInRow(int begin, int end, Vector3 position) => FindClosestVertex(begin, end, 1, 0, position, true);

    int ClosestVertexInCol(int column, Vector3 position, bool ignoreHeight) => FindClosestVertex(0, MeshDepth, NbCols, column, position, ignoreHeight);

    // The distance along a line has a single minimum, which is found by bisection.
    int FindClosestVertex(int begin, int end, int stride, int offset, Vector3 position, bool ignoreHeight)
    {
        float toBegin = Distance(begin, ignoreHeight), toEnd = Distance(end, ignoreHeight);
        while (true)
        {
            int center = (begin + end) / 2;
            float toMiddle = Distance(center, true);
            if (toBegin < toEnd)
            {
                if (center <= begin + 1) return toBegin < toMiddle ? begin : center;
                (end, toEnd) = (center, toMiddle);
            }
            else
            {
                if (end <= center + 1) return toMiddle < toEnd ? center : end;
                (begin, toBegin) = (center, toMiddle);
            }
        }
        float Distance(int i, bool flat) => DistanceToVertex(i * stride + offset, position, flat);
    }

    public void SetMeshVertexToPathHeight(Coord2 coord, float height, Vector3 positionOffset, float additionalOffset)
    {
        int i = ToIndex(coord);
        if (!positionOffset.AlmostEquals(DEFAULT_VECTOR))
        {
            m_Vertices[i] += positionOffset * ScaleFactor;
            m_AdjustedTerrainVertices.Add(i);
        }
        m_Vertices[i].Y = height + additionalOffset - Node.Position.Y;
        isBed[i] = true;
        m_Colours[i] = GetVertexColor(MaxDepthPerChannel, additionalOffset);
    }

    public void SetMeshVertexPosition(Coord2 coord, Vector3 position, float height, float additionalOffset)
    {
        int i = ToIndex(coord);
        m_Vertices[i] = VertexMeshPosition(position) with { Y = height + additionalOffset - Node.Position.Y };
        isBed[i] = true;
        m_Colours[i] = GetVertexColor(additionalOffset > 0 ? MaxHeightPerChannel : MaxDepthPerChannel, additionalOffset);
    }

    public void SetMeshVertexPosition(Coord2 target, Coord2 copyFrom)
    {
        int to = ToIndex(target), from = ToIndex(copyFrom);
        m_Vertices[to] = m_Vertices[from];
        m_Colours[to] = m_Colours[from];
    }

    public void AdjustMeshVertexHeight(Coord2 coord, float heightOffset) => m_Vertices[ToIndex(coord)].Y += heightOffset;

    /// <summary>Moves the neighbors of rows that were moved to a cliff's edge along with them, so that the cliff is vertical.</summary>
    public void OnVertexAdjustmentDone()
    {
        foreach (int i in m_AdjustedTerrainVertices)
        {
            AdjustVertexDepth(i - NbCols);
            AdjustVertexDepth(i + NbCols);
        }
        m_AdjustedTerrainVertices.Clear();
    }

    void AdjustVertexDepth(int index)
    {
        if (index < 0 || index >= m_Vertices.Length) return;
        int near = index - NbCols, far = index + NbCols;
        if (near >= 0 && m_Vertices[near].Y - m_Vertices[index].Y >= MaxElevationPerVertex) m_Vertices[index].Z = m_Vertices[near].Z;
        if (far < m_Vertices.Length && m_Vertices[far].Y - m_Vertices[index].Y >= MaxElevationPerVertex) m_Vertices[index].Z = m_Vertices[far].Z;
    }
}
