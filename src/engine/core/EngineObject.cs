using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Everything that can be destroyed: nodes, components, assets. Whoever holds one that others may destroy asks whether it Exists.</summary>
public abstract class EngineObject
{
    static int lastId;
    string name = "";

    public virtual string Name { get => name; set => name = value ?? ""; }                // a component answers its node's
    public int Id { get; } = Interlocked.Increment(ref lastId);                           // above 0, never reused in a run
    public bool Exists => !IsGone;                                                        // false once destruction was carried out

    internal bool IsGone { get; private protected set; }
    internal bool IsDoomed;                                                               // Destroy was called, the end of the frame has not come yet

    public override int GetHashCode() => Id;
    public override string ToString() => $"{GetType().Name} \"{Name}\"";

    /// <summary>At the end of the frame; meshes, materials, textures and other assets at once.</summary>
    public static void Destroy(EngineObject? it)
    {
        if (it is null || it.IsGone) return;
        if (it is Node or Component) Life.Doom(it);
        else DestroyNow(it);
    }

    /// <summary>With all hooks, inside the call.</summary>
    public static void DestroyNow(EngineObject? it)
    {
        if (it is null || it.IsGone) return;
        if (it is Node or Component)
        {
            Life.End(it);
            return;
        }
        it.IsGone = true;
        it.Released();
    }

    internal static bool IsStrict;                                                        // tests fail when somebody goes on with a destroyed object

    /// <summary>While things end they may still touch each other.</summary>
    private protected void MustExist()
    {
        if (IsStrict && IsGone && !Life.IsEnding) Log.Error($"{this} is destroyed, but somebody goes on with it\n{Environment.StackTrace}");
    }

    internal virtual void Released() { }                                                  // for assets: destroyed, give back what the GPU holds
    internal virtual EngineObject? Duplicate() => null;                                   // for assets: an independent copy

    /// <summary>A new object with the stored values; of a component: its whole node tree is copied.</summary>
    public static T Copy<T>(T source, Node? parent = null) where T : EngineObject => Copier.Copy(source, parent);
}

public static class Existence
{
    /// <summary>Null when destroyed: for what others may destroy under its holder.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static T? IfExists<T>(this T? it) where T : class => it is EngineObject { IsGone: true } ? null : it;
}
