namespace Velmora;

/// <summary>The buffer strips beside the terrain, and the seams where they meet it.</summary>
public sealed partial class TerrainGenerator
{
    void InitializeBuffers(float terrainScale)
    {
        float width = m_MeshDimensions.x * terrainScale * 2, depth = m_MeshDimensions.y * terrainScale;
        float y = Node.Position.Y, near = -m_MeshCenter.y * terrainScale;
        if (m_LeftBuffer != null)
        {
            m_LeftBuffer.Initialize(new(-(width + m_MeshCenter.x * terrainScale), y, near), new(width, 1, depth));
            if (m_LeftSpawnPoint != null) m_LeftSpawnPoint.Position = m_LeftBuffer.FurthestRightCorner;
            m_BufferedRows = MeshDepth / m_LeftBuffer.MeshDepth;
            m_BufferedIndexIncrement = NbCols * m_BufferedRows;
        }
        if (m_RightBuffer != null)
        {
            m_RightBuffer.Initialize(new(m_MeshCenter.x * terrainScale, y, near), new(width, 1, depth));
            if (m_RightSpawnPoint != null) m_RightSpawnPoint.Position = m_RightBuffer.FurthestLeftCorner;
        }
    }

    void ResetBuffers()
    {
        m_BufferOffset = 0;
        if (m_LeftBuffer != null) m_LeftBuffer.Reset();
        if (m_RightBuffer != null) m_RightBuffer.Reset();
    }

    void UpdateBufferMaterials(Material material)
    {
        if (m_LeftBuffer != null) m_LeftBuffer.AssignMaterial(material);
        if (m_RightBuffer != null) m_RightBuffer.AssignMaterial(material);
    }

    void UpdateBufferTextures()
    {
        if (m_LeftBuffer != null) m_LeftBuffer.UpdateTextureOffset(m_BufferTextureOffset);
        if (m_RightBuffer != null) m_RightBuffer.UpdateTextureOffset(m_BufferTextureOffset);
    }

    void AdjustTerrainEdgesToBuffer()
    {
        while (m_BufferedRows > 0 && m_BufferOffset <= -m_BufferedRows)
        {
            if (m_BufferAnchor != null) m_BufferAnchor.Position += new Vector3(0, 0, MeshUnitLength * m_BufferedRows);
            m_BufferOffset += m_BufferedRows;
            m_BufferTextureOffset.Y = (m_BufferTextureOffset.Y - m_TextureScale.Y * m_BufferedRows / MeshDepth) % 1;
            UpdateBufferTextures();
        }
        StraightenEdges();
        float height = Node.Position.Y;
        if (m_LeftBuffer != null) m_LeftBuffer.UpdateMeshFilter(m_Vertices, height, NbCols * m_BufferOffset, m_BufferedIndexIncrement);
        if (m_RightBuffer != null) m_RightBuffer.UpdateMeshFilter(m_Vertices, height, MeshWidth + m_BufferOffset * NbCols, m_BufferedIndexIncrement);
    }

    // Between two rows of a strip, both edges of the terrain must be straight, or gaps would open.
    void StraightenEdges()
    {
        int count = m_Vertices.Length;
        for (int i = 0; i < count - NbCols;)
        {
            int step = m_BufferedIndexIncrement, span = m_BufferedRows;
            if (i == 0)
            {
                step += NbCols * m_BufferOffset;
                span += m_BufferOffset;
            }
            if (i + MeshWidth + step >= count) step = count - 1 - (i + MeshWidth);
            for (int k = 1; k < span; k++)
            {
                int left = i + k * NbCols, right = left + MeshWidth;
                if (right >= count) break;
                m_Vertices[left].Y = Maths.Lerp(m_Vertices[i].Y, m_Vertices[i + step].Y, k / (float)span);
                m_Vertices[right].Y = Maths.Lerp(m_Vertices[i + MeshWidth].Y, m_Vertices[i + MeshWidth + step].Y, k / (float)span);
            }
            i += Math.Max(step, NbCols);
        }
    }
}
