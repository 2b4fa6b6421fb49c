using Engine;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.Configurations;
using Vorel.CrossPromo;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Flow;
using Vorel.VorelNetwork.Hub.Button;
using Vorel.VorelNetwork.Hub.Services;

namespace Velmora.Tests.Game;

/// The house shows its own horses and places, and pays for watching them.
public class HouseShelfTests
{
    static bool IsOpen => VorelNetworkHubAdService.MoreVorelHubIsShowing();

    internal static void OpenShelf(HubVisit visit)
    {
        visit.Game.Until(() => VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 30);
        visit.Game.Seconds(1.5f);
        visit.Tap(Node.Everywhere<VorelNetworkHubButton>().Single().m_Button!.Node);
    }

    static Node Picture(string name) => Node.Everywhere<Engine.Canvases.Words>().First(it => it.Text == name && it.Node.ActiveInTree).Node.Parent!;

    [Fact]
    public void Each_picture_leads_to_what_it_shows_without_a_gate()
    {
        using var visit = HubVisit.AtTheDoors();
        Host.Dpi = 40;                                              // to a finger, as a window of 1200 lines
        var fairy = Node.Everywhere<MainMenuFairyGuideBehaviour>().Single().FairyGuide!;
        OpenShelf(visit);
        visit.Game.Until(() => IsOpen, 20);
        visit.Game.Seconds(1);
        Assert.False(fairy.m_Body!.Active, "she looks out from behind the page");
        var at = Vorel.Cameras.CameraManager.Instance.GUICamera!.ToScreen(Picture("Crimson").Position);
        visit.Game.Drag(new(at.X, at.Y), new(at.X + 0.05f * Host.PictureHeight, at.Y), 0.2f);      // a small finger slips
        visit.Arrive("STORE_POPUP");
        Assert.False(IsOpen);
        Assert.False(fairy.m_Body.Active);
        Assert.Equal(eCharacterId.CRIMSON, CarouselItemManager.LastSelectedCharacter);
        visit.Game.Seconds(1.5f);
        visit.Tap(Node.Everywhere<StoreView>().Single().m_CloseButton!.Node);
        visit.Arrive("MAIN_MENU");
        Assert.True(fairy.m_Body.Active);

        OpenShelf(visit);
        visit.Game.Until(() => IsOpen, 20);
        visit.Game.Seconds(1);
        visit.Tap(Picture(DialogView.GetLocalizedText("HUB_TREE", "")));
        visit.Game.Until(() => HubVisit.Flow.IsViewOnTheStack("TREETOP") && !HubVisit.Flow.IsBusy, 60);      // maybe below a present
        visit.Game.Seconds(2);

        visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");               // from elsewhere the link goes by way of the horses
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://stable");
        visit.Arrive("STABLE");

        visit.Game.Seconds(2);
        visit.Game.Press(Keys.Escape);
        visit.Game.Until(() => HubVisit.Flow is { CurrentView: MainMenuView, IsBusy: true });
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://stable"); // as when the program was started with it: the horses are still coming
        visit.Arrive("STABLE");

        visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        visit.Game.Seconds(3);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://stable");
        Node.Everywhere<MainMenuView>().Single().m_TrophyButton.OnButtonFire();             // another wish
        visit.Arrive("TROPHY_MENU");
        visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        visit.Game.Seconds(3);
        Assert.Equal("MAIN_MENU", HubVisit.Flow.CurrentView?.Key);
    }

    [Fact]
    public void Nothing_comes_between_a_wish_and_the_horses_that_turn_for_it()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(3);
        var tray = Node.Everywhere<MainMenuView>().Single().m_ScrollItemController;
        tray.ScrollTo(eCharacterId.ROSE);
        visit.Game.Seconds(3);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://stable");
        visit.Game.Until(() => tray.IsScrolling);
        visit.Tap(Node.Named("SettingsButton")!);
        visit.Arrive("STABLE");
    }

    /// Until the first ride is done there is nothing beside the play button; then the tray waits until it is asked for.
    [Theory]
    [InlineData(0, false), InlineData(1, true)]
    public void The_front_door_has_one_thing_to_press(int rides, bool hasTray)
    {
        using var visit = HubVisit.AtTheDoors();
        Vorel.Saving.SaveManager.Instance.Save(CrossPromoDrawer.GAME_LOOPS_COUNT_KEY, rides);
        Assert.True(HubVisit.Flow.TriggerAction("GO_TO_INTRO"));
        visit.Game.Until(() => HubVisit.Rests("LANDING_PAGE"), 60);
        visit.Game.Seconds(6);
        var tray = CrossPromoDrawer.Instance.Node.Find<CrossPromoController>(inactive: true)!;
        Assert.Equal(hasTray ? CrossPromoController.eState.HIDE_WITH_TRAY_BUTTON : CrossPromoController.eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON, tray.CurrentState);
    }

    /// Its pictures come with the game: what the network does is nothing to a child that looks at them.
    [Fact]
    public void An_open_tray_stays_open_when_the_network_goes_and_comes()
    {
        using var visit = HubVisit.AtTheDoors();
        Vorel.Saving.SaveManager.Instance.Save(CrossPromoDrawer.GAME_LOOPS_COUNT_KEY, 1);
        Assert.True(HubVisit.Flow.TriggerAction("GO_TO_INTRO"));
        visit.Game.Until(() => HubVisit.Rests("LANDING_PAGE"), 60);
        visit.Game.Seconds(2);
        var tray = CrossPromoDrawer.Instance.Node.Find<CrossPromoController>(inactive: true)!;
        tray.ChangeState(CrossPromoController.eState.SHOW);
        foreach (string isReachable in (string[])["false", "true", "false"])
        {
            Vorel.Networking.VorelInternetReachability.Instance.InternetIsReachableCallback(isReachable);
            visit.Game.Seconds(1);
            Assert.Equal(CrossPromoController.eState.SHOW, tray.CurrentState);
        }
    }

    [Fact]
    public void A_present_that_gets_ready_shows_its_sign_at_once()
    {
        using var visit = HubVisit.AtTheDoors();
        var sign = ((MainMenuView)HubVisit.Flow.CurrentView!).m_DailyRewardNotification!;
        CustomSaveManager.Instance.HasReceivedInternetTime = true;
        foreach (int days in (int[])[1, -1])
        {
            CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddDays(0.4 * days);
            visit.Game.Seconds(2);
            Assert.Equal(days < 0, sign.Active);
        }
    }

    [Fact]
    public void The_pictures_on_the_first_page_lead_there_too()
    {
        using var visit = HubVisit.AtTheDoors();
        CrossPromoDrawer.Instance.Configuration!.LoadFromJsonString("""
            {"Enabled": true, "ShowAgeGate": true, "AppDetails": ["ROSE"], "Locations": {"LandingPage": {"TrayHiddenUntilCount": 0}}}
            """);
        Assert.True(HubVisit.Flow.TriggerAction("GO_TO_INTRO"));
        visit.Game.Until(() => HubVisit.Rests("LANDING_PAGE") && Node.Everywhere<CrossPromoItem>().Any(it => it.Node.ActiveInTree), 20);
        visit.Game.Seconds(2);
        Pull(0.15f);
        visit.Game.Seconds(3);
        Assert.True(HubVisit.Rests("LANDING_PAGE"), "who pulls the strip means none of its pictures");
        Pull(0.05f);                                                // a small finger slips
        visit.Game.Until(() => HubVisit.Rests("STORE_POPUP"), 60);
        Assert.Equal(eCharacterId.ROSE, CarouselItemManager.LastSelectedCharacter);

        void Pull(float way)                                        // in heights of the picture
        {
            var picture = Node.Everywhere<CrossPromoItem>().First(it => it.Node.ActiveInTree).m_Button.Node;
            var at = Vorel.Cameras.CameraManager.Instance.GUICamera!.ToScreen(picture.Position);
            visit.Game.Drag(new(at.X, at.Y), new(at.X + way * Host.PictureHeight, at.Y), 0.2f);
        }
    }

    /// What leads out of the game lies behind the gate, here twice: before the shelf and before the game's page.
    [Fact]
    public void The_games_of_others_lie_behind_the_gate()
    {
        using var visit = HubVisit.AtTheDoors();
        DynamicConfiguration.Create<VorelNetworkCreativesConfiguration>()
            .LoadFromJsonString("""{"Creatives": {"OUT": {"StoreKey": "example.out", "AppNameLine1": "Out", "IconURI": [{"URI": "MINT_Ico_256.png"}]}}}""");
        VorelNetworkHubAdService.Configuration!.LoadFromJsonString("""{"Campaigns": {"Others": {"Locations": ["HubButton"], "Apps": ["OUT"]}}}""");
        VorelNetworkHubButtonManager.Instance.Configuration!.LoadFromJsonString("""
            {"Apps": ["OUT"], "UseButtonAgeGate": true, "SimpleAnimations": ["Icon_Sparkle"], "Locations": {"MainMenu": {"EnabledForFreeUser": true, "ButtonTypes": ["Simple"]}}}
            """);
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        OpenShelf(visit);
        visit.Arrive("MORE_APPS_BUTTON_VERIFICATION");
        visit.Game.Seconds(1);
        Assert.False(IsOpen);
        foreach (char digit in ((SequenceChallenge)Node.Everywhere<AgeGate>().Single().Challenge!).Answer) visit.Tap(Node.Named($"Key{digit}")!);
        visit.Game.Until(() => IsOpen, 20);
        visit.Game.Seconds(3);

        int opened = 0;
        VorelNetworkHubAdService.OnAgeGateSuccess += () => opened++;
        visit.Tap(Picture("Out"));
        visit.Arrive("AGE_GATE");
        visit.Game.Seconds(1);
        Assert.Equal(0, opened);
        var gate = Node.Everywhere<AgeGate>().Single();
        visit.Tap(gate._ageGateViewUI!.ActiveButtons().Single(it => gate.Challenge!.IsValidResponse(it.Text!.Value)).Node);
        visit.Game.Until(() => opened == 1, 20);
        visit.Game.Seconds(2);
        visit.Game.Press(Keys.Escape);
        visit.Game.Until(() => !IsOpen && VorelNetworkHubButtonManager.Instance.IsVorelNetworkHubButtonVisible(), 20);
    }

    static DailyBonusPopupView OpenPresent(HubVisit visit)
    {
        visit.Go("GO_TO_TREETOP", "TREETOP");
        EmberManager.Instance.SetTotalEmbers(0);
        visit.Go("GO_TO_DAILY_BONUS", "DAILY_BONUS");
        return (DailyBonusPopupView)FlowManager.Instance.CurrentView!;
    }

    [Theory]
    [InlineData("", 150, true), InlineData("", 150, false), InlineData("closed", 100, true)]
    [InlineData("touched beside", 150, true), InlineData("keys", 150, true), InlineData("minimised", 150, true)]
    [InlineData("Escape", 150, true)]
    public void A_film_pays_and_only_closing_it_costs_its_reward(string meanwhile, int embers, bool isOnline)
    {
        using var visit = HubVisit.AtTheDoors();
        Web.IsReachable = isOnline;
        bool isQuiet = !isOnline;                                   // the parents have switched the music off
        Vorel.Audio.AudioManager.Instance.MuteMusic(isQuiet);
        var present = OpenPresent(visit);
        visit.Tap(present.CurrentLayout.RewardBoxes[1].m_RewardButton.Node);
        visit.Game.Until(() => IsOpen, 20);
        visit.Game.Seconds(2);
        var player = Node.Everywhere<VideoPlayer>().Single(it => it.Node.ActiveInTree);
        Assert.True(player.IsPlaying);
        Assert.Equal(isQuiet, player.Output!.IsMute);
        if (meanwhile == "touched beside") visit.Game.Tap(4, 400);
        if (meanwhile == "Escape") visit.Game.Press(Keys.Escape);
        if (meanwhile == "minimised")
        {
            Headless.Focus(true);
            Headless.Suspend(true);
            Headless.Suspend(false);
        }
        if (meanwhile == "keys")
            foreach (var key in (Keys[])[Keys.Right, Keys.Space, Keys.Space, Keys.Up, Keys.Return])
            {
                visit.Game.Press(key);
                visit.Game.Seconds(0.2f);
            }
        if (meanwhile == "closed")
        {
            Node.Everywhere<VorelNetworkHubMoreVorel>().Single(it => it.Node.ActiveInTree).Leave();
            visit.Game.Seconds(1);
            Assert.False(IsOpen);
            Assert.Equal(0, EmberManager.Instance.CurrentEmbers);
            visit.Tap(Assert.Single(present.CurrentLayout.RewardBoxes).m_RewardButton.Node);
        }
        visit.Game.Until(() => EmberManager.Instance.CurrentEmbers > 0, 12);
        Assert.False(IsOpen);
        Assert.Equal(embers, EmberManager.Instance.CurrentEmbers);
        visit.Arrive("TREETOP");
    }

    [Fact]
    public void Whoever_is_led_to_another_horse_on_the_way_can_still_touch_them()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        visit.Game.Seconds(3);
        var menu = (MainMenuView)HubVisit.Flow.CurrentView!;
        menu.Meet(eCharacterId.CRIMSON);
        visit.Game.Seconds(0.2f);
        menu.m_ScrollItemController.ScrollTo(eCharacterId.LILY);
        visit.Game.Seconds(4);
        Assert.True(Vorel.TouchInput.TouchManager.Instance.IsHandlingTouches);
    }

    [Fact]
    public void Behind_an_open_shelf_no_button_feels_a_key_or_is_seen_and_the_paused_ride_stays_silent()
    {
        using var play = new Earned.Play();
        Earned.Moments.All["shelf in the pause"].Reach(play);
        Assert.False(IsButtonSeen());
        play.Game.Press(Keys.Right);
        Assert.All(Node.Everywhere<Vorel.UI.Components.KeyFocus>(), it => Assert.Null(it.Chosen));
        play.Game.Press(Keys.Escape);
        play.Wait(1);
        Assert.False(IsOpen);
        Assert.IsType<PausePopupView>(FlowManager.Instance.CurrentView);
        Assert.True(Vorel.Audio.AudioManager.Instance.IsPausedLoopingSFX);
        Assert.True(IsButtonSeen());
        foreach (var key in (Keys[])[Keys.Down, Keys.Down, Keys.Down, Keys.Return])
        {
            play.Game.Press(key);
            play.Wait(1);
        }
        Assert.True(IsOpen, "keys did not reach the shelf's button");

        static bool IsButtonSeen()
        {
            var eye = Vorel.Cameras.CameraManager.Instance.GUICamera!;
            return eye.ToScreen(Node.Everywhere<VorelNetworkHubButton>().Single().m_Button!.Node.Position).Z < eye.Far;
        }
    }

    /// The shelf takes a moment to come, and a key is quicker.
    [Fact]
    public void Who_taps_the_shelf_and_rides_on_at_once_is_not_covered_by_it()
    {
        using var play = new Earned.Play();
        Earned.Moments.All["paused"].Reach(play);
        play.Game.Until(() => VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 30);
        VorelNetworkHubButtonManager.Instance.OpenVorelNetworkHub();
        play.Game.Press(Keys.Escape);
        play.Until<GameSceneView>(5);
        Assert.False(IsOpen);

        play.Game.Press(Keys.Escape);
        play.Until<PausePopupView>();
        play.Game.Until(() => VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 30);
        VorelNetworkHubButtonManager.Instance.OpenVorelNetworkHub();
        play.Game.Until(() => IsOpen);
    }

    [Theory, InlineData(true, "MAIN_MENU"), InlineData(false, "STORE_POPUP")]
    public void A_wish_from_the_pause_is_granted_at_home_but_not_after_another_ride(bool ridesAgain, string page)
    {
        using var play = new Earned.Play();
        Earned.Moments.All["paused"].Reach(play);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://horse/MINT");
        var pause = (PausePopupView)Earned.Play.Top!;
        (ridesAgain ? pause.m_RestartButton : pause.m_MainMenuButton).OnButtonFire();
        play.Wait(5);
        play.Game.Until(() => !Earned.Play.Flow.IsBusy, 30);
        if (ridesAgain) play.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        play.Wait(6);
        Assert.Equal(page, Earned.Play.Top?.Key);
    }

    [Fact]
    public void Who_wished_for_the_tree_and_sees_it_after_a_flower_then_stays_at_home()
    {
        using var play = new Earned.Play();
        Earned.Moments.All["galloping"].Reach(play);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://treetop");
        ((GameSceneView)Earned.Play.Top!).PlayerContext.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        play.Until<TreetopView>();
        play.Until<MainMenuView>();
        play.Game.Until(() => Earned.Play.Top is not MainMenuView || Earned.Play.Top is MainMenuView { IsCalm: true }, 60);
        Assert.IsType<MainMenuView>(Earned.Play.Top);
    }

    [Fact]
    public void Presents_do_not_stand_before_the_gate()
    {
        using var visit = HubVisit.AtTheDoors();
        ConfigurationManager.Instance.UpdateCustomFile("""{"UseShapeGateForIncentivizedAd": true, "DailyBonusShowIncentivized": true}""");
        var present = OpenPresent(visit);
        var boxes = present.CurrentLayout.ParentObject;
        visit.Tap(present.CurrentLayout.RewardBoxes[1].m_RewardButton.Node);
        visit.Arrive("AGE_GATE");
        Assert.False(boxes.ActiveInTree);
        visit.Game.Seconds(1);
        visit.Game.Press(Keys.Escape);
        visit.Arrive("DAILY_BONUS");
        Assert.True(present.CurrentLayout.ParentObject.ActiveInTree);
    }
}
