using System.Globalization;
using System.Numerics;
using Engine;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Patterns.GameEvents;
using Vorel.Pausing;

namespace Velmora.Tests.Game.World;

public class PortalTests
{
    [Theory]
    [InlineData("FINE", 0)]
    [InlineData("STORM", 0)]
    [InlineData("FINE", 0.7f)]                                            // from day into night
    public void The_flare_only_fades_after_a_portal(string weather, float startOfDay)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile(string.Create(CultureInfo.InvariantCulture,
            $$"""{"StartOfDay_FLOWER_FIELDS": {{startOfDay}}, "HoursOfRides": [0]}"""));
        fixture.Ride.m_Weather!.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency> { [weather] = new(new(1000, 1000), new()) });
        fixture.Ride.m_Weather.CycleWeather();
        AutoPlayer.AddTo(fixture.Ride);
        for (int portal = 0; portal < 3; portal++)                        // at another time of day each time
        {
            fixture.Game.Seconds(8 + portal * 14);
            GameEvents.Fire(CustomGameEvent.OnEndOfBiomeInitiated, this);
            fixture.Game.Seconds(portal % 2 * 2 + 0.5f);
            GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
            List<float> brightness = [MaxFlareBrightness()];
            for (int i = 0; i < 60; i++)
            {
                fixture.Game.Frame();
                brightness.Add(MaxFlareBrightness());
            }
            Assert.True(brightness[0] > 50 && brightness.Zip(brightness.Skip(1)).All(pair => pair.Second < pair.First + 0.5f),
                $"gate {portal}: {string.Join(' ', brightness.Select(it => $"{it:0}"))}");
        }
    }

    [Fact]
    public void The_weather_lasts_until_the_portal_is_near()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var weather = fixture.Ride.m_Weather!;
        WeatherFrequency endless = new(new(1000, 1000), new());
        weather.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency> { ["FINE"] = endless, ["MIST"] = endless });
        weather.CycleWeather();
        AutoPlayer.AddTo(fixture.Ride);
        fixture.Game.Until(() => weather.CurrentWeatherId == eWeatherId.MIST, 20);
        fixture.Game.Until(() => weather.CurrentWeatherId == eWeatherId.FINE, 40);
        float clearedAt = FrameUpdateVariables.CurrentDistanceTraveled;
        int biomeIndex = FrameUpdateVariables.CurrentBiomeIndex;
        fixture.Game.Until(() => FrameUpdateVariables.CurrentBiomeIndex > biomeIndex, 20);
        Assert.InRange(FrameUpdateVariables.CurrentDistanceTraveled - clearedAt, 60, 180);
    }

    [Theory]
    [InlineData(1)]                                                       // the old biome is gone, the next one is not there yet
    [InlineData(15)]
    public void A_pause_during_the_flare_shows_the_new_biome(int frames)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        var ride = fixture.Ride;
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        for (int i = 0; i < frames; i++) fixture.Game.Frame();
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => PauseManager.Instance.IsPaused, 2);
        Assert.True(ride.Biome != null && MaxFlareBrightness() < 1, $"light {MaxFlareBrightness()}, biome {ride.Biome}");
        Assert.False(ride.m_Weather!.IsDayTransitioning);                 // otherwise the old biome's sky would stay throughout the pause
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is PausePopupView, 2);
    }

    [Fact]
    public void The_pause_button_and_the_powerup_coin_turn_white_too()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        var button = fixture.Ride.m_GameScenePause.m_PauseButton.Node.Find<MeshRenderer>()!;
        var coin = fixture.Context.m_PowerupUI!.Node.FindAll<MeshRenderer>(true).Single(it => it.Node.Name == "Coin");
        Assert.Equal((1, 1), (button.SharedMaterial!.GetFloat("_ColoredRatio"), coin.SharedMaterial!.GetFloat("_ColoredRatio")));
    }

    /// The sun of one biome disappears in the next one, and rises again in a third.
    [Fact]
    public void The_flare_of_a_portal_does_not_return_with_the_sun()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.StartRide(RideDefinition.CreateRide(eCharacterId.MINT, new(eCharacterId.MINT), null, false, false, false, false));
        AutoPlayer.AddTo(fixture.Ride);
        for (int portal = 0; portal < 6; portal++)
        {
            fixture.Game.Seconds(1 + portal * 7 % 23 * 0.7f);
            GameEvents.Fire(CustomGameEvent.OnEndOfBiomeInitiated, this);
            fixture.Game.Seconds(2.5f);
            GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
            fixture.Game.Seconds(4);
            float brightness = Node.FindEverywhere<Flare>().Max(it => it.Brightness);             // including disabled ones
            Assert.True(brightness < 1, $"portal {portal}, {fixture.Ride.Biome?.Id.Value}, {fixture.Ride.m_Weather!.TimeOfDay}: {brightness:0}");
            fixture.Game.Seconds(3);
        }
    }

    [Fact]
    public void A_horse_that_falls_as_a_biome_ends_continues_in_the_next_one()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        var gap = (RespawnObstacle)fixture.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        fixture.Context.OnPathItemCollision(gap);
        Assert.True(fixture.Context.IsRespawning);
        fixture.Game.Seconds(3);
        float distance = FrameUpdateVariables.CenteredPosition.Z;
        fixture.Game.Seconds(1);
        Assert.True(FrameUpdateVariables.CenteredPosition.Z > distance + 5);
    }

    [Fact]
    public void A_jump_through_a_portal_on_a_hill_keeps_its_height_above_the_ground()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [TestSegments.Named("UP", "+1 +1 +1 +1")];
        fixture.StartRide(ride);
        fixture.Game.Until(() => FrameUpdateVariables.CenteredPosition.Y > 8, 40);
        fixture.Game.Press(Keys.Space);
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        int biomeIndex = FrameUpdateVariables.CurrentBiomeIndex;
        fixture.Game.Until(() => FrameUpdateVariables.CurrentBiomeIndex > biomeIndex, 2);
        fixture.Game.Frame(3);
        Assert.True(fixture.Rider.IsJumping);
        Assert.InRange(fixture.Rider.CurrentHeightAboveGround, 0, 3);
    }

    static float MaxFlareBrightness() =>
        Node.FindEverywhere<Flare>().Where(it => it.Enabled && it.Node.ActiveInTree).Select(it => it.Brightness).DefaultIfEmpty().Max();

    /// Such as those of a video that covers the ride: the moon over the road must not tint the horse in it.
    [Fact]
    public void Light_settings_changed_during_a_pause_are_kept()
    {
        using var fixture = RideFixture.In(eBiomeId.TUNDRA_FOREST);
        fixture.Gallop(5);
        fixture.Ride.m_Weather.BeginAt(0.7f);
        fixture.Game.Seconds(1);
        PauseManager.Instance.Pause();
        SceneEnvironment.SunDirection = Vector3.UnitY;
        fixture.Game.Frame(3);
        Assert.Equal(Vector3.UnitY, SceneEnvironment.SunDirection);
    }
}
