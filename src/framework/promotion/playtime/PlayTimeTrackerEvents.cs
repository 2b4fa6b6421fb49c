using System.Text.Json;
using Vorel.Analytics;
using Vorel.Json;
using Vorel.Saving;
using Vorel.UserData;

namespace Vorel.Advertisements.PlayTime;

/// <summary>Play time totals. Serialized under these property names.</summary>
public class PlayTimeTracking
{
    public int TotalPlaytime { get; set; }                           // minutes
    public int TotalPlaytimeCurrentInstall { get; set; }
    public int DailyPlayTime { get; set; }
    public int ActiveDays { get; set; } = 1;
    public int ActiveCalendarMonths { get; set; } = 1;
    public int Active30DayMonths { get; set; } = 1;
    public int SessionsCurrentInstall { get; set; } = 1;
}

/// <summary>Counts play time, active days and sessions. Saves and reports every change.</summary>
public static class PlayTimeTrackerEvents
{
    public const string PlayTimeTrackingTelemetryKey = "PlayTimeTrackingTelemetry";
    public const string LastLaunchDateTrackerKey = "LastLaunchDateTracker";
    public const string Last30DayPeriodStartTrackerKey = "Last30DayPeriodStartTracker";
    public const int NbOfDaysInYear = 365;
    public const int NbOfDaysIn30DayPeriod = 30;

    public enum UserPropertyKeys
    {
        TOTAL_PLAYTIME_MIN,
        TOTAL_PLAYTIME_MIN_CURRENT_INSTALL,
        DAILY_PLAYTIME,
        TOTAL_NB_SESSIONS_CURRENT_INSTALL,
        TOTAL_NB_ACTIVE_DAYS,
        TOTAL_PLAYTIME_CALENDAR_MONTHS,
        TOTAL_PLAYTIME_30DAY_MONTHS,
    }

    public enum OldSaveKeys { TotalPlayTime, TotalPlayTimeCurrentInstall, SessionsCurrentInstall, LastLaunchDateTracker, ActiveDays }

    static PlayTimeTracking? s_playTimeTracking;
    static PlayTimeTrackerEvents() => Statics.OnReset(() => s_playTimeTracking = null);

    /// <summary>Null before <see cref="Initialize"/>.</summary>
    public static PlayTimeTracking? PlayTimeTracking => s_playTimeTracking;

    static SaveManager Store => SaveManager.Instance;

    public static void Initialize()
    {
        Store.AddCloudKey(PlayTimeTrackingTelemetryKey, false);
        string text = Store.Load(PlayTimeTrackingTelemetryKey, "");
        s_playTimeTracking = Read(text) ?? FromOldKeys();

        DateTime today = Time.Local.Date;
        DateTime? lastLaunch = LoadDate(LastLaunchDateTrackerKey);
        if (lastLaunch != null && lastLaunch != today) s_playTimeTracking.ActiveDays++;
        SaveDate(LastLaunchDateTrackerKey, today);
        SaveAndReport(UserPropertyKeys.TOTAL_NB_ACTIVE_DAYS, s_playTimeTracking.ActiveDays = Math.Max(1, s_playTimeTracking.ActiveDays));
        SaveAndReportDailyAverage();

        if (lastLaunch is { } last && (last.Month != today.Month || last.Year != today.Year)) s_playTimeTracking.ActiveCalendarMonths++;
        SaveAndReport(UserPropertyKeys.TOTAL_PLAYTIME_CALENDAR_MONTHS,
            s_playTimeTracking.ActiveCalendarMonths = Math.Max(1, s_playTimeTracking.ActiveCalendarMonths));

        DateTime? periodStart = LoadDate(Last30DayPeriodStartTrackerKey);
        bool isNewPeriod = periodStart is { } start && IsNewPeriod(start, today);
        if (isNewPeriod) s_playTimeTracking.Active30DayMonths++;
        if (isNewPeriod || periodStart == null) SaveDate(Last30DayPeriodStartTrackerKey, today);
        SaveAndReport(UserPropertyKeys.TOTAL_PLAYTIME_30DAY_MONTHS, s_playTimeTracking.Active30DayMonths = Math.Max(1, s_playTimeTracking.Active30DayMonths));

        if (Store.IsFirstLaunch)
        {
            SaveAndReport(UserPropertyKeys.TOTAL_PLAYTIME_MIN_CURRENT_INSTALL, s_playTimeTracking.TotalPlaytimeCurrentInstall = 0);
            s_playTimeTracking.SessionsCurrentInstall = 0;
        }
        SaveAndReport(UserPropertyKeys.TOTAL_NB_SESSIONS_CURRENT_INSTALL, ++s_playTimeTracking.SessionsCurrentInstall);
    }

    static bool IsNewPeriod(DateTime start, DateTime today) => (today.Year - start.Year) switch
    {
        0 => today.DayOfYear - start.DayOfYear > NbOfDaysIn30DayPeriod,
        1 => (today - start).Days > NbOfDaysIn30DayPeriod,
        _ => true,
    };

    /// <summary>Called after each minute of play.</summary>
    public static void UpdatePlayTimeTelemetry()
    {
        if (s_playTimeTracking == null)
        {
            Log.Error("PlayTimeTracking not initialized from Initialization.Launch");
            return;
        }
        SaveAndReport(UserPropertyKeys.TOTAL_PLAYTIME_MIN, ++s_playTimeTracking.TotalPlaytime);
        SaveAndReport(UserPropertyKeys.TOTAL_PLAYTIME_MIN_CURRENT_INSTALL, ++s_playTimeTracking.TotalPlaytimeCurrentInstall);
        SaveAndReportDailyAverage();
    }

    static void SaveAndReportDailyAverage() =>
        SaveAndReport(UserPropertyKeys.DAILY_PLAYTIME, s_playTimeTracking!.TotalPlaytime / Math.Max(1, s_playTimeTracking.ActiveDays));

    static void SaveAndReport(UserPropertyKeys key, int value)
    {
        VorelTelemetry.SetUserProperty(key.ToString(), value.ToString(CultureInfo.InvariantCulture));
        UserDataManager.SaveString(PlayTimeTrackingTelemetryKey, JsonUtility.Write(s_playTimeTracking));
    }

    static PlayTimeTracking? Read(string text)
    {
        if (text.Length == 0) return null;
        try
        {
            return JsonUtility.Read<PlayTimeTracking>(text);
        }
        catch (JsonException)
        {
            Log.Warning("Cannot read the saved play time. Starting over.");
            return null;
        }
    }

    static PlayTimeTracking FromOldKeys() => new()
    {
        ActiveDays = Store.Load(nameof(OldSaveKeys.ActiveDays), 1),
        TotalPlaytime = Store.Load(nameof(OldSaveKeys.TotalPlayTime), 0),
        TotalPlaytimeCurrentInstall = Store.Load(nameof(OldSaveKeys.TotalPlayTimeCurrentInstall), 0),
        SessionsCurrentInstall = Store.Load(nameof(OldSaveKeys.SessionsCurrentInstall), 1),
    };

    static DateTime? LoadDate(string key) =>
        DateTime.TryParse(Store.Load(key, ""), CultureInfo.InvariantCulture, out var date) ? date.Date : null;

    static void SaveDate(string key, DateTime date) => Store.Save(key, date.ToString(CultureInfo.InvariantCulture), true);
}
