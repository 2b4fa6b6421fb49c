using Vorel.Extensions;

namespace Velmora;

/// <summary>The trail of a groomed horse: sparks that increase with its speed, and extra ones at top speed.</summary>
public class BrushTrail : Component
{
    /// <summary>A particle system whose alpha and emission rates are scaled by a visibility factor.</summary>
    public sealed class ParticleEffect
    {
        public const float MIN_EMISSION_RATIO = 0;

        readonly float m_DefaultRateOverTime = 1, m_DefaultRateOverDistance = 1;

        public Particles? ParticleSystem { get; }

        public ParticleEffect(Particles? particleSystem, float visibility)
        {
            ParticleSystem = particleSystem;
            if (particleSystem == null) return;
            particleSystem.StartColorMin = Faded(particleSystem.StartColorMin, visibility);
            if (particleSystem.StartColorMax is { } high) particleSystem.StartColorMax = Faded(high, visibility);
            m_DefaultRateOverTime = particleSystem.EmissionRate.Factor * visibility;
            m_DefaultRateOverDistance = particleSystem.EmissionPerDistance.Factor * visibility;
        }

        static Gradient Faded(Gradient? gradient, float visibility)
        {
            gradient ??= new Gradient((0, new(1, 1, 1)));
            (float, Color) Key(float t) => (t, gradient.Evaluate(t) with { A = gradient.Evaluate(t).A * visibility });
            return new(Key(0), Key(0.25f), Key(0.5f), Key(0.75f), Key(1));
        }

        public void UpdateIntensity(float effectRatio)
        {
            if (ParticleSystem == null) return;
            float ratio = MIN_EMISSION_RATIO + (1 - MIN_EMISSION_RATIO) * effectRatio;
            ParticleSystem.EmissionRate = ParticleSystem.EmissionRate with { Factor = ratio * m_DefaultRateOverTime };
            ParticleSystem.EmissionPerDistance = ParticleSystem.EmissionPerDistance with { Factor = ratio * m_DefaultRateOverDistance };
        }
    }

    [Stored] public List<Particles> m_RegularParticles = [], m_SuperParticles = [];
    [Stored] public string m_OverrideAnchorName = "";

    protected List<ParticleEffect> m_RegularEffects = [], m_SuperEffects = [];

    public string OverrideAnchorName => m_OverrideAnchorName;

    public virtual void Initialize(float visibility)
    {
        m_RegularEffects = m_RegularParticles.ConvertAll(it => new ParticleEffect(it, visibility));
        m_SuperEffects = m_SuperParticles.ConvertAll(it => new ParticleEffect(it, visibility));
    }

    public virtual void UpdateIntensity(float effectRatio)
    {
        foreach (var effect in m_RegularEffects) effect.UpdateIntensity(effectRatio);
    }

    public virtual void ActivateSuperTrail(bool play)
    {
        if (m_SuperParticles.Count == 0 || m_SuperParticles[0].IsPlaying == play) return;
        foreach (var system in m_SuperParticles)
            if (play) system.Play();
            else system.Stop();
    }
}

/// <summary>The shared trail of all plain colors; the brush provides the color ramp.</summary>
public class ColouredBrushTrail : BrushTrail
{
    public const string RAMP_TEXTURE_PATH_FORMAT = "Textures/BrushColourRamps/ColRamp_{0}Particle", PROPERTY_TEXTURE_RAMP = "_RampTex";

    public void Initialize(eBrushId brushId, float visibility)
    {
        Initialize(visibility);
        if (Resources.Load<Texture>(string.Format(RAMP_TEXTURE_PATH_FORMAT, brushId.Value.EnumToAssetName())) is not { } ramp) return;
        SetParticleRampTexture(m_RegularEffects, ramp);
        SetParticleRampTexture(m_SuperEffects, ramp);
    }

    public static void SetParticleRampTexture(List<ParticleEffect> effects, Texture ramp)
    {
        foreach (var effect in effects) SetParticleRampTexture(effect, ramp);
    }

    public static void SetParticleRampTexture(ParticleEffect effect, Texture ramp)
    {
        if (effect.ParticleSystem != null) SetParticleRampTexture(effect.ParticleSystem, ramp);
    }

    /// <summary>Copies the materials; particle systems that shared a material share its copy.</summary>
    public static void SetParticleRampTexture(Particles particleSystem, Texture ramp)
    {
        var copies = new Dictionary<Material, Material>();
        foreach (var system in particleSystem.Node.FindAll<Particles>(true))
        {
            if (system.SharedMaterial is { } material) system.SharedMaterial = Ramped(material);
            if (system.TrailMaterial is { } trail) system.TrailMaterial = Ramped(trail);
        }

        Material Ramped(Material material)
        {
            if (copies.TryGetValue(material, out var copy)) return copy;
            copy = copies[material] = new(material);
            if (copy.Has(PROPERTY_TEXTURE_RAMP)) copy.Set(PROPERTY_TEXTURE_RAMP, ramp);
            return copy;
        }
    }
}

/// <summary>Also shows ribbons at top speed.</summary>
public class TrailRendererBrushTrail : BrushTrail
{
    [Stored] public List<Node> m_SuperTrails = [];

    public override void ActivateSuperTrail(bool play)
    {
        base.ActivateSuperTrail(play);
        foreach (var trail in m_SuperTrails) trail.Active = play;
    }
}
