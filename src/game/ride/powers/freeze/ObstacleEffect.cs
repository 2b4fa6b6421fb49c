namespace Velmora;

/// <summary>The effect that a power-up has applied to an obstacle. The obstacle reports when it is hit and when it is removed.</summary>
public sealed class ObstacleEffect(bool isFragile, Particles? collisionParticles,
    Action<List<Renderer>>? applyEffect, Action? onHit, Action<ObstacleEffect>? onEffectReleased)
{
    readonly bool m_IsFragile = isFragile;
    readonly Particles? m_CollisionParticles = collisionParticles;
    readonly Node? m_ParticleParent = collisionParticles?.Node.Parent;
    readonly Action<List<Renderer>>? m_ApplyEffect = applyEffect;
    readonly Action? m_OnHit = onHit;
    readonly Action<ObstacleEffect>? m_OnEffectReleased = onEffectReleased;
    readonly Dictionary<Renderer, Material?> m_ObstacleMaterials = [];
    readonly List<Renderer> renderers = [];

    /// <summary>True if the horse can run through without losing a heart.</summary>
    public bool IsFragile => m_IsFragile;

    public void Initialize(LethalObstacle obstacle, Node? obstacleParticles)
    {
        if (m_CollisionParticles != null)
        {
            Node particles = m_CollisionParticles.Node;
            particles.SetParent(obstacleParticles?.Parent ?? obstacle.Node, false);
            if (obstacleParticles != null)
                (particles.LocalPosition, particles.LocalRotation) = (obstacleParticles.LocalPosition, obstacleParticles.LocalRotation);
        }
        obstacle.Node.FindAll(renderers, true);
        renderers.RemoveAll(static renderer => renderer is Particles or LightningBolt);
        foreach (Renderer renderer in renderers) m_ObstacleMaterials[renderer] = renderer.SharedMaterial;
        m_ApplyEffect?.Invoke(renderers);
    }

    public void OnHit()
    {
        Obstacle.PlayDebris(m_CollisionParticles);
        m_OnHit?.Invoke();
    }

    public void ReleaseEffect()
    {
        if (m_CollisionParticles != null && m_ParticleParent != null) m_CollisionParticles.Node.SetParent(m_ParticleParent, false);
        foreach (var (renderer, material) in m_ObstacleMaterials)
            if (renderer != null) renderer.SharedMaterial = material;
        m_ObstacleMaterials.Clear();
        renderers.Clear();
        m_OnEffectReleased?.Invoke(this);
    }
}
