using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Audio.Voiceovers;
using Vorel.Extensions;
using Vorel.Flow;

namespace Velmora;

/// <summary>The two ways to pay, and the hearts that are given for it.</summary>
public sealed partial class InsertCoinsPopupView
{
    const string SpendEmbersReason = "BuyBack_AfterRunFailed", PurchaseName = "Insert_Coins_Value_", TELEMETRY_KEEP_GOING = "KeepGoing";

    void OnEmberCostButtonFired()
    {
        if (EmberManager.Instance.CurrentEmbers <= m_EmberCost || exitAction.IsRequested || m_HasSucceeded) return;
        m_Timer.Pause();
        isPaying = m_HasSucceeded = true;
        VoiceoverManager.Current?.Stop();                                // the question has been answered
        RemoveResponses();
        VelmoraAnalyticsEvents.SpendEmbersEvent(SpendEmbersReason, m_EmberCost, m_Player is { RideDefinition.IsEndless: true } ? "Endless" : "NotEndless",
            m_Player?.RideDefinition.CharacterId.Value.EnumToAssetName() ?? "");
        EmberManager.Instance.SpendEmbers(PurchaseName + m_EmberCost, m_EmberCost, 1);
        m_Player?.Saver.OnHeartsBought(m_EmberCost);
        m_EmberUI.UpdateEmberCounter(EMBER_TIME);
        PulseHearts();
    }

    void OnWatchAdButtonFired()
    {
        if (rewardedAd.IsWaiting || exitAction.IsRequested || State != ViewStateId.Opened) return;
        m_Timer.Pause();
        isPaying = true;                                                 // the offer does not expire during the ad
        rewardedAd.Request(m_ActiveHearts.Count, null, OnTimerExpired, OnAdRewardGiven, OnAdFailure);
    }

    void OnAdRewardGiven(float hearts)
    {
        m_HasSucceeded = true;
        Telemetry.IncentivizedAdFunnel(TELEMETRY_KEEP_GOING);
        PulseHearts();
    }

    void OnAdFailure() => PopupExtensions.ShowNoWifiPopup(OnTimerExpired);

    void PulseHearts()
    {
        m_WatchAdButton.SetEnabled(false);
        if (m_WatchAdButtonPulse != null) m_WatchAdButtonPulse.IsEnabled = false;
        if (m_TimerRenderer != null) m_TimerRenderer.Node.Active = false;
        m_TouchBlocker.Node.Active = true;
        if (m_CloseBackgroundButton != null) m_CloseBackgroundButton.Node.Active = false;
        m_PulsingHearts = true;
        m_Timer.OnUpdate = null;
        if (m_HeartPulses.Count == 0)
        {
            OnHeartPulseDone();
            return;
        }
        for (int i = 0; i < m_HeartPulses.Count; i++) m_HeartPulses[i].CountedPulse(2, i == 0 ? OnHeartPulseDone : null);
    }

    protected override void OnFocused(bool on)
    {
        if (on && m_PulsingHearts) PulseHearts();
    }

    void OnHeartPulseDone()
    {
        if (!m_PulsingHearts) return;
        m_PulsingHearts = false;                                         // the hearts leave this view and cannot pulse here again
        foreach (var pulse in m_HeartPulses) pulse.IsEnabled = false;
        m_Timer.OnDone = OnHeartTimerDone;
        m_Timer.Start(REPLENISH_HEARTS_TIME);
        m_HeartController?.ReplenishHearts(m_ActiveHearts);
        if (m_Player != null) m_Player.FailedDuringHillslide = false;
    }

    void OnHeartTimerDone()
    {
        if (exitAction.TryRequest(SUCCESS)) Telemetry.PayoffScene_LostRunTriggered("True");
    }
}
