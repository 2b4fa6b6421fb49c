namespace Velmora.Tests.Engine;

// States, transitions, events and poses.
public sealed class AnimatorTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly Node root = new("horse");
    readonly Node bone;
    readonly EventLog events;
    readonly Animator animator;

    public AnimatorTests()
    {
        events = root.Add<EventLog>();
        var body = new Node("body", root);
        bone = new Node("Bip001", body) { LocalPosition = new(0, 1, 0) };
        animator = body.Add<Animator>();
    }

    public void Dispose() => game.Dispose();

    sealed class EventLog : Component
    {
        public readonly List<string> Lines = [];
        public Action<string>? Callback;
        void OnStep(string what) { Lines.Add(what); Callback?.Invoke(what); }
    }

    sealed class StateLog : StateBehaviour
    {
        public static readonly List<string> Lines = [];
        public string Name = "";
        public override void OnEnter(StateInfo state) => Lines.Add("+" + Name);
        public override void OnExit(StateInfo state) => Lines.Add("-" + Name);
    }

    static AnimationClip CreateClip(string name, float length, bool loops, float to)
    {
        var clip = new AnimationClip(name, length, loops);
        clip.Move("Bip001", (0, default), (length, new(to, 0, 0)));
        clip.AddEvent(0, "OnStep", text: name + "<");
        clip.AddEvent(length, "OnStep", text: name + ">");
        return clip;
    }

    StateMachine CreateStateMachine() => new StateMachine().AddFloat("Speed").AddFloat("__Speed__", 1).AddBool("IsTired").AddTrigger("Jump").AddTrigger("Land")
        .AddState("Run", CreateClip("Run", 1, true, 1), speed: "__Speed__")
        .AddState("Jump", CreateClip("Jump", 0.5f, false, 4), tag: "FLYING")
        .AddTransition("*", "Jump", "Jump", fade: 0.2f, name: "FLYING")
        .AddTransition("Jump", "Run", "Land, !IsTired", fade: 0)
        .AddBehaviour<StateLog>("Run", it => it.Name = "Run").AddBehaviour<StateLog>("Jump", it => it.Name = "Jump");

    /// If legs froze at each transition or restarted their stride, a gallop would stumble.
    [Fact]
    public void A_state_plays_on_while_it_fades_out_and_a_synced_transition_keeps_the_stride()
    {
        animator.StateMachine = new StateMachine().AddTrigger("Turn").AddState("Run", CreateClip("Run", 1, true, 1)).AddState("Turn", CreateClip("Turn", 1, true, 1))
            .AddTransition("Run", "Turn", "Turn", fade: 0.2f, inStep: true).AddTransition("Turn", "Run", "", fade: 0.2f, after: 0.25f, inStep: true);
        game.Seconds(0.3f);
        animator.Trigger("Turn");
        for (float before = bone.LocalPosition.X, i = 0; i < 36; i++)
        {
            game.Frame();
            Assert.Equal(before + Time.Delta, bone.LocalPosition.X, 0.002f);
            before = bone.LocalPosition.X;
        }
        Assert.True(animator.GetState().Is("Run"));
    }

    [Fact]
    public void Triggers_wait_for_their_transition_and_events_fire_once_per_loop()
    {
        StateLog.Lines.Clear();
        animator.StateMachine = CreateStateMachine();
        animator.Trigger("Land");
        game.Frame();
        Assert.True(animator.GetState().Is("Run"));
        game.Seconds(2.5f);
        Assert.Equal("Run< Run> Run< Run> Run<", string.Join(" ", events.Lines));
        Assert.Equal(2.5f, animator.GetState().Progress, 0.01f);
        events.Lines.Clear();

        animator.Set("IsTired", true);
        animator.Trigger("Jump");
        Assert.True(animator.GetState().Is("Run"));
        game.Frame();
        Assert.Equal(("FLYING", true, "FLYING"), (animator.GetState().Tag, animator.IsFading(), animator.TransitionName()));
        game.Seconds(1);
        Assert.Equal((4, 1, false), (bone.LocalPosition.X, animator.GetState().Progress, animator.IsFading()));
        animator.Set("IsTired", false);
        game.Frame();
        Assert.Equal("Jump< Jump> Run<", string.Join(" ", events.Lines));
        Assert.Equal("+Run -Run +Jump -Jump +Run", string.Join(" ", StateLog.Lines));
        Assert.Equal(2, animator.Behaviours<StateLog>().Length);
    }

    [Fact]
    public void A_trigger_for_the_current_state_restarts_it_even_from_an_event()
    {
        animator.StateMachine = CreateStateMachine();
        animator.Trigger("Jump");
        game.Seconds(0.3f);
        events.Callback = what => { if (what == "Jump>") animator.Trigger("Jump"); };
        game.Seconds(0.4f);
        Assert.InRange(animator.GetState().Progress, 0.1f, 0.6f);
        events.Callback = _ => animator.Trigger("Jump");                                  // forever: must not hang
        animator.Trigger("Jump");
        game.Frame(3);
        Assert.True(animator.GetState().Is("Jump"));
    }

    [Fact]
    public void Events_also_fire_backwards_and_a_crossfade_starts_from_the_current_pose()
    {
        animator.StateMachine = CreateStateMachine();
        game.Frame();
        animator.Set("__Speed__", -1);
        game.Seconds(1.2f);
        Assert.Equal("Run< Run< Run>", string.Join(" ", events.Lines));
        animator.Set("__Speed__", 0);
        game.Frame();
        float startX = bone.LocalPosition.X;
        animator.CrossFade("Jump", 0.5f);
        game.Frame();
        Assert.Equal(startX, bone.LocalPosition.X, 0.05f);
        animator.Enabled = false;
        animator.Set("Speed", 3);
        game.Frame(60);
        Assert.Equal((startX, 3), (bone.LocalPosition.X, animator.GetFloat("Speed")), (a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.05f && a.Item2 == b.Item2);
    }

    [Fact]
    public void Blends_mix_poses_and_clips_can_be_replaced()
    {
        animator.StateMachine = new StateMachine().AddFloat("Speed").AddFloat("X").AddFloat("Y")
            .AddBlendSpace("Move", "Speed", (0, CreateClip("Stand", 1, true, 0)), (4, CreateClip("Walk", 1, true, 8)))
            .AddBlendSpace("Look", "X", "Y", (new(0, 0), Held("Mid", 0)), (new(1, 0), Held("Right", 10)), (new(0, 1), Held("Up", 20)));
        animator.Set("Speed", 2);
        animator.Play("Move", at: 0.5f);
        game.Frame();
        Assert.Equal(2, bone.LocalPosition.X, 0.01f);
        animator.Play("Look");
        animator.Set("X", 0.5f);
        game.Frame();
        Assert.Equal(5, bone.LocalPosition.X, 0.01f);
        animator.Replace("Mid", Held("Other", 30));
        animator.Set("X", 0f);
        game.Frame();
        Assert.Equal(30, bone.LocalPosition.X, 0.01f);
        var copy = EngineObject.Copy(root);
        game.Frame();
        Assert.True(copy.Find<Animator>()!.GetState().Is("Move"));

        static AnimationClip Held(string name, float x)
        {
            var clip = new AnimationClip(name, 1, true);
            clip.Pose((node, _) => node("Bip001")!.LocalPosition = new(x, 0, 0));
            return clip;
        }
    }

    [Fact]
    public void The_clip_player_queues_and_holds_the_last_pose()
    {
        var player = root.Add<AnimationPlayer>();
        player.Clips = [CreateClip("In", 0.2f, false, 2), CreateClip("Out", 0.2f, false, 5)];
        player.Play("In");
        player.Queue("Out");
        game.Seconds(0.6f);
        Assert.Equal("In< In> Out< Out>", string.Join(" ", events.Lines));
        Assert.Equal((false, 5, 0.2f), (player.IsPlaying, bone.LocalPosition.X, player.LengthOf("Out")));
    }
}
