using Vorel.Advertising;
using Vorel.Analytics;
using Vorel.Flow;
using Vorel.Ntp;

namespace Vorel.VorelNetwork;

/// <summary>Telemetry on how players use rewarded ads.</summary>
public static class RewardAdsTelemetry
{
    public enum eSkipResult { Unknown, Skipped, NotSkipped, NotSkippable }

    const string Unknown = "Unknown", ThirdParty = "ThirdParty";

    static string m_EntryPoint = Unknown, entryPointDetails = Unknown;
    static int currencyValue;
    static RewardAdsTelemetry() => Statics.OnReset(() => (m_EntryPoint, entryPointDetails, currencyValue) = (Unknown, Unknown, 0));

    static string Text(int value) => value.ToString(CultureInfo.InvariantCulture);

    public static void CacheRewardedAd(string adResult, string adType) =>
        VorelTelemetry.LogEvent("CacheRewardedAd", new() { ["result"] = adResult, ["type"] = adType });

    public static void ShowRewardedAdButton(string entryPoint, string entryPointDetails, int currencyValueRewarded) =>
        LogButtonEvent("ShowRewardedAdButton", entryPoint, entryPointDetails, currencyValueRewarded);
    public static void TapRewardedAdCTA(string entryPoint, string entryPointDetails, int currencyValueRewarded) =>
        LogButtonEvent("TapRewardedAdCTA", entryPoint, entryPointDetails, currencyValueRewarded);

    public static void TapRewardedAdButton(string entryPoint, string entryPointDetails, int currencyValueRewarded)
    {
        LogButtonEvent("TapRewardedAdButton", entryPoint, entryPointDetails, currencyValueRewarded);
        Count("AD_REWARDED_TOTAL_TAPS", it => ++it.TotalRewardedAdButtonTaps);
    }

    static void LogButtonEvent(string name, string entryPoint, string details, int value)
    {
        (m_EntryPoint, entryPointDetails, currencyValue) = (entryPoint, details, value);
        VorelTelemetry.LogEvent(name, GetRewardProperties());
    }

    static Dictionary<string, string> GetRewardProperties() => new()
    {
        ["entry_point"] = m_EntryPoint, ["entry_point_details"] = entryPointDetails, ["currency_given_qty"] = Text(currencyValue), ["type"] = ThirdParty,
    };

    public static void CloseRewardedAd(AdRewardInfo.RewardResult rewardResult, double duration, bool isSkippable)
    {
        var parameters = GetRewardProperties();
        parameters["skippable_result"] = (rewardResult switch
        {
            AdRewardInfo.RewardResult.RewardSucces when !isSkippable => eSkipResult.NotSkippable,
            AdRewardInfo.RewardResult.RewardFailed => eSkipResult.Skipped,
            _ => eSkipResult.NotSkipped,
        }).ToString();
        parameters["total_duration"] = Text((int)duration);
        parameters["exit_reason"] = "ReturnGame";
        VorelTelemetry.LogEvent("CloseRewardedAd", parameters);
    }

    public static void UpdateTotalRewardedAdsCached() => Count("AD_REWARDED_TOTAL_CACHE", it => ++it.TotalRewardedAdsCached);
    public static void UpdateTotalRewardedAdsViewed() => Count("AD_REWARDED_TOTAL_VIEWS", it => ++it.TotalRewardedAdsViewed);
    public static void UpdateTotalCurrencyFromRewardedAds(int currencyValue) =>
        Count("AD_REWARDED_TOTAL_CURRENCY", it => it.TotalCurrencyFromRewardedAds += currencyValue);

    static void Count(string property, Func<VorelNetworkTracking, int> change)
    {
        if (VorelNetworkService.User is not { } user) return;
        VorelTelemetry.SetUserProperty(property, Text(change(user.UserTelemetry)));
        user.SaveTelemetry();
    }

    /// <summary>Called often, so it saves only changes.</summary>
    public static void UpdateRewardedAdsEligibility(bool eligible)
    {
        VorelTelemetry.SetUserProperty("AD_REWARDED_ELIGIBLE", eligible.ToString());
        if (VorelNetworkService.User is not { } user || user.UserTelemetry.RewardedAdsEligible == eligible) return;
        user.UserTelemetry.RewardedAdsEligible = eligible;
        user.SaveTelemetry();
    }
}

/// <summary>Reports a return after a long time in the background like a launch.</summary>
public static class ResumeLaunch
{
    static readonly Dictionary<string, string> s_entryPoints = new()
    {
        ["CROSS_PROMO_DRAWER"] = "LandingPage", ["LANDING_PAGE"] = "LandingPage", ["SETTINGS"] = "Settings", ["AGE_GATE"] = "AgeGate",
    };

    static double m_ToBackgroundTimeStamp;
    static ResumeLaunch() => Statics.OnReset(() => m_ToBackgroundTimeStamp = 0);

    public static void Init()
    {
        ApplicationPauseHelper.OnApplicationPaused -= OnApplicationPaused;
        ApplicationPauseHelper.OnApplicationPaused += OnApplicationPaused;
    }

    public static double GetCurrentDate() => (ValidatedTime.UtcTime - DateTime.UnixEpoch).TotalSeconds;

    public static void OnApplicationPaused(bool paused)
    {
        if (paused)
        {
            m_ToBackgroundTimeStamp = GetCurrentDate();
            return;
        }
        double durationInBackground = GetCurrentDate() - m_ToBackgroundTimeStamp;
        if (m_ToBackgroundTimeStamp > 0
            && durationInBackground >= (VorelNetworkService.Configuration?.ResumeLaunchInterval ?? VorelNetworkConfiguration.Defaults.ResumeLaunchInterval))
            LogTelemetry(durationInBackground);
        m_ToBackgroundTimeStamp = 0;
    }

    public static void LogTelemetry(double durationInBackground)
    {
        if (VorelNetworkService.User is not { } user) return;
        var parameters = VorelNetworkTelemetry.GetInstallProperties(user.UserTelemetry);
        parameters["duration_minimized"] = MathExtensions.TruncateToTwoDecimals((float)(durationInBackground / 60)).ToString(CultureInfo.InvariantCulture);
        VorelNetworkTelemetry.SetConnectionStatus(parameters);
        string view = FlowManager.Current?.CurrentView?.Key ?? "";
        parameters["resume_entry_point"] = s_entryPoints.GetValueOrDefault(view, "GameLoop");
        VorelTelemetry.LogEvent("ResumeLaunch", parameters);
    }
}
