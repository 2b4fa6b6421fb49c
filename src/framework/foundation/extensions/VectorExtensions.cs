// Helpers for vectors, rotations and boxes.

namespace Vorel.Extensions;

public static class BoundsExtensions
{
    public static bool Contains(this Bounds self, Bounds bounds) => self.Contains(bounds.Min) && self.Contains(bounds.Max);
    public static float GetVolume(this Bounds self) => self.Size.X * self.Size.Y * self.Size.Z;

    public static Vector3 GetRandomPoint(this Bounds self)
    {
        var (min, max) = (self.Min, self.Max);
        return new(Rng.Range(min.X, max.X), Rng.Range(min.Y, max.Y), Rng.Range(min.Z, max.Z));
    }
}

public static class QuaternionExtensions
{
    public static bool IsValid(this Quaternion self) =>
        !float.IsNaN(self.X + self.Y + self.Z + self.W) && !(self.X == 0 && self.Y == 0 && self.Z == 0 && self.W == 0);
}

public static class Vector3Extensions
{
    public static Vector3 Abs(this Vector3 self) => Vector3.Abs(self);
    public static Vector3 Max(this Vector3 self, Vector3 other) => Vector3.Max(self, other);
    public static Vector3 Min(this Vector3 self, Vector3 other) => Vector3.Min(self, other);
    public static float MaxComponent(this Vector3 self) => Math.Max(self.X, Math.Max(self.Y, self.Z));
    public static Vector4 ToVector4(this Vector3 self, float w = 0) => new(self, w);
    public static Vector3 GetRandom01() => new(Rng.Value, Rng.Value, Rng.Value);

    /// <summary>The last axis changes fastest.</summary>
    public static Vector3[] GetCartesianProduct(IList<float> optionsX, IList<float> optionsY, IList<float> optionsZ)
    {
        ArgumentNullException.ThrowIfNull(optionsX);
        ArgumentNullException.ThrowIfNull(optionsY);
        ArgumentNullException.ThrowIfNull(optionsZ);
        return [.. from x in optionsX from y in optionsY from z in optionsZ select new Vector3(x, y, z)];
    }

    public static Vector3[] GetCubeVertices(float scale = 1)
    {
        float[] ends = [-scale / 2, scale / 2];
        return GetCartesianProduct(ends, ends, ends);
    }
}

public static class Vector3IntExtensions
{
    public static Vector3 Multiply(this (int x, int y, int z) self, float scalar) => new(self.x * scalar, self.y * scalar, self.z * scalar);
}

public static class VectorExtensions
{
    /// <summary>True up to 90 degrees apart. A zero vector matches every direction.</summary>
    public static bool IsSameDirection(this Vector3 self, Vector3 other) => Vector3.Dot(self.Normalized(), other.Normalized()) >= 0;
    public static bool IsSameDirection(this Vector2 self, Vector2 other) => Vector2.Dot(self.Normalized(), other.Normalized()) >= 0;

    public static bool IsNaN(this Vector3 self) => float.IsNaN(self.X) || float.IsNaN(self.Y) || float.IsNaN(self.Z);
    public static bool IsNaN(this Vector2 self) => float.IsNaN(self.X) || float.IsNaN(self.Y);
    public static bool IsInfinity(this Vector3 self) => float.IsInfinity(self.X) || float.IsInfinity(self.Y) || float.IsInfinity(self.Z);
    public static bool IsInfinity(this Vector2 self) => float.IsInfinity(self.X) || float.IsInfinity(self.Y);

    public static Vector3 Mul(this Vector3 self, Vector3 other) => self * other;
    public static Vector2 Mul(this Vector2 self, Vector2 other) => self * other;
    public static Vector3 Div(this Vector3 self, Vector3 other) => self / other;
    public static Vector2 Div(this Vector2 self, Vector2 other) => self / other;

    public static string ToInvariantString(this Vector3 self) => string.Create(CultureInfo.InvariantCulture, $"({self.X}, {self.Y}, {self.Z})");
    public static string ToInvariantString(this Vector2 self) => string.Create(CultureInfo.InvariantCulture, $"({self.X}, {self.Y})");

    public static Vector3 Parse(this Vector3 self, string vectorString)
    {
        string[] parts = WithoutParentheses(vectorString).Split(',');
        if (parts.Length >= 3 && TryParseFloat(parts[0], out float x) && TryParseFloat(parts[1], out float y) && TryParseFloat(parts[2], out float z))
            return new(x, y, z);
        Log.Warning("Cannot parse vectorString: " + vectorString);
        return default;
    }

    public static (int x, int y) Parse(this (int x, int y) self, string vectorString)
    {
        string text = WithoutParentheses(vectorString);
        string[] parts = text.Split(',');
        if (parts.Length == 2 && int.TryParse(parts[0].Trim(), out int x) && int.TryParse(parts[1].Trim(), out int y)) return (x, y);
        Log.Warning("Cannot parse vectorString: " + text);
        return default;
    }

    static string WithoutParentheses(string text) => text.Replace("(", "").Replace(")", "");
    static bool TryParseFloat(string text, out float value) => float.TryParse(text.Trim(), NumberStyles.Any, CultureInfo.InvariantCulture, out value);
}
