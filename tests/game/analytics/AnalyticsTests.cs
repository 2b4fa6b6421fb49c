using Engine;
using Velmora.Analytics;
using Vorel.Analytics;
using Vorel.Analytics.Services;
using Vorel.Flow;
using Vorel.Saving;

namespace Velmora.Tests.Game.Analytics;

/// What the game reports about a visit to each of its screens.
public sealed class AnalyticsTests : IDisposable, IEventHandler
{
    readonly Headless game = Headless.Start();
    readonly List<(string name, Dictionary<string, string> parameters)> events = [];

    public AnalyticsTests() => VorelTelemetry.AddEventHandler(this);
    public void Dispose() => game.Dispose();
    void IEventHandler.OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted) => events.Add((name, parameters ?? []));

    Dictionary<string, string> Last => events[^1].parameters;

    [Fact]
    public void Some_events_are_reported_twice_with_the_same_parameters()
    {
        Telemetry.Grooming_Steps("selected_brush", "PINK", "True");
        Telemetry.Tutorial_Started();
        Telemetry.EndlessMode_Unlocked("ROSE");
        Assert.Equal(["Grooming.Steps", "Grooming.Steps.Paid", "Tutorial.Started", "EndlessMode_Unlocked.ROSE.Paid"], events.Select(it => it.name));
        Assert.Same(events[0].parameters, events[1].parameters);
        Assert.Equal("[step, selected_brush][brushType, PINK][ftuxBoolean, True][custom, True]", string.Concat(events[0].parameters));
        Assert.Equal("[custom, True]", string.Concat(Last));
    }

    [Theory]
    [InlineData("TREETOP", "RunCompleted", "PLAY", "BackFromRun", "PlayButton")]
    [InlineData("TREETOP", "GameStart", "ELSEWHERE", "EverBloomTree", "NotAvailable")]
    [InlineData("NOWHERE", "RunCompleted", "GO_TO_STABLE", "NotAvailable", "EnteredStable")]
    public void The_carousel_reports_where_players_came_from_and_went(string view, string treeEntryPoint, string exit, string from, string to)
    {
        VelmoraAnalyticsEvents.CloseTreeScene(treeEntryPoint);                            // without a timer, the duration is 0
        Assert.Equal("0", Last["duration"]);
        VelmoraAnalyticsEvents.CarouselEntryPoint = view;
        VelmoraAnalyticsEvents.StartTimeTracker();
        VelmoraAnalyticsEvents.GuardiansVisited.Add("MINT");
        VelmoraAnalyticsEvents.NotEnoughEmbersPopupCount++;
        game.Seconds(12);
        VelmoraAnalyticsEvents.CloseCarousel(exit);
        Assert.Equal((from, to, "1", "1"),
            (Last["entry_point"], Last["exit_reason"], Last["nb_locked_guardians_visited"], Last["nb_not_enough_ember_store_visits"]));
        Assert.InRange(int.Parse(Last["duration"]), 12, 13);
        VelmoraAnalyticsEvents.CloseCarousel(exit);
        Assert.Equal(("0", "0"), (Last["duration"], Last["nb_locked_guardians_visited"]));
    }

    [Fact]
    public void A_visit_to_the_stable_is_reported_once_and_its_purchases_stay_for_the_ride()
    {
        FlowManager.Instance.LastActiveViewKey = "MAIN_MENU";
        VelmoraAnalyticsEvents.ResetStableValues();
        FlowManager.Instance.LastActiveViewKey = "STABLE";                                // the flow has moved on by the time of the report
        foreach (string menu in (string[])["BRUSH", "STORE", "BRUSH", "ATTIC"]) VelmoraAnalyticsEvents.AddStableMenuVisited(menu);
        VelmoraAnalyticsEvents.BrushesPurchased.AddRange(["PINK", "BLUE"]);
        VelmoraAnalyticsEvents.BrushesUsed.Add("PINK");
        VelmoraAnalyticsEvents.CloseStable("STABLE_HOME_BUTTON", "StarFlower", 62, "");
        Assert.Equal(("Carousel", "HomeButton", "BrushesMenu, Store", "2"),
            (Last["entry_point"], Last["exit_reason"], Last["list_menus_visited"], Last["nb_menus_visited_unique"]));
        Assert.Equal(("PINK, BLUE", "NoFruitsPurchased", "NoDecorationsUsed"),
            (Last["list_brushes_purchased"], Last["list_fruits_purchased"], Last["list_total_decorations_used"]));
        VelmoraAnalyticsEvents.CloseStable(null, "Lily", 0, "SUN");
        Assert.Equal(("NoMenusVisited", "PINK", "SUN", "NotAvailable"),
            (Last["list_menus_visited"], Last["list_brushes_used"], Last["list_total_decorations_used"], Last["exit_reason"]));
    }

    [Fact]
    public void Earned_embers_and_tutorial_steps_are_reported()
    {
        VelmoraAnalyticsEvents.GetEmbersEvent("DailyBonus", 0, "");
        Assert.Empty(events);
        VelmoraAnalyticsEvents.GetEmbersEvent("DailyBonusWithAd", 5, "");
        Assert.Equal("[amount, 5][source, DailyReward][source_detail, NoDetail]", string.Concat(Last));
        VelmoraAnalyticsEvents.StartTimeTracker();
        foreach (var (seconds, step, total) in ((int, string, string)[])[(5, "5", "5"), (3, "3", "8")])
        {
            game.Now = game.Now.AddSeconds(seconds);
            VelmoraAnalyticsEvents.CompleteFTUXStepEvent("Onboarding", "Jump");
            Assert.Equal((step, total), (Last["duration_from_previous_step"], Last["duration_from_ftux_start"]));
        }
    }

    [Fact]
    public void Totals_grow_and_are_reported_as_saved()
    {
        SaveManager.PrewarmInstance();
        VelmoraAnalyticsUserProperties.Initialize();
        string? GetProperty(string key) => TelemetryServiceManager.GetUserProperty(key);
        Assert.Equal(("0", "False", "NoUnlockedBrushes", "0"),
            (GetProperty("TOTAL_NB_RUNS_ATTEMPTS"), GetProperty("PROGRESS_COMPLETED_ANY_GUARDIAN"), GetProperty("LIST_UNLOCKED_BRUSHES"),
                GetProperty("NB_ORCHID_FLOWERS_BLOOMED")));

        VelmoraAnalyticsUserProperties.UpdateTotalEmbersEarned(2.9f);
        foreach (string brush in (string[])["PINK", "BLUE"]) VelmoraAnalyticsUserProperties.UpdateBrushList(brush);
        foreach (int score in (int[])[7, 5]) VelmoraAnalyticsUserProperties.UpdateHighScore(score);
        VelmoraAnalyticsUserProperties.UpdateGuardianProgressCompleted();
        Assert.Equal(("2", "PINK, BLUE", "7", "True"),
            (GetProperty("TOTAL_NB_EMBERS_EARNED"), GetProperty("LIST_UNLOCKED_BRUSHES"), GetProperty("HIGHSCORE_PLAYER_PETAL"),
                GetProperty("PROGRESS_COMPLETED_ANY_GUARDIAN")));

        VelmoraAnalyticsUserProperties.EndStableTimer();
        int minutes = 0;
        foreach (var (seconds, addedMinutes) in ((int, int)[])[(0, 0), (1, 1), (60, 1), (61, 2)])
        {
            VelmoraAnalyticsUserProperties.StartStableTimer();
            game.Now = game.Now.AddSeconds(seconds);
            VelmoraAnalyticsUserProperties.EndStableTimer();
            Assert.Equal((minutes += addedMinutes).ToString(), GetProperty("TOTAL_PLAYTIME_STABLE"));
        }
    }
}
