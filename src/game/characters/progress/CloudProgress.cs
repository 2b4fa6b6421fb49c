using System.Collections;
using System.Globalization;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Core;
using Vorel.Json;
using Vorel.Saving.Cloud;

namespace Velmora;

/// <summary>Merges saved progress, so that a player who used two machines keeps what was earned on both.</summary>
public static class CloudProgress
{
    /// <summary>The managers keep their values in memory, so they reload them once the cloud has delivered others.</summary>
    public static void LoadWhenReady()
    {
        if (!CloudSaving.IsReadComplete && CoreServices.Get<ICloudSaving>() is { } cloud) cloud.ReadComplete += Load;
        else AchievementManager.Instance.LoadProgress();                                  // the only manager created before the cloud had answered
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
        EmberManager.Instance.SetTotalEmbers(EmberManager.Instance.CurrentEmbers);        // notifies whoever shows them
    }

    /// <summary>More than anyone could collect in years of play. A higher number in a file or an account is an error.</summary>
    public const int MaxCount = 1_000_000;
    const int MaxRideScore = 9999;                                                         // a higher record could never be beaten

    /// <summary>Embers add up, other numbers keep the larger value, and purchases are combined. Anything else keeps this machine's value.</summary>
    public static string Merge(KeyValue remote, string local)
    {
        string remoteValue = remote.Text;
        if (remote.Type == "INT") return Math.Max(ParseNumber(local), Math.Min(ParseNumber(remoteValue), MaxCount)).ToString(CultureInfo.CurrentCulture);
        if (remote.Type == "FLOAT")
            return Math.Min(ParseNumber(local) + Math.Clamp(ParseNumber(remoteValue), 0, MaxCount), EmberManager.MAX_AMOUNT).ToString(CultureInfo.CurrentCulture);
        if (remoteValue.TableFromJson() is not { } remoteTable) return local.Length == 0 ? remoteValue : local;
        if (remote.KeyName == GameStatistics.SAVE_KEY_GAME_STATISTICS) Limit(remoteTable, MaxCount);
        if (remote.KeyName == CustomAchievementManager.HIGH_SCORE_KEY) Limit(remoteTable, MaxRideScore);
        if (local.Length == 0) return remoteTable.ToJson();
        return local.TableFromJson() is { } localTable ? Merge(localTable, remoteTable).ToJson() : local;
    }

    static double ParseNumber(string text) => double.TryParse(text, CultureInfo.CurrentCulture, out double number) && !double.IsNaN(number) ? number : 0;

    public static void Limit(Hashtable counts, int max)
    {
        foreach (string key in counts.Keys.Cast<string>().ToArray())
            if (counts[key] is Hashtable inner) Limit(inner, max);
            else if (DataParser.TryParseRounded(counts[key], out int number))
                counts[key] = Math.Clamp(number, 0, key == RunStatistic.HIGH_SCORE_KEY ? MaxRideScore : max);
    }

    public static Hashtable Merge(Hashtable localTable, Hashtable remoteTable)
    {
        foreach (string key in remoteTable.Keys)
            localTable[key] = (localTable[key], remoteTable[key]) switch
            {
                (null, var remoteValue) => remoteValue,
                (Hashtable localValue, Hashtable remoteValue) => Merge(localValue, remoteValue),
                (ArrayList localValue, ArrayList remoteValue)
                    when key == ActivityData.PURCHASED_KEY => new ArrayList(localValue.Cast<object>().Union(remoteValue.Cast<object>()).ToArray()),
                (var localValue, var remoteValue) when DataParser.TryParseRounded(localValue, out int localNumber)
                    && DataParser.TryParseRounded(remoteValue, out int remoteNumber) => localNumber < remoteNumber ? remoteValue : localValue,
                (var localValue, _) => localValue,
            };
        return localTable;
    }
}
