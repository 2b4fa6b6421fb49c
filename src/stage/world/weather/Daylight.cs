namespace Velmora.Stage;

/// <summary>Blends the light of the whole ride toward that of the biome, time of day and weather. Wetness and snow change more slowly.</summary>
[Requires(typeof(WeatherController))]
sealed class Daylight : Component
{
    const float Quick = 3, Slow = 14;      // seconds

    /// <summary>For lights that depend on the time of day, and on whether the sun or moon is visible.</summary>
    public static DayCycleController.eTimeOfDay Hour { get; private set; }
    public static bool IsClear { get; private set; }

    static Daylight() => Statics.OnReset(() => (Hour, IsClear) = (default, false));

    WeatherController weather = null!;
    Atmosphere now, from, to;
    (eBiomeId? biome, DayCycleController.eTimeOfDay hour, eWeatherId? weather) shown;
    float since;
    bool isLit;

    protected override void OnCreated() => weather = Node.Get<WeatherController>()!;

    protected override void OnLateFrame()
    {
        if (weather.CurrentWeather == null) return;
        var asked = (FrameUpdateVariables.CurrentBiomeId, weather.TimeOfDay, weather.CurrentWeather.WeatherId);
        if (asked != shown)
        {
            if (!ReferenceEquals(asked.CurrentBiomeId, shown.biome)) isLit = false;
            shown = asked;
            (Hour, IsClear) = (asked.TimeOfDay, asked.WeatherId.Value is "FINE" or "MIST");
            to = Atmospheres.At(asked.CurrentBiomeId.Value, asked.TimeOfDay, asked.WeatherId.Value);
            from = isLit ? now : to;
            since = 0;
            isLit = true;
        }
        else if (Time.IsPaused) return;                                    // a video over the ride has its own light
        if (since > Slow) return;
        since += Time.Delta;
        now = Atmosphere.Lerp(from, to, SmoothStep(0, Quick, since)) with
            { Wetness = Mix(from.Wetness, to.Wetness, SmoothStep(0, Slow, since)), Snow = Mix(from.Snow, to.Snow, SmoothStep(0, Slow, since)) };
        SceneEnvironment.SunDirection = now.SunDirection;
        SceneEnvironment.SunLight = ToColor(now.SunLight);
        SceneEnvironment.AmbientLight = ToColor(now.AmbientLight);
        SceneEnvironment.SkyLight = ToColor(now.SkyLight);
        SceneEnvironment.RimLight = ToColor(now.RimLight);
        SceneEnvironment.Wetness = now.Wetness;
        SceneEnvironment.Snow = now.Snow;
    }
}

/// <summary>Gives a weather the fog of the current biome.</summary>
[Requires(typeof(WeatherEffect))]
sealed class LocalFog : Component
{
    eBiomeId? known;

    protected override void OnCreated() => Take();
    protected override void OnFrame() => Take();

    void Take()
    {
        var biome = FrameUpdateVariables.CurrentBiomeId;
        if (ReferenceEquals(biome, known)) return;
        known = biome;
        var effect = Node.Get<WeatherEffect>()!;
        foreach (var hour in Enum.GetValues<DayCycleController.eTimeOfDay>())
        {
            var air = Atmospheres.At(biome.Value, hour, effect.m_WeatherId);
            effect.m_FogColors[hour] = ToColor(air.FogColor);
            effect.m_FogDensity = air.FogDensity;
        }
    }
}
