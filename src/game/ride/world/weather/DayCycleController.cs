using System.Collections;
using System.Globalization;
using Vorel.Configurations;

namespace Velmora;

/// <summary>The time of day depends on the distance ridden through the biome, not on a clock.</summary>
public class DayCycleController : Component
{
    public enum eTimeOfDay { SUNRISE, DAY, DUSK, NIGHT, DAWN }

    public delegate void OnTimeOfDayChangedDelegate(eTimeOfDay currentTime);

    public const string TIME_OF_DAY_THRESHOLDS_KEY = "TimeOfDayThresholds";
    public const float DEFAULT_SUNRISE_THRESHOLD = 0.2f;
    public const float DEFAULT_DAY_THRESHOLD = 0.5f;
    public const float DEFAULT_DUSK_THRESHOLD = 0.6f;
    public const float DEFAULT_NIGHT_THRESHOLD = 0.9f;

    public OnTimeOfDayChangedDelegate? m_OnTimeOfDayChangedDelegate;

    // Fraction of the distance at which each time of day ends; dawn lasts to the end.
    float[]? m_TimeOfDayThresholds;
    eTimeOfDay m_TimeOfDay;
    float m_CurrentDistance, m_MaxDistance;
    bool m_UpdateDistance = true;

    public eTimeOfDay TimeOfDay => m_TimeOfDay;
    public float DayCycleRatio => m_CurrentDistance / m_MaxDistance;
    public bool IsUpdatingDistance { get => m_UpdateDistance; set => m_UpdateDistance = value; }

    public IReadOnlyList<float> TimeOfDayThresholdKeys
    {
        get
        {
            LoadTimeOfDayThresholds();
            return m_TimeOfDayThresholds!;
        }
    }

    /// <summary>How much of the current time of day has passed. Rises above 1 beyond the biome's end.</summary>
    public float TimeOfDayRatio
    {
        get
        {
            var ends = TimeOfDayThresholdKeys;
            float ratio = DayCycleRatio;
            for (int i = 0; i <= ends.Count; i++)
            {
                float lower = i == 0 ? 0 : ends[i - 1], upper = i == ends.Count ? 1 : ends[i];
                if (ratio >= lower && ratio < upper) return (ratio - lower) / (upper > lower ? upper - lower : 1);
            }
            return (ratio - ends[^1]) / (1 - ends[^1]);
        }
    }

    [Pausable] protected override void OnLateFrame()
    {
        if (m_UpdateDistance) m_CurrentDistance += FrameUpdateVariables.DeltaMovement.Length();
        UpdateTimeOfDay();
    }

    public virtual void Initialize(float distanceToCover)
    {
        m_MaxDistance = distanceToCover;
        m_CurrentDistance = 0;
        LoadTimeOfDayThresholds();
    }

    /// <summary>Starts at this fraction of a day instead of at sunrise.</summary>
    public virtual void BeginAt(float ratio)
    {
        m_CurrentDistance = Math.Clamp(ratio, 0, 1) * m_MaxDistance;
        UpdateTimeOfDay();
    }

    public void LoadTimeOfDayThresholds()
    {
        if (m_TimeOfDayThresholds != null) return;
        m_TimeOfDayThresholds = [DEFAULT_SUNRISE_THRESHOLD, DEFAULT_DAY_THRESHOLD, DEFAULT_DUSK_THRESHOLD, DEFAULT_NIGHT_THRESHOLD];
        if (ConfigurationManager.Instance.GetValue<IList?>(TIME_OF_DAY_THRESHOLDS_KEY, null) is not { } configured
            || configured.Count != m_TimeOfDayThresholds.Length)
            return;
        float[] ends = new float[configured.Count];
        for (int i = 0; i < ends.Length; i++)
        {
            if (!float.TryParse(Convert.ToString(configured[i], CultureInfo.InvariantCulture), CultureInfo.InvariantCulture, out ends[i])) return;
            if (i > 0 && ends[i] <= ends[i - 1]) return;
        }
        m_TimeOfDayThresholds = ends;
    }

    public void UpdateTimeOfDay()
    {
        var ends = TimeOfDayThresholdKeys;
        var before = m_TimeOfDay;
        float ratio = DayCycleRatio;
        m_TimeOfDay = eTimeOfDay.DAWN;
        for (int i = 0; i < ends.Count; i++)
        {
            if (!(ends[i] > ratio)) continue;
            m_TimeOfDay = (eTimeOfDay)i;
            break;
        }
        if (m_TimeOfDay != before) TriggerTimeOfDayChange();
    }

    public virtual void TriggerTimeOfDayChange() => m_OnTimeOfDayChangedDelegate?.Invoke(m_TimeOfDay);

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"DayCycleController\n\nTime of Day : {m_TimeOfDay}\nCycle Ratio : {DayCycleRatio:F2}\nDistance Covered : {m_CurrentDistance:F0}\nBiome Length : {m_MaxDistance:F0}");
}
