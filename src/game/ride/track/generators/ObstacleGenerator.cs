using Vorel.Extensions;

namespace Velmora;

/// <summary>Places lethal obstacles and triggers.</summary>
public class ObstacleGenerator : PathItemGenerator
{
    const string CACHED_MESH_NAME_PREFIX = "Cached_", CACHED_MESH_NAME_FORMAT = "Cached_{0}";
    const float HalfRow = SegmentSequencerContext.PATH_ITEM_SEPARATION / 2;

    /// <summary>A gap that spans several rows of a lane. Wherever the rider falls in, it respawns beyond the last row.</summary>
    sealed class RespawnObstacleCache(RespawnObstacle first)
    {
        readonly List<RespawnObstacle> m_SequencedObstacles = [first];

        public RespawnObstacle? FurthestRespawnObstacle => m_SequencedObstacles.Count > 0 ? m_SequencedObstacles[^1] : null;

        public bool AddObstacle(RespawnObstacle obstacle)
        {
            if (m_SequencedObstacles.Count > 0 && m_SequencedObstacles[0].Data.ObstacleId != obstacle.Data.ObstacleId) return false;
            m_SequencedObstacles.Add(obstacle);
            for (int i = 0; i < m_SequencedObstacles.Count - 1; i++) m_SequencedObstacles[i].SetRespawnPoint(obstacle);
            return true;
        }
    }

    readonly Dictionary<string, Mesh> m_SharedMeshes = [];
    readonly Dictionary<int, RespawnObstacleCache> m_ChasmCache = [];
    readonly List<int> cacheEntriesToRemove = [];

    public void Initialize(IReadOnlyList<string> validObstacleIds)
    {
        foreach (string id in validObstacleIds)
            if (id.EnumToAssetName() is { } name && name != NonLethalObstacleGenerator.NON_LETHAL_OBSTACLE_KEY) PrePool(name, 2);
    }

    public void SpawnObstacle(Vector3 position, Vector3 direction, IReadOnlyList<ObstacleAnchorCache> obstacleAnchors, float[] laneHeightOffsets)
    {
        cacheEntriesToRemove.Clear();
        foreach (int lane in m_ChasmCache.Keys) cacheEntriesToRemove.Add(lane);
        for (int i = 0; i < obstacleAnchors.Count; i++)
        {
            ObstacleAnchorCache anchor = obstacleAnchors[i];
            if (FetchPathItem(anchor.ObstacleId.EnumToAssetName()) is not Obstacle obstacle) continue;
            Vector3 point = position;
            if (obstacle.Data.NbRows % 2 == 0) point.Z += HalfRow;               // between its two middle rows
            obstacle.Reposition(point, direction, GetItemOffset(anchor.LaneIndex, anchor.HeightOffset, laneHeightOffsets));
            if (obstacle is RespawnObstacle chasm) AddToChasmCache(anchor.LaneIndexFloored, chasm);
        }
        foreach (int lane in cacheEntriesToRemove) m_ChasmCache.Remove(lane);
        cacheEntriesToRemove.Clear();
    }

    void AddToChasmCache(int lane, RespawnObstacle chasm)
    {
        cacheEntriesToRemove.Remove(lane);
        if (!m_ChasmCache.TryGetValue(lane, out RespawnObstacleCache? cache) || !cache.AddObstacle(chasm)) m_ChasmCache[lane] = new(chasm);
    }

    /// <summary>Destroys the lethal obstacles up to a point on the path, except for gaps.</summary>
    public void ClearObstaclesUpTo(Vector3 pathPoint)
    {
        float maxDistanceSquared = pathPoint.LengthSquared();
        foreach (var items in AllInUse)
            for (int i = items.Count - 1; i >= 0; i--)
                if (items[i] is LethalObstacle { IsColliderEnabled: true } obstacle and not RespawnObstacle
                    && obstacle.Node.Position.LengthSquared() <= maxDistanceSquared)
                    obstacle.DestroyObstacle(false);
    }

    public override PathItem? LoadItem(string itemKey)
    {
        PathItem? item = base.LoadItem(itemKey);
        if ((item as LethalObstacle)?.GetMeshFilters() is { } meshes)
            foreach (MeshRenderer mesh in meshes) AssignSharedMesh(mesh);
        return item;
    }

    // All copies of a skin share one mesh.
    void AssignSharedMesh(MeshRenderer part)
    {
        if (part.Mesh is not { } mesh || mesh.Name.Contains(CACHED_MESH_NAME_PREFIX)) return;
        if (!m_SharedMeshes.TryGetValue(mesh.Name, out Mesh? shared))
        {
            shared = Copy(mesh);
            shared.Name = string.Format(CACHED_MESH_NAME_FORMAT, mesh.Name);
            SetVertexColours(part.Node, shared);
            m_SharedMeshes.Add(mesh.Name, shared);
        }
        part.Mesh = shared;
    }

    /// <summary>Writes the relative height of each vertex into the red channel: 0 at the bottom, 1 at the top.</summary>
    public static void SetVertexColours(Node? meshAnchor, Mesh mesh)
    {
        float[] heights = Array.ConvertAll(mesh.Positions, point => meshAnchor?.ToWorld(point).Y ?? point.Y);
        if (heights.Length == 0) return;
        float low = heights.Min(), high = heights.Max();
        mesh.Colors = Array.ConvertAll(heights, height =>
        {
            float t = high > low ? (height - low) / (high - low) : 1;
            return (Color32)new Color(t * (2 - t), 1, 1, 1);
        });
        mesh.MarkDirty(MeshAttributes.Colors);
    }

    public override void DestroyAllItems()
    {
        base.DestroyAllItems();
        m_ChasmCache.Clear();
        foreach (Mesh mesh in m_SharedMeshes.Values) Destroy(mesh);
        m_SharedMeshes.Clear();
    }
}
