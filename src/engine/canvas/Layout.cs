namespace Engine.Canvases;

/// <summary>Reports a preferred size; -1 for none.</summary>
public interface IMeasurable { float GetPreferredSize(int axis); }

/// <summary>Is notified of the next layout: in each of its three passes, when it is complete, and once the graphics are updated.</summary>
public interface ILayoutListener
{
    void OnRebuild();
    void OnLayoutComplete();
    void OnGraphicsComplete();
}

/// <summary>Sizes and positions rectangles, in each frame's Layout step. Widths come first, because the height of texts depends on them.</summary>
public static class Layout
{
    static List<ILayoutListener> registered = [], notified = [];

    static Layout() => Statics.OnReset(() => { registered.Clear(); notified.Clear(); Completed = null; });

    public static event Action? Completed;

    /// <summary>Lays out this rectangle and all below it immediately.</summary>
    public static void Rebuild(Node node)
    {
        for (int axis = 0; axis < 2; axis++)
        {
            Measure(node, axis);
            Arrange(node, axis);
        }
    }

    /// <summary>Applies to one layout; listeners registered while it runs are notified in the next.</summary>
    public static void Register(ILayoutListener it) { if (!registered.Contains(it)) registered.Add(it); }
    public static void Unregister(ILayoutListener it)
    {
        registered.Remove(it);
        int at = notified.IndexOf(it);
        if (at >= 0) notified[at] = null!;
    }

    /// <summary>A PreferredSize component takes precedence over images and texts.</summary>
    public static float GetPreferredSize(Node node, int axis)
    {
        float max = -1;
        foreach (var it in node.ComponentList)
        {
            if (it is not IMeasurable measurable || !it.Enabled || it.IsDestroyed) continue;
            float preferred = measurable.GetPreferredSize(axis);
            if (it is PreferredSize && preferred >= 0) return preferred;
            max = MathF.Max(max, preferred);
        }
        return max;
    }

    internal static void Step()
    {
        if (Canvas.Live.LiveCount == 0 && registered.Count == 0) return;
        UpdateAll();
    }

    static bool isRunning;

    internal static void UpdateAll()
    {
        if (isRunning) return;                       // called by a listener of this layout
        isRunning = true;
        try { Run(); }
        finally { isRunning = false; }
    }

    static void Run()
    {
        (registered, notified) = (notified, registered);
        for (int pass = 0; pass < 3; pass++)
        {
            for (int i = 0; i < notified.Count; i++) Notify(notified[i], 0);
            if (pass != 0) continue;
            foreach (var canvas in Canvas.Sorted())
            {
                canvas.FitToScreen();
                Rebuild(canvas.Node);
            }
        }
        for (int i = 0; i < notified.Count; i++) Notify(notified[i], 1);
        VisualTree.Update();
        for (int i = 0; i < notified.Count; i++) Notify(notified[i], 2);
        notified.Clear();
        Completed?.Invoke();
    }

    static void Notify(ILayoutListener? it, int phase)
    {
        if (it is null or EngineObject { Exists: false }) return;
        try
        {
            if (phase == 0) it.OnRebuild();
            else if (phase == 1) it.OnLayoutComplete();
            else it.OnGraphicsComplete();
        }
        catch (Exception error) { Log.Error(error); }
    }

    static void Measure(Node node, int axis)
    {
        foreach (var child in node.ChildList)
            if (child.Active) Measure(child, axis);
        for (int i = 0; i < node.ComponentList.Count; i++)
            if (node.ComponentList[i] is LayoutContainer { Enabled: true } it) it.MeasureChildren(axis);
    }

    static void Arrange(Node node, int axis)
    {
        // its own size first, then the layout inside
        for (int i = 0; i < node.ComponentList.Count; i++)
            if (node.ComponentList[i] is AutoSize { Enabled: true } fit) fit.Apply(axis);
        for (int i = 0; i < node.ComponentList.Count; i++)
            if (node.ComponentList[i] is LayoutContainer { Enabled: true } it) it.ArrangeChildren(axis);
        for (int i = 0; i < node.ChildList.Count; i++)
            if (node.ChildList[i].Active) Arrange(node.ChildList[i], axis);
    }
}

/// <summary>Sets the preferred size of a rectangle; -1 for none.</summary>
public class PreferredSize : Component, IMeasurable
{
    public PreferredSize() => Node?.GetOrAddRect();

    public float Width = -1, Height = -1;

    /// <summary>Stacks and grids leave this rectangle where it is.</summary>
    public bool IgnoresLayout;

    float IMeasurable.GetPreferredSize(int axis) => axis == 0 ? Width : Height;
}

/// <summary>Fits a rectangle to the preferred size of its contents, or keeps its aspect ratio.</summary>
public class AutoSize : Component
{
    public AutoSize() => Node?.GetOrAddRect();

    public bool FitsWidth, FitsHeight;

    /// <summary>Width / height. The side not fitted determines the other; with neither, the rectangle is as large as fits the parent.</summary>
    public float AspectRatio;

    internal void Apply(int axis)
    {
        var rect = Node.Rect!;
        if (AspectRatio <= 0)
        {
            if ((axis == 0 ? FitsWidth : FitsHeight) && Layout.GetPreferredSize(Node, axis) is >= 0 and var preferred) rect.SetSize(axis, preferred);
            return;
        }
        if (FitsHeight) { if (axis == 1) rect.SetSize(1, rect.Size.X / AspectRatio); }
        else if (FitsWidth) { if (axis == 1) rect.SetSize(0, rect.Size.Y * AspectRatio); }
        else if (axis == 1 && Node.Parent?.Rect is { } outer)
        {
            var room = outer.Size;
            rect.SetSize(0, MathF.Min(room.X, room.Y * AspectRatio));
            rect.SetSize(1, MathF.Min(room.Y, room.X / AspectRatio));
        }
    }
}
