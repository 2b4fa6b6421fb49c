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

namespace Velmora.Tests.Game;

public class HubTests
{
    /// New players ride at once; whoever has ridden comes without another film to the horses, or first to a present that waits.
    [Theory]
    [InlineData(false, "MAIN_MENU")]
    [InlineData(true, "TREETOP")]
    public void A_start_leads_where_the_player_belongs(bool hasPresent, string place)
    {
        using var visit = new HubVisit();
        visit.Arrive("GAME_SCENE");
        var save = CustomSaveManager.Instance;
        save.HasCompletedNewFtux = true;
        save.HasReceivedInternetTime = true;
        save.NextDailyRewardTime = Time.Utc.AddHours(hasPresent ? -1 : 5);
        Assert.True(HubVisit.Flow.TriggerAction("GO_TO_INTRO"));
        visit.Game.Until(() => HubVisit.Rests("LANDING_PAGE"), 4);
        visit.Game.Seconds(1);
        visit.Tap(Node.Named("PlayButton")!);
        visit.Game.Until(() => HubVisit.Flow.CurrentView?.Key == place, 60);
    }

    /// The neighbour's head lies far inside the place of the horse in the middle, and many swipes begin on the button. Small hands slip when
    /// they tap, and sweep a centimetre.
    [Theory]
    [InlineData(358, 358, -36)]
    [InlineData(358, 376, -36)]
    [InlineData(226, -100, -227)]
    [InlineData(256, 196, -227)]
    [InlineData(0, -50, 0)]
    public void A_tap_on_the_neighbour_and_a_swipe_from_the_button_turn_the_horses(float from, float to, float height)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var before = CarouselItemManager.LastSelectedCharacter;
        visit.Game.Drag(WholeGame.At(from, height), WholeGame.At(to, height), 0.2f);
        visit.Game.Seconds(3);
        Assert.NotEqual(before, CarouselItemManager.LastSelectedCharacter);
    }

    /// A small thumb slides up or down while it presses.
    [Fact]
    public void The_start_button_answers_a_finger_that_slips_on_it()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var horse = (CarouselScrollDataItem)Node.Everywhere<CarouselScrollItemController>().Single().GetSelectedComponent()!;
        var place = CameraManager.Instance.GUICamera!.ToScreen(horse.m_StartGameButton.Node.Position);
        var slip = new Vector2(0, 0.035f) * Host.PictureHeight;
        visit.Game.Drag(new Vector2(place.X, place.Y) - slip, new Vector2(place.X, place.Y) + slip, 0.2f);
        visit.Arrive("STABLE");
    }

    /// It gives way under the finger, but does not lose its edge to it.
    [Fact]
    public void A_button_that_was_held_reaches_as_far_as_before()
    {
        using var visit = HubVisit.AtTheDoors();
        var button = Node.Named("TreeTopButton")!;
        var place = CameraManager.Instance.GUICamera!.ToScreen(button.Position);
        float reach = button.Get<BoxCollider>()!.Bounds.Size.X;
        for (int i = 0; i < 3; i++)
        {
            Headless.Finger(0, true, new(place.X, place.Y));
            visit.Game.Seconds(1);
            Assert.InRange(button.Get<BoxCollider>()!.Bounds.Size.X, reach, 2 * reach);
            var below = new Vector2(place.X, place.Y) - WholeGame.Way(0, 300);
            Headless.Move(0, below);
            visit.Game.Frame();
            Headless.Finger(0, false, below);
            visit.Game.Seconds(1);
            Assert.Equal(reach, button.Get<BoxCollider>()!.Bounds.Size.X, 0.1f);
        }
    }

    /// Arms sweep in bows.
    [Fact]
    public void The_horses_follow_a_sloping_finger_without_a_leap()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var tray = Node.Everywhere<CarouselScrollItemController>().Single();
        var place = tray.ItemContainers[tray.SelectedIndex];
        var middle = new Vector2(Host.Width, Host.Height) / 2;
        float last = place.Position.X, furthest = 0;
        Headless.Finger(0, true, middle);
        for (int i = 0; i < 40; i++)
        {
            if (i < 20) Headless.Move(0, middle - i * WholeGame.Way(8, 8));
            else if (i == 20) Headless.Finger(0, false, middle - 19 * WholeGame.Way(8, 8));
            visit.Game.Frame();
            furthest = MathF.Max(furthest, MathF.Abs(place.Position.X - last));
            last = place.Position.X;
        }
        Assert.InRange(furthest, 8, 40);
    }

    /// Who knows the way does not wait until the horse stands quite still.
    [Fact]
    public void The_button_of_a_horse_that_is_nearly_there_leads_to_it()
    {
        using var visit = HubVisit.AtTheDoors();
        StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
        StoreExtensions.UpdateLockedItemCache();
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        var tray = Node.Everywhere<CarouselScrollItemController>().Single();
        var horse = tray.Horses.Single(it => it.CharacterId == eCharacterId.MINT);
        visit.Game.Until(() => !tray.IsScrolling && tray.IsScrollable);
        tray.ScrollTo(eCharacterId.MINT);
        visit.Game.Until(() => tray.GetSelectedComponent() == horse && MathF.Abs(tray.ItemContainers[tray.SelectedIndex].Position.X) < 50);
        Assert.True(tray.IsScrolling);
        visit.Tap(horse.m_StartGameButton.Node);
        visit.Arrive("STABLE");
        Assert.Equal(eCharacterId.MINT, CarouselItemManager.LastSelectedCharacter);
    }

    /// Nobody waits until the horses stand: each swipe (<, >, small and slow ones, too: parentheses), tap on the arrow beside them (l, r)
    /// and key (+) is one horse, and no other touch (.) sends one back, nor does a look at the next one and back (o).
    [Theory]
    [InlineData(">>>", 3, 0.05f, 0.15f)]
    [InlineData("rrr", 3, 0.1f, 0.25f, 0.6f, 1.5f)]
    [InlineData(">r", 2, 0.05f, 0.1f, 0.15f, 0.3f)]                  // the button of the horse that leaves passes under the finger
    [InlineData("l>", 0, 0.05f, 0.2f, 0.4f)]
    [InlineData("+<", 0, 0.05f, 0.2f)]
    [InlineData("r.+", 2, 0.05f, 0.2f)]
    [InlineData("o>o", 1, 0.05f, 0.6f)]
    [InlineData("))", 2, 0.05f, 0.2f, 0.6f)]
    [InlineData(">(", 0, 0.05f, 0.2f, 0.6f)]
    public void Each_gesture_is_one_horse(string gestures, int horses, params float[] pauses)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var tray = Node.Everywhere<CarouselScrollItemController>().Single();
        var middle = WholeGame.At(0, 0);
        foreach (float pause in pauses)
        {
            int before = tray.GetSelectedComponentIndex();
            foreach (char gesture in gestures)
            {
                if (gesture is '<' or '>') visit.Game.Drag(middle, middle + new Vector2(Host.Width * (gesture == '>' ? -0.25f : 0.25f), 0), 0.12f);
                else if (gesture is 'l' or 'r') Tap(WholeGame.At(gesture == 'r' ? 458 : -458, -215));
                else if (gesture is '(' or ')') visit.Game.Drag(middle, middle + WholeGame.Way(gesture == ')' ? -130 : 130, 0), 0.3f);
                else if (gesture == 'o')
                {
                    Headless.Finger(0, true, middle);
                    for (int i = 1; i < 40; i++, visit.Game.Frame()) Headless.Move(0, middle - WholeGame.Way(300 * MathF.Sin(i * MathF.PI / 40), 0));
                    Headless.Finger(0, false, middle);
                }
                else if (gesture == '.') visit.Game.Drag(middle, middle - WholeGame.Way(30, 0), 0.3f);
                else visit.Game.Press(Keys.Right);
                visit.Game.Seconds(pause);
            }
            visit.Game.Seconds(3);
            Assert.Equal((before + horses + 10) % 10, tray.GetSelectedComponentIndex());
        }

        void Tap(Vector2 at) => visit.Game.Tap(at.X, at.Y);
    }

    /// Who is used to double clicks, each at a pace of their own, or drums on a horse, still means that one. Who goes on wants to see the next.
    [Theory, InlineData(2, 0.05f, 1), InlineData(2, 0.2f, 1), InlineData(2, 0.45f, 1), InlineData(5, 0.3f, 1), InlineData(6, 0.5f, 2)]
    public void Several_quick_taps_on_a_horse_bring_that_one(int taps, float pause, int horses)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var tray = Node.Everywhere<CarouselScrollItemController>().Single();
        int before = tray.GetSelectedComponentIndex();
        var beside = WholeGame.At(461, -77);
        for (int i = 0; i < taps; i++, visit.Game.Seconds(pause)) visit.Game.Tap(beside.X, beside.Y);
        visit.Game.Seconds(3);
        Assert.Equal((before + horses) % 10, tray.GetSelectedComponentIndex());
    }

    /// Small fingers slip while they tap, and two hands may call both neighbours at once (0), or the second as the first one lifts (2).
    [Theory, InlineData(1, 1), InlineData(-1, 9), InlineData(0, 0), InlineData(2, 0)]
    public void After_any_tap_beside_it_a_horse_stands_in_front_and_can_ride(int side, int horses)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var tray = Node.Everywhere<CarouselScrollItemController>().Single();
        foreach (var horse in eCharacterId.ALL) StoreExtensions.PurchaseCharacterWithEmbers(horse);
        StoreExtensions.UpdateLockedItemCache();
        int before = tray.GetSelectedComponentIndex();
        static Vector2 At(int way) => WholeGame.At(way * 461, 38);
        if (side is 1 or -1) visit.Game.Drag(At(side), At(side) + new Vector2(0.03f, 0.1f) * Host.PictureHeight, 0.2f);
        else
            for (int frame = 0; frame < 3; frame++, visit.Game.Frame())
                for (int hand = 0, late = side / 2; hand < 2; hand++)
                    if (frame - hand * late is 0 or 1) Headless.Finger(hand, frame == hand * late, At(2 * hand - 1));
        visit.Game.Seconds(3);
        Assert.Equal((before + horses) % 10, tray.GetSelectedComponentIndex());
        Assert.True(((CarouselScrollDataItem)tray.GetSelectedComponent()!).CanPlay);
    }

    /// The places of two horses meet in the midst of the one that is seen there.
    [Theory, InlineData(1, 1), InlineData(-1, 9)]
    public void A_finger_that_slips_anywhere_on_the_horse_beside_brings_it(int side, int horses)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var tray = Node.Everywhere<CarouselScrollItemController>().Single();
        for (int x = 340; x < 460; x += 20)
        {
            int before = tray.GetSelectedComponentIndex();
            var place = WholeGame.At(side * x, -77);
            visit.Game.Drag(place, place + WholeGame.Way(38, 6), 0.15f);
            visit.Game.Seconds(2);
            Assert.Equal((before + horses) % 10, tray.GetSelectedComponentIndex());
        }
    }

    [Fact]
    public void A_thumb_that_rests_at_the_edge_leaves_the_horses_to_the_other_hand()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var tray = Node.Everywhere<CarouselScrollItemController>().Single();
        int before = tray.GetSelectedComponentIndex();
        static Vector2 At(float x) => WholeGame.At(x, -77);
        Headless.Finger(1, true, At(492));
        for (int taps = 1; taps < 4; taps++)
        {
            visit.Game.Seconds(2);
            Headless.Finger(0, true, At(384));
            visit.Game.Frame();
            Headless.Finger(0, false, At(384));
            visit.Game.Seconds(2);
            Assert.Equal((before + taps) % 10, tray.GetSelectedComponentIndex());
        }
    }

    [Theory, InlineData(Keys.Right, 1), InlineData(Keys.Left, 9)]
    public void Who_drums_on_a_key_never_sees_the_horses_turn_back(Keys key, int step)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(2);
        var tray = Node.Everywhere<CarouselScrollItemController>().Single();
        int horse = tray.GetSelectedComponentIndex(), seen = 0;
        for (int i = 0; i < 60; i++)
        {
            if (i < 12) visit.Game.Press(key);
            visit.Game.Seconds(0.1f);
            int now = tray.GetSelectedComponentIndex();
            if (now == horse) continue;
            Assert.Equal((horse + step) % 10, now);
            (horse, seen) = (now, seen + 1);
        }
        Assert.True(seen > 3);
    }

    /// One tap on the big button; everything else begins by itself.
    [Fact]
    public void A_new_player_rides_after_one_tap()
    {
        using var visit = new HubVisit();
        visit.Arrive("LANDING_PAGE");
        visit.Game.Seconds(1);
        Assert.Equal(CrossPromoController.eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON, CrossPromoDrawer.Instance.CurrentState);
        visit.Tap(Node.Named("PlayButton")!);
        visit.Game.Until(() => HubVisit.Rests("GAME_SCENE"), 60);
    }

    /// Arrows stand beside the horses until somebody has turned them, and for the next child again.
    [Fact]
    public void Who_starts_all_over_is_shown_that_there_are_more_horses()
    {
        using var visit = HubVisit.AtTheDoors();
        var arrow = Node.Named("TurnLesson")!.Child("Right")!.Children[0];
        visit.Game.Seconds(1);
        Assert.True(arrow.Active);
        var middle = new Vector2(Host.Width, Host.Height) / 2;
        visit.Game.Drag(middle, middle - new Vector2(Host.Width * 0.3f, 0), 0.3f);
        visit.Game.Seconds(3);
        Assert.False(arrow.Active);
        GenericFunctions.ForgetProgress();
        visit.Game.Seconds(1);
        Assert.True(arrow.Active);
    }

    [Fact]
    public void Who_has_won_some_horses_is_not_shown_on_every_day_how_to_turn_them()
    {
        using var visit = HubVisit.AtTheDoors();
        foreach (var horse in (eCharacterId[])[eCharacterId.MINT, eCharacterId.ROSE]) StoreExtensions.PurchaseCharacterWithEmbers(horse);
        StoreExtensions.UpdateLockedItemCache();
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        visit.Game.Seconds(1);
        Assert.False(Node.Named("TurnLesson")!.Child("Right")!.Children[0].Active);
    }

    /// Each way ends with an open screen, its signs in the middle and nothing left of the way. Some begin far above or below: the cover hides that, too.
    [Fact]
    public void Every_way_between_the_screens_arrives()
    {
        using var visit = HubVisit.AtTheDoors();
        float uncovered = -1;
        HubVisit.Flow.OnLoadingScreenHidden +=
            () => uncovered = MathF.Abs(CameraManager.Instance.GUICamera!.Node.Position.Y - HubVisit.Flow.LoadingScreen!.Node.Position.Y);
        foreach (var (action, key) in ((string, string)[])[("GO_TO_TROPHY_MENU", "TROPHY_MENU"), ("GO_TO_MAIN_MENU", "MAIN_MENU"),
            ("GO_TO_TREETOP", "TREETOP"), ("GO_TO_MAIN_MENU", "MAIN_MENU")])
        {
            visit.Go(action, key);
            Assert.Equal(0, uncovered);
            Assert.Equal(0, CameraManager.Instance.GUICamera!.Node.Position.Y, 0.01f);
            Assert.Empty(Node.Everywhere<BaseTransitionController>());
        }
    }

    /// Whoever calls from outside, as a link does, gets the way that the page's button takes, with its picture.
    [Theory]
    [InlineData("GO_TO_TROPHY_MENU", "TROPHY_MENU")]
    [InlineData("GO_TO_TREETOP_BONUS", "TREETOP")]
    public void A_page_goes_home_its_own_way(string action, string key)
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Go(action, key);
        for (int i = 0; i < 3; i++)
        {
            Assert.False(HubVisit.Flow.TriggerAction("GO_TO_MAIN_MENU"));
            visit.Game.Frame();
        }
        visit.Game.Until(() => Node.Everywhere<MainMenuView>() is [_, ..], 20);
        Assert.NotNull(Node.Everywhere<BaseTransitionController>().Single().ScreenshotTexture);
        visit.Arrive("MAIN_MENU");
    }

    /// The small button in the corner: a question for readers, then the settings, then home.
    [Fact]
    public void Grown_ups_reach_their_page_from_the_horses()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Tap(Node.Named("SettingsButton")!);
        visit.Arrive("AGE_GATE");
        visit.Game.Seconds(1);
        foreach (char digit in ((SequenceChallenge)Node.Everywhere<AgeGate>().Single().Challenge!).Answer) visit.Tap(Node.Named($"Key{digit}")!);
        visit.Arrive("SETTINGS");
        visit.Game.Seconds(1);
        visit.Game.Press(Keys.Escape);
        visit.Arrive("MAIN_MENU");
    }

    /// The horse is the first thing that a small child touches.
    [Fact]
    public void A_touched_horse_looks_up_and_nothing_opens_or_closes()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Game.Seconds(1);
        var carousel = Node.Everywhere<CarouselScrollItemController>().Single();
        var horse = ((CarouselScrollDataItem)carousel.GetSelectedComponent()!).Behaviour!.Node;
        Touch(carousel.CenterPoint);
        Assert.True(HubVisit.Rests("MAIN_MENU"));

        eCharacterId mint = eCharacterId.MINT;
        visit.Go("GO_TO_STORE", "STORE_POPUP", new() { [StoreView.PARAM_KEY_CHARACTER_ID] = mint, [StoreView.EMBER_STORE_KEY] = 600 });
        horse = Node.Named("Studio")!;
        Touch(Node.Named("OnHorse")!);
        visit.Tap(Node.Named("PowerCoin")!);
        visit.Game.Seconds(1);
        Assert.True(HubVisit.Rests("STORE_POPUP"));

        void Touch(Node place)
        {
            var animator = horse.Find<Animator>()!;
            Assert.False(animator.Now().Is("Greet"));
            visit.Tap(place);
            visit.Game.Seconds(0.1f);
            Assert.True(animator.Now().Is("Greet"));
            visit.Game.Seconds(2);
        }
    }

    /// She flies ahead of the player, and a horse that comes out of its door calls her back.
    [Fact]
    public void The_way_to_the_tree_does_not_hang_on_the_fairy()
    {
        using var visit = HubVisit.AtTheDoors();
        var menu = (MainMenuView)HubVisit.Flow.CurrentView!;
        menu.GoToTree();
        visit.Game.Frame(5);
        menu.Rejoice();
        visit.Game.Until(() => HubVisit.Flow.IsViewOnTheStack("TREETOP"));
    }

    /// Two fingers at once: a horse that is still to win, and the button in the corner.
    [Fact]
    public void A_horses_page_does_not_open_once_the_menu_has_closed()
    {
        using var visit = HubVisit.AtTheDoors();
        var menu = (MainMenuView)HubVisit.Flow.CurrentView!;
        menu.GoToStorePage(null);
        menu.Node.Active = false;                                   // as in the frame in which the other screen opens
        visit.Game.Seconds(1);
        Assert.False(HubVisit.Flow.IsViewOnTheStack("STORE_POPUP"));
    }

    /// Whoever wants to leave while a horse steps forward is asked, and its page does not open before the question.
    [Fact]
    public void A_horses_page_does_not_push_before_a_question()
    {
        using var visit = HubVisit.AtTheDoors();
        List<string> refused = [];
        Log.Written += (_, text) => { if (text.StartsWith("Can't trigger", StringComparison.Ordinal)) refused.Add(text); };
        var menu = (MainMenuView)HubVisit.Flow.CurrentView!;
        menu.GoToStorePage(null);
        visit.Game.Seconds(0.2f);
        visit.Game.Press(Keys.Escape);
        visit.Game.Seconds(3);
        Assert.True(HubVisit.Rests("DIALOG_PROMPT"));
        visit.Game.Press(Keys.Escape);
        visit.Arrive("MAIN_MENU");
        visit.Game.Seconds(2);
        Assert.True(menu.m_TreeTopButton.Node.ActiveInTree && Vorel.Flow.FlowManager.IsTouchInputEnabled);
        Assert.Empty(refused);
    }

    [Fact]
    public void After_a_feast_the_fairy_flies_back_to_her_place_and_points_again()
    {
        using var visit = HubVisit.AtTheDoors();
        var fairy = Node.Everywhere<FairyGuideContext>().Single();
        ((MainMenuView)HubVisit.Flow.CurrentView!).Rejoice();
        visit.Game.Frame(5);
        Assert.Equal(eFairyGuideStateId.FOLLOW_PATH_STATE, fairy.CurrentState!.StateId);
        visit.Game.Until(() => fairy.CurrentState!.StateId == eFairyGuideStateId.TAP_ME_STATE, 12);
    }

    /// A child that cannot read waits for a voice, and the voice speaks of what lies there.
    [Fact]
    public void Who_waits_is_asked_only_for_what_can_be_done_there()
    {
        using var visit = HubVisit.AtTheDoors();
        CustomSaveManager.Instance.HasViewedStable = CustomSaveManager.Instance.HasVisitedAchievements = true;
        foreach (var (trophy, i) in TrophyManager.Instance.GetEarnedTrophies(false).Take(2).ToArray().Select((it, i) => (it, i)))
            (trophy.IsEarned, trophy.IsRevealed, trophy.IsCollected) = (true, true, i == 0);
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);

        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Game.Seconds(18);
        Assert.Equal([VoiceoverResourcesData.FTUX_18_COLLECT], said);
        visit.Tap(Node.Everywhere<MenuTrophyBanner>().First(it => !it.Trophy.IsCollected).m_CollectButton.Node);
        visit.Game.Seconds(25);
        Assert.Single(said);

        visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        eCharacterId mint = eCharacterId.MINT;
        visit.Go("GO_TO_STORE", "STORE_POPUP", new() { [StoreView.PARAM_KEY_CHARACTER_ID] = mint, [StoreView.EMBER_STORE_KEY] = 600 });
        visit.Game.Seconds(25);
        Assert.Contains(VoiceoverResourcesData.MINT_STORE, said);
        Assert.DoesNotContain(VoiceoverResourcesData.CAROUSEL_IDLE_RANDOM_UNLOCKED, said);
        visit.Game.Press(Keys.Escape);
        visit.Arrive("MAIN_MENU");
        visit.Game.Seconds(25);
        Assert.Contains(VoiceoverResourcesData.SELECT_HORSE_TAP, said);
        Assert.DoesNotContain(VoiceoverResourcesData.CAROUSEL_IDLE_RANDOM_UNLOCKED, said);            // there is but one horse
    }

    /// Or the name of the next horse would not be heard.
    [Theory, InlineData("GO_TO_TROPHY_MENU", "TROPHY_MENU"), InlineData("GO_TO_STORE", "STORE_POPUP")]
    public void Nobody_speaks_on_of_a_page_that_was_left(string way, string page)
    {
        using var visit = HubVisit.AtTheDoors();
        eCharacterId mint = eCharacterId.MINT;
        visit.Go(way, page, new() { [StoreView.PARAM_KEY_CHARACTER_ID] = mint, [StoreView.EMBER_STORE_KEY] = 600 });
        visit.Game.Until(() => VoiceoverManager.Instance.IsPlaying, 5);
        visit.Game.Seconds(0.5f);
        visit.Game.Press(Keys.Escape);
        visit.Arrive("MAIN_MENU");
        Assert.False(VoiceoverManager.Instance.IsPlaying);
    }

    [Fact]
    public void A_horse_costs_its_price_once_and_nothing_while_embers_are_short()
    {
        using var visit = HubVisit.AtTheDoors();
        eCharacterId horse = eCharacterId.MINT;
        int price = StoreExtensions.GetEmberCost(horse);
        foreach (var (embers, left, isLocked) in ((int, int, bool)[])[(price - 1, price - 1, true), (price + 7, 7, false)])
        {
            EmberManager.Instance.SetTotalEmbers(embers);
            visit.Go("GO_TO_STORE", "STORE_POPUP", new() { [StoreView.PARAM_KEY_CHARACTER_ID] = horse, [StoreView.EMBER_STORE_KEY] = price });
            var button = Node.Everywhere<StoreView>().Single().m_StoreEmberButton.EmberButton;
            visit.Tap(button.Node);
            if (!isLocked) visit.Tap(button.Node);                  // a second finger while the page closes
            visit.Game.Seconds(0.5f);
            Assert.Equal(left, EmberManager.Instance.CurrentEmbers);
            Assert.Equal(!isLocked, StoreExtensions.IsCharacterEmberPackUnlocked(horse));
            if (isLocked) visit.Tap(Node.Everywhere<StoreView>().Single().m_CloseButton!.Node);
            visit.Arrive("MAIN_MENU");
            visit.Game.Seconds(2);
        }
        Assert.False(StoreExtensions.IsItemLocked(horse));
    }

    /// The greatest prize of the first hour: nobody may be left with a closed door.
    [Fact]
    public void A_horse_that_was_won_comes_out_and_can_be_visited()
    {
        using var visit = HubVisit.AtTheDoors();
        StableSaveManager.Instance.BrushFtuxComplete = true;
        EmberManager.Instance.SetTotalEmbers(5000);
        var carousel = Node.Everywhere<CarouselScrollItemController>().Single();
        carousel.ScrollTo(eCharacterId.MINT, true, false, false, null);
        visit.Game.Seconds(4);
        var mint = (LockableCarouselScrollDataItem)carousel.GetSelectedComponent()!;
        Assert.True(mint.IsLocked);
        visit.Tap(mint.m_StartGameButton.Node);
        visit.Arrive("STORE_POPUP");
        visit.Game.Seconds(1);
        visit.Tap(Node.Everywhere<StoreView>().Single().m_StoreEmberButton.EmberButton.Node);
        visit.Arrive("MAIN_MENU");
        visit.Game.Seconds(0.3f);
        Assert.False(mint.CanPlay);
        var gate = mint.m_Feast!.m_Lock;
        visit.Game.Until(() => !gate.ActiveInTree, 6);
        for (int i = 0; i < 120; i++)
        {
            visit.Game.Seconds(0.03f);
            Assert.False(gate.ActiveInTree);                                                        // it does not spring shut again, not for a moment
        }
        Assert.True(mint.CanPlay && mint.Behaviour!.Node.ActiveInTree && !mint.m_LockVisual!.Active);
        visit.Tap(mint.m_StartGameButton.Node);
        visit.Arrive("STABLE");
        Assert.Equal(1, StableDataManager.Instance.GetCleanliness(eCharacterId.MINT));                // as it came out
    }

    [Fact]
    public void A_trophy_pays_once()
    {
        using var visit = HubVisit.AtTheDoors();
        var trophy = TrophyManager.Instance.GetEarnedTrophies(false)[0];
        trophy.IsEarned = trophy.IsRevealed = true;
        int before = EmberManager.Instance.CurrentEmbers;
        for (int time = 0; time < 2; time++)
        {
            visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
            var banner = Node.Everywhere<MenuTrophyBanner>().First(it => it.Trophy == trophy || time == 1);
            for (int i = 0; i < 3; i++) visit.Tap(banner.m_CollectButton.Node);
            visit.Game.Seconds(4);
            Assert.Equal(before + trophy.GetEmberValue(), EmberManager.Instance.CurrentEmbers);
            visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        }
        Assert.True(trophy.IsCollected);
    }

    /// They come one after the other, and the same boards are used again.
    [Fact]
    public void Trophies_won_on_the_way_are_shown_in_turn()
    {
        using var visit = new HubVisit();
        visit.Arrive("GAME_SCENE");
        var original = Node.Everywhere<InGameTrophyController>().Single().m_DefaultBanner!;
        var place = original.Node.Parent!;
        var notices = new TrophyNotificationManager(original);
        notices.QueueBanner(TrophyManager.Instance.GetEarnedTrophies(false)[..2]);
        List<string> seen = [];
        for (int i = 0; i < 30; i++)
        {
            visit.Game.Seconds(0.2f);
            var shown = place.Children.Where(it => it.ActiveInTree && it.LocalPosition.X < 5).ToList();
            if (shown is [var one] && !seen.Contains(one.Get<InGameTrophyBanner>()!.Trophy.Id)) seen.Add(one.Get<InGameTrophyBanner>()!.Trophy.Id);
            Assert.True(shown.Count < 2);
        }
        Assert.Equal(TrophyManager.Instance.GetEarnedTrophies(false).Take(2).Select(it => it.Id), seen);
    }

    /// The tree grows exactly at its numbers, and has a place ready for each stage. The menu's mist takes part.
    [Fact]
    public void The_tree_grows_at_its_numbers()
    {
        using var visit = HubVisit.AtTheDoors();
        var flowers = CustomAchievementManager.Instance;
        var all = eCharacterId.ALL.SelectMany(flowers.GetAllAchievementsForCharacter).ToList();
        var bleak = Mist();
        for (int state = 0; state < flowers.ProgressionThresholds.Count; state++)
        {
            int needed = flowers.ProgressionThresholds[state];
            foreach (var flower in all.Take(needed - 1)) flower.IsCompleted = true;
            Assert.Equal(state, flowers.GetProgressionState());
            all[needed - 1].IsCompleted = true;
            Assert.Equal(state + 1, flowers.GetProgressionState());
            visit.Go("GO_TO_TREETOP", "TREETOP");
            var tree = Node.Everywhere<TreetopView>().Single().TreetopController;
            Assert.Single(tree.m_EnvironmentAnchor.Children);
            if (state == flowers.ProgressionThresholds.Count - 1)
            {
                tree.Node.FindUp<TreetopView>()!.Node.Add<TreetopProdDebug>().ResetEverything();
                visit.Game.Frame(2);
                Assert.Equal(0, flowers.GetNbRewardsEarned());
                Assert.Single(tree.m_EnvironmentAnchor.Children);
                Assert.Single(Node.Everywhere<Node>(), it => it.Name == "Dress");           // it hangs on the tree, and goes with its stage
            }
            visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
            Assert.Equal(flowers.GetProgressionState() == 0, Mist() == bleak);
        }

        static Color32 Mist() => Node.Named("Mist")!.Get<MeshRenderer>()!.SharedMaterial!.Texture("_RampTex")!.Pixels[^1];
    }

    /// Where a time server is named, only its time opens it: without an answer it stays shut, whatever the machine's clock says.
    [Fact]
    public void The_daily_present_waits_for_its_hour()
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        Vorel.Ntp.NtpClient.HostName = "time.invalid";
        var it = new Node("Lock").Add<CustomTimedLock>();
        Web.IsReachable = false;
        game.Now = new(2030, 5, 4, 12, 0, 0, DateTimeKind.Utc);
        it.Initialize(new(2030, 5, 4, 13, 0, 0));
        game.Now = game.Now.AddDays(3);
        game.Seconds(1);
        Assert.False(it.IsUnlocked);

        it.OnReceiveInternetTime(new(2030, 5, 4, 12, 59, 58));
        game.Seconds(1);
        Assert.False(it.IsUnlocked);
        game.Seconds(1.5f);
        Assert.True(it.IsUnlocked);
    }

    /// Without a time server the machine's clock opens it, offline too.
    [Fact]
    public void A_clock_set_wrong_costs_no_present_for_good_and_wins_none_twice()
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        Web.IsReachable = false;
        DateTime today = new(2030, 5, 4, 12, 0, 0, DateTimeKind.Utc), ahead = today.AddYears(4);
        var planned = today.AddHours(-1);
        Assert.True(Opens(today));
        Assert.False(Opens(today.AddHours(1)));
        Assert.True(Opens(ahead));                                  // a wrong clock: nobody can know
        Assert.False(Opens(today.AddHours(2)));
        Assert.False(Opens(ahead.AddHours(2)));
        Assert.False(Opens(today.AddHours(3)));
        Assert.True(Opens(today.AddDays(1).AddHours(1)));           // put right, it goes on as if nothing had been
        Assert.False(Opens(ahead.AddHours(3)));

        DateTime lastHour = new(2030, 10, 27, 2, 30, 0, DateTimeKind.Utc);                 // of summer: it comes twice
        Assert.True(Opens(lastHour));
        Assert.False(Opens(lastHour.AddMinutes(-30)));
        Assert.True(Opens(lastHour.AddDays(1)));

        bool Opens(DateTime now)
        {
            game.Now = now;
            var it = new Node("Lock").Add<CustomTimedLock>();
            it.Initialize(planned);
            game.Seconds(0.2f);
            bool isOpen = it.IsUnlocked;
            EngineObject.Destroy(it.Node);
            if (!isOpen) return false;
            DailyPresents.Take(now);
            planned = now.AddDays(1);
            return true;
        }
    }

    /// One for each day: not two from morning to evening, and one next day, though it be long before the hour of the last one.
    [Theory, InlineData(6, 19, 0), InlineData(20, 23, 0), InlineData(0, 23, 2), InlineData(8, 18, -8), InlineData(18, 21, -8)]
    public void Each_day_has_its_present(int hour, int later, int zone)
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        game.Zone = TimeSpan.FromHours(zone);
        DateTime midnight = new DateTime(2030, 5, 4) - game.Zone, first = midnight.AddHours(hour), evening = midnight.AddHours(later), morning = midnight.AddHours(24 + 7);
        GenericFunctions.IncrementDailyRewardTime(first);
        DailyPresents.Take(first);
        var next = CustomSaveManager.Instance.NextDailyRewardTime;
        Assert.True(DailyPresents.Opening(next, evening) > evening);
        Assert.True(DailyPresents.Opening(next, morning) <= morning);
    }

    /// First looked at in the evening: the first present lies there next morning. In the morning: in the evening.
    [Theory, InlineData(20, 23, false), InlineData(20, 24 + 7, true), InlineData(6, 17, false), InlineData(6, 19, true)]
    public void The_first_present_does_not_keep_anybody_waiting_next_morning(int hour, int later, bool isThere)
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        game.Zone = TimeSpan.FromHours(2);
        DateTime midnight = new DateTime(2030, 5, 4) - game.Zone;
        game.Now = midnight.AddHours(hour);
        CustomSaveManager.Instance.DeviceTimeToGMTDifference = -game.Zone;
        game.Now = midnight.AddHours(later);
        Assert.Equal(isThere, DailyPresents.IsReady);
    }

    /// What was known of the clock is from before the journey, or from winter.
    [Theory, InlineData(1, -8, -5, 7, true), InlineData(1, 2, 5, 23.5, false), InlineData(2, 1, 5, 24.5, true)]
    public void A_present_keeps_to_the_day_where_one_is_now(double before, double zone, double taken, double hour, bool isThere)
    {
        using var game = Headless.Start();
        Vorel.Configurations.ConfigurationManager.Instance.Initialize();
        CustomSaveManager.Instance.DeviceTimeToGMTDifference = TimeSpan.FromHours(-before);
        game.Zone = TimeSpan.FromHours(zone);
        DateTime midnight = new DateTime(2030, 5, 4) - game.Zone;
        DailyPresents.Take(midnight.AddHours(taken));
        game.Now = midnight.AddHours(hour);
        Assert.Equal(isThere, DailyPresents.IsReady);
    }

    /// Each shows its strip of the film upright, though the film soon moves away from the vine.
    [Fact]
    public void The_vine_shows_a_flower_for_each_ride_won()
    {
        using var visit = HubVisit.AtTheDoors();
        var vine = Node.Everywhere<ProgressionVine>().First();
        foreach (var flower in vine.m_Flowers)
        {
            Assert.NotNull(flower.SharedMaterial);
            var mesh = flower.Mesh!;
            var uv = mesh.Uv(0)!;
            for (int i = 0; i < 4; i++) Assert.Equal((mesh.Points[i].X > 0, mesh.Points[i].Y > 0), (uv[i].X > 0.5f, uv[i].Y > uv.Min(it => it.Y)));
        }
    }
}
