using System.Diagnostics;
using Engine;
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
        saddle.Game.Until(() => FlowManager.Instance.CurrentView != ride && !PayoffController.IsInPayoff, 90);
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
    public void Portals_lead_on_and_nothing_grows()
    {
        using var saddle = Saddle.In(eBiomeId.DESERT, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile("{" + string.Join(",", eBiomeId.ALL.Select(biome => $"\"DistanceToCoverPerBiome_{biome.Value}\": 300")) + "}");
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
        int before = Round(), after = Round();
        output.WriteLine($"{before} things, a round of five biomes later {after}");
        Assert.Equal(5, seen.Count);
        Assert.InRange(after, 0, before * 1.15f);
    }

    /// What a damaged file or a server may say.
    [Theory]
    [InlineData("""{"MaxSpeed": 1e30, "StartSpeed": -5, "DistanceToCoverPerBiome_DESERT": 0}""")]
    [InlineData("""{"MaxSpeed": 0, "EnergyBasedPlayerSpeedCurves": {"EnergyThreshold_0": [["EndSpeedRatio:-3", "SpeedOfIncrease:0"]]}, "DistanceToCoverPerBiome_DESERT": -1}""")]
    [InlineData("""{"JumpUpwardsVelocityRange": ["x"], "LethalSlowdownRatios": [], "HillSlide_MaxSpeedMultiplier": -4, "PetalGoalProgression": [0]}""")]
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
}
