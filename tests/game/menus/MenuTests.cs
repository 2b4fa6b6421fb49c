using System.Numerics;
using Engine;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.Audio.Voiceovers;
using Vorel.Cameras;
using Vorel.CrossPromo;
using Vorel.UI.Views.Dialogs;

namespace Velmora.Tests.Game;

public class MenuTests
{
    /// New players ride at once. Others get to the carousel without another video, or first to a daily reward that is ready.
    [Theory]
    [InlineData(false, "MAIN_MENU")]
    [InlineData(true, "TREETOP")]
    public void The_start_opens_the_right_screen_for_the_player(bool hasReward, string key)
    {
        using var fixture = new MenuFixture();
        fixture.Arrive("GAME_SCENE");
        var save = CustomSaveManager.Instance;
        save.HasCompletedNewFtux = true;
        save.HasReceivedInternetTime = true;
        save.NextDailyRewardTime = Time.Utc.AddHours(hasReward ? -1 : 5);
        Assert.True(MenuFixture.Flow.TriggerAction("GO_TO_INTRO"));
        fixture.Game.Until(() => MenuFixture.IsIdleAt("LANDING_PAGE"), 4);
        fixture.Game.Seconds(1);
        fixture.Tap(Node.FindByName("PlayButton")!);
        fixture.Game.Until(() => MenuFixture.Flow.CurrentView?.Key == key, 60);
    }

    /// The neighbor's head is well inside the area of the horse in the middle, and many swipes start on the button.
    /// Small hands slip when they tap, and swipe only a centimeter.
    [Theory]
    [InlineData(358, 358, -36)]
    [InlineData(358, 376, -36)]
    [InlineData(226, -100, -227)]
    [InlineData(256, 196, -227)]
    [InlineData(0, -50, 0)]
    public void A_tap_on_the_next_horse_and_a_swipe_that_starts_on_the_button_turn_the_carousel(float from, float to, float y)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var before = CarouselItemManager.LastSelectedCharacter;
        fixture.Game.Drag(WholeGame.At(from, y), WholeGame.At(to, y), 0.2f);
        fixture.Game.Seconds(3);
        Assert.NotEqual(before, CarouselItemManager.LastSelectedCharacter);
    }

    /// A small thumb slides up or down while it presses.
    [Fact]
    public void The_start_button_accepts_a_sliding_tap()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var horse = (CarouselScrollDataItem)Node.FindEverywhere<CarouselScrollItemController>().Single().GetSelectedComponent()!;
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(horse.m_StartGameButton.Node.Position);
        var slip = new Vector2(0, 0.035f) * Host.ViewportHeight;
        fixture.Game.Drag(new Vector2(position.X, position.Y) - slip, new Vector2(position.X, position.Y) + slip, 0.2f);
        fixture.Arrive("STABLE");
    }

    /// It shrinks under the finger, but its hit area must not.
    [Fact]
    public void A_held_button_keeps_its_hit_area()
    {
        using var fixture = MenuFixture.AtCarousel();
        var button = Node.FindByName("TreeTopButton")!;
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(button.Position);
        float width = button.Get<BoxCollider>()!.Bounds.Size.X;
        for (int i = 0; i < 3; i++)
        {
            Headless.Finger(0, true, new(position.X, position.Y));
            fixture.Game.Seconds(1);
            Assert.InRange(button.Get<BoxCollider>()!.Bounds.Size.X, width, 2 * width);
            var below = new Vector2(position.X, position.Y) - WholeGame.ToPixels(0, 300);
            Headless.MoveFinger(0, below);
            fixture.Game.Frame();
            Headless.Finger(0, false, below);
            fixture.Game.Seconds(1);
            Assert.Equal(width, button.Get<BoxCollider>()!.Bounds.Size.X, 0.1f);
        }
    }

    /// Arms swipe in arcs.
    [Fact]
    public void The_carousel_follows_a_diagonal_swipe_without_a_jump()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        var node = carousel.ItemContainers[carousel.SelectedIndex];
        var center = new Vector2(Host.Width, Host.Height) / 2;
        float previousX = node.Position.X, maxStep = 0;
        Headless.Finger(0, true, center);
        for (int i = 0; i < 40; i++)
        {
            if (i < 20) Headless.MoveFinger(0, center - i * WholeGame.ToPixels(8, 8));
            else if (i == 20) Headless.Finger(0, false, center - 19 * WholeGame.ToPixels(8, 8));
            fixture.Game.Frame();
            maxStep = MathF.Max(maxStep, MathF.Abs(node.Position.X - previousX));
            previousX = node.Position.X;
        }
        Assert.InRange(maxStep, 8, 40);
    }

    /// Players who know the way do not wait until the horse stands still.
    [Fact]
    public void The_button_works_for_a_horse_that_is_still_arriving()
    {
        using var fixture = MenuFixture.AtCarousel();
        StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
        StoreExtensions.UpdateLockedItemCache();
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        var horse = carousel.Horses.Single(it => it.CharacterId == eCharacterId.MINT);
        fixture.Game.Until(() => !carousel.IsScrolling && carousel.IsScrollable);
        carousel.ScrollTo(eCharacterId.MINT);
        fixture.Game.Until(() => carousel.GetSelectedComponent() == horse && MathF.Abs(carousel.ItemContainers[carousel.SelectedIndex].Position.X) < 50);
        Assert.True(carousel.IsScrolling);
        fixture.Tap(horse.m_StartGameButton.Node);
        fixture.Arrive("STABLE");
        Assert.Equal(eCharacterId.MINT, CarouselItemManager.LastSelectedCharacter);
    }

    /// Nobody waits until the carousel stops. Each swipe (< and >, small and slow ones as parentheses), tap on the arrows beside the horses (l, r)
    /// and key press (+) moves by one horse. Other touches (.) do not move it back, and neither does looking at the next horse and returning (o).
    [Theory]
    [InlineData(">>>", 3, 0.05f, 0.15f)]
    [InlineData("rrr", 3, 0.1f, 0.25f, 0.6f, 1.5f)]
    [InlineData(">r", 2, 0.05f, 0.1f, 0.15f, 0.3f)]                  // the button of the departing horse passes under the finger
    [InlineData("l>", 0, 0.05f, 0.2f, 0.4f)]
    [InlineData("+<", 0, 0.05f, 0.2f)]
    [InlineData("r.+", 2, 0.05f, 0.2f)]
    [InlineData("o>o", 1, 0.05f, 0.6f)]
    [InlineData("))", 2, 0.05f, 0.2f, 0.6f)]
    [InlineData(">(", 0, 0.05f, 0.2f, 0.6f)]
    public void Each_gesture_moves_by_one_horse(string gestures, int horses, params float[] pauses)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        var center = WholeGame.At(0, 0);
        foreach (float pause in pauses)
        {
            int before = carousel.GetSelectedComponentIndex();
            foreach (char gesture in gestures)
            {
                if (gesture is '<' or '>') fixture.Game.Drag(center, center + new Vector2(Host.Width * (gesture == '>' ? -0.25f : 0.25f), 0), 0.12f);
                else if (gesture is 'l' or 'r') Tap(WholeGame.At(gesture == 'r' ? 458 : -458, -215));
                else if (gesture is '(' or ')') fixture.Game.Drag(center, center + WholeGame.ToPixels(gesture == ')' ? -130 : 130, 0), 0.3f);
                else if (gesture == 'o')
                {
                    Headless.Finger(0, true, center);
                    for (int i = 1; i < 40; i++, fixture.Game.Frame()) Headless.MoveFinger(0, center - WholeGame.ToPixels(300 * MathF.Sin(i * MathF.PI / 40), 0));
                    Headless.Finger(0, false, center);
                }
                else if (gesture == '.') fixture.Game.Drag(center, center - WholeGame.ToPixels(30, 0), 0.3f);
                else fixture.Game.Press(Keys.Right);
                fixture.Game.Seconds(pause);
            }
            fixture.Game.Seconds(3);
            Assert.Equal((before + horses + 10) % 10, carousel.GetSelectedComponentIndex());
        }

        void Tap(Vector2 at) => fixture.Game.Tap(at.X, at.Y);
    }

    /// Players who double-click, each at their own pace, or drum on a horse still mean that one. Those who keep tapping want to see the next.
    [Theory, InlineData(2, 0.05f, 1), InlineData(2, 0.2f, 1), InlineData(2, 0.45f, 1), InlineData(5, 0.3f, 1), InlineData(6, 0.5f, 2)]
    public void Several_quick_taps_on_a_horse_select_that_one(int taps, float pause, int horses)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        int before = carousel.GetSelectedComponentIndex();
        var neighborPosition = WholeGame.At(461, -77);
        for (int i = 0; i < taps; i++, fixture.Game.Seconds(pause)) fixture.Game.Tap(neighborPosition.X, neighborPosition.Y);
        fixture.Game.Seconds(3);
        Assert.Equal((before + horses) % 10, carousel.GetSelectedComponentIndex());
    }

    /// Small fingers slip while they tap. Two hands may tap both neighbors at once (0), or the second one as the first hand lifts (2).
    [Theory, InlineData(1, 1), InlineData(-1, 9), InlineData(0, 0), InlineData(2, 0)]
    public void After_any_tap_beside_it_a_horse_is_centered_and_can_ride(int side, int horses)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        foreach (var horse in eCharacterId.ALL) StoreExtensions.PurchaseCharacterWithEmbers(horse);
        StoreExtensions.UpdateLockedItemCache();
        int before = carousel.GetSelectedComponentIndex();
        static Vector2 At(int direction) => WholeGame.At(direction * 461, 38);
        if (side is 1 or -1) fixture.Game.Drag(At(side), At(side) + new Vector2(0.03f, 0.1f) * Host.ViewportHeight, 0.2f);
        else
            for (int frame = 0; frame < 3; frame++, fixture.Game.Frame())
                for (int hand = 0, delay = side / 2; hand < 2; hand++)
                    if (frame - hand * delay is 0 or 1) Headless.Finger(hand, frame == hand * delay, At(2 * hand - 1));
        fixture.Game.Seconds(3);
        Assert.Equal((before + horses) % 10, carousel.GetSelectedComponentIndex());
        Assert.True(((CarouselScrollDataItem)carousel.GetSelectedComponent()!).CanPlay);
    }

    /// The areas of two horses meet in the middle of the horse that is visible there.
    [Theory, InlineData(1, 1), InlineData(-1, 9)]
    public void A_sliding_tap_anywhere_on_the_next_horse_selects_it(int side, int horses)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        for (int x = 340; x < 460; x += 20)
        {
            int before = carousel.GetSelectedComponentIndex();
            var position = WholeGame.At(side * x, -77);
            fixture.Game.Drag(position, position + WholeGame.ToPixels(38, 6), 0.15f);
            fixture.Game.Seconds(2);
            Assert.Equal((before + horses) % 10, carousel.GetSelectedComponentIndex());
        }
    }

    [Fact]
    public void A_thumb_resting_at_the_edge_does_not_block_the_other_hand()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        int before = carousel.GetSelectedComponentIndex();
        static Vector2 At(float x) => WholeGame.At(x, -77);
        Headless.Finger(1, true, At(492));
        for (int taps = 1; taps < 4; taps++)
        {
            fixture.Game.Seconds(2);
            Headless.Finger(0, true, At(384));
            fixture.Game.Frame();
            Headless.Finger(0, false, At(384));
            fixture.Game.Seconds(2);
            Assert.Equal((before + taps) % 10, carousel.GetSelectedComponentIndex());
        }
    }

    [Theory, InlineData(Keys.Right, 1), InlineData(Keys.Left, 9)]
    public void Repeated_key_presses_never_turn_the_carousel_back(Keys key, int step)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(2);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        int horse = carousel.GetSelectedComponentIndex(), changes = 0;
        for (int i = 0; i < 60; i++)
        {
            if (i < 12) fixture.Game.Press(key);
            fixture.Game.Seconds(0.1f);
            int current = carousel.GetSelectedComponentIndex();
            if (current == horse) continue;
            Assert.Equal((horse + step) % 10, current);
            (horse, changes) = (current, changes + 1);
        }
        Assert.True(changes > 3);
    }

    /// One tap on the big button; everything else starts by itself.
    [Fact]
    public void A_new_player_rides_after_one_tap()
    {
        using var fixture = new MenuFixture();
        fixture.Arrive("LANDING_PAGE");
        fixture.Game.Seconds(1);
        Assert.Equal(CrossPromoController.eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON, CrossPromoDrawer.Instance.CurrentState);
        fixture.Tap(Node.FindByName("PlayButton")!);
        fixture.Game.Until(() => MenuFixture.IsIdleAt("GAME_SCENE"), 60);
    }

    /// Arrows stand beside the horses until somebody has turned the carousel, and again when the game is reset for the next child.
    [Fact]
    public void After_a_reset_the_arrows_show_that_there_are_more_horses()
    {
        using var fixture = MenuFixture.AtCarousel();
        var arrow = Node.FindByName("CarouselHint")!.FindChild("Right")!.Children[0];
        fixture.Game.Seconds(1);
        Assert.True(arrow.Active);
        var center = new Vector2(Host.Width, Host.Height) / 2;
        fixture.Game.Drag(center, center - new Vector2(Host.Width * 0.3f, 0), 0.3f);
        fixture.Game.Seconds(3);
        Assert.False(arrow.Active);
        GenericFunctions.ResetProgress();
        fixture.Game.Seconds(1);
        Assert.True(arrow.Active);
    }

    [Fact]
    public void The_swipe_hint_does_not_return_once_some_horses_were_won()
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var horse in (eCharacterId[])[eCharacterId.MINT, eCharacterId.ROSE]) StoreExtensions.PurchaseCharacterWithEmbers(horse);
        StoreExtensions.UpdateLockedItemCache();
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        fixture.Game.Seconds(1);
        Assert.False(Node.FindByName("CarouselHint")!.FindChild("Right")!.Children[0].Active);
    }

    /// Each transition ends with an open screen and a centered camera, and leaves nothing behind.
    /// Some start far above or below; the loading screen hides that, too.
    [Fact]
    public void Every_transition_between_screens_completes()
    {
        using var fixture = MenuFixture.AtCarousel();
        float revealedOffset = -1;
        MenuFixture.Flow.OnLoadingScreenHidden +=
            () => revealedOffset = MathF.Abs(CameraManager.Instance.GUICamera!.Node.Position.Y - MenuFixture.Flow.LoadingScreen!.Node.Position.Y);
        foreach (var (action, key) in ((string, string)[])[("GO_TO_TROPHY_MENU", "TROPHY_MENU"), ("GO_TO_MAIN_MENU", "MAIN_MENU"),
            ("GO_TO_TREETOP", "TREETOP"), ("GO_TO_MAIN_MENU", "MAIN_MENU")])
        {
            fixture.Go(action, key);
            Assert.Equal(0, revealedOffset);
            Assert.Equal(0, CameraManager.Instance.GUICamera!.Node.Position.Y, 0.01f);
            Assert.Empty(Node.FindEverywhere<BaseTransitionController>());
        }
    }

    /// The ember counter fades in with the buttons, once the way there is over.
    [Theory]
    [InlineData("GO_TO_TROPHY_MENU"), InlineData("GO_TO_TREETOP")]
    public void A_page_arrives_without_its_counter(string action)
    {
        using var fixture = MenuFixture.AtCarousel();
        MenuFixture.Flow.TriggerAction(action);
        fixture.Game.Until(() => Node.FindEverywhere<BaseTransitionController>() is [{ SceneIsLoaded: true }], 20);
        var page = Node.FindEverywhere<BaseTransitionController>().Single().Node.FindUp<TransitionView>()!;
        Assert.All(page.Node.Find<EmberUIController>()!.Node.FindAll<Vorel.Sprites.VorelSprite>(), it => Assert.Equal(0, it.Color.A));
    }

    /// A caller from outside, such as a link, gets the same transition as the page's own button, with its picture.
    [Theory]
    [InlineData("GO_TO_TROPHY_MENU", "TROPHY_MENU")]
    [InlineData("GO_TO_TREETOP_BONUS", "TREETOP")]
    public void A_page_returns_home_with_its_own_transition(string action, string key)
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Go(action, key);
        for (int i = 0; i < 3; i++)
        {
            Assert.False(MenuFixture.Flow.TriggerAction("GO_TO_MAIN_MENU"));
            fixture.Game.Frame();
        }
        fixture.Game.Until(() => Node.FindEverywhere<MainMenuView>() is [_, ..], 20);
        Assert.NotNull(Node.FindEverywhere<BaseTransitionController>().Single().ScreenshotTexture);
        fixture.Arrive("MAIN_MENU");
    }

    /// The small button in the corner leads to the parental gate, then to the settings, then back.
    [Fact]
    public void Parents_can_open_their_page_from_the_carousel()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Tap(Node.FindByName("SettingsButton")!);
        fixture.Arrive("AGE_GATE");
        fixture.Game.Seconds(1);
        foreach (char digit in ((SequenceChallenge)Node.FindEverywhere<AgeGate>().Single().Challenge!).Answer) fixture.Tap(Node.FindByName($"Key{digit}")!);
        fixture.Arrive("SETTINGS");
        fixture.Game.Seconds(1);
        fixture.Game.Press(Keys.Escape);
        fixture.Arrive("MAIN_MENU");
    }

    /// The horse is the first thing that a small child touches.
    [Fact]
    public void A_touched_horse_looks_up_and_nothing_opens_or_closes()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Game.Seconds(1);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        var horse = ((CarouselScrollDataItem)carousel.GetSelectedComponent()!).Behaviour!.Node;
        Touch(carousel.CenterPoint);
        Assert.True(MenuFixture.IsIdleAt("MAIN_MENU"));

        eCharacterId mint = eCharacterId.MINT;
        fixture.Go("GO_TO_STORE", "STORE_POPUP", new() { [StoreView.PARAM_KEY_CHARACTER_ID] = mint, [StoreView.EMBER_STORE_KEY] = 600 });
        horse = Node.FindByName("Studio")!;
        Touch(Node.FindByName("OnHorse")!);
        fixture.Tap(Node.FindByName("PowerCoin")!);
        fixture.Game.Seconds(1);
        Assert.True(MenuFixture.IsIdleAt("STORE_POPUP"));

        void Touch(Node node)
        {
            var animator = horse.Find<Animator>()!;
            Assert.False(animator.GetState().Is("Greet"));
            fixture.Tap(node);
            fixture.Game.Seconds(0.1f);
            Assert.True(animator.GetState().Is("Greet"));
            fixture.Game.Seconds(2);
        }
    }

    /// She flies ahead of the player, but a horse that comes out of its door calls her back.
    [Fact]
    public void The_tree_opens_even_if_the_fairy_is_called_back()
    {
        using var fixture = MenuFixture.AtCarousel();
        var menu = (MainMenuView)MenuFixture.Flow.CurrentView!;
        menu.GoToTree();
        fixture.Game.Frame(5);
        menu.Celebrate();
        fixture.Game.Until(() => MenuFixture.Flow.IsViewOnTheStack("TREETOP"));
    }

    /// Two fingers at once: one on a locked horse, the other on the button in the corner.
    [Fact]
    public void A_horses_page_does_not_open_once_the_menu_has_closed()
    {
        using var fixture = MenuFixture.AtCarousel();
        var menu = (MainMenuView)MenuFixture.Flow.CurrentView!;
        menu.GoToStorePage(null);
        menu.Node.Active = false;                                   // as in the frame in which the other screen opens
        fixture.Game.Seconds(1);
        Assert.False(MenuFixture.Flow.IsViewOnTheStack("STORE_POPUP"));
    }

    /// A player who wants to quit while a horse steps forward is asked, and the horse's page must not open in front of the question.
    [Fact]
    public void A_horses_page_does_not_open_over_a_dialog()
    {
        using var fixture = MenuFixture.AtCarousel();
        List<string> refused = [];
        Log.Written += (_, text) => { if (text.StartsWith("Can't trigger", StringComparison.Ordinal)) refused.Add(text); };
        var menu = (MainMenuView)MenuFixture.Flow.CurrentView!;
        menu.GoToStorePage(null);
        fixture.Game.Seconds(0.2f);
        DialogBuilder.CreateNotice("Your progress cannot be saved").ShowDialog();
        fixture.Game.Seconds(3);
        Assert.True(MenuFixture.IsIdleAt("DIALOG_PROMPT"));
        var treeButton = menu.m_TreeTopButton.Node.Find<BoxCollider>()!;
        Assert.False(treeButton.Enabled, "the menu's buttons are in front of the question");
        fixture.Game.Press(Keys.Escape);
        fixture.Arrive("MAIN_MENU");
        fixture.Game.Seconds(2);
        Assert.True(treeButton is { Enabled: true, Node.ActiveInTree: true } && Vorel.Flow.FlowManager.IsTouchInputEnabled);
        Assert.Empty(refused);
    }

    [Fact]
    public void After_a_celebration_the_fairy_returns_and_points_again()
    {
        using var fixture = MenuFixture.AtCarousel();
        var fairy = Node.FindEverywhere<FairyGuideContext>().Single();
        ((MainMenuView)MenuFixture.Flow.CurrentView!).Celebrate();
        fixture.Game.Frame(5);
        Assert.Equal(eFairyGuideStateId.FOLLOW_PATH_STATE, fairy.CurrentState!.StateId);
        fixture.Game.Until(() => fairy.CurrentState!.StateId == eFairyGuideStateId.TAP_ME_STATE, 12);
    }

    /// A child that cannot read waits for a voice, and the voice must speak of what is there.
    [Fact]
    public void Idle_players_are_only_told_what_they_can_do_there()
    {
        using var fixture = MenuFixture.AtCarousel();
        CustomSaveManager.Instance.HasViewedStable = CustomSaveManager.Instance.HasVisitedAchievements = true;
        foreach (var (trophy, i) in TrophyManager.Instance.GetEarnedTrophies(false).Take(2).ToArray().Select((it, i) => (it, i)))
            (trophy.IsEarned, trophy.IsRevealed, trophy.IsCollected) = (true, true, i == 0);
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);

        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(18);
        Assert.Equal([VoiceoverResourcesData.FTUX_18_COLLECT], said);
        fixture.Tap(Node.FindEverywhere<MenuTrophyBanner>().First(it => !it.Trophy.IsCollected).m_CollectButton.Node);
        fixture.Game.Seconds(25);
        Assert.Single(said);

        fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        eCharacterId mint = eCharacterId.MINT;
        fixture.Go("GO_TO_STORE", "STORE_POPUP", new() { [StoreView.PARAM_KEY_CHARACTER_ID] = mint, [StoreView.EMBER_STORE_KEY] = 600 });
        fixture.Game.Seconds(25);
        Assert.Contains(VoiceoverResourcesData.MINT_STORE, said);
        Assert.DoesNotContain(VoiceoverResourcesData.CAROUSEL_IDLE_RANDOM_UNLOCKED, said);
        fixture.Game.Press(Keys.Escape);
        fixture.Arrive("MAIN_MENU");
        fixture.Game.Seconds(25);
        Assert.Contains(VoiceoverResourcesData.SELECT_HORSE_TAP, said);
        Assert.DoesNotContain(VoiceoverResourcesData.CAROUSEL_IDLE_RANDOM_UNLOCKED, said);            // there is only one horse
    }

    /// Otherwise the name of the next horse would not be heard.
    [Theory, InlineData("GO_TO_TROPHY_MENU", "TROPHY_MENU"), InlineData("GO_TO_STORE", "STORE_POPUP")]
    public void Leaving_a_page_stops_its_voice(string action, string page)
    {
        using var fixture = MenuFixture.AtCarousel();
        eCharacterId mint = eCharacterId.MINT;
        fixture.Go(action, page, new() { [StoreView.PARAM_KEY_CHARACTER_ID] = mint, [StoreView.EMBER_STORE_KEY] = 600 });
        fixture.Game.Until(() => VoiceoverManager.Instance.IsPlaying, 5);
        fixture.Game.Seconds(0.5f);
        fixture.Game.Press(Keys.Escape);
        fixture.Arrive("MAIN_MENU");
        Assert.False(VoiceoverManager.Instance.IsPlaying);
    }

    [Fact]
    public void A_horse_costs_its_price_once_and_nothing_while_embers_are_short()
    {
        using var fixture = MenuFixture.AtCarousel();
        eCharacterId horse = eCharacterId.MINT;
        int price = StoreExtensions.GetEmberCost(horse);
        foreach (var (embers, remaining, isLocked) in ((int, int, bool)[])[(price - 1, price - 1, true), (price + 7, 7, false)])
        {
            EmberManager.Instance.SetTotalEmbers(embers);
            fixture.Go("GO_TO_STORE", "STORE_POPUP", new() { [StoreView.PARAM_KEY_CHARACTER_ID] = horse, [StoreView.EMBER_STORE_KEY] = price });
            var button = Node.FindEverywhere<StoreView>().Single().m_StoreEmberButton.EmberButton;
            fixture.Tap(button.Node);
            if (!isLocked) fixture.Tap(button.Node);                // a second finger while the page closes
            fixture.Game.Seconds(0.5f);
            Assert.Equal(remaining, EmberManager.Instance.CurrentEmbers);
            Assert.Equal(!isLocked, StoreExtensions.IsCharacterEmberPackUnlocked(horse));
            if (isLocked) fixture.Tap(Node.FindEverywhere<StoreView>().Single().m_CloseButton!.Node);
            fixture.Arrive("MAIN_MENU");
            fixture.Game.Seconds(2);
        }
        Assert.False(StoreExtensions.IsItemLocked(horse));
    }

    /// The greatest prize of the first hour: nobody may end up in front of a closed door.
    [Fact]
    public void A_won_horse_comes_out_and_can_be_visited()
    {
        using var fixture = MenuFixture.AtCarousel();
        StableSaveManager.Instance.BrushFtuxComplete = true;
        EmberManager.Instance.SetTotalEmbers(5000);
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single();
        carousel.ScrollTo(eCharacterId.MINT, true, false, false, null);
        fixture.Game.Seconds(4);
        var mint = (LockableCarouselScrollDataItem)carousel.GetSelectedComponent()!;
        Assert.True(mint.IsLocked);
        fixture.Tap(mint.m_StartGameButton.Node);
        fixture.Arrive("STORE_POPUP");
        fixture.Game.Seconds(1);
        fixture.Tap(Node.FindEverywhere<StoreView>().Single().m_StoreEmberButton.EmberButton.Node);
        fixture.Arrive("MAIN_MENU");
        fixture.Game.Seconds(0.3f);
        Assert.False(mint.CanPlay);
        var lockNode = mint.m_UnlockSequence!.m_Lock;
        fixture.Game.Until(() => !lockNode.ActiveInTree, 6);
        for (int i = 0; i < 120; i++)
        {
            fixture.Game.Seconds(0.03f);
            Assert.False(lockNode.ActiveInTree);                                                    // must not snap shut again, not even for a moment
        }
        Assert.True(mint.CanPlay && mint.Behaviour!.Node.ActiveInTree && !mint.m_LockVisual!.Active);
        fixture.Tap(mint.m_StartGameButton.Node);
        fixture.Arrive("STABLE");
        Assert.Equal(1, StableDataManager.Instance.GetCleanliness(eCharacterId.MINT));                // as clean as when it came out
    }

    [Fact]
    public void A_trophy_pays_once()
    {
        using var fixture = MenuFixture.AtCarousel();
        var trophy = TrophyManager.Instance.GetEarnedTrophies(false)[0];
        trophy.IsEarned = trophy.IsRevealed = true;
        int before = EmberManager.Instance.CurrentEmbers;
        for (int visit = 0; visit < 2; visit++)
        {
            fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
            var banner = Node.FindEverywhere<MenuTrophyBanner>().First(it => it.Trophy == trophy || visit == 1);
            for (int i = 0; i < 3; i++) fixture.Tap(banner.m_CollectButton.Node);
            fixture.Game.Seconds(4);
            Assert.Equal(before + trophy.GetEmberValue(), EmberManager.Instance.CurrentEmbers);
            fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        }
        Assert.True(trophy.IsCollected);
    }

    /// They come one after the other and reuse the same banners.
    [Fact]
    public void Trophies_won_during_a_ride_are_shown_in_turn()
    {
        using var fixture = new MenuFixture();
        fixture.Arrive("GAME_SCENE");
        var original = Node.FindEverywhere<InGameTrophyController>().Single().m_DefaultBanner!;
        var parent = original.Node.Parent!;
        var manager = new TrophyNotificationManager(original);
        manager.QueueBanner(TrophyManager.Instance.GetEarnedTrophies(false)[..2]);
        List<string> shownIds = [];
        for (int i = 0; i < 30; i++)
        {
            fixture.Game.Seconds(0.2f);
            var shown = parent.Children.Where(it => it.ActiveInTree && it.LocalPosition.X < 5).ToList();
            if (shown is [var one] && !shownIds.Contains(one.Get<InGameTrophyBanner>()!.Trophy.Id)) shownIds.Add(one.Get<InGameTrophyBanner>()!.Trophy.Id);
            Assert.True(shown.Count < 2);
        }
        Assert.Equal(TrophyManager.Instance.GetEarnedTrophies(false).Take(2).Select(it => it.Id), shownIds);
    }

    /// The tree grows exactly at its thresholds, and each stage replaces the surroundings of the last. The menu's mist changes as well.
    [Fact]
    public void The_tree_grows_at_its_thresholds()
    {
        using var fixture = MenuFixture.AtCarousel();
        var achievements = CustomAchievementManager.Instance;
        var all = eCharacterId.ALL.SelectMany(achievements.GetAllAchievementsForCharacter).ToList();
        var initialMist = Mist();
        for (int state = 0; state < achievements.ProgressionThresholds.Count; state++)
        {
            int threshold = achievements.ProgressionThresholds[state];
            foreach (var flower in all.Take(threshold - 1)) flower.IsCompleted = true;
            Assert.Equal(state, achievements.GetProgressionState());
            all[threshold - 1].IsCompleted = true;
            Assert.Equal(state + 1, achievements.GetProgressionState());
            fixture.Go("GO_TO_TREETOP", "TREETOP");
            var tree = Node.FindEverywhere<TreetopView>().Single().TreetopController;
            Assert.Single(tree.m_EnvironmentAnchor.Children);
            if (state == achievements.ProgressionThresholds.Count - 1)
            {
                tree.Node.FindUp<TreetopView>()!.Node.Add<TreetopProdDebug>().ResetEverything();
                fixture.Game.Frame(2);
                Assert.Equal(0, achievements.GetNbRewardsEarned());
                Assert.Single(tree.m_EnvironmentAnchor.Children);
                Assert.Single(Node.FindEverywhere<Node>(), it => it.Name == "Dress");       // it hangs on the tree and is removed with its stage
            }
            fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
            Assert.Equal(achievements.GetProgressionState() == 0, Mist() == initialMist);
        }

        static Color32 Mist() => Node.FindByName("Mist")!.Get<MeshRenderer>()!.SharedMaterial!.GetTexture("_RampTex")!.Pixels[^1];
    }

    [Fact]
    public void The_wind_blows_through_the_great_tree_again_and_again()
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var flower in CustomAchievementManager.Instance.GetAllAchievementsForCharacter(eCharacterId.LILY).Take(3)) flower.IsCompleted = true;
        fixture.Go("GO_TO_TREETOP", "TREETOP");
        var tree = Node.FindEverywhere<TreetopController>().Single().TreeAnimation;
        for (int gust = 0; gust < 2; gust++)
        {
            fixture.Game.Until(() => tree.IsPlaying(TreetopController.WIND_ANIM), 20);
            fixture.Game.Until(() => tree.IsPlaying(TreetopController.IDLE_ANIM), 5);
        }
    }

    /// If a time server is configured, only its time unlocks the reward. Without a response it stays locked, whatever the machine's clock says.
    [Fact]
    public void The_daily_reward_waits_for_its_time()
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        Vorel.Ntp.NtpClient.HostName = "time.invalid";
        var timedLock = new Node("Lock").Add<CustomTimedLock>();
        Web.IsReachable = false;
        game.Now = new(2030, 5, 4, 12, 0, 0, DateTimeKind.Utc);
        timedLock.Initialize(new(2030, 5, 4, 13, 0, 0));
        game.Now = game.Now.AddDays(3);
        game.Seconds(1);
        Assert.False(timedLock.IsUnlocked);

        timedLock.OnReceiveInternetTime(new(2030, 5, 4, 12, 59, 58));
        game.Seconds(1);
        Assert.False(timedLock.IsUnlocked);
        game.Seconds(1.5f);
        Assert.True(timedLock.IsUnlocked);
    }

    /// Without a time server, the machine's clock unlocks the reward, also offline.
    [Fact]
    public void A_wrong_clock_neither_loses_daily_rewards_for_good_nor_grants_them_twice()
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        Web.IsReachable = false;
        DateTime today = new(2030, 5, 4, 12, 0, 0, DateTimeKind.Utc), ahead = today.AddYears(4);
        var planned = today.AddHours(-1);
        Assert.True(Opens(today));
        Assert.False(Opens(today.AddHours(1)));
        Assert.True(Opens(ahead));                                  // a wrong clock cannot be detected
        Assert.False(Opens(today.AddHours(2)));
        Assert.False(Opens(ahead.AddHours(2)));
        Assert.False(Opens(today.AddHours(3)));
        Assert.True(Opens(today.AddDays(1).AddHours(1)));           // once the clock is corrected, all continues as if nothing had happened
        Assert.False(Opens(ahead.AddHours(3)));

        DateTime lastHour = new(2030, 10, 27, 2, 30, 0, DateTimeKind.Utc);                 // of daylight saving time, an hour that occurs twice
        Assert.True(Opens(lastHour));
        Assert.False(Opens(lastHour.AddMinutes(-30)));
        Assert.True(Opens(lastHour.AddDays(1)));

        bool Opens(DateTime now)
        {
            game.Now = now;
            var timedLock = new Node("Lock").Add<CustomTimedLock>();
            timedLock.Initialize(planned);
            game.Seconds(0.2f);
            bool isOpen = timedLock.IsUnlocked;
            EngineObject.Destroy(timedLock.Node);
            if (!isOpen) return false;
            DailyRewardSchedule.MarkClaimed(now);
            planned = now.AddDays(1);
            return true;
        }
    }

    /// One per day: not two between morning and evening, and one the next day, even long before the hour of the last one.
    [Theory, InlineData(6, 19, 0), InlineData(20, 23, 0), InlineData(0, 23, 2), InlineData(8, 18, -8), InlineData(18, 21, -8)]
    public void Each_day_has_one_reward(int hour, int later, int zone)
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        game.UtcOffset = TimeSpan.FromHours(zone);
        DateTime midnight = new DateTime(2030, 5, 4) - game.UtcOffset, first = midnight.AddHours(hour), evening = midnight.AddHours(later),
            morning = midnight.AddHours(24 + 7);
        GenericFunctions.IncrementDailyRewardTime(first);
        DailyRewardSchedule.MarkClaimed(first);
        var next = CustomSaveManager.Instance.NextDailyRewardTime;
        Assert.True(DailyRewardSchedule.GetUnlockTime(next, evening) > evening);
        Assert.True(DailyRewardSchedule.GetUnlockTime(next, morning) <= morning);
    }

    /// A player who starts in the evening gets the first reward the next morning; one who starts in the morning gets it in the evening.
    /// Whoever lost the first ride gets it too, without having seen the tree.
    [Theory, InlineData(20, 23, false), InlineData(20, 24 + 7, true), InlineData(6, 17, false), InlineData(6, 19, true)]
    public void The_first_daily_reward_is_ready_by_the_next_morning(int hour, int later, bool isReady)
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        game.UtcOffset = TimeSpan.FromHours(2);
        DateTime midnight = new DateTime(2030, 5, 4) - game.UtcOffset;
        game.Now = midnight.AddHours(hour);
        CustomSaveManager.Instance.CompleteFirstGameLoop();
        game.Now = midnight.AddHours(later);
        Assert.Equal(isReady, DailyRewardSchedule.IsReady);
    }

    /// The stored time difference dates from before a journey, or from winter.
    [Theory, InlineData(1, -8, -5, 7, true), InlineData(1, 2, 5, 23.5, false), InlineData(2, 1, 5, 24.5, true)]
    public void Daily_rewards_follow_the_current_time_zone(double storedZone, double zone, double claimedHour, double hour, bool isReady)
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        CustomSaveManager.Instance.DeviceTimeToGMTDifference = TimeSpan.FromHours(-storedZone);
        game.UtcOffset = TimeSpan.FromHours(zone);
        DateTime midnight = new DateTime(2030, 5, 4) - game.UtcOffset;
        DailyRewardSchedule.MarkClaimed(midnight.AddHours(claimedHour));
        game.Now = midnight.AddHours(hour);
        Assert.Equal(isReady, DailyRewardSchedule.IsReady);
    }

    /// Each flower shows its strip of the shared texture upright, although the renderer soon leaves the vine.
    [Fact]
    public void The_vine_shows_a_flower_for_each_won_ride()
    {
        using var fixture = MenuFixture.AtCarousel();
        var vine = Node.FindEverywhere<ProgressionVine>().First();
        foreach (var flower in vine.m_Flowers)
        {
            Assert.NotNull(flower.SharedMaterial);
            var mesh = flower.Mesh!;
            var uv = mesh.GetUv(0)!;
            for (int i = 0; i < 4; i++) Assert.Equal((mesh.Positions[i].X > 0, mesh.Positions[i].Y > 0), (uv[i].X > 0.5f, uv[i].Y > uv.Min(it => it.Y)));
        }
    }
}
