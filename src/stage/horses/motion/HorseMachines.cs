namespace Velmora.Stage;

/// <summary>Which move follows which. The parameters are those that the game's horses write.</summary>
static class HorseMachines
{
    // "FLYING" is both the tag of the flight and the name of the ways into and out of it: the game asks for either.
    const string Flying = InGameAnimatorData.FLY_ANIMATION_TAG;

    /// <summary>With wings, and near the ground on its way down.</summary>
    public const string SetsDown = "SetsDown";

    public static Machine Ride(float legs)
    {
        Clip walk = Moves.Walk(legs), trot = Moves.Trot(legs), gallop = Moves.Gallop(legs);
        var m = new Machine().Number("Speed").Trigger("JumpStart").Trigger("FallStart").Trigger("JumpLand").Flag("IsHeavyLand")
            .Flag("IsSliding").Flag("CanSlideJump")
            .Trigger("Collision").Trigger("ChangeLanes").Number("Direction").Number("IsFailedRun", -2).Trigger("FlyStart").Trigger("FlyEnd").Flag(SetsDown).Trigger("Rejoice");
        m.Blend("Run", "Speed", (0, Moves.Idle(legs)), (1, walk), (3, walk), (6, trot), (12, gallop), (15, Moves.Swift(legs)), (28, Moves.Race(legs)));
        m.Blend("Tired", "Speed", (0, Moves.Tired(legs)), (3, Moves.Trudge(legs)));
        m.State("Jump", Moves.Jump(legs));
        m.State("Fall", Moves.Fall(legs));
        m.State("Land", Moves.Land(legs));
        m.State("HeavyLand", Moves.HeavyLand(legs));
        m.State("Slide", Moves.Slide(legs));
        m.State("Stumble", Moves.Stumble(legs));
        m.State("Shake", Moves.Shake(legs));
        m.State("Rejoice", Moves.RearUp(legs));
        m.Blend("Lane", "Direction", "Speed", (new(-0.1f, 15), Moves.Lane(legs, -1, Gait.Swift)), (new(0.1f, 15), Moves.Lane(legs, 1, Gait.Swift)),
            (new(-0.1f, 28), Moves.Lane(legs, -1, Gait.Race)), (new(0.1f, 28), Moves.Lane(legs, 1, Gait.Race)));
        m.State("FlyStart", Moves.FlyStart(legs), Flying);
        m.State("Fly", Moves.Fly(legs), Flying);
        m.State("FlyDown", Moves.FlyDown(legs), Flying);
        m.State("FlyEnd", Moves.FlyEnd(legs));

        // flight comes before all else, and ends only by itself
        m.Link("*", "FlyStart", "FlyStart", 0.12f, name: Flying);
        m.Link("FlyStart", "Fly", "", 0.2f, 1);
        foreach (string state in new[] { "FlyStart", "Fly" }) m.Link(state, "FlyDown", SetsDown, 0.3f, name: Flying);
        m.Link("FlyDown", "Fly", "!" + SetsDown, 0.3f, name: Flying);
        foreach (string state in new[] { "FlyStart", "Fly", "FlyDown" }) m.Link(state, "FlyEnd", "FlyEnd", 0.15f, name: Flying);
        m.Link("FlyEnd", "Run", "", 0.12f, 0.95f);

        string[] ground = ["Run", "Tired", "Lane", "Land", "HeavyLand", "Stumble", "Shake", "Jump", "Fall", "Slide", "FlyEnd"];
        foreach (string state in ground)
        {
            if (state != "Slide") m.Link(state, "Jump", "JumpStart", 0.15f);
            if (state != "Fall") m.Link(state, "Fall", "FallStart", 0.15f);
            m.Link(state, "Stumble", "Collision", 0.06f);
            m.Link(state, "Rejoice", "Rejoice", 0.15f);
        }
        m.Link("Slide", "Jump", "JumpStart, CanSlideJump", 0.13f);
        m.Link("Jump", "Fall", "", 0.2f, 1);
        foreach (string state in new[] { "Jump", "Fall" })
        {
            m.Link(state, "HeavyLand", "JumpLand, IsHeavyLand", 0.12f);
            m.Link(state, "Land", "JumpLand", 0.12f);
        }
        foreach (string state in new[] { "Run", "Land", "HeavyLand", "Lane", "Stumble", "Fall" }) m.Link(state, "Slide", "IsSliding", 0.22f);
        m.Link("Slide", "Run", "!IsSliding", 0.22f);
        foreach (string state in new[] { "Run", "Land", "Shake", "Lane" }) m.Link(state, "Lane", "ChangeLanes", 0.18f, inStep: state is "Run" or "Lane");
        m.Link("Lane", "Run", "", 0.2f, 0.5f, inStep: true);
        m.Link("Fall", "Shake", "Speed < 0.5, IsFailedRun < 0", 0.1f, 0.1f);      // back on the road after a gap, not only put there for a ride
        m.Link("Fall", "Run", "Speed < 0.5", 0.1f);
        foreach (string state in new[] { "Land", "HeavyLand", "Stumble", "Shake", "Rejoice" }) m.Link(state, "Run", "", 0.12f, 0.98f);
        m.Link("Run", "Tired", "IsFailedRun > 0, Speed < 6", 0.4f);               // the ride ends as soon as it stands
        m.Link("Tired", "Run", "Speed > 6.5", 0.3f);
        m.Link("Tired", "Run", "IsFailedRun < 0", 0.4f);
        return m;
    }

    // In a ride one sees the horse from behind.
    static void AddMouth(Machine m)
    {
        m.State("MouthShut", Moves.MouthShut(), layer: 1);
        m.State("Call", Moves.Call(), layer: 1);
        m.Link("Call", "MouthShut", "", 0.1f, 0.95f);
    }

    public static Machine Menu(float legs)
    {
        var m = new Machine().Number("Speed").Trigger("ChooseMe").Flag("RearingAnimation");
        m.Blend("Move", "Speed", (-3, Moves.WalkBack(legs)), (0, Moves.Idle(legs)), (3, Moves.Walk(legs)), (6, Moves.Trot(legs)), (12, Moves.Gallop(legs)));
        m.State("RearUp", Moves.RearUp(legs));
        m.State("RearHold", Moves.RearHold(legs));
        m.Link("Move", "RearUp", "ChooseMe", 0.2f);
        m.Link("RearUp", "Move", "", 0.25f, 0.97f);
        m.State("Greet", Moves.Greet(legs));
        m.Link("Greet", "Move", "", 0.35f, 0.95f);
        m.Link("Greet", "RearUp", "ChooseMe", 0.2f);
        m.Link("*", "RearHold", "RearingAnimation", 0.35f);
        m.Link("RearHold", "Move", "!RearingAnimation", 0.4f);
        AddMouth(m);
        return m;
    }

    public static Machine Stable(float legs)
    {
        var m = new Machine().Number("Speed").Trigger("PositiveReaction").Trigger("EquipArmour").Whole("ArmourType").Number("Happiness")
            .Flag("OpenMouth").Trigger("MouthChew")
            .Trigger("No").Trigger("Reaction02").Trigger("Greet").Number("LookX").Number("LookY").Flag("Turns");
        m.Blend("Mood", "Happiness", (0, Moves.Hungry(legs)), (0.5f, Moves.Idle(legs)), (1, Moves.Content(legs)));
        m.Blend("Wander", "LookX", "LookY", (default, Moves.Looking(legs, "LookAhead", 0, 0)), (new(-1, 0), Moves.Looking(legs, "LookLeft", -0.55f, 0)),
            (new(1, 0), Moves.Looking(legs, "LookRight", 0.55f, 0)), (new(0, 1), Moves.Looking(legs, "LookUp", 0, 0.35f)),
            (new(0, -1), Moves.Looking(legs, "LookDown", 0.1f, -0.5f)));
        m.Attach<TwoDimensionalBlendTreeRandomizer>("Wander", it =>
        {
            it.m_XAxis = "LookX";
            it.m_YAxis = "LookY";
            it.m_XRange = new(-1, 1);
            it.m_YRange = new(-0.6f, 0.8f);
            it.m_Time = new(1.5f, 3.5f);
            it.m_DeltaMax = new(0.9f, 0.6f);
        });
        m.Link("Mood", "Wander", "Happiness > 0.3", 0.8f, 2);
        m.Link("Wander", "Mood", "", 0.8f, 2.5f);
        m.State("Step", Moves.Step(legs));
        foreach (string state in new[] { "Mood", "Wander" }) m.Link(state, "Step", "Turns", 0.12f);
        m.Link("Step", "Mood", "!Turns", 0.25f);

        (string state, Clip clip, string when)[] once =
        [
            ("Pleased", Moves.Pleased(legs), "PositiveReaction"), ("Overjoyed", Moves.Overjoyed(legs), "Reaction02"), ("No", Moves.No(legs), "No"),
            ("Greet", Moves.Greet(legs), "Greet"),
            ("DressedHead", Moves.Dressed(legs, 1), "EquipArmour, ArmourType == 1"), ("DressedBody", Moves.Dressed(legs, 2), "EquipArmour, ArmourType == 2"),
            ("DressedLegs", Moves.Dressed(legs, 3), "EquipArmour, ArmourType == 3"),
        ];
        foreach (var (state, clip, when) in once)
        {
            m.State(state, clip);
            m.Link("*", state, when, 0.2f);
            m.Link(state, "Mood", "", 0.3f, 0.97f);
        }

        m.State("SetOff", Moves.SetOff(legs));
        m.State("Trot", Moves.Trot(legs));
        m.Link("SetOff", "Trot", "", 0.2f, 0.8f);

        AddMouth(m);
        m.State("MouthOpen", Moves.MouthOpen(), layer: 1);
        m.State("MouthChew", Moves.MouthChew(), layer: 1);
        m.Attach<MouthChewAnimationTimerEvent>("MouthChew");
        m.Link("*", "MouthChew", "MouthChew", 0.08f);
        m.Link("MouthChew", "MouthShut", "", 0.15f, 0.98f);
        m.Link("MouthShut", "MouthOpen", "OpenMouth", 0.18f);
        m.Link("MouthOpen", "MouthShut", "!OpenMouth", 0.15f);
        return m;
    }
}
