using Vorel.Advertising.Configurations;
using Vorel.Configurations;
using Vorel.Networking;
using Vorel.Saving;
using Vorel.VorelNetwork;

namespace Vorel.Advertising;

/// <summary>One ad network: its locations, their rules, and the handler of the current request.</summary>
public abstract partial class AdWrapper
{
    public const string HubButtonLocation = "HubButton", FIRST_SHOWN_DAILY_AD = "FirstShownDailyAd", ADS_SHOWN_TODAY_COUNT = "AdsShownTodayCount",
        MASTER_KEY_PATH = "MasterKeys/", FILE_EXTENSION = ".json";
    public const int FULL_DAY = 24;

    [Flags]
    public enum eShowInterstitialResult
    {
        SUCCESS = 0,
        ADVERTISEMENT_DISABLED = 1,
        INTERNET_UNREACHABLE = 2,
        FIRST_LAUNCH_CHECK_FAILED = 4,
        SHOW_MINUTES_BEFORE_FIRST_AD_FAILED = 8,
        NO_ADS_IN_LOCATION_ENABLED = 16,
        LOCATION_PREFIX_UNDEFINED = 32,
        PROMO_TOGGLE_DISABLED = 64,
        GLOBAL_TIMER_FAILED = 128,
        FREQUENCY_CHECK_FAILED = 256,
        AD_TIMER_FAILED = 512,
        REQUIRED_KEY_CHECK_FAILED = 1024,
        CONDITIONAL_LOCATION_SHOWN = 2048,
        MAX_ADS_SHOWN_TODAY = 4096,
        SESSION_PLAY_TIME_BEFORE_FIRST_AD_FAILED = 8192,
    }

    public enum eCacheStatus { UNKNOWN, SUCCESS, FAILED }
    public enum eSDKType { CrossPromo, ThirdParty }

    protected AdHandler? m_CurrentAdHandler;
    protected AdWrapperConfiguration? m_Configuration;
    string FIRST_LAUNCH_KEY = "", m_ModuleKey = nameof(AdWrapper);
    readonly Dictionary<string, double> m_LocationTimer = [];
    readonly OrderedDictionary<AdConfig.AdEntry, eCacheStatus> m_CacheMap = [];
    double m_InitializationTime;
    bool m_IsFirstLaunch = true, m_IsInitialized;
    protected bool m_IsUpdatedFromServer;
    MasterKey? m_MasterKey;

    public bool m_IsAdFeaturesIntialized { get; set; }
    public AdWrapperConfiguration? Configuration => m_Configuration;
    public bool Initialized => m_IsInitialized;
    public AdConfig.AdEntry CachedAd { get; private set; } = AdConfig.AdEntry.Empty;
    public AdRewardInfo? AdRewardInfo { get; private set; }
    public bool IsSdkKeyValid => IsValidSDKKey();
    public eSDKType GetSDKType() => IsAdsSDK() ? eSDKType.ThirdParty : eSDKType.CrossPromo;

    public AdHandler? CurrentInstance
    {
        get
        {
            CreateInstance();
            return m_CurrentAdHandler;
        }
    }

    public static void RegisterService<T>(string moduleKey) where T : AdWrapper, new()
    {
        if (!AdvertisementHelper.CanRegisterService(moduleKey)) return;
        var wrapper = new T { m_ModuleKey = moduleKey };
        AdvertisementHelper.RegisterAdvertisement(wrapper, moduleKey);
        wrapper.OnWrapperLoaded();
        wrapper.CreateConfiguration();
    }

    public static bool IsInitialized<T>() where T : AdWrapper => AdvertisementHelper.GetAdWrapper<T>()?.m_IsInitialized ?? false;

    public abstract void CreateInstance();
    protected abstract AdWrapperConfiguration? GetWrapperConfiguration();
    public virtual bool IsAdsSDK() => true;
    public virtual bool? IsRewardAdLoaded(AdConfig.AdEntry entry) => false;
    public virtual bool? IsInterstitialLoaded(AdConfig.AdEntry entry) => false;
    public virtual bool? IsVideoAdLoaded(AdConfig.AdEntry entry) => false;
    public virtual bool? IsHubButtonAdLoaded(AdConfig.AdEntry entry) => false;
    public virtual bool? IsRewardAdLoaded(string adUnit) => null;
    public virtual bool? IsInterstitialLoaded(string adUnit) => null;
    protected virtual bool IsValidSDKKey() => false;

    /// <summary>Names the node before it adds the handler, which finds its service by that name.</summary>
    public T GetHandlerInstance<T>() where T : AdHandler, new()
    {
        if (m_CurrentAdHandler == null) m_CurrentAdHandler = new Node(m_ModuleKey.ToUpperInvariant() + AdHandler.HANDLER_PREFIX).Add<T>();
        return (T)m_CurrentAdHandler;
    }

    public void CleanHandlerInstance() => m_CurrentAdHandler = null;
    public void TriggerTimedCleanUp() => m_CurrentAdHandler?.StartTimedCleanUp();

    public virtual void LoadMasterKey()
    {
        if (m_MasterKey != null) return;
        m_MasterKey = new(MASTER_KEY_PATH + m_ModuleKey.ToLowerInvariant());
        m_MasterKey.Load(m_ModuleKey);
    }

    protected virtual void OnWrapperLoaded()
    {
        FIRST_LAUNCH_KEY = m_ModuleKey + "_FirstLaunch";
        m_IsFirstLaunch = SaveManager.Instance.Load(FIRST_LAUNCH_KEY, true) && (VorelNetworkService.User?.UserTelemetry.TotalNbInstall ?? 0) < 2;
        SaveManager.Instance.Save(FIRST_LAUNCH_KEY, false);
    }

    /// <summary>Stored before it is loaded, because the response may arrive during the call.</summary>
    protected virtual void CreateConfiguration()
    {
        if (m_Configuration != null || GetWrapperConfiguration() is not { } configuration) return;
        m_Configuration = configuration;
        configuration.ServerResponseReceived -= OnResponseReceivedFromServer;
        configuration.ServerResponseReceived += OnResponseReceivedFromServer;
        configuration.Load();
    }

    protected virtual void OnResponseReceivedFromServer(DynamicConfiguration configuration)
    {
        m_IsUpdatedFromServer = true;
        if (AdvertisementHelper.Initialized) AdvertisementHelper.InitializeServices();
    }

    public virtual void Initialize()
    {
        if (m_IsInitialized || !m_IsUpdatedFromServer) return;
        VorelInternetReachability.Instance.ReachabilityChanged += OnInternetStatusChanged;
        m_IsInitialized = true;
    }

    void OnInternetStatusChanged(bool isReachable)
    {
        if (isReachable) CreateConfiguration();
    }

    protected void SetInitComplete()
    {
        if (m_Configuration is not { Enabled: true }) return;
        AdvertisementHelper.UpdateReadyStatus();
        LoadAdIdsForCache();
        if (m_Configuration.PreloadOnInitialize) PreloadService(null);
        m_InitializationTime = AdUtils.GetUnixTimestamp();
    }

    /// <summary>Equal entries share one status.</summary>
    protected virtual void LoadAdIdsForCache()
    {
        foreach (var entry in m_Configuration?.Locations ?? []) m_CacheMap.TryAdd(entry, eCacheStatus.UNKNOWN);
    }

    public virtual void RefreshCache()
    {
        var typesById = new Dictionary<string, string?>();
        foreach (var entry in m_CacheMap.Keys.ToArray())
        {
            if (typesById.TryAdd(entry.Id ?? "", entry.Type)) continue;
            if (typesById[entry.Id ?? ""] == entry.Type) m_CacheMap.Remove(entry);
        }
        m_CurrentAdHandler = null;
        if (CurrentInstance is not { } handler) return;
        handler.RefreshCacheCallback += (entry, status) => m_CacheMap[entry] = status;
        handler.ManagePreloadAd([.. m_CacheMap.Keys.OrderBy(it => it.Priority)], null, OnCacheSuccess);
    }

    void OnCacheSuccess(AdConfig.AdEntry entry) => CachedAd = entry;

    /// <summary>The daily limit of rewarded ads runs from the first one shown.</summary>
    public void UpdateMaxAdsTimeStamp(AdConfig.AdType adType)
    {
        if (adType != AdConfig.AdType.Reward) return;
        var store = SaveManager.Instance;
        float now = AdUtils.GetValidatedUnixTimestamp();
        if (store.Load(ADS_SHOWN_TODAY_COUNT, 0) == 0) store.Save(FIRST_SHOWN_DAILY_AD, now, true);
        if (Math.Truncate(Math.Abs(now - store.Load(FIRST_SHOWN_DAILY_AD, now)) / 3600) < FULL_DAY) return;      // Abs: the clock may have been set back
        store.Save(FIRST_SHOWN_DAILY_AD, now, true);
        store.Save(ADS_SHOWN_TODAY_COUNT, 0, true);
    }
}
