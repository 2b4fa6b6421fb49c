namespace Velmora;

/// <summary>Finishes a pass over the road: hides what the path does not reach, shapes cliffs, and scrolls the texture with the terrain.</summary>
public partial class PathMeshGenerator
{
    const float RADIANS_TO_DEGREES = 57.29578f;

    // One group per lane and one per middle of a bank: (column, the columns that follow it).
    static readonly (int column, int[] others)[] columnGroups = [(1, [0, 2]), (3, []), (4, [5]), (6, []), (8, [7, 9])];

    public void UpdatePathMesh()
    {
        var end = VertexMeshPosition(PathPoints[^1]);
        bool isFarEnd = true;
        for (int row = m_VertexRowOnPath.Length - 1; row >= 0; row--)
        {
            if (m_VertexRowOnPath[row])
            {
                m_VertexRowOnPath[row] = isFarEnd = false;
                foreach (var (column, others) in columnGroups) AdjustUvsForLaneCliff(row * ROW_MULTIPLIER * NbCols, column, others);
                if ((row + 1) * ROW_MULTIPLIER < NbRows) UpdateBankUvs((row + 1) * ROW_MULTIPLIER);     // its vertices are final
            }
            else if (isFarEnd)
            {
                int first = row * ROW_MULTIPLIER * NbCols, last = Math.Min(first + ROW_MULTIPLIER * NbCols, m_Vertices.Length);
                for (int i = first; i < last; i++) m_Vertices[i] = end;
            }
            else break;
        }
        UpdateMeshFilter();
        m_TextureOffset.X = 0;
        m_TextureOffset.Y -= m_TextureScale.Y * (FrameUpdateVariables.m_ForwardUnitMovement * ROW_MULTIPLIER) / MeshDepth;
        m_TextureOffset.Y %= 1;      // looks the same, and stays exact after hours of riding
        UpdateTextureOffset();
        m_IsFirstPoint = true;
    }

    /// <summary>Rows are processed from the far end, so a cliff's texture grows backward from the row ahead.</summary>
    public void AdjustUvsForLaneCliff(int rowStart, int indexOffset, int[] otherAffectedOffsets)
    {
        int i = rowStart + indexOffset, ahead = i + NbCols, behind = i - NbCols;
        bool hasAhead = ahead < m_Vertices.Length;
        float angleBehind = 0, angleAhead = 0;
        Vector3 step = default;
        if (behind >= 0) angleBehind = Angle(step = m_Vertices[i] - m_Vertices[behind]);
        bool isPulled = false;
        if (angleBehind > ANGLE_LIMIT)
        {
            m_Colours[i].A = GetChasmAlpha(m_Colours[i].A);
            if (hasAhead)
            {
                Pull(ahead, i);
                isPulled = true;
                GrowCliff(step);
            }
        }
        else if (hasAhead)
        {
            step = m_Vertices[ahead] - m_Vertices[i];
            angleAhead = Angle(step);
            if (angleAhead > ANGLE_LIMIT)
            {
                m_Colours[i].A = GetChasmAlpha(m_Colours[i].A);
                GrowCliff(step);
            }
            else m_UVs2[i].Y = 0;
        }
        else m_UVs2[i].Y = 0;

        foreach (int other in otherAffectedOffsets)
        {
            int o = rowStart + other;
            m_UVs2[o].Y = m_UVs2[i].Y;
            m_Colours[o].A = m_Colours[i].A;
            if (isPulled) Pull(o + NbCols, o);
        }
        if (angleBehind <= -ANGLE_LIMIT || angleAhead >= -ANGLE_LIMIT) return;
        if (!IsIgnored(indexOffset)) SetVertexToDropOffColour(i);
        foreach (int other in otherAffectedOffsets)
            if (!IsIgnored(other)) SetVertexToDropOffColour(rowStart + other);

        void GrowCliff(Vector3 edge)
        {
            if (m_Colours[ahead].A is 0 or BYTE) m_UVs2[i].Y = Math.Clamp(m_UVs2[ahead].Y + edge.Length() / CLIFF_TEXTURE_HEIGHT, 0, 1);
        }

        void Pull(int far, int near) => m_Vertices[far] = m_Vertices[near] + (m_Vertices[far] - m_Vertices[near]) * m_VertexRepositioningRatio;

        float Angle(Vector3 v) => MathF.Atan2(v.Y, v.Z) * RADIANS_TO_DEGREES;

        static bool IsIgnored(int column)
        {
            foreach (int ignored in COLS_TO_IGNORE_FOR_DROPOFF_COLOUR)
                if (ignored == column) return true;
            return false;
        }
    }

    /// <summary>Tints the top of a drop and the three rows before it, so that the player sees it coming.</summary>
    public void SetVertexToDropOffColour(int index)
    {
        var drop = m_DropOffColor;
        m_Colours[index] = drop with { A = m_Colours[index].A };
        for (int k = 1; k <= DROP_OFF_GRADIENT.Length; k++)
        {
            int behind = index - k * NbCols;
            if (behind < 0) continue;
            float weight = DROP_OFF_GRADIENT[k - 1];
            var old = m_Colours[behind];
            m_Colours[behind] = new(Blend(old.R, drop.R), Blend(old.G, drop.G), Blend(old.B, drop.B), old.A);
            byte Blend(byte from, byte to) => (byte)(from + (to - from) * weight);
        }
    }
}
