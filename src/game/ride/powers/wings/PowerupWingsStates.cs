// Up, along, down, and galloping on.
using System.Collections;
using Vorel.Types.Coroutines;

namespace Velmora;

public class PowerupWingsBeginState : TimeBasedPowerupBeginState
{
    const float SFX_DELAY = 0.45f;

    public override void OnBegin()
    {
        var wings = (PowerupWingsContext)m_PowerupContext;
        m_PowerupContext.PlayerContext.ToggleInvincibility(true);
        if (m_PowerupContext.CharacterBehaviour is { IsFlyingAnimPlaying: false } horse) horse.StartFlight();
        wings.Wings?.Enable(true);
        wings.Wings?.SetWingAlpha(wings.FlightRatio);        // 0, unless a second coin came in the air
        base.OnBegin();
        m_PowerupContext.PlayerSFXController.ShouldGallop = false;
        m_PowerupContext.PlayerSFXController.StopGallopSFX(false);
        m_PowerupContext.PlayLoopingSFX(SFX_DELAY);
        m_PowerupContext.ToggleOutlineQuad(true, false);
    }

    public override void UpdateState()
    {
        var wings = (PowerupWingsContext)m_PowerupContext;
        wings.Fly(true);
        if (wings.FlightOffset >= wings.MaxFlightOffset) IsDone = true;
    }
}

public class PowerupWingsLoopState : TimeBasedPowerupLoopState
{
    const int FRAMES_BETWEEN_FLATTENING = 60;

    public override void UpdateState()
    {
        base.UpdateState();
        if (Time.Frame % FRAMES_BETWEEN_FLATTENING != 0) return;      // also what was laid since
        PowerupWingsContext.Flatten(m_PowerupContext.PetalGenerator, 1);
        PowerupWingsContext.Flatten(m_PowerupContext.EmberGenerator, 1);
    }
}

public class PowerupWingsEndState : PowerupEndState
{
    const float LANDING_DELAY = 1;

    StoppableCoroutine? landing;

    public override void OnBegin()
    {
        (IsRunning, IsDone) = (true, false);
        landing = null;
        m_PowerupContext.ToggleOutlineQuad(false, false);
        m_PowerupContext.RefreshPowerUpDisplay(0);
        m_PowerupContext.StopLoopingSFX(false);
    }

    public override void UpdateState()
    {
        var wings = (PowerupWingsContext)m_PowerupContext;
        m_PowerupContext.PlayerContext.SetInvincibility();
        if (landing is not null) return;
        wings.Fly(false);
        if (wings.FlightOffset > 0) return;
        bool isInFlight = m_PowerupContext.CharacterBehaviour?.IsFlyingAnimPlaying == true;
        if (isInFlight) m_PowerupContext.CharacterBehaviour!.EndFlight();
        wings.Wings?.Enable(false);
        landing = m_PowerupContext.StartStoppableCoroutine(Land(isInFlight ? LANDING_DELAY : 0), true);
    }

    IEnumerator Land(float delay)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        IsDone = true;
        PlayerContext rider = m_PowerupContext.PlayerContext;
        rider.ToggleInvincibility(false);
        rider.SetInvincibility();
        if (rider.IsEndOfRunState) yield break;            // whoever has ridden home does not gallop on
        m_PowerupContext.PlayerSFXController.ShouldGallop = true;
        m_PowerupContext.PlayerSFXController.PlayGallopSFX();
    }

    /// <summary>A new flight must not be ended by the last one's landing.</summary>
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
        if (((PowerupWingsContext)m_PowerupContext).FlightRatio != 0) m_PowerupContext.SetCurrentState(ePowerupStateId.END_STATE);
    }
}
