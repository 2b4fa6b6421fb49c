using System.Globalization;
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
    static double Interval => GenericFunctions.DailyRewardMinutes;

    /// <summary>The first one comes after its interval, then each day has one, at whatever hour. None is more than its interval away: then the clock
    /// was ahead when the last one was taken.</summary>
    public static DateTime Opening(DateTime planned, DateTime now)
    {
        if (Interval >= HalfADay && Taken is { Length: > 0 } days) return days.Contains(Name(now)) ? Day(now).AddDays(1) - Engine.Time.Zone : now;
        return (planned - now).TotalMinutes > Interval + 1 ? now : planned;
    }

    public static bool IsReady
    {
        get
        {
            var save = CustomSaveManager.Instance;
            var now = Engine.Time.Local + save.DeviceTimeToGMTDifference;
            return save.HasReceivedInternetTime && Opening(save.NextDailyRewardTime, now) <= now;
        }
    }

    public static void Take(DateTime now)
    {
        string day = Name(now);
        SaveManager.Instance.Save(TakenKey, string.Join(' ', Taken.Where(it => it != day).Append(day).TakeLast(Remembered)));
    }
}
