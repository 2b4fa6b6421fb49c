using System.Collections;
using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Configurations;

namespace Velmora;

/// <summary>A ratio says where between start and top speed the horse is; factors widen the top for a while.</summary>
public sealed partial class PlayerContext
{
    public const string TOP_SPEED_SFX_TAG = "TopSpeedSFX", WaySpeed = "Way";
    const string CONFIG_KEY_MAX_SPEED = "MaxSpeed", CONFIG_KEY_START_SPEED = "StartSpeed", CONFIG_KEY_LETHAL_SLOWDOWN_RATIOS = "LethalSlowdownRatios",
        CONFIG_KEY_NON_LETHAL_SLOWDOWN_RATE = "NonLethalSlowdownRate", CONFIG_KEY_NON_LETHAL_MIN_SPEED_RATIO = "NonLethalMinSpeedRatio";
    const string CONFIG_KEY_SPEED_GAIN = "SpeedGain", CONFIG_KEY_WAY_TO_GAIN = "DistanceOfSpeedGain";
    const float DEFAULT_MAX_SPEED = 32, SlowestEver = 8, FastestEver = 100, Trot = 0.3f;
    static readonly float[] DEFAULT_LETHAL_SLOWDOWN_RATIOS = [0.3f, 0.45f];

    [Stored] public Particles? m_TopSpeedEffect;
    [Stored] public Sound? m_TopSpeedSFX_Start, m_TopSpeedSFX_Loop, m_TopSpeedSFX_End;

    float m_MaxSpeed = DEFAULT_MAX_SPEED, m_MaxSpeedScale = 1, m_NonLethalSlowdownRate = 0.15f, m_MinSpeedRatioForSlowdown = 0.4f;
    readonly Dictionary<string, float> m_MaxSpeedScales = [];
    readonly List<float> m_LethalSlowdownRatios = [];
    float gain, wayToGain;
    bool m_IsTopSpeedEffectActive;

    public float CurrentSpeedRatio { get; set; }
    public float RatioForTopSpeed { get; set; } = 1;
    public float BaseMaxSpeed => m_MaxSpeed;
    public float MaxSpeed => m_MaxSpeed * m_MaxSpeedScale;
    public float MaxSpeedScale => CurrentSpeedRatio >= 1 ? m_MaxSpeedScale : 1;
    public float StartSpeed => MathF.Min(DataText.Setting(CONFIG_KEY_START_SPEED, 0), m_MaxSpeed);
    public bool IsSettingOut => IsIn(ePlayerStateId.ACCELERATION_STATE) && CurrentSpeedRatio < Trot;

    void LoadSpeeds()
    {
        // a road that moves by hundreds of units a frame could not be built
        m_MaxSpeed = Math.Clamp(DataText.Setting(CONFIG_KEY_MAX_SPEED, DEFAULT_MAX_SPEED), SlowestEver, FastestEver);
        FrameUpdateVariables.InitializeSpeeds(MaxSpeed, StartSpeed);
        gain = MathF.Min(DataText.Setting(CONFIG_KEY_SPEED_GAIN, 0), FastestEver / m_MaxSpeed - 1);
        wayToGain = MathF.Max(DataText.Setting(CONFIG_KEY_WAY_TO_GAIN, 0), 1);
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
                    if (DataText.TryFloat(entry, out float ratio) && !m_LethalSlowdownRatios.Contains(ratio)) m_LethalSlowdownRatios.Add(ratio);
            }
            else m_LethalSlowdownRatios.AddRange(DEFAULT_LETHAL_SLOWDOWN_RATIOS);
        }
        m_LethalSlowdownRatios.Sort();
        m_NonLethalSlowdownRate = DataText.Setting(CONFIG_KEY_NON_LETHAL_SLOWDOWN_RATE, 0.15f);
        m_MinSpeedRatioForSlowdown = DataText.Setting(CONFIG_KEY_NON_LETHAL_MIN_SPEED_RATIO, 0.4f);
    }

    public float GetMaxSpeedScale(string key) => m_MaxSpeedScales.GetValueOrDefault(key, 1);

    public void SetMaxSpeedScale(string key, float scale)
    {
        m_MaxSpeedScales[key] = scale;
        m_MaxSpeedScale = 1;
        foreach (float factor in m_MaxSpeedScales.Values) m_MaxSpeedScale += factor - 1;
    }

    /// <summary>A ride has a rise: the longer the way behind it, the faster the horse can gallop.</summary>
    public void GrowFaster() => SetMaxSpeedScale(WaySpeed, 1 + gain * Math.Clamp(FrameUpdateVariables.CurrentDistanceTraveled / wayToGain, 0, 1));

    /// <summary>After a bump the horse goes on at the next lower of a few paces.</summary>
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
