using System.Numerics;
using Engine;

namespace Velmora;

public class ObstacleGenerator : PathItemGenerator
{
    public void Initialize(IReadOnlyList<string> validObstacleIds) { }
    public void SpawnObstacle(Vector3 position, Vector3 lookAt, IReadOnlyList<ObstacleAnchorCache> obstacleAnchors, float[] laneHeightOffsets) { }
}

public class NonLethalObstacleGenerator : PathItemGenerator
{
    [Stored] public int m_MaxNonLethalObstaclesBeforeMerge = 10, m_PoolStartAmount = 10;
    [Stored] public float m_DespawnDistance;
    [Stored] public WeatherRendererCollection? m_ObstacleRendererCollection;
    public void Initialize(eBiomeId biomeId) { }
    public void SpawnObstacle(Vector3 position, Vector3 lookAt, IReadOnlyList<NonLethalObstacleAnchorCache> obstacleAnchors, float[] laneHeightOffsets) { }
}
