using System.Collections.Immutable;
using Engine.Canvases;

namespace Engine;

/// <summary>A name, a place in space and components. This file: its place in the tree; Node.Components and Node.Space hold the rest.</summary>
public sealed partial class Node : EngineObject
{
    internal readonly List<Node> ChildList = [];
    ImmutableArray<Node> children = [];
    Scene? home;                                                                          // of a topmost node; none in a template
    bool isActive = true;

    /// <summary>Without a parent: at the top of the active scene.</summary>
    public Node(string name = "Node", Node? parent = null, bool rect = false)
    {
        Name = name;
        if (rect) Rect = new RectPlace(this);
        if (parent is { Exists: true }) Hang(parent);
        else if (!Life.IsClosing) (Workshop.IsOpen ? Workshop.Scene : Scenes.Active)?.Take(this);
    }

    /// <summary>For copies: the same values, no place in the tree yet.</summary>
    internal Node(Node source)
    {
        Name = source.Name;
        (Tag, Layer, isActive) = (source.Tag, source.Layer, source.isActive);
        if (source.Rect is not null) Rect = new RectPlace(this);
        (localPosition, localRotation, localScale) = (source.localPosition, source.localRotation, source.localScale);
        (localAngles, hasAngles) = (source.localAngles, source.hasAngles);
        ChildList.Capacity = source.ChildList.Count;
        ComponentList.Capacity = source.ComponentList.Count;
    }

    internal void Adopt(Node child) => child.Hang(this);

    /// <summary>A finished copy takes its place and comes to life.</summary>
    internal void Arrive(Node? parent, string name)
    {
        Name = name;
        if (parent is not null) Hang(parent);
        else if (!Life.IsClosing) (Workshop.IsOpen ? Workshop.Scene : Scenes.Active)?.Take(this);
        Hush(false);
        if (IsPlayed && ActiveInTree) Life.Awaken(this);
    }

    public bool Active
    {
        get => isActive;
        set
        {
            MustExist();
            if (isActive == value) return;
            isActive = value;
            if (!IsPlayed || Parent is { ActiveInTree: false }) return;
            if (value) Life.Awaken(this);
            else Life.Rest(this);
        }
    }

    public bool ActiveInTree
    {
        get
        {
            for (var it = this; it is not null; it = it.Parent)
                if (!it.isActive) return false;
            return !IsGone;
        }
    }

    public string Tag { get; set; } = "";
    public int Layer { get; set; }

    public void SetLayer(int layer, bool below)
    {
        Layer = layer;
        if (!below) return;
        foreach (var child in ChildList) child.SetLayer(layer, true);
    }

    public Scene? Scene => Top.home;
    public Node? Parent { get; private set; }
    public RectPlace? Rect { get; private set; }                                          // on canvases

    /// <summary>What is drawn or laid out on a canvas needs one.</summary>
    internal RectPlace NeedRect()
    {
        if (Rect is not null) return Rect;
        Rect = new(this);
        Rect.Refresh();
        foreach (var child in ChildList) child.Rect?.Refresh();
        return Rect;
    }
    public ImmutableArray<Node> Children => children.IsDefault ? children = [.. ChildList] : children;

    /// <summary>Hooks run only here: not in templates, nor in scenes that are still being built.</summary>
    internal bool IsPlayed => !Life.IsClosing && Top.home is { IsAwake: true };

    Node Top
    {
        get
        {
            var it = this;
            while (it.Parent is { } above) it = above;
            return it;
        }
    }

    List<Node>? Siblings => Parent is { } above ? above.ChildList : home?.RootList;

    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } all || !all.Remove(this)) return;
            all.Insert(Math.Clamp(value, 0, all.Count), this);
            Forget();
        }
    }

    /// <summary>Moves this node to the top of the lasting scene.</summary>
    public void Persist() => Move(null, Scenes.Lasting, true);

    /// <summary>Appended as last child.</summary>
    public void SetParent(Node? parent, bool keepWorld = true) =>
        Move(parent.IfExists(), Scene ?? (Workshop.IsOpen ? Workshop.Scene : Scenes.Active), keepWorld);

    void Move(Node? parent, Scene? scene, bool keepWorld)
    {
        MustExist();
        if (IsGone) return;
        if (ReferenceEquals(parent, Parent) && (parent is not null || ReferenceEquals(scene, home))) return;
        for (var above = parent; above is not null; above = above.Parent)
        {
            if (!ReferenceEquals(above, this)) continue;
            Log.Error($"{this} cannot be placed below itself");
            return;
        }
        bool wasLive = IsPlayed && ActiveInTree && !IsHushed;
        var place = keepWorld ? (Position, Rotation, ToWorldMatrix) : default;
        Unhang();
        Parent = null;
        home = null;
        if (parent is not null) Hang(parent);
        else
        {
            scene?.Take(this);
            Rect?.Refresh();
        }
        Hush(IsDoomed);
        if (keepWorld) Stay(place);
        else Moved();
        bool isLive = IsPlayed && ActiveInTree;
        if (isLive && !wasLive) Life.Awaken(this);
        else if (wasLive && !isLive) Life.Rest(this);
    }

    public bool IsBelow(Node top)
    {
        for (var it = this; it is not null; it = it.Parent)
            if (ReferenceEquals(it, top)) return true;
        return false;
    }

    /// <summary>In the order of a walk through the tree.</summary>
    internal bool IsBefore(Node other)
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

    void Hang(Node parent)
    {
        Parent = parent;
        IsHushed |= parent.IsHushed;
        parent.ChildList.Add(this);
        parent.children = default;
        Moved();
        Rect?.Refresh();
    }

    /// <summary>Leaves the list it is found in, but still knows where it was.</summary>
    internal void Unhang()
    {
        if (Siblings?.Remove(this) == true) Forget();
    }

    void Forget()
    {
        if (Parent is { } above) above.children = default;
        else home?.Forget();
    }

    internal void SetHome(Scene? scene) => home = scene;

    /// <summary>Below a doomed node everything falls silent, until it is moved elsewhere.</summary>
    internal void Hush(bool on)
    {
        on |= IsDoomed || Parent is { IsHushed: true };
        if (!on && !IsHushed) return;
        IsHushed = on;
        foreach (var component in ComponentList) component.IsHushed = on || component.IsDoomed;
        foreach (var child in ChildList) child.Hush(on);
    }

    internal bool IsHushed { get; private set; }

    internal void Bury()
    {
        IsGone = true;
        foreach (var child in ChildList) child.Bury();
    }

    /// <summary>Whoever still holds one piece of a destroyed tree holds no more than that.</summary>
    internal void FallApart()
    {
        foreach (var child in ChildList) child.FallApart();
        ChildList.Clear();
        ComponentList.Clear();
        children = default;
        components = default;
        (Parent, home) = (null, null);
    }
}
