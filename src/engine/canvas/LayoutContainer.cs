namespace Engine.Canvases;

/// <summary>Arranges the rectangles of its child nodes.</summary>
public abstract class LayoutContainer : Component, IMeasurable
{
    readonly float[] preferredSizes = [-1, -1];
    private protected readonly List<Node> Children = [];

    protected LayoutContainer() => Node?.GetOrAddRect();

    public Alignment Alignment;

    /// <summary>Left, bottom, right, top.</summary>
    public Vector4 Padding;

    float IMeasurable.GetPreferredSize(int axis) => preferredSizes[axis];

    /// <summary>Computes the preferred size of the contents: first axis 0, the width, then axis 1, the height.</summary>
    protected virtual void Measure(int axis) { }
    protected virtual void Arrange(int axis) { }

    protected void SetPreferredSize(int axis, float length) => preferredSizes[axis] = length;

    internal void MeasureChildren(int axis)
    {
        Children.Clear();
        foreach (var child in Node.ChildList)
            if (child.Active && child.Rect is not null && child.Get<PreferredSize>() is not { IgnoresLayout: true }) Children.Add(child);
        Measure(axis);
    }

    internal void ArrangeChildren(int axis) => Arrange(axis);

    private protected float PaddingOf(int axis) => axis == 0 ? Padding.X + Padding.Z : Padding.Y + Padding.W;

    // Measured from the left or from the top.
    private protected float StartOf(int axis, float used)
    {
        float free = Node.Rect!.Size[axis] - PaddingOf(axis) - used;
        int alignment = axis == 0 ? (int)Alignment % 3 : (int)Alignment / 3;
        return (axis == 0 ? Padding.X : Padding.W) + free * alignment / 2;
    }

    private protected static void PlaceChild(Node child, int axis, float from, float length)
    {
        var rect = child.Rect!;
        Vector2 low = rect.AnchorMin, high = rect.AnchorMax;
        low[axis] = high[axis] = axis;               // anchored to the left, to the top
        (rect.AnchorMin, rect.AnchorMax) = (low, high);
        rect.SetSize(axis, length);
        var at = rect.AnchorOffset;
        at[axis] = axis == 0 ? from + rect.Pivot.X * length : -from - (1 - rect.Pivot.Y) * length;
        rect.AnchorOffset = at;
    }
}

/// <summary>Arranges children side by side or one below the other. Those without a preferred size keep their size.</summary>
public class StackLayout : LayoutContainer
{
    public bool IsVertical;
    public float Spacing;

    /// <summary>Across the stack, each child gets the full size.</summary>
    public bool Stretches;

    /// <summary>Along the stack, children share the remaining space equally.</summary>
    public bool Expands;

    bool IsAlong(int axis) => axis == 0 != IsVertical;

    static float LengthOf(Node child, int axis) => Layout.GetPreferredSize(child, axis) is >= 0 and var preferred ? preferred : child.Rect!.Size[axis];

    protected override void Measure(int axis)
    {
        float sum = 0, max = 0;
        foreach (var child in Children)
        {
            float length = LengthOf(child, axis);
            sum += length;
            max = MathF.Max(max, length);
        }
        SetPreferredSize(axis, PaddingOf(axis) + (IsAlong(axis) ? sum + Spacing * Math.Max(0, Children.Count - 1) : max));
    }

    protected override void Arrange(int axis)
    {
        float room = Node.Rect!.Size[axis] - PaddingOf(axis);
        if (!IsAlong(axis))
        {
            foreach (var child in Children)
            {
                float length = Stretches ? room : LengthOf(child, axis);
                PlaceChild(child, axis, StartOf(axis, length), length);
            }
            return;
        }
        float gaps = Spacing * Math.Max(0, Children.Count - 1), preferredSum = 0, sum = 0;
        foreach (var child in Children)
        {
            sum += LengthOf(child, axis);
            if (Layout.GetPreferredSize(child, axis) is > 0 and var preferred) preferredSum += preferred;
        }
        // preferred sizes shrink if they do not fit; sizes that were set stay
        float shrink = preferredSum > 0 ? Math.Clamp((room - gaps - (sum - preferredSum)) / preferredSum, 0, 1) : 1;
        sum += preferredSum * (shrink - 1);
        float extra = Expands && Children.Count > 0 ? MathF.Max(0, room - gaps - sum) / Children.Count : 0;
        float at = StartOf(axis, gaps + sum + extra * Children.Count);
        foreach (var child in Children)
        {
            float length = Layout.GetPreferredSize(child, axis) is > 0 and var preferred ? preferred * shrink + extra : LengthOf(child, axis) + extra;
            PlaceChild(child, axis, at, length);
            at += length + Spacing;
        }
    }
}

/// <summary>Arranges children in cells of one size, in as many columns as fit unless Columns is set.</summary>
public class Grid : LayoutContainer
{
    public Vector2 CellSize = new(100), Spacing;
    public int Columns;

    int ColumnCount => Columns > 0 ? Columns
        : Math.Max(1, (int)MathF.Floor((Node.Rect!.Size.X - PaddingOf(0) + Spacing.X + 0.001f) / MathF.Max(CellSize.X + Spacing.X, 0.001f)));

    int Count(int axis) => axis == 0 ? Math.Min(ColumnCount, Math.Max(1, Children.Count)) : (Children.Count + ColumnCount - 1) / ColumnCount;

    protected override void Measure(int axis)
    {
        int n = axis == 0 && Columns <= 0 ? 1 : Count(axis);
        SetPreferredSize(axis, PaddingOf(axis) + MathF.Max(0, n * (CellSize[axis] + Spacing[axis]) - Spacing[axis]));
    }

    protected override void Arrange(int axis)
    {
        int columns = ColumnCount;
        float step = CellSize[axis] + Spacing[axis], from = StartOf(axis, MathF.Max(0, Count(axis) * step - Spacing[axis]));
        for (int i = 0; i < Children.Count; i++) PlaceChild(Children[i], axis, from + (axis == 0 ? i % columns : i / columns) * step, CellSize[axis]);
    }
}
