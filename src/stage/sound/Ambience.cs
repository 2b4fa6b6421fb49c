using Vorel.Extensions;

namespace Velmora.Stage;

/// <summary>The sound of the air: in fair weather that of the country, by day and by night; else the weather's own, everywhere.</summary>
static class Ambience
{
    static readonly Dictionary<string, string> weathers = new()
    {
        ["LIGHT_RAIN"] = "LightRain", ["RAIN"] = "Rain", ["STORM"] = "Storm", ["DRY_STORM"] = "DryStorm", ["SAND_STORM"] = "DryStorm", ["SNOW"] = "Snow",
    };

    public static void Fill(WeatherEffect weather)
    {
        var air = weather.m_AmbienceMusic;
        if (air.m_DayAmbienceMusic.KeyValuePairList.Count + air.m_NightAmbienceMusic.KeyValuePairList.Count > 0) return;
        string? own = weathers.GetValueOrDefault(weather.m_WeatherId);
        air.m_DayAmbienceMusic.Fill([.. eBiomeId.ALL.Select(biome => (biome.Value, Loop(own ?? biome.Value.EnumToAssetName() + "_Day")))]);
        air.m_NightAmbienceMusic.Fill([.. eBiomeId.ALL.Select(biome => (biome.Value, Loop(own ?? biome.Value.EnumToAssetName() + "_Night")))]);
    }

    static AmbienceMusic.AmbienceMusicClips Loop(string name) => new() { LoopClip = Resources.Need<Sound>("Audio/SFX/Amb_" + name) };
}
