using Vorel.Curves;

namespace Velmora;

/// <summary>Lays out the rows of the chosen segments along the simulated path, and bends the real path to their heights.</summary>
public sealed partial class SegmentSequencerContext
{
    public const float PATH_ITEM_SEPARATION = 3;
    const int MaxSteps = 2000;                        // per look-ahead: broken segment data may never reach its end

    ExtendedBezierPath? m_ExpectedPath;
    Action<Vector3, bool>? m_OnAddControlPoint;
    float m_SequencingRatio, m_PreviousElevationOffset, startRatio;
    Vector3 m_LastGenerationPoint, m_AccumulatedElevation;
    int m_DropOffCounter, steps;

    public bool IsSequencingDone => m_SequencingRatio >= 1;
    bool IsAtStart => m_SequencingRatio == startRatio;            // where the path has its last control point already

    public void LookAhead(ExtendedBezierPath expectedPath, float startingRatio, Action<Vector3, bool> onAddControlPoint)
    {
        m_ExpectedPath = expectedPath;
        m_SequencingRatio = startRatio = startingRatio;
        m_OnAddControlPoint = onAddControlPoint;
        steps = 0;
        if (CurrentState == null) SetCurrentState(m_FirstStateId);
        else (CurrentState as SequencerState)?.LookAhead("", true);
        (m_ExpectedPath, m_SequencingRatio, m_OnAddControlPoint) = (null, 0, null);
    }

    /// <summary>Returns false if the look-ahead takes too many steps. The path then continues without segments.</summary>
    internal bool CheckStepLimit()
    {
        if (++steps <= MaxSteps) return true;
        Log.Error("The segments never reach the end of the path. Continuing without them.");
        m_AccumulatedElevation = Vector3.Zero;
        m_PreviousElevationOffset = m_DropOffCounter = 0;
        m_SequencingRatio = 1;
        AddControlPoint(0);
        return false;
    }

    /// <summary>Advances by one row: a flat row takes three units of path, a slope covers less ground, and a drop none at all.</summary>
    public void IncrementGenerationPointRatio(float elevationOffset)
    {
        if (m_DropOffCounter >= 1)
        {
            m_DropOffCounter--;
            return;
        }
        float increment = 0;
        Vector3 elevation = Vector3.Zero;
        if (m_ExpectedPath != null)
        {
            if (elevationOffset == 0) increment = PATH_ITEM_SEPARATION / m_ExpectedPath.Length;
            else increment = AdvanceOnSlope(elevationOffset, out elevation);
        }
        if (m_SequencingRatio + increment > 1)
        {
            AddControlPoint(m_PreviousElevationOffset);
            m_SequencingRatio = 1;
        }
        else
        {
            if (m_PreviousElevationOffset != elevationOffset && !IsAtStart) AddControlPoint(m_PreviousElevationOffset);
            m_SequencingRatio += increment;
            m_AccumulatedElevation += elevation;
            if (m_SequencingRatio == 1) AddControlPoint(elevationOffset);
            m_PreviousElevationOffset = elevationOffset;
        }
        if (m_UpdateDistance) CurrentDistanceCovered += PATH_ITEM_SEPARATION;
    }

    float AdvanceOnSlope(float offset, out Vector3 elevation)
    {
        if (m_PreviousElevationOffset == 0 && !IsAtStart) m_LastGenerationPoint = ExpectedPoint;
        elevation = new(0, offset, 0);
        float height = MathF.Abs(offset);
        if (height >= PATH_ITEM_SEPARATION)
        {
            m_DropOffCounter += (int)MathF.Ceiling(height / PATH_ITEM_SEPARATION) - 1;
            return 0;
        }
        elevation.Z = MathF.Sqrt(PATH_ITEM_SEPARATION * PATH_ITEM_SEPARATION - height * height);
        return m_ExpectedPath!.GetRatioAtDepth(elevation.Z + m_AccumulatedElevation.Z + m_LastGenerationPoint.Z) - m_SequencingRatio;
    }

    Vector3 ExpectedPoint => m_ExpectedPath!.OptimizedGetPointOnPath(m_SequencingRatio, Space.World);

    // Where a slope ends, the point gets flat tangents, so that the path is level there.
    void AddControlPoint(float elevationOffset)
    {
        Vector3 point = Vector3.Zero;
        if (m_AccumulatedElevation.AlmostEquals(Vector3.Zero))
        {
            if (m_ExpectedPath == null || m_OnAddControlPoint == null) Log.Warning("Expecting to add a control point, but none added!");
            else m_OnAddControlPoint(point = ExpectedPoint, elevationOffset != 0);
        }
        else
        {
            point = m_LastGenerationPoint + m_AccumulatedElevation;
            m_AccumulatedElevation = Vector3.Zero;
            m_OnAddControlPoint?.Invoke(point, elevationOffset != 0);
            if (m_ExpectedPath != null) m_ExpectedPath.Node.Position += point - ExpectedPoint;       // the path continues from there
        }
        m_LastGenerationPoint = point;
    }
}
