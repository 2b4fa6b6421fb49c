namespace Velmora.Stage;

public sealed partial class SdfModel
{
    enum Kind { Capsule, Ellipsoid, Box, Cylinder }

    /// <summary>One shape with its signed distance. Radii: a box's half size, or a cylinder's edge rounding. RadiusA also rounds a box's edges.</summary>
    readonly record struct Primitive(Kind Kind, Vector3 A, Vector3 B, Vector3 Radii, Quaternion Rotation, float RadiusA, float RadiusB)
    {
        public Vector3 Color { get; init; }
        public Vector3 Center { get; init; }
        public float BoundingRadius { get; init; }
        public float Blend { get; init; }
        public int Bone { get; init; }
        public bool Subtracts { get; init; }

        public float Distance(Vector3 p) => Kind switch
        {
            Kind.Capsule => ToCapsule(p),
            Kind.Ellipsoid => ToEllipsoid(p),
            Kind.Box => ToBox(p),
            _ => ToCylinder(p),
        };

        Vector3 ToLocal(Vector3 p) => Rotation.IsIdentity ? p - A : Vector3.Transform(p - A, Quaternion.Conjugate(Rotation));

        float ToEllipsoid(Vector3 p)
        {
            var d = ToLocal(p);
            float a = (d / Radii).Length(), b = (d / (Radii * Radii)).Length();
            return b < 1e-6f ? -MathF.Min(Radii.X, MathF.Min(Radii.Y, Radii.Z)) : a * (a - 1) / b;
        }

        float ToBox(Vector3 p)
        {
            var d = Vector3.Abs(ToLocal(p)) - Radii + new Vector3(RadiusA);
            return Vector3.Max(d, Vector3.Zero).Length() + MathF.Min(MathF.Max(d.X, MathF.Max(d.Y, d.Z)), 0) - RadiusA;
        }

        // Two spheres and the cone that touches both: the point is nearest to one of the three.
        float ToCapsule(Vector3 p)
        {
            Vector3 along = B - A, from = p - A;
            float length2 = along.LengthSquared(), taper = RadiusA - RadiusB, slope2 = length2 - taper * taper, inverse = 1 / length2;
            float y = Vector3.Dot(from, along), z = y - length2;
            float x2 = (from * length2 - along * y).LengthSquared(), y2 = y * y * length2, z2 = z * z * length2;
            float border = MathF.Sign(taper) * taper * taper * x2;
            if (MathF.Sign(z) * slope2 * z2 > border) return MathF.Sqrt(x2 + z2) * inverse - RadiusB;
            if (MathF.Sign(y) * slope2 * y2 < border) return MathF.Sqrt(x2 + y2) * inverse - RadiusA;
            return (MathF.Sqrt(x2 * slope2 * inverse) + y * taper) * inverse - RadiusA;
        }

        // In the half plane through the axis a cylinder is a trapezoid: nearest to a cap or to the side.
        float ToCylinder(Vector3 p)
        {
            float rounding = Radii.X, ra = RadiusA - rounding, rb = RadiusB - rounding;
            var axis = Vector3.Normalize(B - A);
            Vector3 a = A + axis * rounding, b = B - axis * rounding;
            float taper = rb - ra, height2 = Vector3.DistanceSquared(a, b), up = Vector3.Dot(p - a, b - a) / height2;
            float x = MathF.Sqrt(MathF.Max(0, Vector3.DistanceSquared(p, a) - up * up * height2));
            float capX = MathF.Max(0, x - (up < 0.5f ? ra : rb)), capY = MathF.Abs(up - 0.5f) - 0.5f;
            float on = Math.Clamp((taper * (x - ra) + up * height2) / (taper * taper + height2), 0, 1), sideX = x - ra - on * taper, sideY = up - on;
            float distance = MathF.Sqrt(MathF.Min(capX * capX + capY * capY * height2, sideX * sideX + sideY * sideY * height2));
            return (sideX < 0 && capY < 0 ? -distance : distance) - rounding;
        }
    }
}
