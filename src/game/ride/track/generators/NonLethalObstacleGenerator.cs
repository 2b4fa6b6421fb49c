using Vorel.Extensions;
using eNonLethalMergeType = Velmora.NonLethalObstacleAnchorCache.eNonLethalMergeType;

namespace Velmora;

/// <summary>Places bushes. Each one is an invisible item with a collider; consecutive bushes in a lane are drawn as one merged mesh.</summary>
public class NonLethalObstacleGenerator : PathItemGenerator
{
    public const string NON_LETHAL_OBSTACLE_KEY = "NonLethal";

    [Stored] public int m_MaxNonLethalObstaclesBeforeMerge = 10, m_PoolStartAmount = 10;
    [Stored] public float m_DespawnDistance;
    [Stored] public WeatherRendererCollection? m_ObstacleRendererCollection;

    sealed class Lane
    {
        public readonly List<(Mesh mesh, Matrix4x4 transform, Vector2 uvOffset)> Parts = [];
        public bool NeedsMerge;
    }

    readonly Dictionary<float, Lane> lanes = [];
    readonly List<Lane> laneOrder = [];
    readonly List<NonLethalMergedMesh> m_MergedMeshesInUse = [], m_MergedMeshesInPool = [];
    eBiomeId m_BiomeId = eBiomeId.DESERT;
    NonLethalObstacle? m_BaseObstacle;                // template whose skins are copied into the merged meshes
    MeshRenderer? m_BaseRenderer;

    public void Initialize(eBiomeId biomeId)
    {
        m_BiomeId = biomeId;
        PrePool(NON_LETHAL_OBSTACLE_KEY, 1);
        if (m_BaseObstacle == null) m_BaseObstacle = FetchPathItem(NON_LETHAL_OBSTACLE_KEY) as NonLethalObstacle;
        if (m_BaseObstacle != null && m_BaseObstacle.Data.IsInBiome(biomeId))
        {
            m_BaseObstacle.SetupNonLethal(biomeId, eNonLethalMergeType.SINGLE);
            m_BaseRenderer = m_BaseObstacle.Node.Find<MeshRenderer>(true);
            foreach (NonLethalMergedMesh mesh in m_MergedMeshesInPool) mesh.SetMaterial(m_BaseRenderer?.SharedMaterial);
            m_BaseObstacle.ToggleCurrentMeshFilters(false);
            m_BaseObstacle.Node.Active = false;
        }
        if (m_MergedMeshesInPool.Count < m_PoolStartAmount) CreateMergedMeshes(m_PoolStartAmount);
    }

    void CreateMergedMeshes(int amount)
    {
        for (int i = 0; i < amount; i++)
        {
            var node = new Node("MergedMesh", m_ItemAnchor) { Position = Vector3.Zero };
            var mesh = node.Add<NonLethalMergedMesh>();
            mesh.Initialize(m_DespawnDistance, OnMergedMeshReachedDespawn);
            node.Active = false;
            if (m_BaseRenderer != null) mesh.SetMaterial(m_BaseRenderer.SharedMaterial);
            m_MergedMeshesInPool.Add(mesh);
        }
        m_ObstacleRendererCollection?.UpdateMaterialsList();
    }

    /// <summary>Each bush needs the biome's skin for its leaves and its rustling, though only the merged mesh is drawn.</summary>
    public override PathItem? LoadItem(string itemKey)
    {
        PathItem? item = base.LoadItem(itemKey);
        if (item is NonLethalObstacle bush)
        {
            bush.SetupNonLethal(m_BiomeId, eNonLethalMergeType.SINGLE);
            bush.ToggleCurrentMeshFilters(false);
        }
        return item;
    }

    /// <summary>Skips the template: it is not an item that the rider leaves behind.</summary>
    public override void UpdatePathItem(PathItem? pathItem)
    {
        if (pathItem != m_BaseObstacle) base.UpdatePathItem(pathItem);
    }

    public void SpawnObstacle(Vector3 position, Vector3 direction, IReadOnlyList<NonLethalObstacleAnchorCache> obstacleAnchors, float[] laneHeightOffsets)
    {
        if (obstacleAnchors.Count == 0) return;
        if (m_BaseObstacle != null)
        {
            m_BaseObstacle.Node.Active = true;
            m_BaseObstacle.EnableCollider(false);
        }
        for (int i = 0; i < obstacleAnchors.Count; i++)
        {
            NonLethalObstacleAnchorCache anchor = obstacleAnchors[i];
            if (m_BaseObstacle == null || FetchPathItem(anchor.ObstacleId.EnumToAssetName()) is not { } obstacle) continue;
            Vector3 laneOffset = GetItemOffset(anchor.LaneIndex, 0, laneHeightOffsets);
            m_BaseObstacle.Reposition(position, direction, laneOffset);
            obstacle.Reposition(position, direction, laneOffset);
            AddToLane(GetOrAddLane(anchor.LaneIndex), anchor.NonLethalMergeType);
        }
        foreach (Lane lane in laneOrder)
            if (lane.NeedsMerge) Merge(lane);
        if (m_BaseObstacle != null) m_BaseObstacle.Node.Active = false;
    }

    Lane GetOrAddLane(float laneIndex)
    {
        if (!lanes.TryGetValue(laneIndex, out Lane? lane)) laneOrder.Add(lanes[laneIndex] = lane = new());
        return lane;
    }

    void AddToLane(Lane lane, eNonLethalMergeType mergeType)
    {
        if (lane.Parts.Count > m_MaxNonLethalObstaclesBeforeMerge) mergeType = eNonLethalMergeType.TOP;
        m_BaseObstacle!.SetupNonLethal(m_BiomeId, mergeType);
        lane.NeedsMerge |= mergeType is eNonLethalMergeType.SINGLE or eNonLethalMergeType.TOP;
        foreach (MeshRenderer part in m_BaseObstacle.GetCurrentMeshes())
            if (part.Mesh is { } mesh) lane.Parts.Add((mesh, part.Node.ToWorldMatrix, default));
        m_BaseObstacle.ToggleCurrentMeshFilters(false);
    }

    void Merge(Lane lane)
    {
        if (lane.Parts.Count > 0)
        {
            NonLethalMergedMesh merged = GetMergedMesh();
            merged.Node.Position = Vector3.Zero;
            merged.Mesh!.Merge(lane.Parts);
            m_MergedMeshesInUse.Add(merged);
        }
        lane.Parts.Clear();
        lane.NeedsMerge = false;
    }

    NonLethalMergedMesh GetMergedMesh()
    {
        if (m_MergedMeshesInPool.Count == 0) CreateMergedMeshes(Math.Max(m_MergedMeshesInUse.Count, 1));
        NonLethalMergedMesh merged = m_MergedMeshesInPool[0];
        m_MergedMeshesInPool.RemoveAt(0);
        merged.SetDespawn(m_DespawnDistance, OnMergedMeshReachedDespawn);
        merged.Node.Active = true;
        return merged;
    }

    /// <summary>Merges what is left: bushes that continue on the next stretch of path would stay invisible until then.</summary>
    public override void OnPathItemGenerationDone()
    {
        foreach (Lane lane in laneOrder) Merge(lane);
    }

    public void OnMergedMeshReachedDespawn(NonLethalMergedMesh mergedMesh) => ReleaseMergedMesh(mergedMesh);

    void ReleaseMergedMesh(NonLethalMergedMesh merged)
    {
        merged.Reset();
        merged.Node.Active = false;
        m_MergedMeshesInUse.Remove(merged);
        m_MergedMeshesInPool.Add(merged);
    }

    public override void ClearAllItems()
    {
        base.ClearAllItems();
        m_BaseObstacle = null;
        m_BaseRenderer = null;
        lanes.Clear();
        laneOrder.Clear();
        for (int i = m_MergedMeshesInUse.Count - 1; i >= 0; i--) ReleaseMergedMesh(m_MergedMeshesInUse[i]);
    }

    public override void Clean()
    {
        base.Clean();
        foreach (NonLethalMergedMesh merged in m_MergedMeshesInPool)
        {
            if (merged == null) continue;
            merged.Clean();
            Destroy(merged.Node);
        }
        m_MergedMeshesInPool.Clear();
    }
}

/// <summary>The merged mesh of consecutive bushes in a lane. Returns to its pool once the rider has passed it.</summary>
public class NonLethalMergedMesh : MergedMesh
{
    Action<NonLethalMergedMesh>? m_OnReachedDespawn;
    float m_DespawnDistance;

    public void Initialize(float despawnDistance, Action<NonLethalMergedMesh> onReachedDespawn)
    {
        Initialize();
        SetDespawn(despawnDistance, onReachedDespawn);
    }

    public void SetDespawn(float despawnDistance, Action<NonLethalMergedMesh> onReachedDespawn) =>
        (m_DespawnDistance, m_OnReachedDespawn) = (despawnDistance, onReachedDespawn);

    protected override void OnLateFrame()
    {
        if (m_OnReachedDespawn is null || m_MeshRenderer == null) return;
        if (FrameUpdateVariables.CenteredPosition.Z <= m_MeshRenderer.Bounds.Max.Z + m_DespawnDistance) return;
        Action<NonLethalMergedMesh> onReached = m_OnReachedDespawn;
        m_OnReachedDespawn = null;
        onReached(this);
    }

    public override void Clean()
    {
        base.Clean();
        m_OnReachedDespawn = null;
    }
}
