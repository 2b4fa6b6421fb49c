using Vorel.Extensions;
using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Every weather as a template, and a sky for each at every time of day.</summary>
sealed class WeatherTemplates : StageModule
{
    const string Folder = "Prefabs/Scenes/GameScene/Weather/";

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture("Pictures/Ride/Mist", 128, 128, GroundTextures.Mist);
        foreach (var timeOfDay in Enum.GetValues<eTimeOfDay>())
            foreach (bool isHeavy in (bool[])[false, true])
                registry.AddTexture(SkyPath(timeOfDay, isHeavy), SkyTexture.Width, SkyTexture.Height,
                    canvas => SkyTexture.Paint(canvas, TimeOfDayLook.Of(timeOfDay).Sky, isHeavy ? 14 : 7, isHeavy), isBackdrop: true);
        foreach (var look in WeatherLook.All)
        {
            string name = look.Id.EnumToAssetName();
            registry.AddTemplate($"{Folder}{name}Weather", () => WeatherTemplate(look));
            foreach (var timeOfDay in Enum.GetValues<eTimeOfDay>())
                registry.AddTemplate($"{Folder}Skies/{name}/{timeOfDay.ToString().EnumToAssetName()}", () => SkyTemplate(look, timeOfDay));
        }
    }

    static string SkyPath(eTimeOfDay timeOfDay, bool isHeavy) => $"Pictures/Ride/Sky{timeOfDay.ToString().EnumToAssetName()}{(isHeavy ? "Heavy" : "")}";

    static Node SkyTemplate(WeatherLook look, eTimeOfDay timeOfDay)
    {
        var root = new Node(timeOfDay.ToString().EnumToAssetName());
        var sky = root.Add<Sky>();
        // a sandstorm by day has the sky of a sunrise, because ochre over blue would be gray
        sky.m_FrontTex = sky.m_LeftTex = sky.m_RightTex =
            Resources.LoadRequired<Texture>(SkyPath(look.Id == "SAND_STORM" && timeOfDay == eTimeOfDay.DAY ? eTimeOfDay.SUNRISE : timeOfDay, look.HasHeavyClouds));
        sky.m_FrontTex!.Repeats = true;
        bool isSandAtNight = look.Id == "SAND_STORM" && timeOfDay == eTimeOfDay.NIGHT;
        Vector3 tint = isSandAtNight ? V(1.15f, 0.95f, 1.1f) : Mix(Vector3.One, Hex(look.Tint) / MathF.Max(0.6f, MathF.Max(Hex(look.Tint).X, Hex(look.Tint).Z)),
            MathF.Min(0.8f, look.TintStrength * 1.6f)) * (0.35f + 0.65f * look.Brightness);
        sky.m_TopColour = ToColor32(tint * 0.97f);
        sky.m_BotColour = ToColor32(tint);
        return root;
    }

    static Node WeatherTemplate(WeatherLook look)
    {
        var root = new Node(look.Id.EnumToAssetName() + "Weather");
        WeatherEffect effect = look.Id switch
        {
            "FINE" => root.Add<FineWeatherEffect>(),
            "MIST" => root.Add<MistWeatherEffect>(),
            "SAND_STORM" => root.Add<SandStormWeatherEffect>(),
            "FOG" => root.Add<FogWeatherEffect>(),
            "STORM" or "DRY_STORM" => root.Add<StormWeatherEffect>(),
            _ => root.Add<RainWeatherEffect>(),
        };
        effect.m_WeatherId = look.Id;
        foreach (var timeOfDay in Enum.GetValues<eTimeOfDay>())
        {
            effect.m_EnvironmentColors[timeOfDay] = new() { DesaturationRatio = look.TintStrength * 0.5f };
            effect.m_FogColors[timeOfDay] = ToColor(Atmospheres.At("", timeOfDay, look.Id).FogColor);
            effect.m_ParticleColors[timeOfDay] = look.Id == "SAND_STORM" && timeOfDay == eTimeOfDay.NIGHT ? new(1, 0.86f, 0.62f)  // sand glitters in the moonlight
                : ToColor(Mix(Vector3.One, Hex(TimeOfDayLook.Of(timeOfDay).SunLight), 0.4f));
        }
        effect.m_FogDensity = Atmospheres.At("", eTimeOfDay.DAY, look.Id).FogDensity;
        root.Add<LocalFog>();
        if (effect is FineWeatherEffect fine) SkyObjects.AddSunAndMoon(fine, look.Id == "FINE" ? 1 : 0.45f);
        if (effect is FogWeatherEffect fog) SkyObjects.AddFogBank(fog);
        if (effect is RainWeatherEffect rain) rain.m_SystemRotationRange = new(92, look.Id == "SNOW" ? 140 : 122);
        if (look.Id is "SNOW" or "DRY_STORM") effect.m_ParticleSystemGroundOffset = 7;      // flakes and leaves fall slowly
        if (effect is StormWeatherEffect storm) storm.m_LightningController = SkyObjects.AddLightning(root);
        SetAmbience(effect.m_AmbienceMusic, look.Id);
        foreach (var particles in WeatherParticles.Of(look.Id)) effect.m_ParticleSystemControllers.Add(new() { m_ParticleSystem = particles.Make(root) });
        return root;
    }

    // Rain and storm sound alike everywhere; in fine or misty weather each biome has its own birds and crickets.
    static void SetAmbience(AmbienceMusic music, string weather)
    {
        string? everywhere = weather switch
        {
            "LIGHT_RAIN" => "LightRain",
            "RAIN" => "Rain",
            "STORM" => "Storm",
            "DRY_STORM" => "DryStorm",
            "SAND_STORM" => "SandStorm",
            "SNOW" => "Snow",
            _ => null,
        };
        foreach (var look in BiomeLook.All)
        {
            string biome = look.Id.Value.EnumToAssetName();
            music.m_DayAmbienceMusic[look.Id.Value] = Loop(everywhere ?? biome + "_Day");
            music.m_NightAmbienceMusic[look.Id.Value] = Loop(everywhere ?? biome + "_Night");
        }

        static AmbienceMusic.AmbienceMusicClips Loop(string name) => new() { LoopClip = Sounds.Effect("Amb_" + name) };
    }
}
