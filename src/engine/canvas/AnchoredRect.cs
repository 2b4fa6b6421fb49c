namespace Engine.Canvases;

/// <summary>A node's rectangle on a canvas. Anchors are fractions of the parent's rectangle; the node is located at the pivot.</summary>
public sealed class AnchoredRect
{
    static readonly Vector2 center = new(0.5f);

    readonly Node node;
    [Stored] Vector2 anchorMin = center, anchorMax = center, pivot = center, extraSize = new(100), size = new(100);
    [Stored] Vector2 origin;                         // AnchorOffset is relative to this, in the parent's space

    internal AnchoredRect(Node node) => this.node = node;

    public Vector2 AnchorMin { get => anchorMin; set => Set(ref anchorMin, value); }
    public Vector2 AnchorMax { get => anchorMax; set => Set(ref anchorMax, value); }

    /// <summary>0, 0 is the lower left corner. Changing it moves the rectangle relative to the node.</summary>
    public Vector2 Pivot { get => pivot; set => Set(ref pivot, value); }

    /// <summary>How much larger the rectangle is than the area between its anchors.</summary>
    public Vector2 ExtraSize { get => extraSize; set => Set(ref extraSize, value); }

    public Vector2 AnchorOffset
    {
        get => new Vector2(node.LocalPosition.X, node.LocalPosition.Y) - origin;
        set
        {
            var at = new Vector3(origin + value, node.LocalPosition.Z);
            if (!at.Equals(node.LocalPosition)) node.LocalPosition = at;
        }
    }

    /// <summary>In the node's own space, with the pivot at 0, 0.</summary>
    public Rect LocalBounds => new(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);
    public Vector2 Size => size;

    public event Action? Resized;

    /// <summary>Sets the size, whatever the anchors are.</summary>
    public void SetSize(int axis, float length)
    {
        var extra = extraSize;
        extra[axis] = length - Outer.size[axis] * (anchorMax[axis] - anchorMin[axis]);
        ExtraSize = extra;
    }

    /// <summary>Fills the parent, except for these margins.</summary>
    public void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        (anchorMin, anchorMax, extraSize) = (Vector2.Zero, Vector2.One, new(-left - right, -bottom - top));
        Refresh();
        AnchorOffset = new Vector2(left, bottom) * (Vector2.One - pivot) - new Vector2(right, top) * pivot;
    }

    /// <summary>In world space: bottom left, top left, top right, bottom right.</summary>
    public Vector3[] Corners()
    {
        var all = new Vector3[4];
        Corners(all);
        return all;
    }

    public void Corners(Span<Vector3> into)
    {
        var a = LocalBounds;
        into[0] = node.ToWorld(new(a.X, a.Y, 0));
        into[1] = node.ToWorld(new(a.X, a.Y + a.Height, 0));
        into[2] = node.ToWorld(new(a.X + a.Width, a.Y + a.Height, 0));
        into[3] = node.ToWorld(new(a.X + a.Width, a.Y, 0));
    }

    void Set(ref Vector2 field, Vector2 value)
    {
        if (field.Equals(value)) return;
        field = value;
        Refresh();
    }

    (Vector2 size, Vector2 pivot) Outer => node.Parent?.Rect is { } above ? (above.size, above.pivot) : (Vector2.Zero, center);

    /// <summary>Updates the rectangle after a change of its parent, then those of its children.</summary>
    internal void Refresh()
    {
        var (outer, outerPivot) = Outer;
        var newOrigin = (anchorMin + (anchorMax - anchorMin) * pivot - outerPivot) * outer;
        if (!newOrigin.Equals(origin))
        {
            var step = newOrigin - origin;
            origin = newOrigin;
            node.LocalPosition += new Vector3(step, 0);
        }
        var newSize = (anchorMax - anchorMin) * outer + extraSize;
        bool hasChanged = !newSize.Equals(size) || !pivot.Equals(lastPivot);
        (size, lastPivot) = (newSize, pivot);
        if (!hasChanged) return;
        foreach (var child in node.ChildList) child.Rect?.Refresh();
        Resized?.Invoke();
    }
    [Stored] Vector2 lastPivot = center;
}
