using System.Numerics;
using Engine;

namespace Velmora;

/// Stands on the road in the look of its biome.
public class Obstacle : PathItem
{
    [Stored] public Node? m_DesertSkin, m_EverbloomWoodsSkin, m_FlowerFieldsSkin, m_JungleSkin, m_TundraForestSkin;
    [Stored] public Particles? m_OnCollisionSystem;
    [Stored] public Sound? m_OnHitSFX;

    protected ObstacleData? m_Data;

    public ObstacleData Data => m_Data!;
    public void InitializeData(bool forceReload) { }
    public virtual void DestroyObstacle(bool immediate) { }
    public void DestroyObstacle(float delay) { }
}

/// Costs a heart.
public class LethalObstacle : Obstacle
{
    public bool HasEffect => false;
    public bool IsFragile => false;
    public Vector3 PetalOffset => Vector3.Zero;
    public virtual void LoadSkin(Node parent) { }
    public void LoadSkin(eBiomeId biome, Node parent) { }
    public List<MeshRenderer>? GetMeshFilters() => null;
    public void OnHitByEffect(ObstacleEffect effect) { }
    public virtual void GenerateHiddenEmber(Vector3 lookAt) { }
}

/// A gap in the road: who falls in comes back behind it.
public class RespawnObstacle : LethalObstacle
{
    [Stored] public Node? m_RespawnPoint;
    public float RespawnDepth => (m_RespawnPoint.Alive() ?? Node).Position.Z;
    public void SetRespawnPoint(RespawnObstacle obstacle) { }
}

/// Slows the rider.
public class NonLethalObstacle : Obstacle
{
    public NonLethalObstacleAnchorCache.eNonLethalMergeType MergeType { get; protected set; }
    public void SetupNonLethal(eBiomeId biome, NonLethalObstacleAnchorCache.eNonLethalMergeType mergeType) { }
    public virtual void SetAsset(eBiomeId biome) { }
    public List<MeshRenderer> GetCurrentMeshes() => [];
    public void ToggleCurrentMeshFilters(bool toggle) { }
}

/// Tells the ride camera how to look from here on.
public class CameraTriggerObstacle : Obstacle
{
    [Stored] public string m_CameraState = "";
    public string CameraState => m_CameraState;
}

/// Ends the active power-up.
public class KillPowerupObstacle : Obstacle;

public class LethalObstacleSkin : Component
{
    [Stored] public Particles? m_OnCollisionSystem;
    [Stored] public Sound? m_OnHitSFX;
    [Stored] public bool m_GeneratesEmber;
    [Stored] public Vector3 m_EmberOffset, m_PetalOffset;
}

public class NonLethalObstacleAsset : Component
{
    [Stored] public Node? m_AssetAnchor;
    [Stored] public bool m_AngleToPath;
    [Stored] public Particles? m_ParticleSystem;
    [Stored] public Sound? m_OnHitSFX;
    public void Initialize() { }
    public void ToggleCurrentMeshes(bool toggle) { }
    public bool AngleToPath() => m_AngleToPath;
}
