using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>The moving points of one piece of hair, in the world.</summary>
internal sealed class HairPoints(Mesh mesh)
{
    const float LongestStep = 1 / 50f, Jump = 20;
    const int Rounds = 2;

    readonly HairShape shape = HairShape.Of(mesh);
    // four numbers where three would do: the processor takes them in one go
    readonly Vector4[] at = new Vector4[mesh.Points.Length], before = new Vector4[mesh.Points.Length], speed = new Vector4[mesh.Points.Length];
    readonly Vector4[] skinned = new Vector4[mesh.Points.Length], facing = new Vector4[mesh.Points.Length];
    readonly Vector4[] way = new Vector4[mesh.Points.Length];                             // of the skin since the last frame
    // 0 for held points, 1 for free ones, less for those that touch something
    readonly float[] lightness = new float[mesh.Points.Length];
    readonly int[] free = new int[mesh.Points.Length];                                    // what may stray from the skin at all
    readonly (int a, int b, float length)[] edges = new (int, int, float)[HairShape.Of(mesh).Edges.Length],
        bends = new (int, int, float)[HairShape.Of(mesh).Bends.Length];
    int freeCount = -1, edgeCount, bendCount;
    Matrix4x4[] bones = [];
    Solid[] solids = [];
    float scale = 1;
    uint noise = 1;

    public Mesh Mesh => mesh;
    public int Count => at.Length;

    /// <summary>Where the bones put the points now.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]                                // like all that runs for each point: else the first second stutters
    public void Follow(SkinRenderer renderer)
    {
        var place = renderer.Node.ToWorldMatrix;
        bool isBent = renderer.IsBent;
        if (isBent)
        {
            int count = Math.Min(mesh.Rest!.Length, renderer.Bones.Length);
            if (bones.Length != count) bones = new Matrix4x4[count];
            for (int i = 0; i < count; i++) bones[i] = renderer.Bones[i].IfExists() is { } bone ? mesh.Rest[i] * bone.ToWorldMatrix : place;
            if (count > 0) place = bones[0];
        }
        scale = MathF.Cbrt(MathF.Abs(place.GetDeterminant()));
        var (rests, normals, skin) = (mesh.Points, mesh.Normals, mesh.Skin);
        if (normals is not null && normals.Length < at.Length) normals = null;
        for (int i = 0; i < at.Length; i++)
        {
            Matrix4x4 moved = place;
            if (isBent)
            {
                ref readonly var hold = ref skin![i];
                moved = default;
                Add(hold.Bones.R, hold.Weights.R, ref moved);
                Add(hold.Bones.G, hold.Weights.G, ref moved);
                Add(hold.Bones.B, hold.Weights.B, ref moved);
                Add(hold.Bones.A, hold.Weights.A, ref moved);
            }
            var (rest, normal) = (rests[i], normals is not null ? normals[i] : Vector3.UnitY);
            var now = moved.X * rest.X + moved.Y * rest.Y + moved.Z * rest.Z + moved.W;
            var ahead = moved.X * normal.X + moved.Y * normal.Y + moved.Z * normal.Z;
            now.W = ahead.W = 0;
            way[i] = now - skinned[i];
            skinned[i] = now;
            facing[i] = ahead / MathF.Sqrt(ahead.LengthSquared() + 1e-24f);
        }
    }

    void Add(byte bone, byte part, ref Matrix4x4 sum)
    {
        if (part == 0 || bone >= bones.Length) return;
        ref readonly var matrix = ref bones[bone];
        float weight = part / 255f;
        sum.X += matrix.X * weight;
        sum.Y += matrix.Y * weight;
        sum.Z += matrix.Z * weight;
        sum.W += matrix.W * weight;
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
            for (int i = 0; i < at.Length; i++) at[i] += way[i];
            Array.Clear(speed);
            return;
        }
        Part(hair);
        Carry(hair, delta);
        Meet(hair);
        int steps = (int)MathF.Ceiling(delta / LongestStep);
        for (int step = 0; step < steps; step++) Step(hair, delta / steps);
    }

    // Tells the free points from the held ones. Only those, and the edges that end in one, are worked on.
    void Part(Hair hair)
    {
        bool isAsBefore = freeCount >= 0;
        for (int i = 0; i < at.Length; i++)
        {
            if (shape.First[i] != i) continue;
            int light = ReachOf(hair, i) > 0 ? 1 : 0;
            isAsBefore &= light > 0 == lightness[i] > 0;
            lightness[i] = light;
            if (light == 0) at[i] = skinned[i];
        }
        if (isAsBefore) return;
        freeCount = 0;
        for (int i = 0; i < at.Length; i++)
            if (lightness[i] > 0) free[freeCount++] = i;
        edgeCount = Keep(shape.Edges, edges);
        bendCount = Keep(shape.Bends, bends);
    }

    int Keep((int a, int b, float length)[] from, (int a, int b, float length)[] to)
    {
        int count = 0;
        foreach (var pair in from)
            if (lightness[pair.a] + lightness[pair.b] > 0) to[count++] = pair;
        return count;
    }

    // Part of the body's motion is taken along; the rest is left to inertia.
    void Carry(Hair hair, float delta)
    {
        float taken = 1 - Math.Clamp(hair.VelocityScale, 0, 1);
        float pushed = (1 - Math.Clamp(hair.AccelerationScale, 0, 1)) * (1 - taken);
        foreach (int i in free.AsSpan(0, freeCount))
        {
            at[i] += way[i] * taken;
            if (pushed > 0) speed[i] += (way[i] * ((1 - taken) / delta) - speed[i]) * pushed;
        }
    }

    void Meet(Hair hair)
    {
        int count = hair.Capsules.Length + hair.Spheres.Length;
        if (solids.Length != count) solids = new Solid[count];
        for (int i = 0; i < hair.Capsules.Length; i++)
            solids[i] = hair.Capsules[i] is { Exists: true, IsLive: true } capsule ? capsule.Solid : default;
        for (int i = 0; i < hair.Spheres.Length; i++)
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

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Step(Hair hair, float delta)
    {
        float keep = MathF.Pow(1 - Math.Clamp(hair.Damping, 0, 0.99f), delta * 10) * MathF.Exp(-delta * 1.5f);
        var pull = new Vector4(hair.Wind + (hair.HasGravity ? new Vector3(0, -9.81f * scale, 0) : default), 0) * delta;
        var gusts = new Vector4(hair.RandomWind, 0) * delta;
        var all = free.AsSpan(0, freeCount);
        foreach (int i in all)
        {
            before[i] = at[i];
            lightness[i] = 1;
            speed[i] = speed[i] * keep + pull + gusts * Gust();
            at[i] += speed[i] * delta;
        }
        for (int round = 0; round < Rounds; round++)
        {
            Hold(edges.AsSpan(0, edgeCount), MathF.Max(hair.Stretching, 0.1f));
            if (hair.Bending > 0) Hold(bends.AsSpan(0, bendCount), hair.Bending);
            if (round == Rounds - 1) foreach (int i in all) Push(hair, i);
            foreach (int i in all) Bound(hair, i);
        }
        float rub = 1 - Math.Clamp(hair.Friction, 0, 1);
        foreach (int i in all) speed[i] = (at[i] - before[i]) * ((lightness[i] < 1 ? rub : 1) / delta);
    }

    // 0 to 1, its own numbers: the game's dice stay untouched.
    float Gust()
    {
        noise ^= noise << 13;
        noise ^= noise >> 17;
        noise ^= noise << 5;
        return (noise >> 8) / 16777216f;
    }

    static float ReachOf(Hair hair, int i) => i < hair.Coefficients.Length ? hair.Coefficients[i].reach : 0;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Hold(ReadOnlySpan<(int a, int b, float length)> pairs, float stiffness)
    {
        float square = scale * scale;
        foreach (ref readonly var pair in pairs)
        {
            ref Vector4 a = ref at[pair.a], b = ref at[pair.b];
            float lightA = lightness[pair.a], lightB = lightness[pair.b];
            var between = b - a;
            float now = between.LengthSquared(), wanted = pair.length * pair.length * square;
            if (now < 1e-18f) continue;
            // close to the difference of the lengths, without a root
            var fix = between * (stiffness * (now - wanted) / ((now + wanted) * (lightA + lightB)));
            a += fix * lightA;
            b -= fix * lightB;
        }
    }

    // Solids push once a step, after the edges have settled.
    void Push(Hair hair, int i)
    {
        foreach (ref readonly var solid in solids.AsSpan())
        {
            if (solid.Round <= 0) continue;
            var from = at[i].AsVector3() - solid.Center;
            var along = Math.Clamp(Vector3.Dot(from, solid.X), -solid.Half.X, solid.Half.X) * solid.X
                + Math.Clamp(Vector3.Dot(from, solid.Y), -solid.Half.Y, solid.Half.Y) * solid.Y
                + Math.Clamp(Vector3.Dot(from, solid.Z), -solid.Half.Z, solid.Half.Z) * solid.Z;
            var outwards = from - along;
            if (outwards.LengthSquared() >= solid.Round * solid.Round) continue;
            var way = outwards.Unit();
            at[i] = new(solid.Center + along + (way.LengthSquared() > 0 ? way : facing[i].AsVector3()) * solid.Round, 0);
            if (lightness[i] == 1) lightness[i] = 1 / (1.001f + MathF.Max(hair.CollisionMass, 0));
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Bound(Hair hair, int i)
    {
        var (reach, collide) = hair.Coefficients[i];
        reach *= scale;
        var away = at[i] - skinned[i];
        float depth = Vector4.Dot(away, facing[i]) + collide * scale;
        if (depth < 0) away -= facing[i] * depth;
        float square = away.LengthSquared();
        if (!(square <= reach * reach)) away = float.IsFinite(square) && square > 0 ? away * (reach / MathF.Sqrt(square)) : default;
        at[i] = skinned[i] + away;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Give(Node root, Vector3[] points, Vector3[] normals)
    {
        var toLocal = Matrix4x4.Invert(root.ToWorldMatrix, out var inverse) ? inverse : Matrix4x4.Identity;
        float size = 1 / MathF.Max(MathF.Cbrt(MathF.Abs(toLocal.GetDeterminant())), 1e-12f);
        for (int i = 0; i < at.Length; i++)
        {
            var (point, normal) = (at[shape.First[i]], facing[i] * size);
            points[i] = (toLocal.X * point.X + toLocal.Y * point.Y + toLocal.Z * point.Z + toLocal.W).AsVector3();
            normals[i] = (toLocal.X * normal.X + toLocal.Y * normal.Y + toLocal.Z * normal.Z).AsVector3();
        }
    }
}
