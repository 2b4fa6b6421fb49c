namespace Velmora;

/// <summary>Positions and distances along the path. Its points are sorted by depth.</summary>
public static partial class FrameUpdateVariables
{
    public static int FindClosestPathPointIndex(Vector3 comparison) => FindClosestPathPointIndex(comparison.Z);

    /// <summary>Index of the last point before this depth; -1 if there are no points.</summary>
    public static int FindClosestPathPointIndex(float zDepth)
    {
        int last = m_PathPoints.Count - 1;
        if (last < 0) return -1;
        if (zDepth <= m_PathPoints[0].Z) return 0;
        if (zDepth >= m_PathPoints[last].Z) return last;
        return FindClosestPathPointIndex(zDepth, 0, last);
    }

    public static int FindClosestPathPointIndex(float zDepth, int startIndex, int endIndex)
    {
        while (true)
        {
            int middle = (startIndex + endIndex) / 2;
            if (zDepth <= m_PathPoints[middle].Z)
            {
                if (startIndex == middle) return startIndex;
                endIndex = middle;
            }
            else
            {
                startIndex = middle;
                if (endIndex <= middle + 1) return startIndex;
            }
        }
    }

    public static Vector3 FindPathPointAtDepth(float zDepth)
    {
        int index = FindClosestPathPointIndex(zDepth), last = m_PathPoints.Count - 1;
        if (index < 0) return Vector3.Zero;
        if (index == last || zDepth >= m_PathPoints[last].Z) return m_PathPoints[last];
        Vector3 from = m_PathPoints[index], to = m_PathPoints[index + 1];
        for (int i = index + 2; to.Z < zDepth && i <= last; i++) to = m_PathPoints[i];
        return Vector3.Lerp(from, to, Math.Clamp(DepthRatio(from, to, zDepth), 0, 1));
    }

    public static float FindDistanceToPoint(Vector3 point)
    {
        float distance = 0;
        for (int i = 0; i < m_PathPoints.Count - 1; i++)
        {
            Vector3 from = m_PathPoints[i], to = m_PathPoints[i + 1];
            float length = Vector3.Distance(from, to);
            if (to.Z >= point.Z) return distance + DepthRatio(from, to, point.Z) * length;
            distance += length;
        }
        return distance;
    }

    public static float FindDistanceFromCentre(Vector3 point)
    {
        float distance = 0, centerDepth = CenteredPosition.Z;
        for (int i = 0; i < m_PathPoints.Count - 1; i++)
        {
            Vector3 from = m_PathPoints[i], to = m_PathPoints[i + 1];
            if (to.Z < centerDepth) continue;
            float length = Vector3.Distance(from, to);
            bool holdsPoint = to.Z > point.Z;
            float end = holdsPoint ? point.Z : to.Z;
            float start = from.Z < centerDepth && centerDepth <= end ? centerDepth : from.Z;
            if (end > start && to.Z > from.Z) distance += (end - start) / (to.Z - from.Z) * length;
            if (holdsPoint) break;
        }
        return distance;
    }

    /// <summary>Returns the position lookAhead units further along the path, as a fractional point index.
    /// What is left beyond the end of the path stays in lookAhead. Sections shorter than minDepth on the ground count as zero length.</summary>
    public static float PathPointIndexAheadOf(Vector3 startPoint, ref float lookAhead, float minDepth)
    {
        int index = FindClosestPathPointIndex(startPoint);
        for (; index < m_PathPoints.Count - 1; index++)
        {
            Vector3 from = m_PathPoints[index], to = m_PathPoints[index + 1];
            if (to.Z <= startPoint.Z) continue;
            float length = Vector3.Distance(from, to), behind = 0;
            if (Vector2.Distance(new(from.X, from.Z), new(to.X, to.Z)) < minDepth) length = 0;
            if (startPoint.Z > from.Z) behind = length * DepthRatio(from, to, startPoint.Z);
            float remaining = length - behind;
            if (lookAhead <= remaining)
            {
                float distance = behind + lookAhead;
                lookAhead = 0;
                return remaining > 0 ? index + distance / length : index;
            }
            lookAhead -= remaining;
        }
        return index;
    }

    /// <summary>The same backwards: lookBehind is negative, and minDepth has no effect.</summary>
    public static float PathPointIndexBehind(Vector3 startPoint, ref float lookBehind, float minDepth)
    {
        int index = Math.Min(FindClosestPathPointIndex(startPoint) + 1, m_PathPoints.Count - 1);
        if (index < 1) return Math.Max(index, 0);
        for (; ; index--)
        {
            Vector3 from = m_PathPoints[index - 1], to = m_PathPoints[index];
            if (from.Z < startPoint.Z)
            {
                float length = Vector3.Distance(from, to);
                float behind = startPoint.Z < to.Z ? length * DepthRatio(from, to, startPoint.Z) : length;
                if (behind + lookBehind >= 0)
                {
                    float distance = behind + lookBehind;
                    lookBehind = 0;
                    return length > 0 ? index - 1 + distance / length : index - 1;
                }
                lookBehind += behind;
            }
            if (index == 1) return 0;
        }
    }

    public static Vector3 GetPointOnPath(float distance, float minDepth)
    {
        int current = 0, next = 0;
        float ratio = 0;
        return GetPointOnPath(distance, ref current, ref next, ref ratio, minDepth);
    }

    public static Vector3 GetPointOnPath(float distance, ref int currentPoint, ref int nextPoint, ref float ratio, float minDepth)
    {
        if (m_PathPoints.Count == 0) return CenteredPosition;
        float pointIndex = distance < 0
            ? PathPointIndexBehind(CenteredPosition, ref distance, minDepth)
            : PathPointIndexAheadOf(CenteredPosition, ref distance, minDepth);
        return EvaluatePath(pointIndex, out currentPoint, out nextPoint, out ratio);
    }

    public static Vector3 GetPointOnLaneAheadOfCenter(float lookAhead, float laneIndex, bool useTotal) =>
        GetPointOnLaneAheadOfPosition(CenteredPosition, lookAhead, laneIndex, useTotal);

    /// <summary>The lane affects only the height: the returned point stays on the center of the road.</summary>
    public static Vector3 GetPointOnLaneAheadOfPosition(Vector3 position, float lookAhead, float laneIndex, bool useTotal)
    {
        if (m_PathPoints.Count == 0) return position;
        Vector3 point = EvaluatePath(PathPointIndexAheadOf(position, ref lookAhead, 0), out int current, out int next, out float ratio);
        IReadOnlyList<float[]> heights = useTotal ? TotalLaneHeights : PathLaneHeights;
        if (next < heights.Count) point.Y += LaneHeight(heights[current], heights[next], ratio, laneIndex);
        return point;
    }

    public static float LaneHeight(float[] from, float[] to, float ratio, float laneIndex)
    {
        int lanes = Math.Min(from.Length, to.Length);
        if (!(laneIndex >= 0 && laneIndex < lanes)) return 0;
        int lane = (int)laneIndex, neighbor = Math.Min(lane + 1, lanes - 1);
        float height = from[lane] + ratio * (to[lane] - from[lane]);
        float neighborHeight = from[neighbor] + ratio * (to[neighbor] - from[neighbor]);
        return height + (laneIndex - lane) * (neighborHeight - height);
    }

    /// <summary>Returns the center of the road at a fractional point index, and the points on either side of it.</summary>
    public static Vector3 EvaluatePath(float pointIndex, out int current, out int next, out float ratio)
    {
        current = (int)pointIndex;
        ratio = pointIndex - current;
        next = ratio > 0 ? Math.Min(current + 1, m_PathPoints.Count - 1) : current;
        return Vector3.Lerp(m_PathPoints[current], m_PathPoints[next], ratio);
    }

    static float DepthRatio(Vector3 from, Vector3 to, float depth) => to.Z > from.Z ? (depth - from.Z) / (to.Z - from.Z) : 0;
}
