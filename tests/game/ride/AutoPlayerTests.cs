using System.Diagnostics;
using System.Numerics;
using System.Reflection;
using Engine;
using VelMora.Extensions;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Pausing;

namespace Velmora.Tests.Game;

public class AutoPlayerTests(Xunit.Abstractions.ITestOutputHelper output)
{
    [Theory]
    [InlineData("EVERBLOOM_WOODS"), InlineData("FLOWER_FIELDS"), InlineData("TUNDRA_FOREST"), InlineData("DESERT"), InlineData("JUNGLE")]
    public void The_auto_player_finishes_in_every_biome(string biome)
    {
        using var fixture = RideFixture.In(biome, seed: 3);
        var ride = fixture.Ride;
        AutoPlayer.AddTo(ride);
        var clock = Stopwatch.StartNew();
        int frames = Time.Frame;
        fixture.Game.Until(() => PayoffController.IsInPayoff, 400);
        output.WriteLine($"{biome}: {Time.Now:0} s, {fixture.Context.PetalsCollected} petals, {fixture.Context.PlayerHealth} hearts, {(Time.Frame - frames) / clock.Elapsed.TotalSeconds:0} frames a second");
        Assert.Equal(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, PayoffController.CurrentPayoffType);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is { } view && view != ride && !PayoffController.IsInPayoff, 90);
        Assert.Equal(1, CustomSaveManager.Instance.RunNumber);
    }

    [Fact]
    public void The_same_seed_gives_the_same_ride()
    {
        Assert.Equal(Record(5), Record(5));
        Assert.NotEqual(Record(5), Record(6));

        static List<string> Record(int seed)
        {
            using var fixture = RideFixture.First(seed);
            AutoPlayer.AddTo(fixture.Ride);
            List<string> states = [];
            for (int i = 0; i < 25; i++)
            {
                fixture.Game.Seconds(1);
                states.Add($"{fixture.Rider.MovementAnchorPosition} {fixture.Context.PetalsCollected} {fixture.Context.PlayerHealth}");
            }
            return states;
        }
    }

    [Fact]
    public void A_falling_star_lands_before_the_horse_arrives()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT);
        fixture.Gallop();
        var star = fixture.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("StarRock")!;
        Vector3 position = FrameUpdateVariables.GetPointOnPath(90, 0.1f);
        star.Reposition(position, FrameUpdateVariables.GetPointOnPath(91, 0.1f) - position);          // the road may slope there
        fixture.Game.Until(() => star.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z < 60, 20);
        var mark = star.Node.FindTransform("Target")!;
        var road = Node.FindEverywhere<PathMeshGenerator>().First(it => it.Node.ActiveInTree).Node;
        Matrix4x4.Invert(mark.ToWorldMatrix, out var toMark);
        float Highest(Node it) => it.Get<MeshRenderer>()!.Mesh!.Positions.Select(point => Vector3.Transform(point, it.ToWorldMatrix * toMark))
            .Where(point => MathF.Abs(point.Z) < 2 && MathF.Abs(point.X) < 3).Max(point => point.Y);
        Assert.InRange(Highest(mark) - Highest(road), 0.01f, 0.2f);                 // the place is marked, and the mark is not beneath the road
        fixture.Game.Until(() => star.IsColliderEnabled, 20);
        Assert.InRange((star.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z) / FrameUpdateVariables.Speed, 0.6f, 2);
    }

    [Fact]
    public void Portals_lead_to_the_next_biome_and_nodes_do_not_accumulate()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile("{"
            + string.Join(",", eBiomeId.ALL.Select(biome => $"\"DistanceToCoverPerBiome_{biome.Value}\": 300")) + "}");
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), eBiomeId.ALL, false, false, false, false));
        AutoPlayer.AddTo(fixture.Ride);
        HashSet<string> biomes = [];
        int Round()
        {
            int first = fixture.Ride.ZeroIndexedNbBiomesEncountered;
            fixture.Game.Until(() =>
            {
                biomes.Add(FrameUpdateVariables.CurrentBiomeId.Value);
                return fixture.Ride.ZeroIndexedNbBiomesEncountered >= first + 5;
            }, 600);
            fixture.Game.Seconds(20);
            return fixture.Ride.Node.FindAll<Node>(true).Length;
        }
        for (int i = 0; i < 4; i++) Round();                                            // the road fills its pools
        int before = Round(), after = Round();
        output.WriteLine($"{before} things, a round of five biomes later {after}");
        Assert.Equal(5, biomes.Count);
        Assert.InRange(after, 0, before * 1.15f);
        var listeners = (Delegate)typeof(FrameUpdateVariables).GetField(nameof(FrameUpdateVariables.OnMovementUpdated), BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null)!;
        Assert.All(listeners.GetInvocationList(), it => Assert.True(it.Target is not EngineObject { Exists: false }, $"{it.Target} is gone and still listens"));
    }

    /// Values that a damaged file or a server may contain.
    [Theory]
    [InlineData("""{"MaxSpeed": 1e30, "StartSpeed": -5, "DistanceToCoverPerBiome_DESERT": 0}""")]
    [InlineData("""{"MaxSpeed": 0, "EnergyBasedPlayerSpeedCurves": {"EnergyThreshold_0": [["EndSpeedRatio:-3", "SpeedOfIncrease:0"]]}, "DistanceToCoverPerBiome_DESERT": -1}""")]
    [InlineData("""{"JumpUpwardsVelocityRange": ["x"], "LethalSlowdownRatios": [], "HillSlide_MaxSpeedMultiplier": -4, "PetalGoalProgression": [0]}""")]
    [InlineData("""{"DistanceToCoverPerBiome_DESERT": 1e30, "DynamicSegmentPercentage": -9, "SideScrollingEligibleBiomes": ["DESERT", 7, null, "MOON"], "SideScrollingEligibleBiomeFrequency": -1, "TimeOfDayThresholds": [9, "x", -1, 2]}""")]
    [InlineData("""{"MaxVisiblePowerupItems": 1e9, "MaxPowerupItemSpawnProbability": 1e9, "PetalClusterValues_PETAL_INDIVIDUAL": -5, "EmberClusterValues_EMBER": -2147483648, "EmberEnhancementMultipliers": ["NaN"], "PowerupEnhancementDurations": [1e30], "ExtraGuardianFrequency": -3}""")]
    public void Absurd_settings_do_not_stop_the_ride(string settings)
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile(settings);
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], false, false, false, false));
        AutoPlayer.AddTo(fixture.Ride);
        float start = FrameUpdateVariables.CurrentDistanceTraveled;
        fixture.Game.Seconds(40);
        Assert.True(FrameUpdateVariables.CurrentDistanceTraveled > start + 10);
    }

    [Fact]
    public void A_missing_biome_is_skipped()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile("""{"DistanceToCoverPerBiome_DESERT": 300, "DistanceToCoverPerBiome_TUNDRA_FOREST": 300}""");
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT, eBiomeId.JUNGLE, eBiomeId.TUNDRA_FOREST],
            false, false, false, false));
        fixture.Ride.m_BiomeLoader!.AssetPaths!.Remove("Jungle");
        AutoPlayer.AddTo(fixture.Ride);
        fixture.Game.Until(() => FrameUpdateVariables.CurrentBiomeId == eBiomeId.TUNDRA_FOREST, 120);
        fixture.Gallop(5);
        Assert.Single(fixture.Game.Errors, error => error.Contains("JUNGLE"));
    }

    [Fact]
    public void Without_any_segments_the_road_is_bare_but_goes_on()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, hasPayoff: false);
        SegmentManager.Instance.m_Segments.Clear();
        ConfigurationManager.Instance.UpdateCustomFile("""{"DistanceToCoverPerBiome_DESERT": 600}""");
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT, eBiomeId.JUNGLE], false, false, false, false));
        fixture.Game.Until(() => FrameUpdateVariables.CurrentBiomeId == eBiomeId.JUNGLE, 120);
        fixture.Gallop(5);
        Assert.Single(fixture.Game.Errors, error => error.Contains("DESERT"));            // one for the whole biome, not for every row
        Assert.InRange(fixture.Game.Errors.Count, 1, 2);
    }

    /// Each step of a ride: presented meters, the burst, the gallop, a fall, a portal, the breakaway, the horse's show, the tree.
    [Fact]
    public void Losing_the_focus_at_any_step_of_a_ride_does_not_stop_it()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, seed: 2);
        ConfigurationManager.Instance.UpdateCustomFile("""{"DistanceToCoverPerBiome_DESERT": 400}""");
        CharacterData horse = new(eCharacterId.LILY) { m_Appetite = 1, m_HeadArmour = new(eArmourId.eEnhancement.HEART, true),
            m_BodyArmour = new(eArmourId.eEnhancement.EMBER, true) };
        horse.Initialize(eCharacterId.LILY);
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, horse, [eBiomeId.DESERT, eBiomeId.JUNGLE], true, false, true, false));
        GameSceneView ride = fixture.Ride;
        AutoPlayer.AddTo(ride);
        int rides = CustomSaveManager.Instance.RunNumber, turn = 0;

        void Disturb(Func<bool> until)
        {
            for (int end = turn + 150; !until(); turn++)
            {
                Assert.True(turn < end, $"stuck in {FlowManager.Instance.CurrentView?.Key} after {turn} turns");
                fixture.Game.Seconds(0.2f + turn % 7 * 0.23f);
                LoseFocus();
                fixture.Game.Seconds(turn % 3);                          // also during the countdown
                LoseFocus();
                fixture.Game.Seconds(3.1f);
            }
        }
        void LoseFocus()
        {
            Headless.Focus(false);
            fixture.Game.Frame(2);
            Headless.Focus(true);
        }

        Disturb(() => FrameUpdateVariables.Speed > 20);
        int hearts = fixture.Context.PlayerHealth + fixture.Context.ExtraHealth;
        var gap = (RespawnObstacle)ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        fixture.Game.Seconds(1.5f);
        fixture.Context.OnPathItemCollision(gap);
        Disturb(() => !fixture.Context.IsRespawning);
        Assert.InRange(fixture.Context.PlayerHealth + fixture.Context.ExtraHealth, hearts - 1, hearts);
        Disturb(() => FrameUpdateVariables.CurrentBiomeId == eBiomeId.JUNGLE && FrameUpdateVariables.Speed > 15);
        fixture.Context.PetalsCollected = fixture.Context.PetalUI.PetalGoal - 1;
        Disturb(() => PayoffController.IsInPayoff);
        Disturb(() => !PayoffController.IsInPayoff && FlowManager.Instance.CurrentView is { } view && view != ride);
        Assert.Equal(rides + 1, CustomSaveManager.Instance.RunNumber);
        Assert.Equal(1, Time.Scale);
        Assert.False(PauseManager.Instance.IsPaused);
    }

    /// A horse sets out anew, on a cleared road, only after buying hearts.
    [Fact]
    public void After_a_pause_the_horse_gallops_on()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, hasPayoff: false);
        fixture.Gallop();
        fixture.Game.Until(() => fixture.Context.CurrentState!.StateId != ePlayerStateId.ACCELERATION_STATE, 40);
        string stateId = fixture.Context.CurrentState!.StateId;
        var pause = fixture.Ride.m_GameScenePause;
        for (int i = 0; i < 2; i++)
        {
            pause.OnPause();
            Assert.False(pause.m_CountdownNumber.Node.Active);             // also when pausing during the countdown
            fixture.Game.Seconds(1);
            pause.OnResume();
            fixture.Game.Seconds(1);
        }
        fixture.Game.Until(() => !PauseManager.Instance.IsPaused, 5);
        Assert.Equal(stateId, fixture.Context.CurrentState!.StateId);
    }

    [Fact]
    public void A_pause_at_any_time_stops_the_ride_until_it_resumes()
    {
        using var fixture = RideFixture.In(eBiomeId.EVERBLOOM_WOODS, hasPayoff: false);
        AutoPlayer.AddTo(fixture.Ride);
        for (int i = 0; i < 12; i++)
        {
            fixture.Game.Seconds(0.7f * i);
            var pause = fixture.Ride.m_GameScenePause;
            pause.OnPause();
            float distance = FrameUpdateVariables.CurrentDistanceTraveled;
            fixture.Game.Seconds(1);
            Assert.Equal(distance, FrameUpdateVariables.CurrentDistanceTraveled);
            pause.OnResume();
            fixture.Game.Seconds(3.2f);
            Assert.False(PauseManager.Instance.IsPaused);
        }
        fixture.Gallop(5);
    }

    [Fact]
    public void After_a_pause_the_hooves_return_to_the_beat()
    {
        using var fixture = RideFixture.In(eBiomeId.EVERBLOOM_WOODS, hasPayoff: false);
        var audio = Vorel.Audio.AudioManager.Instance;
        fixture.Gallop();
        fixture.Ride.m_GameScenePause.OnPause();
        fixture.Game.Seconds(1.3f);
        fixture.Ride.m_GameScenePause.OnResume();
        fixture.Game.Seconds(2.9f);
        SoundSource? hooves = null;
        fixture.Game.Until(() => (hooves = audio.LoopingSFXs.GetValueOrDefault("GallopEVERBLOOM_WOODS")?.LoopAudioSource) is { IsPlaying: true }, 4);
        Assert.InRange(Math.Abs(Math.IEEERemainder(hooves!.Position - audio.PlayingMusicAudioSource!.Position, 0.525)), 0, 0.01);
    }

    [Fact]
    public void Petals_come_before_the_first_obstacle()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        fixture.Game.Until(() => fixture.Context.PetalsCollected > 0, 8);
        fixture.Game.Seconds(2);
        Assert.Equal(5, fixture.Context.PlayerHealth);
    }
}
