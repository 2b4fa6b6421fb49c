using Engine.Canvases;

namespace Vorel.UI.Extensions;

public static class NavigationExtensions
{
    public static Links Clone(this Links navigation) => new()
    {
        IsAutomatic = navigation.IsAutomatic, IsNone = navigation.IsNone,
        Up = navigation.Up, Down = navigation.Down, Left = navigation.Left, Right = navigation.Right
    };
}

/// <summary>Finds who lies next to a control.</summary>
public static class SelectableExtensions
{
    public const int BottomLeftCornerIndex = 0, TopLeftCornerIndex = 1, TopRightCornerIndex = 2, BottomRightCornerIndex = 3;

    public enum SelectableDirection { Up, Down, Left, Right }

    /// <summary>An edge as seen when facing the direction.</summary>
    public struct QuadrantInfo
    {
        public Vector3 LeftCorner, RightCorner, Direction;
    }

    static bool IsCandidate(Choice selectable, Choice? other) => other != null && other != selectable && other.Node.ActiveInTree && !other.Links.IsNone;

    static float Distance(Choice a, Choice b) => new Vector2(a.Node.Position.X - b.Node.Position.X, a.Node.Position.Y - b.Node.Position.Y).Length();

    public static Choice? FindNearestSelectable(this Choice selectable, IEnumerable<Choice?> otherSelectables) =>
        Nearest(selectable, otherSelectables, static (_, _) => true, default);

    public static Choice? FindNearestSelectable(this Choice selectable, IEnumerable<Choice?> otherSelectables, SelectableDirection direction) =>
        direction switch
    {
        SelectableDirection.Up => selectable.FindSelectableOnUp(otherSelectables),
        SelectableDirection.Down => selectable.FindSelectableOnDown(otherSelectables),
        SelectableDirection.Left => selectable.FindSelectableOnLeft(otherSelectables),
        SelectableDirection.Right => selectable.FindSelectableOnRight(otherSelectables),
        _ => null
    };

    public static Choice? FindSelectableOnUp(this Choice selectable, IEnumerable<Choice?> otherSelectables) =>
        Find(selectable, otherSelectables, TopLeftCornerIndex, TopRightCornerIndex, Vector3.UnitY);

    public static Choice? FindSelectableOnDown(this Choice selectable, IEnumerable<Choice?> otherSelectables) =>
        Find(selectable, otherSelectables, BottomRightCornerIndex, BottomLeftCornerIndex, -Vector3.UnitY);

    public static Choice? FindSelectableOnLeft(this Choice selectable, IEnumerable<Choice?> otherSelectables) =>
        Find(selectable, otherSelectables, BottomLeftCornerIndex, TopLeftCornerIndex, -Vector3.UnitX);

    public static Choice? FindSelectableOnRight(this Choice selectable, IEnumerable<Choice?> otherSelectables) =>
        Find(selectable, otherSelectables, TopRightCornerIndex, BottomRightCornerIndex, Vector3.UnitX);

    static Choice? Find(Choice selectable, IEnumerable<Choice?> others, int left, int right, Vector3 direction)
    {
        var corners = selectable.Node.Rect!.Corners();
        return FindNearestSelectableInQuadrant(selectable, others, new() { LeftCorner = corners[left], RightCorner = corners[right], Direction = direction });
    }

    /// <summary>Beyond the edge, widening by 45 degrees on either side.</summary>
    public static Choice? FindNearestSelectableInQuadrant(Choice selectable, IEnumerable<Choice?> otherSelectables, QuadrantInfo quadrant) =>
        Nearest(selectable, otherSelectables, static (it, place) =>
            Math.Abs(GetSignedAngle(it.quadrant.Direction, place - it.from)) <= 90
            && GetSignedAngle(it.quadrant.Direction, place - it.quadrant.LeftCorner) >= -45
            && GetSignedAngle(it.quadrant.Direction, place - it.quadrant.RightCorner) <= 45, (quadrant, selectable.Node.Position));

    static Choice? Nearest(Choice selectable, IEnumerable<Choice?> others,
        Func<(QuadrantInfo quadrant, Vector3 from), Vector3, bool> accepts, (QuadrantInfo, Vector3) where)
    {
        Choice? best = null;
        float least = float.MaxValue;
        foreach (var other in others)
        {
            if (!IsCandidate(selectable, other) || !accepts(where, other!.Node.Position) || Distance(selectable, other) >= least) continue;
            (best, least) = (other, Distance(selectable, other));
        }
        return best;
    }

    /// <summary>Degrees in the plane of the screen; above 0 is clockwise.</summary>
    public static float GetSignedAngle(Vector3 from, Vector3 to)
    {
        double length = Math.Sqrt(((double)from.X * from.X + (double)from.Y * from.Y) * ((double)to.X * to.X + (double)to.Y * to.Y));
        if (length < 1e-15) return 0;
        float angle = (float)Math.Acos(Math.Clamp(((double)from.X * to.X + (double)from.Y * to.Y) / length, -1, 1)) * 57.29578f;
        return from.X * to.Y - from.Y * to.X < 0 ? angle : -angle;
    }
}
