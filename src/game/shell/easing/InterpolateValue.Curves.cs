namespace Velmora;

/// <summary>The curves. t runs from 0 to 1, s is the start and c the change. Plateau curves reach a at half time and return to s.</summary>
public partial class InterpolateValue
{
    const float DEFAULT_EXPO_BASE = 1024;

    static float m_ExpoBase;

    public static float ExpoBase => m_ExpoBase == 0 ? m_ExpoBase = DEFAULT_EXPO_BASE : m_ExpoBase;

    public static float Linear(float t, float c, float s) => s + c * t;
    public static float QuadIn(float t, float c, float s) => s + c * t * t;
    public static float QuadOut(float t, float c, float s) => s - c * t * (t - 2);
    public static float QuadInOut(float t, float c, float s)
    {
        float u = 2 * t;
        return u < 1 ? s + c / 2 * u * u : s - c / 2 * ((u - 1) * (u - 3) - 1);
    }

    public static float CubeIn(float t, float c, float s) => s + c * t * t * t;
    public static float CubeOut(float t, float c, float s) => s + c * (Cube(t - 1) + 1);
    public static float CubeInOut(float t, float c, float s)
    {
        float u = 2 * t;
        return u < 1 ? s + c / 2 * Cube(u) : s + c / 2 * (Cube(u - 2) + 2);
    }

    public static float CircIn(float t, float c, float s) => s - c * (MathF.Sqrt(1 - t * t) - 1);
    public static float CircOut(float t, float c, float s) => s + c * MathF.Sqrt(1 - (t - 1) * (t - 1));
    public static float CircInOut(float t, float c, float s)
    {
        float u = 2 * t;
        return u < 1 ? s - c / 2 * (MathF.Sqrt(1 - u * u) - 1) : s + c / 2 * (MathF.Sqrt(1 - (u - 2) * (u - 2)) + 1);
    }

    public static float ExpoIn(float t, float c, float s) => s + c * MathF.Pow(ExpoBase, t - 1);
    public static float ExpoOut(float t, float c, float s) => s + c * (1 - MathF.Pow(ExpoBase, -t));
    public static float ExpoInOut(float t, float c, float s)
    {
        float u = 2 * t;
        return u < 1 ? s + c / 2 * MathF.Pow(ExpoBase, u - 1) : s + c / 2 * (2 - MathF.Pow(ExpoBase, 1 - u));
    }

    public static float QuadPlateau(float t, float a, float s) => a + (s - a) * (2 * t - 1) * (2 * t - 1);
    public static float CubePlateau(float t, float a, float s) => s + (a - s) * (Cube(t < 0.5f ? 2 * t - 1 : 1 - 2 * t) + 1);
    public static float ExpoPlateau(float t, float a, float s) => s + (a - s) * (1 - MathF.Pow(ExpoBase, -2 * (t < 0.5f ? t : 1 - t)));

    public static float InverseLinear(float v, float c, float s) => (v - s) / c;
    public static float InverseQuadIn(float v, float c, float s) => MathF.Pow((v - s) / c, 0.5f);

    static float Cube(float x) => x * x * x;
}
