namespace Engine;

/// <summary>The shared random number generator: equal seeds give equal rides.</summary>
public static class Rng
{
    static Rng() => Statics.OnReset(() => Seed(1));

    /// <summary>The generator's whole state: restore it to repeat a sequence.</summary>
    public static ulong State { get; set; } = 1;

    public static void Seed(int seed) => State = (uint)seed;

    /// <summary>0 to 1, both inclusive.</summary>
    public static float Value => (Next() >> 8) / (float)0xFFFFFF;

    /// <summary>Both ends inclusive.</summary>
    public static float Range(float low, float high) => low + (high - low) * Value;

    /// <summary>High is exclusive; equal or reversed bounds return low.</summary>
    public static int Range(int low, int high) =>
        high <= low ? low : (int)(low + (long)(((ulong)Next() * (ulong)((long)high - low)) >> 32));

    public static Vector3 InSphere
    {
        get
        {
            while (true)
            {
                var point = new Vector3(Range(-1f, 1f), Range(-1f, 1f), Range(-1f, 1f));
                if (point.LengthSquared() <= 1) return point;
            }
        }
    }

    static uint Next()
    {
        State += 0x9E3779B97F4A7C15;
        ulong mixed = (State ^ (State >> 30)) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
        return (uint)((mixed ^ (mixed >> 31)) >> 32);
    }
}
