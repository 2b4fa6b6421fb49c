namespace Vorel.Mathematics;

/// <summary>y = M x + B, or x = Constant for a vertical line. Values that do not apply are NaN.</summary>
public class Line
{
    public Vector2 P1 { get; }
    public Vector2 P2 { get; }
    public float M { get; } = float.NaN;
    public float B { get; } = float.NaN;
    public float Constant { get; } = float.NaN;

    public Line(Vector2 p1, Vector2 p2)
    {
        (P1, P2) = (p1, p2);
        if (p2.X - p1.X == 0)
        {
            Constant = p1.X;
            return;
        }
        M = (p2.Y - p1.Y) / (p2.X - p1.X);
        B = p1.Y - M * p1.X;
    }

    public bool IsVertical => float.IsNaN(M) && float.IsNaN(B) && !float.IsNaN(Constant);

    public float GetY(float x) => !IsVertical ? M * x + B : x == Constant ? float.PositiveInfinity : float.NaN;
    public float GetX(float y) => IsVertical ? Constant : (y - B) / M;

    public static bool IsWithinSegment(Line line, Vector2 p) => IsWithinSegment(line.P1, line.P2, p);

    public static bool IsWithinSegment(Vector2 start, Vector2 end, Vector2 p) =>
        p.X >= Math.Min(start.X, end.X) && p.X <= Math.Max(start.X, end.X) && p.Y >= Math.Min(start.Y, end.Y) && p.Y <= Math.Max(start.Y, end.Y);

    /// <summary>Returns the foot of the perpendicular from p. Does not support vertical and horizontal lines.</summary>
    public static Vector2 GetNormalIntersectOnLine(Vector2 a, Vector2 b, Vector2 p)
    {
        float m = (b.Y - a.Y) / (b.X - a.X);
        float n = -1 / m;
        float x = (a.X * m - a.Y - (p.X * n - p.Y)) / (m - n);
        return new Vector2(x, n * x - (p.X * n - p.Y));
    }

    public static Vector2 GetIntersection(Vector2 a, Vector2 b, Vector2 c, Vector2 d) => GetIntersection(new Line(a, b), new Line(c, d));

    public static Vector2 GetIntersection(Line line1, Line line2)
    {
        if (line1.IsVertical != line2.IsVertical)
        {
            var (vertical, other) = line1.IsVertical ? (line1, line2) : (line2, line1);
            return new Vector2(vertical.Constant, other.GetY(vertical.Constant));
        }
        if (line1.IsVertical || line1.M == line2.M) return new Vector2(float.NaN);
        float x = (line2.B - line1.B) / (line1.M - line2.M);
        return new Vector2(x, line2.M * x + line2.B);
    }

    public static float Dot(Line line1, Line line2) => Vector2.Dot((line1.P2 - line1.P1).Normalized(), (line2.P2 - line2.P1).Normalized());
}

public enum PlaneType { Xy, Yz, Xz }

public static class Plane
{
    public static Vector2 ToVector2(Vector3 vertex, PlaneType planeType) => planeType switch
    {
        PlaneType.Xy => new(vertex.X, vertex.Y),
        PlaneType.Yz => new(vertex.Y, vertex.Z),
        PlaneType.Xz => new(vertex.X, vertex.Z),
        _ => default,
    };
}

public static class Triangle
{
    /// <summary>The vertices must be in counter-clockwise order. Points on an edge are inside.</summary>
    public static bool IsInside(Vector2 a, Vector2 b, Vector2 c, Vector2 p) =>
        Cross(c - b, p - b) >= 0 && Cross(b - a, p - a) >= 0 && Cross(a - c, p - c) >= 0;

    /// <summary>Uniformly distributed over the triangle.</summary>
    public static Vector2 GetRandomPoint(Vector2 a, Vector2 b, Vector2 c)
    {
        float u = Rng.Value, v = Rng.Value;
        if (u + v >= 1) (u, v) = (1 - u, 1 - v);
        return a + (b - a) * u + (c - a) * v;
    }

    internal static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
