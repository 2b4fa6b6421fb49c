using System.Collections;
using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Configurations;

namespace Velmora;

/// <summary>Speed is stored as a ratio between start and top speed. Scale factors raise the top speed for a while.</summary>
public sealed partial class PlayerContext
{
    public const string TOP_SPEED_SFX_TAG = "TopSpeedSFX", SpeedGainKey = "Way";
    const string CONFIG_KEY_MAX_SPEED = "MaxSpeed", CONFIG_KEY_START_SPEED = "StartSpeed", CONFIG_KEY_LETHAL_SLOWDOWN_RATIOS = "LethalSlowdownRatios",
        CONFIG_KEY_NON_LETHAL_SLOWDOWN_RATE = "NonLethalSlowdownRate", CONFIG_KEY_NON_LETHAL_MIN_SPEED_RATIO = "NonLethalMinSpeedRatio";
    const string CONFIG_KEY_SPEED_GAIN = "SpeedGain", CONFIG_KEY_SPEED_GAIN_DISTANCE = "DistanceOfSpeedGain";
    const float DEFAULT_MAX_SPEED = 32, MinTopSpeed = 8, MaxTopSpeed = 100, MaxStartingRatio = 0.3f;
    static readonly float[] DEFAULT_LETHAL_SLOWDOWN_RATIOS = [0.3f, 0.45f];

    [Stored] public Particles? m_TopSpeedEffect;
    [Stored] public Sound? m_TopSpeedSFX_Start, m_TopSpeedSFX_Loop, m_TopSpeedSFX_End;

    float m_MaxSpeed = DEFAULT_MAX_SPEED, m_MaxSpeedScale = 1, m_NonLethalSlowdownRate = 0.15f, m_MinSpeedRatioForSlowdown = 0.4f;
    readonly Dictionary<string, float> m_MaxSpeedScales = [];
    readonly List<float> m_LethalSlowdownRatios = [];
    float speedGain, speedGainDistance;
    bool m_IsTopSpeedEffectActive;

    public float CurrentSpeedRatio { get; set; }
    public float RatioForTopSpeed { get; set; } = 1;
    public float BaseMaxSpeed => m_MaxSpeed;
    public float MaxSpeed => m_MaxSpeed * m_MaxSpeedScale;
    public float MaxSpeedScale => CurrentSpeedRatio >= 1 ? m_MaxSpeedScale : 1;
    public float StartSpeed => MathF.Min(DataParser.GetSetting(CONFIG_KEY_START_SPEED, 0), m_MaxSpeed);
    public bool IsCharging => GetMaxSpeedScale(PowerupChargeContext.CHARGE_SCALE_KEY) > 1;
    public bool IsStarting => IsInState(ePlayerStateId.ACCELERATION_STATE) && CurrentSpeedRatio < MaxStartingRatio;

    void LoadSpeeds()
    {
        // a road that moves by hundreds of units per frame could not be built
        m_MaxSpeed = Math.Clamp(DataParser.GetSetting(CONFIG_KEY_MAX_SPEED, DEFAULT_MAX_SPEED), MinTopSpeed, MaxTopSpeed);
        FrameUpdateVariables.InitializeSpeeds(MaxSpeed, StartSpeed);
        speedGain = MathF.Min(DataParser.GetSetting(CONFIG_KEY_SPEED_GAIN, 0), MaxTopSpeed / m_MaxSpeed - 1);
        speedGainDistance = MathF.Max(DataParser.GetSetting(CONFIG_KEY_SPEED_GAIN_DISTANCE, 0), 1);
        LoadSlowdowns();
        CurrentSpeedRatio = 0;
    }

    void LoadSlowdowns()
    {
        if (m_LethalSlowdownRatios.Count == 0)
        {
            if (ConfigurationManager.Instance.GetValue<ArrayList?>(CONFIG_KEY_LETHAL_SLOWDOWN_RATIOS, null) is { } ratios)
            {
                foreach (object? entry in ratios)
                    if (DataParser.TryParseFloat(entry, out float ratio) && !m_LethalSlowdownRatios.Contains(ratio)) m_LethalSlowdownRatios.Add(ratio);
            }
            else m_LethalSlowdownRatios.AddRange(DEFAULT_LETHAL_SLOWDOWN_RATIOS);
        }
        m_LethalSlowdownRatios.Sort();
        m_NonLethalSlowdownRate = DataParser.GetSetting(CONFIG_KEY_NON_LETHAL_SLOWDOWN_RATE, 0.15f);
        m_MinSpeedRatioForSlowdown = DataParser.GetSetting(CONFIG_KEY_NON_LETHAL_MIN_SPEED_RATIO, 0.4f);
    }

    public float GetMaxSpeedScale(string key) => m_MaxSpeedScales.GetValueOrDefault(key, 1);

    public void SetMaxSpeedScale(string key, float scale)
    {
        m_MaxSpeedScales[key] = scale;
        m_MaxSpeedScale = 1;
        foreach (float factor in m_MaxSpeedScales.Values) m_MaxSpeedScale += factor - 1;
    }

    /// <summary>Raises the top speed with the distance covered, so that a ride gets faster.</summary>
    public void UpdateSpeedGain() =>
        SetMaxSpeedScale(SpeedGainKey, 1 + speedGain * Math.Clamp(FrameUpdateVariables.CurrentDistanceTraveled / speedGainDistance, 0, 1));

    /// <summary>Slows the horse down to the next lower of a few set speeds, after a collision.</summary>
    public void SetOnCollisionSpeed()
    {
        for (int i = m_LethalSlowdownRatios.Count - 1; i >= 0; i--)
        {
            if (m_LethalSlowdownRatios[i] > CurrentSpeedRatio) continue;
            CurrentSpeedRatio = m_LethalSlowdownRatios[i];
            break;
        }
        CurrentSpeedRatio = MathF.Min(CurrentSpeedRatio, RatioForTopSpeed);
        FrameUpdateVariables.SetSpeed(CurrentSpeedRatio);
    }

    public void PlayTopSpeedEffects()
    {
        if (RatioForTopSpeed < 1 || FrameUpdateVariables.IsSideScrolling || m_IsTopSpeedEffectActive) return;
        VelmoraAnalyticsEvents.SpeedBoostActivated = true;
        m_TopSpeedEffect?.Play();
        AudioManager.Current?.PlayLoopingSFX(TOP_SPEED_SFX_TAG, m_TopSpeedSFX_Start, m_TopSpeedSFX_Loop, m_TopSpeedSFX_End, 1, false);
        m_IsTopSpeedEffectActive = true;
    }

    public void StopTopSpeedEffects(bool immediately)
    {
        if (!m_IsTopSpeedEffectActive) return;
        m_TopSpeedEffect?.Stop();
        if (immediately) AudioManager.Current?.RemoveLoopingSFX(TOP_SPEED_SFX_TAG);
        else AudioManager.Current?.StopLoopingSFX(TOP_SPEED_SFX_TAG, false);
        m_IsTopSpeedEffectActive = false;
    }
}
