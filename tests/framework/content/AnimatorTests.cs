using Engine;
using Vorel.Addressables;
using Vorel.Animations;
using Vorel.Patterns.Observer;

namespace Velmora.Tests.Framework.Content;

using Table = Dictionary<AnimationParameters, object?>;

public sealed class AnimatorTests : IDisposable
{
    readonly Headless game = Headless.Start(it => it.Stage.Add(new Stage()));
    readonly List<string> events = [];
    public void Dispose() => game.Dispose();

    sealed class Stage : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddAsset("Machine", () =>
            {
                var machine = new StateMachine().AddFloat(VorelAnimator.SpeedParameterId, 1);
                foreach (string name in (string[])["Idle", "Wave", "Jump", "Custom000"])
                {
                    var clip = new AnimationClip(name, 0.5f, name == "Idle");
                    clip.AddEvent(0, VorelAnimator.OnAnimationStartCallbackName);
                    clip.AddEvent(0.5f, VorelAnimator.OnAnimationEndCallbackName);
                    machine.AddTrigger(name).AddState(name, clip, speed: VorelAnimator.SpeedParameterId).AddTransition("*", name, name, 0);
                }
                return machine;
            });
            registry.AddTemplate("Tree", () =>
            {
                var root = new Node("Tree");
                new Node("Root", root).Add<Animator>().StateMachine = Resources.Load<StateMachine>("Machine");
                var wrapper = root.Add<VorelAnimator>();
                wrapper.PlayAutomatically = false;
                return root;
            });
        }
    }

    sealed class NotificationLog(List<string> lines) : IObserver
    {
        public void OnNotify(ISubject subject, object args)
        {
            if (args is Notification notification) lines.Add($"{notification.Key[3..]} {notification.Args[1]}");
        }
    }

    VorelAnimator Make()
    {
        var wrapper = EngineObject.Copy(Resources.Load<Node>("Tree")!).Get<VorelAnimator>()!;
        wrapper.RegisterObserver(new NotificationLog(events));
        return wrapper;
    }

    [Fact]
    public void Animations_replace_each_other_or_are_queued()
    {
        var animator = Make();
        animator.Play("Unknown");
        animator.Play("Wave");
        animator.Play("Jump", new Table { [AnimationParameters.Queue] = true });
        Assert.Equal(["PLAY_ANIMATION Wave"], events);
        game.Seconds(0.7f);
        Assert.Equal(["PLAY_ANIMATION Wave", "ANIMATION_ENDED Wave", "PLAY_ANIMATION Jump"], events);
        Assert.True(animator.IsPlaying("Jump"));

        animator.Play("Wave", new Table { [AnimationParameters.ClipEndedCallback] = (Action<string>)(it => events.Add("callback " + it)) });
        game.Seconds(1);
        Assert.Equal(["ANIMATION_ENDED Jump", "PLAY_ANIMATION Wave", "callback Wave", "ANIMATION_ENDED Wave"], events[3..]);
        Assert.False(animator.IsPlaying());
    }

    [Fact]
    public void Default_animations_play_in_turn()
    {
        var animator = Make();
        var clips = animator.GetAnimationClips()!;
        animator.DefaultAnimations = [clips[0], clips[1]];
        animator.PlayAutomatically = true;
        animator.PlayDefaultAnimation();
        game.Seconds(1.2f);
        Assert.Equal(["Idle", "Wave", "Idle"], events.Where(it => it.StartsWith("PLAY", StringComparison.Ordinal)).Select(it => it.Split(' ')[1]));
    }

    [Fact]
    public void External_clips_take_the_free_slots()
    {
        var animator = Make();
        var own = new AnimationClip("Own", 0.2f, false);
        animator.PlayAnimationClip(own);
        game.Frame(2);
        Assert.Equal(["PLAY_ANIMATION Custom000"], events);
        Assert.Same(own, animator.GetAnimationClip("Own"));
        animator.AddAnimationClip(new AnimationClip("Second", 1, false));
        Assert.False(animator.HasAnimation("Second"));
        animator.RemoveAnimationClip("Own");
        animator.AddAnimationClip(new AnimationClip("Second", 1, false));
        Assert.True(animator.HasAnimation("Second"));
        Assert.Equal((0.5f, 0f), (animator.GetAnimationClipLength("Wave"), animator.GetAnimationClipLength("None")));
    }

    [Fact]
    public void A_ping_pong_clip_reverses_at_both_ends()
    {
        var animator = Make();
        animator.Play("Wave", new Table { [AnimationParameters.WrapMode] = WrapMode.PingPong });
        game.Seconds(0.6f);
        Assert.Equal(-1, animator.Speed);
        game.Seconds(0.5f);
        Assert.Equal(1, animator.Speed);
    }

    [Fact]
    public void Assets_are_loaded_synchronously()
    {
        var template = SyncAddressables.LoadAsset<Node>("Tree");
        Assert.Same(template, SyncAddressables.LoadAsset<Node>("Tree"));
        Assert.Throws<ArgumentException>(() => SyncAddressables.Instantiate("Tree"));
        SyncAddressables.Release("Tree");
        Assert.Equal("Tree(Clone)", SyncAddressables.Instantiate("Tree").Name);
        SyncAddressables.Release("Tree");
        SyncAddressables.Release("Tree");
        Assert.Equal(["No Handle found for key Tree, nothing will be released."], game.Errors);
        Assert.Equal("Sync LoadAsset has null result None", Assert.Throws<Exception>(() => SyncAddressables.LoadAsset<AnimationClip>("None")).Message);
    }
}
