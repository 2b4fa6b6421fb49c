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

/// House ads show the game's own horses and places, and reward the player for watching.
public class CrossPromotionTests
{
    static bool IsShelfOpen => VorelNetworkHubAdService.MoreVorelHubIsShowing();

    internal static void OpenShelf(MenuFixture fixture)
    {
        fixture.Game.Until(() => VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 30);
        fixture.Game.Seconds(1.5f);
        fixture.Tap(Node.FindEverywhere<VorelNetworkHubButton>().Single().m_Button!.Node);
    }

    static Node FindItem(string name) => Node.FindEverywhere<Engine.Canvases.Label>().First(it => it.Text == name && it.Node.ActiveInTree).Node.Parent!;

    [Fact]
    public void Each_image_opens_what_it_shows_without_a_gate()
    {
        using var fixture = MenuFixture.AtCarousel();
        Host.Dpi = 40;                                              // lowers the drag threshold, as in a larger window
        var fairy = Node.FindEverywhere<MainMenuFairyGuideBehaviour>().Single().FairyGuide!;
        OpenShelf(fixture);
        fixture.Game.Until(() => IsShelfOpen, 20);
        fixture.Game.Seconds(1);
        Assert.False(fairy.m_Body!.Active, "she looks out from behind the page");
        var position = Vorel.Cameras.CameraManager.Instance.GUICamera!.WorldToScreen(FindItem("Crimson").Position);
        fixture.Game.Drag(new(position.X, position.Y), new(position.X + 0.05f * Host.ViewportHeight, position.Y), 0.2f);  // a small finger slips
        fixture.Arrive("STORE_POPUP");
        Assert.False(IsShelfOpen);
        Assert.False(fairy.m_Body.Active);
        Assert.Equal(eCharacterId.CRIMSON, CarouselItemManager.LastSelectedCharacter);
        fixture.Game.Seconds(1.5f);
        fixture.Tap(Node.FindEverywhere<StoreView>().Single().m_CloseButton!.Node);
        fixture.Arrive("MAIN_MENU");
        Assert.True(fairy.m_Body.Active);

        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_BIO"), null, null);
        OpenShelf(fixture);
        fixture.Game.Until(() => IsShelfOpen, 20);
        fixture.Game.Seconds(1);
        fixture.Tap(FindItem(DialogView.GetLocalizedText("HUB_TREE", "")));
        fixture.Game.Until(() => !IsShelfOpen, 2);
        Assert.False(Vorel.Audio.Voiceovers.VoiceoverManager.Instance.IsPlaying, "the interrupted story goes on");
        fixture.Game.Until(() => MenuFixture.Flow.IsViewOnTheStack("TREETOP") && !MenuFixture.Flow.IsBusy, 60);  // possibly beneath the daily reward
        fixture.Game.Seconds(2);

        fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");             // from other screens, the link leads through the carousel
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://stable");
        fixture.Arrive("STABLE");

        fixture.Game.Seconds(2);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => MenuFixture.Flow is { CurrentView: MainMenuView, IsBusy: true });
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://stable"); // as if the link had started the program: the carousel is still loading
        fixture.Arrive("STABLE");

        fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        fixture.Game.Seconds(3);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://stable");
        Node.FindEverywhere<MainMenuView>().Single().m_TrophyButton.OnButtonFire();         // the player chooses something else
        fixture.Arrive("TROPHY_MENU");
        fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        fixture.Game.Seconds(3);
        Assert.Equal("MAIN_MENU", MenuFixture.Flow.CurrentView?.Key);
    }

    [Fact]
    public void A_link_is_followed_even_if_another_button_is_pressed_meanwhile()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(3);
        var carousel = Node.FindEverywhere<MainMenuView>().Single().m_ScrollItemController;
        carousel.ScrollTo(eCharacterId.ROSE);
        fixture.Game.Seconds(3);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://stable");
        fixture.Game.Until(() => carousel.IsScrolling);
        fixture.Tap(Node.FindByName("SettingsButton")!);
        fixture.Arrive("STABLE");
    }

    /// Before the first ride is done, the play button is alone. Afterwards the tray stays closed until it is asked for.
    [Theory]
    [InlineData(0, false), InlineData(1, true)]
    public void The_landing_page_has_only_one_button_at_first(int rides, bool hasTray)
    {
        using var fixture = MenuFixture.AtCarousel();
        Vorel.Saving.SaveManager.Instance.Save(CrossPromoDrawer.GAME_LOOPS_COUNT_KEY, rides);
        Assert.True(MenuFixture.Flow.TriggerAction("GO_TO_INTRO"));
        fixture.Game.Until(() => MenuFixture.IsIdleAt("LANDING_PAGE"), 60);
        fixture.Game.Seconds(6);
        var tray = CrossPromoDrawer.Instance.Node.Find<CrossPromoController>(includeInactive: true)!;
        Assert.Equal(hasTray ? CrossPromoController.eState.HIDE_WITH_TRAY_BUTTON : CrossPromoController.eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON, tray.CurrentState);
    }

    /// Its pictures are shipped with the game, so a child that looks at them does not depend on the network.
    [Fact]
    public void An_open_tray_stays_open_when_the_network_drops_and_returns()
    {
        using var fixture = MenuFixture.AtCarousel();
        Vorel.Saving.SaveManager.Instance.Save(CrossPromoDrawer.GAME_LOOPS_COUNT_KEY, 1);
        Assert.True(MenuFixture.Flow.TriggerAction("GO_TO_INTRO"));
        fixture.Game.Until(() => MenuFixture.IsIdleAt("LANDING_PAGE"), 60);
        fixture.Game.Seconds(2);
        var tray = CrossPromoDrawer.Instance.Node.Find<CrossPromoController>(includeInactive: true)!;
        tray.ChangeState(CrossPromoController.eState.SHOW);
        foreach (bool isReachable in (bool[])[false, true, false])
        {
            Web.IsReachable = isReachable;
            fixture.Game.Seconds(1);
            Assert.Equal(CrossPromoController.eState.SHOW, tray.CurrentState);
        }
    }

    [Fact]
    public void A_daily_reward_that_becomes_available_shows_its_notification_at_once()
    {
        using var fixture = MenuFixture.AtCarousel();
        var notification = ((MainMenuView)MenuFixture.Flow.CurrentView!).m_DailyRewardNotification!;
        CustomSaveManager.Instance.HasReceivedInternetTime = true;
        foreach (int days in (int[])[1, -1])
        {
            CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddDays(0.4 * days);
            fixture.Game.Seconds(2);
            Assert.Equal(days < 0, notification.Active);
        }
    }

    [Fact]
    public void The_images_on_the_landing_page_open_their_pages_too()
    {
        using var fixture = MenuFixture.AtCarousel();
        CrossPromoDrawer.Instance.Configuration!.LoadFromJsonString("""
            {"Enabled": true, "ShowAgeGate": true, "AppDetails": ["ROSE"], "Locations": {"LandingPage": {"TrayHiddenUntilCount": 0}}}
            """);
        Assert.True(MenuFixture.Flow.TriggerAction("GO_TO_INTRO"));
        fixture.Game.Until(() => MenuFixture.IsIdleAt("LANDING_PAGE") && Node.FindEverywhere<CrossPromoItem>().Any(it => it.Node.ActiveInTree), 20);
        fixture.Game.Seconds(2);
        Pull(0.15f);
        fixture.Game.Seconds(3);
        Assert.True(MenuFixture.IsIdleAt("LANDING_PAGE"), "a drag on the tray opened one of its games");
        Pull(0.05f);                                                // a small finger slips
        fixture.Game.Until(() => MenuFixture.IsIdleAt("STORE_POPUP"), 60);
        Assert.Equal(eCharacterId.ROSE, CarouselItemManager.LastSelectedCharacter);

        void Pull(float distance)                                   // as a fraction of the window's height
        {
            var picture = Node.FindEverywhere<CrossPromoItem>().First(it => it.Node.ActiveInTree).m_Button.Node;
            var position = Vorel.Cameras.CameraManager.Instance.GUICamera!.WorldToScreen(picture.Position);
            fixture.Game.Drag(new(position.X, position.Y), new(position.X + distance * Host.ViewportHeight, position.Y), 0.2f);
        }
    }

    /// Whatever leads out of the game is behind the parental gate, here twice: before the shelf and before the game's page.
    [Fact]
    public void Other_games_are_behind_the_parental_gate()
    {
        using var fixture = MenuFixture.AtCarousel();
        DynamicConfiguration.Create<VorelNetworkCreativesConfiguration>()
            .LoadFromJsonString("""{"Creatives": {"OUT": {"StoreKey": "example.out", "AppNameLine1": "Out", "IconURI": [{"URI": "MINT_Ico_256.png"}]}}}""");
        VorelNetworkHubAdService.Configuration!.LoadFromJsonString("""{"Campaigns": {"Others": {"Locations": ["HubButton"], "Apps": ["OUT"], "SuppressExitGateOnSuccess": false}}}""");
        VorelNetworkHubButtonManager.Instance.Configuration!.LoadFromJsonString("""
            {"Apps": ["OUT"], "UseButtonAgeGate": true, "SimpleAnimations": ["Icon_Sparkle"], "Locations": {"MainMenu": {"EnabledForFreeUser": true, "ButtonTypes": ["Simple"]}}}
            """);
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        OpenShelf(fixture);
        fixture.Arrive("MORE_APPS_BUTTON_VERIFICATION");
        fixture.Game.Seconds(1);
        Assert.False(IsShelfOpen);
        foreach (char digit in ((SequenceChallenge)Node.FindEverywhere<AgeGate>().Single().Challenge!).Answer) fixture.Tap(Node.FindByName($"Key{digit}")!);
        fixture.Game.Until(() => IsShelfOpen, 20);
        fixture.Game.Seconds(3);

        int opened = 0;
        VorelNetworkHubAdService.OnAgeGateSuccess += () => opened++;
        fixture.Tap(FindItem("Out"));
        fixture.Arrive("AGE_GATE");
        fixture.Game.Seconds(1);
        Assert.Equal(0, opened);
        var gate = Node.FindEverywhere<AgeGate>().Single();
        fixture.Tap(gate._ageGateViewUI!.ActiveButtons().Single(it => gate.Challenge!.IsValidResponse(it.Text!.Value)).Node);
        fixture.Game.Until(() => opened == 1, 20);
        fixture.Game.Seconds(2);
        fixture.Tap(FindItem("Out"));
        fixture.Arrive("AGE_GATE");
        Headless.Focus(true);
        Headless.Suspend(true);                                     // closes the shelf, and the gate after it
        Headless.Suspend(false);
        fixture.Game.Until(() => !IsShelfOpen && VorelNetworkHubButtonManager.Instance.IsVorelNetworkHubButtonVisible(), 20);
        fixture.Game.Seconds(2);
        fixture.Game.Press(Keys.Escape);
        fixture.Arrive("DIALOG_PROMPT");
    }

    static DailyBonusPopupView OpenDailyReward(MenuFixture fixture)
    {
        fixture.Go("GO_TO_TREETOP", "TREETOP");
        EmberManager.Instance.SetTotalEmbers(0);
        fixture.Go("GO_TO_DAILY_BONUS", "DAILY_BONUS");
        return (DailyBonusPopupView)FlowManager.Instance.CurrentView!;
    }

    [Theory]
    [InlineData("", 150, true), InlineData("", 150, false), InlineData("closed", 100, true)]
    [InlineData("touched beside", 150, true), InlineData("keys", 150, true), InlineData("minimised", 150, true)]
    [InlineData("Escape", 150, true)]
    public void A_video_ad_pays_unless_it_is_closed_early(string meanwhile, int embers, bool isOnline)
    {
        using var fixture = MenuFixture.AtCarousel();
        Web.IsReachable = isOnline;
        bool isMuted = !isOnline;                                   // the parents have muted the music
        Vorel.Audio.AudioManager.Instance.MuteMusic(isMuted);
        var popup = OpenDailyReward(fixture);
        fixture.Tap(popup.CurrentLayout.RewardBoxes[1].m_RewardButton.Node);
        fixture.Game.Until(() => IsShelfOpen, 20);
        fixture.Game.Seconds(2);
        var player = Node.FindEverywhere<VideoPlayer>().Single(it => it.Node.ActiveInTree);
        Assert.True(player.IsPlaying);
        Assert.Equal(isMuted, player.SoundOutput!.IsMute);
        if (meanwhile == "touched beside") fixture.Game.Tap(4, 400);
        if (meanwhile == "Escape") fixture.Game.Press(Keys.Escape);
        if (meanwhile == "minimised")
        {
            Headless.Focus(true);
            Headless.Suspend(true);
            Headless.Suspend(false);
        }
        if (meanwhile == "keys")
            foreach (var key in (Keys[])[Keys.Right, Keys.Space, Keys.Space, Keys.Up, Keys.Return])
            {
                fixture.Game.Press(key);
                fixture.Game.Seconds(0.2f);
            }
        if (meanwhile == "closed")
        {
            Node.FindEverywhere<VorelNetworkHubMoreVorel>().Single(it => it.Node.ActiveInTree).FadeOutAndClose();
            fixture.Game.Seconds(1);
            Assert.False(IsShelfOpen);
            Assert.Equal(0, EmberManager.Instance.CurrentEmbers);
            fixture.Tap(Assert.Single(popup.CurrentLayout.RewardBoxes).m_RewardButton.Node);
        }
        fixture.Game.Until(() => EmberManager.Instance.CurrentEmbers > 0, 12);
        Assert.False(IsShelfOpen);
        Assert.Equal(embers, EmberManager.Instance.CurrentEmbers);
        fixture.Arrive("TREETOP");
    }

    [Fact]
    public void Touches_still_work_after_the_carousel_was_sent_to_another_horse()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        fixture.Game.Seconds(3);
        var menu = (MainMenuView)MenuFixture.Flow.CurrentView!;
        menu.ShowHorse(eCharacterId.CRIMSON);
        fixture.Game.Seconds(0.2f);
        menu.m_ScrollItemController.ScrollTo(eCharacterId.LILY);
        fixture.Game.Seconds(4);
        Assert.True(Vorel.TouchInput.TouchManager.Instance.IsHandlingTouches);
    }

    [Fact]
    public void An_open_shelf_blocks_keys_hides_buttons_and_keeps_the_paused_ride_silent()
    {
        using var session = new Earned.PlaySession();
        Earned.Moments.All["shelf in the pause"].Reach(session);
        Assert.False(IsButtonVisible());
        session.Game.Press(Keys.Right);
        Assert.All(Node.FindEverywhere<Vorel.UI.Components.FocusNavigator>(), it => Assert.Null(it.Focused));
        session.Game.Press(Keys.Escape);
        session.Wait(1);
        Assert.False(IsShelfOpen);
        Assert.IsType<PausePopupView>(FlowManager.Instance.CurrentView);
        Assert.True(Vorel.Audio.AudioManager.Instance.IsPausedLoopingSFX);
        Assert.True(IsButtonVisible());
        foreach (var key in (Keys[])[Keys.Down, Keys.Down, Keys.Down, Keys.Return])
        {
            session.Game.Press(key);
            session.Wait(1);
        }
        Assert.True(IsShelfOpen, "keys did not reach the shelf's button");

        static bool IsButtonVisible()
        {
            var camera = Vorel.Cameras.CameraManager.Instance.GUICamera!;
            return camera.WorldToScreen(Node.FindEverywhere<VorelNetworkHubButton>().Single().m_Button!.Node.Position).Z < camera.Far;
        }
    }

    [Fact]
    public void The_shelf_button_is_never_replaced_on_its_screen()
    {
        using var fixture = MenuFixture.AtCarousel();
        OpenShelf(fixture);
        fixture.Game.Until(() => IsShelfOpen, 20);
        fixture.Game.Seconds(1);
        var button = Node.FindEverywhere<VorelNetworkHubButton>().Single();
        var material = button.ButtonRendererMaterial!;
        var (icon, mask) = (material.Texture, material.GetTexture("_MaskTex"));
        fixture.Game.Seconds(6);                                    // the next icon appears
        Assert.NotSame(icon, material.Texture);
        Assert.Same(mask, material.GetTexture("_MaskTex"));
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => !IsShelfOpen, 5);
        fixture.Game.Seconds(1);
        Assert.Same(button, Node.FindEverywhere<VorelNetworkHubButton>().Single());

        button.Button.SetEnabled(false);
        VorelNetworkHubButtonManager.Instance.VorelNetworkHubButtonFinishedCallback();
        fixture.Game.Seconds(1);
        Assert.Same(button, Node.FindEverywhere<VorelNetworkHubButton>().Single());
        Assert.False(button.IsVisible);
    }

    /// The link has silenced its story.
    [Fact]
    public void A_selected_horse_introduces_itself_again_when_its_image_is_tapped()
    {
        using var fixture = MenuFixture.AtCarousel();
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        fixture.Game.Until(() => said.Contains("LILY_BIO"), 60);
        said.Clear();
        Vorel.Audio.Voiceovers.VoiceoverManager.Instance.Stop();
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://horse/LILY");
        fixture.Game.Until(() => said.Contains("LILY_BIO"), 20);
        Assert.Equal("CHARACTER_NAME_LILY", said[0]);
    }

    /// The menu is already zooming to it. It once stayed deaf when that page closed.
    [Fact]
    public void A_link_to_a_horse_waits_until_the_page_of_another_has_closed()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(3);
        var menu = (MainMenuView)MenuFixture.Flow.CurrentView!;
        menu.ShowHorse(eCharacterId.MINT);
        fixture.Game.Until(() => menu.StoreZoomController!.IsZooming);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://horse/CRIMSON");
        foreach (var horse in (eCharacterId[])[eCharacterId.MINT, eCharacterId.CRIMSON])
        {
            fixture.Arrive("STORE_POPUP");
            Assert.Equal(horse, CarouselItemManager.LastSelectedCharacter);
            fixture.Game.Seconds(1.5f);
            fixture.Game.Press(Keys.Escape);
            fixture.Arrive("MAIN_MENU");
        }
        fixture.Game.Until(() => Vorel.Flow.FlowManager.IsTouchInputEnabled, 5);
    }

    /// It once opened again as soon as it was closed.
    [Fact]
    public void A_link_that_comes_twice_opens_its_page_once()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(3);
        for (int i = 0; i < 2; i++)
        {
            Vorel.DeepLinks.DeepLinkManager.Handle("velmora://horse/MINT");
            fixture.Game.Frame(10);                                 // the carousel is turning
        }
        fixture.Arrive("STORE_POPUP");
        fixture.Game.Seconds(1.5f);
        fixture.Game.Press(Keys.Escape);
        fixture.Arrive("MAIN_MENU");
        fixture.Game.Seconds(3);
        Assert.True(MenuFixture.IsIdleAt("MAIN_MENU"));
    }

    /// The shelf takes a moment to open, and a key press is quicker.
    [Fact]
    public void A_shelf_does_not_open_over_a_ride_that_was_resumed_meanwhile()
    {
        using var session = new Earned.PlaySession();
        Earned.Moments.All["paused"].Reach(session);
        session.Game.Until(() => VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 30);
        VorelNetworkHubButtonManager.Instance.OpenVorelNetworkHub();
        session.Game.Press(Keys.Escape);
        session.Until<GameSceneView>(5);
        Assert.False(IsShelfOpen);

        session.Game.Press(Keys.Escape);
        session.Until<PausePopupView>();
        session.Game.Until(() => VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 30);
        VorelNetworkHubButtonManager.Instance.OpenVorelNetworkHub();
        session.Game.Until(() => IsShelfOpen);
    }

    [Theory, InlineData(true, "MAIN_MENU"), InlineData(false, "STORE_POPUP")]
    public void A_link_opened_during_a_pause_is_followed_at_home_but_not_after_another_ride(bool ridesAgain, string page)
    {
        using var session = new Earned.PlaySession();
        Earned.Moments.All["paused"].Reach(session);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://horse/MINT");
        var pause = (PausePopupView)Earned.PlaySession.Top!;
        (ridesAgain ? pause.m_RestartButton : pause.m_MainMenuButton).OnButtonFire();
        session.Wait(5);
        session.Game.Until(() => !Earned.PlaySession.Flow.IsBusy, 30);
        if (ridesAgain) session.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        session.Wait(6);
        Assert.Equal(page, Earned.PlaySession.Top?.Key);
    }

    [Fact]
    public void The_requested_tree_is_not_opened_again_after_a_flower_was_shown_there()
    {
        using var session = new Earned.PlaySession();
        Earned.Moments.All["galloping"].Reach(session);
        Vorel.DeepLinks.DeepLinkManager.Handle("velmora://treetop");
        ((GameSceneView)Earned.PlaySession.Top!).PlayerContext.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        session.Until<TreetopView>();
        session.Until<MainMenuView>();
        session.Game.Until(() => Earned.PlaySession.Top is not MainMenuView || Earned.PlaySession.Top is MainMenuView { HasShownAll: true }, 60);
        Assert.IsType<MainMenuView>(Earned.PlaySession.Top);
    }

    [Fact]
    public void Daily_rewards_do_not_cover_the_parental_gate()
    {
        using var fixture = MenuFixture.AtCarousel();
        ConfigurationManager.Instance.UpdateCustomFile("""{"UseShapeGateForIncentivizedAd": true, "DailyBonusShowIncentivized": true}""");
        var popup = OpenDailyReward(fixture);
        var boxes = popup.CurrentLayout.ParentObject;
        fixture.Tap(popup.CurrentLayout.RewardBoxes[1].m_RewardButton.Node);
        fixture.Arrive("AGE_GATE");
        Assert.False(boxes.ActiveInTree);
        fixture.Game.Seconds(1);
        fixture.Game.Press(Keys.Escape);
        fixture.Arrive("DAILY_BONUS");
        Assert.True(popup.CurrentLayout.ParentObject.ActiveInTree);
    }
}
