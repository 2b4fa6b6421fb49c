namespace Velmora;

/// <summary>The banks between lanes of different height. Texture coordinates tell the shader which edges are a rim, and how far below one a place
/// lies.</summary>
public partial class PathMeshGenerator
{
    const float AllButLevel = 0.001f, Whole = 0.8f, Gap = 3, PartOfGap = 1.5f;
    static readonly int[] banks = [2, 5];      // one edge; the middle and the other edge follow

    // Up to its foot a bank counts 1, but where it begins, one sees only its upper part. A gap's foot nobody sees: there it is negative and goes on.
    void MeasureBanks(int row)
    {
        foreach (int bank in banks)
        {
            var sides = m_Vertices.AsSpan(row * NbCols + bank, 3);
            float top = MathF.Max(sides[0].Y, sides[2].Y), height = top - MathF.Min(sides[0].Y, sides[2].Y);
            float part = height > Gap ? -PartOfGap : MathF.Max(height, Whole);
            for (int k = 0, i = row * NbCols + bank; k < 3; k++, i++)
            {
                m_UVs2[i].X = (top - sides[k].Y) / part;
                m_UVs[i].Y = height > AllButLevel && sides[k].Y == top ? 1 : 0;
            }
        }
    }
}
