using Vorel.Types;
using static Velmora.DayCycleController;

namespace Velmora;

/// <summary>Particles that drift in the air of a biome: leaves, pollen, fireflies. Shown only in certain weather and at certain times of day.</summary>
public sealed class AmbienceController : Component, ITieredOptimization
{
    const float MID_MAX_PARTICLE_MODIFIER = 0.8f;
    const float LOW_MAX_PARTICLE_MODIFIER = 0.2f;

    public class BiomeParticlePair : SerializableKeyValuePair<string, List<ParticleSystemController>>;
    public class DictionaryOfBiomeParticles : TextKeyedDictionary<List<ParticleSystemController>, BiomeParticlePair>;

    [Stored] public DictionaryOfBiomeParticles m_BiomeParticles = new();
    [Stored] public List<string> m_AllowableWeathers = [];
    [Stored] public List<eTimeOfDay> m_AllowableTimesOfDay = [];
    [Stored] public float m_EmissionFadeTime = 5;

    List<ParticleSystemController>? m_CurrentAmbience;
    WeatherController? m_WeatherController;
    bool m_IsValidWeather, m_IsValidTimeOfDay, m_IsPlaying, m_IsInitialized;
    float m_CurrentFadeTime = 1;

    bool IsValid => m_IsValidWeather && m_IsValidTimeOfDay;
    internal bool IsPlaying => m_IsPlaying;

    protected override void OnCreated() => TieredOptimizationHelper.Optimize(this);

    protected override void OnDestroyed()
    {
        if (m_WeatherController is null) return;
        m_WeatherController.m_OnWeatherChangedDelegate -= OnWeatherChanged;
        m_WeatherController.m_OnTimeOfDayChangedDelegate -= OnTimeOfDayChanged;
    }

    public void Initialize(string biomeId, WeatherController weatherController)
    {
        if (m_WeatherController == null)
        {
            m_WeatherController = weatherController;
            weatherController.m_OnWeatherChangedDelegate += OnWeatherChanged;
            weatherController.m_OnTimeOfDayChangedDelegate += OnTimeOfDayChanged;
        }
        m_IsValidTimeOfDay = m_AllowableTimesOfDay.Contains(m_WeatherController.TimeOfDay);
        m_IsValidWeather = m_AllowableWeathers.Contains(m_WeatherController.CurrentWeatherId.Value);
        if (m_CurrentAmbience != null)
            foreach (var controller in m_CurrentAmbience) controller.ParticleSystem?.Stop(clear: true);
        m_CurrentAmbience = null;
        if (!m_BiomeParticles.TryGetValue(biomeId, out var ambience) || ambience.Count == 0) return;
        m_CurrentAmbience = ambience;
        SetCurrentAmbienceState(IsValid, true);
    }

    public void SetCurrentAmbienceState() => SetCurrentAmbienceState(IsValid, false);

    public void SetCurrentAmbienceState(bool isPlaying, bool forceImmediate)
    {
        if (m_CurrentAmbience == null || (!forceImmediate && isPlaying == m_IsPlaying)) return;
        m_IsPlaying = isPlaying;
        m_CurrentFadeTime = forceImmediate ? 1 : 0;
        foreach (var controller in m_CurrentAmbience) controller.SetFadeEmissionRate(isPlaying, forceImmediate);
    }

    public void UpdateParticles()
    {
        Node.Position = Node.Position with { Y = FrameUpdateVariables.CenteredPosition.Y };      // the road is higher than the weather's node
        if (m_CurrentAmbience == null || m_CurrentFadeTime >= 1) return;
        m_CurrentFadeTime += Time.Delta / m_EmissionFadeTime;
        foreach (var controller in m_CurrentAmbience) controller.LerpEmissionRate(m_CurrentFadeTime);
    }

    void OnWeatherChanged(eWeatherId currentWeather)
    {
        m_IsValidWeather = m_AllowableWeathers.Contains(currentWeather.Value);
        SetCurrentAmbienceState();
    }

    void OnTimeOfDayChanged(eTimeOfDay currentTime)
    {
        m_IsValidTimeOfDay = m_AllowableTimesOfDay.Contains(currentTime);
        SetCurrentAmbienceState();
    }

    public void ModifyMaxParticleCount(float modifier)
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        foreach (var ambience in m_BiomeParticles.Values)
            foreach (var controller in ambience)
                if (controller.ParticleSystem is { } particles) particles.MaxParticles = (int)MathF.Floor(particles.MaxParticles * modifier);
    }

    public void HighEndOptimization() { }
    public void MidEndOptimization() => ModifyMaxParticleCount(MID_MAX_PARTICLE_MODIFIER);
    public void LowEndOptimization() => ModifyMaxParticleCount(LOW_MAX_PARTICLE_MODIFIER);
    public void LowEndAndroidOptimization() => ModifyMaxParticleCount(LOW_MAX_PARTICLE_MODIFIER);
}
