namespace Velmora.Stage;

/// <summary>Turns the light of the whole ride toward what biome, hour and weather ask for. Wet and snow come and go more slowly than light.</summary>
[Needs(typeof(WeatherController))]
sealed class Daylight : Component
{
    const float Quick = 3, Slow = 14;      // seconds

    /// <summary>For lights that know the hour, and whether sun or moon can be seen.</summary>
    public static DayCycleController.eTimeOfDay Hour { get; private set; }
    public static bool IsClear { get; private set; }

    static Daylight() => Statics.OnReset(() => (Hour, IsClear) = (default, false));

    WeatherController weather = null!;
    Air now, from, to;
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
            to = Airs.At(asked.CurrentBiomeId.Value, asked.TimeOfDay, asked.WeatherId.Value);
            from = isLit ? now : to;
            since = 0;
            isLit = true;
        }
        else if (Time.IsPaused) return;                                    // a film over the ride has a light of its own
        if (since > Slow) return;
        since += Time.Delta;
        now = Air.Fade(from, to, Smooth(0, Quick, since)) with
            { Wet = Mix(from.Wet, to.Wet, Smooth(0, Slow, since)), Snow = Mix(from.Snow, to.Snow, Smooth(0, Slow, since)) };
        Surroundings.Sun = now.Sun;
        Surroundings.Key = Ink(now.Key);
        Surroundings.Shade = Ink(now.Shade);
        Surroundings.SkyLight = Ink(now.SkyLight);
        Surroundings.Rim = Ink(now.Rim);
        Surroundings.Wet = now.Wet;
        Surroundings.Snow = now.Snow;
    }
}

/// <summary>Gives a weather the fog of the biome that is ridden.</summary>
[Needs(typeof(WeatherEffect))]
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
            var air = Airs.At(biome.Value, hour, effect.m_WeatherId);
            effect.m_FogColors[hour] = Ink(air.Fog);
            effect.m_FogDensity = air.Haze;
        }
    }
}
