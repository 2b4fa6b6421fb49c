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
    readonly List<string> events = [];
    readonly Animator animator;

    public AnimatorBehaviourTests()
    {
        var node = new Node("Animated");
        new Node("Bone", node);
        animator = node.Add<Animator>();
        animator.StateMachine = Resources.Load<StateMachine>("Machine");
    }

    public void Dispose() => game.Dispose();

    static AnimationClip MakeClip(string name, float x)
    {
        var clip = new AnimationClip(name, 0.5f, true) { Name = name };
        clip.Move("Bone", (0, new Vector3(x, 0, 0)));
        return clip;
    }

    sealed class Stage : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddAsset("Machine", () => new StateMachine().AddFloat("Pace").AddInteger("Choice").AddTrigger("Go")
                .AddState("A", MakeClip("A", 1)).AddState("B", MakeClip("B", 2)).AddState("Over", MakeClip("Over", 9), layer: 1)
                .AddBehaviour<AnimatorMoment>("A", it => (it._id, it._normalizedTime, it._iterationInterval) = ("moment", 0.5f, 2))
                .AddBehaviour<FloatParameterRandomizer>("A", it =>
                {
                    it._flags = StateMachineBehaviourFlags.OnStateEnter;
                    it._parameter = new AnimatorParameter("Pace");
                    it._minValue = 3;
                    it._maxValue = 3;
                })
                .AddBehaviour<IntParameterRandomizer>("A", it =>
                {
                    it._flags = StateMachineBehaviourFlags.OnStateEnter;
                    it._parameter = new AnimatorParameter("Choice");
                    it._minValue = it._maxValue = 4;
                })
                .AddBehaviour<ResetTriggerModifier>("A", it => (it._flags, it._resetAllTriggers) = (StateMachineBehaviourFlags.OnStateUpdate, true))
                .AddBehaviour<AnimatorStateEventInvoker>("A", it => (it._id, it._flags) = ("told", (StateMachineBehaviourFlags)~0)));
            registry.AddAsset("Other", () => new StateMachine().AddState("A", MakeClip("A", 31)));
            AddOverrides(registry, "First", ("A", 11), ("B", 12));
            AddOverrides(registry, "Second", ("A", 21));
        }

        static void AddOverrides(AssetRegistry registry, string name, params (string clip, float x)[] clips) => registry.AddAsset(name, () =>
        {
            var asset = DataAsset.Make<AnimatorClipOverridesAsset>();
            asset._isAdditive = true;
            asset._controller = OverrideController.Create(Resources.Load<StateMachine>("Machine")!);
            asset._controller._replacements = [.. asset._controller._stateMachine!.Clips.Select(it =>
                clips.Where(own => own.clip == it.Name).Select(own => MakeClip(name, own.x)).FirstOrDefault())];
            return asset;
        });
    }

    float BoneX => animator.Node.Children[0].LocalPosition.X;

    [Fact]
    public void An_event_can_be_raised_in_every_second_loop()
    {
        AnimatorBehaviour.Find<AnimatorMoment>(animator, "MOMENT")!.Triggered += (it, _) => events.Add($"{it.Iteration}");
        game.Seconds(2.4f);
        Assert.Equal(["0", "2", "4"], events);
        Assert.Equal(3, animator.GetFloat("Pace"));
    }

    sealed class Listener : AnimatorStateEventHandler
    {
        public readonly List<string> Events = [];
        protected override void OnStateEntered(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) => Events.Add("in");
        protected override void OnStateExited(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) => Events.Add("out");
        protected override void OnStateUpdated(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) => Events.Add("on");
        protected override void OnStateIK(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) { }
        protected override void OnStateMoved(IAnimatorBehaviour sender, IAnimatorStateEventArgs args) { }
        protected override void OnStateMachineEntered(IAnimatorBehaviour sender, IAnimatorStateMachineEventArgs args) { }
        protected override void OnStateMachineExited(IAnimatorBehaviour sender, IAnimatorStateMachineEventArgs args) { }
    }

    [Fact]
    public void Entering_and_leaving_a_state_notifies_handlers_and_sets_parameters()
    {
        var listener = new Node("Ear") { Active = false }.Add<Listener>();
        (listener._animator, listener._behaviourID) = (animator, "TOLD");
        listener._flags = StateMachineBehaviourFlags.OnStateEnter | StateMachineBehaviourFlags.OnStateExit;
        listener.Node.Active = true;
        game.Frame(2);
        Assert.Equal(4, animator.GetFloat("Choice"));
        animator.Trigger("Go");
        game.Frame();
        Assert.False(animator.GetBool("Go"));
        foreach (string state in (string[])["B", "A", "B"])
        {
            animator.Play(state);
            game.Frame(2);
            if (state == "A") listener.Enabled = false;
        }
        Assert.Equal(["in", "out", "in"], listener.Events);
    }

    [Fact]
    public void A_recorded_state_can_be_restored_once()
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
    public void A_layer_is_blended_by_its_weight()
    {
        game.Frame(2);
        Assert.Equal(9, BoneX);
        animator.SetWeight(1, 0.5f);
        game.Frame();
        Assert.Equal(5, BoneX);
    }

    [Fact]
    public void Clip_overrides_can_be_stacked_and_removed()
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
        // Overrides that are removed before they have loaded are never applied.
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
    public void Another_state_machine_can_take_over_and_be_removed()
    {
        var original = animator.StateMachine;
        var overrides = new Node("Overrides") { Active = false }.Add<AnimatorControllerOverrides>();
        overrides._animator = animator;
        overrides.Node.Active = true;
        overrides.PushOverrides(new("Other"));
        game.Frame(3);
        Assert.Equal(31, BoneX);
        overrides.PopOverrides();
        game.Frame(3);
        Assert.Same(original, animator.StateMachine);
    }

    public sealed class CallbackEvent : ScriptableEvent
    {
        public Action? Callback;
        public override void Invoke() => Callback?.Invoke();
    }

    [Fact]
    public void Random_events_come_once_per_round()
    {
        List<ScriptableEvent> options = [], discards = [];
        foreach (string name in (string[])["a", "b", "c"])
        {
            var it = DataAsset.Make<CallbackEvent>();
            it.Callback = () => events.Add(name);
            options.Add(it);
        }
        for (int i = 0; i < 6; i++) RandomScriptableEventInvoker.InvokeRandom(new Random(1), options, discards);
        Assert.Equal(["a", "b", "c"], events[..3].Order());
        Assert.Equal(["a", "b", "c"], events[3..].Order());
    }
}
