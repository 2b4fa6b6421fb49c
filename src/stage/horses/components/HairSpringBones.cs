namespace Velmora.Stage;

/// <summary>Swings mane, forelock and tail: each hair bone is a damped spring, driven by the wind, its own weight and the movement of its root.
/// The game writes the wind into the Hair components. While the horse is brushed, locks give way to the brush.</summary>
sealed class HairSpringBones : Component
{
    const float WindShare = 0.20f, Lift = 0.42f, MaxWind = 70, Weight = 3.5f, Drag = 0.05f, MaxBend = 1.15f, MaxTimeStep = 1 / 40f,
        BrushReach = 0.42f, BrushForce = 14, HalfLock = 0.14f;

    /// <summary>In the order of the chains, parents before children. RestDirections: where each bone points at rest.</summary>
    [Stored] public Node[] Bones = [];
    [Stored] public Vector3[] RestDirections = [];
    [Stored] public float[] Stiffness = [];
    [Stored] public Hair[] Pieces = [];
    [Stored] public Node? Horse;

    Vector3[] bends = [], angularVelocities = [], lastPositions = [], lastVelocities = [];
    float elapsed;
    bool isNew = true;

    protected override void OnCreated()
    {
        bends = new Vector3[Bones.Length];
        angularVelocities = new Vector3[Bones.Length];
        lastPositions = new Vector3[Bones.Length];
        lastVelocities = new Vector3[Bones.Length];
    }

    [Pausable] protected override void OnLateFrame()
    {
        float delta = MathF.Min(Time.Delta, 0.1f);
        if (delta <= 0) return;
        elapsed += delta;
        var wind = Wind();
        var brush = BrushPosition;
        for (int i = 0; i < Bones.Length; i++) Simulate(i, wind, brush, delta);
        isNew = false;
    }

    // A brush that is held is the last of the hair's colliders, and the only one that is not part of the horse.
    Vector3? BrushPosition => Pieces is [{ Exists: true, Capsules: [.., { Exists: true } last] }, ..] && last.Node.FindUp<HairSpringBones>() == null
        ? last.Node.Position : null;

    Vector3 Wind()
    {
        foreach (var piece in Pieces)
        {
            if (piece is not { Exists: true } || !piece.Enabled) continue;
            var wind = ClampWind(piece.Wind) * WindShare;
            return wind + V(0, wind.Length() * Lift, 0) + ClampWind(piece.RandomWind) * WindShare * 0.5f;
        }
        return default;
    }

    // The game's wind grows with the distance from its origin; a horse far away would lose its hair.
    static Vector3 ClampWind(Vector3 wind) => wind.Length() is > MaxWind and var force ? wind * (MaxWind / force) : wind;

    void Simulate(int i, Vector3 wind, Vector3? brush, float delta)
    {
        var bone = Bones[i];
        var parent = bone.Parent!;
        // orientation of the body here, without the head's own rest rotation
        var body = parent.Name == Bone.Names[Bone.Head] ? parent.Rotation * Quaternion.Conjugate(HorseRig.HeadRotation) : parent.Rotation;
        var inverse = Quaternion.Conjugate(body);

        var position = Horse!.ToLocal(bone.Position);
        var velocity = isNew ? default : (position - lastPositions[i]) / delta;
        var jolt = isNew ? default : Vector3.Transform((lastVelocities[i] - velocity) / delta, Horse.Rotation);
        (lastPositions[i], lastVelocities[i]) = (position, velocity);
        if (jolt.Length() > 60) jolt *= 60 / jolt.Length();

        float flutter = Noise(i * 3.1f, elapsed * 2.3f) - 0.5f;
        var force = wind * (1 + flutter * 0.9f) + jolt * Drag + V(flutter * 0.8f * wind.Length(), 0, 0)
            + (Vector3.Transform(Vector3.UnitY, body) - Vector3.UnitY) * Weight + V(MathF.Sin(elapsed * 1.1f + i) * 0.25f, 0, 0);
        if (brush is { } brushPosition)
        {
            var offset = bone.Position + Vector3.Transform(RestDirections[i], body) * HalfLock - brushPosition;
            force += offset.Normalized() * MathF.Max(0, 1 - offset.Length() / BrushReach) * BrushForce;
        }
        force = Vector3.Transform(force, inverse);

        float remaining = delta;
        while (remaining > 0)
        {
            float step = MathF.Min(remaining, MaxTimeStep);
            remaining -= step;
            var direction = Vector3.Transform(RestDirections[i], ToRotation(bends[i]));
            angularVelocities[i] += (Vector3.Cross(direction, force) - bends[i] * Stiffness[i] - angularVelocities[i] * 5) * step;
            bends[i] += angularVelocities[i] * step;
        }
        float length = bends[i].Length();
        if (length > MaxBend) bends[i] *= MaxBend / length;
        bone.LocalRotation = Quaternion.Conjugate(parent.Rotation) * body * ToRotation(bends[i]);
    }

    static Quaternion ToRotation(Vector3 bend)
    {
        float angle = bend.Length();
        return angle < 1e-4f ? Quaternion.Identity : Quaternion.CreateFromAxisAngle(bend / angle, angle);
    }
}
