using Engine;
using Vorel.Achievements;
using Vorel.Advertising;
using Vorel.Analytics;
using Vorel.Audio.Voiceovers;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Pausing;
using Vorel.Ratings;
using Vorel.Ratings.Distribution;
using Vorel.UI.Components;
using Vorel.VorelNetwork.Hub;
using Vorel.VorelNetwork.Hub.Services;

namespace Velmora.Tests.Game;

/// From the last petal through the horse's show to its new flower.
public class WonRideTests
{
    static RideFixture WonRide(int embers, bool isFirst = false)
    {
        var fixture = isFirst ? RideFixture.First(2) : RideFixture.In(eBiomeId.DESERT, 2);
        EmberManager.Instance.SetTotalEmbers(10);
        fixture.Gallop(5);
        fixture.Context.EmberUI.EmberCount = embers;
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        return fixture;
    }

    /// A ride whose 30 embers an ad would double.
    static RideFixture AtOffer()
    {
        var fixture = WonRide(30);
        ConfigurationManager.Instance.UpdateCustomFile("""{"UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 1}""");
        AdvertisementHelper.AreAdvertisementsEnabled = true;
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: DoubleEmbersPopupView }, 20);
        return fixture;
    }

    /// With the shipped settings, however many embers the ride has earned.
    [Theory, InlineData(2, false), InlineData(3, true)]
    public void No_video_ad_is_offered_before_the_third_ride(int ride, bool isOffered)
    {
        using var fixture = WonRide(150);
        CustomSaveManager.Instance.NumRunsCompleted = ride;
        AdvertisementHelper.AreAdvertisementsEnabled = true;
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is DoubleEmbersPopupView or RideEndView, 20);
        Assert.Equal(isOffered, FlowManager.Instance.CurrentView is DoubleEmbersPopupView);
    }

    [Fact]
    public void Time_runs_slowly_while_the_horse_leaves_and_then_as_before()
    {
        using var fixture = WonRide(30);
        fixture.Game.Until(() => Time.Scale == 0.25f, 0.3f);
        fixture.Game.Until(() => Time.Scale == 1, 10);
        double since = Time.Now;
        var payoff = Node.FindEverywhere<PayoffContext>().Single();
        fixture.Game.Until(() => payoff.CurrentState is not StoryModeSuccessPayoffBreakAwayState, 2);
        Assert.InRange(Time.Now - since, 0.45, 0.6);                                  // the flower has the sky to itself
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
        Assert.Equal(1, Time.Scale);
    }

    /// And a horse that has lost its bought hearts does not set out again.
    [Theory, InlineData(true), InlineData(false)]
    public void Losing_the_focus_after_a_ride_neither_pauses_nor_counts_down(bool isWon)
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        ConfigurationManager.Instance.UpdateCustomFile("""{"InsertCoinsShowPopup": false}""");
        (FlowManager.Instance.LastActiveViewKey, FlowManager.Instance.LastUsedActionKey) = ("INSERT_COINS", "SUCCESS");
        fixture.Gallop(5);
        fixture.Context.SetCurrentState(isWon ? ePlayerStateId.SUCCESSFULRUN_STATE : ePlayerStateId.FAILEDRUN_CHECK_STATE);
        fixture.Game.Until(() => PayoffController.IsInPayoff, 2);
        Headless.Focus(true);
        Headless.Focus(false);
        fixture.Game.Frame();
        Headless.Focus(true);
        fixture.Game.Frame();
        Assert.Equal((false, false), (PauseManager.Instance.IsPaused, fixture.Ride.m_GameScenePause.m_CountdownNumber.Node.Active));
    }

    [Fact]
    public void The_meter_of_an_active_power_disappears_with_the_other_meters()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        fixture.Gallop(5);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(2);
        var coin = fixture.Context.m_PowerupUI!.Node.FindAll<MeshRenderer>(true).Single(it => it.Node.Name == "Coin");
        Assert.Equal(1, coin.SharedMaterial!.GetColor("_Color").A);
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        fixture.Game.Seconds(1);
        Assert.Equal(0, coin.SharedMaterial!.GetColor("_Color").A);
    }

    [Fact]
    public void A_horse_that_wins_in_a_jump_lands_and_celebrates_in_view()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        fixture.Gallop(20);
        fixture.Rider.Jump();
        fixture.Game.Frame(3);
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        Assert.False(fixture.Rider.Behaviour!.IsRejoicing);
        fixture.Game.Until(() => fixture.Rider.Behaviour!.IsRejoicing, 4);
        Assert.False(fixture.Rider.IsAirborne);
        Assert.InRange((fixture.Rider.Node.Position - fixture.Ride.m_Camera.Node.Position).Length(), 2, 9);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
    }

    /// Even where an obstacle ahead still needs the storm.
    [Fact]
    public void The_sky_clears_after_a_won_ride()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        fixture.Gallop(2);
        var weather = fixture.Ride.Weather;
        weather.CycleWeather();
        fixture.Game.Until(() => weather is { IsWeatherTransitioning: false } && weather.CurrentWeatherId != eWeatherId.FINE, 10);
        weather.IsWaitingOnDynamicSegment = true;
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        fixture.Game.Until(() => weather.CurrentWeatherId == eWeatherId.FINE, 2);
    }

    /// When it rears on the road, when it gallops home, and when it rears there.
    [Fact]
    public void The_winning_horse_can_be_heard()
    {
        using var fixture = WonRide(30);
        var audio = Vorel.Audio.AudioManager.Instance;
        bool Speaks() => audio.SFXAudioSourceList.Exists(it => it.IsPlaying && it.Sound!.Name.StartsWith("Horse_Lily", StringComparison.Ordinal));
        fixture.Game.Until(Speaks, 3);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView
            && audio.LoopingSFXs.GetValueOrDefault("HomeGallop")?.LoopAudioSource is { IsPlaying: true }, 20);
        Assert.False(Speaks());
        fixture.Game.Until(Speaks, 5);
    }

    [Fact]
    public void The_fairy_takes_the_petals_along()
    {
        using var fixture = WonRide(30);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
        var path = Node.FindEverywhere<RideEndPetalPath>().Single();
        fixture.Game.Until(() => path.m_Fairy.FairyGuide!.Node.Position.X > 4, 20);
        fixture.Game.Seconds(0.4f);
        Assert.InRange(path.m_PetalObject.Live.ToArray().Min(it => it.Position.X), 3, 9);      // out of view, like her
    }

    [Fact]
    public void The_winning_horse_jumps_over_gaps()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HARD_GREAT_CHASM")!];
        fixture.StartRide(ride);
        static float Height(float ahead) => FrameUpdateVariables.GetPointOnLaneAheadOfCenter(ahead, 1, true).Y;
        fixture.Game.Until(() => Height(0) - Height(9) > 3, 30);
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        float start = fixture.Rider.Node.Position.Y, lowest = start;
        fixture.Game.Until(() =>
        {
            if (FlowManager.Instance.CurrentView is not GameSceneView) return true;
            if (Height(0) < start - 3) lowest = MathF.Min(lowest, fixture.Rider.Node.Position.Y);
            return false;
        }, 20);
        Assert.True(lowest > start - 1, $"it sank by {start - lowest}");
    }

    /// Right before a gap, or in a jump that is too short for it.
    [Theory, InlineData(0.5f, false), InlineData(2, false), InlineData(10, true)]
    public void No_horse_celebrates_inside_a_gap(float distance, bool jumps)
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HARD_GREAT_CHASM")!];
        fixture.StartRide(ride);
        fixture.Gallop(17);
        static float Height(float ahead) => FrameUpdateVariables.GetPointOnLaneAheadOfCenter(ahead, 1, true).Y;
        fixture.Game.Until(() => Height(0) - Height(distance) > 3, 30);
        float start = fixture.Rider.Node.Position.Y, lowest = start;
        if (jumps)
        {
            fixture.Rider.Jump();
            fixture.Game.Seconds(0.2f);
        }
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        bool hasRejoiced = false;
        fixture.Game.Until(() =>
        {
            if (FlowManager.Instance.CurrentView is not GameSceneView) return true;
            if (Height(0) < start - 3) lowest = MathF.Min(lowest, fixture.Rider.Node.Position.Y);
            hasRejoiced |= fixture.Rider.Behaviour!.IsRejoicing && !fixture.Rider.IsAirborne;
            return false;
        }, 20);
        Assert.True(hasRejoiced);
        Assert.True(lowest > start - 1, $"it sank by {start - lowest}");
    }

    /// Also down a slope or a cliff, where nothing ahead is as high as the road behind.
    [Theory, InlineData("HILL_STEEP_SLIDE"), InlineData("HILL_BIG_LEAP")]
    public void A_horse_that_wins_above_lower_ground_lands(string segment)
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment(segment)!];
        fixture.StartRide(ride);
        fixture.Gallop(17);
        static float Height(float ahead) => FrameUpdateVariables.GetPointOnLaneAheadOfCenter(ahead, 1, true).Y;
        fixture.Game.Until(() => Height(0) - Height(3) < 0.5f && Height(0) - Height(12) > 4, 30);
        fixture.Rider.Jump();
        fixture.Game.Seconds(0.2f);
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
    }

    /// Players who keep losing soon win. Those who win again soon face the full goal.
    [Fact]
    public void Each_lost_ride_lowers_the_goal_of_the_next_flower()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        static RideDefinition Next() => RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT]);
        List<float> goalRatios = [];
        foreach (eRideEnd end in (eRideEnd[])[eRideEnd.LOST, eRideEnd.LOST, eRideEnd.LEFT, eRideEnd.LOST, eRideEnd.WON, eRideEnd.WON])
        {
            fixture.Context.Saver.Close(end);
            goalRatios.Add(MathF.Round((float)Next().PetalGoal / RideDefinition.GetPetalGoal(Flowers), 1));
            fixture.StartRide(Next());
        }
        Assert.Equal([0.8f, 0.6f, 0.6f, 0.4f, 0.5f, 0.6f], goalRatios);

        fixture.Context.PetalsCollected = Next().PetalGoal - 1;             // called to supper just before the goal
        fixture.Context.Saver.Close(eRideEnd.LEFT);
        Assert.Equal(0.4f, (float)Next().PetalGoal / RideDefinition.GetPetalGoal(Flowers), 0.01f);
    }

    /// Players who never lose ride on as before.
    [Fact]
    public void A_lost_ride_makes_the_road_easier_for_a_while()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        foreach (var flower in CustomAchievementManager.Instance.GetAllAchievementsForCharacter(eCharacterId.LILY).Take(9)) flower.IsCompleted = true;
        List<int> stages = [];
        foreach (eRideEnd end in (eRideEnd[])[eRideEnd.WON, eRideEnd.LOST, eRideEnd.LOST, eRideEnd.WON, eRideEnd.WON])
        {
            fixture.Context.Saver.Close(end);
            stages.Add(SegmentSequencerManager.Instance.GetEncounterDifficultyIncrease(eCharacterId.LILY, 1));
            fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT]));
        }
        Assert.Equal([4, 2, 1, 1, 2], stages);
    }

    static int Flowers => CustomAchievementManager.Instance.GetNbRewardsEarned(eCharacterId.LILY);

    /// The side view must not stay on, or the next ride would lack wind and companions.
    [Fact]
    public void A_ride_won_in_side_view_does_not_affect_the_next_one()
    {
        using var fixture = RideFixture.In(eBiomeId.JUNGLE, seed: 4);
        FrameUpdateVariables.IsSideScrolling = true;
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.JUNGLE], false, false, false, false));
        Assert.False(FrameUpdateVariables.IsSideScrolling);
    }

    [Theory]
    [InlineData(false, 30, 100), InlineData(false, 0, 100), InlineData(true, 100, 145), InlineData(true, 244, 1), InlineData(true, 300, 100)]
    public void The_counter_stops_at_the_number_of_embers_in_the_purse(bool isFirst, int embers, int bonus)
    {
        using var fixture = WonRide(embers, isFirst);
        Assert.Equal(10 + embers + bonus, EmberManager.Instance.CurrentEmbers);
        Assert.Equal(isFirst, PayoffController.IsFtuxPayoff);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
        var counter = ((RideEndView)FlowManager.Instance.CurrentView!).m_EmberUI.Node.Find<EmberUIPanel>()!;
        Assert.Equal(10, counter.TargetCount);
        Assert.False(PayoffController.IsRewardRevealed);
        int max = 0;
        bool hasGlowed = false;
        fixture.Game.Until(() =>
        {
            if (counter.Exists) (max, hasGlowed) = (Math.Max(max, counter.TargetCount), hasGlowed || counter.m_GlowRenderer!.Enabled);
            return PayoffController.IsRewardRevealed;
        }, 40);
        Assert.True(hasGlowed);
        Assert.Equal(10 + embers + bonus, max);
        Assert.Equal(max, EmberManager.Instance.CurrentEmbers);
    }

    [Fact]
    public void The_fairy_flies_around_the_petals_and_takes_them_along()
    {
        using var fixture = WonRide(0);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
        var dance = ((RideEndView)FlowManager.Instance.CurrentView!).m_PetalPath;
        Node petals = dance.m_PetalObject.Node, fairy = dance.m_Fairy.FairyGuide!.Node;
        fixture.Game.Until(() => fairy.Position.X < petals.Position.X - 0.5f, 15);
        Assert.InRange(petals.Position.X, -2, 2);
        fixture.Game.Until(() => petals.Position.X > 5, 2);
    }

    /// The whole sequence without any input: ride, show, tree, flower, and the carousel, where the flower opens visibly.
    /// Only then may parents be asked.
    [Theory]
    [InlineData(0), InlineData(11)]
    public void A_won_ride_ends_at_the_carousel_with_one_more_flower(int before)
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        var flowers = CustomAchievementManager.Instance;
        for (int i = 0; i < before; i++) flowers.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false));
        fixture.Gallop(5);
        RateThisAppManager.Instance._platform = new GooglePlay { BaseProductPageUri = "https://shop.invalid" };
        RateThisAppManager.Instance.GameLoopsCompletedLifetime = 20;
        RateThisAppManager.Instance.TriggerPopup();
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        List<string> viewKeys = [];
        float menuTime = 0;
        fixture.Game.Until(() =>
        {
            if (FlowManager.Instance.CurrentView?.Key is { } key && viewKeys.LastOrDefault() != key) viewKeys.Add(key);
            if (FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }) menuTime += Time.Delta;
            return !PayoffController.IsInPayoff;
        }, 120);
        Assert.Equal(["GAME_SCENE", "RIDE_END", "TREETOP", "BUD_BLOOM", "TREETOP", "MAIN_MENU"], viewKeys);
        Assert.Equal(before + 1, flowers.GetNbRewardsEarned(eCharacterId.LILY));
        Assert.InRange(menuTime, 1.5f, 20);
        if (before == 0) fixture.Game.Until(() => FlowManager.Instance.CurrentView is Vorel.UI.Views.Dialogs.DialogPromptView, 10);
    }

    /// Only after the new flower has been seen, and never a horse that the player cannot afford.
    [Theory]
    [InlineData(3000), InlineData(0)]
    public void A_locked_horse_is_offered_after_every_fourth_ride(int purse)
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        EmberManager.Instance.SetTotalEmbers(purse);
        CustomSaveManager.Instance.CharacterUpsellCount = 3;
        fixture.Gallop(5);
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        fixture.Game.Until(() => !PayoffController.IsInPayoff && FlowManager.Instance.CurrentView is MainMenuView, 120);
        if (purse > 0) fixture.Game.Until(() => FlowManager.Instance.CurrentView is StoreView, 20);
        else fixture.Game.Seconds(8);
        Assert.Equal((purse > 0, purse > 0 ? 0 : 4), (FlowManager.Instance.CurrentView is StoreView, CustomSaveManager.Instance.CharacterUpsellCount));
        if (purse == 0) return;

        var own = CarouselItemManager.LastSelectedCharacter;
        fixture.Game.Seconds(2);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is MainMenuView, 20);
        fixture.Game.Until(() => CarouselItemManager.LastSelectedCharacter != own, 10);
        Assert.Equal(eCharacterId.LILY, CarouselItemManager.LastSelectedCharacter);
    }

    [Fact]
    public void Constant_tapping_speeds_up_the_payoff_but_does_not_change_it()
    {
        using var fixture = WonRide(30);
        var ride = fixture.Ride;
        int purse = EmberManager.Instance.CurrentEmbers;
        var anywhere = WholeGame.At(-171, -184);
        fixture.Game.Until(() =>
        {
            fixture.Game.Tap(anywhere.X, anywhere.Y);
            return FlowManager.Instance.CurrentView is { } view && view != ride && !PayoffController.IsInPayoff;
        }, 60);
        Assert.Equal(purse, EmberManager.Instance.CurrentEmbers);
    }

    [Fact]
    public void The_flower_of_this_ride_opens_and_the_popup_closes_by_itself()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2, horse: eCharacterId.VIOLET);
        var flowers = CustomAchievementManager.Instance;
        for (int i = 0; i < 2; i++) flowers.FindNextIncompleteAchievement(eCharacterId.VIOLET)!.IsCompleted = true;
        var ride = RideDefinition.CreateRide(eCharacterId.VIOLET, new(eCharacterId.VIOLET), null, true, false, true, false);
        ride.Achievement!.IsCompleted = true;
        PendingMoments.AddFlower(eCharacterId.VIOLET);
        PayoffController.StartPayoff(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, ride, eBiomeId.DESERT, 0, 0, null, null, null, null,
            eStoryModeSuccessPayoffStateId.BUD_BLOOM_STATE);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is BudBloomView { Branch: not null }, 20);
        var bundles = ((BudBloomView)FlowManager.Instance.CurrentView!).Branch!.m_BundleTransforms;
        Assert.Equal([true, true, false], bundles.Take(3).Select(it => it.Active));
        fixture.Game.Until(() => bundles[2].Active && bundles[2].LocalScale.X >= 1, 20);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is not BudBloomView, 20);
    }

    sealed class EventLog : IEventHandler
    {
        public List<string> Lines { get; } = [];
        public void OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted)
        {
            if (parameters?.GetValueOrDefault("currency_given_qty") is { } embers) Lines.Add($"{name} {embers}");
        }
    }

    [Fact]
    public void A_video_ad_doubles_the_embers_once_and_the_flow_continues()
    {
        using var fixture = WonRide(30);
        ConfigurationManager.Instance.UpdateCustomFile("""{"UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 1}""");
        AdvertisementHelper.AreAdvertisementsEnabled = true;
        int purse = EmberManager.Instance.CurrentEmbers;
        EventLog offers = new();
        VorelTelemetry.AddEventHandler(offers);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is DoubleEmbersPopupView && !FlowManager.Instance.IsBusy, 20);
        var popup = (DoubleEmbersPopupView)FlowManager.Instance.CurrentView!;
        fixture.Game.Seconds(1);
        for (int i = 0; i < 3; i++) popup.m_WatchAdButton.OnButtonFire();
        fixture.Game.Seconds(2);
        for (int i = 0; i < 3; i++) AdvertisementHelper.AdRewardResult(AdRewardInfo.RewardResult.RewardSucces);
        popup.m_CloseButton.OnButtonFire();                               // does not wait for the show
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView && !FlowManager.Instance.IsBusy, 60);
        Assert.Equal(purse + 30, EmberManager.Instance.CurrentEmbers);
        Assert.Equal(60, PayoffController.EmbersCollected);
        Assert.Equal(["ShowRewardedAdButton 30", "TapRewardedAdButton 30", "TapRewardedAdCTA 30"], offers.Lines);
    }

    /// A child touches everything pretty. That speeds up the show, but never skips the first flowers on the great tree.
    [Theory]
    [InlineData(1, "TRANSITION_TO_CAROUSEL_STATE")]
    [InlineData(6, "LOAD_MAIN_MENU_STATE")]
    public void Taps_do_not_skip_what_is_shown_only_once(int before, string expectedState)
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, 2);
        for (int i = 0; i < before; i++) CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false));
        fixture.Gallop(5);
        fixture.Context.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        HashSet<string> steps = [];
        float openTime = 0;
        bool hasSign = false;
        var anywhere = WholeGame.At(-183, 116);
        fixture.Game.Until(() =>
        {
            if (Time.Frame % 10 == 0) fixture.Game.Tap(anywhere.X, anywhere.Y);
            hasSign |= Node.FindByName("SkipSign") is { ActiveInTree: true };
            if (Node.FindEverywhere<StoryModeSuccessPayoffContext>().FirstOrDefault()?.CurrentState is { } step) steps.Add(step.StateId);
            if (FlowManager.Instance.CurrentView is BudBloomView { State: ViewStateId.Opened }) openTime += Time.Delta;
            return !PayoffController.IsInPayoff;
        }, 90);
        Assert.Contains(expectedState, steps);
        Assert.Equal(before > 1, hasSign);
        Assert.True(openTime > 2.5f);
        Assert.Empty(fixture.Game.Errors);
    }

    [Fact]
    public void Touching_the_horse_in_the_video_does_not_lose_the_reward()
    {
        using var fixture = AtOffer();
        ((DoubleEmbersPopupView)FlowManager.Instance.CurrentView!).m_WatchAdButton.OnButtonFire();
        MoreVorelVideoPopupView? video = null;
        fixture.Game.Until(() => (video = Node.FindEverywhere<MoreVorelVideoPopupView>().FirstOrDefault(it => it.Node.ActiveInTree)) != null, 20);
        fixture.Game.Seconds(1);
        video!.m_UIIcon.OnIconClicked();
        fixture.Game.Until(() => PayoffController.EmbersCollected == 60, 20);
    }

    [Fact]
    public void The_way_out_of_a_video_is_clearly_visible_before_its_end()
    {
        using var fixture = AtOffer();
        ((DoubleEmbersPopupView)FlowManager.Instance.CurrentView!).m_WatchAdButton.OnButtonFire();
        UIImageAlpha? cross = null;
        fixture.Game.Until(() => (cross = Node.FindEverywhere<UIImageAlpha>().FirstOrDefault(it => it.Node.ActiveInTree)) != null, 20);
        fixture.Game.Seconds(0.6f);
        Assert.True(cross!.m_TargetImage!.Color.A > 0.9f);
    }

    [Fact]
    public void An_unanswered_offer_closes_by_itself()
    {
        using var fixture = AtOffer();
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
        Assert.Equal(30, PayoffController.EmbersCollected);
    }

    [Fact]
    public void Declining_the_offer_stops_its_voice()
    {
        using var fixture = AtOffer();
        fixture.Game.Seconds(1);
        Assert.True(VoiceoverManager.Instance.IsPlaying);
        ((DoubleEmbersPopupView)FlowManager.Instance.CurrentView!).m_CloseButton.OnButtonFire();
        fixture.Game.Frame(2);
        Assert.False(VoiceoverManager.Instance.IsPlaying);
    }

    [Fact]
    public void The_daily_bonus_is_given_once()
    {
        using var fixture = RideFixture.First();
        EmberManager.Instance.SetTotalEmbers(0);
        int bonus = ConfigurationManager.Instance.GetIntValue(DailyBonusReward.NO_AD_REWARD_CONFIG_KEY, 0);
        FlowManager.Instance.TriggerAction("GO_TO_DAILY_BONUS");
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is DailyBonusPopupView && !FlowManager.Instance.IsBusy, 20);
        var popup = (DailyBonusPopupView)FlowManager.Instance.CurrentView!;
        DailyBonusReward box = Assert.Single(popup.CurrentLayout.RewardBoxes);
        for (int i = 0; i < 5; i++) box.m_RewardButton.OnButtonFire();
        Assert.Equal(bonus, EmberManager.Instance.CurrentEmbers);
        Assert.True(CustomSaveManager.Instance.NextDailyRewardTime > Time.Utc.AddHours(11));
        fixture.Game.Until(() => popup.m_EmberUI.Node.Find<UIPanel>()!.IsHidden, 20);
        Assert.True(box.m_EmberScaleAndBounce.m_EmberParticles!.Live.IsEmpty, "embers still fly to the counter while it leaves");
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is not DailyBonusPopupView, 20);
        Assert.Equal(bonus, EmberManager.Instance.CurrentEmbers);
    }

    [Fact]
    public void The_camera_of_an_opened_flower_is_switched_off()
    {
        using var fixture = WonRide(30);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is MainMenuView && HasActiveCamera(), 90);
        fixture.Game.Until(() => !HasActiveCamera(), 15);

        static bool HasActiveCamera() => Node.FindEverywhere<ProgressionVineRenderer>().Any(it => it.m_Camera is { Enabled: true });
    }
}
