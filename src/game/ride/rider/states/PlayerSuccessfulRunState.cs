using System.Globalization;
using Velmora.Analytics;
using Vorel.Achievements;

namespace Velmora;

/// <summary>All petals have been collected. Saves everything before the celebration begins, so that nothing can be lost.</summary>
public sealed class PlayerSuccessfulRunState : PlayerState
{
    const float StopTime = 0.44f, Deceleration = 130, FadeTime = 0.15f;   // in game time, which soon runs slowly

    [Stored] public List<Node> m_UIElements = [];
    [Stored] public PetalMeter? m_PetalMeter;

    float elapsed;
    bool hasRejoiced;

    public override void OnBegin()
    {
        base.OnBegin();
        elapsed = Rider?.Behaviour is { IsFlying: false } ? 0 : StopTime;
        hasRejoiced = false;
        if (Rider is { IsAirborne: false } rider && !rider.TryLeapOverGap()) Rejoice();
        m_PlayerContext.StopTopSpeedEffects(false);
        this.Run(GenericFunctions.DisplayUI(m_UIElements, false, FadeTime, false));
        int petals = m_PlayerContext.PetalsCollected, best = CustomAchievementManager.Instance.GetHighScore(m_PlayerContext.RideDefinition.CharacterId);
        Telemetry.Run_Completed(petals > best ? petals.ToString(CultureInfo.InvariantCulture) : "");
        VelmoraAnalyticsUserProperties.UpdateTotalRunsCompleted();
        VelmoraAnalyticsUserProperties.EndRunnerTimer();
        VelmoraAnalyticsEvents.SetRunSuccessful();
        m_PlayerContext.Saver.Close(eRideEnd.WON).StartPayoff(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, m_PlayerContext, m_PetalMeter, "");
    }

    PlayerController? Rider => m_PlayerContext.Node.Get<PlayerController>();

    void Rejoice()
    {
        if (hasRejoiced) return;
        hasRejoiced = true;
        Rider?.Behaviour?.Rejoice();
        Rider?.Behaviour?.Speak();
    }

    /// <summary>The horse stops, rears and runs off; after a jump, as soon as it has landed.</summary>
    public override void UpdateState()
    {
        base.UpdateState();
        if (elapsed >= StopTime)
        {
            Rider?.TryLeapOverGap();
            return;
        }
        Rejoice();
        elapsed += Time.Delta;
        if (elapsed < StopTime) FrameUpdateVariables.SpeedDown(Deceleration * Time.Delta);
        else
        {
            if (Rider?.Behaviour is { } horse) horse.IsRejoicing = false;
            FrameUpdateVariables.SetSpeed(1);
            m_PlayerContext.PlayerSFXController.FadeOutGallop();
        }
    }
}
