using Vorel.Extensions;
using eNonLethalMergeType = Velmora.NonLethalObstacleAnchorCache.eNonLethalMergeType;

namespace Velmora;

/// <summary>Slows the rider. Drawn as part of a mesh shared with its neighbors, so a hit does not hide it.</summary>
public class NonLethalObstacle : Obstacle
{
    static readonly List<MeshRenderer> none = [];

    [Stored] public MergedMesh? m_CurrentMergedMesh;

    NonLethalObstacleAsset? m_CurrentAsset;

    public eNonLethalMergeType MergeType { get; protected set; }

    public void SetupNonLethal(eBiomeId biome, eNonLethalMergeType mergeType)
    {
        MergeType = mergeType;
        SetAsset(biome);
    }

    public virtual void SetAsset(eBiomeId biome)
    {
        m_CurrentAsset = Node.Find<NonLethalObstacleAsset>(true);
        if (m_CurrentAsset != null && m_CurrentAsset.Name != AssetNameOf(biome))
        {
            DestroyNow(m_CurrentAsset.Node);
            m_CurrentAsset = null;
        }
        if (m_CurrentAsset == null && SkinOf(biome) != null)
        {
            m_CurrentAsset = InstantiateSkin(biome, null).Get<NonLethalObstacleAsset>();
            m_OnCollisionSystem = m_CurrentAsset?.m_ParticleSystem;
        }
        if (m_CurrentAsset == null) return;
        m_CurrentAsset.Initialize();
        m_OnHitSFX = m_CurrentAsset.m_OnHitSFX;
    }

    static string AssetNameOf(eBiomeId biome) => biome.Value.EnumToAssetName();

    public override void OnHit(bool gameOver)
    {
        EnableCollider(false);
        PlayHit(withSound: true);
    }

    public List<MeshRenderer> GetCurrentMeshes() => m_CurrentAsset != null && m_CurrentAsset.Meshes.Count > 0 ? m_CurrentAsset.Meshes : none;
    public void ToggleCurrentMeshFilters(bool visible) => m_CurrentAsset?.ToggleCurrentMeshes(visible);
}

/// <summary>Root component of a non-lethal obstacle's skin, named after its biome.</summary>
public class NonLethalObstacleAsset : Component
{
    const float MinStep = 1e-5f;

    [Stored] public Node? m_AssetAnchor;
    [Stored] public bool m_AngleToPath;
    [Stored] public Particles? m_ParticleSystem;
    [Stored] public Sound? m_OnHitSFX;

    readonly List<MeshRenderer> m_CurrentMeshFilters = [];

    public List<MeshRenderer> Meshes => m_CurrentMeshFilters;

    public void Initialize()
    {
        m_CurrentMeshFilters.Clear();
        if (m_AngleToPath) AngleToPath();
        m_AssetAnchor?.FindAll(m_CurrentMeshFilters, true);
    }

    public void ToggleCurrentMeshes(bool visible)
    {
        foreach (MeshRenderer mesh in m_CurrentMeshFilters) mesh.Node.Active = visible;
    }

    /// <summary>Aligns the skin with the path, from the previous point to the next.</summary>
    public void AngleToPath()
    {
        IReadOnlyList<Vector3> points = FrameUpdateVariables.PathPoints;
        int index = FrameUpdateVariables.FindClosestPathPointIndex(Node.Position);
        if (index < 0) return;
        Vector3 direction = points[Math.Min(index + 1, points.Count - 1)] - points[Math.Max(index - 1, 0)];
        Node.Forward = direction.Length() > MinStep ? direction.Normalized() : Vector3.Zero;
    }
}
