namespace Velmora.Tests.Engine;

// States, links, events and poses.
public sealed class AnimatorTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly Node root = new("horse");
    readonly Node bone;
    readonly Driver driver;
    readonly Animator animator;

    public AnimatorTests()
    {
        driver = root.Add<Driver>();
        var body = new Node("body", root);
        bone = new Node("Bip001", body) { LocalPosition = new(0, 1, 0) };
        animator = body.Add<Animator>();
    }

    public void Dispose() => game.Dispose();

    sealed class Driver : Component
    {
        public readonly List<string> Heard = [];
        public Action<string>? Then;
        void OnStep(string what) { Heard.Add(what); Then?.Invoke(what); }
    }

    sealed class Watcher : StateBehaviour
    {
        public static readonly List<string> Lines = [];
        public string Name = "";
        public override void OnEnter(StateNow state) => Lines.Add("+" + Name);
        public override void OnLeave(StateNow state) => Lines.Add("-" + Name);
    }

    static Clip Sliding(string name, float length, bool loops, float to)
    {
        var clip = new Clip(name, length, loops);
        clip.Move("Bip001", (0, default), (length, new(to, 0, 0)));
        clip.Event(0, "OnStep", text: name + "<");
        clip.Event(length, "OnStep", text: name + ">");
        return clip;
    }

    Machine Horse() => new Machine().Number("Speed").Number("__Speed__", 1).Flag("IsTired").Trigger("Jump").Trigger("Land")
        .State("Run", Sliding("Run", 1, true, 1), speed: "__Speed__")
        .State("Jump", Sliding("Jump", 0.5f, false, 4), tag: "FLYING")
        .Link("*", "Jump", "Jump", fade: 0.2f, name: "FLYING")
        .Link("Jump", "Run", "Land, !IsTired", fade: 0)
        .Attach<Watcher>("Run", it => it.Name = "Run").Attach<Watcher>("Jump", it => it.Name = "Jump");

    /// Legs that stood still at each change, or began their stride anew, would make a gallop stumble.
    [Fact]
    public void What_fades_out_goes_on_and_a_link_in_step_keeps_the_stride()
    {
        animator.Machine = new Machine().Trigger("Turn").State("Run", Sliding("Run", 1, true, 1)).State("Turn", Sliding("Turn", 1, true, 1))
            .Link("Run", "Turn", "Turn", fade: 0.2f, inStep: true).Link("Turn", "Run", "", fade: 0.2f, after: 0.25f, inStep: true);
        game.Seconds(0.3f);
        animator.Pull("Turn");
        for (float before = bone.LocalPosition.X, i = 0; i < 36; i++)
        {
            game.Frame();
            Assert.Equal(before + Time.Delta, bone.LocalPosition.X, 0.002f);
            before = bone.LocalPosition.X;
        }
        Assert.True(animator.Now().Is("Run"));
    }

    [Fact]
    public void Triggers_wait_for_their_link_and_events_fire_once_a_pass()
    {
        Watcher.Lines.Clear();
        animator.Machine = Horse();
        animator.Pull("Land");
        game.Frame();
        Assert.True(animator.Now().Is("Run"));
        game.Seconds(2.5f);
        Assert.Equal("Run< Run> Run< Run> Run<", string.Join(" ", driver.Heard));
        Assert.Equal(2.5f, animator.Now().Part, 0.01f);
        driver.Heard.Clear();

        animator.Set("IsTired", true);
        animator.Pull("Jump");
        Assert.True(animator.Now().Is("Run"));
        game.Frame();
        Assert.Equal(("FLYING", true, "FLYING"), (animator.Now().Tag, animator.IsFading(), animator.FadeName()));
        game.Seconds(1);
        Assert.Equal((4, 1, false), (bone.LocalPosition.X, animator.Now().Part, animator.IsFading()));
        animator.Set("IsTired", false);
        game.Frame();
        Assert.Equal("Jump< Jump> Run<", string.Join(" ", driver.Heard));
        Assert.Equal("+Run -Run +Jump -Jump +Run", string.Join(" ", Watcher.Lines));
        Assert.Equal(2, animator.Behaviours<Watcher>().Length);
    }

    [Fact]
    public void A_trigger_for_the_current_state_restarts_it_and_events_may_ask_again()
    {
        animator.Machine = Horse();
        animator.Pull("Jump");
        game.Seconds(0.3f);
        driver.Then = what => { if (what == "Jump>") animator.Pull("Jump"); };
        game.Seconds(0.4f);
        Assert.InRange(animator.Now().Part, 0.1f, 0.6f);
        driver.Then = _ => animator.Pull("Jump");                                         // for ever: must not hang
        animator.Pull("Jump");
        game.Frame(3);
        Assert.True(animator.Now().Is("Jump"));
    }

    [Fact]
    public void Backwards_events_fire_too_and_a_fade_starts_from_what_is_seen()
    {
        animator.Machine = Horse();
        game.Frame();
        animator.Set("__Speed__", -1);
        game.Seconds(1.2f);
        Assert.Equal("Run< Run< Run>", string.Join(" ", driver.Heard));
        animator.Set("__Speed__", 0);
        game.Frame();
        float seen = bone.LocalPosition.X;
        animator.Fade("Jump", 0.5f);
        game.Frame();
        Assert.Equal(seen, bone.LocalPosition.X, 0.05f);
        animator.Enabled = false;
        animator.Set("Speed", 3);
        game.Frame(60);
        Assert.Equal((seen, 3), (bone.LocalPosition.X, animator.Number("Speed")), (a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.05f && a.Item2 == b.Item2);
    }

    [Fact]
    public void Blends_mix_poses_and_slots_take_other_clips()
    {
        animator.Machine = new Machine().Number("Speed").Number("X").Number("Y")
            .Blend("Move", "Speed", (0, Sliding("Stand", 1, true, 0)), (4, Sliding("Walk", 1, true, 8)))
            .Blend("Look", "X", "Y", (new(0, 0), Held("Mid", 0)), (new(1, 0), Held("Right", 10)), (new(0, 1), Held("Up", 20)));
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
        Assert.True(copy.Find<Animator>()!.Now().Is("Move"));

        static Clip Held(string name, float x)
        {
            var clip = new Clip(name, 1, true);
            clip.Pose((node, _) => node("Bip001")!.LocalPosition = new(x, 0, 0));
            return clip;
        }
    }

    [Fact]
    public void The_clip_player_queues_and_holds_the_last_pose()
    {
        var player = root.Add<ClipPlayer>();
        player.Clips = [Sliding("In", 0.2f, false, 2), Sliding("Out", 0.2f, false, 5)];
        player.Play("In");
        player.Queue("Out");
        game.Seconds(0.6f);
        Assert.Equal("In< In> Out< Out>", string.Join(" ", driver.Heard));
        Assert.Equal((false, 5, 0.2f), (player.IsPlaying, bone.LocalPosition.X, player.LengthOf("Out")));
    }
}
