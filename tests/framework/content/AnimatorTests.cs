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

    sealed class NotificationLog(List<string> diary) : IObserver
    {
        public void OnNotify(ISubject subject, object args)
        {
            if (args is Notification note) diary.Add($"{note.Key[3..]} {note.Args[1]}");
        }
    }

    VorelAnimator Make()
    {
        var wrapper = EngineObject.Copy(Resources.Load<Node>("Tree")!).Get<VorelAnimator>()!;
        wrapper.RegisterObserver(new NotificationLog(events));
        return wrapper;
    }

    [Fact]
    public void Animations_replace_each_other_or_wait_their_turn()
    {
        var tree = Make();
        tree.Play("Unknown");
        tree.Play("Wave");
        tree.Play("Jump", new Table { [AnimationParameters.Queue] = true });
        Assert.Equal(["PLAY_ANIMATION Wave"], events);
        game.Seconds(0.7f);
        Assert.Equal(["PLAY_ANIMATION Wave", "ANIMATION_ENDED Wave", "PLAY_ANIMATION Jump"], events);
        Assert.True(tree.IsPlaying("Jump"));

        tree.Play("Wave", new Table { [AnimationParameters.ClipEndedCallback] = (Action<string>)(it => events.Add("callback " + it)) });
        game.Seconds(1);
        Assert.Equal(["ANIMATION_ENDED Jump", "PLAY_ANIMATION Wave", "callback Wave", "ANIMATION_ENDED Wave"], events[3..]);
        Assert.False(tree.IsPlaying());
    }

    [Fact]
    public void Default_animations_play_in_turn_until_another_is_played()
    {
        var tree = Make();
        var clips = tree.GetAnimationClips()!;
        tree.DefaultAnimations = [clips[0], clips[1]];
        tree.PlayAutomatically = true;
        tree.PlayDefaultAnimation();
        game.Seconds(1.2f);
        Assert.Equal(["Idle", "Wave", "Idle"], events.Where(it => it.StartsWith("PLAY", StringComparison.Ordinal)).Select(it => it.Split(' ')[1]));
    }

    [Fact]
    public void External_clips_take_the_free_slots()
    {
        var tree = Make();
        var own = new AnimationClip("Own", 0.2f, false);
        tree.PlayAnimationClip(own);
        game.Frame(2);
        Assert.Equal(["PLAY_ANIMATION Custom000"], events);
        Assert.Same(own, tree.GetAnimationClip("Own"));
        tree.AddAnimationClip(new AnimationClip("Second", 1, false));
        Assert.False(tree.HasAnimation("Second"));
        tree.RemoveAnimationClip("Own");
        tree.AddAnimationClip(new AnimationClip("Second", 1, false));
        Assert.True(tree.HasAnimation("Second"));
        Assert.Equal((0.5f, 0f), (tree.GetAnimationClipLength("Wave"), tree.GetAnimationClipLength("None")));
    }

    [Fact]
    public void A_ping_pong_clip_reverses_at_both_ends()
    {
        var tree = Make();
        tree.Play("Wave", new Table { [AnimationParameters.WrapMode] = WrapMode.PingPong });
        game.Seconds(0.6f);
        Assert.Equal(-1, tree.Speed);
        game.Seconds(0.5f);
        Assert.Equal(1, tree.Speed);
    }

    [Fact]
    public void Assets_are_loaded_inside_the_call()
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
