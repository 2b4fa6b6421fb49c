using System.Globalization;
using Vorel.Ntp;
using Vorel.Saving;

namespace Velmora;

/// <summary>When the next present opens on a machine whose clock may have been wrong. A clock put right costs nothing for good,
/// and one turned back and forth finds the presents of its days taken.</summary>
static class DailyPresents
{
    const string TakenKey = "DAILY_REWARD_DAYS";
    const int Remembered = 60, HalfADay = 12 * 60;

    static string[] Taken => SaveManager.Instance.Load(TakenKey, "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
    static string Name(DateTime now) => Day(now).ToString("yyyyMMdd", CultureInfo.InvariantCulture);
    static DateTime Day(DateTime now) => (now + Engine.Time.Zone).Date;                    // the clock is Greenwich's, the days are those at home
    static DateTime Tomorrow(DateTime now) => Day(now).AddDays(1) - Engine.Time.Zone;
    static double Interval => GenericFunctions.DailyRewardMinutes;

    /// <summary>The time in Greenwich. What is known of the clock may come from another zone, or from winter.</summary>
    public static DateTime Now => NtpClient.AsksDevice ? Engine.Time.Utc : Engine.Time.Local + CustomSaveManager.Instance.DeviceTimeToGMTDifference;

    /// <summary>The first one comes after its interval or next morning, then each day has one, at whatever hour. None is more than its interval away: then
    /// the clock was ahead when the last one was taken.</summary>
    public static DateTime Opening(DateTime planned, DateTime now)
    {
        if (Interval >= HalfADay)
        {
            if (Taken is { Length: > 0 } days) return days.Contains(Name(now)) ? Tomorrow(now) : now;
            if (Math.Abs((planned - now).TotalMinutes) > 2 * Interval + 1) return now;      // a damaged file may name any year
            var morning = Tomorrow(planned.AddMinutes(-Interval));
            if (morning < planned) planned = morning;
        }
        return (planned - now).TotalMinutes > Interval + 1 ? now : planned;
    }

    public static bool IsReady => CustomSaveManager.Instance is { HasReceivedInternetTime: true } save && Opening(save.NextDailyRewardTime, Now) <= Now;

    public static void Take(DateTime now)
    {
        string day = Name(now);
        SaveManager.Instance.Save(TakenKey, string.Join(' ', Taken.Where(it => it != day).Append(day).TakeLast(Remembered)));
    }
}
