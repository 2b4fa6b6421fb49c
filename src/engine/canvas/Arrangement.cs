namespace Engine.Canvases;

/// <summary>Gives the rectangles below it their places.</summary>
public abstract class Arrangement : Component, IWishes
{
    readonly float[] wishes = [-1, -1];
    private protected readonly List<Node> Children = [];

    protected Arrangement() => Node?.NeedRect();

    public Anchor Align;

    /// <summary>Left, bottom, right, top.</summary>
    public Vector4 Padding;

    float IWishes.Wish(int axis) => wishes[axis];

    /// <summary>Finds out how much room the contents want: 0 for the width, then 1 for the height.</summary>
    protected virtual void Measure(int axis) { }
    protected virtual void Arrange(int axis) { }

    protected void SetWish(int axis, float length) => wishes[axis] = length;

    internal void Take(int axis)
    {
        Children.Clear();
        foreach (var child in Node.ChildList)
            if (child.Active && child.Rect is not null && child.Get<Wish>() is not { IsFree: true }) Children.Add(child);
        Measure(axis);
    }

    internal void Place(int axis) => Arrange(axis);

    private protected float PaddingOf(int axis) => axis == 0 ? Padding.X + Padding.Z : Padding.Y + Padding.W;

    // From the left or from the top.
    private protected float StartOf(int axis, float used)
    {
        float free = Node.Rect!.Size[axis] - PaddingOf(axis) - used;
        int part = axis == 0 ? (int)Align % 3 : (int)Align / 3;
        return (axis == 0 ? Padding.X : Padding.W) + free * part / 2;
    }

    private protected static void Put(Node child, int axis, float from, float length)
    {
        var rect = child.Rect!;
        Vector2 low = rect.AnchorMin, high = rect.AnchorMax;
        low[axis] = high[axis] = axis;               // from the left, from the top
        (rect.AnchorMin, rect.AnchorMax) = (low, high);
        rect.SetSize(axis, length);
        var at = rect.AnchoredPosition;
        at[axis] = axis == 0 ? from + rect.Pivot.X * length : -from - (1 - rect.Pivot.Y) * length;
        rect.AnchoredPosition = at;
    }
}

/// <summary>Side by side, or one below the other. Who has no wish keeps its size.</summary>
public class Row : Arrangement
{
    public bool IsVertical;
    public float Spacing;

    /// <summary>Across the row, everyone gets all there is.</summary>
    public bool Fills;

    /// <summary>Along the row, everyone gets an equal share of what is left.</summary>
    public bool Shares;

    bool IsAlong(int axis) => axis == 0 != IsVertical;

    static float LengthOf(Node child, int axis) => Layout.WishOf(child, axis) is >= 0 and var wish ? wish : child.Rect!.Size[axis];

    protected override void Measure(int axis)
    {
        float sum = 0, most = 0;
        foreach (var child in Children)
        {
            float length = LengthOf(child, axis);
            sum += length;
            most = MathF.Max(most, length);
        }
        SetWish(axis, PaddingOf(axis) + (IsAlong(axis) ? sum + Spacing * Math.Max(0, Children.Count - 1) : most));
    }

    protected override void Arrange(int axis)
    {
        float room = Node.Rect!.Size[axis] - PaddingOf(axis);
        if (!IsAlong(axis))
        {
            foreach (var child in Children)
            {
                float length = Fills ? room : LengthOf(child, axis);
                Put(child, axis, StartOf(axis, length), length);
            }
            return;
        }
        float gaps = Spacing * Math.Max(0, Children.Count - 1), wished = 0, whole = 0;
        foreach (var child in Children)
        {
            whole += LengthOf(child, axis);
            if (Layout.WishOf(child, axis) is > 0 and var wish) wished += wish;
        }
        // wishes give way when there are too many; a size that was set stays
        float part = wished > 0 ? Math.Clamp((room - gaps - (whole - wished)) / wished, 0, 1) : 1;
        whole += wished * (part - 1);
        float more = Shares && Children.Count > 0 ? MathF.Max(0, room - gaps - whole) / Children.Count : 0;
        float at = StartOf(axis, gaps + whole + more * Children.Count);
        foreach (var child in Children)
        {
            float length = Layout.WishOf(child, axis) is > 0 and var wish ? wish * part + more : LengthOf(child, axis) + more;
            Put(child, axis, at, length);
            at += length + Spacing;
        }
    }
}

/// <summary>Cells of one size; as many columns as fit, unless their number is given.</summary>
public class Grid : Arrangement
{
    public Vector2 Cell = new(100), Spacing;
    public int Columns;

    int ColumnsNow => Columns > 0 ? Columns
        : Math.Max(1, (int)MathF.Floor((Node.Rect!.Size.X - PaddingOf(0) + Spacing.X + 0.001f) / MathF.Max(Cell.X + Spacing.X, 0.001f)));

    int Count(int axis) => axis == 0 ? Math.Min(ColumnsNow, Math.Max(1, Children.Count)) : (Children.Count + ColumnsNow - 1) / ColumnsNow;

    protected override void Measure(int axis)
    {
        int n = axis == 0 && Columns <= 0 ? 1 : Count(axis);
        SetWish(axis, PaddingOf(axis) + MathF.Max(0, n * (Cell[axis] + Spacing[axis]) - Spacing[axis]));
    }

    protected override void Arrange(int axis)
    {
        int columns = ColumnsNow;
        float step = Cell[axis] + Spacing[axis], from = StartOf(axis, MathF.Max(0, Count(axis) * step - Spacing[axis]));
        for (int i = 0; i < Children.Count; i++) Put(Children[i], axis, from + (axis == 0 ? i % columns : i / columns) * step, Cell[axis]);
    }
}
