// States of a flight: taking off, flying, landing and galloping on.
using System.Collections;
using Vorel.Types.Coroutines;

namespace Velmora;

public class PowerupWingsBeginState : TimeBasedPowerupBeginState
{
    const float SFX_DELAY = 0.45f;

    public override void OnBegin()
    {
        var wings = (PowerupWingsContext)Power;
        Power.PlayerContext.ToggleInvincibility(true);
        if (Power.CharacterBehaviour is { IsFlyingAnimPlaying: false } horse) horse.StartFlight();
        wings.Wings?.Enable(true);
        wings.Wings?.SetWingAlpha(wings.FlightRatio);        // 0, unless a second power-up item was collected in the air
        base.OnBegin();
        Power.PlayerSFXController.ShouldGallop = false;
        Power.PlayerSFXController.StopGallopSFX(false);
        Power.PlayLoopingSFX(SFX_DELAY);
        Power.ToggleOutlineQuad(true, false);
    }

    public override void UpdateState()
    {
        var wings = (PowerupWingsContext)Power;
        wings.Fly(true);
        if (wings.FlightOffset >= wings.MaxFlightOffset) IsDone = true;
    }
}

public class PowerupWingsLoopState : TimeBasedPowerupLoopState
{
    const float TimeBetweenFlattening = 1;

    float lastFlattening;

    public override void UpdateState()
    {
        base.UpdateState();
        if (Time.Now - lastFlattening < TimeBetweenFlattening) return;  // repeated, to include items placed meanwhile
        lastFlattening = Time.Now;
        PowerupWingsContext.Flatten(Power.PetalGenerator, 1);
        PowerupWingsContext.Flatten(Power.EmberGenerator, 1);
        PowerupWingsContext.Flatten(Power.PlayerContext.m_HeartGenerator, 1);
    }
}

public class PowerupWingsEndState : PowerupEndState
{
    const float LANDING_DELAY = 1, TouchdownTime = 0.5f;  // until the horse can be hit, and until it gallops again
    const float ReactionTime = 1;                         // a gap right after the landing would be a trap

    StoppableCoroutine? landing;

    public override void OnBegin()
    {
        (IsRunning, IsDone) = (true, false);
        landing = null;
        Power.ToggleOutlineQuad(false, false);
        Power.RefreshPowerUpDisplay(0);
        Power.StopLoopingSFX(false);
    }

    public override void UpdateState()
    {
        var wings = (PowerupWingsContext)Power;
        Power.PlayerContext.SetInvincibility();
        if (landing is not null) return;
        bool hasGround = Power.PlayerContext.Node.Get<PlayerController>() is not { } rider
            || rider.HasGroundAhead(wings.FlightOffset / wings.FlightSpeed + ReactionTime);
        wings.Fly(isUp: !hasGround);
        if (wings.FlightOffset > 0) return;
        bool isInFlight = Power.CharacterBehaviour?.IsFlyingAnimPlaying == true;
        if (isInFlight) Power.CharacterBehaviour!.EndFlight();
        wings.Wings?.Enable(false);
        landing = Power.StartStoppableCoroutine(Land(isInFlight), true);
    }

    IEnumerator Land(bool isInFlight)
    {
        PlayerContext rider = Power.PlayerContext;
        if (isInFlight) yield return Wait.Seconds(TouchdownTime);
        if (!rider.IsEndOfRunState)                        // else the ride is over: no more galloping
        {
            Power.PlayerSFXController.ShouldGallop = true;
            Power.PlayerSFXController.PlayGallopSFX();
        }
        if (isInFlight) yield return Wait.Seconds(LANDING_DELAY - TouchdownTime);
        IsDone = true;
        rider.ToggleInvincibility(false);
        rider.SetInvincibility();
    }

    /// <summary>Stops the landing, so that it cannot end a new flight.</summary>
    public override void OnEnd()
    {
        base.OnEnd();
        landing?.Stop();
    }
}

public class PowerupWingsNoPowerupState : PowerupNoPowerupState
{
    public override void OnBegin()
    {
        base.OnBegin();
        if (((PowerupWingsContext)Power).FlightRatio != 0) Power.SetCurrentState(ePowerupStateId.END_STATE);
    }
}
