using Vorel.Advertising.Debugging;
using Vorel.Utilities;

namespace Vorel.Advertising;

/// <summary>Preloads an ad from time to time for whoever wants to show it.</summary>
public static class TimedAdService
{
    public const string LOCATION_NAME = AdvertisementLocationName.TimedAd;

    static TimedAd? m_TimedAd;
    static TimedAdService() => Statics.OnReset(() => (m_TimedAd, TimedAdReady) = (null, null));

    public static event Action<string>? TimedAdReady;
    public static TimedAd? Current => m_TimedAd;

    public static void Init() => AdvertisementStatusHandler.RegisterAdvertisementCallbacks(OnAdStatusReceived);

    static void OnAdStatusReceived(AdStatusListener listener)
    {
        if (listener.Status == AdvertisementServiceStatus.AdDisplayed) CleanUpTimedAd();
        else if (listener.Status is AdvertisementServiceStatus.AdClosedByUser or AdvertisementServiceStatus.AdDismissed) RequestTimedAd();
    }

    public static void RequestTimedAd()
    {
        if (AdvertisementHelper.Configuration.TimedAdInterval < 1)
        {
            LogInfo($"Timed ad requested with TimedAdInterval as 0, Location: {LOCATION_NAME}");
            return;
        }
        CleanUpTimedAd();
        LogInfo($"Timed ad requested for Location : {LOCATION_NAME}");
        m_TimedAd = new(LOCATION_NAME);
    }

    public static void CleanUpTimedAd()
    {
        if (m_TimedAd == null) return;
        m_TimedAd.CleanUp();
        m_TimedAd = null;
        LogInfo($"Removed old timed ad : {LOCATION_NAME}");
    }

    static void PreloadAdvertisement(string location)
    {
        AdvertisementHelper.OnPreloadResult += OnPreloadResult;
        AdvertisementHelper.PreloadAdvertisement(location, false);
    }

    static void OnPreloadResult(bool result, string location)
    {
        AdvertisementHelper.OnPreloadResult -= OnPreloadResult;
        if (!result || location != LOCATION_NAME) return;
        TimedAdReady?.Invoke(LOCATION_NAME);
        LogInfo($"Timed ad ready to display for Location : {LOCATION_NAME}");
        RequestTimedAd();
    }

    static void LogInfo(string text) => AdvertisementConsole.LogServiceResponse(AdvertisementConsole.eLevel.INFO, text);

    public sealed class TimedAd
    {
        readonly string m_Location;
        Timer? m_AdTimer;

        public TimedAd(string location)
        {
            m_Location = location;
            m_AdTimer = new(AdvertisementHelper.Configuration.TimedAdInterval) { OnDone = OnTimerDone };
            UpdateRunner.UpdateCallback += OnUpdate;
            m_AdTimer.Start();
            LogInfo("Timed ad in : " + m_AdTimer.TimeLeft.ToString(CultureInfo.InvariantCulture));
        }

        void OnUpdate() => m_AdTimer?.Update();

        void OnTimerDone()
        {
            PreloadAdvertisement(m_Location);
            m_AdTimer?.Restart();
        }

        public void CleanUp()
        {
            m_AdTimer?.OnDone = null;
            m_AdTimer = null;
            UpdateRunner.UpdateCallback -= OnUpdate;
        }
    }
}
