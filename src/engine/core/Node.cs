using System.Collections.Immutable;
using Engine.Canvases;

namespace Engine;

/// <summary>A named object with a transform and components. This file: its place in the tree; see also Node.Components and Node.Space.</summary>
public sealed partial class Node : EngineObject
{
    internal readonly List<Node> ChildList = [];
    ImmutableArray<Node> children = [];
    Scene? rootScene;                                                                     // of a root node; null in a template
    bool isActive = true;

    /// <summary>Without a parent, it becomes a root of the active scene.</summary>
    public Node(string name = "Node", Node? parent = null, bool rect = false)
    {
        Name = name;
        if (rect) Rect = new AnchoredRect(this);
        if (parent is { Exists: true }) AttachToParent(parent);
        else if (!Lifecycle.IsShuttingDown) (BuildScope.IsOpen ? BuildScope.Scene : Scenes.Active)?.AddRoot(this);
    }

    /// <summary>For copies: the same values, but not in the tree yet.</summary>
    internal Node(Node source)
    {
        Name = source.Name;
        (Tag, Layer, isActive) = (source.Tag, source.Layer, source.isActive);
        if (source.Rect is not null) Rect = new AnchoredRect(this);
        (localPosition, localRotation, localScale) = (source.localPosition, source.localRotation, source.localScale);
        (localAngles, hasAngles) = (source.localAngles, source.hasAngles);
        ChildList.Capacity = source.ChildList.Count;
        ComponentList.Capacity = source.ComponentList.Count;
    }

    internal void AddChild(Node child) => child.AttachToParent(this);

    /// <summary>Puts a finished copy into the tree and activates it.</summary>
    internal void EnterTree(Node? parent, string name)
    {
        Name = name;
        if (parent is not null) AttachToParent(parent);
        else if (!Lifecycle.IsShuttingDown) (BuildScope.IsOpen ? BuildScope.Scene : Scenes.Active)?.AddRoot(this);
        UpdateDestroyQueued(false);
        if (IsInLiveScene && ActiveInTree) Lifecycle.Activate(this);
    }

    public bool Active
    {
        get => isActive;
        set
        {
            MustExist();
            if (isActive == value) return;
            isActive = value;
            if (!IsInLiveScene || Parent is { ActiveInTree: false }) return;
            if (value) Lifecycle.Activate(this);
            else Lifecycle.Deactivate(this);
        }
    }

    public bool ActiveInTree
    {
        get
        {
            for (var it = this; it is not null; it = it.Parent)
                if (!it.isActive) return false;
            return !IsDestroyed;
        }
    }

    public string Tag { get; set; } = "";
    public int Layer { get; set; }

    public void SetLayer(int layer, bool includeChildren)
    {
        Layer = layer;
        if (!includeChildren) return;
        foreach (var child in ChildList) child.SetLayer(layer, true);
    }

    public Scene? Scene => Root.rootScene;
    public Node? Parent { get; private set; }
    public AnchoredRect? Rect { get; private set; }                                       // only on canvases

    /// <summary>Needed by everything that is drawn or laid out on a canvas.</summary>
    internal AnchoredRect GetOrAddRect()
    {
        if (Rect is not null) return Rect;
        Rect = new(this);
        Rect.Refresh();
        foreach (var child in ChildList) child.Rect?.Refresh();
        return Rect;
    }
    public ImmutableArray<Node> Children => children.IsDefault ? children = [.. ChildList] : children;

    /// <summary>Hooks only run if this is true: not in templates, nor in scenes that are still being built.</summary>
    internal bool IsInLiveScene => !Lifecycle.IsShuttingDown && Root.rootScene is { IsLive: true };

    Node Root
    {
        get
        {
            var it = this;
            while (it.Parent is { } above) it = above;
            return it;
        }
    }

    List<Node>? Siblings => Parent is { } above ? above.ChildList : rootScene?.RootList;

    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } all || !all.Remove(this)) return;
            all.Insert(Math.Clamp(value, 0, all.Count), this);
            InvalidateSiblings();
        }
    }

    /// <summary>Makes this node a root of the persistent scene.</summary>
    public void Persist() => Move(null, Scenes.Persistent, true);

    /// <summary>Appends this node as the last child.</summary>
    public void SetParent(Node? parent, bool keepWorld = true) =>
        Move(parent.IfExists(), Scene ?? (BuildScope.IsOpen ? BuildScope.Scene : Scenes.Active), keepWorld);

    void Move(Node? parent, Scene? scene, bool keepWorld)
    {
        MustExist();
        if (IsDestroyed) return;
        if (ReferenceEquals(parent, Parent) && (parent is not null || ReferenceEquals(scene, rootScene))) return;
        for (var above = parent; above is not null; above = above.Parent)
        {
            if (!ReferenceEquals(above, this)) continue;
            Log.Error($"{this} cannot become its own descendant");
            return;
        }
        bool wasLive = IsInLiveScene && ActiveInTree && !IsDestroyQueuedInTree;
        var worldTransform = keepWorld ? (Position, Rotation, ToWorldMatrix) : default;
        DetachFromParent();
        Parent = null;
        rootScene = null;
        if (parent is not null) AttachToParent(parent);
        else
        {
            scene?.AddRoot(this);
            Rect?.Refresh();
        }
        UpdateDestroyQueued(IsDestroyQueued);
        if (keepWorld) KeepWorldTransform(worldTransform);
        else InvalidateTransform();
        bool isLive = IsInLiveScene && ActiveInTree;
        if (isLive && !wasLive) Lifecycle.Activate(this);
        else if (wasLive && !isLive) Lifecycle.Deactivate(this);
    }

    public bool IsDescendantOf(Node top)
    {
        for (var it = this; it is not null; it = it.Parent)
            if (ReferenceEquals(it, top)) return true;
        return false;
    }

    /// <summary>In depth-first order, parents first.</summary>
    internal bool IsBeforeInTree(Node other)
    {
        int mine = Depth, theirs = other.Depth;
        var (a, b) = (this, other);
        for (int i = mine; i > theirs; i--) a = a.Parent!;
        for (int i = theirs; i > mine; i--) b = b.Parent!;
        if (ReferenceEquals(a, b)) return mine < theirs;
        while (!ReferenceEquals(a.Parent, b.Parent)) (a, b) = (a.Parent!, b.Parent!);
        return a.SiblingIndex < b.SiblingIndex;
    }

    int Depth
    {
        get
        {
            int depth = 0;
            for (var it = Parent; it is not null; it = it.Parent) depth++;
            return depth;
        }
    }

    void AttachToParent(Node parent)
    {
        Parent = parent;
        IsDestroyQueuedInTree |= parent.IsDestroyQueuedInTree;
        parent.ChildList.Add(this);
        parent.children = default;
        InvalidateTransform();
        Rect?.Refresh();
    }

    /// <summary>Removes it from its siblings, but keeps Parent.</summary>
    internal void DetachFromParent()
    {
        if (Siblings?.Remove(this) == true) InvalidateSiblings();
    }

    void InvalidateSiblings()
    {
        if (Parent is { } above) above.children = default;
        else rootScene?.InvalidateRoots();
    }

    internal void SetScene(Scene? scene) => rootScene = scene;

    /// <summary>Frame hooks and coroutines no longer run on or below a node queued for destruction, except on what is moved elsewhere in time.</summary>
    internal void UpdateDestroyQueued(bool on)
    {
        on |= IsDestroyQueued || Parent is { IsDestroyQueuedInTree: true };
        if (!on && !IsDestroyQueuedInTree) return;
        IsDestroyQueuedInTree = on;
        foreach (var component in ComponentList) component.IsDestroyQueuedInTree = on || component.IsDestroyQueued;
        foreach (var child in ChildList) child.UpdateDestroyQueued(on);
    }

    internal bool IsDestroyQueuedInTree { get; private set; }

    internal void MarkDestroyed()
    {
        IsDestroyed = true;
        foreach (var child in ChildList) child.MarkDestroyed();
    }

    /// <summary>Keeps a reference to one part of a destroyed tree from holding all of it.</summary>
    internal void ClearReferences()
    {
        foreach (var child in ChildList) child.ClearReferences();
        ChildList.Clear();
        ComponentList.Clear();
        children = default;
        components = default;
        (Parent, rootScene) = (null, null);
    }
}
