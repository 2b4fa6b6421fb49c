using System.Runtime.InteropServices;

namespace Velmora.Stage;

/// <summary>Sculpts with signed distance functions. Set Color, Bone and Blend, add primitives, paint the result, Build a mesh.
/// Each primitive blends into the existing shape over the distance Blend; color and bones follow the nearest primitives.</summary>
public sealed partial class SdfModel
{
    const int MaxBones = 64;

    readonly List<Primitive> primitives = [];
    readonly List<Func<Vector3, Vector3, Vector3>> paints = [];

    /// <summary>Applied to new primitives. With Subtracts they are carved out instead.</summary>
    public Vector3 Color = Vector3.One;
    public int Bone;
    public float Blend = 0.08f;
    public bool Subtracts;

    /// <summary>Applied to the whole surface.</summary>
    public float Gloss = 0.12f, Glow, Sway;

    /// <summary>Added to the distance: bark, rock, fur.</summary>
    public Func<Vector3, float>? Displacement;

    /// <summary>Maps (axis, coordinate) to a factor on the cell size: smaller cells where players look.</summary>
    public Func<int, float, float>? CellScale;

    /// <summary>A rounded limb from a to b.</summary>
    public SdfModel Capsule(Vector3 a, Vector3 b, float radiusA, float radiusB) =>
        AddPrimitive(new(Kind.Capsule, a, b, default, Quaternion.Identity, radiusA, radiusB), (a + b) / 2, (a - b).Length() / 2 + MathF.Max(radiusA, radiusB));

    public SdfModel Ellipsoid(Vector3 at, Vector3 radii, Quaternion? rotation = null) =>
        AddPrimitive(new(Kind.Ellipsoid, at, default, radii, rotation ?? Quaternion.Identity, 0, 0), at, MathF.Max(radii.X, MathF.Max(radii.Y, radii.Z)));

    public SdfModel Sphere(Vector3 at, float radius) => Ellipsoid(at, new(radius));

    public SdfModel Box(Vector3 at, Vector3 half, float round = 0.02f, Quaternion? rotation = null) =>
        AddPrimitive(new(Kind.Box, at, default, half, rotation ?? Quaternion.Identity, round, 0), at, half.Length());

    /// <summary>A cylinder or cone with flat ends and rounded edges.</summary>
    public SdfModel Cylinder(Vector3 a, Vector3 b, float radiusA, float radiusB, float round = 0.015f) =>
        AddPrimitive(new(Kind.Cylinder, a, b, new(round), Quaternion.Identity, radiusA, radiusB), (a + b) / 2, (a - b).Length() / 2 + MathF.Max(radiusA, radiusB));

    SdfModel AddPrimitive(Primitive lump, Vector3 center, float reach)
    {
        primitives.Add(lump with { Color = Color, Bone = Bone, Blend = MathF.Max(Blend, 0.0001f), Subtracts = Subtracts, Center = center, BoundingRadius = reach });
        return this;
    }

    /// <summary>Maps (position, color so far) to the new color.</summary>
    public SdfModel Paint(Func<Vector3, Vector3, Vector3> brush)
    {
        paints.Add(brush);
        return this;
    }

    /// <summary>A soft-edged ellipsoid of color; soft 0 to 1.</summary>
    public SdfModel Patch(Vector3 at, Vector3 radii, Vector3 color, float soft = 0.25f, bool mirror = false) => Paint((p, old) =>
    {
        if (mirror) p.X = MathF.Abs(p.X);
        return Mix(old, color, 1 - SmoothStep(1 - soft, 1 + soft, ((p - at) / radii).Length()));
    });

    /// <summary>Signed distance to the surface; below 0 inside.</summary>
    public float Distance(Vector3 p)
    {
        float d = 1e3f;
        foreach (ref readonly var lump in CollectionsMarshal.AsSpan(primitives))
        {
            float soft = lump.Blend;
            if (!lump.Subtracts && (p - lump.Center).Length() - lump.BoundingRadius > d + soft) continue;  // too far to matter
            float e = lump.Distance(p);
            if (lump.Subtracts)
            {
                float h = MathF.Max(soft - MathF.Abs(-e - d), 0) / soft;
                d = MathF.Max(d, -e) + h * h * soft * 0.25f;
            }
            else
            {
                float h = MathF.Max(soft - MathF.Abs(d - e), 0) / soft;
                d = MathF.Min(d, e) - h * h * soft * 0.25f;
            }
        }
        return Displacement == null ? d : d + Displacement(p);
    }

    public Vector3 Normal(Vector3 p, float step = 0.004f)
    {
        float d = Distance(p);
        return Vector3.Normalize(V(Distance(p + V(step, 0, 0)) - d, Distance(p + V(0, step, 0)) - d, Distance(p + V(0, 0, step)) - d) + new Vector3(1e-9f));
    }

    /// <summary>Where a ray from outside hits the surface, and the normal there.</summary>
    public (Vector3 place, Vector3 normal) RayCast(Vector3 from, Vector3 direction)
    {
        direction = Vector3.Normalize(direction);
        for (int i = 0; i < 60; i++)
        {
            float d = Distance(from);
            if (d < 0.001f) break;
            from += direction * d * 0.9f;
        }
        return (from, Normal(from));
    }

    /// <summary>Color and up to three bones at a point on the surface. colorFalloff, boneFalloff: how far they reach into their neighbors.</summary>
    public (Vector3 ink, SkinWeights hold) Sample(Vector3 p, float bleed = 0.016f, float bend = 0.055f)
    {
        Span<float> pull = stackalloc float[MaxBones], distances = stackalloc float[primitives.Count];
        pull.Clear();
        float nearest = 1e3f, sum = 0;
        for (int i = 0; i < distances.Length; i++)
        {
            distances[i] = primitives[i].Subtracts ? 1e3f : primitives[i].Distance(p);
            nearest = MathF.Min(nearest, distances[i]);
        }
        var color = Vector3.Zero;
        for (int i = 0; i < distances.Length; i++)
        {
            if (primitives[i].Subtracts) continue;
            float e = distances[i] - nearest, share = MathF.Exp(-e / bleed);
            sum += share;
            color += primitives[i].Color * share;
            pull[primitives[i].Bone] = MathF.Max(pull[primitives[i].Bone], MathF.Exp(-e / bend));
        }
        color /= sum;
        foreach (var brush in paints) color = brush(p, color);
        return (color, Strongest(pull));
    }

    static SkinWeights Strongest(Span<float> pull)
    {
        Vector4 bones = default, weights = default;
        for (int k = 0; k < 3; k++)
        {
            int max = 0;
            for (int i = 1; i < pull.Length; i++) if (pull[i] > pull[max]) max = i;
            bones[k] = max;
            weights[k] = pull[max];
            pull[max] = 0;
        }
        return new(bones, weights / (weights.X + weights.Y + weights.Z));
    }
}
