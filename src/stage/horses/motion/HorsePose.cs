namespace Velmora.Stage;

/// <summary>Computes a horse's pose at one moment on the common body: first the trunk and the positions of the hooves, then the legs that reach them.
/// Set the parameters, call Solve, read Rotations (of each bone, in the body's axes) and RootOffset.</summary>
public sealed class HorsePose
{
    /// <summary>Phase: 0 to 1 of the gait. Hop: legs folded as in a jump, 0 to 1. Pitch: nose up. Sit: slides on its haunches. Rear: stands up.
    /// Lean: into a lane change, right is positive. Swerve: turns the whole horse that way. Crouch: bends the knees. Climb: lifts the body.</summary>
    public Gait Gait = Gait.Stand;
    public float Phase, Hop, Pitch, Sit, Rear, Lean, Swerve, Crouch, Climb;

    /// <summary>The head: up, to the right, tilted. Paw: lifts one foreleg.</summary>
    public float LookUp, LookSide, Tilt, Paw;

    public readonly Quaternion[] Rotations = new Quaternion[Bone.Count];
    public float RootOffset { get; private set; }

    readonly Quaternion[] modelRotations = new Quaternion[Bone.Count];
    readonly Vector3[] modelPositions = new Vector3[Bone.Count];

    static Quaternion PitchUp(float angle) => Quaternion.CreateFromAxisAngle(Vector3.UnitX, -angle);
    static Quaternion RotateY(float angle) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, angle);

    Vector3 ToModel(int bone, Vector3 restPosition) =>
        Vector3.Transform(restPosition - BaseSkeleton.RestPose[bone].position, modelRotations[bone]) + modelPositions[bone];

    void Set(int bone, Quaternion rotation)
    {
        int parent = BaseSkeleton.RestPose[bone].parent;
        Rotations[bone] = rotation;
        modelRotations[bone] = modelRotations[parent] * rotation;
        modelPositions[bone] = ToModel(parent, BaseSkeleton.RestPose[bone].position);
    }

    public HorsePose Solve()
    {
        Array.Fill(Rotations, Quaternion.Identity);
        float wave = MathF.Tau * Phase, rock = Gait.Rock * MathF.Sin(wave + 0.9f) + Pitch + Sit * 0.30f + Rear * 0.85f;
        RootOffset = Gait.Bob * MathF.Sin(wave * Gait.Beats + 2.4f) + Rear * 0.16f - Sit * 0.34f - Crouch * 0.16f - Gait.Ahead * 0.1f + Climb;
        modelRotations[Bone.Root] = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -Lean) * PitchUp(rock);
        Rotations[Bone.Root] = RotateY(Swerve) * modelRotations[Bone.Root];    // the legs turn with the root, so they are solved without Swerve
        modelPositions[Bone.Root] = BaseSkeleton.RestPose[Bone.Root].position + V(0, RootOffset - Climb, 0);

        float back = Gait.Rock * MathF.Sin(wave + 2.6f);
        Set(Bone.Pelvis, PitchUp(back * 0.9f + Sit * 0.25f));
        Set(Bone.Belly, Quaternion.Identity);
        Set(Bone.Chest, PitchUp(-back * 0.25f));
        float nod = Gait.Nod * MathF.Sin(wave * Gait.Beats - 0.6f), side = LookSide + Lean * 0.7f, neckPitch = -Gait.Ahead;  // the head turns first
        Set(Bone.Neck, PitchUp(-rock * 0.55f + nod + neckPitch + LookUp * 0.3f) * RotateY(side * 0.35f));
        Set(Bone.Neck1, PitchUp(nod * 0.4f + neckPitch * 0.4f + LookUp * 0.2f) * RotateY(side * 0.35f));
        Set(Bone.Head,
            PitchUp(-nod * 0.9f - neckPitch * 0.9f - rock * 0.25f + LookUp * 0.4f) * RotateY(side * 0.5f) * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, Tilt));
        for (int leg = 0; leg < 4; leg++) SolveLeg(leg);
        return this;
    }

    void SolveLeg(int leg)
    {
        int bone = Bone.ForeL + leg * 3;
        bool isHind = leg > 1, isRight = (leg & 1) == 1;
        var rest = BaseSkeleton.RestPose[bone + 2].position;
        float t = Frac(Phase - Gait.Phase[leg]), z, y = 0, curl = 0;
        if (t < Gait.Duty) z = Mix(0.5f, -0.5f, t / Gait.Duty) * Gait.Stride;
        else
        {
            float u = (t - Gait.Duty) / (1 - Gait.Duty);
            z = (SmoothStep(0, 1, u) - 0.5f) * Gait.Stride - Gait.Reach * MathF.Sin(MathF.Tau * u) * (u < 0.5f ? 0.75f : 1);
            y = Gait.Lift * MathF.Pow(MathF.Sin(MathF.PI * MathF.Pow(u, 0.8f)), 1.2f) * (isHind ? 0.8f : 1);
            curl = MathF.Sin(MathF.PI * MathF.Min(1, u * 1.25f)) * MathF.Min(1.3f, Gait.Lift * 5);
        }
        var foot = V(0, rest.Y + y, rest.Z + z + (isHind ? 0 : Gait.Ahead * 0.3f));
        Blend(Hop, isHind ? V(0, 0.42f, isRight ? -1.06f : -0.98f) : V(0, isRight ? 0.74f : 0.66f, isRight ? 0.78f : 0.66f), isHind ? 1.0f : 1.5f);
        if (!isHind)
        {
            float beat = MathF.Tau * (Phase * 5 + leg * 0.5f);
            Blend(Rear, ToModel(Bone.Chest, V(0, 0.67f + 0.13f * MathF.Sin(beat), 0.86f + 0.09f * MathF.Cos(beat))), 1.3f);
        }
        float kick = 0.10f * MathF.Sin(MathF.Tau * (Phase * 2 + leg * 0.5f));
        Blend(Sit, isHind ? V(0, 0.20f, isRight ? 0.32f : 0.22f) : V(0, 0.30f + kick, isRight ? 1.10f : 0.98f), -0.25f);
        if (leg == 1) Blend(Paw, ToModel(Bone.Chest, V(0, 0.62f, 0.78f)), 1.2f);
        SolveTwoBoneIk(bone, foot, curl, isHind);

        void Blend(float share, Vector3 to, float toCurl)
        {
            if (share <= 0) return;
            foot = Vector3.Lerp(foot, to, share);
            curl = Mix(curl, toCurl, share);
        }
    }

    // Hip, knee and foot form a triangle of known sides, which gives the angles.
    void SolveTwoBoneIk(int bone, Vector3 foot, float curl, bool isHind)
    {
        int parent = BaseSkeleton.RestPose[bone].parent;
        Vector3 hip = ToModel(parent, BaseSkeleton.RestPose[bone].position), r0 = BaseSkeleton.RestPose[bone].position,
            r1 = BaseSkeleton.RestPose[bone + 1].position, r2 = BaseSkeleton.RestPose[bone + 2].position;
        float upper = (r1 - r0).Length(), lower = (r2 - r1).Length(), dz = foot.Z - hip.Z, dy = foot.Y - hip.Y;
        float d = Math.Clamp(MathF.Sqrt(dz * dz + dy * dy), 0.28f, (upper + lower) * 0.997f), toFoot = MathF.Atan2(dz, -dy);
        float bend = MathF.Acos(Math.Clamp((upper * upper + d * d - lower * lower) / (2 * upper * d), -1, 1)) * (isHind ? -1 : 1), thigh = toFoot + bend;
        float kneeY = hip.Y - upper * MathF.Cos(thigh), kneeZ = hip.Z + upper * MathF.Sin(thigh);
        float shin = MathF.Atan2(hip.Z + d * MathF.Sin(toFoot) - kneeZ, kneeY - hip.Y + d * MathF.Cos(toFoot));
        float thighTurn = thigh - MathF.Atan2(r1.Z - r0.Z, r0.Y - r1.Y), shinTurn = shin - MathF.Atan2(r2.Z - r1.Z, r1.Y - r2.Y);

        Rotations[bone] = Quaternion.Conjugate(modelRotations[parent]) * PitchUp(thighTurn);
        Rotations[bone + 1] = PitchUp(shinTurn - thighTurn);
        Rotations[bone + 2] = PitchUp(shinTurn * MathF.Min(1, MathF.Abs(curl)) - curl - shinTurn);
    }

    /// <summary>Resets to a plain standing horse.</summary>
    public HorsePose Clear()
    {
        Gait = Gait.Stand;
        Phase = Hop = Pitch = Sit = Rear = Lean = Swerve = Crouch = Climb = LookUp = LookSide = Tilt = Paw = 0;
        return this;
    }

    /// <summary>Applies the pose to a skeleton, except hair, ears, eyes and wings. legScale: length of the legs relative to the common body.</summary>
    public void Apply(Func<string, Node?> findBone, float legScale)
    {
        for (int i = 0; i < Bone.EarL; i++) Turn(i);
        for (int i = Bone.ForeL; i < Bone.Tail; i++) Turn(i);
        if (findBone(Bone.Names[Bone.Root]) is { } root) root.LocalPosition = V(0, HorseRig.RootHeight + (RootOffset - Climb) * legScale + Climb, 0);

        void Turn(int i)
        {
            if (findBone(Bone.Names[i]) is { } node) node.LocalRotation = ToNodeRotation(i);
        }
    }

    // Converts a bone's rotation to the axes of its node.
    Quaternion ToNodeRotation(int bone)
    {
        var rotation = Rotations[bone];
        if (BaseSkeleton.RestPose[bone].parent == Bone.Head) rotation = Quaternion.Conjugate(HorseRig.HeadRotation) * rotation;
        return bone == Bone.Head ? rotation * HorseRig.HeadRotation : rotation;
    }
}
