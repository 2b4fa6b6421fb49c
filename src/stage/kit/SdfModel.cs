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

    public SdfModel Box(Vector3 at, Vector3 halfSize, float rounding = 0.02f, Quaternion? rotation = null) =>
        AddPrimitive(new(Kind.Box, at, default, halfSize, rotation ?? Quaternion.Identity, rounding, 0), at, halfSize.Length());

    /// <summary>A cylinder or cone with flat ends and rounded edges.</summary>
    public SdfModel Cylinder(Vector3 a, Vector3 b, float radiusA, float radiusB, float rounding = 0.015f) =>
        AddPrimitive(new(Kind.Cylinder, a, b, new(rounding), Quaternion.Identity, radiusA, radiusB), (a + b) / 2,
            (a - b).Length() / 2 + MathF.Max(radiusA, radiusB));

    SdfModel AddPrimitive(Primitive primitive, Vector3 center, float boundingRadius)
    {
        primitives.Add(primitive with { Color = Color, Bone = Bone, Blend = MathF.Max(Blend, 0.0001f), Subtracts = Subtracts, Center = center,
            BoundingRadius = boundingRadius });
        return this;
    }

    /// <summary>Maps (position, color so far) to the new color.</summary>
    public SdfModel Paint(Func<Vector3, Vector3, Vector3> brush)
    {
        paints.Add(brush);
        return this;
    }

    /// <summary>A soft-edged ellipsoid of color; softness from 0 to 1. mirror: also on the other side of x = 0.</summary>
    public SdfModel Patch(Vector3 at, Vector3 radii, Vector3 color, float softness = 0.25f, bool mirror = false) => Paint((p, old) =>
    {
        if (mirror) p.X = MathF.Abs(p.X);
        return Mix(old, color, 1 - SmoothStep(1 - softness, 1 + softness, ((p - at) / radii).Length()));
    });

    /// <summary>Signed distance to the surface; below 0 inside.</summary>
    public float Distance(Vector3 p)
    {
        float d = 1e3f;
        foreach (ref readonly var primitive in CollectionsMarshal.AsSpan(primitives))
        {
            float blend = primitive.Blend;
            if (!primitive.Subtracts && (p - primitive.Center).Length() - primitive.BoundingRadius > d + blend) continue;  // too far to matter
            float e = primitive.Distance(p);
            if (primitive.Subtracts)
            {
                float h = MathF.Max(blend - MathF.Abs(-e - d), 0) / blend;
                d = MathF.Max(d, -e) + h * h * blend * 0.25f;
            }
            else
            {
                float h = MathF.Max(blend - MathF.Abs(d - e), 0) / blend;
                d = MathF.Min(d, e) - h * h * blend * 0.25f;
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
    public (Vector3 position, Vector3 normal) RayCast(Vector3 from, Vector3 direction)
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
    public (Vector3 surfaceColor, SkinWeights skin) Sample(Vector3 p, float colorFalloff = 0.016f, float boneFalloff = 0.055f)
    {
        Span<float> boneWeights = stackalloc float[MaxBones], distances = stackalloc float[primitives.Count];
        boneWeights.Clear();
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
            float e = distances[i] - nearest, weight = MathF.Exp(-e / colorFalloff);
            sum += weight;
            color += primitives[i].Color * weight;
            boneWeights[primitives[i].Bone] = MathF.Max(boneWeights[primitives[i].Bone], MathF.Exp(-e / boneFalloff));
        }
        color /= sum;
        foreach (var brush in paints) color = brush(p, color);
        return (color, Strongest(boneWeights));
    }

    static SkinWeights Strongest(Span<float> boneWeights)
    {
        Vector4 bones = default, weights = default;
        for (int k = 0; k < 3; k++)
        {
            int max = 0;
            for (int i = 1; i < boneWeights.Length; i++) if (boneWeights[i] > boneWeights[max]) max = i;
            bones[k] = max;
            weights[k] = boneWeights[max];
            boneWeights[max] = 0;
        }
        return new(bones, weights / (weights.X + weights.Y + weights.Z));
    }
}
