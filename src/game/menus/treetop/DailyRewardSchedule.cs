using System.Globalization;
using Vorel.Ntp;
using Vorel.Saving;

namespace Velmora;

/// <summary>Decides when the next reward is ready, on a machine whose clock may have been wrong. Correcting the clock never costs a reward for good,
/// and turning it back and forth gains none, as the days already claimed are remembered.</summary>
static class DailyRewardSchedule
{
    const string ClaimedDaysKey = "DAILY_REWARD_DAYS";
    const int MaxClaimedDays = 60, HalfDayMinutes = 12 * 60;

    static string[] ClaimedDays => SaveManager.Instance.Load(ClaimedDaysKey, "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
    static string FormatDay(DateTime now) => ToLocalDay(now).ToString("yyyyMMdd", CultureInfo.InvariantCulture);
    static DateTime ToLocalDay(DateTime now) => (now + Engine.Time.UtcOffset).Date;        // the time is in UTC, the days are local
    static DateTime GetNextMidnight(DateTime now) => ToLocalDay(now).AddDays(1) - Engine.Time.UtcOffset;
    static double IntervalMinutes => GenericFunctions.DailyRewardMinutes;

    /// <summary>The time in UTC. A stored difference to the device's clock may stem from another time zone, or from standard time.</summary>
    public static DateTime Now => NtpClient.UsesDeviceClock ? Engine.Time.Utc : Engine.Time.Local + CustomSaveManager.Instance.DeviceTimeToGMTDifference;

    /// <summary>The first reward is ready after its interval or at the next midnight, whichever is earlier; then there is one each day, at any hour.
    /// A planned time that is more than one interval away means that the clock was ahead when the last reward was claimed.</summary>
    public static DateTime GetUnlockTime(DateTime planned, DateTime now)
    {
        if (IntervalMinutes >= HalfDayMinutes)
        {
            if (ClaimedDays is { Length: > 0 } days) return days.Contains(FormatDay(now)) ? GetNextMidnight(now) : now;
            if (Math.Abs((planned - now).TotalMinutes) > 2 * IntervalMinutes + 1) return now;  // a damaged file may hold any year
            var midnight = GetNextMidnight(planned.AddMinutes(-IntervalMinutes));
            if (midnight < planned) planned = midnight;
        }
        return (planned - now).TotalMinutes > IntervalMinutes + 1 ? now : planned;
    }

    public static bool IsReady => CustomSaveManager.Instance is { HasReceivedInternetTime: true } save && GetUnlockTime(save.NextDailyRewardTime, Now) <= Now;

    public static void MarkClaimed(DateTime now)
    {
        string day = FormatDay(now);
        SaveManager.Instance.Save(ClaimedDaysKey, string.Join(' ', ClaimedDays.Where(it => it != day).Append(day).TakeLast(MaxClaimedDays)));
    }
}
