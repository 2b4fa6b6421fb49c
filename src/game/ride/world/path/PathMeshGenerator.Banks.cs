namespace Velmora;

/// <summary>The banks between lanes of different height. Texture coordinates mark the upper edges, and how far below one a point lies.</summary>
public partial class PathMeshGenerator
{
    const float LevelTolerance = 0.001f, MinBankHeight = 0.8f, MinGapHeight = 3, VisibleGapHeight = 1.5f;
    static readonly int[] bankColumns = [2, 5];  // the first edge; the middle and the other edge follow

    // X runs from 0 at the upper edge to 1 at the foot; a bank lower than MinBankHeight shows only the upper part.
    // The foot of a gap is never seen: there the value is negative and continues beyond -1.
    void UpdateBankUvs(int row)
    {
        foreach (int bank in bankColumns)
        {
            var sides = m_Vertices.AsSpan(row * NbCols + bank, 3);
            float top = MathF.Max(sides[0].Y, sides[2].Y), height = top - MathF.Min(sides[0].Y, sides[2].Y);
            float textureHeight = height > MinGapHeight ? -VisibleGapHeight : MathF.Max(height, MinBankHeight);
            for (int k = 0, i = row * NbCols + bank; k < 3; k++, i++)
            {
                m_UVs2[i].X = (top - sides[k].Y) / textureHeight;
                m_UVs[i].Y = height > LevelTolerance && sides[k].Y == top ? 1 : 0;
            }
        }
    }
}
