namespace Velmora.Tests.Engine;

// When hooks run: rules that all higher layers rely on.
public sealed class LifecycleTests : IDisposable
{
    readonly Headless game = Headless.Start();

    public LifecycleTests() => LifecycleLog.Lines.Clear();
    public void Dispose() => game.Dispose();

    [Fact]
    public void Adding_runs_the_first_hooks_at_once_and_the_frame_hooks_from_the_next_frame()
    {
        var node = new Node("a");
        node.Add<LifecycleLog>();
        Assert.Equal("a.created a.enabled", LifecycleLog.Take());
        game.Frame();
        Assert.Equal("a.first a.frame a.late", LifecycleLog.Take());
    }

    sealed class Maker : LifecycleLog
    {
        protected override void OnFrame()
        {
            base.OnFrame();
            if (Node.ChildCount() == 0) new Node("child", Node).Add<LifecycleLog>();
        }
    }

    [Fact]
    public void Nodes_created_during_a_frame_run_from_the_next_one_on()
    {
        new Node("a").Add<Maker>();
        game.Frame();
        Assert.Equal("a.created a.enabled a.first a.frame child.created child.enabled a.late", LifecycleLog.Take());
        game.Frame();
        Assert.Equal("child.first a.frame child.frame a.late child.late", LifecycleLog.Take());
    }

    [Fact]
    public void A_tree_is_created_as_a_whole_before_anything_is_enabled()
    {
        var top = new Node("top") { Active = false };
        top.Add<LifecycleLog>();
        new Node("child", top).Add<LifecycleLog>();
        new Node("off", top) { Active = false }.Add<LifecycleLog>();
        Assert.Equal("", LifecycleLog.Take());
        top.Active = true;
        Assert.Equal("top.created child.created top.enabled child.enabled", LifecycleLog.Take());
        var copy = EngineObject.Copy(top);
        Assert.Equal("top(Clone)", copy.Name);
        Assert.Equal("top(Clone).created child.created top(Clone).enabled child.enabled", LifecycleLog.Take());
    }

    [Fact]
    public void A_disabled_component_is_created_and_waits_for_the_rest()
    {
        var top = new Node("a") { Active = false };
        top.Add<LifecycleLog>().Enabled = false;
        top.Active = true;
        game.Frame();
        Assert.Equal("a.created", LifecycleLog.Take());
        top.Get<LifecycleLog>()!.Enabled = true;
        game.Frame();
        Assert.Equal("a.enabled a.first a.frame a.late", LifecycleLog.Take());
    }

    class Mover : LifecycleLog
    {
        [Pausable] protected override void OnFrame() => Note("moves");
    }

    sealed class Racer : Mover
    {
        protected override void OnFrame() => Note("races");
    }

    sealed class Pauser : LifecycleLog
    {
        protected override void OnFrame() => Time.IsPaused = !Time.IsPaused;
    }

    [Fact]
    public void Pausable_components_stop_as_soon_as_the_game_is_paused()
    {
        foreach (string name in new[] { "before", "pauser", "after" })
            if (name == "pauser") new Node(name).Add<Pauser>();
            else new Node(name).Add<Racer>();
        game.Frame();
        LifecycleLog.Take();
        Time.IsPaused = false;
        game.Frame();
        Assert.Equal("before.races before.late pauser.late after.late", LifecycleLog.Take());
        game.Frame();
        Assert.Equal("after.races before.late pauser.late after.late", LifecycleLog.Take());
    }

    sealed class Shy : LifecycleLog
    {
        protected override void OnCreated()
        {
            base.OnCreated();
            Node.Active = false;
        }
    }

    sealed class Broken : LifecycleLog
    {
        protected override void OnFrame() => throw new InvalidOperationException("on purpose");
    }

    [Fact]
    public void A_creation_hook_may_switch_its_node_off_and_an_error_stops_one_hook_only()
    {
        new Node("shy").Add<Shy>();
        Assert.Equal("shy.created", LifecycleLog.Take());
        new Node("broken").Add<Broken>();
        new Node("well").Add<LifecycleLog>();
        LifecycleLog.Take();
        game.Frame();
        Assert.Equal("broken.first well.first well.frame broken.late well.late", LifecycleLog.Take());
        Assert.Contains("on purpose", Assert.Single(game.Errors));
    }

    sealed class Killer : LifecycleLog
    {
        public Node? Victim;
        protected override void OnFrame() => EngineObject.Destroy(Victim);
        protected override void OnLateFrame() => Note(Victim != null && Node.FindByName("victim") != null ? "finds" : "misses");
    }

    [Fact]
    public void A_destroyed_object_can_be_found_until_the_end_of_the_frame()
    {
        new Node("killer").Add<Killer>().Victim = new Node("victim");
        var victim = Node.FindByName("victim")!;
        victim.Add<LifecycleLog>();
        new Node("saved", victim).Add<LifecycleLog>();
        new Node("late", victim) { Active = false }.Add<LifecycleLog>();
        LifecycleLog.Take();
        victim.Children[0].Get<LifecycleLog>()!.Run(Move(victim.Children[0]));
        game.Frame();
        Assert.Equal("killer.first victim.first saved.first killer.finds victim.disabled saved.disabled victim.destroyed saved.destroyed", LifecycleLog.Take());
        Assert.True(victim is not { Exists: true });
        Assert.Null(victim.IfExists());

        static System.Collections.IEnumerator Move(Node it) { yield return null; it.SetParent(null); }
    }

    [Fact]
    public void Using_a_destroyed_object_is_logged_as_an_error()
    {
        var node = new Node("gone");
        var log = node.Add<LifecycleLog>();
        EngineObject.DestroyNow(node);
        Assert.Empty(game.Errors);
        Action[] uses = [() => node.Active = false, () => node.SetParent(null), () => node.Add<LifecycleLog>(), () => log.Enabled = false];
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
        child.Add<LifecycleLog>();
        EngineObject.Destroy(top);
        child.SetParent(null);
        game.Frame(2);
        Assert.Equal("child.created child.enabled child.first child.frame child.late child.frame child.late", LifecycleLog.Take());
        Assert.True(top is not { Exists: true } && child is { Exists: true });
    }

    sealed class Asker : Component
    {
        public static Node? Found;
        protected override void OnDestroyed() => Found = Node.FindByName("manager") ?? new Node("manager");
    }

    [Fact]
    public void A_destroyed_node_that_needs_its_destroyed_manager_gets_a_new_one()
    {
        var asker = new Node("asker");
        asker.Add<Asker>();
        var manager = new Node("manager");
        EngineObject.Destroy(asker);
        EngineObject.Destroy(manager);
        game.Frame();
        Assert.NotSame(manager, Asker.Found);
        Assert.True(Asker.Found is { Exists: true } && Node.FindByName("manager") == Asker.Found);
    }

    [Order(-5)] sealed class Early : LifecycleLog;
    [Requires(typeof(Early))] sealed class Needy : LifecycleLog;

    [Fact]
    public void Required_components_come_first_and_order_sorts_the_frame_hooks()
    {
        var node = new Node("n");
        node.Add<LifecycleLog>().Label = "plain";
        LifecycleLog.Take();
        node.Add<Needy>().Label = "needy";
        Assert.Equal("n.created n.enabled n.created n.enabled", LifecycleLog.Take());
        node.Get<Early>()!.Label = "early";
        game.Frame();
        Assert.Equal("plain.first early.first needy.first early.frame plain.frame needy.frame early.late plain.late needy.late", LifecycleLog.Take());
    }

    sealed class Quitter : LifecycleLog
    {
        protected override void OnQuitting() => Note("quitting");
        protected override void OnDestroyed() { base.OnDestroyed(); new Node("ghost").Add<LifecycleLog>(); }
    }

    [Fact]
    public void Quitting_notifies_components_and_drops_nodes_that_their_last_hooks_create()
    {
        new Node("q").Add<Quitter>();
        game.Frame();
        LifecycleLog.Take();
        Host.Quit();
        game.Frame(3);
        Assert.Equal("q.quitting q.disabled q.destroyed", LifecycleLog.Take());
    }

    sealed class Leaver : Component
    {
        protected override void OnFrame() => Host.Quit();
    }

    [Fact]
    public void A_request_to_quit_can_be_withdrawn_until_the_next_frame()
    {
        var leaver = new Node("q").Add<Leaver>();
        game.Frame();
        Frame.RequestClose(false);
        leaver.Enabled = false;
        game.Frame();
        Assert.False(Frame.IsOver);
    }

    sealed class Waker : LifecycleLog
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
    public void A_node_activated_by_a_destroyed_sibling_is_disabled_before_it_is_destroyed()
    {
        var top = new Node("top");
        var first = new Node("first", top);
        first.Add<LifecycleLog>();
        new Node("last", top).Add<Waker>().Other = first;
        LifecycleLog.Take();
        EngineObject.DestroyNow(top);
        Assert.Equal("first.disabled last.disabled first.enabled first.disabled first.destroyed last.destroyed", LifecycleLog.Take());
    }

    sealed class Listener : LifecycleLog
    {
        protected override void OnFocused(bool on) => Note("focus" + on);
        protected override void OnSuspended(bool on) => Note("suspend" + on);
    }

    [Fact]
    public void Without_focus_the_world_stands_still()
    {
        new Node("l").Add<Listener>();
        Frame.SetFocus(true);
        game.Frame();
        LifecycleLog.Take();
        Frame.SetFocus(false);
        Frame.SetSuspended(true);
        float now = Time.Now;
        game.Frame(5);
        Assert.Equal("l.focusFalse l.suspendTrue", LifecycleLog.Take());
        Assert.Equal(now, Time.Now);
        Frame.SetSuspended(false);
        Frame.SetFocus(true);
        game.Frame(2);
        Assert.StartsWith("l.suspendFalse l.focusTrue l.frame", LifecycleLog.Take());
    }
}

static class NodeCounting
{
    public static int ChildCount(this Node node) => node.Children.Length;
}
