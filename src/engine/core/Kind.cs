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
    public readonly bool HasFirstFrame, HasNotices, HasContacts;

    public static Kind Of(Type type) => all.GetOrAdd(type, static it => new(it));

    Kind(Type type)
    {
        Needs = [.. type.GetCustomAttributes<NeedsAttribute>(true).SelectMany(needs => needs.Companions)];
        var order = type.GetCustomAttribute<OrderAttribute>(true)?.Order ?? 0;
        var overridden = Overridden(type);
        if (overridden.Contains("OnFrame")) Frame = ListOf(frames, order);
        if (overridden.Contains("OnLateFrame")) Late = ListOf(lates, order);
        Frames = [.. frames.Values];
        Lates = [.. lates.Values];
        HasFirstFrame = overridden.Contains("OnFirstFrame");
        HasNotices = overridden.Overlaps(["OnSuspended", "OnFocused", "OnQuitting"]);
        HasContacts = overridden.Overlaps(["OnContact", "OnContactEnd"]);
    }

    static LiveList<Component> ListOf(SortedList<int, LiveList<Component>> lists, int order) =>
        lists.TryGetValue(order, out var list) ? list : lists[order] = new();

    static HashSet<string> Overridden(Type type)
    {
        var names = new HashSet<string>();
        for (var it = type; it != null && it != typeof(Component); it = it.BaseType)
            foreach (var method in it.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (method.IsVirtual && method.GetBaseDefinition().DeclaringType == typeof(Component)) names.Add(method.Name);
        return names;
    }
}
