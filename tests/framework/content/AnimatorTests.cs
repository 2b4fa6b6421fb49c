using Engine;
using Vorel.Addressables;
using Vorel.Animations;
using Vorel.Patterns.Observer;

namespace Velmora.Tests.Framework.Content;

using Table = Dictionary<AnimationParameters, object?>;

public sealed class AnimatorTests : IDisposable
{
    readonly Headless game = Headless.Start(it => it.Stage.Add(new Stage()));
    readonly List<string> diary = [];
    public void Dispose() => game.Dispose();

    sealed class Stage : StageModule
    {
        public override void Register(Catalogue c)
        {
            c.Asset("Machine", () =>
            {
                var machine = new Machine().Number(VorelAnimator.SpeedParameterId, 1);
                foreach (string name in (string[])["Idle", "Wave", "Jump", "Custom000"])
                {
                    var clip = new Clip(name, 0.5f, name == "Idle");
                    clip.Event(0, VorelAnimator.OnAnimationStartCallbackName);
                    clip.Event(0.5f, VorelAnimator.OnAnimationEndCallbackName);
                    machine.Trigger(name).State(name, clip, speed: VorelAnimator.SpeedParameterId).Link("*", name, name, 0);
                }
                return machine;
            });
            c.Template("Tree", () =>
            {
                var root = new Node("Tree");
                new Node("Root", root).Add<Animator>().Machine = Resources.Load<Machine>("Machine");
                var wrapper = root.Add<VorelAnimator>();
                wrapper.PlayAutomatically = false;
                return root;
            });
        }
    }

    sealed class Ear(List<string> diary) : IObserver
    {
        public void OnNotify(ISubject subject, object args)
        {
            if (args is Notification note) diary.Add($"{note.Key[3..]} {note.Args[1]}");
        }
    }

    VorelAnimator Make()
    {
        var wrapper = EngineObject.Copy(Resources.Load<Node>("Tree")!).Get<VorelAnimator>()!;
        wrapper.RegisterObserver(new Ear(diary));
        return wrapper;
    }

    [Fact]
    public void Animations_replace_each_other_or_wait_their_turn()
    {
        var tree = Make();
        tree.Play("Unknown");
        tree.Play("Wave");
        tree.Play("Jump", new Table { [AnimationParameters.Queue] = true });
        Assert.Equal(["PLAY_ANIMATION Wave"], diary);
        game.Seconds(0.7f);
        Assert.Equal(["PLAY_ANIMATION Wave", "ANIMATION_ENDED Wave", "PLAY_ANIMATION Jump"], diary);
        Assert.True(tree.IsPlaying("Jump"));

        tree.Play("Wave", new Table { [AnimationParameters.ClipEndedCallback] = (Action<string>)(it => diary.Add("callback " + it)) });
        game.Seconds(1);
        Assert.Equal(["ANIMATION_ENDED Jump", "PLAY_ANIMATION Wave", "callback Wave", "ANIMATION_ENDED Wave"], diary[3..]);
        Assert.False(tree.IsPlaying());
    }

    [Fact]
    public void Default_animations_go_round_and_give_way()
    {
        var tree = Make();
        var clips = tree.GetAnimationClips()!;
        tree.DefaultAnimations = [clips[0], clips[1]];
        tree.PlayAutomatically = true;
        tree.PlayDefaultAnimation();
        game.Seconds(1.2f);
        Assert.Equal(["Idle", "Wave", "Idle"], diary.Where(it => it.StartsWith("PLAY", StringComparison.Ordinal)).Select(it => it.Split(' ')[1]));
    }

    [Fact]
    public void Clips_from_outside_take_the_free_places()
    {
        var tree = Make();
        var own = new Clip("Own", 0.2f, false);
        tree.PlayAnimationClip(own);
        game.Frame(2);
        Assert.Equal(["PLAY_ANIMATION Custom000"], diary);
        Assert.Same(own, tree.GetAnimationClip("Own"));
        tree.AddAnimationClip(new Clip("Second", 1, false));
        Assert.False(tree.HasAnimation("Second"));
        tree.RemoveAnimationClip("Own");
        tree.AddAnimationClip(new Clip("Second", 1, false));
        Assert.True(tree.HasAnimation("Second"));
        Assert.Equal((0.5f, 0f), (tree.GetAnimationClipLength("Wave"), tree.GetAnimationClipLength("None")));
    }

    [Fact]
    public void A_speed_below_zero_turns_round_at_the_start()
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
        Assert.Equal("Sync LoadAsset has null result None", Assert.Throws<Exception>(() => SyncAddressables.LoadAsset<Clip>("None")).Message);
    }
}
