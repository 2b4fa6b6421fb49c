using System.Numerics;
using Engine;
using Vorel.Animations;
using Vorel.Animations.Behaviours;
using Vorel.Animations.Events;
using Vorel.Animations.Overrides;
using Vorel.Events;

namespace Velmora.Tests.Framework.Content;

public sealed class AnimatorBehaviourTests : IDisposable
{
    readonly Headless game = Headless.Start(it => it.Stage.Add(new Stage()));
    readonly List<string> diary = [];
    readonly Animator animator;

    public AnimatorBehaviourTests()
    {
        var node = new Node("Animated");
        new Node("Bone", node);
        animator = node.Add<Animator>();
        animator.Machine = Resources.Load<Machine>("Machine");
    }

    public void Dispose() => game.Dispose();

    static Clip MakeClip(string name, float x)
    {
        var clip = new Clip(name, 0.5f, true) { Name = name };
        clip.Move("Bone", (0, new Vector3(x, 0, 0)));
        return clip;
    }

    sealed class Stage : StageModule
    {
        public override void Register(Catalogue c)
        {
            c.Asset("Machine", () => new Machine().Number("Pace").Whole("Choice").Trigger("Go")
                .State("A", MakeClip("A", 1)).State("B", MakeClip("B", 2)).State("Over", MakeClip("Over", 9), layer: 1)
                .Attach<AnimatorMoment>("A", it => (it._id, it._normalizedTime, it._iterationInterval) = ("moment", 0.5f, 2))
                .Attach<FloatParameterRandomizer>("A", it =>
                {
                    it._flags = StateMachineBehaviourFlags.OnStateEnter;
                    it._parameter = new AnimatorParameter("Pace");
                    it._minValue = 3;
                    it._maxValue = 3;
                })
                .Attach<IntParameterRandomizer>("A", it =>
                {
                    it._flags = StateMachineBehaviourFlags.OnStateEnter;
                    it._parameter = new AnimatorParameter("Choice");
                    it._minValue = it._maxValue = 4;
                })
                .Attach<ResetTriggerModifier>("A", it => (it._flags, it._resetAllTriggers) = (StateMachineBehaviourFlags.OnStateUpdate, true))
                .Attach<AnimatorStateEventInvoker>("A", it => (it._id, it._flags) = ("told", (StateMachineBehaviourFlags)~0)));
            c.Asset("Other", () => new Machine().State("A", MakeClip("A", 31)));
            Overrides(c, "First", ("A", 11), ("B", 12));
            Overrides(c, "Second", ("A", 21));
        }

        static void Overrides(Catalogue c, string name, params (string clip, float x)[] clips) => c.Asset(name, () =>
        {
            var asset = DataAsset.Make<AnimatorClipOverridesAsset>();
            asset._isAdditive = true;
            asset._controller = OverrideController.Over(Resources.Load<Machine>("Machine")!);
            asset._controller._replacements = [.. asset._controller._machine!.Clips.Select(it =>
                clips.Where(own => own.clip == it.Name).Select(own => MakeClip(name, own.x)).FirstOrDefault())];
            return asset;
        });
    }

    float BoneX => animator.Node.Children[0].LocalPosition.X;

    [Fact]
    public void A_moment_comes_once_in_every_second_loop()
    {
        AnimatorBehaviour.Find<AnimatorMoment>(animator, "MOMENT")!.Triggered += (it, _) => diary.Add($"{it.Iteration}");
        game.Seconds(2.4f);
        Assert.Equal(["0", "2", "4"], diary);
        Assert.Equal(3, animator.Number("Pace"));
    }

    sealed class Listener : AnimatorStateEventHandler
    {
        public readonly List<string> Heard = [];
        protected override void OnStateEntered(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) => Heard.Add("in");
        protected override void OnStateExited(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) => Heard.Add("out");
        protected override void OnStateUpdated(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) => Heard.Add("on");
        protected override void OnStateIK(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) { }
        protected override void OnStateMoved(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) { }
        protected override void OnStateMachineEntered(IAnimatorBehaviour sender, IAnimatorStateMachineEventArgs args) { }
        protected override void OnStateMachineExited(IAnimatorBehaviour sender, IAnimatorStateMachineEventArgs args) { }
    }

    [Fact]
    public void Others_hear_a_state_begin_and_end_and_it_sets_what_it_should()
    {
        var ear = new Node("Ear") { Active = false }.Add<Listener>();
        (ear._animator, ear._behaviourID) = (animator, "TOLD");
        ear._flags = StateMachineBehaviourFlags.OnStateEnter | StateMachineBehaviourFlags.OnStateExit;
        ear.Node.Active = true;
        game.Frame(2);
        Assert.Equal(4, animator.Number("Choice"));
        animator.Pull("Go");
        game.Frame();
        Assert.False(animator.Flag("Go"));
        foreach (string state in (string[])["B", "A", "B"])
        {
            animator.Play(state);
            game.Frame(2);
            if (state == "A") ear.Enabled = false;
        }
        Assert.Equal(["in", "out", "in"], ear.Heard);
    }

    [Fact]
    public void Snapshots_come_back_last_first()
    {
        animator.SetWeight(1, 0);
        var stack = new AnimatorStateSnapshotStack(animator);
        game.Frame(2);
        stack.RecordState();
        animator.Play("B");
        game.Frame(2);
        Assert.Equal(2, BoneX);
        Assert.True(stack.RestoreState());
        game.Frame(2);
        Assert.Equal(1, BoneX);
        Assert.False(stack.RestoreState());
    }

    [Fact]
    public void A_layer_covers_as_much_as_its_weight()
    {
        game.Frame(2);
        Assert.Equal(9, BoneX);
        animator.SetWeight(1, 0.5f);
        game.Frame();
        Assert.Equal(5, BoneX);
    }

    [Fact]
    public void Overrides_lie_on_each_other_and_come_off_again()
    {
        animator.SetWeight(1, 0);
        var overrides = new Node("Overrides") { Active = false }.Add<AnimatorClipOverrides>();
        overrides._animator = animator;
        overrides.Node.Active = true;
        overrides.PushOverrides(new("First"));
        game.Frame(3);
        overrides.PushOverrides(new("Second"));
        game.Frame(3);
        Assert.Equal((21, "First"), (BoneX, animator.Replacement("B")!.Name));
        // A load that is taken back before it has finished lays nothing on.
        overrides.PushOverrides(new("First"));
        overrides.PopOverrides();
        game.Frame(3);
        Assert.Equal(21, BoneX);
        overrides.PopOverrides();
        game.Frame(3);
        Assert.Equal(11, BoneX);
        overrides.Clear();
        game.Frame(3);
        Assert.Equal(1, BoneX);
        Assert.Null(overrides.PopOverrides());
    }

    [Fact]
    public void Another_machine_takes_over_and_gives_back()
    {
        var own = animator.Machine;
        var overrides = new Node("Overrides") { Active = false }.Add<AnimatorControllerOverrides>();
        overrides._animator = animator;
        overrides.Node.Active = true;
        overrides.PushOverrides(new("Other"));
        game.Frame(3);
        Assert.Equal(31, BoneX);
        overrides.PopOverrides();
        game.Frame(3);
        Assert.Same(own, animator.Machine);
    }

    public sealed class Named : ScriptableEvent
    {
        public Action? Told;
        public override void Invoke() => Told?.Invoke();
    }

    [Fact]
    public void Random_events_come_once_each_round()
    {
        List<ScriptableEvent> options = [], discards = [];
        foreach (string name in (string[])["a", "b", "c"])
        {
            var it = DataAsset.Make<Named>();
            it.Told = () => diary.Add(name);
            options.Add(it);
        }
        for (int i = 0; i < 6; i++) RandomScriptableEventInvoker.InvokeRandom(new Random(1), options, discards);
        Assert.Equal(["a", "b", "c"], diary[..3].Order());
        Assert.Equal(["a", "b", "c"], diary[3..].Order());
    }
}
