using System.Numerics;

namespace Engine;

/// The moving points of one piece of hair, in the world.
internal sealed class HairPoints(Mesh mesh)
{
    const float LongestStep = 1 / 50f, Jump = 20;
    const int Rounds = 3;

    readonly HairShape shape = HairShape.Of(mesh);
    readonly Vector3[] at = new Vector3[mesh.Points.Length], before = new Vector3[mesh.Points.Length], speed = new Vector3[mesh.Points.Length];
    readonly Vector3[] skinned = new Vector3[mesh.Points.Length], facing = new Vector3[mesh.Points.Length];
    readonly Vector3[] way = new Vector3[mesh.Points.Length];                             // of the skin since the last frame
    readonly float[] lightness = new float[mesh.Points.Length];                           // 1, less for points that touch something
    Matrix4x4[] bones = [];
    Solid[] solids = [];
    float scale = 1;
    uint noise = 1;

    public Mesh Mesh => mesh;
    public int Count => at.Length;

    /// Where the bones put the points now.
    public void Follow(SkinRenderer renderer)
    {
        var place = renderer.Node.ToWorldMatrix;
        var isBent = renderer.IsBent;
        if (isBent)
        {
            var count = Math.Min(mesh.Rest!.Length, renderer.Bones.Length);
            if (bones.Length != count) bones = new Matrix4x4[count];
            for (var i = 0; i < count; i++) bones[i] = renderer.Bones[i].Alive() is { } bone ? mesh.Rest[i] * bone.ToWorldMatrix : place;
            if (count > 0) place = bones[0];
        }
        scale = MathF.Cbrt(MathF.Abs(place.GetDeterminant()));
        var (rests, normals, skin) = (mesh.Points, mesh.Normals, mesh.Skin);
        for (var i = 0; i < at.Length; i++)
        {
            Vector3 rest = rests[i], normal = normals is not null && i < normals.Length ? normals[i] : Vector3.UnitY, now = default, ahead = default;
            if (isBent)
            {
                ref readonly var hold = ref skin![i];
                Add(hold.bones.X, hold.weights.X, rest, normal, ref now, ref ahead);
                Add(hold.bones.Y, hold.weights.Y, rest, normal, ref now, ref ahead);
                Add(hold.bones.Z, hold.weights.Z, rest, normal, ref now, ref ahead);
                Add(hold.bones.W, hold.weights.W, rest, normal, ref now, ref ahead);
            }
            else (now, ahead) = (Vector3.Transform(rest, place), Vector3.TransformNormal(normal, place));
            way[i] = now - skinned[i];
            skinned[i] = now;
            facing[i] = Vector3.Normalize(ahead + new Vector3(1e-12f));
        }
    }

    void Add(float bone, float weight, Vector3 rest, Vector3 normal, ref Vector3 now, ref Vector3 ahead)
    {
        if (weight <= 0 || (int)bone >= bones.Length) return;
        ref readonly var matrix = ref bones[(int)bone];
        now += Vector3.Transform(rest, matrix) * weight;
        ahead += Vector3.TransformNormal(normal, matrix) * weight;
    }

    public void Still()
    {
        skinned.CopyTo(at, 0);
        Array.Clear(speed);
    }

    public void Swing(Hair hair, float delta)
    {
        if (delta <= 0) return;
        if (way.Length > 0 && way[0].Length() > Jump * MathF.Max(scale, 1))
        {
            Still();
            return;
        }
        if (hair.Damping >= 1)                                                            // held: it only follows
        {
            for (var i = 0; i < at.Length; i++) at[i] += way[i];
            Array.Clear(speed);
            return;
        }
        Carry(hair, delta);
        Meet(hair);
        var steps = (int)MathF.Ceiling(delta / LongestStep);
        for (var step = 0; step < steps; step++) Step(hair, delta / steps);
    }

    /// Part of the body's motion is taken along; the rest is left to inertia.
    void Carry(Hair hair, float delta)
    {
        var taken = 1 - Math.Clamp(hair.VelocityScale, 0, 1);
        var pushed = (1 - Math.Clamp(hair.AccelerationScale, 0, 1)) * (1 - taken);
        for (var i = 0; i < at.Length; i++)
        {
            at[i] += way[i] * taken;
            speed[i] += (way[i] * (1 - taken) / delta - speed[i]) * pushed;
        }
    }

    void Meet(Hair hair)
    {
        var count = hair.Capsules.Length + hair.Spheres.Length;
        if (solids.Length != count) solids = new Solid[count];
        for (var i = 0; i < hair.Capsules.Length; i++)
            solids[i] = hair.Capsules[i] is { Exists: true, IsLive: true } capsule ? capsule.Solid : default;
        for (var i = 0; i < hair.Spheres.Length; i++)
        {
            var (first, second) = hair.Spheres[i];
            ref var solid = ref solids[hair.Capsules.Length + i];
            solid = first is { Exists: true, IsLive: true } ? first.Solid : default;
            if (second is not { Exists: true, IsLive: true }) continue;
            var other = second.Solid;                                                     // a pair is the round bridge between both
            var bridge = other.Center - solid.Center;
            solid.Center += bridge / 2;
            solid.X = bridge.Unit();
            solid.Half = new(bridge.Length() / 2, 0, 0);
            solid.Round = (solid.Round + other.Round) / 2;
        }
    }

    void Step(Hair hair, float delta)
    {
        var keep = MathF.Pow(1 - Math.Clamp(hair.Damping, 0, 0.99f), delta * 10) * MathF.Exp(-delta * 1.5f);
        var pull = hair.Wind + (hair.HasGravity ? new Vector3(0, -9.81f * scale, 0) : default);
        for (var i = 0; i < at.Length; i++)
        {
            if (shape.First[i] != i) continue;
            before[i] = at[i];
            lightness[i] = ReachOf(hair, i) > 0 ? 1 : 0;
            speed[i] = speed[i] * keep + (pull + hair.RandomWind * Gust()) * delta;
            at[i] += speed[i] * delta;
        }
        for (var round = 0; round < Rounds; round++)
        {
            Hold(shape.Edges, MathF.Max(hair.Stretching, 0.1f));
            if (hair.Bending > 0) Hold(shape.Bends, hair.Bending);
            for (var i = 0; i < at.Length; i++)
                if (shape.First[i] == i) Bound(hair, i, round == Rounds - 1);
        }
        for (var i = 0; i < at.Length; i++)
        {
            if (shape.First[i] != i) continue;
            speed[i] = (at[i] - before[i]) / delta;
            if (lightness[i] is > 0 and < 1) speed[i] *= 1 - Math.Clamp(hair.Friction, 0, 1);
        }
    }

    /// 0 to 1, its own numbers: the game's dice stay untouched.
    float Gust()
    {
        noise ^= noise << 13;
        noise ^= noise >> 17;
        noise ^= noise << 5;
        return (noise >> 8) / 16777216f;
    }

    static float ReachOf(Hair hair, int i) => i < hair.Coefficients.Length ? hair.Coefficients[i].reach : 0;

    void Hold((int a, int b, float length)[] pairs, float stiffness)
    {
        foreach (var (a, b, length) in pairs)
        {
            var sum = lightness[a] + lightness[b];
            if (sum <= 0) continue;                                                       // both are held: most pairs near the roots
            var between = at[b] - at[a];
            var distance = between.Length();
            if (distance < 1e-9f) continue;
            var fix = between * (stiffness * (1 - length * scale / distance) / sum);
            at[a] += fix * lightness[a];
            at[b] -= fix * lightness[b];
        }
    }

    /// Solids push once a step, after the edges have settled.
    void Bound(Hair hair, int i, bool withSolids)
    {
        if (lightness[i] == 0)
        {
            at[i] = skinned[i];
            return;
        }
        foreach (ref readonly var solid in withSolids ? solids.AsSpan() : default)
        {
            if (solid.Round <= 0) continue;
            var along = Math.Clamp(Vector3.Dot(at[i] - solid.Center, solid.X), -solid.Half.X, solid.Half.X) * solid.X
                + Math.Clamp(Vector3.Dot(at[i] - solid.Center, solid.Y), -solid.Half.Y, solid.Half.Y) * solid.Y
                + Math.Clamp(Vector3.Dot(at[i] - solid.Center, solid.Z), -solid.Half.Z, solid.Half.Z) * solid.Z;
            var outwards = at[i] - solid.Center - along;
            if (outwards.LengthSquared() >= solid.Round * solid.Round) continue;
            var way = outwards.Unit();
            at[i] = solid.Center + along + (way.LengthSquared() > 0 ? way : facing[i]) * solid.Round;
            if (lightness[i] == 1) lightness[i] = 1 / (1.001f + MathF.Max(hair.CollisionMass, 0));
        }
        var reach = ReachOf(hair, i) * scale;
        var away = at[i] - skinned[i];
        if (i < hair.Coefficients.Length && Vector3.Dot(away, facing[i]) is var depth && depth < -hair.Coefficients[i].collide * scale)
            away -= facing[i] * (depth + hair.Coefficients[i].collide * scale);
        var distance = away.Length();
        if (!(distance <= reach)) away = float.IsFinite(distance) && distance > 0 ? away * (reach / distance) : default;
        at[i] = skinned[i] + away;
    }

    public void Give(Node root, Vector3[] points, Vector3[] normals)
    {
        var toLocal = Matrix4x4.Invert(root.ToWorldMatrix, out var inverse) ? inverse : Matrix4x4.Identity;
        for (var i = 0; i < at.Length; i++)
        {
            points[i] = Vector3.Transform(at[shape.First[i]], toLocal);
            normals[i] = Vector3.TransformNormal(facing[i], toLocal).Unit();
        }
    }
}
