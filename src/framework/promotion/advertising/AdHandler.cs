using Vorel.Advertising.Debugging;
using Vorel.Analytics;
using Vorel.Utilities;

namespace Vorel.Advertising;

/// <summary>Handles one request from start to end: tries one entry after the other, waits for the network's answer and reports it.
/// Destroying its node ends the request and invokes the caller's callback.</summary>
public partial class AdHandler : Component
{
    public const string HANDLER_PREFIX = "AdHandler", AD_START = "StartAd", AD_DISPLAY_REQUEST = "ADDISPLAYREQUEST", AD_CACHE_REQUEST = "ADCACHEREQUEST",
        AD_FAILED = "ADFAILED", ERROR_CODE = "error_code", CACHE_RESULT = "ADCACHERESULT", UNKNOWN_LOCATION = "UNKNOWN", AD_IMPRESSION = "ADIMPRESSION",
        FIRST_IMPRESSION = "FIRST_IMPRESSION", PREVIOUS_NETWORK = "previous_network", AD_COMPLETED = "CompleteAd", CACHE_REWARDED_AD_SUCCESS = "success",
        CACHE_REWARDED_AD_FAIL = "failure", NONE = "NONE";

    IReadOnlyList<AdConfig.AdEntry> m_AdEntryList = [];
    Action<bool>? m_Callback;
    Action<AdConfig.AdEntry>? m_OnCacheSuccess;
    Action<AdConfig.AdEntry, AdWrapper.eCacheStatus>? m_RefreshCacheCallback;
    protected AdConfig.AdEntry m_AdBeingProcessed;
    bool m_AdFailed, m_PreloadSuccess, m_PreloadFailed, m_AdSuccess, m_IsPreloadAction, m_RewardGiven;
    bool m_IsCurrentlyProcessingAd = true;                          // idle until a request is given
    protected AdConfig.AdType m_AdType = AdConfig.AdType.Interstitial;
    protected AdStatusListener m_Listener = AdStatusListener.DEFAULT_SERVICE;
    AdService? m_Service;
    Timer? m_AdHandlerTimer;
    int m_CurrentAdEntryIndex, m_WaitTime = AdStatusListener.DEFAULT_WAIT_TIME;
    double m_AdTimeAtStart, m_AdDuration;

    public AdConfig.AdType AdType => m_AdType;
    public bool IsDestroyed { get; private set; }

    public event Action<AdConfig.AdEntry, AdWrapper.eCacheStatus> RefreshCacheCallback
    {
        add => m_RefreshCacheCallback = m_RefreshCacheCallback - value + value;
        remove => m_RefreshCacheCallback -= value;
    }

    protected override void OnCreated()
    {
        m_Service = AdvertisementHelper.GetAdServiceFromName(Node.Name.Replace(HANDLER_PREFIX, "", StringComparison.Ordinal));
        if (m_Service == null) return;
        m_WaitTime = m_Service.Advertisement.Configuration?.AdHandlerWaitTime ?? m_WaitTime;
        m_Listener = m_Service.Listener;
        m_Listener.OnAdStatusReceived += OnCallbackReceived;
        AdvertisementConsole.LogServiceResponse(AdvertisementConsole.eLevel.INFO, $"{Node.Name} : Service processing Ad: {m_Service.ServiceName}");
    }

    public virtual void ManageAd(IReadOnlyList<AdConfig.AdEntry> entries, Action<bool>? callback, bool testMode) => InitHandler(entries, callback, false, null);

    public virtual void ManagePreloadAd(IReadOnlyList<AdConfig.AdEntry> entries, Action<bool>? callback, Action<AdConfig.AdEntry>? onCacheSuccess) =>
        InitHandler(entries, callback, true, onCacheSuccess);

    protected virtual void InitHandler(IReadOnlyList<AdConfig.AdEntry> entries,
        Action<bool>? callback, bool isPreloading, Action<AdConfig.AdEntry>? onCacheSuccess)
    {
        (m_AdEntryList, m_Callback, m_IsPreloadAction) = (entries, callback, isPreloading);
        if (isPreloading) m_OnCacheSuccess = onCacheSuccess;
        m_IsCurrentlyProcessingAd = false;
    }

    protected override void OnFrame()
    {
        if (!m_IsCurrentlyProcessingAd)
        {
            m_IsCurrentlyProcessingAd = true;
            if (m_CurrentAdEntryIndex < m_AdEntryList.Count) ProcessEntry(m_AdEntryList[m_CurrentAdEntryIndex++]);
            else CleanUpHandler();
        }
        m_AdHandlerTimer?.Update();
    }

    void ProcessEntry(AdConfig.AdEntry entry)
    {
        m_AdBeingProcessed = entry;
        AdvertisementHelper.CurrentAdType = m_AdType = entry.AdType();
        if (m_IsPreloadAction) PreLoadAdService(entry.Id ?? "");
        else CallService();
    }

    /// <summary>Sends the status first, because every status stops the timer.</summary>
    protected virtual void PreLoadAdService(string id)
    {
        m_Listener.SendServiceStatus(AdvertisementServiceStatus.AdCacheRequested);
        m_Listener.StartAdvertisementTimer(AdvertisementTimerTracker.eTimerType.AD_CACHING, m_WaitTime);
        if (m_AdType == AdConfig.AdType.Interstitial) LoadInterstitialAd(id);
        else if (m_AdType == AdConfig.AdType.Video) LoadVideoAd(id);
        else if (m_AdType == AdConfig.AdType.Reward) LoadRewardedAd(id);
        else if (m_AdType == AdConfig.AdType.HubButton) LoadHubButtonAd(id);
    }

    /// <summary>Overridden by a network to load an ad.</summary>
    protected virtual void LoadInterstitialAd(string id) { }
    protected virtual void LoadVideoAd(string id) { }
    protected virtual void LoadRewardedAd(string id) { }
    protected virtual void LoadHubButtonAd(string id) { }

    protected virtual void CallService()
    {
        Report(AD_DISPLAY_REQUEST, false);
        Report(AD_DISPLAY_REQUEST, true, NONE);
        m_AdTimeAtStart = AdUtils.GetUnixTimestamp();
        m_Listener.SendServiceStatus(AdvertisementServiceStatus.AdDisplayRequested);
        m_Listener.StartAdvertisementTimer(AdvertisementTimerTracker.eTimerType.AD_DISPLAY, m_WaitTime);
        LogTelemetry(AD_START, false);
    }

    void Report(string name, bool mediation, string? error = null)
    {
        var telemetryEvent = AdvertisementTelemetry.GetTelemetryEvent(new(name, m_AdBeingProcessed, m_Listener.AdInfo.ServiceName, mediation));
        if (error != null) telemetryEvent.AddParameter(ERROR_CODE, error);
        AdvertisementTelemetry.LogEvent(telemetryEvent);
    }

    protected virtual void OnCallbackReceived(AdStatusListener? listener)
    {
        if (listener == null) return;
        if (m_IsPreloadAction)
        {
            string location = string.IsNullOrEmpty(m_AdBeingProcessed.Location) ? UNKNOWN_LOCATION : m_AdBeingProcessed.Location.ToUpperInvariant();
            VorelTelemetry.LogEvent($"{CACHE_RESULT}.{location}.{listener.AdInfo.ServiceName}.{listener.Status}");
        }
        listener.StopAdvertisementTimer();
        switch (listener.Status)
        {
            case AdvertisementServiceStatus.AdDisplayTimedOut:
                Report(AD_FAILED, true, listener.Status.ToString());
                AttemptNextAdEntry();
                break;
            case AdvertisementServiceStatus.AdDisplayed:
                m_AdDuration = 0;
                AdvertisementTelemetry.SaveAdCount(m_AdBeingProcessed.AdType());
                LogTelemetry(AD_IMPRESSION, true);
                break;
            case AdvertisementServiceStatus.AdDisplayFailed:
                Report(AD_FAILED, true, listener.Status.ToString());
                if (m_AdBeingProcessed.AdType() == AdConfig.AdType.Reward) CleanUpHandler();
                else AttemptNextAdEntry();
                break;
            case AdvertisementServiceStatus.AdDismissed:
                m_AdDuration = GetAdDuration();
                LogTelemetry(AD_COMPLETED, false);
                FinishAdCycle();
                break;
            case AdvertisementServiceStatus.AdCacheSucess:
                m_OnCacheSuccess?.Invoke(m_AdBeingProcessed);
                FinishAdCycle();
                break;
            case AdvertisementServiceStatus.AdCacheFailed or AdvertisementServiceStatus.AdCacheTimedOut:
                Report(AD_CACHE_REQUEST, true, listener.Status.ToString());
                AttemptNextAdEntry();
                break;
        }
    }

    protected double GetAdDuration() => AdUtils.GetUnixTimestamp() - m_AdTimeAtStart;

    protected void LogTelemetry(string eventName, bool trackPreviousService)
    {
        string service = m_Listener.AdInfo.ServiceName, duration = m_AdDuration.ToString(CultureInfo.InvariantCulture);
        AdvertisementTelemetry.LogEvent(AdvertisementTelemetry.GetTelemetryEvent(new(eventName, m_AdBeingProcessed, service)));
        AdvertisementTelemetry.LogEvent(AdvertisementTelemetry.GetTelemetryEvent(new($"{eventName}.{service}", m_AdBeingProcessed, service, true, duration)));
        var telemetryEvent = AdvertisementTelemetry.GetTelemetryEvent(new(eventName, m_AdBeingProcessed, service, true, duration));
        if (trackPreviousService)
            telemetryEvent.AddParameter(PREVIOUS_NETWORK, AdvertisementHelper.LastServedService is "" ? FIRST_IMPRESSION : AdvertisementHelper.LastServedService);
        AdvertisementTelemetry.LogEvent(telemetryEvent);
    }

    protected override void OnFocused(bool on)
    {
        if (on) m_Listener.ResumeTimer();
    }
}
