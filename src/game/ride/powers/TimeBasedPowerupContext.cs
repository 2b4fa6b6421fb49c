using System.Collections;

namespace Velmora;

/// <summary>A power that lasts for some seconds, longer with the right armor.</summary>
public abstract class TimeBasedPowerupContext : PowerupContext
{
    const string DURATION_KEY = "Duration", DURATION_ENHANCEMENTS_KEY = "PowerupEnhancementDurations";
    const float MaxDuration = 120;

    [Stored] public float m_DefaultPowerupDuration = 10;

    float m_DurationEnhancement, m_PowerupTimeLeft;

    public override float EnhancementMultiplier => m_DurationEnhancement;
    public override float DurationMultiplier =>
        PowerupDuration - m_DurationEnhancement is > 0 and var baseDuration ? MathF.Round(PowerupDuration / baseDuration, 1) : 1;
    public float PowerupDuration => Math.Clamp(GetFloatProperty(DURATION_KEY, m_DefaultPowerupDuration), 0, MaxDuration) + m_DurationEnhancement;
    public float PowerupTimeLeft { get => m_PowerupTimeLeft; set => m_PowerupTimeLeft = value; }

    public override void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        base.Initialize(playerContext, characterBehaviour, petalGenerator, emberGenerator, obstacleGenerator);
        m_DurationEnhancement = 0;
        if (GenericFunctions.GetConfigurationArrayList(DURATION_ENHANCEMENTS_KEY, null) is not { Count: > 0 } extraTimes) return;
        int pieces = playerContext.RideDefinition.CharacterData.Enhancements.Count(it => it == eArmourId.eEnhancement.POWERUP);
        if (pieces > 0) m_DurationEnhancement = GetExtraTime(extraTimes, pieces);
    }

    // Uses the last entry if the list is shorter than the number of armor pieces.
    static float GetExtraTime(ArrayList extraTimes, int pieces) =>
        DataParser.TryParseFloat(extraTimes[Math.Min(pieces, extraTimes.Count) - 1]?.ToString() ?? "", out float seconds) ? Math.Clamp(seconds, 0, MaxDuration) : 0;

    public override float GetRatio() => GetRatio(m_PowerupTimeLeft, PowerupDuration);

    /// <summary>Subtracts one frame from the time left.</summary>
    public void CountDown()
    {
        m_PowerupTimeLeft -= Time.Delta;
        RefreshPowerUpDisplay(GetRatio());
    }

    public override void StopPowerup()
    {
        m_PowerupTimeLeft = 0;
        base.StopPowerup();
    }
}

public class TimeBasedPowerupBeginState : PowerupBeginState
{
    public override void OnBegin()
    {
        base.OnBegin();
        if (Power is TimeBasedPowerupContext power) power.PowerupTimeLeft = power.PowerupDuration;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        IsDone = true;
    }
}

public class TimeBasedPowerupLoopState : PowerupLoopState
{
    public override void OnBegin()
    {
        base.OnBegin();
        Power.PlayLoopingSFX();                            // unless it is already playing: some powers start it as soon as the item is collected
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (Power is not TimeBasedPowerupContext power) return;
        power.CountDown();
        if (power.PowerupTimeLeft <= 0) IsDone = true;
    }
}
