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

/// A lost ride costs nothing: whatever was gathered is paid once, no matter what the child does meanwhile.
public class LostRideTests
{
    static int Embers => EmberManager.Instance.CurrentEmbers;

    /// A ride that has gathered something and has no hearts left.
    static RideFixture LostRide(string settings = """{"LowEnergyLabelVOThreshold": -1}""", int purse = 0, string? saves = null)
    {
        var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed: 4, saveFolder: saves);
        EmberManager.Instance.SetTotalEmbers(purse);
        ConfigurationManager.Instance.UpdateCustomFile(settings);
        Lose(fixture);
        return fixture;
    }

    static void Lose(RideFixture fixture)
    {
        fixture.Gallop(5);
        fixture.Context.EmberUI.EmberCount = 30;
        while (fixture.Context.PlayerHealth > 0) fixture.Context.m_HealthUI.LoseHeart();
        fixture.Context.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
    }

    static T WaitForView<T>(RideFixture fixture) where T : View
    {
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is T && !FlowManager.Instance.IsBusy, 40);
        return (T)FlowManager.Instance.CurrentView!;
    }

    static void Press(UIButton button, int times = 1)
    {
        for (int i = 0; i < times; i++) button.OnButtonFire();
    }

    /// Also with a hungry horse, which a threshold of 1 stands for.
    [Theory]
    [InlineData(-1), InlineData(1)]
    public void Embers_are_paid_once_and_the_next_ride_is_one_tap_away(int hungryBelow)
    {
        using var fixture = LostRide($$"""{"LowEnergyLabelVOThreshold": {{hungryBelow}}}""");
        var ride = fixture.Ride;
        int gathered = fixture.Context.EmbersCollected, rides = CustomSaveManager.Instance.RunNumber;
        var popup = WaitForView<FailedRunPopupView>(fixture);
        Assert.Equal(gathered, Embers);
        fixture.Game.Seconds(5);
        Press(popup.m_RestartButton, 5);
        Press(popup.m_MainMenuButton);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView next && next != ride && !PayoffController.IsInPayoff, 30);
        Assert.Equal(gathered, Embers);
        Assert.Equal(rides + 1, CustomSaveManager.Instance.RunNumber);
        fixture.WaitForRide();
        fixture.Gallop(5);
    }

    [Fact]
    public void A_pause_during_the_white_transition_does_not_stop_the_next_ride()
    {
        using var fixture = LostRide();
        var ride = fixture.Ride;
        var popup = WaitForView<FailedRunPopupView>(fixture);
        fixture.Game.Seconds(1);
        Press(popup.m_RestartButton);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView { State: ViewStateId.Opened } next && next != ride, 30);
        fixture.Game.Press(Keys.Escape);
        WaitForView<PausePopupView>(fixture);
        fixture.Game.Seconds(1);
        Assert.Equal(0, Node.FindEverywhere<PayoffContext>().Single().m_WhiteRenderer.Material.GetColor("_Color").A);
        fixture.Game.Press(Keys.Escape);
        fixture.WaitForRide();
        fixture.Gallop(5);
    }

    [Theory]
    [InlineData("MAIN_MENU"), InlineData("STABLE")]
    public void The_other_buttons_of_the_page_work_too(string viewKey)
    {
        using var fixture = LostRide();
        var popup = WaitForView<FailedRunPopupView>(fixture);
        fixture.Game.Seconds(1);
        Press(viewKey == "STABLE" ? popup.m_StableButton : popup.m_MainMenuButton, 2);
        if (viewKey == "MAIN_MENU")                                      // no white flash
            fixture.Game.Until(() => Node.FindEverywhere<VelMoraLoadingScreen>().Any(it => it.m_WhiteLoadingScreen!.Material.Tint.A is > 0 and < 1), 2);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView?.Key == viewKey && !FlowManager.Instance.IsBusy, 30);
        fixture.Game.Seconds(1);
        Assert.Equal(30, Embers);
        FlowManager.Instance.TriggerAction("GO_TO_GAME_SCENE",
            new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] =
                RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), null, true, false, true, false) });
        fixture.WaitForRide();
        fixture.Gallop(5);
        Assert.False(PayoffController.IsInPayoff);
        Assert.Equal(30, Embers);
    }

    /// The fairy has said "Let's find a snack!". Players who see the wheel for the first time are first shown how to turn it.
    [Theory]
    [InlineData(1, 0, true, eActivity.FOOD), InlineData(-1, 500, true, eActivity.ARMOR), InlineData(-1, 0, true, eActivity.DECOR), InlineData(-1, 500, false, eActivity.ARMOR)]
    public void The_stable_opens_with_what_the_page_announced(int hungryBelow, int purse, bool knowsWheel, eActivity shelf)
    {
        using var fixture = LostRide($$"""{"LowEnergyLabelVOThreshold": {{hungryBelow}}}""", purse);
        CustomSaveManager.Instance.HasViewedStable = knowsWheel;
        var popup = WaitForView<FailedRunPopupView>(fixture);
        fixture.Game.Seconds(1);
        Press(popup.m_StableButton);
        var stable = WaitForView<StableView>(fixture);
        fixture.Game.Seconds(5);
        Assert.Equal(knowsWheel ? shelf : eActivity.NONE, stable.m_StableScrollItemController!.CurrentActivity);
        fixture.Game.Seconds(15);
        Assert.Equal(shelf, stable.m_StableScrollItemController.CurrentActivity);
    }

    /// It wears one piece on each part of its body. All others stay on the shelf for good.
    [Theory, InlineData("LILY_HEART_BODY", true), InlineData("LILY_HEART_HEAD", false)]
    public void Armor_is_suggested_only_where_the_horse_wears_none(string owned, bool isSuggested)
    {
        using var game = Headless.Start();
        ConfigurationManager.Instance.Initialize();
        StableDataManager.Instance.Initialize();
        StableDataManager.Instance.BuyItem(owned, eActivity.ARMOR, 1);
        var notification = new Node("Notification").Add<FailedRunNotification>();
        notification.Initialize(false, eCharacterId.LILY, 0, ["LILY_PETAL_HEAD"], hasMultipleFails: true);
        Assert.Equal(isSuggested, notification.HasNotification);
    }

    /// Armor was promised, so nobody asks for an apple while that shelf rolls in.
    [Fact]
    public void The_announced_shelf_opens_without_a_line_about_another_one()
    {
        using var fixture = LostRide(purse: 500);
        var save = StableSaveManager.Instance;
        CustomSaveManager.Instance.HasViewedStable = CustomSaveManager.Instance.HasViewedArmour = save.BrushFtuxComplete = save.FoodFtuxComplete =
            save.ArmorFtuxComplete = save.DecorFtuxComplete = save.PlayButtonFtuxComplete = true;
        StableDataManager.Instance.IncreaseAppetite(eCharacterId.LILY, 0.4f);
        var popup = WaitForView<FailedRunPopupView>(fixture);
        fixture.Game.Seconds(1);
        Press(popup.m_StableButton);
        WaitForView<StableView>(fixture);
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        fixture.Game.Seconds(12);
        Assert.Empty(said);
    }

    [Fact]
    public void A_retry_does_not_repeat_the_story()
    {
        using var fixture = LostRide();
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        TryAgain();
        fixture.Context.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        TryAgain();
        Assert.Single(said, "BIO_VOICEOVER_LILY");

        void TryAgain()
        {
            var popup = WaitForView<FailedRunPopupView>(fixture);
            fixture.Game.Seconds(1);
            Press(popup.m_RestartButton);
            WaitForView<GameSceneView>(fixture);
            fixture.Game.Seconds(18);
        }
    }

    /// Also for a horse that has all its flowers and rides for nothing else.
    [Theory]
    [InlineData(1), InlineData(12)]
    public void The_scoreboard_counts_up_to_the_record_of_a_lost_ride(int flowers)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        for (int i = 0; i < flowers; i++) CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], true, false, true, false));
        Lose(fixture);
        fixture.Context.PetalsCollected = 77;
        var popup = WaitForView<FailedRunPopupView>(fixture);
        fixture.Game.Seconds(1);
        Press(popup.m_MainMenuButton);
        var board = WaitForView<MainMenuView>(fixture).m_ScrollItemController.Horses
            .First(it => it.CharacterId == eCharacterId.LILY).m_AssetController!.m_Scoreboard!;
        HashSet<string> shownTexts = [];
        fixture.Game.Until(() => shownTexts.Add(board.m_ScoreText.CurrentText) && board.m_ScoreText.CurrentText == "77", 3);
        Assert.True(shownTexts.Count > 5);
        Assert.Equal("Lily", board.m_NameText!.CurrentText);                            // the board still says whose it is
    }

    /// A ride with all flowers won and a high score of 90 petals.
    static RideFixture Endless()
    {
        var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        while (CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY) is { } flower) flower.IsCompleted = true;
        Vorel.Saving.SaveManager.Instance.Save(CustomAchievementManager.HIGH_SCORE_KEY, """{"LILY":90}""", true);
        CustomAchievementManager.Instance.LoadHighScores();
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], true, false, true, false));
        fixture.Gallop(5);
        return fixture;
    }

    [Fact]
    public void A_record_is_saved_during_an_endless_ride()
    {
        using var fixture = Endless();
        foreach (var (petals, triggerSave) in ((int, Action)[])[(120, fixture.Context.OnTransitionInitialize), (130, fixture.Context.Saver.OnLastHeart)])
        {
            fixture.Context.PetalsCollected = petals;
            triggerSave();
            RideSaver.RecoverInterruptedRide();                                         // the battery has died, and the game starts again
            Assert.Equal(petals, CustomAchievementManager.Instance.GetHighScore(eCharacterId.LILY));
            TrophySystem.GameStatistics.Instance.Load();                                     // the trophies' own record of it is kept, too
            Assert.Equal(petals, TrophySystem.GameStatistics.Instance.RunStats_Total[eCharacterId.LILY].HighScore);
        }
    }

    /// It has no goal that could be missed. Lines left over from its start are dropped, too.
    [Fact]
    public void An_endless_ride_is_praised_and_shows_its_petals()
    {
        using var fixture = Endless();
        fixture.Context.PetalsCollected = 77;
        fixture.Ride.NotifyObservers(VoiceoverEventHandler.BuildParameters("EventRunStart", fixture.Context.RideDefinition));
        Lose(fixture);
        var popup = WaitForView<FailedRunPopupView>(fixture);
        fixture.Game.Seconds(0.5f);
        var board = popup.m_Panel.Node;
        Assert.Equal((false, true, false, "77"), (board.FindTransform("TryAgainTitleText")!.Active, board.FindTransform("WellDoneTitleText")!.Active,
            board.FindTransform("HighscoreTitleText")!.Active, popup.m_HighscoreNumberText!.Text));
        Assert.StartsWith("ENDLESS_MODE_FAILED", Vorel.Audio.AudioManager.Instance.NarratorAudioSource!.Sound?.Name);
    }

    /// Her own camera would draw her in front of the white.
    [Fact]
    public void The_fairy_of_a_record_fades_with_its_page()
    {
        using var fixture = Endless();
        fixture.Context.PetalsCollected = 120;
        Lose(fixture);
        var popup = WaitForView<FailedRunPopupView>(fixture);
        fixture.Game.Seconds(4);
        Press(popup.m_RestartButton);
        Assert.All(popup.m_Fairy!.Node.FindAll<Renderer>(), it => Assert.Equal("GUI", Layers.NameOf(it.Node.Layer)));
    }

    /// The page shows two trophies, and the others were announced on the road.
    [Fact]
    public void A_trophy_earned_by_the_end_of_a_ride_is_shown_on_its_page()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        fixture.Gallop(5);
        foreach (string piece in (string[])["SIDE_CREEKS", "HILL_LONG_SLIDE", "HILL_BIG_LEAP"])
        {
            for (int i = 0; i < 15; i++) GameEvents.Fire(CustomGameEvent.OnSegmentCompleted, fixture.Context, piece);
            if (piece != "HILL_BIG_LEAP") fixture.Game.Seconds(3);
        }
        Lose(fixture);
        Assert.Contains(WaitForView<FailedRunPopupView>(fixture).m_TrophyController!.Trophies, it => it.Trophy.Id == "LEAP_15");
    }

    [Fact]
    public void Losing_the_focus_at_any_step_neither_pays_again_nor_blocks_the_flow()
    {
        using var fixture = LostRide();
        int gathered = fixture.Context.EmbersCollected;
        for (int i = 0; i < 12; i++)
        {
            fixture.Game.Seconds(0.8f);
            Headless.Focus(false);
            fixture.Game.Frame(3);
            Headless.Focus(true);
        }
        var popup = WaitForView<FailedRunPopupView>(fixture);
        fixture.Game.Seconds(4);
        Press(popup.m_RestartButton);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView && !PayoffController.IsInPayoff, 30);
        Assert.Equal(gathered, Embers);
    }

    const string Offer = """{"InsertCoinsShowPopup": true, "InsertCoinsFrequency": 1, "InsertCoinsEmberCost": 20, "InsertCoinsTime": 3}""";

    [Fact]
    public void Swiping_on_does_not_close_the_offer()
    {
        using var fixture = LostRide(Offer.Replace("Time\": 3", "Time\": 15"), purse: 100);
        var popup = WaitForView<InsertCoinsPopupView>(fixture);
        for (int i = 0; i < 8; i++)
        {
            fixture.Game.Drag(WholeGame.At(-480, -184), WholeGame.At(-480, 16), 0.15f);
            fixture.Game.Seconds(0.3f);
        }
        Assert.Same(popup, FlowManager.Instance.CurrentView);
        fixture.Game.Seconds(2);
        var heart = CameraManager.Instance.GUICamera!.WorldToScreen(popup.m_Hearts[0].Node.Position);
        fixture.Game.Tap(heart.X, heart.Y);                              // only a tap beside the page declines
        fixture.Game.Seconds(0.1f);
        Assert.NotEqual(1, popup.m_Hearts[0].Node.LocalScale.X);                        // it hops
        fixture.Game.Seconds(1);
        Assert.Same(popup, FlowManager.Instance.CurrentView);
        var beside = WholeGame.At(-480, -84);
        fixture.Game.Tap(beside.X, beside.Y);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView != popup, 5);
        Assert.True(Embers >= 100, "a player who declined has paid");
    }

    /// The horse's story was still being told when the last heart was lost.
    /// Players who lose often are not always asked in the same words.
    [Theory]
    [InlineData(2, VoiceoverResourcesData.KEEP_GOING_NOADS)]
    [InlineData(5, VoiceoverResourcesData.KEEP_GOING_NOADS + "_2")]
    [InlineData(9, VoiceoverResourcesData.KEEP_GOING_NOADS)]
    public void The_offer_interrupts_a_story(int ride, string question)
    {
        using var fixture = LostRide(Offer, purse: 100);
        CustomSaveManager.Instance.RunNumber = ride;
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource(VoiceoverResourcesData.INTRO_1), null, null);
        WaitForView<InsertCoinsPopupView>(fixture);
        fixture.Game.Seconds(1);
        Assert.Equal([VoiceoverResourcesData.INTRO_1, question], said);
    }

    /// A horse that loses it in a gap already stands when the page opens.
    [Fact]
    public void The_last_heart_does_not_float_behind_the_offer()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        EmberManager.Instance.SetTotalEmbers(100);
        ConfigurationManager.Instance.UpdateCustomFile(Offer);
        fixture.Gallop(5);
        while (fixture.Context.PlayerHealth > 1) fixture.Context.m_HealthUI.LoseHeart();
        fixture.Game.Seconds(2);
        fixture.Context.m_HealthUI.LoseHeart();
        FrameUpdateVariables.SetSpeed(0);
        fixture.Context.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        WaitForView<InsertCoinsPopupView>(fixture);
        fixture.Game.Frame(2);
        Assert.DoesNotContain(Node.FindEverywhere<PlayerHealthUIElement>(), it => it.m_FillingSprite!.Node.Active);
    }

    /// The page keeps the ride's last frame as its background.
    [Fact]
    public void After_a_last_fall_into_a_gap_the_page_does_not_open_on_a_black_screen()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed: 4);
        fixture.Gallop(5);
        fixture.Game.Seconds(2);
        while (fixture.Context.PlayerHealth > 1) fixture.Context.m_HealthUI.LoseHeart();
        var gap = (RespawnObstacle)fixture.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        var camera = fixture.Ride.m_Camera;
        fixture.Context.OnPathItemCollision(gap);
        fixture.Game.Until(() => fixture.Context.PlayerHealth == 0, 8);
        Assert.True(camera.IsScreenBlack);
        fixture.Game.Until(() => FlowManager.Instance.IsBusy, 8);
        Assert.False(camera.IsScreenBlack);
    }

    [Fact]
    public void Bought_hearts_are_paid_once_and_the_ride_goes_on()
    {
        using var fixture = LostRide(Offer, purse: 100);
        fixture.Context.m_HealthUI.ShowHealthDisplay(true);
        var popup = WaitForView<InsertCoinsPopupView>(fixture);
        fixture.Game.Seconds(0.6f);
        Press(popup.m_EmberButton, 4);
        Press(popup.m_CloseBackgroundButton!);
        FlowManager.Instance.TriggerAction("FAIL");                      // the back key, too late
        fixture.Game.Frame(5);
        Assert.False(Vorel.Audio.Voiceovers.VoiceoverManager.Instance.IsPlaying, "the question is still spoken after it was answered");
        Headless.Focus(false);
        Headless.Focus(true);
        PlayerHealthDisplay? row = null;
        fixture.Game.Until(() => (row = popup.m_Hearts[0].Node.FindUp<PlayerHealthDisplay>()) != null);
        Assert.True(row!.Node.Position.Y < 384, "the hearts fly off the screen");
        fixture.WaitForRide();
        Assert.Equal(80, Embers);
        Assert.Equal(3, fixture.Context.PlayerHealth);
        fixture.Game.Press(Keys.Escape);                                 // not ready yet
        WaitForView<PausePopupView>(fixture);
        fixture.Game.Seconds(1);
        fixture.Game.Press(Keys.Escape);
        fixture.WaitForRide();
        fixture.Game.Seconds(4);
        fixture.Gallop(5);
        Assert.False(PayoffController.IsInPayoff);
    }

    [Theory]
    [InlineData(0), InlineData(85)]
    public void The_ring_around_the_heart_button_belongs_to_the_button(float offsetY)
    {
        using var fixture = LostRide(Offer, purse: 100);
        var popup = WaitForView<InsertCoinsPopupView>(fixture);
        fixture.Game.Seconds(0.6f);
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(popup.m_EmberButton.Node.Position + new System.Numerics.Vector3(0, offsetY, 0));
        fixture.Game.Tap(position.X, position.Y);
        fixture.WaitForRide();
        Assert.Equal(80, Embers);
    }

    [Fact]
    public void A_second_purchase_works_like_the_first_and_bought_hearts_last()
    {
        using var fixture = LostRide(Offer.Replace("{", "{\"InsertCoinsMaxRepeat\": 3, "), purse: 100);
        for (int i = 1; i <= 2; i++)
        {
            var popup = WaitForView<InsertCoinsPopupView>(fixture);
            fixture.Game.Seconds(0.6f);
            Press(popup.m_EmberButton);
            fixture.WaitForRide();
            fixture.Gallop(3);
            Assert.Equal(100 - 20 * i, Embers);
            fixture.Context.OnPathItemCollision(fixture.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Rock")!);
            Assert.Equal(3, fixture.Context.PlayerHealth);
            fixture.Gallop(12);
            while (fixture.Context.PlayerHealth > 0) fixture.Context.m_HealthUI.LoseHeart();
            fixture.Context.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        }
    }

    [Theory]
    [InlineData("wait"), InlineData("close"), InlineData("back")]
    public void A_declined_offer_loses_the_ride_once(string how)
    {
        using var fixture = LostRide(Offer, purse: 100);
        int gathered = fixture.Context.EmbersCollected, rides = CustomSaveManager.Instance.RunNumber;
        var counter = new CompletionCounter();
        GameEvents.Register(CustomGameEvent.OnRunCompleted, counter);
        var popup = WaitForView<InsertCoinsPopupView>(fixture);
        fixture.Game.Seconds(0.6f);
        if (how == "close") Press(popup.m_CloseBackgroundButton!, 3);
        if (how == "back") FlowManager.Instance.OnBackButtonReleased();
        WaitForView<FailedRunPopupView>(fixture);
        Assert.Equal(100 + gathered, Embers);
        Assert.Equal(rides + 1, CustomSaveManager.Instance.RunNumber);
        Assert.Equal(1, counter.Count);
        Assert.True(Node.FindEverywhere<PetalMeter>().Single().m_RideIntroUI!.m_Panel!.IsHidden);             // the board is in place now
    }

    sealed class CompletionCounter
    {
        public int Count;
        public void OnRunCompleted(object sender, object[] args) => Count++;
    }

    [Fact]
    public void Closing_the_game_at_the_offer_keeps_what_the_ride_brought()
    {
        string saves = Directory.CreateTempSubdirectory("velmora").FullName;
        using (var fixture = LostRide(Offer, purse: 100, saves: saves))
        {
            WaitForView<InsertCoinsPopupView>(fixture);
            Host.Quit();
            fixture.Game.Frame(2);
        }
        using (RideFixture.First(saveFolder: saves)) Assert.Equal(130, Embers);
        Directory.Delete(saves, true);
    }

    [Fact]
    public void The_offer_does_not_spend_the_last_ember()
    {
        using var fixture = LostRide(Offer, purse: 21);
        var popup = WaitForView<InsertCoinsPopupView>(fixture);
        EmberManager.Instance.SetTotalEmbers(20);
        Press(popup.m_EmberButton);
        Assert.Equal(20, Embers);
        EmberManager.Instance.SetTotalEmbers(21);
        Press(popup.m_EmberButton);
        Assert.Equal(1, Embers);
    }

    /// The ride below still receives the back key, which must answer the page in front.
    [Fact]
    public void The_back_key_declines_an_offer()
    {
        using var fixture = LostRide(Offer, purse: 100);
        WaitForView<InsertCoinsPopupView>(fixture);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is FailedRunPopupView, 20);
    }
}
