namespace Engine;

/// <summary>Numbers, directions and rotations. Left-handed space, angles in degrees.</summary>
public static class Maths
{
    const float DegreesToRadians = MathF.PI / 180;

    /// <summary>Returns zero if the length is 1e-5 or less.</summary>
    public static Vector3 Normalized(this Vector3 v) => v.Length() is > 1e-5f and var length ? v / length : default;
    public static Vector2 Normalized(this Vector2 v) => v.Length() is > 1e-5f and var length ? v / length : default;

    const float ToleranceSquared = 9.9999994e-11f;
    public static bool AlmostEquals(this Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < ToleranceSquared;
    public static bool AlmostEquals(this Vector2 a, Vector2 b) => Vector2.DistanceSquared(a, b) < ToleranceSquared;
    public static bool AlmostEquals(this Color a, Color b) =>
        Vector4.DistanceSquared(new(a.R, a.G, a.B, a.A), new(b.R, b.G, b.B, b.A)) < ToleranceSquared;
    public static bool AlmostEquals(float a, float b) =>
        MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    /// <summary>Rotates about z, then x, then y.</summary>
    public static Quaternion FromEuler(float x, float y, float z) =>
        Quaternion.CreateFromYawPitchRoll(y * DegreesToRadians, x * DegreesToRadians, z * DegreesToRadians);

    /// <summary>Each angle is 0 to 360.</summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        q = Quaternion.Normalize(q);
        float sine = 2 * (q.W * q.X - q.Y * q.Z);
        if (MathF.Abs(sine) > 0.999999f)                                                  // gimbal lock, straight up or down: z is merged into y
            return WrapAngle(new Vector3(MathF.CopySign(90, sine), 2 * MathF.Atan2(q.Y, q.W) / DegreesToRadians, 0f));
        return WrapAngle(new Vector3(
            MathF.Asin(sine),
            MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y)),
            MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z))) / DegreesToRadians);
    }

    internal static Vector3 WrapAngle(Vector3 angles) => new(WrapAngle(angles.X), WrapAngle(angles.Y), WrapAngle(angles.Z));
    internal static float WrapAngle(float angle)
    {
        if (angle is >= 0 and < 360) return angle;
        angle -= MathF.Floor(angle / 360) * 360;
        return angle >= 360 ? 0 : angle;
    }

    public static Quaternion LookTo(Vector3 forward, Vector3? up = null)
    {
        var z = forward.Normalized();
        if (z.LengthSquared() < 0.5f) return Quaternion.Identity;
        var x = Vector3.Cross(up ?? Vector3.UnitY, z).Normalized();
        if (x.LengthSquared() < 0.5f) x = Vector3.Cross(MathF.Abs(z.Y) > 0.9f ? -MathF.Sign(z.Y) * Vector3.UnitZ : Vector3.UnitY, z).Normalized();
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    /// <summary>The shortest rotation from one direction to another.</summary>
    internal static Quaternion RotationBetween(Vector3 from, Vector3 to)
    {
        from = from.Normalized();
        to = to.Normalized();
        float dot = Vector3.Dot(from, to);
        if (dot < -0.99999f)
        {
            var axis = Vector3.Cross(MathF.Abs(from.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY, from).Normalized();
            return Quaternion.CreateFromAxisAngle(axis, MathF.PI);
        }
        return Quaternion.Normalize(new(Vector3.Cross(from, to), 1 + dot));
    }

    /// <summary>Normalized linear interpolation, the shorter way, t clamped.</summary>
    public static Quaternion Nlerp(Quaternion a, Quaternion b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        if (Quaternion.Dot(a, b) < 0) b = -b;
        return Quaternion.Normalize(a * (1 - t) + b * t);
    }

    /// <summary>Interpolates the direction along the arc and the length linearly.</summary>
    public static Vector3 Slerp(Vector3 a, Vector3 b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        float from = a.Length(), to = b.Length();
        if (from < 1e-5f || to < 1e-5f) return Vector3.Lerp(a, b, t);
        Vector3 start = a / from, end = b / to;
        float angle = MathF.Acos(Math.Clamp(Vector3.Dot(start, end), -1, 1));
        if (angle < 1e-4f) return Vector3.Lerp(a, b, t);
        var side = (end - start * Vector3.Dot(start, end)).Normalized();
        if (side.LengthSquared() < 0.5f) side = Vector3.Cross(MathF.Abs(start.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX, start).Normalized();
        return (start * MathF.Cos(angle * t) + side * MathF.Sin(angle * t)) * (from + (to - from) * t);
    }

    public static float Lerp(float a, float b, float t) => a + (b - a) * Math.Clamp(t, 0, 1);

    public static float Towards(float from, float to, float step) =>
        MathF.Abs(to - from) <= step ? to : from + MathF.Sign(to - from) * step;

    public static float TowardsAngle(float from, float to, float step)
    {
        float delta = WrapAngle(to - from);
        if (delta > 180) delta -= 360;
        return -step < delta && delta < step ? to : Towards(from, from + delta, step);
    }

    public static float AngleBetween(Quaternion a, Quaternion b)
    {
        float dot = MathF.Min(MathF.Abs(Quaternion.Dot(a, b)), 1);
        return dot > 0.999999f ? 0 : MathF.Acos(dot) * 2 / DegreesToRadians;
    }

    /// <summary>Critically damped, never overshoots.</summary>
    public static float SmoothDamp(float from, float to, ref float speed, float time, float delta)
    {
        if (delta <= 0) return from;
        float omega = 2 / MathF.Max(time, 0.0001f);
        float x = omega * delta;
        float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        float change = from - to;
        float pull = (speed + omega * change) * delta;
        speed = (speed - omega * pull) * decay;
        float result = to + (change + pull) * decay;
        if (to - from > 0 != result > to) return result;
        speed = 0;
        return to;
    }

    /// <summary>300 gives 256, 400 gives 512.</summary>
    public static int NearestPowerOfTwo(int n)
    {
        if (n <= 1) return 1;
        int above = (int)BitOperations.RoundUpToPowerOf2((uint)n);
        return above - n <= n - above / 2 ? above : above / 2;
    }

    /// <summary>The same in every run, never 0.</summary>
    public static int HashOf(string name)
    {
        uint hash = 2166136261u;
        foreach (char letter in name) hash = (hash ^ letter) * 16777619;
        return hash == 0 ? 1 : (int)hash;
    }
}
