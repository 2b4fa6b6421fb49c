using System.Globalization;
using System.Numerics;
using Engine;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Patterns.GameEvents;
using Vorel.Pausing;

namespace Velmora.Tests.Game.World;

public class GateTests
{
    [Theory]
    [InlineData("FINE", 0)]
    [InlineData("STORM", 0)]
    [InlineData("FINE", 0.7f)]                                            // out of the day into the night
    public void From_gate_to_land_the_light_only_falls(string weather, float hour)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile(string.Create(CultureInfo.InvariantCulture, $$"""{"StartOfDay_FLOWER_FIELDS": {{hour}}, "HoursOfRides": [0]}"""));
        saddle.Ride.m_Weather!.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency> { [weather] = new(new(1000, 1000), new()) });
        saddle.Ride.m_Weather.CycleWeather();
        Jockey.Mount(saddle.Ride);
        for (int gate = 0; gate < 3; gate++)                              // at another hour each time
        {
            saddle.Game.Seconds(8 + gate * 14);
            GameEvents.Fire(CustomGameEvent.OnEndOfBiomeInitiated, this);
            saddle.Game.Seconds(gate % 2 * 2 + 0.5f);
            GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
            List<float> seen = [Light()];
            for (int i = 0; i < 60; i++)
            {
                saddle.Game.Frame();
                seen.Add(Light());
            }
            Assert.True(seen[0] > 50 && seen.Zip(seen.Skip(1)).All(pair => pair.Second < pair.First + 0.5f),
                $"gate {gate}: {string.Join(' ', seen.Select(it => $"{it:0}"))}");
        }
    }

    [Theory]
    [InlineData(1)]                                                       // one land is gone, the next one not yet there
    [InlineData(15)]
    public void A_pause_in_the_light_shows_the_new_land(int frames)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        var ride = saddle.Ride;
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        for (int i = 0; i < frames; i++) saddle.Game.Frame();
        saddle.Game.Press(Keys.Escape);
        saddle.Game.Until(() => PauseManager.Instance.IsPaused, 2);
        Assert.True(ride.Biome != null && Light() < 1, $"light {Light()}, land {ride.Biome}");
        Assert.False(ride.m_Weather!.IsDayTransitioning);                 // or the old land's sky would stay as long as the pause
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is PausePopupView, 2);
    }

    [Fact]
    public void The_light_washes_over_the_pause_button_and_the_coin_of_a_power_too()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        var button = saddle.Ride.m_GameScenePause.m_PauseButton.Node.Find<MeshRenderer>()!;
        var coin = saddle.State.m_PowerupUI!.Node.All<MeshRenderer>(true).Single(it => it.Node.Name == "Coin");
        Assert.Equal((1, 1), (button.SharedMaterial!.Number("_ColoredRatio"), coin.SharedMaterial!.Number("_ColoredRatio")));
    }

    /// The sun of one land is gone in the next one, and rises again in a third.
    [Fact]
    public void No_light_of_a_gate_comes_back_with_the_sun()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.MINT, new(eCharacterId.MINT), null, false, false, false, false));
        Jockey.Mount(saddle.Ride);
        for (int gate = 0; gate < 6; gate++)
        {
            saddle.Game.Seconds(1 + gate * 7 % 23 * 0.7f);
            GameEvents.Fire(CustomGameEvent.OnEndOfBiomeInitiated, this);
            saddle.Game.Seconds(2.5f);
            GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
            saddle.Game.Seconds(4);
            float left = Node.Everywhere<Flare>().Max(it => it.Brightness);                       // also of one that is switched off
            Assert.True(left < 1, $"gate {gate}, {saddle.Ride.Biome?.Id.Value}, {saddle.Ride.m_Weather!.TimeOfDay}: {left:0}");
            saddle.Game.Seconds(3);
        }
    }

    [Fact]
    public void Who_falls_as_the_land_goes_rides_on_in_the_next_one()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        var gap = (RespawnObstacle)saddle.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        saddle.State.OnPathItemCollision(gap);
        Assert.True(saddle.State.IsRespawning);
        saddle.Game.Seconds(3);
        float way = FrameUpdateVariables.CenteredPosition.Z;
        saddle.Game.Seconds(1);
        Assert.True(FrameUpdateVariables.CenteredPosition.Z > way + 5);
    }

    [Fact]
    public void Who_jumps_through_a_gate_on_a_hill_is_no_higher_above_the_new_land()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [Road.Named("UP", "+1 +1 +1 +1")];
        saddle.Reset(ride);
        saddle.Game.Until(() => FrameUpdateVariables.CenteredPosition.Y > 8, 40);
        saddle.Game.Press(Keys.Space);
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        int land = FrameUpdateVariables.CurrentBiomeIndex;
        saddle.Game.Until(() => FrameUpdateVariables.CurrentBiomeIndex > land, 2);
        saddle.Game.Frame(3);
        Assert.True(saddle.Rider.IsJumping);
        Assert.InRange(saddle.Rider.CurrentHeightAboveGround, 0, 3);
    }

    static float Light() => Node.Everywhere<Flare>().Where(it => it.Enabled && it.Node.ActiveInTree).Select(it => it.Brightness).DefaultIfEmpty().Max();

    /// A film that lies over the ride: a green horse is not blue because the moon shines on the road.
    [Fact]
    public void Who_borrows_the_light_during_a_pause_keeps_it()
    {
        using var saddle = Saddle.In(eBiomeId.TUNDRA_FOREST);
        saddle.Gallop(5);
        saddle.Ride.m_Weather.BeginAt(0.7f);
        saddle.Game.Seconds(1);
        PauseManager.Instance.Pause();
        Surroundings.Sun = Vector3.UnitY;
        saddle.Game.Frame(3);
        Assert.Equal(Vector3.UnitY, Surroundings.Sun);
    }
}
