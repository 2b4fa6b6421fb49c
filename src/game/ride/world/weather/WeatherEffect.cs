using static Velmora.DayCycleController;

namespace Velmora;

/// <summary>One kind of weather: its particles, its colors for each time of day, and its sound. Started and stopped by WeatherController.</summary>
public class WeatherEffect : Component
{
    [Record]
    public sealed class EnvrionmentColoration
    {
        [Stored] public Color Color = new(1, 1, 1);
        [Stored] public float DesaturationRatio, AdditiveRatio;
    }

    static readonly Color white = new(1, 1, 1);

    [Stored] public string m_WeatherId = "FINE";
    [Stored] public TransitionFlare? m_TransitionFlare;
    [Stored(IsShared = true)] public EnvironmentColorDataDictionary m_EnvironmentColors = new();
    [Stored] public float m_FogDensity;
    [Stored(IsShared = true)] public ColorDataDictionary m_FogColors = new();
    [Stored] public List<ParticleSystemController> m_ParticleSystemControllers = [];
    [Stored] public float m_ParticleSystemGroundOffset = 10, m_ParticleGroundOffset = 1;
    [Stored(IsShared = true)] public ColorDataDictionary m_ParticleColors = new();
    [Stored] public AmbienceMusic m_AmbienceMusic = new();

    Color m_FadeStartColor = white;
    float m_FadeStartAlpha = 1;
    Action<float>? m_OnFadeUpdate;
    readonly List<Action?> m_OnFadeDone = [];
    protected eTimeOfDay m_PreviousTimeOfDay, m_CurrentTimeOfDay;
    readonly List<Material> m_ParticleMaterials = [];

    public virtual eWeatherId WeatherId => m_WeatherId;
    public EnvironmentColorDataDictionary EnvironmentColors => m_EnvironmentColors;
    public float FogDensity => m_FogDensity;
    public ColorDataDictionary FogColors => m_FogColors;
    public TransitionFlare? TransitionFlare => m_TransitionFlare;

    [Pausable] protected override void OnLateFrame() => UpdateParticles();

    protected override void OnDestroyed()
    {
        m_AmbienceMusic.StopSFX(true);
        foreach (var material in m_ParticleMaterials) Destroy(material);
        m_ParticleMaterials.Clear();
    }

    public virtual void Initialize()
    {
        var copies = new Dictionary<Material, Material>();
        foreach (var controller in m_ParticleSystemControllers)
        {
            if (controller.ParticleSystem is { } particles)
            {
                if (particles.SharedMaterial is not { } main)
                    Log.Warning(particles.Node.Name + " particle system renderer has no main material assigned.");
                else particles.SharedMaterial = CopyOf(main);
                if (particles.TrailMaterial is { } trail) particles.TrailMaterial = CopyOf(trail);
            }
            controller.Initialize();
        }
        UpdateParticles();
        m_ParticleMaterials.AddRange(copies.Values);

        Material CopyOf(Material source)
        {
            if (copies.ContainsValue(source)) return source;
            if (!copies.TryGetValue(source, out var copy)) copies.Add(source, copy = new Material(source) { Name = source.Name });
            return copy;
        }
    }

    public virtual void StartEffect(bool immediate, Action? onDone)
    {
        Begin(immediate, FadeInUpdate, OnFadeInDone, onDone);
        if (!immediate) FadeInUpdate(0);                                                   // hides sun and moon until the sky has loaded
        foreach (var controller in m_ParticleSystemControllers) controller.SetFadeEmissionRate(true, immediate);
        foreach (var material in m_ParticleMaterials) material.Tint = ParticleColor;
        m_AmbienceMusic.Initialize(m_WeatherId);
    }

    /// <summary>Particles keep falling while the emission rate fades out.</summary>
    public virtual void StopEffect(bool immediate, Action? onDone)
    {
        Begin(immediate, FadeOutUpdate, OnFadeOutDone, onDone);
        foreach (var controller in m_ParticleSystemControllers) controller.SetFadeEmissionRate(false, false);
        m_AmbienceMusic.StopSFX(false);
        m_AmbienceMusic.Initialize("");                                                    // or it would restart with the next time of day or biome
    }

    void Begin(bool immediate, Action<float> step, Action finish, Action? onDone)
    {
        if (!immediate) m_OnFadeUpdate = step;
        m_OnFadeDone.Add(finish);
        m_OnFadeDone.Add(onDone);
    }

    Color ParticleColor => m_ParticleColors.TryGetValue(m_CurrentTimeOfDay, out var color) ? color : white;

    public virtual void OnFadeUpdate(float ratio)
    {
        if (m_OnFadeUpdate == null) return;                                                // only the time of day changes
        m_OnFadeUpdate(ratio);
        foreach (var controller in m_ParticleSystemControllers) controller.LerpEmissionRate(ratio);
    }

    public virtual void OnFadeDone()
    {
        foreach (var done in m_OnFadeDone) done?.Invoke();
        m_OnFadeDone.Clear();
        m_OnFadeUpdate = null;
        foreach (var controller in m_ParticleSystemControllers) controller.LerpEmissionRate(1);
    }

    public virtual void DayCycleUpdate(eTimeOfDay timeOfDay, float timeOfDayRatio)
    {
        if (timeOfDay != m_CurrentTimeOfDay) m_PreviousTimeOfDay = m_CurrentTimeOfDay;
        m_CurrentTimeOfDay = timeOfDay;
        m_AmbienceMusic.UpdateAmbienceSFX(timeOfDay);
    }

    public virtual void BeginDayFade()
    {
        if (m_ParticleMaterials.Count == 0) return;
        m_FadeStartColor = m_ParticleMaterials[0] == null ? white : m_ParticleMaterials[0].Tint;
        m_FadeStartAlpha = m_FadeStartColor.A;
    }

    public virtual void DayFadeUpdate(float ratio)
    {
        var mixed = Color.Lerp(m_FadeStartColor, ParticleColor, ratio);
        foreach (var material in m_ParticleMaterials) material.Tint = mixed;
    }

    protected virtual void FadeInUpdate(float ratio) { }

    protected virtual void FadeOutUpdate(float ratio)
    {
        foreach (var material in m_ParticleMaterials) material.Tint = material.Tint with { A = (1 - ratio) * m_FadeStartAlpha };
    }

    protected virtual void OnFadeInDone() { }
    protected virtual void OnFadeOutDone() { }
    protected virtual void UpdateParticles() { }
    protected virtual Vector3 ClampParticlePosition(Vector3 position) => position;

    protected static float PathHeightAt(Vector3 position)
    {
        int point = FrameUpdateVariables.FindClosestPathPointIndex(position);
        return point < 0 ? 0 : FrameUpdateVariables.PathPoints[point].Y;
    }
}
