using System.Globalization;
using Vorel.Audio;
using Vorel.Patterns.Pooling.Generic;

namespace Velmora;

/// <summary>Creates and pools the effects that a power-up applies to obstacles.</summary>
public class PowerupObstacleEffect : Component
{
    const string NORMAL_MATERIAL_PATH = "Materials/PowerupEffects/{0}_Biome_All",
        CUTOUT_MATERIAL_PATH = "Materials/PowerupEffects/{0}_Biome_All_Cutout", CUTOUT = "Cutout";

    [Stored] public bool m_CausesFragility;
    [Stored] public Particles? m_CollisionParticles;
    [Stored] public Sound? m_OnHitSFX;
    [Stored] public string m_EffectMaterialId = "";

    Material? m_ObstacleNormalMaterial, m_ObstacleCutoutMaterial;
    Pool<ObstacleEffect> m_EffectPool = null!;

    protected override void OnCreated()
    {
        m_EffectPool = new(CreateEffect);
        if (m_EffectMaterialId.Length == 0) return;
        m_ObstacleNormalMaterial = Load(NORMAL_MATERIAL_PATH);
        m_ObstacleCutoutMaterial = Load(CUTOUT_MATERIAL_PATH);
    }

    Material? Load(string path) => Resources.Load<Material>(string.Format(CultureInfo.InvariantCulture, path, m_EffectMaterialId)) is { } material
        ? new(material) : null;

    public ObstacleEffect GetEffect() => m_EffectPool.Get();

    ObstacleEffect CreateEffect()
    {
        Particles? particles = null;
        if (m_CollisionParticles != null)
        {
            Node copy = Copy(m_CollisionParticles.Node, m_CollisionParticles.Node.Parent);
            copy.Name = m_CollisionParticles.Name;
            particles = copy.Get<Particles>();
        }
        return new(m_CausesFragility, particles, ApplyEffect, OnHit, m_EffectPool.Release);
    }

    void ApplyEffect(List<Renderer> renderers)
    {
        if (m_ObstacleNormalMaterial is not { Exists: true } || m_ObstacleCutoutMaterial is not { Exists: true }) return;
        foreach (Renderer renderer in renderers)
            renderer.SharedMaterial = renderer.SharedMaterial?.Shader.Name.Contains(CUTOUT) == true ? m_ObstacleCutoutMaterial : m_ObstacleNormalMaterial;
    }

    void OnHit()
    {
        if (m_OnHitSFX != null) AudioManager.Current?.PlaySFX(m_OnHitSFX);
    }

    protected override void OnDestroyed()
    {
        Destroy(m_ObstacleNormalMaterial);
        Destroy(m_ObstacleCutoutMaterial);
    }
}
