using System.Collections;

namespace Engine;

/// <summary>A behavior or other part of a node. Override the hooks that are needed; only those are called.</summary>
public abstract class Component : EngineObject
{
    [ThreadStatic] internal static Node? PendingNode;                                     // the node whose component is being constructed

    internal readonly ComponentInfo Info;
    // OnCreated has run; enabled now; OnFirstFrame is done; queued for it
    internal bool IsCreated, IsActivated, IsStarted, IsStartPending;
    internal bool IsDestroyQueuedInTree;                                                    // it or a node above is to be destroyed: no more calls
    internal List<Coroutine>? Coroutines;
    bool isEnabled = true;

    protected Component()
    {
        Node = PendingNode!;
        PendingNode = null;
        Info = ComponentInfo.Of(GetType());
    }

    public Node Node { get; }
    public override string Name
    {
        get => Node is null ? "" : Node.Name;
        set { if (Node is not null) Node.Name = value; }
    }

    public bool Enabled
    {
        get => isEnabled;
        set
        {
            MustExist();
            if (isEnabled == value) return;
            isEnabled = value;
            if (!value) Lifecycle.Disable(this);
            else if (IsCreated && !IsDestroyed && Node.IsInLiveScene && Node.ActiveInTree) Lifecycle.Enable(this);
        }
    }

    public bool IsLive => isEnabled && !IsDestroyed && Node.ActiveInTree;                 // enabled, and its node active in the tree

    internal long LiveSince { get; set; }                                                 // grows with each component that becomes live
    internal virtual void Activate() { }                                                  // for the engine: before OnEnabled, to join a LiveList
    internal virtual void Deactivate() { }                                                // before OnDisabled, to leave it
    internal virtual void CopyFrom(Component source, Func<object, object> counterpart) { }   // for the engine: what [Stored] cannot express

    /// <summary>Runs up to the first wait before it returns.</summary>
    public Coroutine Run(IEnumerator steps) => Coroutine.Start(this, steps);

    public void StopCoroutines()
    {
        while (Coroutines is { Count: > 0 }) Coroutines[^1].Stop();
    }

    /// <summary>Called in advance, for things that may appear soon. Assets loaded here will be ready by then.</summary>
    protected virtual void Preload() { }

    /// <summary>Preloads what this node and all below it need.</summary>
    protected internal static void Preload(Node? node)
    {
        if (node is null) return;
        foreach (var component in node.ComponentList) component.Preload();
        foreach (var child in node.ChildList) Preload(child);
    }

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnFirstFrame() { }
    protected virtual void OnFrame() { }
    protected virtual void OnLateFrame() { }
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }
    protected virtual void OnSuspended(bool on) { }                                       // minimized, restored
    protected virtual void OnFocused(bool on) { }
    protected virtual void OnQuitting() { }
    protected virtual void OnContact(Collider mine, Collider other) { }
    protected virtual void OnContactEnd(Collider mine, Collider other) { }

    internal void CallFirstFrame() => OnFirstFrame();
    internal void CallFrame() => OnFrame();
    internal void CallLateFrame() => OnLateFrame();

    internal enum LifecycleEvent { Created, Enabled, Disabled, Destroyed, Suspended, Restored, Focused, Unfocused, Quitting }

    /// <summary>An exception ends only that hook.</summary>
    internal void Notify(LifecycleEvent lifecycleEvent)
    {
        try
        {
            switch (lifecycleEvent)
            {
                case LifecycleEvent.Created: OnCreated(); break;
                case LifecycleEvent.Enabled: OnEnabled(); break;
                case LifecycleEvent.Disabled: OnDisabled(); break;
                case LifecycleEvent.Destroyed: OnDestroyed(); break;
                case LifecycleEvent.Suspended: OnSuspended(true); break;
                case LifecycleEvent.Restored: OnSuspended(false); break;
                case LifecycleEvent.Focused: OnFocused(true); break;
                case LifecycleEvent.Unfocused: OnFocused(false); break;
                case LifecycleEvent.Quitting: OnQuitting(); break;
            }
        }
        catch (Exception error) { Log.Error(error); }
    }

    internal void NotifyContact(Collider mine, Collider other, bool isEnd)
    {
        try
        {
            if (isEnd) OnContactEnd(mine, other);
            else OnContact(mine, other);
        }
        catch (Exception error) { Log.Error(error); }
    }

    internal void MarkDestroyed() => IsDestroyed = true;
}

/// <summary>Components that are added first if the node lacks them.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class RequiresAttribute(params Type[] types) : Attribute
{
    internal Type[] Types => types;
}

/// <summary>On OnFrame or OnLateFrame: the method and its overrides are not called while the game is paused.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class PausableAttribute : Attribute;

/// <summary>Order among the frame hooks: 0 by default, lower ones first.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OrderAttribute(int order) : Attribute
{
    internal int Order => order;
}
