using Vorel.Types;

namespace Velmora;

/// <summary>Short grass on the road itself, between the lanes' tracks.</summary>
public sealed class FlowerFieldPathGrass : PathSceneryManager
{
    [Stored] public PropAssetParameters m_GrassParameters;
    [Stored] public bool m_SpawnGrass = true;

    ExtendedMeshGenerator.sSpawnArea m_SpawnArea;

    public MinMaxInt OffsetRangeForShortGrass { get; private set; }

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        if (!m_SpawnGrass) return;
        base.Initialize(terrain, sculptor);
        m_SpawnArea.Initialize();
        m_GrassParameters.Initialize();
        OffsetRangeForShortGrass = new((int)MathF.Floor(m_GrassParameters.MinOffset.Distance / terrain.MeshUnitLength),
            (int)MathF.Floor(m_GrassParameters.MaxOffset.Distance / terrain.MeshUnitLength));
    }

    public override void SpawnScenery(Coord2 pathVertex, Coord2 nextPathVertex)
    {
        base.SpawnScenery(pathVertex, nextPathVertex);
        var parameters = SetPropAssetParamsForRow(m_GrassParameters, pathVertex, nextPathVertex);
        if (m_PathPositionCoordinates == null || !m_PathPositionCoordinates.TryGetValue(pathVertex, out var point)) return;
        foreach (int column in PathMeshGenerator.COLS_FOR_SPAWN)
        {
            AssignPropToPosition(parameters, new(column, point.PathMeshRow), "");
            m_HasSpawnedScenery = true;
        }
    }

    public void AssignPropToPosition(PropAssetParameters propAssetParams, Coord2 vertexCoord, string propId)
    {
        if (FetchProp(propId) is not { } prop) return;
        m_PathMesh.SetSpawnArea(ref m_SpawnArea, vertexCoord);
        PlaceProps(prop, propAssetParams, m_SpawnArea);
    }

    public override void LowEndOptimization()
    {
        base.LowEndOptimization();
        m_SpawnGrass = false;
    }

    public override void LowEndAndroidOptimization() => LowEndOptimization();
}
