using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>The light of a biome at a certain time of day and weather. SunLight and AmbientLight multiply the colors that they fall on.</summary>
readonly record struct Atmosphere(Vector3 SunDirection, Vector3 SunLight, Vector3 AmbientLight, Vector3 SkyLight, Vector3 RimLight, Vector3 FogColor,
    float FogDensity, float Wetness, float Snow)
{
    public static Atmosphere Lerp(Atmosphere a, Atmosphere b, float t) =>
        new(Vector3.Lerp(a.SunDirection, b.SunDirection, t), Vector3.Lerp(a.SunLight, b.SunLight, t), Vector3.Lerp(a.AmbientLight, b.AmbientLight, t),
            Vector3.Lerp(a.SkyLight, b.SkyLight, t),
        Vector3.Lerp(a.RimLight, b.RimLight, t), Vector3.Lerp(a.FogColor, b.FogColor, t), Mix(a.FogDensity, b.FogDensity, t), Mix(a.Wetness, b.Wetness, t),
        Mix(a.Snow, b.Snow, t));
}

/// <summary>The sky and light of each time of day, which all biomes share.</summary>
sealed record TimeOfDayLook(SkyColors Sky, int SunLight, float SunPower, int AmbientLight, float AmbientPower, int RimLight)
{
    static readonly TimeOfDayLook[] all =
    [
        new(new(0x5F8CE4, 0xF6BCC8, 0xFFDDB0, 0xFFF0E2, 0xEBA6BE, false), 0xFFDDBC, 1.16f, 0x8674BE, 0.68f, 0xFFE09A),
        new(new(0x3A92EA, 0x88CAF6, 0xE2EEF6, 0xFFFFFF, 0xC4CCEC, false), 0xFFF4DC, 1.20f, 0x7A80C0, 0.64f, 0xFFF2C8),
        new(new(0x5A4AAA, 0xE490BC, 0xFFB694, 0xFFD2BC, 0xB870AC, false), 0xFFC49C, 1.20f, 0x7448A2, 0.68f, 0xFFC070),
        new(new(0x0E1646, 0x28347E, 0x5866B4, 0x6A78C0, 0x3A4690, true), 0x5480FF, 1.20f, 0x3046B8, 0.92f, 0xC4D0FF),
        new(new(0x5468BE, 0xBCA4DC, 0xF6BCCA, 0xF2DCEC, 0xA894D0, true), 0xEAD6E6, 1.06f, 0x6C66B8, 0.72f, 0xFFD8D0),
    ];

    public static TimeOfDayLook Of(eTimeOfDay timeOfDay) => all[(int)timeOfDay];
}

/// <summary>What each weather does to the light: how much of it is left, which tint it takes and how strongly, and how dense the fog is.</summary>
sealed record WeatherLook(string Id, float Brightness, int Tint, float TintStrength, float FogFactor, float Wetness = 0, float Snow = 0, bool HasHeavyClouds = false)
{
    public static readonly WeatherLook[] All =
    [
        new("FINE", 1, 0x9AA8C0, 0, 1),
        new("MIST", 0.97f, 0xDCE4F0, 0.18f, 2.2f),
        new("FOG", 0.92f, 0xD6DEEC, 0.30f, 2.6f),
        new("LIGHT_RAIN", 0.88f, 0xA8B8D0, 0.16f, 1.2f, 0.55f, HasHeavyClouds: true),
        new("RAIN", 0.78f, 0x8FA2C4, 0.26f, 1.4f, 1, HasHeavyClouds: true),
        new("STORM", 0.64f, 0x7064AC, 0.42f, 1.4f, 1, HasHeavyClouds: true),
        new("DRY_STORM", 0.76f, 0x8A78B0, 0.30f, 1.2f, HasHeavyClouds: true),
        new("SAND_STORM", 0.86f, 0xE8A866, 0.42f, 2.0f),
        new("SNOW", 0.95f, 0xDCE6F8, 0.18f, 1.4f, 0, 1, HasHeavyClouds: true),
    ];

    static readonly Dictionary<string, WeatherLook> byId = All.ToDictionary(look => look.Id);

    public static WeatherLook Of(string id) => byId.GetValueOrDefault(id, All[0]);
}

/// <summary>What a biome keeps at every time of day: its sun, the color of its fog and shade, the density of the fog, and whether it lies under snow.</summary>
readonly record struct Climate(Vector3 SunDirection, int FogColor, int AmbientLight, float FogDensity, bool IsSnowy = false);

static class Atmospheres
{
    const float MaxFogDensity = 0.0172f;                                                    // obstacles must be visible two seconds ahead

    public static Atmosphere At(string biome, eTimeOfDay timeOfDay, string weather)
    {
        var (sun, fogColor, ambientColor, fogDensity, isSnowy) = (BiomeLook.Of(biome) ?? BiomeLook.All[0]).Climate;
        var look = TimeOfDayLook.Of(timeOfDay);
        var weatherLook = WeatherLook.Of(weather);
        bool isNight = timeOfDay == eTimeOfDay.NIGHT;
        float brightness = isNight ? MathF.Max(weatherLook.Brightness, 0.9f) : weatherLook.Brightness;  // a night is dark enough without clouds
        bool isSunLow = timeOfDay is eTimeOfDay.SUNRISE or eTimeOfDay.DUSK;
        Vector3 horizon = Hex(look.Sky.Horizon);
        if (isSunLow) horizon = Mix(horizon, Hex(0xFFC0DC), isSnowy ? 0.65f : 0.25f);  // pink between orange light and a cool biome, or they mix to gray
        Vector3 fog = Mix(horizon, Hex(fogColor) * (isNight ? 0.55f : 1), isNight ? 0.18f : isSunLow ? 0.25f : 0.40f);
        Vector3 sunLight = Hex(look.SunLight) * look.SunPower, ambientLight = Mix(Hex(look.AmbientLight) * look.AmbientPower, Hex(ambientColor) * 0.62f, 0.25f);
        if (isNight && isSnowy) sunLight = Mix(sunLight, Hex(0xC4CEFF), 0.66f);  // blue light on white snow is too blue
        if (isSnowy && isSunLow)       // orange light on blue snow is gray
            (sunLight, ambientLight) = (Mix(sunLight, Hex(0xFFC0DC) * 1.2f, 0.65f), Mix(ambientLight, Hex(0x9A78D8) * 0.8f, 0.5f));
        // dust and rain take the color of the night, or they would be brown and gray
        Vector3 tint = !isNight ? Hex(weatherLook.Tint) : weatherLook.Id == "SAND_STORM" ? Hex(0x5A50BE)
            : Mix(Hex(weatherLook.Tint) * 0.62f, Hex(look.Sky.Horizon), 0.7f);
        if (isSunLow && tint.Y > tint.X) tint.X = tint.Z;   // lilac for bluish rain and mist
        return new(Vector3.Normalize(sun), Mix(sunLight, tint * 1.15f, weatherLook.TintStrength) * brightness,
            Mix(ambientLight, tint * 0.62f, weatherLook.TintStrength * 0.6f) * (0.5f + 0.5f * brightness),
            Mix(Hex(look.Sky.Middle), Vector3.One * 0.7f, 0.3f) * (isNight ? 0.36f : 0.26f),
            Hex(look.RimLight) * 0.8f * (1 - weatherLook.TintStrength * 1.4f), Mix(fog, tint, MathF.Min(1, weatherLook.TintStrength * 1.5f)),
            // on old snow, new snow would hide every form
            MathF.Min(fogDensity * weatherLook.FogFactor, MaxFogDensity), weatherLook.Wetness, weatherLook.Snow * (isSnowy ? 0.3f : 1));
    }
}
