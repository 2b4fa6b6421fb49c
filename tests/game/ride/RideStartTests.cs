using Engine;
using Vorel.Achievements;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// What is presented before a ride and then makes room for it.
public class RideStartTests
{
    [Fact]
    public void The_happiness_meter_disappears_with_the_letterbox_bars()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var meter = fixture.Ride.m_LowEnergy.m_HappinessMeter.Node;
        Assert.True(meter.Active);
        fixture.Game.Until(() => !meter.Active, 8);
    }

    [Fact]
    public void The_glow_of_the_happiness_meter_shows_how_hungry_the_horse_is()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        Assert.Equal([(true, false), (true, true), (false, true)], new[] { 0.15f, 0.5f, 0.9f }.Select(it =>
        {
            fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, HorseWith(it), [eBiomeId.FLOWER_FIELDS], false, false, false, false));
            Color glow = fixture.Ride.m_LowEnergy.m_HappinessMeter.m_RedOutline!.Material.Tint;
            return (glow.R > 0, glow.G > 0);
        }));
        fixture.Game.Until(() => fixture.Ride.m_LowEnergy.m_HappinessMeter.m_RedOutline!.Node.Get<Vorel.Sprites.VorelSprite>()!.Alpha < 0.4f, 8);     // it pulses
    }

    [Fact]
    public void The_letterbox_bars_wait_for_the_loading_screen()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false));
        var loadingScreen = (VelMoraLoadingScreen)FlowManager.Instance.LoadingScreen!;
        Assert.True(loadingScreen.IsFadingOut);
        fixture.Game.Until(() => fixture.Ride.m_WideScreenBars.IsMovedIn, 5);
        Assert.False(loadingScreen.IsFadingOut);
    }

    /// Seen from behind, its legs would be hidden by the lower letterbox bar.
    [Fact]
    public void The_letterbox_bar_does_not_hide_the_horse()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var bars = fixture.Ride.m_WideScreenBars;
        fixture.Game.Until(() => bars.CoveredHeightRatio > 0.11f, 8);
        fixture.Game.Seconds(0.5f);
        Assert.InRange(fixture.Ride.m_Camera.PerspectiveCamera.WorldToViewport(fixture.Ride.Player.MovementAnchorPosition).Y, bars.CoveredHeightRatio + 0.02f, 0.3f);
    }

    [Fact]
    public void An_interrupted_burst_hides_its_label()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var burst = StartWithBurst(fixture);
        fixture.Game.Until(() => burst.CurrentState is SpeedBurstSonicBoomState, 20);
        Assert.True(burst.HappinessMeter.SpeedAnchor.ActiveInTree);
        burst.StopSequence();
        Assert.False(burst.HappinessMeter.SpeedAnchor.ActiveInTree);
        fixture.Gallop();
    }

    [Fact]
    public void The_label_of_a_burst_explodes_into_sparks()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var meter = StartWithBurst(fixture).HappinessMeter;
        fixture.Game.Until(() => meter.m_ExplosionParticles is { Count: > 0 }, 20);
    }

    static SpeedBurstContext StartWithBurst(RideFixture fixture)
    {
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, HorseWith(1), [eBiomeId.FLOWER_FIELDS], false, false, false, false));
        return fixture.Ride.m_SpeedBurst;
    }

    static CharacterData HorseWith(float appetite)
    {
        CharacterData horse = new(eCharacterId.LILY) { m_Appetite = appetite };
        horse.Initialize(eCharacterId.LILY);
        return horse;
    }

    /// It shakes the dust out of its mane only after a fall, not when it is first placed on a sloping road.
    [Fact]
    public void The_horse_gallops_off_from_the_first_step()
    {
        using var game = WholeGame.Start(options => options.Seed = 2);
        game.Until(() => FlowManager.Current?.CurrentView != null, 60);
        CustomSaveManager.Instance.HasCompletedNewFtux = true;
        FlowParameters ride = new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY)) };
        game.Until(() => FlowManager.Instance.CurrentView is GameSceneView || FlowManager.Instance.TriggerAction("GO_TO_GAME_SCENE", ride) && false, 60);
        var animator = ((GameSceneView)FlowManager.Instance.CurrentView!).Node.Find<PlayerController>()!.Behaviour!.Node.Find<Animator>()!;
        game.Until(() => FrameUpdateVariables.Speed > 1, 20);
        Assert.True(animator.GetState().Is("Run"));
    }

    /// Another hour, another first road segment, weather other than fine, and a horse that is still getting faster after half a minute.
    [Fact]
    public void The_next_ride_differs_and_each_gets_faster()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        HashSet<string> hours = [], starts = [], weathers = [];
        for (int i = 0; i < 3; i++)
        {
            fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false));
            AutoPlayer.AddTo(fixture.Ride);
            hours.Add(fixture.Ride.Weather.DayCycleRatio.ToString("0.0"));
            fixture.Game.Until(() => fixture.Context.CurrentSegmentName.StartsWith("START_"), 20);
            starts.Add(fixture.Context.CurrentSegmentName);
            float initialMaxSpeed = FrameUpdateVariables.MaxSpeed;
            fixture.Game.Seconds(20);
            weathers.Add(fixture.Ride.Weather.CurrentWeatherId.Value);
            Assert.True(FrameUpdateVariables.MaxSpeed > initialMaxSpeed + 1, "it has nothing to grow into");
            CustomSaveManager.Instance.NumRunsCompleted++;
        }
        Assert.Equal((3, 3), (hours.Count, starts.Count));
        Assert.Contains(weathers, it => it != "FINE");
    }

    [Fact]
    public void A_ride_left_in_a_special_state_does_not_affect_the_next()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop(5);
        fixture.Context.SetCurrentState(ePlayerStateId.HILLSLIDE_ACCELERATION_STATE);
        fixture.Game.Seconds(1);
        FrameUpdateVariables.IsSideScrolling = true;                           // silences wind and companions
        Time.Slow(fixture.Rider, 0.4f);
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false));
        Assert.Equal((false, 1), (FrameUpdateVariables.IsSideScrolling, Time.Scale));
        fixture.Gallop(5);
        fixture.Context.SetCurrentState(ePlayerStateId.HILLSLIDE_ACCELERATION_STATE);
        Assert.Equal(0, ((PlayerHillSlideState)fixture.Context.CurrentState!).BeginRatio);
    }

    /// In the stable, a ride is created before the horse gets its armor. A restart is created before the ride that it ends has set a new record.
    [Fact]
    public void The_goal_is_computed_when_the_ride_starts()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        static RideDefinition Next(CharacterData horse) => RideDefinition.CreateRide(eCharacterId.LILY, horse, [eBiomeId.FLOWER_FIELDS]);
        var ride = Next(new(eCharacterId.LILY));
        int goalWithoutArmor = ride.PetalGoal;
        ride.CharacterData.SetArmorSet(eCharacterId.LILY, eArmourId.eEnhancement.PETAL);
        fixture.StartRide(ride);
        Assert.True(ride.PetalGoal > goalWithoutArmor);
        Assert.Equal(Next(ride.CharacterData).PetalGoal, ride.PetalGoal);

        while (CustomAchievementManager.Instance.FindNextIncompleteAchievement(eCharacterId.LILY) is { } achievement) achievement.IsCompleted = true;
        var again = Next(ride.CharacterData);
        fixture.Context.PetalsCollected = 50;
        fixture.StartRide(again);
        Assert.Equal((50, 50), (again.StartHighScore, again.PetalGoal));
    }

    [Fact]
    public void Enhancements_are_presented_one_by_one_only_the_first_time()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        Assert.InRange(MeasurePresentation(eArmourId.eEnhancement.HEART), 3.3, 5);  // each heart has its own moment
        Assert.InRange(MeasurePresentation(eArmourId.eEnhancement.HEART), 1.2, 2.6);
        Assert.Equal(3, fixture.Ride.Node.FindAll<PlayerHealthUIElement>(true).Count(it => it.m_HeartArmor is { Node.Active: true }));
        Assert.InRange(MeasurePresentation(eArmourId.eEnhancement.EMBER), 2, 3.5);

        double MeasurePresentation(eArmourId.eEnhancement enhancement)
        {
            CharacterData horse = new(eCharacterId.LILY);
            horse.SetArmorSet(eCharacterId.LILY, enhancement);
            fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, horse, [eBiomeId.FLOWER_FIELDS], false, false, false, false));
            fixture.Game.Until(() => fixture.Ride.m_RideIntro.CurrentState != null, 5);
            double elapsed = 0;
            fixture.Game.Until(() =>
            {
                elapsed += Time.Delta;
                return fixture.Ride.m_RideIntro.CurrentState == null;
            }, 20);
            return elapsed;
        }
    }

    /// The road stays empty only while armor is really being presented.
    [Theory]
    [InlineData(0, 3), InlineData(0b1100, 2), InlineData(0b1111, 1)]
    public void Known_enhancements_are_presented_together(int known, int presentations)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        CustomSaveManager.Instance.ArmourGiftsShown = known;
        Assert.Equal(presentations, RideIntroContext.CountPresentations([eArmourId.eEnhancement.HEART, eArmourId.eEnhancement.EMBER,
            eArmourId.eEnhancement.HEART, eArmourId.eEnhancement.POWERUP]));
    }

    [Fact]
    public void Meters_that_are_presented_together_are_complete_and_do_not_overlap()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        CustomSaveManager.Instance.ArmourGiftsShown = 0b1111;
        CharacterData horse = new(eCharacterId.LILY);
        horse.Enhancements.AddRange([eArmourId.eEnhancement.PETAL, eArmourId.eEnhancement.HEART, eArmourId.eEnhancement.EMBER, eArmourId.eEnhancement.POWERUP]);
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, horse, [eBiomeId.FLOWER_FIELDS], false, false, false, false));
        fixture.Game.Until(() => fixture.Ride.m_RideIntro.CurrentState is RideIntroAllEnhancementsState, 10);
        fixture.Game.Seconds(1.4f);
        Assert.Single(fixture.Ride.Node.FindAll<PlayerHealthUIElement>(), it => it.m_HeartArmor is { Node.Active: true, Alpha: > 0.9f });
        var shown = fixture.Ride.Node.FindAll<RideIntroMultiplierText>().Select(it => it.m_MultiplerText!.Bounds)
            .Concat(fixture.Ride.Node.FindAll<PlayerHealthUIElement>().Select(it => it.m_Socket!.Bounds)).ToArray();
        Assert.True(shown.Length >= 8);
        for (int i = 0; i < shown.Length; i++)
            Assert.DoesNotContain(shown[..i], it => it.Min.X < shown[i].Max.X && shown[i].Min.X < it.Max.X && it.Min.Y < shown[i].Max.Y && shown[i].Min.Y < it.Max.Y);
    }
}
