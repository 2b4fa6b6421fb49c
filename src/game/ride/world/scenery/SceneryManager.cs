using Vorel.Types;
using static Velmora.TieredOptimizationHelper;

namespace Velmora;

/// <summary>Fills the terrain with props row by row, once the sculptor has
/// shaped the rows far ahead. Can appear and disappear along the ride.</summary>
public class SceneryManager : BaseSceneryManager<BatchingAnchor, PropBatchController>
{
    const float DEFAULT_PROP_STARTING_PROBABILITY = 0.3f;
    const int DEFAULT_PROP_NB_CYCLES_UNTIL_FORCED = 5;

    [Stored] public SceneryMaterialsManager m_MaterialsManager = null!;
    [Stored] public float m_VisibilityRatio = 1;

    /// <summary>With the default m_FadeOutSpeed, scenery never disappears. Set it above 0 where it comes and goes.</summary>
    [Stored] public float m_FadeInSpeed = 1, m_FadeOutSpeed = -1;
    [Stored] public MinMaxFloat m_VisibilityRange = new(0, 1), m_VisibilityClamp = new(0, 1);

    float m_FadeSpeed;
    protected Dictionary<Coord2, sPathPointInfo>? m_PathPositionCoordinates;
    protected bool m_HasSpawnedScenery;

    public SceneryMaterialsManager MaterialsManager => m_MaterialsManager;

    public bool IsAppearing
    {
        get => m_FadeSpeed > 0;
        set => m_FadeSpeed = value ? m_FadeInSpeed : -m_FadeOutSpeed;
    }

    public float VisibilityProbability
    {
        get
        {
            if (m_VisibilityRatio < m_VisibilityClamp.Min) return m_VisibilityRange.Min;
            return m_VisibilityRatio > m_VisibilityClamp.Max ? m_VisibilityRange.Max : m_VisibilityRange.Lerp(m_VisibilityRatio);
        }
    }

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        m_BaseMaterialsManager = m_MaterialsManager;
        base.Initialize(terrain, sculptor);
        sculptor.OnTerrainSculptingComplete += SpawnScenery;
    }

    public override void DestroyScenery()
    {
        base.DestroyScenery();
        if (m_Sculptor is not null) m_Sculptor.OnTerrainSculptingComplete -= SpawnScenery;
    }

    /// <summary>Fills every row once, in the first pass that includes it.</summary>
    public void SpawnScenery(List<Coord2> pathVertices, Dictionary<Coord2, sPathPointInfo> pathPositionCoordinates)
    {
        int count = pathVertices.Count;
        if (count == 0) return;
        var ground = m_Terrain.Node.Position;
        // Row depths are relative to the terrain's center, the rider's depth to the world origin.
        float furthest = m_FurthestGenerationPoint > 0 ? FrameUpdateVariables.CenteredPosition.Z - ground.Z + m_FurthestGenerationPoint : float.MaxValue;
        if (m_VisibilityRange.Min <= 0 && m_VisibilityRatio + m_FadeSpeed * Time.Delta <= 0)
        {
            m_LastGeneratedPosition = ground with { Z = ground.Z + MathF.Min(GetTerrainCoordDepth(pathVertices[count - 1]), furthest) };
            return;
        }
        m_PathPositionCoordinates = pathPositionCoordinates;
        float last = m_LastGeneratedPosition.Z - ground.Z;
        int i = 1;
        while (i < count && GetTerrainCoordDepth(pathVertices[i]) - last < 0.5f * m_Terrain.MeshUnitLength) i++;
        if (i >= count) return;
        for (; i <= count - 2 && GetTerrainCoordDepth(pathVertices[i]) <= furthest; i++) SpawnScenery(pathVertices[i], pathVertices[i + 1]);
        m_LastGeneratedPosition = ground with { Z = ground.Z + GetTerrainCoordDepth(pathVertices[i - 1]) };
    }

    public virtual void SpawnScenery(Coord2 pathVertex, Coord2 nextPathVertex)
    {
        float before = VisibilityProbability;
        m_VisibilityRatio = Math.Clamp(m_VisibilityRatio + m_FadeSpeed * Time.Delta, 0, 1);
        float now = VisibilityProbability;
        if (before > 0 && now <= 0) AfterLastVisibleRow(pathVertex, nextPathVertex);
        if (before <= 0 && now > 0) OnFirstVisibleRow(pathVertex, nextPathVertex);
    }

    protected virtual void OnFirstVisibleRow(Coord2 pathVertex, Coord2 nextPathVertex) { }
    protected virtual void AfterLastVisibleRow(Coord2 pathVertex, Coord2 nextPathVertex) { }

    protected virtual PropAssetParameters SetPropAssetParamsForRow(PropAssetParameters defaultParams, Coord2 pathVertex, Coord2 nextPathVertex)
    {
        if (m_PathPositionCoordinates != null && m_PathPositionCoordinates.TryGetValue(pathVertex, out var current)
            && m_PathPositionCoordinates.TryGetValue(nextPathVertex, out var next)) defaultParams.SetReferencePoints(current, next);
        return defaultParams;
    }

    public virtual void ConsolidateScenery()
    {
        m_PathPositionCoordinates = null;
        if (!m_HasSpawnedScenery) return;
        m_HasSpawnedScenery = false;
        foreach (var batch in m_BatchControllers) batch.OnAddComplete();
    }

    public void UpdateBatches()
    {
        foreach (var batch in m_BatchControllers)
        {
            batch.UpdateBatch();
            if (RepoolingLimit is { Exists: true }) batch.CheckBatchLimits(RepoolingLimit);
        }
    }

    protected static FrequencyCalculator CreatePropFrequencyCalculator(TieredOptimizationDictionaries.OptimizedFrequencies dictionary, eDeviceClass deviceClass,
        float probability = DEFAULT_PROP_STARTING_PROBABILITY, int cycles = DEFAULT_PROP_NB_CYCLES_UNTIL_FORCED)
    {
        if (dictionary.Count == 0) return new(probability, cycles);
        var values = dictionary.GetFrequencyValues(deviceClass);
        return new(values.StartingProbability, values.NbCyclesUntilForced);
    }

    protected static float GetOptimizedFloatValue(TieredOptimizationDictionaries.OptimizedFloatValues dictionary, eDeviceClass deviceClass) =>
        dictionary.Count == 0 ? 1 : dictionary.GetFloatValue(deviceClass);
}

/// <summary>Places props on the road's own grid.</summary>
public class PathSceneryManager : SceneryManager
{
    protected PathMeshGenerator m_PathMesh = null!;

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        base.Initialize(terrain, sculptor);
        m_PathMesh = sculptor.PathMesh!;
    }
}
