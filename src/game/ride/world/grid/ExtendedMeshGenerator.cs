namespace Velmora;

/// <summary>A grid that props can be placed on, and whose vertex colors encode heights.</summary>
public class ExtendedMeshGenerator : MeshGenerator
{
    /// <summary>Height that saturates each color channel; 0 leaves the channel unused.</summary>
    [Stored] public Vector3 m_MaxHeightPerChannel;
    [Stored] public Vector3 m_MaxDepthPerChannel;

    public Vector3 MaxHeightPerChannel => m_MaxHeightPerChannel;
    public Vector3 MaxDepthPerChannel => m_MaxDepthPerChannel;

    /// <summary>A grid cell: the positions where props may stand, and the heights of its other vertices.</summary>
    public struct sSpawnArea
    {
        public List<Vector3> m_SpawnPositions;
        public float m_LRVertexHeight, m_ULVertexHeight, m_URVertexHeight;

        public void Initialize()
        {
            m_SpawnPositions = [];
            m_LRVertexHeight = m_ULVertexHeight = m_URVertexHeight = 0;
        }
    }

    /// <summary>Fills the given area with the cell to the upper right of a vertex. The vertex must have a row above it.</summary>
    public void SetSpawnArea(ref sSpawnArea spawnArea, Coord2 spawnVertex)
    {
        spawnArea.m_SpawnPositions.Clear();
        int i = ToIndex(spawnVertex);
        var from = m_Vertices[i];
        float farZ = m_Vertices[i + NbCols].Z, farX = i + 1 < m_Vertices.Length ? m_Vertices[i + 1].X : from.X;
        for (float z = from.Z; z < farZ; z++)
            for (float x = from.X; x < farX; x++) spawnArea.m_SpawnPositions.Add(VertexWorldPosition(new Vector3(x, from.Y, z)));
        if (i + NbCols + 1 < m_Vertices.Length)
        {
            float ground = Node.Position.Y;
            spawnArea.m_LRVertexHeight = ground + m_Vertices[i + 1].Y;
            spawnArea.m_ULVertexHeight = ground + m_Vertices[i + NbCols].Y;
            spawnArea.m_URVertexHeight = ground + m_Vertices[i + NbCols + 1].Y;
        }
        else if (spawnArea.m_SpawnPositions.Count > 0)
            spawnArea.m_LRVertexHeight = spawnArea.m_ULVertexHeight = spawnArea.m_URVertexHeight = spawnArea.m_SpawnPositions[0].Y;
    }
}
