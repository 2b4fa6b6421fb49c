using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Base of everything that can be destroyed: nodes, components, assets. Check Exists on references to what others may destroy.</summary>
public abstract class EngineObject
{
    static int lastId;
    string name = "";

    public virtual string Name { get => name; set => name = value ?? ""; }                // a component returns its node's
    public int Id { get; } = Interlocked.Increment(ref lastId);                           // positive, never reused in a run
    public bool Exists => !IsDestroyed;                                                   // false once actually destroyed

    internal bool IsDestroyed { get; private protected set; }
    internal bool IsDestroyQueued;                                                        // Destroy was called; takes effect at the end of the frame

    public override int GetHashCode() => Id;
    public override string ToString() => $"{GetType().Name} \"{Name}\"";

    /// <summary>Takes effect at the end of the frame; for meshes, materials, textures and other assets, at once.</summary>
    public static void Destroy(EngineObject? it)
    {
        if (it is null || it.IsDestroyed) return;
        if (it is Node or Component) Lifecycle.QueueDestroy(it);
        else DestroyNow(it);
    }

    /// <summary>Runs all hooks inside the call.</summary>
    public static void DestroyNow(EngineObject? it)
    {
        if (it is null || it.IsDestroyed) return;
        if (it is Node or Component)
        {
            Lifecycle.DestroyNow(it);
            return;
        }
        it.IsDestroyed = true;
        it.ReleaseResources();
    }

    internal static bool IsStrict;                                                        // tests fail if a destroyed object is used

    /// <summary>Objects may still use each other while they are being destroyed.</summary>
    private protected void MustExist()
    {
        if (IsStrict && IsDestroyed && !Lifecycle.IsDestroying) Log.Error($"{this} is used after it was destroyed\n{Environment.StackTrace}");
    }

    internal virtual void ReleaseResources() { }                                          // for assets: frees what the GPU holds, on destruction
    internal virtual EngineObject? Duplicate() => null;                                   // for assets: an independent copy

    /// <summary>Returns a new object with the stored values. For a component, its whole node tree is copied.</summary>
    public static T Copy<T>(T source, Node? parent = null) where T : EngineObject => Copier.Copy(source, parent);
}

public static class EngineObjectExtensions
{
    /// <summary>Returns null if destroyed: for references to what others may destroy.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static T? IfExists<T>(this T? it) where T : class => it is EngineObject { IsDestroyed: true } ? null : it;
}
