using System.Collections;
using System.Globalization;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Core;
using Vorel.Json;
using Vorel.Saving.Cloud;

namespace Velmora;

/// <summary>A player who has also played on another machine keeps what was earned on both.</summary>
public static class ProgressElsewhere
{
    /// <summary>The game's managers hold their values in memory: they read them again once the cloud has brought others.</summary>
    public static void Await()
    {
        if (!CloudSaving.IsReadComplete && CoreServices.Get<ICloudSaving>() is { } cloud) cloud.ReadComplete += Load;
        else AchievementManager.Instance.LoadProgress();                                  // the only one who was there before the cloud had answered
    }

    static void Load()
    {
        CustomSaveManager.Instance.LoadImpl();
        StableDataManager.Instance.Load();
        GameStatistics.Instance.Load();
        TrophyManager.Instance.LoadProgress();
        AchievementManager.Instance.LoadProgress();
        CustomAchievementManager.Instance.LoadHighScores();
        StoreExtensions.UpdateLockedItemCache();
        EmberManager.Instance.SetTotalEmbers(EmberManager.Instance.CurrentEmbers);        // whoever shows them hears of it
    }

    /// <summary>More than anybody can ride together in years. What a file or an account claims beyond that is a mistake.</summary>
    public const int Most = 1_000_000;
    const int BestRide = 9999;                                                             // no child could ever beat more

    /// <summary>Embers add up; of counts and marks the greater remains; things bought are put together. In all else this machine is right.</summary>
    public static string Unite(KeyValue remote, string local)
    {
        string other = remote.Text;
        if (remote.Type == "INT") return Math.Max(Number(local), Math.Min(Number(other), Most)).ToString(CultureInfo.CurrentCulture);
        if (remote.Type == "FLOAT")
            return Math.Min(Number(local) + Math.Clamp(Number(other), 0, Most), EmberManager.MAX_AMOUNT).ToString(CultureInfo.CurrentCulture);
        if (other.TableFromJson() is not { } there) return local.Length == 0 ? other : local;
        if (remote.KeyName == GameStatistics.SAVE_KEY_GAME_STATISTICS) Limit(there, Most);
        if (remote.KeyName == CustomAchievementManager.HIGH_SCORE_KEY) Limit(there, BestRide);
        if (local.Length == 0) return there.ToJson();
        return local.TableFromJson() is { } here ? Unite(here, there).ToJson() : local;
    }

    static double Number(string text) => double.TryParse(text, CultureInfo.CurrentCulture, out double number) && !double.IsNaN(number) ? number : 0;

    public static void Limit(Hashtable counts, int most)
    {
        foreach (string key in counts.Keys.Cast<string>().ToArray())
            if (counts[key] is Hashtable inner) Limit(inner, most);
            else if (DataText.TryRounded(counts[key], out int number)) counts[key] = Math.Clamp(number, 0, key == RunStatistic.HIGH_SCORE_KEY ? BestRide : most);
    }

    public static Hashtable Unite(Hashtable here, Hashtable there)
    {
        foreach (string key in there.Keys)
            here[key] = (here[key], there[key]) switch
            {
                (null, var other) => other,
                (Hashtable own, Hashtable other) => Unite(own, other),
                (ArrayList own, ArrayList other)
                    when key == ActivityData.PURCHASED_KEY => new ArrayList(own.Cast<object>().Union(other.Cast<object>()).ToArray()),
                (var own, var other) when DataText.TryRounded(own, out int mine) && DataText.TryRounded(other, out int theirs) => mine < theirs ? other : own,
                (var own, _) => own,
            };
        return here;
    }
}
