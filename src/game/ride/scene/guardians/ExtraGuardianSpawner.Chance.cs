using Engine;

namespace Velmora;

/// Whether companions join in the next side view.
public partial class ExtraGuardianSpawner : Component
{
    internal bool m_CanSpawn = true;
    internal int m_CurrentExtraGuardianAttempt, m_ExtraGuardianFrequency;

    public bool WillSpawnOnNext => m_CanSpawn
        && (m_ExtraGuardianFrequency == 0 ? m_CurrentExtraGuardianAttempt == 0 : m_CurrentExtraGuardianAttempt % m_ExtraGuardianFrequency == 0);
}
