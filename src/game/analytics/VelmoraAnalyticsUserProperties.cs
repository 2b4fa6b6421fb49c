using System.Globalization;
using Vorel.Analytics;
using Vorel.Saving;

namespace Velmora.Analytics;

/// <summary>Reads and writes the totals in the save store.</summary>
public class VelmoraAnalyticsTracker
{
    public int GetTrackedValue(string key) => SaveManager.Instance.Load(key, 0);
    public string GetTrackedValue(string key, string defaultValue) => SaveManager.Instance.Load(key, defaultValue);
    public void SetTrackedValue(string key, int value) => SaveManager.Instance.Save(key, value, true);
    public void SetTrackedValue(string key, string value) => SaveManager.Instance.Save(key, value, true);
}

/// <summary>The player's lifetime totals. Each is saved under the name of the user property that reports it.</summary>
public static partial class VelmoraAnalyticsUserProperties
{
    const string NoBrushes = "NoUnlockedBrushes", NoArmors = "NoUnlockedArmors", NoDecorations = "NoUnlockedDecorations";
    const string RunAttempts = "TOTAL_NB_RUN_ATTEMPTS_";

    static VelmoraAnalyticsTracker? _analyticsTracker;
    static VelmoraAnalyticsUserProperties() => Statics.OnReset(() => (_analyticsTracker, _timeTracker) = (null, null));

    // Created on demand: totals may be counted before Initialize first reports them.
    static VelmoraAnalyticsTracker Tracker => _analyticsTracker ??= new();

    public static void Initialize()
    {
        _analyticsTracker = new();
        SetInitialUserProperties();
    }

    public static void SetInitialUserProperties()
    {
        foreach (string key in (string[])[
            "TOTAL_NB_RUNS_ATTEMPTS", "TOTAL_NB_RUNS_COMPLETED", "TOTAL_NB_EMBERS_EARNED", "TOTAL_NB_EMBERS_SPENT",
            "TOTAL_PLAYTIME_RUNNER", "TOTAL_PLAYTIME_STABLE", "TOTAL_PLAYTIME_CAROUSEL", "TOTAL_NB_ACHIEVEMENTS_EARNED",
            "TOTAL_NB_ACHIEVEMENTS_REWARD_COLLECTED", "TOTAL_NB_FLOWERS_UNLOCKED_TREE", "HIGHSCORE_PLAYER_PETAL"]) Report(key);
        Report("PROGRESS_COMPLETED_ANY_GUARDIAN", "False");
        foreach (string key in (string[])["CURRENT_PLAYER_EMBERS", "TOTAL_NB_ENDLESS_RUNNER_ATTEMPTS", "TOTAL_NB_DAILY_REWARDS_EARNED"]) Report(key);
        Report("LIST_UNLOCKED_BRUSHES", NoBrushes);
        Report("NB_UNLOCKED_BRUSHES");
        Report("LIST_UNLOCKED_ARMORS", NoArmors);
        Report("NB_UNLOCKED_ARMORS");
        Report("LIST_UNLOCKED_DECORATIONS", NoDecorations);
        Report("NB_UNLOCKED_DECORATIONS");
        foreach (var horse in eCharacterId.ALL)
        {
            Report(RunAttempts + horse);
            Report($"NB_{horse}_FLOWERS_BLOOMED");
        }
    }

    public static void UpdateTotalRunAttempts() => Add("TOTAL_NB_RUNS_ATTEMPTS");
    public static void UpdateTotalRunsCompleted() => Add("TOTAL_NB_RUNS_COMPLETED");
    public static void UpdateTotalEmbersEarned(float amount) => Add("TOTAL_NB_EMBERS_EARNED", (int)amount);
    public static void UpdateTotalEmbersSpent(float amount) => Add("TOTAL_NB_EMBERS_SPENT", (int)amount);
    public static void UpdateTotalAchievementsEarned() => Add("TOTAL_NB_ACHIEVEMENTS_EARNED");
    public static void UpdateTotalAchievementsCollected() => Add("TOTAL_NB_ACHIEVEMENTS_REWARD_COLLECTED");
    public static void UpdateFlowersUnlocked() => Add("TOTAL_NB_FLOWERS_UNLOCKED_TREE");
    public static void UpdateTotalAmountOfEndlessRunners() => Add("TOTAL_NB_ENDLESS_RUNNER_ATTEMPTS");
    public static void UpdateTotalAmountOfDailyRewardsEarned() => Add("TOTAL_NB_DAILY_REWARDS_EARNED");
    public static void UpdateBrushCount() => Add("NB_UNLOCKED_BRUSHES");
    public static void UpdateArmorCount() => Add("NB_UNLOCKED_ARMORS");
    public static void UpdateDecorCount() => Add("NB_UNLOCKED_DECORATIONS");
    public static void UpdateTotalGuardianRunAttempt(string guardianName) => Add(RunAttempts + guardianName);
    public static void UpdateTotalGuardianFlowerCollected(string guardianName) => Add($"NB_{guardianName}_FLOWERS_BLOOMED");
    public static void UpdateCurrentEmberAmount(int amount) => Set("CURRENT_PLAYER_EMBERS", amount);

    public static void UpdateBrushList(string brushName) => Append("LIST_UNLOCKED_BRUSHES", NoBrushes, brushName);
    public static void UpdateArmorList(string armorName) => Append("LIST_UNLOCKED_ARMORS", NoArmors, armorName);
    public static void UpdateDecorList(string decorName) => Append("LIST_UNLOCKED_DECORATIONS", NoDecorations, decorName);

    public static void UpdateHighScore(int score)
    {
        if (score > Tracker.GetTrackedValue("HIGHSCORE_PLAYER_PETAL")) Set("HIGHSCORE_PLAYER_PETAL", score);
    }

    public static void UpdateGuardianProgressCompleted()
    {
        const string key = "PROGRESS_COMPLETED_ANY_GUARDIAN";
        if (_analyticsTracker == null || _analyticsTracker.GetTrackedValue(key, "False") != "False") return;
        _analyticsTracker.SetTrackedValue(key, "True");
        Report(key, "False");
    }

    public static void UpdateUserProperty(string key, int value) => UpdateUserProperty(key, value.ToString(CultureInfo.InvariantCulture));
    public static void UpdateUserProperty(string key, string value) => VorelTelemetry.SetUserProperty(key, value);

    static void Add(string key, int amount = 1) => Set(key, Tracker.GetTrackedValue(key) + amount);

    // Reports the value read back from the store, as a configuration may override it.
    static void Set(string key, int value)
    {
        Tracker.SetTrackedValue(key, value);
        Report(key);
    }

    static void Append(string key, string placeholder, string name)
    {
        string list = Tracker.GetTrackedValue(key, placeholder);
        Tracker.SetTrackedValue(key, list == placeholder ? name : $"{list}, {name}");
        Report(key, placeholder);
    }

    static void Report(string key) => UpdateUserProperty(key, Tracker.GetTrackedValue(key));
    static void Report(string key, string defaultValue) => UpdateUserProperty(key, Tracker.GetTrackedValue(key, defaultValue));
}
