namespace Engine;

public abstract class EngineObject
{
    public string Name { get; set; } = "";                                                // a component answers its node's
    public int Id { get; }                                                                // above 0, never reused in a run
    public bool Exists { get; }                                                           // false once destruction was carried out
    public static bool operator ==(EngineObject? a, EngineObject? b) => ReferenceEquals(a, b);  // a destroyed object equals null
    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);
    public override bool Equals(object? obj) => ReferenceEquals(this, obj);
    public override int GetHashCode() => Id;
    public static void Destroy(EngineObject? it) { }                                      // at the end of the frame; meshes, materials and textures at once
    public static void DestroyNow(EngineObject? it) { }                                   // with all hooks, inside the call
    internal virtual void Released() { }                                                  // for assets: destroyed, give back what the GPU holds
    internal virtual EngineObject? Duplicate() => null;                                   // for assets: an independent copy
    public static T Copy<T>(T source, Node? parent = null) where T : EngineObject => default!;  // a new object with the stored values
}

// null when destroyed
public static class Existence
{
    public static T? Alive<T>(this T? it) where T : class => default!;
}
