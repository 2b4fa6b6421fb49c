namespace Velmora;

/// <summary>Moves the ride's center along the path.</summary>
public static partial class FrameUpdateVariables
{
    public static void SetFrameMovement()
    {
        CurrentPathRatio = SetFrameValues(CurrentPathRatio);
        TransversalMovement = DeltaMovement with { Y = 0 };
    }

    /// <summary>Advances the center by this frame's displacement and returns its new ratio.
    /// If the path ends before that, the ride stands still until it has been extended.</summary>
    public static float SetFrameValues(float startRatio)
    {
        if (!(startRatio >= 0 && startRatio <= 1) || !(m_PathLength > 0)) return 0;

        float startDistance = startRatio * m_PathLength, passed = 0;
        float countedDistance = 0, targetDistance = 0;
        bool isLocated = false;
        for (int i = 0; i < m_PathPoints.Count - 1; i++)
        {
            Vector3 start = m_PathPoints[i], end = m_PathPoints[i + 1];
            float length = Vector3.Distance(start, end);
            float countedLength = IgnoreHeightOnDisplacement ? Vector3.Distance(start with { Y = 0 }, end with { Y = 0 }) : length;
            float startT = 0;
            if (!isLocated)
            {
                if (startDistance > passed + length || CenteredPosition.Z > end.Z)
                {
                    passed += length;
                    continue;
                }
                isLocated = true;
                startT = length > 0 ? Math.Min(Vector3.Distance(start, CenteredPosition) / length, 1) : 0;
                countedDistance = passed + length * startT;
                targetDistance = countedDistance + Displacement;
            }
            float remaining = countedLength * (1 - startT);
            if (targetDistance <= countedDistance + remaining)
            {
                float t = remaining > 0 ? Math.Clamp(startT + (targetDistance - countedDistance) / countedLength, 0, 1) : startT;
                MoveCenter(i, t);
                return (passed + length * t) / m_PathLength;
            }
            countedDistance += remaining;
            passed += length;
        }
        return passed / m_PathLength;
    }

    static void MoveCenter(int pointIndex, float t)
    {
        Vector3 center = Vector3.Lerp(m_PathPoints[pointIndex], m_PathPoints[pointIndex + 1], t);
        DeltaMovement = center - CenteredPosition;
        CenteredPosition = center;
        CurrentDistanceTraveled += DeltaMovement.Length();

        if (pointIndex + 1 >= WorldElevations.Count || pointIndex + 1 >= TotalLaneHeights.Count) return;
        CenteredWorldElevation = WorldElevations[pointIndex] + t * (WorldElevations[pointIndex + 1] - WorldElevations[pointIndex]);
        float[] from = TotalLaneHeights[pointIndex], to = TotalLaneHeights[pointIndex + 1];
        for (int lane = 0; lane < m_TempLaneHeights.Length; lane++)
            m_TempLaneHeights[lane] = from[lane] + t * (to[lane] - from[lane]);
        m_CenteredPositionLaneHeights = m_TempLaneHeights;
        (m_TempLaneHeights, laneHeightsBackBuffer) = (laneHeightsBackBuffer, m_TempLaneHeights);
    }

    /// <summary>Continues the ride from another depth, after a respawn.</summary>
    public static void SetCurrentPathRatioToDepth(Vector3 target) =>
        CurrentPathRatio = m_PathLength > 0 ? FindDistanceToPoint(target) / m_PathLength : 0;
}
