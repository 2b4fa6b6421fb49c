namespace Velmora;

/// <summary>CHARGE: the horse storms ahead, faster than it could ever gallop, and obstacles do not slow it down.</summary>
public class PowerupChargeContext : TimeBasedPowerupContext
{
    public const string CHARGE_SCALE_KEY = "ChargeScale";

    [Stored] public PowerupChargeShield m_Shield = null!;

    public PowerupChargeShield Shield => m_Shield;
    public float TimeToReachFullSpeed => Math.Max(GetFloatProperty("TimeToReachFullSpeed", 2), 0);
    public float MaxSpeedScale => Math.Clamp(GetFloatProperty("MaxSpeedScale", 5), 1, 5);
    public float TimeToSlowDown => Math.Max(GetFloatProperty("TimeToSlowDown", 2), 0);
    public float EndPowerupSpeedRatio => Math.Clamp(GetFloatProperty("EndPowerupSpeedRatio", 0.5f), 0, 1);

    public override void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        base.Initialize(playerContext, characterBehaviour, petalGenerator, emberGenerator, obstacleGenerator);
        m_Shield.Initialize(playerContext);
    }

    public override void StopPowerup()
    {
        m_Shield.FadeOutAndDisable(EndInvincibility);
        base.StopPowerup();
    }

    /// <summary>ratio: 0 is the ride's own top speed, 1 that of the charge.</summary>
    public void ScaleMaxSpeed(float ratio) => m_PlayerContext.SetMaxSpeedScale(CHARGE_SCALE_KEY, 1 + Math.Clamp(ratio, 0, 1) * (MaxSpeedScale - 1));
}
