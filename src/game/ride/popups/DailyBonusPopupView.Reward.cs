using System.Globalization;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Analytics;
using Vorel.Networking;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>What happens once a box is chosen, and when the next reward is due.</summary>
public sealed partial class DailyBonusPopupView
{
    const string DAILY_BONUS_WITH_AD_CURRENCY_MESSAGE = "DailyBonusWithAd", DAILY_BONUS_SUCCESS = "DailyBonusSuccess",
    DAILY_BONUS_WITH_AD_SUCCESS = "DailyBonusWithAdSuccess",
        TELEMETRY_DAILY_BONUS = "DailyBonus";

    public void OnBonusButtonFired(DailyBonusReward dailyBonusReward)
    {
        m_DailyBonusReward = dailyBonusReward;
        if (dailyBonusReward.m_RewardButtonType == DailyBonusReward.eRewardButtonType.REGULAR) ButtonFireSequence();
    }

    /// <summary>The box that needs an adult: first the age gate, then the ad, then the embers.</summary>
    public void RequestAd(DailyBonusReward box) => rewardedAd.Request(box.EmberReward, () =>
    {
        box.SetRewardButtonActive(false);
        OnBonusButtonFired(box);
    }, ShapeAgeGateFailed, embers => HandleAdRewardSuccess((int)embers), OnAdFailure);

    void HandleAdRewardSuccess(int embers)
    {
        VelmoraAnalyticsEvents.GetEmbersEvent(DAILY_BONUS_WITH_AD_CURRENCY_MESSAGE, embers, "");
        EmberManager.Instance.GiveEmbers(DAILY_BONUS_WITH_AD_CURRENCY_MESSAGE, embers);
        ButtonFireSequence();
        Telemetry.IncentivizedAdFunnel(TELEMETRY_DAILY_BONUS);
        VorelTelemetry.LogEvent(DAILY_BONUS_WITH_AD_SUCCESS);
    }

    void OnAdFailure()
    {
        m_DailyBonusReward?.SetRewardButtonActive(true);
        PopupExtensions.ShowNoWifiPopup(null);
    }

    /// <summary>Withdraws the ad offer but keeps the reward.</summary>
    public void ShapeAgeGateFailed()
    {
        SetLayout(false);
        PlaceFairy();
        MoveFairy(CurrentLayout.FairyIdleTransform, eFairyGuideStateId.TAP_ME_STATE);
    }

    void ButtonFireSequence()
    {
        foreach (var box in CurrentLayout.RewardBoxes) box.RemoveButtonTouches();
        MoveFairy(CurrentLayout.FairyOffscreenTransform, eFairyGuideStateId.IDLE_STATE);
        var now = DailyRewardSchedule.Now;
        GenericFunctions.IncrementDailyRewardTime(now);
        DailyRewardSchedule.MarkClaimed(now);
        CustomSaveManager.Instance.DailyBonusViewCount++;                                  // counts claims, not views
        bool isOnline = VorelInternetReachability.Instance.IsInternetReachable;
        if (isOnline || Vorel.Ntp.NtpClient.UsesDeviceClock) NtpClient.RequestInternetTime(time => m_InternetTime = time, null, 1);
        m_RewardFade = this.StartStoppableCoroutine(FadeExtensions.FadeRenderer([.. m_UIElements.SelectMany(it => it.FindAll<Renderer>())], 0,
            FadeTime, () => m_RewardFade = null));
        bool isAd = m_DailyBonusReward is { m_RewardButtonType: DailyBonusReward.eRewardButtonType.ADINCENTIVE };
        Telemetry.DailyReward_Triggered(CustomSaveManager.Instance.DailyBonusViewCount.ToString(CultureInfo.InvariantCulture),
            isAd.ToString(), isOnline.ToString());
        VorelTelemetry.LogEvent(DAILY_BONUS_SUCCESS);
        m_DailyBonusReward!.StartBouncyScale();
    }

    // Uses internet time if a time server is configured: setting the clock forward then brings no second reward.
    void ApplyInternetTime()
    {
        if (m_InternetTime is not { } time) return;
        m_InternetTime = null;
        GenericFunctions.IncrementDailyRewardTime(time);
        CustomSaveManager.Instance.DeviceTimeToGMTDifference = time - Time.Local;
    }
}
