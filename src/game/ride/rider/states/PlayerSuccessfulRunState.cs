using System.Globalization;
using Velmora.Analytics;
using Vorel.Achievements;

namespace Velmora;

/// <summary>All petals are found. Everything is written down before the celebration begins, so that nothing can be lost.</summary>
public sealed class PlayerSuccessfulRunState : PlayerState
{
    const float StandingTime = 0.44f, Brake = 130, FadeTime = 0.15f;      // time soon runs slowly here

    [Stored] public List<Node> m_UIElements = [];
    [Stored] public PetalMeter? m_PetalMeter;

    float passed;
    bool isGlad;

    public override void OnBegin()
    {
        base.OnBegin();
        passed = Rider?.Behaviour is { IsFlying: false } ? 0 : StandingTime;
        isGlad = false;
        if (Rider is { IsAirborne: false } rider && !rider.LeapOverGap()) Rejoice();
        m_PlayerContext.StopTopSpeedEffects(false);
        this.Run(GenericFunctions.DisplayUI(m_UIElements, false, FadeTime, false));
        int petals = m_PlayerContext.PetalsCollected, best = CustomAchievementManager.Instance.GetHighScore(m_PlayerContext.RideDefinition.CharacterId);
        Telemetry.Run_Completed(petals > best ? petals.ToString(CultureInfo.InvariantCulture) : "");
        VelmoraAnalyticsUserProperties.UpdateTotalRunsCompleted();
        VelmoraAnalyticsUserProperties.EndRunnerTimer();
        VelmoraAnalyticsEvents.SetRunSuccessful();
        m_PlayerContext.Book.Close(eRideEnd.WON).StartPayoff(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, m_PlayerContext, m_PetalMeter, "");
    }

    PlayerController? Rider => m_PlayerContext.Node.Get<PlayerController>();

    void Rejoice()
    {
        if (isGlad) return;
        isGlad = true;
        Rider?.Behaviour?.Rejoice();
        Rider?.Behaviour?.Speak();
    }

    /// <summary>Stops, rears, and runs off; after a jump, where it lands.</summary>
    public override void UpdateState()
    {
        base.UpdateState();
        if (passed >= StandingTime)
        {
            Rider?.LeapOverGap();
            return;
        }
        Rejoice();
        passed += Time.Delta;
        if (passed < StandingTime) FrameUpdateVariables.SpeedDown(Brake * Time.Delta);
        else
        {
            if (Rider?.Behaviour is { } horse) horse.IsRejoicing = false;
            FrameUpdateVariables.SetSpeed(1);
            m_PlayerContext.PlayerSFXController.FadeAway();
        }
    }
}
