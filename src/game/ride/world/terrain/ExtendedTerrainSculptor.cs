using Vorel.Types;

namespace Velmora;

/// <summary>Raises walls (a canyon) or slopes (a valley) beside the path.</summary>
public sealed class ExtendedTerrainSculptor : TerrainSculptor
{
    public const float FORCED_TERRAIN_ELEVATION = 60.0f;

    [Stored] public float m_ForcedElevation = FORCED_TERRAIN_ELEVATION;
    [Stored] public bool m_UseRange;
    [Stored] public MinMaxInt m_OffsetRangeFromPath = new(3, 10);

    public override void AdjustTerrainAwayFromPath(Coord2 pathVertex, float startingHeight, float worldElevation)
    {
        int band = NORMALIZATION_UNIT_RADIUS + (m_UseRange ? m_OffsetRangeFromPath.Min : m_OffsetRangeFromPath.Max);
        int left = Math.Max(0, pathVertex.x - band), right = Math.Min(m_Terrain.MeshWidth - 1, pathVertex.x + band);
        int farBand = NORMALIZATION_UNIT_RADIUS + m_OffsetRangeFromPath.Max;
        int farLeft = Math.Max(0, pathVertex.x - farBand), farRight = Math.Min(m_Terrain.MeshWidth - 1, pathVertex.x + farBand);
        AdjustTerrainAwayFromPath(pathVertex, startingHeight, worldElevation, left + 1, right - 1);
        AdjustToElevation(pathVertex.y, worldElevation, 0, farLeft - 1);      // the land behind the slopes
        AdjustToElevation(pathVertex.y, worldElevation, farRight + 1, m_Terrain.MeshWidth);
        if (!m_UseRange)
        {
            Raise(left, m_ForcedElevation + worldElevation);
            Raise(right, m_ForcedElevation + worldElevation);
            return;
        }
        float step = 1f / Math.Max(1, m_OffsetRangeFromPath.Max - m_OffsetRangeFromPath.Min);
        for (int c = left; c >= farLeft; c--) Raise(c, Slope((left - c) * step));
        for (int c = right; c <= farRight; c++) Raise(c, Slope((c - right) * step));

        // The path's height already includes the world elevation.
        float Slope(float ratio) => InterpolateValue.ExpoIn(ratio, m_ForcedElevation, startingHeight);
        void Raise(int column, float height) => m_Terrain.SetMeshVertexToPathHeight(new(column, pathVertex.y), height, TerrainGenerator.DEFAULT_VECTOR, 0);
    }
}
