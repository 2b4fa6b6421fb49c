using Engine;
using Vorel.Configurations;

namespace Velmora;

/// The bonus of the first ride.
public static partial class PayoffController
{
    static int m_FtuxRunBonusAmount;
    static PayoffController() => Statics.OnReset(() => m_FtuxRunBonusAmount = 0);

    /// What the end of the first ride shows.
    public static int FtuxRunBonusAmount => m_FtuxRunBonusAmount;

    /// Fills the embers up to a fixed amount; who found more gets the usual bonus.
    public static int FtuxRunCompleteBonusAmount(int currentEmbersBeingAdded)
    {
        m_FtuxRunBonusAmount = ConfigurationManager.Instance.GetIntValue("FTUXRunEmberTallyAmount", 245) - currentEmbersBeingAdded;
        if (m_FtuxRunBonusAmount < 1) m_FtuxRunBonusAmount = ConfigurationManager.Instance.GetIntValue("RunCompleteBonus", 50);
        return m_FtuxRunBonusAmount;
    }
}
