namespace Velmora;

/// <summary>Finding the vertex nearest to a place, and the edits that the sculptor makes.</summary>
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

    /// <summary>The ground's height there; beside the ground, that of its edge.</summary>
    public float HeightNear(Vector3 position) => GetMeshVertexPosition(GetClosestTerrainCoordinate(position, true)).Y;

    /// <summary>The ground is deep here, and high again before and behind.</summary>
    public bool IsCreek(Vector3 at)
    {
        const float deep = 5, half = 14;
        float rim = HeightNear(at) + deep;
        return HeightNear(at with { Z = at.Z - half }) > rim && HeightNear(at with { Z = at.Z + half }) > rim;
    }

    /// <summary>One row on when the place lies at or beyond the closest vertex; that row may lie beyond the ground.</summary>
    public Coord2 GetClosestTerrainCoordinateAheadOf(Vector3 position, bool ignoreHeight)
    {
        var closest = GetClosestTerrainCoordinate(position, ignoreHeight);
        if (position.Z >= GetMeshVertexPosition(closest).Z) closest.y++;
        return closest;
    }

    public Coord2 GetClosestTerrainCoordinateInRow(int rowIndex, Vector3 position, bool ignoreHeight) =>
        ToCoord(ClosestVertexInRow(rowIndex * NbCols, rowIndex * NbCols + MeshWidth, position));

    int ClosestVertexInRow(int begin, int end, Vector3 position) => Closest(begin, end, 1, 0, position, true);

    int ClosestVertexInCol(int column, Vector3 position, bool ignoreHeight) => Closest(0, MeshDepth, NbCols, column, position, ignoreHeight);

    // Along a line the distance has one lowest place: halves the line until it is found.
    int Closest(int begin, int end, int stride, int offset, Vector3 position, bool ignoreHeight)
    {
        float toBegin = Distance(begin, ignoreHeight), toEnd = Distance(end, ignoreHeight);
        while (true)
        {
            int middle = (begin + end) / 2;
            float toMiddle = Distance(middle, true);
            if (toBegin < toEnd)
            {
                if (middle <= begin + 1) return toBegin < toMiddle ? begin : middle;
                (end, toEnd) = (middle, toMiddle);
            }
            else
            {
                if (end <= middle + 1) return toMiddle < toEnd ? middle : end;
                (begin, toBegin) = (middle, toMiddle);
            }
        }
        float Distance(int i, bool flat) => DistanceToVertex(i * stride + offset, position, flat);
    }

    public void SetMeshVertexToPathHeight(Coord2 coord, float height, Vector3 positionOffset, float additionalOffset)
    {
        int i = ToIndex(coord);
        if (!positionOffset.Same(DEFAULT_VECTOR))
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

    /// <summary>The neighbours of rows that were moved to a cliff's edge follow it, so that the cliff stands upright.</summary>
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
