namespace Velmora.Stage;

/// <summary>Her gestures, as formulas of time. Left and right are those of the screen.</summary>
static class FairyMoves
{
    const float Length = MathF.Tau * 4;         // long enough that nobody sees it begin again

    static readonly float[] blinks = [1.4f, 5.1f, 5.5f, 9.6f, 12.3f, 16.9f, 20.2f, 20.6f, 24.1f];

    // 1 between the two times, with half a second to come and to go.
    static float Between(float from, float to, float t) => Smooth(from, from + 0.5f, t) * Smooth(to, to - 0.5f, t);

    public static Machine Make()
    {
        var machine = new Machine();
        foreach (string key in FairyGuide.ANIMATOR_KEYS) machine.Flag(key);
        Add(FairyGuide.ANIMATOR_IDLE, Idle);
        Add(FairyGuide.ANIMATOR_FLYING, Fly);
        Add(FairyGuide.ANIMATOR_POINT_RIGHT, (p, t) => Point(p, t, 1));
        Add(FairyGuide.ANIMATOR_POINT_LEFT, (p, t) => Point(p, t, -1));
        Add(FairyGuide.ANIMATOR_GIGGLING, Giggle);
        Add(FairyGuide.ANIMATOR_WHEEL, Wheel);
        Add(FairyGuide.ANIMATOR_BRUSH, Brushing);
        foreach (string key in FairyGuide.ANIMATOR_KEYS) machine.Link("*", key, key, 0.22f);
        return machine;

        void Add(string name, Action<Puppet, float> move)
        {
            var clip = new Clip("Fairy" + name, Length, loops: true);
            clip.Pose((bone, time) =>
            {
                var puppet = new Puppet(bone);
                puppet.Live(time);
                move(puppet, time);
            });
            machine.State(name, clip);
        }
    }

    /// <summary>Whole numbers of beats in a clip: it closes without a jolt.</summary>
    readonly struct Puppet(Func<string, Node?> bone)
    {
        public void Turn(int part, float x, float y, float z)
        {
            if (bone(FairyBody.Names[part]) is { } node) node.LocalRotation = Maths.Turned(x, y, z);
        }

        public void Move(int part, Vector3 by)
        {
            if (bone(FairyBody.Names[part]) is { } node) node.LocalPosition += by;
        }

        /// <summary>0: open eyes; 1: shut.</summary>
        public void Shut(float lids)
        {
            lids = Math.Clamp(lids, 0.01f, 1);
            if (bone(FairyBody.Names[FairyBody.Lids]) is { } node) node.LocalScale = V(1, lids, lids);
        }

        /// <summary>What never stops: breath, wings, the tail's slow wave, and a blink now and then.</summary>
        public void Live(float t, float flap = 7, float wide = 20, float tail = 9)
        {
            float beat = MathF.Sin(t * flap) * wide;
            Turn(FairyBody.WingLeft, 0, -beat - 6, 3 * MathF.Sin(t * flap));
            Turn(FairyBody.WingRight, 0, beat + 6, -3 * MathF.Sin(t * flap));
            for (int i = 0; i < 5; i++) Turn(FairyBody.Tail + i, 4 * MathF.Sin(t - i * 0.5f), 0, tail * MathF.Sin(t * 2 - i * 0.7f));
            float nearest = 1;
            foreach (float blink in blinks) nearest = MathF.Min(nearest, MathF.Abs(t - blink));
            Shut(1.6f - nearest * 16);
        }

        public void Arms(Vector3 left, Vector3 leftHand, Vector3 right, Vector3 rightHand)
        {
            Turn(FairyBody.ArmLeft, left.X, left.Y, left.Z);
            Turn(FairyBody.HandLeft, leftHand.X, leftHand.Y, leftHand.Z);
            Turn(FairyBody.ArmRight, right.X, right.Y, right.Z);
            Turn(FairyBody.HandRight, rightHand.X, rightHand.Y, rightHand.Z);
        }
    }

    // One hand greets, and again after a while.
    static void Idle(Puppet p, float t)
    {
        float sway = MathF.Sin(t), greets = 1 - Between(3, 12.4f, t) - Between(15, 24.4f, t);
        p.Turn(FairyBody.Waist, 0, 0, 2 * sway);
        p.Turn(FairyBody.Head, 2 * MathF.Sin(t * 2), 6 * sway, -4 * sway);
        p.Arms(V(0, 0, -6 - 6 * sway), V(0, 0, -10), V(0, 0, Mix(6, 56, greets) + 6 * sway), V(0, 0, Mix(10, 36 + 20 * MathF.Sin(t * 9), greets)));
    }

    static void Fly(Puppet p, float t)
    {
        p.Live(t, 14, 30, 16);
        p.Turn(FairyBody.Waist, 24, 0, 3 * MathF.Sin(t * 2));
        p.Turn(FairyBody.Head, -16, 0, 0);
        p.Arms(V(30, 0, -22), V(0, 0, -12), V(30, 0, 22), V(0, 0, 12));
    }

    // Leans the way she points, looks there and back at the child. Now and then the arm rests.
    static void Point(Puppet p, float t, int side)
    {
        float rests = Between(4, 9, t) + Between(13, 18, t), looks = Between(0.8f, 2.4f, t) + Between(9.4f, 11, t) + Between(18.4f, 20, t);
        float nudge = MathF.Max(0, MathF.Sin(t * 3)) * 7 * (1 - rests);
        p.Turn(FairyBody.Waist, 0, 0, -side * (5 * (1 - rests) + nudge * 0.4f));
        p.Turn(FairyBody.Head, 4 * looks, side * Mix(-8, -32, looks), side * (6 + 2 * MathF.Sin(t)));
        Vector3 pointing = V(0, 0, side * Mix(46 + nudge, 6, rests)), hand = V(0, 0, side * Mix(24, 12, rests)), resting = V(0, 0, side * -4);
        if (side > 0) p.Arms(resting, V(0, 0, 44), pointing, hand);
        else p.Arms(pointing, hand, -resting, V(0, 0, -44));
    }

    static void Giggle(Puppet p, float t)
    {
        float shake = MathF.Sin(t * 16);
        p.Shut(1);
        p.Turn(FairyBody.Waist, 5, 0, 2.4f * shake);
        p.Turn(FairyBody.Head, 10 + 2 * shake, 0, 7 * MathF.Sin(t * 2));
        p.Arms(V(95, -16, 21), V(4 * shake - 7, -10, 15), V(95, 16, -21), V(4 * shake - 7, 10, -15));       // hands at her chin
    }

    // She flies to and fro along the rim, and her tail draws the turn in golden dust.
    static void Wheel(Puppet p, float t)
    {
        const float rim = 0.95f, reach = 0.6f;                       // farther left she would leave narrow windows
        float way = reach * MathF.Sin(t * 3);
        var (sin, cos) = MathF.SinCos(way);
        p.Move(FairyBody.Waist, V(sin, cos - 1, 0) * rim);
        p.Turn(FairyBody.Waist, 0, 0, way * -48);
        p.Turn(FairyBody.Head, 8, 0, way * 30);
        p.Arms(V(0, 0, -26), V(0, 0, -14), V(0, 0, 26), V(0, 0, 14));
        for (int i = 0; i < 5; i++) p.Turn(FairyBody.Tail + i, 12 * MathF.Cos(t * 3), 0, 18 * MathF.Sin(t * 3));
    }

    static void Brushing(Puppet p, float t)
    {
        float stroke = MathF.Sin(t * 3);
        p.Turn(FairyBody.Waist, 0, 0, -5 * stroke);
        p.Turn(FairyBody.Head, 4, -10, 4 * stroke);
        p.Arms(V(0, 0, -10), V(0, 0, -20), V(-10, 0, 48 + 26 * stroke), V(0, 0, 30 + 12 * stroke));
    }
}
