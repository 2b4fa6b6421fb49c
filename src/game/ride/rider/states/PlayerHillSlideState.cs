using System.Collections;
using Vorel.Configurations;
using Vorel.Patterns.GameEvents;
using Vorel.Types;

namespace Velmora;

/// <summary>Sliding downhill boosts the horse beyond its top speed. Both halves of a slide share the progress of the boost.</summary>
public abstract class PlayerHillSlideState : PlayerState
{
    public const string CONFIG_KEY_SPEED_MULTIPLIER = "HillSlide_MaxSpeedMultiplier", MAX_SPEED_SCALE_KEY_HILLSLIDE = "HillSlideScale";

    static float m_MaxSpeedIncrement, m_CurrentRatio;
    static bool m_IsConfigLoaded;

    static PlayerHillSlideState() => Statics.OnReset(() => (m_MaxSpeedIncrement, m_CurrentRatio, m_IsConfigLoaded) = (0, 0, false));

    protected float m_BeginRatio;
    public float BeginRatio => m_BeginRatio;

    /// <summary>There is no boost without a setting, or with one that would slow the horse down.</summary>
    public static float GetMaxSpeedIncrement()
    {
        if (m_IsConfigLoaded) return m_MaxSpeedIncrement;
        m_IsConfigLoaded = true;
        float multiplier = DataParser.GetSetting(CONFIG_KEY_SPEED_MULTIPLIER, 1);
        return m_MaxSpeedIncrement = multiplier >= 1 && float.IsFinite(multiplier) ? multiplier - 1 : 0;
    }

    /// <summary>Resets the boost, as the last ride may have ended on a slope.</summary>
    public override void AssignContext(Vorel.Patterns.States.Context context)
    {
        base.AssignContext(context);
        m_CurrentRatio = 0;
    }

    public override void OnBegin()
    {
        base.OnBegin();
        m_BeginRatio = m_CurrentRatio;
    }

    public void UpdateMaxSpeedScale(float ratio)
    {
        m_CurrentRatio = ratio;
        m_PlayerContext.SetMaxSpeedScale(MAX_SPEED_SCALE_KEY_HILLSLIDE, 1 + GetMaxSpeedIncrement() * ratio);
    }
}

/// <summary>Accelerates down the slope: first to full speed, then beyond it.</summary>
public sealed class PlayerHillSlideAccelerationState : PlayerHillSlideState
{
    const string CONFIG_KEY_ACCELERATION_CURVE = "HillSlide_AccelerationCurve", CONFIG_KEY_INCREASE_TIME = "HillSlide_MaxSpeedIncreaseTime";
    static readonly MinMaxFloat MIN_MAX_DUST_SIZE = new(0.5f, 2);

    [Stored] public Particles? m_SpeedEffect, m_DustEffect;
    [Stored] public float m_AccelerationTime = 1;

    float m_OriginalEmission = 1, m_TimeSinceStart, m_TargetTime = 1;
    bool m_IsInitialized;
    SpeedCurve m_Acceleration = new();
    readonly InterpolateValue m_AccelerationInterpolation = new();

    public override void OnBegin()
    {
        base.OnBegin();
        if (!m_IsInitialized) Prepare();
        m_AccelerationInterpolation.StopInterpolation();
        float ratio = m_PlayerContext.CurrentSpeedRatio;
        if (ratio < 1) m_AccelerationInterpolation.StartSpeedInterpolation(ratio, 1, m_Acceleration.m_SpeedOfIncrease, m_Acceleration.m_Easetype);
        else StartEffects();
        m_TimeSinceStart = 0;
        m_TargetTime = (1 - m_BeginRatio) * m_AccelerationTime;
    }

    void Prepare()
    {
        m_IsInitialized = true;
        if (ConfigurationManager.Instance.GetValue<ArrayList?>(CONFIG_KEY_ACCELERATION_CURVE, null) is { } curve) m_Acceleration = new(curve);
        m_AccelerationTime = DataParser.GetSetting(CONFIG_KEY_INCREASE_TIME, m_AccelerationTime);
        if (m_DustEffect == null) return;
        m_DustEffect.StartSize = m_DustEffect.StartSize with { Factor = MIN_MAX_DUST_SIZE.Min };
        m_OriginalEmission = m_DustEffect.EmissionPerDistance.Factor;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (m_AccelerationInterpolation.IsInterpolating)
        {
            m_PlayerContext.CurrentSpeedRatio = m_AccelerationInterpolation.GetValue();
            if (!m_AccelerationInterpolation.IsInterpolating) StartEffects();
        }
        else
        {
            if (m_TimeSinceStart < m_TargetTime) Boost();
            m_PlayerContext.CurrentSpeedRatio = 1;
        }
        FrameUpdateVariables.SetSpeed(m_PlayerContext.CurrentSpeedRatio);
    }

    void Boost()
    {
        m_TimeSinceStart += Time.Delta;
        float f = Math.Clamp(m_TimeSinceStart / m_TargetTime, 0, 1);
        UpdateMaxSpeedScale(m_BeginRatio + (1 - m_BeginRatio) * f);
        if (m_DustEffect is not { Exists: true }) return;
        m_DustEffect.StartSize = m_DustEffect.StartSize with { Factor = MIN_MAX_DUST_SIZE.Lerp(f) };
        m_DustEffect.EmissionPerDistance = m_DustEffect.EmissionPerDistance with { Factor = f * m_OriginalEmission };
    }

    void StartEffects()
    {
        m_PlayerContext.PlayTopSpeedEffects();
        m_SpeedEffect?.Play();
        if (m_DustEffect is not { Exists: true }) return;
        m_DustEffect.EmissionPerDistance = m_DustEffect.EmissionPerDistance with { Factor = 0 };
        m_DustEffect.Play();
    }

    public override void OnEnd()
    {
        base.OnEnd();
        m_SpeedEffect?.Stop();
        m_DustEffect.IfExists()?.Stop();
    }
}

/// <summary>On flat ground again: removes the boost, then any speed above the horse's own top speed, unless a charge goes on.</summary>
public sealed class PlayerHillSlideDecelerationState : PlayerHillSlideState
{
    const string CONFIG_KEY_DECREASE_TIME = "HillSlide_MaxSpeedDecreaseTime";
    const float DECELERATION_TO_RATIO = 0.4f;

    [Stored] public float m_DecelerationTime = 1;

    bool m_IsInitialized;
    float m_TimeSinceStart, m_TimeToReduceHillslideSpeed = 1;

    public override void OnBegin()
    {
        base.OnBegin();
        if (!m_IsInitialized) m_DecelerationTime = DataParser.GetSetting(CONFIG_KEY_DECREASE_TIME, m_DecelerationTime);
        m_IsInitialized = true;
        m_TimeSinceStart = 0;
        m_TimeToReduceHillslideSpeed = m_BeginRatio * m_DecelerationTime;
        if (m_PlayerContext.FailedDuringHillslide) GameEvents.Fire(CustomGameEvent.OnHillSlideFailed, this);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_TimeSinceStart += Time.Delta;
        if (m_TimeSinceStart <= m_TimeToReduceHillslideSpeed)
            UpdateMaxSpeedScale(m_BeginRatio * (1 - Math.Clamp(m_TimeSinceStart / m_TimeToReduceHillslideSpeed, 0, 1)));
        else
        {
            float top = m_PlayerContext.IsCharging ? 1 : m_PlayerContext.RatioForTopSpeed;
            if (m_PlayerContext.CurrentSpeedRatio <= top)
            {
                IsDone = true;
                return;
            }
            m_PlayerContext.CurrentSpeedRatio = Math.Clamp(m_PlayerContext.CurrentSpeedRatio - DECELERATION_TO_RATIO * Time.Delta, top, 1);
        }
        FrameUpdateVariables.SetSpeed(m_PlayerContext.CurrentSpeedRatio);
    }

    public override void OnEnd()
    {
        base.OnEnd();
        UpdateMaxSpeedScale(0);
    }

    public override string GetNextStateId() =>
        m_PlayerContext.FailedDuringHillslide ? ePlayerStateId.FAILEDRUN_STATE
        : m_PlayerContext.IsCharging ? ePlayerStateId.CONTROLLED_SPEED_STATE
        : m_PlayerContext.CurrentSpeedRatio < m_PlayerContext.RatioForTopSpeed ? ePlayerStateId.ACCELERATION_STATE
        : ePlayerStateId.TOP_SPEED_STATE;
}
