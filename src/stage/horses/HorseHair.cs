namespace Velmora.Stage;

/// <summary>Mane, forelock and tail: locks that leave their roots, fall, and slide over the body.
/// Vertex.Sway tells the hair simulation how freely each vertex may move.</summary>
sealed partial class HorseModel
{
    /// <summary>Look of one lock. Its root hangs on RootBone, the rest on BoneCount bones from FirstBone on. RootThickness, TipThickness:
    /// relative to the width.</summary>
    public sealed record HairLockStyle(int FirstBone, int BoneCount, int RootBone)
    {
        public float Width = 0.08f, Brightness = 1, TipThickness = 0.5f, RootThickness = -1, RootWidth = 0.6f;
        public int Segments = 7;
        public Vector3? WideAxis;
        public Func<float, Vector3>? WideAxisAt;
    }

    /// <summary>Adds one lock: root darker than the tip, edges darker than the middle, weighted along its chain of bones.</summary>
    public void AddHairLock(MeshBuilder hair, Vector3[] path, HairLockStyle look)
    {
        var b = Breed;
        int segments = Math.Max(3, look.Segments * Detail.Segments / 7);
        hair.Loft(path,
            t => look.Width * MathF.Min(1, look.RootWidth + t * 1.6f) * MathF.Pow(MathF.Max(0, 1 - MathF.Pow(t, 1.7f)), 0.85f),
            t => Mix(b.HairColor, b.HairTipColor, SmoothStep(0.10f, 0.95f, t)) * look.Brightness,
            segments, Detail.Sides, look.TipThickness, look.WideAxis, t =>
            {
                float f = t * look.BoneCount;
                int index = Math.Min((int)f, look.BoneCount), next = Math.Min(index + 1, look.BoneCount);
                return SkinWeights.Between(BoneAt(index), BoneAt(next), f - index);
                int BoneAt(int i) => i == 0 ? look.RootBone : look.FirstBone + i - 1;
            },
            rootOcclusion: 0.84f, sway: t => t, rootThickness: look.RootThickness, wideAxisAt: look.WideAxisAt, edgeDarkening: 0.16f);
    }

    // Path of a lock: it leaves its root in `direction`, is drawn by `pull`, and slides over the body at a distance of `lift`.
    // normals: of its broad side.
    (Vector3[] path, Vector3[] normals) TraceLock(Vector3 at, Vector3 direction, float length, Vector3 pull, float lift, float wave, int seed)
    {
        const int steps = 12;
        Vector3[] path = new Vector3[steps + 1], normals = new Vector3[steps + 1];
        float step = length / steps;
        direction = Vector3.Normalize(direction);
        for (int i = 0; i <= steps; i++)
        {
            float t = i / (float)steps;
            var n = Body.Normal(at);
            (path[i], normals[i]) = (at, n);
            direction = Vector3.Normalize(direction + pull * step * 5 + Vector3.Cross(n, direction) * wave * MathF.Cos(t * 7 + seed * 2.1f) * step * 9);
            at += direction * step;
            float gap = lift * SmoothStep(0, 0.35f, t) + 0.012f, d = Body.Distance(at);
            if (d >= gap) continue;
            n = Body.Normal(at);
            at += n * (gap - d);
            direction = Vector3.Normalize(direction - n * MathF.Min(0, Vector3.Dot(direction, n)) * 0.9f);
        }
        return (path, normals);
    }

    sealed record Strand(Vector3 Root, Vector3 Direction, float Length, Vector3 Pull, float Lift, float Wave, int Seed);

    void AddStrand(MeshBuilder hair, Strand s, HairLockStyle look)
    {
        var (path, normals) = TraceLock(s.Root, s.Direction, s.Length, s.Pull, s.Lift, s.Wave, s.Seed);
        Vector3 AxisAt(float t) =>
            Vector3.Normalize(Vector3.Cross(CatmullRom(normals, t),
                CatmullRom(path, MathF.Min(1, t + 0.05f)) - CatmullRom(path, MathF.Max(0, t - 0.05f))) + V(1e-4f, 0, 0));
        if (Breed.Curl > 0)
        {
            path = CurlPath(path, normals, s, AxisAt);
            look = look with { TipThickness = 0.7f, Segments = look.Segments * 3 / 2 };
        }
        AddHairLock(hair, path, look with { RootThickness = 0.16f, WideAxisAt = AxisAt });
    }

    // Winds the path into a ringlet.
    Vector3[] CurlPath(Vector3[] path, Vector3[] normals, Strand s, Func<float, Vector3> axisAt)
    {
        var wound = new Vector3[18];
        for (int k = 0; k < wound.Length; k++)
        {
            float t = k / 17f, r = 0.058f * Breed.Curl * MathF.Min(1, s.Length * 1.5f) * SmoothStep(0.12f, 0.45f, t);
            var (sin, cos) = MathF.SinCos(t * (6 + 5 * s.Length) + s.Seed);
            wound[k] = CatmullRom(path, t) + (axisAt(t) * cos + CatmullRom(normals, t) * (sin + 0.7f)) * r;
        }
        return wound;
    }

    // The mane flows back along the neck and over both sides, in three layers: broad locks, loose ones above them, a few strays.
    void MakeMane()
    {
        float fine = Detail.IsNear ? 0.82f : 0.94f;
        int count = (int)(Breed.LockCount * Detail.LockDensity);
        ManeRow(count, 11, 0.64f, 0.130f * fine, 0.015f, 0, isAlternating: true);
        ManeRow(count, 57, 0.74f, 0.088f * fine, 0.040f, 0.30f, isAlternating: false);
        ManeRow(count * 2 / 3, 91, 0.66f, 0.052f * fine, 0.070f, 0.8f, isAlternating: false);
        if (Breed.Spikiness < 0.5f) CoverParting();
    }

    static (Vector3 at, Vector3 along, Vector3 outward, int chain) NeckCrestAt(float t, int side)
    {
        var along = Vector3.Normalize(CatmullRom(BaseSkeleton.NeckCrest, t + 0.06f) - CatmullRom(BaseSkeleton.NeckCrest, t - 0.06f));
        int level = Math.Clamp((int)(t * 4), 0, 3);
        return (CatmullRom(BaseSkeleton.NeckCrest, t), along, V(0, along.Z, -along.Y), Bone.Mane + (level * 2 + (side < 0 ? 1 : 0)) * 2);
    }

    void ManeRow(int count, int seed, float length, float width, float lift, float loose, bool isAlternating)
    {
        var b = Breed;
        for (int i = 0; i < count; i++)
        {
            float j = Hash(seed + i * 7), k = Hash(seed + i * 13 + 3), t = (i + 0.2f + 0.6f * j) / count;
            int s = isAlternating ? (i & 1) * 2 - 1 : k < b.ManeParting ? 1 : -1;
            var (at, along, up, chain) = NeckCrestAt(t, s);
            var look = new HairLockStyle(chain, 2, BaseSkeleton.RestPose[chain].parent);
            float l = length * b.HairLength * (0.80f + 0.40f * k) * (1.05f - 0.25f * MathF.Abs(t - 0.45f)) * (loose > 0.5f && t < 0.3f ? 0.6f : 1);
            if (b.Spikiness < 0.5f)
                AddStrand(Mane,
                    new(at - up * 0.030f - V(s * 0.035f, 0, 0), up * (0.50f + lift * 4) + V(s * (0.75f + loose * j), 0, 0) - along * (0.15f + loose), l,
                    V(s * 0.10f, -1.0f, 0.50f - 0.72f * loose), lift, b.Wave * 1.6f, seed + i),
                    look with { Width = width * b.LockWidth * (0.85f + 0.3f * j), Brightness = 1.05f - 0.18f * k, TipThickness = 0.34f, Segments = 8 });
            else      // stands up like flames or spikes
                AddStrand(Mane,
                    new(at - up * 0.05f, up + V(s * (0.20f + 0.45f * j + 0.55f * loose * j), 0.1f, 0) - along * (0.1f + 0.6f * k), l * (0.50f + 0.25f * j),
                    V(-s * 0.12f, 0.5f + 0.5f * k, -0.35f + 0.5f * k), 0, b.Wave * 3, seed + i),
                    look with { Width = width * b.LockWidth * 0.92f, Brightness = 1.08f - 0.24f * k, TipThickness = 0.55f, Segments = 7 });
        }
    }

    // Hides the parting from the rider, who sees it all the time: broad locks down the crest, each leaning a little to its own side.
    void CoverParting()
    {
        var b = Breed;
        for (int i = 0; i < 6; i++)
        {
            float t = 0.30f + 0.135f * i, j = Hash(i * 11 + 5), lean = (j - 0.5f) * 1.1f;
            int s = lean < 0 ? -1 : 1;
            var (at, along, up, chain) = NeckCrestAt(t, s);
            AddStrand(Mane, new(at + V(-lean * 0.03f, 0, 0), V(lean * 0.5f, 0, 0) + up * 0.55f - along, (0.50f + 0.16f * Hash(i)) * MathF.Min(1.1f, b.HairLength),
                V(lean * 0.35f, -0.42f, -0.10f), 0.030f + 0.006f * (i % 3), b.Wave * 2, i),
                new HairLockStyle(chain, 2, BaseSkeleton.RestPose[chain].parent) { Width = (0.085f + 0.025f * j) * b.LockWidth,
                    Brightness = 0.94f + 0.10f * Hash(i + 3), TipThickness = 0.36f, Segments = 8 });
        }
    }

    // Falls over the brow to one side, every lock its own length.
    void MakeForelock()
    {
        var b = Breed;
        float length = MathF.Min(1.15f, 0.3f + b.HairLength * 0.7f);
        int side = b.ManeParting < 0.5f ? 1 : -1;
        var hair = b.ForelockName == null ? Mane : Forelock;
        for (int i = 0; i < 6; i++)
        {
            float j = Hash(i * 5 + 3), x = (i - 2.5f) * 0.028f, width = (b.Curl > 0 ? 0.050f : 0.058f) * b.LockWidth * b.HeadSize * (1.05f - 0.4f * j);
            var look = new HairLockStyle(Bone.Forelock, 2, Bone.Head);
            if (b.Spikiness > 0.6f)
                AddStrand(hair, new(HeadPoint(x, 0.24f, 0.02f), V(x * 5, 1, 0.25f + 0.3f * j), (0.20f + 0.16f * j) * b.HeadSize, V(0, 0.1f, 0.55f), 0, b.Wave, i),
                    look with { Width = width, Brightness = 1.04f - 0.12f * (i & 1), TipThickness = 0.6f, Segments = 5 });
            else
                AddStrand(hair,
                    new(HeadPoint(x * 0.8f, 0.255f, -0.05f), V(x * 3, 0.50f, 1),
                        (0.34f + 0.17f * j) * b.HeadSize * length, V(side * (0.05f + 0.22f * j), -1.1f, -0.05f),
                    0.016f + 0.010f * (i % 3), b.Wave, i),
                    look with { Width = width * 1.1f, Brightness = 1.05f - 0.13f * j, TipThickness = 0.42f, Segments = 6 });
        }
    }

    // All locks wind around one curve and meet in three points.
    void MakeTail()
    {
        var b = Breed;
        float length = MathF.Min(1.20f, 0.50f + b.HairLength * 0.48f), width = MathF.Sqrt(b.LockWidth), wave = b.Wave, carry = b.TailCarriage;
        Vector3[] line =
        [
            V(0, 1.31f, -0.60f), V(0, 1.45f + 0.11f * carry, -0.88f), V(0.02f, 1.30f + 0.24f * carry, -1.07f - 0.06f * carry),
            V(0.04f + wave * 0.5f, 1.36f - 0.46f * length + 0.14f * carry, -1.15f - 0.16f * carry), V(-0.02f, 1.36f - 0.76f * length, -1.12f - 0.14f * carry),
            V(-0.05f - wave, 1.36f - 1.02f * length, -1.17f),
        ];
        int count = (int)(14 * (Detail.IsNear ? 1.15f : 1));
        for (int i = 0; i < count; i++)
        {
            const float twist = 1.6f;
            bool isCore = i < 4;
            float j = Hash(i + 40), start = i * 2.4f, reach = isCore ? 0.90f : 0.66f + 0.42f * j, radius = (isCore ? 0.060f : 0.135f + 0.045f * j) * width;
            int knot = i % 3 - 1;
            var path = new Vector3[8];
            for (int k = 0; k < path.Length; k++)
            {
                float t = k / 7f, r = radius * SmoothStep(0, 0.45f, t) * (1 - 0.55f * t * t);
                var (sin, cos) = MathF.SinCos(start + twist * t);
                path[k] = CatmullRom(line, t * reach) + V(sin * r + knot * 0.13f * t * t * t * width, 0, -cos * r);
                if (b.Curl > 0) path[k] += V(MathF.Sin(t * 11 + i), 0, MathF.Cos(t * 11 + i)) * 0.045f * b.Curl * SmoothStep(0.2f, 0.5f, t);
            }
            AddHairLock(Tail, path, new(Bone.Tail, 4, Bone.Pelvis)
            {
                Width = (isCore ? 0.110f : 0.074f) * width, Brightness = (isCore ? 0.88f : 1.08f) - 0.16f * j,
                TipThickness = 0.50f, RootThickness = 0.8f, Segments = 12, RootWidth = 0.12f,
                WideAxisAt = t => V(MathF.Cos(start + twist * t), 0, MathF.Sin(start + twist * t)),
            });
        }
    }
}
