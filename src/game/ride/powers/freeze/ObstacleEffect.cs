namespace Velmora;

/// <summary>What a power-up has laid over an obstacle. The obstacle tells it when it is hit and when it leaves play.</summary>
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
    readonly List<Renderer> covered = [];

    /// <summary>The horse runs through without losing a heart.</summary>
    public bool IsFragile => m_IsFragile;

    public void Initialize(LethalObstacle obstacle, Node? comparableParticles)
    {
        if (m_CollisionParticles != null)
        {
            Node particles = m_CollisionParticles.Node;
            particles.SetParent(comparableParticles?.Parent ?? obstacle.Node, false);
            if (comparableParticles != null)
                (particles.LocalPosition, particles.LocalRotation) = (comparableParticles.LocalPosition, comparableParticles.LocalRotation);
        }
        obstacle.Node.All(covered, true);
        covered.RemoveAll(static renderer => renderer is Particles);
        foreach (Renderer renderer in covered) m_ObstacleMaterials[renderer] = renderer.SharedMaterial;
        m_ApplyEffect?.Invoke(covered);
    }

    public void OnHit()
    {
        m_CollisionParticles?.Play();
        m_OnHit?.Invoke();
    }

    public void ReleaseEffect()
    {
        if (m_CollisionParticles != null && m_ParticleParent != null) m_CollisionParticles.Node.SetParent(m_ParticleParent, false);
        foreach (var (renderer, material) in m_ObstacleMaterials)
            if (renderer != null) renderer.SharedMaterial = material;
        m_ObstacleMaterials.Clear();
        covered.Clear();
        m_OnEffectReleased?.Invoke(this);
    }
}
