using System.Globalization;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Analytics;
using Vorel.Networking;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>What happens once a box is chosen, and when the next one comes.</summary>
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

    /// <summary>The box for grown-ups: first the gate, then the film, then the embers.</summary>
    public void AskForFilm(DailyBonusReward box) => film.Ask(box.EmberReward, () =>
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

    /// <summary>The offer is gone; the present is not.</summary>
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
        var now = DailyPresents.Now;
        GenericFunctions.IncrementDailyRewardTime(now);
        DailyPresents.Take(now);
        CustomSaveManager.Instance.DailyBonusViewCount++;                                  // one left lying is greeted as new
        bool isOnline = VorelInternetReachability.Instance.IsInternetReachable;
        if (isOnline || Vorel.Ntp.NtpClient.AsksDevice) NtpClient.RequestInternetTime(time => m_InternetTime = time, null, 1);
        m_RewardFade = this.StartStoppableCoroutine(FadeExtensions.FadeRenderer([.. m_UIElements.SelectMany(it => it.All<Renderer>())], 0,
            FadeTime, () => m_RewardFade = null));
        bool isFilm = m_DailyBonusReward is { m_RewardButtonType: DailyBonusReward.eRewardButtonType.ADINCENTIVE };
        Telemetry.DailyReward_Triggered(CustomSaveManager.Instance.DailyBonusViewCount.ToString(CultureInfo.InvariantCulture),
            isFilm.ToString(), isOnline.ToString());
        VorelTelemetry.LogEvent(DAILY_BONUS_SUCCESS);
        m_DailyBonusReward!.StartBouncyScale();
    }

    // Where a time server is named, setting the machine's clock forward brings no second present.
    void TakeInternetTime()
    {
        if (m_InternetTime is not { } time) return;
        m_InternetTime = null;
        GenericFunctions.IncrementDailyRewardTime(time);
        CustomSaveManager.Instance.DeviceTimeToGMTDifference = time - Time.Local;
    }
}
