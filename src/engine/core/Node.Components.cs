using System.Collections.Immutable;

namespace Engine;

/// <summary>A node's components, and lookups of nodes and components.</summary>
public sealed partial class Node
{
    internal readonly List<Component> ComponentList = [];
    ImmutableArray<Component> components = [];
    internal KinematicBody? Body;                                                         // the live one of this node

    /// <summary>In the order they were added.</summary>
    public ImmutableArray<Component> Components => components.IsDefault ? components = [.. ComponentList] : components;

    public T Add<T>() where T : Component, new() => (T)Add(typeof(T));

    /// <summary>If the node is active, the OnCreated and OnEnabled hooks have run when this returns.</summary>
    public Component Add(Type type)
    {
        MustExist();
        var added = new List<Component>();
        var it = Attach(type, added);
        if (IsInLiveScene)
            foreach (var component in added) Lifecycle.Activate(component);
        return it;
    }

    // Required components come first; the hooks wait until all are attached.
    Component Attach(Type type, List<Component> added)
    {
        foreach (var requiredType in ComponentInfo.Of(type).Required)
            if (!ComponentList.Exists(requiredType.IsInstanceOfType)) Attach(requiredType, added);
        var it = CreateComponent(type);
        added.Add(it);
        return it;
    }

    internal Component CreateComponent(Type type)
    {
        Component.PendingNode = this;
        Component it;
        try { it = (Component)Activator.CreateInstance(type, nonPublic: true)!; }
        finally { Component.PendingNode = null; }
        it.IsDestroyQueuedInTree = IsDestroyQueuedInTree;
        ComponentList.Add(it);
        components = default;
        return it;
    }

    internal void RemoveComponent(Component it)
    {
        if (ComponentList.Remove(it)) components = default;
    }

    /// <summary>T can be a class, a base class or an interface; Node returns the node itself.</summary>
    public T? Get<T>() where T : class
    {
        if (typeof(T) == typeof(Node)) return (T)(object)this;
        foreach (var component in ComponentList)
            if (component is T it) return it;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Searches this node first, then depth first in child order.</summary>
    public T? Find<T>(bool includeInactive = false) where T : class =>
        includeInactive || ActiveInTree ? FindBelow<T>(includeInactive) : null;

    T? FindBelow<T>(bool includeInactive) where T : class
    {
        if (Get<T>() is { } mine) return mine;
        foreach (var child in ChildList)
            if ((includeInactive || child.isActive) && child.FindBelow<T>(includeInactive) is { } found) return found;
        return null;
    }

    public T[] FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        FindAll(found, includeInactive);
        return [.. found];
    }

    /// <summary>Clears the list first. Allocates only if the list has to grow.</summary>
    public void FindAll<T>(List<T> into, bool includeInactive = false) where T : class
    {
        into.Clear();
        if (includeInactive || ActiveInTree) Collect(into, includeInactive);
    }

    void Collect<T>(List<T> into, bool includeInactive) where T : class
    {
        if (typeof(T) == typeof(Node)) into.Add((T)(object)this);
        else
            foreach (var component in ComponentList)
                if (component is T it) into.Add(it);
        foreach (var child in ChildList)
            if (includeInactive || child.isActive) child.Collect(into, includeInactive);
    }

    /// <summary>Searches this node first, then its parents.</summary>
    public T? FindUp<T>() where T : class
    {
        for (var it = this; it is not null; it = it.Parent)
            if (it.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>A path such as "MovementAnchor/SpecializedAnchor".</summary>
    public Node? FindChild(string path)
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

    /// <summary>Returns the first active node of exactly that name, persistent ones included.</summary>
    public static Node? FindByName(string name)
    {
        foreach (var scene in Scenes.AllLoaded)
            foreach (var root in scene.RootList)
                if (root.isActive && root.FindByNameBelow(name) is { } found) return found;
        return null;
    }

    Node? FindByNameBelow(string name)
    {
        if (Name == name) return this;
        foreach (var child in ChildList)
            if (child.isActive && child.FindByNameBelow(name) is { } found) return found;
        return null;
    }

    /// <summary>Active nodes only.</summary>
    public static Node[] FindByTag(string tag) => [.. FindEverywhere<Node>().Where(node => node.Tag == tag)];

    /// <summary>On active nodes only: scenes in load order, then tree order; the persistent scene comes last.</summary>
    public static T[] FindEverywhere<T>() where T : class
    {
        var found = new List<T>();
        foreach (var scene in Scenes.AllLoaded)
            foreach (var root in scene.RootList)
                if (root.isActive) root.Collect(found, false);
        return [.. found];
    }
}
