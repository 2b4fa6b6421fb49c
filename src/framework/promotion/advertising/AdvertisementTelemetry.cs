using Vorel.Analytics;
using Vorel.Ntp;
using Vorel.Saving;

namespace Vorel.Advertising;

public sealed class AdTelemetryData(string eventName, AdConfig.AdEntry adEntry, string serviceName, bool includeMediationData = false, string duration = "")
{
    public const string UNKNOWN_CODE = "UNKNOWN";

    public string EventName { get; } = string.IsNullOrEmpty(eventName) ? UNKNOWN_CODE : eventName;
    public AdConfig.AdEntry AdEntry { get; } = adEntry;
    public string ServiceName { get; } = string.IsNullOrEmpty(serviceName) ? UNKNOWN_CODE : serviceName;
    public bool IncludeMediationData { get; } = includeMediationData;
    public string AdDuration { get; } = duration ?? "";
}

/// <summary>Builds and logs the telemetry events of ads, and counts the ads watched.</summary>
public static class AdvertisementTelemetry
{
    public const string AD_PROMPT = "ADPROMPT", REWARD_WATCHED_SAVE_KEY = "REWARD_WATCHED_COUNT", INTERSTITIAL_WATCHED_SAVE_KEY = "INTERSTITIAL_WATCHED_COUNT",
        VIDEO_WATCHED_SAVE_KEY = "VIDEO_WATCHED_COUNT", HUB_BUTTON_WATCHED_SAVE_KEY = "HUB_BUTTON_WATCHED_COUNT";

    static int m_RewardWatched, m_InterWatched, m_VideoWatched, m_HubButtonWatched;
    static AdvertisementTelemetry() => Statics.OnReset(() =>
    {
        m_RewardWatched = m_InterWatched = m_VideoWatched = m_HubButtonWatched = 0;
    });

    public static TelemetryEvent GetTelemetryEvent(AdTelemetryData data)
    {
        string location = (data.AdEntry.Location ?? "").ToUpperInvariant(), type = (data.AdEntry.Type ?? "").ToUpperInvariant(), service = data.ServiceName;
        if (data.EventName == AD_PROMPT && AdvertisementHelper.LastSuccessfullAdService is { } lastService) service = lastService.ServiceName;
        string secondaryService = AdvertisementHelper.SecondaryAdService;

        if (!data.IncludeMediationData)
        {
            var plain = new TelemetryEvent($"{data.EventName}.{type}.{location}.{service}" + (secondaryService == "" ? "" : "." + secondaryService));
            plain.AddParameter("custom", "True");
            return plain;
        }
        var telemetryEvent = new TelemetryEvent(data.EventName);
        telemetryEvent.AddParameter("custom", "True");
        if (secondaryService != "")
        {
            AdvertisementHelper.SecondaryAdService = "";
            telemetryEvent.AddParameter("mediationService", data.ServiceName);
            service = secondaryService;
        }
        telemetryEvent.AddParameter("ad_type", type);
        telemetryEvent.AddParameter("provider", service);
        telemetryEvent.AddParameter("location_name", data.AdEntry.Location ?? "");
        if (data.AdDuration != "") telemetryEvent.AddParameter("duration", data.AdDuration);
        return telemetryEvent;
    }

    public static void LogEvent(TelemetryEvent? telemetryEvent)
    {
        if (telemetryEvent != null) VorelTelemetry.LogEvent(telemetryEvent, false);
    }

    public static void SaveAdCount(AdConfig.AdType type)
    {
        if (type == AdConfig.AdType.Interstitial) Count(ref m_InterWatched, INTERSTITIAL_WATCHED_SAVE_KEY);
        else if (type == AdConfig.AdType.Video) Count(ref m_VideoWatched, VIDEO_WATCHED_SAVE_KEY);
        else if (type == AdConfig.AdType.Reward) Count(ref m_RewardWatched, REWARD_WATCHED_SAVE_KEY);
        else if (type == AdConfig.AdType.HubButton) Count(ref m_HubButtonWatched, HUB_BUTTON_WATCHED_SAVE_KEY);
        VorelTelemetry.UpdateUserProperties();
    }

    static void Count(ref int counter, string key)
    {
        SaveManager.Instance.Save(key, ++counter, true);
        VorelTelemetry.SetUserProperty(key, counter.ToString(CultureInfo.InvariantCulture));
    }

    public static void LoadAdWatchedCount()
    {
        var store = SaveManager.Instance;
        m_RewardWatched = store.Load(REWARD_WATCHED_SAVE_KEY, m_RewardWatched);
        m_InterWatched = store.Load(INTERSTITIAL_WATCHED_SAVE_KEY, m_InterWatched);
        m_VideoWatched = store.Load(VIDEO_WATCHED_SAVE_KEY, m_VideoWatched);
        m_HubButtonWatched = store.Load(HUB_BUTTON_WATCHED_SAVE_KEY, m_HubButtonWatched);
    }
}

/// <summary>Timestamps in whole seconds, truncated toward zero.</summary>
public static class AdUtils
{
    static double ToUnixSeconds(DateTime utc) => Math.Truncate((utc - DateTime.UnixEpoch).TotalSeconds);

    public static double GetUnixTimestamp() => ToUnixSeconds(Time.Utc);
    public static float GetValidatedUnixTimestamp() => (float)ToUnixSeconds(ValidatedTime.UtcTime);
    public static DateTime FromUnixTimeStamp(double seconds) => DateTime.UnixEpoch.AddSeconds(seconds);

    /// <summary>Never negative: if the clock was set back, the difference counts as elapsed time, so that nobody waits until it has caught up.</summary>
    public static double GetSecondsSinceDisplayed(double timestamp) => Math.Truncate((Time.Utc - FromUnixTimeStamp(timestamp)).Duration().TotalSeconds);
    public static double GetSecondsSinceInitialization(double timestamp) => GetSecondsSinceDisplayed(timestamp);
    public static double GetValidatedSecondsSinceDisplayed(double timestamp) =>
        Math.Truncate((ValidatedTime.UtcTime - FromUnixTimeStamp(timestamp)).TotalSeconds);
}

public static class AdExtensions
{
    public static double TruncateDouble(this double value) => Math.Truncate(value);

    /// <summary>None if the name is not a known type.</summary>
    public static AdConfig.AdType AdType(this AdConfig.AdEntry entry) =>
        Enum.TryParse(entry.Type, out AdConfig.AdType type) && type.ToString() == entry.Type ? type : AdConfig.AdType.None;

    public static T ConvertTo<T>(object value)
    {
        try
        {
            return value is Enum ? (T)Enum.Parse(typeof(T), value.ToString()!, ignoreCase: true)
                : (T)Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture);
        }
        catch (Exception error)
        {
            throw new InvalidCastException("Convert exception", error);
        }
    }
}
