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

    /// <summary>Embers add up; of counts and marks the greater remains; things bought are put together. In all else this machine is right.</summary>
    public static string Unite(KeyValue remote, string local)
    {
        string other = remote.Text;
        if (remote.Type == "INT") return Math.Max(Number(local), Number(other)).ToString(CultureInfo.CurrentCulture);
        if (remote.Type == "FLOAT") return Math.Min(Number(local) + Math.Max(Number(other), 0), EmberManager.MAX_AMOUNT).ToString(CultureInfo.CurrentCulture);
        if (local.Length == 0) return other;
        return local.TableFromJson() is { } here && other.TableFromJson() is { } there ? Unite(here, there).ToJson() : local;
    }

    static double Number(string text) => double.TryParse(text, CultureInfo.CurrentCulture, out double number) ? number : 0;

    static Hashtable Unite(Hashtable here, Hashtable there)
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
