namespace Engine.Canvases;

/// <summary>Says how large it would like to be; -1 is no wish.</summary>
public interface IWishes { float Wish(int axis); }

/// <summary>Hears of the next layout: once for each of its three parts, when it is complete, and when the pictures are ready too.</summary>
public interface ILaidOut
{
    void OnRebuild();
    void OnLayoutComplete();
    void OnGraphicsComplete();
}

/// <summary>Gives rectangles their places: in the step Layout of each frame, widths first, because the height of texts depends on them.</summary>
public static class Layout
{
    static List<ILaidOut> waiting = [], told = [];

    static Layout() => Statics.OnReset(() => { waiting.Clear(); told.Clear(); Complete = null; });

    public static event Action? Complete;

    /// <summary>This rectangle and all below it, now.</summary>
    public static void Rebuild(Node node)
    {
        for (int axis = 0; axis < 2; axis++)
        {
            Measure(node, axis);
            Arrange(node, axis);
        }
    }

    /// <summary>For one layout; whoever asks while it runs is told in the next.</summary>
    public static void Register(ILaidOut it) { if (!waiting.Contains(it)) waiting.Add(it); }
    public static void Unregister(ILaidOut it)
    {
        waiting.Remove(it);
        int at = told.IndexOf(it);
        if (at >= 0) told[at] = null!;
    }

    /// <summary>The wish of a Wish component counts before what pictures and words would like.</summary>
    public static float WishOf(Node node, int axis)
    {
        float most = -1;
        foreach (var it in node.ComponentList)
        {
            if (it is not IWishes wishes || !it.Enabled || it.IsGone) continue;
            float wish = wishes.Wish(axis);
            if (it is Wish && wish >= 0) return wish;
            most = MathF.Max(most, wish);
        }
        return most;
    }

    internal static void Step()
    {
        if (Canvas.Live.Living == 0 && waiting.Count == 0) return;
        All();
    }

    static bool isRunning;

    internal static void All()
    {
        if (isRunning) return;                       // asked for by someone who hears of this very layout
        isRunning = true;
        try { Run(); }
        finally { isRunning = false; }
    }

    static void Run()
    {
        (waiting, told) = (told, waiting);
        for (int part = 0; part < 3; part++)
        {
            for (int i = 0; i < told.Count; i++) Tell(told[i], 0);
            if (part != 0) continue;
            foreach (var canvas in Canvas.Sorted())
            {
                canvas.Place();
                Rebuild(canvas.Node);
            }
        }
        for (int i = 0; i < told.Count; i++) Tell(told[i], 1);
        Painting.Walk();
        for (int i = 0; i < told.Count; i++) Tell(told[i], 2);
        told.Clear();
        Complete?.Invoke();
    }

    static void Tell(ILaidOut? it, int what)
    {
        if (it is null or EngineObject { Exists: false }) return;
        try
        {
            if (what == 0) it.OnRebuild();
            else if (what == 1) it.OnLayoutComplete();
            else it.OnGraphicsComplete();
        }
        catch (Exception error) { Log.Error(error); }
    }

    static void Measure(Node node, int axis)
    {
        foreach (var child in node.ChildList)
            if (child.Active) Measure(child, axis);
        for (int i = 0; i < node.ComponentList.Count; i++)
            if (node.ComponentList[i] is Arrangement { Enabled: true } it) it.Take(axis);
    }

    static void Arrange(Node node, int axis)
    {
        // its own size first, then the places in it
        for (int i = 0; i < node.ComponentList.Count; i++)
            if (node.ComponentList[i] is Fit { Enabled: true } fit) fit.Apply(axis);
        for (int i = 0; i < node.ComponentList.Count; i++)
            if (node.ComponentList[i] is Arrangement { Enabled: true } it) it.Place(axis);
        for (int i = 0; i < node.ChildList.Count; i++)
            if (node.ChildList[i].Active) Arrange(node.ChildList[i], axis);
    }
}

/// <summary>The size that a rectangle would like to have; -1 = no wish.</summary>
public class Wish : Component, IWishes
{
    public Wish() => Node?.NeedRect();

    public float Width = -1, Height = -1;

    /// <summary>Rows and grids leave this rectangle where it is.</summary>
    public bool IsFree;

    float IWishes.Wish(int axis) => axis == 0 ? Width : Height;
}

/// <summary>Makes a rectangle as large as its contents wish, or keeps its shape.</summary>
public class Fit : Component
{
    public Fit() => Node?.NeedRect();

    public bool Width, Height;

    /// <summary>Width / height. The side that is not fitted decides; with neither, the largest that the parent has room for.</summary>
    public float Shape;

    internal void Apply(int axis)
    {
        var rect = Node.Rect!;
        if (Shape <= 0)
        {
            if ((axis == 0 ? Width : Height) && Layout.WishOf(Node, axis) is >= 0 and var wish) rect.SetSize(axis, wish);
            return;
        }
        if (Height) { if (axis == 1) rect.SetSize(1, rect.Size.X / Shape); }
        else if (Width) { if (axis == 1) rect.SetSize(0, rect.Size.Y * Shape); }
        else if (axis == 1 && Node.Parent?.Rect is { } outer)
        {
            var room = outer.Size;
            rect.SetSize(0, MathF.Min(room.X, room.Y * Shape));
            rect.SetSize(1, MathF.Min(room.Y, room.X / Shape));
        }
    }
}
