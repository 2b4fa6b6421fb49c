using Vorel.ABTesting;
using Vorel.Advertisements.PlayTime;
using Vorel.Analytics;
using Vorel.Analytics.Services;
using Vorel.Authentication.Services;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Localization.Services;
using Vorel.Platforms.Applications;
using Vorel.Saving;
using Vorel.Settings.Configurations;

namespace Vorel.Initialization.Launch.Analytics;

/// <summary>Reports a launch with the player, the device and the settings.</summary>
public class LaunchTelemetryAction : ScriptableAction
{
    const string LastLaunchDateKey = "DefaultDynamicUserProperties.LastLaunchDate";
    const string ABTestDetailsUpdatedKey = "ABTest_DetailsUpdated";
    const string DateFormat = "MM/dd/yyyy";
    const string Unknown = "Unknown";

    static readonly CultureInfo s_lastLaunchDateCulture = CultureInfo.InvariantCulture;
    static string s_daysSinceLastLaunch = "";
    static LaunchTelemetryAction() => Statics.OnReset(() => s_daysSinceLastLaunch = "");

    /// <summary>The game is already running: a failed report must not end it.</summary>
    public override void Invoke()
    {
        try
        {
            ReportLaunch();
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }

    static void ReportLaunch()
    {
        RegisterDeviceProperties();
        PlayTimeTrackerEvents.Initialize();
        RegisterPlayTimeProperties();
        SetUserProperty("APP_VERSION", Host.Version);
        SetUserProperty("BUILD_NUMBER", CoreServices.Get<IApplicationService>()?.Revision ?? "dev");
        TelemetryLocationInfo.InfoChanged += TelemetryServiceManager.UpdateUserProperties;
        TelemetryLocationInfo.Initialize();
        TriggerLaunchEvents();
    }

    static void RegisterDeviceProperties()
    {
        SetUserProperty("DEVICE_LOCATION", () => TelemetryLocationInfo.GetNativeCountryCode() ?? "");
        SetUserProperty("INTERNAL_DEVICE", () => (CoreServices.Get<IAuthenticationService>()?.IsAuthenticated ?? false).ToString());
        SetUserProperty("IS_MUSIC_ENABLED", () => UserPreferences.MusicEnabled.ToString());
        SetUserProperty("IS_VOICEOVER_ENABLED", () => UserPreferences.VoiceoversEnabled.ToString());
        SetUserProperty("LANGUAGE", LocaleId);
        SetUserProperty("LOCATION", TelemetryLocationInfo.GetStoreLocation);
        SetUserProperty("NB_DAYS_SINCE_LAST_LOGIN", DaysSinceLastLaunch);
        SetUserProperty("PLATFORM", () => "Google");
        SetUserProperty("DEVICE_DISPLAY_WIDTH", () => GetDisplayValue(it => it.Resolution.width));
        SetUserProperty("DEVICE_DISPLAY_HEIGHT", () => GetDisplayValue(it => it.Resolution.height));
        SetUserProperty("DEVICE_DISPLAY_DPI", () => GetDisplayValue(it => it.DensityDpi));
        SetUserProperty("DEVICE_DISPLAY_SIZE", () => GetDisplayValue(it => it.PhysicalSize));
    }

    static void RegisterPlayTimeProperties()
    {
        SetUserProperty("TOTAL_PLAYTIME_MIN", () => GetPlayTimeValue(it => it.TotalPlaytime));
        SetUserProperty("TOTAL_PLAYTIME_MIN_CURRENT_INSTALL", () => GetPlayTimeValue(it => it.TotalPlaytimeCurrentInstall));
        SetUserProperty("TOTAL_PLAYTIME_CALENDAR_MONTHS", () => GetPlayTimeValue(it => it.ActiveCalendarMonths));
        SetUserProperty("TOTAL_PLAYTIME_30DAY_MONTHS", () => GetPlayTimeValue(it => it.Active30DayMonths));
        SetUserProperty("DAILY_PLAYTIME", () => GetPlayTimeValue(it => it.DailyPlayTime));
        SetUserProperty("TOTAL_NB_SESSIONS_CURRENT_INSTALL", () => GetPlayTimeValue(it => it.SessionsCurrentInstall));
        SetUserProperty("TOTAL_NB_ACTIVE_DAYS", () => GetPlayTimeValue(it => it.ActiveDays));
    }

    static string GetDisplayValue(Func<IDisplay, float> getValue) =>
        CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>(0) is { } display ? getValue(display).ToString(CultureInfo.InvariantCulture) : "0";

    static string GetPlayTimeValue(Func<PlayTimeTracking, int> getValue) =>
        (PlayTimeTrackerEvents.PlayTimeTracking is { } record ? getValue(record) : 0).ToString(CultureInfo.InvariantCulture);

    static string LocaleId() => CoreServices.Get<ILocalizationService>()?.Locale?.ID ?? Unknown;

    static void TriggerLaunchEvents()
    {
        VorelTelemetry.StartTimedEvent("Timer.AppLaunchToHome", null, false);
        LogSetting("Language", LocaleId());
        LogSetting("Music", OnOrOff(UserPreferences.MusicEnabled));
        LogSetting("SoundEffects", OnOrOff(UserPreferences.SoundEffectsEnabled));
        LogSetting("VoiceOvers", OnOrOff(UserPreferences.VoiceoversEnabled));
        if (CoreServices.Get<INetworkUser>() is { } user)
        {
            user.BuildUserProperties();
            user.LogInitEvents();
        }
        if (ABTest.Configuration is not { } configuration) return;
        configuration.LaunchTelemetryWasTriggered = true;
        if (configuration.DetailsUpdatedEventRequired) VorelTelemetry.LogEvent(ABTestDetailsUpdatedKey, null, true);
    }

    static void LogSetting(string name, string result) => VorelTelemetry.LogEvent("Settings.Settings_" + name, new() { ["result"] = result }, false);
    static string OnOrOff(bool isOn) => isOn ? "On" : "Off";

    public static void SetUserProperty(string key, string value)
    {
        ArgumentNullException.ThrowIfNull(key);
        ArgumentNullException.ThrowIfNull(value);
        TelemetryServiceManager.SetUserProperty(key, value);
    }

    public static void SetUserProperty(string key, Func<string> value)
    {
        ArgumentNullException.ThrowIfNull(key);
        ArgumentNullException.ThrowIfNull(value);
        TelemetryServiceManager.SetUserProperty(key, value);
    }

    public static bool IsAdvertisementHelperEnabled() => SaveManager.Instance.Load("AdvertisementPromoKey", false);

    // Computed once per run, because it also sets the date of the last launch to today.
    static string DaysSinceLastLaunch()
    {
        if (s_daysSinceLastLaunch.Length > 0) return s_daysSinceLastLaunch;
        DateTime now = Time.Local;
        string saved = SaveManager.Instance.Load(LastLaunchDateKey, "");
        int days = 0;
        if (DateTime.TryParseExact(saved, DateFormat, s_lastLaunchDateCulture, DateTimeStyles.None, out var date)) days = (now.Date - date).Days;
        else if (DateTime.TryParse(saved, s_lastLaunchDateCulture, out var moment)) days = (now - moment).Days;
        SaveManager.Instance.Save(LastLaunchDateKey, now.ToString(DateFormat, s_lastLaunchDateCulture));
        return s_daysSinceLastLaunch = Math.Max(0, days).ToString(CultureInfo.InvariantCulture);
    }
}
