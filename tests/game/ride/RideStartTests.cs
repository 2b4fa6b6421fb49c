using Engine;
using Vorel.Achievements;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// What is presented before a ride, and then makes room for it.
public class RideStartTests
{
    [Fact]
    public void The_sign_of_a_hungry_horse_leaves_with_the_bars()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var sign = saddle.Ride.m_LowEnergy.m_HappinessMeter.Node;
        Assert.True(sign.Active);
        saddle.Game.Until(() => !sign.Active, 8);
    }

    [Fact]
    public void The_dark_bars_wait_for_the_white_to_go()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false));
        var cover = (VelMoraLoadingScreen)FlowManager.Instance.LoadingScreen!;
        Assert.True(cover.IsMelting);
        saddle.Game.Until(() => saddle.Ride.m_WideScreenBars.IsMovedIn, 5);
        Assert.False(cover.IsMelting);
    }

    /// From behind, the lower bar would cover its legs.
    [Fact]
    public void The_horse_stands_above_the_bar()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var bars = saddle.Ride.m_WideScreenBars;
        saddle.Game.Until(() => bars.Covered > 0.11f, 8);
        saddle.Game.Seconds(0.5f);
        Assert.InRange(saddle.Ride.m_Camera.PerspectiveCamera.ToViewport(saddle.Ride.Player.MovementAnchorPosition).Y, bars.Covered + 0.02f, 0.3f);
    }

    [Fact]
    public void A_burst_that_is_broken_off_takes_its_word_along()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        CharacterData happy = new(eCharacterId.LILY) { m_Appetite = 1 };
        happy.Initialize(eCharacterId.LILY);
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, happy, [eBiomeId.FLOWER_FIELDS], false, false, false, false));
        var burst = saddle.Ride.m_SpeedBurst;
        saddle.Game.Until(() => burst.CurrentState is SpeedBurstSonicBoomState, 20);
        Assert.True(burst.HappinessMeter.SpeedAnchor.ActiveInTree);
        burst.StopSequence();
        Assert.False(burst.HappinessMeter.SpeedAnchor.ActiveInTree);
        saddle.Gallop();
    }

    /// It shakes the dust out of its mane only after a fall, and not when it is first put on a road that slopes.
    [Fact]
    public void The_horse_gallops_off_from_the_first_step()
    {
        using var game = WholeGame.Start(options => options.Seed = 2);
        game.Until(() => FlowManager.Current?.CurrentView != null, 60);
        CustomSaveManager.Instance.HasCompletedNewFtux = true;
        FlowParameters ride = new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY)) };
        game.Until(() => FlowManager.Instance.CurrentView is GameSceneView || FlowManager.Instance.TriggerAction("GO_TO_GAME_SCENE", ride) && false, 60);
        var legs = ((GameSceneView)FlowManager.Instance.CurrentView!).Node.Find<PlayerController>()!.Behaviour!.Node.Find<Animator>()!;
        game.Until(() => FrameUpdateVariables.Speed > 1, 20);
        Assert.True(legs.Now().Is("Run"));
    }

    /// Another hour, another first piece of road, other weather than fine, and a horse that still grows faster after half a minute.
    [Fact]
    public void The_next_ride_differs_and_each_has_a_rise()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        HashSet<string> hours = [], starts = [], weathers = [];
        for (int i = 0; i < 3; i++)
        {
            saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false));
            Jockey.Mount(saddle.Ride);
            hours.Add(saddle.Ride.Weather.DayCycleRatio.ToString("0.0"));
            saddle.Game.Until(() => saddle.State.CurrentSegmentName.StartsWith("START_"), 20);
            starts.Add(saddle.State.CurrentSegmentName);
            float early = FrameUpdateVariables.MaxSpeed;
            saddle.Game.Seconds(20);
            weathers.Add(saddle.Ride.Weather.CurrentWeatherId.Value);
            Assert.True(FrameUpdateVariables.MaxSpeed > early + 1, "it has nothing to grow into");
            CustomSaveManager.Instance.NumRunsCompleted++;
        }
        Assert.Equal((3, 3), (hours.Count, starts.Count));
        Assert.Contains(weathers, it => it != "FINE");
    }

    [Fact]
    public void A_ride_left_in_a_special_moment_leaves_nothing_to_the_next()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop(5);
        saddle.State.SetCurrentState(ePlayerStateId.HILLSLIDE_ACCELERATION_STATE);
        saddle.Game.Seconds(1);
        FrameUpdateVariables.IsSideScrolling = true;                           // silences wind and companions
        Time.Slow(saddle.Rider, 0.4f);
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false));
        Assert.Equal((false, 1), (FrameUpdateVariables.IsSideScrolling, Time.Scale));
        saddle.Gallop(5);
        saddle.State.SetCurrentState(ePlayerStateId.HILLSLIDE_ACCELERATION_STATE);
        Assert.Equal(0, ((PlayerHillSlideState)saddle.State.CurrentState!).BeginRatio);
    }

    /// In the stable a ride is chosen first, and the horse armed after that; "again" is chosen before the ride that it ends has brought a new best.
    [Fact]
    public void The_goal_is_what_it_must_be_when_the_horse_sets_out()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        static RideDefinition Next(CharacterData horse) => RideDefinition.CreateRide(eCharacterId.LILY, horse, [eBiomeId.FLOWER_FIELDS]);
        var ride = Next(new(eCharacterId.LILY));
        int plain = ride.PetalGoal;
        ride.CharacterData.SetArmorSet(eCharacterId.LILY, eArmourId.eEnhancement.PETAL);
        saddle.Reset(ride);
        Assert.True(ride.PetalGoal > plain);
        Assert.Equal(Next(ride.CharacterData).PetalGoal, ride.PetalGoal);

        while (CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY) is { } flower) flower.IsCompleted = true;
        var again = Next(ride.CharacterData);
        saddle.State.PetalsCollected = 50;
        saddle.Reset(again);
        Assert.Equal((50, 50), (again.StartHighScore, again.PetalGoal));
    }

    [Fact]
    public void Gifts_come_at_length_once_and_later_all_together()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        Assert.InRange(Presented(eArmourId.eEnhancement.HEART), 3.3, 5);       // each heart has its moment
        Assert.InRange(Presented(eArmourId.eEnhancement.HEART), 1.2, 2.6);
        Assert.Equal(3, saddle.Ride.Node.All<PlayerHealthUIElement>(true).Count(it => it.m_HeartArmor is { Node.Active: true }));
        Assert.InRange(Presented(eArmourId.eEnhancement.EMBER), 2, 3.5);

        double Presented(eArmourId.eEnhancement gift)
        {
            CharacterData horse = new(eCharacterId.LILY);
            horse.SetArmorSet(eCharacterId.LILY, gift);
            saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, horse, [eBiomeId.FLOWER_FIELDS], false, false, false, false));
            saddle.Game.Until(() => saddle.Ride.m_RideIntro.CurrentState != null, 5);
            double passed = 0;
            saddle.Game.Until(() =>
            {
                passed += Time.Delta;
                return saddle.Ride.m_RideIntro.CurrentState == null;
            }, 20);
            return passed;
        }
    }

    /// The road stays empty only as long as armour is really presented.
    [Theory]
    [InlineData(0, 3), InlineData(0b1100, 2), InlineData(0b1111, 1)]
    public void Known_armour_is_presented_all_at_once(int known, int shows)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        CustomSaveManager.Instance.ArmourGiftsShown = known;
        Assert.Equal(shows, RideIntroContext.CountShows([eArmourId.eEnhancement.HEART, eArmourId.eEnhancement.EMBER,
            eArmourId.eEnhancement.HEART, eArmourId.eEnhancement.POWERUP]));
    }

    [Fact]
    public void What_is_presented_at_once_covers_nothing()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        CustomSaveManager.Instance.ArmourGiftsShown = 0b1111;
        CharacterData horse = new(eCharacterId.LILY);
        horse.Enhancements.AddRange([eArmourId.eEnhancement.PETAL, eArmourId.eEnhancement.HEART, eArmourId.eEnhancement.EMBER, eArmourId.eEnhancement.POWERUP]);
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, horse, [eBiomeId.FLOWER_FIELDS], false, false, false, false));
        saddle.Game.Until(() => saddle.Ride.m_RideIntro.CurrentState is RideIntroAllGiftsState, 10);
        saddle.Game.Seconds(1.4f);
        var shown = saddle.Ride.Node.All<RideIntroMultiplierText>().Select(it => it.m_MultiplerText!.Bounds)
            .Concat(saddle.Ride.Node.All<PlayerHealthUIElement>().Select(it => it.m_Socket!.Bounds)).ToArray();
        Assert.True(shown.Length >= 8);
        for (int i = 0; i < shown.Length; i++)
            Assert.DoesNotContain(shown[..i], it => it.Min.X < shown[i].Max.X && shown[i].Min.X < it.Max.X && it.Min.Y < shown[i].Max.Y && shown[i].Min.Y < it.Max.Y);
    }
}
