using Vorel.Utilities;

namespace Vorel.Advertising;

public enum AdvertisementServiceStatus
{
    Unknown, AdCacheRequested, AdDisplayRequested, AdDisplayTimedOut, AdDisplayed, AdClosedByUser, AdDisplayFailed, AdDismissed, AdCacheSucess,
    AdCacheFailed, AdCacheTimedOut, AdClickedByUser, AdPaused, AdPlaying, AdStopped, AdRewardRecieved, AdStatusCheck
}

/// <summary>A registered ad network, with the listener that reports its progress.</summary>
public sealed class AdService(string serviceName, AdWrapper advertisement, AdStatusListener listener, int priority)
{
    /// <summary>`LocationsServed` is shared by all services, latest first.</summary>
    public struct Info
    {
        public LinkedList<string> LocationsServed;
        public string LastShownLocation, ServiceName;
        public double LastShownTime;

        public static Info Empty { get; private set; } = CreateDefault();
        static Info() => Statics.OnReset(() => Empty = CreateDefault());
        static Info CreateDefault() => new() { LocationsServed = new([AdStatusListener.DEFAULT_SERVICE_NAME]), LastShownLocation = "", ServiceName = "" };
    }

    public string ServiceName { get; } = serviceName;
    public int Priority { get; } = priority;
    public AdWrapper Advertisement { get; } = advertisement;
    public AdStatusListener Listener { get; } = listener;
}

/// <summary>Reports every status change of a service's ads.</summary>
public sealed class AdStatusListener
{
    public const int DEFAULT_WAIT_TIME = 10;
    public const string DEFAULT_SERVICE_NAME = "DEFAULT";

    Action<AdStatusListener>? m_OnAdStatusReceived;
    AdvertisementTimerTracker? m_AdvertisementServiceTimer;
    AdService.Info m_AdInfo = AdService.Info.Empty;

    public AdStatusListener(string serviceName) => m_AdInfo.ServiceName = serviceName;

    public static AdStatusListener DEFAULT_SERVICE => new(DEFAULT_SERVICE_NAME) { m_AdvertisementServiceTimer = new(DEFAULT_WAIT_TIME) };

    public AdvertisementServiceStatus Status { get; private set; }
    public AdService.Info AdInfo => m_AdInfo;
    public bool RefreshRequested { get; set; }
    public bool DidSucceedLastAttempt { get; set; }

    public event Action<AdStatusListener> OnAdStatusReceived
    {
        add => m_OnAdStatusReceived = m_OnAdStatusReceived - value + value;
        remove => m_OnAdStatusReceived -= value;
    }

    public void SendServiceStatus(AdvertisementServiceStatus status)
    {
        Status = status;
        if (status == AdvertisementServiceStatus.AdDisplayed)
        {
            string location = AdvertisementHelper.LocationBeingShown;
            m_AdInfo.LocationsServed.Remove(location);
            m_AdInfo.LocationsServed.AddFirst(location);
            (m_AdInfo.LastShownLocation, m_AdInfo.LastShownTime) = (location, AdUtils.GetUnixTimestamp());
            StopAdvertisementTimer();
        }
        m_OnAdStatusReceived?.Invoke(this);
    }

    public void StartAdvertisementTimer(AdvertisementTimerTracker.eTimerType type, float seconds)
    {
        StopAdvertisementTimer();
        m_AdvertisementServiceTimer = new(seconds);
        m_AdvertisementServiceTimer.StartTimer(type);
    }

    public void StopAdvertisementTimer()
    {
        m_AdvertisementServiceTimer?.StopTimer();
        m_AdvertisementServiceTimer = null;
    }

    public void ResumeTimer() => m_AdvertisementServiceTimer?.Resume();
}

/// <summary>Timeout for a network that does not answer.</summary>
public sealed class AdvertisementTimerTracker(float seconds)
{
    public enum eTimerType { NONE, AD_CACHING, AD_DISPLAY }

    readonly Timer m_AdTimer = new(seconds, useUnscaledTime: true);
    eTimerType m_TimerType;
    bool m_ResumeTimer;

    public void StartTimer(eTimerType type)
    {
        if (m_AdTimer.IsStarted) return;
        m_TimerType = type;
        UpdateRunner.UpdateCallback += OnUpdate;
        m_AdTimer.OnDone = OnTimerDone;
        m_AdTimer.Start();
    }

    public void StopTimer()
    {
        UpdateRunner.UpdateCallback -= OnUpdate;
        m_AdTimer.OnDone = null;
        m_AdTimer.Stop();
    }

    /// <summary>Time spent outside the game does not count.</summary>
    public void Resume() => m_ResumeTimer = true;

    void OnUpdate()
    {
        if (m_ResumeTimer) m_ResumeTimer = false;
        else m_AdTimer.Update();
    }

    void OnTimerDone()
    {
        UpdateRunner.UpdateCallback -= OnUpdate;
        AdvertisementHelper.CurrentProcessingAdService?.Listener.SendServiceStatus(m_TimerType switch
        {
            eTimerType.AD_CACHING => AdvertisementServiceStatus.AdCacheTimedOut,
            eTimerType.AD_DISPLAY => AdvertisementServiceStatus.AdDisplayTimedOut,
            _ => AdvertisementServiceStatus.Unknown,
        });
    }
}

/// <summary>Subscribes to the listeners of all services at once.</summary>
public static class AdvertisementStatusHandler
{
    public static void RegisterAdvertisementCallbacks(Action<AdStatusListener> callback)
    {
        foreach (var service in AdvertisementHelper.RegisteredServices) service.Listener.OnAdStatusReceived += callback;
    }

    public static void UnRegisterAdvertisementCallbacks(Action<AdStatusListener> callback)
    {
        foreach (var service in AdvertisementHelper.RegisteredServices) service.Listener.OnAdStatusReceived -= callback;
    }

    /// <summary>Checks only the first service.</summary>
    public static bool DidShowAdAtLocation(string location, IReadOnlyCollection<string>? servicesToCheck) =>
        AdvertisementHelper.RegisteredServices is [var first, ..]
        && (servicesToCheck is null or { Count: 0 } || servicesToCheck.Contains(first.ServiceName)) && CheckIfLocationWasServed(location, first);

    public static bool CheckIfLocationWasServed(string location, AdService service) => service.Listener.AdInfo.LocationsServed.Contains(location);

    public static void StopAdvertisementTimerForAllServices()
    {
        foreach (var service in AdvertisementHelper.RegisteredServices) service.Listener.StopAdvertisementTimer();
    }
}
