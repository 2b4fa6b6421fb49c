// Extending, shortening and splitting the path, and building arches between nodes.

namespace Vorel.Curves;

public partial class BezierPath
{
    /// <summary>Adds a segment at the end.</summary>
    public void Extend()
    {
        if (_points.Count < MinPointCount) return;
        var offset = new Vector3(ExtendOffset, 0, 0);
        var last = _points[^1];
        var direction = (last - _points[^2]).Normalized();
        var first = last + direction - offset;
        var second = first + direction;
        _points.AddRange([first, second, second + direction - offset]);
        OnPathUpdated();
    }

    /// <summary>Inserts an anchor with horizontal handles into the last segment, placed at a ratio of the path.</summary>
    public void Extend(float ratio)
    {
        if (_points.Count < MinPointCount) return;
        var offset = new Vector3(ExtendOffset, 0, 0);
        var point = GetPointOnPath(ratio, Space.Self);
        _points.InsertRange(_points.Count - 2, [point - offset, point, point + offset]);
        OnPathUpdated();
    }

    public void Reduce()
    {
        if (_points.Count <= 6) return;
        _points.RemoveRange(_points.Count - BezierIncrement, BezierIncrement);
        OnPathUpdated();
    }

    /// <summary>Inserts an anchor on the curve, nearest to the given point. The shape does not change.</summary>
    public void Add(Vector3 point)
    {
        int i = GetIndexBeforePoint(point, out float ratio);
        if (i < 0 || i + BezierIncrement >= _points.Count) return;
        SplitBezier(_points[i], _points[i + 1], _points[i + 2], _points[i + 3], Math.Clamp(ratio, 0, 1),
            out _, out var first1, out var first2, out var center, out _, out var second1, out var second2, out _);
        _points[i + 1] = first1;
        _points[i + 2] = second2;
        _points.InsertRange(i + 2, [first2, center, second1]);
        OnPathUpdated();
    }

    public static void SplitBezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t,
        out Vector3 first0, out Vector3 first1, out Vector3 first2, out Vector3 first3)
    {
        t = Math.Clamp(t, 0, 1);
        var center = Vector3.Lerp(p1, p2, t);
        first0 = p0;
        first1 = Vector3.Lerp(p0, p1, t);
        first2 = Vector3.Lerp(first1, center, t);
        first3 = Vector3.Lerp(first2, Vector3.Lerp(center, Vector3.Lerp(p2, p3, t), t), t);
    }

    public static void SplitBezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t,
        out Vector3 first0, out Vector3 first1, out Vector3 first2, out Vector3 first3,
        out Vector3 second0, out Vector3 second1, out Vector3 second2, out Vector3 second3)
    {
        SplitBezier(p0, p1, p2, p3, t, out first0, out first1, out first2, out first3);
        SplitBezier(p3, p2, p1, p0, 1 - Math.Clamp(t, 0, 1), out second3, out second2, out second1, out second0);
    }

    /// <summary>Builds one arched segment through 2 nodes, or through the first and last of 3 with the middle one as its apex.</summary>
    public void GenerateFourPointBezier(List<Vector3> nodes, float apexHeight = 0, Space space = Space.Self)
    {
        if (nodes.Count < 2)
        {
            Log.Error("There are not enough nodes in the list to generate a bezier curve (minimum of 2 nodes required).");
            return;
        }
        if (nodes.Count > 3)
        {
            Log.Warning("The node list has a valid count for a bezier curve; no node generation is required.");
            return;
        }
        const float TwoThirds = 2f / 3;
        var origin = space == Space.World ? Node.Position : Vector3.Zero;
        var start = nodes[0];
        var end = nodes[^1];
        var apex = nodes.Count == 3 ? nodes[1] : new Vector3((start.X + end.X) / 2, start.Y + apexHeight, (start.Z + end.Z) / 2);
        _points[0] = start - origin;
        _points[1] = start + (apex - start) * TwoThirds - origin;
        _points[2] = end + (apex - end) * TwoThirds - origin;
        _points[3] = end - origin;
        _points.RemoveRange(MinPointCount, _points.Count - MinPointCount);
        UpdateLength();
    }
}
