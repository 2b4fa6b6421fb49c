namespace Velmora.Tests.Engine;

// When hooks run: the rules that everything above relies on.
public sealed class LifeTests : IDisposable
{
    readonly Headless game = Headless.Start();

    public LifeTests() => Diary.Lines.Clear();
    public void Dispose() => game.Dispose();

    [Fact]
    public void Adding_runs_the_first_hooks_at_once_and_the_frame_hooks_from_the_next_frame()
    {
        var node = new Node("a");
        node.Add<Diary>();
        Assert.Equal("a.created a.enabled", Diary.Take());
        game.Frame();
        Assert.Equal("a.first a.frame a.late", Diary.Take());
    }

    sealed class Maker : Diary
    {
        protected override void OnFrame()
        {
            base.OnFrame();
            if (Node.ChildCount() == 0) new Node("child", Node).Add<Diary>();
        }
    }

    [Fact]
    public void What_is_made_during_a_frame_begins_in_the_next_one()
    {
        new Node("a").Add<Maker>();
        game.Frame();
        Assert.Equal("a.created a.enabled a.first a.frame child.created child.enabled a.late", Diary.Take());
        game.Frame();
        Assert.Equal("child.first a.frame child.frame a.late child.late", Diary.Take());
    }

    [Fact]
    public void A_tree_is_created_as_a_whole_before_anything_is_enabled()
    {
        var top = new Node("top") { Active = false };
        top.Add<Diary>();
        new Node("child", top).Add<Diary>();
        new Node("off", top) { Active = false }.Add<Diary>();
        Assert.Equal("", Diary.Take());
        top.Active = true;
        Assert.Equal("top.created child.created top.enabled child.enabled", Diary.Take());
        var copy = EngineObject.Copy(top);
        Assert.Equal("top(Clone)", copy.Name);
        Assert.Equal("top(Clone).created child.created top(Clone).enabled child.enabled", Diary.Take());
    }

    [Fact]
    public void A_disabled_component_is_created_and_waits_for_the_rest()
    {
        var top = new Node("a") { Active = false };
        top.Add<Diary>().Enabled = false;
        top.Active = true;
        game.Frame();
        Assert.Equal("a.created", Diary.Take());
        top.Get<Diary>()!.Enabled = true;
        game.Frame();
        Assert.Equal("a.enabled a.first a.frame a.late", Diary.Take());
    }

    class Mover : Diary
    {
        [Pausable] protected override void OnFrame() => Note("moves");
    }

    sealed class Racer : Mover
    {
        protected override void OnFrame() => Note("races");
    }

    sealed class Pauser : Diary
    {
        protected override void OnFrame() => Time.IsPaused = !Time.IsPaused;
    }

    [Fact]
    public void What_is_pausable_stands_still_from_the_moment_the_game_is_paused()
    {
        foreach (string name in new[] { "before", "pauser", "after" })
            if (name == "pauser") new Node(name).Add<Pauser>();
            else new Node(name).Add<Racer>();
        game.Frame();
        Diary.Take();
        Time.IsPaused = false;
        game.Frame();
        Assert.Equal("before.races before.late pauser.late after.late", Diary.Take());
        game.Frame();
        Assert.Equal("after.races before.late pauser.late after.late", Diary.Take());
    }

    sealed class Shy : Diary
    {
        protected override void OnCreated()
        {
            base.OnCreated();
            Node.Active = false;
        }
    }

    sealed class Broken : Diary
    {
        protected override void OnFrame() => throw new InvalidOperationException("on purpose");
    }

    [Fact]
    public void A_creation_hook_may_switch_its_node_off_and_an_error_stops_one_hook_only()
    {
        new Node("shy").Add<Shy>();
        Assert.Equal("shy.created", Diary.Take());
        new Node("broken").Add<Broken>();
        new Node("well").Add<Diary>();
        Diary.Take();
        game.Frame();
        Assert.Equal("broken.first well.first well.frame broken.late well.late", Diary.Take());
        Assert.Contains("on purpose", Assert.Single(game.Errors));
    }

    sealed class Killer : Diary
    {
        public Node? Victim;
        protected override void OnFrame() => EngineObject.Destroy(Victim);
        protected override void OnLateFrame() => Note(Victim != null && Node.Named("victim") != null ? "finds" : "misses");
    }

    [Fact]
    public void A_doomed_object_is_silent_but_found_until_the_end_of_the_frame()
    {
        new Node("killer").Add<Killer>().Victim = new Node("victim");
        var victim = Node.Named("victim")!;
        victim.Add<Diary>();
        new Node("saved", victim).Add<Diary>();
        new Node("late", victim) { Active = false }.Add<Diary>();
        Diary.Take();
        victim.Children[0].Get<Diary>()!.Run(Move(victim.Children[0]));
        game.Frame();
        Assert.Equal("killer.first victim.first saved.first killer.finds victim.disabled saved.disabled victim.destroyed saved.destroyed", Diary.Take());
        Assert.True(victim is not { Exists: true });
        Assert.Null(victim.IfExists());

        static System.Collections.IEnumerator Move(Node it) { yield return null; it.SetParent(null); }
    }

    [Fact]
    public void Whoever_goes_on_with_a_destroyed_object_is_heard()
    {
        var node = new Node("gone");
        var diary = node.Add<Diary>();
        EngineObject.DestroyNow(node);
        Assert.Empty(game.Errors);
        Action[] uses = [() => node.Active = false, () => node.SetParent(null), () => node.Add<Diary>(), () => diary.Enabled = false];
        foreach (var use in uses)
        {
            int before = game.Errors.Count;
            use();
            Assert.Equal(before + 1, game.Errors.Count);
        }
    }

    [Fact]
    public void A_child_that_is_moved_away_in_time_lives_on()
    {
        var top = new Node("top");
        var child = new Node("child", top);
        child.Add<Diary>();
        EngineObject.Destroy(top);
        child.SetParent(null);
        game.Frame(2);
        Assert.Equal("child.created child.enabled child.first child.frame child.late child.frame child.late", Diary.Take());
        Assert.True(top is not { Exists: true } && child is { Exists: true });
    }

    sealed class Asker : Component
    {
        public static Node? Found;
        protected override void OnDestroyed() => Found = Node.Named("manager") ?? new Node("manager");
    }

    [Fact]
    public void A_dying_neighbour_finds_no_dying_manager_and_makes_it_anew()
    {
        var asker = new Node("asker");
        asker.Add<Asker>();
        var manager = new Node("manager");
        EngineObject.Destroy(asker);
        EngineObject.Destroy(manager);
        game.Frame();
        Assert.NotSame(manager, Asker.Found);
        Assert.True(Asker.Found is { Exists: true } && Node.Named("manager") == Asker.Found);
    }

    [Order(-5)] sealed class Early : Diary;
    [Needs(typeof(Early))] sealed class Needy : Diary;

    [Fact]
    public void Companions_come_first_and_order_decides_frames()
    {
        var node = new Node("n");
        node.Add<Diary>().Label = "plain";
        Diary.Take();
        node.Add<Needy>().Label = "needy";
        Assert.Equal("n.created n.enabled n.created n.enabled", Diary.Take());
        node.Get<Early>()!.Label = "early";
        game.Frame();
        Assert.Equal("plain.first early.first needy.first early.frame plain.frame needy.frame early.late plain.late needy.late", Diary.Take());
    }

    sealed class Quitter : Diary
    {
        protected override void OnQuitting() => Note("quitting");
        protected override void OnDestroyed() { base.OnDestroyed(); new Node("ghost").Add<Diary>(); }
    }

    [Fact]
    public void Quitting_tells_everybody_and_drops_what_dying_hooks_make()
    {
        new Node("q").Add<Quitter>();
        game.Frame();
        Diary.Take();
        Host.Quit();
        game.Frame(3);
        Assert.Equal("q.quitting q.disabled q.destroyed", Diary.Take());
    }

    sealed class Leaver : Component
    {
        protected override void OnFrame() => Host.Quit();
    }

    [Fact]
    public void Who_quits_in_the_middle_of_a_frame_can_think_again_until_the_next()
    {
        var leaver = new Node("q").Add<Leaver>();
        game.Frame();
        Frame.Close(false);
        leaver.Enabled = false;
        game.Frame();
        Assert.False(Frame.IsOver);
    }

    sealed class Waker : Diary
    {
        public Node Other = null!;
        protected override void OnDisabled()
        {
            base.OnDisabled();
            Other.Active = false;
            Other.Active = true;
        }
    }

    [Fact]
    public void Whom_a_dying_neighbour_wakes_rests_again_before_the_end()
    {
        var top = new Node("top");
        var first = new Node("first", top);
        first.Add<Diary>();
        new Node("last", top).Add<Waker>().Other = first;
        Diary.Take();
        EngineObject.DestroyNow(top);
        Assert.Equal("first.disabled last.disabled first.enabled first.disabled first.destroyed last.destroyed", Diary.Take());
    }

    sealed class Listener : Diary
    {
        protected override void OnFocused(bool on) => Note("focus" + on);
        protected override void OnSuspended(bool on) => Note("suspend" + on);
    }

    [Fact]
    public void Without_focus_the_world_stands_still()
    {
        new Node("l").Add<Listener>();
        Frame.Focus(true);
        game.Frame();
        Diary.Take();
        Frame.Focus(false);
        Frame.Suspend(true);
        float now = Time.Now;
        game.Frame(5);
        Assert.Equal("l.focusFalse l.suspendTrue", Diary.Take());
        Assert.Equal(now, Time.Now);
        Frame.Suspend(false);
        Frame.Focus(true);
        game.Frame(2);
        Assert.StartsWith("l.suspendFalse l.focusTrue l.frame", Diary.Take());
    }
}

static class NodeCounting
{
    public static int ChildCount(this Node node) => node.Children.Length;
}
