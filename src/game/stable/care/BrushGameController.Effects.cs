using Vorel.Audio;

namespace Velmora;

/// <summary>Sounds and particles of the brush.</summary>
public partial class BrushGameController
{
    public const string COLOR_RAMP_PATH = "Textures/BrushColourRamps/ColRamp_{0}Particle",
        REVEAL_PARTICLE_SYSTEM_PATH = "Prefabs/Scenes/Stable/BrushTrails/{0}BrushReveal",
        BRUSH_FOLLOW_PARTICLE_SYSTEM_PATH = "Prefabs/Scenes/Stable/BrushTrails/{0}FollowParticleSystem",
        PROPERTY_TEXTURE_RAMP = "_RampTex", COLOR_RAMP_PARTICLE_PREFIX = "ColorRamp";
    public const string BRUSH_SFX_TAG = "Brush_Sfx", PARTICLE_SFX_TAG = "Particle_Sfx";

    [Stored] public Node? m_RevealParticleAnchor, m_FollowParticleAnchor;
    [Stored] public Sound? m_BrushSFX, m_ParticleSFXStart, m_ParticleSFXLoop, m_ParticleSFXEnd;
    const float StrokeTime = 0.4f, MinStrokeLength = 12;

    Particles? m_BrushSparkle, m_BrushParticleReveal;
    Vector3 previousStrokePosition, previousStrokeOffset;

    void SetUpBrushSpecificParticles(string brushId)
    {
        if (brushId == eBrushId.DEFAULT.Value)
        {
            m_BrushSparkle = CreateParticles(BRUSH_FOLLOW_PARTICLE_SYSTEM_PATH, "", m_FollowParticleAnchor);
            return;
        }
        bool isColored = eBrushId.COLOURED_VARIANTS.Exists(it => it.Value == brushId);
        string prefix = isColored ? COLOR_RAMP_PARTICLE_PREFIX : brushId;
        m_BrushParticleReveal = CreateParticles(REVEAL_PARTICLE_SYSTEM_PATH, prefix, m_RevealParticleAnchor);
        m_BrushSparkle = CreateParticles(BRUSH_FOLLOW_PARTICLE_SYSTEM_PATH, prefix, isColored ? m_FollowParticleAnchor : m_RevealParticleAnchor);
        if (!isColored || m_BrushParticleReveal is not { SharedMaterial: { } shared } || m_BrushSparkle == null || !shared.Has(PROPERTY_TEXTURE_RAMP)) return;
        if (Resources.Load<Texture>(string.Format(COLOR_RAMP_PATH, brushId)) is not { } ramp) return;
        var tinted = new Material(shared);
        tinted.Set(PROPERTY_TEXTURE_RAMP, ramp);
        m_BrushParticleReveal.SharedMaterial = m_BrushSparkle.SharedMaterial = tinted;
    }

    static Particles? CreateParticles(string path, string brush, Node? anchor) =>
        Resources.Load<Node>(string.Format(path, brush)) is { } template ? Copy(template, anchor).Find<Particles>(includeInactive: true) : null;

    void PlaySFX()
    {
        var audio = AudioManager.Instance;
        if (!audio.IsLoopingSFXPlaying(BRUSH_SFX_TAG)) audio.PlayLoopingSFX(BRUSH_SFX_TAG, m_BrushSFX, 1, false);
        if (!audio.IsLoopingSFXPlaying(PARTICLE_SFX_TAG))
            audio.PlayLoopingSFX(PARTICLE_SFX_TAG, m_ParticleSFXStart, m_ParticleSFXLoop, m_ParticleSFXEnd, 1, false);
    }

    // The brush sound is a series of strokes, each StrokeTime long. Skips to the next one whenever the brush reverses its direction.
    void SyncStrokeSound(Vector3 position)
    {
        var offset = position - previousStrokePosition;
        if (offset.Length() < MinStrokeLength) return;
        if (Vector3.Dot(offset, previousStrokeOffset) < 0 && AudioManager.Instance.LoopingSFXs.TryGetValue(BRUSH_SFX_TAG, out var loopingSFX)
            && loopingSFX.LoopAudioSource is { Sound: { } strokes } loop)
            loop.Position = (MathF.Floor(loop.Position / StrokeTime) + 1) * StrokeTime % strokes.Length;
        (previousStrokePosition, previousStrokeOffset) = (position, offset);
    }

    void StopSFX()
    {
        AudioManager.Current?.StopLoopingSFX(BRUSH_SFX_TAG, false);
        AudioManager.Current?.StopLoopingSFX(PARTICLE_SFX_TAG, false);
    }

    void StopParticles()
    {
        if (m_BrushSparkle is { IsPlaying: true }) m_BrushSparkle.Stop();
        if (m_BrushParticleReveal is { IsPlaying: true }) m_BrushParticleReveal.Stop();
        if (m_RevealSmokeCloud is { IsPlaying: true }) m_RevealSmokeCloud.Stop();
    }
}
