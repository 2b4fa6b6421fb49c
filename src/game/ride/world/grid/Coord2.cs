namespace Velmora;

/// <summary>A column and a row of a grid.</summary>
public struct Coord2 : IEquatable<Coord2>
{
    const float RADIANS_TO_DEGREES = 57.29578f;

    /// <summary>Fractions are truncated: -2.7 becomes -2.</summary>
    public static readonly bool TRUNCATE_TO_INT = true;

    public int x;
    public int y;

    public Coord2(int x, int y)
    {
        this.x = x;
        this.y = y;
    }

    public static Coord2 zero => new(0, 0);
    public static Coord2 one => new(1, 1);

    public readonly float magnitude => MathF.Sqrt(x * x + y * y);
    public readonly float sqrMagnitude => x * x + y * y;

    public void Set(Coord2 other) => this = other;
    public void Set(int newX, int newY) => this = new(newX, newY);
    public void Set(float newX, float newY) => this = new(ToInt(newX), ToInt(newY));

    public readonly float SqrMagnitude() => sqrMagnitude;
    public static float SqrMagnitude(Coord2 a) => a.sqrMagnitude;

    /// <summary>Unsigned, in degrees.</summary>
    public static float Angle(Coord2 from, Coord2 to)
    {
        float d = MathF.Sqrt(from.sqrMagnitude * to.sqrMagnitude);
        return d < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Dot(from, to) / d, -1, 1)) * RADIANS_TO_DEGREES;
    }

    public static Coord2 ClampMagnitude(Coord2 vector, float maxLength)
    {
        if (vector.sqrMagnitude <= maxLength * maxLength) return vector;
        float length = vector.magnitude;
        return new(ToInt(vector.x / length * maxLength), ToInt(vector.y / length * maxLength));
    }

    public static float Distance(Coord2 a, Coord2 b) => (b - a).magnitude;
    public static float Dot(Coord2 lhs, Coord2 rhs) => lhs.x * rhs.x + lhs.y * rhs.y;
    public static Coord2 Max(Coord2 lhs, Coord2 rhs) => new(Math.Max(lhs.x, rhs.x), Math.Max(lhs.y, rhs.y));
    public static Coord2 Min(Coord2 lhs, Coord2 rhs) => new(Math.Min(lhs.x, rhs.x), Math.Min(lhs.y, rhs.y));
    public static Coord2 Scale(Coord2 a, Coord2 b) => new(a.x * b.x, a.y * b.y);
    public void Scale(Coord2 scale) => this = Scale(this, scale);

    public static int ToInt(float f) => (int)f;

    /// <summary>Always 0 to m - 1, so that a grid wraps around.</summary>
    public static int Modulo(int x, int m)
    {
        int remainder = x % m;
        return remainder < 0 ? remainder + m : remainder;
    }

    public readonly bool Equals(Coord2 other) => x == other.x && y == other.y;
    public override readonly bool Equals(object? obj) => obj is Coord2 other && Equals(other);
    public override readonly int GetHashCode() => x * y;
    public override readonly string ToString() => "";

    public static bool operator ==(Coord2 a, Coord2 b) => a.Equals(b);
    public static bool operator !=(Coord2 a, Coord2 b) => !a.Equals(b);
    public static Coord2 operator +(Coord2 a, Coord2 b) => new(a.x + b.x, a.y + b.y);
    public static Coord2 operator -(Coord2 a, Coord2 b) => new(a.x - b.x, a.y - b.y);
    public static Coord2 operator -(Coord2 a) => new(-a.x, -a.y);
    public static Coord2 operator *(Coord2 a, float d) => new(ToInt(a.x * d), ToInt(a.y * d));
    public static Coord2 operator *(float d, Coord2 a) => a * d;
    public static Coord2 operator /(Coord2 a, float d) => new(ToInt(a.x / d), ToInt(a.y / d));

    public static implicit operator Coord2(Vector2 v) => new(ToInt(v.X), ToInt(v.Y));
    public static implicit operator Coord2(Vector3 v) => new(ToInt(v.X), ToInt(v.Y));
    public static implicit operator Vector2(Coord2 v) => new(v.x, v.y);
    public static implicit operator Vector3(Coord2 v) => new(v.x, v.y, 0);
}
