using Engine.Canvases;

namespace Vorel.UI.Extensions;

public static class NavigationExtensions
{
    public static FocusNeighbors Clone(this FocusNeighbors navigation) => new()
    {
        IsAutomatic = navigation.IsAutomatic, IsNone = navigation.IsNone,
        Up = navigation.Up, Down = navigation.Down, Left = navigation.Left, Right = navigation.Right
    };
}

/// <summary>Finds the nearest control in a given direction.</summary>
public static class SelectableExtensions
{
    public const int BottomLeftCornerIndex = 0, TopLeftCornerIndex = 1, TopRightCornerIndex = 2, BottomRightCornerIndex = 3;

    public enum SelectableDirection { Up, Down, Left, Right }

    /// <summary>One edge of a control, as seen when facing the direction.</summary>
    public struct QuadrantInfo
    {
        public Vector3 LeftCorner, RightCorner, Direction;
    }

    static bool IsCandidate(Control selectable, Control? other) => other != null && other != selectable && other.Node.ActiveInTree && !other.Neighbors.IsNone;

    static float Distance(Control a, Control b) => new Vector2(a.Node.Position.X - b.Node.Position.X, a.Node.Position.Y - b.Node.Position.Y).Length();

    public static Control? FindNearestSelectable(this Control selectable, IEnumerable<Control?> otherSelectables) =>
        Nearest(selectable, otherSelectables, static (_, _) => true, default);

    public static Control? FindNearestSelectable(this Control selectable, IEnumerable<Control?> otherSelectables, SelectableDirection direction) =>
        direction switch
    {
        SelectableDirection.Up => selectable.FindSelectableOnUp(otherSelectables),
        SelectableDirection.Down => selectable.FindSelectableOnDown(otherSelectables),
        SelectableDirection.Left => selectable.FindSelectableOnLeft(otherSelectables),
        SelectableDirection.Right => selectable.FindSelectableOnRight(otherSelectables),
        _ => null
    };

    public static Control? FindSelectableOnUp(this Control selectable, IEnumerable<Control?> otherSelectables) =>
        Find(selectable, otherSelectables, TopLeftCornerIndex, TopRightCornerIndex, Vector3.UnitY);

    public static Control? FindSelectableOnDown(this Control selectable, IEnumerable<Control?> otherSelectables) =>
        Find(selectable, otherSelectables, BottomRightCornerIndex, BottomLeftCornerIndex, -Vector3.UnitY);

    public static Control? FindSelectableOnLeft(this Control selectable, IEnumerable<Control?> otherSelectables) =>
        Find(selectable, otherSelectables, BottomLeftCornerIndex, TopLeftCornerIndex, -Vector3.UnitX);

    public static Control? FindSelectableOnRight(this Control selectable, IEnumerable<Control?> otherSelectables) =>
        Find(selectable, otherSelectables, TopRightCornerIndex, BottomRightCornerIndex, Vector3.UnitX);

    static Control? Find(Control selectable, IEnumerable<Control?> others, int left, int right, Vector3 direction)
    {
        var corners = selectable.Node.Rect!.Corners();
        return FindNearestSelectableInQuadrant(selectable, others, new() { LeftCorner = corners[left], RightCorner = corners[right], Direction = direction });
    }

    /// <summary>Searches beyond the edge, in an area that widens by 45 degrees on either side.</summary>
    public static Control? FindNearestSelectableInQuadrant(Control selectable, IEnumerable<Control?> otherSelectables, QuadrantInfo quadrant) =>
        Nearest(selectable, otherSelectables, static (it, position) =>
            Math.Abs(GetSignedAngle(it.quadrant.Direction, position - it.origin)) <= 90
            && GetSignedAngle(it.quadrant.Direction, position - it.quadrant.LeftCorner) >= -45
            && GetSignedAngle(it.quadrant.Direction, position - it.quadrant.RightCorner) <= 45, (quadrant, selectable.Node.Position));

    static Control? Nearest(Control selectable, IEnumerable<Control?> others,
        Func<(QuadrantInfo quadrant, Vector3 origin), Vector3, bool> predicate, (QuadrantInfo, Vector3) searchArea)
    {
        Control? best = null;
        float min = float.MaxValue;
        foreach (var other in others)
        {
            if (!IsCandidate(selectable, other) || !predicate(searchArea, other!.Node.Position) || Distance(selectable, other) >= min) continue;
            (best, min) = (other, Distance(selectable, other));
        }
        return best;
    }

    /// <summary>Angle in degrees in the plane of the screen; positive is clockwise.</summary>
    public static float GetSignedAngle(Vector3 from, Vector3 to)
    {
        double length = Math.Sqrt(((double)from.X * from.X + (double)from.Y * from.Y) * ((double)to.X * to.X + (double)to.Y * to.Y));
        if (length < 1e-15) return 0;
        float angle = (float)Math.Acos(Math.Clamp(((double)from.X * to.X + (double)from.Y * to.Y) / length, -1, 1)) * 57.29578f;
        return from.X * to.Y - from.Y * to.X < 0 ? angle : -angle;
    }
}
