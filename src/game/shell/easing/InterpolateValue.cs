namespace Velmora;

/// <summary>Moves a number from a start to a target along a named easing curve. Its owner starts it and reads it once per frame.</summary>
public partial class InterpolateValue
{
    public enum EaseType
    {
        Linear, QuadIn, QuadOut, QuadInOut, CubeIn, CubeOut, CubeInOut, CircIn, CircOut, CircInOut, ExpoIn, ExpoOut, ExpoInOut,
        QuadPlateau, CubePlateau, ExpoPlateau,
    }

    public delegate float Curve(float t, float c, float s);

    const float IDLE = -1;

    public static readonly EaseType[] DEFAULT_EASE_TYPES = [.. Enum.GetValues<EaseType>().Where(type => type < EaseType.QuadPlateau)];
    public static readonly EaseType[] PLATEAU_EASE_TYPES = [EaseType.QuadPlateau, EaseType.CubePlateau, EaseType.ExpoPlateau];
    public static readonly List<EaseType> ALL_PLATEAU_EASE_TYPES = [.. PLATEAU_EASE_TYPES];

    public static readonly IReadOnlyDictionary<EaseType, Curve> SPEED_INTERPOLATION_FUNCTIONS = new Dictionary<EaseType, Curve>
    {
        [EaseType.Linear] = Linear, [EaseType.QuadIn] = QuadIn, [EaseType.QuadOut] = QuadOut, [EaseType.QuadInOut] = QuadInOut,
        [EaseType.CubeIn] = CubeIn, [EaseType.CubeOut] = CubeOut, [EaseType.CubeInOut] = CubeInOut,
        [EaseType.CircIn] = CircIn, [EaseType.CircOut] = CircOut, [EaseType.CircInOut] = CircInOut,
        [EaseType.ExpoIn] = ExpoIn, [EaseType.ExpoOut] = ExpoOut, [EaseType.ExpoInOut] = ExpoInOut,
        [EaseType.QuadPlateau] = QuadPlateau, [EaseType.CubePlateau] = CubePlateau, [EaseType.ExpoPlateau] = ExpoPlateau,
    };

    /// <summary>Only these can be retargeted midway without a jump.</summary>
    public static readonly IReadOnlyDictionary<EaseType, Curve> INVERSE_INTERPOLATION_FUNCTIONS = new Dictionary<EaseType, Curve>
    {
        [EaseType.Linear] = InverseLinear, [EaseType.QuadIn] = InverseQuadIn,
    };

    EaseType m_EaseType;
    float m_CurrentEaseTime = IDLE, m_TimeScale = 1, m_InterpolationDuration, m_ValueModifier = 1, m_StartValue, m_TargetValue;

    public float TimeScale { get => m_TimeScale; set => m_TimeScale = value; }
    public float StartValue => m_StartValue;
    public float TargetValue => m_TargetValue;
    public bool IsInterpolating => m_CurrentEaseTime != IDLE;
    public float CurrentRatio => IsInterpolating && m_InterpolationDuration > 0 ? Math.Clamp(m_CurrentEaseTime / m_InterpolationDuration, 0, 1) : 0;

    public void StartDurationInterpolation(float startValue, float targetValue, float duration, EaseType? easeType = null)
    {
        if (easeType is { } type && IsPlateau(type)) StartPlateauDurationInterpolation(startValue, targetValue, duration, type);
        else Begin(easeType ?? m_EaseType, startValue, targetValue, targetValue - startValue, duration);
    }

    public void StartPlateauDurationInterpolation(float startValue, float apex, float duration, EaseType easeType)
    {
        if (IsPlateau(easeType)) Begin(easeType, startValue, startValue, apex, duration);
        else StartDurationInterpolation(startValue, apex, duration, easeType);
    }

    public void StartSpeedInterpolation(float startValue, float targetValue, float speed, EaseType? easeType = null)
    {
        if (easeType is { } type && IsPlateau(type)) StartPlateauSpeedInterpolation(startValue, targetValue, speed, type);
        else StartDurationInterpolation(startValue, targetValue, Duration(targetValue - startValue, speed), easeType);
    }

    public void StartPlateauSpeedInterpolation(float startValue, float apex, float speed, EaseType easeType)
    {
        if (IsPlateau(easeType)) StartPlateauDurationInterpolation(startValue, apex, Duration(2 * (apex - startValue), speed), easeType);
        else StartSpeedInterpolation(startValue, apex, speed, easeType);
    }

    void Begin(EaseType type, float start, float target, float modifier, float duration)
    {
        m_EaseType = type;
        m_StartValue = start;
        m_TargetValue = target;
        m_ValueModifier = modifier;
        m_InterpolationDuration = duration;
        m_CurrentEaseTime = duration <= 0 ? IDLE : 0;
    }

    /// <summary>Continues from the current value toward the new target.</summary>
    public void ModifyDurationInterpolation(float targetValue, float duration)
    {
        if (!INVERSE_INTERPOLATION_FUNCTIONS.ContainsKey(m_EaseType)) return;
        float currentValue = GetValue(m_EaseType, CurrentRatio, m_ValueModifier, m_StartValue);
        m_TargetValue = targetValue;
        m_ValueModifier = targetValue - m_StartValue;
        m_InterpolationDuration = duration;
        float ratio = GetRatio(m_EaseType, currentValue, m_ValueModifier, m_StartValue);
        if (IsInterpolating) m_CurrentEaseTime = duration <= 0 ? IDLE : float.IsFinite(ratio) ? ratio * duration : 0;
    }

    public void ModifySpeedInterpolation(float targetValue, float speed) =>
        ModifyDurationInterpolation(targetValue, Duration(targetValue - m_StartValue, speed));

    public void SetCurrentInterpolationValue(float value)
    {
        if (!INVERSE_INTERPOLATION_FUNCTIONS.ContainsKey(m_EaseType)) return;
        float ratio = GetRatio(m_EaseType, value, m_ValueModifier, m_StartValue);
        m_CurrentEaseTime = float.IsNaN(ratio) ? 0 : Math.Clamp(ratio, 0, 1) * m_InterpolationDuration;          // value before start, or zero range
    }

    public void StopInterpolation() => m_CurrentEaseTime = IDLE;

    public void Reset()
    {
        if (IsInterpolating) m_CurrentEaseTime = 0;
    }

    /// <summary>Advances by one frame; call it exactly once per frame.</summary>
    public float GetValue()
    {
        if (!IsInterpolating) return GetDefaultValue();
        m_CurrentEaseTime += Time.Delta * m_TimeScale;
        if (m_CurrentEaseTime < m_InterpolationDuration)
            return GetValue(m_EaseType, m_CurrentEaseTime / m_InterpolationDuration, m_ValueModifier, m_StartValue);
        m_CurrentEaseTime = IDLE;
        return GetDefaultValue();
    }

    public float GetDefaultValue() => IsPlateau(m_EaseType) ? m_StartValue : m_TargetValue;

    public static float GetValue(EaseType easeType, float ratio, float modifier, float startValue) =>
        SPEED_INTERPOLATION_FUNCTIONS.TryGetValue(easeType, out var curve) ? curve(ratio, modifier, startValue) : startValue;

    public static float GetRatio(EaseType easeType, float value, float modifier, float startValue) =>
        INVERSE_INTERPOLATION_FUNCTIONS.TryGetValue(easeType, out var curve) ? curve(value, modifier, startValue) : 0;

    static bool IsPlateau(EaseType type) => type >= EaseType.QuadPlateau;
    static float Duration(float distance, float speed) => speed == 0 ? 0 : MathF.Abs(distance) / speed;
}
