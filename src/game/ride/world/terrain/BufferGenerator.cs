namespace Velmora;

/// <summary>The coarse strip beside the terrain. It fills the sides of the view and takes its heights from the adjacent edge.</summary>
public sealed class BufferGenerator : MeshGenerator
{
    public static readonly Coord2 DEFAULT_DIMENSIONS = new(2, 2);

    [Stored] public Coord2 m_MeshDimensions = DEFAULT_DIMENSIONS;

    public Vector3 ClosestLeftCorner => GetMeshVertexPosition(new(0, 0));
    public Vector3 ClosestRightCorner => GetMeshVertexPosition(new(MeshWidth, 0));
    public Vector3 FurthestLeftCorner => GetMeshVertexPosition(new(0, MeshDepth));
    public Vector3 FurthestRightCorner => GetMeshVertexPosition(new(MeshWidth, MeshDepth));

    public void Initialize(Vector3 position, Vector3 scale)
    {
        int columns = Math.Max(2, m_MeshDimensions.x), rows = Math.Max(2, m_MeshDimensions.y);
        CreateMesh(columns, rows, true);
        Node.Position = position;
        Node.LocalScale = new(scale.X / (columns - 1), scale.Y, scale.Z / (rows - 1));
        RefreshScaleFactor();
    }

    public void Reset()
    {
        for (int i = 0; i < m_Vertices.Length; i++) m_Vertices[i].Y = 0;
    }

    public void UpdateTextureOffset(Vector2 offset)
    {
        m_TextureOffset = offset;
        UpdateTextureOffset();
    }

    /// <summary>Each row takes the height of one vertex on the terrain's edge; rows in front of the terrain are extrapolated linearly.</summary>
    public void UpdateMeshFilter(Vector3[] terrainVertices, float heightOffset, int indexOffset, int indexIncrement)
    {
        for (int row = 0; row < NbRows; row++, indexOffset += indexIncrement)
        {
            int next = indexOffset + indexIncrement;
            float height = heightOffset;
            if (indexOffset >= 0) height += terrainVertices[Math.Min(indexOffset, terrainVertices.Length - 1)].Y;
            else if (next >= 0)
            {
                float b = 1 - next / (float)indexIncrement;
                height += b < 1 ? (b * terrainVertices[next].Y - terrainVertices[0].Y) / (b - 1) : terrainVertices[0].Y;
            }
            for (int c = 0; c < NbCols; c++)
            {
                m_Vertices[row * NbCols + c].Y = height;
                m_UVs2[row * NbCols + c] = default;      // level, for the terrain shader
            }
        }
        UpdateMeshFilter();
    }
}
