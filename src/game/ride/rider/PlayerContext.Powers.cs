using TrophySystem;
using Velmora.Analytics;
using Vorel.Extensions;
using Vorel.Patterns.GameEvents;
using Vorel.ResourceLoader;

namespace Velmora;

/// <summary>The power that the horse brings. The ride also works without one; IsPowerupActive is then always true.</summary>
public sealed partial class PlayerContext
{
    PowerupContext? m_PowerupContext;

    public PowerupContext? PowerupContext => m_PowerupContext;
    public bool IsPowerupActive => m_PowerupContext == null || m_PowerupContext.CurrentState is { StateId: not "NOPOWERUP_STATE" };

    void BindPowerup(InGameCharacterBehaviour horse)
    {
        string problem;
        if (horse.Node.Find<Loader>(true) is not { } loader) problem = "have a Loader!?!?!?\nNo loader, no powerup context, no powerup!!!";
        else if (!loader.HasValues()) problem = "have anything in its loader!?!?!?\nNo powerup context, no powerup!!!";
        else
        {
            Node? powerNode = loader.LoadAndAssignAssetAsChildren(loader.GetFirstKey(), Node.Parent ?? Node);
            m_PowerupContext = powerNode?.Find<PowerupContext>(true);
            if (m_PowerupContext != null)
            {
                m_PowerupContext.Initialize(this, horse, m_PetalGenerator, m_EmberGenerator, m_ObstacleGenerator);
                return;
            }
            problem = "have a powerup context in its loader!?!?!?\nNo powerup context, no powerup!!!";
        }
        foreach (string line in $"This character [{m_RideDefinition.CharacterId.Value}] does not {problem}".Split('\n')) Log.Warning(line);
        m_PowerupUI.Node.Active = false;
    }

    void OnPowerupItemHit(PowerupItem item)
    {
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.POWERUP, m_RideDefinition.CharacterId);
        m_PowerupUI.OnPowerupItemHit(item);
        if (m_PowerupContext != null)
        {
            m_PowerupContext.StartPowerup();
            Telemetry.SpecialPower_Activated(m_RideDefinition.CharacterId.Value.EnumToAssetName());
            return;
        }
        Log.Warning($"This character [{m_RideDefinition.CharacterId.Value}] does not have a powerup context!?!?!?");
        Log.Warning("No powerup context, no powerup!!!");
    }

    public void TriggerPowerup()
    {
        m_PowerupUI.OnPowerupItemHit(null);
        m_PowerupContext?.StartPowerup();
    }
}
