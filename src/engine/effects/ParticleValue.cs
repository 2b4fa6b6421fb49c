namespace Engine;

public enum ParticleValueMode { Constant, Curve, TwoConstants, TwoCurves }

/// <summary>A number that may change over time or differ between particles. A plain float converts to a constant.</summary>
public struct ParticleValue
{
    public ParticleValueMode Mode;
    public float Min, Max;
    public Curve? MinCurve, MaxCurve;
    public float Factor;                             // multiplies the result

    public ParticleValue() => Factor = 1;

    public static implicit operator ParticleValue(float value) => new() { Min = value, Max = value };
    public static ParticleValue Between(float min, float max) => new() { Mode = ParticleValueMode.TwoConstants, Min = min, Max = max };

    /// <summary>t: progress, 0 to 1; chance: 0 to 1, where this particle lies between the two values.</summary>
    public readonly float Evaluate(float t, float chance) => Mode switch
    {
        ParticleValueMode.Constant => Max * Factor,
        ParticleValueMode.TwoConstants => (Min + (Max - Min) * chance) * Factor,
        ParticleValueMode.Curve => (MaxCurve?.Evaluate(t) ?? 0) * Factor,
        _ => Lerp(MinCurve?.Evaluate(t) ?? 0, MaxCurve?.Evaluate(t) ?? 0, chance) * Factor,
    };

    static float Lerp(float a, float b, float t) => a + (b - a) * t;
}
