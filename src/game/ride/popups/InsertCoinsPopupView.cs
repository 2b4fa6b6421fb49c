using System.Globalization;
using Velmora.Analytics;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Pausing;
using Vorel.Sprites;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Shown when the last heart is gone: offers new ones for embers or an ad, for a few seconds.</summary>
public sealed partial class InsertCoinsPopupView : View
{
    public const string HEART_CONTROLLER_KEY = "Hearts", PLAYER_CONTEXT_KEY = "Player", CONFIG_KEY_INSERT_COINS_FREQUENCY = "InsertCoinsFrequency",
        INSERT_COINS_LOCATION = "INSERT_COINS";
    const string INSERT_COINS_USE_INCENTIVIZED_AD_KEY = "InsertCoinsUseIncentivizedAd", INSERT_COINS_EMBER_COST_KEY = "InsertCoinsEmberCost",
        INSER_COINT_TIME_KEY = "InsertCoinsTime",
        INSERT_COINS_NUM_HEARTS_KEY = "InsertCoinsNumberOfHearts", SUCCESS = "SUCCESS", FAIL = "FAIL";
    const int DEFAULT_EMBER_COST = 100, DEFAULT_NUM_HEARTS = 3;
    const float DEFAULT_TIME = 10, REPLENISH_HEARTS_TIME = 1, EMBER_TIME = 1;
    static readonly Vector3 HEARTS_START_POSITION = new(-4.2f, 0, 0), SPACE_BETWEEN_HEARTS = new(100, 0, 0);
    static readonly Property SHADER_RATIO_PROPERTY = "_Ratio";

    [Stored] public UIPanel m_Panel = null!;
    [Stored] public EmberUIController m_EmberUI = null!;
    [Stored] public List<VorelSprite> m_Hearts = [];
    [Stored] public List<Pulse> m_HeartPulses = [];
    [Stored] public UIButton? m_CloseBackgroundButton;
    [Stored] public UIButton m_WatchAdButton = null!, m_EmberButton = null!;
    [Stored] public Pulse? m_WatchAdButtonPulse;
    [Stored] public Node? m_WatchAdText, m_EmberPrice;
    [Stored] public WorldText m_EmberButtonCostText = null!;
    [Stored] public Renderer? m_TimerRenderer;
    [Stored] public TouchBlocker m_TouchBlocker = null!;

    readonly List<VorelSprite> m_ActiveHearts = [];
    readonly Timer m_Timer = new();
    readonly RewardedAd rewardedAd = new(INSERT_COINS_LOCATION);
    readonly ExitAction exitAction;
    HealthUIController? m_HeartController;
    PlayerContext? m_Player;
    int m_EmberCost = DEFAULT_EMBER_COST;
    bool m_HasSucceeded, m_PulsingHearts, isPaying, hasClosed;

    public bool IsRewarded => m_HasSucceeded;

    public InsertCoinsPopupView() => exitAction = new(this);

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        PauseManager.Instance.Pause();
        m_HeartController = parameters?.GetValueOrDefault(HEART_CONTROLLER_KEY) as HealthUIController;
        m_Player = parameters?.GetValueOrDefault(PLAYER_CONTEXT_KEY) as PlayerContext;
        PlaceHearts();
        ShowPaymentOption();
        SetTimerRatio(1);
        m_Panel.PanelAnimationComplete += OnPanelAnimationComplete;
        if (m_CloseBackgroundButton != null) m_CloseBackgroundButton.ButtonFiredResponse += OnTimerExpired;
        m_TouchBlocker.Node.Active = false;
    }

    void PlaceHearts()
    {
        int count = DataParser.GetIntSetting(INSERT_COINS_NUM_HEARTS_KEY, DEFAULT_NUM_HEARTS);
        for (int i = 0; i < m_Hearts.Count; i++)
        {
            m_Hearts[i].Node.Active = i < count;
            if (i >= count) continue;
            m_Hearts[i].Node.LocalPosition = HEARTS_START_POSITION + SPACE_BETWEEN_HEARTS * (i - (count - 1) / 2f);
            m_ActiveHearts.Add(m_Hearts[i]);
        }
    }

    void ShowPaymentOption()
    {
        bool isAd = ConfigurationManager.Instance.GetBoolValue(INSERT_COINS_USE_INCENTIVIZED_AD_KEY, false) && RewardedAd.IsAvailable(INSERT_COINS_LOCATION);
        m_EmberButton.Node.Active = m_EmberUI.Node.Active = !isAd;
        m_WatchAdButton.Node.Active = isAd;
        if (m_WatchAdText != null) m_WatchAdText.Active = isAd;
        if (m_EmberPrice != null) m_EmberPrice.Active = !isAd;
        if (isAd)
        {
            m_WatchAdButton.ButtonFiredResponse += OnWatchAdButtonFired;
            rewardedAd.ReportOffer(0);
            return;
        }
        m_EmberCost = DataParser.GetIntSetting(INSERT_COINS_EMBER_COST_KEY, DEFAULT_EMBER_COST);
        m_EmberButtonCostText.Text = m_EmberCost.ToString(CultureInfo.InvariantCulture);
        m_EmberButton.ButtonFiredResponse += OnEmberCostButtonFired;
    }

    void SetTimerRatio(float ratio) => m_TimerRenderer?.Material.Set(SHADER_RATIO_PROPERTY, ratio);

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        m_Panel.Show(true, false, false);
    }

    void OnPanelAnimationComplete(bool isHidden)
    {
        if (isHidden)
        {
            if (State == ViewStateId.Closing && !hasClosed) Close();
            return;
        }
        m_Timer.OnUpdate = OnTimerUpdate;
        m_Timer.OnDone = OnTimerExpired;
        m_Timer.Start(DataParser.GetSetting(INSER_COINT_TIME_KEY, DEFAULT_TIME));
    }

    protected override void OnFrame()
    {
        m_Timer.Update();
        exitAction.Update();
    }

    void OnTimerUpdate() => SetTimerRatio(1 - m_Timer.Ratio);

    void OnTimerExpired()
    {
        if (m_HasSucceeded || !exitAction.TryRequest(FAIL)) return;
        Log.Warning("OnTimerExpired, switching scenes");
        Telemetry.PayoffScene_LostRunTriggered("False");
        m_Timer.Stop();
        RemoveResponses();
    }

    void RemoveResponses()
    {
        m_WatchAdButton.ButtonFiredResponse -= OnWatchAdButtonFired;
        m_EmberButton.ButtonFiredResponse -= OnEmberCostButtonFired;
        if (m_CloseBackgroundButton != null) m_CloseBackgroundButton.ButtonFiredResponse -= OnTimerExpired;
    }

    /// <summary>The back key also means "no", except once hearts are paid for or an ad is on its way.</summary>
    public override bool OnTriggerAction(string? action, FlowParameters? parameters) =>
        base.OnTriggerAction(action, parameters) && !(action == FAIL && (m_HasSucceeded || rewardedAd.IsWaiting));

    protected override void OnFocusGain()
    {
        base.OnFocusGain();
        if (m_Timer.IsPaused && !isPaying) m_Timer.Resume();
    }

    protected override void StartClosingSequence() => m_Panel.Hide(true, false, false);

    void Close()
    {
        hasClosed = true;
        if (m_Player != null)
        {
            if (m_HasSucceeded)
            {
                VelmoraAnalyticsEvents.BuyBacks++;
                VelmoraAnalyticsEvents.BuyBackEmberCost = m_EmberCost;
                m_Player.ResetRewardCacheFlag();
            }
            else m_Player.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        }
        PauseManager.Instance.Resume();
        base.StartClosingSequence();
    }

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        RemoveResponses();
        rewardedAd.Cancel();
    }
}
