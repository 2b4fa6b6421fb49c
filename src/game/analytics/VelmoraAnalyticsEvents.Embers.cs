using Engine;
using Vorel.Analytics;

namespace Velmora.Analytics;

/// Where embers come from.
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

    static VelmoraAnalyticsEvents() => Statics.OnReset(() =>
    {
        ForgetRide();
        BrushesUsed.Clear();
        ArmorUsed.Clear();
        RunnerEntryPoint = "";
        _timeTracker = null;
    });

    /// The bonus of the ride that ended, for its summary.
    public static int SuccessRunEmbersCollected { get; set; }

    public static void GetEmbersEvent(string source, int amount, string details)
    {
        if (amount < 1) return;
        VorelTelemetry.LogEvent("GetEmbers", new Dictionary<string, string>
        {
            ["amount"] = amount.ToString(),
            ["source"] = EmberSources.GetValueOrDefault(source, ""),
            ["source_detail"] = details.Length > 0 ? details : "NoDetail",
        }, false);
    }
}
