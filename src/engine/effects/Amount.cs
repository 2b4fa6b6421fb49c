namespace Engine;

public enum Spread { Constant, Curve, TwoConstants, TwoCurves }

/// <summary>A number that may change over time or differ from one particle to the next. Readable and writable as one value.</summary>
public struct Amount
{
    public Spread Mode;
    public float Min, Max;
    public Curve? Low, High;
    public float Factor;                             // of what comes out

    public Amount() => Factor = 1;

    public static implicit operator Amount(float value) => new() { Min = value, Max = value };
    public static Amount Between(float min, float max) => new() { Mode = Spread.TwoConstants, Min = min, Max = max };

    /// <summary>t: how far along; chance: 0 to 1, this one's place between the two.</summary>
    public readonly float At(float t, float chance) => Mode switch
    {
        Spread.Constant => Max * Factor,
        Spread.TwoConstants => (Min + (Max - Min) * chance) * Factor,
        Spread.Curve => (High?.At(t) ?? 0) * Factor,
        _ => Mix(Low?.At(t) ?? 0, High?.At(t) ?? 0, chance) * Factor,
    };

    static float Mix(float a, float b, float t) => a + (b - a) * t;
}
