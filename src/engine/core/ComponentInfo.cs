using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Cached facts about a component type: the hooks that it overrides, its order, its required components.</summary>
internal sealed class ComponentInfo
{
    static readonly ConcurrentDictionary<Type, ComponentInfo> all = new();
    static readonly SortedList<int, LiveList<Component>> frames = [], lateFrames = [];

    /// <summary>Sorted by [Order]. Replaced, never modified, when a new order appears.</summary>
    public static LiveList<Component>[] FrameLists { get; private set; } = [];
    public static LiveList<Component>[] LateFrameLists { get; private set; } = [];
    public static readonly LiveList<Component> AppEventListeners = new();                 // those with hooks for focus, suspension and quitting

    public readonly Type[] Required;
    public readonly LiveList<Component>? FrameList, LateFrameList;
    public readonly bool IsFramePausable, IsLateFramePausable, HasFirstFrame, HasAppEvents, HasContacts;

    public static ComponentInfo Of(Type type) => all.GetOrAdd(type, static it => new(it));

    ComponentInfo(Type type)
    {
        Required = [.. type.GetCustomAttributes<RequiresAttribute>(true).SelectMany(needs => needs.Types)];
        int order = type.GetCustomAttribute<OrderAttribute>(true)?.Order ?? 0;
        if (Overrides(type, "OnFrame")) FrameList = ListOf(frames, order);
        if (Overrides(type, "OnLateFrame")) LateFrameList = ListOf(lateFrames, order);
        FrameLists = [.. frames.Values];
        LateFrameLists = [.. lateFrames.Values];
        (IsFramePausable, IsLateFramePausable) = (Overrides(type, "OnFrame", typeof(PausableAttribute)), Overrides(type, "OnLateFrame", typeof(PausableAttribute)));
        HasFirstFrame = Overrides(type, "OnFirstFrame");
        HasAppEvents = Overrides(type, "OnSuspended") || Overrides(type, "OnFocused") || Overrides(type, "OnQuitting");
        HasContacts = Overrides(type, "OnContact") || Overrides(type, "OnContactEnd");
    }

    static LiveList<Component> ListOf(SortedList<int, LiveList<Component>> lists, int order) =>
        lists.TryGetValue(order, out var list) ? list : lists[order] = new();

    // Looks up single names: .NET caches whatever reflection returns, and all methods of all components are megabytes.
    static bool Overrides(Type type, string hook, Type? attribute = null)
    {
        foreach (MethodInfo method in type.GetMember(hook, MemberTypes.Method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            if (method.DeclaringType != typeof(Component) && method.GetBaseDefinition().DeclaringType == typeof(Component)
                && (attribute is null || method.IsDefined(attribute, true))) return true;
        return false;
    }
}
