using System.Globalization;
using Vorel.Saving;

namespace Velmora;

/// <summary>The days on which the game was played.</summary>
public static class TimeHelper
{
    public const string PREVIOUS_DAYS_PLAYED_KEY = "PreviousDaysPlayed";
    public const char SEPARATOR = ';';
    public const string SAVE_FORMAT = "{0};{1}";
    public const int NUM_DATES_TO_KEEP = 7;

    static readonly List<DateTime> s_datesPlayed = [];
    static bool s_isLoaded;

    static TimeHelper() => Statics.OnReset(() =>
    {
        s_datesPlayed.Clear();
        s_isLoaded = DailyRewardReady = false;
    });

    /// <summary>Set by the treetop once it has checked its daily reward.</summary>
    public static bool DailyRewardReady { get; set; }

    public static bool IsTodayNewDay()
    {
        Load();
        return !s_datesPlayed.Contains(Time.Local.Date);
    }

    public static void SetTodayAsPlayed()
    {
        if (!IsTodayNewDay()) return;
        s_datesPlayed.Add(Time.Local.Date);
        Save();
    }

    static void Load()
    {
        if (s_isLoaded) return;
        s_isLoaded = true;
        foreach (string text in SaveManager.Instance.Load(PREVIOUS_DAYS_PLAYED_KEY, "").Split(SEPARATOR))
            if (DateTime.TryParse(text, CultureInfo.InvariantCulture, out var date)) s_datesPlayed.Add(date);
    }

    static void Save()
    {
        if (s_datesPlayed.Count > NUM_DATES_TO_KEEP) s_datesPlayed.RemoveRange(0, s_datesPlayed.Count - NUM_DATES_TO_KEEP);
        var texts = s_datesPlayed.Select(date => date.ToString(CultureInfo.InvariantCulture));
        SaveManager.Instance.Save(PREVIOUS_DAYS_PLAYED_KEY, texts.Aggregate((all, next) => string.Format(SAVE_FORMAT, all, next)), true);
    }
}
