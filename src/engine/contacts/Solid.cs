namespace Engine;

/// <summary>The one form of all solids: a turned box with rounded edges. A sphere is a point with a radius, a capsule a line with one.</summary>
internal struct Solid
{
    public Vector3 Center, X, Y, Z;                                                       // unit axes
    public Vector3 Half;                                                                  // half lengths along them
    public float Round;                                                                   // radius around the box

    public Solid(in Matrix4x4 place, Vector3 center, Vector3 half)
    {
        Center = Vector3.Transform(center, place);
        X = new(place.M11, place.M12, place.M13);
        Y = new(place.M21, place.M22, place.M23);
        Z = new(place.M31, place.M32, place.M33);
        Half = Vector3.Abs(half) * new Vector3(X.Length(), Y.Length(), Z.Length());
        (X, Y, Z) = (X.Unit(), Y.Unit(), Z.Unit());
        if (X == default) X = Across(Y, Z);
        if (Y == default) Y = Across(Z, X);
        if (Z == default) Z = Across(X, Y);
    }

    // A side scaled to nothing still needs its direction, or the solid would be endless along it.
    static Vector3 Across(Vector3 a, Vector3 b)
    {
        var one = a != default ? a : b;
        return one == default ? Vector3.UnitX
            : Vector3.Cross(one, a != default && b != default ? b : MathF.Abs(one.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY).Unit();
    }

    /// <summary>Half lengths along the axes of the world.</summary>
    public readonly Vector3 Reach => Vector3.Abs(X) * Half.X + Vector3.Abs(Y) * Half.Y + Vector3.Abs(Z) * Half.Z + new Vector3(Round);

    public readonly float Thinnest => MathF.Min(Half.X, MathF.Min(Half.Y, Half.Z)) + Round;

    readonly float Along(Vector3 axis) =>
        MathF.Abs(Vector3.Dot(X, axis)) * Half.X + MathF.Abs(Vector3.Dot(Y, axis)) * Half.Y + MathF.Abs(Vector3.Dot(Z, axis)) * Half.Z + Round;

    readonly Vector3 Inside(Vector3 point) => new(Vector3.Dot(point - Center, X), Vector3.Dot(point - Center, Y), Vector3.Dot(point - Center, Z));

    readonly Vector3 Nearest(Vector3 point)
    {
        var inside = Vector3.Clamp(Inside(point), -Half, Half);
        return Center + X * inside.X + Y * inside.Y + Z * inside.Z;
    }

    /// <summary>Two solids are apart when some direction shows a gap between them.</summary>
    public static bool Overlap(in Solid a, in Solid b)
    {
        var way = b.Center - a.Center;
        if (Gap(a, b, way, a.X) || Gap(a, b, way, a.Y) || Gap(a, b, way, a.Z)) return false;
        if (Gap(a, b, way, b.X) || Gap(a, b, way, b.Y) || Gap(a, b, way, b.Z)) return false;
        if (a.Round > 0 || b.Round > 0)
        {
            var onB = b.Nearest(a.Nearest(b.Center));
            var between = (onB - a.Nearest(onB)).Unit();
            if (between.LengthSquared() > 0.5f && Gap(a, b, way, between)) return false;
        }
        return !(GapAcross(a, b, way, a.X) || GapAcross(a, b, way, a.Y) || GapAcross(a, b, way, a.Z));
    }

    static bool GapAcross(in Solid a, in Solid b, Vector3 way, Vector3 axis) =>
        Gap(a, b, way, Vector3.Cross(axis, b.X).Unit()) || Gap(a, b, way, Vector3.Cross(axis, b.Y).Unit()) || Gap(a, b, way, Vector3.Cross(axis, b.Z).Unit());

    static bool Gap(in Solid a, in Solid b, Vector3 way, Vector3 axis) =>
        MathF.Abs(Vector3.Dot(way, axis)) > a.Along(axis) + b.Along(axis) && axis.LengthSquared() > 0.5f;

    /// <summary>How far along a ray it begins; below 0: not at all, or the ray starts inside.</summary>
    public readonly float Distance(Ray ray)
    {
        var from = Inside(ray.From);
        Vector3 way = new(Vector3.Dot(ray.Direction, X), Vector3.Dot(ray.Direction, Y), Vector3.Dot(ray.Direction, Z));
        if (Round <= 0) return ToBox(from, way, Half);
        // A sphere walks along the ray: never further than the gap that is left.
        float start = ToBox(from, way, Half + new Vector3(Round));
        if (start < 0) return -1;
        for (var (at, step) = (start, 0); step < 64; step++)
        {
            var point = from + way * at;
            float gap = Vector3.Distance(point, Vector3.Clamp(point, -Half, Half)) - Round;
            if (gap < 1e-4f * MathF.Max(1, Round)) return at;
            at += gap;
            if (at > start + 4 * (Half.Length() + Round)) return -1;
        }
        return -1;
    }

    static float ToBox(Vector3 from, Vector3 way, Vector3 half)
    {
        float enter = float.MinValue, leave = float.MaxValue;
        for (int i = 0; i < 3; i++)
        {
            if (MathF.Abs(way[i]) < 1e-9f)
            {
                if (MathF.Abs(from[i]) > half[i] || half[i] <= 0) return -1;
                continue;
            }
            float a = (-half[i] - from[i]) / way[i], b = (half[i] - from[i]) / way[i];
            enter = MathF.Max(enter, MathF.Min(a, b));
            leave = MathF.Min(leave, MathF.Max(a, b));
        }
        return enter <= leave && enter >= 0 ? enter : -1;
    }
}
