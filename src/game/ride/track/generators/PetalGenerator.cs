using eType = Velmora.SegmentLaneCell.eType;

namespace Velmora;

/// <summary>Places petals: those in segments and those spawned by power-ups.</summary>
public class PetalGenerator : PathItemGenerator
{
    const int PoolSize = 20;
    const float RowLength = SegmentSequencerContext.PATH_ITEM_SEPARATION;

    public static readonly IReadOnlyList<eType> INDIVIDUAL_PETAL_TYPES =
        [eType.PETAL_INDIVIDUAL, eType.PETAL_PATH_BOUNDS, eType.PETAL_PATH_SEPARATOR, eType.PETAL_PATH_ARC];

    [Stored] public DictionaryOfTypeToPaths m_PetalTypeToPath = [];
    [Stored] public eType m_DefaultPetalPathType = eType.PETAL_INDIVIDUAL;

    public List<string> AllPetalPaths => [.. m_PetalTypeToPath.Values.SelectMany(paths => paths)];

    public void Initialize() => PrePool(AllPetalPaths, PoolSize);

    public override void UpdatePathItem(PathItem? pathItem)
    {
        base.UpdatePathItem(pathItem);
        (pathItem as Petal)?.PetalLeafsIdleUpdate();
    }

    public static eType GetPetalType(eType cellType) => INDIVIDUAL_PETAL_TYPES.Contains(cellType) ? eType.PETAL_INDIVIDUAL : cellType;

    /// <summary>Types without a petal of their own use the default one.</summary>
    public Petal? GetPetalFromCellType(eType petalType)
    {
        if (!m_PetalTypeToPath.TryGetValue(petalType, out List<string>? paths) || paths.Count == 0)
            m_PetalTypeToPath.TryGetValue(m_DefaultPetalPathType, out paths);
        return paths is { Count: > 0 } ? FetchPathItem(paths[Rng.Range(0, paths.Count)]) as Petal : null;
    }

    Petal? FetchPetal(eType type)
    {
        Petal? petal = GetPetalFromCellType(type);
        petal?.Initialize(type);
        return petal;
    }

    public void SpawnPetal(Vector3 position, Vector3 direction, IReadOnlyList<PetalCellCache> petals, float[] laneHeightOffsets)
    {
        for (int i = 0; i < petals.Count; i++)
            FetchPetal(GetPetalType(petals[i].Cell.CellType))?.Reposition(position,
                direction, GetItemOffset(petals[i].LaneIndex, petals[i].HeightOffset, laneHeightOffsets));
    }

    public void SpawnPetal(Vector3 position, eType petalType) => FetchPetal(GetPetalType(petalType))?.Reposition(position, Vector3.Zero);

    public void SpawnPetalRow(Vector3 position, float[] laneHeights, eType petalType)
    {
        for (int lane = 0; lane < Segment.LaneCount; lane++)
        {
            if (FetchPetal(GetPetalType(petalType)) is not { } petal) continue;
            petal.Reposition(position, Vector3.Zero, GetItemOffset(lane, 0, laneHeights));
            petal.PlayParticleBurst();
        }
    }

    /// <summary>Spawns one petal for every cell that the obstacle covers.</summary>
    public void SpawnReplacePetal(LethalObstacle obstacle, eType petalType)
    {
        eType type = GetPetalType(petalType);
        int rows = obstacle.Data.NbRows, lanes = obstacle.Data.NbLanes, center = (int)MathF.Floor(lanes * 0.5f);
        for (int row = 0; row < rows; row++)
            for (int lane = 0; lane < lanes; lane++)
            {
                if (FetchPetal(type) is not { } petal) continue;
                Vector3 position = obstacle.Node.Position + new Vector3(0, 0, (row - (rows - 1) * 0.5f) * RowLength);
                if (lane == center) position += obstacle.PetalOffset;
                petal.Node.Position = position;
                petal.Node.Rotation = obstacle.Node.Rotation;
                petal.Reposition(new Vector3(obstacle.LaneOffset + (lane - (lanes - 1) * 0.5f) * PathMeshGenerator.LANE_TO_LANE_DISTANCE,
                    obstacle.ItemTransform.LocalPosition.Y, 0));
                petal.AddPetalsToList();
                petal.PlayParticleBurst();
            }
    }
}
