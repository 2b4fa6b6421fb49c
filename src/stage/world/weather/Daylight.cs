namespace Velmora.Stage;

/// <summary>Blends the light of the whole ride toward that of the biome, time of day and weather. Wetness and snow change more slowly.</summary>
[Requires(typeof(WeatherController))]
sealed class Daylight : Component
{
    const float LightFadeTime = 3, GroundFadeTime = 14;  // seconds

    /// <summary>For lights that depend on the time of day, and on whether the sun or moon is visible.</summary>
    public static DayCycleController.eTimeOfDay TimeOfDay { get; private set; }
    public static bool IsClear { get; private set; }

    static Daylight() => Statics.OnReset(() => (TimeOfDay, IsClear) = (default, false));

    WeatherController weather = null!;
    Atmosphere current, from, to;
    (eBiomeId? biome, DayCycleController.eTimeOfDay timeOfDay, eWeatherId? weather) currentConditions;
    float elapsed;
    bool isLit;

    protected override void OnCreated() => weather = Node.Get<WeatherController>()!;

    protected override void OnLateFrame()
    {
        if (weather.CurrentWeather == null) return;
        var conditions = (FrameUpdateVariables.CurrentBiomeId, weather.TimeOfDay, weather.CurrentWeather.WeatherId);
        if (conditions != currentConditions)
        {
            if (!ReferenceEquals(conditions.CurrentBiomeId, currentConditions.biome)) isLit = false;
            currentConditions = conditions;
            (TimeOfDay, IsClear) = (conditions.TimeOfDay, conditions.WeatherId.Value is "FINE" or "MIST");
            to = Atmospheres.At(conditions.CurrentBiomeId.Value, conditions.TimeOfDay, conditions.WeatherId.Value);
            from = isLit ? current : to;
            elapsed = 0;
            isLit = true;
        }
        else if (Time.IsPaused) return;                                    // a video over the ride has its own light
        if (elapsed > GroundFadeTime) return;
        elapsed += Time.Delta;
        current = Atmosphere.Lerp(from, to, SmoothStep(0, LightFadeTime, elapsed)) with
            { Wetness = Mix(from.Wetness, to.Wetness, SmoothStep(0, GroundFadeTime, elapsed)),
                Snow = Mix(from.Snow, to.Snow, SmoothStep(0, GroundFadeTime, elapsed)) };
        SceneEnvironment.SunDirection = current.SunDirection;
        SceneEnvironment.SunLight = ToColor(current.SunLight);
        SceneEnvironment.AmbientLight = ToColor(current.AmbientLight);
        SceneEnvironment.SkyLight = ToColor(current.SkyLight);
        SceneEnvironment.RimLight = ToColor(current.RimLight);
        SceneEnvironment.Wetness = current.Wetness;
        SceneEnvironment.Snow = current.Snow;
    }
}

/// <summary>Gives a weather the fog of the current biome.</summary>
[Requires(typeof(WeatherEffect))]
sealed class LocalFog : Component
{
    eBiomeId? lastBiome;

    protected override void OnCreated() => UpdateFog();
    protected override void OnFrame() => UpdateFog();

    void UpdateFog()
    {
        var biome = FrameUpdateVariables.CurrentBiomeId;
        if (ReferenceEquals(biome, lastBiome)) return;
        lastBiome = biome;
        var effect = Node.Get<WeatherEffect>()!;
        foreach (var timeOfDay in Enum.GetValues<DayCycleController.eTimeOfDay>())
        {
            var atmosphere = Atmospheres.At(biome.Value, timeOfDay, effect.m_WeatherId);
            effect.m_FogColors[timeOfDay] = ToColor(atmosphere.FogColor);
            effect.m_FogDensity = atmosphere.FogDensity;
        }
    }
}
