using Vorel.Advertisements.PlayTime;
using Vorel.Analytics;
using Vorel.Networking;
using Vorel.Saving;
using Vorel.VorelNetwork;

namespace Vorel.Advertising;

/// <summary>Rules on who may see which ad and how often, and the path of a request to its handler.</summary>
public abstract partial class AdWrapper
{
    protected virtual bool IsOnline => VorelInternetReachability.Instance.IsInternetReachable;

    List<AdConfig.AdEntry> EntriesOf(string location) => m_Configuration?.Locations.FindAll(it => it.Enabled && it.Location == location) ?? [];
    static List<AdConfig.AdEntry> Sorted(IEnumerable<AdConfig.AdEntry> entries) => [.. entries.OrderBy(it => it.Priority)];

    public virtual eShowInterstitialResult CanShowInterstitial(string location, string locationPrefix, int attemptCount, bool ignoreTimers)
    {
        List<AdConfig.AdEntry> entries = [];
        return CanShowInterstitial(location, locationPrefix, ref entries, attemptCount, ignoreTimers);
    }

    /// <summary>Sets `entries` to those of the location that may be shown.</summary>
    public virtual eShowInterstitialResult CanShowInterstitial(string location,
        string locationPrefix, ref List<AdConfig.AdEntry> entries, int attemptCount, bool ignoreTimers)
    {
        entries = EntriesOf(location);
        var result = LocationRules(ServiceRules(eShowInterstitialResult.SUCCESS, location, ignoreTimers), location, locationPrefix, ref entries, attemptCount);
        if (entries is [{ Type: nameof(AdConfig.AdType.Reward) }, ..])
            RewardAdsTelemetry.UpdateRewardedAdsEligibility(result == eShowInterstitialResult.SUCCESS);
        return result;
    }

    protected virtual eShowInterstitialResult ServiceRules(eShowInterstitialResult result, string location, bool ignoreTimer)
    {
        if (m_Configuration is not { } configuration) return result | eShowInterstitialResult.ADVERTISEMENT_DISABLED;
        if (!configuration.Enabled) result |= eShowInterstitialResult.ADVERTISEMENT_DISABLED;
        if (!IsOnline) result |= eShowInterstitialResult.INTERNET_UNREACHABLE;
        if (m_IsFirstLaunch && !configuration.InterstitialsFirstRun && !location.Contains(HubButtonLocation, StringComparison.Ordinal))
            result |= eShowInterstitialResult.FIRST_LAUNCH_CHECK_FAILED;
        if (ignoreTimer) return result;

        if ((PlayTimeTrackerEvents.PlayTimeTracking?.TotalPlaytime ?? 0) < configuration.MinutesBeforeFirstAd)
            result |= eShowInterstitialResult.SHOW_MINUTES_BEFORE_FIRST_AD_FAILED;
        if (AdUtils.GetSecondsSinceInitialization(m_InitializationTime) < configuration.SecondsBeforeFirstAdForSession)
            result |= eShowInterstitialResult.SESSION_PLAY_TIME_BEFORE_FIRST_AD_FAILED;
        if (!configuration.IgnoreTimeLocations.Contains(location)
            && AdUtils.GetSecondsSinceDisplayed(AdvertisementHelper.LastShownTime) < AdvertisementHelper.Configuration.SecondsBetweenInterstitials)
            result |= eShowInterstitialResult.GLOBAL_TIMER_FAILED;
        return result;
    }

    protected virtual eShowInterstitialResult LocationRules(eShowInterstitialResult result,
        string location, string locationPrefix, ref List<AdConfig.AdEntry> entries, int attemptCount)
    {
        if (entries.Count == 0) return result | eShowInterstitialResult.NO_ADS_IN_LOCATION_ENABLED;
        if (MaxAdsPerDayShown(entries)) return result | eShowInterstitialResult.MAX_ADS_SHOWN_TODAY;
        if (locationPrefix != "" && IsEmptyAfterFilter(entries, it => string.IsNullOrEmpty(it.LocationPrefix) || it.LocationPrefix == locationPrefix))
            return result | eShowInterstitialResult.LOCATION_PREFIX_UNDEFINED;
        foreach (var rule in AdvertisementHelper.Configuration.ConditionalLocations)
            if (IsSuppressed(rule) && IsEmptyAfterFilter(entries, it => it.IsWhiteListed)) return result | eShowInterstitialResult.CONDITIONAL_LOCATION_SHOWN;
        if (IsEmptyAfterFilter(entries, it => FrequencyCheck(it, attemptCount, location))) return result | eShowInterstitialResult.FREQUENCY_CHECK_FAILED;
        if (IsEmptyAfterFilter(entries, TimerCheck)) return result | eShowInterstitialResult.AD_TIMER_FAILED;
        return IsEmptyAfterFilter(entries, it => it.CheckRequiredKeys()) ? result | eShowInterstitialResult.REQUIRED_KEY_CHECK_FAILED : result;
    }

    static bool IsEmptyAfterFilter(List<AdConfig.AdEntry> entries, Predicate<AdConfig.AdEntry> mayStay)
    {
        entries.RemoveAll(it => !mayStay(it));
        return entries.Count == 0;
    }

    bool IsSuppressed(Configurations.AdvertisementAdConfig.ConditionalRule rule)
    {
        if (rule.ServicesToCheck.Count > 0 && !rule.ServicesToCheck.Contains(m_ModuleKey)) return false;
        string[] services = [.. rule.ServicesToCheck.OfType<string>()];
        return rule.LocationsCheckedForCondition.Any(it => it != null && AdvertisementStatusHandler.DidShowAdAtLocation(it, services))
            && rule.SkipDisplayForTheseLocations.Contains(AdvertisementHelper.LocationBeingShown);
    }

    protected virtual bool FrequencyCheck(AdConfig.AdEntry entry, int attemptCount, string location)
    {
        int interval = AdvertisementHelper.IsPaidUser() ? entry.PaidFrequency : entry.UnpaidFrequency;
        return interval != 0 && attemptCount % interval == 0;
    }

    protected virtual bool TimerCheck(AdConfig.AdEntry entry) => m_Configuration!.IgnoreTimeLocations.Contains(entry.Location ?? "")
        || !m_LocationTimer.TryGetValue(entry.Location ?? "", out double lastShownTime)
        || AdUtils.GetSecondsSinceDisplayed(lastShownTime) >= entry.SecondsBetweenInterstitials;

    /// <summary>Screens ask this before any ad is shown, so a new day has to start here as well.</summary>
    public bool MaxAdsPerDayShown(List<AdConfig.AdEntry> entries)
    {
        if (SaveManager.Instance.Load(ADS_SHOWN_TODAY_COUNT, 0) > 0) UpdateMaxAdsTimeStamp(AdConfig.AdType.Reward);
        int shown = SaveManager.Instance.Load(ADS_SHOWN_TODAY_COUNT, 0);
        return entries.Exists(it => it is { Type: nameof(AdConfig.AdType.Reward), MaxAdsPerDay: not 0 } && shown >= it.MaxAdsPerDay);
    }

    /// <summary>True if all entries are loaded, null if none could be checked.</summary>
    public bool? CheckAdLoadStatus(List<AdConfig.AdEntry> entries)
    {
        bool? isLoaded = null;
        foreach (var entry in entries)
        {
            isLoaded = entry.AdType() switch
            {
                AdConfig.AdType.Interstitial => IsInterstitialLoaded(entry),
                AdConfig.AdType.Video => IsVideoAdLoaded(entry),
                AdConfig.AdType.Reward => IsRewardAdLoaded(entry),
                AdConfig.AdType.HubButton => IsHubButtonAdLoaded(entry),
                _ => isLoaded,
            };
            if (isLoaded == false) return false;
        }
        return isLoaded;
    }

    public void PreloadService(Action<bool>? callback)
    {
        var entries = m_Configuration is { Enabled: true } && IsOnline
            ? Sorted(m_Configuration.Locations.Where(it => it.Enabled).DistinctBy(it => (it.Id, it.Type))) : [];
        if (entries.Count == 0) callback?.Invoke(false);
        else if (CheckAdLoadStatus(entries) == true) callback?.Invoke(true);
        else HandlePreloadAdvertisement(entries, callback);
    }

    public void PreLoadAdvertisement(string location, string locationPrefix, int attemptCount, Action<bool>? callback) =>
        PreloadAdvertisement(location, locationPrefix, attemptCount, callback);

    public void PreloadAdvertisement(string location, string locationPrefix, int attemptCount, Action<bool>? callback)
    {
        var entries = m_Configuration is { Enabled: true } && IsOnline ? Sorted(EntriesOf(location)) : [];
        if (!entries.Exists(it => FrequencyCheck(it, attemptCount, location)))
        {
            callback?.Invoke(false);
            return;
        }
        if (CheckAdLoadStatus(entries) == true)
        {
            callback?.Invoke(true);
            return;
        }
        foreach (var entry in entries) UpdateMaxAdsTimeStamp(entry.AdType());
        if (MaxAdsPerDayShown(entries)) callback?.Invoke(false);
        else HandlePreloadAdvertisement(entries, callback);
    }

    public virtual void ShowInterstitial(string location, string locationPrefix, float reward, int attemptCount, Action<bool>? callback, bool ignoreTimers)
    {
        List<AdConfig.AdEntry> entries = [];
        var result = CanShowInterstitial(location, locationPrefix, ref entries, attemptCount, ignoreTimers);
        bool isExcluded = (result & (eShowInterstitialResult.FIRST_LAUNCH_CHECK_FAILED | eShowInterstitialResult.SHOW_MINUTES_BEFORE_FIRST_AD_FAILED)) != 0
            || ((result & eShowInterstitialResult.FREQUENCY_CHECK_FAILED) != 0 && AdvertisementHelper.IsPaidUser());
        VorelTelemetry.SetUserProperty("AD_INTERSTITIAL_ELIGIBLE", (!isExcluded).ToString());
        if (result == eShowInterstitialResult.SUCCESS) Show(entries, reward, callback);
        else callback?.Invoke(false);
    }

    /// <summary>Skips all rules.</summary>
    public virtual void ShowAd(string location, float reward, Action<bool>? callback) => Show(EntriesOf(location), reward, callback);

    void Show(List<AdConfig.AdEntry> entries, float reward, Action<bool>? callback)
    {
        entries = Sorted(entries);
        (AdRewardInfo ??= new()).Amount = reward;
        AdvertisementHelper.MoveToNextService();
        if (m_Configuration is not { PreloadRequired: true } || CheckAdLoadStatus(entries) != false)
        {
            HandleAd(entries, callback);
            return;
        }
        foreach (var entry in entries)
        {
            var telemetryEvent = AdvertisementTelemetry.GetTelemetryEvent(new(AdHandler.AD_DISPLAY_REQUEST, entry, m_ModuleKey.ToUpperInvariant(), true));
            telemetryEvent.AddParameter(AdHandler.ERROR_CODE, "NO_AD_CACHED");
            AdvertisementTelemetry.LogEvent(telemetryEvent);
        }
        callback?.Invoke(false);
    }

    protected virtual void HandleAd(List<AdConfig.AdEntry> entries, Action<bool>? callback)
    {
        if (m_Configuration!.PreloadRequired) Play();
        else
        {
            m_CurrentAdHandler = null;
            CurrentInstance?.ManagePreloadAd(entries, isReady =>
            {
                if (isReady) Play();
                else callback?.Invoke(false);
            }, null);
        }
        foreach (var entry in entries)
            if (!m_Configuration.IgnoreTimeLocations.Contains(entry.Location ?? "")) m_LocationTimer[entry.Location ?? ""] = AdUtils.GetUnixTimestamp();

        void Play()
        {
            m_CurrentAdHandler = null;
            CurrentInstance?.ManageAd(entries, callback, m_Configuration.TestModeEnabled);
        }
    }

    protected virtual void HandlePreloadAdvertisement(List<AdConfig.AdEntry> entries, Action<bool>? callback)
    {
        m_CurrentAdHandler = null;
        CurrentInstance?.ManagePreloadAd(entries, callback, OnCacheSuccess);
    }
}
