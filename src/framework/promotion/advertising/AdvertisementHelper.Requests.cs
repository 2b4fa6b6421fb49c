using Vorel.Flow;
using Vorel.Saving;
using Vorel.Settings.Configurations;
using Vorel.VorelNetwork;

namespace Vorel.Advertising;

/// <summary>Handles one request at a time and tries the services in turn until one succeeds.</summary>
public static partial class AdvertisementHelper
{
    static string CurrentView => FlowManager.Current?.CurrentView?.Node.Name ?? "";

    static void Preload(string location, bool ignoresTimers, AdRequest.eType type)
    {
        m_IgnorePlaytimeTimer = ignoresTimers;
        EnqueueRequest(new(location, 0, "") { IgnoreTimersValue = ignoresTimers }, type);
    }

    static void EnqueueRequest(Advertisement ad, AdRequest.eType type)
    {
        AdRequestQueue.Add(new(ad, type) { ViewLocation = CurrentView });
        ProcessQueue();
    }

    // The parents' switch does not apply to the button that opens the "more games" page.
    static bool IsAllowedAt(string location) => Configuration.Enabled && !Configuration.ListOfDisabledLocations.Contains(location)
        && (location.Contains("HubButton", StringComparison.Ordinal) || (m_IsAdvertisementEnabled ?? UserPreferences.AreAdvertisementsEnabled()));

    public static bool CanShowAdvertisement(string location, bool ignoreTimer)
    {
        if (!IsAllowedAt(location) || Configuration.AdServices.Count == 0 || m_CurrentProcessingAdService != null) return false;
        int attempts = m_LocationAttemptCount.GetValueOrDefault(location);
        return ConfiguredServices.Any(it => it.Advertisement.CanShowInterstitial(location,
            m_LocationPrefix, attempts, ignoreTimer) == AdWrapper.eShowInterstitialResult.SUCCESS);
    }

    public static bool IsBeingFetched(string location) => m_CurrentProcessingAdService != null && m_LocationBeingCached == location;

    static void ProcessQueue()
    {
        while (m_CurrentProcessingAdService == null && m_CurrentProcessingAdRequest == null && AdRequestQueue.Get() is { } request)
        {
            if (request.Ad == null) continue;
            m_CurrentProcessingAdRequest = request;
            if (request.Type is AdRequest.eType.PRELOAD_AD or AdRequest.eType.PRELOAD_REWARD_AD) PreloadAd(request.Ad);
            else DisplayAd(request);
        }
    }

    static void PreloadAd(Advertisement ad)
    {
        m_LocationBeingCached = ad.Location;
        if (CanShowAdvertisement(ad.Location, ad.IgnoreTimersValue))
        {
            QueueServices();
            CacheAdvertisement();
            return;
        }
        m_ListOfAdServices.Clear();
        PreloadCallback(false);
    }

    static bool IsRewardPreload => m_CurrentProcessingAdRequest?.Type == AdRequest.eType.PRELOAD_REWARD_AD;
    static void PreloadCallback(bool result) => (IsRewardPreload ? (Action<bool>)RewardAdResultPreloadCallback : AdResultPreloadCallback)(result);

    static void CacheAdvertisement()
    {
        while (m_ListOfAdServices.TryDequeue(out string? name))
        {
            m_CurrentProcessingAdService = GetAdServiceFromName(name.ToUpperInvariant()) ?? m_CurrentProcessingAdService;
            if (IsRewardPreload)
            {
                if (RewardedAdFailedToShow) onRewardPreloadResult?.Invoke(false, m_LocationBeingCached);
                if (m_CurrentProcessingAdService is { } it && !it.Advertisement.IsAdsSDK()) continue;
            }
            if (m_CurrentProcessingAdService is not { } service)
            {
                PreloadCallback(false);
                return;
            }
            service.Listener.SendServiceStatus(AdvertisementServiceStatus.AdCacheRequested);
            service.Advertisement.PreloadAdvertisement(m_LocationBeingCached, m_LocationPrefix, 0, PreloadCallback);
            return;
        }
        FinishedCaching();
    }

    static void AdResultPreloadCallback(bool result)
    {
        string location = m_LocationBeingCached;
        bool isFinal = result || m_ListOfAdServices.Count == 0;
        if (result) FinishedCaching();
        else CacheAdvertisement();
        if (isFinal) onPreloadResult?.Invoke(result, location);
    }

    static void RewardAdResultPreloadCallback(bool success)
    {
        string location = m_LocationBeingCached;
        if (success)
        {
            m_LastCachedRewardAd = m_CurrentProcessingAdService?.Advertisement.CachedAd ?? AdConfig.AdEntry.Empty;
            FinishedCaching();
        }
        else CacheAdvertisement();
        RewardAdsTelemetry.UpdateRewardedAdsEligibility(success);
        onRewardPreloadResult?.Invoke(success, location);
    }

    static void FinishedCaching()
    {
        m_LocationBeingCached = "";
        FinishRequest();
    }

    static void FinishRequest()
    {
        m_CurrentProcessingAdService?.Advertisement.CleanHandlerInstance();
        (m_CurrentProcessingAdService, m_CurrentProcessingAdRequest) = (null, null);
        m_ListOfAdServices.Clear();
        ProcessQueue();
    }

    static void DisplayAd(AdRequest request)
    {
        var ad = request.Ad!;
        m_ViewLocation = CurrentView;
        if (!IsAllowedAt(ad.Location) || !HouseNetwork.IsAvailable
            || m_ViewLocation == "" || m_ViewLocation != request.ViewLocation)
        {
            Fail();
            return;
        }
        QueueServices();
        if (m_ListOfAdServices.Count == 0)
        {
            Fail();
            return;
        }
        (m_LocationBeingShown, m_LocationPrefix, m_IsAttemptingToShowAd) = (ad.Location, ad.LocationPrefix, true);
        IncreaseAttempt();
        m_RequestedReward = ad.RewardValue;
        ShowAd(ad.IgnoreTimersValue);
    }

    static void Fail()
    {
        m_ViewLocation = "";
        onAdFailure?.Invoke();
        ShowAdvertisementFinished();
    }

    static void ShowAd(bool ignoreTimers)
    {
        if (m_ListOfAdServices.Count == 0 || CurrentView != m_ViewLocation || !CanShowAdvertisements())
        {
            Fail();
            return;
        }
        string name = m_ListOfAdServices.Dequeue();
        ignoreTimers = m_CurrentProcessingAdRequest?.Ad?.IgnoreTimersValue ?? ignoreTimers;
        m_CurrentProcessingAdService = GetAdServiceFromName(name.ToUpperInvariant()) ?? m_CurrentProcessingAdService;
        if (m_CurrentProcessingAdService is not { } service)
        {
            AdResultCallback(false);
            return;
        }
        service.Listener.SendServiceStatus(AdvertisementServiceStatus.AdDisplayRequested);
        if (ignoreTimers) service.Advertisement.ShowAd(m_LocationBeingShown, m_RequestedReward, AdResultCallback);
        else
            service.Advertisement.ShowInterstitial(m_LocationBeingShown, m_LocationPrefix,
                m_RequestedReward, m_LocationAttemptCount.GetValueOrDefault(m_LocationBeingShown), AdResultCallback, false);
    }

    static void AdResultCallback(bool success)
    {
        if (!success)
        {
            ShowAd(false);
            return;
        }
        var service = m_CurrentProcessingAdService!;
        var store = SaveManager.Instance;
        store.Save(LAST_SUCCESSFUL_SERVICE, m_LastServedService = service.ServiceName, true);
        foreach (var it in m_Advertisements.Values) it.Listener.DidSucceedLastAttempt = it == service;
        if (CurrentAdType != AdConfig.AdType.HubButton) LastShownTime = AdUtils.GetUnixTimestamp();
        service.Advertisement.UpdateMaxAdsTimeStamp(CurrentAdType);
        if (CurrentAdType == AdConfig.AdType.Reward) store.Save(AdWrapper.ADS_SHOWN_TODAY_COUNT, store.Load(AdWrapper.ADS_SHOWN_TODAY_COUNT, 0) + 1, true);
        onAdSuccess?.Invoke();
        ShowAdvertisementFinished();
    }

    static void ShowAdvertisementFinished()
    {
        m_IsAttemptingToShowAd = false;
        (m_LocationBeingShown, CurrentAdType, m_RequestedReward) = ("", AdConfig.AdType.None, 0);
        m_CurrentProcessingAdService?.Advertisement.CleanHandlerInstance();
        (m_CurrentProcessingAdService, m_CurrentProcessingAdRequest) = (null, null);
        m_ListOfAdServices.Clear();
        onAdResult?.Invoke();
        ProcessQueue();
    }

    // Counts one more attempt at the location being shown and returns the total.
    static int IncreaseAttempt()
    {
        string location = m_LocationBeingShown;
        if (location == "") return 0;
        int count = SaveManager.Instance.Load(location, m_LocationAttemptCount.GetValueOrDefault(location)) + 1;
        m_LocationAttemptCount[location] = count;
        SaveManager.Instance.Save(location, count, true);
        return count;
    }

    public static void ResetAttemptCount()
    {
        foreach (string location in m_LocationAttemptCount.Keys) SaveManager.Instance.Remove(location);
        m_LocationAttemptCount.Clear();
    }
}
