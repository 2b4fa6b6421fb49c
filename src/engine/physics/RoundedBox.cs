namespace Engine;

/// <summary>The common form of all solids: an oriented box with rounded edges.
/// A sphere is a point with a radius, a capsule a line with one.</summary>
internal struct RoundedBox
{
    public Vector3 Center, X, Y, Z;                                                       // unit axes
    public Vector3 HalfSize;                                                              // along these axes
    public float Radius;                                                                  // added around the box

    public RoundedBox(in Matrix4x4 matrix, Vector3 center, Vector3 half)
    {
        Center = Vector3.Transform(center, matrix);
        X = new(matrix.M11, matrix.M12, matrix.M13);
        Y = new(matrix.M21, matrix.M22, matrix.M23);
        Z = new(matrix.M31, matrix.M32, matrix.M33);
        HalfSize = Vector3.Abs(half) * new Vector3(X.Length(), Y.Length(), Z.Length());
        (X, Y, Z) = (X.Normalized(), Y.Normalized(), Z.Normalized());
        if (X == default) X = Perpendicular(Y, Z);
        if (Y == default) Y = Perpendicular(Z, X);
        if (Z == default) Z = Perpendicular(X, Y);
    }

    // An axis scaled to zero still needs a direction, or the solid would be endless along it.
    static Vector3 Perpendicular(Vector3 a, Vector3 b)
    {
        var one = a != default ? a : b;
        return one == default ? Vector3.UnitX
            : Vector3.Cross(one, a != default && b != default ? b : MathF.Abs(one.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY).Normalized();
    }

    /// <summary>Half the size along the world axes.</summary>
    public readonly Vector3 WorldHalfSize => Vector3.Abs(X) * HalfSize.X + Vector3.Abs(Y) * HalfSize.Y + Vector3.Abs(Z) * HalfSize.Z + new Vector3(Radius);

    public readonly float MinHalfSize => MathF.Min(HalfSize.X, MathF.Min(HalfSize.Y, HalfSize.Z)) + Radius;

    readonly float ProjectedRadius(Vector3 axis) =>
        MathF.Abs(Vector3.Dot(X, axis)) * HalfSize.X + MathF.Abs(Vector3.Dot(Y, axis)) * HalfSize.Y + MathF.Abs(Vector3.Dot(Z, axis)) * HalfSize.Z + Radius;

    readonly Vector3 ToLocal(Vector3 point) => new(Vector3.Dot(point - Center, X), Vector3.Dot(point - Center, Y), Vector3.Dot(point - Center, Z));

    readonly Vector3 ClosestPoint(Vector3 point)
    {
        var inside = Vector3.Clamp(ToLocal(point), -HalfSize, HalfSize);
        return Center + X * inside.X + Y * inside.Y + Z * inside.Z;
    }

    /// <summary>Tests for a separating axis: two solids are apart when some direction shows a gap between them.</summary>
    public static bool Overlap(in RoundedBox a, in RoundedBox b)
    {
        var offset = b.Center - a.Center;
        if (IsSeparatingAxis(a, b, offset, a.X) || IsSeparatingAxis(a, b, offset, a.Y) || IsSeparatingAxis(a, b, offset, a.Z)) return false;
        if (IsSeparatingAxis(a, b, offset, b.X) || IsSeparatingAxis(a, b, offset, b.Y) || IsSeparatingAxis(a, b, offset, b.Z)) return false;
        if (a.Radius > 0 || b.Radius > 0)
        {
            var onB = b.ClosestPoint(a.ClosestPoint(b.Center));
            var between = (onB - a.ClosestPoint(onB)).Normalized();
            if (between.LengthSquared() > 0.5f && IsSeparatingAxis(a, b, offset, between)) return false;
        }
        return !(HasSeparatingCrossAxis(a, b, offset, a.X) || HasSeparatingCrossAxis(a, b, offset, a.Y) || HasSeparatingCrossAxis(a, b, offset, a.Z));
    }

    static bool HasSeparatingCrossAxis(in RoundedBox a, in RoundedBox b, Vector3 offset, Vector3 axis) =>
        IsSeparatingAxis(a, b, offset, Vector3.Cross(axis, b.X).Normalized()) || IsSeparatingAxis(a, b, offset, Vector3.Cross(axis, b.Y).Normalized())
        || IsSeparatingAxis(a, b, offset, Vector3.Cross(axis, b.Z).Normalized());

    static bool IsSeparatingAxis(in RoundedBox a, in RoundedBox b, Vector3 offset, Vector3 axis) =>
        MathF.Abs(Vector3.Dot(offset, axis)) > a.ProjectedRadius(axis) + b.ProjectedRadius(axis) && axis.LengthSquared() > 0.5f;

    /// <summary>Returns the distance along the ray; below 0 when it misses or starts inside.</summary>
    public readonly float RayCast(Ray ray)
    {
        var from = ToLocal(ray.Origin);
        Vector3 direction = new(Vector3.Dot(ray.Direction, X), Vector3.Dot(ray.Direction, Y), Vector3.Dot(ray.Direction, Z));
        if (Radius <= 0) return RayCastBox(from, direction, HalfSize);
        // Sphere tracing: moves along the ray, never farther than the gap that is left.
        float start = RayCastBox(from, direction, HalfSize + new Vector3(Radius));
        if (start < 0) return -1;
        for (var (at, step) = (start, 0); step < 64; step++)
        {
            var point = from + direction * at;
            float gap = Vector3.Distance(point, Vector3.Clamp(point, -HalfSize, HalfSize)) - Radius;
            if (gap < 1e-4f * MathF.Max(1, Radius)) return at;
            at += gap;
            if (at > start + 4 * (HalfSize.Length() + Radius)) return -1;
        }
        return -1;
    }

    static float RayCastBox(Vector3 from, Vector3 direction, Vector3 half)
    {
        float enter = float.MinValue, leave = float.MaxValue;
        for (int i = 0; i < 3; i++)
        {
            if (MathF.Abs(direction[i]) < 1e-9f)
            {
                if (MathF.Abs(from[i]) > half[i] || half[i] <= 0) return -1;
                continue;
            }
            float a = (-half[i] - from[i]) / direction[i], b = (half[i] - from[i]) / direction[i];
            enter = MathF.Max(enter, MathF.Min(a, b));
            leave = MathF.Min(leave, MathF.Max(a, b));
        }
        return enter <= leave && enter >= 0 ? enter : -1;
    }
}
