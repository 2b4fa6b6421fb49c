using System.Collections;

namespace Engine;

/// <summary>A behaviour or a part of a node. Override the hooks that are needed; only those are called.</summary>
public abstract class Component : EngineObject
{
    [ThreadStatic] internal static Node? Bearer;                                          // whose component is being made

    internal readonly Kind Traits;
    // hooks that ran: created, enabled, first frame; waiting for the latter
    internal bool IsCreated, IsUp, IsStarted, IsAwaited;
    internal bool IsHushed;                                                                 // it or a node above is doomed: no more calls
    internal List<Routine>? Routines;
    bool isEnabled = true;

    protected Component()
    {
        Node = Bearer!;
        Bearer = null;
        Traits = Kind.Of(GetType());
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
            if (!value) Life.Lower(this);
            else if (IsCreated && !IsGone && Node.IsPlayed && Node.ActiveInTree) Life.Raise(this);
        }
    }

    public bool IsLive => isEnabled && !IsGone && Node.ActiveInTree;                      // enabled, and its node active in the tree

    internal long LiveSince { get; set; }                                                 // grows with each component that becomes live
    internal virtual void WentLive() { }                                                  // for this layer: before OnEnabled, to join a LiveList
    internal virtual void WentStill() { }                                                 // before OnDisabled, to leave it
    internal virtual void CopyFrom(Component source, Func<object, object> counterpart) { }   // for this layer: what [Stored] cannot say

    /// <summary>Runs up to the first wait before it returns.</summary>
    public Routine Run(IEnumerator steps) => Routine.Start(this, steps);

    public void StopRoutines()
    {
        while (Routines is { Count: > 0 }) Routines[^1].Stop();
    }

    /// <summary>Its screen may come soon, and was built for a look at what it needs. What is loaded now is ready then.</summary>
    protected virtual void Foresee() { }

    /// <summary>What this thing needs, too.</summary>
    protected internal static void Foresee(Node? thing)
    {
        if (thing is null) return;
        foreach (var part in thing.ComponentList) part.Foresee();
        foreach (var child in thing.ChildList) Foresee(child);
    }

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnFirstFrame() { }
    protected virtual void OnFrame() { }
    protected virtual void OnLateFrame() { }
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }
    protected virtual void OnSuspended(bool on) { }                                       // minimised, restored
    protected virtual void OnFocused(bool on) { }
    protected virtual void OnQuitting() { }
    protected virtual void OnContact(Collider mine, Collider other) { }
    protected virtual void OnContactEnd(Collider mine, Collider other) { }

    internal void CallFirstFrame() => OnFirstFrame();
    internal void CallFrame() => OnFrame();
    internal void CallLateFrame() => OnLateFrame();

    internal enum Notice { Created, Enabled, Disabled, Destroyed, Suspended, Restored, Focused, Unfocused, Quitting }

    /// <summary>An error stops that hook only.</summary>
    internal void Tell(Notice notice)
    {
        try
        {
            switch (notice)
            {
                case Notice.Created: OnCreated(); break;
                case Notice.Enabled: OnEnabled(); break;
                case Notice.Disabled: OnDisabled(); break;
                case Notice.Destroyed: OnDestroyed(); break;
                case Notice.Suspended: OnSuspended(true); break;
                case Notice.Restored: OnSuspended(false); break;
                case Notice.Focused: OnFocused(true); break;
                case Notice.Unfocused: OnFocused(false); break;
                case Notice.Quitting: OnQuitting(); break;
            }
        }
        catch (Exception error) { Log.Error(error); }
    }

    internal void TellContact(Collider mine, Collider other, bool isEnd)
    {
        try
        {
            if (isEnd) OnContactEnd(mine, other);
            else OnContact(mine, other);
        }
        catch (Exception error) { Log.Error(error); }
    }

    internal void Bury() => IsGone = true;
}

/// <summary>Companions that are attached first when they are missing.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class NeedsAttribute(params Type[] companions) : Attribute
{
    internal Type[] Companions => companions;
}

/// <summary>On OnFrame or OnLateFrame, and for all that override it: not called while the game is paused.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class PausableAttribute : Attribute;

/// <summary>Place among the frame hooks: 0 unless given, lower ones first.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OrderAttribute(int order) : Attribute
{
    internal int Order => order;
}
