namespace Velmora;

/// <summary>SHIELD: nothing costs a heart while it is up.</summary>
public class PowerupShieldContext : TimeBasedPowerupContext
{
    public const float FADE_TIME = 0.4f;

    [Stored] public PowerupShield m_Shield = null!;

    public PowerupShield Shield => m_Shield;

    public override void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        base.Initialize(playerContext, characterBehaviour, petalGenerator, emberGenerator, obstacleGenerator);
        m_Shield.Initialize(playerContext);
    }

    public override void StartPowerup()
    {
        base.StartPowerup();
        PlayLoopingSFX();
        m_Shield.StopFading();
        m_Shield.Activate();
        m_PlayerContext.ToggleInvincibility(true);
    }
}

public class PowerupShieldLoopState : TimeBasedPowerupLoopState
{
    public override void UpdateState()
    {
        base.UpdateState();
        var power = (PowerupShieldContext)Power;
        power.Shield.UpdateShield();
        if (power.PowerupTimeLeft <= PowerupShieldContext.FADE_TIME && !power.Shield.IsFading)
            power.Shield.FadeOutAndDisable(power.EndInvincibility);
    }
}

public class PowerupShieldEndState : PowerupEndState
{
    public override void OnBegin()
    {
        var power = (PowerupShieldContext)Power;
        power.EndInvincibility();
        power.Shield.StopFading();
        power.Shield.Disable();
        base.OnBegin();
    }
}
