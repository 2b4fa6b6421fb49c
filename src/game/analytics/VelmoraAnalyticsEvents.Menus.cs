using TrophySystem;

namespace Velmora.Analytics;

/// <summary>Events of the carousel, the treetop and the trophy menu.</summary>
public static partial class VelmoraAnalyticsEvents
{
    static string _treeEntryPoint = "";

    public static List<string> GuardiansVisited { get; } = [];
    public static List<string> GuardiansTapped { get; } = [];
    public static int StoreTappedCount { get; set; }
    public static int NotEnoughEmbersPopupCount { get; set; }
    public static string CarouselEntryPoint { get; set; } = "";
    public static List<Trophy> TrophiesAvailable { get; set; } = [];
    public static List<Trophy> TrophiesCollected { get; set; } = [];

    public static void CloseCarousel(string? exitTransition)
    {
        string entry = EntryPoints.GetValueOrDefault(CarouselEntryPoint, NotAvailable);
        LogEvent("CloseCarousel", new()
        {
            ["duration"] = EndTimer(),
            ["entry_point"] = entry == TreeEntryPoint && _treeEntryPoint == "RunCompleted" ? BackFromRun : entry,
            ["exit_reason"] = ExitReason(exitTransition),
            ["nb_achievements_to_redeem"] = Text(TrophyManager.Instance.GetEarnedUncollectedTrophies().Count),
            ["nb_locked_guardians_visited"] = Text(GuardiansVisited.Count),
            ["nb_locked_guardians_tapped"] = Text(GuardiansTapped.Count),
            ["nb_store_button_tapped"] = Text(StoreTappedCount),
            ["nb_not_enough_ember_store_visits"] = Text(NotEnoughEmbersPopupCount),
        });
        ResetCarousel();
    }

    /// <summary>The treetop passes the reason why it was shown: "GameStart", "RunCompleted" or "Carousel".</summary>
    public static void CloseTreeScene(string entryPoint)
    {
        LogEvent("CloseTreeScene", new() { ["duration"] = EndTimer(), ["entry_point"] = entryPoint, ["exit_reason"] = "ClickOnScreen" });
        _treeEntryPoint = entryPoint;
    }

    public static void CloseAchievementMenu()
    {
        LogEvent("CloseAchievementMenu", new()
        {
            ["duration"] = EndTimer(),
            ["entry_point"] = "CarouselButton",
            ["exit_reason"] = "HomeButton",
            ["list_achievements_available"] = JoinOrDefault(Titles(TrophiesAvailable), "NoAchievementsAvailable"),
            ["nb_achievements_available"] = Text(TrophiesAvailable.Count),
            ["list_achievements_collected"] = JoinOrDefault(Titles(TrophiesCollected), "NoAchievementsCollected"),
            ["total_nb_achievements_collected"] = Text(TrophiesCollected.Count),
            ["total_amount_embers_collected"] = Text(TrophiesCollected.Sum(it => it.GetEmberValue())),
        });
        (TrophiesAvailable, TrophiesCollected) = ([], []);
    }

    static List<string> Titles(List<Trophy> trophies) => trophies.ConvertAll(it => it.LocalizationKey_Title);

    static void ResetCarousel()
    {
        GuardiansVisited.Clear();
        GuardiansTapped.Clear();
        StoreTappedCount = NotEnoughEmbersPopupCount = 0;
    }

    static void ResetMenus()
    {
        ResetCarousel();
        (TrophiesAvailable, TrophiesCollected) = ([], []);
    }
}
