using Vorel.Curves;
using Vorel.Mathematics;

namespace Velmora;

/// <summary>The endless curve of the ride: grows a segment toward each new point and drops its oldest one behind the rider.
/// Everything follows its polyline of about 1.5 points per unit of depth. Ratios are fractions of Length.</summary>
public class ExtendedBezierPath : BezierPath
{
    public const float EPSILON = 0.1f;
    public const float SEGMENT_COUNT_PER_UNIT = 1.5f;

    const float TWO_THIRDS = 0.6666667f;
    const float NO_TANGENT = 1e-10f;

    [Stored] public float m_TangentLengthFactor = 0.2f;

    Vector3 currPoint, prevPoint, nextPoint;
    Vector3 controlPoint0, controlPoint1, controlPoint2, controlPoint3;
    Vector3 arcApex;

    /// <summary>Creates a single segment that arcs toward the second point.</summary>
    public void GenerateInitialPath(Vector3 point1, Vector3 point2, Vector3 point3, Space space)
    {
        var origin = space == Space.World ? Node.Position : Vector3.Zero;
        controlPoint0 = point1 - origin;
        arcApex = point2 - origin;
        controlPoint3 = point3 - origin;
        controlPoint1 = controlPoint0 + (arcApex - controlPoint0) * TWO_THIRDS;
        controlPoint2 = controlPoint3 + (arcApex - controlPoint3) * TWO_THIRDS;
        Points.Clear();
        Points.Add(controlPoint0);
        Points.Add(controlPoint1);
        Points.Add(controlPoint2);
        Points.Add(controlPoint3);
        OnPathUpdated();
    }

    /// <summary>Includes every chord. The base class skips one, which would make the horse jump whenever a segment is dropped.</summary>
    public override void UpdateLength()
    {
        float length = 0;
        for (int i = 0; i + 3 < Points.Count; i += 3)
        {
            prevPoint = Points[i];
            for (int k = 1; k <= Precision; k++)
            {
                currPoint = Bezier.Cubic(k / (float)Precision, Points[i], Points[i + 1], Points[i + 2], Points[i + 3]);
                length += Vector3.Distance(prevPoint, currPoint);
                prevPoint = currPoint;
            }
        }
        Length = length;
    }

    public new void PreCalculatePoints()
    {
        PathPoints.Clear();
        if (Points.Count == 0) return;
        PathPoints.Add(Points[0]);
        for (int i = 0; i + 3 < Points.Count; i += 3)
        {
            int steps = Math.Max(1, (int)MathF.Floor((Points[i + 3].Z - Points[i].Z) * SEGMENT_COUNT_PER_UNIT));
            for (int k = i == 0 ? 1 : 0; k < steps; k++)
                PathPoints.Add(Bezier.Cubic(k / (float)steps, Points[i], Points[i + 1], Points[i + 2], Points[i + 3]));
        }
        PathPoints.Add(Points[^1]);
    }

    /// <summary>Continues in the direction of the last segment. If forceTangentsToZero is set, the new segment is straight.</summary>
    public void Extend(Vector3 point, bool forceTangentsToZero)
    {
        if (Points.Count < 4) return;
        var last = Points[^1];
        if (Vector3.DistanceSquared(point, last) < EPSILON) return;
        point -= Node.Position;
        controlPoint1 = last;
        controlPoint2 = controlPoint3 = point;
        if (!forceTangentsToZero)
        {
            var back = Points[^2] - last;
            if (back.LengthSquared() < NO_TANGENT)
            {
                back = ((last + Points[^4]) * 0.5f - last) * TWO_THIRDS;
                back.Y = Limit(back.Y, back.Z);
            }
            controlPoint1 = last - (last - point).Length() * m_TangentLengthFactor * back.Normalized();
            arcApex = (last + point) * 0.5f;
            controlPoint2 = point + (arcApex - point) * TWO_THIRDS;
            controlPoint2.Y = Limit(controlPoint2.Y, controlPoint2.Z);
        }
        Points.Add(controlPoint1);
        Points.Add(controlPoint2);
        Points.Add(controlPoint3);
        OnPathUpdated();
        static float Limit(float height, float depth) => Math.Clamp(height, -MathF.Abs(depth), MathF.Abs(depth));
    }

    public void RemoveOldestPoint()
    {
        if (Points.Count - 3 <= 3) return;
        Points.RemoveRange(0, 3);
        OnPathUpdated();
    }

    public float GetPathLengthToPoint(int index)
    {
        index = Math.Min(index, Points.Count);
        float length = 0;
        for (int i = 0; i + 3 < index; i += 3)
            for (int k = 0; k < SegmentCount; k++)
                length += Vector3.Distance(
                    Bezier.Cubic(k / (float)SegmentCount, Points[i], Points[i + 1], Points[i + 2], Points[i + 3]),
                    Bezier.Cubic((k + 1) / (float)SegmentCount, Points[i], Points[i + 1], Points[i + 2], Points[i + 3]));
        return length;
    }

    /// <summary>Reports a point at every step. Returns the ratio of the last one, from which to continue next time.</summary>
    public float IncrementToPathRatio(float ratioIncrement, int expectedCount, Action<Vector3>? onNextRatioReached, float startRatio, float targetRatio)
    {
        if (ratioIncrement <= 0 || onNextRatioReached == null) return targetRatio;
        float reportedRatio = Math.Clamp(startRatio, 0, 1), target = Math.Clamp(targetRatio, 0, 1), nextRatio = reportedRatio + ratioIncrement;
        if (nextRatio > target || target <= 0) return reportedRatio;
        int count = 0;
        float walked = 0, nextDistance = nextRatio * Length;
        for (int i = 0; i < PathPoints.Count - 1; i++)
        {
            currPoint = PathPoints[i];
            nextPoint = PathPoints[i + 1];
            float length = Vector3.Distance(currPoint, nextPoint);
            while (walked + length >= nextDistance)
            {
                float fraction = length > 0 ? Math.Clamp((nextDistance - walked) / length, 0, 1) : 0;
                onNextRatioReached(Node.ToWorld(Vector3.Lerp(currPoint, nextPoint, fraction)));
                count++;
                reportedRatio = nextRatio;
                nextRatio += ratioIncrement;
                if (nextRatio >= target) return Finish();
                nextDistance = Math.Clamp(nextRatio, 0, 1) * Length;
            }
            walked += length;
        }
        return Finish();

        float Finish()
        {
            if (count < expectedCount)
            {
                onNextRatioReached(GetPointOnPath(target, Space.World));
                count++;
                reportedRatio = target;
            }
            if (count != expectedCount) Log.Warning($"Generation count is off\n{count} vs {expectedCount}");
            return reportedRatio;
        }
    }

    /// <summary>Returns a value below 0 before the path, and above 1 beyond it.</summary>
    public float GetRatioAtDepth(float targetZDepth)
    {
        if (PathPoints.Count == 0) return 1;
        if (targetZDepth <= PathPoints[0].Z) return (targetZDepth - PathPoints[0].Z) / Length;
        if (targetZDepth >= PathPoints[^1].Z) return 1 + (targetZDepth - PathPoints[^1].Z) / Length;
        float walked = 0;
        for (int i = 0; i < PathPoints.Count - 2; i++)
        {
            currPoint = PathPoints[i];
            nextPoint = PathPoints[i + 1];
            float length = Vector3.Distance(currPoint, nextPoint);
            if (nextPoint.Z >= targetZDepth)
            {
                float depth = nextPoint.Z - currPoint.Z;
                float fraction = depth > 0 ? Math.Clamp((targetZDepth - currPoint.Z) / depth, 0, 1) : 0;
                return (walked + length * fraction) / Length;
            }
            walked += length;
        }
        return Math.Clamp(walked / Length, 0, 1);
    }

    /// <summary>Walks from the nearer end, as the sequencer mostly asks for points far ahead.</summary>
    public Vector3 OptimizedGetPointOnPath(float ratio, Space space)
    {
        if (ratio <= 0.5f) return GetPointOnPath(ratio, space);
        var point = PathPoints[^1];
        if (ratio < 1)
        {
            float left = Math.Clamp(1 - ratio, 0, 1) * Length;
            for (int i = PathPoints.Count - 1; i > 0; i--)
            {
                currPoint = PathPoints[i];
                prevPoint = point = PathPoints[i - 1];
                float length = Vector3.Distance(currPoint, prevPoint);
                if (length >= left)
                {
                    point = Vector3.Lerp(currPoint, prevPoint, length > 0 ? Math.Clamp(left / length, 0, 1) : 0);
                    break;
                }
                left -= length;
            }
        }
        return space == Space.World ? Node.ToWorld(point) : point;
    }

    /// <summary>Fills the list with the polyline in world space, without allocating a new one.</summary>
    public void GetPathWorldPoints(List<Vector3> into)
    {
        into.Clear();
        foreach (var point in PathPoints) into.Add(Node.ToWorld(point));
    }
}
