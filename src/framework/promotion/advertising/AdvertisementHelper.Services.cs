using Vorel.Advertising.Configurations;
using Vorel.Analytics;
using Vorel.Configurations;
using Vorel.Saving;

namespace Vorel.Advertising;

/// <summary>Startup and the registered ad networks.</summary>
public static partial class AdvertisementHelper
{
    /// <summary>Created and loaded on first use. Stored before it is loaded, because the response may arrive during the call.</summary>
    public static AdvertisementHelperConfiguration Configuration
    {
        get
        {
            if (m_Configuration is { Exists: true }) return m_Configuration;
            var configuration = m_Configuration = DynamicConfiguration.Create<AdvertisementHelperConfiguration>();
            configuration.ServerResponseReceived += OnServerResponseReceived;
            configuration.Load();
            return configuration;
        }
    }

    public static void Initialize()
    {
        if (m_InitializeStarted) return;
        m_InitializeStarted = true;
        var store = SaveManager.Instance;
        m_LastCountryInitialized = store.Load(LAST_COUNTRY_INITIALIZED, DataServerClient.ClientCountryCode);
        m_AdServiceIndex = store.Load(ADVERTISEMENT_INDEX_SAVE_KEY, m_AdServiceIndex);
        m_LastServedService = store.Load(LAST_SUCCESSFUL_SERVICE, m_LastServedService);
        AdvertisementTelemetry.LoadAdWatchedCount();
        IsPaidUser = AdStoreInfo.IsPaidUser;
        if (m_Configuration is not { Exists: true }) _ = Configuration;
        else m_Configuration.Load();
    }

    static void OnServerResponseReceived(DynamicConfiguration configuration)
    {
        m_OnServerResponseReceived = true;
        CheckCountryChange(DataServerClient.ClientCountryCode);
        if (m_InitializeStarted) m_InitializeCompleted = true;
        VorelTelemetry.SetUserProperty("AD_PRIORITY_TYPE", ((AdvertisementHelperConfiguration)configuration).AdPriorityType.ToString());
        UpdateUnderageStatus();
        onServerResponse?.Invoke();
        if (m_InitializeCompleted) InitializeServices();            // a network's own response may have come first
    }

    public static bool CanRegisterService(string serviceName) => !m_Advertisements.ContainsKey(serviceName);
    public static void RegisterAdvertisement(AdWrapper advertisement, string serviceName) =>
        m_Advertisements[serviceName] = new(serviceName, advertisement, new(serviceName), 0);
    public static IReadOnlyList<AdService> RegisteredServices => [.. m_Advertisements.Values];
    public static bool HasAdServicesInRegistry() => m_Advertisements.Count > 0;
    public static AdService? GetAdServiceFromName(string name) => m_Advertisements.GetValueOrDefault(name);
    public static T? GetAdWrapper<T>() where T : AdWrapper => m_Advertisements.Values.Select(it => it.Advertisement).OfType<T>().FirstOrDefault();
    public static AdService? LastSuccessfullAdService => m_Advertisements.Values.FirstOrDefault(it => it.Listener.DidSucceedLastAttempt);
    public static bool IsUsing3rdPartySDK() => m_Advertisements.Values.Any(it => it.Advertisement.IsAdsSDK());
    public static bool IsUsingAdsSDKs(bool _) => IsUsing3rdPartySDK();
    public static bool IsAdBeingDisplayed() => m_CurrentProcessingAdService?.Listener.Status == AdvertisementServiceStatus.AdDisplayed;

    static IEnumerable<AdService> ConfiguredServices => m_Advertisements.Values.Where(it => Configuration.AdServices.Contains(it.ServiceName)).ToList();

    public static void InitializeServices()
    {
        if (!m_OnServerResponseReceived) return;
        foreach (var service in ConfiguredServices)
            if (!service.Advertisement.Initialized) service.Advertisement.Initialize();
    }

    public static void UpdateReadyStatus()
    {
        if (!ConfiguredServices.All(it => it.Advertisement.Initialized)) return;
        advertisementsReady?.Invoke();
        TimedAdService.Init();
    }

    public static void PreloadAllServices()
    {
        foreach (var service in RegisteredServices) service.Advertisement.PreloadService(null);
    }

    public static void PreloadService(AdService service, Action<bool>? callback) => service.Advertisement.PreloadService(callback);

    public static void PreloadService(string serviceName, Action<bool>? callback)
    {
        if (!string.IsNullOrEmpty(serviceName) && GetAdServiceFromName(serviceName.ToUpperInvariant()) is { } service) PreloadService(service, callback);
    }

    public static void RefreshCache()
    {
        if (m_CurrentProcessingAdService != null) return;
        foreach (var service in ConfiguredServices)
        {
            if (service.Advertisement.Configuration is not { Enabled: true } || service.Listener.RefreshRequested) continue;
            service.Listener.RefreshRequested = true;
            service.Advertisement.RefreshCache();
        }
    }

    public static bool IsCacheRefreshing() => ConfiguredServices.Any(it => it.Advertisement.Configuration is { Enabled: true } && it.Listener.RefreshRequested);

    /// <summary>With CYCLE, the next request starts with another service.</summary>
    public static void MoveToNextService()
    {
        if (Configuration.AdPriorityType != PriorityType.CYCLE) return;
        if (++m_AdServiceIndex >= Configuration.AdServices.Count) m_AdServiceIndex = 0;
        SaveManager.Instance.Save(ADVERTISEMENT_INDEX_SAVE_KEY, m_AdServiceIndex, true);
    }

    static void QueueServices()
    {
        m_ListOfAdServices.Clear();
        foreach (string name in Configuration.AdServices) m_ListOfAdServices.Enqueue(name);
        if (Configuration.AdPriorityType != PriorityType.CYCLE || m_ListOfAdServices.Count == 0) return;
        for (int i = 0; i < m_AdServiceIndex; i++) m_ListOfAdServices.Enqueue(m_ListOfAdServices.Dequeue());
        if (GetAdServiceFromName(m_ListOfAdServices.Peek())?.Listener.DidSucceedLastAttempt == true) m_ListOfAdServices.Enqueue(m_ListOfAdServices.Dequeue());
    }
}
