namespace Velmora.Stage;

/// <summary>State machines for ride, menu and stable. The game sets their parameters by name.</summary>
static class HorseStateMachines
{
    // "FLYING" is both the tag of the flight states and the name of the transitions into and out of them; the game checks either.
    const string Flying = InGameAnimatorData.FLY_ANIMATION_TAG;

    /// <summary>Parameter: flying, and near the ground on the way down.</summary>
    public const string SetsDown = "SetsDown";

    public static StateMachine Ride(float legScale)
    {
        AnimationClip walk = HorseClips.Walk(legScale), trot = HorseClips.Trot(legScale), gallop = HorseClips.Gallop(legScale);
        var m = new StateMachine().AddFloat("Speed").AddTrigger("JumpStart").AddTrigger("FallStart").AddTrigger("JumpLand").AddBool("IsHeavyLand")
            .AddBool("IsSliding").AddBool("CanSlideJump")
            .AddTrigger("Collision").AddTrigger("ChangeLanes").AddFloat("Direction").AddFloat("IsFailedRun", -2).AddTrigger("FlyStart").AddTrigger("FlyEnd")
            .AddBool(SetsDown).AddTrigger("Rejoice");
        m.AddBlendSpace("Run", "Speed", (0, HorseClips.Idle(legScale)), (1, walk), (3, walk), (6, trot), (12, gallop), (15, HorseClips.Swift(legScale)),
            (28, HorseClips.Race(legScale)));
        m.AddBlendSpace("Tired", "Speed", (0, HorseClips.Tired(legScale)), (3, HorseClips.Trudge(legScale)));
        m.AddState("Jump", HorseClips.Jump(legScale));
        m.AddState("Fall", HorseClips.Fall(legScale));
        m.AddState("Land", HorseClips.Land(legScale));
        m.AddState("HeavyLand", HorseClips.HeavyLand(legScale));
        m.AddState("Slide", HorseClips.Slide(legScale));
        m.AddState("Stumble", HorseClips.Stumble(legScale));
        m.AddState("Shake", HorseClips.Shake(legScale));
        m.AddState("Rejoice", HorseClips.RearUp(legScale));
        m.AddBlendSpace("Lane", "Direction", "Speed", (new(-0.1f, 15), HorseClips.Lane(legScale, -1, Gait.Swift)),
            (new(0.1f, 15), HorseClips.Lane(legScale, 1, Gait.Swift)),
            (new(-0.1f, 28), HorseClips.Lane(legScale, -1, Gait.Race)), (new(0.1f, 28), HorseClips.Lane(legScale, 1, Gait.Race)));
        m.AddState("FlyStart", HorseClips.FlyStart(legScale), Flying);
        m.AddState("Fly", HorseClips.Fly(legScale), Flying);
        m.AddState("FlyDown", HorseClips.FlyDown(legScale), Flying);
        m.AddState("FlyEnd", HorseClips.FlyEnd(legScale));

        // flight interrupts every other state, and ends only with FlyEnd
        m.AddTransition("*", "FlyStart", "FlyStart", 0.12f, name: Flying);
        m.AddTransition("FlyStart", "Fly", "", 0.2f, 1);
        foreach (string state in new[] { "FlyStart", "Fly" }) m.AddTransition(state, "FlyDown", SetsDown, 0.3f, name: Flying);
        m.AddTransition("FlyDown", "Fly", "!" + SetsDown, 0.3f, name: Flying);
        foreach (string state in new[] { "FlyStart", "Fly", "FlyDown" }) m.AddTransition(state, "FlyEnd", "FlyEnd", 0.15f, name: Flying);
        m.AddTransition("FlyEnd", "Run", "", 0.12f, 0.95f);

        string[] ground = ["Run", "Tired", "Lane", "Land", "HeavyLand", "Stumble", "Shake", "Jump", "Fall", "Slide", "FlyEnd"];
        foreach (string state in ground)
        {
            m.AddTransition(state, "Jump", "JumpStart", 0.15f);
            if (state != "Fall") m.AddTransition(state, "Fall", "FallStart", 0.15f);
            m.AddTransition(state, "Stumble", "Collision", 0.06f);
            m.AddTransition(state, "Rejoice", "Rejoice", 0.15f);
        }
        m.AddTransition("Jump", "Fall", "", 0.2f, 1);
        foreach (string state in new[] { "Jump", "Fall" })
        {
            m.AddTransition(state, "HeavyLand", "JumpLand, IsHeavyLand", 0.12f);
            m.AddTransition(state, "Land", "JumpLand", 0.12f);
        }
        foreach (string state in new[] { "Run", "Land", "HeavyLand", "Lane", "Stumble", "Fall" }) m.AddTransition(state, "Slide", "IsSliding", 0.22f);
        m.AddTransition("Slide", "Run", "!IsSliding", 0.22f);
        m.AddTransition("Jump", "Slide", "IsSliding, !CanSlideJump", 0.22f, 0.3f);     // it only tries to jump
        foreach (string state in new[] { "Run", "Land", "Shake", "Lane" }) m.AddTransition(state, "Lane", "ChangeLanes", 0.18f, inStep: state is "Run" or "Lane");
        m.AddTransition("Lane", "Run", "", 0.2f, 0.5f, inStep: true);
        m.AddTransition("Fall", "Shake", "Speed < 0.5, IsFailedRun < 0", 0.1f, 0.1f);  // back from a gap, not just placed at the start of a ride
        m.AddTransition("Fall", "Run", "Speed < 0.5", 0.1f);
        foreach (string state in new[] { "Land", "HeavyLand", "Stumble", "Shake", "Rejoice" }) m.AddTransition(state, "Run", "", 0.12f, 0.98f);
        m.AddTransition("Run", "Tired", "IsFailedRun > 0, Speed < 6", 0.4f);      // early, since the ride ends as soon as the horse stands
        m.AddTransition("Tired", "Run", "Speed > 6.5", 0.3f);
        m.AddTransition("Tired", "Run", "IsFailedRun < 0", 0.4f);
        return m;
    }

    // Not for rides, where the horse is seen from behind.
    static void AddMouth(StateMachine m)
    {
        m.AddState("MouthShut", HorseClips.MouthShut(), layer: 1);
        m.AddState("Call", HorseClips.Call(), layer: 1);
        m.AddTransition("Call", "MouthShut", "", 0.1f, 0.95f);
    }

    public static StateMachine Menu(float legScale)
    {
        var m = new StateMachine().AddFloat("Speed").AddTrigger("ChooseMe").AddBool("RearingAnimation");
        m.AddBlendSpace("Move", "Speed", (-3, HorseClips.WalkBack(legScale)), (0, HorseClips.Idle(legScale)), (3, HorseClips.Walk(legScale)),
            (6, HorseClips.Trot(legScale)), (12, HorseClips.Gallop(legScale)));
        m.AddState("RearUp", HorseClips.RearUp(legScale));
        m.AddState("RearHold", HorseClips.RearHold(legScale));
        m.AddTransition("Move", "RearUp", "ChooseMe", 0.2f);
        m.AddTransition("RearUp", "Move", "", 0.25f, 0.97f);
        m.AddState("Greet", HorseClips.Greet(legScale));
        m.AddTransition("Greet", "Move", "", 0.35f, 0.95f);
        m.AddTransition("Greet", "RearUp", "ChooseMe", 0.2f);
        m.AddTransition("*", "RearHold", "RearingAnimation", 0.35f);
        m.AddTransition("RearHold", "Move", "!RearingAnimation", 0.4f);
        AddMouth(m);
        return m;
    }

    public static StateMachine Stable(float legScale)
    {
        var m = new StateMachine().AddFloat("Speed").AddTrigger("PositiveReaction").AddTrigger("EquipArmour").AddInteger("ArmourType").AddFloat("Happiness")
            .AddBool("OpenMouth").AddTrigger("MouthChew")
            .AddTrigger("No").AddTrigger("Reaction02").AddTrigger("Greet").AddFloat("LookX").AddFloat("LookY").AddBool("Turns");
        m.AddBlendSpace("Mood", "Happiness", (0, HorseClips.Hungry(legScale)), (0.5f, HorseClips.Idle(legScale)), (1, HorseClips.Content(legScale)));
        m.AddBlendSpace("Wander", "LookX", "LookY", (default, HorseClips.Looking(legScale, "LookAhead", 0, 0)),
            (new(-1, 0), HorseClips.Looking(legScale, "LookLeft", -0.55f, 0)),
            (new(1, 0), HorseClips.Looking(legScale, "LookRight", 0.55f, 0)), (new(0, 1), HorseClips.Looking(legScale, "LookUp", 0, 0.35f)),
            (new(0, -1), HorseClips.Looking(legScale, "LookDown", 0.1f, -0.5f)));
        m.AddBehaviour<TwoDimensionalBlendTreeRandomizer>("Wander", it =>
        {
            it.m_XAxis = "LookX";
            it.m_YAxis = "LookY";
            it.m_XRange = new(-1, 1);
            it.m_YRange = new(-0.6f, 0.8f);
            it.m_Time = new(1.5f, 3.5f);
            it.m_DeltaMax = new(0.9f, 0.6f);
        });
        m.AddTransition("Mood", "Wander", "Happiness > 0.3", 0.8f, 2);
        m.AddTransition("Wander", "Mood", "", 0.8f, 2.5f);
        m.AddState("Step", HorseClips.Step(legScale));
        foreach (string state in new[] { "Mood", "Wander" }) m.AddTransition(state, "Step", "Turns", 0.12f);
        m.AddTransition("Step", "Mood", "!Turns", 0.25f);

        (string state, AnimationClip clip, string when)[] oneShots =
        [
            ("Pleased", HorseClips.Pleased(legScale), "PositiveReaction"), ("Overjoyed", HorseClips.Overjoyed(legScale), "Reaction02"),
            ("No", HorseClips.No(legScale), "No"),
            ("Greet", HorseClips.Greet(legScale), "Greet"),
            ("DressedHead", HorseClips.Dressed(legScale, 1), "EquipArmour, ArmourType == 1"),
            ("DressedBody", HorseClips.Dressed(legScale, 2), "EquipArmour, ArmourType == 2"),
            ("DressedLegs", HorseClips.Dressed(legScale, 3), "EquipArmour, ArmourType == 3"),
        ];
        foreach (var (state, clip, when) in oneShots)
        {
            m.AddState(state, clip);
            m.AddTransition("*", state, when, 0.2f);
            m.AddTransition(state, "Mood", "", 0.3f, 0.97f);
        }

        m.AddState("SetOff", HorseClips.SetOff(legScale));
        m.AddState("Trot", HorseClips.Trot(legScale));
        m.AddTransition("SetOff", "Trot", "", 0.2f, 0.8f);

        AddMouth(m);
        m.AddState("MouthOpen", HorseClips.MouthOpen(), layer: 1);
        m.AddState("MouthChew", HorseClips.MouthChew(), layer: 1);
        m.AddBehaviour<MouthChewAnimationTimerEvent>("MouthChew");
        m.AddTransition("*", "MouthChew", "MouthChew", 0.08f);
        m.AddTransition("MouthChew", "MouthShut", "", 0.15f, 0.98f);
        m.AddTransition("MouthShut", "MouthOpen", "OpenMouth", 0.18f);
        m.AddTransition("MouthOpen", "MouthShut", "!OpenMouth", 0.15f);
        return m;
    }
}
