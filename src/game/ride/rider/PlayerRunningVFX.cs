using Vorel.Types;

namespace Velmora;

/// <summary>Dust under the hooves, emitted by distance covered.</summary>
[Requires(typeof(Particles))]
public sealed class PlayerRunningVFX : Component
{
    [Stored] public float m_EmissionDistanceSqr = 1;
    [Stored] public MinMaxInt m_BurstRange;

    Particles? m_ParticleSystem;
    float m_DistanceCoveredSqr;

    public void Burst(float deltaDisplacementSqr)
    {
        m_DistanceCoveredSqr += deltaDisplacementSqr;
        if (m_DistanceCoveredSqr < m_EmissionDistanceSqr) return;
        m_DistanceCoveredSqr = 0;
        (m_ParticleSystem ??= Node.Get<Particles>())?.Emit(m_BurstRange.GetRandomValue());
    }
}
