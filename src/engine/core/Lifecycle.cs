namespace Engine;

/// <summary>Runs the hooks when objects are activated, deactivated and destroyed.</summary>
internal static class Lifecycle
{
    static long lastStamp;
    static readonly Stack<List<Component>> pool = new();
    static List<EngineObject> destroyQueue = [], destroying = [];
    static List<Component> startQueue = [], starting = [];

    static Lifecycle() => Statics.OnReset(() =>
    {
        destroyQueue.Clear();
        startQueue.Clear();
        starting.Clear();
        IsShuttingDown = false;
    });

    public static bool IsDestroying => destroyDepth > 0 || IsShuttingDown;                // hooks of objects being destroyed are running
    static int destroyDepth;

    public static bool IsShuttingDown;                                                    // the program is ending: nothing new is activated

    static List<Component> Rent() => pool.TryPop(out var list) ? list : [];
    static void Return(List<Component> list)
    {
        list.Clear();
        pool.Push(list);
    }

    /// <summary>Runs all OnCreated hooks below the nodes, then all OnEnabled hooks; parents first.</summary>
    public static void Activate(ReadOnlySpan<Node> tops)
    {
        var all = Rent();
        foreach (var top in tops)
            if (top.ActiveInTree) Gather(top, all, onlyActive: true);
        for (int i = 0; i < all.Count; i++) Create(all[i]);
        for (int i = 0; i < all.Count; i++)
            if (all[i].IsCreated && CanEnable(all[i])) Enable(all[i]);
        Return(all);
    }

    public static void Activate(Node top) => Activate([top]);

    /// <summary>Runs the hooks of a component that was just added to a live node.</summary>
    public static void Activate(Component it)
    {
        if (!it.Node.IsInLiveScene || !it.Node.ActiveInTree) return;
        Create(it);
        if (CanEnable(it)) Enable(it);
    }

    static void Create(Component it)
    {
        if (it.IsCreated || it.IsDestroyed || !it.Node.IsInLiveScene || !it.Node.ActiveInTree) return;
        it.IsCreated = true;
        it.Notify(Component.LifecycleEvent.Created);
    }

    static bool CanEnable(Component it) => it.Enabled && !it.IsDestroyed && it.Node.IsInLiveScene && it.Node.ActiveInTree;

    public static void Enable(Component it)
    {
        if (it.IsActivated) return;
        it.IsActivated = true;
        it.LiveSince = ++lastStamp;
        it.Info.FrameList?.Add(it);
        it.Info.LateFrameList?.Add(it);
        if (it.Info.HasAppEvents) ComponentInfo.AppEventListeners.Add(it);
        if (!it.IsStarted && !it.IsStartPending)
        {
            it.IsStartPending = true;
            startQueue.Add(it);
        }
        it.Activate();
        it.Notify(Component.LifecycleEvent.Enabled);
    }

    public static void Disable(Component it)
    {
        if (!it.IsActivated) return;
        it.IsActivated = false;
        it.Info.FrameList?.Remove(it);
        it.Info.LateFrameList?.Remove(it);
        if (it.Info.HasAppEvents) ComponentInfo.AppEventListeners.Remove(it);
        it.Deactivate();
        it.Notify(Component.LifecycleEvent.Disabled);
    }

    /// <summary>For a node that is no longer active: disables everything below it.</summary>
    public static void Deactivate(Node top)
    {
        var all = Rent();
        Gather(top, all, onlyActive: false);
        for (int i = 0; i < all.Count; i++)
        {
            all[i].StopCoroutines();
            Disable(all[i]);
        }
        Return(all);
    }

    static void Gather(Node node, List<Component> into, bool onlyActive)
    {
        foreach (var component in node.ComponentList) into.Add(component);
        foreach (var child in node.ChildList)
            if (!onlyActive || child.Active) Gather(child, into, onlyActive);
    }

    /// <summary>Runs in the FirstFrame step. Components activated by these hooks join the same pass.</summary>
    public static void StartQueued()
    {
        while (startQueue.Count > 0)
        {
            (starting, startQueue) = (startQueue, starting);
            SortByAge(starting);
            for (int i = 0; i < starting.Count; i++)
            {
                var it = starting[i];
                it.IsStartPending = false;
                if (!it.IsActivated || it.IsDestroyQueuedInTree || it.IsStarted) continue;
                it.IsStarted = true;
                if (!it.Info.HasFirstFrame) continue;
                try { it.CallFirstFrame(); }
                catch (Exception error) { Log.Error(error); }
            }
            starting.Clear();
        }
    }

    // Insertion sort, because the list is nearly sorted already.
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

    public static void CallFrames() => Call(ComponentInfo.FrameLists, isLate: false);
    public static void CallLateFrames() => Call(ComponentInfo.LateFrameLists, isLate: true);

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
                        if (list[i] is not { IsStarted: true, IsDestroyQueuedInTree: false } it) continue;
                        if (Time.IsPaused && (isLate ? it.Info.IsLateFramePausable : it.Info.IsFramePausable)) continue;
                        if (isLate) it.CallLateFrame();
                        else it.CallFrame();
                    }
                }
                catch (Exception error) { Log.Error(error); }
            }
        }
    }

    public static void NotifyAppEvent(Component.LifecycleEvent lifecycleEvent)
    {
        var list = ComponentInfo.AppEventListeners;
        int count = list.Count;
        for (int i = 0; i < count; i++)
            if (list[i] is { IsDestroyQueuedInTree: false } it) it.Notify(lifecycleEvent);
    }

    public static void QueueDestroy(EngineObject it)
    {
        if (it.IsDestroyQueued) return;
        MarkDestroyQueued(it);
        destroyQueue.Add(it);
    }

    static void MarkDestroyQueued(EngineObject it)
    {
        it.IsDestroyQueued = true;
        if (it is Node node) node.UpdateDestroyQueued(true);
        else ((Component)it).IsDestroyQueuedInTree = true;
    }

    /// <summary>Runs in the Destruction step. All are removed from the tree before the first hook runs, so lookups find none of them. Hooks may queue others.</summary>
    public static void FlushDestroyQueue()
    {
        while (destroyQueue.Count > 0)
        {
            (destroying, destroyQueue) = (destroyQueue, destroying);
            destroyDepth++;
            foreach (var it in destroying) Detach(it);
            foreach (var it in destroying) DestroyComponents(it);
            destroyDepth--;
            destroying.Clear();
        }
    }

    public static void DestroyNow(EngineObject it)
    {
        MarkDestroyQueued(it);
        destroyDepth++;
        Detach(it);
        DestroyComponents(it);
        destroyDepth--;
    }

    const int LargeTreeSize = 30;                                                         // components
    static readonly List<WeakReference<Node>> destroyedTrees = [];                        // something may still hold a part of these

    internal static void ClearDestroyedTrees()
    {
        foreach (var destroyed in destroyedTrees)
            if (destroyed.TryGetTarget(out var top)) top.ClearReferences();
        destroyedTrees.Clear();
    }

    static void Detach(EngineObject it)
    {
        if (it.IsDestroyed) return;
        if (it is Node node) node.DetachFromParent();
        else ((Component)it).Node.RemoveComponent((Component)it);
    }

    static void DestroyComponents(EngineObject it)
    {
        if (it.IsDestroyed) return;
        var all = Rent();
        if (it is Node top)
        {
            bool isLarge = false;
            for (int round = 0; round < 8; round++)                                       // again for what hooks add to the tree meanwhile
            {
                all.Clear();
                Gather(top, all, onlyActive: false);
                all.RemoveAll(static component => component.IsDestroyed);
                if (all.Count == 0) break;
                isLarge |= all.Count > LargeTreeSize;
                DestroyComponents(top, all);
            }
            top.MarkDestroyed();
            if (isLarge) destroyedTrees.Add(new(top));
        }
        else
        {
            all.Add((Component)it);
            DestroyComponents(((Component)it).Node, all);
        }
        Return(all);
    }

    // What a hook moves out of the tree survives.
    static void DestroyComponents(Node top, List<Component> all)
    {
        for (int i = 0; i < all.Count; i++)
        {
            if (!all[i].Node.IsDescendantOf(top)) continue;
            all[i].StopCoroutines();
            Disable(all[i]);
        }
        for (int i = 0; i < all.Count; i++)
        {
            if (all[i].IsDestroyed || !all[i].Node.IsDescendantOf(top)) continue;
            Disable(all[i]);                                                              // another component's last hook may have enabled it again
            if (all[i].IsCreated) all[i].Notify(Component.LifecycleEvent.Destroyed);
            all[i].MarkDestroyed();
        }
    }
}
