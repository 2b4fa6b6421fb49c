using System.Globalization;
using Engine;
using TrophySystem;
using Velmora.Analytics;
using Vorel.Achievements;
using Vorel.Flow;
using Vorel.Patterns.GameEvents;

namespace Velmora;

/// <summary>All petals are found. Everything is written down before the celebration begins, so that nothing can be lost.</summary>
public sealed class PlayerSuccessfulRunState : PlayerState
{
    const string OldPlayer = "1.0";
    const float StandingTime = 0.36f, Brake = 260;      // time runs slowly here
    const float HoleAhead = 3, Deep = 3;

    [Stored] public List<Node> m_UIElements = [];
    [Stored] public PetalMeter? m_PetalMeter;

    float passed;
    bool isGlad;

    public override void OnBegin()
    {
        base.OnBegin();
        passed = Rider?.Behaviour is { IsFlying: false } ? 0 : StandingTime;
        isGlad = false;
        if (Rider is { IsAirborne: false }) Rejoice();
        m_PlayerContext.StopTopSpeedEffects(false);
        this.Run(GenericFunctions.DisplayUI(m_UIElements, false, 0, true));
        RideDefinition ride = m_PlayerContext.RideDefinition;
        int petals = m_PlayerContext.PetalsCollected;
        CustomSaveManager.Instance.RunNumber++;
        CustomSaveManager.Instance.CharacterUpsellCount++;
        GameStatistics.Instance.RewardReturningUserTrophies();
        if (CustomSaveManager.Instance.UserType != OldPlayer || ride.Achievement is not null)
            GameEvents.Fire(CustomGameEvent.OnRunCompleted, this, ride.CharacterId, true, ride.IsEndless, petals);

        var result = RideResult.Take(m_PlayerContext);
        Telemetry.Run_Completed(petals > CustomAchievementManager.Instance.GetHighScore(ride.CharacterId) ? petals.ToString(CultureInfo.InvariantCulture) : "");
        VelmoraAnalyticsUserProperties.UpdateTotalRunsCompleted();
        VelmoraAnalyticsUserProperties.EndRunnerTimer();
        VelmoraAnalyticsEvents.SetRunSuccessful();
        CustomSaveManager.Instance.NumRunsCompleted++;
        CustomAchievementManager.Instance.CompleteAchievement(ride.Achievement, ride.CharacterId, petals, m_PlayerContext.EmbersCollected,
            true, result.Trophies, ride.IsEndless, ride.IsFTUX, false);
        result.StartPayoff(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, m_PlayerContext, m_PetalMeter, "");
    }

    PlayerController? Rider => m_PlayerContext.Node.Get<PlayerController>();

    void Rejoice()
    {
        if (isGlad) return;
        isGlad = true;
        Rider?.Behaviour?.Rejoice();
    }

    /// <summary>Stops, rears, and runs off; after a jump, where it lands.</summary>
    public override void UpdateState()
    {
        base.UpdateState();
        if (passed >= StandingTime)
        {
            JumpOverHoles();
            return;
        }
        Rejoice();
        passed += Time.Delta;
        if (passed < StandingTime) FrameUpdateVariables.SpeedDown(Brake * Time.Delta);
        else
        {
            if (Rider?.Behaviour is { } horse) horse.IsRejoicing = false;
            FrameUpdateVariables.SetSpeed(1);
        }
    }

    // Nobody steers it any more.
    void JumpOverHoles()
    {
        if (Rider is not { IsAirborne: false } rider) return;
        float Height(float ahead) => FrameUpdateVariables.GetPointOnLaneAheadOfCenter(ahead, rider.TargetLaneIndex, true).Y;
        if (Height(0) - Height(HoleAhead) > Deep) rider.Jump();
    }
}

/// <summary>What a ride has brought, taken before the wallet receives it.</summary>
readonly record struct RideResult(int StartEmbers, List<Trophy> Trophies, Dictionary<string, float> TrophiesAtStart)
{
    public static RideResult Take(PlayerContext player)
    {
        int embers = EmberManager.Instance.CurrentEmbers;
        var trophies = (FlowManager.Current?.CurrentView as GameSceneView)?.TrophyController;
        return trophies is null ? new(embers, [], []) : new(embers, [.. trophies.GetDisplayedTrophies(true)], trophies.InitialTrophyCompletion);
    }

    public void StartPayoff(PayoffController.ePayoffType type, PlayerContext player, PetalMeter? petals, string state) =>
        PayoffController.StartPayoff(type, player.RideDefinition, FrameUpdateVariables.CurrentBiomeId, StartEmbers, player.EmbersCollected,
            player.EmberUI, petals, Trophies, TrophiesAtStart, state);
}
