using System.Collections;

namespace Engine;

public abstract class Component : EngineObject
{
    public Node Node { get; } = null!;
    internal long LiveSince { get; }                                                      // grows with each component that becomes live
    internal virtual void WentLive() { }                                                  // for this layer: before OnEnabled, to join a LiveList
    internal virtual void WentStill() { }                                                 // before OnDisabled, to leave it
    public bool Enabled { get; set; }
    public bool IsLive { get; }                                                           // enabled, and its node active in the tree
    public Routine Run(IEnumerator steps) => default!;
    public void StopRoutines() { }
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
}

[AttributeUsage(AttributeTargets.Class)]
public sealed class NeedsAttribute : Attribute
{
    public NeedsAttribute(params Type[] companions) { }
}

[AttributeUsage(AttributeTargets.Class)]
public sealed class OrderAttribute : Attribute
{
    public OrderAttribute(int order) { }
}
