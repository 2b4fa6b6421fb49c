using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>The light of a place at an hour in a weather. Key and Shade multiply what they fall on.</summary>
readonly record struct Air(Vector3 Sun, Vector3 Key, Vector3 Shade, Vector3 SkyLight, Vector3 Rim, Vector3 Fog, float Haze, float Wet, float Snow)
{
    public static Air Fade(Air a, Air b, float t) =>
        new(Vector3.Lerp(a.Sun, b.Sun, t), Vector3.Lerp(a.Key, b.Key, t), Vector3.Lerp(a.Shade, b.Shade, t), Vector3.Lerp(a.SkyLight, b.SkyLight, t),
        Vector3.Lerp(a.Rim, b.Rim, t), Vector3.Lerp(a.Fog, b.Fog, t), Mix(a.Haze, b.Haze, t), Mix(a.Wet, b.Wet, t), Mix(a.Snow, b.Snow, t));
}

/// <summary>What each hour gives to all places.</summary>
sealed record HourLook(SkyInks Sky, int Key, float KeyPower, int Shade, float ShadePower, int SunInk)
{
    static readonly HourLook[] all =
    [
        new(new(0x5F8CE4, 0xF6BCC8, 0xFFDDB0, 0xFFF0E2, 0xEBA6BE, false), 0xFFDDBC, 1.16f, 0x8674BE, 0.68f, 0xFFE09A),
        new(new(0x3A92EA, 0x88CAF6, 0xE2EEF6, 0xFFFFFF, 0xC4CCEC, false), 0xFFF4DC, 1.20f, 0x7A80C0, 0.64f, 0xFFF2C8),
        new(new(0x5A4AAA, 0xE490BC, 0xFFB694, 0xFFD2BC, 0xB870AC, false), 0xFFC49C, 1.20f, 0x7448A2, 0.68f, 0xFFC070),
        new(new(0x0E1646, 0x28347E, 0x5866B4, 0x6A78C0, 0x3A4690, true), 0x5480FF, 1.20f, 0x3046B8, 0.92f, 0xC4D0FF),
        new(new(0x5468BE, 0xBCA4DC, 0xF6BCCA, 0xF2DCEC, 0xA894D0, true), 0xEAD6E6, 1.06f, 0x6C66B8, 0.72f, 0xFFD8D0),
    ];

    public static HourLook Of(eTimeOfDay hour) => all[(int)hour];
}

/// <summary>What each weather does to the light: how much is left, toward which colour all things go and how far, how thick the air is.</summary>
sealed record WeatherLook(string Id, float Left, int Tint, float Pull, float Haze, float Wet = 0, float Snow = 0, bool IsHeavy = false)
{
    public static readonly WeatherLook[] All =
    [
        new("FINE", 1, 0x9AA8C0, 0, 1),
        new("MIST", 0.97f, 0xDCE4F0, 0.18f, 2.2f),
        new("FOG", 0.92f, 0xD6DEEC, 0.30f, 2.6f),
        new("LIGHT_RAIN", 0.88f, 0xA8B8D0, 0.16f, 1.2f, 0.55f, IsHeavy: true),
        new("RAIN", 0.78f, 0x8FA2C4, 0.26f, 1.4f, 1, IsHeavy: true),
        new("STORM", 0.64f, 0x7064AC, 0.42f, 1.4f, 1, IsHeavy: true),
        new("DRY_STORM", 0.76f, 0x8A78B0, 0.30f, 1.2f, IsHeavy: true),
        new("SAND_STORM", 0.86f, 0xE8A866, 0.42f, 2.0f),
        new("SNOW", 0.95f, 0xDCE6F8, 0.18f, 1.4f, 0, 1, IsHeavy: true),
    ];

    static readonly Dictionary<string, WeatherLook> byId = All.ToDictionary(look => look.Id);

    public static WeatherLook Of(string id) => byId.GetValueOrDefault(id, All[0]);
}

/// <summary>What a biome keeps of its own at every hour: its sun, the hue of its air, its shade, how thick the air is there, whether all is white.</summary>
readonly record struct Climate(Vector3 Sun, int Air, int Shade, float Haze, bool IsWhite = false);

static class Airs
{
    const float Thickest = 0.0172f;                                                         // what stands on the road is seen two seconds before

    public static Air At(string biome, eTimeOfDay hour, string weather)
    {
        var (sun, air, shade, haze, isWhite) = (BiomeLook.Of(biome) ?? BiomeLook.All[0]).Climate;
        var h = HourLook.Of(hour);
        var w = WeatherLook.Of(weather);
        bool isNight = hour == eTimeOfDay.NIGHT;
        float left = isNight ? MathF.Max(w.Left, 0.9f) : w.Left;                            // a night is dark enough without clouds
        bool isLow = hour is eTimeOfDay.SUNRISE or eTimeOfDay.DUSK;
        Vector3 low = Hex(h.Sky.Low);
        if (isLow) low = Mix(low, Hex(0xFFC0DC), isWhite ? 0.65f : 0.25f);      // rose between orange light and a cool land, or they meet in grey
        Vector3 fog = Mix(low, Hex(air) * (isNight ? 0.55f : 1), isNight ? 0.18f : isLow ? 0.25f : 0.40f);
        Vector3 key = Hex(h.Key) * h.KeyPower, dark = Mix(Hex(h.Shade) * h.ShadePower, Hex(shade) * 0.62f, 0.25f);
        if (isNight && isWhite) key = Mix(key, Hex(0xC4CEFF), 0.66f);      // blue light on white snow is too blue
        if (isWhite && isLow)          // orange light on blue snow is grey
            (key, dark) = (Mix(key, Hex(0xFFC0DC) * 1.2f, 0.65f), Mix(dark, Hex(0x9A78D8) * 0.8f, 0.5f));
        // dust and rain take the night's colour, or it is brown and grey
        Vector3 tint = !isNight ? Hex(w.Tint) : w.Id == "SAND_STORM" ? Hex(0x5A50BE) : Mix(Hex(w.Tint) * 0.62f, Hex(h.Sky.Low), 0.7f);
        if (isLow && tint.Y > tint.X) tint.X = tint.Z;      // and lilac for bluish rain and mist
        return new(Vector3.Normalize(sun), Mix(key, tint * 1.15f, w.Pull) * left, Mix(dark, tint * 0.62f, w.Pull * 0.6f) * (0.5f + 0.5f * left),
            Mix(Hex(h.Sky.Middle), Vector3.One * 0.7f, 0.3f) * (isNight ? 0.36f : 0.26f),
            Hex(h.SunInk) * 0.8f * (1 - w.Pull * 1.4f), Mix(fog, tint, MathF.Min(1, w.Pull * 1.5f)),
            MathF.Min(haze * w.Haze, Thickest), w.Wet, w.Snow * (isWhite ? 0.3f : 1));                  // on old snow, new snow would hide every form
    }
}
