using System.Runtime.InteropServices;

namespace Velmora.Stage;

/// <summary>Sculpting by formulas. Set Ink, Bone and Blend, add lumps, paint on the result, Build a shape.
/// Every lump melts into what was there before over the distance Blend; colour and bones follow the nearest lumps.</summary>
public sealed partial class Clay
{
    const int MostBones = 64;

    readonly List<Lump> lumps = [];
    readonly List<Func<Vector3, Vector3, Vector3>> paints = [];

    /// <summary>The state given to new lumps. Cut takes their form away instead.</summary>
    public Vector3 Ink = Vector3.One;
    public int Bone;
    public float Blend = 0.08f;
    public bool Cut;

    /// <summary>The state of the whole surface.</summary>
    public float Gloss = 0.12f, Glow, Sway;

    /// <summary>Added to the distance: bark, rock, fur.</summary>
    public Func<Vector3, float>? Bump;

    /// <summary>(axis, coordinate) to a factor on the cell size: finer where it is looked at.</summary>
    public Func<int, float, float>? Fine;

    /// <summary>A rounded limb from a to b.</summary>
    public Clay Limb(Vector3 a, Vector3 b, float radiusA, float radiusB) =>
        Push(new(Kind.Limb, a, b, default, Quaternion.Identity, radiusA, radiusB), (a + b) / 2, (a - b).Length() / 2 + MathF.Max(radiusA, radiusB));

    public Clay Egg(Vector3 at, Vector3 radii, Quaternion? turn = null) =>
        Push(new(Kind.Egg, at, default, radii, turn ?? Quaternion.Identity, 0, 0), at, MathF.Max(radii.X, MathF.Max(radii.Y, radii.Z)));

    public Clay Ball(Vector3 at, float radius) => Egg(at, new(radius));

    public Clay Box(Vector3 at, Vector3 half, float round = 0.02f, Quaternion? turn = null) =>
        Push(new(Kind.Box, at, default, half, turn ?? Quaternion.Identity, round, 0), at, half.Length());

    /// <summary>A can or cone with flat ends and rounded rims.</summary>
    public Clay Can(Vector3 a, Vector3 b, float radiusA, float radiusB, float round = 0.015f) =>
        Push(new(Kind.Can, a, b, new(round), Quaternion.Identity, radiusA, radiusB), (a + b) / 2, (a - b).Length() / 2 + MathF.Max(radiusA, radiusB));

    Clay Push(Lump lump, Vector3 middle, float reach)
    {
        lumps.Add(lump with { Ink = Ink, Bone = Bone, Blend = MathF.Max(Blend, 0.0001f), Cut = Cut, Middle = middle, Reach = reach });
        return this;
    }

    /// <summary>(place, colour so far) to colour.</summary>
    public Clay Paint(Func<Vector3, Vector3, Vector3> brush)
    {
        paints.Add(brush);
        return this;
    }

    /// <summary>A soft-edged patch in the form of an egg; soft 0 to 1.</summary>
    public Clay Patch(Vector3 at, Vector3 radii, Vector3 ink, float soft = 0.25f, bool mirror = false) => Paint((p, old) =>
    {
        if (mirror) p.X = MathF.Abs(p.X);
        return Mix(old, ink, 1 - Smooth(1 - soft, 1 + soft, ((p - at) / radii).Length()));
    });

    /// <summary>How far a place is from the surface; below 0 inside.</summary>
    public float Distance(Vector3 p)
    {
        float d = 1e3f;
        foreach (ref readonly var lump in CollectionsMarshal.AsSpan(lumps))
        {
            float soft = lump.Blend;
            if (!lump.Cut && (p - lump.Middle).Length() - lump.Reach > d + soft) continue;      // too far to matter
            float e = lump.Distance(p);
            if (lump.Cut)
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
        return Bump == null ? d : d + Bump(p);
    }

    public Vector3 Normal(Vector3 p, float step = 0.004f)
    {
        float d = Distance(p);
        return Vector3.Normalize(V(Distance(p + V(step, 0, 0)) - d, Distance(p + V(0, step, 0)) - d, Distance(p + V(0, 0, step)) - d) + new Vector3(1e-9f));
    }

    /// <summary>The point where a ray from outside meets the surface, and the surface's direction there.</summary>
    public (Vector3 place, Vector3 normal) Meet(Vector3 from, Vector3 direction)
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

    /// <summary>Colour and up to three bones of a place on the surface. bleed and bend: how far colours and bones reach into their neighbours.</summary>
    public (Vector3 ink, Hold hold) Look(Vector3 p, float bleed = 0.016f, float bend = 0.055f)
    {
        Span<float> pull = stackalloc float[MostBones], distances = stackalloc float[lumps.Count];
        pull.Clear();
        float nearest = 1e3f, sum = 0;
        for (int i = 0; i < distances.Length; i++)
        {
            distances[i] = lumps[i].Cut ? 1e3f : lumps[i].Distance(p);
            nearest = MathF.Min(nearest, distances[i]);
        }
        var ink = Vector3.Zero;
        for (int i = 0; i < distances.Length; i++)
        {
            if (lumps[i].Cut) continue;
            float e = distances[i] - nearest, share = MathF.Exp(-e / bleed);
            sum += share;
            ink += lumps[i].Ink * share;
            pull[lumps[i].Bone] = MathF.Max(pull[lumps[i].Bone], MathF.Exp(-e / bend));
        }
        ink /= sum;
        foreach (var brush in paints) ink = brush(p, ink);
        return (ink, Strongest(pull));
    }

    static Hold Strongest(Span<float> pull)
    {
        Vector4 bones = default, weights = default;
        for (int k = 0; k < 3; k++)
        {
            int most = 0;
            for (int i = 1; i < pull.Length; i++) if (pull[i] > pull[most]) most = i;
            bones[k] = most;
            weights[k] = pull[most];
            pull[most] = 0;
        }
        return new(bones, weights / (weights.X + weights.Y + weights.Z));
    }
}
