// States of a charge: speeding up, holding the speed and slowing down.
using System.Collections;

namespace Velmora;

/// <summary>Accelerates to full gallop first, then beyond.</summary>
public class PowerupChargeBeginState : TimeBasedPowerupBeginState
{
    float m_TimerSinceStateStart, m_TimeToAccelerate = 1, m_TimeToChargeSpeed = 1, m_StartSpeedRatio;

    PowerupChargeContext Charge => (PowerupChargeContext)Power;

    public override void OnBegin()
    {
        base.OnBegin();
        PlayerContext rider = Power.PlayerContext;
        Charge.Shield.StopFading();
        Charge.Shield.Activate();
        rider.ToggleInvincibility(true);
        m_TimerSinceStateStart = 0;
        m_StartSpeedRatio = rider.CurrentSpeedRatio;
        float time = Charge.TimeToReachFullSpeed, half = time / 2;
        m_TimeToAccelerate = half * (1 - m_StartSpeedRatio);
        m_TimeToChargeSpeed = half * m_StartSpeedRatio + (time - half);
        Power.PlayLoopingSFX();
        if (!rider.IsInHillSlide) rider.SetCurrentState(ePlayerStateId.CONTROLLED_SPEED_STATE);
    }

    public override void UpdateState()
    {
        float time = Charge.TimeToReachFullSpeed;
        m_TimerSinceStateStart += Time.Delta;
        if (m_TimerSinceStateStart < time) Charge.CountDown();
        if (m_TimerSinceStateStart >= time || Charge.PowerupTimeLeft <= 0) IsDone = true;

        if (m_TimerSinceStateStart <= m_TimeToAccelerate)
            Power.PlayerContext.CurrentSpeedRatio = Maths.Lerp(m_StartSpeedRatio, 1, m_TimerSinceStateStart / m_TimeToAccelerate);
        else if (time > 0)
        {
            Charge.ScaleMaxSpeed((m_TimerSinceStateStart - m_TimeToAccelerate) / m_TimeToChargeSpeed);
            Power.PlayerContext.CurrentSpeedRatio = 1;
        }
        Charge.Shield.UpdateShield(time > 0 ? m_TimerSinceStateStart / time : 1);
    }

    public override void OnEnd()
    {
        base.OnEnd();
        Charge.ScaleMaxSpeed(1);
    }
}

public class PowerupChargeLoopState : TimeBasedPowerupLoopState
{
    PowerupChargeContext Charge => (PowerupChargeContext)Power;

    public override void OnBegin()
    {
        base.OnBegin();
        Charge.Shield.OnEnteringMaxChargeSpeed();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        Charge.Shield.UpdateShield();
        if (Charge.PowerupTimeLeft <= Charge.TimeToSlowDown) IsDone = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        Charge.Shield.OnExitingMaxChargeSpeed();
    }
}

/// <summary>Slows down and hands the speed back to the rider.</summary>
public class PowerupChargeEndState : PowerupEndState
{
    const float FAILED_RUN_DELAY = 1;

    float m_TimerSinceStateStart, m_EndSpeedRatio;
    bool hasFallen;                                       // then the horse starts again from a standstill

    PowerupChargeContext Charge => (PowerupChargeContext)Power;

    public override void OnBegin()
    {
        base.OnBegin();
        m_TimerSinceStateStart = 0;
        hasFallen = false;
        m_EndSpeedRatio = MathF.Min(Charge.EndPowerupSpeedRatio, Power.PlayerContext.RatioForTopSpeed);
    }

    /// <summary>Does nothing: this state ends by time, not with the glow.</summary>
    public override void OnFadeComplete() { }

    public override void UpdateState()
    {
        base.UpdateState();
        m_TimerSinceStateStart += Time.Delta;
        Charge.CountDown();
        if (Charge.PowerupTimeLeft <= 0) IsDone = true;
        float slowDownTime = Charge.TimeToSlowDown;
        if (slowDownTime > 0)
        {
            float remainingRatio = 1 - Math.Clamp(m_TimerSinceStateStart / slowDownTime, 0, 1);
            Charge.ScaleMaxSpeed(remainingRatio);
            hasFallen |= Power.PlayerContext.IsRespawning;
            if (!hasFallen) Power.PlayerContext.CurrentSpeedRatio = m_EndSpeedRatio + remainingRatio * m_EndSpeedRatio;
            Charge.Shield.UpdateShield(Charge.PowerupTimeLeft / slowDownTime);
        }
        if (Charge.PowerupTimeLeft <= PowerupShieldContext.FADE_TIME && !Charge.Shield.IsFading) Charge.Shield.FadeOutAndDisable(Charge.EndInvincibility);
    }

    public override void OnEnd()
    {
        base.OnEnd();
        PlayerContext rider = Power.PlayerContext;
        Charge.ScaleMaxSpeed(0);
        if (hasFallen || rider.IsRespawning) return;
        rider.CurrentSpeedRatio = m_EndSpeedRatio;
        if (rider.IsEndOfRunState) return;                // a ride that is over stays over
        if (rider.PlayerHealth < 1 && rider.RideDefinition.ShowPayoff) Power.Run(FailDelayed(rider));
        else if (!rider.IsInHillSlide) rider.SetCurrentState(ePlayerStateId.ACCELERATION_STATE);
    }

    static IEnumerator FailDelayed(PlayerContext rider)
    {
        yield return Wait.Seconds(FAILED_RUN_DELAY);
        if (!rider.IsEndOfRunState) rider.SetCurrentState(ePlayerStateId.FAILEDRUN_CHECK_STATE);
    }
}

public class PowerupChargeNoPowerupState : PowerupNoPowerupState
{
    public override void OnBegin()
    {
        base.OnBegin();
        if (Power is PowerupChargeContext { Shield.IsReady: true } charge) charge.StopPowerup();
    }
}
