using Engine;
using Vorel.Audio;
using Vorel.Extensions;
using Vorel.ResourceLoader;
using static Velmora.DayCycleController;

namespace Velmora.Tests.Game.World;

public class WeatherTests
{
    /// Provides fine weather and rain only, with the same sky for all.
    sealed class WeatherStage : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddScene("Empty", () => { });
            foreach (string weather in (string[])["FINE", "RAIN"])
            {
                registry.AddTemplate(weather, () => Weather(weather));
                foreach (var timeOfDay in Enum.GetValues<eTimeOfDay>())
                    registry.AddTemplate(string.Format(WeatherController.SKY_LOADING_KEY_FORMAT,
                        weather.EnumToAssetName(), timeOfDay.ToString().EnumToAssetName()), () => new Node("Sky").Add<Sky>().Node);
            }
        }

        static Node Weather(string id)
        {
            var effect = new Node(id).Add<WeatherEffect>();
            effect.m_WeatherId = id;
            foreach (var timeOfDay in Enum.GetValues<eTimeOfDay>())
            {
                effect.m_FogColors[timeOfDay] = new(1, 1, 1);
                effect.m_EnvironmentColors[timeOfDay] = new();
            }
            return effect.Node;
        }
    }

    // From now on, this is the only weather.
    static void SetOnlyWeather(WeatherController weather, string id, float seconds) =>
        weather.UpdateWeatherFrequencyValues(new Dictionary<string, WeatherFrequency> { [id] = new(new(seconds, seconds), new()) });

    static WeatherController CreateWeather(float distance = 1000, params string[] weatherIds)
    {
        var node = new Node("Weather") { Active = false };
        var weather = node.Add<WeatherController>();
        weather.m_FogController = node.Add<FogController>();
        weather.m_SkyboxController = node.Add<SkyboxController>();
        weather.m_RendererController = node.Add<WeatherRendererController>();
        weather.m_WeatherLoader = node.Add<Loader>();
        foreach (string id in (string[])["FINE", "RAIN"]) weather.m_WeatherLoader.AssetPathList.Add(new(id.EnumToAssetName() + "Weather", id));
        node.Active = true;
        var values = new OrderedDictionary<string, WeatherFrequency>();
        foreach (string id in weatherIds) values.Add(id, new(new(1000, 1000), new()));
        weather.Initialize(values, distance);
        FrameUpdateVariables.InitializeSpeeds(20, 20);
        return weather;
    }

    static Headless Start() => Headless.Start(options => options.Stage = [new WeatherStage()]);

    /// Also in the first biome and at the default time of day.
    [Fact]
    public void The_ambience_can_be_heard_from_the_first_frame()
    {
        using var game = Start();
        AudioManager.Instance.Initialize();
        var ambience = new AmbienceMusic();
        ambience.m_DayAmbienceMusic["DESERT"] = new() { LoopClip = new Sound("Air", new float[48000], 48000, 1) };
        ambience.Initialize("FINE");
        ambience.UpdateAmbienceSFX(default);
        Assert.True(AudioManager.Instance.IsLoopingSFXPlaying("DayAmbienceDESERTFINE"));
    }

    [Fact]
    public void A_weather_that_is_missing_does_not_stop_those_after_it()
    {
        using var game = Start();
        var weather = CreateWeather(1000, "SNOW");
        weather.StartWeather(true);
        game.Until(() => weather.CurrentWeather != null);
        weather.CycleWeather();
        game.Until(() => game.Errors.Any(error => error.Contains("SnowWeather")));
        game.Seconds(1);
        Assert.Equal("FINE", weather.CurrentWeatherId.Value);
        Assert.Single(game.Errors, error => error.Contains("SnowWeather"));
        SetOnlyWeather(weather, "RAIN", 1000);
        game.Until(() => weather.CurrentWeather!.m_WeatherId == "RAIN" && !weather.IsWeatherTransitioning);
        Assert.Single(weather.Node.FindAll<WeatherEffect>(true));
        _ = game.Errors;
    }

    [Fact]
    public void Only_the_latest_weather_is_queued_and_every_caller_is_notified()
    {
        using var game = Start();
        var weather = CreateWeather(1000, "FINE", "RAIN");
        weather.StartWeather(true);
        game.Until(() => weather.CurrentWeather != null);
        int notifiedCount = 0;
        weather.IsWaitingOnDynamicSegment = true;
        for (int i = 0; i < 3; i++) weather.ClearWeather(0.1f, () => notifiedCount++);
        game.Frame(30);
        Assert.Equal(2, notifiedCount);
        weather.IsWaitingOnDynamicSegment = false;
        game.Until(() => notifiedCount == 3);
        game.Seconds(1);
        Assert.Equal(3, notifiedCount);
    }

    [Fact]
    public void A_random_weather_does_not_replace_a_requested_one()
    {
        using var game = Start();
        var weather = CreateWeather();
        SetOnlyWeather(weather, "FINE", 5);
        weather.StartWeather(true);
        game.Until(() => weather.CurrentWeather != null);
        bool isClear = false;
        weather.IsWaitingOnDynamicSegment = true;
        weather.ClearWeather(0.1f, () => isClear = true);
        game.Seconds(12);
        Assert.False(isClear);
        weather.IsWaitingOnDynamicSegment = false;
        game.Until(() => isClear);
    }

    [Fact]
    public void Bushes_on_the_road_turn_gray_in_a_storm_like_the_plants_beside_it()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Ride.m_Weather!.UpdateWeatherFrequencyValues(new OrderedDictionary<string, WeatherFrequency> { ["STORM"] = new(new(1000, 1000), new()) });
        fixture.Ride.m_Weather.CycleWeather();
        AutoPlayer.AddTo(fixture.Ride);
        var bushes = Node.FindEverywhere<NonLethalObstacleGenerator>().Single().m_ObstacleRendererCollection!;
        fixture.Game.Until(() => bushes.DuplicateMaterials.Any(it => it.GetFloat("_DesaturationRatio") > 0.1f), 30);
    }

    /// The picture behind the game over screen shows no rain, so there must be no sound of rain.
    [Fact]
    public void The_weather_stays_while_the_horse_stands()
    {
        using var game = Start();
        var weather = CreateWeather();
        SetOnlyWeather(weather, "FINE", 5);
        weather.StartWeather(true);
        game.Seconds(1);
        SetOnlyWeather(weather, "RAIN", 5);
        FrameUpdateVariables.InitializeSpeeds(0, 0);
        game.Seconds(20);
        Assert.Equal("FINE", weather.CurrentWeatherId.Value);
        FrameUpdateVariables.InitializeSpeeds(20, 20);
        game.Until(() => weather.CurrentWeatherId.Value == "RAIN", 20);
    }

    [Theory]
    [InlineData(0, eTimeOfDay.SUNRISE, 0)]
    [InlineData(200, eTimeOfDay.DAY, 0)]
    [InlineData(350, eTimeOfDay.DAY, 0.5f)]
    [InlineData(550, eTimeOfDay.DUSK, 0.5f)]
    [InlineData(899, eTimeOfDay.NIGHT, 0.9967f)]
    [InlineData(950, eTimeOfDay.DAWN, 0.5f)]
    [InlineData(1100, eTimeOfDay.DAWN, 2)]                                                // the road continues beyond the end of the biome
    public void The_time_of_day_follows_the_distance(float distance, eTimeOfDay timeOfDay, float ratio)
    {
        using var game = Start();
        var day = new Node("Day").Add<DayCycleController>();
        day.Initialize(1000);
        FrameUpdateVariables.DeltaMovement = new(0, 0, distance);
        game.Frame();
        Assert.Equal(timeOfDay, day.TimeOfDay);
        Assert.Equal(ratio, day.TimeOfDayRatio, 0.01f);
    }

    [Fact]
    public void A_new_biome_ends_a_running_change_of_the_time_of_day()
    {
        using var game = Start();
        var weather = CreateWeather(1000, "FINE");
        weather.StartWeather(true);
        game.Until(() => weather.CurrentWeather != null);
        FrameUpdateVariables.DeltaMovement = new(0, 0, 600);
        game.Frame();
        FrameUpdateVariables.DeltaMovement = default;
        game.Until(() => weather.IsDayTransitioning);
        weather.BeginAt(0.7f);                                                            // the same time of day again
        game.Seconds(0.3f);
        Assert.False(weather.IsDayTransitioning);
    }

    [Fact]
    public void A_new_biome_has_its_own_fog_at_the_same_time_of_day_too()
    {
        using var game = Start();
        var weather = CreateWeather(1000, "FINE");
        weather.StartWeather(true);
        game.Until(() => weather.CurrentWeather != null);
        game.Seconds(0.3f);
        weather.CurrentWeather!.m_FogColors[weather.TimeOfDay] = new(1, 0, 0);
        weather.BeginAt(0);
        game.Seconds(0.3f);
        Assert.Equal(new Color(1, 0, 0), SceneEnvironment.FogColor);
    }

    [Fact]
    public void Fog_is_thick_on_weak_machines_too()
    {
        using var game = Start();
        Benchmark.ForceGrade(0);
        var fog = new Node("Air").Add<FogController>();
        float clear = SceneEnvironment.FogEnd;
        fog.BeginFade(2 * FogController.DEFAULT_FOG_DENSITY, FogController.DEFAULT_FOG_COLOR);
        fog.OnFadeUpdate(1);
        Assert.Equal(clear / 2, SceneEnvironment.FogEnd, 0.1f);
    }

    [Fact]
    public void Emission_rates_fade_and_return_to_their_values()
    {
        using var game = Start();
        var rain = new Node("Rain").Add<Particles>();
        rain.EmissionRate = new() { Mode = ParticleValueMode.TwoConstants, Min = 40, Max = 80, Factor = 1 };
        var controller = new ParticleSystemController { m_ParticleSystem = rain };
        controller.Initialize();
        controller.SetFadeEmissionRate(false, false);
        controller.LerpEmissionRate(0.5f);
        Assert.Equal((20, 40), (rain.EmissionRate.Min, rain.EmissionRate.Max));
        controller.SetFadeEmissionRate(true, false);                                      // turns back halfway through the fade-out
        controller.LerpEmissionRate(0);
        Assert.Equal((20, 40), (rain.EmissionRate.Min, rain.EmissionRate.Max));
        controller.LerpEmissionRate(1);
        Assert.Equal((40, 80), (rain.EmissionRate.Min, rain.EmissionRate.Max));
    }

    [Fact]
    public void The_glow_around_the_sun_fades_out_with_it()
    {
        using var game = Start();
        var fine = new Node("Fine").Add<FineWeatherEffect>();
        fine.m_LensFlare = new Node("Glow").Add<Flare>();
        fine.m_LensFlare.Brightness = fine.m_LensFlareBrightness[eTimeOfDay.SUNRISE] = 0.4f;
        fine.StopEffect(false, null);
        fine.OnFadeUpdate(0.5f);
        Assert.Equal(0.2f, fine.m_LensFlare.Brightness, 3);
    }

    [Fact]
    public void Lightning_lights_up_once_and_goes_out()
    {
        using var game = Start();
        var node = new Node("Flash");
        var flash = node.Add<LightningFlash>();
        flash.m_Flash = node.Add<MeshRenderer>();
        flash.m_Flash.SharedMaterial = TerrainFixture.CreateMaterial();
        flash.m_MaxAlpha = 0.8f;
        flash.m_FlashTime = 0.1f;
        flash.Initialize();
        flash.TriggerFlash();
        float brightest = 0;
        for (int i = 0; i < 30; i++)
        {
            game.Frame();
            brightest = MathF.Max(brightest, flash.Alpha);
        }
        Assert.Equal((0.8f, 0f, false), (brightest, flash.Alpha, flash.m_Flash.Enabled));
    }
}
