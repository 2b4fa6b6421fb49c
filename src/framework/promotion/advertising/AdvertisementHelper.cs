using Vorel.Advertisements.PlayTime;
using Vorel.Advertising.Configurations;

namespace Vorel.Advertising;

/// <summary>Entry point for all ads: checks whether one may be shown, preloads it, shows it and reports the result.
/// Delegates to the services, one request at a time.</summary>
public static partial class AdvertisementHelper
{
    public const string ADVERTISEMENT_INDEX_SAVE_KEY = "ADVERTISEMENT_INDEX", LAST_SUCCESSFUL_SERVICE = "LAST_SUCCESSFUL_SERVICE";
    public const int DEFAULT_TOTAL_PLAY_TIME_TIMER_VALUE = 60;

    static int m_AdServiceIndex;
    static bool m_IsAttemptingToShowAd, m_InitializeStarted, m_InitializeCompleted, m_OnServerResponseReceived, m_IgnorePlaytimeTimer;
    static bool? m_IsAdvertisementEnabled;
    static string? m_LastCountryInitialized;
    static string m_LocationBeingShown = "", m_LocationBeingCached = "", m_LocationPrefix = "", m_ViewLocation = "", m_LastServedService = "";
    static AdvertisementHelperConfiguration? m_Configuration;
    static readonly Dictionary<string, int> m_LocationAttemptCount = [];
    static readonly Queue<string> m_ListOfAdServices = new();
    static readonly OrderedDictionary<string, AdService> m_Advertisements = [];
    static AdService? m_CurrentProcessingAdService;
    static AdRequest? m_CurrentProcessingAdRequest;
    static AdConfig.AdEntry m_LastCachedRewardAd = AdConfig.AdEntry.Empty;
    static PlayTimeTracker? m_PlayTimeTracker;
    static float m_RequestedReward;

    static Action? onAdSuccess, onAdFailure, onAdResult, advertisementsReady, onServerResponse;
    static Action<AdRewardInfo.RewardResult, AdRewardInfo>? onAdRewardResult;
    static Action<bool, string>? onPreloadResult, onRewardPreloadResult;

    static AdvertisementHelper() => Statics.OnReset(Reset);

    static void Reset()
    {
        (m_AdServiceIndex, m_RequestedReward, LastShownTime) = (0, 0, 0);
        m_IsAttemptingToShowAd = m_InitializeStarted = m_InitializeCompleted =
            m_OnServerResponseReceived = m_IgnorePlaytimeTimer = RewardedAdFailedToShow = false;
        (m_IsAdvertisementEnabled, m_LastCountryInitialized) = (null, null);
        m_LocationBeingShown = m_LocationBeingCached = m_LocationPrefix = m_ViewLocation = m_LastServedService = SecondaryAdService = "";
        m_Configuration = null;
        m_CurrentProcessingAdService = null;
        m_CurrentProcessingAdRequest = null;
        m_PlayTimeTracker = null;
        m_LocationAttemptCount.Clear();
        m_ListOfAdServices.Clear();
        m_Advertisements.Clear();
        (m_LastCachedRewardAd, CurrentAdType) = (AdConfig.AdEntry.Empty, AdConfig.AdType.Interstitial);
        (IsPaidUser, CanShowAdvertisements) = (() => false, () => true);
        onAdSuccess = onAdFailure = onAdResult = advertisementsReady = onServerResponse = null;
        (onAdRewardResult, onPreloadResult, onRewardPreloadResult) = (null, null, null);
    }

    public static event Action OnAdSuccess { add => onAdSuccess = onAdSuccess - value + value; remove => onAdSuccess -= value; }
    public static event Action OnAdFailure { add => onAdFailure = onAdFailure - value + value; remove => onAdFailure -= value; }

    /// <summary>Raised after every request to show an ad, whether it was shown or not.</summary>
    public static event Action OnAdResult { add => onAdResult = onAdResult - value + value; remove => onAdResult -= value; }

    public static event Action<AdRewardInfo.RewardResult, AdRewardInfo> OnAdRewardResult
    {
        add => onAdRewardResult = onAdRewardResult - value + value;
        remove => onAdRewardResult -= value;
    }

    public static event Action<bool, string> OnPreloadResult { add =>
        onPreloadResult = onPreloadResult - value + value; remove => onPreloadResult -= value; }
    public static event Action<bool, string> OnRewardPreloadResult { add =>
        onRewardPreloadResult = onRewardPreloadResult - value + value; remove => onRewardPreloadResult -= value; }
    public static event Action AdvertisementsReady { add => advertisementsReady = advertisementsReady - value + value; remove =>
        advertisementsReady -= value; }
    public static event Action OnServerResponseReceivedCallback { add =>
        onServerResponse = onServerResponse - value + value; remove => onServerResponse -= value; }

    public static bool Initialized => m_InitializeCompleted;
    public static bool IsAttemptingToShowAd => m_IsAttemptingToShowAd;
    public static string LocationBeingShown => m_LocationBeingShown;
    public static string LastServedService => m_LastServedService;
    public static AdService? CurrentProcessingAdService => m_CurrentProcessingAdService;
    public static string SecondaryAdService { get; set; } = "";
    public static AdConfig.AdType CurrentAdType { get; set; } = AdConfig.AdType.Interstitial;
    public static double LastShownTime { get; private set; }
    public static bool RewardedAdFailedToShow { get; set; }
    public static Func<bool> IsPaidUser { get; set; } = () => false;

    /// <summary>Lets the host program veto ads. Called before every attempt.</summary>
    public static Func<bool> CanShowAdvertisements { get; set; } = () => true;

    /// <summary>Reads the configuration's switch, but writes the parents' choice.</summary>
    public static bool AreAdvertisementsEnabled { get => Configuration.Enabled; set => m_IsAdvertisementEnabled = value; }

    public static void StartPlaytimeTracker()
    {
        m_PlayTimeTracker ??= new(DEFAULT_TOTAL_PLAY_TIME_TIMER_VALUE);
        m_PlayTimeTracker.StartTimer();
    }

    public static void PreLoadInterstitial(string location) => PreloadAdvertisement(location, false);
    public static void ShowInterstitial(string location, float reward, string locationPrefix) => ShowAdvertisement(location, reward, locationPrefix, false);
    public static void PreloadAdvertisement(string location, bool ignorePlaytimeTimer) => Preload(location, ignorePlaytimeTimer, AdRequest.eType.PRELOAD_AD);
    public static void PreloadRewardAdvertisement(string location, bool ignorePlaytimeTimer) =>
        Preload(location, ignorePlaytimeTimer, AdRequest.eType.PRELOAD_REWARD_AD);
    public static void ShowRewardAdvertisement(string location, bool ignoreTimers) =>
        EnqueueRequest(new(location, 0, "") { IgnoreTimersValue = ignoreTimers }, AdRequest.eType.SHOW_REWARD_AD);

    public static void ShowAdvertisement(string location, float reward, string locationPrefix, bool ignoreTimers) =>
        EnqueueRequest(new(location, reward, locationPrefix) { IgnoreTimersValue = ignoreTimers }, AdRequest.eType.SHOW_AD);

    /// <summary>Shows an ad after certain telemetry events.</summary>
    public static void ShowTelemetryInterstitial(string eventName, string locationPrefix)
    {
        if (AreAdvertisementsEnabled && eventName != AdHandler.AD_IMPRESSION && Configuration.ListOfEnabledTelemetryLocations.Contains(eventName))
            ShowAdvertisement(eventName, 0, locationPrefix, false);
    }

    public static int GetRewardCurrencyValue(string location) =>
        m_LastCachedRewardAd.Location == location && m_LastCachedRewardAd.CurrencyValue > 0
            ? m_LastCachedRewardAd.CurrencyValue : FindEntry(location)?.CurrencyValue ?? 0;

    public static string GetRewardCurrencyType(string location) =>
        m_LastCachedRewardAd.Location == location && m_LastCachedRewardAd.CurrencyType != "None"
            ? m_LastCachedRewardAd.CurrencyType ?? "None" : FindEntry(location)?.CurrencyType ?? "None";

    static AdConfig.AdEntry? FindEntry(string location)
    {
        foreach (var service in m_Advertisements.Values)
            foreach (var entry in service.Advertisement.Configuration?.Locations ?? [])
                if (entry.Location == location) return entry;
        return null;
    }

    public static void AdRewardResult(AdRewardInfo.RewardResult result)
    {
        if (m_CurrentProcessingAdService != null) onAdRewardResult?.Invoke(result, m_CurrentProcessingAdService.Advertisement.AdRewardInfo ?? new());
    }

    public static void OnAdPromptShown(string location)
    {
        if (string.IsNullOrEmpty(location)) return;
        var entry = AdConfig.AdEntry.Empty with { Location = location.ToUpperInvariant(), Type = "" };
        AdvertisementTelemetry.LogEvent(AdvertisementTelemetry.GetTelemetryEvent(new(AdvertisementTelemetry.AD_PROMPT, entry, "")));
    }

    public static void ResetAll()
    {
        m_InitializeStarted = m_InitializeCompleted = m_IsAttemptingToShowAd = false;
        m_LocationBeingShown = m_LocationBeingCached = m_LocationPrefix = m_ViewLocation = SecondaryAdService = "";
        ShowAdvertisementFinished();
        FinishedCaching();
        (advertisementsReady, m_Configuration) = (null, null);
    }
}
