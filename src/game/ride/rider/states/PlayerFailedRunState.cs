using Velmora.Analytics;
using Vorel.Configurations;
using Vorel.Flow;

namespace Velmora;

/// <summary>Slows the horse to a stop after the last heart is lost.</summary>
public sealed class PlayerFailedRunState : PlayerState
{
    const float SPEED_DECREMENT = 5, HILL_SLIDE_DECREMENT = 25;

    float m_DecrementSpeed;

    public override void OnBegin()
    {
        base.OnBegin();
        m_PlayerContext.Saver.OnLastHeart();
        VelmoraAnalyticsUserProperties.EndRunnerTimer();
        m_PlayerContext.StopTopSpeedEffects(false);
        if (m_PlayerContext.Node.Get<PlayerController>() is { } rider)
        {
            rider.InputDisabled = true;
            rider.Behaviour?.SetFailedRun(true);
        }
        m_DecrementSpeed = m_PlayerContext.FailedDuringHillslide ? HILL_SLIDE_DECREMENT : SPEED_DECREMENT;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        FrameUpdateVariables.SpeedDown(m_DecrementSpeed * Time.Delta);
        // the next popup shows this frame as its background, so the black screen after a fall must be gone
        IsDone = FrameUpdateVariables.Speed <= 0 && m_PlayerContext.Node.FindUp<GameSceneView>() is not { m_Camera.IsScreenBlack: true };
    }

    public override string GetNextStateId() => ePlayerStateId.FAILEDRUN_CHECK_STATE;
}

/// <summary>Decides, once the horse has stopped, whether the player may buy hearts or the ride is over.</summary>
public sealed class PlayerFailedRunCheckState : PlayerState
{
    const string SHOW_INSERT_COINS_POPUP = "InsertCoinsShowPopup", MAX_INSERT_COINS_SHOW = "InsertCoinsMaxRepeat",
    SHOW_INSERT_COINS_ON_ENDLESS = "ShowInsertCoinsOnEndless",
        SHOW_DOUBLE_EMBERS_ON_NO_INSERT_COINS = "ShowDoubleEmbersWhenNoInsertCoins", GO_TO_INSERT_COINS_ACTION = "GO_TO_INSERT_COINS";

    [Stored] public HealthUIController? m_HeartController;
    [Stored] public PetalMeter? m_PetalMeter;
    [Stored] public PowerupUI? m_PowerUpMeter;
    [Stored] public List<Node> m_UIElements = [];

    public override void OnBegin()
    {
        base.OnBegin();
        CustomAudioManager.Instance.PlayInGameMusic();                   // the horse has stopped: no more fast drums
        m_PowerUpMeter?.HidePanel();
        var settings = ConfigurationManager.Instance;
        RideDefinition ride = m_PlayerContext.RideDefinition;
        if (settings.GetBoolValue(SHOW_INSERT_COINS_POPUP, false)
            && (!ride.IsEndless || settings.GetBoolValue(SHOW_INSERT_COINS_ON_ENDLESS, false))
            && FlowManager.Current?.LastUsedActionKey != "FAIL")
        {
            int attempts = CustomSaveManager.Instance.InsertCoinsAttempts, frequency = settings.GetIntValue("InsertCoinsFrequency", 0);
            bool isDue = frequency >= 1 && attempts % frequency == 0 && ride.InsertCoinsShowCount < settings.GetIntValue(MAX_INSERT_COINS_SHOW, 1);
            bool isAffordable = EmberManager.Instance.CurrentEmbers > settings.GetIntValue("InsertCoinsEmberCost", 100)
                || (settings.GetBoolValue("InsertCoinsUseIncentivizedAd", false) && RewardedAd.IsAvailable(PlayerContext.INSERT_COINS_LOCATION));
            if (isDue && isAffordable)
            {
                GoToInsertCoins();
                CustomSaveManager.Instance.InsertCoinsAttempts = attempts + 1;
                return;
            }
            if (!isDue) CustomSaveManager.Instance.InsertCoinsAttempts = attempts + 1;
        }
        // Only one offer per ride, whatever the answer was.
        GoToFailedRunPayoff(ride.InsertCoinsShowCount == 0 && settings.GetBoolValue(SHOW_DOUBLE_EMBERS_ON_NO_INSERT_COINS, true)
            ? eStoryModeFailPayoffStateId.DOUBLE_EMBERS_STATE : eStoryModeFailPayoffStateId.POPUP_STATE);
    }

    void GoToInsertCoins()
    {
        m_PlayerContext.RideDefinition.InsertCoinsShowCount++;
        FlowManager.Instance.TriggerAction(GO_TO_INSERT_COINS_ACTION, new() { ["Hearts"] = m_HeartController, ["Player"] = m_PlayerContext });
    }

    void GoToFailedRunPayoff(string stateId)
    {
        RideDefinition ride = m_PlayerContext.RideDefinition;
        ride.InsertCoinsShowCount = 0;
        this.Run(GenericFunctions.DisplayUI(m_UIElements, false, 0, true));
        VelmoraAnalyticsEvents.SetRunFailed();
        // only now, not when the last heart was lost: until here the player could still buy hearts
        m_PlayerContext.Saver.Close(eRideEnd.LOST).StartPayoff(PayoffController.ePayoffType.STORY_MODE_FAIL_PAYOFF, m_PlayerContext, m_PetalMeter, stateId);
    }
}
