using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>What the layer knows about a type of component: the hooks that it overrides, its place in the order, its companions.</summary>
internal sealed class Kind
{
    static readonly ConcurrentDictionary<Type, Kind> all = new();
    static readonly SortedList<int, LiveList<Component>> frames = [], lates = [];

    /// <summary>By [Order]; replaced, never changed, when an order appears.</summary>
    public static LiveList<Component>[] Frames { get; private set; } = [];
    public static LiveList<Component>[] Lates { get; private set; } = [];
    public static readonly LiveList<Component> Noticed = new();                           // those that hear of focus, suspension and quitting

    public readonly Type[] Needs;
    public readonly LiveList<Component>? Frame, Late;
    public readonly bool IsFramePausable, IsLatePausable, HasFirstFrame, HasNotices, HasContacts;

    public static Kind Of(Type type) => all.GetOrAdd(type, static it => new(it));

    Kind(Type type)
    {
        Needs = [.. type.GetCustomAttributes<NeedsAttribute>(true).SelectMany(needs => needs.Companions)];
        int order = type.GetCustomAttribute<OrderAttribute>(true)?.Order ?? 0;
        if (Overrides(type, "OnFrame")) Frame = ListOf(frames, order);
        if (Overrides(type, "OnLateFrame")) Late = ListOf(lates, order);
        Frames = [.. frames.Values];
        Lates = [.. lates.Values];
        (IsFramePausable, IsLatePausable) = (Overrides(type, "OnFrame", typeof(PausableAttribute)), Overrides(type, "OnLateFrame", typeof(PausableAttribute)));
        HasFirstFrame = Overrides(type, "OnFirstFrame");
        HasNotices = Overrides(type, "OnSuspended") || Overrides(type, "OnFocused") || Overrides(type, "OnQuitting");
        HasContacts = Overrides(type, "OnContact") || Overrides(type, "OnContactEnd");
    }

    static LiveList<Component> ListOf(SortedList<int, LiveList<Component>> lists, int order) =>
        lists.TryGetValue(order, out var list) ? list : lists[order] = new();

    // Asked by name: .NET keeps whatever it has told about a type, and all methods of all components are megabytes.
    static bool Overrides(Type type, string hook, Type? mark = null)
    {
        foreach (MethodInfo method in type.GetMember(hook, MemberTypes.Method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            if (method.DeclaringType != typeof(Component) && method.GetBaseDefinition().DeclaringType == typeof(Component)
                && (mark is null || method.IsDefined(mark, true))) return true;
        return false;
    }
}
