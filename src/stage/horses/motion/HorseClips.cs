namespace Velmora.Stage;

/// <summary>All animation clips of the horses, as formulas of t from 0 to 1.</summary>
static class HorseClips
{
    const float FlightHeight = InGameCharacterBehaviour.FLIGHT_BONE_OFFSET - InGameCharacterBehaviour.NORMAL_BONE_OFFSET;

    static readonly HorsePose pose = new();

    static float Wave(float t) => MathF.Sin(t * MathF.Tau);
    static float Hill(float t) => MathF.Sin(MathF.Max(0, MathF.Min(1, t)) * MathF.PI);
    static float Rise(float from, float to, float t) => SmoothStep(from, to, t);

    /// <summary>Uses a formula instead of keyframes. All clips share one pose object, since they are evaluated one after another.</summary>
    public static AnimationClip Make(string name, float seconds, bool loops, float legScale, Action<HorsePose, float> move)
    {
        var clip = new AnimationClip(name, seconds, loops);
        clip.Pose((findBone, time) =>
        {
            move(pose.Clear(), time / seconds);
            pose.Solve().Apply(findBone, legScale);
        });
        return clip;
    }

    static Action<HorsePose, float> Going(Gait gait, float direction = 1) => (p, t) => (p.Gait, p.Phase) = (gait, direction > 0 ? t : 1 - t);

    public static AnimationClip Walk(float legScale) => Make("Walk", 1 / Gait.Walk.Hz, true, legScale, Going(Gait.Walk));
    public static AnimationClip Step(float legScale) => Make("Step", 1 / Gait.Step.Hz, true, legScale, Going(Gait.Step));
    public static AnimationClip WalkBack(float legScale) => Make("WalkBack", 1 / Gait.Walk.Hz, true, legScale, Going(Gait.Walk, -1));
    public static AnimationClip Trot(float legScale) => Make("Trot", 1 / Gait.Trot.Hz, true, legScale, Going(Gait.Trot));
    public static AnimationClip Gallop(float legScale) => Make("Gallop", 1 / Gait.Gallop.Hz, true, legScale, Going(Gait.Gallop));
    public static AnimationClip Swift(float legScale) => Make("Swift", 1 / Gait.Swift.Hz, true, legScale, Going(Gait.Swift));
    public static AnimationClip Race(float legScale) => Make("Race", 1 / Gait.Race.Hz, true, legScale, Going(Gait.Race));

    public static AnimationClip Idle(float legScale) => Make("Idle", 4, true, legScale, (p, t) =>
    {
        p.Phase = t;
        p.LookSide = 0.10f * Wave(t) + 0.05f * Wave(t * 2 + 0.2f);
        p.LookUp = 0.05f * Wave(t + 0.3f);
        p.Tilt = 0.03f * Wave(t + 0.6f);
    });

    /// <summary>Idle after a failed ride.</summary>
    public static AnimationClip Tired(float legScale) => Make("Tired", 3, true, legScale, (p, t) =>
    {
        p.Phase = t;
        p.LookUp = -0.75f + 0.07f * Wave(t);
        p.Crouch = 0.10f + 0.05f * Wave(t + 0.25f);
        p.LookSide = 0.06f * Wave(t + 0.4f);
    });

    /// <summary>Last steps of a failed ride, with a hanging head.</summary>
    public static AnimationClip Trudge(float legScale) =>
        Make("Trudge", 1 / Gait.Walk.Hz, true, legScale, (p, t) => (p.Gait, p.Phase, p.LookUp) = (Gait.Walk, t, -0.9f));

    /// <summary>Crouches, leaps with folded legs, reaches for the ground. The runner moves the horse along its arc.</summary>
    public static AnimationClip Jump(float legScale) => Make("Jump", 23 / 30f, false, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (Gait.Gallop, 0.30f + t * 0.25f);
        p.Crouch = Hill(t / 0.16f) * 0.5f - 0.5f;      // the gallop is at its lowest here, but the back must not drop
        p.Hop = Rise(0.06f, 0.30f, t) * (1 - 0.45f * Rise(0.78f, 1, t));
        p.Pitch = 0.34f * Hill(t / 0.62f) - 0.20f * Rise(0.55f, 1, t);
        p.LookUp = 0.18f * Hill(t);
    });

    public static AnimationClip Fall(float legScale) => Make("Fall", 0.8f, true, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (Gait.Gallop, 0.55f);
        p.Hop = 0.58f + 0.07f * Wave(t);
        p.Pitch = -0.18f + 0.03f * Wave(t + 0.3f);
        p.LookUp = 0.1f;
    });

    public static AnimationClip Land(float legScale) => Landing("Land", 0.36f, legScale, 0.75f);
    public static AnimationClip HeavyLand(float legScale) => Landing("HeavyLand", 0.62f, legScale, 1.5f);

    static AnimationClip Landing(string name, float seconds, float legScale, float weight) => Make(name, seconds, false, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (Gait.Gallop, 1 - (1 - t) * seconds * Gait.Gallop.Hz);      // ends where the gallop begins
        p.Crouch = weight * Hill(MathF.Sqrt(t));
        p.Pitch = -0.14f * weight * (1 - t);
        p.LookUp = -0.35f * weight * Hill(t);
    });

    /// <summary>On its haunches, forelegs ahead, rocking from side to side like a child on a slide.</summary>
    public static AnimationClip Slide(float legScale) => Make("Slide", 0.9f, true, legScale, (p, t) =>
    {
        p.Sit = 1;
        p.Phase = t;
        p.Pitch = 0.24f + 0.05f * Wave(t * 2);
        p.Crouch = 0.8f + 0.25f * Wave(t * 2 + 0.2f);
        p.Lean = 0.13f * Wave(t);
        p.Swerve = 0.12f * Wave(t + 0.2f);
        p.LookSide = -0.12f * Wave(t + 0.1f);
        p.LookUp = 0.12f + 0.12f * Wave(t * 2 + 0.4f);
    });

    /// <summary>Trips, throws its head up, catches itself.</summary>
    public static AnimationClip Stumble(float legScale) => Make("Stumble", 0.8f, false, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (Gait.Gallop, 1 - (1 - t) * 0.8f * Gait.Gallop.Hz * 0.66f);
        float hit = Hill(MathF.Pow(t, 0.6f));
        p.Pitch = -0.30f * hit;
        p.Crouch = 0.9f * hit;
        p.LookUp = 0.85f * Hill(t * 1.2f) - 0.2f * Hill(t * 3);
        p.Lean = 0.10f * Wave(t * 1.5f) * (1 - t);
        p.Tilt = 0.20f * Wave(t * 2) * (1 - t);
        p.LookSide = 0.55f * Wave(t * 2.5f) * Hill(t);                        // shakes its mane
    });

    /// <summary>Shakes the dust out of its mane after a fall into a gap, as soon as the screen is bright again.</summary>
    public static AnimationClip Shake(float legScale) => Make("Shake", 1.8f, false, legScale, (p, t) =>
    {
        float envelope = Hill((t - 0.3f) / 0.66f);
        p.Phase = t;
        p.LookUp = -0.3f * envelope;
        p.LookSide = 0.75f * Wave(t * 6) * envelope;
        p.Tilt = 0.4f * Wave(t * 6 + 0.2f) * envelope;
        p.Lean = 0.11f * Wave(t * 6 - 0.2f) * envelope;
    });

    /// <summary>The same gallop, turned and leaning toward the new lane; blending in and out of it makes the lane change. side: -1 left, 1 right.
    /// During a change the game plays all clips at their original speed.</summary>
    public static AnimationClip Lane(float legScale, int side, Gait gait) => Make(side < 0 ? "LaneLeft" : "LaneRight", 1 / Gait.Gallop.Hz, true, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (gait, t);
        p.Lean = 0.27f * side;
        p.Swerve = 0.27f * side;
        p.LookSide = 0.12f * side;
    });

    /// <summary>Rears, pushes off, folds its legs. In the air the game lifts the whole horse, see InGameCharacterBehaviour.</summary>
    public static AnimationClip FlyStart(float legScale) => Make("FlyStart", 0.7f, false, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (Gait.Gallop, 0.3f);
        p.Crouch = Hill(t / 0.25f) * 0.8f;
        p.Pitch = 0.45f * Hill(MathF.Pow(t, 0.8f));
        p.Hop = Rise(0.12f, 0.7f, t) * 0.85f;
        p.Climb = FlightHeight * Rise(0.3f, 0.6f, t);
    });

    public static AnimationClip Fly(float legScale) => Make("Fly", 1.6f, true, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (Gait.Trot, t);      // legs paddle a little
        p.Hop = 0.85f + 0.05f * Wave(t);
        p.Pitch = 0.06f * Wave(t + 0.2f);
        p.Climb = FlightHeight + 0.09f + 0.08f * Wave(t);
        p.LookUp = 0.12f;
    });

    /// <summary>The legs already run while it is still near the ground. Adds no height of its own, since a jump may follow at once.</summary>
    public static AnimationClip FlyDown(float legScale) => Make("FlyDown", 0.8f, true, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (Gait.Trot, t);
        p.Hop = 0.25f;
        p.Pitch = 0.08f;
    });

    /// <summary>The game has already put the horse on the ground; only its knees give way.</summary>
    public static AnimationClip FlyEnd(float legScale) => Make("FlyEnd", 0.5f, false, legScale, (p, t) =>
    {
        (p.Gait, p.Phase) = (Gait.Gallop, 1 - (1 - t) * 0.5f * Gait.Gallop.Hz);
        p.Hop = 0.25f * (1 - Rise(0, 0.4f, t));
        p.Pitch = -0.15f * Hill(t);
        p.Crouch = 0.5f * Hill(Rise(0.2f, 1, t));
    });

    /// <summary>Rears once and kicks with its forelegs. Tall horses rise less, because the name board hangs above them.</summary>
    public static AnimationClip RearUp(float legScale) => Make("RearUp", 1.9f, false, legScale, (p, t) =>
        Rearing(p, t, Rise(0, 0.28f, t) * Rise(1, 0.70f, t) * Math.Min(1, 3 - 2 * legScale)));

    /// <summary>Rears briefly and comes down into the first step.</summary>
    public static AnimationClip SetOff(float legScale) => Make("SetOff", 0.8f, false, legScale, (p, t) => Rearing(p, t, Rise(0, 0.35f, t) * Rise(0.95f, 0.6f, t)));

    /// <summary>Lasting joy: rears and kicks, comes down with a toss of the head, rears again.</summary>
    public static AnimationClip RearHold(float legScale) => Make("RearHold", 4.4f, true, legScale, (p, t) =>
    {
        float down = Rise(0.42f, 0.54f, t) * Rise(0.84f, 0.68f, t);
        Rearing(p, t, 1 - down);
        p.Crouch += 0.5f * Hill((t - 0.5f) * 9) + 0.5f * Hill((t - 0.64f) * 9);
        p.LookUp += 0.45f * Wave((t - 0.5f) * 7) * down;
        p.Tilt = 0.16f * Wave(t * 5) * down;
    });

    static void Rearing(HorsePose p, float t, float up)
    {
        p.Phase = t;
        p.Crouch = 0.6f * Hill(t * 4) * (1 - up);
        p.Rear = up * (0.94f + 0.06f * Wave(t * 3));
        p.LookUp = 0.25f * up;
    }

    /// <summary>Stable idle of a happy horse; Hungry is its opposite.</summary>
    public static AnimationClip Content(float legScale) => Make("Content", 5, true, legScale, (p, t) =>
    {
        p.Phase = t;
        p.LookSide = 0.22f * Wave(t) + 0.08f * Wave(t * 3);
        p.LookUp = 0.10f + 0.07f * Wave(t * 2 + 0.1f);
        p.Tilt = 0.06f * Wave(t + 0.4f);
        p.Paw = 0.22f * Hill((t - 0.55f) * 6);
    });

    public static AnimationClip Hungry(float legScale) => Make("Hungry", 5, true, legScale, (p, t) =>
    {
        p.Phase = t;
        p.LookUp = -0.45f + 0.05f * Wave(t);
        p.LookSide = 0.12f * Wave(t + 0.2f);
        p.Crouch = 0.05f;
    });

    /// <summary>Idle poses that the stable horse blends between: looking left, right, up or down.</summary>
    public static AnimationClip Looking(float legScale, string name, float side, float up) => Make(name, 4, true, legScale, (p, t) =>
    {
        p.Phase = t;
        p.LookSide = side + 0.05f * Wave(t);
        p.LookUp = up + 0.05f * Wave(t + 0.3f);
        p.Tilt = side * 0.12f;
    });

    /// <summary>Looks up at whoever touched it, nods.</summary>
    public static AnimationClip Greet(float legScale) => Make("Greet", 1.4f, false, legScale, (p, t) =>
    {
        float envelope = Rise(0, 0.12f, t) * Rise(1, 0.75f, t);
        p.Phase = t;
        p.LookUp = (0.30f + 0.20f * Wave(t * 2.5f)) * envelope;
        p.Tilt = 0.20f * Hill(t * 1.3f);
    });

    /// <summary>Nods proudly, stamps.</summary>
    public static AnimationClip Pleased(float legScale) => Make("Pleased", 1.6f, false, legScale, (p, t) =>
    {
        float envelope = Rise(0, 0.12f, t) * Rise(1, 0.85f, t);
        p.LookUp = (0.45f * Wave(t * 2) + 0.1f) * envelope;
        p.Paw = 0.8f * Hill((t - 0.25f) * 2.2f);
    });

    /// <summary>Prances: lifts its forehand twice.</summary>
    public static AnimationClip Overjoyed(float legScale) => Make("Overjoyed", 2.2f, false, legScale, (p, t) =>
    {
        float envelope = Rise(0, 0.1f, t) * Rise(1, 0.88f, t);
        p.Phase = t;
        p.Rear = 0.55f * Hill((t - 0.08f) * 2.4f) + 0.35f * Hill((t - 0.55f) * 2.8f);
        p.LookUp = 0.35f * envelope + 0.2f * Wave(t * 4) * envelope;
        p.Tilt = 0.12f * Wave(t * 2) * envelope;
    });

    public static AnimationClip No(float legScale) => Make("No", 1, false, legScale, (p, t) =>
    {
        float envelope = Rise(0, 0.15f, t) * Rise(1, 0.8f, t);
        p.LookSide = 0.75f * Wave(t * 2.5f) * envelope;
        p.LookUp = 0.1f * envelope;
    });

    /// <summary>Looks at a new piece of armor. part: 1 head, 2 body, 3 legs.</summary>
    public static AnimationClip Dressed(float legScale, int part) => Make("Dressed" + part, 1.7f, false, legScale, (p, t) =>
    {
        float envelope = Rise(0, 0.2f, t) * Rise(1, 0.75f, t);
        p.LookUp = (part switch { 1 => 0.35f, 2 => -0.75f, _ => -1.05f }) * envelope;
        p.LookSide = (part == 1 ? 0.25f * Wave(t * 2) : part == 2 ? 0.35f : 0.2f) * envelope;
        p.Paw = part == 3 ? 0.9f * Hill((t - 0.15f) * 1.4f) : 0;
        p.Tilt = part == 1 ? 0.2f * Wave(t * 2) * envelope : 0;
    });

    // The mouth has its own layer, so that it opens only to call and to eat, whatever else the horse does.

    public static AnimationClip MouthShut() => Mouth("MouthShut", 1, true, _ => (0, 0));

    /// <summary>As long as the longest call.</summary>
    public static AnimationClip Call() => Mouth("Call", 1.3f, false, t => ((7 + 4 * Wave(t * 6.5f)) * Rise(0, 0.09f, t) * Rise(1, 0.7f, t), 0));

    public static AnimationClip MouthOpen() => Mouth("MouthOpen", 0.6f, true, t => (8 + Wave(t), 0));

    /// <summary>Open until the fruit arrives, then bites in time with the munching sound.</summary>
    public static AnimationClip MouthChew()
    {
        const float seconds = 1.6f, firstBite = 0.21f, biteDuration = 0.42f;
        return Mouth("MouthChew", seconds, false, t =>
        {
            float bite = (t * seconds - firstBite) / biteDuration, envelope = Rise(1, 0.9f, t);
            return (3.5f * (1 - Wave(bite + 0.25f)) * envelope, 5 * Wave(bite) * envelope);
        });
    }

    static AnimationClip Mouth(string name, float seconds, bool loops, Func<float, (float open, float side)> jaw)
    {
        const int steps = 32;
        var clip = new AnimationClip(name, seconds, loops) { IsRelativeToRest = true };
        clip.Rotate(Bone.Names[Bone.Jaw],
            [.. Enumerable.Range(0, steps + 1).Select(i => (i / (float)steps * seconds, V(jaw(i / (float)steps).open, jaw(i / (float)steps).side, 0)))]);
        return clip;
    }
}
