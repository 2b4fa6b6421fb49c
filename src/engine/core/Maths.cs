using System.Numerics;

namespace Engine;

public static class Maths
{
    public static Vector3 Unit(this Vector3 v) => default!;
    public static Vector2 Unit(this Vector2 v) => default!;                               // zero when the length is 1e-5 or less
    public static bool Same(this Vector3 a, Vector3 b) => default!;
    public static bool Same(this Vector2 a, Vector2 b) => default!;
    public static bool Same(this Color a, Color b) => default!;                           // squared distance below 9.9999994e-11
    public static bool Near(float a, float b) => default!;                                // |a-b| < max(1e-6 * max(|a|,|b|), 8 smallest floats)
    public static Quaternion Turned(float x, float y, float z) => default!;               // degrees: about z, then x, then y
    public static Vector3 AnglesOf(Quaternion q) => default!;                             // each 0 to 360
    public static Quaternion Looking(Vector3 forward, Vector3? up = null) => default!;
    public static Quaternion Blend(Quaternion a, Quaternion b, float t) => default!;      // normalised linear, shorter way, t clamped
    public static Vector3 Slerp(Vector3 a, Vector3 b, float t) => default!;               // directions along the arc, lengths linearly
    public static float Lerp(float a, float b, float t) => default!;                      // clamped, as everywhere
    public static float Towards(float from, float to, float step) => default!;
    public static float TowardsAngle(float from, float to, float step) => default!;
    public static float AngleBetween(Quaternion a, Quaternion b) => default!;             // 0 when |dot| is above 0.999999
    public static float SmoothDamp(float from, float to, ref float speed, float time, float delta) => default!;  // critically damped
    public static int NearestPowerOfTwo(int n) => default!;                               // 300 gives 256, 400 gives 512
    public static int HashOf(string name) => default!;                                    // stable, never 0
}
