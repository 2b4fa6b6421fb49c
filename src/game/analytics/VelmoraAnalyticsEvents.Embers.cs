namespace Velmora.Analytics;

/// <summary>Events for embers earned and spent.</summary>
public static partial class VelmoraAnalyticsEvents
{
    static readonly Dictionary<string, string> EmberSources = new()
    {
        ["DailyBonus"] = "DailyReward",
        ["DailyBonusWithAd"] = "DailyReward",
        ["CompletedRun"] = "LevelReward",
        ["RunCompleteBonus"] = "LevelCompletion",
        ["BRUSH"] = "Brushing",
        ["FOOD"] = "Feeding",
        ["Trophy"] = "Achievement",
    };

    public static void GetEmbersEvent(string source, int amount, string details)
    {
        if (amount < 1) return;
        LogEvent("GetEmbers", new()
        {
            ["amount"] = Text(amount),
            ["source"] = EmberSources.GetValueOrDefault(source, ""),
            ["source_detail"] = string.IsNullOrEmpty(details) ? "NoDetail" : details,
        });
    }

    public static void SpendEmbersEvent(string source, int amount, string details, string guardianDetails) => LogEvent("SpendEmbers", new()
    {
        ["amount"] = Text(amount),
        ["reason"] = source,
        ["reason_detail"] = details,
        ["related_guardian_detail"] = guardianDetails,
    });

    /// <summary>Does not stop the timer: the screen beneath the popup is still open.</summary>
    public static void GetDailyReward(string entryPoint, int rewardAmount) => LogEvent("GetDailyReward", new()
    {
        ["duration"] = Text(ElapsedSeconds),
        ["entry_point"] = entryPoint,
        ["reward_amount"] = Text(rewardAmount),
    });
}
