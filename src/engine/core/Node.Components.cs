using System.Collections.Immutable;

namespace Engine;

/// <summary>The components of a node and the ways to find nodes and components.</summary>
public sealed partial class Node
{
    internal readonly List<Component> ComponentList = [];
    ImmutableArray<Component> components = [];
    internal Body? Body;                                                                  // the live one of this node

    /// <summary>In the order they were added.</summary>
    public ImmutableArray<Component> Components => components.IsDefault ? components = [.. ComponentList] : components;

    public T Add<T>() where T : Component, new() => (T)Add(typeof(T));

    /// <summary>Its creation and enable hooks have run when this returns, if the node is active.</summary>
    public Component Add(Type type)
    {
        MustExist();
        var added = new List<Component>();
        var it = Attach(type, added);
        if (IsPlayed)
            foreach (var component in added) Life.Awaken(component);
        return it;
    }

    // Companions first; the hooks wait until all are attached.
    Component Attach(Type type, List<Component> added)
    {
        foreach (var companion in Kind.Of(type).Needs)
            if (!ComponentList.Exists(companion.IsInstanceOfType)) Attach(companion, added);
        var it = Make(type);
        added.Add(it);
        return it;
    }

    internal Component Make(Type type)
    {
        Component.Bearer = this;
        Component it;
        try { it = (Component)Activator.CreateInstance(type, nonPublic: true)!; }
        finally { Component.Bearer = null; }
        it.IsHushed = IsHushed;
        ComponentList.Add(it);
        components = default;
        return it;
    }

    internal void Drop(Component it)
    {
        if (ComponentList.Remove(it)) components = default;
    }

    /// <summary>Classes, base classes and interfaces alike; a node itself counts as Node.</summary>
    public T? Get<T>() where T : class
    {
        if (typeof(T) == typeof(Node)) return (T)(object)this;
        foreach (var component in ComponentList)
            if (component is T it) return it;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Itself first, then depth first in child order.</summary>
    public T? Find<T>(bool inactive = false) where T : class =>
        inactive || ActiveInTree ? FindBelow<T>(inactive) : null;

    T? FindBelow<T>(bool inactive) where T : class
    {
        if (Get<T>() is { } mine) return mine;
        foreach (var child in ChildList)
            if ((inactive || child.isActive) && child.FindBelow<T>(inactive) is { } found) return found;
        return null;
    }

    public T[] All<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        All(found, inactive);
        return [.. found];
    }

    /// <summary>Empties the list first; allocates nothing else.</summary>
    public void All<T>(List<T> into, bool inactive = false) where T : class
    {
        into.Clear();
        if (inactive || ActiveInTree) Collect(into, inactive);
    }

    void Collect<T>(List<T> into, bool inactive) where T : class
    {
        if (typeof(T) == typeof(Node)) into.Add((T)(object)this);
        else
            foreach (var component in ComponentList)
                if (component is T it) into.Add(it);
        foreach (var child in ChildList)
            if (inactive || child.isActive) child.Collect(into, inactive);
    }

    /// <summary>Itself first, then its parents.</summary>
    public T? FindUp<T>() where T : class
    {
        for (var it = this; it is not null; it = it.Parent)
            if (it.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>"MovementAnchor/SpecializedAnchor"</summary>
    public Node? Child(string path)
    {
        var it = this;
        foreach (var part in path.AsSpan().Split('/'))
        {
            var name = path.AsSpan()[part];
            if (name.IsEmpty) continue;
            Node? next = null;
            foreach (var child in it.ChildList)
            {
                if (!name.SequenceEqual(child.Name)) continue;
                next = child;
                break;
            }
            if (next is null) return null;
            it = next;
        }
        return it;
    }

    /// <summary>The first active one of exactly that name, lasting ones too.</summary>
    public static Node? Named(string name)
    {
        foreach (var scene in Scenes.Everything)
            foreach (var root in scene.RootList)
                if (root.isActive && root.NamedBelow(name) is { } found) return found;
        return null;
    }

    Node? NamedBelow(string name)
    {
        if (Name == name) return this;
        foreach (var child in ChildList)
            if (child.isActive && child.NamedBelow(name) is { } found) return found;
        return null;
    }

    /// <summary>Active ones.</summary>
    public static Node[] Tagged(string tag) => [.. Everywhere<Node>().Where(node => node.Tag == tag)];

    /// <summary>On active nodes: scenes in load order, then tree order; the lasting scene comes last.</summary>
    public static T[] Everywhere<T>() where T : class
    {
        var found = new List<T>();
        foreach (var scene in Scenes.Everything)
            foreach (var root in scene.RootList)
                if (root.isActive) root.Collect(found, false);
        return [.. found];
    }
}
