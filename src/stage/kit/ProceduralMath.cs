namespace Velmora.Stage;

/// <summary>Short helpers for procedural content: vectors, colors, blending, and repeatable random numbers.</summary>
public static class ProceduralMath
{
    public static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>A color from 0xRRGGBB. Colors are vectors here, since they are mixed and multiplied all the time.</summary>
    public static Vector3 Hex(int rgb) => new((rgb >> 16 & 255) / 255f, (rgb >> 8 & 255) / 255f, (rgb & 255) / 255f);

    public static Color32 ToColor32(Vector3 color, float alpha = 1) => new(ToByte(color.X), ToByte(color.Y), ToByte(color.Z), ToByte(alpha));

    public static Color ToColor(Vector3 color, float alpha = 1) => new(color.X, color.Y, color.Z, alpha);

    static byte ToByte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);

    public static Vector3 Mix(Vector3 a, Vector3 b, float t) => Vector3.Lerp(a, b, Math.Clamp(t, 0, 1));

    /// <summary>Not clamped, so that shapes may overshoot their ends.</summary>
    public static float Mix(float a, float b, float t) => a + (b - a) * t;

    /// <summary>0 at a, 1 at b, smooth at both ends; also falls when a is above b.</summary>
    public static float SmoothStep(float a, float b, float x)
    {
        x = Math.Clamp((x - a) / (b - a), 0, 1);
        return x * x * (3 - 2 * x);
    }

    public static float Frac(float x) => x - MathF.Floor(x);

    /// <summary>Radians: about z, then x, then y.</summary>
    public static Quaternion Euler(float x, float y = 0, float z = 0) => Quaternion.CreateFromYawPitchRoll(y, x, z);

    /// <summary>A random number from 0 to 1 that is always the same for n, so that scattered objects stay where they are.</summary>
    public static float Hash(int n)
    {
        uint h = (uint)n * 747796405u + 2891336453u;
        h = (h >> (int)(h >> 28) + 4 ^ h) * 277803737u;
        return (h >> 22 ^ h) / 4294967296f;
    }

    /// <summary>Smooth value noise, 0 to 1, one hill per unit.</summary>
    public static float Noise(float x, float y, float z = 0)
    {
        int i = (int)MathF.Floor(x), j = (int)MathF.Floor(y), k = (int)MathF.Floor(z);
        x = SmoothStep(0, 1, x - i);
        y = SmoothStep(0, 1, y - j);
        z = SmoothStep(0, 1, z - k);
        float At(int a, int b, int c) => Hash((i + a) * 73 + (j + b) * 9277 + (k + c) * 26699);
        float near = Mix(Mix(At(0, 0, 0), At(1, 0, 0), x), Mix(At(0, 1, 0), At(1, 1, 0), x), y);
        float far = Mix(Mix(At(0, 0, 1), At(1, 0, 1), x), Mix(At(0, 1, 1), At(1, 1, 1), x), y);
        return Mix(near, far, z);
    }

    /// <summary>Fractal noise, 0 to 1.</summary>
    public static float Fbm(float x, float y, float z = 0, int octaves = 4)
    {
        float sum = 0, amplitude = 0.5f;
        for (int i = 0; i < octaves; i++)
        {
            sum += amplitude * Noise(x, y, z);
            amplitude *= 0.5f;
            (x, y, z) = (x * 2.03f + 7, y * 2.03f + 3, z * 2.03f);
        }
        return sum / (1 - amplitude * 2);
    }

    /// <summary>A smooth curve through all points, t from 0 to 1.</summary>
    public static Vector3 CatmullRom(Vector3[] points, float t)
    {
        float f = Math.Clamp(t, 0, 1) * (points.Length - 1);
        int i = Math.Min((int)f, points.Length - 2);
        f -= i;
        Vector3 b = points[i], c = points[i + 1];
        Vector3 a = i > 0 ? points[i - 1] : b * 2 - c, d = i + 2 < points.Length ? points[i + 2] : c * 2 - b;
        return 0.5f * (2 * b + (c - a) * f + (2 * a - 5 * b + 4 * c - d) * f * f + (3 * b - a - 3 * c + d) * f * f * f);
    }

    /// <summary>Direction of that curve at t.</summary>
    public static Vector3 Tangent(Vector3[] points, float t, float reach = 0.02f) =>
        Vector3.Normalize(CatmullRom(points, MathF.Min(1, t + reach)) - CatmullRom(points, MathF.Max(0, t - reach)));
}
