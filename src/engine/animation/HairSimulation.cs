using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Simulates the vertices of one hair mesh, in world space.</summary>
internal sealed class HairSimulation(Mesh mesh)
{
    const float MaxTimeStep = 1 / 50f, TeleportDistance = 20;
    const int Iterations = 2;

    readonly HairTopology topology = HairTopology.Of(mesh);
    // Vector4 although Vector3 would do: it fits a SIMD register
    readonly Vector4[] positions = new Vector4[mesh.Positions.Length], lastPositions = new Vector4[mesh.Positions.Length],
        velocities = new Vector4[mesh.Positions.Length];
    readonly Vector4[] skinnedPositions = new Vector4[mesh.Positions.Length], skinnedNormals = new Vector4[mesh.Positions.Length];
    readonly Vector4[] skinMotion = new Vector4[mesh.Positions.Length];                   // since the last frame
    // 0 for pinned vertices, 1 for free ones, less for those that touch a collider
    readonly float[] inverseMasses = new float[mesh.Positions.Length];
    readonly int[] freePoints = new int[mesh.Positions.Length];                           // vertices that may leave the skin at all
    readonly (int a, int b, float length)[] edges = new (int, int, float)[HairTopology.Of(mesh).Edges.Length],
        bends = new (int, int, float)[HairTopology.Of(mesh).Bends.Length];
    int freeCount = -1, edgeCount, bendCount;
    Matrix4x4[] bones = [];
    RoundedBox[] colliderShapes = [];
    float scale = 1;
    uint randomState = 1;

    public Mesh Mesh => mesh;
    public int Count => positions.Length;

    /// <summary>Computes where the bones put the vertices now.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]                                // as on all per-vertex code: else the first second stutters
    public void ApplySkinning(SkinRenderer renderer)
    {
        var matrix = renderer.Node.ToWorldMatrix;
        bool isSkinned = renderer.IsSkinned;
        if (isSkinned)
        {
            int count = Math.Min(mesh.InverseBindPoses!.Length, renderer.Bones.Length);
            if (bones.Length != count) bones = new Matrix4x4[count];
            for (int i = 0; i < count; i++) bones[i] = renderer.Bones[i].IfExists() is { } bone ? mesh.InverseBindPoses[i] * bone.ToWorldMatrix : matrix;
            if (count > 0) matrix = bones[0];
        }
        scale = MathF.Cbrt(MathF.Abs(matrix.GetDeterminant()));
        var (restPositions, normals, skin) = (mesh.Positions, mesh.Normals, mesh.Skin);
        if (normals is not null && normals.Length < positions.Length) normals = null;
        for (int i = 0; i < positions.Length; i++)
        {
            Matrix4x4 transform = matrix;
            if (isSkinned)
            {
                ref readonly var weights = ref skin![i];
                transform = default;
                Add(weights.Bones.R, weights.Weights.R, ref transform);
                Add(weights.Bones.G, weights.Weights.G, ref transform);
                Add(weights.Bones.B, weights.Weights.B, ref transform);
                Add(weights.Bones.A, weights.Weights.A, ref transform);
            }
            var (rest, normal) = (restPositions[i], normals is not null ? normals[i] : Vector3.UnitY);
            var worldPosition = transform.X * rest.X + transform.Y * rest.Y + transform.Z * rest.Z + transform.W;
            var worldNormal = transform.X * normal.X + transform.Y * normal.Y + transform.Z * normal.Z;
            worldPosition.W = worldNormal.W = 0;
            skinMotion[i] = worldPosition - skinnedPositions[i];
            skinnedPositions[i] = worldPosition;
            skinnedNormals[i] = worldNormal / MathF.Sqrt(worldNormal.LengthSquared() + 1e-24f);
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

    public void Reset()
    {
        skinnedPositions.CopyTo(positions, 0);
        Array.Clear(velocities);
    }

    public void Simulate(Hair hair, float delta)
    {
        if (delta <= 0) return;
        if (skinMotion.Length > 0 && skinMotion[0].Length() > TeleportDistance * MathF.Max(scale, 1))
        {
            Reset();
            return;
        }
        if (hair.Damping >= 1)                                                            // fully damped: it only follows the skin
        {
            for (int i = 0; i < positions.Length; i++) positions[i] += skinMotion[i];
            Array.Clear(velocities);
            return;
        }
        FindFreePoints(hair);
        ApplyInertia(hair, delta);
        UpdateColliders(hair);
        int steps = (int)MathF.Ceiling(delta / MaxTimeStep);
        for (int step = 0; step < steps; step++) Step(hair, delta / steps);
    }

    // Separates free vertices from pinned ones. Only the free ones, and edges with a free end, are simulated.
    void FindFreePoints(Hair hair)
    {
        bool isUnchanged = freeCount >= 0;
        for (int i = 0; i < positions.Length; i++)
        {
            if (topology.WeldMap[i] != i) continue;
            int inverseMass = MaxDistanceOf(hair, i) > 0 ? 1 : 0;
            isUnchanged &= inverseMass > 0 == inverseMasses[i] > 0;
            inverseMasses[i] = inverseMass;
            if (inverseMass == 0) positions[i] = skinnedPositions[i];
        }
        if (isUnchanged) return;
        freeCount = 0;
        for (int i = 0; i < positions.Length; i++)
            if (inverseMasses[i] > 0) freePoints[freeCount++] = i;
        edgeCount = FilterFree(topology.Edges, edges);
        bendCount = FilterFree(topology.Bends, bends);
    }

    int FilterFree((int a, int b, float length)[] from, (int a, int b, float length)[] to)
    {
        int count = 0;
        foreach (var pair in from)
            if (inverseMasses[pair.a] + inverseMasses[pair.b] > 0) to[count++] = pair;
        return count;
    }

    // Moves the hair along with part of the body's motion; the rest is left to inertia.
    void ApplyInertia(Hair hair, float delta)
    {
        float followRatio = 1 - Math.Clamp(hair.VelocityScale, 0, 1);
        float velocityRatio = (1 - Math.Clamp(hair.AccelerationScale, 0, 1)) * (1 - followRatio);
        foreach (int i in freePoints.AsSpan(0, freeCount))
        {
            positions[i] += skinMotion[i] * followRatio;
            if (velocityRatio > 0) velocities[i] += (skinMotion[i] * ((1 - followRatio) / delta) - velocities[i]) * velocityRatio;
        }
    }

    void UpdateColliders(Hair hair)
    {
        int count = hair.Capsules.Length + hair.Spheres.Length;
        if (colliderShapes.Length != count) colliderShapes = new RoundedBox[count];
        for (int i = 0; i < hair.Capsules.Length; i++)
            colliderShapes[i] = hair.Capsules[i] is { Exists: true, IsLive: true } capsule ? capsule.WorldShape : default;
        for (int i = 0; i < hair.Spheres.Length; i++)
        {
            var (first, second) = hair.Spheres[i];
            ref var shape = ref colliderShapes[hair.Capsules.Length + i];
            shape = first is { Exists: true, IsLive: true } ? first.WorldShape : default;
            if (second is not { Exists: true, IsLive: true }) continue;
            var other = second.WorldShape;                                                // a pair forms a capsule with their mean radius
            var axis = other.Center - shape.Center;
            shape.Center += axis / 2;
            shape.X = axis.Normalized();
            shape.HalfSize = new(axis.Length() / 2, 0, 0);
            shape.Radius = (shape.Radius + other.Radius) / 2;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Step(Hair hair, float delta)
    {
        float dampingFactor = MathF.Pow(1 - Math.Clamp(hair.Damping, 0, 0.99f), delta * 10) * MathF.Exp(-delta * 1.5f);
        var pull = new Vector4(hair.Wind + (hair.HasGravity ? new Vector3(0, -9.81f * scale, 0) : default), 0) * delta;
        var gusts = new Vector4(hair.RandomWind, 0) * delta;
        var all = freePoints.AsSpan(0, freeCount);
        foreach (int i in all)
        {
            lastPositions[i] = positions[i];
            inverseMasses[i] = 1;
            velocities[i] = velocities[i] * dampingFactor + pull + gusts * NextRandom();
            positions[i] += velocities[i] * delta;
        }
        for (int round = 0; round < Iterations; round++)
        {
            SolveDistances(edges.AsSpan(0, edgeCount), MathF.Max(hair.StretchingStiffness, 0.1f));
            if (hair.BendingStiffness > 0) SolveDistances(bends.AsSpan(0, bendCount), hair.BendingStiffness);
            if (round == Iterations - 1) foreach (int i in all) ResolveCollisions(hair, i);
            foreach (int i in all) ClampToSkin(hair, i);
        }
        float frictionFactor = 1 - Math.Clamp(hair.Friction, 0, 1);
        foreach (int i in all) velocities[i] = (positions[i] - lastPositions[i]) * ((inverseMasses[i] < 1 ? frictionFactor : 1) / delta);
    }

    // 0 to 1, from a state of its own: the game's Rng stays untouched.
    float NextRandom()
    {
        randomState ^= randomState << 13;
        randomState ^= randomState >> 17;
        randomState ^= randomState << 5;
        return (randomState >> 8) / 16777216f;
    }

    static float MaxDistanceOf(Hair hair, int i) => i < hair.Coefficients.Length ? hair.Coefficients[i].maxDistance : 0;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void SolveDistances(ReadOnlySpan<(int a, int b, float length)> pairs, float stiffness)
    {
        float squaredScale = scale * scale;
        foreach (ref readonly var pair in pairs)
        {
            ref Vector4 a = ref positions[pair.a], b = ref positions[pair.b];
            float inverseMassA = inverseMasses[pair.a], inverseMassB = inverseMasses[pair.b];
            var between = b - a;
            float squaredLength = between.LengthSquared(), squaredTarget = pair.length * pair.length * squaredScale;
            if (squaredLength < 1e-18f) continue;
            // approximates the difference of the lengths without a square root
            var correction = between * (stiffness * (squaredLength - squaredTarget) / ((squaredLength + squaredTarget) * (inverseMassA + inverseMassB)));
            a += correction * inverseMassA;
            b -= correction * inverseMassB;
        }
    }

    // Colliders push once a step, after the edges have settled.
    void ResolveCollisions(Hair hair, int i)
    {
        foreach (ref readonly var shape in colliderShapes.AsSpan())
        {
            if (shape.Radius <= 0) continue;
            var from = positions[i].AsVector3() - shape.Center;
            var nearest = Math.Clamp(Vector3.Dot(from, shape.X), -shape.HalfSize.X, shape.HalfSize.X) * shape.X
                + Math.Clamp(Vector3.Dot(from, shape.Y), -shape.HalfSize.Y, shape.HalfSize.Y) * shape.Y
                + Math.Clamp(Vector3.Dot(from, shape.Z), -shape.HalfSize.Z, shape.HalfSize.Z) * shape.Z;
            var outwards = from - nearest;
            if (outwards.LengthSquared() >= shape.Radius * shape.Radius) continue;
            var direction = outwards.Normalized();
            positions[i] = new(shape.Center + nearest + (direction.LengthSquared() > 0 ? direction : skinnedNormals[i].AsVector3()) * shape.Radius, 0);
            if (inverseMasses[i] == 1) inverseMasses[i] = 1 / (1.001f + MathF.Max(hair.CollisionMass, 0));
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void ClampToSkin(Hair hair, int i)
    {
        var (maxDistance, maxDepth) = hair.Coefficients[i];
        maxDistance *= scale;
        var offset = positions[i] - skinnedPositions[i];
        float depth = Vector4.Dot(offset, skinnedNormals[i]) + maxDepth * scale;
        if (depth < 0) offset -= skinnedNormals[i] * depth;
        float square = offset.LengthSquared();
        if (!(square <= maxDistance * maxDistance)) offset = float.IsFinite(square) && square > 0 ? offset * (maxDistance / MathF.Sqrt(square)) : default;
        positions[i] = skinnedPositions[i] + offset;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void WriteTo(Node root, Vector3[] points, Vector3[] normals)
    {
        var toLocal = Matrix4x4.Invert(root.ToWorldMatrix, out var inverse) ? inverse : Matrix4x4.Identity;
        float size = 1 / MathF.Max(MathF.Cbrt(MathF.Abs(toLocal.GetDeterminant())), 1e-12f);
        for (int i = 0; i < positions.Length; i++)
        {
            var (point, normal) = (positions[topology.WeldMap[i]], skinnedNormals[i] * size);
            points[i] = (toLocal.X * point.X + toLocal.Y * point.Y + toLocal.Z * point.Z + toLocal.W).AsVector3();
            normals[i] = (toLocal.X * normal.X + toLocal.Y * normal.Y + toLocal.Z * normal.Z).AsVector3();
        }
    }
}
