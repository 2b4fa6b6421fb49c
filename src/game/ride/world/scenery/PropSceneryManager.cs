using Vorel.Types;
using static Velmora.TieredOptimizationHelper;

namespace Velmora;

/// <summary>Spreads props over the terrain on both sides of the path.</summary>
public class PropSceneryManager : SceneryManager
{
    [Stored] public TieredOptimizationDictionaries.OptimizedFrequencies m_PropFrequencies = new();
    [Stored] public TieredOptimizationDictionaries.OptimizedFloatValues m_OptimizedPropDistances = new();
    [Stored] public PropAssetParameters m_PropAssetParameters;

    protected FrequencyCalculator m_PropFrequency = null!;
    float m_DistanceBetweenProps = 1;
    int m_LastGeneratedRow, m_LastGeneratedCol;
    protected int m_PropSpacingUnits = 2, m_PropMarginUnits = 1;
    ExtendedMeshGenerator.sSpawnArea m_SpawnArea;
    protected PropAssetParameters defaultAssetParameters;
    Coord2 tempCoord;

    /// <summary>In columns, relative to the path's column.</summary>
    public MinMaxInt OffsetRangeFromPathVertex { get; set; }

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        base.Initialize(terrain, sculptor);
        float unit = terrain.MeshUnitLength;
        m_PropSpacingUnits = Math.Max(1, (int)MathF.Ceiling(m_DistanceBetweenProps / unit));
        m_PropMarginUnits = (int)MathF.Floor(m_PropSpacingUnits * 0.5f);
        m_SpawnArea.Initialize();
        m_PropAssetParameters.Initialize();
        OffsetRangeFromPathVertex = ColumnsOf(m_PropAssetParameters, terrain);
    }

    /// <summary>Converts a prop's two distance limits to columns. Without a maximum, the range covers the whole terrain.</summary>
    internal static MinMaxInt ColumnsOf(in PropAssetParameters limits, TerrainGenerator terrain) => new(
        (int)MathF.Floor(limits.MinOffset.Distance / terrain.MeshUnitLength),
        limits.MaxOffset.IsEnabled ? (int)MathF.Ceiling(limits.MaxOffset.Distance / terrain.MeshUnitLength) : terrain.MeshWidth);

    public override void SpawnScenery(Coord2 pathVertex, Coord2 nextPathVertex)
    {
        base.SpawnScenery(pathVertex, nextPathVertex);
        m_LastGeneratedRow = -1;                                             // the terrain moves: the last row may have had the same index
        int near = OffsetRangeFromPathVertex.Min, far = OffsetRangeFromPathVertex.Max;
        var last = SpawnSceneryLoop(pathVertex, nextPathVertex, new(Math.Max(0, pathVertex.x - far - 1), pathVertex.y),
            Math.Min(m_Terrain.MeshWidth - 1, pathVertex.x + far), near + m_PropMarginUnits);
        CreateAdditionalProps(pathVertex, nextPathVertex, last);
    }

    protected virtual Coord2 SpawnSceneryLoop(Coord2 pathVertex, Coord2 nextPathVertex, Coord2 terrainVertex, int vertexLimit, int requiredUnitOffsetFromPath)
    {
        defaultAssetParameters = SetPropAssetParamsForRow(m_PropAssetParameters, pathVertex, nextPathVertex);
        var coord = Coord2.zero;
        for (int c = terrainVertex.x; c <= vertexLimit; c++)
        {
            OnSpawnSceneryLoopStarted(c, pathVertex);
            defaultAssetParameters = SetPropAssetParamsForVertex(defaultAssetParameters);
            if (IsFree(c, pathVertex, requiredUnitOffsetFromPath))
            {
                coord = new(c, pathVertex.y);
                if (IsSpaced(coord))
                {
                    AssignPropToPosition(defaultAssetParameters, coord, "", false);
                    m_HasSpawnedScenery = true;
                    m_LastGeneratedCol = c;
                }
            }
            CreateAdditionalPropsAtVertex(c, pathVertex, nextPathVertex, coord);
        }
        return coord;
    }

    bool IsFree(int column, Coord2 pathVertex, int required)
    {
        int margin = m_PropMarginUnits;
        if (pathVertex.y < margin || column < margin || pathVertex.y >= m_Terrain.MeshDepth - margin || column >= m_Terrain.MeshWidth - margin) return false;
        return column < pathVertex.x - required || column >= pathVertex.x + required;
    }

    bool IsSpaced(Coord2 coord)
    {
        if (coord.y != m_LastGeneratedRow)
        {
            if (coord.y % m_PropSpacingUnits != 0) return false;
            m_LastGeneratedRow = coord.y;
            m_LastGeneratedCol = -m_PropSpacingUnits;
        }
        return coord.x - m_LastGeneratedCol >= m_PropSpacingUnits;
    }

    protected virtual void OnSpawnSceneryLoopStarted(int colIndex, Coord2 pathVertex) { }
    protected virtual PropAssetParameters SetPropAssetParamsForVertex(PropAssetParameters defaultParams) => defaultParams;
    protected virtual void CreateAdditionalPropsAtVertex(int colIndex, Coord2 pathVertex, Coord2 nextPathVertex, Coord2 lastPropVertex) { }
    protected virtual void CreateAdditionalProps(Coord2 pathVertex, Coord2 nextPathVertex, Coord2 lastPropVertex) { }

    protected virtual PropAssetManager? FetchProp(string propId, ref Coord2 coordOffset) => RollSpawn(m_PropFrequency, ref coordOffset) ? FetchProp(propId) : null;

    /// <summary>Rolls whether to place a prop, more likely after each failure. If so, coordOffset is a random shift.</summary>
    protected bool RollSpawn(FrequencyCalculator frequency, ref Coord2 coordOffset)
    {
        float r = Rng.Value;
        if (r <= 0 || r > MathF.Min(VisibilityProbability, frequency.CurrentProbability))
        {
            frequency.IncrementCycle();
            return false;
        }
        frequency.Reset();
        coordOffset = new(Rng.Range(-m_PropMarginUnits, m_PropMarginUnits + 1), Rng.Range(-m_PropMarginUnits, m_PropMarginUnits + 1));
        return true;
    }

    /// <summary>Puts one prop into a terrain cell. If force is set, the random draw is skipped.</summary>
    public void AssignPropToPosition(PropAssetParameters propAssetParams, Coord2 vertexCoord, string propId, bool force)
    {
        tempCoord = Coord2.zero;
        var prop = force ? FetchProp(propId) : FetchProp(propId, ref tempCoord);
        if (prop == null) return;
        m_Terrain.SetSpawnArea(ref m_SpawnArea, vertexCoord + tempCoord);
        PlaceProps(prop, propAssetParams, m_SpawnArea);
    }

    void SetTier(eDeviceClass deviceClass)
    {
        m_PropFrequency = CreatePropFrequencyCalculator(m_PropFrequencies, deviceClass);
        m_DistanceBetweenProps = GetOptimizedFloatValue(m_OptimizedPropDistances, deviceClass);
    }

    public override void HighEndOptimization() => SetTier(eDeviceClass.HIGH_END);
    public override void MidEndOptimization() => SetTier(eDeviceClass.MID_END);
    public override void LowEndOptimization() => SetTier(eDeviceClass.LOW_END);

    public override void LowEndAndroidOptimization()
    {
        base.LowEndAndroidOptimization();
        SetTier(eDeviceClass.LOW_END_ANDROID);
    }
}
