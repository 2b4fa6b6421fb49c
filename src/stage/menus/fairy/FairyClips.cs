namespace Velmora.Stage;

/// <summary>The fairy's gestures, as formulas of time. Left and right are those of the screen.</summary>
static class FairyClips
{
    const float Length = MathF.Tau * 4;         // long enough that nobody notices the loop

    static readonly float[] blinkTimes = [1.4f, 5.1f, 5.5f, 9.6f, 12.3f, 16.9f, 20.2f, 20.6f, 24.1f];

    // 1 between the two times, with half a second to fade in and out.
    static float Envelope(float from, float to, float t) => SmoothStep(from, from + 0.5f, t) * SmoothStep(to, to - 0.5f, t);

    public static StateMachine MakeStateMachine()
    {
        var stateMachine = new StateMachine();
        foreach (string key in FairyGuide.ANIMATOR_KEYS) stateMachine.AddBool(key);
        Add(FairyGuide.ANIMATOR_IDLE, Idle);
        Add(FairyGuide.ANIMATOR_FLYING, Fly);
        Add(FairyGuide.ANIMATOR_POINT_RIGHT, (p, t) => Point(p, t, 1));
        Add(FairyGuide.ANIMATOR_POINT_LEFT, (p, t) => Point(p, t, -1));
        Add(FairyGuide.ANIMATOR_GIGGLING, Giggle);
        Add(FairyGuide.ANIMATOR_WHEEL, Wheel);
        Add(FairyGuide.ANIMATOR_BRUSH, Brushing);
        foreach (string key in FairyGuide.ANIMATOR_KEYS) stateMachine.AddTransition("*", key, key, 0.22f);
        return stateMachine;

        void Add(string name, Action<Pose, float> move)
        {
            var clip = new AnimationClip("Fairy" + name, Length, loops: true);
            clip.Pose((bone, time) =>
            {
                var pose = new Pose(bone);
                pose.ApplyIdleMotion(time);
                move(pose, time);
            });
            stateMachine.AddState(name, clip);
        }
    }

    /// <summary>Poses the bones at one time of a clip. Frequencies are whole numbers, so that the clips loop without a jump.</summary>
    readonly struct Pose(Func<string, Node?> bone)
    {
        public void Rotate(int boneIndex, float x, float y, float z)
        {
            if (bone(FairyBody.BoneNames[boneIndex]) is { } node) node.LocalRotation = Maths.FromEuler(x, y, z);
        }

        public void Move(int boneIndex, Vector3 by)
        {
            if (bone(FairyBody.BoneNames[boneIndex]) is { } node) node.LocalPosition += by;
        }

        /// <summary>0: eyes open; 1: closed.</summary>
        public void SetLids(float lids)
        {
            lids = Math.Clamp(lids, 0.01f, 1);
            if (bone(FairyBody.BoneNames[FairyBody.Lids]) is { } node) node.LocalScale = V(1, lids, lids);
        }

        /// <summary>What never stops: wings, the tail's slow wave, and a blink now and then.</summary>
        public void ApplyIdleMotion(float t, float flap = 7, float flapAngle = 20, float tail = 9)
        {
            float beat = MathF.Sin(t * flap) * flapAngle;
            Rotate(FairyBody.WingLeft, 0, -beat - 6, 3 * MathF.Sin(t * flap));
            Rotate(FairyBody.WingRight, 0, beat + 6, -3 * MathF.Sin(t * flap));
            for (int i = 0; i < 5; i++) Rotate(FairyBody.Tail + i, 4 * MathF.Sin(t - i * 0.5f), 0, tail * MathF.Sin(t * 2 - i * 0.7f));
            float nearest = 1;
            foreach (float blink in blinkTimes) nearest = MathF.Min(nearest, MathF.Abs(t - blink));
            SetLids(1.6f - nearest * 16);
        }

        public void RotateArms(Vector3 left, Vector3 leftHand, Vector3 right, Vector3 rightHand)
        {
            Rotate(FairyBody.ArmLeft, left.X, left.Y, left.Z);
            Rotate(FairyBody.HandLeft, leftHand.X, leftHand.Y, leftHand.Z);
            Rotate(FairyBody.ArmRight, right.X, right.Y, right.Z);
            Rotate(FairyBody.HandRight, rightHand.X, rightHand.Y, rightHand.Z);
        }
    }

    // Waves with one hand, and again after a while.
    static void Idle(Pose p, float t)
    {
        float sway = MathF.Sin(t), waveWeight = 1 - Envelope(3, 12.4f, t) - Envelope(15, 24.4f, t);
        p.Rotate(FairyBody.Waist, 0, 0, 2 * sway);
        p.Rotate(FairyBody.Head, 2 * MathF.Sin(t * 2), 6 * sway, -4 * sway);
        p.RotateArms(V(0, 0, -6 - 6 * sway), V(0, 0, -10), V(0, 0, Mix(6, 56, waveWeight) + 6 * sway), V(0, 0, Mix(10, 36 + 20 * MathF.Sin(t * 9), waveWeight)));
    }

    static void Fly(Pose p, float t)
    {
        p.ApplyIdleMotion(t, 14, 30, 16);
        p.Rotate(FairyBody.Waist, 24, 0, 3 * MathF.Sin(t * 2));
        p.Rotate(FairyBody.Head, -16, 0, 0);
        p.RotateArms(V(30, 0, -22), V(0, 0, -12), V(30, 0, 22), V(0, 0, 12));
    }

    // Leans toward where she points, looks there and back at the child. Sometimes she rests her arm.
    static void Point(Pose p, float t, int side)
    {
        float restWeight = Envelope(4, 9, t) + Envelope(13, 18, t), lookWeight = Envelope(0.8f, 2.4f, t) + Envelope(9.4f, 11, t) + Envelope(18.4f, 20, t);
        float nudge = MathF.Max(0, MathF.Sin(t * 3)) * 7 * (1 - restWeight);
        p.Rotate(FairyBody.Waist, 0, 0, -side * (5 * (1 - restWeight) + nudge * 0.4f));
        p.Rotate(FairyBody.Head, 4 * lookWeight, side * Mix(-8, -32, lookWeight), side * (6 + 2 * MathF.Sin(t)));
        Vector3 pointing = V(0, 0, side * Mix(46 + nudge, 6, restWeight)), hand = V(0, 0, side * Mix(24, 12, restWeight)), resting = V(0, 0, side * -4);
        if (side > 0) p.RotateArms(resting, V(0, 0, 44), pointing, hand);
        else p.RotateArms(pointing, hand, -resting, V(0, 0, -44));
    }

    static void Giggle(Pose p, float t)
    {
        float shake = MathF.Sin(t * 16);
        p.SetLids(1);
        p.Rotate(FairyBody.Waist, 5, 0, 2.4f * shake);
        p.Rotate(FairyBody.Head, 10 + 2 * shake, 0, 7 * MathF.Sin(t * 2));
        p.RotateArms(V(95, -16, 21), V(4 * shake - 7, -10, 15), V(95, 16, -21), V(4 * shake - 7, 10, -15));  // hands at her chin
    }

    // Flies to and fro along the rim of the wheel; her tail draws its turn in golden dust.
    static void Wheel(Pose p, float t)
    {
        const float radius = 0.95f, maxAngle = 0.6f;                 // any further and she would leave narrow windows
        float angle = maxAngle * MathF.Sin(t * 3);
        var (sin, cos) = MathF.SinCos(angle);
        p.Move(FairyBody.Waist, V(sin, cos - 1, 0) * radius);
        p.Rotate(FairyBody.Waist, 0, 0, angle * -48);
        p.Rotate(FairyBody.Head, 8, 0, angle * 30);
        p.RotateArms(V(0, 0, -26), V(0, 0, -14), V(0, 0, 26), V(0, 0, 14));
        for (int i = 0; i < 5; i++) p.Rotate(FairyBody.Tail + i, 12 * MathF.Cos(t * 3), 0, 18 * MathF.Sin(t * 3));
    }

    static void Brushing(Pose p, float t)
    {
        float stroke = MathF.Sin(t * 3);
        p.Rotate(FairyBody.Waist, 0, 0, -5 * stroke);
        p.Rotate(FairyBody.Head, 4, -10, 4 * stroke);
        p.RotateArms(V(0, 0, -10), V(0, 0, -20), V(-10, 0, 48 + 26 * stroke), V(0, 0, 30 + 12 * stroke));
    }
}
