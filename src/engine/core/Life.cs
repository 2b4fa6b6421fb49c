namespace Engine;

/// <summary>Runs the hooks when objects come to life, go to rest and end.</summary>
internal static class Life
{
    static long lastStamp;
    static readonly Stack<List<Component>> spare = new();
    static List<EngineObject> doomed = [], leaving = [];
    static List<Component> newcomers = [], starting = [];

    static Life() => Statics.OnReset(() =>
    {
        doomed.Clear();
        newcomers.Clear();
        starting.Clear();
        IsClosing = false;
    });

    public static bool IsEnding => ending > 0 || IsClosing;                               // somebody's last hooks run
    static int ending;

    public static bool IsClosing;                                                         // the program ends: nothing new comes to life

    static List<Component> Borrow() => spare.TryPop(out var list) ? list : [];
    static void GiveBack(List<Component> list)
    {
        list.Clear();
        spare.Push(list);
    }

    /// <summary>All creation hooks below the nodes, then all enable hooks; parents first.</summary>
    public static void Awaken(ReadOnlySpan<Node> tops)
    {
        var all = Borrow();
        foreach (var top in tops)
            if (top.ActiveInTree) Gather(top, all, onlyActive: true);
        for (int i = 0; i < all.Count; i++) Create(all[i]);
        for (int i = 0; i < all.Count; i++)
            if (all[i].IsCreated && CanLive(all[i])) Raise(all[i]);
        GiveBack(all);
    }

    public static void Awaken(Node top) => Awaken([top]);

    /// <summary>The hooks of one component that was just added to a living node.</summary>
    public static void Awaken(Component it)
    {
        if (!it.Node.IsPlayed || !it.Node.ActiveInTree) return;
        Create(it);
        if (CanLive(it)) Raise(it);
    }

    static void Create(Component it)
    {
        if (it.IsCreated || it.IsGone || !it.Node.IsPlayed || !it.Node.ActiveInTree) return;
        it.IsCreated = true;
        it.Tell(Component.Notice.Created);
    }

    static bool CanLive(Component it) => it.Enabled && !it.IsGone && it.Node.IsPlayed && it.Node.ActiveInTree;

    public static void Raise(Component it)
    {
        if (it.IsUp) return;
        it.IsUp = true;
        it.LiveSince = ++lastStamp;
        it.Traits.Frame?.Add(it);
        it.Traits.Late?.Add(it);
        if (it.Traits.HasNotices) Kind.Noticed.Add(it);
        if (!it.IsStarted && !it.IsAwaited)
        {
            it.IsAwaited = true;
            newcomers.Add(it);
        }
        it.WentLive();
        it.Tell(Component.Notice.Enabled);
    }

    public static void Lower(Component it)
    {
        if (!it.IsUp) return;
        it.IsUp = false;
        it.Traits.Frame?.Remove(it);
        it.Traits.Late?.Remove(it);
        if (it.Traits.HasNotices) Kind.Noticed.Remove(it);
        it.WentStill();
        it.Tell(Component.Notice.Disabled);
    }

    /// <summary>A node below which everything was active is so no more.</summary>
    public static void Rest(Node top)
    {
        var all = Borrow();
        Gather(top, all, onlyActive: false);
        for (int i = 0; i < all.Count; i++)
        {
            all[i].StopRoutines();
            Lower(all[i]);
        }
        GiveBack(all);
    }

    static void Gather(Node node, List<Component> into, bool onlyActive)
    {
        foreach (var component in node.ComponentList) into.Add(component);
        foreach (var child in node.ChildList)
            if (!onlyActive || child.Active) Gather(child, into, onlyActive);
    }

    /// <summary>The step FirstFrame. What these hooks bring to life joins the same pass.</summary>
    public static void StartNewcomers()
    {
        while (newcomers.Count > 0)
        {
            (starting, newcomers) = (newcomers, starting);
            SortByAge(starting);
            for (int i = 0; i < starting.Count; i++)
            {
                var it = starting[i];
                it.IsAwaited = false;
                if (!it.IsUp || it.IsHushed || it.IsStarted) continue;
                it.IsStarted = true;
                if (!it.Traits.HasFirstFrame) continue;
                try { it.CallFirstFrame(); }
                catch (Exception error) { Log.Error(error); }
            }
            starting.Clear();
        }
    }

    // Nearly sorted already, so the plainest way is the quickest.
    static void SortByAge(List<Component> list)
    {
        for (int i = 1; i < list.Count; i++)
        {
            var it = list[i];
            int at = i;
            for (; at > 0 && list[at - 1].Id > it.Id; at--) list[at] = list[at - 1];
            list[at] = it;
        }
    }

    public static void CallFrames() => Call(Kind.Frames, isLate: false);
    public static void CallLateFrames() => Call(Kind.Lates, isLate: true);

    static void Call(LiveList<Component>[] lists, bool isLate)
    {
        foreach (var list in lists)
        {
            int count = list.Count;
            for (int i = 0; i < count; i++)
            {
                try
                {
                    for (; i < count; i++)
                    {
                        if (list[i] is not { IsStarted: true, IsHushed: false } it) continue;
                        if (Time.IsPaused && (isLate ? it.Traits.IsLatePausable : it.Traits.IsFramePausable)) continue;
                        if (isLate) it.CallLateFrame();
                        else it.CallFrame();
                    }
                }
                catch (Exception error) { Log.Error(error); }
            }
        }
    }

    public static void TellAll(Component.Notice notice)
    {
        var list = Kind.Noticed;
        int count = list.Count;
        for (int i = 0; i < count; i++)
            if (list[i] is { IsHushed: false } it) it.Tell(notice);
    }

    public static void Doom(EngineObject it)
    {
        if (it.IsDoomed) return;
        Hush(it);
        doomed.Add(it);
    }

    static void Hush(EngineObject it)
    {
        it.IsDoomed = true;
        if (it is Node node) node.Hush(true);
        else ((Component)it).IsHushed = true;
    }

    /// <summary>The step Destruction. Look-ups stop finding all of them before the first hook runs; hooks may doom others.</summary>
    public static void CarryOut()
    {
        while (doomed.Count > 0)
        {
            (leaving, doomed) = (doomed, leaving);
            ending++;
            foreach (var it in leaving) Detach(it);
            foreach (var it in leaving) Finish(it);
            ending--;
            leaving.Clear();
        }
    }

    public static void End(EngineObject it)
    {
        Hush(it);
        ending++;
        Detach(it);
        Finish(it);
        ending--;
    }

    const int Large = 30;                                                                 // components
    static readonly List<WeakReference<Node>> ruins = [];                                 // destroyed trees that somebody may still hold a piece of

    internal static void ClearRuins()
    {
        foreach (var ruin in ruins)
            if (ruin.TryGetTarget(out var top)) top.FallApart();
        ruins.Clear();
    }

    static void Detach(EngineObject it)
    {
        if (it.IsGone) return;
        if (it is Node node) node.Unhang();
        else ((Component)it).Node.Drop((Component)it);
    }

    static void Finish(EngineObject it)
    {
        if (it.IsGone) return;
        var all = Borrow();
        if (it is Node top)
        {
            bool isLarge = false;
            for (int round = 0; round < 8; round++)                                       // again for what the hooks added to the dying tree
            {
                all.Clear();
                Gather(top, all, onlyActive: false);
                all.RemoveAll(static component => component.IsGone);
                if (all.Count == 0) break;
                isLarge |= all.Count > Large;
                Finish(top, all);
            }
            top.Bury();
            if (isLarge) ruins.Add(new(top));
        }
        else
        {
            all.Add((Component)it);
            Finish(((Component)it).Node, all);
        }
        GiveBack(all);
    }

    // What a hook moves out of the tree lives on.
    static void Finish(Node top, List<Component> all)
    {
        for (int i = 0; i < all.Count; i++)
        {
            if (!all[i].Node.IsBelow(top)) continue;
            all[i].StopRoutines();
            Lower(all[i]);
        }
        for (int i = 0; i < all.Count; i++)
        {
            if (all[i].IsGone || !all[i].Node.IsBelow(top)) continue;
            Lower(all[i]);                                                                // a neighbour's last hook may have woken it again
            if (all[i].IsCreated) all[i].Tell(Component.Notice.Destroyed);
            all[i].Bury();
        }
    }
}
