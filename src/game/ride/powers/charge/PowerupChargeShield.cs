using Vorel.Types;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The shield of a charging horse. Air streams past it, in longer and denser lines the faster it goes.</summary>
public class PowerupChargeShield : PowerupShield
{
    static readonly Vector2 DEFAULT_VELOCITY_MULTIPLIERS = new(1, 0.3f), MAX_SPEED_VELOCITY_MULTIPLIERS = Vector2.Zero;

    [Stored] public float m_ShieldRotationSpeed = 10;     // degrees per second
    [Stored] public MinMaxFloat m_SpeedLineEmissionRange = new(20, 60), m_SpeedLineLengthScale = new(80, 200), m_SpeedLineDepthRange = new(-3, -8),
        m_ParticleEffectLengthScale = new(0, 30);

    Vector3 m_SpeedLinePosition, m_VelocityOverLifetime;
    readonly Timer m_ParticleTimer = new(1);
    bool m_IsMaxChargeSpeed;

    public override void Initialize(PlayerContext playerContext)
    {
        base.Initialize(playerContext);
        m_SpeedLinePosition = m_SpeedLines?.Node.LocalPosition ?? default;
        m_VelocityOverLifetime = m_GlowEffect?.Velocity ?? default;
        SetGlowVelocity(DEFAULT_VELOCITY_MULTIPLIERS);
        (m_ParticleTimer.OnUpdate, m_ParticleTimer.OnDone) = (OnTimerUpdate, OnTimerDone);
    }

    [Pausable] protected override void OnFrame() => m_ParticleTimer.Update();

    public override void UpdateShield()
    {
        base.UpdateShield();
        Shield.Rotate(new(0, 0, m_ShieldRotationSpeed * Time.Delta));
    }

    /// <summary>ratio: 0 at the start of the charge, 1 at full speed.</summary>
    public void UpdateShield(float ratio)
    {
        UpdateShield();
        if (m_SpeedLines == null) return;
        ratio = float.IsNaN(ratio) ? 0 : Math.Clamp(ratio, 0, 1);
        m_SpeedLines.Node.LocalPosition = m_SpeedLinePosition with { Z = m_SpeedLineDepthRange.Lerp(ratio) };
        m_SpeedLines.EmissionRate = m_SpeedLineEmissionRange.Lerp(ratio);
        m_SpeedLines.StretchLength = m_SpeedLineLengthScale.Lerp(ratio);
    }

    public void OnEnteringMaxChargeSpeed()
    {
        m_IsMaxChargeSpeed = true;
        if (m_GlowEffect != null)
        {
            SetGlowVelocity(MAX_SPEED_VELOCITY_MULTIPLIERS);
            m_GlowEffect.IsStretched = true;
            m_GlowEffect.StretchLength = m_ParticleEffectLengthScale.Min;
        }
        m_ParticleTimer.Restart();
    }

    public void OnExitingMaxChargeSpeed()
    {
        m_IsMaxChargeSpeed = false;
        m_ParticleTimer.Restart();
    }

    void OnTimerUpdate()
    {
        if (m_GlowEffect != null)
            m_GlowEffect.StretchLength = m_ParticleEffectLengthScale.Lerp(m_IsMaxChargeSpeed ? m_ParticleTimer.Ratio : 1 - m_ParticleTimer.Ratio);
    }

    void OnTimerDone()
    {
        if (m_GlowEffect == null) return;
        if (m_IsMaxChargeSpeed) m_GlowEffect.StretchLength = m_ParticleEffectLengthScale.Max;
        else
        {
            SetGlowVelocity(DEFAULT_VELOCITY_MULTIPLIERS);
            m_GlowEffect.IsStretched = false;
        }
    }

    void SetGlowVelocity(Vector2 multipliers) => m_GlowEffect?.Velocity = m_VelocityOverLifetime * new Vector3(multipliers, 1);

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_ParticleTimer.OnUpdate = m_ParticleTimer.OnDone = null;
    }
}
