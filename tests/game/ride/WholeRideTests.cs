using System.Diagnostics;
using System.Numerics;
using System.Reflection;
using Engine;
using VelMora.Extensions;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Pausing;

namespace Velmora.Tests.Game;

public class JockeyTests(Xunit.Abstractions.ITestOutputHelper output)
{
    [Theory]
    [InlineData("EVERBLOOM_WOODS"), InlineData("FLOWER_FIELDS"), InlineData("TUNDRA_FOREST"), InlineData("DESERT"), InlineData("JUNGLE")]
    public void A_rider_who_sees_the_lanes_finishes_in_every_biome(string biome)
    {
        using var saddle = Saddle.In(biome, seed: 3);
        var ride = saddle.Ride;
        Jockey.Mount(ride);
        var clock = Stopwatch.StartNew();
        int frames = Time.Frame;
        saddle.Game.Until(() => PayoffController.IsInPayoff, 400);
        output.WriteLine($"{biome}: {Time.Now:0} s, {saddle.State.PetalsCollected} petals, {saddle.State.PlayerHealth} hearts, {(Time.Frame - frames) / clock.Elapsed.TotalSeconds:0} frames a second");
        Assert.Equal(PayoffController.ePayoffType.STORY_MODE_SUCCESS_PAYOFF, PayoffController.CurrentPayoffType);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is { } view && view != ride && !PayoffController.IsInPayoff, 90);
        Assert.Equal(1, CustomSaveManager.Instance.RunNumber);
    }

    [Fact]
    public void The_same_seed_is_the_same_ride()
    {
        Assert.Equal(Track(5), Track(5));
        Assert.NotEqual(Track(5), Track(6));

        static List<string> Track(int seed)
        {
            using var saddle = Saddle.First(seed);
            Jockey.Mount(saddle.Ride);
            List<string> places = [];
            for (int i = 0; i < 25; i++)
            {
                saddle.Game.Seconds(1);
                places.Add($"{saddle.Rider.MovementAnchorPosition} {saddle.State.PetalsCollected} {saddle.State.PlayerHealth}");
            }
            return places;
        }
    }

    [Fact]
    public void A_star_stands_on_the_road_before_the_horse_is_there()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT);
        saddle.Gallop();
        var star = saddle.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("StarRock")!;
        Vector3 place = FrameUpdateVariables.GetPointOnPath(90, 0.1f);
        star.Reposition(place, FrameUpdateVariables.GetPointOnPath(91, 0.1f) - place);                // the road may rise there
        saddle.Game.Until(() => star.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z < 60, 20);
        var mark = star.Node.FindTransform("Target")!;
        var road = Node.Everywhere<PathMeshGenerator>().First(it => it.Node.ActiveInTree).Node;
        Matrix4x4.Invert(mark.ToWorldMatrix, out var toMark);
        float Highest(Node it) => it.Get<MeshRenderer>()!.Mesh!.Points.Select(point => Vector3.Transform(point, it.ToWorldMatrix * toMark))
            .Where(point => MathF.Abs(point.Z) < 2 && MathF.Abs(point.X) < 3).Max(point => point.Y);
        Assert.InRange(Highest(mark) - Highest(road), 0.01f, 0.2f);                 // its place is marked, and not beneath the road
        saddle.Game.Until(() => star.IsColliderEnabled, 20);
        Assert.InRange((star.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z) / FrameUpdateVariables.Speed, 0.6f, 2);
    }

    [Fact]
    public void Portals_lead_on_and_nothing_grows()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile("{"
            + string.Join(",", eBiomeId.ALL.Select(biome => $"\"DistanceToCoverPerBiome_{biome.Value}\": 300")) + "}");
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), eBiomeId.ALL, false, false, false, false));
        Jockey.Mount(saddle.Ride);
        HashSet<string> seen = [];
        int Round()
        {
            int first = saddle.Ride.ZeroIndexedNbBiomesEncountered;
            saddle.Game.Until(() =>
            {
                seen.Add(FrameUpdateVariables.CurrentBiomeId.Value);
                return saddle.Ride.ZeroIndexedNbBiomesEncountered >= first + 5;
            }, 600);
            saddle.Game.Seconds(20);
            return saddle.Ride.Node.All<Node>(true).Length;
        }
        Round();                                                                        // the road lays in its stock
        int before = Round(), after = Round();
        output.WriteLine($"{before} things, a round of five biomes later {after}");
        Assert.Equal(5, seen.Count);
        Assert.InRange(after, 0, before * 1.15f);
        var listeners = (Delegate)typeof(FrameUpdateVariables).GetField(nameof(FrameUpdateVariables.OnMovementUpdated), BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null)!;
        Assert.All(listeners.GetInvocationList(), it => Assert.True(it.Target is not EngineObject { Exists: false }, $"{it.Target} is gone and still listens"));
    }

    /// What a damaged file or a server may say.
    [Theory]
    [InlineData("""{"MaxSpeed": 1e30, "StartSpeed": -5, "DistanceToCoverPerBiome_DESERT": 0}""")]
    [InlineData("""{"MaxSpeed": 0, "EnergyBasedPlayerSpeedCurves": {"EnergyThreshold_0": [["EndSpeedRatio:-3", "SpeedOfIncrease:0"]]}, "DistanceToCoverPerBiome_DESERT": -1}""")]
    [InlineData("""{"JumpUpwardsVelocityRange": ["x"], "LethalSlowdownRatios": [], "HillSlide_MaxSpeedMultiplier": -4, "PetalGoalProgression": [0]}""")]
    [InlineData("""{"DistanceToCoverPerBiome_DESERT": 1e30, "DynamicSegmentPercentage": -9, "SideScrollingEligibleBiomes": ["DESERT", 7, null, "MOON"], "SideScrollingEligibleBiomeFrequency": -1, "TimeOfDayThresholds": [9, "x", -1, 2]}""")]
    [InlineData("""{"MaxVisiblePowerupItems": 1e9, "MaxPowerupItemSpawnProbability": 1e9, "PetalClusterValues_PETAL_INDIVIDUAL": -5, "EmberClusterValues_EMBER": -2147483648, "EmberEnhancementMultipliers": ["NaN"], "PowerupEnhancementDurations": [1e30], "ExtraGuardianFrequency": -3}""")]
    public void Absurd_numbers_do_not_stop_the_ride(string settings)
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile(settings);
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], false, false, false, false));
        Jockey.Mount(saddle.Ride);
        float start = FrameUpdateVariables.CurrentDistanceTraveled;
        saddle.Game.Seconds(40);
        Assert.True(FrameUpdateVariables.CurrentDistanceTraveled > start + 10);
    }

    [Fact]
    public void A_land_that_is_missing_is_left_out()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile("""{"DistanceToCoverPerBiome_DESERT": 300, "DistanceToCoverPerBiome_TUNDRA_FOREST": 300}""");
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT, eBiomeId.JUNGLE, eBiomeId.TUNDRA_FOREST],
            false, false, false, false));
        saddle.Ride.m_BiomeLoader!.AssetPaths!.Remove("Jungle");
        Jockey.Mount(saddle.Ride);
        saddle.Game.Until(() => FrameUpdateVariables.CurrentBiomeId == eBiomeId.TUNDRA_FOREST, 120);
        saddle.Gallop(5);
        Assert.Single(saddle.Game.Errors, error => error.Contains("JUNGLE"));
    }

    [Fact]
    public void Without_any_segments_the_road_is_bare_but_goes_on()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, hasPayoff: false);
        SegmentManager.Instance.m_Segments.Clear();
        ConfigurationManager.Instance.UpdateCustomFile("""{"DistanceToCoverPerBiome_DESERT": 600}""");
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT, eBiomeId.JUNGLE], false, false, false, false));
        saddle.Game.Until(() => FrameUpdateVariables.CurrentBiomeId == eBiomeId.JUNGLE, 120);
        saddle.Gallop(5);
        Assert.Single(saddle.Game.Errors, error => error.Contains("DESERT"));             // not one for every row
        Assert.InRange(saddle.Game.Errors.Count, 1, 2);
    }

    /// Meters shown, the burst, the gallop, a fall, a portal, the breakaway, the horse's show, the tree.
    [Fact]
    public void Losing_the_window_at_any_step_of_a_ride_does_not_stop_it()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, seed: 2);
        ConfigurationManager.Instance.UpdateCustomFile("""{"DistanceToCoverPerBiome_DESERT": 400}""");
        CharacterData horse = new(eCharacterId.LILY) { m_Appetite = 1, m_HeadArmour = new(eArmourId.eEnhancement.HEART, true),
            m_BodyArmour = new(eArmourId.eEnhancement.EMBER, true) };
        horse.Initialize(eCharacterId.LILY);
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, horse, [eBiomeId.DESERT, eBiomeId.JUNGLE], true, false, true, false));
        GameSceneView ride = saddle.Ride;
        Jockey.Mount(ride);
        int rides = CustomSaveManager.Instance.RunNumber, turn = 0;

        void Disturb(Func<bool> until)
        {
            for (int end = turn + 150; !until(); turn++)
            {
                Assert.True(turn < end, $"stuck in {FlowManager.Instance.CurrentView?.Key} after {turn} turns");
                saddle.Game.Seconds(0.2f + turn % 7 * 0.23f);
                Leave();
                saddle.Game.Seconds(turn % 3);                           // also out of the countdown
                Leave();
                saddle.Game.Seconds(3.1f);
            }
        }
        void Leave()
        {
            Headless.Focus(false);
            saddle.Game.Frame(2);
            Headless.Focus(true);
        }

        Disturb(() => FrameUpdateVariables.Speed > 20);
        int hearts = saddle.State.PlayerHealth + saddle.State.ExtraHealth;
        var gap = (RespawnObstacle)ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        saddle.Game.Seconds(1.5f);
        saddle.State.OnPathItemCollision(gap);
        Disturb(() => !saddle.State.IsRespawning);
        Assert.InRange(saddle.State.PlayerHealth + saddle.State.ExtraHealth, hearts - 1, hearts);
        Disturb(() => FrameUpdateVariables.CurrentBiomeId == eBiomeId.JUNGLE && FrameUpdateVariables.Speed > 15);
        saddle.State.PetalsCollected = saddle.State.PetalUI.PetalGoal - 1;
        Disturb(() => PayoffController.IsInPayoff);
        Disturb(() => !PayoffController.IsInPayoff && FlowManager.Instance.CurrentView is { } view && view != ride);
        Assert.Equal(rides + 1, CustomSaveManager.Instance.RunNumber);
        Assert.Equal(1, Time.Scale);
        Assert.False(PauseManager.Instance.IsPaused);
    }

    /// Only who has bought hearts sets out anew, on a free road.
    [Fact]
    public void After_a_pause_the_horse_gallops_on()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, hasPayoff: false);
        saddle.Gallop();
        saddle.Game.Until(() => saddle.State.CurrentState!.StateId != ePlayerStateId.ACCELERATION_STATE, 40);
        string step = saddle.State.CurrentState!.StateId;
        var pause = saddle.Ride.m_GameScenePause;
        for (int i = 0; i < 2; i++)
        {
            pause.OnPause();
            Assert.False(pause.m_CountdownNumber.Node.Active);             // also when somebody pauses while it counts
            saddle.Game.Seconds(1);
            pause.OnResume();
            saddle.Game.Seconds(1);
        }
        saddle.Game.Until(() => !PauseManager.Instance.IsPaused, 5);
        Assert.Equal(step, saddle.State.CurrentState!.StateId);
    }

    [Fact]
    public void Leaving_the_window_at_any_moment_only_pauses()
    {
        using var saddle = Saddle.In(eBiomeId.EVERBLOOM_WOODS, hasPayoff: false);
        Jockey.Mount(saddle.Ride);
        for (int i = 0; i < 12; i++)
        {
            saddle.Game.Seconds(0.7f * i);
            var pause = saddle.Ride.m_GameScenePause;
            pause.OnPause();
            float there = FrameUpdateVariables.CurrentDistanceTraveled;
            saddle.Game.Seconds(1);
            Assert.Equal(there, FrameUpdateVariables.CurrentDistanceTraveled);
            pause.OnResume();
            saddle.Game.Seconds(3.2f);
            Assert.False(PauseManager.Instance.IsPaused);
        }
        saddle.Gallop(5);
    }

    [Fact]
    public void After_a_pause_the_hooves_are_on_the_beat_again()
    {
        using var saddle = Saddle.In(eBiomeId.EVERBLOOM_WOODS, hasPayoff: false);
        var audio = Vorel.Audio.AudioManager.Instance;
        saddle.Gallop();
        saddle.Ride.m_GameScenePause.OnPause();
        saddle.Game.Seconds(1.3f);
        saddle.Ride.m_GameScenePause.OnResume();
        saddle.Game.Seconds(2.9f);
        Source? hooves = null;
        saddle.Game.Until(() => (hooves = audio.LoopingSFXs.GetValueOrDefault("GallopEVERBLOOM_WOODS")?.LoopAudioSource) is { IsPlaying: true }, 4);
        Assert.InRange(Math.Abs(Math.IEEERemainder(hooves!.Position - audio.PlayingMusicAudioSource!.Position, 0.525)), 0, 0.01);
    }

    [Fact]
    public void A_story_is_told_among_petals_before_the_first_obstacle()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        saddle.Game.Until(() => saddle.State.PetalsCollected > 0, 8);
        saddle.Game.Seconds(2);
        Assert.Equal(5, saddle.State.PlayerHealth);
    }
}
