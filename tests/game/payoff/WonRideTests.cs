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
using Vorel.VorelNetwork.Hub.Services;

namespace Velmora.Tests.Game;

/// From the last petal over the horse's show to its new flower.
public class WonRideTests
{
    static Saddle Won(int embers, bool isFirst = false, int seed = 2)
    {
        var saddle = isFirst ? Saddle.First(seed) : Saddle.In(eBiomeId.DESERT, seed);
        EmberManager.Instance.SetTotalEmbers(10);
        saddle.Gallop(5);
        saddle.State.EmberUI.EmberCount = embers;
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        return saddle;
    }

    /// A film would double its 30 embers.
    static Saddle Offered()
    {
        var saddle = Won(30);
        ConfigurationManager.Instance.UpdateCustomFile("""{"UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 1}""");
        AdvertisementHelper.AreAdvertisementsEnabled = true;
        saddle.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: DoubleEmbersPopupView }, 20);
        return saddle;
    }

    /// With the numbers that ship, however many embers it has brought.
    [Theory, InlineData(2, false), InlineData(3, true)]
    public void No_film_is_offered_before_the_third_ride(int ride, bool isOffered)
    {
        using var saddle = Won(150);
        CustomSaveManager.Instance.NumRunsCompleted = ride;
        AdvertisementHelper.AreAdvertisementsEnabled = true;
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is DoubleEmbersPopupView or RideEndView, 20);
        Assert.Equal(isOffered, FlowManager.Instance.CurrentView is DoubleEmbersPopupView);
    }

    [Fact]
    public void Time_runs_slowly_while_the_horse_leaves_and_then_as_before()
    {
        using var saddle = Won(30);
        saddle.Game.Until(() => Time.Scale == 0.25f, 0.3f);
        saddle.Game.Until(() => Time.Scale == 1, 10);
        double since = Time.Now;
        var payoff = Node.Everywhere<PayoffContext>().Single();
        saddle.Game.Until(() => payoff.CurrentState is not StoryModeSuccessPayoffBreakAwayState, 2);
        Assert.InRange(Time.Now - since, 0.45, 0.6);                                  // the flower has the sky to itself
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
        Assert.Equal(1, Time.Scale);
    }

    /// Nor does a horse set out again that has lost the hearts it was given.
    [Theory, InlineData(true), InlineData(false)]
    public void Who_looks_away_from_the_end_of_a_ride_is_not_counted_in_again(bool isWon)
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        ConfigurationManager.Instance.UpdateCustomFile("""{"InsertCoinsShowPopup": false}""");
        (FlowManager.Instance.LastActiveViewKey, FlowManager.Instance.LastUsedActionKey) = ("INSERT_COINS", "SUCCESS");
        saddle.Gallop(5);
        saddle.State.SetCurrentState(isWon ? ePlayerStateId.SUCCESSFULRUN_STATE : ePlayerStateId.FAILEDRUN_CHECK_STATE);
        saddle.Game.Until(() => PayoffController.IsInPayoff, 2);
        Headless.Focus(true);
        Headless.Focus(false);
        saddle.Game.Frame();
        Headless.Focus(true);
        saddle.Game.Frame();
        Assert.Equal((false, false), (PauseManager.Instance.IsPaused, saddle.Ride.m_GameScenePause.m_CountdownNumber.Node.Active));
    }

    [Fact]
    public void A_power_that_still_lasts_leaves_the_picture_with_the_other_signs()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        saddle.Gallop(5);
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(2);
        var coin = saddle.State.m_PowerupUI!.Node.All<MeshRenderer>(true).Single(it => it.Node.Name == "Coin");
        Assert.Equal(1, coin.SharedMaterial!.Color("_Color").A);
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        saddle.Game.Seconds(1);
        Assert.Equal(0, coin.SharedMaterial!.Color("_Color").A);
    }

    [Fact]
    public void Who_wins_in_a_jump_lands_and_rejoices_before_the_camera()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        saddle.Gallop(20);
        saddle.Rider.Jump();
        saddle.Game.Frame(3);
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        Assert.False(saddle.Rider.Behaviour!.IsRejoicing);
        saddle.Game.Until(() => saddle.Rider.Behaviour!.IsRejoicing, 4);
        Assert.False(saddle.Rider.IsAirborne);
        Assert.InRange((saddle.Rider.Node.Position - saddle.Ride.m_Camera.Node.Position).Length(), 2, 9);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
    }

    /// When it rears on the road, on its way home, and when it rears there.
    [Fact]
    public void The_winner_is_heard()
    {
        using var saddle = Won(30);
        var audio = Vorel.Audio.AudioManager.Instance;
        bool Speaks() => audio.SFXAudioSourceList.Exists(it => it.IsPlaying && it.Sound!.Name.StartsWith("Horse_Lily", StringComparison.Ordinal));
        saddle.Game.Until(Speaks, 3);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView && audio.LoopingSFXs.GetValueOrDefault("HomeGallop")?.LoopAudioSource is { IsPlaying: true }, 20);
        Assert.False(Speaks());
        saddle.Game.Until(Speaks, 5);
    }

    [Fact]
    public void The_winner_leaps_over_a_gap()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HARD_GREAT_CHASM")!];
        saddle.Reset(ride);
        static float Height(float ahead) => FrameUpdateVariables.GetPointOnLaneAheadOfCenter(ahead, 1, true).Y;
        saddle.Game.Until(() => Height(0) - Height(9) > 3, 30);
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        float start = saddle.Rider.Node.Position.Y, lowest = start;
        saddle.Game.Until(() =>
        {
            if (FlowManager.Instance.CurrentView is not GameSceneView) return true;
            if (Height(0) < start - 3) lowest = MathF.Min(lowest, saddle.Rider.Node.Position.Y);
            return false;
        }, 20);
        Assert.True(lowest > start - 1, $"it sank by {start - lowest}");
    }

    /// Right before a gap, or in a jump that is too short for it.
    [Theory, InlineData(0.5f, false), InlineData(2, false), InlineData(10, true)]
    public void Nobody_rejoices_in_a_pit(float before, bool jumps)
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HARD_GREAT_CHASM")!];
        saddle.Reset(ride);
        saddle.Gallop(17);
        static float Height(float ahead) => FrameUpdateVariables.GetPointOnLaneAheadOfCenter(ahead, 1, true).Y;
        saddle.Game.Until(() => Height(0) - Height(before) > 3, 30);
        float start = saddle.Rider.Node.Position.Y, lowest = start;
        if (jumps)
        {
            saddle.Rider.Jump();
            saddle.Game.Seconds(0.2f);
        }
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        bool wasGlad = false;
        saddle.Game.Until(() =>
        {
            if (FlowManager.Instance.CurrentView is not GameSceneView) return true;
            if (Height(0) < start - 3) lowest = MathF.Min(lowest, saddle.Rider.Node.Position.Y);
            wasGlad |= saddle.Rider.Behaviour!.IsRejoicing && !saddle.Rider.IsAirborne;
            return false;
        }, 20);
        Assert.True(wasGlad);
        Assert.True(lowest > start - 1, $"it sank by {start - lowest}");
    }

    /// Down a slope or a cliff, too, where nothing ahead is as high as the road behind.
    [Theory, InlineData("HILL_STEEP_SLIDE"), InlineData("HILL_BIG_LEAP")]
    public void Who_wins_above_lower_land_comes_down(string segment)
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment(segment)!];
        saddle.Reset(ride);
        saddle.Gallop(17);
        static float Height(float ahead) => FrameUpdateVariables.GetPointOnLaneAheadOfCenter(ahead, 1, true).Y;
        saddle.Game.Until(() => Height(0) - Height(3) < 0.5f && Height(0) - Height(12) > 4, 30);
        saddle.Rider.Jump();
        saddle.Game.Seconds(0.2f);
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
    }

    /// Who loses again and again soon wins; who wins again is soon asked for everything.
    [Fact]
    public void Each_lost_ride_makes_the_next_flower_more_modest()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        static RideDefinition Next() => RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT]);
        List<float> shares = [];
        foreach (eRideEnd end in (eRideEnd[])[eRideEnd.LOST, eRideEnd.LOST, eRideEnd.LEFT, eRideEnd.LOST, eRideEnd.WON, eRideEnd.WON])
        {
            saddle.State.Book.Close(end);
            shares.Add(MathF.Round((float)Next().PetalGoal / RideDefinition.GetPetalGoal(Flowers), 1));
            saddle.Reset(Next());
        }
        Assert.Equal([0.8f, 0.6f, 0.6f, 0.4f, 0.5f, 0.6f], shares);

        saddle.State.PetalsCollected = Next().PetalGoal - 1;                // called to supper
        saddle.State.Book.Close(eRideEnd.LEFT);
        Assert.Equal(0.4f, (float)Next().PetalGoal / RideDefinition.GetPetalGoal(Flowers), 0.01f);
    }

    /// Whoever never loses rides on as before.
    [Fact]
    public void A_lost_ride_makes_the_road_of_a_late_flower_gentler_for_a_while()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        foreach (var flower in CustomAchievementManager.Instance.GetAllAchievementsForCharacter(eCharacterId.LILY).Take(9)) flower.IsCompleted = true;
        List<int> stages = [];
        foreach (eRideEnd end in (eRideEnd[])[eRideEnd.WON, eRideEnd.LOST, eRideEnd.LOST, eRideEnd.WON, eRideEnd.WON])
        {
            saddle.State.Book.Close(end);
            stages.Add(SegmentSequencerManager.Instance.GetEncounterDifficultyIncrease(eCharacterId.LILY, 1));
            saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT]));
        }
        Assert.Equal([4, 2, 1, 1, 2], stages);
    }

    static int Flowers => CustomAchievementManager.Instance.GetNbRewardsEarned(eCharacterId.LILY);

    /// Its side view must not stay on: the next ride would miss its wind and its companions.
    [Fact]
    public void A_ride_won_beside_the_horse_leaves_the_next_one_as_it_should_be()
    {
        using var saddle = Saddle.In(eBiomeId.JUNGLE, seed: 4);
        FrameUpdateVariables.IsSideScrolling = true;
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.JUNGLE], false, false, false, false));
        Assert.False(FrameUpdateVariables.IsSideScrolling);
    }

    [Theory]
    [InlineData(false, 30, 100), InlineData(false, 0, 100), InlineData(true, 100, 145), InlineData(true, 244, 1), InlineData(true, 300, 100)]
    public void The_show_counts_up_to_what_the_purse_holds(bool isFirst, int embers, int bonus)
    {
        using var saddle = Won(embers, isFirst);
        Assert.Equal(10 + embers + bonus, EmberManager.Instance.CurrentEmbers);
        Assert.Equal(isFirst, PayoffController.IsFtuxPayoff);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
        var counter = ((RideEndView)FlowManager.Instance.CurrentView!).m_EmberUI.Node.Find<EmberUIPanel>()!;
        Assert.Equal(10, counter.TargetCount);
        Assert.False(PayoffController.IsRewardRevealed);
        int most = 0;
        saddle.Game.Until(() =>
        {
            if (counter.Exists) most = Math.Max(most, counter.TargetCount);
            return PayoffController.IsRewardRevealed;
        }, 40);
        Assert.Equal(10 + embers + bonus, most);
        Assert.Equal(most, EmberManager.Instance.CurrentEmbers);
    }

    /// The whole way, with nobody touching anything: ride, show, tree, flower, horses, where the flower is seen to open. Then grown-ups may be asked.
    [Theory]
    [InlineData(0), InlineData(11)]
    public void A_won_ride_ends_among_the_horses_with_one_flower_more(int before)
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        var flowers = CustomAchievementManager.Instance;
        for (int i = 0; i < before; i++) flowers.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false));
        saddle.Gallop(5);
        RateThisAppManager.Instance._platform = new GooglePlay { BaseProductPageUri = "https://shop.invalid" };
        RateThisAppManager.Instance.GameLoopsCompletedLifetime = 20;
        RateThisAppManager.Instance.TriggerPopup();
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        List<string> way = [];
        float seen = 0;
        saddle.Game.Until(() =>
        {
            if (FlowManager.Instance.CurrentView?.Key is { } key && way.LastOrDefault() != key) way.Add(key);
            if (FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }) seen += Time.Delta;
            return !PayoffController.IsInPayoff;
        }, 120);
        Assert.Equal(["GAME_SCENE", "RIDE_END", "TREETOP", "BUD_BLOOM", "TREETOP", "MAIN_MENU"], way);
        Assert.Equal(before + 1, flowers.GetNbRewardsEarned(eCharacterId.LILY));
        Assert.InRange(seen, 1.5f, 20);
        if (before == 0) saddle.Game.Until(() => FlowManager.Instance.CurrentView is Vorel.UI.Views.Dialogs.DialogPromptView, 10);
    }

    /// Only once the new flower was seen, and never one that the purse cannot pay.
    [Theory]
    [InlineData(3000), InlineData(0)]
    public void A_horse_still_to_win_shows_itself_after_every_fourth_ride(int purse)
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        EmberManager.Instance.SetTotalEmbers(purse);
        CustomSaveManager.Instance.CharacterUpsellCount = 3;
        saddle.Gallop(5);
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        saddle.Game.Until(() => !PayoffController.IsInPayoff && FlowManager.Instance.CurrentView is MainMenuView, 120);
        if (purse > 0) saddle.Game.Until(() => FlowManager.Instance.CurrentView is StoreView, 20);
        else saddle.Game.Seconds(8);
        Assert.Equal((purse > 0, purse > 0 ? 0 : 4), (FlowManager.Instance.CurrentView is StoreView, CustomSaveManager.Instance.CharacterUpsellCount));
        if (purse == 0) return;

        var own = CarouselItemManager.LastSelectedCharacter;
        saddle.Game.Seconds(2);
        saddle.Game.Press(Keys.Escape);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is MainMenuView, 20);
        saddle.Game.Until(() => CarouselItemManager.LastSelectedCharacter != own, 10);
        Assert.Equal(eCharacterId.LILY, CarouselItemManager.LastSelectedCharacter);
    }

    [Fact]
    public void Whoever_taps_all_the_time_arrives_sooner_and_is_paid_the_same()
    {
        using var saddle = Won(30);
        var ride = saddle.Ride;
        int purse = EmberManager.Instance.CurrentEmbers;
        var anywhere = WholeGame.At(-171, -184);
        saddle.Game.Until(() =>
        {
            saddle.Game.Tap(anywhere.X, anywhere.Y);
            return FlowManager.Instance.CurrentView is { } view && view != ride && !PayoffController.IsInPayoff;
        }, 60);
        Assert.Equal(purse, EmberManager.Instance.CurrentEmbers);
    }

    [Fact]
    public void The_flower_of_this_ride_opens_and_the_popup_closes_by_itself()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2, horse: eCharacterId.VIOLET);
        var flowers = CustomAchievementManager.Instance;
        for (int i = 0; i < 2; i++) flowers.FindNextIncompleteAchievement(eCharacterId.VIOLET)!.IsCompleted = true;
        var ride = RideDefinition.CreateRide(eCharacterId.VIOLET, new(eCharacterId.VIOLET), null, true, false, true, false);
        ride.Achievement!.IsCompleted = true;
        Owed.NoteFlower(eCharacterId.VIOLET);
        PayoffController.StartPayoff(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, ride, eBiomeId.DESERT, 0, 0, null, null, null, null,
            eStoryModeSuccessPayoffStateId.BUD_BLOOM_STATE);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is BudBloomView { Branch: not null }, 20);
        var bundles = ((BudBloomView)FlowManager.Instance.CurrentView!).Branch!.m_BundleTransforms;
        Assert.Equal([true, true, false], bundles.Take(3).Select(it => it.Active));
        saddle.Game.Until(() => bundles[2].Active && bundles[2].LocalScale.X >= 1, 20);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is not BudBloomView, 20);
    }

    sealed class Offers : IEventHandler
    {
        public List<string> Told { get; } = [];
        public void OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted)
        {
            if (parameters?.GetValueOrDefault("currency_given_qty") is { } embers) Told.Add($"{name} {embers}");
        }
    }

    [Fact]
    public void A_film_doubles_the_embers_once_and_the_way_goes_on()
    {
        using var saddle = Won(30);
        ConfigurationManager.Instance.UpdateCustomFile("""{"UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 1}""");
        AdvertisementHelper.AreAdvertisementsEnabled = true;
        int purse = EmberManager.Instance.CurrentEmbers;
        Offers offers = new();
        VorelTelemetry.AddEventHandler(offers);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is DoubleEmbersPopupView && !FlowManager.Instance.IsBusy, 20);
        var popup = (DoubleEmbersPopupView)FlowManager.Instance.CurrentView!;
        saddle.Game.Seconds(1);
        for (int i = 0; i < 3; i++) popup.m_WatchAdButton.OnButtonFire();
        saddle.Game.Seconds(2);
        for (int i = 0; i < 3; i++) AdvertisementHelper.AdRewardResult(AdRewardInfo.RewardResult.RewardSucces);
        popup.m_CloseButton.OnButtonFire();                               // does not wait for the show
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView && !FlowManager.Instance.IsBusy, 60);
        Assert.Equal(purse + 30, EmberManager.Instance.CurrentEmbers);
        Assert.Equal(60, PayoffController.EmbersCollected);
        Assert.Equal(["ShowRewardedAdButton 30", "TapRewardedAdButton 30", "TapRewardedAdCTA 30"], offers.Told);
    }

    /// A child touches all that is lovely: that hurries the show, but not past the first flowers on the great tree.
    [Theory]
    [InlineData(1, "TRANSITION_TO_CAROUSEL_STATE")]
    [InlineData(6, "LOAD_MAIN_MENU_STATE")]
    public void Taps_do_not_cut_off_what_is_seen_but_once(int before, string way)
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, 2);
        for (int i = 0; i < before; i++) CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY)!.IsCompleted = true;
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], true, false, true, false));
        saddle.Gallop(5);
        saddle.State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);
        HashSet<string> steps = [];
        float opened = 0;
        bool hasSign = false;
        var anywhere = WholeGame.At(-183, 116);
        saddle.Game.Until(() =>
        {
            if (Time.Frame % 10 == 0) saddle.Game.Tap(anywhere.X, anywhere.Y);
            hasSign |= Node.Named("SkipSign") is { ActiveInTree: true };
            if (Node.Everywhere<StoryModeSuccessPayoffContext>().FirstOrDefault()?.CurrentState is { } step) steps.Add(step.StateId);
            if (FlowManager.Instance.CurrentView is BudBloomView { State: ViewStateId.Opened }) opened += Time.Delta;
            return !PayoffController.IsInPayoff;
        }, 90);
        Assert.Contains(way, steps);
        Assert.Equal(before > 1, hasSign);
        Assert.True(opened > 2.5f);
        Assert.Empty(saddle.Game.Errors);
    }

    [Fact]
    public void Touching_the_horse_in_the_film_does_not_cost_the_reward()
    {
        using var saddle = Offered();
        ((DoubleEmbersPopupView)FlowManager.Instance.CurrentView!).m_WatchAdButton.OnButtonFire();
        MoreVorelVideoPopupView? film = null;
        saddle.Game.Until(() => (film = Node.Everywhere<MoreVorelVideoPopupView>().FirstOrDefault(it => it.Node.ActiveInTree)) != null, 20);
        saddle.Game.Seconds(1);
        film!.m_UIIcon.OnIconClicked();
        saddle.Game.Until(() => PayoffController.EmbersCollected == 60, 20);
    }

    [Fact]
    public void Who_does_not_answer_the_offer_gets_on_to_the_flower_all_the_same()
    {
        using var saddle = Offered();
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is RideEndView, 20);
        Assert.Equal(30, PayoffController.EmbersCollected);
    }

    [Fact]
    public void Who_says_no_is_not_asked_on()
    {
        using var saddle = Offered();
        saddle.Game.Seconds(1);
        Assert.True(VoiceoverManager.Instance.IsPlaying);
        ((DoubleEmbersPopupView)FlowManager.Instance.CurrentView!).m_CloseButton.OnButtonFire();
        saddle.Game.Frame(2);
        Assert.False(VoiceoverManager.Instance.IsPlaying);
    }

    [Fact]
    public void The_daily_present_is_given_once()
    {
        using var saddle = Saddle.First();
        EmberManager.Instance.SetTotalEmbers(0);
        int present = ConfigurationManager.Instance.GetIntValue(DailyBonusReward.NO_AD_REWARD_CONFIG_KEY, 0);
        FlowManager.Instance.TriggerAction("GO_TO_DAILY_BONUS");
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is DailyBonusPopupView && !FlowManager.Instance.IsBusy, 20);
        var popup = (DailyBonusPopupView)FlowManager.Instance.CurrentView!;
        DailyBonusReward box = Assert.Single(popup.CurrentLayout.RewardBoxes);
        for (int i = 0; i < 5; i++) box.m_RewardButton.OnButtonFire();
        Assert.Equal(present, EmberManager.Instance.CurrentEmbers);
        Assert.True(CustomSaveManager.Instance.NextDailyRewardTime > Time.Utc.AddHours(11));
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is not DailyBonusPopupView, 20);
        Assert.Equal(present, EmberManager.Instance.CurrentEmbers);
    }

    [Fact]
    public void An_open_flower_at_home_is_filmed_no_more()
    {
        using var saddle = Won(30);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is MainMenuView && IsFilmed(), 90);
        saddle.Game.Until(() => !IsFilmed(), 15);

        static bool IsFilmed() => Node.Everywhere<ProgressionVineRenderer>().Any(it => it.m_Camera is { Enabled: true });
    }
}
