using Engine;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Cameras;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Patterns.GameEvents;
using Vorel.UI.Components;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

/// A lost ride is no loss: what was gathered comes home once, whatever the child does meanwhile.
public class LostRideTests
{
    static int Purse => EmberManager.Instance.CurrentEmbers;

    /// A ride that has gathered something and has no heart left.
    static Saddle Lost(string settings = """{"LowEnergyLabelVOThreshold": -1}""", int purse = 0, string? saves = null)
    {
        var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, seed: 4, saves: saves);
        EmberManager.Instance.SetTotalEmbers(purse);
        ConfigurationManager.Instance.UpdateCustomFile(settings);
        Lose(saddle);
        return saddle;
    }

    static void Lose(Saddle saddle)
    {
        saddle.Gallop(5);
        saddle.State.EmberUI.EmberCount = 30;
        while (saddle.State.PlayerHealth > 0) saddle.State.m_HealthUI.LoseHeart();
        saddle.State.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
    }

    static T Open<T>(Saddle saddle) where T : View
    {
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is T && !FlowManager.Instance.IsBusy, 40);
        return (T)FlowManager.Instance.CurrentView!;
    }

    static void Press(UIButton button, int times = 1)
    {
        for (int i = 0; i < times; i++) button.OnButtonFire();
    }

    /// Also when the horse is hungry: that is a threshold of 1.
    [Theory]
    [InlineData(-1), InlineData(1)]
    public void Embers_come_home_once_and_the_next_ride_is_one_tap_away(int hungryBelow)
    {
        using var saddle = Lost($$"""{"LowEnergyLabelVOThreshold": {{hungryBelow}}}""");
        var ride = saddle.Ride;
        int gathered = saddle.State.EmbersCollected, rides = CustomSaveManager.Instance.RunNumber;
        var popup = Open<FailedRunPopupView>(saddle);
        Assert.Equal(gathered, Purse);
        saddle.Game.Seconds(5);
        Press(popup.m_RestartButton, 5);
        Press(popup.m_MainMenuButton);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView next && next != ride && !PayoffController.IsInPayoff, 30);
        Assert.Equal(gathered, Purse);
        Assert.Equal(rides + 1, CustomSaveManager.Instance.RunNumber);
        saddle.WaitForRide();
        saddle.Gallop(5);
    }

    [Fact]
    public void Who_pauses_in_the_white_before_the_next_ride_rides_on()
    {
        using var saddle = Lost();
        var ride = saddle.Ride;
        var popup = Open<FailedRunPopupView>(saddle);
        saddle.Game.Seconds(1);
        Press(popup.m_RestartButton);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView { State: ViewStateId.Opened } next && next != ride, 30);
        saddle.Game.Press(Keys.Escape);
        Open<PausePopupView>(saddle);
        saddle.Game.Seconds(1);
        Assert.Equal(0, Node.Everywhere<PayoffContext>().Single().m_WhiteRenderer.Material.Color("_Color").A);
        saddle.Game.Press(Keys.Escape);
        saddle.WaitForRide();
        saddle.Gallop(5);
    }

    [Theory]
    [InlineData("MAIN_MENU"), InlineData("STABLE")]
    public void The_other_ways_lead_on_too(string where)
    {
        using var saddle = Lost();
        var popup = Open<FailedRunPopupView>(saddle);
        saddle.Game.Seconds(1);
        Press(where == "STABLE" ? popup.m_StableButton : popup.m_MainMenuButton, 2);
        if (where == "MAIN_MENU")                                        // no flash of white
            saddle.Game.Until(() => Node.Everywhere<VelMoraLoadingScreen>().Any(it => it.m_WhiteLoadingScreen!.Material.Tint.A is > 0 and < 1), 2);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView?.Key == where && !FlowManager.Instance.IsBusy, 30);
        saddle.Game.Seconds(1);
        Assert.Equal(30, Purse);
        FlowManager.Instance.TriggerAction("GO_TO_GAME_SCENE",
            new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] =
                RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), null, true, false, true, false) });
        saddle.WaitForRide();
        saddle.Gallop(5);
        Assert.False(PayoffController.IsInPayoff);
        Assert.Equal(30, Purse);
    }

    /// "Let's find a snack!" The fairy has invited to it. Who sees the wheel for the first time is shown before how to turn it.
    [Theory]
    [InlineData(1, 0, true, eActivity.FOOD), InlineData(-1, 500, true, eActivity.ARMOR), InlineData(-1, 0, true, eActivity.DECOR), InlineData(-1, 500, false, eActivity.ARMOR)]
    public void The_stable_opens_with_what_the_page_showed(int hungryBelow, int purse, bool knowsWheel, eActivity shelf)
    {
        using var saddle = Lost($$"""{"LowEnergyLabelVOThreshold": {{hungryBelow}}}""", purse);
        CustomSaveManager.Instance.HasViewedStable = knowsWheel;
        var popup = Open<FailedRunPopupView>(saddle);
        saddle.Game.Seconds(1);
        Press(popup.m_StableButton);
        var stable = Open<StableView>(saddle);
        saddle.Game.Seconds(5);
        Assert.Equal(knowsWheel ? shelf : eActivity.NONE, stable.m_StableScrollItemController!.CurrentActivity);
        saddle.Game.Seconds(15);
        Assert.Equal(shelf, stable.m_StableScrollItemController.CurrentActivity);
    }

    /// Armour was promised: nobody asks for an apple while that shelf rolls in.
    [Fact]
    public void The_promised_shelf_opens_without_a_word_about_another_one()
    {
        using var saddle = Lost(purse: 500);
        var known = StableSaveManager.Instance;
        CustomSaveManager.Instance.HasViewedStable = CustomSaveManager.Instance.HasViewedArmour = known.BrushFtuxComplete = known.FoodFtuxComplete =
            known.ArmorFtuxComplete = known.DecorFtuxComplete = known.PlayButtonFtuxComplete = true;
        StableDataManager.Instance.IncreaseAppetite(eCharacterId.LILY, 0.4f);
        var popup = Open<FailedRunPopupView>(saddle);
        saddle.Game.Seconds(1);
        Press(popup.m_StableButton);
        Open<StableView>(saddle);
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        saddle.Game.Seconds(12);
        Assert.Empty(said);
    }

    [Fact]
    public void Who_tries_again_is_not_told_the_same_story_again()
    {
        using var saddle = Lost();
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        TryAgain();
        saddle.State.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        TryAgain();
        Assert.Single(said, "BIO_VOICEOVER_LILY");

        void TryAgain()
        {
            var popup = Open<FailedRunPopupView>(saddle);
            saddle.Game.Seconds(1);
            Press(popup.m_RestartButton);
            Open<GameSceneView>(saddle);
            saddle.Game.Seconds(18);
        }
    }

    /// Also of a horse that has all its flowers and rides for nothing else.
    [Theory]
    [InlineData(1), InlineData(12)]
    public void The_board_at_home_counts_up_to_the_best_that_a_lost_ride_brought(int flowers)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        for (int i = 0; i < flowers; i++) CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], true, false, true, false));
        Lose(saddle);
        saddle.State.PetalsCollected = 77;
        var popup = Open<FailedRunPopupView>(saddle);
        saddle.Game.Seconds(1);
        Press(popup.m_MainMenuButton);
        var board = Open<MainMenuView>(saddle).m_ScrollItemController.Horses.First(it => it.CharacterId == eCharacterId.LILY).m_AssetController!.m_Scoreboard!;
        HashSet<string> seen = [];
        saddle.Game.Until(() => seen.Add(board.m_ScoreText.CurrentText) && board.m_ScoreText.CurrentText == "77", 3);
        Assert.True(seen.Count > 5);
        Assert.Equal("Lily", board.m_NameText!.CurrentText);                            // whose board it is stays to be read
    }

    /// All flowers are won, and the best ride brought 90 petals.
    static Saddle Endless()
    {
        var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        while (CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY) is { } flower) flower.IsCompleted = true;
        Vorel.Saving.SaveManager.Instance.Save(CustomAchievementManager.HIGH_SCORE_KEY, """{"LILY":90}""", true);
        CustomAchievementManager.Instance.LoadHighScores();
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], true, false, true, false));
        saddle.Gallop(5);
        return saddle;
    }

    [Fact]
    public void A_record_does_not_wait_for_the_end_of_an_endless_ride()
    {
        using var saddle = Endless();
        foreach (var (petals, note) in ((int, Action)[])[(120, saddle.State.OnTransitionInitialize), (130, saddle.State.Book.OnLastHeart)])
        {
            saddle.State.PetalsCollected = petals;
            note();
            RideBook.PayDebts();                                                        // the battery died, and the game starts again
            Assert.Equal(petals, CustomAchievementManager.Instance.GetHighScore(eCharacterId.LILY));
            TrophySystem.GameStatistics.Instance.Load();                                     // the trophies' own count of it is kept, too
            Assert.Equal(petals, TrophySystem.GameStatistics.Instance.RunStats_Total[eCharacterId.LILY].HighScore);
        }
    }

    /// It has no goal that was missed. What its start still wanted to tell is over, too.
    [Fact]
    public void An_endless_ride_is_praised_and_shows_its_petals()
    {
        using var saddle = Endless();
        saddle.State.PetalsCollected = 77;
        saddle.Ride.NotifyObservers(VoiceoverEventHandler.BuildParameters("EventRunStart", saddle.State.RideDefinition));
        Lose(saddle);
        var popup = Open<FailedRunPopupView>(saddle);
        saddle.Game.Seconds(0.5f);
        var board = popup.m_Panel.Node;
        Assert.Equal((false, true, false, "77"), (board.FindTransform("TryAgainTitleText")!.Active, board.FindTransform("WellDoneTitleText")!.Active,
            board.FindTransform("HighscoreTitleText")!.Active, popup.m_HighscoreNumberText!.Text));
        Assert.StartsWith("ENDLESS_MODE_FAILED", Vorel.Audio.AudioManager.Instance.NarratorAudioSource!.Sound?.Name);
    }

    /// It shows two, and the road has told of the others.
    [Fact]
    public void A_trophy_that_comes_with_the_end_of_a_ride_stands_on_its_page()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        saddle.Gallop(5);
        foreach (string piece in (string[])["SIDE_CREEKS", "HILL_LONG_SLIDE", "HILL_BIG_LEAP"])
        {
            for (int i = 0; i < 15; i++) GameEvents.Fire(CustomGameEvent.OnSegmentCompleted, saddle.State, piece);
            if (piece != "HILL_BIG_LEAP") saddle.Game.Seconds(3);
        }
        Lose(saddle);
        Assert.Contains(Open<FailedRunPopupView>(saddle).m_TrophyController!.Trophies, it => it.Trophy.Id == "LEAP_15");
    }

    [Fact]
    public void Leaving_the_window_at_any_step_neither_pays_again_nor_stops_the_way()
    {
        using var saddle = Lost();
        int gathered = saddle.State.EmbersCollected;
        for (int i = 0; i < 12; i++)
        {
            saddle.Game.Seconds(0.8f);
            Headless.Focus(false);
            saddle.Game.Frame(3);
            Headless.Focus(true);
        }
        var popup = Open<FailedRunPopupView>(saddle);
        saddle.Game.Seconds(4);
        Press(popup.m_RestartButton);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView && !PayoffController.IsInPayoff, 30);
        Assert.Equal(gathered, Purse);
    }

    const string Offer = """{"InsertCoinsShowPopup": true, "InsertCoinsFrequency": 1, "InsertCoinsEmberCost": 20, "InsertCoinsTime": 3}""";

    [Fact]
    public void Who_still_swipes_sees_what_is_offered()
    {
        using var saddle = Lost(Offer.Replace("Time\": 3", "Time\": 15"), purse: 100);
        var popup = Open<InsertCoinsPopupView>(saddle);
        for (int i = 0; i < 8; i++)
        {
            saddle.Game.Drag(WholeGame.At(-480, -184), WholeGame.At(-480, 16), 0.15f);
            saddle.Game.Seconds(0.3f);
        }
        Assert.Same(popup, FlowManager.Instance.CurrentView);
        saddle.Game.Seconds(2);
        var heart = CameraManager.Instance.GUICamera!.ToScreen(popup.m_Hearts[0].Node.Position);
        saddle.Game.Tap(heart.X, heart.Y);                               // only beside the page it is a no
        saddle.Game.Seconds(0.1f);
        Assert.NotEqual(1, popup.m_Hearts[0].Node.LocalScale.X);                        // it hops
        saddle.Game.Seconds(1);
        Assert.Same(popup, FlowManager.Instance.CurrentView);
        var beside = WholeGame.At(-480, -84);
        saddle.Game.Tap(beside.X, beside.Y);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView != popup, 5);
        Assert.True(Purse >= 100, "who said no has paid");
    }

    /// The horse's story was still being told when the last heart went. Who loses often is asked once an evening, and not always in the same words.
    [Theory]
    [InlineData(2, VoiceoverResourcesData.KEEP_GOING_NOADS)]
    [InlineData(5, VoiceoverResourcesData.KEEP_GOING_NOADS + "_2")]
    [InlineData(9, VoiceoverResourcesData.KEEP_GOING_NOADS)]
    public void The_question_does_not_wait_for_the_end_of_a_story(int ride, string question)
    {
        using var saddle = Lost(Offer, purse: 100);
        CustomSaveManager.Instance.RunNumber = ride;
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource(VoiceoverResourcesData.INTRO_1), null, null);
        Open<InsertCoinsPopupView>(saddle);
        saddle.Game.Seconds(1);
        Assert.Equal([VoiceoverResourcesData.INTRO_1, question], said);
    }

    /// Who loses it in a gap stands already when the page comes.
    [Fact]
    public void The_last_heart_does_not_hang_in_the_air_while_the_page_asks()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        EmberManager.Instance.SetTotalEmbers(100);
        ConfigurationManager.Instance.UpdateCustomFile(Offer);
        saddle.Gallop(5);
        while (saddle.State.PlayerHealth > 1) saddle.State.m_HealthUI.LoseHeart();
        saddle.Game.Seconds(2);
        saddle.State.m_HealthUI.LoseHeart();
        FrameUpdateVariables.SetSpeed(0);
        saddle.State.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        Open<InsertCoinsPopupView>(saddle);
        saddle.Game.Frame(2);
        Assert.DoesNotContain(Node.Everywhere<PlayerHealthUIElement>(), it => it.m_FillingSprite!.Node.Active);
    }

    /// The page keeps the ride's last picture behind it.
    [Fact]
    public void Who_loses_the_last_heart_in_a_gap_is_in_the_light_again_when_the_page_comes()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        saddle.Gallop(5);
        saddle.Game.Seconds(2);
        while (saddle.State.PlayerHealth > 1) saddle.State.m_HealthUI.LoseHeart();
        var gap = (RespawnObstacle)saddle.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        var camera = saddle.Ride.m_Camera;
        saddle.State.OnPathItemCollision(gap);
        saddle.Game.Until(() => saddle.State.PlayerHealth == 0, 8);
        Assert.True(camera.IsDark);
        saddle.Game.Until(() => FlowManager.Instance.IsBusy, 8);
        Assert.False(camera.IsDark);
    }

    [Fact]
    public void Bought_hearts_are_paid_once_and_the_ride_goes_on()
    {
        using var saddle = Lost(Offer, purse: 100);
        var popup = Open<InsertCoinsPopupView>(saddle);
        saddle.Game.Seconds(0.6f);
        Press(popup.m_EmberButton, 4);
        Press(popup.m_CloseBackgroundButton!);
        FlowManager.Instance.TriggerAction("FAIL");                      // the back key, too late
        saddle.Game.Frame(5);
        Assert.False(Vorel.Audio.Voiceovers.VoiceoverManager.Instance.IsPlaying, "what was answered is asked on");
        Headless.Focus(false);
        Headless.Focus(true);
        saddle.WaitForRide();
        Assert.Equal(80, Purse);
        Assert.Equal(3, saddle.State.PlayerHealth);
        saddle.Game.Press(Keys.Escape);                                  // not ready yet
        Open<PausePopupView>(saddle);
        saddle.Game.Seconds(1);
        saddle.Game.Press(Keys.Escape);
        saddle.WaitForRide();
        saddle.Game.Seconds(4);
        saddle.Gallop(5);
        Assert.False(PayoffController.IsInPayoff);
    }

    [Theory]
    [InlineData(0), InlineData(85)]
    public void The_ring_around_the_green_heart_buys_like_the_heart(float above)
    {
        using var saddle = Lost(Offer, purse: 100);
        var popup = Open<InsertCoinsPopupView>(saddle);
        saddle.Game.Seconds(0.6f);
        var place = CameraManager.Instance.GUICamera!.ToScreen(popup.m_EmberButton.Node.Position + new System.Numerics.Vector3(0, above, 0));
        saddle.Game.Tap(place.X, place.Y);
        saddle.WaitForRide();
        Assert.Equal(80, Purse);
    }

    [Fact]
    public void A_second_purchase_goes_on_like_the_first_and_bought_hearts_last()
    {
        using var saddle = Lost(Offer.Replace("{", "{\"InsertCoinsMaxRepeat\": 3, "), purse: 100);
        for (int i = 1; i <= 2; i++)
        {
            var popup = Open<InsertCoinsPopupView>(saddle);
            saddle.Game.Seconds(0.6f);
            Press(popup.m_EmberButton);
            saddle.WaitForRide();
            saddle.Gallop(3);
            Assert.Equal(100 - 20 * i, Purse);
            saddle.State.OnPathItemCollision(saddle.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Rock")!);
            Assert.Equal(3, saddle.State.PlayerHealth);
            saddle.Gallop(12);
            while (saddle.State.PlayerHealth > 0) saddle.State.m_HealthUI.LoseHeart();
            saddle.State.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        }
    }

    [Theory]
    [InlineData("wait"), InlineData("close"), InlineData("back")]
    public void A_declined_offer_loses_the_ride_once(string how)
    {
        using var saddle = Lost(Offer, purse: 100);
        int gathered = saddle.State.EmbersCollected, rides = CustomSaveManager.Instance.RunNumber;
        var told = new Counted();
        GameEvents.Register(CustomGameEvent.OnRunCompleted, told);
        var popup = Open<InsertCoinsPopupView>(saddle);
        saddle.Game.Seconds(0.6f);
        if (how == "close") Press(popup.m_CloseBackgroundButton!, 3);
        if (how == "back") FlowManager.Instance.OnBackButtonReleased();
        Open<FailedRunPopupView>(saddle);
        Assert.Equal(100 + gathered, Purse);
        Assert.Equal(rides + 1, CustomSaveManager.Instance.RunNumber);
        Assert.Equal(1, told.Times);
        Assert.True(Node.Everywhere<PetalMeter>().Single().m_RideIntroUI!.m_Panel!.IsHidden);                 // the board lies there now
    }

    sealed class Counted
    {
        public int Times;
        public void OnRunCompleted(object sender, object[] args) => Times++;
    }

    [Fact]
    public void Closing_the_game_at_the_offer_keeps_what_the_ride_brought()
    {
        string saves = Directory.CreateTempSubdirectory("velmora").FullName;
        using (var saddle = Lost(Offer, purse: 100, saves: saves))
        {
            Open<InsertCoinsPopupView>(saddle);
            Host.Quit();
            saddle.Game.Frame(2);
        }
        using (Saddle.First(saves: saves)) Assert.Equal(130, Purse);
        Directory.Delete(saves, true);
    }

    [Fact]
    public void A_purse_that_holds_just_the_price_cannot_pay()
    {
        using var saddle = Lost(Offer, purse: 21);
        var popup = Open<InsertCoinsPopupView>(saddle);
        EmberManager.Instance.SetTotalEmbers(20);
        Press(popup.m_EmberButton);
        Assert.Equal(20, Purse);
        EmberManager.Instance.SetTotalEmbers(21);
        Press(popup.m_EmberButton);
        Assert.Equal(1, Purse);
    }

    /// The ride below still hears the back key: it must answer what lies before it.
    [Fact]
    public void The_back_key_says_no_to_an_offer()
    {
        using var saddle = Lost(Offer, purse: 100);
        Open<InsertCoinsPopupView>(saddle);
        saddle.Game.Press(Keys.Escape);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is FailedRunPopupView, 20);
    }
}
